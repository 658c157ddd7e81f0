// Which version of each algorithm a feature was computed with. The modeller is one of them; the geometry
// itself names its level, too.
#pragma once

#include <string>

#include "norvlumo/format/release.h"

namespace norvlumo {

enum class ComputedFeature { kSketch, kAxisSystem, kCell };

// The value of the attribute "_AlgorithmConfiguration", hex.
std::string AlgorithmConfiguration(ComputedFeature feature, Release release);

}  // namespace norvlumo
