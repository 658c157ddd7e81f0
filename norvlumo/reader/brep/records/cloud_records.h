// The records of clouds. A body has a point set as its first child; its other children pick points from that
// by their numbers, which count from 1.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"

struct V5ContainerStruct;

// The minimum of x, y and z, then the maximum.
using KvCloudBox = std::array<double, 6>;

namespace norvlumo {

class RecordCursor;
class RecordDecoding;

// Of a body, and of a set of scans or grids.
struct CloudGroupData final : EntityRecordData {
  KvCloudBox box{};
};

// One of the two lists holds the coordinates.
struct CloudPointSetData final : EntityRecordData {
  std::vector<std::int32_t> numbers;
  std::vector<float> floats;
  std::vector<double> doubles;

  std::optional<Coordinates> Point(std::int64_t number) const;
  bool PointAsFloats(std::int64_t number, std::array<float, 3>& point) const;
};
// The first among the children of a record; null without one.
const CloudPointSetData* FindCloudPointSet(std::int32_t entity, const V5ContainerStruct& table);

struct CloudEntry {
  enum Flag : std::uint8_t { kFirst = 1, kSecond = 2, kColor = 8, kFifth = 16, kSymbol = 32, kName = 64 };
  std::int32_t point = 0;
  std::uint8_t flags = 0;
};

struct CloudEntryExtras {
  std::array<std::uint8_t, 4> color{};
  std::uint8_t symbol = 0;
  std::optional<std::string> name;
};

// Of a cloud of points, a scan or a grid.
struct CloudEntriesData final : EntityRecordData {
  std::array<std::uint8_t, 4> head{};  // one byte of a cloud, four of a scan, two of a grid
  std::vector<Coordinates> frame;      // none, or three vectors of a scan, four of a grid
  std::int32_t columns = 0;            // of a grid
  std::vector<CloudEntry> entries;
  std::unordered_map<std::size_t, CloudEntryExtras> extras;  // by the entry
  KvCloudBox box{};
};

// Corners count the mesh's own points from 1, neighbours its triangles.
struct CloudMeshData final : EntityRecordData {
  std::vector<std::int32_t> points;
  std::vector<std::array<std::int32_t, 3>> corners;
  std::vector<std::array<std::int32_t, 3>> neighbours;
};

DecodedRecord DecodeCloudBodyRecord(RecordCursor& bytes);
DecodedRecord DecodeCloudOfPointsRecord(RecordCursor& bytes);
DecodedRecord DecodeCloudScanRecord(RecordCursor& bytes);
DecodedRecord DecodeCloudGridRecord(RecordCursor& bytes);
DecodedRecord DecodeCloudMeshRecord(RecordCursor& bytes);
DecodedRecord DecodeCloudSetRecord(RecordCursor& bytes);
DecodedRecord DecodeFloatPointSetRecord(RecordCursor& bytes);
DecodedRecord DecodeDoublePointSetRecord(RecordCursor& bytes);

// ---- The attributes of cells ----

struct DisplayModesStruct final : EntityRecordData {
  std::int32_t mode = 0;
  std::array<std::uint8_t, 8> bytes{};
};

struct CellAttributesStruct final : EntityRecordData {
  std::optional<std::string> name;
  std::optional<std::array<std::uint8_t, 3>> color;
};

// What its fields mean is not known.
struct CloudAttributeKind3Struct final : EntityRecordData {
  std::array<std::uint8_t, 4> head{};
  std::array<std::int32_t, 4> numbers{};
  float single = 0;
  std::array<double, 2> firstReals{}, lastReals{};
  std::string firstName, secondName;
  std::vector<std::int32_t> integers;
  std::vector<double> reals;
};

// Those that are cut are dropped.
void DecodeCloudAttributes(RecordDecoding& decoding, V5ContainerStruct& table);
std::optional<std::array<std::uint8_t, 3>> GetCellAttributeColor(std::int32_t tag,
                                                                 const V5ContainerStruct& table);

}  // namespace norvlumo
