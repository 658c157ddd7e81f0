/*
 * Rebuilds the net in whole-number arithmetic, so that predictions do not depend on floating-point
 * rounding. The plain values are taken from the block first, and the bit reader then goes on from
 * the same cursor. Points follow row by row, since each prediction uses neighbours that are
 * already corrected.
 */
#include "norvlumo/reader/brep/records/compressed_net.h"

#include <bit>
#include <cmath>
#include <tuple>

#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {
namespace {

// The mantissa is aligned to the left, with its leading 1.
struct UnpackedDouble {
  std::uint64_t mantissa = 0;
  int exponent = 0;
  bool isNegative = false;
};

UnpackedDouble UnpackDouble(double value) {
  constexpr int kBias = 1023, kNotFinite = 2047;
  const auto bits = std::bit_cast<std::uint64_t>(value);
  const int exponent = static_cast<int>(bits >> 52) & kNotFinite;
  // Zeros and subnormals both become 0 without a sign, with an exponent below that of any normal
  // number.
  if (exponent == 0) return {0, -kBias, false};
  if (exponent == kNotFinite) return {};
  return {bits << 11 | std::uint64_t{1} << 63, exponent - kBias, bits >> 63 != 0};
}

UnpackedDouble AddUnpackedDoubles(UnpackedDouble a, UnpackedDouble b) {
  // The larger magnitude goes first, so the subtraction cannot wrap and the result takes its sign.
  if (std::tie(a.exponent, a.mantissa) < std::tie(b.exponent, b.mantissa)) std::swap(a, b);
  const int carry = a.isNegative == b.isNegative ? 1 : 0;
  // With equal signs both mantissas move one more place to make room for the carry: 1 + 1 gives
  // 2^62 + 2^62 = 2^63 with exponent 1.
  const int shift = a.exponent - b.exponent + carry;
  const std::uint64_t smaller = shift < 64 ? b.mantissa >> shift : 0;
  const std::uint64_t sum = carry != 0 ? (a.mantissa >> 1) + smaller : a.mantissa - smaller;
  const int zeros = std::countl_zero(sum);
  // Equal magnitudes cancel to 0, which has 64 leading zeros; the remainder keeps the shift
  // defined.
  return {sum << zeros % 64, a.exponent - zeros + carry, a.isNegative};
}

// Words of 64 bits, the highest bit first.
class BitReader {
public:
  explicit BitReader(CheckedCursor& words) : words_(words) {}

  std::uint64_t ReadBits(int count) {
    std::uint64_t bits = 0;
    while (count > 0) {
      if (left_ == 0) word_ = words_.Read<std::uint64_t>(), left_ = 64;
      // At most 32 bits a step, as shifting a word by 64 is undefined.
      const int taken = std::min({count, left_, 32});
      bits = bits << taken | word_ >> (64 - taken);
      word_ <<= taken;
      left_ -= taken;
      count -= taken;
    }
    return bits;
  }

private:
  CheckedCursor& words_;
  std::uint64_t word_ = 0;
  int left_ = 0;
};

constexpr int kBitsOfWidth = 6;

double ReadCorrected(double predicted, BitReader& bits) {
  constexpr int kWholePattern = 63;
  const int width = std::abs(predicted) < 1 ? kWholePattern : static_cast<int>(bits.ReadBits(kBitsOfWidth));
  if (width == 0) return predicted;
  if (width == kWholePattern) return std::bit_cast<double>(bits.ReadBits(64));
  const bool isBelow = bits.ReadBits(1) != 0;
  // The leading 1 is implied. Width 3 with the bits 01 gives 4 + 1, a pattern 5 steps away.
  const std::uint64_t distance = bits.ReadBits(width - 1) | std::uint64_t{1} << (width - 1);
  const auto pattern = std::bit_cast<std::uint64_t>(predicted);
  return std::bit_cast<double>(isBelow ? pattern - distance : pattern + distance);
}

}  // namespace

double PredictParallelogram(double a, double b, double c) {
  const UnpackedDouble sum =
      AddUnpackedDoubles(AddUnpackedDoubles(UnpackDouble(-b), UnpackDouble(a)), UnpackDouble(c));
  // The 53 bits that are kept convert exactly.
  const double size = std::ldexp(static_cast<double>(sum.mantissa >> 11), sum.exponent - 52);
  return sum.isNegative ? -size : size;
}

std::vector<double> ReadCompressedNet(RecordCursor& bytes, std::size_t rows, std::size_t columns) {
  CheckedCursor block = bytes.Part(bytes.Read<std::uint32_t>());
  const std::size_t row = 3 * columns;
  // No coordinate takes fewer than 6 bits, which bounds the rows before the net is allocated.
  if (rows > std::uint64_t{block.Size()} * 8 / kBitsOfWidth / row) throw CKvException("Net beyond its block");
  std::vector<double> net(rows * row);
  for (std::size_t i = 0; i < net.size(); i += row) {
    for (std::size_t k = 0; k < (i == 0 ? row : 3); ++k) net[i + k] = block.Read<double>();
  }
  BitReader bits(block);
  for (std::size_t i = row; i < net.size(); ++i) {
    if (i % row < 3) continue;
    // Left minus diagonal plus above: 4, 3 and 5 predict 6.
    net[i] = ReadCorrected(PredictParallelogram(net[i - 3], net[i - row - 3], net[i - row]), bits);
  }
  return net;
}

}  // namespace norvlumo
