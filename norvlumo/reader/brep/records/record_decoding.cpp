#include "norvlumo/reader/brep/records/record_decoding.h"

#include <utility>

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/records/bspline_surface_record.h"
#include "norvlumo/reader/brep/records/cloud_records.h"
#include "norvlumo/reader/brep/records/curve_link_records.h"
#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/brep/records/rail_surface_records.h"
#include "norvlumo/reader/brep/records/record_cursor.h"
#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/brep/records/topology_records.h"

namespace norvlumo {
namespace {

constexpr std::pair<std::int32_t, EntityRecordDecoder> kRecordDecoders[] = {
    {record_type::kPoint, DecodePointRecord},
    {record_type::kPointOnCurve, DecodePointOnCurveRecord},
    {record_type::kPointOnSurface, DecodePointOnSurfaceRecord},
    {record_type::kPointOnEdgeCurve, DecodePointOnEdgeCurveRecord},
    {record_type::kLine, DecodeLineRecord},
    {record_type::kArc, DecodeArcRecord},
    {record_type::kEllipse, DecodeEllipseRecord},
    {record_type::kSpiral, DecodeSpiralHelixRecord},
    {record_type::kHelix, DecodeSpiralHelixRecord},
    {record_type::kProcCurve, DecodeProcCurveRecord},
    {record_type::kPolynomialCurve, DecodePolynomialCurveRecord},
    {record_type::kBSplineCurve, DecodeBSplineCurveRecord},
    {record_type::kEdgeLine, DecodeEdgeLineRecord},
    {record_type::kEdgeArc, DecodeEdgeArcRecord},
    {record_type::kEdgeEllipse, DecodeEdgeEllipseRecord},
    {record_type::kEdgeParabola, DecodeEdgeParabolaRecord},
    {record_type::kEdgeHyperbola, DecodeEdgeHyperbolaRecord},
    {record_type::kEdgeEquCurve, DecodeEdgeEquCurveRecord},
    {record_type::kEdgePolynomialCurve, DecodeEdgePolynomialCurveRecord},
    {record_type::kEdgeBSplineCurve, DecodeEdgeBSplineCurveRecord},
    {record_type::kCurveLink, DecodeCurveLinkRecord},
    {record_type::kEdgeCurve, DecodeCurveLinkRecord},
    {record_type::kMergedCurve, DecodeCurveLinkRecord},
    {record_type::kPlane, DecodePlaneRecord},
    {record_type::kCylinder, DecodeCylinderRecord},
    {record_type::kCone, DecodeConeRecord},
    {record_type::kSphere, DecodeSphereRecord},
    {record_type::kTorus, DecodeTorusRecord},
    {record_type::kExtrude, DecodeExtrudeRecord},
    {record_type::kRevolve, DecodeRevolveRecord},
    {record_type::kOffsetSurface, DecodeOffsetSurfaceRecord},
    {record_type::kProcOffsetSurface, DecodeProcOffsetSurfaceRecord},
    {record_type::kFilletCR, DecodeFilletCRRecord},
    {record_type::kBSplineSurface, DecodeBSplineSurfaceRecord},
    {record_type::kFillet, DecodeFilletRecord},
    {record_type::kDraftSurface, DecodeDraftRecord},
    {record_type::kRuleSurface, DecodeRuleSurfaceRecord},
    {record_type::kChamferSurface, DecodeChamferRecord},
    {record_type::kNonLinTrfSurface, DecodeNonLinTrfRecord},
    {record_type::kLinTrfSurface, DecodeLinTrfRecord},
    {record_type::kSpecSurface, DecodeSpecSurfaceRecord},
    {record_type::kTwoValueLaw, DecodeTwoValueLawRecord},
    {record_type::kLinearLaw, DecodeLinearLawRecord},
    {record_type::kFunctionLaw, DecodeFunctionLawRecord},
    {record_type::kCloudBody, DecodeCloudBodyRecord},
    {record_type::kCloudOfPoints, DecodeCloudOfPointsRecord},
    {record_type::kCloudScan, DecodeCloudScanRecord},
    {record_type::kCloudGrid, DecodeCloudGridRecord},
    {record_type::kCloudMesh, DecodeCloudMeshRecord},
    {record_type::kCloudSetOfScans, DecodeCloudSetRecord},
    {record_type::kCloudSetOfGrids, DecodeCloudSetRecord},
    {record_type::kFloatPointSet, DecodeFloatPointSetRecord},
    {record_type::kDoublePointSet, DecodeDoublePointSetRecord},
    {record_type::kBody, DecodeBodyRecord},
    {record_type::kWire, DecodeWireRecord},
    {record_type::kVertex, DecodeVertexRecord},
    {record_type::kFace, DecodeFaceRecord},
    {record_type::kShell, DecodeShellRecord},
    {record_type::kLoop, DecodeLoopRecord},
    {record_type::kVertexSet, DecodeVertexSetRecord},
    {record_type::kLump, DecodeLumpRecord},
};

constexpr auto kDecoderOfType = [] {
  std::array<EntityRecordDecoder, record_type::kLump + 1> decoders{};
  for (const auto& [type, decoder] : kRecordDecoders) decoders[static_cast<std::size_t>(type)] = decoder;
  return decoders;
}();

const EntityRecordData* Keep(DecodedRecord made, const EntityRecord& record) {
  const EntityRecordData* const data = record.data.Keep(std::move(made));
  record.decoded = true;
  return data;
}

}  // namespace

EntityRecordDecoder FindEntityRecordDecoder(std::int32_t type) {
  const auto index = static_cast<std::size_t>(type);
  return index < kDecoderOfType.size() ? kDecoderOfType[index] : nullptr;
}

RecordDecoding::RecordDecoding(const V5ContainerStruct& table)
    : table_(table), release_(GetRecordRelease(table)) {}

const EntityRecordData* RecordDecoding::Decode(std::int32_t entity) {
  const EntityRecord& record = table_.entities[static_cast<std::size_t>(entity)];
  if (record.decoded) return record.data.get();
  const EntityRecordDecoder decode = FindEntityRecordDecoder(record.type);
  if (decode == nullptr || waitingCount_ == waiting_.size() || IsWaiting(entity)) return nullptr;
  if (record_type::IsCurveLink(record.type)) DecodeLinkedCurves(entity);
  DecodedRecord data;
  waiting_[waitingCount_++] = entity;
  try {
    RecordCursor bytes(*this, table_, record, release_);
    data = decode(bytes);
  } catch (const UnusableRecord&) {
    // Its queries fail.
  } catch (CKvException& failure) {
    --waitingCount_;
    failure.AddPlace(PlaceOf(record, table_));
    Keep(nullptr, record);
    throw;
  }
  --waitingCount_;
  return Keep(std::move(data), record);
}

// A link needs the one that it leads to. They form chains of any length, so the last is decoded first.
void RecordDecoding::DecodeLinkedCurves(std::int32_t link) {
  std::vector<std::int32_t> chain;
  const auto isNext = [&](std::int32_t child) {  // real ones stand before their owner, and a circle ends
    return child >= 0 && child < link && record_type::IsCurveLink(GetEntityTypeCode(child, table_)) &&
           !table_.entities[static_cast<std::size_t>(child)].decoded && !IsWaiting(child);
  };
  for (auto child = GetEntityChildIdAt(table_, link, 0); isNext(child);
       child = GetEntityChildIdAt(table_, link, 0)) {
    chain.push_back(link = child);
  }
  for (const std::int32_t next : Backwards(chain)) Decode(next);
}

const EntityRecordData* RecordCursor::DecodedChild(std::size_t position) {
  return decoding_.Decode(children_[position]);
}

}  // namespace norvlumo
