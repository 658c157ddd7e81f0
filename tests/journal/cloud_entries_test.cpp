/*
 * Checks the two places where clouds are told: an entry in the journal with names and counts, and
 * a block in the separate cloud file with the coordinates, indexes and flags. A test logs its
 * clouds, compares each entry at once, and then closes the journal to compare the cloud file as a
 * whole. The blocks there follow the order of the calls. Clouds with their own points are marked
 * by a position, the others by the number of their entity.
 */
#include "norvlumo/journal/log_file.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

// It also closes the block, so expected texts that use it must not add the end tag. The mesh with
// its own points spells these tags Min_ext and Max_ext and cannot use it.
constexpr char kZeroBox[] =
    "<Min_Ext>0.000000,0.000000,0.000000</Min_Ext><Max_Ext>0.000000,0.000000,0.000000</Max_Ext></Cloud_Data>";

class CloudEntries : public JournalTest {
protected:
  // What the journal's cloud file holds between its root's tags, once the journal is closed.
  std::string ClosedCloudFile() {
    // The end tag of the root is only expected after closing, so nothing can be logged to this
    // journal once a test has called this.
    document.CloseJournal();
    const std::string content = ReadWholeFile(folder.File("log.CLD"));
    EXPECT_TRUE(content.starts_with("<cloudFile>") && content.ends_with("</cloudFile>")) << content;
    // The start tag has 11 characters and the end tag 12, which makes the 23 to take off.
    return content.substr(11, content.size() - 23);
  }
};

TEST_F(CloudEntries, TellCloudsWithPointsOfTheirOwn) {
  KvWCloudPolygon mesh;
  mesh.points = new KvWCloudPoints;
  mesh.points->count = 3;
  mesh.points->coordinates = new float[9]{0, 0, 0, 1, 0, 0, 0, 1.5F, 0};
  // The box is written as it is given and not worked out from the points: one point has 1.5 as its
  // y, yet Max_ext tells 1,0,0.
  mesh.points->max[0] = 1;
  mesh.triangleCount = 1;
  mesh.triangleIndexes = new int[3]{1, 2, 3};
  // Both clouds below carry this position, in their entries and in their blocks, as nothing
  // changes it in between.
  document.cloudPosition = 4;
  CLogFile::CloudMesh(&mesh, "M", 5, document);
  ExpectEntry("CKvWCLOUDMESH", 5,
              "<EN>M</EN>\n<No_of_Points>3</No_of_Points><No_of_Triangles>1</No_of_Triangles>"
              "<CloudPosition>4</CloudPosition>");

  KvWCloudBody cloud;
  cloud.points = new KvWCloudPoints;
  cloud.points->count = 2;
  cloud.points->coordinates = new float[6]{0, 0, -0.25F, 1, 2, 3};
  // The flags are bytes but must be written as numbers, 200 and not a character.
  cloud.activations = new unsigned char[2]{1, 200};
  // A null name becomes "Default". The protection flag is 1 in the file without being set here.
  CLogFile::CloudOfPoints(&cloud, nullptr, 6, document);
  ExpectEntry("CKvWCLOUDOFPOINTS", 6,
              "<EN>Default</EN>\n<No_of_Points>2</No_of_Points><CloudPosition>4</CloudPosition>");

  EXPECT_EQ(
      ClosedCloudFile(),
      std::string("<Cloud_Data CloudPosition = \"4\" ><Point_Coordinates>0.000000,0.000000,0.000000,"
                  "1.000000,0.000000,0.000000,0.000000,1.500000,0.000000</Point_Coordinates>"
                  "<Triangle_Indices>1,2,3</Triangle_Indices><Min_ext>0.000000,0.000000,0.000000</Min_ext>"
                  "<Max_ext>1.000000,0.000000,0.000000</Max_ext></Cloud_Data>"
                  "<Cloud_Data CloudPosition = \"4\" ><Point_Coordinates>0.000000,0.000000,-0.250000,"
                  "1.000000,2.000000,3.000000</Point_Coordinates><Activation_Flag>1,200</Activation_Flag>"
                  "<Protection_Flag>1</Protection_Flag>") +
          kZeroBox);
}

TEST_F(CloudEntries, TellPointSetsAndBodies) {
  const KvWVector point{1, 2, 3};
  CLogFile::CloudPointSet(1, &point, true, 2, document);
  // The flag that is passed as true appears as Write_Float in the entry, and the block of a point
  // set ends without a box.
  ExpectEntry("CKvWCLOUDPOINTSET", 2, "<No_of_Points>1</No_of_Points><Write_Float>1</Write_Float>");
  const int entities[] = {5, 8};
  CLogFile::CloudBody(2, 2, entities, {}, "B", 3, document);
  ExpectEntry("CKvWCLOUDGEOMBODY", 3,
              "<EN>B</EN>\n<ID_Point_Set>2</ID_Point_Set><No_of_Cld_Entities>2</No_of_Cld_Entities>");
  EXPECT_EQ(
      ClosedCloudFile(),
      std::string("<Cloud_Data EID=\"2\">\n<Point_Coordinates>1.000000,2.000000,3.000000"
                  "</Point_Coordinates></Cloud_Data><Cloud_Data EID=\"3\">\n<Entity_IDs>5,8</Entity_IDs>") +
          kZeroBox);
}

TEST_F(CloudEntries, TellEntitiesOfAPointSet) {
  KvWCloudGridData grid;
  grid.nU = 1;
  grid.nV = 2;
  // One by two points need two pairs. The file splits them into separate lists: the indexes 4,9
  // and the activations 1,0.
  grid.pointIndexes = new KvWCloudPointIndex[2]{{4, 1}, {9, 0}};
  CLogFile::CloudEntGrid(2, &grid, 3, document);
  ExpectEntry("CLOUDGRID", 3,
              "<ID_Point_Set>2</ID_Point_Set><No_of_Points_in_U>1</No_of_Points_in_U>"
              "<No_of_Points_in_V>2</No_of_Points_in_V>");

  KvWCloudMeshData mesh;
  mesh.pointCount = 3;
  mesh.pointIndexes = new int[3]{5, 6, 7};
  // These refer to the three points of the mesh counted from 1, while pointIndexes picks the
  // points from the set.
  mesh.triangleCount = 1;
  mesh.triangleIndexes = new int[3]{1, 2, 3};
  CLogFile::CloudEntMesh(2, &mesh, 4, document);
  ExpectEntry(
      "CLOUDMESH", 4,
      "<ID_Point_Set>2</ID_Point_Set><No_of_Points>3</No_of_Points><No_Of_Triangles>1</No_Of_Triangles>");

  KvWCloudOfPointsData points;
  KvWCloudScanData scan;
  points.count = scan.count = 1;
  // Only the cloud of points is protected; the scan keeps its default, so the same data gives 1 in
  // one block and 0 in the other.
  points.protection = true;
  points.pointIndexes = new KvWCloudPointIndex[1]{{4, 1}};
  scan.pointIndexes = new KvWCloudPointIndex[1]{{4, 1}};
  CLogFile::CloudEntPoints(2, &points, 5, document);
  ExpectEntry("CLOUDOFPOINTS", 5, "<ID_Point_Set>2</ID_Point_Set><No_of_Points>1</No_of_Points>");
  CLogFile::CloudEntScan(2, &scan, 6, document);
  ExpectEntry("CLOUDSCAN", 6, "<ID_Point_Set>2</ID_Point_Set><No_of_Points>1</No_of_Points>");

  const int members[] = {5, 8};
  // Sets hold just the numbers of their members. Grids and scans differ in the tag for the count
  // and in the tag for the list.
  CLogFile::CloudEntSetOfGrids(2, 2, members, {}, 7, document);
  ExpectEntry("CLOUDSETOFGRID", 7, "<ID_Point_Set>2</ID_Point_Set><No_of_Grids>2</No_of_Grids>");
  CLogFile::CloudEntSetOfScans(2, 2, members, {}, 8, document);
  ExpectEntry("CLOUDSETOFSCAN", 8, "<ID_Point_Set>2</ID_Point_Set><No_of_Scans>2</No_of_Scans>");

  const std::string box = kZeroBox;
  EXPECT_EQ(
      ClosedCloudFile(),
      "<Cloud_Data EID=\"3\">\n<PointIndex>4,9</PointIndex><Activation_Flag>1,0</Activation_Flag>" + box +
          "<Cloud_Data EID=\"4\">\n<PointIndex>5,6,7</PointIndex><Triangle_Indices>1,2,3</Triangle_Indices>" +
          box +
          "<Cloud_Data EID=\"5\">\n<PointIndex>4</PointIndex><Activation_Flag>1</Activation_Flag>"
          "<Protection_Flag>1</Protection_Flag>" +
          box +
          "<Cloud_Data EID=\"6\">\n<PointIndex>4</PointIndex><Activation_Flag>1</Activation_Flag>"
          "<Protection_Flag>0</Protection_Flag>" +
          box + "<Cloud_Data EID=\"7\">\n<GridIDs>5,8</GridIDs>" + box +
          "<Cloud_Data EID=\"8\">\n<ScanIDs>5,8</ScanIDs>" + box);
}

// A refused call leaves what it was given, and an empty block.
TEST_F(CloudEntries, TellRefusedCalls) {
  CLogFile::CloudMesh(nullptr, "M", -6017, document);
  ExpectEntry("CKvWCLOUDMESH", -6017,
              "<EN>M</EN>\n<No_of_Points>0</No_of_Points><No_of_Triangles>0</No_of_Triangles>"
              "<CloudPosition>0</CloudPosition>");
  KvWCloudBody cloud;
  cloud.points = new KvWCloudPoints;
  // A count without coordinates: the entry must repeat the 7 without reading any points.
  cloud.points->count = 7;
  CLogFile::CloudOfPoints(&cloud, "C", -6016, document);
  ExpectEntry("CKvWCLOUDOFPOINTS", -6016,
              "<EN>C</EN>\n<No_of_Points>7</No_of_Points><CloudPosition>0</CloudPosition>");
  // With no points behind it, such a count must not lead to a loop over them or to memory for
  // them. The entry tells it unchanged, and the list in the file stays empty.
  CLogFile::CloudPointSet(2'000'000'000, nullptr, false, -6018, document);
  ExpectEntry("CKvWCLOUDPOINTSET", -6018,
              "<No_of_Points>2000000000</No_of_Points><Write_Float>0</Write_Float>");
  // The error number serves as the number of the entity. Only the last block is compared here.
  EXPECT_TRUE(ClosedCloudFile().ends_with(
      "<Cloud_Data EID=\"-6018\">\n<Point_Coordinates></Point_Coordinates></Cloud_Data>"));
}

TEST_F(CloudEntries, LeaveNoFileWithoutClouds) {
  // Nothing was logged, so closing the journal must not leave an empty cloud file behind.
  document.CloseJournal();
  EXPECT_FALSE(std::filesystem::exists(folder.File("log.CLD")));
}

// The journal does not depend on its cloud file.
TEST_F(CloudEntries, AreWrittenWithoutTheirFile) {
  // A folder of that name keeps the file from being opened. The entry must still be written, and
  // closing must cope as well.
  std::filesystem::create_directory(folder.File("log.CLD"));
  CLogFile::CloudPointSet(0, nullptr, false, 2, document);
  ExpectEntry("CKvWCLOUDPOINTSET", 2, "<No_of_Points>0</No_of_Points><Write_Float>0</Write_Float>");
  document.CloseJournal();
}

}  // namespace
}  // namespace norvlumo::testing
