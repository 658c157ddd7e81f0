// The cursor under all readers of CGR data. Where the bytes do not hold what is asked, it throws a
// CKvException and leaves the position.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/reader/cgr/model/cgr_geometry.h"
#include "norvlumo/reader/cgr/model/graphic_attribute.h"
#include "norvlumo/reader/cgr/model/packed_indices.h"
#include "norvlumo/reader/core/base/checked_cursor.h"

namespace norvlumo {

constexpr ByteOrder CgrByteOrder(std::uint8_t flag) {
  return flag == 0 ? ByteOrder::kBig : ByteOrder::kLittle;
}
constexpr Release ReleaseOfVersion(std::uint32_t version) {
  return Release{static_cast<int>(version / 100 % 100)};
}

class CKvCgrStream : private CheckedCursor {
public:
  // An index width that stands for compact integers.
  static constexpr std::uint32_t kCompact = 4;
  static constexpr const char* kOverrun = "Offset Exceeded Length @ CGR Stream";
  static constexpr const char* kEmptyArray = "Parsing Error while reading CGR Stream";

  CKvCgrStream(std::span<const std::uint8_t> bytes, ByteOrder order)
      : CheckedCursor(bytes, order, kOverrun) {}

  using CheckedCursor::AtEnd;
  using CheckedCursor::Order;
  using CheckedCursor::Peek;
  using CheckedCursor::Position;
  using CheckedCursor::Read;
  using CheckedCursor::Remaining;
  using CheckedCursor::Rest;
  using CheckedCursor::Seek;
  using CheckedCursor::SetOrder;
  using CheckedCursor::Size;
  using CheckedCursor::Take;
  using CheckedCursor::TakeText;

  // Never backwards: a negative count fails.
  void Skip(std::int64_t count) { Take(static_cast<std::uint64_t>(count)); }
  void StepBack(std::uint8_t count) { CheckedCursor::Skip(-std::int64_t{count}); }
  // Takes the next byte if it is that one.
  bool SkipIf(std::uint8_t byte);
  // To a position that the data names. All jumps back together may cover the stream once, so that no byte is
  // parsed over and over.
  void JumpTo(std::int64_t position);

  std::uint8_t ReadByte() { return Read<std::uint8_t>(); }
  std::uint32_t ReadWord() { return Read<std::uint32_t>(); }
  float ReadFloat() { return Read<float>(); }
  // A byte below 255, else 255 and four bytes.
  std::int32_t ReadCompactInt() {
    const std::uint8_t first = ReadByte();
    return first < 255 ? first : Read<std::int32_t>();
  }
  // Of things that follow and take at least so many bytes each; a negative number is none.
  std::uint32_t ReadCount(std::uint32_t bytesEach = 0) { return Checked(ReadCompactInt(), bytesEach); }
  std::uint32_t Checked(std::int32_t count, std::uint32_t bytesEach) const;
  // Big-endian for the widths 1 to 3.
  std::uint32_t ReadUIntBE(std::uint32_t width);
  std::vector<std::uint32_t> ReadNumbers(std::uint64_t count, std::uint32_t width);
  // Indices of a fixed width stay in the bytes.
  PackedIndices ReadIndices(std::uint64_t count, std::uint32_t width);
  // Of vertices, where the stream stores those of their first floats.
  std::vector<std::uint32_t> ReadFloatIndices(std::uint64_t count, std::uint32_t width);

  template <std::size_t Count>
  std::array<float, Count> ReadFloats() {
    std::array<float, Count> values;
    ReadFloats(values);
    return values;
  }
  void AppendFloats(std::uint64_t count, std::vector<float>& values);
  // Fails for a count of 0.
  std::vector<float> ReadFloatArray(std::uint64_t count);

  CKvGraphicAttributeSet ReadAttribute() { return {ReadWord(), ReadWord()}; }
  CKvBoundingSphere ReadBoundingSphere() { return {ReadFloat(), ReadFloat(), ReadFloats<3>()}; }
  CKv3DBoundingGeomPrim ReadBoundingGeomPrim() { return CKv3DBoundingGeomPrim(ReadFloats<10>()); }
  // The scene graph stores matrices column by column.
  CgrPlacement ReadTransposedMatrix();
  // After the id of a cell: a length, -1 for none, and so many bytes.
  void SkipCellData();
  // A count, 8 bytes, and as many lists of points.
  void SkipPolyline();

  // What is being read. The text is a literal.
  void SetContext(const char* text) { context_ = text; }
  const char* GetContext() const { return context_; }

private:
  void ReadFloats(std::span<float> values);
  void Require(std::uint64_t count, std::uint32_t bytesEach) const;

  const char* context_ = "NO ERROR";
  std::uint64_t rewound_ = 0;
};

// What `read` gives. Its failure tells the container, and how far the stream was read.
template <typename Read>
auto ReadInContainer(std::string_view container, const CKvCgrStream& stream, Read read) {
  try {
    return read();
  } catch (CKvException& failure) {
    failure.AddPlace({.container = std::string(container), .byte = stream.Position()});
    throw;
  }
}

// Of the indices into so many vertices.
constexpr std::uint32_t IndexWidth(std::uint32_t vertices) {
  return vertices < 0x100 ? 1 : vertices < 0x10000 ? 2 : 3;
}

}  // namespace norvlumo
