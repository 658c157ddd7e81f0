// Draws a sheet of a drawing as SVG: its curves, its texts with frames and leaders, its dimensions. Left out
// are arrow heads, tolerance frames, datums, fonts, and the wrapping of long lines.
//
//   draw_sheet FILE.CATDrawing [SHEET] > sheet.svg
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <numbers>
#include <string>
#include <vector>

#include "norvlumo/reader.h"
#include "printable.h"

namespace {

constexpr double kPi = std::numbers::pi;

using Points = std::vector<DrwPoint>;

double Distance(const DrwPoint& a, const DrwPoint& b) { return std::hypot(b[0] - a[0], b[1] - a[1]); }

DrwPoint Middle(const DrwPoint& a, const DrwPoint& b) { return {(a[0] + b[0]) / 2, (a[1] + b[1]) / 2}; }

DrwPoint Towards(const DrwPoint& from, const DrwPoint& to, double distance) {
  const double length = Distance(from, to);
  if (length == 0) return from;
  return {from[0] + (to[0] - from[0]) * distance / length, from[1] + (to[1] - from[1]) * distance / length};
}

DrwPoint Turned(const DrwPoint& point, const DrwPoint& center, double angle) {
  return DrwViewTransform::Placing(center, angle, 1, center).MapPoint(point);
}

double DirectionOf(const DrwPoint& from, const DrwPoint& to) {
  return std::atan2(to[1] - from[1], to[0] - from[0]);
}

// Counter-clockwise for a positive angle.
Points Arc(const DrwPoint& center, const DrwPoint& start, double angle) {
  constexpr int kPieces = 72;
  Points points;
  for (int i = 0; i <= kPieces; ++i) points.push_back(Turned(start, center, angle * i / kPieces));
  return points;
}

// What a dimension shows: "2x", "R" or a diameter's symbol, the value in its unit, the tolerance.
std::string TextOf(const CKvDrwDimensionValue& value) {
  struct Unit {
    std::int32_t code;
    double size;
    const char* sign;
  };
  constexpr Unit kUnits[] = {{1, 1, ""}, {6, kPi / 180, "°"}, {11, 25.4, "\""}, {14, 304.8, "'"}};

  std::unique_ptr<CKvDrwDimFormat> format;
  std::unique_ptr<CKvDrwDimTolerance> tolerance;
  std::unique_ptr<CKvDrwDimText> texts;
  std::vector<std::string> first, before;
  std::int32_t code = 1;
  double measured = 0, step = 0, lower = 0, upper = 0;
  std::string shown;
  value.GetValue(measured);
  if (value.GetFormat(format) == CKV_DONE) format->GetFormatInt3(code), format->GetFormatDouble0(step);
  const Unit* unit = std::ranges::find(kUnits, code, &Unit::code);
  if (unit == std::end(kUnits)) unit = kUnits;

  const auto number = [&](const char* pattern, double inUnit) {
    char characters[40];
    std::snprintf(characters, sizeof characters, pattern, inUnit);
    return std::string(characters) + unit->sign;
  };
  value.GetValueText(shown);
  measured /= unit->size;
  if (step > 0) measured = std::floor(measured / step + 0.5) * step;
  if (shown.empty()) shown = number("%.9g", measured);

  if (value.GetText(texts) == CKV_DONE && texts) texts->GetTexts1To4(first), texts->GetTexts5And6(before);
  if (!before.empty()) shown.insert(0, before[0] == "<DIAMETER>" ? "Ø" : before[0]);
  if (!first.empty()) shown.insert(0, first[0]);

  if (value.GetTolerance(tolerance) != CKV_DONE || !tolerance) return shown;
  tolerance->GetFirstValue(lower);
  tolerance->GetSecondValue(upper);
  if (lower == -upper && upper != 0) return shown + " ±" + number("%.9g", upper / unit->size);
  for (const double limit : {upper, lower})
    if (limit != 0) shown += ' ' + number("%+.9g", limit / unit->size);
  return shown;
}

// Prints SVG. Points are those of the paper, whose y runs upwards.
class Paper {
public:
  Paper(double width, double height) : height_(height) {
    std::printf(
        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"%gmm\" height=\"%gmm\" viewBox=\"0 0 %g %g\">\n",
        width, height, width, height);
  }
  ~Paper() { std::puts("</svg>"); }

  void Draw(const Points& points, const DrwGraphicAttributes& look = {}) const {
    const char* dashes = look.lineType == 3 ? "4 1.5" : look.lineType == 4 ? "7 1 1 1" : "none";
    std::printf(
        "<polyline fill=\"none\" stroke=\"rgb(%d,%d,%d)\" stroke-width=\"%g\" stroke-dasharray=\"%s\" "
        "points=\"",
        look.color.red, look.color.green, look.color.blue, look.thickness == 1 ? 0.13 : 0.35, dashes);
    for (const auto& [x, y] : points) std::printf("%g,%g ", x, height_ - y);
    std::puts("\"/>");
  }

  // The height is that of the capitals. The baseline lies below the point, in the text's own direction.
  void Write(std::string_view text, const DrwPoint& point, double degrees, double below, double height,
             const char* anchor = "middle") const {
    std::printf(
        "<text transform=\"translate(%g %g) rotate(%g)\" y=\"%g\" font-family=\"sans-serif\" "
        "font-size=\"%g\" text-anchor=\"%s\">",
        point[0], height_ - point[1], -degrees, below, 1.44 * height, anchor);
    // The text is the document's, so a stranger's.
    for (const char byte : Printable(text)) {
      if (byte == '&' || byte == '<')
        std::printf("&#%d;", byte);
      else
        std::putchar(byte);
    }
    std::puts("</text>");
  }

private:
  double height_;
};

class ViewPicture {
public:
  ViewPicture(CKvDrwDocument& drawing, const CKvDrwView& view, const Paper& paper)
      : drawing_(drawing), paper_(paper) {
    DrwMatrix matrix;
    view.GetMatrix(matrix);
    toPaper_ = DrwViewTransform::Of(matrix);

    CKvDrwView::Item item;
    bool isShown = true;
    for (int i = 0; view.GetGeometry(i, item) != CKV_OUT_OF_RANGE; ++i)
      if (item && item->IsShown(isShown) == CKV_DONE && isShown) DrawItem(*item);
    std::unique_ptr<CKvDrwAnnotationEntity> annotation;
    for (int i = 0; view.GetAnnotation(i, annotation) == CKV_DONE; ++i) {
      if (annotation->IsShown(isShown) == CKV_DONE && !isShown) continue;
      if (const auto* text = dynamic_cast<CKvDrwText*>(annotation.get())) DrawText(*text);
      if (const auto* dimension = dynamic_cast<CKvDrwDimension*>(annotation.get())) DrawDimension(*dimension);
    }
  }

private:
  void DrawItem(const CKvDrwGeomEntity& item) const {
    Points points;
    std::unique_ptr<CKvDrw2DBSplineCurve> converted;
    if (const auto* spline = dynamic_cast<const CKvDrw2DSplineCurve*>(&item))
      drawing_.ConvertSplineToBSpline(*spline, converted);
    const auto* curve = converted ? converted.get() : dynamic_cast<const CKvDrw2DCurve*>(&item);
    const auto* line = dynamic_cast<const CKvDrw2DLine*>(curve);
    if (DrwBox box; line != nullptr && line->GetBoundingBox(box) != CKV_DONE) return;  // without ends
    if (curve != nullptr) {
      const int pieces = line != nullptr ? 1 : 72;
      double start = 0, end = 0;
      curve->GetStartParameter(start);
      curve->GetEndParameter(end);
      DrwPoint point;
      for (int i = 0; i <= pieces; ++i)
        if (curve->Evaluate(start + (end - start) * i / pieces, &point) == CKV_DONE) points.push_back(point);
    } else if (const auto* chain = dynamic_cast<const CKvDrw2DPolyLine*>(&item)) {
      DrwPoint point;
      for (int i = 0; chain->GetPoint(i, point) == CKV_DONE; ++i) points.push_back(point);
    }
    DrwGraphicAttributes look;
    item.GetGraphicAttributes(look);
    DrawInView(points, look);
  }

  void DrawInView(Points points, const DrwGraphicAttributes& look = {}) const {
    for (DrwPoint& point : points) point = toPaper_.MapPoint(point);
    if (points.size() > 1) paper_.Draw(points, look);
  }

  void DrawText(const CKvDrwText& inView) const {
    const CKvDrwText text({*inView.GetSpecObject(), drawing_, toPaper_});
    TPSTextData data;
    DrwTextStyle style;
    TPSTextFrame frame;
    DrwBox box;
    std::string characters;
    text.GetTextData(data, style);
    text.GetFrame(frame);
    if (CKvDrwText::ComputeTextBox(data, frame, box) != CKV_DONE) return;  // empty
    data.formatted->GetText(characters);

    // The anchors count down the left, the middle and the right of the text.
    constexpr const char* kColumns[] = {"start", "middle", "end"};
    const int anchor = std::clamp(frame.anchor, 1, 9) - 1;
    const double lineHeight = 1.73 * style.height + frame.lineSpacing;
    const auto lines = static_cast<double>(1 + std::ranges::count(characters, '\n'));
    double below = 1.39 * style.height - lines * lineHeight * (anchor % 3) / 2;
    for (std::size_t start = 0, end = 0; end != std::string::npos; start = end + 1, below += lineHeight) {
      end = characters.find('\n', start);
      paper_.Write(std::string_view(characters).substr(start, end - start), {data.x, data.y},
                   data.angle == -90 ? 90 : data.angle, below, style.height, kColumns[anchor / 3]);
    }

    constexpr std::int32_t kRectangle = 1, kCircle = 3;
    const DrwPoint center = Middle({box.xMin, box.yMin}, {box.xMax, box.yMax});
    const double radius = frame.frameType == kCircle ? Distance(center, {box.xMax, box.yMax}) : 0;
    if (frame.frameType == kCircle) paper_.Draw(Arc(center, {center[0] + radius, center[1]}, 2 * kPi));
    if (frame.frameType == kRectangle) {
      paper_.Draw({{box.xMin, box.yMin},
                   {box.xMax, box.yMin},
                   {box.xMax, box.yMax},
                   {box.xMin, box.yMax},
                   {box.xMin, box.yMin}});
    }
    std::unique_ptr<CKvDrwAnnotationEntity> leader;
    for (int i = 0; text.GetLeader(i, leader) == CKV_DONE; ++i) {
      TPSLeaderStart start;
      dynamic_cast<CKvDrwLeader&>(*leader).GetStartPoint(start);
      const DrwPoint tip{start.x, start.y};
      if (radius != 0)
        paper_.Draw({tip, Towards(center, tip, radius)});
      else
        DrawLeader(tip, box, box.yMax - lineHeight / 2);
    }
  }

  // To the nearer side of a text.
  void DrawLeader(const DrwPoint& tip, const DrwBox& text, double firstLine) const {
    const bool isLeft = tip[0] < (text.xMin + text.xMax) / 2;
    const double side = isLeft ? text.xMin : text.xMax, otherSide = isLeft ? text.xMax : text.xMin;
    const double outwards = isLeft ? -1 : 1;
    std::string standard;
    drawing_.GetStandardParentName(standard);
    if (standard == "ANSI" || standard == "ASME") {
      paper_.Draw({tip, {side + 5 * outwards, firstLine}, {side + 2 * outwards, firstLine}});
    } else {
      paper_.Draw({tip, {side + 3 * outwards, text.yMin}, {otherSide, text.yMin}});
    }
  }

  void DrawDimension(const CKvDrwDimension& dimension) const {
    std::unique_ptr<CKvDrwDimExtLine> extension;
    std::unique_ptr<CKvDrwDimensionLine> line;
    std::unique_ptr<CKvDrwDimensionValue> value;
    CKvDrwDimPart::Segment first, second, ends;
    dimension.GetExtensionLine(extension);
    dimension.GetDimensionLine(line);
    dimension.GetDimensionValue(value);
    if (!extension || !line || !value || line->GetEndPoints(ends) != CKV_DONE) return;
    if (extension->GetLines(first, second) == CKV_DONE) {
      DrawInView({first[0], first[1]});
      DrawInView({second[0], second[1]});
    }

    constexpr std::int32_t kAngle = 4, kAlong = 2;
    std::int32_t code = -1, reading = 0;
    double shift = 0, lift = 0, measured = 0;
    DrwPoint center;
    dimension.GetInstanceCode(code);
    value->GetStyleInt5(reading);
    value->GetInstValues(shift, lift);
    value->GetValue(measured);
    line->GetCenter(center);
    shift *= toPaper_.MapLength(code == 2 || code == 9 ? -1 : 1);

    const std::string text = TextOf(*value);
    DrwTextStyle style;
    std::unique_ptr<CKvDrwDimText> texts;
    if (value->GetText(texts) == CKV_DONE && texts) texts->GetTextStyle(style);

    const DrwPoint start = toPaper_.MapPoint(ends[0]), end = toPaper_.MapPoint(ends[1]);
    DrwPoint place = Towards(Middle(start, end), end, shift);
    double direction = DirectionOf(start, end);
    if (code == kAngle) {
      center = toPaper_.MapPoint(center);
      double sweep = std::remainder(DirectionOf(center, end) - DirectionOf(center, start), 2 * kPi);
      if (measured > kPi) sweep -= std::copysign(2 * kPi, sweep);
      paper_.Draw(Arc(center, start, sweep));
      place = Turned(start, center, sweep / 2 + std::copysign(shift / Distance(center, start), sweep));
      direction = DirectionOf(center, place) + kPi / 2;
    } else if (std::abs(shift) <= Distance(start, end) / 2) {
      paper_.Draw({start, end});
    } else {  // on to the far side of a value that stands beyond the end
      const double width = 0.875 * style.height * static_cast<double>(text.size());
      paper_.Draw({shift > 0 ? start : end, Towards(place, shift > 0 ? end : start, -width / 2)});
    }

    // Read from below or from the right.
    const double degrees = std::remainder(direction * 180 / kPi, 180);
    paper_.Write(text, place, reading == kAlong ? (degrees < -89.9 ? degrees + 180 : degrees) : 0,
                 lift == 0 ? style.height / 2 : -lift, style.height);
  }

  CKvDrwDocument& drawing_;
  const Paper& paper_;
  DrwViewTransform toPaper_;
};

void DrawSheet(CKvDrwDocument& drawing, const CKvDrwSheet& sheet) {
  double width = 0, height = 0;
  sheet.GetFormatSize(width, height);
  const Paper paper(width, height);
  std::unique_ptr<CKvDrwView> view;
  for (int i = 0; sheet.GetView(i, view) != CKV_OUT_OF_RANGE; ++i) {
    std::unique_ptr<CKvDrwViewMakeUp> makeUp;
    bool isShown = true;
    if (view && view->GetMakeUp(makeUp) == CKV_DONE) makeUp->GetVisibility(isShown);
    if (view && isShown) ViewPicture(drawing, *view, paper);
  }
}

}  // namespace

int main(int argc, char** argv) {
  const int number = argc == 3 ? std::atoi(argv[2]) : 1;
  if (argc < 2 || argc > 3) {
    std::fputs("usage: draw_sheet FILE.CATDrawing [SHEET] > sheet.svg\n", stderr);
    return 2;
  }
  const std::unique_ptr<CKvDrwDocument> drawing(OpenDrawingDocument(argv[1], DocumentKind::kProbe));
  std::unique_ptr<CKvDrwSheet> sheet;
  if (!drawing || drawing->GetSheet(number - 1, sheet) != CKV_DONE) {
    const std::string failure = WholeDocument(argv[1]).GetFailure();
    std::fprintf(stderr, "%s: %s\n", argv[1], failure.empty() ? "no such sheet" : Printable(failure).c_str());
    return 1;
  }
  DrawSheet(*drawing, *sheet);
}
