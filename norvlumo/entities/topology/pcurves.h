// Curves in the parameter space of a surface. Each Create gives the id, or the code of what is wrong.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <vector>

#include "norvlumo/entities/knots.h"
#include "norvlumo/entities/topology/brep_entity.h"
#include "norvlumo/part/geometry/plane_line.h"

namespace norvlumo {

// The points of pcurves and surfaces, at parameters as hosts give them. Not finite where the host's values
// make no sense.
using PcurveShape = std::function<KvWLimit(double)>;
using SurfaceShape = std::function<KvWVector(const KvWLimit&)>;
struct CurveInSpace {
  KvWVector PointAt(double parameter) const { return surface(pcurve(parameter)); }

  const PcurveShape& pcurve;
  const SurfaceShape& surface;
};

// Keeps its values as its record has them.
class PcurveEntity : public BrepEntity {
public:
  using BrepEntity::BrepEntity;

  int Surface() const { return surface_; }
  // While it and its surface exist.
  CurveInSpace InSpace() const;
  // As points on edge curves tell a parameter: splines by its span.
  PointOnCurve PointAt(double parameter) const;
  // As edge curves see it.
  KvWLimit Ends() const;
  // A line that runs at an even speed, as lines do on all surfaces but B-splines.
  bool IsEvenLine() const;
  // The same curve on another surface of the same kind. Gives its id.
  int CopyOnto(int surface) const;

  // The first edge curve that is made of it, and the first that has another stretch of it; 0 for none.
  int edgeCurve = 0, otherStretch = 0;
  void NoteNeed() const;

protected:
  bool IsSurface(int id) const;
  int QueueOn(int surface, record_type::Code type, ByteBuffer values, PcurveShape shape,
              std::span<const double> knots = {});

  // Its start and its end, if records that refer to it go by them: not those of B-splines.
  std::optional<std::array<CurveParameter, 2>> ends_;

private:
  void AppendRecords(GeometryRecords& records) const override;

  int surface_ = 0;
  record_type::Code recordType_ = {};
  std::vector<std::uint8_t> values_;
  std::vector<double> knots_;
  PcurveShape shape_;
};

}  // namespace norvlumo

class CEdgeLine : public norvlumo::PcurveEntity {
public:
  explicit CEdgeLine(CCatV5Part& part) : PcurveEntity(part, norvlumo::EntityType::kEdgeLine) {}
  int Create(int surface, const norvlumo::PlaneLine& line);
};

class CEdgeArc : public norvlumo::PcurveEntity {
public:
  explicit CEdgeArc(CCatV5Part& part) : PcurveEntity(part, norvlumo::EntityType::kEdgeArc) {}
  int Create(int surface, const KvWLimit& center, const KvWLimit& patches, double radius,
             const KvWLimit& angles, double scale);
  // Hosts give them as reals.
  static std::int32_t PatchNumber(double number);
};

class CEdgeSpline : public norvlumo::PcurveEntity {
public:
  explicit CEdgeSpline(CCatV5Part& part) : PcurveEntity(part, norvlumo::EntityType::kEdgeSpline) {}
  // The columns are u, v and their tangents at each knot.
  int Create(int surface, const norvlumo::HostKnots& knots, int pointCount,
             const std::array<const double*, 4>& columns);
};

class CEdgeNURBS : public norvlumo::PcurveEntity {
public:
  explicit CEdgeNURBS(CCatV5Part& part) : PcurveEntity(part, norvlumo::EntityType::kEdgeNurbs) {}
  int Create(int surface, const norvlumo::HostKnots& knots, int pointCount, const KvWLimit* points,
             const double* weights, const KvWLimit& limits);
};
