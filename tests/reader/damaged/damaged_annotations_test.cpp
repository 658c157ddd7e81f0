// Cut and flipped texts and annotated parts. Crashes and reads outside are for the sanitizers to see.
#include <gtest/gtest.h>

#include "norvlumo/reader/core/container/document_survey.h"
#include "norvlumo/reader/drafting/rtf_text.h"
#include "tests/containers/written_file.h"
#include "tests/reader/damaged/damage.h"
#include "tests/support/annotated_part.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

void ExpectRangesWithinText(std::string_view rtf) {
  const KvSimpleText simple = ParseRTF(rtf);
  // One flag for each character of the text.
  EXPECT_EQ(simple.text.size(), simple.symbolFlags.size());
  const FormattedText formatted = ParseFormattedText(rtf);
  const auto expectWithin = [&](const auto& ranges) {
    for (const auto& range : ranges) {
      EXPECT_GE(range.first, 0);
      // The last index is inclusive, so it stays below the size, while the first may equal it. An
      // empty range in an empty text, from 0 to -1, passes.
      EXPECT_LE(range.first, std::ssize(formatted.text));
      EXPECT_LT(range.last, std::ssize(formatted.text));
    }
  };
  expectWithin(formatted.runs);
  expectWithin(formatted.symbols);
  expectWithin(formatted.frames);
}

TEST(DamagedRtf, GivesRangesWithinItsText) {
  const Bytes whole = ToBytes(
      R"({\rtf1{\fonttbl{\f1 SYM1;}{\f10 B;}}{\colortbl\red1\green2\blue3;}{\dsindex-1\ql\fs3500 M\'b0\par})"
      R"({\qc\b\chbrdr\brdrst\dsbcir a{\symb <DEPTH>}}{\field{\*\fldinst x}{\fldrslt yyyy}}\bin3 {\}})");
  for (std::size_t length = 0; length <= whole.size(); ++length)
    ExpectRangesWithinText(TextOf(whole).substr(0, length));
  // Stops at the first failure. Each seed starts from the whole text with a generator of its own,
  // so one seed alone repeats its case.
  for (std::uint32_t seed = 0; seed < 2000 && !HasFailure(); ++seed) {
    Damage damage(seed);
    Bytes bytes = whole;
    seed % 2 == 0 ? damage.Splice(bytes) : damage.Overwrite(bytes);
    ExpectRangesWithinText(TextOf(bytes));
  }
  // A million groups that are never closed, which a parser that calls itself for each would not
  // survive.
  ExpectRangesWithinText(std::string(1'000'000, '{'));
}

class DamagedAnnotations : public ::testing::TestWithParam<Release> {};

TEST_P(DamagedAnnotations, AnswerWithWhatIsLeft) {
  const ScratchDirectory folder;
  const std::string path = folder.File("Annotated.CATPart");
  WriteAnnotatedPart(path, GetParam());
  ASSERT_EQ(SurveyDocument(path)["annotations"].Elements().size(),
            kAnnotationsOfPart - 1);  // not the capture
  // Taken before the loop writes over the same path, so each round damages the original streams
  // and damage does not add up.
  const WrittenFile written(path);
  const char* rounds = std::getenv("NORVLUMO_DAMAGE_ROUNDS");
  int withAnnotations = 0;
  // The variable multiplies the 60 rounds: 3 gives 180.
  for (int seed = 0; seed < 60 * (rounds == nullptr ? 1 : std::atoi(rounds)); ++seed) {
    // Releases do not share seeds: with ten releases, round 2 of the fourth uses 23.
    Damage damage(static_cast<std::uint32_t>(seed * kReleaseCount + IndexOf(GetParam())));
    // Features and drafting records, in turn.
    const std::string_view mark = seed % 2 == 0 ? "CATTPSSet" : "DrwStandard";
    std::vector<V5FileBuilder::Stream> streams;
    for (const WrittenStream& stream : written.streams) {
      Bytes bytes = ToBytes(stream.bytes);
      // Streams without the mark stay whole. Every fifth round splices, and as 5 is odd, these
      // rounds also alternate between the two marks.
      if (stream.bytes.find(mark) != std::string::npos)
        seed % 5 == 0 ? damage.Splice(bytes) : damage.Overwrite(bytes);
      streams.push_back({stream.name, std::move(bytes)});
    }
    WriteWholeFile(path, TextOf(V5FileBuilder::Compose(streams)));
    withAnnotations += !SurveyDocument(path)["annotations"].Elements().empty();
  }
  // If no damaged part gave an annotation, the damage would be too heavy to test anything behind
  // the first checks.
  EXPECT_GT(withAnnotations, 0);
  RecordProperty("withAnnotations", withAnnotations);
}

INSTANTIATE_TEST_SUITE_P(SomeReleases, DamagedAnnotations, ::testing::Values(kR10, kR18, kR32));

}  // namespace
}  // namespace norvlumo::testing
