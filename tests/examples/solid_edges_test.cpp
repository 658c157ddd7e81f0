// The host that writes the edges of solids, run as its users run it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/reader/loader/loader_fixture.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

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
  EXPECT_TRUE(Run(WritePart(11), scratch_.File("edges.obj")));
  EXPECT_EQ(Printed(), "");
  EXPECT_FALSE(Run(scratch_.File("none.CATPart"), scratch_.File("edges.obj")));
  EXPECT_FALSE(Run(WritePart(11), scratch_.File("none/edges.obj")));
}

TEST_F(SolidEdges, WritesALineForEachEdgeOfARealSolid) {
  NORVLUMO_NEED_SAMPLES();
  for (const std::string& path : Samples(".CATPart")) {
    ASSERT_TRUE(Run(path, scratch_.File("edges.obj"))) << Printed();
    int tag = 0, edges = 0;
    if (std::ranges::count(Printed(), '\n') != 1) continue;
    ASSERT_EQ(std::sscanf(Printed().c_str(), "solid %d: %d edges", &tag, &edges), 2);
    const std::string written = ReadWholeFile(scratch_.File("edges.obj"));
    EXPECT_THAT(written, ::testing::StartsWith("o solid_" + std::to_string(tag) + "\nv "));
    // One more in the name.
    EXPECT_EQ(std::ranges::count(written, 'l'), edges + 1);
    return;
  }
  FAIL() << "no part shows one solid";
}

}  // namespace
}  // namespace norvlumo::testing
