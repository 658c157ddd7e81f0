// All roots of a polynomial, given by its coefficients of ascending powers. A multiple root is listed as
// often as it counts; the roots ascend by their real parts.
#pragma once

#include <complex>
#include <span>
#include <vector>

namespace norvlumo::numerics {

using Complex = std::complex<double>;

// Leading zeros lower the degree. A constant has no roots.
std::vector<Complex> FindPolynomialRootsComplex(std::span<const Complex> coefficients);

// Leading coefficients below 1e-14 of the largest lower the degree; without one of 1e-15 there are no
// roots. A simple real root has the imaginary part 0.
std::vector<Complex> SolvePolynomial(std::span<const double> coefficients);
// The same, with the last root repeated for each degree that was dropped.
std::vector<Complex> SolvePolynomialScaled(std::span<const double> coefficients);

}  // namespace norvlumo::numerics
