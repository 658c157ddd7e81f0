// Laws, functions of one parameter t in closed form, and the records that spirals and helices have as
// children.
#pragma once

#include <cstdint>
#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

// A kind that is not named here has neither numbers nor parts, and cannot be evaluated.
enum class LawKind : std::int16_t {
  kPolynomial = 1,    // numbers c0 … cn, origin: the sum of ck (t - origin)^k
  kCosine = 2,        // numbers A, p, w, m: A cos(w t - p) + m
  kQuotient = 3,      // parts g, h: g / h
  kCombination = 4,   // numbers a0 … an-1, c; parts g0 … gn-1: c + the sum of ai gi; n may be 0
  kPiecewise = 5,     // numbers b0 … bn; parts g0 … gn-1: gi(t - bi) up to bi+1; n may be 0
  kAtanCosine = 7,    // numbers A, B, w, p, m: A atan(B cos(w t + p)) + m
  kComposition = 11,  // parts F, G: F(G(t))
  kLinear = 12,       // numbers a, b: a + b t
};

// A decoded law has exactly the numbers and parts of its kind, and is nested no deeper than kDeepest.
struct Law {
  static constexpr int kDeepest = 64;

  LawKind kind{};
  std::vector<double> numbers;
  std::vector<Law> parts;
};
Law ReadLaw(RecordCursor& bytes);

struct TwoValueLawData final : EntityRecordData {
  std::int32_t header = 0;
  std::array<double, 2> pair{};
  std::int32_t secondInteger = 0;
  std::array<double, 2> closingPair{};
};

// The radius or the angle of a spiral.
struct LinearLawData final : EntityRecordData {
  std::int32_t header = 0;
  std::array<double, 2> pair{};
  std::int32_t secondInteger = 0;
  double startValue = 0;
  double endValue = 0;
  double thirdValue = 0;
};

struct FunctionLawData final : EntityRecordData {
  std::vector<double> values;
  std::int32_t secondInteger = 0;
  Law law;
  double closingValue = 0;
};

DecodedRecord DecodeTwoValueLawRecord(RecordCursor& bytes);
DecodedRecord DecodeLinearLawRecord(RecordCursor& bytes);
DecodedRecord DecodeFunctionLawRecord(RecordCursor& bytes);

}  // namespace norvlumo
