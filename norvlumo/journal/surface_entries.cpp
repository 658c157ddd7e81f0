// Journal entries of surfaces, and of the topology that is built on them.
#include <numbers>

#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/journal/shape_blocks.h"
#include "norvlumo/session/vectors.h"

using norvlumo::EntryText;
using norvlumo::List;
using norvlumo::NameElement;
using norvlumo::Scaled;

// Turns the arguments of surface and topology calls into journal entries. Each method builds an
// EntryText, tag by tag in a fixed order, and hands it with a class name and an id to the
// document's WriteJournalEntity; nothing is kept between calls. The analytic surfaces and the body
// also pass a name element, the other entries an empty one. Topology entries refer to the level
// below by number: a body lists lumps, a lump holds a volume, a volume lists shells, then come
// faces, loops and curves. Some values are converted on the way, so an entry doesn't always repeat
// its arguments.
void CLogFile::PlanarSurface(const KvWVector& origin, const KvWVector& uVector, const KvWVector& vVector,
                             double uValue, double vValue, const KvWLimit& uLimits, const KvWLimit& vLimits,
                             bool datumPlane, const char* name, int id, Document document) {
  // Both limits go in as whole KvWLimit values, one element for each direction, while uValue and
  // vValue are separate elements. The datum plane flag takes the SA tag, which the other analytic
  // surfaces use for standAlone.
  document.WriteJournalEntity("CKvWPlanarSurface", id, NameElement(name),
                              EntryText()
                                  .Element("Org", origin)
                                  .Element("uvec", uVector)
                                  .Element("vvec", vVector)
                                  .Element("usl", uValue)
                                  .Element("vsl", vValue)
                                  .Element("umx", uLimits)
                                  .Element("vmx", vLimits)
                                  .Element("SA", datumPlane));
}

// Only a cylinder writes its angles as arc lengths.
void CLogFile::CylindricalSurface(const KvWPlane& plane, double radius, double startSweepAngle,
                                  double endSweepAngle, double startLength, double endLength, bool standAlone,
                                  const char* name, int id, Document document) {
  // The angles are in radians, since arc length is radius times angle: radius 10 with a sweep from
  // 0 to pi/2 writes StAn 0 and EdAn 15.708. The plane's three vectors sit in a PLN block of their
  // own. SA comes before the two lengths here, whereas the cone writes it last.
  document.WriteJournalEntity("CKvWCylindricalSurface", id, NameElement(name),
                              EntryText()
                                  .Open("PLN")
                                  .Element("Org", plane.origin)
                                  .Element("u", plane.uVector)
                                  .Element("v", plane.vVector)
                                  .Close("PLN")
                                  .Element("Rad", radius)
                                  .Element("StAn", radius * startSweepAngle)
                                  .Element("EdAn", radius * endSweepAngle)
                                  .Element("SA", standAlone)
                                  .Element("StLen", startLength)
                                  .Element("EdLen", endLength));
}

// Sweep angles are written as they come in, in contrast to the cylinder. The axes are also written
// without scaling. Six doubles follow one another in the signature, so swapping two of them at a
// call still compiles and only shows up in the journal.
void CLogFile::ConicalSurface(const KvWVector& origin, const KvWVector& xVector, const KvWVector& yVector,
                              const KvWVector& zVector, double slantAngle, double radius,
                              double startSweepAngle, double endSweepAngle, double startLength,
                              double endLength, bool standAlone, const char* name, int id,
                              Document document) {
  // CnAn is the complement of the slant angle, which must be in radians: a slant of pi/6 (0.5236)
  // is written as pi/3 (1.0472). Passing on the slant itself would be right only at pi/4, where
  // both angles are equal.
  document.WriteJournalEntity("CKvWConicalSurface", id, NameElement(name),
                              EntryText()
                                  .Element("Org", origin)
                                  .Element("x", xVector)
                                  .Element("y", yVector)
                                  .Element("z", zVector)
                                  .Element("CnAn", std::numbers::pi / 2 - slantAngle)
                                  .Element("Rad", radius)
                                  .Element("StAn", startSweepAngle)
                                  .Element("EdAn", endSweepAngle)
                                  .Element("StLen", startLength)
                                  .Element("EdLen", endLength)
                                  .Element("SA", standAlone));
}

// The axes of a sphere are as long as its radius.
void CLogFile::SphericalSurface(const KvWVector& center, const KvWVector& xVector, const KvWVector& yVector,
                                const KvWVector& zVector, double radius, double startSweepAngle,
                                double endSweepAngle, double startGeneratingAngle, double endGeneratingAngle,
                                bool standAlone, const char* name, int id, Document document) {
  // The scaling gives the stated length only when the caller passes unit vectors: with radius 5,
  // the x axis (1, 0, 0) is written as (5, 0, 0). The centre is a position and stays unscaled. Rad
  // still carries the radius separately.
  document.WriteJournalEntity("CKvWSphericalSurface", id, NameElement(name),
                              EntryText()
                                  .Element("Cen", center)
                                  .Element("x", Scaled(xVector, radius))
                                  .Element("y", Scaled(yVector, radius))
                                  .Element("z", Scaled(zVector, radius))
                                  .Element("Rad", radius)
                                  .Element("SwAnSt", startSweepAngle)
                                  .Element("SwAnEd", endSweepAngle)
                                  .Element("StCrv", startGeneratingAngle)
                                  .Element("EdCrv", endGeneratingAngle)
                                  .Element("SA", standAlone));
}

// A torus has two radii, written as TR for radius and GR for generatingRadius. Its axes keep the
// length they were given, unlike those of the sphere. In the signature corePart stands between the
// name and the id, but its element closes the entry, after SA.
void CLogFile::ToroidalSurface(const KvWVector& origin, const KvWVector& xVector, const KvWVector& yVector,
                               const KvWVector& zVector, double radius, double generatingRadius,
                               double startSweepAngle, double endSweepAngle, double startGeneratingAngle,
                               double endGeneratingAngle, bool standAlone, const char* name, bool corePart,
                               int id, Document document) {
  // The two pairs of angles need distinct tags because they share one flat entry: SwAnSt and
  // SwAnEd for the sweep, GStAng and GEdAng for the generating circle. The sphere names its second
  // pair StCrv and EdCrv, so the tags can't be shared between the two.
  document.WriteJournalEntity("CKvWToroidalSurface", id, NameElement(name),
                              EntryText()
                                  .Element("Org", origin)
                                  .Element("x", xVector)
                                  .Element("y", yVector)
                                  .Element("z", zVector)
                                  .Element("TR", radius)
                                  .Element("GR", generatingRadius)
                                  .Element("SwAnSt", startSweepAngle)
                                  .Element("SwAnEd", endSweepAngle)
                                  .Element("GStAng", startGeneratingAngle)
                                  .Element("GEdAng", endGeneratingAngle)
                                  .Element("SA", standAlone)
                                  .Element("CorePart", corePart));
}

// The knot arrays of each direction must hold as many entries as that direction's knot count, as
// must its multiplicities. Knots are distinct values here, with repeats expressed by the
// multiplicity. This surface takes no name, so the entry gets an empty name element.
void CLogFile::BSplineSurf(int uDegree, int uKnotCount, const double* uKnots, const int* uMultiplicities,
                           int vDegree, int vKnotCount, const double* vKnots, const int* vMultiplicities,
                           int controlPointCount, const KvWVector* controlPoints, const double* weights,
                           int id, Document document) {
  // The text is a named variable because the shared helpers append to it by reference, between the
  // tags opened and closed here.
  EntryText text;
  // AddKnots writes the same tags for both directions, so only the enclosing UDir and VDir blocks
  // tell them apart. Each must be closed before the next one opens.
  text.Open("UDir");
  AddKnots(text, uDegree, uKnotCount, uKnots, uMultiplicities);
  text.Close("UDir").Open("VDir");
  AddKnots(text, vDegree, vKnotCount, vKnots, vMultiplicities);
  text.Close("VDir");
  // The count covers the whole net, not one direction. Degree 3 in both directions, with knots 0
  // and 1 of multiplicity 4, gives 4 + 4 - 3 - 1 = 4 points each way, so 16 in all. If weights are
  // given, there must be 16 of them too; with a null pointer Rat is false and Wght is left out.
  AddControlPoints(text, controlPointCount, controlPoints, weights);
  document.WriteJournalEntity("CKvWBSplineSurface", id, {}, text);
}

// Curves and orientations are parallel arrays: entry i of EOr belongs to entry i of PC, so both
// must hold curveCount entries.
void CLogFile::Loop(int curveCount, const int* curves, bool loopFlag, const bool* orientations, int id,
                    Document document) {
  document.WriteJournalEntity("CKvWLoop", id, {},
                              EntryText()
                                  .Element("nPs", curveCount)
                                  .Element("PC", List(curveCount, curves))
                                  .Element("LF", loopFlag)
                                  .Element("EOr", List(curveCount, orientations)));
}

// The single orientation applies to the face as a whole; those of the curves are in the entries of
// its loops.
void CLogFile::Face(int loopCount, const int* loops, bool orientation, int id, Document document) {
  document.WriteJournalEntity("CKvWFace", id, {},
                              EntryText()
                                  .Element("nLs", loopCount)
                                  .Element("Ls", List(loopCount, loops))
                                  .Element("FOr", orientation));
}

// FOr is a list here, with one flag for each face in the same order as the Face list, whereas a
// face's own entry uses the same tag for a single flag.
void CLogFile::Shell(int faceCount, const int* faces, const bool* orientations, bool solid, int id,
                     Document document) {
  document.WriteJournalEntity("CKvWShell", id, {},
                              EntryText()
                                  .Element("nF", faceCount)
                                  .Element("Face", List(faceCount, faces))
                                  .Element("FOr", List(faceCount, orientations))
                                  .Element("Sld", solid));
}

// Shells are listed without orientations, so shellCount sizes just the one array.
void CLogFile::Volume(int shellCount, const int* shells, int id, Document document) {
  document.WriteJournalEntity(
      "CKvWVolume", id, {},
      EntryText().Element("nShells", shellCount).Element("ShellID", List(shellCount, shells)));
}

// A lump refers to exactly one volume, hence a plain number with no count or list.
void CLogFile::Lump(int volume, int id, Document document) {
  document.WriteJournalEntity("CKvWLump", id, {}, EntryText().Element("Vol", volume));
}

void CLogFile::Body(int lumpCount, const int* lumps, const KvWVector& minimum, const KvWVector& maximum,
                    const char* name, int id, Document document) {
  EntryText text;
  text.Element("nLps", lumpCount).Element("Lump", List(lumpCount, lumps));
  // Two zero corners mean that no box was given: Bnd is false and the BB block is left out. One
  // nonzero corner is enough, so a box from (0, 0, 0) to (10, 10, 5) is written, although its
  // minimum is zero.
  AddBoundingBox(text, !norvlumo::IsZero(minimum) || !norvlumo::IsZero(maximum), minimum, maximum);
  document.WriteJournalEntity("CKvWSolidBody", id, NameElement(name), text);
}
