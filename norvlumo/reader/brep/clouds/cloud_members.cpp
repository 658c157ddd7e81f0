// Meshes, and the entries of clouds of points, scans and grids.
#include <algorithm>

#include "norvlumo/reader/brep/clouds/kv_cloud_body.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/records/record_types.h"

using namespace norvlumo;

namespace {

constexpr std::int32_t kNoSuchEntry = 3;

const CloudMeshData& MeshDataOf(const CKvEntity& mesh) {
  static const CloudMeshData kNone;
  const auto* data = GetEntityData<CloudMeshData>(mesh.GetId(), mesh.Table());
  return data == nullptr ? kNone : *data;
}

}  // namespace

std::int32_t CKvCloudMesh::GetType() const { return record_type::kCloudMesh; }
std::int32_t CKvCloudMesh::GetPointCount() const {
  return static_cast<std::int32_t>(MeshDataOf(*this).points.size());
}
std::int32_t CKvCloudMesh::GetTriangleCount() const {
  return static_cast<std::int32_t>(MeshDataOf(*this).corners.size());
}

std::int32_t CKvCloudMesh::GetPointIndices(std::vector<std::int32_t>& numbers) const {
  numbers = MeshDataOf(*this).points;
  return GetPointCount();
}

std::array<std::int32_t, 3> CKvCloudMesh::GetTriangle(std::int32_t index) const {
  const CloudMeshData& mesh = MeshDataOf(*this);
  if (index < 0 || index >= std::ssize(mesh.corners)) return {};
  std::array<std::int32_t, 3> numbers = mesh.corners[index];
  for (std::int32_t& corner : numbers) {
    if (corner < 1 || corner > std::ssize(mesh.points)) return {};
    corner = mesh.points[corner - 1];
  }
  return numbers;
}

bool CKvCloudMesh::GetPoint(std::int32_t number, std::array<float, 3>& point) const {
  const CloudPointSetData* set =
      GetParent() == nullptr ? nullptr : FindCloudPointSet(GetParent()->GetId(), Table());
  return set != nullptr && set->PointAsFloats(number, point);
}

std::int32_t CKvCloudEntries::GetType() const { return GetEntityTypeCode(GetId(), Table()); }

const CloudEntriesData* CKvCloudEntries::Data() const {
  return GetEntityData<CloudEntriesData>(GetId(), Table());
}

std::int32_t CKvCloudEntries::Check(std::int32_t entry) const {
  const CloudEntriesData* data = Data();
  if (data == nullptr) return CKV_NOTHING;
  return entry >= 0 && entry < std::ssize(data->entries) ? CKV_DONE : kNoSuchEntry;
}

const CloudEntryExtras* CKvCloudEntries::FindExtras(std::int32_t entry) const {
  if (Check(entry) != CKV_DONE) return nullptr;
  const auto found = Data()->extras.find(static_cast<std::size_t>(entry));
  return found == Data()->extras.end() ? nullptr : &found->second;
}

std::int32_t CKvCloudEntries::GetIndexCount(std::int32_t& count) const {
  if (Data() != nullptr) count = static_cast<std::int32_t>(Data()->entries.size());
  return Data() != nullptr;
}

std::int32_t CKvCloudEntries::GetPointIndex(std::int32_t entry, std::int32_t& number) const {
  const std::int32_t status = Check(entry);
  number = status == CKV_DONE ? Data()->entries[entry].point : kNotFound;
  return status;
}

std::int32_t CKvCloudEntries::GetPoint(std::int32_t entry, Coordinates& point) const {
  point.fill(kMissingReal);
  std::int32_t number = 0;
  if (const std::int32_t status = GetPointIndex(entry, number); status != CKV_DONE) return status;
  const CloudPointSetData* set = FindCloudPointSet(GetId(), Table());
  if (set == nullptr) return CKV_NOTHING;
  const auto found = set->Point(number);
  point = found.value_or(point);
  return found ? CKV_DONE : CKV_VALUE_MISSING;
}

std::int32_t CKvCloudEntries::GetBoundingBox(KvCloudBox& box) const {
  box.fill(kMissingReal);
  if (Data() != nullptr) box = Data()->box;
  return Data() != nullptr;
}

std::int32_t CKvCloudEntries::GetFlag(std::int32_t entry, unsigned bit, bool& flag) const {
  const std::int32_t status = Check(entry);
  if (status == CKV_DONE) flag = (Data()->entries[entry].flags & bit) != 0;
  return status;
}

std::int32_t CKvCloudEntries::GetPointColor(std::int32_t entry, std::array<std::uint8_t, 4>& color) const {
  bool hasColor = false;
  if (const std::int32_t status = HasPointColor(entry, hasColor); status != CKV_DONE) return status;
  if (hasColor) color = FindExtras(entry)->color;
  return hasColor ? CKV_DONE : CKV_VALUE_MISSING;
}

std::int32_t CKvCloudEntries::GetPointSymbol(std::int32_t entry, std::uint8_t& symbol) const {
  constexpr std::uint8_t kLastSymbol = 9;
  symbol = 0;
  const CloudEntryExtras* extras = FindExtras(entry);
  if (extras == nullptr) return Check(entry);
  if (extras->symbol <= kLastSymbol) symbol = extras->symbol;
  return symbol != 0;
}

std::int32_t CKvCloudEntries::GetPointName(std::int32_t entry, std::optional<std::string>& name) const {
  const CloudEntryExtras* extras = FindExtras(entry);
  name = extras == nullptr ? std::nullopt : extras->name;
  return Check(entry);
}

std::int32_t CKvCloudEntries::IsHeadByteSet(std::size_t place, bool& isSet) const {
  if (Data() != nullptr) isSet = Data()->head[place] == 1;
  return Data() != nullptr;
}

std::int32_t CKvCloudScan::GetFrame(std::array<Coordinates, 3>& frame) const {
  if (Data() != nullptr && Data()->frame.size() == frame.size())
    std::ranges::copy(Data()->frame, frame.begin());
  return Data() != nullptr;
}

std::int32_t CKvCloudGrid::GetFrame(std::array<Coordinates, 4>& frame) const {
  if (Data() == nullptr || Data()->frame.size() != frame.size()) return CKV_NOTHING;
  std::ranges::copy(Data()->frame, frame.begin());
  return CKV_DONE;
}

std::int32_t CKvCloudGrid::GetGridSize(std::int32_t& columns, std::int32_t& rows) const {
  if (Data() == nullptr) return CKV_NOTHING;
  columns = Data()->columns;
  rows = columns < 1 ? 0 : static_cast<std::int32_t>(Data()->entries.size()) / columns;
  return CKV_DONE;
}
