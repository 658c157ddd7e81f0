// Small dense and banded systems of linear equations.
#pragma once

#include <cstddef>
#include <optional>
#include <vector>

namespace norvlumo::numerics {

class Matrix {
public:
  // Of zeros.
  Matrix(std::size_t rows, std::size_t columns) : rows_(rows), columns_(columns), values_(rows * columns) {}

  std::size_t Rows() const { return rows_; }
  std::size_t Columns() const { return columns_; }
  double& operator()(std::size_t row, std::size_t column) { return values_[row * columns_ + column]; }
  double operator()(std::size_t row, std::size_t column) const { return values_[row * columns_ + column]; }

private:
  std::size_t rows_;
  std::size_t columns_;
  std::vector<double> values_;
};

// The x of a x = b, with full pivoting. None for a pivot below 1e-40, or sizes that do not fit.
std::optional<Matrix> GaussJordanSolve(Matrix a, Matrix b);
std::optional<Matrix> InvertMatrix(const Matrix& a);

// Replaces a matrix by L, without its diagonal of ones, and U; there is no pivoting. With a bandwidth, a
// row holds the columns within bandwidth / 2 of the diagonal, which is in their middle. False for a pivot
// below 1e-9 that would divide, or sizes that do not fit.
bool FactorLU(Matrix& a, std::size_t bandwidth = 0);

}  // namespace norvlumo::numerics
