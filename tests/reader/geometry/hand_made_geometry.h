// A document of decoded records, made by hand. Each member adds one and gives its entity index.
#pragma once

#include <functional>
#include <vector>

#include "norvlumo/reader.h"

namespace norvlumo::testing {

// Entities are found by their position in the record, so records are only appended and an index
// stays good. Children and references lie in flat lists shared by all records, each record holding
// an offset and a count. Curve and Surface build real objects on top, with this object as their
// context, so it must outlive them; it does, since it owns them.
class HandMadeGeometry : public EntityContext {
public:
  using Id = std::int32_t;

  const V5ContainerStruct& GetRecord() const override { return record_; }

  // With no data.
  Id Add(std::int32_t type, const std::vector<Id>& children = {}) {
    // This reference holds only until the next record is added, which may move the whole vector.
    EntityRecord& record = record_.entities.emplace_back();
    record.type = type;
    record.decoded = true;
    // The offset must be read before the children are inserted below. With three children stored
    // already and two new ones, the record gets {3, 2}.
    record.children = {static_cast<std::uint32_t>(record_.children.size()),
                       static_cast<std::uint32_t>(children.size())};
    record_.children.insert(record_.children.end(), children.begin(), children.end());
    return Next() - 1;
  }
  template <typename Data>
  Id Add(std::int32_t type, const std::vector<Id>& children, const std::function<void(Data&)>& fill) {
    const Id id = Add(type, children);
    auto data = std::make_unique<Data>();
    fill(*data);
    // Here back() is still the record added above only if fill has added no other. Make supports
    // and other children before the call, not within fill.
    record_.entities.back().data = std::move(data);
    return id;
  }
  Id Next() const { return static_cast<Id>(record_.entities.size()); }
  template <typename Data>
  Data& Change(Id id) {
    // The record must have data; asking for another type than it holds throws std::bad_cast.
    return dynamic_cast<Data&>(*record_.entities[static_cast<std::size_t>(id)].data);
  }
  void SetReferences(Id id, const std::vector<Id>& references) {
    // A second call for the same id points the record at the new entries and leaves the earlier
    // ones in the list unused.
    record_.entities[static_cast<std::size_t>(id)].references = {
        static_cast<std::uint32_t>(record_.references.size()), static_cast<std::uint32_t>(references.size())};
    record_.references.insert(record_.references.end(), references.begin(), references.end());
  }

  // They live as long as this.
  template <typename Class = CKvCurve>
  const Class& Curve(Id id) {
    // Each call makes a new object, even for the same id. The returned reference survives later
    // calls, as growing the vector moves the pointers and not the objects. A class that does not
    // fit throws std::bad_cast.
    return dynamic_cast<Class&>(*made_.emplace_back(NewCurve(id, this, nullptr)));
  }
  template <typename Class = CKvSurface>
  const Class& Surface(Id id) {
    return dynamic_cast<Class&>(*made_.emplace_back(NewSurface(id, this, nullptr)));
  }

  // The xy plane.
  Id Plane(double uScale = 1, double vScale = 1) {
    return Add<PlaneData>(record_type::kPlane, {}, [&](auto& d) {
      d.uDirection = {1, 0, 0};
      d.vDirection = {0, 1, 0};
      d.uScale = uScale;
      d.vScale = vScale;
    });
  }
  // These about the z axis.
  Id Cylinder(double radius) {
    return Add<CylinderData>(record_type::kCylinder, {}, [&](auto& d) {
      d.xAxis = {1, 0, 0};
      d.yAxis = {0, 1, 0};
      d.radius = radius;
      // The u limit grows with the radius, since it is a length along the circle: for a radius of
      // 2 it is two full turns in number, about 12.57.
      d.uLimits = {0, numerics::kFullTurn * radius};
      d.vLimits = {0, 10};
    });
  }
  Id Sphere(double radius) {
    return Add<SphereData>(record_type::kSphere, {}, [&](auto& d) {
      SetAxes(d);
      d.radius = radius;
      // Unlike on the cylinder, these limits do not depend on the radius. In v they run from pole
      // to pole; in u, 3 falls short of a full turn, so the patch stays open.
      d.uLimits = {0, 3};
      d.vLimits = {-numerics::kPi / 2, numerics::kPi / 2};
    });
  }
  Id Circle(double radius) {
    return Add<ArcData>(record_type::kArc, {}, [&](auto& d) {
      d.firstAxis = {1, 0, 0};
      d.secondAxis = {0, 1, 0};
      d.radius = radius;
      d.scale = 1;
      // As on the cylinder, a length of arc that covers one full turn.
      d.natural = {0, numerics::kFullTurn * radius};
    });
  }
  Id Line(const Coordinates& origin, const Coordinates& direction) {
    return Add<LineData>(record_type::kLine, {}, [&](auto& d) {
      d.origin = origin;
      d.direction = direction;
      d.scale = 1;
      d.range = {0, 10};
    });
  }
  Id EdgeLine(Id surface, const UvCoordinates& direction, double end) {
    return Add<EdgeLineData>(record_type::kEdgeLine, {surface}, [&](auto& d) {
      d.direction = direction;
      d.scale = 1;
      d.range = {0, end};
    });
  }
  Id EdgeArc(Id surface, double radius) {
    return Add<EdgeArcData>(record_type::kEdgeArc, {surface}, [&](auto& d) {
      d.center = {1, 2};
      d.radius = radius;
      d.scale = 1;
      // Lengths of arc again: divided by the radius they run from 1 to 6, less than a full turn,
      // so the arc does not close and does not start at zero.
      d.natural = {radius, 6 * radius};
    });
  }
  // These three over the breakpoints 0, 1, 2, … with wavy values; on a surface, if there is one.
  Id Polynomial(int degree, int spans, const std::vector<Id>& surface = {}) {
    // One fill serves both records, as each derives from HermiteCurve. The surface list does
    // double duty: it becomes the children, and its being empty chooses three quantities, in
    // space, over two, in the surface's parameters.
    const auto fill = [&](HermiteCurve& d) {
      d.knots = Knots(degree, spans);
      d.table = Table(surface.empty() ? 3 : 2, spans, Wave);
      d.range = {0, static_cast<double>(spans)};
    };
    return surface.empty() ? Add<PolynomialCurveData>(record_type::kPolynomialCurve, {}, fill)
                           : Add<EdgePolynomialCurveData>(record_type::kEdgePolynomialCurve, surface, fill);
  }
  Id BSpline(int degree, int spans, bool isRational, const std::vector<Id>& surface = {}) {
    const auto fill = [&](BSplineCurve& d) {
      d.knots = Knots(degree, spans);
      d.fullKnots = d.knots.FullKnots();
      // The knots come first because the number of poles follows from them: degree plus spans, so
      // 7 for degree 3 over 4 spans.
      for (std::size_t i = 0; i < d.PoleCount(); ++i) {
        for (std::size_t q = 0; q < (surface.empty() ? 3 : 2); ++q) d.poles.push_back(Wave(q, 0, double(i)));
        // The weights stay between 1 and 3, so the denominator cannot vanish. They differ from
        // pole to pole because equal weights would cancel out and leave an ordinary curve.
        if (isRational) d.weights.push_back(2 + std::cos(3 * double(i)));
      }
    };
    return surface.empty() ? Add<BSplineCurveData>(record_type::kBSplineCurve, {}, fill)
                           : Add<EdgeBSplineCurveData>(record_type::kEdgeBSplineCurve, surface, fill);
  }
  Id BSplineSurface(int degreeU, int degreeV, bool isRational) {
    return Add<BSplineSurfaceRecordStruct>(record_type::kBSplineSurface, {}, [&](auto& d) {
      d.u.knots = Knots(degreeU, 3);
      d.v.knots = Knots(degreeV, 2);
      d.u.fullKnots = d.u.knots.FullKnots();
      d.v.fullKnots = d.v.knots.FullKnots();
      d.rationalFlag = isRational;
      // Three spans in u and two in v with simple inner knots need degreeU + 3 by degreeV + 2
      // poles, so 6 by 4 for degrees 3 and 2. The index in v runs faster, and the weights, between
      // 2 and 4, follow the same order as the points.
      for (double i = 0; i < degreeU + 3; ++i) {
        for (double j = 0; j < degreeV + 2; ++j) {
          d.controlPoints.insert(d.controlPoints.end(), {3 * i, 4 * j, std::sin(i + 2 * j)});
          if (isRational) d.weights.push_back(3 + std::cos(i * j));
        }
      }
    });
  }
  Id Offset(Id support, double distance) {
    return Add<ProcOffsetSurfaceData>(record_type::kProcOffsetSurface, {support}, [&](auto& d) {
      d.distance = distance;
      d.uLimits = d.vLimits = {0, 1};
    });
  }

  static void SetAxes(SurfaceAxes& axes) { axes = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}}; }
  static KnotHead Knots(int degree, int spans) {
    KnotHead knots;
    knots.degree = degree;
    for (int i = 0; i <= spans; ++i) {
      knots.breakpoints.push_back(i);
      // Full multiplicity at both ends makes a B-spline start and end at its outer poles; inner
      // knots are simple. Knots(3, 2) gives breakpoints 0, 1, 2 with multiplicities 4, 1, 4.
      knots.multiplicities.push_back(i == 0 || i == spans ? degree + 1 : 1);
    }
    return knots;
  }
  // value(quantity, order, t)
  static HermiteTable Table(std::size_t quantities, int spans,
                            const std::function<double(std::size_t, int, double)>& value) {
    // The order runs slowest, then the breakpoint, then the quantity. With 3 quantities over 2
    // spans there are 27 numbers, and the first derivative of quantity 0 at breakpoint 2 is number
    // (1 * 3 + 2) * 3 = 15.
    HermiteTable table{quantities, static_cast<std::size_t>(spans) + 1, {}};
    for (int order = 0; order < 3; ++order) {
      for (int i = 0; i <= spans; ++i) {
        for (std::size_t q = 0; q < quantities; ++q) table.numbers.push_back(value(q, order, i));
      }
    }
    return table;
  }
  // Quantity 0 is t, so that no curve meets itself.
  static double Wave(std::size_t quantity, int order, double t) {
    if (quantity == 0) return order == 0 ? t : order == 1;
    // The phases are 1 for quantity 1 and 4 for quantity 2, so the two waves do not coincide.
    return 2 * numerics::Turn(t + double(quantity * quantity)).Sin(order);
  }

private:
  V5ContainerStruct record_;
  // Declared after the record, so the entities are destroyed before the data they were made from.
  std::vector<std::unique_ptr<CKvEntity>> made_;
};

}  // namespace norvlumo::testing
