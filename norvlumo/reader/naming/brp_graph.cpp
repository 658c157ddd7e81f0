/*
 * Reads the attribute section into a map by key and takes the default display settings out of it
 * on the way. Read must start at the section's first byte, as each part is found only by passing
 * the one before. Payloads are views, so the stream's bytes must outlive the graph.
 */
#include "norvlumo/reader/naming/brp_graph.h"

#include "norvlumo/reader/naming/mf_brp_stream.h"

namespace {

using norvlumo::CheckedCursor;
using norvlumo::DefaultDisplay;

constexpr std::int16_t kDefaultDisplaySize = 90;

// A negative size is more than any stream holds.
std::span<const std::uint8_t> TakeRun(CheckedCursor& record, std::int64_t size) {
  // The size arrives sign-extended, so -1 becomes 2^64 - 1 and not 65535.
  return record.Take(static_cast<std::uint64_t>(size));
}

// 3 bytes, a colour, and a byte before each flag.
void ReadDisplayEntry(CheckedCursor& record, DefaultDisplay::Color& color, std::span<std::uint8_t> flags) {
  record.Skip(3);
  std::ranges::copy(record.Take(color.size()), color.begin());
  for (std::uint8_t& flag : flags) flag = record.Take(2)[1];
}

void ReadDefaultDisplay(CheckedCursor& record, DefaultDisplay& display) {
  constexpr std::uint8_t kLines = 3;
  constexpr std::uint8_t kPoints = 4;
  record.Skip(4);
  for (const int section : {1, 2}) {
    // Another number uses up just this byte, and reading goes on right after it.
    if (record.Read<std::uint8_t>() != section) continue;
    record.Skip(2);
    for (int entry = 0; entry < 3; ++entry) {
      const std::size_t kind = record.Read<std::uint8_t>();
      // Kinds count from 1, so kind 1 fills surfaces[0]; 0 must be refused before the subtraction.
      if (kind < 1 || kind > display.surfaces.size()) continue;
      auto& [color, secondColor, flags] = display.surfaces[kind - 1];
      if (section == 1) ReadDisplayEntry(record, color, std::span(flags).first(1));
      if (section == 2) ReadDisplayEntry(record, secondColor, std::span(flags).last(2));
    }
  }
  for (int entry = 0; entry < 2; ++entry) {
    const std::uint8_t kind = record.Read<std::uint8_t>();
    if (kind == kLines) ReadDisplayEntry(record, display.lineColor, display.lineFlags);
    if (kind == kPoints) ReadDisplayEntry(record, display.pointColor, {&display.pointFlag, 1});
  }
}

}  // namespace

void CKvBrpGraph::Read(CKvMfBrpStream& stream, DefaultDisplay& display) {
  stream.Skip(stream.ReadU32());
  ReadAttributes(stream, display);
  // Only moves past the words: a count of 3 passes 12 bytes.
  TakeRun(stream, 4 * stream.Read<std::int16_t>());
}

void CKvBrpGraph::ReadAttributes(CKvMfBrpStream& stream, DefaultDisplay& display) {
  for (std::uint32_t left = stream.ReadU32(); left > 0; --left) {
    stream.Skip(2);
    const std::uint32_t key = stream.ReadU32();
    CheckedCursor record = stream.Part(stream.ReadU32());
    if (record.AtEnd()) continue;

    CKvBrpAttribute attribute;
    for (std::int32_t runs = record.Read<std::int16_t>(); runs > 0; --runs) {
      const auto run = TakeRun(record, record.Read<std::int16_t>());
      // The last run with bytes wins: sizes 5, 8 and 0 leave the 8 bytes.
      if (!run.empty()) attribute.firstPayload = run;
    }
    attribute.value = record.Read<std::uint32_t>();
    // Told by size alone; secondPayload then stays empty.
    if (const std::int16_t size = record.Read<std::int16_t>(); size == kDefaultDisplaySize) {
      ReadDefaultDisplay(record, display);
    } else {
      attribute.secondPayload = TakeRun(record, size);
    }
    // Stored only once complete, so an exception leaves no half-read attribute in the map.
    attributes_[key] = attribute;
  }
}

const CKvBrpAttribute* CKvBrpGraph::FindAttribute(std::uint32_t key) const {
  const auto found = attributes_.find(key);
  return found == attributes_.end() ? nullptr : &found->second;
}
