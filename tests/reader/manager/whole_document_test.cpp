/*
 * Checks how a document is loaded as a whole, on files that the tests make themselves. Each test
 * writes a part with the fixture or puts containers together with a builder, opens the file as a
 * WholeDocument, and then looks at the failure text, the record, and the blocks parsed from the
 * containers. An empty failure text stands for success. The later tests set apart damage that
 * makes the whole document fail from containers that may stay without objects or unread while the
 * rest is still usable.
 */
#include "norvlumo/reader/manager/whole_document.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/format/identifier_text.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "tests/reader/loader/loader_fixture.h"
#include "tests/support/cgr_builder.h"
#include "tests/support/fixed_identity.h"

namespace norvlumo::testing {
namespace {

using ::testing::StartsWith;

class WholeDocumentTest : public LoaderTest {};

TEST_F(WholeDocumentTest, HoldsWhatWasWrittenInEveryRelease) {
  // The loop counts release indexes, which lie 10 below the release number that the probe gives:
  // index 0 is release 10 and index 22 is release 32.
  for (int release = 0; release <= 22; ++release) {
    SCOPED_TRACE(release);
    const WholeDocument document(WritePart(release));
    // Stops the test here, since the checks below take objects out of blocks that a failed load
    // need not have.
    ASSERT_EQ(document.GetFailure(), "");
    EXPECT_EQ(document.GetRecord().kind, DocumentKind::kPart);
    EXPECT_EQ(document.GetRecord().release, ReleaseOfIndex(release));
    EXPECT_EQ(document.FindBlock("CATPrtCont"), document.GetPartBlock());
    EXPECT_STREQ(CKvSpecObject::GetLateTypeName(CKvSpecBlock::FindFeature(document.GetPartBlock(), 2)),
                 "MechanicalPart");
    EXPECT_GT(CKvSpecBlock::GetObjectCount(document.FindBlock("CATProdCont")), 0);
    EXPECT_EQ(document.FindBlock("CGMGeom"), nullptr);
    EXPECT_EQ(document.FindBlock("Absent"), nullptr);
  }
}

TEST_F(WholeDocumentTest, IsReadThoughTheClockStoodAtItsBeginning) {
  const FixedIdentity fixed;
  // The source of time answers 7 while the part is written, and the file must still load without a
  // failure.
  identitySource.time = [] { return std::uint32_t{7}; };
  EXPECT_EQ(WholeDocument(WritePart(12)).GetFailure(), "");
}

TEST_F(WholeDocumentTest, AgreesWithWhatAWrittenFileTellsWithoutBeingLoaded) {
  for (int release = 0; release <= 22; ++release) {
    SCOPED_TRACE(release);
    const std::string path = WritePart(release);
    const WholeDocument document(path);
    // A reference into the document, so the document has a name and outlives the checks; the
    // iterator found below points into the same record.
    const V5ContainerStruct& record = document.GetRecord();
    EXPECT_EQ(document.GetProbe().release, release + 10);
    // The closing dot pins the whole number: index 0 asks for "5.10.", which "5.100." would not
    // match. A version that is absent becomes empty text and fails the match.
    EXPECT_THAT(ReadLastSaveVersion(path).value().version.value_or(""),
                StartsWith("5." + std::to_string(release + 10) + "."));
    EXPECT_THAT(CKvDocProp::GetLinkName(document.GetDocProp(), 0), ::testing::EndsWith("written.CATPart"));

    const auto product = std::ranges::find(record.containers, "CATProdCont", &ContainerEntry::name);
    EXPECT_EQ(norvlumo::IdentifierText(ReadDocumentProperties(path).identifier.value()), product->identifier);
    // A product tells its release by that container alone.
    const auto alone =
        V5FileBuilder().AddContainer("CATProdCont", ReadContainerData(*product, record).value());
    EXPECT_EQ(ProbeDocument(Write(alone)).release, release + 10);
  }
}

TEST_F(WholeDocumentTest, ParsesContainersWithoutSlotAndDocumentsWithoutGeometry) {
  // Blocks are asked for by position in the order of adding, 0 to 4. Plain text in Other and an
  // empty contmeasure give no objects, yet neither makes the document fail, while the second
  // contmeasure has its own position and is parsed.
  const WholeDocument product(Write(V5FileBuilder()
                                        .AddContainer("CATProdCont", Features())
                                        .AddContainer("Scenes", Features())
                                        .AddContainer("Other", ToBytes("no features"))
                                        .AddContainer("contmeasure", {})
                                        .AddKeptContainer("contmeasure", Features())));
  ASSERT_EQ(product.GetFailure(), "");
  EXPECT_EQ(product.GetRecord().kind, DocumentKind::kProduct);
  std::vector<bool> hasObjects;
  // Runs one past the five containers added here, so a position without features is asked for too.
  for (std::size_t i = 0; i < 6; ++i)
    hasObjects.push_back(CKvSpecBlock::GetObjectCount(product.GetBlock(i)) > 0);
  EXPECT_THAT(hasObjects, ::testing::ElementsAre(true, true, false, false, true, false));
}

TEST_F(WholeDocumentTest, DoesWithoutAContainerThatNoReaderKnows) {
  // The cut features stand between two sound containers, so the test also shows that reading goes
  // on after them. Only position 1 is marked unread and has no block. The same cut bytes in
  // CATMaterialCont fail the document in the next test.
  const WholeDocument product(Write(V5FileBuilder()
                                        .AddContainer("CATProdCont", Features())
                                        .AddContainer("CATCtorProxyCont", CutFeatures())
                                        .AddContainer("Other", Features())));
  EXPECT_EQ(product.GetFailure(), "");
  for (std::size_t i = 0; i < 3; ++i) {
    EXPECT_EQ(product.IsUnread(i), i == 1);
    EXPECT_EQ(product.GetBlock(i) == nullptr, i == 1);
  }
}

TEST_F(WholeDocumentTest, SaysWhatKeepsAFileFromBeingWhole) {
  const auto with = [&](std::string name, Bytes bytes) {
    return V5FileBuilder().AddContainer("CATProdCont", Features()).AddContainer(name, bytes).Build();
  };
  // Serves twice: without its last byte it is the case of a file cut short, and untouched it must
  // be whole, so that one byte is the only cause of the failure.
  const Bytes sound = with("Other", {1});
  // Each case pairs the bytes of a file with the beginning of the failure expected. What a
  // container holds counts together with its name: "no features" is an error in contmeasure but
  // was accepted in Other above.
  const std::pair<Bytes, const char*> cases[] = {
      {{}, "the file is empty"},
      {Bytes(500, 'x'), "the file is no V5 document"},
      {Bytes(sound.begin(), sound.end() - 1), "the document is cut short"},
      {with("CATMaterialCont", CutFeatures()), "the container CATMaterialCont does not parse"},
      {with("CATMechProdCont", CutFeatures()), "the container CATMechProdCont does not parse"},
      {with("contmeasure", ToBytes("no features")), "the container contmeasure does not parse"},
      {with("CATCameraContainer", OldFeatures()), "the container CATCameraContainer does not parse"},
      {with("CGMGeom", {1, 0, 0}), "the container CGMGeom does not parse"},
      {WithStreamOutside(with("Other", ToBytes("lost bytes")), "lost bytes"),
       "the stream Other cannot be read"},
      {V5FileBuilder().AddContainer("CATProdCont", Features()).Add("\5CATDocumentProperty", {'N', 1}).Build(),
       "the links to other documents are damaged"},
      {V5FileBuilder().AddContainer("CATProdCont", ToBytes("SPEC\xF0")).Build(),
       "the document's release is too new"},
  };
  for (const auto& [bytes, failure] : cases) {
    const WholeDocument document(Write(bytes));
    EXPECT_FALSE(document.IsWhole());
    // Only the beginning is compared, so a failure may go on with details after the text listed.
    EXPECT_THAT(document.GetFailure(), StartsWith(failure));
  }
  EXPECT_TRUE(WholeDocument(Write(sound)).IsWhole());
  // No file of that name was written in this test, so opening itself fails, before there are bytes
  // to judge.
  EXPECT_EQ(WholeDocument(scratch_.File("missing")).GetFailure(), "the file cannot be opened");
}

TEST_F(WholeDocumentTest, SaysWhichContainerOfACgrIsDamaged) {
  const Bytes annotated = CgrFile(SceneBytes().Collection(0), {{"V4V5_FDT", {9}}});
  EXPECT_EQ(WholeDocument(Write(annotated)).GetFailure(),
            "the container V4V5_FDT does not parse: Error while reading CGR annotations at byte 0 (V5R19)");
  Bytes without = CgrFile(SceneBytes().Collection(0));
  // The list of containers has the name first, then the stream, by which a CGR is known.
  const Bytes name = ByteBuffer().Hex("005300630065006E0065004700720061007000680000").Take();
  // The search returns the first match, so a later occurrence of the name stays as it was.
  const auto listed = std::search(without.begin(), without.end(), name.begin(), name.end());
  // Without a match the iterator is the end, and the write below would go past the buffer.
  ASSERT_NE(listed, without.end());
  // One byte is overwritten in place, so the file keeps its length and everything after it stays
  // at its offset.
  listed[1] = 'X';
  EXPECT_THAT(WholeDocument(Write(without)).GetFailure(),
              StartsWith("the container SceneGraph does not parse"));
}

}  // namespace
}  // namespace norvlumo::testing
