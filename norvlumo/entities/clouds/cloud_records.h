// The geometry records of clouds; their decoders stand in norvlumo/reader/brep/records/cloud_records.h.
//
//   point set   count, the numbers 1 to count, count, coordinates, an empty box
//   entries     its point set, a head of its kind, count, each point's number and flags, box
//   mesh        its point set, five bytes, count, each point's number and 5, count, corners and
//               neighbours, box
//   group       its point set and its members, 0.0, box
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "norvlumo/api/values.h"
#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/records/geometry_records.h"

namespace norvlumo {

// Writes one record; the arguments have been checked. Indexes count from 0, corners from 1.
class CloudRecord {
public:
  CloudRecord(GeometryRecords& records, std::uint32_t id) : records_(records), id_(id) {}

  void PointSet(std::span<const float> coordinates);
  void PointSet(std::span<const KvWVector> points, bool asFloats);
  void Points(std::uint32_t pointSet, bool isProtected, std::span<const KvWCloudPointIndex> entries,
              const KvWBoundingBox& box);
  void Scan(std::uint32_t pointSet, bool isProtected, std::span<const KvWCloudPointIndex> entries,
            const KvWBoundingBox& box);
  void Grid(std::uint32_t pointSet, int columns, std::span<const KvWCloudPointIndex> entries,
            const KvWBoundingBox& box);
  void Mesh(std::uint32_t pointSet, std::span<const int> indexes, std::span<const int> corners,
            const KvWBoundingBox& box);
  void Group(record_type::Code type, std::uint32_t pointSet, std::span<const int> members,
             const KvWBoundingBox& box);

private:
  void Begin(record_type::Code type, std::span<const std::uint32_t> references,
             std::uint8_t flags = kPlainFlags);
  void BeginPointSet(record_type::Code type, std::size_t count);
  void MakeRoom(std::size_t listBytes);
  void Integer(std::size_t value);
  void Entries(std::span<const KvWCloudPointIndex> entries, const KvWBoundingBox& box);
  void Box(const KvWBoundingBox& box);

  GeometryRecords& records_;
  const std::uint32_t id_;
  ByteBuffer* bytes_ = nullptr;
};

// For the edges (a, b), (b, c) and (a, c) of each triangle the one on its other side, from 1; 0 at a border.
// The triangles at one edge pair off in their order.
std::vector<std::uint32_t> FindNeighbourTriangles(std::span<const int> corners);

}  // namespace norvlumo
