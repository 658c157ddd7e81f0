/*
 * Draws curves with random sizes and says of each where its points must lie when they are read
 * back. A drawing function makes a handle, creates the entity in the given frame and returns a
 * Shape with the result, the setters for later looks and a distance function. That function turns
 * a point into the frame's coordinates and gives 0 for one on the curve, up to rounding. The
 * segments of a chain use the same distances as the single curves. The table at the end is how the
 * rest of the tests reach the drawing functions.
 */
#include <cmath>
#include <numbers>

#include "tests/memory/part/shapes.h"

namespace norvlumo::memory {
namespace {

// Owns a handle from the host. The pointer is shared because a lambda may need the handle long
// after the drawing function has returned, as the one for the axis line of a circle does. The
// arrow gives a handle that can be changed even from a const Made.
template <typename Handle>
struct Made {
  std::shared_ptr<Handle> handle;

  explicit Made(const Drawing& drawing) : handle(drawing.host.New<Handle>()) {}
  Handle* operator->() const { return handle.get(); }
};

double Between(const KvWVector& a, const KvWVector& b) { return std::hypot(a.x - b.x, a.y - b.y, a.z - b.z); }

// Of points from curves in the plane of a frame.
Distance FromLine(const Frame& frame, double length) {
  // The frame is copied into the lambda, which outlives the drawing it came from.
  return [=](const KvWVector& other) {
    const KvWVector point = frame.Of(other);
    // Beyond an end the distance is to that end: with length 10, a point at x = 12 on the line is
    // 2 away, and one at x = 7 is 0 away.
    return std::hypot(point.x - std::clamp(point.x, 0.0, length), point.y, point.z);
  };
}
Distance FromEndlessLine(const Frame& frame) {
  // Does not tell on which side of the origin a point lies, so a half-infinite line passes like an
  // infinite one. The kind of line tells them apart.
  return [=](const KvWVector& other) {
    const KvWVector point = frame.Of(other);
    return std::hypot(point.y, point.z);
  };
}
Distance FromEllipse(const Frame& frame, double major, double minor) {
  // Scales the ellipse to a unit circle, so in the plane the result is relative to the radii: with
  // radii 10 and 5, the point (0, 6) gives 6 / 5 - 1 = 0.2, though it is 1 away. It is 0 on the
  // whole ellipse, also outside the arc that was drawn; the corners check the ends of the arc.
  return [=](const KvWVector& other) {
    const KvWVector point = frame.Of(other);
    return std::hypot(std::hypot(point.x / major, point.y / minor) - 1, point.z);
  };
}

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
  return {.result = line->CreateEntity(frame.origin, end, drawing.name),
          .attributes = Attributes(line.handle),
          .distance = FromLine(frame, length),
          .corners = {frame.origin, end},
          .lineKind = CKvLine::Kind::kOrdinary};
}

Shape DrawEndlessLine(const Drawing& drawing) {
  const Made<CKvWLine3D> line(drawing);
  const Frame& frame = drawing.frame;
  // Number gives 0 or 1, which is cast to the library's type; the kind of line to expect follows
  // from it.
  const auto type = static_cast<KvW_InfiniteLineType>(drawing.choices.Number(0, 1));
  return {.result = line->CreateEntity(frame.origin, frame.x, type, drawing.name),
          .attributes = Attributes(line.handle),
          .distance = FromEndlessLine(frame),
          .lineKind = type == KvW_INFINITELINE_BOTHDIRECTION ? CKvLine::Kind::kInfinite
                                                             : CKvLine::Kind::kHalfInfinite};
}

// The angles in degrees.
struct Arc {
  // The start lies from 0 to 359. The end is a full turn later or 10 to 359 degrees later, so it
  // may pass 360: from 350 by 40 gives 390. The end is computed from the start, so the start must
  // stay declared first.
  double start, end;

  explicit Arc(Choices& choices)
      : start(choices.Number(0, 359)), end(start + (choices.Once(2) ? 360 : choices.Number(10, 359))) {}

  std::vector<KvWVector> Ends(const Frame& frame, double major, double minor) const {
    // The comparison is exact, which works because both are whole numbers. A full turn has no
    // ends, and without corners Comparison does not compare them.
    if (end == start + 360) return {};
    const auto at = [&](double degrees) {
      // This is the parameter of the ellipse, not the direction seen from its centre: with radii
      // 10 and 5, 45 degrees gives about (7.07, 3.54).
      const double angle = degrees * std::numbers::pi / 180;
      return frame.At(major * std::cos(angle), minor * std::sin(angle));
    };
    return {at(start), at(end)};
  }
};

// Through the centre of a circle in the frame's plane.
Shape DrawAxisLine(CKvWCircle3D& circle, const Frame& frame, KvWAxisLine& axis, Choices& choices) {
  axis.axisType = choices.Number(0, 2);
  const double length = choices.Real(1, 9);
  // Made longer than a unit vector by a random factor. The expected line below does not depend on
  // that length.
  axis.referenceDirection = {length * frame.x.x, length * frame.x.y, length * frame.x.z};
  const auto& [at, x, y, z] = frame;
  // Indexed by the axis type: 0 runs along the normal z, 1 along x, the reference direction, and 2
  // along y. FromEndlessLine measures from the x of its frame, so the wanted direction is put
  // there and the others follow in turn.
  const Frame alongs[] = {{at, z, x, y}, frame, {at, y, z, x}};
  return {.result = circle.SetAxisLine(&axis),
          .distance = FromEndlessLine(alongs[axis.axisType]),
          .lineKind = CKvLine::Kind::kAxisLine};
}

Shape DrawCircle(const Drawing& drawing) {
  const Made<CKvWCircle3D> circle(drawing);
  const Frame& frame = drawing.frame;
  const double radius = drawing.choices.Real(1, 15);
  const Arc arc(drawing.choices);
  return {.result = circle->CreateEntity(frame.origin, {{}, frame.x, frame.y}, radius, arc.start, arc.end,
                                         drawing.name),
          .attributes = Attributes(circle.handle),
          .distance = FromEllipse(frame, radius, radius),
          .corners = arc.Ends(frame, radius, radius),
          .drawAxisLine = [=](KvWAxisLine& axis, Choices& choices) {
            // Keeps the circle's handle and the frame by copy, because PartHost calls this after
            // the circle has been drawn.
            return DrawAxisLine(*circle.handle, frame, axis, choices);
          }};
}

Shape DrawEllipse(const Drawing& drawing) {
  const Made<CKvWEllipse3D> ellipse(drawing);
  const Frame& frame = drawing.frame;
  // The ranges meet at 8, so the major radius is not below the minor one.
  const double minor = drawing.choices.Real(1, 8), major = drawing.choices.Real(8, 15);
  const Arc arc(drawing.choices);
  return {.result = ellipse->CreateEntity(frame.origin, frame.x, frame.y, major, minor, arc.start, arc.end,
                                          drawing.name),
          .attributes = Attributes(ellipse.handle),
          .distance = FromEllipse(frame, major, minor),
          .corners = arc.Ends(frame, major, minor)};
}

// A cubic B-spline from the frame's origin along x, whose y is 3 t (1 - t) times its height.
struct Arch {
  // The control points have the heights 0, 5, 5, 0, so the curve itself reaches 3.75 in the
  // middle.
  static constexpr double kHeight = 5;

  double length;
  std::vector<KvWVector> points;
  std::vector<double> knots, weights;
  std::vector<int> multiplicities;

  Arch(const Frame& frame, double itsLength, Choices& choices)
      : length(itsLength),
        points{frame.origin, frame.At(length / 3, kHeight), frame.At(length * 2 / 3, kHeight),
               frame.At(length, 0)} {
    // Four equal weights leave the curve as it is without any, so the same distance holds for
    // both.
    if (choices.Once(2)) weights.assign(4, choices.Real(1, 9));
    // One knot may stand in several places.
    const bool isSpread = choices.Once(2);
    // Both forms say the same: eight knots once each, or two knots four times each. Four points of
    // degree 3 need 4 + 3 + 1 = 8.
    knots = isSpread ? std::vector<double>{0, 0, 0, 0, 1, 1, 1, 1} : std::vector<double>{0, 1};
    multiplicities.assign(knots.size(), isSpread ? 1 : 4);
  }

  // The call that makes it, without its name.
  template <typename Create>
  int GiveTo(Create create) const {
    // A single spline and a segment of a chain take these arguments in the same order. Null stands
    // for no weights.
    return create(3, static_cast<int>(knots.size()), knots.data(), multiplicities.data(), 4, points.data(),
                  weights.empty() ? nullptr : weights.data());
  }
  Distance FromIt(const Frame& frame) const {
    // Copies the length, as the Arch is a local of the caller and gone when the distance is asked
    // for.
    return [=, length = length](const KvWVector& other) {
      const KvWVector point = frame.Of(other);
      // The control points are evenly spaced along x, so x grows evenly with t. For length 9 and x
      // = 4.5, t is 0.5 and y must be 3.75. The difference is taken in y at this x, not to the
      // nearest point.
      const double t = point.x / length;
      return std::hypot(point.y - 3 * t * (1 - t) * kHeight, point.z);
    };
  }
};

Shape DrawSpline(const Drawing& drawing) {
  const Made<CKvWBSpline3D> spline(drawing);
  const Arch arch(drawing.frame, 9, drawing.choices);
  return {.result = arch.GiveTo([&](auto... data) { return spline->CreateEntity(data..., drawing.name); }),
          .attributes = Attributes(spline.handle),
          .distance = arch.FromIt(drawing.frame),
          .corners = {arch.points.front(), arch.points.back()}};
}

struct Segment {
  int result;
  Distance distance;
};

// From the frame's origin along x.
Segment AddSegment(CKvWCompositeCurve& chain, const Frame& frame, double length, Choices& choices) {
  // Half the length, so that a half circle or half ellipse spans the whole way: length 5 gives the
  // radii 2.5 and 1.25.
  const double radius = length / 2, minor = radius / 2;
  const Frame middle{frame.At(radius, 0), frame.x, frame.y, frame.z};
  switch (choices.Number(1, 4)) {
    case 1:
      return {chain.AddLineData(frame.origin, frame.At(length, 0)), FromLine(frame, length)};
    case 2:
      // From 180 to 360 degrees the arc begins at the frame's origin and ends at the given length,
      // so it joins its neighbours in the order of the chain.
      return {chain.AddCircleData(middle.origin, {{}, frame.x, frame.y}, radius, 180, 360),
              FromEllipse(middle, radius, radius)};
    case 3:
      return {chain.AddEllipseData(middle.origin, frame.x, frame.y, radius, minor, 180, 360),
              FromEllipse(middle, radius, minor)};
    default:
      const Arch arch(frame, length, choices);
      return {arch.GiveTo([&](auto... data) { return chain.AddBSplineData(data...); }), arch.FromIt(frame)};
  }
}

// Segments of any kind between the corners of a zigzag, and back to the first if it is closed.
Shape DrawChain(const Drawing& drawing) {
  const Made<CKvWCompositeCurve> chain(drawing);
  Choices& choices = drawing.choices;
  std::vector<KvWVector> corners;
  // Counts down to 0, so there are three to five corners. From 2 they are (6, 0), (3, 4) and (0,
  // 0), with 5 between neighbours.
  for (int i = choices.Number(2, 4); i >= 0; --i) corners.push_back({3.0 * i, i % 2 * 4.0, 0});
  const bool isClosed = choices.Once(3);
  if (isClosed) corners.push_back(corners.front());

  // Keeps the lowest result. One refused segment makes it negative, and then the curve is not
  // created and the refusal is returned.
  int refusal = 0;
  std::vector<Distance> distances;
  for (std::size_t i = 1; i < corners.size(); ++i) {
    const KvWVector &from = corners[i - 1], &to = corners[i];
    // Lies at one corner and looks to the next, still within the plane of the zigzag;
    // Frame::Within then carries it into the drawing's frame.
    const Frame along = Frame::Turned(from, std::atan2(to.y - from.y, to.x - from.x), 0);
    Segment segment =
        AddSegment(*chain.handle, Frame::Within(drawing.frame, along), Between(from, to), choices);
    refusal = std::min(refusal, segment.result);
    distances.push_back(std::move(segment.distance));
  }
  // Comes after the loop, which needs the corners in the plane's own coordinates.
  for (KvWVector& corner : corners) corner = drawing.frame.At(corner.x, corner.y);
  return {.result = refusal < 0 ? refusal : chain->CreateEntity(drawing.name, isClosed),
          .attributes = Attributes(chain.handle),
          .distance = NearestOf(std::move(distances)),
          .corners = std::move(corners)};
}

}  // namespace

// The false marks curves without a picture; PartHost::DrawShape then does not expect them in it.
const std::vector<ShapeKind> kCurves = {
    {"point", DrawPoint},        {"line", DrawLine},       {"endless-line", DrawEndlessLine},
    {"circle", DrawCircle},      {"ellipse", DrawEllipse}, {"spline", DrawSpline, false},
    {"chain", DrawChain, false},
};

}  // namespace norvlumo::memory
