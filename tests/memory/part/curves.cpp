#include <cmath>
#include <numbers>

#include "tests/memory/part/shapes.h"

namespace norvlumo::memory {
namespace {

template <typename Handle>
struct Made {
  std::shared_ptr<Handle> handle;

  explicit Made(const Drawing& drawing) : handle(drawing.host.New<Handle>()) {}
  Handle* operator->() const { return handle.get(); }
};

double Between(const KvWVector& a, const KvWVector& b) { return std::hypot(a.x - b.x, a.y - b.y, a.z - b.z); }

Shape DrawPoint(const Drawing& drawing) {
  const Made<CKvWPoint3D> point(drawing);
  const KvWVector at = drawing.frame.origin;
  return {point->CreateEntity(at, drawing.name), Attributes(point.handle),
          [=](const KvWVector& other) { return Between(at, other); }};
}

Shape DrawLine(const Drawing& drawing) {
  const Made<CKvWLine3D> line(drawing);
  const Frame& frame = drawing.frame;
  const double length = drawing.choices.Real(1, 20);
  const KvWVector end = frame.At(length, 0);
  return {line->CreateEntity(frame.origin, end, drawing.name), Attributes(line.handle),
          [=](const KvWVector& other) {
            const KvWVector point = frame.Of(other);
            return std::hypot(point.x - std::clamp(point.x, 0.0, length), point.y, point.z);
          },
          std::array{frame.origin, end}};
}

// It runs along y, and so stays in its place.
Shape DrawEndlessLine(const Drawing& drawing) {
  const Made<CKvWLine3D> line(drawing);
  const KvWVector at = drawing.frame.origin;
  const auto type = static_cast<KvW_InfiniteLineType>(drawing.choices.Number(0, 1));
  return {line->CreateEntity(at, {0, 1, 0}, type, drawing.name), Attributes(line.handle),
          [=](const KvWVector& other) { return std::hypot(other.x - at.x, other.z - at.z); }};
}

// The angles in degrees.
struct Arc {
  double start, end;

  explicit Arc(Choices& choices)
      : start(choices.Number(0, 359)), end(start + (choices.Once(2) ? 360 : choices.Number(10, 359))) {}

  std::optional<std::array<KvWVector, 2>> Ends(const Frame& frame, double major, double minor) const {
    if (end == start + 360) return std::nullopt;
    const auto at = [&](double degrees) {
      const double angle = degrees * std::numbers::pi / 180;
      return frame.At(major * std::cos(angle), minor * std::sin(angle));
    };
    return std::array{at(start), at(end)};
  }
};

Shape DrawCircle(const Drawing& drawing) {
  const Made<CKvWCircle3D> circle(drawing);
  const Frame& frame = drawing.frame;
  const double radius = drawing.choices.Real(1, 15);
  const Arc arc(drawing.choices);
  return {
      circle->CreateEntity(frame.origin, {{}, frame.x, frame.y}, radius, arc.start, arc.end, drawing.name),
      Attributes(circle.handle),
      [=](const KvWVector& other) {
        const KvWVector point = frame.Of(other);
        return std::hypot(std::hypot(point.x, point.y) - radius, point.z);
      },
      arc.Ends(frame, radius, radius)};
}

Shape DrawEllipse(const Drawing& drawing) {
  const Made<CKvWEllipse3D> ellipse(drawing);
  const Frame& frame = drawing.frame;
  const double minor = drawing.choices.Real(1, 8), major = drawing.choices.Real(8, 15);
  const Arc arc(drawing.choices);
  return {
      ellipse->CreateEntity(frame.origin, frame.x, frame.y, major, minor, arc.start, arc.end, drawing.name),
      Attributes(ellipse.handle),
      [=](const KvWVector& other) {
        const KvWVector point = frame.Of(other);
        return std::hypot(std::hypot(point.x / major, point.y / minor) - 1, point.z);
      },
      arc.Ends(frame, major, minor)};
}

// A cubic arch: y is 3 t (1 - t) times its height.
Shape DrawSpline(const Drawing& drawing) {
  const Made<CKvWBSpline3D> spline(drawing);
  const Frame& frame = drawing.frame;
  const double knots[] = {0, 1};
  const int multiplicities[] = {4, 4};
  const KvWVector points[] = {frame.origin, frame.At(3, 5), frame.At(6, 5), frame.At(9, 0)};
  return {spline->CreateEntity(3, 2, knots, multiplicities, 4, points, nullptr, drawing.name),
          Attributes(spline.handle),
          [=](const KvWVector& other) {
            const KvWVector point = frame.Of(other);
            return std::hypot(point.y - 15 * point.x / 9 * (1 - point.x / 9), point.z);
          },
          std::array{points[0], points[3]}};
}

// A zigzag of lines, one up and one down.
Shape DrawChain(const Drawing& drawing) {
  const Made<CKvWCompositeCurve> chain(drawing);
  const Frame& frame = drawing.frame;
  const int count = drawing.choices.Number(2, 4);
  const auto corner = [&](int i) { return frame.At(3 * i, i % 2 * 2); };
  for (int i = 0; i < count; ++i) chain->AddLineData(corner(i), corner(i + 1));
  return {chain->CreateEntity(drawing.name, false), Attributes(chain.handle),
          [=](const KvWVector& other) {
            const KvWVector point = frame.Of(other);
            return std::hypot(point.y - 2 * std::abs(std::remainder(point.x / 3, 2)), point.z);
          },
          std::array{corner(0), corner(count)}};
}

}  // namespace

const std::vector<ShapeKind> kCurves = {
    {"point", DrawPoint},        {"line", DrawLine},       {"endless-line", DrawEndlessLine},
    {"circle", DrawCircle},      {"ellipse", DrawEllipse}, {"spline", DrawSpline, false},
    {"chain", DrawChain, false},
};

}  // namespace norvlumo::memory
