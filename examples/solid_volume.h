// The volume of a solid, from the faces that the reader hands out.
#pragma once

#include "body_faces.h"

// What is sought, as a share of the volume.
inline constexpr double kVolumePrecision = 1e-4;

// In cubic millimetres. Negative for a solid that is inside out, NaN where a face cannot be evaluated. The
// error, which may be null, takes about how far off the volume is: more than sought for the thinnest solids.
double VolumeOf(const BodyFaces& solid, double* error = nullptr);
