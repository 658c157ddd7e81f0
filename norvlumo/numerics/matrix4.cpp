/*
 * Builds, combines and applies 4 x 4 matrices of column vectors. The factories, the product, the
 * transpose and the inverse all fill a fresh matrix from a function of row and column, so an
 * operand may also be the target of the result. Points and vectors go through one homogeneous
 * product and differ in the weight they enter with: 1 picks up the translation, 0 leaves it out.
 */
#include "norvlumo/numerics/matrix4.h"

#include <algorithm>
#include <numeric>

#include "norvlumo/numerics/linear_solver.h"
#include "norvlumo/numerics/vector.h"

namespace {

// The identity, with its first rows replaced by element(row, column).
template <typename Element>
CKvMatrix4 MatrixOfElements(int rows, Element element) {
  // Starts as the identity, so with three rows given the last one stays 0 0 0 1.
  CKvMatrix4 matrix;
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < 4; ++column) matrix.Element(row, column) = element(row, column);
  }
  return matrix;
}

}  // namespace

CKvMatrix4 CKvMatrix4::FromColumns(const double* x, const double* y, const double* z, const double* origin) {
  const double* columns[] = {x, y, z, origin};
  return MatrixOfElements(3, [&](int r, int c) { return columns[c][r]; });
}

CKvMatrix4 CKvMatrix4::FromRows(const double* row0, const double* row1, const double* row2,
                                const double* translation) {
  const double* rows[] = {row0, row1, row2};
  return MatrixOfElements(3, [&](int r, int c) { return c < 3 ? rows[r][c] : translation[r]; });
}

CKvMatrix4 CKvMatrix4::FromValues(const double* values) {
  // Row by row, with the translation as the fourth value of each row: values 3, 7 and 11.
  return MatrixOfElements(3, [&](int r, int c) { return values[4 * r + c]; });
}

CKvMatrix4 CKvMatrix4::FromFloats(const float* values) {
  return MatrixOfElements(4, [&](int r, int c) { return values[4 * r + c]; });
}

// The result applies b first and then a, so Multiply puts the other matrix before this one in
// effect.
CKvMatrix4 CKvMatrix4::Product(const CKvMatrix4& a, const CKvMatrix4& b) {
  return MatrixOfElements(4, [&](int r, int c) {
    double sum = 0;
    for (int k = 0; k < 4; ++k) sum += a.Element(r, k) * b.Element(k, c);
    return sum;
  });
}

bool CKvMatrix4::IsEqual(const CKvMatrix4& other) const {
  double sum = 0;
  // The sum is absolute, not relative to the size of the elements. With a NaN in either matrix it
  // is never below the limit, and the two count as different.
  for (int i = 0; i < 16; ++i) sum += std::abs(Element(i / 4, i % 4) - other.Element(i / 4, i % 4));
  return sum < 1e-6;
}

// The order of the arguments matters: exchanging two rows or two columns changes the sign.
double CKvMatrix4::Minor2(int r1, int r2, int c1, int c2) const {
  return Element(r1, c1) * Element(r2, c2) - Element(r1, c2) * Element(r2, c1);
}

double CKvMatrix4::Minor3(int r1, int r2, int r3, int c1, int c2, int c3) const {
  return Element(r1, c1) * Minor2(r2, r3, c2, c3) - Element(r1, c2) * Minor2(r2, r3, c1, c3) +
         Element(r1, c3) * Minor2(r2, r3, c1, c2);
}

// Expanded along the first row, with alternating signs.
double CKvMatrix4::Determinant() const {
  return Element(0, 0) * Minor3(1, 2, 3, 1, 2, 3) - Element(0, 1) * Minor3(1, 2, 3, 0, 2, 3) +
         Element(0, 2) * Minor3(1, 2, 3, 0, 1, 3) - Element(0, 3) * Minor3(1, 2, 3, 0, 1, 2);
}

std::optional<CKvMatrix4> CKvMatrix4::Inverse() const {
  norvlumo::numerics::Matrix matrix(4, 4);
  // Copies a whole row at a time, which relies on Matrix storing its rows contiguously.
  for (std::size_t row = 0; row < 4; ++row) std::copy_n(elements_[row], 4, &matrix(row, 0));
  // Found through the namespace of its argument. It fails for a pivot below 1e-40, not for a
  // determinant near zero.
  const auto inverse = InvertMatrix(matrix);
  if (!inverse) return std::nullopt;
  return MatrixOfElements(
      4, [&](int r, int c) { return (*inverse)(static_cast<std::size_t>(r), static_cast<std::size_t>(c)); });
}

CKvMatrix4 CKvMatrix4::Transposed() const {
  return MatrixOfElements(4, [&](int r, int c) { return Element(c, r); });
}

void CKvMatrix4::TransformPoint(double* point) const {
  double image[] = {point[0], point[1], point[2], 1};
  TransformHomogeneous(image);
  // An image of 2 4 6 with weight 2 becomes 1 2 3. For a placement the weight is 1 and the
  // division changes nothing.
  Store(norvlumo::numerics::ToVec3(image) / (std::abs(image[3]) > 1e-8 ? image[3] : 1), point);
}

void CKvMatrix4::TransformVector(double* vector) const {
  double image[] = {vector[0], vector[1], vector[2], 0};
  TransformHomogeneous(image);
  std::copy_n(image, 3, vector);
}

// Applies the matrix itself, not its inverse transpose, so under unequal scales a surface normal
// does not stay perpendicular to its surface.
void CKvMatrix4::TransformDirection(double* direction) const {
  TransformVector(direction);
  const auto image = norvlumo::numerics::ToVec3(direction);
  // A shorter image stays as TransformVector left it, not at its old value.
  if (Length(image) >= 1e-8) Store(image / Length(image), direction);
}

void CKvMatrix4::TransformHomogeneous(double* vector) const {
  // Each row needs all four given values, while the loop already overwrites them.
  const double given[] = {vector[0], vector[1], vector[2], vector[3]};
  for (int row = 0; row < 4; ++row) vector[row] = std::inner_product(given, given + 4, elements_[row], 0.0);
}

// Adds the last column only; the axes and the weight have no part in it.
void CKvMatrix4::Translate(double* point) const {
  for (int row = 0; row < 3; ++row) point[row] += Element(row, 3);
}
