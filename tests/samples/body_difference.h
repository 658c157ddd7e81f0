// Holds the copy of a solid against the original.
#pragma once

#include <string>

#include "examples/body_faces.h"

namespace norvlumo::testing {

// The first way in which a copy differs in its faces, loops, edges or vertices; empty if there is none.
// Surfaces and curves may be splines in the copy.
std::string DifferenceOf(const BodyFaces& original, const BodyFaces& copy);

}  // namespace norvlumo::testing
