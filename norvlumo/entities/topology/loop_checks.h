// What can be seen of a shell's faces before its vertices are looked for.
#pragma once

#include <span>
#include <vector>

#include "norvlumo/entities/topology/vertex_fans.h"

class CCatV5Part;

namespace norvlumo {

// Takes the edges without length, as other kernels keep them at poles, out of the loops, with what was said
// of them. One stays in all its loops if any of these is open, would keep fewer than two, or would no longer
// close as well.
void LeaveOutPoles(const CCatV5Part& part, std::vector<ShellFace>& faces);

// 0, or the code of what no loop can do without: both points of its edge curves, pcurves that leave no doubt
// about these, and two edges.
int CheckLoops(const CCatV5Part& part, std::span<const ShellFace> faces);

// Takes out the faces with a loop that does not close on its surface. Gives their numbers.
std::vector<int> TakeOpenFaces(const CCatV5Part& part, std::vector<ShellFace>& faces);

// The edge curves that do not join two faces, as all of a solid do: it has other than two, or both run it the
// same way, since a loop of one runs the wrong way round. A loop that uses one twice is another fault.
std::vector<int> FindBorders(std::span<const ShellFace> faces);

// The edge curves between two of the faces where these do not meet: one pcurve ends elsewhere than the other,
// or leaves it on its way.
std::vector<int> FindClefts(const CCatV5Part& part, std::span<const ShellFace> faces);

}  // namespace norvlumo
