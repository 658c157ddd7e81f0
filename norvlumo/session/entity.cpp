#include "norvlumo/session/entity.h"

#include "norvlumo/format/byte_order.h"

std::vector<std::uint8_t> CCatV5Entity::EncodeVarInt(std::uint32_t value) {
  if (value < 0x80) return {static_cast<std::uint8_t>(0x80 | value)};
  std::vector<std::uint8_t> bytes{0};
  for (int i = 0; i < 4; ++i) {
    const auto byte = static_cast<std::uint8_t>(value >> (8 * i));
    if (byte == 0) continue;
    bytes[0] |= static_cast<std::uint8_t>(8 << i);
    bytes.push_back(byte);
  }
  return bytes;
}

std::array<std::uint8_t, 5> CCatV5Entity::EncodeTaggedInt32(std::uint32_t value) {
  std::array<std::uint8_t, 5> bytes{0x10};
  norvlumo::StoreNumber(&bytes[1], value, norvlumo::ByteOrder::kLittle);
  return bytes;
}
