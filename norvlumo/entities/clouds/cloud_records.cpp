#include "norvlumo/entities/clouds/cloud_records.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

constexpr KvWBoundingBox kEmptyBox{{1, 0, 0}, {-1, 0, 0}};
// These flags of an entry would announce a colour, a symbol and a name after it.
constexpr int kAnnouncingFlags = 8 | 32 | 64;
constexpr std::size_t kLongestInteger = 5;

}  // namespace

void CloudRecord::PointSet(std::span<const float> coordinates) {
  BeginPointSet(record_type::kFloatPointSet, coordinates.size() / 3);
  for (const float coordinate : coordinates) bytes_->F32(coordinate);
  Box(kEmptyBox);
}

void CloudRecord::PointSet(std::span<const KvWVector> points, bool asFloats) {
  BeginPointSet(asFloats ? record_type::kFloatPointSet : record_type::kDoublePointSet, points.size());
  for (const KvWVector& point : points) {
    for (const double coordinate : {point.x, point.y, point.z}) {
      asFloats ? bytes_->F32(static_cast<float>(coordinate)) : bytes_->F64(coordinate);
    }
  }
  Box(kEmptyBox);
}

void CloudRecord::Points(std::uint32_t pointSet, bool isProtected,
                         std::span<const KvWCloudPointIndex> entries, const KvWBoundingBox& box) {
  Begin(record_type::kCloudOfPoints, {&pointSet, 1});
  bytes_->U8(isProtected);
  Entries(entries, box);
}

void CloudRecord::Scan(std::uint32_t pointSet, bool isProtected, std::span<const KvWCloudPointIndex> entries,
                       const KvWBoundingBox& box) {
  Begin(record_type::kCloudScan, {&pointSet, 1});
  bytes_->U8(isProtected).Hex("000000");
  Entries(entries, box);
}

void CloudRecord::Grid(std::uint32_t pointSet, int columns, std::span<const KvWCloudPointIndex> entries,
                       const KvWBoundingBox& box) {
  Begin(record_type::kCloudGrid, {&pointSet, 1});
  bytes_->Hex("0000");
  Integer(static_cast<std::size_t>(columns));
  Entries(entries, box);
}

void CloudRecord::Mesh(std::uint32_t pointSet, std::span<const int> indexes, std::span<const int> corners,
                       const KvWBoundingBox& box) {
  const std::vector<std::uint32_t> neighbours = FindNeighbourTriangles(corners);
  Begin(record_type::kCloudMesh, {&pointSet, 1});
  MakeRoom(indexes.size() * (kLongestInteger + 1) + 2 * corners.size() * kLongestInteger);
  bytes_->Hex("0001010101");
  Integer(indexes.size());
  for (const int index : indexes) {
    Integer(static_cast<std::size_t>(index) + 1);
    bytes_->U8(5);
  }
  Integer(corners.size() / 3);
  for (std::size_t first = 0; first < corners.size(); first += 3) {
    for (const int corner : corners.subspan(first, 3)) Integer(static_cast<std::size_t>(corner));
    for (const std::uint32_t neighbour : std::span(neighbours).subspan(first, 3)) Integer(neighbour);
  }
  Box(box);
}

void CloudRecord::Group(record_type::Code type, std::uint32_t pointSet, std::span<const int> members,
                        const KvWBoundingBox& box) {
  std::vector<std::uint32_t> references{pointSet};
  references.insert(references.end(), members.begin(), members.end());
  Begin(type, references, kBodyFlags);
  bytes_->F64(0);
  Box(box);
}

void CloudRecord::Begin(record_type::Code type, std::span<const std::uint32_t> references,
                        std::uint8_t flags) {
  bytes_ = &records_.Begin(type, id_, references, flags);
}

void CloudRecord::BeginPointSet(record_type::Code type, std::size_t count) {
  Begin(type, {});
  MakeRoom(count *
           (kLongestInteger + 3 * (type == record_type::kFloatPointSet ? sizeof(float) : sizeof(double))));
  Integer(count);
  for (std::size_t number = 1; number <= count; ++number) Integer(number);
  Integer(count);
}

// For the lists of a record, which would else be copied again and again as they grow.
void CloudRecord::MakeRoom(std::size_t listBytes) {
  constexpr std::size_t kOtherBytes = 256;
  bytes_->Reserve(bytes_->Size() + listBytes + kOtherBytes);
}

void CloudRecord::Integer(std::size_t value) {
  AppendLong(*bytes_, records_.GetRelease(), static_cast<std::int32_t>(value));
}

void CloudRecord::Entries(std::span<const KvWCloudPointIndex> entries, const KvWBoundingBox& box) {
  Integer(entries.size());
  for (const KvWCloudPointIndex& entry : entries) {
    Integer(static_cast<std::size_t>(entry.index) + 1);
    bytes_->U8(static_cast<std::uint8_t>(entry.activation & ~kAnnouncingFlags));
  }
  Box(box);
}

void CloudRecord::Box(const KvWBoundingBox& box) {
  for (const double value : box.min) bytes_->F64(value);
  for (const double value : box.max) bytes_->F64(value);
}

// The edges are dealt out to their lower points, and sorted there by the higher one.
std::vector<std::uint32_t> FindNeighbourTriangles(std::span<const int> corners) {
  const auto ends = [&](std::size_t edge) -> std::pair<int, int> {
    const std::size_t first = edge - edge % 3;
    return std::minmax(corners[first + (edge % 3 == 1 ? 1 : 0)], corners[first + (edge % 3 == 0 ? 1 : 2)]);
  };
  std::vector<std::uint32_t> starts(
      corners.empty() ? 1 : static_cast<std::size_t>(std::ranges::max(corners)) + 2);
  for (std::size_t edge = 0; edge < corners.size(); ++edge) ++starts[ends(edge).first];
  std::partial_sum(starts.begin(), starts.end(), starts.begin());
  std::vector<std::pair<int, std::uint32_t>> edges(corners.size());  // higher point, edge
  for (auto edge = static_cast<std::uint32_t>(corners.size()); edge-- > 0;) {
    const auto [lower, higher] = ends(edge);
    edges[--starts[lower]] = {higher, edge};
  }

  std::vector<std::uint32_t> neighbours(corners.size());
  for (std::size_t point = 0; point + 1 < starts.size(); ++point) {
    const auto first = edges.begin() + starts[point], last = edges.begin() + starts[point + 1];
    if (!std::is_sorted(first, last)) std::sort(first, last);
    for (auto edge = first; last - edge >= 2; ++edge) {
      if (edge[0].first != edge[1].first) continue;
      neighbours[edge[0].second] = edge[1].second / 3 + 1;
      neighbours[edge[1].second] = edge[0].second / 3 + 1;
      ++edge;
    }
  }
  return neighbours;
}

}  // namespace norvlumo
