// Journal entries of the segments that a composite curve is made of, written before that of the curve itself.
// Limits of circles and ellipses are the parameters that the segment keeps, not its angles.
#pragma once

#include "norvlumo/api/values/geometry.h"

class CCatiaV5File;

namespace norvlumo {

void JournalLineSegment(CCatiaV5File& document, const KvWVector& start, const KvWVector& end);
void JournalCircleSegment(CCatiaV5File& document, const KvWVector& center, const KvWVector& uVector,
                          const KvWVector& vVector, double radius, const KvWLimit& limits);
void JournalEllipseSegment(CCatiaV5File& document, const KvWVector& center, const KvWVector& uVector,
                           const KvWVector& vVector, double majorRadius, double minorRadius,
                           const KvWLimit& limits);
void JournalBSplineSegment(CCatiaV5File& document, int degree, int knotCount, const double* knots,
                           const int* multiplicities, int controlPointCount, const KvWVector* controlPoints,
                           const double* weights);

}  // namespace norvlumo
