// The sections of a fillet whose rails need not lie on the arc that its record describes. In the plane of a
// section, x runs from the centre to the first rail.
#include "norvlumo/reader/geometry/surfaces/rail_section.h"
#include "norvlumo/reader/geometry/surfaces/rail_surfaces.h"

using namespace norvlumo;
using namespace norvlumo::numerics;

namespace {

// Angles, in radians.
constexpr double kNoAngle = 1e-7;
constexpr double kFlatRailAngle = 0.001, kFlatStoredAngle = 1e-5;  // flat if both are smaller
constexpr double kSameAngle = 1e-12;
constexpr double kNoSine = 1e-16;
// Lengths, in millimetres.
constexpr double kNoRadius = 1e-14;
constexpr double kSameRadius = 1e-12;
constexpr double kNoOffset = 1e-16;  // of the second rail from the line on which a quarter ends
// Products of two lengths.
constexpr double kNoSquareOfHeight = 1e-15;
constexpr double kNoAreaOfRails = 1e-11;
// What an angle may be for each millimetre that a caller tolerates.
constexpr double kAngleForLength = 0.01;

// cos t first + sin t second, which passes the first rail at t = 0.
struct SectionEllipse {
  Vec2 first, second;
};

struct SectionShape {
  double firstRadius, secondRadius;
  double railAngle, storedAngle;

  Vec2 SecondRail() const { return secondRadius * Vec2{std::cos(railAngle), std::sin(railAngle)}; }

  // The conic a x x + 2 b x y + e y y = 1 through both rails; none if it is no ellipse.
  std::optional<SectionEllipse> EllipseWith(double b) const {
    const auto [x, y] = SecondRail();
    const double a = 1 / (firstRadius * firstRadius);
    const double e = (1 - a * x * x - 2 * b * x * y) / (y * y);
    const double determinant = a * e - b * b;
    if (!(determinant > 0)) return std::nullopt;
    // The diameter that is conjugate to the one through the first rail.
    return SectionEllipse{{firstRadius, 0}, firstRadius / std::sqrt(determinant) * Vec2{-b, a}};
  }

  // Of the two candidates, the one that comes nearer to the second rail at the stored angle.
  std::optional<SectionEllipse> ChooseFilletCREllipse() const {
    const Vec2 rail = SecondRail();
    const auto miss = [&](const SectionEllipse& ellipse) {
      const Vec2 gap = Turn(storedAngle).Along(ellipse.first, ellipse.second) - rail;
      return std::abs(gap.u) + std::abs(gap.v);
    };
    std::optional<SectionEllipse> best;
    for (const double sign : {1.0, -1.0}) {
      const auto ellipse = EllipseWith((sign * firstRadius * std::cos(storedAngle) - rail.u) /
                                       (firstRadius * firstRadius * rail.v));
      if (ellipse && (!best || miss(*ellipse) < miss(*best))) best = ellipse;
    }
    return best;
  }

  bool IsFlat() const {
    return railAngle <= kNoAngle || std::min(firstRadius, secondRadius) < kNoRadius ||
           (std::abs(storedAngle) <= kFlatStoredAngle && railAngle < kFlatRailAngle);
  }
  bool IsQuarter() const {
    return std::abs(std::abs(storedAngle) - kPi / 2) <= kNoAngle || std::abs(SecondRail().u) <= kNoOffset;
  }
  bool IsRound() const {
    if (std::abs(railAngle - storedAngle) <= kSameAngle &&
        std::abs(firstRadius - secondRadius) <= kSameRadius)
      return true;
    return IsQuarter() ? std::abs(std::sin(storedAngle)) < kNoSine
                       : SecondRail().v * SecondRail().v <= kNoSquareOfHeight;
  }

  // None for a straight section.
  std::optional<SectionEllipse> Ellipse() const {
    if (IsFlat()) return std::nullopt;
    if (IsRound()) return SectionEllipse{{firstRadius, 0}, {0, firstRadius}};
    if (IsQuarter()) return SectionEllipse{{firstRadius, 0}, {0, SecondRail().v / std::sin(storedAngle)}};
    return ChooseFilletCREllipse();
  }
};

Derivatives<Vec3> ConicSection(const RailSection& section, double v, double length) {
  const auto center = section.Center();
  const auto toFirst = section.FirstRail() - center;
  const Vec3 toSecond = section.SecondRail()[0] - center[0];
  auto angle = section.Angle();
  const SectionShape shape{Length(toFirst[0]), Length(toSecond), VectorAngle(toFirst[0], toSecond), angle[0]};
  const auto ellipse = shape.Ellipse();
  if (!ellipse) return section.Straight(v, length);
  if (shape.IsRound() && std::abs(angle[0]) > kNoAngle) angle[0] = shape.railAngle;

  const Vec3 ofRails = CrossProduct(toFirst[0], toSecond);
  const Vec3 normal =
      (angle[0] < 0 ? -1 : 1) * NormalizeVector(IsNullVector(ofRails, kNoAreaOfRails) ? center[1] : ofRails);
  const auto second = MapDerivatives(toFirst, [&](const Vec3& entry) {
    return (ellipse->second.u * entry + ellipse->second.v * CrossProduct(normal, entry)) / shape.firstRadius;
  });
  const auto swept = section.Spread(angle, v, length);
  return center + ProductDerivatives(CosDerivatives(swept), toFirst) +
         ProductDerivatives(SinDerivatives(swept), second);
}

}  // namespace

CKvFilletCR::Section CKvFilletCR::ClassifySection(double u, double tolerance) const {
  if (!data_) return Section::kUnknown;
  const RailSection section(*data_, u, Quadrant::kAny, ModeOfEval(), Orders::Curve(0));
  const Vec3 first = section.FirstRail()[0], second = section.SecondRail()[0], center = section.Center()[0];
  if (section.Angle()[0] < kAngleForLength * tolerance) return Section::kNoStoredAngle;
  if (VectorAngle(first - center, second - center) < kAngleForLength * tolerance)
    return Section::kNoRailAngle;
  return PointDistance(first, second) < tolerance ? Section::kRailsMeet : Section::kRound;
}

EvalStatus CKvFilletCR::EvalSectionConic(double u, double v, double* point, double* su, double* sv,
                                         double* suu, double* suv, double* svv) const {
  if (!data_) return kEvalFailed;
  const auto partials =
      ConicSection({*data_, u, Quadrant::kAny, ModeOfEval(), Orders::Triangle(2)}, v, data_->vLength);
  if (!IsFinite(partials[0])) return kEvalFailed;
  Store(partials(0, 0), point);
  Store(partials(1, 0), su);
  Store(partials(0, 1), sv);
  Store(partials(2, 0), suu);
  Store(partials(1, 1), suv);
  Store(partials(0, 2), svv);
  return kEvalDone;
}
