// Just enough of a STEP file to compare its one solid, in millimetres, with that of a part.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "norvlumo/numerics/vector.h"

namespace norvlumo::testing {

struct StepSolid {
  std::vector<numerics::Vec3> vertices;
  std::size_t edgeCount = 0;
  // The entity name of each face's surface, by the vertices of the face as NearestVertex numbers them.
  std::multimap<std::set<std::size_t>, std::string> faces;

  // Of vertices in one place always the first.
  std::size_t NearestVertex(const numerics::Vec3& point) const;
};

StepSolid ReadStepSolid(const std::string& path);

}  // namespace norvlumo::testing
