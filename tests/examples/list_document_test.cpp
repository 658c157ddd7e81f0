// The listing host, run as its users run it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/reader/loader/loader_fixture.h"

namespace norvlumo::testing {
namespace {

using ::testing::ContainsRegex;
using ::testing::HasSubstr;
using ::testing::StartsWith;

// Runs the listing host on documents built by the loader fixture and compares what it prints. Run
// sends the two streams to separate files and reads both back into out_ and errors_ before it
// returns, so a test can check the listing and the complaints of one call side by side.
class ListDocument : public LoaderTest {
protected:
  bool Run(const std::string& arguments) {
    const std::string out = scratch_.File("out"), errors = scratch_.File("errors");
    const std::string command = "\"" LIST_DOCUMENT "\" " + arguments + " >" + out + " 2>" + errors;
    const bool succeeded = std::system(command.c_str()) == 0;
    out_ = ReadWholeFile(out);
    errors_ = ReadWholeFile(errors);
    return succeeded;
  }

  std::string out_;
  std::string errors_;
};

TEST_F(ListDocument, ShowsContainersStreamsAndObjects) {
  const std::string path = WritePart(11);
  ASSERT_TRUE(Run(path)) << errors_;
  // The number given to WritePart counts from release 10: 11 is shown as V5R21, and 0 in the next
  // test as V5R10.
  EXPECT_THAT(out_, StartsWith(path + ": part of V5R21, "));
  EXPECT_THAT(out_, ContainsRegex("\n  CATPrtCont +[0-9a-f_]+\n"));
  EXPECT_THAT(out_, ContainsRegex(" _CATPropertySets +[0-9]+ bytes\n"));
  EXPECT_THAT(out_, HasSubstr("\n  #3 feature GSMPlane \"xy-plane\" in #2\n"));
  EXPECT_THAT(out_, HasSubstr("\nTree\n  xy plane\n  yz plane\n  zx plane\n  PartBody\n"));
  EXPECT_EQ(errors_, "");
}

TEST_F(ListDocument, GivesEachFileOneLineAndFailsForAnyThatIsNotWhole) {
  const std::string damaged = Write(
      V5FileBuilder().AddContainer("CATProdCont", Features()).AddContainer("contmeasure", CutFeatures()));
  const std::string sound = WritePart(0);
  // The damaged file is named first, so the line for the sound one shows that the host goes on
  // after a failure and still returns one at the end.
  EXPECT_FALSE(Run("--brief " + damaged + " " + sound));
  EXPECT_THAT(out_, StartsWith(sound + ": part of V5R10, "));
  EXPECT_THAT(errors_, StartsWith(damaged + ": the container contmeasure does not parse"));
  EXPECT_EQ(std::ranges::count(out_, '\n'), 1);
  EXPECT_EQ(std::ranges::count(errors_, '\n'), 1);
  EXPECT_FALSE(Run(damaged));
  EXPECT_EQ(out_, "");
}

TEST_F(ListDocument, KeepsControlBytesFromTheTerminal) {
  // Controls of both ranges, one of them also as UTF-8 and in a form that is too long; letters; a cut letter.
  const std::string name = "a\x1B[2J\n\x7F\x9B\xC2\x9B\xC0\x9B \xC3\xA4\xE2\x82\xAC \xE2\x82";
  // Raw pieces hold the escapes as the host must print them; the piece between holds the two
  // letters that pass unchanged.
  const std::string shown = R"(a\x1B[2J\x0A\x7F\x9B\xC2\x9B\xC0\x9B )"
                            "\xC3\xA4\xE2\x82\xAC"
                            R"( \xE2\x82)";
  V5FileBuilder file;
  file.AddContainer("CATProdCont", Features()).AddContainer(name, Features());
  ASSERT_TRUE(Run(Write(file)));
  EXPECT_THAT(out_, HasSubstr("Spec objects of " + shown));
  // Single bytes can be searched for, since the UTF-8 forms of the two letters contain none of
  // these three.
  EXPECT_EQ(out_.find_first_of("\x1B\x7F\x9B"), std::string::npos);
  // The cut container joins those already in the builder. Unlike contmeasure above, it does not
  // make the run fail, but is marked as not read.
  EXPECT_TRUE(Run(Write(file.AddContainer(name, CutFeatures()))));
  EXPECT_THAT(out_, HasSubstr("Spec objects of " + shown + ": not read\n"));
  // No file has this name, so the error message must repeat it. Single quotes keep the shell from
  // acting on the newline and the bracket.
  EXPECT_FALSE(Run("'" + name + "'"));
  EXPECT_THAT(errors_, HasSubstr(shown));
}

}  // namespace
}  // namespace norvlumo::testing
