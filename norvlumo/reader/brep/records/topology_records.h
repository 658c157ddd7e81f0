// The records of cells. Their children carry the structure, their data only the senses. A sign is 1 or -1 in
// sound records; lists of signs may be shorter than the lists of children.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"
#include "norvlumo/reader/core/base/first_use.h"

namespace norvlumo {

// The children are edges.
struct WireRecordStruct final : EntityRecordData {
  std::vector<std::int16_t> signs;  // two for each edge, whose product is the wire's direction in it
};

// The child is a kPointsOfVertex, whose children are the points.
struct VertexRecordStruct final : EntityRecordData {
  std::uint8_t flag = 0;
};

// The children are the surface, then the loops.
struct FaceRecordStruct final : EntityRecordData {
  std::int16_t sense = 0;  // against the surface
};

// The children are faces.
struct ShellRecordStruct final : EntityRecordData {
  std::int16_t code = 0;
  std::vector<std::int16_t> signs;  // one for each face
  // Sorted by the record of the face, when somebody asks where one stands.
  SharedValue<const std::vector<std::int32_t>> positionsByFace;
};

struct LoopExtensionStruct {
  std::array<double, 4> box{};
  std::array<std::int32_t, 4> numbers{1, 1, 1, 1};
  std::uint8_t flag = 0;
  std::array<float, 6> bounds{};
};

// The children are a curve and an edge for each edge use.
struct LoopRecordStruct final : EntityRecordData {
  static constexpr std::int16_t kWithBox = 3;

  std::int16_t sign = 0;
  std::int16_t secondSign = 0;
  std::int16_t kind = 0;            // of the extension
  std::vector<std::int16_t> signs;  // three for each edge use
  std::unique_ptr<LoopExtensionStruct> extension;
};

// The children are vertices.
struct VertexSetRecordStruct final : EntityRecordData {
  std::int16_t value = 0;
};

// The children are volumes, theirs shells.
struct LumpRecordStruct final : EntityRecordData {
  std::int32_t number = 0;
  std::int16_t value = 0;
};

// The children are cells.
struct BodyRecordData final : EntityRecordData {
  std::int32_t value = 0;
  std::int8_t pointCount = 0;  // negative for a body without points
  // As a rule one, the body's box: x min, x max, y min, y max, z min, z max.
  std::vector<std::array<float, 6>> points;
};

DecodedRecord DecodeWireRecord(RecordCursor& bytes);
DecodedRecord DecodeVertexRecord(RecordCursor& bytes);
DecodedRecord DecodeFaceRecord(RecordCursor& bytes);
DecodedRecord DecodeShellRecord(RecordCursor& bytes);
DecodedRecord DecodeLoopRecord(RecordCursor& bytes);
DecodedRecord DecodeVertexSetRecord(RecordCursor& bytes);
DecodedRecord DecodeLumpRecord(RecordCursor& bytes);
DecodedRecord DecodeBodyRecord(RecordCursor& bytes);

}  // namespace norvlumo
