// One use of an edge, by a loop or a wire. An edge of faces, of which there may be four, has no curve in
// space, but one on each face, with a parameter of its own: ProjectPointInRange, between the ends of the
// segment there, finds a point of one on another. Start and end are those of the edge, whichever way its
// owner runs through it. Parameters are those of the curve that CreateCurve makes; norvlumo::kMissingReal
// stands for one that cannot be found.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/members.h"
#include "norvlumo/reader/brep/records/record_values.h"
#include "norvlumo/reader/geometry/geometry_owners.h"

class CKvCurve;

// One end of a segment.
struct SegmentEnd {
  // How the parameter was found. The tolerance is that of the vertex, held to 0.001 … 0.1.
  enum Status : std::int32_t {
    kUnknown = 0,
    kAmbiguous = 1,       // the alternative fits as well
    kNearest = 2,         // the best of all that was tried, within 10
    kInverted = 3,        // within the tolerance
    kNegated = 4,         // within 0.5
    kNextPeriod = 5,      // within the tolerance
    kLastProjection = 6,  // within 0.5
    kFitting = 7,         // through the links or by projection, within the tolerance
    kEndOfCurve = 8,
    kStored = 9,
  };

  std::int32_t vertex = 0;  // its record
  Status status = kUnknown;
  double parameter = 0;
  double alternative = 0;
  UvCoordinates uv{};  // for a curve on a surface; it meets that of the neighbour, but for poles
  UvCoordinates alternativeUv{};
};

struct SegmentEndStruct {
  SegmentEnd start;
  SegmentEnd end;
  // Whole periods of the surface, between the (u, v) of the curve and those above.
  UvCoordinates shift{};
};

// Its record is the edge, and its type 1000 more than that of its curve: 1100 on a line, 1151 on an edge arc.
class NORVLUMO_API CKvCurveSegment final : public CKvEntity, public norvlumo::CurveOwner {
public:
  enum Mode : std::int32_t { kAgainstCurve = 0, kEdgeInFace = 1, kCurveInFace = 2, kCurveInWire = 3 };
  static constexpr std::int32_t kWithoutNode = 26;

  // The curve is the record that a loop names for this use, norvlumo::kNotFound in a wire.
  CKvCurveSegment(std::int32_t curveType, std::int32_t edge, std::int32_t curve, EntityContext* context,
                  const CKvEntity* owner)
      : CKvEntity(edge, context, owner), curveType_(curveType), curve_(curve) {}

  std::int32_t GetType() const override { return norvlumo::entity_type::kCell + curveType_; }
  std::int32_t GetCurveId() const { return curve_; }
  // Its position in its owner; -1 without one.
  std::int32_t GetIndex() const { return index_; }
  void SetIndex(std::int32_t index) { index_ = index; }

  // The records of the vertices, the same for all edges that meet there; -1 without one.
  std::int32_t GetStartVertexId() const;
  std::int32_t GetEndVertexId() const;
  // In millimetres. 1, or 0 for a point that cannot be evaluated.
  std::int32_t GetStartPoint(Coordinates& point) const;
  std::int32_t GetEndPoint(Coordinates& point) const;
  // At the middle parameter of the edge's own curve; 0 also when the vertices lie on different curves.
  std::int32_t GetMidPoint(Coordinates& point) const;
  // The larger one of the two vertices. Their distance from the ends of the curve can be larger still.
  double GetTolerance() const;

  // The loop's curve where that applies, else the edge's own. The segment is its owner.
  std::unique_ptr<CKvCurve> CreateCurve() const;
  // The edge's own curve, without an owner.
  std::unique_ptr<CKvCurve> CreateEdgeRecordCurve() const;
  bool HasEdgeCurve() const;  // the loop's curve applies
  bool UsesOwnCurve() const;  // it is the edge's own
  // The curve lies in the parameters of a surface.
  bool IsOnSurface() const { return norvlumo::record_type::IsPcurve(curveType_); }
  // The edge lies in a wire or bounds one face only.
  bool IsFreeEdge() const;
  bool IsInBody() const;

  double GetStartParameter() const override;
  double GetEndParameter() const override;
  // Both ends with all that their search found. 1 with both, 0 with fewer, -1 for an edge whose vertex has no
  // parameter on its own curve.
  std::int32_t ComputeEndData(SegmentEndStruct& ends) const;
  // Moves the two parameters to the ends of the curve or by a period, until their order is the segment's
  // sense; on a closed curve they span one turn at most. 0 when that takes a vertex that cannot be evaluated.
  std::int32_t AdjustParameters(double& start, double& end) const;
  // 1, or 0 for a curve in space and for ends that are not found.
  std::int32_t GetUVBox(UvBox& box) const;

  // 1 when a loop runs through the edge from its start to its end, -1 the other way; 0 in a wire.
  std::int32_t GetOrientation() const;
  static bool IsDescending(double start, double end) { return start > end; }
  // Whether the parameter falls from start to end; the other modes count only under their kind of owner.
  bool IsReversed(Mode mode = kAgainstCurve) const;

  // An edge of a face has neither colour nor layer of its own.
  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  std::int32_t GetVisuColor(KvRgb& color, bool& isSet) const override;
  std::int32_t GetLayer() const override;
  // In a sketch, the element that the edge stands for, and its name; else 0 and nothing.
  std::int32_t GetReportFeatureId() const;
  std::optional<std::string> GetName() const;
  // Only free edges have one here: others answer 1 with none. kWithoutNode for a free one that has no name.
  std::int32_t GetPersistentID(std::unique_ptr<CKvPersistentID>& identifier) const override;
  std::int32_t GetCompressedPersistentID(
      std::unique_ptr<CKvCompressedPersistentID>& identifier) const override;
  std::int32_t GetPersistentNameSize(std::int32_t& size) const;

private:
  const SegmentEndStruct* EndsInLoop() const;  // null without them
  double GetParameter(bool isEnd) const;
  bool IsInLoop() const;
  // Nothing for an edge that has an identifier to give.
  std::optional<std::int32_t> RefuseIdentifier() const;

  std::int32_t curveType_;
  std::int32_t curve_;
  std::int32_t index_ = -1;
};

// Of the type of the curve given or, without one, of the edge's own. Null when that is no curve.
NORVLUMO_API std::unique_ptr<CKvCurveSegment> NewCurveSegment(std::int32_t edge, std::int32_t curve,
                                                              EntityContext* context, const CKvEntity* owner);
