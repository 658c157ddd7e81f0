#include "norvlumo/reader/core/container/document_probe.h"

#include <gtest/gtest.h>

#include "norvlumo/reader/core/container/document_links.h"
#include "norvlumo/reader/manager/kv_manager.h"
#include "tests/support/document_property_stream.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/v5_file_builder.h"

namespace {

using norvlumo::ByteBuffer;
using norvlumo::ByteOrder;
using norvlumo::testing::Bytes;
using norvlumo::testing::ToBytes;
using norvlumo::testing::V5FileBuilder;

Bytes Geometry(std::string_view version, ByteOrder order = ByteOrder::kLittle) {
  ByteBuffer stream(order);
  return stream.U8(order == ByteOrder::kLittle)
      .U32(0)
      .U32(static_cast<std::uint32_t>(version.size()))
      .Text(version)
      .Take();
}

// The head of a feature container: form and code, then two texts.
Bytes Features(std::uint8_t code, std::string_view release = "") {
  ByteBuffer stream;
  stream.Text("SPEC").U8(code).U8(0).U8(0).U32(5).Text("first");
  return stream.U8(static_cast<std::uint8_t>(release.size() + 1)).Text(release).Raw(Bytes(110)).Take();
}

Bytes PropertySets(std::string_view minimalVersion) {
  ByteBuffer stream;
  const auto text = [&](std::string_view value) -> ByteBuffer& {
    return stream.U16(static_cast<std::uint16_t>(value.size())).Text(value);
  };
  const auto property = [&](std::string_view name, std::string_view value) {
    text(name).U32(14).U32(static_cast<std::uint32_t>(value.size())).Text(value);
  };
  stream.U8(1).U16(0).U32(2);
  text("CATSummaryInformation").U32(4);
  property("LastSaveVersion",
           "<Version>5/<Version><Release>21/<Release><ServicePack>4/<ServicePack>"
           "<BuildDate>05-20-2012.20.00/<BuildDate>");
  text("Dirty").U32(2).U16(1);
  property("MinimalVersionToRead", minimalVersion);
  text("OMBDocument_0001").U32(3).U32(77);
  return stream.Take();
}

class ProbedDocument : public ::testing::Test {
protected:
  void Write(const Bytes& file, const char* name = "a.CATPart") {
    path_ = scratch_.File(name);
    norvlumo::testing::WriteWholeFile(path_, {reinterpret_cast<const char*>(file.data()), file.size()});
  }

  norvlumo::testing::ScratchDirectory scratch_;
  std::string path_;
};

TEST_F(ProbedDocument, TellsKindAndRelease) {
  const Bytes shape = norvlumo::testing::DocumentPropertyStream({{"a.CATShape", "", "CATShape"}});
  struct Case {
    const char* name;
    V5FileBuilder builder;
    std::int32_t result;
    std::int32_t release;
    std::int32_t extensionStatus = 1;
  };
  const auto part = [](std::string_view version) {
    return V5FileBuilder().AddContainer("CATPrtCont", {1}).AddContainer("CGMGeom", Geometry(version));
  };
  const auto product = [](const Bytes& features) {
    return V5FileBuilder().AddContainer("CATProdCont", features);
  };
  for (const Case& one : {
           Case{"a.CATPart", part("x V5R18-12"), 0, 18},
           Case{"a.CATPart", part("2021Fall@x"), 0, 32},
           Case{"a.CATPart", part("V2R2"), -4, 3},
           Case{"a.CATPart", part("V9R1"), -4, -2},
           Case{"a.CATPart", part("V9R1").Add("Project", Bytes(345)), -4, -2},
           Case{"a.CATPart", part("V9R1").Add("Project", Bytes(355)), -4, -3},
           Case{"a.CATPart", part("V5R18").Add("\3CATPropertySets", PropertySets("CATIAV5R21")), 0, 21},
           Case{"a.CATPart", part("V5R18").Add("\3CATPropertySets", PropertySets("CATIAV5R9")), 0, 18},
           Case{"a.CATPart",
                part("V5R18")
                    .Add("\3CATPropertySets", PropertySets("CATIAV5R21"))
                    .Add("\3CATPropertySets", Bytes(9)),
                0, 21},
           Case{"a.CATPart", part("V5R18").Add("", Features(141)), 0, 18},
           Case{"a.CATPart", V5FileBuilder().AddContainer("CATPrtCont", {1}), -4, -2},
           Case{"a.CATShape", part("V5R18").Add("\3CATDocumentProperty", shape), 4, 18},
           Case{"a.CATPart", product(Features(161)), 1, 20, -1},
           Case{"a.catproduct", product(Features(151)), -4, -2},
           Case{"a.CATProduct", product(Features(165, "V5R22")), 1, 22},
           Case{"a.CATProduct", product(Features(165, "V5R24" + std::string(200, 'x'))), 1, 24},
           Case{"a.CATProduct", product({'S', 'P', 'E', 'C', 165}), 1, 22},
           Case{"a.CATProduct", product(Features(167, "V5R29")), 1, 29},
           Case{"a.CATProduct", product(Features(167, "V5R33")), -4, -3},
           Case{"a.CATProduct", product(Features(167, "V5R34")), -4, -3},
           Case{"a.CATProduct", product(Features(168)), -4, -3},
           Case{"a.CATProduct", product({'O', 'S', 'M', 'N', 2, 0, 1, 0x81, 161, 0}), -4, -2},
           Case{"a.CATProduct", product({'O', 'S', 'M', 'N', 2, 0, 161, 0x81}), 1, 20},
           Case{"a.CATProduct", product({'O', 'S', 'M', 'N', 0x80, 0, 161, 0x81}), -4, -2},
           Case{"a.CATDrawing", V5FileBuilder().AddContainer("CATDrwCont", Features(164)), 3, 21},
           Case{"a.CATMaterial", V5FileBuilder().AddContainer("CATMaterialCont", Features(166)), 5, 25},
       }) {
    Write(one.builder.Build(), one.name);
    const DocumentProbe probe = ProbeDocument(path_);
    EXPECT_EQ(probe.result, one.result) << one.name << ' ' << one.release;
    EXPECT_EQ(probe.release, one.release) << one.name;
    EXPECT_EQ(probe.extensionStatus, one.extensionStatus) << one.name << ' ' << one.release;
  }
}

TEST(CheckShape, NeedsTheLocatorUpToItsExtension) {
  const Bytes sound = norvlumo::testing::DocumentPropertyStream({{"name", "", "CATShape"}});
  constexpr std::size_t kLocatorLength = 217;
  for (const auto& [missing, result] :
       {std::pair{0, ShapeCheck::kShape}, {3, ShapeCheck::kShape}, {7, ShapeCheck::kMalformed}}) {
    Bytes stream = sound;
    stream[kLocatorLength] -= missing;
    EXPECT_EQ(CheckShape(stream), result) << missing;
  }
}

TEST_F(ProbedDocument, MayBeACgr) {
  const auto flat = [](std::uint32_t version, ByteOrder order) {
    ByteBuffer file(order);
    return file.U8(order == ByteOrder::kLittle).Raw(Bytes(100)).U32(version).Take();
  };
  const auto contained = [](std::uint32_t version) {
    ByteBuffer description;
    return V5FileBuilder::Compose(std::vector<V5FileBuilder::Stream>{
        {"SceneGraph", Bytes(9)}, {"Describe", description.U8(1).U32(0).U32(version).Take()}});
  };
  struct Case {
    Bytes file;
    std::int32_t result;
    std::int32_t release;
    std::int32_t byteOrder;
  };
  for (const Case& one :
       {Case{flat(1001000, ByteOrder::kLittle), 2, 10, 1}, Case{flat(1001100, ByteOrder::kBig), 2, 11, 0},
        Case{flat(1000900, ByteOrder::kLittle), -4, 9, 1},
        Case{flat(1002400, ByteOrder::kLittle), -1, -1, -1}, Case{contained(1001900), 2, 19, 1},
        Case{contained(1002000), -4, -3, 1}, Case{contained(1001100), -1, -1, 1}}) {
    Write(one.file, "a.cgr");
    const DocumentProbe probe = ProbeDocument(path_);
    EXPECT_EQ(probe.result, one.result) << one.release;
    EXPECT_EQ(probe.release, one.release);
    EXPECT_EQ(probe.byteOrder, one.byteOrder) << one.release;
  }
  EXPECT_EQ(ProbeDocument(scratch_.File("none")).result, -2);
}

TEST_F(ProbedDocument, TellsItsLastSave) {
  Write(V5FileBuilder().Add("\3CATPropertySets", PropertySets("CATIAV5R21")).Build());
  auto version = ReadLastSaveVersion(path_);
  ASSERT_TRUE(version);
  EXPECT_EQ(version->version, "5.21.4");
  EXPECT_EQ(version->buildDate, "05-20-2012.20.00");
  EXPECT_EQ(version->minimalVersion, "CATIAV5R21");
  EXPECT_EQ(version->number, 77);
  Write(V5FileBuilder().Add("Other", {1}).Build());
  version = ReadLastSaveVersion(path_);
  ASSERT_TRUE(version);
  EXPECT_FALSE(version->version || version->minimalVersion);
  Bytes cut = PropertySets("CATIAV5R21");
  cut.pop_back();
  Write(V5FileBuilder().Add("\3CATPropertySets", cut).Build());
  EXPECT_FALSE(ReadLastSaveVersion(path_));
}

TEST_F(ProbedDocument, NamesItsMainContainer) {
  const auto identify = [&](V5FileBuilder builder) {
    Write(builder.Build());
    const MainContainerIdentifier main = ReadDocumentProperties(path_);
    return std::pair{main.result, main.identifier ? main.identifier->back() : -1};
  };
  V5FileBuilder part;
  part.AddContainer("CGMGeom", Geometry("V5R18")).AddContainer("CATPrtCont", {1});
  EXPECT_EQ(identify(part), std::pair(0, 2));
  EXPECT_EQ(identify(part.AddKeptContainer("CATProdCont", {1})), std::pair(0, 3));
  EXPECT_EQ(identify(V5FileBuilder().AddContainer("CATProdCont", Features(140))), std::pair(-3, -1));
  EXPECT_EQ(identify(V5FileBuilder().AddContainer("CATProdCont", Features(141))), std::pair(0, 1));
  EXPECT_EQ(identify(V5FileBuilder().AddContainer("CATDrwCont", Features(141))), std::pair(-2, -1));
  EXPECT_EQ(identify(V5FileBuilder().AddContainer("CATPrtCont", {1})), std::pair(-3, -1));
  EXPECT_EQ(ReadDocumentProperties(scratch_.File("none")).result, -1);
}

TEST_F(ProbedDocument, IsToldByTheManager) {
  CKvManager* manager = nullptr;
  ASSERT_TRUE(CKvManager::Create(manager));
  EXPECT_EQ(CKvManager::Get(), manager);
  std::int32_t release = 0, servicePack = 0, extensionStatus = 0, kind = 0;
  EXPECT_EQ(manager->GetDocumentInfo(nullptr, release, servicePack, extensionStatus, kind),
            CKV_OBJECT_MISSING);
  EXPECT_EQ(kind, -2);

  V5FileBuilder builder;
  builder.AddContainer("CATPrtCont", {1}).AddContainer("CGMGeom", Geometry("V5R18"));
  Write(builder.Build());
  EXPECT_EQ(manager->GetDocumentInfo(path_.c_str(), release, servicePack, extensionStatus, kind), CKV_DONE);
  EXPECT_EQ(kind, 0);
  EXPECT_EQ(release, 18);
  std::uint8_t* preview = nullptr;
  std::int32_t length = 1;
  EXPECT_EQ(manager->GetPreview(path_.c_str(), preview, length), CKV_OBJECT_MISSING);
  EXPECT_EQ(length, 0);
  Write(builder.Add("CATPreview", ToBytes("headimage")).Build());
  EXPECT_EQ(manager->GetPreview(path_.c_str(), preview, length), CKV_DONE);
  EXPECT_EQ(std::string(preview, preview + length), "image");
  EXPECT_EQ(manager->FreeMemory(reinterpret_cast<void**>(&preview)), CKV_DONE);
  EXPECT_EQ(preview, nullptr);

  CKvDrwDocument* drawing = nullptr;
  EXPECT_EQ(manager->OpenDrawing(path_.c_str(), drawing, DocumentKind::kProbe), CKV_NOTHING);
  CKvPart* part = nullptr;
  EXPECT_EQ(manager->OpenPart(scratch_.File("none").c_str(), nullptr, part, DocumentKind::kProbe, nullptr),
            CKV_FILE_MISSING);
  CKvObject* none = nullptr;
  EXPECT_EQ(manager->ReleaseObject(&none), CKV_DONE);
  EXPECT_EQ(manager->ReleaseObject(nullptr), CKV_OBJECT_MISSING);
  EXPECT_TRUE(CKvManager::Release());
  EXPECT_EQ(CKvManager::Get(), nullptr);
}

}  // namespace
