/*
 * Turns a block's hex text into bytes and brings them to the exact size for the release, adding
 * zeros or cutting off what is too long.
 */
#include "norvlumo/containers/fixed_data.h"

#include "norvlumo/format/hex_text.h"

namespace norvlumo {

std::vector<std::uint8_t> FixedBlock::Bytes(int releaseIndex) const {
  std::vector<std::uint8_t> bytes = HexToBytes(content[releaseIndex]);
  bytes.resize(size[releaseIndex]);
  return bytes;
}

}  // namespace norvlumo
