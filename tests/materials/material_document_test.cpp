// A material document, from the part that links to it to the two ways of opening it.
#include <ranges>

#include "norvlumo/reader/core/container/linked_files.h"
#include "tests/materials/material_fixture.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

// Write() makes a part and a library of two materials in the scratch folder, and Open() gives a
// library back through the reader's manager. A second Write() puts another library at the same
// path, which the test of replaced links makes use of.
class MaterialDocument : public MaterialHost {
protected:
  // In object mode, with a link from the first body to the first material. Gives the materials' ids.
  std::vector<int> Write() {
    KvWPartOpt options;
    options.filePath = part_.c_str();
    options.release = KvWV5Rx(IndexOf(GetParam()));
    CKvWCATPart* part = nullptr;
    EXPECT_GE(Module().CreateV5CATPart(&options, part), 0);
    EXPECT_EQ(part->CreateLinkedMaterialDoc(library_.c_str()), 0);
    std::vector<int> ids;
    for (KvWMaterial material : {NamedMaterial("Steel"), NamedMaterial("")}) {
      material.inheritanceMode = KvWMaterialInheritanceMode(2);
      // ids is still empty when the arguments of the first call are made, so true goes with Steel
      // and false with the second material. That leaves a single applied material, as the tests of
      // the link assert.
      ids.push_back(part->AddMaterialToLinkedFile(&material, ids.empty()));
    }
    EXPECT_GE(Module().CloseV5CATPart(part), 0);
    return ids;
  }

  // An unreadable file still opens with CKV_DONE and tells its trouble through GetError(), so this
  // serves the damaged libraries below as well. The caller owns the document.
  static std::unique_ptr<CKvMaterialDocument> Open(const std::string& path,
                                                   ::DocumentKind kind = ::DocumentKind::kProbe) {
    CKvManager* manager = nullptr;
    CKvMaterialDocument* document = nullptr;
    GetReaderManager(manager);
    EXPECT_EQ(manager->OpenMaterial(path.c_str(), document, kind), CKV_DONE);
    return std::unique_ptr<CKvMaterialDocument>(document);
  }
};
INSTANTIATE_TEST_SUITE_P(Releases, MaterialDocument, ::testing::Values(kR10, kR17, kR19, kR32));

TEST_P(MaterialDocument, ALinkLeadsToItsMaterial) {
  const std::vector<int> ids = Write();
  const WholeDocument part(part_);
  EXPECT_EQ(part.GetFailure(), "");
  const auto applied = AppliedMaterials(part);
  ASSERT_EQ(applied.size(), 1u);
  std::string path;
  std::int32_t id = 0, mode = 0;
  applied.begin()->second->GetInheritance(mode);
  applied.begin()->second->GetMaterialLink(path, id);
  EXPECT_EQ(mode, 2);
  EXPECT_EQ(id, ids[0]);

  const auto document = Open(path);
  std::unique_ptr<CKvMaterialFeature> material;
  // The next id belongs to another object of the same document: an id must be that of a material,
  // not just one in use.
  EXPECT_EQ(document->GetMaterial(id + 1, material), CKV_OBJECT_MISSING) << "its rendering side";
  ASSERT_EQ(document->GetMaterial(id, material), CKV_DONE);
  EXPECT_EQ(LabelOf(*material), "Steel");

  std::array<std::uint8_t, 16> identifier;
  EXPECT_EQ(document->GetMaterialContainerId(identifier), CKV_DONE);
  // Tries the links 1 to 39. An empty identifier is ruled out first, since last(16) needs at least
  // 16 bytes.
  EXPECT_TRUE(std::ranges::any_of(std::views::iota(1, 40), [&](int link) {
    const auto known = part.GetLinkIdentifier(link);
    return !known.empty() && std::ranges::equal(known.last(16), identifier);
  }));
  EXPECT_EQ(Open(path, ::DocumentKind::kPart)->GetMaterialContainerId(identifier), CKV_NOTHING);
}

TEST_P(MaterialDocument, ALinkHoldsUntilAnotherDocumentTakesItsPlace) {
  Write();
  const std::string first = folder_.File("first.CATPart");
  // The first part is moved aside, so that the second Write() replaces the library but not this
  // part. Its link then names a container that is no longer at that path, which gives
  // CKV_FILE_MISSING, an empty path and a negative id.
  std::filesystem::rename(part_, first);
  Write();
  for (const auto& [part, answer] : {std::pair{part_, CKV_DONE}, {first, CKV_FILE_MISSING}}) {
    const WholeDocument document(part);
    const auto applied = AppliedMaterials(document);
    ASSERT_EQ(applied.size(), 1u);
    std::string path;
    std::int32_t id = 0;
    EXPECT_EQ(applied.begin()->second->GetMaterialLink(path, id), answer);
    EXPECT_EQ(path, answer == CKV_DONE ? library_ : "");
    EXPECT_EQ(id < 0, answer != CKV_DONE);
  }
}

// Links to one name the container of its materials.
TEST(RealMaterialDocuments, AreKnownByTheirContainer) {
  NORVLUMO_NEED_SAMPLES();
  for (const std::string& path : Samples(".CATMaterial")) {
    std::array<std::uint8_t, 16> container;
    ASSERT_EQ(CKvMaterialDocument(path).GetMaterialContainerId(container), CKV_DONE);
    DocumPropStruct::Identifier link{};
    // The container's 16 bytes go behind one leading byte, which stays zero and does not hinder
    // the match.
    std::ranges::copy(container, link.begin() + 1);
    EXPECT_TRUE(IsLinkedDocumentFile(path, link)) << path;
    ++link.back();
    EXPECT_FALSE(IsLinkedDocumentFile(path, link)) << path;
  }
}

TEST_P(MaterialDocument, ListsItsMaterialsInOneFamily) {
  Write();
  EXPECT_EQ(OpenMaterialDocument(part_.c_str(), ::DocumentKind::kProbe), nullptr);
  CKvMaterialDocument* document = OpenMaterialDocument(library_.c_str(), ::DocumentKind::kProbe);
  ASSERT_NE(document, nullptr);
  CKvObject* again = OpenMaterialDocument(library_.c_str(), ::DocumentKind::kMaterial);
  EXPECT_EQ(again, document);
  // Both opens gave the same object, and each needs a release of its own. The document is still
  // used below, which this first release must allow.
  ReleaseReaderObject(&again);
  std::unique_ptr<CKvMaterialFamily> family;
  EXPECT_EQ(document->GetFamily(1, family), kKvIndexOutsideList);
  ASSERT_EQ(document->GetFamily(0, family), CKV_DONE);
  EXPECT_EQ(family->GetLabel(), "NewFamily");
  std::vector<std::string> labels;
  std::unique_ptr<CKvMaterialFeature> material;
  // The number of labels so far is the next index, and the first index without a material ends the
  // loop. The material without a name comes back as New Material.
  while (family->GetMaterial(std::uint32_t(labels.size()), material) == CKV_DONE)
    labels.push_back(LabelOf(*material));
  EXPECT_THAT(labels, ElementsAre("Steel", "New Material"));
  CKvObject* object = document;
  ReleaseReaderObject(&object);
}

TEST_P(MaterialDocument, OneThatCannotBeReadHasAnErrorAndNoFamilies) {
  Write();
  std::string bytes = ReadWholeFile(library_);
  // Overwrites 100 bytes with as many, so the length and all offsets stay as they were. The second
  // case takes the first 500 of these same bytes.
  bytes.replace(bytes.find("OSMX") + 200, 100, 100, '\x80');
  for (const auto& [file, error] : {std::pair{bytes, 1006}, {bytes.substr(0, 500), 2013}}) {
    WriteWholeFile(library_, file);
    const auto document = Open(library_);
    // Seven is a mark: it must still be there afterwards, since CKV_NOTHING leaves the argument
    // alone.
    std::uint32_t count = 7;
    EXPECT_EQ(int(document->GetError()), error);
    EXPECT_EQ(document->GetFamilyCount(count), CKV_NOTHING);
    EXPECT_EQ(count, 7u);
  }
  EXPECT_EQ(int(CKvMaterialDocument(folder_.File("none")).GetError()), 2107);
}

}  // namespace
}  // namespace norvlumo::testing
