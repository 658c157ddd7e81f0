/*
 * Rebuilds a chain of edges in space from the writer's lines, circles and splines. CopyWire makes
 * an Edge of each segment, and Edge::CopyTo picks the kind of curve and passes its data to the
 * callable for that kind. A single segment becomes an entity of its own, while several are
 * gathered in the order of the wire and created together at the end. Failures leave as a
 * std::runtime_error.
 */
#include "wires.h"

#include <algorithm>
#include <numbers>

#include "geometry.h"

namespace {

using Vector = std::valarray<double>;

KvWVector ToVector(const Vector& vector) { return {vector[0], vector[1], vector[2]}; }

// Against the direction of its wire.
bool IsReversed(const CKvCurveSegment& segment) { return segment.IsReversed(CKvCurveSegment::kCurveInWire); }

// An edge, as a function that goes from 0 to 1 in the direction of its wire.
class Edge {
public:
  explicit Edge(const CKvCurveSegment& segment)
      : curve_(segment.CreateCurve()), start_(segment.GetStartParameter()), end_(segment.GetEndParameter()) {
    if (!curve_) throw std::runtime_error("an edge without a curve");
    // After this start_ may be above end_, and the methods below rely on it to know the direction.
    // A reversed edge from 2 to 5 begins at 5.
    if (IsReversed(segment)) std::swap(start_, end_);
  }

  // Hands what it is made of to that which the writer has for it.
  void CopyTo(auto line, auto circle, auto spline) const {
    using namespace norvlumo::record_type;
    const auto* onSurface = dynamic_cast<const CKvEdge*>(curve_.get());
    // A line or arc in the parameters of a surface keeps its shape in space on a plane, but not on
    // surfaces in general. Elsewhere it goes to the spline.
    const bool isOnPlane = onSurface != nullptr && onSurface->GetSupportSurface()->GetType() == kPlane;
    const int type = curve_->GetType();
    if (type == kLine || (type == kEdgeLine && isOnPlane)) {
      Check(line(ToVector(At(0).place), ToVector(At(1).place)), "a line");
    } else if (type == kArc || (type == kEdgeArc && isOnPlane)) {
      CopyCircle(circle);
    } else {
      CopySpline(spline);
    }
  }

private:
  Motion At(double fraction) const {
    Motion motion{Vector(3), Vector(3)};
    if (curve_->Eval(std::lerp(start_, end_, fraction), &motion.place[0], &motion.speed[0]) != kEvalDone)
      throw std::runtime_error("a curve that cannot be evaluated");
    // The chain rule: speed per fraction is speed per parameter times the span. From 5 to 2 the
    // factor is -3, which also turns the direction.
    motion.speed *= end_ - start_;
    return motion;
  }

  // Its parameter is the angle.
  void CopyCircle(auto circle) const {
    Vector point(3), x(3), y(3), toCenter(3);
    // At angle 0 the first derivative is the radius times the y axis, and the second one leads
    // from the point to the centre.
    curve_->Eval(0, &point[0], &y[0], &toCenter[0]);
    const double radius = std::sqrt((y * y).sum());
    x = -toCenter / radius;
    y /= start_ < end_ ? radius : -radius;
    // A reversed arc flips both y and the angles, so the points stay and the angles rise: 90 to 0
    // becomes -90 to 0.
    const double toDegrees = (start_ < end_ ? 180 : -180) / std::numbers::pi;
    const KvWVector center = ToVector(Vector(point + toCenter));
    Check(circle(center, KvWPlane{center, ToVector(x), ToVector(y)}, radius, start_ * toDegrees,
                 end_ * toDegrees),
          "a circle");
  }

  void CopySpline(auto spline) const {
    std::vector<double> breaks = Breaks(*curve_, start_, end_);
    // Into fractions along the wire, as At takes them. For an edge from 5 to 2, the break 5
    // becomes 0 and 2 becomes 1.
    for (double& t : breaks) t = (t - start_) / (end_ - start_);
    const CubicSpline copy = Follow(breaks, [&](double fraction) { return At(fraction); });
    std::vector<KvWVector> poles;
    for (const Vector& pole : copy.Poles()) poles.push_back(ToVector(pole));
    Check(spline(3, int(copy.knots.size()), copy.knots.data(), Multiplicities(copy.knots).data(),
                 int(poles.size()), poles.data(), nullptr),
          "a spline");
  }

  std::unique_ptr<CKvCurve> curve_;
  double start_, end_;
};

}  // namespace

void CopyWire(const CKvCompositeCurve& wire, const char* name, const KvWColor& color) {
  const auto segments = wire.GetSegments();
  // Refused before anything is made. It also lets front, back and the dereferences below rely on
  // real segments.
  if (segments.empty() ||
      !std::ranges::all_of(segments, [](const auto& segment) { return segment != nullptr; }))
    throw std::runtime_error("a wire that the reader doesn't know");
  if (segments.size() == 1) {
    // Adds the name as the last argument and colours the result. Three handles are made, but
    // CopyTo creates an entity with just one.
    const auto as = [&](auto handle) {
      return [=](const auto&... data) mutable {
        const int id = handle.CreateEntity(data..., name);
        handle.SetColor(color);
        return id;
      };
    };
    Edge(*segments.front()).CopyTo(as(CKvWLine3D()), as(CKvWCircle3D()), as(CKvWBSpline3D()));
    return;
  }
  CKvWCompositeCurve copy;
  for (const auto& segment : segments) {
    // Collects data; the entity comes with CreateEntity below.
    Edge(*segment).CopyTo([&](const auto&... data) { return copy.AddLineData(data...); },
                          [&](const auto&... data) { return copy.AddCircleData(data...); },
                          [&](const auto&... data) { return copy.AddBSplineData(data...); });
  }
  const CKvCurveSegment &first = *segments.front(), &last = *segments.back();
  // Closed means that both ends are the same vertex, not that they lie close together. A reversed
  // edge begins at its end vertex.
  const int start = IsReversed(first) ? first.GetEndVertexId() : first.GetStartVertexId();
  const int end = IsReversed(last) ? last.GetStartVertexId() : last.GetEndVertexId();
  Check(copy.CreateEntity(name, start == end), "a chain of curves");
  copy.SetColor(color);
}
