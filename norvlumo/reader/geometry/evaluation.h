// What the evaluations of curves and surfaces have in common. Lengths are millimetres, angles radians. A
// point or vector is three doubles, one in the parameters of a surface two.
#pragma once

#include <cstdint>

#include "norvlumo/numerics/derivatives.h"
#include "norvlumo/numerics/knot_search.h"
#include "norvlumo/reader/core/base/missing_values.h"

// At a knot or breakpoint: kAny, kLeft for the piece that ends there, kRight for the one that starts there.
using CurveSide = norvlumo::numerics::Side;

// The same in both parameters of a surface; low is the piece that ends at the knot.
enum class Quadrant : std::int32_t { kAny, kLowLow, kHighLow, kLowHigh, kHighHigh };

enum class EvalKey : std::int32_t {
  kNone,
  kOrderLimit,       // EvalDerivatives takes orders up to 31 in place of 3
  kThirdDerivative,  // the last output of Eval has room for the third derivatives
  kFillet,           // a fillet whose angle vanishes keeps its straight section
};

// What evaluations answer.
enum EvalStatus : std::int32_t {
  kEvalFailed = 0,  // the record is missing or unusable, or the point is not finite
  kEvalDone = 1,
  kEvalNoBasis = 4,  // EvalDerivatives only: the curve or surface that this one is made from is missing
  kEvalBadOrder = 27,
  kEvalOrderTooHigh = 28,
};

namespace norvlumo {

// Half the range of a parameter that has no bounds.
inline constexpr double kUnboundedParameter = 1e7;

// A parameter as a function of another.
using ParameterDerivatives = numerics::Derivatives<double>;

// Under a linear conversion(value, isIncrement).
template <typename Conversion>
ParameterDerivatives ConvertLinearly(const ParameterDerivatives& parameter, Conversion conversion) {
  return Tabulate(parameter.GetOrders(), [&](int k, int) { return conversion(parameter[k], k > 0); });
}

// How an evaluation was asked for. It holds for all curves and surfaces below the one that was asked.
struct EvalMode {
  bool extends = false;           // Eval, which continues most end pieces where EvalDerivatives stops
  bool straightSections = false;  // EvalKey::kFillet
  bool probing = false;           // looks for a normal, so that no offset below starts a search of its own
};

inline EvalMode ModeOfEval(EvalKey key = EvalKey::kNone) { return {true, key == EvalKey::kFillet}; }
inline EvalMode ModeOfDerivatives(EvalKey key) { return {false, key == EvalKey::kFillet}; }

inline EvalStatus CheckOrder(std::int32_t order, EvalKey key) {
  if (order < 0) return kEvalBadOrder;
  return order > (key == EvalKey::kOrderLimit ? 31 : 3) ? kEvalOrderTooHigh : kEvalDone;
}

inline CurveSide SideInU(Quadrant quadrant) {
  if (quadrant == Quadrant::kAny) return CurveSide::kAny;
  return quadrant == Quadrant::kLowLow || quadrant == Quadrant::kLowHigh ? CurveSide::kLeft
                                                                         : CurveSide::kRight;
}
inline CurveSide SideInV(Quadrant quadrant) {
  if (quadrant == Quadrant::kAny) return CurveSide::kAny;
  return quadrant == Quadrant::kLowLow || quadrant == Quadrant::kHighLow ? CurveSide::kLeft
                                                                         : CurveSide::kRight;
}

}  // namespace norvlumo
