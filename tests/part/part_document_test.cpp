/*
 * Builds a part over scratch directories and checks its start-up status, its identifiers and its
 * look-ups of bodies and layers. The temporary directory is set through free functions rather than
 * on a part, so the fixture sets it before it constructs one and clears it when the test ends.
 * Bodies and layers are then added by hand, and what is read back shows the answers for unknown
 * numbers and clashing names.
 */
#include "norvlumo/part/part_document.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/api/session.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/session/temporary_directory.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class PartDocument : public ::testing::Test {
protected:
  // The setting outlives the fixture, so it is cleared here lest a later test inherit a directory
  // that belonged to this one.
  ~PartDocument() override { CKvWSetTemporaryDir(nullptr); }

  CCatV5Part MakePart(const std::string& path) {
    CKvWSetTemporaryDir(temporary.Path().c_str());
    return CCatV5Part(path, "");
  }

  // Members are built in the order of declaration, and the part's initializer uses both
  // directories, so they must stay above it.
  testing::ScratchDirectory temporary, documents;
  CCatV5Part part = MakePart(documents.File("Bracket.CATPart"));
};

TEST_F(PartDocument, NobodyElseFindsItsTemporaryFiles) {
  EXPECT_EQ(part.setUpStatus, 0);
  EXPECT_TRUE(temporary.IsEmpty());
}

TEST_F(PartDocument, TellsWhatItCouldNotOpen) {
  EXPECT_EQ(CCatV5Part(documents.File("missing/Part.CATPart"), "").setUpStatus, -1);
  // The fixture's part is already built, so this affects just the temporary part below: -2 stands
  // for the temporary directory, -1 above for the document's own folder.
  CKvWSetTemporaryDir(temporary.File("missing").c_str());
  EXPECT_EQ(CCatV5Part(documents.File("Part.CATPart"), "").setUpStatus, -2);
}

TEST_F(PartDocument, TemporaryDirectoryLosesOneBackslash) {
  CKvWSetTemporaryDir("C:\\temp\\\\");
  EXPECT_EQ(GetTemporaryDir(), "C:\\temp\\");
  CKvWSetTemporaryDir(nullptr);
  EXPECT_EQ(GetTemporaryDir(), "");
  EXPECT_NE(FolderForTemporaryFiles(), "");
}

TEST_F(PartDocument, AnExistingDocumentKeepsTheIdentifierThatOthersLinkTo) {
  const std::string kept = "0123456700000ABC4163D93200000008";
  CCatV5Part second(documents.File("Second.CATPart"), kept);
  for (CCatV5Part* each : {&part, &second}) each->InitializePart(KvWPartOpt(), false);
  const auto of = [](CCatV5Part& document, const ContainerClass& container) {
    return document.identity.Of(container);
  };
  EXPECT_EQ(of(second, part_containers::kProduct).hex, kept);
  // The text form takes the 32 digits in four groups of eight, in lower case and without leading
  // zeros: 00000ABC becomes abc and 00000008 becomes 8.
  EXPECT_EQ(of(second, part_containers::kProduct).text, "1234567_abc_4163d932_8");
  EXPECT_NE(of(second, part_containers::kSpec).hex, of(part, part_containers::kSpec).hex)
      << "though made in the same second";
}

TEST_F(PartDocument, UnknownBodiesCountAsShownPartBodies) {
  EXPECT_EQ(part.LookupBodyType(1), BodyKind::kPartBody);
  EXPECT_EQ(part.GetBodyFeatureId(1), -1);
  EXPECT_TRUE(part.GetBodyVisibility(1));
}

TEST_F(PartDocument, BodiesAreKnownByTheirNumbers) {
  // Numbers start at 1 and follow the order of adding, so feature 9 becomes body 1 and feature 15
  // body 2.
  part.bodies.Add({.kind = BodyKind::kPartBody, .featureId = 9});
  part.bodies.Add({.kind = BodyKind::kGeometricalSet, .featureId = 15, .shown = false});
  EXPECT_EQ(part.GetBodyFeatureId(1), 9);
  EXPECT_EQ(part.GetBodyFeatureId(2), 15);
  EXPECT_EQ(part.GetBodyFeatureId(7), -1);
  EXPECT_FALSE(part.GetBodyVisibility(2));
}

TEST_F(PartDocument, LayersHaveNamesOfTheirOwn) {
  part.CreateStandardLayersAndFilters();
  part.AddLayer(5, nullptr);
  part.AddLayer(5, "late");
  part.AddLayer(5, "later");
  part.AddLayer(6, "Basic geometry");
  part.AddLayer(7, "Layer 8");
  part.AddLayer(8, nullptr);
  part.AddLayer(1, "Geometry");
  part.AddLayer(0, "ignored");
  std::vector<std::string> names;
  for (const Layer& layer : part.layers) names.push_back(layer.name);
  // Layer 5 takes "late" after a null name but keeps it against "later". Layer 7 has already taken
  // "Layer 8", so the nameless layer 8 gets a suffix.
  EXPECT_THAT(names, ElementsAre("General", "Geometry", "late", "Layer 6", "Layer 8", "Layer 8_1"));
}

}  // namespace
}  // namespace norvlumo
