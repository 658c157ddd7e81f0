// The solids of real parts go through the writer, and come back with the same faces, edges and vertices.
#include "examples/copy_part/bodies.h"
#include "examples/solid_volume.h"
#include "tests/samples/body_difference.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

// Solids come in the order of the record's body list; a body for which no group can be made, or
// whose group is hidden or of another type, is passed over. The caller owns the groups and uses
// them while the document lives.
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
std::string Rebuild(const BodyFaces& solid, double volume, Release release, const std::string& path) {
  {
    // The block ends the session before the copy is opened for reading.
    const RunningSession session;
    KvWBodyProp partBody;
    session.Module().InitializeCATPart(&partBody, KvWV5Rx(IndexOf(release)), false);
    const int part = session.Module().CreateV5File(path.c_str(), false);
    CopySolid(solid, nullptr);
    if (session.Module().CloseV5File(part) != 1) return "no file";
  }
  WholeDocument document(path);
  const auto copies = ShownSolids(document);
  if (copies.size() != 1) return "not one solid";
  const BodyFaces copy(*copies[0]);
  const double copied = VolumeOf(copy);
  // Written as a negation so that a volume that is not a number is reported too. For a volume of
  // 1000 the copy may be off by 0.3.
  if (!(std::abs(copied - volume) <= 0.0003 * volume)) return "a volume of " + std::to_string(copied);
  return DifferenceOf(solid, copy);
}

constexpr int kSolidShares = 8;
class RebuiltSolids : public ::testing::TestWithParam<int> {};

// The releases take turns.
TEST_P(RebuiltSolids, AreTheSame) {
  NORVLUMO_NEED_SAMPLES();
  const ScratchDirectory scratch;
  const std::vector<std::string> parts = Samples(".CATPart");
  int turn = GetParam(), count = 0;
  // Share 3 takes parts 3, 11, 19 and so on, so that the eight shares together cover each part
  // once.
  for (auto i = static_cast<std::size_t>(GetParam()); i < parts.size(); i += kSolidShares) {
    WholeDocument document(parts[i]);
    for (const auto& group : ShownSolids(document)) {
      const BodyFaces solid(*group);
      const double volume = VolumeOf(solid);
      EXPECT_GT(volume, 0) << parts[i] << ", solid " << group->GetTag();
      const Release release = kWrittenReleases[++turn % kReleaseCount];
      EXPECT_EQ(Rebuild(solid, volume, release, scratch.File("Copy.CATPart")), "")
          << parts[i] << ", solid " << group->GetTag() << ", " << release;
      ++count;
    }
  }
  // A share that met no solid at all fails instead of passing unnoticed.
  EXPECT_GT(count, 0);
}

INSTANTIATE_TEST_SUITE_P(Shares, RebuiltSolids, ::testing::Range(0, kSolidShares));

// A designer measured it when it had this shape.
TEST(RealVolumes, AreThoseThatTheDesignerMeasured) {
  NORVLUMO_NEED_SAMPLES();
  WholeDocument document(SampleFolder() + "/75/CAO/Tube principal.CATPart");
  // The temporaries live until the end of the statement, so the group is there while its volume is
  // taken. The tolerance is about one ten-thousandth of the volume.
  EXPECT_NEAR(VolumeOf(BodyFaces(*ShownSolids(document).at(0))), 259987, 26);
}

}  // namespace
}  // namespace norvlumo::testing
