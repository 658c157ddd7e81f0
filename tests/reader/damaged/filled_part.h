// A part with some of everything that the library writes.
#pragma once

#include <string>

namespace norvlumo::testing {

// Bodies, points, lines, layers, filters, parameters, views, selection sets, publications, properties and a
// preview. Throws when the library refuses any of it.
void WriteFilledPart(const std::string& path, int release);

}  // namespace norvlumo::testing
