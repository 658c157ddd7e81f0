#include "norvlumo/containers/default_view.h"
#include "norvlumo/part/named_view.h"
#include "norvlumo/product/named_view.h"

#include <gmock/gmock.h>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "tests/containers/part_file.h"
#include "tests/containers/product_file.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;

KvWPartNamedView PartView(const char* name) {
  KvWPartNamedView view;
  if (name != nullptr) view.name = CopyText(name);
  return view;
}

std::string NameOf(const SpecStream& stream, std::size_t entry) {
  const SpecObjectRecord& object = stream.entries.at(entry)->object;
  return object.nameIndex == 0 ? object.name : stream.dictionary.names.InOrder().at(object.nameIndex - 52);
}

std::string Reals(std::initializer_list<double> values) {
  std::string text;
  for (const double value : values) {
    text += "E6";
    AppendHexNumber(text, value);
  }
  return text + "FE";
}

TEST(PartNamedViews, GetNamesOfTheirOwn) {
  PartFile file(kR16);
  const SpecStream& stream = file.part.specStreams.partViews;
  for (const char* name : std::initializer_list<const char*>{"View", "View", nullptr, "View", "View_2",
                                                             "a\tb", "* Document Default Camera"}) {
    CNamedView(file.part).Create(PartView(name));
  }
  std::vector<std::string> names;
  for (std::size_t i = 1; i < stream.entries.size(); ++i) names.push_back(NameOf(stream, i));
  EXPECT_THAT(names, ElementsAre("View", "View_2", "Camera   3", "View_3", "View_2_2", "a b",
                                 "* Document Default Camera"));
  EXPECT_EQ(file.part.viewFrames.size(), 7U);
}

TEST(PartNamedViews, LinkTheCatalogOfCamerasOnce) {
  PartFile file(kR15);
  EXPECT_EQ(CNamedView(file.part).Create(PartView("a")), 2);
  EXPECT_EQ(CNamedView(file.part).Create(PartView("b")), 3);
  CDefaultNamedView(file.part).Create({});
  EXPECT_TRUE(file.part.viewFrames.empty());

  const SpecStream& stream = file.part.specStreams.partViews;
  EXPECT_EQ(stream.entries[0]->object.attributes[0].value, "838182E8016F8BE8016FFE") << "two links by name";
  EXPECT_THAT(stream.entries[1]->object.dataBlock, ::testing::EndsWith("8C")) << "the next";
  EXPECT_EQ(stream.entries[2]->object.dataBlock, "82") << "the type's number";
}

TEST(PartNamedViews, AreSeenFromTheOtherSide) {
  PartFile file(kR16);
  KvWPartNamedView view = PartView("v");
  view.camera = {.focus = 5,
                 .param = 7,
                 .type = KvW_PERSPECTIVE,
                 .origin = {1, 2, 3},
                 .sight = {0, 0, 1},
                 .zenith = {0, 1, 0}};
  CNamedView(file.part).Create(view);
  view.camera.type = KvW_PARALLEL;
  CNamedView(file.part).Create(view);
  const auto value = [&](std::size_t entry, std::size_t attribute) {
    return file.part.specStreams.partViews.entries[entry]->object.attributes[attribute].value;
  };
  EXPECT_THAT(value(1, 0), ::testing::EndsWith(Reals({-1, 0, 0, 0, 1, 0, -0.0, -0.0, -1, 1, 2, 3})));
  EXPECT_THAT(value(1, 2), ::testing::EndsWith(Reals({7}))) << "view angle";
  EXPECT_THAT(value(1, 4), ::testing::EndsWith(Reals({0.0083306}))) << "zoom";
  EXPECT_THAT(value(2, 2), ::testing::EndsWith(Reals({13.5})));
  EXPECT_THAT(value(2, 4), ::testing::EndsWith(Reals({7})));
}

TEST(PartNamedViews, AreJournalledAsTheyCame) {
  PartFile file(kR16);
  const std::string journal = file.directory.File("log.xml");
  ASSERT_EQ(file.part.OpenJournal(file.part, journal.c_str(), nullptr), 0);
  KvWPartNamedView view = PartView("v");
  view.camera.sight = {0, 0, 1};
  CNamedView(file.part).Create(view);
  file.part.CloseJournal();
  const std::string zero = "0.0000000000000000";
  EXPECT_THAT(
      ReadWholeFile(journal),
      HasSubstr("<Name>v</Name><Type>KvW_PERSPECTIVE</Type>\n<Origin>" + zero + "," + zero + "," + zero +
                "</Origin>\n<Zenith>" + zero + "," + zero + "," + zero + "</Zenith>\n<Sight>" + zero + "," +
                zero + ",1.0000000000000000</Sight>\n<Param>" + zero + "</Param><Focus>"));
}

TEST(ProductNamedViews, HaveLayerAndColor) {
  CCatV5Product product("", kR15, false, "");
  const auto values = [&](int layer, int visibility, const KvWColor& color) {
    KvWProductNamedView view;
    view.layer = layer;
    view.visibility = visibility;
    view.color = color;
    CProductNamedView(product).Create(view);
    SpecEntry& entry = *product.specStreams.productViews.entries.back();
    EXPECT_EQ(entry.attributeValues.size(), 5U);
    return entry.FindValue("VPGlobal")->value + " " + entry.FindValue("VPLine")->value;
  };
  EXPECT_EQ(values(-1, 1, {1, 2, 3}), "8EE9842200 8EEB8401010203");
  EXPECT_EQ(values(1000, 0, {12, 300, 40}), "8EE9842B00 8EEB8401FFFFFF");
  EXPECT_EQ(values(300, 1, {0, 0, 0}), "8EEA84442C00 8EEB8401000000");
}

// A stream of views as its reader finds it, which numbers every text that it meets.
class ReadViews {
public:
  ReadViews(SpecStream& stream, CKvSpecStream::Kind kind)
      : bytes_(ComposeOlderForm(stream, kR10, spec_profiles::kViews, identity_).Take()),
        block_(record_, nullptr, true) {
    block_.AttachStream(bytes_, kind);
    EXPECT_EQ(block_.Parse(), CKvSpecBlock::ParseResult::kParsed);
    const CKvSpecObject* last = CKvSpecBlock::GetObject(&block_, Count() - 1);
    EXPECT_EQ((*last->GetDetails()->offsets)[3] + 2, Size()) << "behind the last object stands an end mark";
  }

  int Count() const { return CKvSpecBlock::GetObjectCount(&block_); }
  std::size_t Size() const { return bytes_.size(); }
  double Real(int object, const char* attribute) const {
    return CKvSpecVal::GetDouble(Value(object, attribute), 0);
  }
  std::string Text(int object, const char* attribute) const {
    return CKvSpecVal::GetString(Value(object, attribute), 0).value_or("");
  }

private:
  const CKvSpecVal* Value(int object, const char* attribute) const {
    const CKvSpecObject* found = CKvSpecBlock::GetObject(&block_, object);
    return CKvSpecAttribute::GetValue(CKvSpecObject::FindAttribute(found, attribute));
  }

  V5ContainerStruct record_;
  DocumentIdentity identity_;
  std::vector<std::uint8_t> bytes_;
  CKvSpecBlock block_;
};

TEST(WrittenViews, OfAPartAreReadBack) {
  PartFile file(kR16);
  // Enough for names with numbers of more than one byte.
  constexpr int kCount = 300;
  KvWPartNamedView view = PartView("View");
  view.camera.focus = 5;
  for (int i = 0; i < kCount; ++i) CNamedView(file.part).Create(view);
  const ReadViews views(file.part.specStreams.partViews, CKvSpecStream::kCamera);
  ASSERT_EQ(views.Count(), kCount + 1);
  EXPECT_EQ(views.Text(1, "Name"), "View");
  EXPECT_EQ(views.Text(kCount, "Name"), "View_300");
  EXPECT_EQ(views.Real(kCount, "focus"), 5);
}

TEST(WrittenViews, OfAProductAreReadBackWithTheirLinks) {
  ProductFile file(kR16);
  KvWProductNamedView view;
  view.camera.focus = 5;
  for (int i = 0; i < 2; ++i) CProductNamedView(file.product).Create(view);
  SpecStream& stream = file.product.specStreams.productViews;
  const ReadViews views(stream, CKvSpecStream::kCamera);
  ASSERT_EQ(views.Count(), 3);
  EXPECT_EQ(views.Text(2, "Name"), "Camera   2");
  EXPECT_EQ(views.Real(2, "focus"), 5);
}

TEST(WrittenViews, HoldTheLastDefaultCamera) {
  PartFile part(kR16);
  ProductFile product(kR16);
  for (CCatiaV5File* document : std::initializer_list<CCatiaV5File*>{&part.part, &product.product}) {
    KvWCamera camera;
    for (camera.focus = 4; camera.focus <= 5; ++camera.focus) CDefaultNamedView(*document).Create(camera);
    const ReadViews views(document->specStreams.defaultView, CKvSpecStream::kStartupCamera);
    ASSERT_EQ(views.Count(), 2);
    EXPECT_EQ(views.Text(1, "Name"), "* Document Default Camera");
    EXPECT_EQ(views.Real(1, "focus"), 5);
  }
}

TEST(WrittenViews, HoldACameraForScenes) {
  ProductFile file(kR16);
  CDefaultNamedView(file.product).CreateForScenes();
  EXPECT_FALSE(file.product.content.defaultCamera);
  const ReadViews views(file.product.specStreams.defaultView, CKvSpecStream::kStartupCamera);
  EXPECT_EQ(views.Size(), 448U) << "its manager lists two catalogs";
  EXPECT_EQ(views.Real(1, "focus"), 500);
}

}  // namespace
}  // namespace norvlumo::testing
