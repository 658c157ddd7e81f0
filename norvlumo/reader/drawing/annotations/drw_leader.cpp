/*
 * Reads a leader through the drafting class Leader and brings its points and gaps into the
 * coordinates of the transform. Codes, counts and anchor offsets pass through unmapped. Each call
 * builds its own Leader from object_, so the getters share no state but the feature and the
 * transform, and need no order.
 */
#include "norvlumo/reader/drawing/annotations/drw_leader.h"

#include "norvlumo/reader/drafting/drafting_leader.h"
#include "norvlumo/reader/drawing/drawing_features.h"

using namespace norvlumo::drawing;

CKv_ERROR CKvDrwLeader::GetSymbolType(std::int32_t& code) const {
  return Leader(object_).GetSymbolType(code);
}
CKv_ERROR CKvDrwLeader::HasTailSymbol(bool& hasSymbol) const {
  return Leader(object_).HasTailSymbol(hasSymbol);
}
CKv_ERROR CKvDrwLeader::GetTailSymbolType(std::int32_t& code) const {
  return Leader(object_).GetTailSymbolType(code);
}
CKv_ERROR CKvDrwLeader::GetPointCount(std::int32_t& count) const {
  return Leader(object_).GetPointCount(count);
}
CKv_ERROR CKvDrwLeader::GetGapCount(std::int32_t& count) const { return Leader(object_).GetGapCount(count); }
CKv_ERROR CKvDrwLeader::GetChildLeaderCount(std::int32_t& count) const {
  return Leader(object_).GetChildLeaderCount(count);
}
CKv_ERROR CKvDrwLeader::GetAnchorDelta(std::int32_t anchor, double& delta) const {
  return Leader(object_).GetAnchorDelta(anchor, delta);
}

CKv_ERROR CKvDrwLeader::GetAnchorPoint(std::int32_t& anchor) const {
  // The reader's status is dropped, so a caller has to recognise a missing anchor by its value.
  Leader(object_).GetAnchorPoint(anchor);
  return CKV_DONE;
}

CKv_ERROR CKvDrwLeader::GetStartPoint(TPSLeaderStart& start) const {
  const CKv_ERROR status = Leader(object_).GetStartPoint(start);
  // Only x and y are replaced, in place, so this has to follow the read and happen once.
  const auto [x, y] = transform_.MapPoint({start.x, start.y});
  start.x = x;
  start.y = y;
  return status;
}

CKv_ERROR CKvDrwLeader::GetPoint(DrwPoint& point, std::int32_t index) const {
  DrwPoint stored{};
  const CKv_ERROR status = Leader(object_).GetPoint(stored, index);
  // The caller's point is written only on success and otherwise keeps its value.
  if (status == CKV_DONE) point = transform_.MapPoint(stored);
  return status;
}

CKv_ERROR CKvDrwLeader::GetGap(std::array<double, 2>& gap, std::int32_t index) const {
  Leader::Pair stored{};
  const CKv_ERROR status = Leader(object_).GetGap(stored, index);
  // The two numbers are lengths and no place, so each goes through MapLength; MapPoint would take
  // them for coordinates.
  if (status == CKV_DONE) gap = {transform_.MapLength(stored[0]), transform_.MapLength(stored[1])};
  return status;
}

CKv_ERROR CKvDrwLeader::GetChildLeader(Annotation& child, DrwPoint& start, std::int32_t index) const {
  child.reset();
  const Object* feature = nullptr;
  if (const CKv_ERROR status = Leader(object_).GetChild(feature, start, index); status != CKV_DONE)
    return status;
  // With an AnchorPoint of 0 there is no starting point, and mapping its (0, 0) would turn that
  // sign into a place.
  if (IntAt(feature, "AnchorPoint") != 0) start = transform_.MapPoint(start);
  return CreateRelated(feature, child);
}

CKv_ERROR CKvDrwLeader::GetOrientation(Annotation& reference, std::array<DrwPoint, 2>& points) const {
  constexpr const char* kAssociation = "OrientAssoc";

  points = {};
  // The status is dropped on purpose of the flow below: the points can be there even where no text
  // or leader is followed, and the tie decides the answer.
  GetPositionalReference(kAssociation, reference);
  // No association at all is a normal case, done with null and zeros; one that leads to no object
  // is an error.
  if (Listed(object_, kAssociation).empty()) return CKV_DONE;
  const Object* tie = Referenced(object_, kAssociation);
  if (tie == nullptr) return CKV_OBJECT_MISSING;
  // Of exactly eight numbers, entries 4 and 5 are the first point, 6 and 7 the second. Any other
  // count leaves zeros, and is still done as long as the attribute exists.
  if (RealCount(tie, "Point") == 8)
    points = {transform_.MapPoint(RealsFrom<2>(tie, "Point", 4)),
              transform_.MapPoint(RealsFrom<2>(tie, "Point", 6))};
  return DoneIf(Has(tie, "Point"), CKV_ATTRIBUTE_MISSING);
}
