// What the calls of handles leave in the journal and in the session log.
#include <cstdlib>

#include "norvlumo/session/session_log.h"
#include "tests/entities/geometry/geometry_fixture.h"

namespace norvlumo::testing {
namespace {

// Runs handles through their public calls and compares the resulting text with exact strings: the
// order of entry types in the journal, then the lines of the session log. Journal tests make their
// selection set before StartJournal, so it stays out of the text, and reduce the rest with
// EntryTypes. SetCommonAttributes and CommonEntries belong together: one makes five calls, the
// other spells their five entries in the same order, so a change to one needs the same change to
// the other. The log tests switch logging on before the part exists and compare only what was
// added since the previous read.
static_assert(std::is_base_of_v<CKvWGeom, CKvWCloudOfPoint> && std::is_base_of_v<CKvWGeom, CKvWCloudMesh> &&
              std::is_base_of_v<CKvWGeom, CKvWCloudPointSet> &&
              std::is_base_of_v<CKvWGeom, CKvWCloudGeomEntity> &&
              std::is_base_of_v<CKvWGeom, CKvWCloudGeomBody>);

// The types of a journal's entries, with blanks between them.
std::string EntryTypes(const std::string& journal) {
  // The prefix is part of the search text, so CKvWAxisSystem comes out as AxisSystem. A nested
  // type loses only the outer prefix, as in CompositeCurve::CKvWLine3D.
  constexpr std::string_view kOpening = "Type = \"CKvW";
  std::string types;
  for (std::size_t at = journal.find(kOpening); at != std::string::npos; at = journal.find(kOpening, at)) {
    // Stepping past the match first gives substr its start and lets the next find move on instead
    // of hitting the same entry again.
    at += kOpening.size();
    types += (types.empty() ? "" : " ") + journal.substr(at, journal.find('"', at) - at);
  }
  return types;
}

// The checks are EXPECTs, so a refused call is reported and the remaining calls still run.
void SetCommonAttributes(auto& handle, int set, const char* publication) {
  EXPECT_EQ(handle.SetColor({1, 2, 3}), 0);
  EXPECT_EQ(handle.SetLayer(5, nullptr), 0);
  EXPECT_EQ(handle.SetVisibility(KvW_HIDE), 0);
  EXPECT_EQ(handle.AddToSelectionSet(set), 0);
  EXPECT_EQ(handle.SetPublication(publication), 0);
}

// The result begins with a blank, so it can be appended to a list of types: for AxisSystem it
// starts " AxisSystemCOLOR AxisSystemLAYER".
std::string CommonEntries(const std::string& type) {
  return " " + type + "COLOR " + type + "LAYER " + type + "VISIBILITY " + type + "SelectionSet " + type +
         "Publication";
}

class JournalOfCalls : public ::testing::TestWithParam<Mode> {
protected:
  // The member initializers have run by now, so the journal starts after the selection set was
  // made.
  JournalOfCalls() { part.StartJournal(); }

  HostPart part{kR32, GetParam()};
  // Must stay below part, which its initializer uses; members are initialized in the order of
  // their declaration.
  const int set = part.SelectionSet();
};
// Each TEST_P of this suite runs once per mode against the same expected text, so both modes must
// journal alike.
INSTANTIATE_TEST_SUITE_P(Modes, JournalOfCalls, ::testing::Values(Mode::kInterface, Mode::kSession));

TEST_P(JournalOfCalls, Curves) {
  const auto axes = part.New<CKvWAxisSystem>();
  axes->CreateEntity({}, kX, kY, kZ, nullptr, false);
  // In session mode the handle goes on with the axes that it had.
  const auto second = part.New<CKvWAxisSystem>();
  // Two equal directions are refused, yet the call is journaled, which is why AxisSystem is
  // expected twice before the attributes.
  EXPECT_EQ((GetParam() == Mode::kSession ? axes : second)->CreateEntity({}, kX, kX, kZ, nullptr, false),
            -5201);
  SetCommonAttributes(*axes, set, "Axes");
  part.New<CKvWCircle3D>()->CreateEntity({}, kXY, 0, 0, 90, nullptr);
  part.New<CKvWEllipse3D>()->CreateEntity({}, kX, kY, 4, 3, 0, 90, nullptr);
  // The multiplicities 3, 1 and 3 add up to 7, which is 4 poles + degree 2 + 1.
  part.New<CKvWBSpline3D>()->CreateEntity(2, 3, kKnots, kMultiplicities, 4, kPoles, kWeights, nullptr);
  const auto chain = part.New<CKvWCompositeCurve>();
  chain->AddLineData({}, kX);
  chain->AddCircleData({}, kXY, 1, 0, 90);
  chain->AddEllipseData({}, kX, kY, 4, 3, 0, 90);
  chain->AddBSplineData(2, 3, kKnots, kMultiplicities, 4, kPoles, nullptr);
  chain->CreateEntity(nullptr, false);
  SetCommonAttributes(*chain, set, "Chain");
  chain->SetCurveLineType(2);
  chain->SetCurveLineThickness(3);

  EXPECT_EQ(EntryTypes(part.Journal()),
            "AxisSystem AxisSystem" + CommonEntries("AxisSystem") +
                " Circle3D Ellipse3D BSpline3D CompositeCurve::CKvWLine3D CompositeCurve::CKvWCircle3D "
                "CompositeCurve::CKvWEllipse3D CompositeCurve::CKvWBSpline3D CompositeCurve" +
                CommonEntries("CompositeCurve") + " CompositeCurveLineType CompositeCurveLineThickness");
}

TEST_P(JournalOfCalls, SurfacesAndPcurves) {
  part.New<CKvWCylindricalSurface>()->CreateEntity(kXY, 2, 0, 1, 1, 5, true, nullptr);
  part.New<CKvWConicalSurface>()->CreateEntity({}, kX, kY, kZ, 1, 3, 0, 1, 0, 4, true, nullptr);
  part.New<CKvWSphericalSurface>()->CreateEntity({}, kX, kY, kZ, 2, 0, 1, 0, 1, true, nullptr);
  part.New<CKvWToroidalSurface>()->CreateEntity({}, kX, kY, kZ, 5, 2, 0, 1, 0, 1, true, nullptr, false);
  const int ends[] = {2, 2};
  // In each direction, degree 1 with two knots counted twice gives 4 = 2 poles + 1 + 1, hence 2 x
  // 2 = 4 poles.
  part.New<CKvWBSplineSurface>()->CreateEntity(1, 2, kKnots, ends, 1, 2, kKnots, ends, 4, kPoles, nullptr);
  // This call accounts for the PlanarSurface entry between the surfaces and the pcurves.
  const int plane = part.Plane();
  const KvWLimit points[] = {{0, 0}, {1, 1}};
  part.New<CKvWEdgeArc>()->CreateEntity(plane, {}, {1, 1}, 2, {0, 1}, 1);
  part.New<CKvWEdgeSpline>()->CreateEntity(plane, 1, 2, kKnots, ends, 2, kKnots, kKnots, kKnots, kKnots);
  // The limits 1 and 2 are the two knots that this curve takes from kKnots.
  part.New<CKvWEdgeNURBS>()->CreateEntity(plane, 1, 2, kKnots, ends, 2, points, {1, 2}, nullptr);

  EXPECT_EQ(EntryTypes(part.Journal()),
            "CylindricalSurface ConicalSurface SphericalSurface ToroidalSurface BSplineSurface PlanarSurface "
            "EdgeArc EdgeSpline EdgeNURBS")
      << "and none of what the surfaces make for themselves";
}

TEST_P(JournalOfCalls, Topology) {
  const auto onFace = [&](CKvWFace& face, int) {
    face.SetColor({1, 2, 3});
    face.SetTransparency(9);
    face.AddToSelectionSet(set);
    face.SetPublication("Face");
  };
  const auto onEdge = [&](CKvWEdgeCurve& edge, int from, int) {
    // Of the triangle's edges only the one between corners 1 and 2 gets past this, so just one
    // EdgeCurve is followed by attribute entries.
    if (from == 0) return;
    edge.AddToSelectionSet(set);
    // The name is too long to be kept, but its Publication entry is still written, with an empty
    // PubName.
    edge.SetPublication(std::string(256, 'x').c_str());
  };
  const int shell = part.Shell(part.Faces({{{}, kX, kY}, {{0, 1, 2}}}, {onFace, onEdge}), false);
  const auto sheet = part.New<CKvWSheetBody>();
  sheet->CreateEntity(1, &shell, nullptr, nullptr);
  SetCommonAttributes(*sheet, set, "Sheet");
  // The solid takes the shell that the sheet already uses, so no second Shell entry comes before
  // Volume.
  part.Solid(shell);

  const std::string journal = part.Journal();
  EXPECT_EQ(EntryTypes(journal),
            "PlanarSurface EdgeLine EdgeLine EdgeLine EdgeCurve POEC POEC EdgeCurve POEC POEC EdgeCurve "
            "EdgeCurveSelectionSet EdgeCurvePublication POEC POEC Loop Face FaceCOLOR FaceTransparency "
            "FaceSelectionSet FacePublication Shell SheetBody" +
                CommonEntries("SheetBody") + " Volume Lump SolidBody");
  EXPECT_THAT(journal, HasSubstr("<PubName></PubName>")) << "an edge's name that is too long";
}

TEST(JournalOfClouds, HasEveryCall) {
  // The cloud handles below are constructed without naming a part, so the part is made first, in
  // session mode.
  HostPart part(kR32, Mode::kSession);
  const int set = part.SelectionSet();
  part.StartJournal();
  KvWCloudPolygon polygon = Triangle();
  CKvWCloudMesh mesh;
  const int member = mesh.CreateEntity(&polygon, nullptr);
  SetCommonAttributes(mesh, set, "Mesh");
  mesh.SetTransparency(9);
  CKvWCloudGeomBody body;
  // Only the id of the temporary point set is passed on. It is made while the arguments are
  // evaluated, so CLOUDPOINTSET precedes CLOUDGEOMBODY.
  body.CreateEntity(CKvWCloudPointSet().CreateEntity(4, kPoles, false), 1, &member, {}, nullptr);
  SetCommonAttributes(body, set, "Body");

  EXPECT_EQ(EntryTypes(part.Journal()), "CLOUDMESH" + CommonEntries("CLOUDMESH") +
                                            " CLOUDMESHTRANSPARENCY CLOUDPOINTSET CLOUDGEOMBODY" +
                                            CommonEntries("CLOUDGEOMBODY"));
}

class LogOfCalls : public ::testing::Test {
protected:
  LogOfCalls() {
    setenv("TRB_NORVLUMO_LOGFILE", "TRUE", 1);
    setenv("TRB_NORVLUMO_LOGFILE_PATH", folder_.Path().c_str(), 1);
    // The part is an optional so that it can be made here, after the environment is set; a plain
    // member would be constructed before this body runs.
    part.emplace(kR32, Mode::kSession);
    set = part->SelectionSet();
    // Discards what making the part and its selection set logged, so a test's first Log() holds
    // only its own calls.
    Log();
  }
  ~LogOfCalls() override { unsetenv("TRB_NORVLUMO_LOGFILE"); }

  // What was logged since the last call, without the blanks that pad numbers and their empty fractions.
  std::string Log() {
    // The file is read through its path, so text still in the stream's buffer would be missed
    // without this.
    std::fflush(g_pSessionLog);
    const std::string whole = ReadWholeFile(folder_.File("TRB_NORVLUMO_LOGFILE.log"));
    // exchange stores the new length and returns the old one: after 100 bytes were read, a file of
    // 160 yields the last 60.
    std::string log = whole.substr(std::exchange(logged_, whole.size()));
    for (const std::string_view filler : {"    ", ".00000000"}) {
      // The position stays put after an erase, so eight blanks go as two fillers. "    4.00000000"
      // becomes "4", while single blanks between numbers remain.
      for (std::size_t at = 0; (at = log.find(filler, at)) != std::string::npos;)
        log.erase(at, filler.size());
    }
    return log;
  }

  // Declared before part and so destroyed after it: the folder outlasts the part that logs into
  // it.
  ScratchDirectory folder_;
  std::optional<HostPart> part;
  int set = 0;

private:
  std::size_t logged_ = 0;
};

TEST_F(LogOfCalls, CloudsTellNothingOfTheirLooks) {
  KvWCloudPolygon polygon = Triangle();
  CKvWCloudMesh mesh;
  // A component of 256 is refused before the handle has any entity, and the refusals leave no line
  // in the log either.
  EXPECT_EQ(mesh.SetColor({0, 0, 256}), -5008);
  EXPECT_EQ(CKvWCloudGeomBody().SetColor({0, 0, 256}), -5008);
  EXPECT_EQ(CKvWCloudOfPoint().SetColor({0, 0, 256}), -1);
  const int member = mesh.CreateEntity(&polygon, nullptr);
  CKvWCloudGeomBody body;
  body.CreateEntity(CKvWCloudPointSet().CreateEntity(4, kPoles, false), 1, &member, {}, nullptr);
  // Of these five calls only the selection set and the publication are logged, and the body's
  // lines carry the name CKvWCloudMesh.
  SetCommonAttributes(body, set, "Body");
  body.SetTransparency(9);
  EXPECT_EQ(Log(),
            "CKvWCloudMesh::AddToSelectionSet\nReturn: 0\n"
            "CKvWCloudMesh::SetPublication - Pub Name : Body \nReturn: 0\n"
            "CKvWCloudMesh::SetTransparency\nReturn: 0\n");
}

TEST_F(LogOfCalls, Curves) {
  CKvWCircle3D circle;
  circle.CreateEntity({1, 2, 3}, kXY, 4, 0, 9, "Arc");
  KvWAxisLine axis;
  // The log shows one SetAxisLine entry for this call and the next together.
  circle.SetAxisLine(nullptr);
  circle.SetAxisLine(&axis);
  EXPECT_EQ(Log(),
            "CKvWCircle3D::CreateEntity\nCenter: 1 2 3\nOriginOfPlane: 0 0 0\nUVecerOfPlane: 1 0 0\n"
            "VVecerOfPlane: 0 1 0\nRadius: 4\nStartAngle: 0\nEndAngle: 9\nEntityName: Arc\nReturn: 127\n"
            "CKvWCircle3D::SetAxisLine\nReturn: 0\n");

  // Two poles don't fit the knots, since 2 + 2 + 1 = 5 but the multiplicities add up to 7. The
  // refused call still logs its input, with each weight behind its pole and a null name as (null).
  CKvWBSpline3D().CreateEntity(2, 3, kKnots, kMultiplicities, 2, kPoles, kWeights, nullptr);
  EXPECT_EQ(Log(),
            "CKvWBSpline3D::CreateEntity\nDegree: 2\nNumberOfKnots: 3\n\t1\t3\n\t2\t1\n\t4\t3\nRational: 1\n"
            "NumberOfCtrlPoints: 2\n\t0 0 0 1\n\t2 5 0 2\nEntityName: (null)\nReturn: -5020\n");
}

TEST_F(LogOfCalls, SurfacesAndSheetsNameTheirEdgeStylesDifferently) {
  CKvWPlanarSurface plane;
  plane.CreateEntity({}, kX, kY, true, nullptr);
  const int shell = part->Shell(part->Faces(Polyhedron{{{}, kX, kY}, {{0, 1, 2}}}), false);
  CKvWSheetBody sheet;
  sheet.CreateEntity(1, &shell, nullptr, nullptr);
  // Drops the lines from making the plane, shell and sheet.
  Log();
  // The expected text keeps the log's own wording: this setter appears as SetEdgeLineType, the
  // sheet's thickness ends in a blank, and its transparency is labelled Visibility.
  plane.SetCurveLineType(2);
  sheet.SetEdgeLineThickness(3);
  sheet.SetTransparency(9);
  EXPECT_EQ(Log(),
            "CKvWPlanarSurface::SetEdgeLineType\nSetEdgeLineType: 2\nReturn: 0\n"
            "CKvWSheetBody::SetEdgeLineThickness\nEdgeLineThickness: 3 \nReturn: 0\n"
            "CKvWSheetBody::SetTransparency\nVisibility: 9\nReturn: 0\n");
}

}  // namespace
}  // namespace norvlumo::testing
