// Where the value of a dimension stands. The document stores the line and a few choices of its author;
// offset, angles and anchor follow from them and from the standard. Angles are degrees unless named
// otherwise.
#include <cmath>
#include <numbers>

#include "norvlumo/reader/annotations/dimensions/drafted_dimension.h"

namespace norvlumo::tps {

using namespace drafting;
using namespace dimension_type;

namespace {

constexpr double kHalfTurn = std::numbers::pi;
constexpr double kDegreesPerRadian = 180 / std::numbers::pi;

// Anchors at the foot of the value's frame; each one less is half way up.
constexpr std::int32_t kLeftAnchor = 3, kMiddleAnchor = 6, kRightAnchor = 9;

// The codes placementMode, orientationCode and orientationReference of TPSDimensionLines.
constexpr std::int32_t kAtLine = 0, kAlongLine = 1, kAtLeader = 2, kAtLeaderOfTwoParts = 3;
// Along leaves the text's stored angle at 0 and across makes it 90, while the third code takes
// secondPartAngle from the record.
constexpr std::int32_t kAlongReference = 0, kAcrossReference = 1, kAtStoredAngle = 2;
constexpr std::int32_t kSheetAsReference = 0, kViewAsReference = 1, kLineAsReference = 2;

// The end of the line on whose side the value stands.
constexpr std::int32_t kAtFirstEnd = 1, kAtSecondEnd = 2;

// A copy of two stored coordinates that can be moved without changing the record. Equality is
// exact, which Length uses to recognise a line that closes on itself.
struct PlanePoint {
  double x, y;
  explicit PlanePoint(const std::array<double, 2>& point) : x(point[0]), y(point[1]) {}
  friend bool operator==(const PlanePoint&, const PlanePoint&) = default;
};

// A coordinate of from that is kMissingReal makes the distance 0. The other point is not tested,
// so the order of the arguments matters.
double PlaneDistance(const PlanePoint& from, const PlanePoint& to) {
  return from.x == kMissingReal || from.y == kMissingReal ? 0 : std::hypot(to.x - from.x, to.y - from.y);
}

// From 0 up to a whole turn.
double RadiansAbout(const PlanePoint& point, const PlanePoint& centre) {
  // atan2 gives negative angles for the lower half, so a point straight below the centre comes as
  // -pi/2 and leaves as 3pi/2.
  const double angle = std::atan2(point.y - centre.y, point.x - centre.x);
  return angle < 0 ? angle + 2 * kHalfTurn : angle;
}

// From left to right, and where they are level from the bottom up.
bool LiesBefore(const PlanePoint& a, const PlanePoint& b) { return a.x < b.x || (a.x == b.x && a.y < b.y); }

// Exactly 360 stays 360 and negative angles pass unchanged; 725 becomes 5.
double WithoutWholeTurns(double angle) { return angle > 360 ? std::fmod(angle, 360) : angle; }

// The axes belong to the right and the upper half. Below -360 an angle points nowhere.
class Heading {
public:
  // One turn is added to a negative angle, so -90 becomes 270. From -400 comes -40, for which the
  // four tests below are all false.
  explicit Heading(double angle) : angle_(WithoutWholeTurns(angle < 0 ? angle + 360 : angle)) {}
  bool IsRight() const { return angle_ >= 0 && (angle_ <= 90 || angle_ >= 270); }
  bool IsLeft() const { return angle_ > 90 && angle_ < 270; }
  bool IsUp() const { return angle_ >= 0 && (angle_ <= 180 || angle_ == 360); }
  bool IsDown() const { return angle_ > 180 && angle_ < 360; }

private:
  double angle_;
};

// Works out the placement for one record. The constructor derives the geometry from the stored
// line, and Place then writes offset, angles and anchor through lines_. The ends are copies, so
// moving them for a funnel leaves the record's own ends as they were.
class TextPlacer {
public:
  TextPlacer(const DraftedDimension& dimension, const DimensionSettings& settings, TPSDimensionLines& lines)
      : dimension_(dimension),
        settings_(settings),
        lines_(lines),
        type_(dimension.Type()),
        place_(dimension.PlaceOfValue()),
        valueEnd_(dimension.Lines("DimLine").Int(dim_line::kValueEnd)),
        offset_(dimension.ValueOffsets()[0]),
        first_(lines.firstEnd),
        second_(lines.secondEnd),
        centre_(lines.centre) {
    // The order of these steps matters: FindUpper and ApplyFunnel read extensions_, the side and
    // direction are taken from the stored ends, and the length and slope from the ends after the
    // funnel has moved them.
    dimension.ReadExtensionLines(settings, extensions_);
    isUpper_ = FindUpper();
    NoteDirection();
    if (extensions_.hasFunnel) ApplyFunnel();
    half_ = Length() / 2;
    const PlanePoint middle({(first_.x + second_.x) / 2, (first_.y + second_.y) / 2});
    // Seen from the middle, so a line from (0,0) to (10,0) has a slope of 180, not 0.
    slope_ = RadiansAbout(first_, middle) * kDegreesPerRadian;
  }

  // A placement mode without a branch here keeps the offset and anchor it came with. The American
  // step comes last because it lowers whatever anchor was chosen: 3, 6 and 9 become 2, 5 and 8,
  // while the 2 or 8 of a cumulated value stays.
  void Place() {
    if (lines_.placementMode == kAtLine) PlaceAtLine();
    if (lines_.placementMode == kAlongLine)
      type_ == KvDimensionType::kAngle ? PlaceAlongArc() : PlaceAlongLine();
    if (IsOneOf(lines_.placementMode, kAtLeader, kAtLeaderOfTwoParts)) PlaceAtLeader();
    if (settings_.IsAmerican() && lines_.anchor % 3 == 0) --lines_.anchor;
    lines_.textAngle = WithoutWholeTurns(lines_.textAngle);
  }

private:
  using enum DraftedDimension::Place;

  // The value stands inside its line, or outside; a dimension that does not say has neither.
  bool IsInner() const { return IsOneOf(place_, kAutomaticWithin, kWithin); }
  // For kUntold both tests are false, so code that asks for one of them must not take its failure
  // for the other.
  bool IsOuter() const { return IsOneOf(place_, kBeyond, kAutomaticBeyond); }
  bool IsHalfLine() const { return CanBeHalfLine(type_) && dimension_.IsHalf(); }
  // Its value is measured from one end, not from the middle.
  bool IsOneSided() const {
    constexpr std::int32_t kOneSidedDiameter = 1, kOneSidedChamfer = 1;
    // For these PlaceAtLine and PlaceAlongLine use FromEnd, or PlaceOnHalfArc for half an angle;
    // the others count from the middle.
    return IsRadial(type_) || IsHalfLine() || lines_.cumulationCode == kOneSidedDiameter ||
           (type_ == KvDimensionType::kChamfer && dimension_.StyleIndex() == kOneSidedChamfer) ||
           (type_ == KvDimensionType::kAngle && dimension_.IsHalf());
  }
  // The text is turned against the sheet, not against the line.
  bool IsOrientedToSheet() const {
    return IsOneOf(lines_.orientationReference, kSheetAsReference, kViewAsReference);
  }
  double Scaled(double length) const { return settings_.displayRatio * length; }
  // An offset closer to 0 than 0.001 counts as not given. With a gap of 0 this turns such a tiny
  // offset into exactly 0.
  double OffsetOr(double gap) const { return std::abs(offset_) < 0.001 ? gap : offset_; }
  double StoredReal(std::int32_t index) const { return Scaled(dimension_.Lines("DimLine").Real(index)); }
  // Turns a length counted from an end into an offset from the middle. With half_ 50 and a length
  // of 20 an inner value gets -30 and an outer one -70, which are 20 to either side of the end at
  // -50. An untold place gives 0.
  double FromEnd(double length) const {
    return IsInner() ? length - half_ : IsOuter() ? -(length + half_) : 0;
  }
  // Along and Across refer into the record itself, so a later step can still change the sign of
  // what an earlier one stored.
  double& Along() { return lines_.textOffset[0]; }
  double& Across() { return lines_.textOffset[1]; }

  // The line counts as upper unless its extension line is there and the second end lies below that
  // line's origin, or level with it and further left. An end at (5,2) with its origin at (5,8) is
  // therefore not upper.
  bool FindUpper() const {
    const TPSExtensionLines::Line& first = extensions_.first;
    const TPSExtensionLines::Line& second = extensions_.second;
    const bool hasLine = IsRadiusBesideCircle(type_)
                             ? second.shown != 0 && second.visible != 0 && second.present != 0
                             : first.visible != 0 && first.present != 0;
    const PlanePoint origin(second.origin);
    return !(hasLine && (second_.y < origin.y || (second_.y == origin.y && second_.x < origin.x)));
  }

  void NoteDirection() {
    dx_ = second_.x <=> first_.x;
    dy_ = second_.y <=> first_.y;
  }

  void ApplyFunnel() {
    constexpr std::int32_t kLeft = 0, kRight = 1, kBothSides = 2;
    const std::int32_t side = extensions_.funnelSide;
    const double height = extensions_.funnelHeight;
    // A funnel inside the line that needs more room than there is makes the ends pass each other:
    // 6 at both ends of a line of 10 takes 12. The value's end is then exchanged, so that it still
    // names the same side.
    const bool isReversed =
        extensions_.isFunnelInside && height * (side == kBothSides ? 2 : 1) > PlaneDistance(first_, second_);
    if (isReversed && IsOneOf(valueEnd_, kAtFirstEnd, kAtSecondEnd))
      valueEnd_ = valueEnd_ == kAtFirstEnd ? kAtSecondEnd : kAtFirstEnd;

    const double direction = std::atan2(second_.y - first_.y, second_.x - first_.x);
    // The tiny shift decides the vertical lines: straight up counts as rightward, straight down as
    // leftward.
    const bool isRightward = std::abs(direction - std::asin(1e-6)) < kHalfTurn / 2;
    const double outward = extensions_.isFunnelInside ? -Scaled(height) : Scaled(height);
    // Both moves use the direction from first to second taken before either end moved. A positive
    // length goes towards the second end and beyond, hence the opposite signs for the two ends.
    const auto move = [&](PlanePoint& point, double length) {
      point.x += length * std::cos(direction);
      point.y += length * std::sin(direction);
    };
    if (side == kBothSides || side == (isRightward ? kLeft : kRight)) move(first_, -outward);
    if (side == kBothSides || side == (isRightward ? kRight : kLeft)) move(second_, outward);
    // Elsewhere dx_ and dy_ keep the order from before the move. At ratio 1 a line from x 10 to x
    // 0 that loses 6 at both ends runs from 4 to 6, so dx_ changes from less to greater.
    if (isReversed && second_.x >= first_.x) dx_ = second_.x <=> first_.x;
    if (isReversed && second_.y >= first_.y) dy_ = second_.y <=> first_.y;
  }

  // A curve uses its stored value as the length and a straight line the distance of its ends. What
  // remains is an arc: equal ends mean a full circle, and a positive stored value is taken as
  // radians, so 0.5 at radius 40 gives 20. Without one the angle between the ends serves.
  double Length() const {
    const double measured = dimension_.Lines("DimMath").Real(dim_math::kValue);
    const LineShape shape = ShapeOfLine(type_, dimension_.FollowsCurve());
    if (shape == LineShape::kCurve) return measured;
    if (shape == LineShape::kStraight) return PlaneDistance(first_, second_);
    const double radius = PlaneDistance(first_, centre_);
    if (first_ == second_) return 2 * kHalfTurn * radius;
    if (measured > 0) return measured * radius;
    return std::abs(RadiansAbout(first_, centre_) - RadiansAbout(second_, centre_)) * radius;
  }

  // Carries an angle over to the side on which the line lies. Where direction and side differ, 30
  // stays 30, or becomes 150 when mirrored; where they agree it becomes 330, or 210 when mirrored.
  // An angle of 0 can thus come back as 360.
  double Flip(double angle, bool isMirrored) const {
    const bool isAfter = second_.x > first_.x || (second_.x == first_.x && second_.y <= first_.y);
    if (isAfter != isUpper_) return isMirrored ? 180 - angle : angle;
    return isMirrored ? angle + 180 : 360 - angle;
  }

  double StoredTextAngle() const {
    if (lines_.orientationCode == kAtStoredAngle) return lines_.secondPartAngle;
    return lines_.orientationCode == kAcrossReference ? 90 : 0;
  }

  // Gives the heading of the text, whose own angle stays 0 where it follows the line.
  Heading OrientToLine(bool isMirrored) {
    // Across has to be set before this call, since its sign is changed here.
    if (lines_.orientationCode == kAlongReference && isMirrored) Across() = -Across();
    const double stored = StoredTextAngle();
    const double angle =
        RunsThroughCentre(type_) ? stored + (isMirrored ? 180 : 0) : Flip(stored, isMirrored);
    lines_.textAngle = lines_.orientationCode == kAlongReference ? 0 : angle;
    // The turned angle goes into the heading even where textAngle is left at 0, so the anchor
    // still follows the direction in which the text reads.
    return Heading(slope_ + angle);
  }

  // A heading that points nowhere leaves the anchor as it was.
  void AnchorByHeading(const Heading& heading) {
    if (heading.IsRight()) lines_.anchor = kLeftAnchor;
    if (heading.IsLeft()) lines_.anchor = kRightAnchor;
  }

  // A text that points backward hangs on its right end, on the other side of the line.
  void AnchorAndSide(bool isBackward) {
    lines_.anchor = isBackward ? kRightAnchor : kLeftAnchor;
    if (isBackward) Across() = -Across();
  }

  // Sets the angle of the leader, and tells whether it is mirrored.
  bool TurnLeader() {
    double& angle = lines_.lineAngle;
    // Starts again from the stored leader angle, so a previous lineAngle has no influence.
    angle = lines_.leaderAngle;
    if (IsRadiusBesideCircle(type_) || IsHalfLine()) {
      angle = Flip(angle, IsInner());
      return IsInner();
    }
    if (type_ == KvDimensionType::kDiameter || (IsRadiusInCircle(type_) && IsInner())) {
      angle += 180;
      return true;
    }
    if (IsRadiusInCircle(type_) && IsOuter()) return false;
    // The two reflections can follow each other: a cumulated 30 becomes 150 here and 210 by the
    // next one.
    if (dimension_.IsShownCumulated()) angle = 180 - angle;
    const bool isForward = dx_ > 0 || (dx_ == 0 && dy_ < 0);
    // An upper line reflects the angle when it runs forward, a lower one when it runs backward.
    // Vertical lines count as forward when they run down.
    if (isUpper_ ? isForward : IsBackward()) angle = 360 - angle;
    return false;
  }

  bool IsBackward() const { return dx_ < 0 || (dx_ == 0 && dy_ > 0); }

  // Across is set before the turning because the steps for the second part may change its sign.
  // TurnLeader must run before the heading is formed, as it writes lineAngle. The anchor first
  // follows the leader, and with two parts the text's own direction can replace it.
  void PlaceAtLeader() {
    const bool hasTwoParts = lines_.placementMode == kAtLeaderOfTwoParts;
    Along() = hasTwoParts ? StoredReal(dim_line::kLeaderLength) : Scaled(OffsetOr(settings_.gapA));
    if (hasTwoParts) Across() = Scaled(OffsetOr(settings_.gapC));
    const bool isMirrored = TurnLeader();
    const Heading heading(slope_ + lines_.lineAngle);
    lines_.lineAngle = WithoutWholeTurns(lines_.lineAngle);
    AnchorByHeading(heading);
    if (!hasTwoParts) return;
    if (lines_.orientationReference == kLineAsReference) AnchorByHeading(OrientToLine(isMirrored));
    if (IsOrientedToSheet() && lines_.orientationCode == kAlongReference) AnchorAndSide(heading.IsLeft());
    if (IsOrientedToSheet() && lines_.orientationCode == kAcrossReference) {
      lines_.anchor = kRightAnchor;
      if (heading.IsDown()) Across() = -Across();
    }
  }

  // Of half an angle. Sets offset and anchor, and gives the angle about the centre at which the text stands.
  double PlaceOnHalfArc(double length) {
    const bool hasFirst = extensions_.first.shown != 0, hasSecond = extensions_.second.shown != 0;
    // A positive offset leads towards the first end. With the ends at 0 and 90 degrees, a radius
    // of 100 and an offset of 50, the turn is 0.5 radians, and the text stands at about 16.4
    // degrees.
    Along() = hasFirst ? -FromEnd(length) : FromEnd(length);
    const double first = RadiansAbout(first_, centre_), second = RadiansAbout(second_, centre_);
    const double turn = Along() / PlaneDistance(centre_, first_);
    const double angle = ((first + second) / 2 + (second > first ? -turn : turn)) * kDegreesPerRadian;
    const bool isLeftAbove = (IsInner() && hasSecond) || (IsOuter() && hasFirst);
    // The anchors change places between the upper and the lower half, since the same way along the
    // arc leads left above the centre and right below it.
    lines_.anchor = isLeftAbove == Heading(angle).IsUp() ? kLeftAnchor : kRightAnchor;
    return angle;
  }

  // The length counts in whole millimetres.
  double RadiansAlongArc(const PlanePoint& from, double length) const {
    // PlaneDistance gives 0 for a centre with a missing coordinate too; -1 then takes the place of
    // a division by zero. A length of -12.9 counts as -12.
    const double radius = PlaneDistance(centre_, from);
    return radius == 0 ? -1 : RadiansAbout(from, centre_) + std::trunc(length) / radius;
  }

  // The x at which a shortened line has its bend.
  std::optional<double> BendOfShortLine() const {
    bool hasOne = false;
    TPSShortLine line;
    dimension_.ReadShortLine(hasOne, line);
    // Without this pair of codes there is no bend, and the caller keeps its anchor. The bend's x
    // is read from the record unless the third code is 1, in which case it is worked out below.
    const bool isBent = hasOne && line.firstCode == 0 && line.secondCode == 1;
    const bool isStored = line.thirdCode != 1;
    if (!isBent) return std::nullopt;
    if (isStored) return line.fourthReal;
    constexpr double kCut = 35, kQuarter = kHalfTurn / 2;
    const double length = PlaneDistance(first_, second_);
    const double direction = std::atan2(second_.y - first_.y, second_.x - first_.x);
    // A line of 100 gives a radius of 65 and a turn of 17.5/65, about 0.27 radians. One of 20
    // gives a radius of 0.2, for which the turn is held at a quarter.
    const double radius = std::max(length - kCut, length / 100);
    const double turn = radius * kQuarter > kCut / 2 ? kCut / 2 / radius : kQuarter;
    // Tells whether the turn carries the direction across the vertical, where the angle is
    // reflected instead of added.
    const auto passes = [&](double limit) { return direction < limit && turn + direction > limit; };
    const double angle =
        passes(kQuarter) || passes(-kQuarter) ? turn - direction + kHalfTurn : turn + direction;
    return first_.x + radius * std::cos(angle);
  }

  void PlaceAtEnd() {
    Along() = FromEnd(Scaled(offset_));
    if (IsInner() || IsOuter())
      lines_.anchor = IsInner() == (first_.x > second_.x) ? kLeftAnchor : kRightAnchor;
    // A bend overrules the anchor chosen from place and direction, also for a value whose place is
    // untold.
    if (const auto bend = BendOfShortLine()) lines_.anchor = *bend > second_.x ? kLeftAnchor : kRightAnchor;
  }

  // With half_ 50 and an offset of 8, kBeyond gives 58, kWithin -8 and kAutomaticBeyond 8. Half
  // the length is added for kBeyond alone, which is also the one place that sets an anchor here;
  // the others keep the middle one.
  void PlaceFromMiddle() {
    if (place_ == kAutomaticWithin) Along() = -OffsetOr(0);
    if (place_ == kWithin) Along() = -offset_;
    if (place_ == kBeyond) Along() = OffsetOr(settings_.gapB) + half_;
    if (place_ == kAutomaticBeyond) Along() = OffsetOr(0);
    const bool isOpposite = MovesToFirstEnd(type_);
    if (place_ == kBeyond) lines_.anchor = isOpposite || IsBackward() ? kLeftAnchor : kRightAnchor;
    if (isOpposite) Along() = -Along();
    // Dimensions of the first version measure from the side of their value.
    if (dimension_.StyleInteger(dim_style::kVersion) != 1 || type_ == KvDimensionType::kAngle ||
        !IsOneOf(valueEnd_, kAtFirstEnd, kAtSecondEnd))
      return;
    // Brings the sign in line with the value's end. A kBeyond offset of 58 ends up negative if
    // that end is the later one in LiesBefore and positive if it is the earlier, whether or not it
    // was negated above.
    if (LiesBefore(first_, second_) == ((valueEnd_ == kAtSecondEnd) != isOpposite)) Along() = -Along();
  }

  void PlaceAtLine() {
    if (dimension_.IsShownCumulated()) {
      // A cumulated value moves across the line, not along it. Without an offset of its own it
      // gets 11 in the Japanese standards and 15 in others, times the display ratio.
      const double usual = settings_.IsJapanese() ? 1 : 5;
      Across() = Scaled((std::abs(offset_) <= 0.0001 ? usual : offset_) + 10);
      lines_.anchor = (isUpper_ ? kLeftAnchor : kRightAnchor) - 1;
    } else if (!IsOneSided()) {
      PlaceFromMiddle();
    } else if (type_ == KvDimensionType::kAngle) {
      // Offset and anchor are set inside the call; the angle it returns has no use in this mode.
      PlaceOnHalfArc(Scaled(offset_));
    } else {
      PlaceAtEnd();
    }
  }

  void PlaceAlongArc() {
    const double length = StoredReal(dim_line::kSecondPartLength);
    std::int32_t end = valueEnd_;
    double angle = 0;
    if (dimension_.IsHalf()) {
      angle = PlaceOnHalfArc(length);
      const bool hasFirst = extensions_.first.shown != 0, hasSecond = extensions_.second.shown != 0;
      // For half an angle the end follows from the extension line that is shown and from the
      // place, not from the stored value end. If both lines are shown, the second test has the
      // last word.
      if ((hasFirst && IsOuter()) || (hasSecond && IsInner())) end = kAtFirstEnd;
      if ((hasFirst && IsInner()) || (hasSecond && IsOuter())) end = kAtSecondEnd;
    } else {
      Along() = end == kAtSecondEnd ? -(length + half_) : length + half_;
      // Goes back from the first end or on from the second, by the stored length. With neither end
      // given the angle stays 0.
      if (end == kAtFirstEnd) angle = RadiansAlongArc(first_, -length) * kDegreesPerRadian;
      if (end == kAtSecondEnd) angle = RadiansAlongArc(second_, length) * kDegreesPerRadian;
    }

    const double gap = Scaled(OffsetOr(settings_.gapC));
    const std::int32_t code = lines_.orientationCode;
    const Heading heading(angle);
    if (IsOrientedToSheet() && IsOneOf(code, kAlongReference, kAcrossReference) &&
        (heading.IsRight() || heading.IsLeft())) {
      Across() = gap;
      // Text along the sheet turns over in the left half of the circle, text across it in the
      // lower half.
      AnchorAndSide(code == kAlongReference ? heading.IsLeft() : heading.IsDown());
    } else if (lines_.orientationReference == kLineAsReference) {
      const bool isMirrored = end == kAtSecondEnd && IsInside(code, kAtStoredAngle + 1);
      const double turned = isMirrored ? 180 - StoredTextAngle() : StoredTextAngle();
      Across() = code == kAlongReference && isMirrored ? -gap : gap;
      // Taking 90 off turns the radius at the text into the direction of the arc there. At 90
      // degrees unturned text heads for 0 and gets the left anchor; mirrored text heads for 180
      // and gets the right one.
      lines_.anchor = Heading(angle - 90 + turned).IsRight() ? kLeftAnchor : kRightAnchor;
      lines_.textAngle = code == kAlongReference ? 0 : turned;
    }
  }

  void PlaceAlongLine() {
    const double length = StoredReal(dim_line::kSecondPartLength);
    bool isMirrored = IsOuter();
    if (IsOneSided()) {
      Along() = FromEnd(length);
    } else {
      // Mirrored means that the value's end is the later one in LiesBefore, usually the right one.
      // Its offset is negative, as in PlaceFromMiddle.
      isMirrored = (valueEnd_ == kAtSecondEnd && LiesBefore(first_, second_)) ||
                   (valueEnd_ == kAtFirstEnd && LiesBefore(second_, first_));
      Along() = isMirrored ? -(length + half_) : length + half_;
    }
    // Must precede the branches below, which may change its sign.
    Across() = Scaled(OffsetOr(settings_.gapC));
    if (!IsOrientedToSheet()) {
      lines_.anchor = OrientToLine(isMirrored).IsRight() ? kLeftAnchor : kRightAnchor;
    } else if (lines_.orientationCode == kAlongReference) {
      AnchorAndSide(isMirrored ? first_.x > second_.x : second_.x > first_.x);
    } else if (lines_.orientationCode == kAcrossReference) {
      AnchorAndSide(isMirrored ? first_.y > second_.y : second_.y > first_.y);
    }
  }

  const DraftedDimension& dimension_;
  const DimensionSettings& settings_;
  TPSDimensionLines& lines_;
  const std::int32_t type_;
  const DraftedDimension::Place place_;
  // Not constant, because a funnel that reverses the line exchanges the ends.
  std::int32_t valueEnd_;
  // As stored, without the display ratio.
  const double offset_;
  PlanePoint first_, second_;  // the ends of the line, moved by a funnel
  const PlanePoint centre_;
  TPSExtensionLines extensions_;
  // dy_ takes its start value from dx_, so dx_ has to be declared first.
  std::partial_ordering dx_ = std::partial_ordering::equivalent, dy_ = dx_;  // of the second end to the first
  bool isUpper_ = true;  // the line lies above what it measures
  double half_ = 0;      // of its length
  double slope_ = 0;     // from its middle to its first end
};

}  // namespace

void PlaceText(const DraftedDimension& dimension, const DimensionSettings& settings,
               TPSDimensionLines& lines) {
  // Several branches of Place set no anchor, and this is the one they leave standing. The
  // placement codes, ends and centre must already be in the record.
  lines.anchor = kMiddleAnchor;
  TextPlacer(dimension, settings, lines).Place();
}

}  // namespace norvlumo::tps
