// The compressed form of a surface's control points. The first row and the first column are stored plainly;
// every other coordinate is predicted from three neighbours, and a stream of bits corrects the pattern of
// that double. The prediction truncates in a way of its own, which must be followed to the bit.
#pragma once

#include <cstddef>
#include <vector>

#include "norvlumo/reader/brep/records/record_values.h"

namespace norvlumo {

// a - b + c.
double PredictParallelogram(double a, double b, double c);
// Row by row, x, y and z of each point.
std::vector<double> ReadCompressedNet(RecordCursor& bytes, std::size_t rows, std::size_t columns);

}  // namespace norvlumo
