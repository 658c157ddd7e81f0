// Makes a shell of the drafts of its faces: vertices, edges, loops, faces, and the shell itself.
#pragma once

#include <span>
#include <vector>

#include "norvlumo/entities/topology/vertex_fans.h"
#include "norvlumo/part/geometry/brep_records.h"

class CCatV5Part;

namespace norvlumo {

struct AssembledShell {
  int id = 0;  // or the code of what failed
  // With codes::kNotAVertex: a loop uses an edge curve twice, or else the vertices of an edge do not work
  // out. And the edge curves at one of that curve's vertices, if it has any.
  bool hasSeam = false;
  std::vector<int> curvesAtFault = {};
};

enum class AssemblyPass { kFirst, kSecond };

// One pass. When it fails, all that it made is removed again.
AssembledShell AssembleShell(CCatV5Part& part, std::span<const ShellFace> faces, ShellKind kind,
                             AssemblyPass pass);

struct BuiltShell {
  int id;               // or the code of what failed
  int firstPassResult;  // the journal has this one
};

// The shell of a host's faces, by their numbers: a first pass, a second one where the vertices of the first
// do not work out, and a split where they cannot. After any other failure the build is rolled back.
BuiltShell BuildShell(CCatV5Part& part, std::span<const int> faces, const bool* orientations, ShellKind kind);

}  // namespace norvlumo
