#include "norvlumo/reader/brep/topology_queries.h"

#include <algorithm>
#include <numeric>

#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/brep/records/point_records.h"
#include "norvlumo/reader/core/base/first_use.h"

namespace norvlumo {
namespace {

std::int32_t GetLoopChild(std::int32_t loop, std::int32_t use, std::int32_t which,
                          const V5ContainerStruct& table) {
  return use >= 0 && use < GetLoopEdgeUseCount(loop, table) ? GetEntityChildId(loop, 2 * use + which, table)
                                                            : kNotFound;
}

}  // namespace

std::int32_t GetVertexPointType(std::int32_t vertex, const V5ContainerStruct& table) {
  const std::int32_t type = GetEntityTypeCode(GetRecordFirstGrandchild(vertex, table), table);
  if (type == record_type::kPointOnEdgeCurve) return record_type::kPointOnCurve;
  return type >= record_type::kPoint && type <= record_type::kPointOnSurface ? type : kNotFound;
}

std::int32_t GetFaceSense(std::int32_t face, const V5ContainerStruct& table) {
  const auto* data = GetEntityData<FaceRecordStruct>(face, table);
  return data == nullptr ? 0 : data->sense;
}

std::int32_t GetUSense(std::int32_t face, const V5ContainerStruct& table) {
  std::int32_t surface = GetRecordFirstChild(face, table);
  for (int depth = 0; depth <= kDeepestGeometry && surface != kNotFound; ++depth) {
    const std::int32_t type = GetEntityTypeCode(surface, table);
    if (type == record_type::kExtrude || type == record_type::kRevolve) {
      const auto* profile = GetEntityData<ProfileRange>(surface, table);
      return profile != nullptr && profile->IsReversed() ? -1 : 1;
    }
    if (record_type::SurfaceTypeOf(type) == kNotFound) break;
    surface = GetRecordFirstChild(surface, table);
  }
  return 1;
}

bool TestRecordHeaderFlags(std::int32_t entity, const V5ContainerStruct& table) {
  const EntityRecord* record = GetEntityRecord(entity, table);
  return record != nullptr && (record->flags & 0xAF) != 0x83;
}

std::int32_t FindFaceOfShell(std::int32_t shell, std::int32_t face, const V5ContainerStruct& table) {
  const auto* data = GetEntityData<ShellRecordStruct>(shell, table);
  if (data == nullptr) return kNotFound;
  const auto faces = GetEntityChildren(shell, table);
  const auto faceAt = [&](std::int32_t position) { return faces[static_cast<std::size_t>(position)]; };
  const auto& positions = MadeOnce(data->positionsByFace, [&] {
    std::vector<std::int32_t> sorted(faces.size());
    std::iota(sorted.begin(), sorted.end(), 0);
    std::ranges::stable_sort(sorted, {}, faceAt);
    return sorted;
  });
  const auto found = std::ranges::lower_bound(positions, face, {}, faceAt);
  return found != positions.end() && faceAt(*found) == face ? *found : kNotFound;
}

std::optional<bool> GetShellFaceReversed(std::int32_t shell, std::int32_t position,
                                         const V5ContainerStruct& table) {
  const auto* data = GetEntityData<ShellRecordStruct>(shell, table);
  if (data == nullptr || position < 0 || position >= std::ssize(data->signs)) return std::nullopt;
  const std::int32_t sense = GetUSense(GetEntityChildId(shell, position, table), table);
  return data->signs[static_cast<std::size_t>(position)] * sense == -1;
}

std::int32_t GetLoopCurveId(std::int32_t loop, std::int32_t use, const V5ContainerStruct& table) {
  return GetLoopChild(loop, use, 0, table);
}

std::int32_t GetLoopEdgeId(std::int32_t loop, std::int32_t use, const V5ContainerStruct& table) {
  return GetLoopChild(loop, use, 1, table);
}

EdgeUseSigns GetEdgeUseSigns(std::int32_t loop, std::int32_t edge, std::int32_t use,
                             const V5ContainerStruct& table) {
  const std::int32_t count = GetLoopEdgeUseCount(loop, table);
  if (use < 0 || use >= count) {
    for (use = 0; use < count && GetLoopEdgeId(loop, use, table) != edge;) ++use;
  }
  const auto* data = GetEntityData<LoopRecordStruct>(loop, table);
  const std::size_t first = 3 * static_cast<std::size_t>(use);
  if (data == nullptr || use == count || first >= data->signs.size()) return {};
  return {data->signs[first], data->signs[first + 2] * data->sign};
}

std::int32_t ResolveCurveLink(std::int32_t entity, const V5ContainerStruct& table) {
  // Far beyond real chains; a cycle ends here, too.
  constexpr int kLongestChain = 256;
  for (int links = 0; links <= kLongestChain; ++links) {
    if (!record_type::IsCurveLink(GetEntityTypeCode(entity, table))) return entity;
    entity = GetRecordFirstChild(entity, table);
  }
  return kNotFound;
}

// A link of the last type counts only where nothing else leads to the curve.
std::optional<SpanParameter> FindVertexCurveParameter(std::int32_t point, std::int32_t curve,
                                                      const V5ContainerStruct& table) {
  const auto* data = GetEntityData<CurvePointData>(point, table);
  if (data == nullptr || curve < 0) return std::nullopt;
  const auto children = GetEntityChildren(point, table);
  std::optional<SpanParameter> found;
  for (std::size_t k = 0; k < std::min(children.size(), data->items.size()); ++k) {
    if (ResolveCurveLink(children[k], table) != curve) continue;
    if (GetEntityTypeCode(children[k], table) != record_type::kMergedCurve) return data->items[k];
    if (!found) found = data->items[k];
  }
  return found;
}

}  // namespace norvlumo
