// The writers as a host calls them: with any document, and with whatever counts and pointers.
#include "norvlumo/journal/log_file.h"

#include <gmock/gmock.h>

#include <climits>
#include <filesystem>

#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

using ::testing::HasSubstr;

// Adds a count of the files beside the journal, because some writers put their data into a file of
// its own.
class LogFile : public JournalTest {
protected:
  std::size_t FileCount() const {
    // Made anew for every count, since walking a directory iterator to its end uses it up.
    const std::filesystem::directory_iterator files(
        std::filesystem::path(folder.File("log.xml")).parent_path());
    return static_cast<std::size_t>(std::distance(begin(files), end(files)));
  }
};

TEST_F(LogFile, WritesNothingWithoutAJournal) {
  CCatV5Module foreign;
  CCatiaV5File silent;
  const unsigned char pixels[] = {1, 2};
  const KvWCGRViewPlane plane;
  // Three ways to have no journal: no module, a module that is not a CCatiaV5File, and a
  // CCatiaV5File whose journal was never opened. The casts give the list a single element type.
  for (CCatV5Module* module :
       {static_cast<CCatV5Module*>(nullptr), &foreign, static_cast<CCatV5Module*>(&silent)}) {
    CLogFile::Point3D(kX, "A", 1, module);
    // The data is null as well, so the writer must find out that there is no journal before it
    // reads the mesh.
    CLogFile::CloudMesh(nullptr, nullptr, 1, module);
    CLogFile::CGRAnnotViewPlane(&plane, 1, module);
    CLogFile::CGRAnnotation(nullptr, 1, module);
    CLogFile::WritePixels(2, pixels, module);
  }
  // The one file is log.xml from the fixture. A second would mean that a writer made its data file
  // without a journal.
  EXPECT_EQ(FileCount(), 1U);

  // The same base pointer works once a journal is open. ExpectEntry wants number 1 here, so the
  // calls above must not have used up a number.
  CLogFile::Lump(3, 4, static_cast<CCatV5Module*>(&document));
  ExpectEntry("CKvWLump", 4, "<Vol>3</Vol>");
}

// Writers are given the largest and the smallest int as counts while the arrays stay null. They
// must tell the count and read nothing.
TEST_F(LogFile, CountsWithoutArraysGiveEmptyLists) {
  for (const int n : {INT_MAX, INT_MIN}) {
    KvWFaceTess face;
    face.nTriangles = face.nStrips = face.nFans = n;
    KvWEdgeTess edge;
    edge.nPoints = n;
    float vertices[3] = {};
    KvWBodyTess body;
    body.nVertices = body.Dimension = 3;
    body.Vertices = vertices;
    // One face and one edge really exist, so the writer goes on into their details and meets the
    // counts without arrays there.
    body.nFaces = body.nEdges = 1;
    body.FaceDetails = &face;
    body.EdgeData = &edge;
    body.nNormals = n;
    KvWWireTess wire;
    wire.nEdges = wire.nPoints = n;
    KvWDrwFlagNote note;
    note.nameCount = note.linkCount = n;
    KvWDrwGeometricalTolerance tolerance;
    tolerance.rowCount = tolerance.upperTextCount = n;
    KvWScene scene;
    scene.componentCount = n;
    KvWSectionPlane section;
    section.interferenceCount = n;
    KvWCloudMeshData mesh;
    mesh.pointCount = mesh.triangleCount = n;

    // NewText moves its mark on each call, so an expectation looks only at the writer just before
    // it.
    const auto expect = [&](const std::string& elements) { EXPECT_THAT(NewText(), HasSubstr(elements)); };
    const std::string count = std::to_string(n);
    CLogFile::BSplineSurf(3, n, nullptr, nullptr, 3, n, nullptr, nullptr, n, nullptr, nullptr, -1, document);
    expect("<Kn></Kn><Mult></Mult></VDir><nCtPt>" + count + "</nCtPt><CtPt></CtPt><Rat>0</Rat>");
    CLogFile::EdgeNURBS(1, 3, n, nullptr, nullptr, n, nullptr, nullptr, {0.5, 1}, -1, document);
    expect(Reals("<limSeg>0~,0~</limSeg><lmts>0~,0~</lmts>"));
    // The extra curve 5 is counted too. Adding 1LL keeps the sum out of int: for INT_MAX it is
    // 2147483648.
    CLogFile::EdgeCurve(n, nullptr, {}, {}, 0, 0, -1, document, 5);
    expect("<nP>" + std::to_string(n + 1LL) + "</nP><PC>5</PC>");
    CLogFile::Shell(n, nullptr, nullptr, true, -1, document);
    expect("<Face></Face><FOr></FOr>");
    CLogFile::GetSubCompData(1, n, nullptr, nullptr, nullptr, -1, document);
    expect("<SubCompData></SubCompData>");
    CLogFile::BodyVisualData(&body, -1, document);
    expect("<Coord></Coord></EdgeData>");
    CLogFile::CGRVisualData(n, nullptr, -1, document);
    expect(count + "</Number of EdgeTess:> \n");
    CLogFile::WireRepDetails(&wire, -1, document);
    expect("<Points></Points>");
    CLogFile::SetKvWDrwFlagNoteLogFile(&note, document);
    expect("<Name Size = \"" + count + "\">\n</Name>");
    CLogFile::SetKvWDrwGDTLogFile(&tolerance, document);
    expect(count + "</NRows>\n\n</ToleranceDetails>");
    CLogFile::Scenes(&scene, -1, document);
    expect("</CompCount><Visibility>");
    CLogFile::SectionPlane(&section, -1, document);
    expect("</nInterferences></InterferenceDetails>");
    CLogFile::CloudEntMesh(1, &mesh, -1, document);
    expect("<No_Of_Triangles>" + count + "<");
  }
}

TEST_F(LogFile, AMissingAnnotationIsAnEmptyOne) {
  // A null text note is no error: the call returns 0 and writes an entry with a text of size 0.
  EXPECT_EQ(CLogFile::SetKvWDrwTextLogFile(nullptr, document), 0);
  EXPECT_THAT(NewText(), HasSubstr("<Text Size = \"0\">\n</Text>\n<ViewSet>"));
}

// Their product is positive, but there are no points to read.
TEST_F(LogFile, AGridOfNegativeSizesHasNoPoints) {
  KvWCloudGridData grid;
  // -2 times -3 is 6, but the array holds one element, so testing the product alone would read
  // past it.
  grid.nU = -2;
  grid.nV = -3;
  grid.pointIndexes = new KvWCloudPointIndex[1];
  CLogFile::CloudEntGrid(1, &grid, -1, document);
  // The points go to log.CLD beside the journal. This read does not pass through NewText and its
  // flush, so the journal is closed first.
  document.CloseJournal();
  EXPECT_THAT(ReadWholeFile(folder.File("log.CLD")),
              HasSubstr("<PointIndex></PointIndex><Activation_Flag></Activation_Flag>"));
}

TEST_F(LogFile, PixelsAreToldOnlyWhenTheirFileHoldsThem) {
  const unsigned char pixels[] = {1, 2};
  // A negative count or null pixels must not even create the pixel file.
  CLogFile::WritePixels(-1, pixels, document);
  CLogFile::WritePixels(2, nullptr, document);
  EXPECT_EQ(FileCount(), 1U);
  // A folder with the name of the pixel file keeps that file from being opened. The journal must
  // then stay silent instead of naming pixels that were not stored.
  std::filesystem::create_directory(folder.File("log.CATCGRMatl"));
  CLogFile::WritePixels(2, pixels, document);
  EXPECT_EQ(NewText(), "");
}

TEST(KnotSpans, NeedNoPlaceForTheDistance) {
  const double knots[] = {0, 1, 2};
  // The place for the distance may be null; the span is still returned. 1.5 lies between the knots
  // 1 and 2, which is span 2.
  EXPECT_EQ(CLogFile::tmpGetSegmentAndParamFromGlobalParam(1.5, nullptr, 3, knots), 2);
}

TEST_F(LogFile, EnumerationsAreWords) {
  for (const auto& [type, word] :
       {std::pair{0, "GeometricalSet"}, {1, "HybridBodySet"}, {3, "Ordered GeometricalSet"}}) {
    KvWBodyProp body;
    body.bodyType = type;
    CLogFile::InitCatpart(KvWV5Rx{9}, &body, document);
    EXPECT_THAT(NewText(), HasSubstr("<BodyType>" + std::string(word) + "</BodyType>"));
  }
  // Values without a word of their own, such as 3, fall back to KvW_UNKNOWN, the same word as 0.
  for (const auto& [source, word] : {std::pair{0, "KvW_UNKNOWN"}, {2, "KvW_BOUGHT"}, {3, "KvW_UNKNOWN"}}) {
    KvWFileProperties properties;
    properties.source = source;
    CLogFile::SetFilePropLogFile(properties, 1, document);
    EXPECT_THAT(NewText(), HasSubstr("<KvSource>" + std::string(word) + "</KvSource>"));
  }
  KvWSectionPlane section;
  section.resultsWindow = new KvWResultsWindow;
  // The grid is reached through the results window, so both have to be there for Mode and Style to
  // be told.
  section.resultsWindow->gridDetails = new KvWGridDetails{.mode = 2, .style = 1};
  CLogFile::SectionPlane(&section, 0, document);
  EXPECT_THAT(NewText(), HasSubstr("<Mode>KvWAbsolute</Mode><Style>KvWCrosses</Style>"));
}

}  // namespace
}  // namespace norvlumo::testing
