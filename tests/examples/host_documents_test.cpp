// What the example host and the programs of the README write, run as their users run them, and surveyed.
#include <gmock/gmock.h>

#include <cstdlib>

#include "tests/support/no_float_errors.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

// Runs the README programs and the host that writes documents, then reads the results back with
// SurveyDocument and compares counts and names. Run keeps only standard output, in the file
// printed, which the next call replaces, so Printed belongs to the last program. Survey expects an
// empty list of problems for each document it opens, whatever else the caller checks.
class HostDocuments : public ::testing::Test {
protected:
  bool Run(const std::string& program, const std::string& argument = "") {
    // An empty argument is left out altogether, so the program gets none rather than an empty
    // string.
    const std::string quoted = argument.empty() ? "" : "'" + argument + "'";
    return std::system(
               ("cd '" + folder_.Path() + "' && '" + program + "' " + quoted + " >printed").c_str()) == 0;
  }
  std::string Printed() { return ReadWholeFile(folder_.File("printed")); }

  Json Survey(const std::string& name) {
    Json survey = SurveyDocument(folder_.File(name));
    EXPECT_EQ(survey["problems"].Print(), "[]") << name;
    return survey;
  }

  const NoFloatErrors check_;
  ScratchDirectory folder_;
};

TEST_F(HostDocuments, OfTheReadme) {
  // Program 3 has to come last: it runs after the others have written their documents, and the
  // check below reads its output.
  for (const char* number : {"0", "1", "2", "3"})
    ASSERT_TRUE(Run(README_PROGRAMS + std::string(number))) << number;
  EXPECT_THAT(Printed(), ::testing::HasSubstr("PartBody\n  Ball\n"));
  // Given a product instead of a part, the program must fail, and it gives its reason on standard
  // output, the only stream kept here.
  EXPECT_FALSE(Run(README_PROGRAMS "3", "Balls.CATProduct"));
  EXPECT_EQ(Printed(), "no part\n");
  EXPECT_THAT(Survey("Ball.CATPart")["solids"].Print(),
              ::testing::HasSubstr(R"("faces": 2, "edges": 2, "vertices": 2)"));
  const Json product = Survey("Balls.CATProduct");
  EXPECT_EQ(product["nodes"].Integer(), 2);
  EXPECT_EQ(product["missingLinks"].Integer(), 0);
  EXPECT_EQ(Survey("Sail.cgr")["mesh"]["triangles"].Integer(), 1);
}

TEST_F(HostDocuments, TheReadmeReadsARealPart) {
  NORVLUMO_NEED_SAMPLES();
  // The path is made absolute because Run changes the folder before it starts the program.
  ASSERT_TRUE(Run(README_PROGRAMS "3", std::filesystem::absolute(Samples(".CATPart").front()).string()));
  EXPECT_GT(std::ranges::count(Printed(), '\n'), 3);
}

TEST_F(HostDocuments, OfEveryReleaseHoldAllTheirContent) {
  ASSERT_TRUE(Run(WRITE_DOCUMENTS, folder_.Path()));
  for (int release = 10; release <= 32; ++release) {
    SCOPED_TRACE(release);
    const std::string stem = "R" + std::to_string(release) + "_";
    const Json part = Survey(stem + "Whole.CATPart");
    EXPECT_EQ(part["release"].Integer(), release);
    EXPECT_EQ(part["solids"].Elements().size(), 3u);
    EXPECT_EQ(part["clouds"]["triangles"].Integer(), 2);
    EXPECT_GT(part["mesh"]["triangles"].Integer(), 15);
    EXPECT_THAT(part["materials"].Print(), ::testing::HasSubstr("Copper"));
    EXPECT_THAT(part["annotations"].Print(), ::testing::HasSubstr("Break all edges"));

    const Json product = Survey(stem + "Rows.CATProduct");
    EXPECT_EQ(product["nodes"].Integer(), 12);
    EXPECT_EQ(product["missingLinks"].Integer(), 0);
    EXPECT_EQ(product["scenes"].Integer(), 1);
    EXPECT_EQ(product["sections"].Integer(), 1);
    // Annotations of a product are expected from release 19 on: at 18 the value must be null, at
    // 19 it must not be.
    EXPECT_EQ(product["annotations"].IsNull(), release < 19);

    EXPECT_EQ(Survey(stem + "Tree.cgr")["mesh"]["triangles"].Integer(), 12);
    EXPECT_EQ(Survey(stem + "Entities.cgr")["mesh"]["triangles"].Integer(), 6);
    // The results of these three are dropped, as the check for problems inside Survey is all that
    // is asked of them.
    Survey(stem + "Filled.CATPart");
    Survey(stem + "Measures.CATPart");
    Survey(stem + "Row.CATProduct");
    if (release < 19) continue;
    EXPECT_THAT(Survey(stem + "Whole.CATMaterial")["materials"].Print(), ::testing::HasSubstr("Steel"));
  }
}

}  // namespace
}  // namespace norvlumo::testing
