// Annotations of curves, faces and edges; and ours beside those of real parts.
#include <cmath>
#include <numbers>
#include <sstream>

#include "norvlumo/session/vectors.h"
#include "tests/annotations/annotated_file.h"
#include "tests/support/release_text.h"
#include "tests/support/samples.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

// Each test writes a part of the release that its parameter names and reads it back. The parameter
// also decides which form some of the checks expect.
class CellAnnotations : public AnnotatedPartTest, public ::testing::WithParamInterface<Release> {};

TEST_P(CellAnnotations, OfASolidAndASheet) {
  Begin(GetParam());
  const ShapeHost host;
  // Set on geometry returns the running number of the annotation. Both hooks share this count by
  // reference, so the checks hold whether a face or an edge is met first.
  int count = 0;
  const CellHooks onSolid{.onFace =
                              [&](CKvWFace& face, int position) {
                                // This face is coloured but carries no annotation; on the solid
                                // only the face at position 1 does.
                                if (position == 0) face.SetColor({255, 0, 0});
                                if (position != 1) return;
                                // The target comes first, but is written after its datum.
                                EXPECT_EQ(Set(face, MakeSemanticTarget(1)), ++count);
                                // The target was accepted before this datum existed, yet must come
                                // out as "Target" below and not as "NonSemanticTarget", the class
                                // of a target whose datum cannot be used.
                                EXPECT_EQ(Set(face, MakeDatum("A")), ++count);
                                // A second datum with the same label is refused and takes no
                                // number. The count is not raised here, so the text that follows
                                // must get the very next one.
                                EXPECT_EQ(Set(face, MakeDatum("A")), -5099);
                                EXPECT_EQ(Set(face, MakeText()), ++count);
                                EXPECT_EQ(Set(face, MakeNoa()), ++count);
                              },
                          .onEdge =
                              [&](CKvWEdgeCurve& edge, int from, int to) {
                                // One edge of the solid gets a tolerance, the fifth annotation
                                // beside the four on its face.
                                if (from != 0 || to != 1) return;
                                EXPECT_EQ(Set(edge, MakeTolerance()), ++count);
                              }};
  ASSERT_GT(host.Solid(host.Shell(host.Faces(Box(), onSolid))), 0);

  Polyhedron open = Box(20);
  // Without its last face the box is open. The edges around the gap belong to one face only, and
  // the names of the cells must tell them from the others.
  open.faces.pop_back();
  // The && keeps Set from running on other faces and edges. It also turns the returned number into
  // a step of one: the face adds one, the edges from 0 add three.
  const CellHooks onSheet{
      .onFace = [&](CKvWFace& face, int at) { count += at == 0 && Set(face, MakeRoughness()); },
      .onEdge = [&](CKvWEdgeCurve& edge, int from, int) { count += from == 0 && Set(edge, MakeFlagNote()); }};
  ASSERT_GT(host.Sheet(host.Shell(host.Faces(open, onSheet), false)), 0);
  // Five on the solid, one on the sheet's face and three on its edges. The numbers expected below
  // build on this, so the test stops if it is wrong.
  ASSERT_EQ(count, 9);

  // No body takes this face, and after a loop nothing is filed.
  const auto loops = host.Boundaries(Box(40));
  CKvWFace face;
  const int loop = host.Loop(loops[0]);
  face.CreateEntity(1, &loop, true);
  // The face gets the next number after nine, although the file will list nine annotations only.
  EXPECT_EQ(Set(face, MakeDatum("B")), 10);
  host.Loop(loops[1]);
  // The number stays 10 instead of becoming 11: the call files nothing and returns the last number
  // given.
  EXPECT_EQ(Set(face, MakeText()), 10);
  // The cast names the kind of annotation, which a bare nullptr would leave open.
  EXPECT_EQ(face.SetAnnotation(static_cast<KvWDrwText*>(nullptr)), -1);
  const KvWCapture capture;
  // 10 is the datum on the face without a body. 3 is datum A: the tolerance on the edge was
  // numbered 1, the target 2.
  const int shown[] = {10, 3};
  Module().UpdateCaptureWithAnnotations(Module().CreateCapture(&capture), 2, shown);

  const auto file = Close();
  const Objects annotations = file->Listed(file->Features("CATTPSSet").at(0), "SetBloc");
  std::vector<std::string> written;
  std::set<int> scopes;
  for (Object annotation : annotations) {
    Object component = file->Listed(file->Listed(annotation, "TTRSBloc").at(0), "Components").at(0);
    Object cell = file->Listed(component, "AgregatedGeom").at(0);
    EXPECT_EQ(CKvSpecObject::GetFather(cell), component);
    // Before R18 the support of the cell lists the component, later a set shared by all does.
    // Either way it must be listed exactly once.
    Object lister = GetParam() < kR18 ? Linked(cell, "Support").at(0) : file->Literals("TTRSSet").at(0);
    EXPECT_EQ(std::ranges::count(Linked(lister, "_FtrList"), component), 1);
    // Equal scopes collapse in the set, so its size tells how many different ones the nine cells
    // use.
    scopes.insert(IntOf(cell, "CurrentResolveScopeInfo"));
    // Six letters go from the class, so "CATTPSNoa" leaves "Noa"; seven go from the name of the
    // cell.
    written.push_back(ClassOf(annotation).substr(6) + " " + NameOf(cell).substr(7));
  }
  // The five of the solid come before the four of the sheet. Of the three edges from 0 on the
  // sheet, two lie at the gap and are borders.
  EXPECT_EQ(written, (std::vector<std::string>{"Text RSUR", "Noa RSUR", "NonSemanticGDT REDGE", "Datum RSUR",
                                               "Target RSUR", "Roughness RSUR", "FlagNote BORDERREDGE",
                                               "FlagNote REDGE", "FlagNote BORDERREDGE"}));
  // A number is not a place in the set. Datum A has number 3 and index 3, but the tolerance has
  // number 1 and index 2.
  EXPECT_EQ(file->Listed(file->Features("CATTPSCapture").at(0), "CaptureBloc").back(), annotations[3]);

  EXPECT_EQ(scopes.size(), 2U) << "one for each body";

  // The normal of the plane.
  const CKvSpecDataBlock* plane =
      CKvSpecObject::FindDataBlock(file->Listed(annotations[3], "TTRSBloc").at(0), "MRGEPlane");
  // The block holds a point in values 0 to 2 and the normal in 3 to 5. The face is level, so the
  // last value is 1 or -1; the sign is left open.
  EXPECT_EQ(std::abs(CKvSpecDataBlock::GetDouble(plane, 5)), 1.0);
}

INSTANTIATE_TEST_SUITE_P(AllReleases, CellAnnotations, ::testing::ValuesIn(kWrittenReleases));

// The numbers of a block; none when it says that it holds nothing.
std::vector<double> NumbersOf(Object surface, const char* blockName) {
  const CKvSpecDataBlock* block = CKvSpecObject::FindDataBlock(surface, blockName);
  std::vector<double> numbers;
  if (CKvSpecDataBlock::GetInt(block, 0) != 1) return numbers;
  // Rounding to four places makes the numbers comparable as text and with ==. Adding 0.0 turns a
  // negative zero into a plain one: -0.00001 rounds to -0, which would otherwise print as "-0".
  for (int i = 0; i < CKvSpecDataBlock::GetDoubleCount(block); ++i)
    numbers.push_back(std::round(CKvSpecDataBlock::GetDouble(block, i) * 1e4) / 1e4 + 0.0);
  return numbers;
}

// The class, the form, whether it has a size; then what it refers to.
std::string Told(Object surface) {
  // Each kind of geometry gets its bar even when it is empty, so the place of the numbers tells
  // the kind: "2 7 2 ||| 1000 2 3 1 0 0" has no point and no line, but a plane.
  std::ostringstream told;
  for (const char* name : {"TTRSClass", "SurfCan", "FoS"})
    told << CKvSpecDataBlock::GetInt(CKvSpecObject::FindDataBlock(surface, name), 0) << " ";
  for (const char* name : {"MRGEPoint", "MRGELine", "MRGEPlane"}) {
    told << "|";
    for (const double number : NumbersOf(surface, name)) told << " " << number;
  }
  return told.str();
}

class AnnotatedSurfaces : public AnnotatedPartTest, public ::testing::WithParamInterface<Release> {};

// V5 keeps a place in the axes of what it stands on, and moves it along with them.
TEST_P(AnnotatedSurfaces, DescribeFacesAndEdgesAndKeepPlaces) {
  constexpr double pi = std::numbers::pi;
  // The axes are right-handed, with kX x kY = kZ, but each points along another axis of the part.
  // Mixing up local and global coordinates therefore changes the result.
  constexpr KvWVector kOrigin{1000, 2, 3}, kX{0, 1, 0}, kY{0, 0, 1}, kZ{1, 0, 0};
  Begin(GetParam());
  const ShapeHost host;
  KvWDrwText text = MakeText();
  // The normal of this view is (0.6, 0, 0.8) x (0, 1, 0) = (-0.8, 0, 0.6). The shift of 2.5 moves
  // the text along it by (-2, 0, 1.5).
  text.viewSet.viewPlane = {{5, -6, 7}, {0.6, 0, 0.8}, {0, 1, 0}};
  text.viewSet.shiftDist = 2.5;
  text.viewSet.isLeader = true;
  // Makes a sheet of one face, bounded by the rectangle from (0, 0) to (u, v) in the parameters of
  // the surface. The text goes on the face and on the first few of its edges.
  const auto annotate = [&](int surface, double u, double v, int edges = 0) {
    const int lines[] = {host.Line(surface, {0, 0}, {u, 0}), host.Line(surface, {u, 0}, {u, v}),
                         host.Line(surface, {0, v}, {u, v}), host.Line(surface, {0, 0}, {0, v})};
    for (const int line : lines) {
      host.EdgeCurve({line}, {0, 1}, {0, 1}, [&](CKvWEdgeCurve& edge) {
        // The parameter is a copy that counts down as the edges are made, so with 2 the first two
        // lines get a text and the others none.
        if (edges-- > 0) {
          EXPECT_GT(Set(edge, text), 0);
        }
      });
    }
    // The last two lines were drawn from left to right and upwards. Their minus signs reverse
    // them, which closes the loop: (0, 0), (u, 0), (u, v), (0, v) and back.
    const int loop = host.Loop({lines[0], lines[1], -lines[2], -lines[3]});
    CKvWFace face;
    const int number = face.CreateEntity(1, &loop, true);
    EXPECT_GT(Set(face, text), 0);
    ASSERT_GT(host.Sheet(host.Shell({number}, false)), 0);
  };
  // The round surfaces measure u as a length: 4 * pi is a full turn at radius 2, 9 * pi half a
  // turn at radius 9. The calls give 3 + 3 + 2 + 1 + 1 = 10 texts.
  annotate(host.Plane({kOrigin, kX, kY}), 4, 2, 2);
  annotate(CKvWCylindricalSurface().CreateEntity({kOrigin, kX, kY}, 2, 0, 2 * pi, 0, 8, false, nullptr),
           4 * pi, 8, 2);
  annotate(CKvWConicalSurface().CreateEntity(kOrigin, kX, kY, kZ, 1, 2, 0, pi, 0, 8, false, nullptr), pi, 8,
           1);
  annotate(CKvWSphericalSurface().CreateEntity(kOrigin, kX, kY, kZ, 2, 0, pi, 0, 1, false, nullptr), 2 * pi,
           2);
  annotate(CKvWToroidalSurface().CreateEntity(kOrigin, kX, kY, kZ, 9, 2, 0, pi, 0, 1, false, nullptr, false),
           9 * pi, 2);

  const auto file = Close();
  // The axes, which the first releases don't tell: they keep places in them all the same.
  using Axes = std::vector<double>;
  const bool hasAxes = GetParam() >= kR14;
  const std::string line = hasAxes ? "1 20 2 " : "1 1 2 ";
  // Nine numbers each: the place, then the x and y axes. A face comes before its edges, though its
  // text was set after theirs. An edge has its place a quarter along: the first one of the plane
  // is 4 long from y = 2, hence y = 3. The torus has it half way along u, at a quarter turn: z = 3
  // + 9 + 2 = 14.
  const std::vector<std::pair<std::string, Axes>> expected = {
      {"2 7 2 ||| 1000 2 3 1 0 0", {1000, 2, 3, 0, 1, 0, 1, 0, 0}},
      {line + "|| 1000 2 3 0 1 0|", {1000, 3, 3, 0, 1, 0, 0, 0, 1}},
      {line + "|| 1000 6 3 0 0 1|", {1000, 6, 3.5, 0, 0, 1, 1, 0, 0}},
      {"1 8 1 || 1000 2 3 1 0 0|", {1000, 0, 3, 0, 0, -1, 0, -1, 0}},
      {"4 3 1 | 1000 2 3 0 0 0| 1000 2 3 1 0 0|", {1000, 2, 5, 0, -1, 0, 1, 0, 0}},
      {line + "|| 1000 4 3 1 0 0|", {1002, 4, 3, 1, 0, 0, 0, 0, -1}},
      {"4 1 2 | 1000 2 3 0 0 0| 1000 2 3 1 0 0|", {1000, 2, 5, 0, -1, 0, -0.8415, 0, 0.5403}},
      {"4 3 1 | 1000 2 3 0 0 0| 1000 2 3 1 0 0|", {1000, 3.4142, 4.4142, 0, -0.7071, 0.7071, 1, 0, 0}},
      {"0 1 2 | 1000 2 3 0 0 0||", {1000, 2, 5, 0, -1, 0, 0, 0, 1}},
      {"4 1 2 | 1000 2 3 0 0 0| 1000 2 3 1 0 0|", {1000, 2, 14, 0, -1, 0, 0, 0, 1}}};
  const Objects texts = file->Features("CATTPSText");
  ASSERT_EQ(texts.size(), expected.size());
  for (std::size_t i = 0; i < texts.size(); ++i) {
    const auto& [description, own] = expected[i];
    Object surface = file->Listed(texts[i], "TTRSBloc").at(0);
    EXPECT_EQ(Told(surface), description);
    EXPECT_EQ(NumbersOf(surface, "LocalAxis"), hasAxes ? own : Axes());

    const KvWVector x{own[3], own[4], own[5]}, y{own[6], own[7], own[8]};
    Object record = file->RecordOf(texts[i]), leader = Linked(record, "LeaderList").at(0);
    // The text and the tip of its leader each keep a place of their own, and both must satisfy the
    // same equation.
    for (Object position : {Linked(record, "AssocPos").at(0), Linked(leader, "PointAssoc").at(0)}) {
      const auto real = [&](const char* name) { return RealsOf(position, name).at(0); };
      // From the local side: the place of the axes, plus the steps along x and y, plus the shift
      // along their normal.
      const KvWVector place = Sum(Sum({own[0], own[1], own[2]}, Scaled(x, real("XLocal"))),
                                  Sum(Scaled(y, real("YLocal")), Scaled(Cross(x, y), real("RelativeShift"))));
      const double u = real("XViewCoord"), v = real("YViewCoord");
      // From the side of the view: its origin, the steps u and v, and the shift of 2.5 along its
      // normal. With u = v = 0 that is (3, -6, 8.5). Both sides must meet in one point, also in
      // releases whose file tells no axes.
      EXPECT_LT(DistanceOf(place, {5 + 0.6 * u - 0.8 * 2.5, -6 + v, 7 + 0.8 * u + 0.6 * 2.5}), 0.2)
          << description;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(OldAndNew, AnnotatedSurfaces, ::testing::Values(kR11, kR14, kR21, kR32));

using CurveAnnotations = AnnotatedPartTest;

TEST_F(CurveAnnotations, SurfacesDescribeTheirCurves) {
  Begin(kR30);
  CKvWLine3D line;
  line.CreateEntity({1, 2, 3}, {1, 2, 7}, nullptr);
  CKvWCircle3D circle;
  circle.CreateEntity({4, 5, 6}, {{4, 5, 6}, {0, 1, 0}, {0, 0, 1}}, 2, 0, 1, nullptr);
  EXPECT_EQ(Set(line, MakeText()), 1);
  EXPECT_EQ(Set(circle, MakeText()), 2);
  const auto file = Close();
  std::vector<std::vector<double>> axes;
  for (Object surface : file->Features("CATMmrTTRS")) {
    const CKvSpecDataBlock* block = CKvSpecObject::FindDataBlock(surface, "MRGELine");
    axes.emplace_back();
    // A point and a unit direction. The line is 4 long but gives (0, 0, 1); the circle gives its
    // centre and the normal of its plane, (0, 1, 0) x (0, 0, 1).
    for (int i = 0; i < 6; ++i) axes.back().push_back(CKvSpecDataBlock::GetDouble(block, i));
  }
  EXPECT_EQ(axes, (std::vector<std::vector<double>>{{1, 2, 3, 0, 0, 1}, {4, 5, 6, 1, 0, 0}}));
}

// Types and owners of a text's records, its surface and its view.
std::vector<std::string> Kinship(const AnnotatedFile& file, Object text) {
  std::vector<std::string> told;
  const auto tell = [&](Object object) {
    told.push_back(std::to_string(CKvSpecObject::GetCatalogIndex(object)) + "." +
                   std::to_string(CKvSpecObject::GetTypeIndex(object)) + " " + ClassOf(object));
  };
  Object record = file.RecordOf(text);
  // Climbs from the record to the outermost owner, so a record filed under the wrong parent
  // changes the list.
  for (Object owner = record; owner != nullptr; owner = CKvSpecObject::GetFather(owner)) tell(owner);
  for (const char* name : {"InactivationFlag", "AssocPos"}) {
    for (Object linked : Linked(record, name)) tell(linked);
  }
  Object view = CKvSpecObject::GetFather(CKvSpecObject::GetFather(record));
  for (const char* name : {"SolveManager", "AbsoluteAxis"}) {
    tell(Linked(view, name).at(0));
    EXPECT_EQ(CKvSpecObject::GetFather(Linked(view, name).at(0)), view);
  }
  const std::vector<double> plane = RealsOf(Linked(view, "AbsoluteAxis").at(0), "DataBloc");
  // Two axes of three numbers each. Only their length is checked, as the planes of two parts may
  // differ.
  for (const std::size_t axis : {0U, 3U}) {
    EXPECT_NEAR(std::hypot(plane.at(axis), plane.at(axis + 1), plane.at(axis + 2)), 1.0, 1e-6);
  }
  Object surface = file.Listed(text, "TTRSBloc").at(0);
  tell(surface);
  tell(CKvSpecObject::GetFather(surface));
  tell(file.Listed(surface, "Components").at(0));
  tell(CKvSpecObject::GetFather(text));
  return told;
}

TEST_F(CurveAnnotations, TextsAreThoseOfRealParts) {
  NORVLUMO_NEED_SAMPLES();
  std::map<Release, std::vector<std::string>> ours;
  int texts = 0;
  for (const std::string& path : Samples(".CATPart")) {
    // A search of the raw bytes spares the reading of parts that hold no text.
    if (ReadWholeFile(path).find("CATTPSText") == std::string::npos) continue;
    const AnnotatedFile real(path);
    const Release release = std::min(Release{real.document.GetProbe().release}, kLastWritten);
    // One part is written for each release met, and all real texts of that release are compared
    // with it. Parts newer than the last release written count as that one.
    if (!ours.contains(release)) {
      Begin(release);
      // The text needs geometry, since Kinship reads its first surface.
      CKvWPoint3D point;
      point.CreateEntity({}, nullptr);
      Set(point, MakeText());
      const auto file = Close();
      ours[release] = Kinship(*file, file->Features("CATTPSText").at(0));
    }
    for (Object text : real.Features("CATTPSText")) {
      EXPECT_EQ(Kinship(real, text), ours[release]) << path;
      ++texts;
    }
  }
  // Without this the test would pass when no sample holds a text.
  EXPECT_GT(texts, 0);
  RecordProperty("texts", texts);
}

}  // namespace
}  // namespace norvlumo::testing
