// Gives surfaces and edge curves that the reader hands out to the writer, through the exported interface and
// in session mode. Nothing is approximated.
#pragma once

#include <stdexcept>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"

namespace norvlumo::testing {

// The writer has refused a call.
struct Refusal : std::runtime_error {
  using std::runtime_error::runtime_error;
};
int Accepted(int result, const char* what);

struct SurfaceCopy {
  // The writer's parameters for those that the reader evaluates.
  KvWLimit Point(const double* uv) const { return {uScale * (uv[0] + uShift), vScale * uv[1]}; }
  KvWLimit Vector(const double* uv) const { return {uScale * uv[0], vScale * uv[1]}; }

  int id = 0;
  double uScale = 1, vScale = 1, uShift = 0;
};

struct PcurveCopy {
  int id = 0;
  KvWLimit limits;  // at the start and at the end of the edge
};

bool WriterHasSurface(std::int32_t recordType);
bool WriterHasEdgeCurve(std::int32_t recordType);

SurfaceCopy CopySurface(const CKvSurface& surface);
// The piece between two parameters, in either order.
PcurveCopy CopyPcurve(const CKvEdge& curve, double start, double end, const SurfaceCopy& surface);

}  // namespace norvlumo::testing
