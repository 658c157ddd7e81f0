// How the examples end: with a failure where their output is lost, and with the reason where a document is
// not what they read.
#include <gmock/gmock.h>

#include <cstdlib>

#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using ::testing::EndsWith;
using ::testing::HasSubstr;

// Runs the example programs through the shell in a scratch directory and checks their exit status
// and what they write to standard error. SetUp first runs three programs of the README there, and
// the tests read the documents that these leave, such as Ball.CATPart, Balls.CATProduct and
// Sail.cgr. Run replaces the file errors at each call, so Errors tells of the last command alone.
class Ends : public ::testing::Test {
protected:
  void SetUp() override {
    for (const char* number : {"0", "1", "2"}) ASSERT_TRUE(Run(README_PROGRAMS + std::string(number)));
  }

  // The output goes to another file, and is lost where that is a full disk.
  bool Run(const std::string& command, const std::string& output = "/dev/null") {
    // Since the shell changes into the folder first, the commands and the redirections can use
    // bare file names.
    return std::system(("cd '" + folder_.Path() + "' && " + command + " >" + output + " 2>errors").c_str()) ==
           0;
  }
  std::string Errors() { return ReadWholeFile(folder_.File("errors")); }

  ScratchDirectory folder_;
};

TEST_F(Ends, AFullDiskIsAFailure) {
  if (!std::filesystem::exists("/dev/full")) GTEST_SKIP();
  for (const char* arguments : {"list_annotations Ball.CATPart", "list_document --brief Ball.CATPart",
                                "list_product Balls.CATProduct", "solid_edges Ball.CATPart Ball.obj",
                                "weigh_part Ball.CATPart", "write_documents .", "write_stl Sail.cgr"}) {
    SCOPED_TRACE(arguments);
    const std::string command = EXAMPLES "/" + std::string(arguments);
    // The same command must first succeed with its output thrown away, so that the failure below
    // can only come from the full disk.
    EXPECT_TRUE(Run(command)) << Errors();
    EXPECT_FALSE(Run(command, "/dev/full"));
    EXPECT_THAT(Errors(), EndsWith("the output cannot be written\n"));
  }
}

TEST_F(Ends, WhatIsNotReadHasAReason) {
  const std::string whole = ReadWholeFile(folder_.File("Ball.CATPart"));
  WriteWholeFile(folder_.File("Cut.CATPart"), whole.substr(0, whole.size() / 2));
  const std::pair<const char*, const char*> calls[] = {
      {"copy_part Sail.cgr 19 Copy.CATPart", "copy_part: no part\n"},
      {"list_annotations Cut.CATPart", "Cut.CATPart: the document is cut short"},
      {"list_annotations None.CATPart", "None.CATPart: the file cannot be opened"},
      {"list_product Ball.CATPart", "Ball.CATPart: no product\n"},
      {"list_product Cut.CATPart", "Cut.CATPart: the document is cut short"},
      {"solid_edges Sail.cgr Sail.obj", "solid_edges: no part\n"},
      {"weigh_part Sail.cgr", "weigh_part: no part\n"},
      {"write_stl Balls.CATProduct", "Balls.CATProduct: it shows no mesh\n"},
      {"write_stl Cut.CATPart", "Cut.CATPart: the document is cut short"}};
  for (const auto& [arguments, reason] : calls) {
    EXPECT_FALSE(Run(EXAMPLES "/" + std::string(arguments))) << arguments;
    EXPECT_THAT(Errors(), HasSubstr(reason));
  }

  // So has a component of a product.
  WriteWholeFile(folder_.File("Ball.CATPart"), ReadWholeFile(folder_.File("Cut.CATPart")));
  // The product refers to Ball.CATPart, which now holds the cut bytes. This has to follow the
  // table above, where one row needs that part whole.
  EXPECT_FALSE(Run(EXAMPLES "/write_stl Balls.CATProduct"));
  EXPECT_THAT(Errors(), HasSubstr("Ball.CATPart: the document is cut short"));
  // Listing goes on past the cut component: the run succeeds and the reason stands in the tree
  // itself, while the missing folder is reported on standard error.
  EXPECT_TRUE(Run(EXAMPLES "/list_product Balls.CATProduct . none", "tree"));
  EXPECT_EQ(Errors(), "none: no such folder\n");
  EXPECT_THAT(ReadWholeFile(folder_.File("tree")), HasSubstr("Ball.CATPart: the document is cut short"));
}

}  // namespace
}  // namespace norvlumo::testing
