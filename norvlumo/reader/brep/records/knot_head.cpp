/*
 * Reads the knot head that piecewise curves and surfaces share, and the value tables of the
 * Hermite ones. ReadKnotHead settles the degree first, since implied multiplicities are derived
 * from it, and then checks what the methods of KnotHead rely on. Knot and pole counts follow from
 * the multiplicities and are added up in 64 bits. Both table readers give the same layout, though
 * curves store theirs in another order.
 */
#include "norvlumo/reader/brep/records/knot_head.h"

#include <algorithm>
#include <numeric>

#include "norvlumo/numerics/knot_search.h"
#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {
namespace {

// Curves that are twice differentiable leave their multiplicities out.
void ImplyMultiplicities(KnotHead& head) {
  // The degree is still unchecked here, and degree + 1 below would overflow at INT32_MAX.
  RequireUsable(head.degree >= 0 && head.degree < INT32_MAX);
  // Degree 5 on four breakpoints gives 6, 3, 3, 6. With a degree of 2 or less, inner breakpoints
  // would get less than 1, which the check in ReadKnotHead does not accept.
  head.multiplicities.assign(head.breakpoints.size(), head.degree - 2);
  if (!head.breakpoints.empty()) head.multiplicities.front() = head.multiplicities.back() = head.degree + 1;
}

}  // namespace

std::int32_t KnotHead::SpanToKnotIndex(std::int32_t span) const {
  // The sum is formed in 64 bits and then clamped, as two 32-bit terms can exceed their own range.
  return static_cast<std::int32_t>(
      std::clamp<std::int64_t>(std::int64_t{indexOffset} + span, INT32_MIN, INT32_MAX));
}

double KnotHead::SpanToGlobalParameter(double local, std::int32_t knotIndex) const {
  return numerics::SpanToGlobalParameter(breakpoints, local, knotIndex);
}

std::int64_t KnotHead::FullKnotCount() const {
  return std::accumulate(multiplicities.begin(), multiplicities.end(), std::int64_t{0});
}

std::vector<double> KnotHead::FullKnots() const {
  std::vector<double> knots;
  knots.reserve(static_cast<std::size_t>(FullKnotCount()));
  for (std::size_t i = 0; i < breakpoints.size(); ++i) {
    // Breakpoints 0 and 1 with multiplicities 2 and 2 become 0, 0, 1, 1.
    knots.insert(knots.end(), static_cast<std::size_t>(multiplicities[i]), breakpoints[i]);
  }
  return knots;
}

StoredKnotHead ReadKnotHead(RecordCursor& bytes, std::int32_t leastDegree) {
  constexpr unsigned kWithoutOffset = 0x4, kImplied = 0x8;
  const Release release = bytes.GetRelease();
  KnotHead head;
  head.degree = bytes.Integer();
  if (leastDegree > 0) head.degree = std::max(head.degree, leastDegree);
  if (release < kR21) {
    std::array<std::int32_t, 2> unused;
    bytes.Fill(unused);
  }
  const std::int32_t count = bytes.Integer();
  const std::uint8_t form = release >= kR21 ? bytes.Byte() : 0;
  // From kR23 on a bit of the form leaves the offset out; from kR21 on any form but 0 does.
  // Earlier releases have no form byte, so its 0 makes the offset be read.
  if (release >= kR23 ? !HasBit(form, kWithoutOffset) : form == 0) head.indexOffset = bytes.Integer();
  head.breakpoints = bytes.List(count);

  // Between kR21 and kR23 this is a byte of its own after the breakpoints; from kR23 on it is a
  // bit of the form byte read above.
  const bool isImplied = release >= kR23 ? HasBit(form, kImplied) : release >= kR21 && bytes.Byte() != 0;
  if (isImplied) {
    ImplyMultiplicities(head);
  } else {
    head.multiplicities.resize(head.breakpoints.size());
    for (std::int32_t& multiplicity : head.multiplicities) multiplicity = bytes.Integer();
  }
  // The count is tested first because std::ranges::min needs at least one element.
  RequireUsable(count >= 2 && head.degree >= 0 && std::ranges::min(head.multiplicities) >= 1);
  return {std::move(head), isImplied};
}

std::size_t CheckedPoleCount(const KnotHead& head, RecordCursor& bytes, std::size_t bytesOfPole) {
  const std::int64_t count = head.PoleCount();
  // Degree 3 with multiplicities 4 and 4 gives 8 - 3 - 1 = 4 poles, the fewest that pass.
  RequireUsable(count > head.degree);
  return bytes.Fitting(count, bytesOfPole);
}

HermiteTable ReadCurveTable(RecordCursor& bytes, std::size_t quantityCount, std::size_t valueCount) {
  const std::size_t block = quantityCount * valueCount;
  HermiteTable table{quantityCount, valueCount, {}};
  CheckedCursor stored = bytes.Part(2 * block * sizeof(double));
  // This short stands behind the first two orders and tells whether a third follows. Setting those
  // orders aside as a part lets the table get its final size before it is filled.
  const std::size_t orders = bytes.Short() > 0 ? 3 : 2;
  table.numbers.resize(orders * block);
  for (std::size_t order = 0; order < orders; ++order) {
    CheckedCursor& from = order < 2 ? stored : bytes;
    for (std::size_t quantity = 0; quantity < quantityCount; ++quantity) {
      for (std::size_t i = 0; i < valueCount; ++i) {
        // Swaps the stored order, quantity by quantity, for rows by breakpoint. With two
        // quantities and three breakpoints, quantity 1 of breakpoint 1 is stored at 1 * 3 + 1 = 4
        // and goes to 1 * 2 + 1 = 3.
        table.numbers[order * block + i * quantityCount + quantity] = from.Read<double>();
      }
    }
  }
  return table;
}

HermiteTable ReadSurfaceTable(RecordCursor& bytes, std::size_t quantityCount, std::size_t valueCount) {
  return {quantityCount, valueCount, bytes.List(static_cast<std::int64_t>(3 * quantityCount * valueCount))};
}

}  // namespace norvlumo
