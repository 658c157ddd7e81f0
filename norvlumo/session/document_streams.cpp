#include "norvlumo/session/document_streams.h"

#include <algorithm>
#include <array>
#include <vector>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/errors.h"

using norvlumo::ByteBuffer;
using norvlumo::ByteOrder;
using norvlumo::HexToBytes;
using norvlumo::OutputFile;
using norvlumo::TemporaryStream;

namespace {

using Bytes = std::span<const std::uint8_t>;

// What the four kinds of destination have in common.
int Put(OutputFile& output, Bytes bytes) {
  output.Append(bytes);
  return static_cast<int>(bytes.size());
}
int Put(TemporaryStream& stream, Bytes bytes) {
  stream.Append(bytes);
  return static_cast<int>(bytes.size());
}
int Put(ByteBuffer& buffer, Bytes bytes) {
  buffer.Raw(bytes);
  return static_cast<int>(bytes.size());
}

ByteOrder OrderOf(const DocumentStreams& streams) {
  return streams.bigEndian && !streams.rawBytes ? ByteOrder::kBig : ByteOrder::kLittle;
}

template <typename Destination>
int PutRun(const DocumentStreams& streams, Destination& destination, const void* bytes, int count) {
  constexpr int kLongestReversed = 9;
  const auto* first = static_cast<const std::uint8_t*>(bytes);
  const Bytes run(first, static_cast<std::size_t>(std::max(count, 0)));
  if (OrderOf(streams) == ByteOrder::kLittle || count > kLongestReversed) return Put(destination, run);
  std::array<std::uint8_t, kLongestReversed> reversed{};
  std::reverse_copy(run.begin(), run.end(), reversed.begin());
  return Put(destination, {reversed.data(), run.size()});
}

template <typename Destination, typename T>
int PutNumber(const DocumentStreams& streams, Destination& destination, T value) {
  std::array<std::uint8_t, sizeof(T)> bytes;
  norvlumo::StoreNumber(bytes.data(), value, OrderOf(streams));
  return Put(destination, bytes);
}

// Puts what one of the encoders appends to a buffer.
template <typename Destination, typename Encoder, typename... Arguments>
int PutEncoded(const DocumentStreams& streams, Destination& destination, Encoder encoder,
               Arguments... arguments) {
  ByteBuffer buffer(OrderOf(streams));
  encoder(buffer, arguments...);
  return Put(destination, buffer.Bytes());
}

// Where the length field of a record that ends at a position stands.
std::size_t LengthField(std::size_t end, int offset, std::int32_t length) {
  constexpr int kFieldSize = 4;
  if (offset < 0 || length < kFieldSize || offset > length - kFieldSize ||
      static_cast<std::size_t>(length) > end) {
    throw norvlumo::WriteError("a record's length field lies outside the record");
  }
  return end - static_cast<std::size_t>(length) + static_cast<std::size_t>(offset);
}

}  // namespace

int DocumentStreams::WriteBytes(const void* bytes, int count) { return PutRun(*this, output, bytes, count); }
int DocumentStreams::WriteByte(std::uint8_t value) { return PutNumber(*this, output, value); }
int DocumentStreams::WriteInt16(std::int16_t value) { return PutNumber(*this, output, value); }
int DocumentStreams::WriteInt32(std::int32_t value) { return PutNumber(*this, output, value); }
int DocumentStreams::WriteFloat(float value) { return PutNumber(*this, output, value); }
int DocumentStreams::WriteDouble(double value) { return PutNumber(*this, output, value); }
int DocumentStreams::WriteHexText(std::string_view hexText) { return Put(output, HexToBytes(hexText)); }
int DocumentStreams::WriteCompactInt(std::int32_t value) {
  return PutEncoded(*this, output, norvlumo::AppendCompactInt, value);
}
int DocumentStreams::WriteCompactSize(std::int32_t value) {
  return PutEncoded(*this, output, norvlumo::AppendCompactSize, value);
}
int DocumentStreams::WriteCompactSizeOfKind(std::int32_t value, int releaseIndex) {
  return PutEncoded(*this, output, norvlumo::AppendCompactSizeOfKind, value, releaseIndex);
}
int DocumentStreams::WriteTextUtf16(std::string_view text) {
  return PutEncoded(*this, output, norvlumo::AppendTextUtf16, text);
}
int DocumentStreams::WriteTimeRecord(std::uint32_t seconds) {
  return PutEncoded(*this, output, norvlumo::AppendTimeRecord, seconds);
}
void DocumentStreams::PatchRecordLength(int offset, std::int32_t length) {
  std::array<std::uint8_t, sizeof length> bytes;
  norvlumo::StoreNumber(bytes.data(), length, OrderOf(*this));
  output.Patch(static_cast<std::uint32_t>(LengthField(output.Size(), offset, length)), bytes);
}

int DocumentStreams::WriteBytesToGeometryStream(const void* bytes, int count) {
  return PutRun(*this, geometryStream, bytes, count);
}
int DocumentStreams::WriteByteToGeometryStream(std::uint8_t value) {
  return PutNumber(*this, geometryStream, value);
}
int DocumentStreams::WriteInt16ToGeometryStream(std::int16_t value) {
  return PutNumber(*this, geometryStream, value);
}
int DocumentStreams::WriteInt32ToGeometryStream(std::int32_t value) {
  return PutNumber(*this, geometryStream, value);
}
int DocumentStreams::WriteFloatToGeometryStream(float value) {
  return PutNumber(*this, geometryStream, value);
}
int DocumentStreams::WriteDoubleToGeometryStream(double value) {
  return PutNumber(*this, geometryStream, value);
}
int DocumentStreams::WriteHexTextToGeometryStream(std::string_view hexText) {
  return Put(geometryStream, HexToBytes(hexText));
}

int DocumentStreams::WriteBytesToStream(TemporaryStream& stream, const void* bytes, int count) {
  return PutRun(*this, stream, bytes, count);
}
int DocumentStreams::WriteByteToStream(TemporaryStream& stream, std::uint8_t value) {
  return PutNumber(*this, stream, value);
}
int DocumentStreams::WriteInt16ToStream(TemporaryStream& stream, std::int16_t value) {
  return PutNumber(*this, stream, value);
}
int DocumentStreams::WriteInt32ToStream(TemporaryStream& stream, std::int32_t value) {
  return PutNumber(*this, stream, value);
}
int DocumentStreams::WriteFloatToStream(TemporaryStream& stream, float value) {
  return PutNumber(*this, stream, value);
}
int DocumentStreams::WriteDoubleToStream(TemporaryStream& stream, double value) {
  return PutNumber(*this, stream, value);
}
int DocumentStreams::WriteHexTextToStream(TemporaryStream& stream, std::string_view hexText) {
  return Put(stream, HexToBytes(hexText));
}
int DocumentStreams::WriteCompactIntToStream(TemporaryStream& stream, std::int32_t value) {
  return PutEncoded(*this, stream, norvlumo::AppendCompactInt, value);
}
int DocumentStreams::WriteCompactSizeToStream(TemporaryStream& stream, std::int32_t value) {
  return PutEncoded(*this, stream, norvlumo::AppendCompactSize, value);
}

int DocumentStreams::WriteBytesToBuffer(ByteBuffer& buffer, const void* bytes, int count) {
  return PutRun(*this, buffer, bytes, count);
}
int DocumentStreams::WriteByteToBuffer(ByteBuffer& buffer, std::uint8_t value) {
  return PutNumber(*this, buffer, value);
}
int DocumentStreams::WriteInt16ToBuffer(ByteBuffer& buffer, std::int16_t value) {
  return PutNumber(*this, buffer, value);
}
int DocumentStreams::WriteInt32ToBuffer(ByteBuffer& buffer, std::int32_t value) {
  return PutNumber(*this, buffer, value);
}
int DocumentStreams::WriteFloatToBuffer(ByteBuffer& buffer, float value) {
  return PutNumber(*this, buffer, value);
}
int DocumentStreams::WriteDoubleToBuffer(ByteBuffer& buffer, double value) {
  return PutNumber(*this, buffer, value);
}
int DocumentStreams::WriteHexTextToBuffer(ByteBuffer& buffer, std::string_view hexText) {
  return Put(buffer, HexToBytes(hexText));
}
int DocumentStreams::WriteCompactIntToBuffer(ByteBuffer& buffer, std::int32_t value) {
  return PutEncoded(*this, buffer, norvlumo::AppendCompactInt, value);
}
int DocumentStreams::WriteCompactSizeToBuffer(ByteBuffer& buffer, std::int32_t value) {
  return PutEncoded(*this, buffer, norvlumo::AppendCompactSize, value);
}
void DocumentStreams::PatchRecordLengthInBuffer(ByteBuffer& buffer, int offset, std::int32_t length) {
  const ByteOrder order = buffer.Order();
  const std::size_t field = LengthField(buffer.Size(), offset, length);
  buffer.SetOrder(OrderOf(*this));
  buffer.Patch(field, length);
  buffer.SetOrder(order);
}
