#include "sheet_drawing.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <initializer_list>
#include <numbers>
#include <string>
#include <utility>
#include <vector>

#include "../printable.h"
#include "dimension_layout.h"

namespace {

constexpr double kPi = std::numbers::pi;

using Points = std::vector<DrwPoint>;

double Distance(const DrwPoint& a, const DrwPoint& b) { return std::hypot(b[0] - a[0], b[1] - a[1]); }

DrwPoint Towards(const DrwPoint& from, const DrwPoint& to, double distance) {
  const double length = Distance(from, to);
  if (length == 0) return from;
  return {from[0] + (to[0] - from[0]) * distance / length, from[1] + (to[1] - from[1]) * distance / length};
}

DrwPoint MiddleOf(const DrwBox& box) { return {(box.xMin + box.xMax) / 2, (box.yMin + box.yMax) / 2}; }

// The room that a text takes before it is turned about its place.
struct TextBlock {
  DrwPoint place;
  double degrees;
  DrwBox box;
};

// The same text in a circle, which has it in its middle. The place is an anchor of the square about the
// circle; anchors count down the left, the middle and the right.
DrwBox InCircle(const TextBlock& text, std::int32_t anchor) {
  const auto& [left, right, low, high] = text.box;
  const double radius = Distance({left, low}, {right, high}) / 2;
  const std::int32_t index = std::clamp(anchor, 1, 9) - 1, column = index / 3, row = index % 3;
  const DrwPoint center{text.place[0] + (1 - column) * radius, text.place[1] + (row - 1) * radius};
  const double halfWidth = (right - left) / 2, halfHeight = (high - low) / 2;
  return {center[0] - halfWidth, center[0] + halfWidth, center[1] - halfHeight, center[1] + halfHeight};
}

// How V5 draws the line types and thicknesses from 1 on; any other is drawn like the first.
constexpr const char* kDashes[] = {"none", "1 1", "4 1.5", "7 1 1 1", "7 1 1 1 1 1", "0.5 0.5", "2 1 10 1"};
constexpr double kThicknesses[] = {0.13, 0.35, 0.7, 1, 1.4, 2, 2.3, 2.6};

template <typename Look, std::size_t kCount>
Look LookOf(const Look (&looks)[kCount], std::int32_t number) {
  return looks[number >= 1 && std::cmp_less_equal(number, kCount) ? number - 1 : 0];
}

bool AreNumbers(std::initializer_list<double> values) {
  return std::ranges::all_of(values, [](double value) { return std::isfinite(value); });
}

// Prints SVG. Points are those of the paper, whose y runs upwards. Documents can store a place that is no
// number: what stands there is left out.
class Paper {
public:
  Paper(double width, double height) : height_(height) {
    std::printf(
        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"%gmm\" height=\"%gmm\" viewBox=\"0 0 %g %g\">\n",
        width, height, width, height);
  }
  ~Paper() { std::puts("</svg>"); }

  void Draw(const Points& points, const DrwGraphicAttributes& look = {}) const {
    const auto isOnPaper = [](const DrwPoint& point) { return AreNumbers({point[0], point[1]}); };
    if (points.size() < 2 || !std::ranges::all_of(points, isOnPaper)) return;
    std::printf(
        "<polyline fill=\"none\" stroke=\"rgb(%d,%d,%d)\" stroke-width=\"%g\" stroke-dasharray=\"%s\" "
        "points=\"",
        look.color.red, look.color.green, look.color.blue, LookOf(kThicknesses, look.thickness),
        LookOf(kDashes, look.lineType));
    for (const auto& [x, y] : points) std::printf("%g,%g ", x, height_ - y);
    std::puts("\"/>");
  }

  void DrawCircle(const DrwPoint& center, double radius) const {
    if (!AreNumbers({center[0], center[1], radius})) return;
    std::printf(
        "<circle fill=\"none\" stroke=\"black\" stroke-width=\"0.13\" cx=\"%g\" cy=\"%g\" r=\"%g\"/>\n",
        center[0], height_ - center[1], radius);
  }

  // The height is that of the capitals. In the text's own direction, its middle, start or end lies to the
  // right of the point, and its baseline below. The font is as wide as V5's usual one.
  void Write(std::string_view text, const DrwPoint& point, double degrees, double below, double height,
             double right, const char* anchor = "middle") const {
    if (!AreNumbers({point[0], point[1], degrees, below, height, right})) return;
    std::printf(
        "<text transform=\"translate(%g %g) rotate(%g)\" x=\"%g\" y=\"%g\" font-family=\"monospace\" "
        "font-size=\"%g\" text-anchor=\"%s\" xml:space=\"preserve\">",
        point[0], height_ - point[1], -degrees, right, below, 1.44 * height, anchor);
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
      int count = 0;
      chain->GetPointCount(count);
      DrwPoint point;
      for (int i = 0; i < count; ++i)
        if (chain->GetPoint(i, point) == CKV_DONE) points.push_back(point);
    }
    for (DrwPoint& point : points) point = toPaper_.MapPoint(point);
    DrwGraphicAttributes look;
    item.GetGraphicAttributes(look);
    paper_.Draw(points, look);
  }

  void DrawDimension(const CKvDrwDimension& dimension) const {
    const auto layout = LayOut(dimension, toPaper_);
    if (!layout) return;
    for (const Points& line : layout->lines) paper_.Draw(line);
    for (const auto& [characters, height, middleToTheRight] : layout->texts)
      paper_.Write(characters, layout->place, layout->degrees, layout->baselineBelow, height,
                   middleToTheRight);
  }

  void DrawText(const CKvDrwText& inView) const {
    const CKvDrwText text({*inView.GetSpecObject(), drawing_, toPaper_});
    TPSTextData data;
    DrwTextStyle style;
    TPSTextFrame frame;
    text.GetTextData(data, style);
    text.GetFrame(frame);
    const double angle = std::exchange(data.angle, 0);
    TextBlock block{.place = {data.x, data.y}, .degrees = angle == -90 ? 90 : angle, .box = {}};
    if (!data.formatted || CKvDrwText::ComputeTextBox(data, frame, block.box) != CKV_DONE) return;  // empty
    const bool isInCircle = frame.frameType == KvTextFrame::kCircle;
    if (isInCircle) block.box = InCircle(block, frame.anchor);
    const double firstLine = WriteLines(*data.formatted, style, frame, block);

    const auto turn = DrwViewTransform::Placing(block.place, block.degrees * kPi / 180, 1, block.place);
    const auto& [left, right, low, high] = block.box;
    Points outline{{left, low}, {right, low}, {right, high}, {left, high}, {left, low}};
    for (DrwPoint& corner : outline) corner = turn.MapPoint(corner);
    DrwBox box = DrwBox::At(outline[0]);
    for (const DrwPoint& corner : outline) box.Add(corner);
    const DrwPoint center = MiddleOf(box);
    const double radius = Distance(center, outline[0]);
    if (isInCircle) paper_.DrawCircle(center, radius);
    if (frame.frameType == KvTextFrame::kRectangle) paper_.Draw(outline);

    std::unique_ptr<CKvDrwAnnotationEntity> leader;
    for (int i = 0; text.GetLeader(i, leader) == CKV_DONE; ++i) {
      TPSLeaderStart start;
      dynamic_cast<CKvDrwLeader&>(*leader).GetStartPoint(start);
      const DrwPoint tip{start.x, start.y};
      if (isInCircle)
        paper_.Draw({tip, Towards(center, tip, radius)});
      else
        DrawLeader(tip, box, box.yMax - firstLine / 2);
    }
  }

  // A line looks like its first run. Gives the height of the first one.
  double WriteLines(const CKvTPSFormattedText& text, const DrwTextStyle& plain, const TPSTextFrame& frame,
                    const TextBlock& block) const {
    constexpr std::int32_t kRight = 1, kCentred = 2;
    constexpr double kLine = 1.73, kBaseline = 1.39;  // to the height of the capitals
    std::string characters;
    std::vector<TPSTextRun> runs;
    text.GetText(characters);
    text.GetRuns(runs);
    const DrwTextStyle& last = runs.empty() ? plain : runs.back().style;
    std::vector<std::pair<std::string_view, const DrwTextStyle*>> lines;
    double excess = 0;  // of their height over that of the block, which is estimated by the last run
    auto run = runs.begin();
    for (std::size_t start = 0, end = 0; end != std::string::npos; start = end + 1) {
      end = characters.find('\n', start);
      while (run != runs.end() && std::cmp_less(run->last, start)) ++run;
      lines.emplace_back(std::string_view(characters).substr(start, end - start),
                         run != runs.end() ? &run->style : &last);
      excess += kLine * (lines.back().second->height - last.height);
    }

    // The block is turned as a whole. Anchors count down its left, its middle and its right.
    double top = block.place[1] - block.box.yMax - excess * (std::max(frame.anchor - 1, 0) % 3) / 2;
    for (const auto& [line, style] : lines) {
      double side = block.box.xMin;
      const char* anchor = "start";
      if (style->justification == kRight) side = block.box.xMax, anchor = "end";
      if (style->justification == kCentred) side = MiddleOf(block.box)[0], anchor = "middle";
      paper_.Write(line, block.place, block.degrees, top + kBaseline * style->height, style->height,
                   side - block.place[0], anchor);
      top += kLine * style->height + frame.lineSpacing;
    }
    return kLine * lines.front().second->height + frame.lineSpacing;
  }

  // To the nearer side of a text.
  void DrawLeader(const DrwPoint& tip, const DrwBox& text, double firstLine) const {
    const bool isLeft = tip[0] < MiddleOf(text)[0];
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

  CKvDrwDocument& drawing_;
  const Paper& paper_;
  DrwViewTransform toPaper_;
};

}  // namespace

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
