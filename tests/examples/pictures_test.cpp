// The hosts that write what a document shows, run as their users run them.
#include <gmock/gmock.h>

#include <cstdlib>
#include <sstream>

#include "norvlumo/norvlumo.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using ::testing::HasSubstr;

// Runs the programs that turn documents into an STL, a drawn sheet or a list of a drawing, and
// checks what they print. The documents are either written here through a session or taken from
// the samples. Output and errors go to separate files, both replaced at each Run, and the longer
// form of Run can send the output to another place, such as a full disk. No change of folder is
// made, so paths are given in full.
class Pictures : public ::testing::Test {
protected:
  bool Run(const std::string& host, const std::string& file) { return Run(host, file, scratch_.File("out")); }
  bool Run(const std::string& host, const std::string& file, const std::string& output) {
    const std::string command =
        '"' + host + "\" \"" + file + "\" >" + output + " 2>" + scratch_.File("errors");
    return std::system(command.c_str()) == 0;
  }
  std::string Printed() { return ReadWholeFile(scratch_.File("out")); }
  std::string Errors() { return ReadWholeFile(scratch_.File("errors")); }

  ScratchDirectory scratch_;
};

// Needs a running session, which the caller has to hold. The file is closed on return, so it can
// be added to a product or read by a host at once.
void WriteTriangle(const std::string& path) {
  CCatV5Module* module = CCatiaV5Session::GetSessionObject();
  module->InitializeCATCGR(KvWV5Rx(9), false);
  const int document = module->CreateV5File(path.c_str(), false);
  float vertices[] = {0, 0, 0, 10, 0, 0, 0, 10, 0};
  int corners[] = {0, 1, 2};
  // The corners are each sqrt(50), about 7.07, from the centre (5, 5, 0), so a radius of 8
  // encloses the triangle.
  KvWFaceTess face{.FaceBoundingSphereData = {8, {5, 5, 0}},
                   .FaceNormal = {0, 0, 1},
                   .nTriangles = 1,
                   .TriangleIndices = corners};
  // The count is 9 for three corners, as it counts the single floats.
  KvWBodyTess body{.nVertices = 9,
                   .Vertices = vertices,
                   .nFaces = 1,
                   .FaceDetails = &face,
                   .BodyBoundingSphereData = {8, {5, 5, 0}},
                   .material = {}};
  EXPECT_EQ(CKvWSheetBody().SetVisualData(&body), 0);
  EXPECT_EQ(module->CloseV5File(document), 1);
}

TEST_F(Pictures, AnStlHasWhatAProductShowsInItsPlace) {
  const RunningSession session;
  CCatV5Module* module = CCatiaV5Session::GetSessionObject();
  for (const char* name : {"Sail.cgr", "Gone.cgr"}) WriteTriangle(scratch_.File(name));
  module->InitializeCATProduct(KvWV5Rx(9));
  const int product = module->CreateV5File(scratch_.File("Boat.CATProduct").c_str(), false);
  // A quarter turn about z and then a shift by 50 in x. The corner (10, 0, 0) goes to (50, 10, 0)
  // and (0, 10, 0) goes to (40, 0, 0), as the STL below has them.
  const KvWTransform turned{{0, 1, 0, 0, -1, 0, 0, 0, 0, 0, 1, 0, 50, 0, 0, 1}};
  module->AddExistingComponent(scratch_.File("Sail.cgr").c_str(), &turned, 0);
  const int hidden = module->AddExistingComponent(scratch_.File("Sail.cgr").c_str(), nullptr, 0);
  EXPECT_EQ(module->SetComponentVisibility(hidden, KvW_HIDE), 0);
  module->AddExistingComponent(scratch_.File("Gone.cgr").c_str(), nullptr, 0);
  EXPECT_EQ(module->CloseV5File(product), 1);
  // Removed only after the product is closed, so the product keeps a link to a file that is gone.
  std::filesystem::remove(scratch_.File("Gone.cgr"));

  // A lost component does not fail the run. One facet is written, that of the turned sail: the
  // hidden copy is left out, and the lost file is named on standard error.
  EXPECT_TRUE(Run(WRITE_STL, scratch_.File("Boat.CATProduct")));
  EXPECT_EQ(Printed(),
            "solid norvlumo\nfacet normal 0 0 0\nouter loop\nvertex 50 0 0\nvertex 50 10 0\nvertex 40 0 0\n"
            "endloop\nendfacet\nendsolid norvlumo\n");
  EXPECT_THAT(Errors(), HasSubstr("Gone.cgr"));
}

TEST_F(Pictures, ASheetIsDrawnWithItsTextsUprightAndItsDimensions) {
  NORVLUMO_NEED_SAMPLES();
  // Its right view is turned.
  EXPECT_TRUE(Run(DRAW_SHEET, SampleFolder() + "/15/earlier/aixs.CATDrawing"));
  EXPECT_THAT(Printed(), HasSubstr("rotate(-0)\" x=\"0\" y=\"4.865\" font-family=\"monospace\" "
                                   "font-size=\"5.04\" text-anchor=\"start\" xml:space=\"preserve\">"
                                   "Right view</text>"));
  EXPECT_TRUE(Run(DRAW_SHEET, SampleFolder() + "/86/Flange Gerador - Superior.CATDrawing"));
  EXPECT_THAT(Printed(), HasSubstr(">Ø322</text>"));
  EXPECT_TRUE(Run(DRAW_SHEET, SampleFolder() + "/23/Catia/Saegeblatt_Anschlag.CATDrawing"));
  EXPECT_THAT(Printed(), HasSubstr(">M3</text>"));
}

TEST_F(Pictures, ADrawingThatAFullDiskCutsIsAFailure) {
  NORVLUMO_NEED_SAMPLES();
  if (!std::filesystem::exists("/dev/full")) GTEST_SKIP();
  for (const char* host : {DRAW_SHEET, LIST_DRAWING}) {
    // The drawing must first be written in full to a normal file, so that the failure after it is
    // that of the full disk.
    EXPECT_TRUE(Run(host, SampleFolder() + "/15/earlier/aixs.CATDrawing")) << host;
    EXPECT_FALSE(Run(host, SampleFolder() + "/15/earlier/aixs.CATDrawing", "/dev/full")) << host;
  }
}

TEST_F(Pictures, OnlyADrawingHasSheets) {
  const RunningSession session;
  WriteTriangle(scratch_.File("Sail.cgr"));
  for (const char* host : {DRAW_SHEET, LIST_DRAWING}) {
    // The file is sound but of another kind, so the hosts must refuse it with a reason instead of
    // printing an empty result.
    EXPECT_FALSE(Run(host, scratch_.File("Sail.cgr"))) << host;
    EXPECT_THAT(Errors(), HasSubstr("Sail.cgr: no drawing\n"));
  }
}

}  // namespace
}  // namespace norvlumo::testing
