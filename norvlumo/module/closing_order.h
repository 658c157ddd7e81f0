// In which order the session closes its products. Each links to the files of its components as they are
// when it is written.
#pragma once

#include <vector>

namespace norvlumo {

// Their ids, the highest first, but each product after those that it contains at any level. Nothing for fewer
// than two.
std::vector<int> OrderProducts();

}  // namespace norvlumo
