/*
 * Decodes laws, which are trees of functions, and the three records that hold them or plain law
 * values. For each node the kind and its counts give the number of values and of parts; the values
 * are read first, then the parts by recursion. Some records carry an extra group of integers that
 * is skipped, found by release or by payload length.
 */
#include "norvlumo/reader/brep/records/law_records.h"

#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {
namespace {

// How many numbers and parts a law stores.
struct LawShape {
  std::int64_t numbers = 0;
  std::int64_t parts = 0;
};

LawShape ReadLawShape(LawKind kind, RecordCursor& bytes) {
  switch (kind) {
    case LawKind::kPolynomial:
      // A count of n means n + 1 coefficients and the origin: 5 numbers for n = 3.
      return {std::int64_t{bytes.HeadCount()} + 2, 0};
    case LawKind::kCombination:
    case LawKind::kPiecewise: {
      const std::int64_t count = bytes.HeadCount();
      return {count + 1, count};
    }
    case LawKind::kQuotient:
    case LawKind::kComposition:
      return {0, 2};
    case LawKind::kCosine:
      return {4, 0};
    case LawKind::kAtanCosine:
      return {5, 0};
    case LawKind::kLinear:
      return {2, 0};
  }
  // The kind is cast from any stored short, so unnamed values get here and yield a law without
  // numbers or parts.
  return {};
}

Law ReadNestedLaw(RecordCursor& bytes, int depth) {
  // Bounds the recursion. The outermost law has depth 1, so 64 levels pass.
  RequireUsable(depth <= Law::kDeepest);
  if (bytes.GetRelease() >= kR21) bytes.Skip(1);
  Law law;
  law.kind = static_cast<LawKind>(bytes.Short());
  const LawShape shape = ReadLawShape(law.kind, bytes);
  law.numbers = bytes.List(shape.numbers);
  // The count is held against the remaining bytes, at least one for each part, before resize
  // allocates.
  law.parts.resize(bytes.Fitting(shape.parts, 1));
  for (Law& part : law.parts) part = ReadNestedLaw(bytes, depth + 1);
  return law;
}

// An integer, and three more unless it is 0.
void SkipLawGroup(RecordCursor& bytes) {
  std::array<std::int32_t, 3> unused;
  if (bytes.Integer() != 0) bytes.Fill(unused);
}

// Before V5R19 only the length of the payload tells whether the group is there.
template <typename Data>
std::unique_ptr<Data> ReadValueLawHead(RecordCursor& bytes, std::size_t lengthWithoutGroup) {
  // Has to be taken before the first read, as Remaining() shrinks with each one. The fields up to
  // secondInteger take 24 bytes; the callers add 16 or 24 for what follows.
  const bool hasGroup = bytes.Remaining() != lengthWithoutGroup;
  auto law = std::make_unique<Data>();
  bytes.Fill(law->header, law->pair, law->secondInteger);
  if (bytes.GetRelease() >= kR19) {
    SkipLawGroup(bytes);
  } else if (hasGroup) {
    bytes.Skip(16);
  }
  return law;
}

}  // namespace

Law ReadLaw(RecordCursor& bytes) { return ReadNestedLaw(bytes, 1); }

DecodedRecord DecodeTwoValueLawRecord(RecordCursor& bytes) {
  auto law = ReadValueLawHead<TwoValueLawData>(bytes, 40);
  // The closing pair may be absent and then stays 0, 0.
  if (bytes.Remaining() >= sizeof law->closingPair) bytes.Fill(law->closingPair);
  return law;
}

DecodedRecord DecodeLinearLawRecord(RecordCursor& bytes) {
  auto law = ReadValueLawHead<LinearLawData>(bytes, 48);
  bytes.Fill(law->startValue, law->endValue, law->thirdValue);
  return law;
}

DecodedRecord DecodeFunctionLawRecord(RecordCursor& bytes) {
  auto law = std::make_unique<FunctionLawData>();
  law->values = bytes.List(bytes.Integer());
  bytes.Fill(law->secondInteger);
  if (bytes.GetRelease() >= kR19) SkipLawGroup(bytes);
  law->law = ReadLaw(bytes);
  // Stands behind the whole tree, so it can be found only once the law has been read to its end.
  bytes.Fill(law->closingValue);
  return law;
}

}  // namespace norvlumo
