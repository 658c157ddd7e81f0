// Real drawings with their features, geometry or names spoilt: every question is answered, and soon.
#include <gtest/gtest.h>

#include <ctime>
#include <map>

#include "norvlumo/reader.h"
#include "norvlumo/reader/core/container/document_survey.h"
#include "tests/reader/damaged/damage.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

Json SurveyOfDrawing(const std::string& path) {
  Report report;
  AskDrawing(path, report);
  return std::move(report).Finish();
}

// Of each release, the small one that gives the longest answer.
std::map<std::int32_t, std::pair<std::size_t, std::string>> RichestDrawings() {
  std::map<std::int32_t, std::pair<std::size_t, std::string>> drawings;
  for (const std::string& path : Samples(".CATDrawing")) {
    if (std::filesystem::file_size(path) > 400'000) continue;
    // A release met for the first time starts with length 0 and an empty path, so its first
    // drawing wins. Pairs compare by length first, and equal lengths are settled by the greater
    // path.
    auto& richest = drawings[ProbeDocument(path).release];
    richest = std::max(richest, {SurveyOfDrawing(path).Print().size(), path});
  }
  return drawings;
}

std::vector<StreamSegment> SegmentsOfContents(const V5ContainerStruct& record) {
  std::vector<StreamSegment> segments;
  for (const ContainerEntry& container : record.containers) {
    if (container.name != "CATDrwCont" && container.name != "CGMGeom" && container.name != "CATMFBRP")
      continue;
    // A stream can lie in several pieces. Each piece is a target of its own, so that its offset
    // and length can be used on the bytes of the file directly.
    for (const StreamSegment& segment : GetStreamSegments(container.dataStream, record))
      segments.push_back(segment);
  }
  return segments;
}

TEST(DamagedDrawing, IsAskedEverything) {
  NORVLUMO_NEED_SAMPLES();
  const char* rounds = std::getenv("NORVLUMO_DAMAGE_ROUNDS");
  // NORVLUMO_DAMAGE_ROUNDS=3 gives 30 seeds for each release, and without the variable it is 10.
  const auto trials = 10 * static_cast<std::uint32_t>(rounds == nullptr ? 1 : std::atoi(rounds));
  const ScratchDirectory folder;
  const std::string copy = folder.File("Damaged.CATDrawing");
  std::uint32_t withSheets = 0;
  for (const auto& [release, richest] : RichestDrawings()) {
    const Bytes sound = ToBytes(ReadWholeFile(richest.second));
    const std::vector<StreamSegment> segments =
        SegmentsOfContents(CKvDrwDocument(richest.second).GetRecord());
    for (std::uint32_t seed = 0; seed < trials && !segments.empty(); ++seed) {
      SCOPED_TRACE(richest.second + ", seed " + std::to_string(seed));
      Damage damage(seed);
      Bytes file = sound;
      const StreamSegment& segment = segments[damage.Pick(segments.size())];
      // Overwriting inside one segment keeps the length of the file and all bytes outside the
      // segment, so the reader can still find its way to the spoilt contents.
      damage.Overwrite(std::span(file).subspan(segment.offset, segment.length));
      WriteWholeFile(copy, TextOf(file));
      const std::clock_t start = std::clock();
      withSheets += !SurveyOfDrawing(copy)["sheets"].IsNull();
      EXPECT_LE(double(std::clock() - start) / CLOCKS_PER_SEC, 10);
    }
  }
  // One release adds at most as many as there are trials. To get beyond that, damaged drawings of
  // at least two releases must still show their sheets.
  EXPECT_GT(withSheets, trials);
}

}  // namespace
}  // namespace norvlumo::testing
