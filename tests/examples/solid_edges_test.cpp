// The host that writes the edges of solids, run as its users run it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/reader/loader/loader_fixture.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Runs the program that writes the edges of solids to a file and checks both the summary it prints
// and the file. Built parts serve for the failures, samples for colours and edge counts. Printed
// holds both streams of the last Run. The part's path is quoted for the shell but the output's is
// not, so an output path must have no spaces.
class SolidEdges : public LoaderTest {
protected:
  bool Run(const std::string& part, const std::string& output) {
    const std::string command =
        "\"" SOLID_EDGES "\" \"" + part + "\" " + output + " >" + scratch_.File("out") + " 2>&1";
    return std::system(command.c_str()) == 0;
  }
  std::string Printed() { return ReadWholeFile(scratch_.File("out")); }
};

TEST_F(SolidEdges, FailsForWhatItCannotReadOrWrite) {
  // A part without a solid is no failure: the program says so and still succeeds.
  EXPECT_TRUE(Run(WritePart(11), scratch_.File("edges.obj")));
  EXPECT_EQ(Printed(), "solid_edges: the part shows no solid\n");
  EXPECT_FALSE(Run(scratch_.File("none.CATPart"), scratch_.File("edges.obj")));
  EXPECT_EQ(Printed(), "solid_edges: the file cannot be opened\n");
  // The folder none does not exist, so the output cannot be opened. Only the failure is checked
  // here, not its text.
  EXPECT_FALSE(Run(WritePart(11), scratch_.File("none/edges.obj")));
  EXPECT_FALSE(Run(WritePart(11), scratch_.File("written.CATPart")));
  EXPECT_EQ(Printed(), "solid_edges: the output would replace a document\n");
}

// Teak has an image, China Blue the picture of what it reflects, rubber neither.
TEST_F(SolidEdges, TellsTheColorsOfRealMaterials) {
  NORVLUMO_NEED_SAMPLES();
  const std::pair<const char*, const char*> cases[] = {
      {"/92/~SlidingDecor MDFD1.CATPart", "131 91 33"},
      {"/79/knuckle joint/eye end of rod.CATPart", "0 18 102"},
      {"/41/Calote.CATPart", "111 111 111"}};
  for (const auto& [name, color] : cases) {
    ASSERT_TRUE(Run(SampleFolder() + name, scratch_.File("edges.obj"))) << Printed();
    EXPECT_THAT(Printed(), ::testing::StartsWith("PartBody, colour " + std::string(color) + ": "));
  }
}

TEST_F(SolidEdges, WritesALineForEachEdgeOfARealSolid) {
  NORVLUMO_NEED_SAMPLES();
  for (const std::string& path : Samples(".CATPart")) {
    ASSERT_TRUE(Run(path, scratch_.File("edges.obj"))) << Printed();
    char name[80];
    int edges = 0;
    // One printed line means one solid. Other parts are passed over, though they too must run
    // without failure, and the test ends with the first that fits.
    if (std::ranges::count(Printed(), '\n') != 1) continue;
    // The width of 79 leaves room for the closing zero in name. The three colour numbers are read
    // but not stored, so a full match counts 2.
    ASSERT_EQ(std::sscanf(Printed().c_str(), "%79[^,], colour %*d %*d %*d: %d edges", name, &edges), 2);
    const std::string written = ReadWholeFile(scratch_.File("edges.obj"));
    EXPECT_THAT(written, ::testing::StartsWith("o " + std::string(name) + "\nv "));
    int lines = 0;
    // Counts the lines that begin with l. The first line begins with o, so looking for a newline
    // before the letter misses none, and the step by one moves past the match.
    for (std::size_t at = 0; (at = written.find("\nl ", at)) != std::string::npos; ++at) ++lines;
    EXPECT_EQ(lines, edges);
    return;
  }
  FAIL() << "no part shows one solid";
}

}  // namespace
}  // namespace norvlumo::testing
