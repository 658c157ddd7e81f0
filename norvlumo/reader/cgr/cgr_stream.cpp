#include "norvlumo/reader/cgr/cgr_stream.h"

#include "norvlumo/platform/large_arrays.h"

namespace norvlumo {

void CKvCgrStream::Require(std::uint64_t count, std::uint32_t bytesEach) const {
  if (bytesEach != 0 && count > Remaining() / bytesEach) throw CKvException(kOverrun);
}

bool CKvCgrStream::SkipIf(std::uint8_t byte) {
  if (Peek<std::uint8_t>() != byte) return false;
  Skip(1);
  return true;
}

void CKvCgrStream::JumpTo(std::int64_t position) {
  const auto target = static_cast<std::uint64_t>(position);
  if (target < Position()) rewound_ += Position() - target;
  if (rewound_ > Size()) throw CKvException("CGR data leads backwards");
  Seek(target);
}

std::uint32_t CKvCgrStream::Checked(std::int32_t count, std::uint32_t bytesEach) const {
  const auto held = static_cast<std::uint32_t>(std::max(count, 0));
  Require(held, bytesEach);
  return held;
}

std::uint32_t CKvCgrStream::ReadUIntBE(std::uint32_t width) {
  if (width == kCompact) return static_cast<std::uint32_t>(ReadCompactInt());
  return PackedIndices::Load(Take(width).data(), width);
}

std::vector<std::uint32_t> CKvCgrStream::ReadNumbers(std::uint64_t count, std::uint32_t width) {
  Require(count, width == kCompact ? 1 : width);
  std::vector<std::uint32_t> numbers(static_cast<std::size_t>(count));
  for (std::uint32_t& number : numbers) number = ReadUIntBE(width);
  return numbers;
}

PackedIndices CKvCgrStream::ReadIndices(std::uint64_t count, std::uint32_t width) {
  if (width == kCompact) return PackedIndices(ReadNumbers(count, width));
  Require(count, width);
  return {Take(count * width), width};
}

std::vector<std::uint32_t> CKvCgrStream::ReadFloatIndices(std::uint64_t count, std::uint32_t width) {
  std::vector<std::uint32_t> indices = ReadNumbers(count, width);
  for (std::uint32_t& index : indices) index /= 3;
  return indices;
}

void CKvCgrStream::ReadFloats(std::span<float> values) {
  const std::span<const std::uint8_t> bytes = Take(values.size_bytes());
  std::ranges::copy(bytes, reinterpret_cast<std::uint8_t*>(values.data()));
  if (detail::MustSwap<float>(Order())) SwapBytes32(values.data(), values.size());
}

void CKvCgrStream::AppendFloats(std::uint64_t count, std::vector<float>& values) {
  Require(count, sizeof(float));
  const std::size_t start = values.size();
  if (start == 0) values = platform::ReservedArray<float>(static_cast<std::size_t>(count));
  values.resize(start + static_cast<std::size_t>(count));
  ReadFloats(std::span(values).subspan(start));
}

std::vector<float> CKvCgrStream::ReadFloatArray(std::uint64_t count) {
  if (count == 0) throw CKvException(kEmptyArray);
  std::vector<float> values;
  AppendFloats(count, values);
  return values;
}

CgrPlacement CKvCgrStream::ReadTransposedMatrix() {
  const CgrPlacement stored = ReadFloats<16>();
  CgrPlacement matrix;
  for (std::size_t i = 0; i < 16; ++i) matrix[i % 4 * 4 + i / 4] = stored[i];
  return matrix;
}

void CKvCgrStream::SkipCellData() {
  if (const auto length = Read<std::int16_t>(); length != -1) Skip(length);
}

void CKvCgrStream::SkipPolyline() {
  std::uint32_t lists = ReadCount();
  for (Skip(8); lists > 0; --lists) {
    Skip(6);
    Skip(1 + std::int64_t{12} * ReadCount());
  }
}

}  // namespace norvlumo
