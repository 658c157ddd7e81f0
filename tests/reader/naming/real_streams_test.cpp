// The naming streams of written parts and of real documents.
#include <gmock/gmock.h>

#include "norvlumo/reader/manager/whole_document.h"
#include "norvlumo/reader/naming/mf_brp_block.h"
#include "tests/reader/damaged/filled_part.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

// Some records lack their last byte.
void ExpectSoundRecords(const WholeDocument& document, std::int64_t mostOverrun) {
  // An ASSERT that fails leaves only this helper, so the caller still goes on to its own checks.
  ASSERT_NE(document.GetRecord().error, ReaderError::kBrepContainer);
  const CKvMfBrpBlock& block = document.GetMfBrpBlock();
  for (const CKvMfBrpScope& scope : block.GetScopes()) {
    ASSERT_TRUE(scope.EndsAtItsLength());
    ASSERT_EQ(std::ranges::count(scope.GetNodes(), nullptr), 0);
  }
  for (const CKvMfBrpNode& node : block.GetNodes()) {
    ASSERT_GE(node.GetOverrun(), 0);
    ASSERT_LE(node.GetOverrun(), mostOverrun);
    ASSERT_NE(node.GetScope(), nullptr);
    ASSERT_EQ(std::ranges::count(node.GetChildren(), nullptr), 0);
  }
}

TEST(WrittenNamingStream, LeadsFromEachBodyToItsFeature) {
  const ScratchDirectory folder;
  for (int release = 0; release <= 22; ++release) {
    SCOPED_TRACE(release);
    WriteFilledPart(folder.File("part.CATPart"), release);
    const WholeDocument document(folder.File("part.CATPart"));
    // The comparison becomes 1 or 0: in releases 7 to 9 a node may overrun by one, in the others
    // by nothing.
    ExpectSoundRecords(document, release >= 7 && release <= 9);
    const V5ContainerStruct& record = document.GetRecord();
    // Bodies may come in any order and share a type, so only the counts of the types are compared.
    std::multiset<std::string> types;
    for (const std::int32_t body : record.bodies) {
      const auto tag = static_cast<std::int32_t>(record.entities[static_cast<std::size_t>(body)].tag);
      // The tag of the body's entity leads through the naming block to a feature id, and that id
      // to the feature in the part block.
      const auto id = static_cast<std::uint32_t>(FindCreatingFeatureId(tag, &document.GetMfBrpBlock()));
      const char* type =
          CKvSpecObject::GetLateTypeName(CKvSpecBlock::FindFeature(document.GetPartBlock(), id));
      // A string can't be made from a null pointer, so a body whose feature has no type name
      // counts as none.
      types.insert(type == nullptr ? "none" : type);
    }
    EXPECT_EQ(types.count("GSMPoint"), 2u) << ::testing::PrintToString(types);
    EXPECT_EQ(types.count("GSMLine"), 2u);
  }
}

TEST(SampleNamingStreams, EveryRecordEndsAtItsLengthAndEveryTagNamesOne) {
  NORVLUMO_NEED_SAMPLES();
  // Summed over the samples, so that the test fails if none of them holds a naming record.
  std::size_t nodes = 0;
  for (const std::string& path : Samples(".CATPart")) {
    SCOPED_TRACE(path);
    const WholeDocument document(path);
    ExpectSoundRecords(document, 0);
    nodes += document.CountNamingRecords().nodes;
  }
  EXPECT_GT(nodes, 0u);
}

}  // namespace
}  // namespace norvlumo::testing
