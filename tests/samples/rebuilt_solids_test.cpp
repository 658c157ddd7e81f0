// The solids of real parts go through the writer, and come back with the same faces, edges and vertices.
#include "tests/samples/geometry_copy.h"
#include "tests/samples/solid_copy.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/solid_volume.h"

namespace norvlumo::testing {
namespace {

std::vector<std::unique_ptr<CKvGroup>> ShownSolids(WholeDocument& document) {
  std::vector<std::unique_ptr<CKvGroup>> solids;
  for (const std::int32_t body : document.GetRecord().bodies) {
    auto group = NewGroup(body, document);
    if (group && group->GetType() == entity_type::kSolidGroup && group->IsShown() == 1)
      solids.push_back(std::move(group));
  }
  return solids;
}

// Empty if the copy is the same.
std::string Rebuild(const ReadSolid& solid, double volume, Release release, const std::string& path) {
  {
    const RunningSession session;
    KvWBodyProp partBody;
    session.Module().InitializeCATPart(&partBody, KvWV5Rx(IndexOf(release)), false);
    try {
      const int part = Accepted(session.Module().CreateV5File(path.c_str(), false), "the part");
      solid.Write();
      Accepted(session.Module().CloseV5File(part), "closing");
    } catch (const Refusal& refusal) {
      return refusal.what();
    }
  }
  WholeDocument document(path);
  const auto copies = ShownSolids(document);
  if (copies.size() != 1) return "not one solid";
  const double copied = SolidVolume::Of(*copies[0]);
  if (std::abs(copied - volume) > 0.01 * std::abs(volume)) return "a volume of " + std::to_string(copied);
  return solid.DifferenceOf(ReadSolid(*copies[0]));
}

constexpr int kSolidShares = 8;
class RebuiltSolids : public ::testing::TestWithParam<int> {};

// The releases take turns.
TEST_P(RebuiltSolids, AreTheSame) {
  NORVLUMO_NEED_SAMPLES();
  const ScratchDirectory scratch;
  const std::vector<std::string> parts = Samples(".CATPart");
  std::map<std::string, int> outcomes;
  int turn = GetParam();
  for (auto i = static_cast<std::size_t>(GetParam()); i < parts.size(); i += kSolidShares) {
    WholeDocument document(parts[i]);
    for (const auto& group : ShownSolids(document)) {
      const ReadSolid solid(*group);
      const double volume = SolidVolume::Of(*group);
      EXPECT_FALSE(volume <= 0) << parts[i] << ", solid " << group->GetTag() << ": " << volume;
      std::string outcome = solid.Obstacle();
      if (outcome.empty()) {
        const Release release = kWrittenReleases[++turn % kReleaseCount];
        outcome = Rebuild(solid, volume, release, scratch.File("Copy.CATPart"));
        EXPECT_EQ(outcome, "") << parts[i] << ", solid " << group->GetTag() << " of " << solid.FaceCount()
                               << " faces, " << release;
      }
      ++outcomes[outcome.empty() ? "the same" : outcome];
    }
  }
  for (const auto& [outcome, count] : outcomes) std::printf("%5d %s\n", count, outcome.c_str());
  EXPECT_GT(outcomes["the same"], 0);
}

INSTANTIATE_TEST_SUITE_P(Shares, RebuiltSolids, ::testing::Range(0, kSolidShares));

}  // namespace
}  // namespace norvlumo::testing
