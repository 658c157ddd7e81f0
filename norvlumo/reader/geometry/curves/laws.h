// The values of laws. A law fails where it, or a part that counts, is of a kind without a formula, is
// piecewise without pieces, or a polynomial of a degree above 31.
#pragma once

#include <optional>

#include "norvlumo/numerics/derivatives.h"
#include "norvlumo/reader/brep/records/law_records.h"
#include "norvlumo/reader/geometry/evaluation.h"

namespace norvlumo {

inline constexpr std::size_t kMostLawCoefficients = 32;
// A term of a sum with a smaller factor does not count.
inline constexpr double kLeastLawFactor = 1e-10;

// Fills the orders of `out`. After its last breakpoint a piecewise law goes on if the mode extends.
bool EvalLawDerivatives(const Law& law, double t, CurveSide side, EvalMode mode,
                        numerics::Derivatives<double>& out);

// Holds all values that Eval gives on the interval; as a rule it is wider by no more than 1e-10 of their
// size.
std::optional<numerics::Range> LawRange(const Law& law, const numerics::Range& interval);

}  // namespace norvlumo
