#include "norvlumo/reader/loader/document_loader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "norvlumo/format/release_tags.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/cgr/kv_cgr.h"
#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/loader/document_contents.h"
#include "tests/reader/loader/loader_fixture.h"

namespace norvlumo::testing {
namespace {

using Names = std::set<std::string>;

const std::pair<const char*, ReaderError> kFeatureContainers[] = {
    {"CATProdCont", ReaderError{2001}},
    {"CATPrtCont", ReaderError{2002}},
    {"CATDrwCont", ReaderError{2003}},
    {"CATTTRSCont", ReaderError{2004}},
    {"contmeasure", ReaderError{2005}},
    {"CATTechnoResultContainer", ReaderError{2006}},
    {"CATMaterialCont", ReaderError{2007}},
    {"CATCameraContainer", ReaderError{2008}},
    {"CATSelSetsCont", ReaderError{2012}},
    {"CATXDocLinkCont", ReaderError{2012}},
    {"CameraStartupContainer", ReaderError{2014}}};

// Remembers what it was handed.
class Document : public LoadedDocument {
public:
  bool Load(const std::string& path, LoadMode mode = LoadMode::kFull) {
    return OpenContainerFile(path, {}, record) && ReadV5Document(record, *this, mode);
  }
  CKvSpecBlock* Block(std::string_view name) const {
    return containers_.Get(FindContainerSlot(name).value());
  }
  Names Loaded() const {
    Names names = handed_;
    for (const auto& [name, error] : kFeatureContainers) {
      if (Block(name) != nullptr) names.insert(name);
    }
    if (standard_) names.insert("CATStdCont");
    return names;
  }

  V5ContainerStruct record;
  bool acceptsSeeBody = true;

private:
  CKvSpecBlock* GetPartBlock() const override { return Block("CATPrtCont"); }
  std::span<const std::uint8_t> GetLinkIdentifier(std::int32_t) const override { return {}; }
  void NoteAxisSystem(std::uint32_t) override {}
  DocumentContainers& GetContainers() override { return containers_; }
  void KeepPropertyStream(Bytes) override { handed_.insert("properties"); }
  std::unique_ptr<CKvStdBlock>& GetStdBlock() override { return standard_; }
  std::unique_ptr<DataBlock>& GetDataBlock() override { return dataBlock_; }
  void LoadSeeBodyContainer(std::span<const std::uint8_t>) override {
    if (!acceptsSeeBody) throw CKvException("refused");
  }
  void LoadMfBrpContainer(std::span<const std::uint8_t>) override { handed_.insert("CATMFBRP"); }
  void LoadCgrContainer(std::span<const std::uint8_t>) override { handed_.insert("CATCGRCont"); }

  DocumentContainers containers_;
  std::unique_ptr<CKvStdBlock> standard_;
  std::unique_ptr<DataBlock> dataBlock_;
  Names handed_;
};

// The head of a geometry stream of a release.
ByteBuffer GeometryHead(Release release) {
  const std::string_view tag = kReleaseTags[Number(release) + 1];
  ByteBuffer stream;
  stream.U8(1).U32(0).U32(static_cast<std::uint32_t>(tag.size())).Text(tag);
  return stream;
}
// Without entities, of a release before V5R18.
Bytes Geometry(Release release) { return GeometryHead(release).U8(0x80).Take(); }

class DocumentLoaderTest : public LoaderTest {
protected:
  // The geometry stands last, and is needed first.
  std::string WithEveryContainer(Release release) {
    V5FileBuilder file;
    for (const auto& [name, error] : kFeatureContainers) file.AddContainer(name, Features());
    for (const char* name : {"CATMFBRP", "CATStdCont", "CATCGRCont", "Unknown"})
      file.AddContainer(name, {1, 2, 3});
    return Write(file.Add("\5CATDocumentProperty", {1}).AddContainer("CGMGeom", Geometry(release)));
  }
};

TEST(DocumentContainers, ALentBlockStaysWithItsOwner) {
  const V5ContainerStruct record;
  CKvSpecBlock block(record, nullptr, false);
  {
    DocumentContainers containers;
    containers.Lend(ContainerSlot::kMeasure, &block);
    containers.Clear(ContainerSlot::kMeasure);
    EXPECT_EQ(containers.Get(ContainerSlot::kMeasure), nullptr);
    containers.Lend(ContainerSlot::kMeasure, &block);
    EXPECT_EQ(containers.Get(ContainerSlot::kMeasure), &block);
  }
}

TEST_F(DocumentLoaderTest, LoadsWhatOptionsModeAndReleaseAllow) {
  const Names features = {"properties",         "CATProdCont",     "CATPrtCont",
                          "contmeasure",        "CATMFBRP",        "CATTechnoResultContainer",
                          "CATCameraContainer", "CATXDocLinkCont", "CameraStartupContainer",
                          "CATStdCont"};
  const auto featuresAnd = [&](const char* name) {
    Names names = features;
    names.insert(name);
    return names;
  };
  const LoadOptionsStruct all{
      .loadAnnotations = 1, .loadMaterials = 1, .loadSelectionSets = 1, .loadCgr = 1, .loadFeatures = 1};
  const struct {
    LoadOptionsStruct options;
    Names loaded;
    LoadMode mode = LoadMode::kFull;
    DocumentKind kind = DocumentKind::kPart;
    Release release = kR6;
  } cases[] = {
      {{}, {"CATProdCont"}},
      {{.loadFeatures = 1}, features},
      {{.loadMaterials = 1, .loadFeatures = 1}, featuresAnd("CATMaterialCont")},
      {{.loadSelectionSets = 1, .loadFeatures = 1}, featuresAnd("CATSelSetsCont")},
      {{.loadMaterials = 1, .loadSelectionSets = 1}, {"properties", "CATProdCont"}},
      {{.loadAnnotations = 1}, {"properties", "CATProdCont", "CATDrwCont", "CATTTRSCont"}},
      {{.loadCgr = 1}, {"CATProdCont", "CATCGRCont"}},
      {{.loadCgr = 1, .loadGeometry = 0}, {"CATProdCont", "CATCGRCont"}},
      {{.loadCgr = 1, .loadGeometry = 0, .loadFeatures = 1}, featuresAnd("CATCGRCont")},
      {.options = {}, .loaded = {"properties", "CATProdCont", "CATDrwCont"}, .kind = DocumentKind::kDrawing},
      {.options = all, .loaded = {"properties"}, .release = Release{5}},
      {all, {"properties"}, LoadMode::kPropertiesOnly},
      {all, {"properties", "CATProdCont"}, LoadMode::kMainContainer},
      {all, {"properties", "CATDrwCont"}, LoadMode::kMainContainer, DocumentKind::kDrawing},
      {all, {"properties"}, LoadMode::kMainContainer, DocumentKind::kProduct},
  };
  for (const auto& row : cases) {
    SCOPED_TRACE(&row - cases);
    Document document;
    document.record.options = row.options;
    document.record.kind = row.kind;
    document.record.drawing = row.kind == DocumentKind::kDrawing;
    ASSERT_TRUE(document.Load(WithEveryContainer(row.release), row.mode));
    EXPECT_EQ(document.Loaded(), row.loaded);
    EXPECT_EQ(document.record.error, ReaderError::kNone);
    EXPECT_EQ(document.record.cgrContainerLength, row.mode == LoadMode::kFull ? 3 : 0);
    if (const CKvSpecBlock* product = document.Block("CATProdCont")) {
      EXPECT_GT(CKvSpecBlock::GetObjectCount(product), 0);
      EXPECT_EQ(product->GetSectionOffsets() != nullptr, row.mode == LoadMode::kMainContainer);
    }
  }
}

TEST_F(DocumentLoaderTest, ADamagedFeatureContainerLeavesItsCodeAndOnlyThePartsEndsTheOthers) {
  for (const auto& [name, error] : kFeatureContainers) {
    SCOPED_TRACE(name);
    const std::string next = name == std::string("contmeasure") ? "CATTTRSCont" : "contmeasure";
    Document document;
    document.record.options = {
        .loadAnnotations = 1, .loadMaterials = 1, .loadSelectionSets = 1, .loadFeatures = 1};
    EXPECT_TRUE(document.Load(Write(V5FileBuilder()
                                        .AddContainer("CGMGeom", Geometry(kR10))
                                        .AddContainer(name, CutFeatures())
                                        .AddKeptContainer(next, Features()))));
    EXPECT_EQ(document.record.error, error);
    EXPECT_EQ(document.Block(next) == nullptr, error == ReaderError::kPartContainer);
  }
}

TEST_F(DocumentLoaderTest, AContainerThatTheParserRefusesLeavesItsSlotEmpty) {
  // Most damage makes it throw. It refuses a stream in which a name is absent, and the rest sound.
  const auto isRefused = [](const Bytes& bytes) {
    const V5ContainerStruct record;
    CKvSpecBlock block(record, nullptr, false);
    block.AttachStream(bytes, CKvSpecStream::kProduct);
    try {
      return block.Parse() == CKvSpecBlock::ParseResult::kFailed;
    } catch (const CKvException&) {
      return false;
    }
  };
  Bytes features = Features();
  for (std::size_t i = 0; !isRefused(features); ++i) {
    ASSERT_LT(i, features.size());
    features = Features();
    features[i] = 0xFE;
  }
  Document document;
  EXPECT_TRUE(document.Load(
      Write(V5FileBuilder().AddContainer("CGMGeom", Geometry(kR10)).AddContainer("CATProdCont", features))));
  EXPECT_EQ(document.Loaded(), Names{});
  EXPECT_EQ(document.record.error, ReaderError::kPartProductContainer);
}

TEST_F(DocumentLoaderTest, AnOldContainerStaysEmptyAndAnOldCameraGoes) {
  V5FileBuilder file;
  for (const char* name : {"contmeasure", "CATCameraContainer", "CameraStartupContainer"}) {
    file.AddContainer(name, OldFeatures());
  }
  Document document;
  document.record.options.loadFeatures = 1;
  ASSERT_TRUE(document.Load(Write(file.AddContainer("CGMGeom", Geometry(kR10)))));
  EXPECT_EQ(document.Loaded(), Names{"contmeasure"});
  EXPECT_EQ(document.record.error, ReaderError::kNone);
}

TEST_F(DocumentLoaderTest, FeaturesStandInForTheEmptyCgrOfOneRelease) {
  for (const auto& [release, cgr, hasFeatures] : {std::tuple{kR10, Bytes{0, 0, 0}, true},
                                                  {kR10, Bytes{0, 0, 1}, false},
                                                  {kR11, Bytes{0, 0, 0}, false}}) {
    Document document;
    document.record.options.loadCgr = 1;
    ASSERT_TRUE(document.Load(Write(V5FileBuilder()
                                        .AddContainer("CATPrtCont", Features())
                                        .AddContainer("CGMGeom", Geometry(release))
                                        .AddContainer("CATCGRCont", cgr))));
    EXPECT_EQ(document.Block("CATPrtCont") != nullptr, hasFeatures);
    EXPECT_EQ(document.record.options.loadFeatures, 0);
  }
}

TEST_F(DocumentLoaderTest, TheCgrOfABigEndianPartIsBigEndianThoughItsRecordsAreNot) {
  const std::string_view tag = kReleaseTags[Number(kR22) + 1];
  ByteBuffer geometry(ByteOrder::kBig);
  geometry.U8(0).U32(0).U32(static_cast<std::uint32_t>(tag.size())).Text(tag).U32(0);
  geometry.SetOrder(ByteOrder::kLittle);
  geometry.U32(0).U8(0x81).U8(0x80).Raw(Bytes(5)).U32(3 + 32).U32(0).Raw(Bytes(3, 0x80)).Raw(Bytes(32));
  const std::string path =
      Write(V5FileBuilder().AddContainer("CGMGeom", geometry.Take()).AddContainer("CATCGRCont", {1, 2, 3}));

  DocumentContents document;
  V5ContainerStruct& record = document.GetRecord();
  record.options.loadCgr = 1;
  ASSERT_TRUE(OpenContainerFile(path, {}, record) && ReadV5Document(record, document, LoadMode::kFull));
  EXPECT_EQ(record.order, ByteOrder::kLittle);
  ASSERT_NE(document.GetCgr(), nullptr);
  EXPECT_EQ(document.GetCgr()->GetByteOrder(), 0);
}

TEST_F(DocumentLoaderTest, DecodesTheFirstBuildsOfV5R20AsTheReleaseBefore) {
  for (const std::uint16_t flags : {0, 2}) {
    // A body whose value is 2 in one byte, or 9 in four.
    const Bytes body = {0x80, 9, 0, 0, 0, 0};
    ByteBuffer records, model;
    records.U8(20).U8(0).U8(91).U8(static_cast<std::uint8_t>(body.size())).U32(1).Raw(body);
    model.Raw(Bytes(flags == 0 ? 10 : 7, 0x80)).Raw(Bytes(32));
    ByteBuffer geometry = GeometryHead(kR20);
    geometry.U32(0).U16(flags).U8(0x81).U8(0x80).Raw(Bytes(5));
    geometry.U32(static_cast<std::uint32_t>(model.Size())).U32(static_cast<std::uint32_t>(records.Size()));
    Document document;
    ASSERT_TRUE(document.Load(Write(
        V5FileBuilder().AddContainer("CGMGeom", geometry.Raw(records.Bytes()).Raw(model.Bytes()).Take()))));
    const auto* data =
        dynamic_cast<const norvlumo::BodyRecordData*>(document.record.entities.at(0).data.get());
    ASSERT_NE(data, nullptr);
    EXPECT_EQ(data->value, flags == 0 ? 9 : 2);
    EXPECT_EQ(document.record.release, kR20);
  }
}

TEST_F(DocumentLoaderTest, ReadsAnOpenFileOnceThoughItGoesMeanwhile) {
  for (const std::size_t size : {1'000, 1'000'000}) {
    SCOPED_TRACE(size);
    const std::string path =
        Write(V5FileBuilder().AddContainer("CATMFBRP", Bytes(size)).AddContainer("CGMGeom", Geometry(kR12)));
    Document document;
    document.record.options.loadFeatures = 1;
    const auto file = OpenContainerFile(path, {}, document.record);
    ProbeDocument(document.record);
    ASSERT_TRUE(std::filesystem::remove(path));
    ASSERT_TRUE(ReadV5Document(document.record, document, LoadMode::kFull));
    EXPECT_THAT(document.Loaded(), ::testing::Contains("CATMFBRP"));
  }
}

TEST_F(DocumentLoaderTest, FailsForWhatADocumentCannotBeWithout) {
  const auto loads = [&](const Bytes& file, bool acceptsSeeBody = true) {
    Document document;
    document.record.options.loadFeatures = 1;
    document.acceptsSeeBody = acceptsSeeBody;
    return document.Load(Write(file));
  };
  const auto with = [](const char* name, const char* bytes) {
    return V5FileBuilder().AddContainer(name, ToBytes(bytes)).Build();
  };
  EXPECT_TRUE(loads(with("CATSeeBodyCont", "tags")));
  EXPECT_FALSE(loads(with("CATSeeBodyCont", "tags"), false));
  EXPECT_FALSE(loads(with("CGMGeom", "cut")));
  EXPECT_FALSE(loads(WithStreamOutside(with("Unknown", "lost bytes"), "lost bytes")));
  EXPECT_FALSE(loads(V5FileBuilder::Compose({})));
  // It does without its properties and its table of contents.
  EXPECT_TRUE(loads(WithStreamOutside(
      V5FileBuilder().Add("\5CATDocumentProperty", ToBytes("lost bytes")).Build(), "lost bytes")));
  const V5FileBuilder::Stream tables[] = {{"GesToler", {}}, {"Indexe", {}}, {"Data", {}}};
  EXPECT_TRUE(loads(V5FileBuilder::Compose(tables)));
}

}  // namespace
}  // namespace norvlumo::testing
