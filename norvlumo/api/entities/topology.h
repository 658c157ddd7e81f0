// The topology of sheets and solids. A host builds it from the bottom up, and passes on the ids that it gets:
//
//   surfaces > pcurves > edge curves, each with a point at its start and one at its end
//     > loops > faces > shells > a sheet body
//                              > volumes > lumps > a solid body
//
// This is the new method, in which the shell finds its vertices and edges by itself. For that, seen from
// outside, an outer loop runs counter-clockwise and those of holes clockwise: the face lies to the left. A
// face's orientation is true where the surface's normal points out of the matter, and false where it points
// inwards; its orientation in the shell of a solid is always the opposite. For a sheet, take the matter to
// lie on one side of all its faces.
// The orientations of faces, and which loops are outer, are taken as they are told. Those in a solid's shell
// are mended where only some are wrong. Where either all are the same as the faces' or all loops run the
// other way, the shell is inside out: the reader's faces enclose a negative volume, and a cavity adds to that
// of its solid.
//
// An edge has two faces at most, that of a solid has exactly two, and an edge curve has a pcurve for each. So
// a surface that closes on itself takes two faces, a closed edge two halves, and a loop two edges at least.
// Where four faces meet, two edges lie in one place, and each joins two faces which run it in opposite ways.
// A pole needs no edge. Points within 0.001 mm are one to V5: a shell leaves out the edges that lie within as
// much, with all that was said of them, unless a loop would keep fewer than two or no longer close as well.
//
// In the old method, in session mode only, the host also makes vertices and edges, and uses the overloads
// that take them. It holds from the first vertex to the next body.
//
// Attributes go to the face or edge curve that was made last, whatever handle receives them: they follow its
// creation at once, before the next loop or point on an edge curve (else -5081, for edge curves -5082). But
// in session mode a new handle, which has created nothing, gives -1. In the old method only colours are
// taken.
//
// A body ends the loops and faces that no shell has taken. The codes -5040 to -5050 say that an id names
// something else than it should, -5070 to -5077 that a list is too short.
#pragma once

#include "norvlumo/api/entities/entity.h"

// The curve of an edge: one pcurve at the border of a sheet, else one on each of its two faces. Both lead
// from its start to its end, but between these they may run unlike each other: a circle as a rational
// B-spline does not run like the line beside it on a cylinder. Two that lie apart make no edge of a shell.
class NORVLUMO_API CKvWEdgeCurve : public CKvWCurve {
public:
  // The limits are the parameters of its start and its end on each pcurve, and may fall. The gap is the
  // greatest distance between the pcurves; where it is 0 the library measures it. The tolerance goes to the
  // journal only. -5073 for more than two pcurves.
  // Another one of the same pcurves and stretches is taken: to loops both are one edge, with what is said of
  // either.
  int CreateEntity(int pcurveCount, const int* pcurves, const KvWLimit& firstLimits,
                   const KvWLimit& secondLimits, double gap, double tolerance);

  int AddToSelectionSet(const int& set);
  int SetPublication(const char* name);  // where two faces meet in two edges, the name stands for both
  using CKvWEntity::SetAnnotation;
};

// The point at the start (0) or the end (1) of an edge curve that was made since the last body or axis
// system.
class NORVLUMO_API CKvWPOEC : public CKvWCurve {
public:
  int CreateEntity(int edgeCurve, KvWParamType end);
};

// Old method: where two or more points on edge curves meet.
class NORVLUMO_API CKvWVertex : public CKvWTopol {
public:
  int CreateEntity(int pointCount, const int* points);
};

// Old method: from the vertex at the curve's start to that at its end.
class NORVLUMO_API CKvWEdge : public CKvWTopol {
public:
  int CreateEntity(int edgeCurve, int startVertex, int endVertex);
};

class NORVLUMO_API CKvWLoop : public CKvWTopol {
public:
  // Gives a number. A face has one outer loop. An orientation is true where the loop runs from the start of
  // the pcurve's edge curve to its end. That is the first which was made of the pcurve: who writes a solid,
  // and sheets over the same pcurves, makes the solid first, from its edge curves to its body, or the names
  // of its edges land on the sheets. Two solids with a common wall take pcurves of their own there.
  // -1 for a pcurve without an edge curve. -5044 for one whose edge curves have several stretches of it,
  // which the shell can also find: two half circles are two pcurves here. -5044 also where some are a
  // neighbour's: they lie on several surfaces, though their edges have others that lie on one. Equal planes
  // count as one.
  int CreateEntity(int pcurveCount, const int* pcurves, bool isOuter, const bool* orientations);
  // Old method. An edge's orientation is true where the loop runs from the edge's start to its end, a
  // pcurve's where the loop runs with its rising parameter, the loop's is that of its face. Those of faces
  // and shells are as in the new method, but none is mended. Several edges can have stretches of one pcurve.
  int CreateEntity(int edgeCount, const int* pcurves, const int* edges, int surface, bool orientation,
                   bool isOuter, const bool* edgeOrientations, const bool* pcurveOrientations);
};

class NORVLUMO_API CKvWFace : public CKvWTopol {
public:
  // Gives a number. The surface is that of the first pcurve. -5046 for a loop that is listed twice.
  int CreateEntity(int loopCount, const int* loops, bool orientation);
  // Old method.
  int CreateEntity(int surface, int loopCount, const int* loops, bool orientation);

  // Of colours and transparencies the first stays.
  int SetColor(const KvWColor& color);
  int SetTransparency(const int& transparency);  // 0, opaque, to 255
  int AddToSelectionSet(const int& set);
  int SetPublication(const char* name);
  using CKvWEntity::SetAnnotation;
};

class NORVLUMO_API CKvWShell : public CKvWTopol {
public:
  // Takes each of the faces, which no other shell can have. A solid shell is closed; a cavity lies inside
  // another. The outside of a cavity is its hollow: there its normals point, and from there its loops are
  // seen.
  //
  // Where a loop uses an edge curve twice, an edge of a solid has other than two faces or two that run it the
  // same way, the two pcurves of an edge lie apart, or the faces do not meet in vertices, the result is -5043
  // and they have become sheets: "IsolatedFace_..." for each at the fault, "MajorShell_..." for the others. A
  // face with an open loop gives -5043, too, but becomes no sheet.
  // A loop is open where a pcurve ends farther from the start of the next than 0.1, the host's greatest gap
  // and a thousandth of the loop's size together. Pcurves lie apart where one leaves the other, at an end or
  // on its way, by more than 0.1, the edge's gap as the host told it, and 0.002 of the shell's size together.
  //
  // After any other failure all that was made since the last shell or body is gone, from the surfaces on. A
  // host that gives a solid up half-way asks for a shell of no faces, which does the same. -5072 for a loop
  // of one edge. Below V5R20 a body has at most 65,535 faces, a sheet as many faces and borders (-11000).
  int CreateEntity(int faceCount, const int* faces, const bool* orientations, bool solid, bool cavity);
  // Old method.
  int CreateEntity(int faceCount, const int* faces, const bool* orientations);

  // The numbers of the faces that the last -5043 set apart or left out; the part owns them until the next. -1
  // and null when there was none.
  int GetLastErrDetails(KvWShellErrDetails*& details);
};

// An outer shell and its cavities. An open shell makes no volume (-5040), but still a sheet.
// A shell can stand in several bodies, such as a solid and a sheet of its skin, and so can volumes and lumps,
// but once in each (else -5040, for solids -5041). Each solid and sheet gets the colours and transparencies
// of the faces; all else that was said of faces and edges goes to the first of them. A volume takes nothing:
// after it the names are free, and the next solid or sheet takes those that still are.
class NORVLUMO_API CKvWVolume : public CKvWTopol {
public:
  int CreateEntity(int shellCount, const int* shells);
};

class NORVLUMO_API CKvWLump : public CKvWTopol {
public:
  int CreateEntity(int volume);
};
