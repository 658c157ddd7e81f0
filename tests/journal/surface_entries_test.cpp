/*
 * Compares the journal entries of surfaces and of the topology built on them, from loops up to
 * solid bodies. As with curves, a writer call is followed at once by the ExpectEntry that reads
 * its text. The entries differ in whether angles become arc lengths, whether axes are scaled and
 * whether a name is told, so one surface says little about the next.
 */
#include "norvlumo/journal/log_file.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

using SurfaceEntries = JournalTest;

// Each analytic surface has its own way with angles, axes and flags.
TEST_F(SurfaceEntries, TellAnalyticSurfaces) {
  CLogFile::PlanarSurface(kOrigin, kX, kY, 1, 1, {-1000000, 1000000}, {-1000000, 1000000}, true, "P", 1,
                          document);
  ExpectEntry("CKvWPlanarSurface", 1,
              "<EN>P</EN>\n<Org>0~,0~,0~</Org><uvec>1~,0~,0~</uvec><vvec>0~,1~,0~</vvec><usl>1~</usl>"
              "<vsl>1~</vsl><umx>-1000000~,1000000~</umx><vmx>-1000000~,1000000~</vmx><SA>1</SA>");
  // The angles become arc lengths on the radius 2: 0.5 gives 1 and 3 gives 6. The lengths 4 and 5
  // stay as they are.
  CLogFile::CylindricalSurface({kOrigin, kX, kY}, 2, 0.5, 3, 4, 5, false, "C", 2, document);
  ExpectEntry("CKvWCylindricalSurface", 2,
              "<EN>C</EN>\n<PLN><Org>0~,0~,0~</Org><u>1~,0~,0~</u><v>0~,1~,0~</v></PLN><Rad>2~</Rad>"
              "<StAn>1~</StAn><EdAn>6~</EdAn><SA>0</SA><StLen>4~</StLen><EdLen>5~</EdLen>");
  // The cone angle 0 is told as pi/2, 1.5707963. Unlike on the cylinder, the limits 1 and 3 are
  // not multiplied by the radius 2.
  CLogFile::ConicalSurface(kOrigin, kX, kY, kZ, 0, 2, 1, 3, 4, 5, true, nullptr, 3, document);
  ExpectEntry("CKvWConicalSurface", 3,
              "<EN>Default</EN>\n<Org>0~,0~,0~</Org><x>1~,0~,0~</x><y>0~,1~,0~</y><z>0~,0~,1~</z>"
              "<CnAn>1.5707963267948966</CnAn><Rad>2~</Rad><StAn>1~</StAn><EdAn>3~</EdAn><StLen>4~</StLen>"
              "<EdLen>5~</EdLen><SA>1</SA>");
  // The axes are multiplied by the radius, so a unit vector comes out with length 10. The four
  // limits stay unchanged.
  CLogFile::SphericalSurface(kOrigin, kX, kY, kZ, 10, 1, 2, 3, 4, true, "S", 4, document);
  ExpectEntry("CKvWSphericalSurface", 4,
              "<EN>S</EN>\n<Cen>0~,0~,0~</Cen><x>10~,0~,0~</x><y>0~,10~,0~</y><z>0~,0~,10~</z><Rad>10~</Rad>"
              "<SwAnSt>1~</SwAnSt><SwAnEd>2~</SwAnEd><StCrv>3~</StCrv><EdCrv>4~</EdCrv><SA>1</SA>");
  // Axes and angles both stay as given here, in spite of the radii 10 and 2. The flag after the
  // name is told last, as CorePart.
  CLogFile::ToroidalSurface(kOrigin, kX, kY, kZ, 10, 2, 1, 3, 4, 5, false, "T", true, 5, document);
  ExpectEntry("CKvWToroidalSurface", 5,
              "<EN>T</EN>\n<Org>0~,0~,0~</Org><x>1~,0~,0~</x><y>0~,1~,0~</y><z>0~,0~,1~</z><TR>10~</TR>"
              "<GR>2~</GR><SwAnSt>1~</SwAnSt><SwAnEd>3~</SwAnEd><GStAng>4~</GStAng><GEdAng>5~</GEdAng>"
              "<SA>0</SA><CorePart>1</CorePart>");
}

TEST_F(SurfaceEntries, TellBSplineSurfaces) {
  const double knots[] = {0, 1, 2};
  const int multiplicities[] = {2, 1, 2};
  const KvWVector points[] = {{1, 2, 3}, {4, 5, 6}};
  const double weights[] = {1, 2};
  // The U direction takes just the first two of the three knots and multiplicities, as its count
  // says. These entries have no name element, and the points are written one after the other as
  // plain coordinates.
  CLogFile::BSplineSurf(1, 2, knots, multiplicities, 3, 3, knots, multiplicities, 2, points, weights, 6,
                        document);
  ExpectEntry("CKvWBSplineSurface", 6,
              "<UDir><Deg>1</Deg><nKn>2</nKn><Kn>0~,1~</Kn><Mult>2,1</Mult></UDir>"
              "<VDir><Deg>3</Deg><nKn>3</nKn><Kn>0~,1~,2~</Kn><Mult>2,1,2</Mult></VDir>"
              "<nCtPt>2</nCtPt><CtPt>1~,2~,3~,4~,5~,6~</CtPt><Rat>1</Rat><Wght>1~,2~</Wght>");
  // The count -2 is told as it came but gives empty lists although the arrays exist. In V the
  // count is good and the arrays are missing, with the same outcome.
  CLogFile::BSplineSurf(1, -2, knots, multiplicities, 3, 3, nullptr, nullptr, 2, nullptr, nullptr, -5028,
                        document);
  ExpectEntry("CKvWBSplineSurface", -5028,
              "<UDir><Deg>1</Deg><nKn>-2</nKn><Kn></Kn><Mult></Mult></UDir>"
              "<VDir><Deg>3</Deg><nKn>3</nKn><Kn></Kn><Mult></Mult></VDir>"
              "<nCtPt>2</nCtPt><CtPt></CtPt><Rat>0</Rat>");
}

TEST_F(SurfaceEntries, TellTopology) {
  const int ids[] = {3, 7};
  const bool orientations[] = {true, false};
  CLogFile::Loop(2, ids, true, orientations, 1, document);
  ExpectEntry("CKvWLoop", 1, "<nPs>2</nPs><PC>3,7</PC><LF>1</LF><EOr>1,0</EOr>");
  CLogFile::Face(2, ids, true, 2, document);
  ExpectEntry("CKvWFace", 2, "<nLs>2</nLs><Ls>3,7</Ls><FOr>1</FOr>");
  CLogFile::Shell(2, ids, orientations, false, 3, document);
  ExpectEntry("CKvWShell", 3, "<nF>2</nF><Face>3,7</Face><FOr>1,0</FOr><Sld>0</Sld>");
  // A count of 1 reads only the first id, so 7 must not appear.
  CLogFile::Volume(1, ids, 4, document);
  ExpectEntry("CKvWVolume", 4, "<nShells>1</nShells><ShellID>3</ShellID>");
  CLogFile::Lump(4, 5, document);
  ExpectEntry("CKvWLump", 5, "<Vol>4</Vol>");
  // Null arrays leave both lists empty, while the count 2 is still told.
  CLogFile::Loop(2, nullptr, false, nullptr, -5023, document);
  ExpectEntry("CKvWLoop", -5023, "<nPs>2</nPs><PC></PC><LF>0</LF><EOr></EOr>");
}

TEST_F(SurfaceEntries, TellABodysBoxOnlyWhenThereIsOne) {
  const int lump = 9;
  // The box counts as present once the corners differ, even along a single axis: here z runs from
  // 0 to 1 while x and y have no extent.
  CLogFile::Body(1, &lump, kOrigin, kZ, "B", 6, document);
  ExpectEntry("CKvWSolidBody", 6,
              "<EN>B</EN>\n<nLps>1</nLps><Lump>9</Lump><Bnd>1</Bnd>"
              "<BB><Min>0~,0~,0~</Min><Max>0~,0~,1~</Max></BB>");
  // Equal corners mean no box: Bnd is 0 and BB is left out. -0.0 against 0 must count as equal, so
  // the corners are compared as numbers and not by their bits.
  CLogFile::Body(1, &lump, {-0.0, 0, 0}, kOrigin, nullptr, 7, document);
  ExpectEntry("CKvWSolidBody", 7, "<EN>Default</EN>\n<nLps>1</nLps><Lump>9</Lump><Bnd>0</Bnd>");
}

}  // namespace
}  // namespace norvlumo::testing
