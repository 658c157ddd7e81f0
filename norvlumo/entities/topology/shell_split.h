// What becomes of faces that make no shell. Those around the vertex at fault are made again, each with edge
// curves of its own, as a sheet "IsolatedFace_..."; the others become the sheet "MajorShell_...", unless they
// have to be split in turn. A face whose own loops are open becomes nothing.
#pragma once

#include <vector>

#include "norvlumo/entities/topology/shell_assembly.h"

namespace norvlumo {

// For a pass that named the curves at fault, or after the open faces were taken out. The part's error details
// list these, and the faces that were set apart.
void SplitShellIntoBodies(CCatV5Part& part, std::vector<ShellFace> faces, AssembledShell failure,
                          bool isSolid, const std::vector<int>& openFaces);

}  // namespace norvlumo
