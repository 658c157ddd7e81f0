#include "norvlumo/containers/preview.h"

#include <cstddef>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

constexpr std::uint16_t kWidth = 130, kHeight = 110;
constexpr std::size_t kComponents = 3, kBlockSide = 8;
constexpr std::size_t kBlocks =
    ((kWidth + kBlockSide - 1) / kBlockSide) * ((kHeight + kBlockSide - 1) / kBlockSide);

}  // namespace

// Brightness and two differences of colour. All blocks are alike, so that only the first tells anything: its
// brightness. Two codes do for the first values of blocks, 0 for no difference and 10 for one of two bits,
// and one code, 0, for the end of a block.
std::vector<std::uint8_t> NeutralPreview() {
  constexpr std::uint8_t kStep = 208;  // of the brightness: 3 steps are 78 levels above the middle
  ByteBuffer jpeg(ByteOrder::kBig);
  jpeg.Hex("FFD8").Hex("FFE0").U16(16).Text("JFIF").Hex("00010100").U16(1).U16(1).U16(0);
  jpeg.Hex("FFDB").U16(67).U8(0).U8(kStep);
  for (int i = 1; i < 64; ++i) jpeg.U8(1);
  jpeg.Hex("FFC0").U16(17).U8(8).U16(kHeight).U16(kWidth).Hex("03").Hex("011100").Hex("021100").Hex("031100");
  jpeg.Hex("FFC4").U16(21).Hex("0001010000000000000000000000000000").Hex("0002");
  jpeg.Hex("FFC4").U16(20).Hex("1001000000000000000000000000000000").Hex("00");
  jpeg.Hex("FFDA").U16(12).Hex("03").Hex("0100").Hex("0200").Hex("0300").Hex("003F00");

  constexpr std::size_t kFirstBlockBits = 5, kBits = kFirstBlockBits + 2 * (kComponents * kBlocks - 1);
  static_assert(kBits % 8 == 7, "one bit fills the last byte");
  jpeg.Hex("B0").Zeros(kBits / 8 - 1).U8(1);
  return jpeg.Hex("FFD9").Take();
}

}  // namespace norvlumo
