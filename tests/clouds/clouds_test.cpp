// What the reader gives of a cloud is what the host gave.
#include <gmock/gmock.h>

#include <cstring>

#include "norvlumo/entities/clouds/cloud_records.h"
#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

constexpr KvWVector kSquare[] = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0.1}};
// Wider than the points of the square, so a box passed through from the host can't be mistaken for
// one computed from the points.
constexpr KvWBoundingBox kBox{{-1, -2, -3}, {4, 5, 6}};
constexpr KvCloudBox kBoxRead{-1, -2, -3, 4, 5, 6};

KvWCloudPoints* NewSquare() {
  auto* points = new KvWCloudPoints;
  points->count = 4;
  // Three floats for each point. The last height of 0.5 is exact in a float, so it can be compared
  // with a plain literal, unlike the 0.1 of kSquare.
  points->coordinates = new float[12]{0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 1, 0.5F};
  std::ranges::copy(kBox.min, points->min);
  std::ranges::copy(kBox.max, points->max);
  return points;
}

// Points 3 and 0. The flags of the first would announce bytes that are not there.
template <typename Data>
Data TwoEntries() {
  Data data;
  data.pointIndexes = new KvWCloudPointIndex[2]{{3, 0xFF}, {0, 1}};
  data.box = kBox;
  // A grid has no count of its own but the product of its sides, here 2 * 1, which must match the
  // two entries.
  if constexpr (std::is_same_v<Data, KvWCloudGridData>) {
    data.nU = 2, data.nV = 1;
  } else {
    data.count = 2;
  }
  return data;
}

// In session mode. The parameter is the release.
class Clouds : public ::testing::TestWithParam<Release> {
protected:
  // The release is set before the file is created, as the file is written for it. The tests then
  // create their entities in this one open file.
  void SetUp() override {
    KvWBodyProp body;
    session_.Module().InitializeCATPart(&body, KvWV5Rx(IndexOf(GetParam())), false);
    ASSERT_GT(session_.Module().CreateV5File(path_.c_str(), folder_.File("Clouds.xml").c_str(),
                                             journalResult_, false),
              0);
  }
  // Runs before the members are destroyed, so the document is released while the session and the
  // directory still exist. The copy is needed because the address of a CKvPart pointer doesn't
  // convert to that of a CKvObject pointer. part_ is null where a test returned before opening.
  ~Clouds() override {
    CKvObject* object = part_;
    if (object != nullptr) ReleaseReaderObject(&object);
  }

  // The file has to be closed before it can be surveyed and opened. A failed ASSERT leaves only
  // this function, so callers wrap the call in ASSERT_NO_FATAL_FAILURE; otherwise they would go on
  // with a null part_.
  void CloseAndOpen(std::string_view figures) {
    ASSERT_GE(session_.Module().CloseV5File(0), 0);
    const Json survey = SurveyDocument(path_);
    EXPECT_EQ(survey["problems"].Print(), "[]");
    EXPECT_EQ(survey["clouds"].Print(), figures);
    DefaultLoadOptions().loadFeatures = DefaultLoadOptions().loadCgr = 1;
    part_ = OpenPartDocument(path_.c_str(), nullptr, ::DocumentKind::kProbe);
    ASSERT_NE(part_, nullptr);
  }

  // The order of the members matters: path_ is built from folder_, which must be declared before
  // it.
  ScratchDirectory folder_;
  RunningSession session_;
  const std::string path_ = folder_.File("Clouds.CATPart");
  int journalResult_ = 0;
  CKvPart* part_ = nullptr;
};

TEST_P(Clouds, StandAlone) {
  KvWCloudPolygon polygon;
  polygon.points = NewSquare();
  polygon.triangleCount = 2;
  // Corners count from 1, so 5 is one beyond the four points and the mesh is refused. With 4 in
  // its place the same handle can be used again.
  polygon.triangleIndexes = new int[6]{1, 2, 3, 3, 2, 5};
  CKvWCloudMesh mesh;
  EXPECT_EQ(mesh.CreateEntity(&polygon, "Skin"), -6017);
  polygon.triangleIndexes[5] = 4;
  ASSERT_GT(mesh.CreateEntity(&polygon, "Skin"), 0);
  EXPECT_EQ(mesh.SetTransparency(100), 0);
  EXPECT_EQ(mesh.SetColor({10, 20, 30}), 0);
  EXPECT_EQ(mesh.SetLayer(300, nullptr), 0);
  EXPECT_EQ(mesh.SetPublication("Skin"), 0);

  KvWCloudBody points;
  points.points = NewSquare();
  CKvWCloudOfPoint cloud;
  EXPECT_EQ(cloud.CreateEntity(&points, nullptr), -6016);
  // One byte for each point; the cloud is refused without them. Active are the points {1, 0, 0}
  // and {1, 1, 0.5}, which give the box of the body below, while the box of the cloud spans all
  // four.
  points.activations = new unsigned char[4]{0, 1, 0, 1};
  // A box of zeros counts as none given, so the reader's boxes must come from the points.
  std::ranges::fill(points.points->min, 0);
  std::ranges::fill(points.points->max, 0);
  ASSERT_GT(cloud.CreateEntity(&points, nullptr), 0);
  EXPECT_EQ(cloud.SetColor({1, 2, 3}), 0);
  EXPECT_EQ(cloud.SetVisibility(KvW_HIDE), 0);
  // Two squares make 8 points, and only the mesh is shown because the cloud is hidden.
  ASSERT_NO_FATAL_FAILURE(CloseAndOpen(R"({"points": 8, "triangles": 2, "shown": 1})"));

  const auto first = part_->GetCloudBody(0);
  // Kept in a variable because read refers to the object it holds.
  const auto member = first->GetMember(0);
  const auto& read = dynamic_cast<const CKvCloudMesh&>(*member);
  std::array<float, 3> corner{};
  KvRgb color;
  bool isSet = false;
  KvCloudBox box{};
  EXPECT_STREQ(read.GetName(), "Skin");
  EXPECT_EQ(read.IsShown(), 1);
  EXPECT_EQ(part_->GetCloudBody(1)->IsShown(), 0);
  EXPECT_THAT(read.GetTriangle(1), ElementsAre(3, 2, 4));
  EXPECT_TRUE(read.GetPoint(4, corner));
  EXPECT_THAT(corner, ElementsAre(1, 1, 0.5));
  EXPECT_EQ(read.GetColor(color, isSet), 1);
  EXPECT_EQ(std::tuple(color.red, color.green, color.blue, isSet), std::tuple(10, 20, 30, true));
  EXPECT_EQ(read.GetLayer(), 300);
  first->GetBoundingBox(box);
  EXPECT_EQ(box, kBoxRead);
  part_->GetCloudBody(1)->GetBoundingBox(box);
  EXPECT_THAT(box, ElementsAre(1, 0, 0, 1, 1, 0.5)) << "around the active points";
  const auto cloudRead = part_->GetCloudBody(1)->GetMember(0);
  EXPECT_EQ(dynamic_cast<const CKvCloudEntries&>(*cloudRead).GetBoundingBox(box), 1);
  EXPECT_THAT(box, ElementsAre(0, 0, 0, 1, 1, 0.5)) << "around all, since its host gave none";
  EXPECT_THAT(ReadWholeFile(folder_.File("Clouds.xml")), ::testing::HasSubstr("CKvWCLOUDOFPOINTSCOLOR"));
}

TEST_P(Clouds, OnAPointSet) {
  const int set = CKvWCloudPointSet().CreateEntity(4, kSquare, false);
  // Older releases have no point sets. The test ends here with the file never opened for reading,
  // so part_ stays null.
  if (GetParam() < kR19) {
    EXPECT_EQ(set, -6220);
    return;
  }
  const int otherSet = CKvWCloudPointSet().CreateEntity(2, kSquare, true);
  auto points = TwoEntries<KvWCloudOfPointsData>();
  auto scan = TwoEntries<KvWCloudScanData>();
  auto grid = TwoEntries<KvWCloudGridData>();
  KvWCloudMeshData mesh;
  mesh.pointCount = 3;
  // Two steps of numbering: these entries count the points of the set from 0, and the triangle's
  // corners count these entries from 1. Corner 1 is entry 3, the fourth point, so the triangle {1,
  // 2, 3} reads back as {4, 2, 3}.
  mesh.pointIndexes = new int[3]{3, 1, 2};
  mesh.triangleCount = 1;
  mesh.triangleIndexes = new int[3]{1, 2, 3};

  CKvWCloudGeomEntity maker;
  // The scan and the grid come first since the groups below name them by id.
  const int scanId = maker.CreateCloudScan(set, &scan), gridId = maker.CreateCloudGrid(set, &grid);
  const int members[] = {maker.CreateCloudOfPoints(set, &points), maker.CreateCloudMesh(set, &mesh),
                         maker.CreateCloudSetOfScan(set, 1, &scanId, kBox),
                         maker.CreateCloudSetOfGrid(set, 1, &gridId, kBox)};
  // From here on each call breaks one rule: a scan is no point set, entry 3 is beyond a set of two
  // points, a group of grids can't hold a scan, and a group must lie on the same set as its
  // members.
  EXPECT_EQ(maker.CreateCloudScan(scanId, &scan), -6018);
  EXPECT_EQ(maker.CreateCloudOfPoints(otherSet, &points), -6016) << "it has no point 3";
  EXPECT_EQ(maker.CreateCloudMesh(otherSet, &mesh), -6017);
  EXPECT_EQ(maker.CreateCloudSetOfGrid(set, 1, &scanId, kBox), -6020);
  EXPECT_EQ(maker.CreateCloudSetOfScan(otherSet, 1, &scanId, kBox), -6020);
  // 65536 * 65536 is 2^32, which is 0 when cut to 32 bits. The size must be refused before the two
  // entries are taken for a full grid.
  grid.nU = grid.nV = 1 << 16;
  EXPECT_EQ(maker.CreateCloudGrid(set, &grid), -6020);
  CKvWCloudGeomBody body;
  EXPECT_EQ(body.CreateEntity(set, 0, members, kBox, nullptr), -6019);
  // The point set itself is no member, and members made on one set can't form a body on another.
  // The refusals don't use up the handle, which succeeds after them.
  EXPECT_EQ(body.CreateEntity(set, 1, &set, kBox, nullptr), -6020);
  EXPECT_EQ(body.CreateEntity(otherSet, 4, members, kBox, nullptr), -6020);
  ASSERT_GT(body.CreateEntity(set, 4, members, kBox, nullptr), 0);
  // Only the four points of set are counted; otherSet carries no body.
  ASSERT_NO_FATAL_FAILURE(CloseAndOpen(R"({"points": 4, "triangles": 1, "shown": 1})"));

  const auto read = part_->GetCloudBody(0);
  ASSERT_EQ(read->GetMemberCount(), 4);
  EXPECT_STREQ(read->GetPointSet()->GetName(), "NORVCloudGeometry");
  EXPECT_THAT(dynamic_cast<CKvCloudMesh&>(*read->GetMember(1)).GetTriangle(0), ElementsAre(4, 2, 3));
  // Member 1 is the mesh, checked above. Member 0 is a plain list of points, while 2 and 3 are
  // groups whose first member is the list to check.
  for (const int index : {0, 2, 3}) {
    const auto member = read->GetMember(index);
    const auto* group = dynamic_cast<const CKvCloudSet*>(member.get());
    const auto inner = group == nullptr ? nullptr : group->GetMember(0);
    // Both candidates are held in variables of the loop, so the reference stays valid whichever is
    // chosen.
    const auto& list = dynamic_cast<const CKvCloudEntries&>(inner ? *inner : *member);
    KvCloudBox box{};
    Coordinates point{};
    // Starts as true, so that the false expected below can only come from the reader. The 0xFF
    // flags came without any colour and must not announce one.
    bool hasColor = true;
    EXPECT_EQ(list.GetType(), index == 0 ? 401 : 400 + index);
    // Entry 0 refers to point 3, hence the last corner of the square. Entry 2 is past the two
    // entries and gives 3 instead of 1.
    EXPECT_EQ(list.GetPoint(0, point), 1);
    EXPECT_THAT(point, ElementsAre(1, 1, 0.1));
    EXPECT_EQ(list.GetPoint(2, point), 3);
    list.HasPointColor(0, hasColor);
    EXPECT_FALSE(hasColor);
    EXPECT_EQ(list.GetBoundingBox(box), 1);
    EXPECT_EQ(box, kBoxRead);
    if (group == nullptr) continue;
    group->GetBoundingBox(box);
    EXPECT_EQ(box, kBoxRead);
  }
}

TEST_P(Clouds, WithoutABoxHaveThatOfTheirPoints) {
  if (GetParam() < kR19) return;
  KvWCloudPolygon polygon;
  polygon.points = new KvWCloudPoints;
  polygon.points->count = polygon.triangleCount = 1;
  polygon.points->coordinates = new float[3]{7, 8, 9};
  // All three corners may be the same point, which keeps the mesh to a single point and its box
  // easy to follow.
  polygon.triangleIndexes = new int[3]{1, 1, 1};
  const int standAlone = CKvWCloudMesh().CreateEntity(&polygon, nullptr);
  const int set = CKvWCloudPointSet().CreateEntity(4, kSquare, true);
  KvWCloudMeshData mesh;
  mesh.pointCount = mesh.triangleCount = 1;
  mesh.pointIndexes = new int[1]{2};
  mesh.triangleIndexes = new int[3]{1, 1, 1};
  auto scan = TwoEntries<KvWCloudScanData>();
  // The scan now holds points 3 and 1, {1, 1, 0.1} and {1, 0, 0}. It no longer reaches x = 0, so
  // its box differs from that of the whole square.
  scan.pointIndexes[1].index = 1;
  scan.box = {};

  CKvWCloudGeomEntity maker;
  const int scanId = maker.CreateCloudScan(set, &scan);
  // A stand-alone mesh may also be a member, although it lies on no point set.
  const int members[] = {maker.CreateCloudSetOfScan(set, 1, &scanId, {}), maker.CreateCloudMesh(set, &mesh),
                         standAlone};
  ASSERT_GT(CKvWCloudGeomBody().CreateEntity(set, 3, members, {}, nullptr), 0);
  ASSERT_NO_FATAL_FAILURE(CloseAndOpen(R"({"points": 5, "triangles": 2, "shown": 2})"));

  // Body 0 is the stand-alone mesh, which was created first.
  const auto body = part_->GetCloudBody(1);
  const auto read = body->GetMember(0);
  const auto& scans = dynamic_cast<const CKvCloudSet&>(*read);
  KvCloudBox box{};
  dynamic_cast<const CKvCloudScan&>(*scans.GetMember(0)).GetBoundingBox(box);
  EXPECT_THAT(box, ElementsAre(1, 0, 0, 1, 1, 0.1F));
  scans.GetBoundingBox(box);
  EXPECT_THAT(box, ElementsAre(1, 0, 0, 1, 1, 0.1F));
  body->GetBoundingBox(box);
  // The box joins those of all members: the mesh on the set adds {0, 1, 0} and so the lowest x,
  // the scan gives the lowest y, and the stand-alone point {7, 8, 9} gives the upper corner.
  EXPECT_THAT(box, ElementsAre(0, 0, 0, 7, 8, 9));
}

INSTANTIATE_TEST_SUITE_P(Releases, Clouds, ::testing::Values(kR10, kR13, kR17, kR19, kR20, kR21, kR22, kR32));

TEST(CloudFactory, HandsOutEveryKind) {
  ScratchDirectory folder;
  RunningSession session;
  const std::string path = folder.File("Bound.CATPart");
  KvWPartOpt options;
  options.filePath = path.c_str();
  options.release = KvWV5Rx(22);
  CKvWCATPart* part = nullptr;
  ASSERT_GE(session.Module().CreateV5CATPart(&options, part), 0);
  KvWBodyProp set;
  set.bodyType = 0;
  const int body = part->CreateBody(&set, 0);
  // Owns what the factory hands out. The references returned by make stay valid as the vector
  // grows, since only the pointers move. The handles are destroyed after the part is closed.
  std::vector<std::unique_ptr<CKvWEntity>> handles;
  const auto make = [&](int kind) -> CKvWEntity& {
    CKvWEntity* handle = nullptr;
    EXPECT_EQ(part->CreateKvWEntity(kind, handle, body), 0);
    return *handles.emplace_back(handle);
  };
  // The cast to a reference throws if the number yields another class, so each call also checks
  // which class belongs to its number.
  EXPECT_EQ(dynamic_cast<CKvWCloudOfPoint&>(make(26)).CreateEntity(nullptr, nullptr), -6016);
  auto& withoutData = dynamic_cast<CKvWCloudMesh&>(make(27));
  EXPECT_EQ(withoutData.CreateEntity(nullptr, nullptr), -6017);
  EXPECT_EQ(withoutData.CreateEntity(nullptr, nullptr), -12003) << "it is used";
  KvWCloudPolygon badCorner;
  badCorner.points = NewSquare();
  badCorner.triangleCount = 1;
  badCorner.triangleIndexes = new int[3]{1, 2, 5};
  auto& refused = dynamic_cast<CKvWCloudMesh&>(make(27));
  EXPECT_EQ(refused.CreateEntity(&badCorner, nullptr), -6017);
  // The same bad data gives another result the second time: after a refusal, a handle from the
  // factory answers -1 instead of checking the corners again.
  EXPECT_EQ(refused.CreateEntity(&badCorner, nullptr), -1) << "it is empty";
  const int points = dynamic_cast<CKvWCloudPointSet&>(make(29)).CreateEntity(4, kSquare, true);
  auto scan = TwoEntries<KvWCloudScanData>();
  const int member = dynamic_cast<CKvWCloudGeomEntity&>(make(30)).CreateCloudScan(points, &scan);
  EXPECT_GT(dynamic_cast<CKvWCloudGeomBody&>(make(31)).CreateEntity(points, 1, &member, kBox, ""), 0);
  EXPECT_EQ(CKvWCloudGeomEntity().CreateCloudScan(points, &scan), -1) << "it belongs to no document";
  ASSERT_GE(session.Module().CloseV5CATPart(part), 0);
  // The four points are those of the set; the refused meshes have left none.
  EXPECT_EQ(SurveyDocument(path)["clouds"]["points"].Integer(), 4);
}

TEST(NeighbourTriangles, PairOffInTheirOrder) {
  // For each triangle come the neighbours across its edges 1-2, 2-3 and 3-1, counted from 1, with
  // 0 for none. The triangles {1, 2, 3} and {3, 2, 4} share the edge 2-3, the second edge of one
  // and the first of the other.
  EXPECT_THAT(FindNeighbourTriangles(std::vector{1, 2, 3, 3, 2, 4}), ElementsAre(0, 2, 0, 1, 0, 0));
  // Three triangles meet at the edge 1-2. The first two are paired, though they run along it in
  // the same direction, and the third is left with 0.
  EXPECT_THAT(FindNeighbourTriangles(std::vector{1, 2, 3, 1, 2, 4, 2, 1, 5}),
              ElementsAre(2, 0, 0, 1, 0, 0, 0, 0, 0));
}

TEST(NeighbourTriangles, AreThoseOfRealMeshes) {
  NORVLUMO_NEED_SAMPLES();
  std::size_t triangles = 0;
  for (const std::string& path : Samples(".CATPart")) {
    const WholeDocument document(path);
    for (const EntityRecord& record : document.GetRecord().entities) {
      // Null for records of other kinds, which are skipped.
      const auto* mesh = dynamic_cast<const CloudMeshData*>(record.data.get());
      if (mesh == nullptr) continue;
      std::vector<int> corners;
      std::vector<std::uint32_t> stored;
      for (const auto& triangle : mesh->corners)
        corners.insert(corners.end(), triangle.begin(), triangle.end());
      for (const auto& triangle : mesh->neighbours)
        stored.insert(stored.end(), triangle.begin(), triangle.end());
      // The computed neighbours must equal those stored in the file, in the same order of
      // triangles and edges.
      EXPECT_TRUE(FindNeighbourTriangles(corners) == stored) << path;
      triangles += mesh->corners.size();
    }
  }
  // Without this the test would also pass if no sample held a mesh.
  EXPECT_GT(triangles, 0u);
  std::printf("%zu triangles\n", triangles);
}

}  // namespace
}  // namespace norvlumo::testing
