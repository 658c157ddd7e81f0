// The volume of a solid, from the faces that the reader hands out.
#pragma once

#include "body_faces.h"

// In cubic millimetres, to a part in 10,000. Negative for a solid that is inside out, NaN where a face cannot
// be evaluated that well.
double VolumeOf(const BodyFaces& solid);
