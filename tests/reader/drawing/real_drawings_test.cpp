// Real drawings, held against what they store twice: boxes, paper, values, twins.
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <numbers>
#include <set>

#include "norvlumo/reader.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "tests/support/samples.h"

namespace norvlumo::drawing {
namespace {

// Their "DrwBox2D" is stale: the geometry fills the view's other box, "DrwBox", and the file's preview shows
// it.
const std::set<std::string> kViewsWithStaleBoxes{
    "57/CAD/partingplace.CATDrawing: Front view",
    "85/Drawing1.CATDrawing: Vue de face",
    "85/Drawing1.CATDrawing: Vue arrière",
    "85/Drawing1.CATDrawing: Vue isométrique",
};
// Its circle is larger than the geometry, on whose box V5 centres such a view.
constexpr std::string_view kDetailSmallerThanItsCircle = "85/Drawing1.CATDrawing: Détail B";
// Its dimensions give true lengths, which it shows shortened.
constexpr std::string_view kViewWithTrueLengths = "83/Drawing1.CATDrawing: Isometric view";
// Its holes have other sizes.
constexpr std::string_view kTwinOfAnotherState = "sled scs drawing.CATDrawing";
// How many views their authors left beside the paper or over its edge.
const std::map<std::string, int> kViewsOffThePaper{
    // The previews in these files show them there.
    {"07/Drawing1-final.CATDrawing", 1},
    {"07/Drawing1_carcasa.CATDrawing", 1},
    {"07/Drawing_ Aripa.CATDrawing", 3},
    {"41/drawing/Plaque horizontal externe rotor.CATDrawing", 2},
    {"41/drawing/Repartiteur circulaire rotor.CATDrawing", 1},
    {"41/drawing/plaque horizontale externe pour pied de stator.CATDrawing", 2},
    {"41/drawing/plaque horizontale externe stator.CATDrawing", 2},
    {"85/Drawing1.CATDrawing", 8},
    // These are spaced for the scale 1, and kept their places when the sheet's scale was reduced.
    {"16/CAD/Drawing1BANCADA.CATDrawing", 2},
    {"16/CAD/Drawing2VIDRO.CATDrawing", 1},
    {"16/CAD/Drawingbancada.CATDrawing", 1},
    {"16/CAD/Drawingtempera.CATDrawing", 1},
};

// Holds references only, to objects that ForViewsOf replaces as it goes on. A visitor must not
// keep it beyond its call.
struct RealView {
  const std::string& path;
  const CKvDrwDocument& drawing;
  const CKvDrwSheet& sheet;
  const CKvDrwView& view;

  // Cuts off the sample folder and one separator, so the path must start with that folder. The
  // result is the key used in the tables above.
  std::string File() const { return path.substr(testing::SampleFolder().size() + 1); }
  std::string Name() const {
    std::string name;
    view.GetName(name);
    return File() + ": " + name;
  }
  // Gives the raw feature behind the view, so that a test can compare what the reader answers with
  // what the file stores.
  const Object* Stored() const {
    std::int32_t id = 0;
    view.GetId(id);
    return FeatureIn(drawing.GetBlock(), id);
  }
  DrwViewTransform ToPaper() const {
    DrwMatrix matrix;
    EXPECT_EQ(view.GetMatrix(matrix), CKV_DONE) << Name();
    return DrwViewTransform::Of(matrix);
  }
  DrwPoint Position() const {
    std::unique_ptr<CKvDrwViewMakeUp> makeUp;
    DrwPoint position{};
    EXPECT_TRUE(view.GetMakeUp(makeUp) == CKV_DONE && makeUp->GetPosition(position) == CKV_DONE) << Name();
    return position;
  }
};

template <typename Visit>
void ForViewsOf(const std::string& path, Visit visit) {
  const std::unique_ptr<CKvDrwDocument> drawing(OpenDrawingDocument(path.c_str(), DocumentKind::kProbe));
  std::int32_t count = 0;
  // A failure here leaves this function only; the caller goes on with the next file.
  ASSERT_TRUE(drawing && drawing->GetSheetCount(count) == CKV_DONE && count > 0) << path;
  std::unique_ptr<CKvDrwSheet> sheet;
  std::unique_ptr<CKvDrwView> view;
  for (std::int32_t i = 0; drawing->GetSheet(i, sheet) == CKV_DONE; ++i) {
    // Only CKV_OUT_OF_RANGE ends the loop. A view that cannot be given is passed over, and those
    // after it are still visited.
    for (std::int32_t j = 0; sheet->GetView(j, view) != CKV_OUT_OF_RANGE; ++j)
      if (view) visit(RealView{path, *drawing, *sheet, *view});
  }
}

template <typename Visit>
void ForRealViews(Visit visit) {
  // A file of a release that is not read is left out; a file with another probe result must open
  // and have a sheet.
  for (const std::string& path : testing::Samples(".CATDrawing"))
    if (ProbeDocument(path).result != DocumentProbe::kReleaseNotRead) ForViewsOf(path, visit);
}

// Of its generated lines, arcs and ellipses.
std::optional<DrwBox> GeneratedBox(const CKvDrwView& view) {
  // Stays empty when no item gives a box, which tells a view without such geometry from one with a
  // box at the origin.
  std::optional<DrwBox> whole;
  CKvDrwView::Item item;
  for (std::int32_t i = 0; view.GetGeneratedGeometry(i, item) != CKV_OUT_OF_RANGE; ++i) {
    DrwBox box;
    const auto* line = dynamic_cast<CKvDrw2DLine*>(item.get());
    const auto* conic = dynamic_cast<CKvDrw2DConic*>(item.get());
    // Other kinds of item, and lines or conics without a box, are left out and do not spoil the
    // whole.
    if ((line ? line->GetBoundingBox(box) : conic ? conic->GetBoundingBox(box) : CKV_NOTHING) != CKV_DONE)
      continue;
    if (!whole) whole = box;
    whole->Add(box);
  }
  return whole;
}

// The slack widens the outer box on all four sides, in the unit of the boxes. A NaN on any side
// makes the answer false.
bool LiesIn(const DrwBox& inner, const DrwBox& outer, double slack) {
  return inner.xMin >= outer.xMin - slack && inner.xMax <= outer.xMax + slack &&
         inner.yMin >= outer.yMin - slack && inner.yMax <= outer.yMax + slack;
}

double Distance(const DrwPoint& a, const DrwPoint& b) { return std::hypot(a[0] - b[0], a[1] - b[1]); }

TEST(RealDrawings, GeneratedGeometryLiesInItsStoredBoxAndOnThePaper) {
  NORVLUMO_NEED_SAMPLES();
  int views = 0;
  std::map<std::string, int> offThePaper;
  ForRealViews([&](const RealView& real) {
    const auto box = GeneratedBox(real.view);
    const Data stored(Referenced(Referenced(real.Stored(), "HlrViewattr"), "DrwBox2D"), "DrwBox2DData");
    if (!box) return;
    ++views;
    // The second and third stored numbers change places on the way into the box.
    const DrwBox storedBox{stored.Real(0), stored.Real(2), stored.Real(1), stored.Real(3)};
    // An equality, not a one-way check: a view listed as stale must really fall outside its stored
    // box, so an entry that no longer applies fails too.
    EXPECT_EQ(LiesIn(*box, storedBox, 0.01), !kViewsWithStaleBoxes.contains(real.Name())) << real.Name();

    DrwBox paper;
    real.sheet.GetFormatSize(paper.xMax, paper.yMax);
    // All four corners are mapped, since a view may be turned. At 45 degrees the corners (0, 0)
    // and (1, 1) of a unit square land on one vertical line, and these two alone would give a box
    // without width.
    DrwBox placed = DrwBox::At(real.ToPaper().MapPoint({box->xMin, box->yMin}));
    for (const double x : {box->xMin, box->xMax})
      for (const double y : {box->yMin, box->yMax}) placed.Add(real.ToPaper().MapPoint({x, y}));
    if (LiesIn(placed, paper, 0.01)) return;
    ++offThePaper[real.File()];
    // A view off the paper must at least have its position within its own geometry, which tells a
    // view left there by its author from one placed by a wrong matrix.
    EXPECT_TRUE(LiesIn(DrwBox::At(real.Position()), placed, 0.01)) << real.Name();
  });
  RecordProperty("views", views);
  // Guards against a run that passes because nothing was compared.
  EXPECT_GT(views, 100);
  // Compares the whole map, so an additional view, a missing one and a different count for a file
  // all fail.
  EXPECT_EQ(offThePaper, kViewsOffThePaper);
}

TEST(RealDrawings, ADetailHasTheCenterOfItsCircleAtItsPosition) {
  NORVLUMO_NEED_SAMPLES();
  int details = 0;
  ForRealViews([&](const RealView& real) {
    if (real.Name() == kDetailSmallerThanItsCircle) return;
    for (const Object* element :
         Listed(Referenced(Referenced(real.Stored(), "Operator"), "Sketch"), "_FtrList")) {
      if (!Is(element, spec_type::kSketchCircle)) continue;
      // The first two numbers of the circle's block are its centre in the view. Mapped to the
      // paper, it must meet the view's position to within 0.001.
      EXPECT_LT(Distance(real.ToPaper().MapPoint(RealsFrom<2>(element, "DataBloc")), real.Position()), 0.001)
          << real.Name();
      ++details;
    }
  });
  EXPECT_GT(details, 0);
}

TEST(RealDrawings, SketchedCurvesEndAtTheirStoredPoints) {
  NORVLUMO_NEED_SAMPLES();
  int ends = 0;
  ForRealViews([&](const RealView& real) {
    CKvDrwView::Item item;
    for (std::int32_t i = 0; real.view.GetSketchGeometry(i, item) != CKV_OUT_OF_RANGE; ++i) {
      // Sketched points and other items that are not curves have no ends to compare.
      const auto* curve = dynamic_cast<CKvDrw2DCurve*>(item.get());
      if (curve == nullptr) continue;
      double start = 0, end = 0;
      DrwPoint first{}, last{};
      curve->GetStartParameter(start), curve->GetEndParameter(end);
      curve->Evaluate(start, &first), curve->Evaluate(end, &last);
      for (const char* name : {"StartPoint", "EndPoint"}) {
        const auto stored = DataBloc<2>(Referenced(curve->GetSpecObject(), name));
        if (!stored) continue;
        // A stored point may match either end of the curve, because a reversed sense can make the
        // stored start the end of the evaluated range.
        EXPECT_LT(std::min(Distance(*stored, first), Distance(*stored, last)), 0.001)
            << real.Name() << ", item " << i;
        // Counts the comparisons made, not the curves, as a curve may have both stored points, one
        // or none.
        ++ends;
      }
    }
  });
  RecordProperty("ends", ends);
  EXPECT_GT(ends, 100);
}

TEST(RealDrawings, AViewHasAllItsGeneratedItemsAndNamesTheirSource) {
  NORVLUMO_NEED_SAMPLES();
  int sourcesFound = 0;
  ForRealViews([&](const RealView& real) {
    std::int32_t generated = 0, secondary = 0;
    real.view.GetGeneratedCount(generated);
    real.view.GetSecondaryGeneratedCount(secondary);
    const auto listed = Listed(Referenced(real.Stored(), "HlrViewattr"), "GeneratedGeometry");
    // Area fills stand in the stored list but in neither of the reader's counts, so they are added
    // to make the sum come out.
    const auto isAreaFill = [](const Object* item) { return IsA(item, "CATEarlyGenShape"); };
    EXPECT_EQ(generated + secondary + std::ranges::count_if(listed, isAreaFill), std::ssize(listed))
        << real.Name();
    // Without generated items there need be no source document to ask for.
    if (generated == 0) return;
    std::string path;
    bool found = false, matches = false;
    EXPECT_EQ(real.view.GetLinkedDocument(0, path, found, matches), CKV_DONE) << real.Name();
    EXPECT_TRUE(path.ends_with(".CATPart") || path.ends_with(".CATProduct")) << real.Name() << ": " << path;
    // Adds 1 only if the source was found and also matches. The samples need not contain the
    // source of every view, so the test asks for at least one.
    sourcesFound += found && matches;
  });
  EXPECT_GT(sourcesFound, 0);
}

TEST(RealDrawings, OpenThroughTheManager) {
  NORVLUMO_NEED_SAMPLES();
  CKvManager* manager = nullptr;
  GetReaderManager(manager);
  for (const std::string& path : testing::Samples(".CATDrawing")) {
    CKvDrwDocument* opened = nullptr;
    const CKv_ERROR status = manager->OpenDrawing(path.c_str(), opened, DocumentKind::kProbe);
    // Takes ownership at once, whatever the status; a null pointer is fine here.
    const std::unique_ptr<CKvDrwDocument> drawing(opened);
    std::int32_t root = 0;
    // Works both ways: what the probe calls readable must open, and a release that is not read
    // must be refused. The && keeps the drawing untouched when opening failed.
    EXPECT_EQ(status == CKV_DONE && drawing->GetRootObjectId(root) == CKV_DONE,
              ProbeDocument(path).result != DocumentProbe::kReleaseNotRead)
        << path;
  }
}

TEST(RealDrawings, EveryItemGivesFinitePoints) {
  NORVLUMO_NEED_SAMPLES();
  std::map<CKvDrwGeomEntity::Type, int> types;
  ForRealViews([&](const RealView& real) {
    CKvDrwView::Item item;
    for (std::int32_t i = 0; real.view.GetGeometry(i, item) != CKV_OUT_OF_RANGE; ++i) {
      // In this lambda an ASSERT ends the current view only, and the remaining views are still
      // checked.
      ASSERT_TRUE(item) << real.Name() << ", item " << i;
      CKvDrwGeomEntity::Type type{};
      item->GetGeometryType(type);
      ++types[type];
      DrwPoint point;
      // A point has no parameters, so it is asked directly. Whatever is not a point must be a
      // curve, or the next ASSERT fails.
      if (const auto* dot = dynamic_cast<CKvDrw2DPoint*>(item.get())) {
        ASSERT_EQ(dot->GetPoint(point), CKV_DONE) << real.Name() << ", item " << i;
        continue;
      }
      const auto* curve = dynamic_cast<CKvDrw2DCurve*>(item.get());
      double start = 0, end = 0;
      ASSERT_TRUE(curve && curve->GetStartParameter(start) == CKV_DONE &&
                  curve->GetEndParameter(end) == CKV_DONE)
          << real.Name() << ", item " << i << " of type " << type;
      // Takes both ends and the middle. The order of start and end does not matter, so reversed
      // lines need no special case.
      for (const double t : {start, (start + end) / 2, end})
        ASSERT_EQ(curve->Evaluate(t, &point), CKV_DONE) << real.Name() << ", item " << i;
    }
  });
  EXPECT_GE(types.size(), 5u);
}

// Tells whether the dimension's value can be found again in its own line. The kind of dimension is
// not asked: the value may be the distance of the ends or the angle between them.
bool IsWhatItsLineSpans(const CKvDrwDimension& dimension) {
  std::unique_ptr<CKvDrwDimensionValue> part;
  std::unique_ptr<CKvDrwDimensionLine> line;
  dimension.GetDimensionValue(part);
  dimension.GetDimensionLine(line);
  double value = 0;
  CKvDrwDimPart::Segment ends;
  DrwPoint center;
  if (part->GetValue(value) != CKV_DONE || line->GetEndPoints(ends) != CKV_DONE) return false;
  line->GetCenter(center);
  const auto direction = [&](const DrwPoint& end) {
    return std::atan2(end[1] - center[1], end[0] - center[0]);
  };
  // The angle at the centre, in radians, from two directions that lie between -pi and pi.
  // Directions of 3 and -3 differ by 6, while the smaller angle is 2 * pi - 6, about 0.28, so both
  // are accepted.
  const double angle = std::abs(direction(ends[0]) - direction(ends[1]));
  return std::ranges::any_of(std::array{Distance(ends[0], ends[1]), angle, 2 * std::numbers::pi - angle},
                             [&](double spanned) { return std::abs(spanned - value) < 0.001; });
}

TEST(RealDrawings, EveryDimensionIsReachedOnceAndMeasuresItsLine) {
  NORVLUMO_NEED_SAMPLES();
  std::ptrdiff_t dimensions = 0;
  ForRealViews([&](const RealView& real) {
    // By their fathers, where the reader goes by lists.
    std::multiset<const Object*> stored, reached;
    for (std::int32_t i = 0; const Object* feature = Block::GetFeature(real.drawing.GetBlock(), i); ++i) {
      // Starts at null for features that are not dimensions, and the loop below then ends at once.
      // For a dimension it climbs from father to father until it meets this view or runs out.
      const Object* above = Is(feature, drafting_type::kDimension) ? feature : nullptr;
      while (above != nullptr && above != real.Stored()) above = Object::GetFather(above);
      if (above != nullptr) stored.insert(feature);
    }
    CKvDrwAnnotationEntity::Annotation annotation;
    for (std::int32_t i = 0; real.view.GetAnnotation(i, annotation) == CKV_DONE; ++i) {
      const auto* dimension = dynamic_cast<CKvDrwDimension*>(annotation.get());
      if (dimension == nullptr) continue;
      // A multiset keeps repeats, so a dimension that the reader gives twice no longer equals the
      // stored set.
      reached.insert(dimension->GetSpecObject());
      EXPECT_TRUE(IsWhatItsLineSpans(*dimension) || real.Name() == kViewWithTrueLengths)
          << real.Name() << ", annotation " << i;
    }
    EXPECT_EQ(reached, stored) << real.Name();
    dimensions += std::ssize(reached);
  });
  EXPECT_GT(dimensions, 100);
}

// A line by its ends, a circle or an arc by its centre and, as both coordinates, its radius.
struct Stroke {
  bool isRound;
  DrwPoint first, second;

  // A line matches in either direction, since the two files may start it at different ends. Round
  // strokes compare centre and radius only, so an arc matches a full circle with the same ones.
  bool Matches(const Stroke& other) const {
    const auto isNear = [](const DrwPoint& a, const DrwPoint& b) { return Distance(a, b) < 0.001; };
    return isRound == other.isRound &&
           ((isNear(first, other.first) && isNear(second, other.second)) ||
            (!isRound && isNear(first, other.second) && isNear(second, other.first)));
  }
};

// Of the section "ENTITIES". The file does not tell its unit.
std::vector<Stroke> ReadDxfStrokes(const std::filesystem::path& file, double unit) {
  std::ifstream in(file);
  std::vector<Stroke> strokes;
  std::string section, entity, value;
  std::map<int, double> reals;
  // A DXF file is a sequence of pairs, a line with a group code and a line with its value. The
  // rest of the code's line must be skipped first, or getline would return that remainder and not
  // the value.
  for (int code = 0; in >> code && in.ignore(100, '\n') && std::getline(in, value);) {
    if (value.ends_with('\r')) value.pop_back();
    if (code == 2 && entity == "SECTION") section = value;
    // Numbers are gathered by code until a code 0 opens the next entity, and only then is the
    // entity before it complete. For a LINE with 10 = 1, 20 = 2, 11 = 4 and 21 = 2, the next 0
    // adds the stroke from (1, 2) to (4, 2).
    if (code != 0) {
      reals[code] = unit * std::atof(value.c_str());
      continue;
    }
    // A code that the entity did not give reads as 0, as the map creates it.
    const DrwPoint first{reals[10], reals[20]};
    if (section == "ENTITIES" && entity == "LINE") strokes.push_back({false, first, {reals[11], reals[21]}});
    if (section == "ENTITIES" && (entity == "CIRCLE" || entity == "ARC"))
      strokes.push_back({true, first, {reals[40], reals[40]}});
    entity = value;
    // Must follow the use of the numbers, and keeps them from leaking into the next entity.
    reals.clear();
  }
  return strokes;
}

std::vector<Stroke> StrokesOnPaper(const CKvDrwSheet& sheet) {
  std::vector<Stroke> strokes;
  const CKvDrwGeomEntity* item = nullptr;
  DrwMatrix matrix;
  // An item comes with the matrix of its own view, so strokes of different views end up in the one
  // system of the sheet. Items that are neither lines nor arcs are left out, as the DXF side reads
  // no others.
  for (std::int32_t i = 0; sheet.GetGeometry(i, item, matrix) == CKV_DONE; ++i) {
    const auto toPaper = DrwViewTransform::Of(matrix);
    DrwPoint first{}, second{};
    double a = 0, b = 0;
    if (const auto* line = dynamic_cast<const CKvDrw2DLine*>(item)) {
      line->GetStartParameter(a), line->GetEndParameter(b);
      line->Evaluate(a, &first), line->Evaluate(b, &second);
      strokes.push_back({false, toPaper.MapPoint(first), toPaper.MapPoint(second)});
    } else if (const auto* arc = dynamic_cast<const CKvDrw2DArc*>(item)) {
      arc->GetCenter(first), arc->GetRadius(a);
      // Centre and radius are both mapped, since the view's scale changes the radius too.
      strokes.push_back({true, toPaper.MapPoint(first), {toPaper.MapLength(a), toPaper.MapLength(a)}});
    }
  }
  return strokes;
}

// Looks in one direction only, so the test calls it both ways to find missing and surplus strokes.
// Repeated strokes may share one partner.
bool AreAllIn(const std::vector<Stroke>& some, const std::vector<Stroke>& all) {
  return std::ranges::all_of(some, [&](const Stroke& one) {
    return std::ranges::any_of(all, [&](const Stroke& other) { return one.Matches(other); });
  });
}

TEST(RealDrawings, LinesAndCirclesAreThoseOfTheirTwins) {
  NORVLUMO_NEED_SAMPLES();
  std::size_t strokes = 0;
  for (const std::string& path : testing::Samples(".CATDrawing")) {
    const auto twin = std::filesystem::path(path).replace_extension(".dxf");
    if (!std::filesystem::exists(twin) || path.ends_with(kTwinOfAnotherState)) continue;
    const CKvDrwDocument drawing(path);
    std::unique_ptr<CKvDrwSheet> sheet;
    ASSERT_EQ(drawing.GetSheet(0, sheet), CKV_DONE);
    const std::vector<Stroke> ours = StrokesOnPaper(*sheet);
    // As the unit is unknown, the twin is tried with its numbers as they are and then times 25.4.
    // One of the two must fit the whole sheet.
    const auto agreesIn = [&](double unit) {
      const std::vector<Stroke> theirs = ReadDxfStrokes(twin, unit);
      return AreAllIn(ours, theirs) && AreAllIn(theirs, ours);
    };
    EXPECT_TRUE(agreesIn(1) || agreesIn(25.4)) << path;
    strokes += ours.size();
  }
  EXPECT_GT(strokes, 50u);
}

TEST(RealDrawings, EveryTextWithCharactersHasABoxAroundItsAnchor) {
  NORVLUMO_NEED_SAMPLES();
  int texts = 0, withLeaders = 0;
  ForRealViews([&](const RealView& real) {
    CKvDrwAnnotationEntity::Annotation annotation;
    for (std::int32_t i = 0; real.view.GetAnnotation(i, annotation) == CKV_DONE; ++i) {
      const auto* text = dynamic_cast<CKvDrwText*>(annotation.get());
      TPSTextData data;
      DrwTextStyle style;
      TPSTextFrame frame;
      if (text == nullptr) continue;
      ASSERT_EQ(text->GetTextData(data, style), CKV_DONE);
      // A text without characters has no box to ask for.
      if (data.text.empty()) continue;
      text->GetFrame(frame);
      DrwBox box, whole;
      ASSERT_EQ(CKvDrwText::ComputeTextBox(data, frame, box), CKV_DONE) << real.Name() << ": " << data.text;
      text->GetBoundingBox(whole);
      // The box must have a height and hold the anchor up to rounding. The whole box must hold it
      // with no slack at all, because it may add to the text's box but not shrink it.
      EXPECT_TRUE(box.yMax > box.yMin && LiesIn(DrwBox::At({data.x, data.y}), box, 1e-9) &&
                  LiesIn(box, whole, 0));
      ++texts;
      // Counts the texts whose whole box goes beyond that of their characters, which shows that
      // leaders do take part in it.
      withLeaders += whole != box;
    }
  });
  EXPECT_GT(texts, 100);
  EXPECT_GT(withLeaders, 5);
}

}  // namespace
}  // namespace norvlumo::drawing
