// Surfaces that the reader hands out, and the curves on them, as the writer takes them.
#pragma once

#include <norvlumo/norvlumo.h>

#include <stdexcept>
#include <string>

#include "../body_faces.h"
#include "cubic_spline.h"

// Negative results are codes of failures; all others are ids.
inline int Check(int result, const char* what) {
  if (result < 0) throw std::runtime_error(std::string(what) + " gives " + std::to_string(result));
  return result;
}

inline KvWVector ToVector(const double* values) { return {values[0], values[1], values[2]}; }

struct SurfaceCopy {
  int id;
  // The writer's u is uScale * (u + uShift).
  double uScale = 1, vScale = 1, uShift = 0;
};

struct CurveCopy {
  int id;
  KvWLimit ends;  // its parameters at the start and at the end of the edge
};

// As a datum plane it stands in the tree.
int CopyPlane(const CKvPlane& plane, CKvWPlanarSurface& copy, bool isDatum, const char* name);
SurfaceCopy CopySurface(const Face& face);
CurveCopy CopyCurve(const EdgeUse& use, const Face& face, const SurfaceCopy& surface);
