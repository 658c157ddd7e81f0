/*
 * Decodes links between curves and maps parameters through them. Before kR21 a record has a
 * counted list of pieces and a fixed tail; later ones begin with bytes that tell how many pieces
 * there are and which limits are stored, and a limit that is not stored comes from child 0. Each
 * piece does its own arithmetic by its kind, relying on the reader to have given it enough
 * numbers.
 */
#include "norvlumo/reader/brep/records/curve_link_records.h"

#include <algorithm>

#include "norvlumo/format/edge_curve_forms.h"
#include "norvlumo/reader/brep/records/pcurve_records.h"
#include "norvlumo/reader/brep/records/record_cursor.h"
#include "norvlumo/reader/brep/records/record_types.h"

namespace norvlumo {
namespace {

// Where the numbers of a piece stand.
enum PieceNumber : std::size_t { kT0, kT1, kThird, kS0, kS1, kPieceScale, kPieceOffset, kPieceTable = 5 };

// Five numbers stand in front of the table, so 11 numbers make 3 entries.
std::size_t TableSize(const CurveLinkPiece& piece) { return (piece.numbers.size() - kPieceTable) / 2; }

// The parameters of the two entries around a parameter, or of the nearest two, and their images.
std::array<ParameterRange, 2> TableStep(const CurveLinkPiece& piece, double parameter) {
  const std::size_t size = TableSize(piece);
  const double* from = piece.numbers.data() + kPieceTable;
  // The first and last entries are left out of the search, so the result always has an entry
  // before it and a parameter outside the table gets the nearest step. For parameters 0, 1, 2 and
  // a value of 1.5 it stops at 2, with 1 before it. The image of an entry stands size places
  // further on.
  const double* end = std::lower_bound(from + 1, from + size - 1, parameter);
  return {{{end[-1], end[0]}, {end[size - 1], end[size]}}};
}

// Sets the counts that Map and Range index without a check. An unknown kind reads nothing and
// keeps its list empty.
void ReadPieceNumbers(RecordCursor& bytes, CurveLinkPiece& piece) {
  if (piece.kind == CurveLinkPiece::kIdentity) piece.numbers = bytes.List(3);
  if (piece.kind == CurveLinkPiece::kLinear) piece.numbers = bytes.List(5);
  if (piece.kind == CurveLinkPiece::kAffine) piece.numbers = bytes.List(7);
  if (piece.kind != CurveLinkPiece::kTable) return;
  std::array<double, kPieceTable> head;
  bytes.Fill(head);
  const std::size_t size = bytes.Fitting(bytes.HeadCount(), 2 * sizeof(double));
  // TableStep needs two entries to form a step.
  RequireUsable(size >= 2);
  piece.numbers.resize(kPieceTable + 2 * size);
  std::ranges::copy(head, piece.numbers.begin());
  bytes.Numbers(std::span(piece.numbers).subspan(kPieceTable));
}

void ReadPieces(RecordCursor& bytes, std::uint32_t count, CurveLinkData& link) {
  link.pieces.resize(bytes.Fitting(count, 1));
  for (CurveLinkPiece& piece : link.pieces) {
    piece.kind = bytes.Short();
    ReadPieceNumbers(bytes, piece);
  }
}

// Gives the form of the limits.
unsigned ReadFormedPieces(RecordCursor& bytes, CurveLinkData& link) {
  constexpr std::uint8_t kPerhapsEmpty = kOneCurveLink | kNoCurveLink | kNoCurveGap;
  const bool hasLimitsForm = bytes.GetRelease() >= kR23;
  const std::uint8_t form = bytes.Byte();
  const bool isCounted = form < kNoCurveLink;
  std::uint32_t count = 1;
  unsigned limits = 0;
  if (isCounted && hasLimitsForm) {
    limits = bytes.Byte();
    // The count is held in four bits of the byte that also carries the limits.
    count = limits / kEachCurveLink % 16;
  } else if (isCounted) {
    count = bytes.ReadMaskedCompactInt();
  }
  // A single piece has a byte of its own for the limits, which replaces one read above. Forms
  // without a count come here too, as count starts at 1. In releases before kR23 limits stays 0,
  // so both limits are read from the record.
  if (hasLimitsForm && count == 1) limits = bytes.Byte();

  if (isCounted || (form >= kOneCurveLink && form < kPerhapsEmpty)) {
    ReadPieces(bytes, count, link);
    return limits;
  }
  // The remaining forms still get one piece. Its kind of 0 maps nothing, yet Kind then answers 0
  // instead of nothing.
  CurveLinkPiece& piece = link.pieces.emplace_back();
  if (form == kPerhapsEmpty) {
    const std::int16_t kind = bytes.Short();
    // The three numbers of an identity and one real for each stored limit, so 24 to 40 bytes. When
    // fewer remain, the kind stays 0 and no numbers are read.
    const std::size_t leastReals = 3 + !HasBit(limits, kNoCurveStart) + !HasBit(limits, kNoCurveEnd);
    if (bytes.Remaining() >= leastReals * sizeof(double)) piece.kind = kind;
    ReadPieceNumbers(bytes, piece);
  }
  return limits;
}

// Both are 0 for a child of another type.
ParameterRange RangeOfLinkedCurve(RecordCursor& bytes) {
  const std::int32_t type = bytes.ChildType(0);
  RequireUsable(type != kNotFound);
  if (type == record_type::kEdgeLine) return bytes.Child<EdgeLineData>(0).range;
  if (type == record_type::kEdgeArc) return bytes.Child<EdgeArcData>(0).natural;
  if (type == record_type::kEdgePolynomialCurve) {
    return {0, bytes.Child<EdgePolynomialCurveData>(0).knots.LastSpanLength()};
  }
  return record_type::IsCurveLink(type) ? bytes.Child<CurveLinkData>(0).range : ParameterRange{};
}

template <typename Answer>
std::optional<Answer> AskEveryPiece(const CurveLinkData& link, double parameter,
                                    std::optional<Answer> (CurveLinkPiece::*ask)(double) const) {
  std::optional<Answer> answer;
  for (const CurveLinkPiece& piece : link.pieces) {
    // Each piece gets the same parameter, not the result of the piece before. A piece without an
    // answer ends the loop with nothing, even if earlier ones had one.
    answer = (piece.*ask)(parameter);
    if (!answer) break;
  }
  return answer;
}

}  // namespace

std::optional<double> CurveLinkPiece::Map(double parameter) const {
  const std::vector<double>& n = numbers;
  if (kind == kIdentity) return parameter;
  // With t0 = 0, t1 = 2, s0 = 10 and s1 = 14, the parameter 1 maps to 10 + 1 * 4 / 2 = 12.
  if (kind == kLinear) return n[kS0] + (parameter - n[kT0]) * (n[kS1] - n[kS0]) / (n[kT1] - n[kT0]);
  // The offset is taken off before dividing: scale 2 and offset 1 map 5 to 2.
  if (kind == kAffine) return (parameter - n[kPieceOffset]) / n[kPieceScale];
  if (kind != kTable) return std::nullopt;
  const auto [from, to] = TableStep(*this, parameter);
  // The tiny addend avoids a division by zero when two entries have the same parameter; in an
  // ordinary step it is lost in rounding.
  return to.start + (to.end - to.start) * (parameter - from.start) / (from.end - from.start + 1e-30);
}

std::optional<ParameterRange> CurveLinkPiece::Range(double parameter) const {
  if (kind == kIdentity) return ParameterRange{numbers[kT0], numbers[kT1]};
  if (kind == kLinear || kind == kAffine) return ParameterRange{numbers[kS0], numbers[kS1]};
  if (kind != kTable) return std::nullopt;
  return TableStep(*this, parameter)[1];
}

std::int32_t CurveLinkPiece::ReportedKind() const {
  // The kind is tested first because TableSize would wrap around for a list shorter than five.
  return kind == kTable && TableSize(*this) == 2 ? -1 : kind;
}

std::optional<double> CurveLinkData::MapParameter(double parameter) const {
  return AskEveryPiece(*this, parameter, &CurveLinkPiece::Map);
}

std::optional<ParameterRange> CurveLinkData::MappedRange(double parameter) const {
  return AskEveryPiece(*this, parameter, &CurveLinkPiece::Range);
}

std::optional<std::int32_t> CurveLinkData::Kind() const {
  return pieces.empty() ? std::nullopt : std::optional(pieces.back().ReportedKind());
}

DecodedRecord DecodeCurveLinkRecord(RecordCursor& bytes) {
  auto link = std::make_unique<CurveLinkData>();
  if (bytes.GetRelease() < kR21) {
    ReadPieces(bytes, bytes.HeadCount(), *link);
    bytes.Fill(link->range, link->tolerance, link->number);
    return link;
  }
  const unsigned limits = ReadFormedPieces(bytes, *link);
  // The child's range sets both limits before the stored ones are read over it, so a link that
  // lacks just one keeps the child's value there.
  if (HasBit(limits, kNoCurveStart | kNoCurveEnd)) link->range = RangeOfLinkedCurve(bytes);
  if (!HasBit(limits, kNoCurveStart)) bytes.Fill(link->range.start);
  if (!HasBit(limits, kNoCurveEnd)) bytes.Fill(link->range.end);
  // The tail is stored as far as it fits.
  if (bytes.Remaining() >= sizeof(double)) bytes.Fill(link->tolerance);
  // A number that is cut or missing becomes 0 here and does not fail the record.
  ByteCursor tail(bytes.Rest(), bytes.Order());
  link->number = (bytes.IsCompact() ? ::ReadCompactInt(tail) : tail.Read<std::int32_t>()).value_or(0);
  return link;
}

}  // namespace norvlumo
