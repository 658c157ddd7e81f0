/*
 * Solves small systems by Gauss-Jordan elimination and factors matrices in place into L and U.
 * Each step of the solver picks a pivot, copies its column and applies the same row operations to
 * both sides, until the left one is the identity and the right one the solution. An inverse is the
 * solution for the identity.
 */
#include "norvlumo/numerics/linear_solver.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace norvlumo::numerics {
namespace {

// Row and column of the largest element outside the rows and columns that are done; the last of equals.
std::pair<std::size_t, std::size_t> FindPivot(const Matrix& a, const std::vector<bool>& done) {
  std::pair<std::size_t, std::size_t> pivot;
  double largest = 0;
  for (std::size_t row = 0; row < a.Rows(); ++row) {
    for (std::size_t column = 0; column < a.Rows(); ++column) {
      // One flag serves for a row and a column, since a used pivot row has been swapped to the
      // index of its column.
      if (done[row] || done[column] || std::abs(a(row, column)) < largest) continue;
      largest = std::abs(a(row, column));
      pivot = {row, column};
    }
  }
  return pivot;
}

// Moves `row` to `diagonal`, and does to `m` what clears the column whose elements are `factors`.
void Eliminate(Matrix& m, std::size_t row, std::size_t diagonal, const std::vector<double>& factors) {
  for (std::size_t column = 0; column < m.Columns(); ++column) {
    std::swap(m(row, column), m(diagonal, column));
    const double value = m(diagonal, column) /= factors[diagonal];
    for (std::size_t other = 0; other < m.Rows(); ++other) {
      if (other != diagonal) m(other, column) -= factors[other] * value;
    }
  }
}

}  // namespace

std::optional<Matrix> GaussJordanSolve(Matrix a, Matrix b) {
  const std::size_t size = a.Rows();
  if (a.Columns() != size || b.Rows() != size) return std::nullopt;
  std::vector<bool> done(size);
  std::vector<double> factors(size);
  for (std::size_t step = 0; step < size; ++step) {
    const auto [row, column] = FindPivot(a, done);
    // Written so that a NaN pivot fails too.
    if (!(std::abs(a(row, column)) >= 1e-40)) return std::nullopt;
    done[column] = true;
    // Eliminate overwrites this column of a while b still needs it, hence the copy. Its elements
    // are then swapped as the rows will be.
    for (std::size_t i = 0; i < size; ++i) factors[i] = a(i, column);
    std::swap(factors[row], factors[column]);
    Eliminate(a, row, column, factors);
    Eliminate(b, row, column, factors);
  }
  // The rows are already in the order of the unknowns. For a = {{0, 2}, {4, 0}} and b = {2, 8},
  // pivot 4 swaps the rows and makes b {2, 2}; pivot 2 then gives {2, 1}.
  return b;
}

std::optional<Matrix> InvertMatrix(const Matrix& a) {
  Matrix identity(a.Rows(), a.Rows());
  for (std::size_t i = 0; i < a.Rows(); ++i) identity(i, i) = 1;
  return GaussJordanSolve(a, std::move(identity));
}

bool FactorLU(Matrix& a, std::size_t bandwidth) {
  const std::size_t size = a.Rows();
  const std::size_t reach = bandwidth == 0 ? size : bandwidth / 2;
  if (bandwidth == 0 ? a.Columns() != size : a.Columns() <= 2 * reach) return false;
  const auto at = [&](std::size_t i, std::size_t j) -> double& {
    // A bandwidth of 3 gives a reach of 1: the diagonal is in column 1, and element (2, 1) in
    // column 0 of row 2.
    return a(i, bandwidth == 0 ? j : j + reach - i);
  };
  for (std::size_t k = 0; k < size; ++k) {
    const std::size_t end = std::min(size, k + reach + 1);
    for (std::size_t i = k + 1; i < end; ++i) {
      // The last pivot has no row below it and is not tested. On false the matrix stays partly
      // factored.
      if (std::abs(at(k, k)) < 1e-9) return false;
      at(i, k) /= at(k, k);
      for (std::size_t j = k + 1; j < end; ++j) at(i, j) -= at(i, k) * at(k, j);
    }
  }
  return true;
}

}  // namespace norvlumo::numerics
