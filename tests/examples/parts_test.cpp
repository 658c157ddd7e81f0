// The hosts that weigh and convert parts, run as their users run them.
#include <gmock/gmock.h>

#include <cstdlib>

#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

using ::testing::HasSubstr;

class Parts : public ::testing::Test {
protected:
  bool Run(const std::string& host, const std::string& arguments) {
    const std::string command = "cd '" + scratch_.Path() + "' && '" + host + "' " + arguments + " >out 2>&1";
    return std::system(command.c_str()) == 0;
  }
  std::string Printed() { return ReadWholeFile(scratch_.File("out")); }

  ScratchDirectory scratch_;
};

// It is that of the README: two halves of a sphere, with poles.
TEST_F(Parts, ABallIsWeighedAndCopied) {
  ASSERT_TRUE(Run(README_BALL, ""));
  EXPECT_TRUE(Run(WEIGH_PART, "Ball.CATPart"));
  EXPECT_EQ(Printed(), "PartBody: no material, 1000 kg/m3, 33510.3 mm3, 0.0335103 kg\n");
  EXPECT_TRUE(Run(COPY_PART, "Ball.CATPart 14 Copy.CATPart"));
  EXPECT_EQ(Printed(), "");
  EXPECT_TRUE(Run(WEIGH_PART, "Copy.CATPart"));
  EXPECT_THAT(Printed(), HasSubstr(", 33510.3 mm3, "));
  EXPECT_EQ(SurveyDocument(scratch_.File("Copy.CATPart"))["release"].Integer(), 14);

  EXPECT_FALSE(Run(COPY_PART, "Ball.CATPart 9 None.CATPart"));
  EXPECT_FALSE(Run(COPY_PART, "None.CATPart 14 Copy.CATPart"));
  EXPECT_FALSE(Run(WEIGH_PART, "None.CATPart"));
}

TEST_F(Parts, ACopyKeepsTheTreeOfARealPart) {
  NORVLUMO_NEED_SAMPLES();
  const std::string path = SampleFolder() + "/39/Plastic_Cosmetic_JAR.CATPart";
  ASSERT_TRUE(Run(COPY_PART, "'" + std::filesystem::absolute(path).string() + "' 18 Copy.CATPart"))
      << Printed();
  const std::string tree = SurveyDocument(scratch_.File("Copy.CATPart"))["tree"].Print();
  EXPECT_THAT(tree, HasSubstr(R"("Fill.1")"));
}

}  // namespace
}  // namespace norvlumo::testing
