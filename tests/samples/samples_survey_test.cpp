// Real documents are the judge: the survey finds no problem in any, but for those listed with their cause.
#include <gmock/gmock.h>

#include <algorithm>

#include "tests/support/samples.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

struct KnownProblem {
  std::string_view file;     // the end of its path
  std::string_view problem;  // a piece of the text
};

constexpr KnownProblem kKnownProblems[] = {
    // Saved by V5R34.
    {"39/Drawing1.CATDrawing", "release is too new"},
    {"39/Tool test .CATPart", "release is too new"},
};

// The documents are shared out, so that the tests run side by side.
constexpr int kShares = 16;
class SamplesSurvey : public ::testing::TestWithParam<int> {};

TEST_P(SamplesSurvey, FindsNoProblemButTheKnownOnes) {
  NORVLUMO_NEED_SAMPLES();
  const std::vector<std::string> files = FindDocuments(SampleFolder());
  ASSERT_FALSE(files.empty());
  for (auto i = static_cast<std::size_t>(GetParam()); i < files.size(); i += kShares) {
    const Json survey = SurveyDocument(files[i]);
    std::vector<std::string_view> problems;
    for (const Json& problem : survey["problems"].Elements()) problems.push_back(problem.Text());
    for (const KnownProblem& known : kKnownProblems) {
      if (!files[i].ends_with(known.file)) continue;
      const auto isKnown = [&](std::string_view problem) {
        return problem.find(known.problem) != problem.npos;
      };
      EXPECT_GT(std::erase_if(problems, isKnown), 0u) << files[i] << " no longer has: " << known.problem;
    }
    EXPECT_THAT(problems, ::testing::IsEmpty()) << files[i];
  }
}

INSTANTIATE_TEST_SUITE_P(Shares, SamplesSurvey, ::testing::Range(0, kShares));

}  // namespace
}  // namespace norvlumo::testing
