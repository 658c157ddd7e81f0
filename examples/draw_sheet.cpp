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
#include <utility>
#include <vector>

#include "norvlumo/reader.h"
#include "printable.h"

namespace {

constexpr double kPi = std::numbers::pi;

using Points = std::vector<DrwPoint>;

double Distance(const DrwPoint& a, const DrwPoint& b) { return std::hypot(b[0] - a[0], b[1] - a[1]); }

DrwPoint Middle(const DrwPoint& a, const DrwPoint& b) { return {(a[0] + b[0]) / 2, (a[1] + b[1]) / 2}; }

// The distance may be negative or exceed the length: from (0, 0) towards (10, 0), -2 gives (-2,
// 0). Points that coincide have no direction, so the first one comes back.
DrwPoint Towards(const DrwPoint& from, const DrwPoint& to, double distance) {
  const double length = Distance(from, to);
  if (length == 0) return from;
  return {from[0] + (to[0] - from[0]) * distance / length, from[1] + (to[1] - from[1]) * distance / length};
}

// The centre is mapped onto itself at scale 1, which leaves a pure rotation. The angle is in
// radians.
DrwPoint Turned(const DrwPoint& point, const DrwPoint& center, double angle) {
  return DrwViewTransform::Placing(center, angle, 1, center).MapPoint(point);
}

double DirectionOf(const DrwPoint& from, const DrwPoint& to) {
  return std::atan2(to[1] - from[1], to[0] - from[0]);
}

// Counter-clockwise for a positive angle.
Points Arc(const DrwPoint& center, const DrwPoint& start, double angle) {
  // The number of chords doesn't depend on the angle: a full turn has steps of 5 degrees. Both
  // ends are included, so there are 73 points.
  constexpr int kPieces = 72;
  Points points;
  for (int i = 0; i <= kPieces; ++i) points.push_back(Turned(start, center, angle * i / kPieces));
  return points;
}

// What a dimension shows: "2x", "R" or a diameter's symbol, the value in its unit, the tolerance.
std::string TextOf(const CKvDrwDimensionValue& value) {
  using namespace KvNumberFormat;
  // The size is that of one unit in millimetres or radians, in which values are measured, so
  // values are divided by it: 50.8 in inches gives 2. The sign follows the number.
  struct Unit {
    std::int32_t code;
    double size = 1;
    const char* sign = "";
  };
  // Inches, minutes and seconds become decimals of feet and degrees.
  constexpr double kInch = 25.4, kFoot = 12 * kInch, kDegree = kPi / 180;
  constexpr Unit kUnits[] = {{kMillimetres},
                             {kMillimetresWithComma},
                             {kInches, kInch},
                             {kFeetAndInches, kFoot, "'"},
                             {kAnsiMillimetres},
                             {kDegrees, kDegree, "°"},
                             {kDegreesWithComma, kDegree, "°"},
                             {kAnsiDegrees, kDegree, "°"},
                             {kRadians},
                             {kLengthInMillimetres},
                             {kLengthInInches, kInch, "\""},
                             {kDecimalDegrees, kDegree, "°"},
                             {kDegreesMinutesSeconds, kDegree, "°"},
                             {kFeetInches, kFoot, "'"},
                             {kMicrons, 0.001},
                             {kPlainMillimetres},
                             {kCentimetres, 10},
                             {kMetres, 1000},
                             {kKilometres, 1e6},
                             {kPlainInches, kInch},
                             {kPlainFeetAndInches, kFoot, "'"},
                             {kGrades, kPi / 200}};

  std::unique_ptr<CKvDrwDimFormat> format;
  std::unique_ptr<CKvDrwDimTolerance> tolerance;
  std::unique_ptr<CKvDrwDimText> texts;
  std::vector<std::string> first, before;
  // Holds if the value has no format. A step of 0 then means no rounding.
  std::int32_t code = kMillimetres;
  double measured = 0, step = 0, lower = 0, upper = 0;
  std::string shown;
  value.GetValue(measured);
  if (value.GetFormat(format) == CKV_DONE) format->GetFormatInt3(code), format->GetFormatDouble0(step);
  const Unit* known = std::ranges::find(kUnits, code, &Unit::code);
  // An unknown code isn't converted, and its "?" shows this in the picture.
  const Unit unit = known != std::end(kUnits) ? *known : Unit{.code = code, .sign = "?"};

  // Tolerances go through here as well, so they carry the same sign as the value.
  const auto number = [&](const char* pattern, double inUnit) {
    char characters[40];
    std::snprintf(characters, sizeof characters, pattern, inUnit);
    return std::string(characters) + unit.sign;
  };
  // A text stored with the value takes precedence over the measured number.
  value.GetValueText(shown);
  measured /= unit.size;
  // Rounds to the nearest step, in the unit shown and so after the division: 12.34 with a step of
  // 0.1 gives 12.3.
  if (step > 0) measured = std::floor(measured / step + 0.5) * step;
  if (shown.empty()) shown = number("%.9g", measured);

  if (value.GetText(texts) == CKV_DONE && texts) texts->GetTexts1To4(first), texts->GetTexts5And6(before);
  // The texts go in from right to left: first the symbol before the number, then what stands
  // before the symbol. From 12.3 this makes "Ø12.3" and then "2xØ12.3".
  if (!before.empty()) shown.insert(0, before[0] == "<DIAMETER>" ? "Ø" : before[0]);
  if (!first.empty()) shown.insert(0, first[0]);

  if (value.GetTolerance(tolerance) != CKV_DONE || !tolerance) return shown;
  tolerance->GetFirstValue(lower);
  tolerance->GetSecondValue(upper);
  // Limits of -0.1 and 0.1 become "±0.1". If both are 0, neither this nor the loop adds anything.
  if (lower == -upper && upper != 0) return shown + " ±" + number("%.9g", upper / unit.size);
  // The upper limit comes first, with its sign. A limit of 0 is left out, so 0.2 and 0 give "
  // +0.2".
  for (const double limit : {upper, lower})
    if (limit != 0) shown += ' ' + number("%+.9g", limit / unit.size);
  return shown;
}

// Of a line of text in V5's usual font.
double WidthOf(std::string_view text, double height) {
  // In UTF-8 the bytes that continue a character begin with the bits 10. So "Ø", which has two
  // bytes, counts once.
  const auto beginsCharacter = [](char byte) { return (byte & 0xC0) != 0x80; };
  // Each character is taken as equally wide: two of them at a height of 4 measure 7.
  return 0.875 * height * static_cast<double>(std::ranges::count_if(text, beginsCharacter));
}

// Prints SVG. Points are those of the paper, whose y runs upwards.
class Paper {
public:
  // The viewBox repeats the size in millimetres, so one unit of the picture is one millimetre. The
  // height is kept to turn y around.
  Paper(double width, double height) : height_(height) {
    std::printf(
        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"%gmm\" height=\"%gmm\" viewBox=\"0 0 %g %g\">\n",
        width, height, width, height);
  }
  // Ends the document, so whatever is drawn must be drawn while the Paper lives.
  ~Paper() { std::puts("</svg>"); }

  // Thickness 1 is drawn 0.13 mm wide, any other 0.35 mm. The default look serves for frames,
  // leaders and dimensions.
  void Draw(const Points& points, const DrwGraphicAttributes& look = {}) const {
    const char* dashes = look.lineType == 3 ? "4 1.5" : look.lineType == 4 ? "7 1 1 1" : "none";
    std::printf(
        "<polyline fill=\"none\" stroke=\"rgb(%d,%d,%d)\" stroke-width=\"%g\" stroke-dasharray=\"%s\" "
        "points=\"",
        look.color.red, look.color.green, look.color.blue, look.thickness == 1 ? 0.13 : 0.35, dashes);
    // In SVG y runs downwards: on a sheet 210 high, a y of 10 is printed as 200.
    for (const auto& [x, y] : points) std::printf("%g,%g ", x, height_ - y);
    std::puts("\"/>");
  }

  // The height is that of the capitals. In the text's own direction, its middle, start or end lies to the
  // right of the point, and its baseline below. The font is as wide as V5's usual one.
  void Write(std::string_view text, const DrwPoint& point, double degrees, double below, double height,
             double right = 0, const char* anchor = "middle") const {
    // Moving to the point and turning there makes x and y offsets in the turned direction. The
    // angle changes its sign because SVG turns clockwise for positive ones.
    std::printf(
        "<text transform=\"translate(%g %g) rotate(%g)\" x=\"%g\" y=\"%g\" font-family=\"monospace\" "
        "font-size=\"%g\" text-anchor=\"%s\" xml:space=\"preserve\">",
        point[0], height_ - point[1], -degrees, right, below, 1.44 * height, anchor);
    // The text is the document's, so a stranger's.
    for (const char byte : Printable(text)) {
      // In the content of an element these two would begin an entity or a tag, so they are written
      // as numbers.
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

// Draws a view in its constructor and has no further use afterwards. Geometry comes first, then
// texts and dimensions on top of it.
class ViewPicture {
public:
  ViewPicture(CKvDrwDocument& drawing, const CKvDrwView& view, const Paper& paper)
      : drawing_(drawing), paper_(paper) {
    DrwMatrix matrix;
    view.GetMatrix(matrix);
    // Must be set before the first item is drawn, as the drawing methods below use it.
    toPaper_ = DrwViewTransform::Of(matrix);

    CKvDrwView::Item item;
    bool isShown = true;
    // Ends at the end of the range alone, so an item that can't be read doesn't hide the ones
    // after it. It is drawn if it is known to be shown.
    for (int i = 0; view.GetGeometry(i, item) != CKV_OUT_OF_RANGE; ++i)
      if (item && item->IsShown(isShown) == CKV_DONE && isShown) DrawItem(*item);
    std::unique_ptr<CKvDrwAnnotationEntity> annotation;
    for (int i = 0; view.GetAnnotation(i, annotation) == CKV_DONE; ++i) {
      // Unlike geometry, an annotation whose visibility can't be read is drawn.
      if (annotation->IsShown(isShown) == CKV_DONE && !isShown) continue;
      if (const auto* text = dynamic_cast<CKvDrwText*>(annotation.get())) DrawText(*text);
      if (const auto* dimension = dynamic_cast<CKvDrwDimension*>(annotation.get())) DrawDimension(*dimension);
    }
  }

private:
  void DrawItem(const CKvDrwGeomEntity& item) const {
    Points points;
    // Owns the converted curve, which the pointer below refers to, and so must live as long as
    // that.
    std::unique_ptr<CKvDrw2DBSplineCurve> converted;
    if (const auto* spline = dynamic_cast<const CKvDrw2DSplineCurve*>(&item))
      drawing_.ConvertSplineToBSpline(*spline, converted);
    // If the conversion yields nothing, the item itself is tried as a curve.
    const auto* curve = converted ? converted.get() : dynamic_cast<const CKvDrw2DCurve*>(&item);
    const auto* line = dynamic_cast<const CKvDrw2DLine*>(curve);
    if (DrwBox box; line != nullptr && line->GetBoundingBox(box) != CKV_DONE) return;  // without ends
    if (curve != nullptr) {
      // Two points are enough for a line. Other curves are drawn as 72 chords, whatever their
      // length.
      const int pieces = line != nullptr ? 1 : 72;
      double start = 0, end = 0;
      curve->GetStartParameter(start);
      curve->GetEndParameter(end);
      DrwPoint point;
      // A point that can't be evaluated is left out, and its neighbours are joined.
      for (int i = 0; i <= pieces; ++i)
        if (curve->Evaluate(start + (end - start) * i / pieces, &point) == CKV_DONE) points.push_back(point);
    } else if (const auto* chain = dynamic_cast<const CKvDrw2DPolyLine*>(&item)) {
      DrwPoint point;
      for (int i = 0; chain->GetPoint(i, point) == CKV_DONE; ++i) points.push_back(point);
    }
    DrwGraphicAttributes look;
    item.GetGraphicAttributes(look);
    // Items of other kinds have left no points, and then nothing is drawn.
    DrawInView(points, look);
  }

  // Takes a copy of the points, since it moves them from the view to the paper.
  void DrawInView(Points points, const DrwGraphicAttributes& look = {}) const {
    for (DrwPoint& point : points) point = toPaper_.MapPoint(point);
    if (points.size() > 1) paper_.Draw(points, look);
  }

  void DrawText(const CKvDrwText& inView) const {
    // Made anew with the transform of the view, so that data, frame and leaders are given on the
    // paper. What follows therefore draws on paper_ directly: DrawInView would apply the transform
    // a second time.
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
    // WriteLines sets the angle in the data to 0, so the box of the turned text has to be computed
    // before this call.
    const double firstHeight = WriteLines(characters, data, style, frame);

    // The circle goes through the corners of the box: one of 6 by 8 gets a radius of 5. A radius
    // of 0 tells the leaders below that there is no circle.
    const DrwPoint center = Middle({box.xMin, box.yMin}, {box.xMax, box.yMax});
    const double radius =
        frame.frameType == KvTextFrame::kCircle ? Distance(center, {box.xMax, box.yMax}) : 0;
    if (frame.frameType == KvTextFrame::kCircle)
      paper_.Draw(Arc(center, {center[0] + radius, center[1]}, 2 * kPi));
    if (frame.frameType == KvTextFrame::kRectangle) {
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
      // At a circle the leader stops on the rim, on its way to the centre.
      if (radius != 0)
        paper_.Draw({tip, Towards(center, tip, radius)});
      else
        DrawLeader(tip, box, box.yMax - firstHeight / 2);
    }
  }

  // A line looks like its first run that isn't empty. Gives the height of the first one.
  double WriteLines(std::string_view text, TPSTextData& data, const DrwTextStyle& plain,
                    const TPSTextFrame& frame) const {
    constexpr std::int32_t kRight = 1, kCentred = 2;
    // Measured from the top of a line: with capitals 10 high, a line takes 17.3 and its baseline
    // lies 13.9 down.
    constexpr double kLine = 1.73, kBaseline = 1.39;  // to the height of the capitals
    std::vector<TPSTextRun> runs;
    data.formatted->GetRuns(runs);
    // The lines below keep pointers to styles in the runs, and views of the text. Neither may
    // change until they are written.
    const DrwTextStyle& last = runs.empty() ? plain : runs.back().style;
    std::vector<std::pair<std::string_view, const DrwTextStyle*>> lines;
    double excess = 0;  // of their height over that of the block, which is estimated by the last run
    auto run = runs.begin();
    // Goes round at least once, so even an empty text gives one line, and lines.front() exists at
    // the end.
    for (std::size_t start = 0, end = 0; end != std::string::npos; start = end + 1) {
      end = text.find('\n', start);
      // An empty run ends before it starts.
      while (run != runs.end() && std::cmp_less(run->last, start)) ++run;
      lines.emplace_back(text.substr(start, end - start), run != runs.end() ? &run->style : &last);
      excess += kLine * (lines.back().second->height - last.height);
    }

    // The block is turned as a whole. Anchors count down its left, its middle and its right.
    DrwBox block;
    // Taking the angle out gives an upright block. Write then turns each line about the point of
    // the text.
    const double angle = std::exchange(data.angle, 0);
    CKvDrwText::ComputeTextBox(data, frame, block);
    // A distance below the point, negative above it. The remainder is 0, 1 or 2 for top, middle
    // and bottom, so the excess raises the top by nothing, by half or by the whole. Anchor 5 gives
    // 4 % 3 = 1, hence half. The maximum keeps an anchor of 0 at the top.
    double top = data.y - block.yMax - excess * (std::max(frame.anchor - 1, 0) % 3) / 2;
    for (const auto& [characters, style] : lines) {
      double side = block.xMin;
      const char* anchor = "start";
      if (style->justification == kRight) side = block.xMax, anchor = "end";
      if (style->justification == kCentred) side = (block.xMin + block.xMax) / 2, anchor = "middle";
      // Text turned by -90 degrees is turned by 90 instead, so that it reads from the right.
      paper_.Write(characters, {data.x, data.y}, angle == -90 ? 90 : angle, top + kBaseline * style->height,
                   style->height, side - data.x, anchor);
      // Each line moves the next one down by its own height, so sizes may be mixed.
      top += kLine * style->height + frame.lineSpacing;
    }
    return kLine * lines.front().second->height + frame.lineSpacing;
  }

  // To the nearer side of a text.
  void DrawLeader(const DrwPoint& tip, const DrwBox& text, double firstLine) const {
    // The comparison is with the middle of the text, so a tip above or below the text also gets a
    // side.
    const bool isLeft = tip[0] < (text.xMin + text.xMax) / 2;
    const double side = isLeft ? text.xMin : text.xMax, otherSide = isLeft ? text.xMax : text.xMin;
    const double outwards = isLeft ? -1 : 1;
    std::string standard;
    drawing_.GetStandardParentName(standard);
    if (standard == "ANSI" || standard == "ASME") {
      // A short shoulder at the middle of the first line. For a text that begins at x = 50 with
      // the tip to its left, it runs from 45 to 48.
      paper_.Draw({tip, {side + 5 * outwards, firstLine}, {side + 2 * outwards, firstLine}});
    } else {
      // Otherwise the leader underlines the text over its full width, beginning 3 mm outside.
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
    // Without one of these parts nothing is drawn, the extension lines included. Those alone may
    // be missing.
    if (!extension || !line || !value || line->GetEndPoints(ends) != CKV_DONE) return;
    if (extension->GetLines(first, second) == CKV_DONE) {
      DrawInView({first[0], first[1]});
      DrawInView({second[0], second[1]});
    }

    using namespace KvDimensionType;
    constexpr std::int32_t kWithLine = 2, kAcross = 1;
    // These values stand wherever a call below doesn't supply one, as the results of the calls
    // aren't checked.
    std::int32_t code = -1, reference = 0, orientation = 0;
    double shift = 0, lift = 0, measured = 0;
    DrwPoint center;
    dimension.GetInstanceCode(code);
    value->GetStyleInt4(orientation);
    value->GetStyleInt5(reference);
    value->GetInstValues(shift, lift);
    value->GetValue(measured);
    line->GetCenter(center);
    // The value of a radius that has been moved stands outside the line, and its shift is kept as
    // it is. Other shifts are brought to the scale of the paper, and for lengths and diameters
    // they change their sign.
    const bool isBeyondEnd = (code == kRadius || code == kOtherRadius) && shift != 0;
    if (!isBeyondEnd) shift *= toPaper_.MapLength(code == kLength || code == kDiameter ? -1 : 1);

    const std::string text = TextOf(*value);
    DrwTextStyle style;
    std::unique_ptr<CKvDrwDimText> texts;
    if (value->GetText(texts) == CKV_DONE && texts) texts->GetTextStyle(style);

    // Needs the finished text and its style, and decides below how much of the line gives way.
    const double width = WidthOf(text, style.height);
    const DrwPoint start = toPaper_.MapPoint(ends[0]), end = toPaper_.MapPoint(ends[1]);
    Points dimensionLine{start, end};
    DrwPoint place;
    double direction = DirectionOf(start, end);
    if (code == kAngle) {
      center = toPaper_.MapPoint(center);
      // The shorter way round, between -180 and 180 degrees. If more than half a turn was
      // measured, the other way is taken: a sweep of 60 degrees becomes -300.
      double sweep = std::remainder(DirectionOf(center, end) - DirectionOf(center, start), 2 * kPi);
      if (measured > kPi) sweep -= std::copysign(2 * kPi, sweep);
      dimensionLine = Arc(center, start, sweep);
      // Starts at the middle of the arc. Dividing the shift by the radius turns a length along the
      // arc into an angle, with the sign of the sweep.
      place = Turned(start, center, sweep / 2 + std::copysign(1, sweep) * shift / Distance(center, start));
      // The tangent of the arc at the value stands in for the direction of a straight line.
      direction = DirectionOf(center, place) + kPi / 2;
    }

    // Read from below or from the right.
    const bool isAcross = reference == kWithLine && orientation == kAcross;
    const double reading = direction + (isAcross ? kPi / 2 : 0);
    // Folds the direction so that text isn't upside down: 120 degrees becomes -60. The next line
    // turns -90 into 90, with a margin for rounding. Values that don't follow their line stay
    // level.
    double degrees = reference == kWithLine ? std::remainder(reading * 180 / kPi, 180) : 0;
    if (degrees < -89.9) degrees += 180;
    if (code != kAngle) {
      const double turn = direction - degrees * kPi / 180, half = Distance(start, end) / 2;
      // How far the value reaches along the line. Level text 10 wide and 3.5 high takes up 3.5 of
      // a vertical line.
      const double length = std::abs(std::cos(turn)) * width + std::abs(std::sin(turn)) * style.height;
      // Measured from the middle of the line to the middle of the value. With a half of 10, a
      // shift of 4 and a length of 6 it is 10 + 7 = 17. The line is then drawn on to 20.
      if (isBeyondEnd) shift = half + std::abs(shift + length / 2);
      place = Towards(Middle(start, end), end, shift);
      // On to the far side of a value that stands beyond the end.
      if (std::abs(shift) > half)
        dimensionLine = {shift > 0 ? start : end, Towards(place, shift > 0 ? end : start, -length / 2)};
    }
    // Without a lift, or across the line, the value is centred on the line. Otherwise the lift
    // raises the baseline above it.
    const double below = lift == 0 || isAcross ? style.height / 2 : -lift;
    paper_.Write(text, place, degrees, below, style.height);
    constexpr double kGap = 0.5;
    // Describes the value before it is turned, with half a millimetre of air around it.
    const DrwBox box{.xMin = place[0] - width / 2 - kGap,
                     .xMax = place[0] + width / 2 + kGap,
                     .yMin = place[1] - below - kGap,
                     .yMax = place[1] - below + style.height + kGap};
    DrawAround(box, place, degrees * kPi / 180, dimensionLine);
  }

  // A value that stands in its dimension line interrupts it. The box is turned about the place.
  void DrawAround(const DrwBox& box, const DrwPoint& place, double angle, const Points& line) const {
    // The current stretch of visible line, drawn whenever the box interrupts it and once more at
    // the end.
    Points piece{line[0]};
    for (std::size_t i = 1; i < line.size(); ++i) {
      // Turning the line back makes the box upright. The proportions along the line don't change,
      // so the results apply to the unturned points too.
      const DrwPoint from = Turned(line[i - 1], place, -angle), to = Turned(line[i], place, -angle);
      double enters = 0, leaves = 1;  // as parts of the way
      for (const auto& [start, end, low, high] :
           {std::array{from[0], to[0], box.xMin, box.xMax}, std::array{from[1], to[1], box.yMin, box.yMax}}) {
        const double way = end - start;
        // A line parallel to a pair of sides is either between them, which sets no limit, or
        // outside, and then -1 rules out any cover.
        if (way == 0 && (start < low || start > high)) leaves = -1;
        if (way == 0) continue;
        // Cuts the way down to what lies between both pairs of sides. From x = -10 to 10 with a
        // box from -4 to 4, it enters at 0.3 and leaves at 0.7.
        enters = std::max(enters, std::min((low - start) / way, (high - start) / way));
        leaves = std::min(leaves, std::max((low - start) / way, (high - start) / way));
      }
      const bool isCovered = enters < leaves;
      if (isCovered) {
        const double length = Distance(line[i - 1], line[i]);
        // At 0 the line begins inside the box, and there is nothing to add before it.
        if (enters > 0) piece.push_back(Towards(line[i - 1], line[i], enters * length));
        if (piece.size() > 1) paper_.Draw(piece);
        // The next stretch begins where the line comes out of the box.
        piece = {Towards(line[i - 1], line[i], leaves * length)};
      }
      // An end inside the box isn't added a second time: the new stretch already begins there.
      if (!isCovered || leaves < 1) piece.push_back(line[i]);
    }
    if (piece.size() > 1) paper_.Draw(piece);
  }

  CKvDrwDocument& drawing_;
  const Paper& paper_;
  DrwViewTransform toPaper_;
};

// The Paper writes the start of the picture here and its end when this function returns, after the
// views.
void DrawSheet(CKvDrwDocument& drawing, const CKvDrwSheet& sheet) {
  double width = 0, height = 0;
  sheet.GetFormatSize(width, height);
  const Paper paper(width, height);
  std::unique_ptr<CKvDrwView> view;
  // A view that can't be read is passed over, and the loop goes on to the end of the range.
  for (int i = 0; sheet.GetView(i, view) != CKV_OUT_OF_RANGE; ++i) {
    std::unique_ptr<CKvDrwViewMakeUp> makeUp;
    // A view is drawn unless its make-up says that it is hidden, so one without a make-up is drawn
    // too.
    bool isShown = true;
    if (view && view->GetMakeUp(makeUp) == CKV_DONE) makeUp->GetVisibility(isShown);
    if (view && isShown) ViewPicture(drawing, *view, paper);
  }
}

}  // namespace

int main(int argc, char** argv) {
  // Sheets count from 1 on the command line and from 0 in the reader.
  const int number = argc == 3 ? std::atoi(argv[2]) : 1;
  if (argc < 2 || argc > 3) {
    std::fputs("usage: draw_sheet FILE.CATDrawing [SHEET] > sheet.svg\n", stderr);
    return 2;
  }
  const std::unique_ptr<CKvDrwDocument> drawing(OpenDrawingDocument(argv[1], DocumentKind::kProbe));
  std::unique_ptr<CKvDrwSheet> sheet;
  if (!drawing || drawing->GetSheet(number - 1, sheet) != CKV_DONE) {
    // Nothing has gone to the standard output yet, so a failure leaves no partial picture. The
    // document is asked for its own failure first; if it has none, the number of the sheet is to
    // blame.
    const std::string failure = WholeDocument(argv[1]).GetFailure();
    std::fprintf(stderr, "%s: %s\n", argv[1], failure.empty() ? "no such sheet" : Printable(failure).c_str());
    return 1;
  }
  DrawSheet(*drawing, *sheet);
  return 0;
}
