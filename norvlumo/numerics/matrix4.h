// A 4 x 4 matrix that maps column vectors. As a placement, its columns are the images of the three axes
// and of the origin, and its last row is 0 0 0 1. Points and vectors are three doubles.
#pragma once

#include <optional>

#include "norvlumo/api/export.h"

class NORVLUMO_API CKvMatrix4 {
public:
  // The identity.
  CKvMatrix4() = default;
  static CKvMatrix4 FromColumns(const double* x, const double* y, const double* z, const double* origin);
  static CKvMatrix4 FromRows(const double* row0, const double* row1, const double* row2,
                             const double* translation);
  // The first three rows: twelve values.
  static CKvMatrix4 FromValues(const double* values);
  // All four rows: sixteen values.
  static CKvMatrix4 FromFloats(const float* values);
  static CKvMatrix4 Product(const CKvMatrix4& a, const CKvMatrix4& b);

  void SetIdentity() { *this = CKvMatrix4(); }
  double& Element(int row, int column) { return elements_[row][column]; }
  double Element(int row, int column) const { return elements_[row][column]; }

  // From the right.
  void Multiply(const CKvMatrix4& other) { *this = Product(*this, other); }
  // The differences of all elements sum to less than 1e-6.
  bool IsEqual(const CKvMatrix4& other) const;
  bool IsNotEqual(const CKvMatrix4& other) const { return !IsEqual(other); }
  double Minor2(int r1, int r2, int c1, int c2) const;
  double Minor3(int r1, int r2, int r3, int c1, int c2, int c3) const;
  double Determinant() const;
  bool IsMirror() const { return Determinant() < 0; }
  // None for a singular matrix.
  std::optional<CKvMatrix4> Inverse() const;
  CKvMatrix4 Transposed() const;

  // These work in place. A point is divided by its weight, unless that is within 1e-8 of 0.
  void TransformPoint(double* point) const;
  void TransformVector(double* vector) const;
  // To unit length, unless the image is shorter than 1e-8.
  void TransformDirection(double* direction) const;
  // Four doubles.
  void TransformHomogeneous(double* vector) const;
  void Translate(double* point) const;

private:
  double elements_[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};
};
