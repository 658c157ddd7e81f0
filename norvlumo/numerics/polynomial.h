// Polynomials as their coefficients of ascending powers: arithmetic, and their values on an interval.
#pragma once

#include <span>
#include <vector>

#include "norvlumo/numerics/vector.h"

namespace norvlumo::numerics {

using Polynomial = std::vector<double>;
using Coefficients = std::span<const double>;

double EvalPolynomial(Coefficients c, double x);
double EvalRationalPolynomial(Coefficients numerator, Coefficients denominator, double x);

Polynomial PolynomialDerivative(Coefficients c);
Polynomial PolynomialAdd(Coefficients a, Coefficients b);
Polynomial PolynomialSubtract(Coefficients a, Coefficients b);
Polynomial PolynomialMultiply(Coefficients a, Coefficients b);

// The parameters strictly inside the interval at which the derivative changes its sign, ascending. One at
// which it only touches zero may be listed too.
std::vector<double> PolynomialCriticalPoints(Coefficients c, const Range& interval);
std::vector<double> RationalPolynomialCriticalPoints(Coefficients numerator, Coefficients denominator,
                                                     const Range& interval);

// The least and the greatest value on the interval. The denominator has no root there.
Range PolynomialRange(Coefficients c, const Range& interval);
Range RationalPolynomialRange(Coefficients numerator, Coefficients denominator, const Range& interval);

}  // namespace norvlumo::numerics
