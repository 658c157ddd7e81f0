/*
 * Creates named views and default views in parts and products and checks them in two ways: as
 * attributes in the spec streams of the document, and as cameras that the reader finds after
 * ComposeSpecStream has turned a stream into bytes. ReadCameras makes that round trip, and
 * Describe puts a camera into one line of text for comparison. Views collect in their document, so
 * names, links and numbers depend on what was created before. A default view instead replaces the
 * one before it.
 */
#include "norvlumo/containers/default_view.h"
#include "norvlumo/part/named_view.h"
#include "norvlumo/product/named_view.h"

#include <gmock/gmock.h>

#include <sstream>

#include "norvlumo/product/product_document.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/part/named_view.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "norvlumo/session/vectors.h"
#include "tests/containers/part_file.h"
#include "tests/containers/product_file.h"
#include "tests/support/made_camera.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;

// A null name leaves the view without one, which makes Create choose a name.
KvWPartNamedView PartView(const char* name) {
  KvWPartNamedView view;
  if (name != nullptr) view.name = CopyText(name);
  view.camera = kPlainCamera;
  return view;
}

// The cameras of a stream, without their parameters.
std::vector<const SpecObjectRecord*> Cameras(SpecStream& stream) {
  std::vector<const SpecObjectRecord*> cameras;
  for (const auto& entry : stream.entries) {
    if (entry->object.FindAttribute("matrix") != nullptr) cameras.push_back(&entry->object);
  }
  return cameras;
}

TEST(PartNamedViews, GetNamesOfTheirOwn) {
  PartFile file(kR16);
  for (const char* name : std::initializer_list<const char*>{"View", "View", nullptr, "View", "View_2",
                                                             "a\tb", "* Document Default Camera"}) {
    CNamedView(file.part).Create(PartView(name));
  }
  std::vector<std::string> names;
  for (const SpecObjectRecord* camera : Cameras(file.part.specStreams.partViews)) {
    names.push_back(camera->name);
  }
  // A name in use gets the first free number from 2 on, so the fourth view becomes View_3. A
  // "View_2" that comes later is itself a repeat and becomes View_2_2. The view without a name is
  // called after its place, 3, and the tab turns into a space.
  EXPECT_THAT(names, ElementsAre("View", "View_2", "Camera   3", "View_3", "View_2_2", "a b",
                                 "* Document Default Camera"));
  EXPECT_EQ(file.part.namedViews.size(), 7U);
}

TEST(PartNamedViews, LinkTheCatalogOfCamerasOnce) {
  PartFile file(kR15);
  EXPECT_EQ(CNamedView(file.part).Create(PartView("a")), 1);
  EXPECT_EQ(CNamedView(file.part).Create(PartView("b")), 2);
  // Goes to a stream of its own, so the stream of the part's views still has two cameras.
  CDefaultNamedView(file.part).Create(kPlainCamera);

  SpecStream& stream = file.part.specStreams.partViews;
  EXPECT_EQ(stream.entries[0]->object.attributes[0].value, "838182E8016F8BE8016FFE") << "two links by name";
  const auto cameras = Cameras(stream);
  ASSERT_EQ(cameras.size(), 2U);
  EXPECT_THAT(cameras[0]->typeHex, ::testing::EndsWith("8C")) << "the next";
  EXPECT_EQ(cameras[1]->typeHex, "82") << "the type's number";
}

TEST(PartNamedViews, AreJournalledAsTheyCame) {
  PartFile file(kR16);
  const std::string journal = file.directory.File("log.xml");
  ASSERT_EQ(file.part.OpenJournal(file.part, journal.c_str(), nullptr), 0);
  KvWPartNamedView view = PartView("v");
  // Has the length 2 on purpose: the journal keeps the host's numbers, while the document gets a
  // direction of length 1.
  view.camera.sight = {2, 0, 0};
  CNamedView(file.part).Create(view);
  // The journal is read from its file, so it must be closed first.
  file.part.CloseJournal();
  const std::string zero = "0.0000000000000000";
  EXPECT_THAT(ReadWholeFile(journal),
              HasSubstr("<Name>v</Name><Type>KvW_PERSPECTIVE</Type>\n<Origin>" + zero + "," + zero + "," +
                        zero + "</Origin>\n<Zenith>" + zero + "," + zero +
                        ",1.0000000000000000</Zenith>\n<Sight>" + "2.0000000000000000," + zero + "," + zero +
                        "</Sight>\n<Param>" + zero + "</Param><Focus>" + zero + "</Focus>"));
}

TEST(ProductNamedViews, HaveLayerAndColor) {
  CCatV5Product product("", kR15, false, "");
  // The product is shared by all calls, so each adds one more camera and the last one in the
  // stream is the new one.
  const auto values = [&](int layer, int visibility, const KvWColor& color) {
    KvWProductNamedView view;
    view.layer = layer;
    view.visibility = visibility;
    view.color = color;
    view.camera = kPlainCamera;
    CProductNamedView(product).Create(view);
    SpecStream& stream = product.specStreams.productViews;
    SpecEntry& entry = stream.At(static_cast<int>(Cameras(stream).back()->objectNumber));
    return entry.FindValue("VPGlobal")->value + " " + entry.FindValue("VPLine")->value;
  };
  EXPECT_EQ(values(-1, 1, {1, 2, 3}), "8EE9842200 8EEB8401010203");
  // A color with 300, more than a byte can hold, comes out as FFFFFF as a whole, while {1, 2, 3}
  // above keeps its bytes 010203.
  EXPECT_EQ(values(1000, 0, {12, 300, 40}), "8EE9842B00 8EEB8401FFFFFF");
  EXPECT_EQ(values(300, 1, {0, 0, 0}), "8EEA84442C00 8EEB8401000000");
}

// A stream of cameras as its reader finds it.
class ReadCameras {
public:
  ReadCameras(SpecStream& stream, Release release, CKvSpecStream::Kind kind)
      : bytes_(ComposeSpecStream(stream, release, spec_profiles::kViews, identity_).Take()),
        block_(record_, nullptr, true) {
    block_.AttachStream(bytes_, kind);
    // A constructor can't use ASSERT, which returns, so a failed parse is reported and the test
    // goes on.
    EXPECT_EQ(block_.Parse(), CKvSpecBlock::ParseResult::kParsed);
  }

  std::vector<CKvNamedView> Views() const { return NamedViewsOf(&block_); }
  std::unique_ptr<CKvNamedView> Opening() const { return StartupViewOf(&block_); }

private:
  V5ContainerStruct record_;
  DocumentIdentity identity_;
  std::vector<std::uint8_t> bytes_;
  CKvSpecBlock block_;
};

// Name, eye, direction, zenith and target, then projection, distance, angle and zoom.
std::string Describe(const CKvNamedView& view) {
  std::ostringstream text;
  std::string name;
  view.GetName(name);
  text << name;
  for (const auto get : {&CKvNamedView::GetOrigin, &CKvNamedView::GetSight, &CKvNamedView::GetZenith,
                         &CKvNamedView::GetTarget}) {
    CKvNamedView::Triple triple{};
    EXPECT_EQ((view.*get)(triple), CKV_DONE);
    // A stream would print -0 as such, and the text would differ though the number is equal.
    for (double& coordinate : triple) coordinate += 0.0;  // there is no -0
    text << " (" << triple[0] << ' ' << triple[1] << ' ' << triple[2] << ')';
  }
  std::int32_t type = -1;
  view.GetType(type);
  text << ' ' << type;
  for (const auto get : {&CKvNamedView::GetFocus, &CKvNamedView::GetViewAngle, &CKvNamedView::GetZoom}) {
    double number = 0;
    EXPECT_EQ((view.*get)(number), CKV_DONE);
    text << ' ' << number;
  }
  return text.str();
}

TEST(WrittenCameras, AreReadBackInEveryRelease) {
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    PartFile part(release);
    ProductFile product(release);
    KvWPartNamedView view = PartView("v");
    // For this perspective view param is the angle, 7, and the zoom has its usual value. The same
    // camera as a parallel one has 7 as its zoom and the usual angle, 13.5.
    view.camera = {.focus = 5, .param = 7, .origin = {1, 2, 3}, .sight = {0, 0, 1}, .zenith = {0, 1, 0}};
    CNamedView(part.part).Create(view);
    KvWProductNamedView ofProduct;
    ofProduct.camera = view.camera;
    ofProduct.camera.type = KvW_PARALLEL;
    // Neither has a name, so they are called after their places, 1 and 2.
    for (int i = 0; i < 2; ++i) CProductNamedView(product.product).Create(ofProduct);
    for (CCatiaV5File* document : std::initializer_list<CCatiaV5File*>{&part.part, &product.product}) {
      // The second default view takes the place of the first, so the zoom read back below must be
      // 0.5.
      for (const double zoom : {2.0, 0.5}) {
        CDefaultNamedView(*document).Create({.focus = 4,
                                             .param = zoom,
                                             .type = KvW_PARALLEL,
                                             .origin = {0, 0, 9},
                                             .sight = {1, 0, 0},
                                             .zenith = {0, 0, 1}});
      }
      for (const DocumentLink& link : document->links.All())
        EXPECT_EQ(link.references, 0U) << "one that was replaced refers to nothing";
      const ReadCameras cameras(document->specStreams.defaultView, release, CKvSpecStream::kStartupCamera);
      ASSERT_NE(cameras.Opening(), nullptr);
      // The target is not given but follows from the others, the eye plus focus times direction:
      // (0 0 9) + 4 * (1 0 0) = (4 0 9).
      EXPECT_EQ(Describe(*cameras.Opening()),
                "* Document Default Camera (0 0 9) (1 0 0) (0 0 1) (4 0 9) 1 4 13.5 0.5");
    }
    const auto read = [release](SpecStream& stream) {
      const ReadCameras cameras(stream, release, CKvSpecStream::kCamera);
      std::vector<std::string> texts;
      for (const CKvNamedView& camera : cameras.Views()) texts.push_back(Describe(camera));
      return texts;
    };
    EXPECT_THAT(read(part.part.specStreams.partViews),
                ElementsAre("v (1 2 3) (0 0 1) (0 1 0) (1 2 8) 0 5 7 0.0083306"));
    EXPECT_THAT(read(product.product.specStreams.productViews),
                ElementsAre("Camera   1 (1 2 3) (0 0 1) (0 1 0) (1 2 8) 1 5 13.5 7",
                            "Camera   2 (1 2 3) (0 0 1) (0 1 0) (1 2 8) 1 5 13.5 7"));
  }
}

// V5's own directions are exact.
TEST(WrittenCameras, HaveNoRounding) {
  PartFile file(kR30);
  // A little short, far too long and almost zero: each must be brought to the length 1, however
  // close to it or far from it.
  for (const KvWVector& sight : {KvWVector{0.9995, 0, 0}, {200, 0, 0}, {1e-9, 0, 0}}) {
    KvWPartNamedView view = PartView("v");
    view.camera.sight = sight;
    view.camera.zenith = {0, 0.000009, 1.0005};
    CNamedView(file.part).Create(view);
  }
  const ReadCameras cameras(file.part.specStreams.partViews, kR30, CKvSpecStream::kCamera);
  const std::vector<CKvNamedView> views = cameras.Views();
  ASSERT_EQ(views.size(), 3U);
  // The zenith is divided by its length too: 0.000009 / 1.0005 = 8.9955e-06, which is small but
  // must not be dropped.
  for (const CKvNamedView& view : views) EXPECT_THAT(Describe(view), HasSubstr(" (1 0 0) (0 8.9955e-06 1) "));
  // The views kept in the document must have exact axes as well, not just those in the stream.
  for (const NamedView& view : file.part.namedViews)
    EXPECT_TRUE(AreViewAxes(view.side, view.zenith)) << "captures take them";
}

TEST(WrittenCameras, HaveTheUsualValuesWhereTheirHostGivesNone) {
  PartFile file(kR30);
  for (const int type : {KvW_PERSPECTIVE, KvW_PARALLEL}) {
    KvWPartNamedView view = PartView("v");
    view.camera.type = type;
    CNamedView(file.part).Create(view);
  }
  const ReadCameras cameras(file.part.specStreams.partViews, kR30, CKvSpecStream::kCamera);
  const std::vector<CKvNamedView> views = cameras.Views();
  // A focus of 0 becomes 500, which puts the target at 500 along the direction, and a param of 0
  // gives the usual angle and zoom. Both projections get the same values.
  EXPECT_THAT(Describe(views.at(0)), HasSubstr(" (500 0 0) 0 500 13.5 0.0083306"));
  EXPECT_THAT(Describe(views.at(1)), HasSubstr(" (500 0 0) 1 500 13.5 0.0083306"));
}

// So many that numbers of names take more than one byte.
TEST(WrittenCameras, KeepTheirNamesApart) {
  for (const Release release : {kR16, kR20}) {
    PartFile file(release);
    // More than the 256 values of a byte. The first view keeps the plain name, so the last of the
    // 300 is View_300.
    constexpr int kCount = 300;
    for (int i = 0; i < kCount; ++i) CNamedView(file.part).Create(PartView("View"));
    const ReadCameras cameras(file.part.specStreams.partViews, release, CKvSpecStream::kCamera);
    const std::vector<CKvNamedView> views = cameras.Views();
    ASSERT_EQ(views.size(), kCount);
    std::string last;
    views.back().GetName(last);
    EXPECT_EQ(last, "View_300");
  }
}

TEST(WrittenCameras, AreThereForScenes) {
  ProductFile file(kR16);
  CDefaultNamedView(file.product).CreateForScenes();
  // The flag stays off although the stream has a camera, so it can't be used to tell whether there
  // is one.
  EXPECT_FALSE(file.product.content.defaultCamera);
  const ReadCameras cameras(file.product.specStreams.defaultView, kR16, CKvSpecStream::kStartupCamera);
  EXPECT_NE(cameras.Opening(), nullptr);
}

}  // namespace
}  // namespace norvlumo::testing
