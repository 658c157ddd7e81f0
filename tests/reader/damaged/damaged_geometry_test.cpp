// Geometry that is cut, flipped or tied into knots: all of it that still loads is walked, and the walk ends
// soon.
#include <gtest/gtest.h>

#include <ctime>
#include <map>
#include <set>

#include "norvlumo/reader.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "tests/reader/damaged/damage.h"
#include "tests/support/made_table.h"
#include "tests/support/samples.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// The survey's questions and the traversal of every body share one limit of 10 seconds. A body for
// which NewGroup gives nothing is passed over.
void WalkAllBodies(EntityContext& document) {
  const std::clock_t start = std::clock();
  Report report;
  AskBodies(document, report);
  for (const std::int32_t body : document.GetRecord().bodies) {
    if (const auto group = NewGroup(body, document)) group->Traverse();
  }
  EXPECT_LE(double(std::clock() - start) / CLOCKS_PER_SEC, 10);
}

TEST(DamagedGeometry, WithAnyRecordInPlaceOfAnyChild) {
  MadeTable table(kR18);
  table.AddBody({table.AddSolid(table.AddSkin({table.AddTriangle(table.AddPlane(), 0)}))});
  ASSERT_TRUE(table.Decode());
  for (std::int32_t& child : table.record.children) {
    const std::int32_t sound = child;
    // The slot itself is the loop variable: each step writes the next index straight into the
    // decoded table, so a record can also come to stand below itself.
    for (child = 0; child < table.Next(); ++child) WalkAllBodies(table);
    // Put back before the next slot, so that one child at a time is wrong.
    child = sound;
  }
}

// Of each release, the small stream with the most types of records.
std::map<Release, std::pair<std::size_t, Bytes>> RichestStreams() {
  constexpr std::size_t kLargest = 80'000;
  std::map<Release, std::pair<std::size_t, Bytes>> streams;
  for (const std::string& path : Samples(".CATPart")) {
    if (std::filesystem::file_size(path) > 5 * kLargest) continue;
    const WholeDocument document(path);
    const V5ContainerStruct& record = document.GetRecord();
    std::set<std::int32_t> types;
    for (const EntityRecord& entity : record.entities) types.insert(entity.type);
    if (types.empty() || record.geometry.size() > kLargest) continue;
    // A new release starts with 0 types, and types isn't empty here, so its entry is filled at
    // once. Of equals, the first path stays.
    if (types.size() > streams[record.release].first)
      streams[record.release] = {types.size(), record.geometry};
  }
  return streams;
}

TEST(DamagedGeometry, OfRealParts) {
  NORVLUMO_NEED_SAMPLES();
  const char* rounds = std::getenv("NORVLUMO_DAMAGE_ROUNDS");
  const auto trials = 5 * static_cast<std::uint32_t>(rounds == nullptr ? 1 : std::atoi(rounds));
  std::uint32_t walked = 0;
  for (const auto& [release, richest] : RichestStreams()) {
    for (std::uint32_t seed = 0; seed < trials; ++seed) {
      SCOPED_TRACE("V5R" + std::to_string(Number(release)) + ", seed " + std::to_string(seed));
      Damage damage(seed);
      Bytes stream = richest.second;
      // Every fifth seed cuts the stream: of the default five, seeds 0 to 3 overwrite and seed 4
      // cuts.
      seed % 5 == 4 ? stream.resize(damage.Pick(stream.size())) : damage.Overwrite(stream);
      MadeTable document(kUnknownRelease, ByteOrder::kLittle, 0);
      try {
        LoadGeometryContainer(std::move(stream), document.record);
      } catch (const CKvException&) {
        // Refusing a damaged stream is a good answer too; just what loads and decodes is walked
        // and counted.
        continue;
      }
      if (!document.Decode()) continue;
      WalkAllBodies(document);
      ++walked;
    }
  }
  // More than one release can give, so streams of at least two must survive their damage.
  EXPECT_GT(walked, trials);
}

}  // namespace
}  // namespace norvlumo::testing
