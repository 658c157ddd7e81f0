// The sheets and views of a drawing, and their geometry.
#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// Takes a few segments only, however many the curve has.
void AskPolynomialCurve(const CKvDrw2DPolynomialCurve& curve) {
  std::int32_t count = 0, number = 0;
  double local = 0, t = 0;
  CKvDrw2DPolynomialCurve::Coefficients coefficients;
  curve.GetDegree(number);
  curve.GetSegmentCount(count);
  // With a count of 3 this asks 0, 1, 3 and 4, so both ends are met whether numbering starts at 0
  // or 1, along with a number beyond the last.
  for (const std::int32_t segment : {0, 1, count, count + 1}) {
    curve.GetXCoefficients(segment, coefficients);
    curve.GetYCoefficients(segment, coefficients);
    // Goes from the segment's local parameter 0 to the curve's parameter t, and the next call
    // takes t back to a segment.
    curve.SegmentToGlobalParameter(segment, 0, t);
    curve.LocateSegment(t, local, number);
  }
}

// Reads the whole definition of the spline first, then converts parameters both ways on a few
// spans.
void AskBSplineCurve(const CKvDrw2DBSplineCurve& curve) {
  std::int32_t count = 0, number = 0;
  bool isRational = false;
  double local = 0, t = 0;
  std::vector<double> reals;
  std::vector<DrwPoint> poles;
  CKvDrw2DBSplineCurve::SpanPolynomial polynomial;
  DrwBox box;
  curve.GetDegree(number);
  curve.IsRational(isRational);
  curve.GetKnots(reals);
  curve.GetWeights(reals);
  curve.GetPoles(poles);
  curve.GetBoundingBox(box);
  curve.GetSpanCount(count);
  // With a count of 3 this asks spans 0, 3 and 4, the last of them past the end under either way
  // of numbering.
  for (const std::int32_t span : {0, count, count + 1}) {
    curve.GetSpanPolynomial(span, polynomial);
    curve.SpanToGlobalParameter(span, 0, t);
    curve.LocateSpan(t, local, number);
  }
}

void AskConic(const CKvDrw2DConic& conic) {
  DrwPoint center;
  DrwBox box;
  double value = 0;
  conic.GetCenter(center);
  conic.GetBoundingBox(box);
  // Converts the angle 1 to a parameter and back. The result is dropped, so a wrong angle is not
  // noticed here.
  conic.AngleFromParameter(conic.ParameterFromAngle(1));
  if (const auto* arc = dynamic_cast<const CKvDrw2DArc*>(&conic)) arc->GetRadius(value);
  if (const auto* ellipse = dynamic_cast<const CKvDrw2DEllipse*>(&conic)) {
    ellipse->GetSemiAxisX(value);
    ellipse->GetSemiAxisY(value);
    ellipse->GetRotationAngle(value);
  }
}

// Whether it evaluates at its ends and between them.
bool AskDrawingCurve(const CKvDrw2DCurve& curve) {
  DrwPoint point, first, second;
  DrwBox box;
  if (const auto* line = dynamic_cast<const CKvDrw2DLine*>(&curve)) {
    line->GetOrigin(point);
    line->GetDirection(first);
    line->GetBoundingBox(box);
  }
  // A conic, a polynomial curve and a spline each have questions of their own; the evaluation
  // below is common to all curves and alone decides the result.
  if (const auto* conic = dynamic_cast<const CKvDrw2DConic*>(&curve)) AskConic(*conic);
  if (const auto* polynomial = dynamic_cast<const CKvDrw2DPolynomialCurve*>(&curve))
    AskPolynomialCurve(*polynomial);
  if (const auto* spline = dynamic_cast<const CKvDrw2DBSplineCurve*>(&curve)) AskBSplineCurve(*spline);

  double start = 0, end = 0;
  // The end is not asked where the start fails, and then stays 0. The result is false from here
  // on, as the loop can only clear it.
  bool evaluates = curve.GetStartParameter(start) == CKV_DONE && curve.GetEndParameter(end) == CKV_DONE;
  // A range from 2 to 6 is evaluated at 2, 4 and 6. All three are tried even after a failure.
  for (const double t : {start, (start + end) / 2, end})
    evaluates &= curve.Evaluate(t, &point, &first, &second) == CKV_DONE;
  return evaluates;
}

// Whether it gives its points.
bool AskDrawingItem(const CKvDrwGeomEntity& item, CKvDrwDocument& drawing) {
  bool flag = false;
  CKvDrwGeomEntity::Type type{};
  AskDrawingEntity(item);
  item.IsSketchGeometry(flag);
  item.HasManagedFlags(flag);
  item.GetGeometryType(type);
  // Curves are finished here, so the types below are those that are no CKvDrw2DCurve.
  if (const auto* curve = dynamic_cast<const CKvDrw2DCurve*>(&item)) return AskDrawingCurve(*curve);

  DrwPoint point;
  DrwBox box;
  std::int32_t count = 0;
  if (const auto* chain = dynamic_cast<const CKvDrw2DPolyLine*>(&item)) {
    chain->GetPointCount(count);
    for (std::int32_t i = 0; i <= count; ++i) chain->GetPoint(i, point);
    // A chain without points counts as one that does not give them.
    return count > 0;
  }
  if (const auto* spline = dynamic_cast<const CKvDrw2DSplineCurve*>(&item)) {
    spline->GetPointCount(count);
    // The comma keeps both calls in the loop body. The tangent overwrites the point, as neither
    // value is used.
    for (std::int32_t i = 0; i <= count; ++i) spline->GetPoint(i, point), spline->GetTangent(i, point);
    std::unique_ptr<CKvDrw2DBSplineCurve> curve;
    // The spline counts as giving its points only if it converts and the converted curve
    // evaluates. The curve is not touched unless the conversion succeeds.
    return drawing.ConvertSplineToBSpline(*spline, curve) == CKV_DONE && AskDrawingCurve(*curve);
  }
  // Whatever is left must be a point. A cast to a reference throws std::bad_cast for another type,
  // so a further kind of geometry needs its own branch above this line.
  const auto& dot = dynamic_cast<const CKvDrw2DPoint&>(item);
  dot.GetBoundingBox(box);
  return dot.GetPoint(point) == CKV_DONE;
}

void AskViewPlace(const CKvDrwView& view) {
  std::array<double, 9> axis;
  DrwMatrix matrix;
  DrwPoint point;
  view.GetAxis(axis);
  view.GetVector2D(point);
  view.GetMatrix(matrix);
  std::unique_ptr<CKvDrwViewMakeUp> makeUp;
  // A view without a make-up ends here, so questions that do not need one belong above.
  if (view.GetMakeUp(makeUp) != CKV_DONE) return;
  bool isShown = false;
  double value = 0;
  makeUp->GetVisibility(isShown);
  makeUp->GetAngle(value);
  makeUp->GetScaleFactor(value);
  makeUp->GetPosition(point);
}

Json AskView(const CKvDrwView& view, CKvDrwDocument& drawing) {
  std::int32_t number = 0, items = 0, withoutPoints = 0;
  std::string name, path;
  bool found = false, matches = false;
  view.GetId(number);
  view.GetType(number);
  view.GetName(name);
  // The same variable took the id and the type before, so the count has to be read last, right
  // before the loop that uses it.
  view.GetLinkedDocumentCount(number);
  for (std::int32_t i = 0; i <= number; ++i) view.GetLinkedDocument(i, path, found, matches);
  AskViewPlace(view);

  CKvDrwView::Item item;
  view.GetGeometryCount(items);
  // An item that cannot be fetched and one that gives no points both count once. The order of the
  // tests keeps an item that failed from being dereferenced.
  for (std::int32_t i = 0; i < items; ++i)
    if (view.GetGeometry(i, item) != CKV_DONE || !AskDrawingItem(*item, drawing)) ++withoutPoints;
  // Secondary geometry is asked the same questions but enters neither of the two counts in the
  // answer.
  view.GetSecondaryGeneratedCount(number);
  for (std::int32_t i = 0; i < number; ++i)
    if (view.GetSecondaryGeneratedGeometry(i, item) == CKV_DONE) AskDrawingItem(*item, drawing);
  return Json::Object{{"name", name},
                      {"items", items},
                      {"itemsWithoutPoints", withoutPoints},
                      {"dimensions", AskViewAnnotations(view)}};
}

// Asks the sheet about itself, then its own geometry, then its views, whose answers make up most
// of the result.
Json AskSheet(const CKvDrwSheet& sheet, CKvDrwDocument& drawing) {
  std::int32_t number = 0;
  double width = 0, height = 0, scale = 0;
  bool isDetail = false;
  std::string name;
  sheet.GetId(number);
  sheet.GetStandard(name);
  sheet.GetFormatName(name);
  sheet.GetOrientation(number);
  sheet.GetProjectionMethod(number);
  sheet.IsDetail(isDetail);
  sheet.GetScale(scale);
  sheet.GetFormatSize(width, height);
  sheet.GetCurrentViewId(number);
  sheet.GetViewCount(number);
  // Asked last of the strings: the standard and the format name went into the same variable, and
  // what it holds now is reported as the sheet's name.
  sheet.GetName(name);

  const CKvDrwGeomEntity* item = nullptr;
  DrwMatrix matrix;
  // No count is asked for; the first status other than done ends the loop. The sheet hands out a
  // plain pointer here, which is not deleted.
  for (std::int32_t i = 0; sheet.GetGeometry(i, item, matrix) == CKV_DONE; ++i) item->GetId(number);
  Json::Array views;
  std::unique_ptr<CKvDrwView> view;
  // Only an index out of range ends this loop. A view that fails for another reason does not hide
  // the views after it.
  for (std::int32_t i = 0; sheet.GetView(i, view) != CKV_OUT_OF_RANGE; ++i)
    if (view) views.push_back(AskView(*view, drawing));
  return Json::Object{{"name", name}, {"size", Json::Array{width, height}}, {"views", std::move(views)}};
}

}  // namespace

// The questions common to all entities of a drawing, be they geometry, annotations or leaders. The
// answers are dropped.
void AskDrawingEntity(const CKvDrwEntity& entity) {
  std::int32_t id = 0;
  bool isShown = false;
  CKvDrwEntity::Category category{};
  DrwGraphicAttributes attributes;
  entity.GetId(id);
  entity.GetCategory(category);
  entity.IsShown(isShown);
  entity.GetGraphicAttributes(attributes);
}

// Opens the drawing, owns it for the length of the survey and passes it to the overload below. A
// drawing that does not open leaves one problem and no sheets.
void AskDrawing(const std::string& path, Report& report) {
  const std::unique_ptr<CKvDrwDocument> drawing(OpenDrawingDocument(path.c_str(), ::DocumentKind::kDrawing));
  if (!drawing) return report.Problem("the drawing does not open");
  AskDrawing(*drawing, report);
}

void AskDrawing(CKvDrwDocument& drawing, Report& report) {
  std::int32_t number = 0;
  std::string name;
  std::array<std::uint8_t, 16> identifier;
  // A missing root is reported, yet the survey goes on, so the sheets that can be read still
  // appear.
  if (drawing.GetRootObjectId(number) != CKV_DONE) report.Problem("the drawing has no root");
  drawing.GetCurrentSheetId(number);
  drawing.GetStandardName(name);
  drawing.GetStandardParentName(name);
  drawing.GetStandardVersion(number);
  drawing.GetContainerIdentifier(identifier);

  Json::Array sheets;
  std::unique_ptr<CKvDrwSheet> sheet;
  // Overwrites the sheet id and the version held by the same variable, so it has to stay next to
  // the loop.
  drawing.GetSheetCount(number);
  for (std::int32_t i = 0; i < number; ++i)
    if (drawing.GetSheet(i, sheet) == CKV_DONE) sheets.push_back(AskSheet(*sheet, drawing));
  report.Set("sheets", std::move(sheets));
}

}  // namespace norvlumo::testing
