#include "norvlumo/reader/brep/records/topology_records.h"

#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {
namespace {

// From V5R21 on a sign is a bit, set for 1. They fill whole bytes, at least one, from the lowest bit up.
std::vector<std::int16_t> ReadSignBits(RecordCursor& bytes, std::uint64_t count, std::size_t firstBit) {
  const std::span<const std::uint8_t> bits =
      bytes.Take(std::max<std::uint64_t>((firstBit + count + 7) / 8, 1));
  std::vector<std::int16_t> signs(static_cast<std::size_t>(count));
  for (std::size_t i = 0, bit = firstBit; i < signs.size(); ++i, ++bit) {
    signs[i] = HasBit(bits[bit / 8] >> bit % 8, 1) ? 1 : -1;
  }
  return signs;
}

std::unique_ptr<LoopExtensionStruct> ReadLoopExtension(RecordCursor& bytes) {
  auto extension = std::make_unique<LoopExtensionStruct>();
  bytes.Fill(extension->box);
  if (bytes.GetRelease() < kR27) bytes.Fill(extension->numbers);
  if (!bytes.AtEnd()) bytes.Fill(extension->flag);
  if (bytes.Remaining() >= sizeof extension->bounds) bytes.Fill(extension->bounds);
  return extension;
}

}  // namespace

DecodedRecord DecodeWireRecord(RecordCursor& bytes) {
  auto wire = std::make_unique<WireRecordStruct>();
  wire->signs = bytes.List<std::int16_t>(2 * std::int64_t{bytes.ReadMaskedCompactInt()});
  std::array<std::int16_t, 2> unused;
  bytes.Fill(unused);
  return wire;
}

DecodedRecord DecodeVertexRecord(RecordCursor& bytes) {
  auto vertex = std::make_unique<VertexRecordStruct>();
  bytes.Fill(vertex->flag);
  return vertex;
}

DecodedRecord DecodeFaceRecord(RecordCursor& bytes) {
  auto face = std::make_unique<FaceRecordStruct>();
  bytes.Fill(face->sense);
  return face;
}

DecodedRecord DecodeShellRecord(RecordCursor& bytes) {
  auto shell = std::make_unique<ShellRecordStruct>();
  if (bytes.GetRelease() < kR21) {
    const std::uint32_t count = bytes.ReadMaskedCompactInt();
    bytes.Fill(shell->code);
    shell->signs = bytes.List<std::int16_t>(count);
  } else {
    // The code shares a byte with the first four signs.
    if (bytes.GetRelease() >= kR28) bytes.Skip(1);
    const auto code = static_cast<std::int16_t>(bytes.Peek<std::uint8_t>() & 3);
    shell->code = code == 0 ? std::int16_t{-1} : code;
    shell->signs = ReadSignBits(bytes, bytes.ChildCount(), 4);
  }
  bytes.Short();
  return shell;
}

DecodedRecord DecodeLoopRecord(RecordCursor& bytes) {
  constexpr std::int16_t kWithOtherExtension = 1;
  auto loop = std::make_unique<LoopRecordStruct>();
  const std::int64_t count = 3 * std::int64_t{bytes.ReadMaskedCompactInt()};
  if (bytes.GetRelease() < kR21) {
    std::int16_t unused;
    bytes.Fill(loop->sign, loop->secondSign, unused);
    loop->signs = bytes.List<std::int16_t>(count);
  } else {
    const std::uint8_t negative = bytes.Byte();
    loop->sign = HasBit(negative, 0x80) ? -1 : 1;
    loop->secondSign = HasBit(negative, 0x10) ? -1 : 1;
    loop->signs = ReadSignBits(bytes, static_cast<std::uint64_t>(count), 0);
  }
  if (!bytes.AtEnd()) bytes.Fill(loop->kind);
  if (loop->kind == LoopRecordStruct::kWithBox ||
      (loop->kind == kWithOtherExtension && bytes.GetRelease() != kR20)) {
    loop->extension = ReadLoopExtension(bytes);
  }
  return loop;
}

DecodedRecord DecodeVertexSetRecord(RecordCursor& bytes) {
  auto set = std::make_unique<VertexSetRecordStruct>();
  bytes.Fill(set->value);
  return set;
}

DecodedRecord DecodeLumpRecord(RecordCursor& bytes) {
  auto lump = std::make_unique<LumpRecordStruct>();
  bytes.Fill(lump->number, lump->value);
  return lump;
}

DecodedRecord DecodeBodyRecord(RecordCursor& bytes) {
  auto body = std::make_unique<BodyRecordData>();
  bytes.Fill(body->value);
  body->pointCount = bytes.Read<std::int8_t>();
  for (std::int8_t i = 0; i < body->pointCount; ++i) bytes.Fill(body->points.emplace_back());
  return body;
}

}  // namespace norvlumo
