#include <gmock/gmock.h>

#include <cmath>
#include <functional>
#include <map>
#include <numbers>

#include "norvlumo/reader.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/core/base/kv_callback.h"
#include "norvlumo/reader/loader/document_cgr.h"
#include "norvlumo/reader/loader/document_contents.h"
#include "tests/support/made_table.h"
#include "tests/support/no_float_errors.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::FieldsAre;
using ::testing::Pair;

template <typename Member>
std::unique_ptr<Member> MemberOf(const CKvGroup& group, std::int32_t index = 0) {
  return std::unique_ptr<Member>(&dynamic_cast<Member&>(*group.GetMember(index).release()));
}

// Writes "(type" on entering and ")" on leaving.
struct Recorder : CKvVisitorFactory {
  struct Visitor : CKvEntityVisitor {
    explicit Visitor(Recorder& owner) : recorder(owner) {}
    std::int32_t Enter() override {
      recorder.trace += '(' + std::to_string(GetEntity()->GetType());
      return recorder.enter(*GetEntity());
    }
    std::int32_t Leave() override { return recorder.trace += ')', 1; }
    Recorder& recorder;
  };
  std::unique_ptr<CKvEntityVisitor> CreateVisitor(std::int32_t type) override {
    return only == 0 || only == type ? std::make_unique<Visitor>(*this) : nullptr;
  }

  std::string trace;
  std::int32_t only = 0;
  std::function<std::int32_t(CKvEntity&)> enter = [](CKvEntity&) { return 1; };
};

// A solid of two triangles, the second with a reversed loop. Its features and its tessellation are the
// test's.
class TwoTriangles : public ::testing::Test, public MadeTable, public CellNaming, public EntityFeatures {
protected:
  struct Tessellation : CellGraphics {
    std::optional<std::uint32_t> FindCellColorWord(std::int32_t tag, std::int32_t) override {
      return words.contains(tag) ? std::optional(words[tag]) : std::nullopt;
    }
    std::optional<std::uint32_t> FindEntityColorWord(std::int32_t key) override {
      return FindCellColorWord(key, 0);
    }
    bool GetCellColor(std::int32_t, KvRgb&, std::int32_t) override { return false; }
    bool GetCellTransparency(std::int32_t, std::int32_t&, std::int32_t) override { return false; }
    bool HasUnreadableHeader() override { return isUnreadable; }
    std::map<std::int32_t, std::uint32_t> words;
    bool isUnreadable = false;
  };
  static constexpr std::int32_t kFeature = 7;

  TwoTriangles() : MadeTable(kR18) {
    const std::int32_t plane = AddPlane();
    skin_ = AddSkin({AddTriangle(plane, 0), AddTriangle(plane, 2, true)});
    body_ = AddBody({AddSolid(skin_)});
    sheet_ = AddBody({skin_});
    EXPECT_TRUE(Decode());
    SetVisitorFactory(&recorder_);
  }

  CellNaming& GetCellNaming() override { return *this; }
  EntityFeatures& GetEntityFeatures() override { return *this; }
  CellGraphics* GetCellGraphics() override { return &tessellation_; }
  std::int32_t FindCreatingFeatureId(std::int32_t tag) override { return tag >= 100 + body_ ? kFeature : -1; }
  KvRgb GetCellColor(std::int32_t scope, std::int32_t) override {
    return scope == 100 + body_ ? cellColor_ : KvRgb{-1, -1, -1};
  }
  std::int32_t GetColor(GraphicOwner, std::int32_t, KvRgb& color) override {
    color = featureColor_.value_or(color);
    return featureColor_.has_value();
  }
  std::int32_t GetTransparency(GraphicOwner owner, std::int32_t, std::int32_t& transparency) override {
    if (owner == GraphicOwner::kBody) transparency = volumeTransparency_;
    return 0;
  }
  std::optional<ColorRecord> GetCellColorWord(std::int32_t, const CKvEntity&) override {
    ++askedFaces_;
    return ofHistory_;
  }
  Name GetFeatureDisplayName(std::int32_t, std::int32_t mode, bool isBodyName, std::int32_t kind) override {
    return std::to_string(mode) + std::to_string(isBodyName) + std::to_string(kind);
  }

  std::int32_t skin_, body_, sheet_;
  Recorder recorder_;
  Tessellation tessellation_;
  KvRgb cellColor_{-1, -1, -1};
  std::optional<KvRgb> featureColor_;
  std::int32_t volumeTransparency_ = 0;
  std::optional<ColorRecord> ofHistory_;
  int askedFaces_ = 0;
};

using Color = std::tuple<std::int32_t, bool, std::int32_t, std::int32_t, std::int32_t>;
Color ColorOf(const CKvEntity& entity) {
  KvRgb rgb;
  bool isSet = false;
  const std::int32_t status = entity.GetColor(rgb, isSet);
  return {status, isSet, rgb.red, rgb.green, rgb.blue};
}

TEST_F(TwoTriangles, AreWalkedFromGroupToSegments) {
  std::vector<std::int32_t> indexes;
  recorder_.enter = [&](CKvEntity& entity) {
    if (const auto* segment = dynamic_cast<CKvCurveSegment*>(&entity)) indexes.push_back(segment->GetIndex());
    return 1;
  };
  EXPECT_EQ(NewGroup(body_, *this)->Traverse(), 1);
  const std::string face = "(1200(200)(1190(1150)(1150)(1150)))";
  EXPECT_EQ(recorder_.trace, "(4(1320(1310(1300" + face + face + "))))");
  EXPECT_THAT(indexes, ElementsAre(0, 1, 2, 2, 1, 0));
  EXPECT_EQ(GetCallback(), nullptr);
}

TEST_F(TwoTriangles, AStopEndsTheWalkAndClosesItsLevels) {
  CKvCallback callback(0);
  SetCallback(&callback);
  recorder_.enter = [&](CKvEntity& entity) {
    if (entity.GetType() != 1200) return 1;
    EXPECT_EQ(callback.CountVisit(), 4);
    callback.RequestStop();
    return 5;
  };
  EXPECT_EQ(NewGroup(body_, *this)->Traverse(), 0);
  EXPECT_EQ(recorder_.trace, "(4(1320(1310(1300(1200)))))");
  EXPECT_EQ(callback.CountVisit(), 0);
}

TEST_F(TwoTriangles, EachClassHasItsOwnStatus) {
  recorder_.only = 1150;
  recorder_.enter = [](CKvEntity& entity) {
    return static_cast<CKvCurveSegment&>(entity).GetIndex() == 1 ? 5 : 1;
  };
  const auto group = NewGroup(body_, *this);
  const auto solid = MemberOf<CKvSolid>(*group);
  EXPECT_EQ(solid->GetBody(0)->Traverse(), 5);
  EXPECT_EQ(solid->Traverse(), 1);
  EXPECT_EQ(group->Traverse(), 1);
}

TEST_F(TwoTriangles, TellTheirSensesAndEnds) {
  record.shownElements = std::make_unique<ShownElementLists>();
  (*record.shownElements)[1] = {static_cast<std::uint32_t>(100 + sheet_)};
  EXPECT_EQ(NewGroup(body_, *this)->IsShown(), 0);
  const auto group = NewGroup(sheet_, *this);
  const auto skin = MemberOf<CKvSkin>(*group);
  const auto face = skin->GetFace(1);
  EXPECT_EQ(face->IsReversedInSkin(), 1);
  EXPECT_EQ(skin->IsFaceReversed(skin->GetFace(0)->GetId()), 0);
  EXPECT_EQ(skin->IsFaceReversed(0), -1);
  UvBox box;
  ASSERT_EQ(face->GetUVBox(box), 1);
  EXPECT_THAT(box, FieldsAre(2, 3, 0, 1));

  const auto loop = face->GetLoop(0);
  EXPECT_EQ(face->GetLoop(-1), nullptr);
  EXPECT_EQ(loop->GetSegmentEndData(3), nullptr);
  EXPECT_THAT(loop->GetThirdSigns(), ElementsAre(1, 1, 1));
  const auto segment = loop->GetSegment(2);
  EXPECT_EQ(segment->IsShown(), 1);
  EXPECT_EQ(loop->GetEdgeUseSense(segment->GetId(), -1), 1);
  EXPECT_FALSE(segment->IsReversed());
  EXPECT_TRUE(segment->IsFreeEdge());
  EXPECT_EQ(segment->GetTolerance(), 0.002);
  EXPECT_EQ(segment->GetEndParameter(), 2);
  EXPECT_THAT(loop->GetSegmentEndData(2)->end.uv, ElementsAre(3, 0));
  Coordinates middle;
  ASSERT_EQ(segment->GetMidPoint(middle), 1);
  EXPECT_THAT(middle, ElementsAre(2.5, 0, 0));
}

TEST_F(TwoTriangles, AFaceTakesItsColorFromTheFirstThatHasOne) {
  const auto group = NewGroup(body_, *this);
  const auto solid = MemberOf<CKvSolid>(*group);
  const auto volume = solid->GetBody(0);
  const auto skin = volume->GetSkin(0);
  const auto face = skin->GetFace(0);
  EXPECT_THAT(ColorOf(*face), FieldsAre(0, false, 243, 254, 255));
  record.options.loadFeatures = record.options.loadCgr = 1;
  EXPECT_THAT(ColorOf(*face), FieldsAre(1, false, 210, 210, 255));
  EXPECT_THAT(ColorOf(*solid), FieldsAre(0, true, 243, 254, 177));
  cellColor_ = {1, 2, 3};
  EXPECT_THAT(ColorOf(*face), FieldsAre(1, true, 1, 2, 3));
  tessellation_.words[kFeature] = 0x040506FF;
  EXPECT_THAT(ColorOf(*face), FieldsAre(1, true, 4, 5, 6));
  tessellation_.words[face->GetTag()] = 0x070809F0;
  EXPECT_THAT(ColorOf(*face), FieldsAre(1, true, 7, 8, 9));
  std::int32_t transparency = 0;
  EXPECT_TRUE(face->GetTransparency(transparency));
  EXPECT_EQ(transparency, 15);

  record.release = kR30;
  EXPECT_THAT(ColorOf(*solid), FieldsAre(1, true, 210, 210, 255));
  EXPECT_THAT(ColorOf(*face->GetLoop(0)->GetSegment(0)), FieldsAre(0, true, 0, 0, 0));
  const auto sheet = NewGroup(sheet_, *this);
  const auto sheetSkin = MemberOf<CKvSkin>(*sheet);
  const auto sheetFace = sheetSkin->GetFace(0);
  tessellation_.words.clear();
  featureColor_ = {9, 9, 9};  // the sheet's, which can be that of another face
  EXPECT_EQ(ColorOf(*sheetFace), Color(1, false, 243, 254, 177));
  tessellation_.isUnreadable = true;
  EXPECT_EQ(std::get<0>(ColorOf(*sheetFace)), 0);
}

TEST_F(TwoTriangles, ASolidHasAColorThatIsSeen) {
  record.options.loadFeatures = record.options.loadCgr = 1;
  const auto group = NewGroup(body_, *this);
  const auto solid = MemberOf<CKvSolid>(*group);
  const auto volume = solid->GetBody(0);
  const auto skin = volume->GetSkin(0);
  const std::int32_t tags[] = {skin->GetFace(0)->GetTag(), skin->GetFace(1)->GetTag()};
  const Color ofVolume{1, true, 210, 210, 255}, red{1, true, 255, 0, 0};
  EXPECT_EQ(ColorOf(*group), ofVolume);
  tessellation_.words[tags[0]] = 0xFF0000FF;
  EXPECT_EQ(ColorOf(*group), ofVolume) << "the second face has it";
  tessellation_.words[tags[1]] = 0x00FF00FF;
  EXPECT_EQ(ColorOf(*group), red);
  tessellation_.words[tags[1]] = 0xD2D2FFFF;
  EXPECT_EQ(ColorOf(*group), ofVolume);

  // A hidden one that was made from a surface. Its first face tells that nobody has coloured it.
  tessellation_.words.clear();
  ofHistory_ = {.color = {176, 140, 185}, .source = KvColorSource::kSetDefault};
  EXPECT_EQ(ColorOf(*skin->GetFace(0)), Color(1, false, 176, 140, 185));
  askedFaces_ = 0;
  EXPECT_EQ(ColorOf(*group), Color(1, true, 176, 140, 185));
  EXPECT_EQ(askedFaces_, 1);
}

TEST_F(TwoTriangles, AGroupLooksLikeItsFirstFaceWhenNoneLooksLikeTheWhole) {
  record.options.loadFeatures = record.options.loadCgr = 1;
  record.shownElements = std::make_unique<ShownElementLists>();
  const auto solid = NewGroup(body_, *this);
  const auto sheet = NewGroup(sheet_, *this);
  const auto skin = MemberOf<CKvSkin>(*sheet);
  const std::int32_t tags[] = {skin->GetFace(0)->GetTag(), skin->GetFace(1)->GetTag()};
  const auto transparencyOf = [](const CKvGroup& group) {
    std::int32_t transparency = -1;
    group.GetTransparency(transparency);
    return transparency;
  };
  const Color ofSheet = ColorOf(*sheet), red{1, true, 255, 0, 0};
  tessellation_.words = {{tags[0], 0xFF0000F0}, {tags[1], 0x00FF00FF}};
  EXPECT_EQ(transparencyOf(*solid), 0) << "the second face has it";
  tessellation_.words[tags[1]] = 0x00FF00E0;
  EXPECT_EQ(transparencyOf(*solid), 15);
  volumeTransparency_ = 31;
  tessellation_.words[tags[0]] = 0xFF0000FF;
  EXPECT_EQ(transparencyOf(*solid), 31) << "an opaque face leaves it glass";
  tessellation_.words[tags[0]] = 0xFF0000F0;
  EXPECT_EQ(ColorOf(*sheet), ofSheet) << "it is hidden";
  EXPECT_EQ(transparencyOf(*sheet), 0);

  record.shownElements->front() = {static_cast<std::uint32_t>(sheet->GetTag())};
  EXPECT_EQ(ColorOf(*sheet), red);
  EXPECT_EQ(transparencyOf(*sheet), 15);
  tessellation_.words[sheet->GetTag()] = 0x00FF00E0;
  EXPECT_EQ(ColorOf(*sheet), Color(1, true, 0, 255, 0));
  EXPECT_EQ(transparencyOf(*sheet), 31);
}

TEST_F(TwoTriangles, NamesEndAtASkin) {
  const auto group = NewGroup(body_, *this);
  EXPECT_STREQ(group->GetName(), "");
  record.options.loadFeatures = 1;
  EXPECT_STREQ(group->GetName(), "100");
  EXPECT_EQ(group->GetFeatureName(), "101");
  EXPECT_EQ(group->GetMember(0)->GetFeatureName(), "010");
  const auto sheet = NewGroup(sheet_, *this);
  EXPECT_EQ(sheet->GetFeatureName(), "210");
  EXPECT_STREQ(MemberOf<CKvSkin>(*sheet)->GetFace(0)->GetName(), "");
}

TEST(Entities, ListsThatRepeatEachOtherEndTheWalk) {
  MadeTable table(kR18);
  const auto often = [](std::int32_t record) { return std::vector(300, record); };
  const std::int32_t face = table.AddTriangle(table.AddPlane(), 0);
  const std::int32_t volume = table.Add(513, table.Bytes(), often(table.AddSkin(often(face))));
  const std::int32_t solid = table.Add(525, table.Bytes().Ints({0}).Shorts({0}), often(volume));
  const std::int32_t endless = table.AddBody(often(solid));
  const std::int32_t sound = table.AddBody({table.AddSolid(table.AddSkin(often(face)))});
  ASSERT_TRUE(table.Decode());

  EXPECT_EQ(NewGroup(endless, table)->Traverse(), 0);
  EXPECT_EQ(NewGroup(sound, table)->Traverse(), 1);
}

// What the colour scan of an old tessellation asks of a part that shows these bodies.
CgrOwner::FaceTags FaceTagsOf(MadeTable& table, const std::vector<std::int32_t>& bodies) {
  DocumentContents document;
  V5ContainerStruct& record = document.GetRecord() = std::move(table.record);
  record.bodies = bodies;
  record.shownElements = std::make_unique<ShownElementLists>();
  for (const EntityRecord& entity : record.entities) record.shownElements->front().push_back(entity.tag);
  return DocumentCgr(document).GetFaceTags();
}

TEST(FaceTags, LeaveOutFacesWithoutSurface) {
  MadeTable table(kR18);
  const std::int32_t face = table.AddTriangle(table.AddPlane(), 0);
  const std::int32_t skin = table.AddSkin({table.Add(512, table.Bytes().Shorts({1})), face});
  const std::vector bodies{table.AddBody({skin}), table.AddBody({table.AddSolid(skin)})};
  ASSERT_TRUE(table.Decode());
  const std::vector tags{GetEntityRecord(face, table.record)->tag};

  const CgrOwner::FaceTags found = FaceTagsOf(table, bodies);
  EXPECT_EQ(found.ofSolids, tags);
  EXPECT_EQ(found.ofSurfaces, tags);
}

TEST(FaceTags, NameAFaceOnceWhereListsRepeatEachOther) {
  MadeTable table(kR18);
  const auto often = [](std::int32_t record) { return std::vector(100, record); };
  const std::int32_t face = table.AddTriangle(table.AddPlane(), 0);
  const std::int32_t volume = table.Add(513, table.Bytes(), often(table.AddSkin(often(face))));
  const std::int32_t body =
      table.AddBody({table.Add(525, table.Bytes().Ints({0}).Shorts({0}), often(volume))});
  ASSERT_TRUE(table.Decode());

  EXPECT_EQ(FaceTagsOf(table, {body}).ofSolids.size(), 1u);
}

TEST(Entities, AnEdgeIsFreeWithOneUseInItsOwnBody) {
  MadeTable table(kR18);
  const std::int32_t face = table.AddTriangle(table.AddPlane(), 0);
  const std::int32_t skin = table.AddSkin({face});
  const std::pair<std::int32_t, bool> bodies[] = {{table.AddBody({skin}), true},
                                                  {table.AddBody({skin, skin}), false},
                                                  {table.AddBody({table.AddSkin({face, face})}), false},
                                                  {table.AddBody({skin, table.AddSkin({face})}), false}};
  ASSERT_TRUE(table.Decode());

  for (const auto& [body, isFree] : bodies) {
    EXPECT_EQ(MemberOf<CKvSkin>(*NewGroup(body, table))->GetFace(0)->GetLoop(0)->GetSegment(0)->IsFreeEdge(),
              isFree)
        << body;
  }
}

TEST(Entities, WithoutADocumentFindNothing) {
  CKvSkin skin;
  std::int32_t value = 0;
  EXPECT_EQ(skin.GetTag(), kNotFound);
  EXPECT_EQ(skin.IsShown(), -1);
  EXPECT_EQ(skin.Traverse(), 1);
  EXPECT_EQ(skin.GetFace(0), nullptr);
  EXPECT_FALSE(skin.GetLineType(value));
  EXPECT_EQ(CKvFilter(nullptr).GetCurrentFilterIndex(), -1);
}

// A host asks one group after the other with the same pointer.
TEST(Entities, AGroupWithoutAMaterialOrMeasuresEmptiesThePointer) {
  const CKvSolidGroup group(0, nullptr);
  auto material = std::make_unique<CKvMaterialFeature>();
  EXPECT_EQ(group.GetMaterial(material), -1);
  EXPECT_EQ(material, nullptr);
  const DocumentContainers containers;
  auto property = std::make_unique<CKvMassProperty>(1, containers);
  EXPECT_EQ(group.GetMassProperty(0, property), 0);
  EXPECT_EQ(property, nullptr);
}

TEST(Entities, AnAxisSystemIsShownWithItsBody) {
  MadeTable table(kR23);
  const auto body = table.AddBody({});
  const auto withBody = table.Add(703, table.Bytes().Count(0).Run(0, 12), {body});
  const auto without = table.Add(703, table.Bytes().Count(0).Run(0, 12));
  table.record.firstAppended = withBody;
  table.record.shownElements = std::make_unique<ShownElementLists>();
  table.record.shownElements->front() = {100, 102};
  for (const std::int32_t axis : {withBody, without}) DecodeAxisSystemRecord(axis, table.record);
  ASSERT_EQ(GetAxisCount(table), 2);
  Coordinates direction;
  EXPECT_EQ(NewAxis(0, table)->GetYDirection(direction), 1);
  EXPECT_THAT(direction, ElementsAre(6, 7, 8));
  EXPECT_EQ(NewAxis(0, table)->IsShown(), 1);
  EXPECT_EQ(NewAxis(1, table)->IsShown(), 0);
  EXPECT_EQ(NewAxis(2, table), nullptr);
  EXPECT_EQ(CKvAxis(body, &table, nullptr).GetOrigin(direction), 0);
}

TEST(Entities, AVertexSetGivesAPointOrACloud) {
  MadeTable table(kR18);
  const auto vertex = [&](std::int32_t point) {
    return table.Add(510, table.Bytes().Bytes({0}), {table.Add(13, table.Bytes(), {point})});
  };
  const auto set = [&](std::vector<std::int32_t> vertices) {
    return table.Add(524, table.Bytes().Shorts({0}), vertices);
  };
  const auto plane = table.Add(200, table.Bytes().Reals({0, 0, 5, 1, 0, 0, 0, 1, 0, 2, 3, -9, 9, -9, 9}));
  const auto onPlane = vertex(table.Add(12, table.Bytes().Reals({1, 2}), {plane}));
  const auto body = table.AddBody({set({onPlane}), set({onPlane, onPlane}), set({vertex(plane)})});
  ASSERT_TRUE(table.Decode());
  const auto group = NewGroup(body, table);
  Coordinates point;
  ASSERT_EQ(MemberOf<CKvPointOnSurface>(*group)->GetCoordinates(point), 1);
  EXPECT_THAT(point, ElementsAre(2, 6, 5));
  EXPECT_EQ(group->GetMember(1)->GetType(), entity_type::kCloud);
  EXPECT_EQ(group->GetMember(2), nullptr);
  EXPECT_THAT(group->GetMemberTypes(), ElementsAre(FieldsAre(2, 200)));
}

TEST(Entities, AnOffsetFaceSumsItsDistances) {
  MadeTable table(kR18);
  const auto offset = [&](double distance, std::int32_t basis) {
    return table.Add(214, table.Bytes().Reals({distance}).Shorts({0}).Run(0, 4), {0, basis});
  };
  const auto plane = table.AddPlane();
  const auto sound = table.Add(512, table.Bytes().Shorts({1}), {offset(2, offset(3, plane))});
  const auto circular = table.Add(512, table.Bytes().Shorts({1}), {offset(1, table.Next())});
  ASSERT_TRUE(table.Decode());
  double distance = 0;
  EXPECT_EQ(dynamic_cast<CKvOffsetFace&>(*NewFace(sound, &table, nullptr)).GetBasisSurface(distance)->GetId(),
            plane);
  EXPECT_EQ(distance, 5);
  EXPECT_EQ(CKvOffsetFace(circular, &table, nullptr).GetBasisSurface(distance), nullptr);
}

// The normal that points away from the side of the first face, and the area in (u, v) that the boundary turns
// around.
std::pair<double, double> SideAndTurn(const CKvFace& face) {
  Coordinates point{}, su{}, sv{};
  EXPECT_EQ(face.CreateSurface()->Eval(0, 0, point.data(), su.data(), sv.data()), kEvalDone);
  const double normal = su[0] * sv[1] - su[1] * sv[0];
  const auto loop = face.GetLoop(0);
  std::vector<UvCoordinates> corners;
  for (int i = 0; i < 3; ++i) {
    const auto segment = loop->GetSegment(loop->IsReversed() ? 2 - i : i);
    const SegmentEndStruct& ends = *loop->GetSegmentEndData(segment->GetIndex());
    corners.push_back(segment->GetOrientation() == 1 ? ends.start.uv : ends.end.uv);
    EXPECT_EQ(segment->IsReversed(), ends.start.parameter > ends.end.parameter);
  }
  const auto [a, b, c] = std::tie(corners[0], corners[1], corners[2]);
  return {face.IsReversedInSkin() == 1 ? -normal : normal,
          ((b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0])) / 2};
}

// The signs of records refer to the natural parameters.
TEST(Entities, AFaceKeepsItsSideWhereUFalls) {
  MadeTable table(kR18);
  const auto extrude = [&](double uScale) {
    const auto profile = table.Add(100, table.Bytes().Reals({0, 0, 0, uScale, 0, 0, 1, -9, 9}));
    return table.Add(210, table.Bytes().Reals({0, 1, 0, -9, 9, uScale, 0, -9, 9}).Ints({1, 1}), {profile});
  };
  const auto carried =
      table.Add(214, table.Bytes().Reals({2}).Shorts({0}).Run(0, 4), {extrude(-1), table.AddPlane()});
  for (const std::int32_t surface : {table.AddPlane(), extrude(1), extrude(-1), carried}) {
    for (const bool isLoopReversed : {false, true}) {
      const CKvSkin skin(table.AddSkin({table.AddTriangle(surface, 0, isLoopReversed)}), &table, nullptr);
      ASSERT_TRUE(table.Decode());
      const auto face = skin.GetFace(0);
      EXPECT_THAT(SideAndTurn(*face), Pair(1, 0.5)) << face->GetType() << ' ' << isLoopReversed;
    }
  }
}

TEST(Entities, AFaceHasTheBoxOfItsOuterLoop) {
  MadeTable table(kR18);
  const auto plane = table.AddPlane();
  const auto loopAt = [&](double x) { return table.AddTriangle(plane, x) - 1; };
  const auto hole = loopAt(1);
  const auto outer = loopAt(5);
  const auto face = table.Add(512, table.Bytes().Shorts({1}), {plane, hole, outer});
  ASSERT_TRUE(table.Decode());
  auto& data = *table.record.entities[static_cast<std::size_t>(hole)].data;
  dynamic_cast<LoopRecordStruct&>(data).secondSign = -1;
  UvBox box;
  EXPECT_EQ(NewFace(face, &table, nullptr)->GetUVBox(box), 1);
  EXPECT_THAT(box, FieldsAre(5, 6, 0, 1));
}

TEST(Entities, AFaceShowsItsLoopsWithoutAVisitorForItsSurface) {
  MadeTable table(kR18);
  const auto offset = table.Add(214, table.Bytes().Reals({2}).Shorts({0}).Run(0, 4), {0, table.AddPlane()});
  const auto face = table.AddTriangle(offset, 0);
  ASSERT_TRUE(table.Decode());
  Recorder recorder;
  recorder.only = entity_type::kLoop;
  table.SetVisitorFactory(&recorder);
  EXPECT_EQ(NewFace(face, &table, nullptr)->Traverse(), 1);
  EXPECT_EQ(recorder.trace, "(1190)");
}

TEST(Entities, TellWhatTheyCannotMake) {
  MadeTable table(kR18);
  const Payload link = table.Bytes().Count(0).Run(0, 3).Ints({0});
  table.Add(191, link, {1});
  table.Add(192, link, {0});
  const auto plane = table.AddPlane();
  const auto line = table.Add(100, table.Bytes().Reals({0, 0, 0, 1, 0, 0, 1, 0, 5}));
  const auto at = [&](double t) { return table.Add(11, table.Bytes().Reals({t}).Ints({1}), {line}); };
  const auto edge = [&](std::vector<std::int32_t> children) {
    return table.Add(511, table.Bytes(), children);
  };
  const auto wire =
      table.Add(502, table.Bytes().Count(1).Shorts({1, -1, 0, 0}),
                {edge({line, 0, 0, at(1), at(4)}), edge({0}), edge({plane}), edge({}), edge({line})});
  const auto face = [&](std::int32_t type) {
    return table.Add(512, table.Bytes().Shorts({1}), {table.Add(type, table.Bytes())});
  };
  const auto skin =
      table.Add(520, table.Bytes().Count(1).Shorts({-1, -1, 0}), {face(247), face(13), face(239)});
  const auto body = table.AddBody({wire, skin, plane});
  ASSERT_TRUE(table.Decode());

  const auto group = NewGroup(body, table);
  EXPECT_EQ(group->GetType(), entity_type::kCompoundGroup);
  EXPECT_EQ(group->GetMember(2), nullptr);
  const auto curve = MemberOf<CKvCompositeCurve>(*group);
  EXPECT_THAT(curve->GetUnsupportedSegments(),
              ElementsAre(FieldsAre(1, -1), FieldsAre(2, 200), FieldsAre(3, -1)));
  EXPECT_EQ(curve->Traverse(), 0);
  EXPECT_FALSE(curve->GetSegment(0)->IsReversed());
  EXPECT_TRUE(curve->GetSegment(0)->IsReversed(CKvCurveSegment::kCurveInWire));
  EXPECT_EQ(curve->GetSegment(4)->GetStartParameter(), kMissingReal);
  EXPECT_EQ(curve->GetSegment(4)->GetEndVertexId(), -1);

  const auto faces = MemberOf<CKvSkin>(*group, 1);
  EXPECT_THAT(faces->GetUnsupportedFaces(), ElementsAre(FieldsAre(1, 13)));
  EXPECT_THAT(faces->GetFaceReversedFlags(), ElementsAre(1, -1, -1));
  EXPECT_EQ(faces->GetFace(0)->GetType(), 1212);
  EXPECT_EQ(faces->GetFace(2)->GetType(), 1251);
  EXPECT_FALSE(faces->GetFace(0)->HasBoundedDomain());
}

// An edge on a line in space between two points, whose loop names another curve on the plane xy.
class EndSearch : public ::testing::Test, public MadeTable {
protected:
  EndSearch() : MadeTable(kR18), plane_(AddPlane()) {}

  std::unique_ptr<CKvLoop> LoopOn(std::int32_t curve, Coordinates from, Coordinates to,
                                  std::int16_t sense = 1) {
    const auto line = Add(100, Bytes().Reals({from[0], from[1], from[2], to[0] - from[0], to[1] - from[1],
                                              to[2] - from[2], 1, 0, 1}));
    const auto link = Add(191, Bytes().Count(0).Reals({0, 1, 0}).Ints({0}), {line, curve});
    const auto at = [&](double t) { return Add(11, Bytes().Reals({t}).Ints({1}), {link}); };
    const auto edge = Add(511, Bytes(), {link, 0, 0, at(0), at(1)});
    const auto loop = Add(521, Bytes().Count(1).Shorts({1, 1, -1, 1, 1, sense}), {curve, edge});
    EXPECT_TRUE(Decode());
    return std::make_unique<CKvLoop>(loop, this, nullptr);
  }

  const NoFloatErrors check_;
  std::int32_t plane_;
};

TEST_F(EndSearch, FallsBackStepByStep) {
  const auto alongU = Add(150, Bytes().Shorts({2}).Reals({0, 0, 50}), {plane_});
  const struct {
    Coordinates vertex;
    SegmentEnd::Status status;
    double parameter;
  } cases[] = {{{0, 0.0009, 0}, SegmentEnd::kEndOfCurve, 0},
               {{50, 0, 0}, SegmentEnd::kFitting, 50},
               {{20, 0, 0}, SegmentEnd::kFitting, 20},
               {{0, 0, 9.9}, SegmentEnd::kNearest, 0},
               {{0, 0, 10}, SegmentEnd::kUnknown, kMissingReal}};
  for (const auto& [vertex, status, parameter] : cases) {
    const auto loop = LoopOn(alongU, vertex, {50, 0, 0});
    EXPECT_EQ(loop->GetSegmentEndData(0)->start.status, status) << vertex[0] << ' ' << vertex[2];
    EXPECT_NEAR(loop->GetSegment(0)->GetStartParameter(), parameter, 1e-9);
  }
}

// It is shorter than the tolerance of its vertices.
TEST_F(EndSearch, KeepsTheEndsOfAVeryShortEdgeApart) {
  const auto alongU = Add(150, Bytes().Shorts({2}).Reals({0, 0, 50}), {plane_});
  for (const double start : {0.0, 0.0005}) {
    const double end = 0.0005 - start;
    const auto loop =
        LoopOn(alongU, {start, 0, 0}, {end, 0, 0}, end > start ? std::int16_t{1} : std::int16_t{-1});
    EXPECT_NEAR(loop->GetSegment(0)->GetStartParameter(), start, 1e-9);
    EXPECT_NEAR(loop->GetSegment(0)->GetEndParameter(), end, 1e-9);
    EXPECT_NEAR(loop->GetSegmentEndData(0)->end.uv[0], end, 1e-9);
  }
}

TEST_F(EndSearch, MovesAnEndByAPeriodToAgreeWithTheSense) {
  constexpr double kPi = std::numbers::pi;
  const auto circle = Add(151, Bytes().Reals({0, 0}).Ints({1, 1}).Reals({1, 0, 2 * kPi, 1}), {plane_});
  for (const std::int16_t sense : {std::int16_t{1}, std::int16_t{-1}}) {
    const auto loop = LoopOn(circle, {0, -1, 0}, {0, 1, 0}, sense);
    const auto segment = loop->GetSegment(0);
    UvBox box;
    ASSERT_EQ(segment->GetUVBox(box), 1);
    EXPECT_NEAR(box.uMin, sense == 1 ? 0 : -1, 0.002);
    EXPECT_NEAR(box.uMax, sense == 1 ? 1 : 0, 0.002);
    double start = segment->GetStartParameter();
    double end = segment->GetEndParameter();
    EXPECT_NEAR(segment->CreateCurve()->PointAt((start + end) / 2).value()[0], sense, 1e-5);

    (sense == 1 ? end : start) += 2 * kPi;
    EXPECT_EQ(segment->AdjustParameters(start, end), 1);
    EXPECT_NEAR(end - start, sense * kPi, 1e-5);
  }
}

// The record of a curve may cover another part of it than the edge, and less than a turn.
TEST_F(EndSearch, KnowsAFullTurnWhateverTheRecordCovers) {
  constexpr double kPi = std::numbers::pi;
  const struct {
    double covered;  // from 0 on
    double from, to;
  } cases[] = {{kPi, 0, kPi},
               {kPi, kPi, 2 * kPi},
               {kPi / 2, kPi / 2, 2 * kPi},
               {kPi, 3 * kPi / 4, 9 * kPi / 4},
               {kPi, kPi / 4, -5 * kPi / 4},
               {kPi / 2, 0, -3 * kPi / 2},
               {kPi / 2, kPi, 3 * kPi / 2},
               {2 * kPi, 7 * kPi / 4, 9 * kPi / 4}};
  const auto cylinder = Add(201, Bytes().Reals({0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 2 * kPi, -1, 1, 1, 1}));
  for (const auto& [covered, from, to] : cases) {
    const std::int32_t curves[] = {
        Add(150, Bytes().Plain<std::int16_t>({0}).Reals({0, 0, 1, 0, 0, covered}), {cylinder}),
        Add(151, Bytes().Reals({0, 0}).Ints({1, 1}).Reals({1, 0, covered, 1}), {plane_})};
    for (const std::int32_t curve : curves) {
      const auto loop = LoopOn(curve, {std::cos(from), std::sin(from), 0}, {std::cos(to), std::sin(to), 0},
                               to > from ? std::int16_t{1} : std::int16_t{-1});
      const SegmentEndStruct& ends = *loop->GetSegmentEndData(0);
      EXPECT_NEAR(ends.end.parameter - ends.start.parameter, to - from, 1e-4)
          << covered << ' ' << from << ' ' << to;
      const Coordinates middle = loop->GetSegment(0)
                                     ->CreateCurve()
                                     ->PointAt((ends.start.parameter + ends.end.parameter) / 2)
                                     .value();
      EXPECT_NEAR(middle[0], std::cos((from + to) / 2), 1e-4);
      EXPECT_NEAR(middle[1], std::sin((from + to) / 2), 1e-4);
    }
  }
}

// A half of a cylinder's border that crosses the seam, there and back: the first piece tells its ends, those
// of the second are searched on a full turn.
TEST_F(EndSearch, PutsAPieceIntoTheTurnOfItsNeighbour) {
  constexpr double kPi = std::numbers::pi;
  const auto cylinder = Add(201, Bytes().Reals({0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 2 * kPi, -1, 1, 1, 1}));
  const auto border = [&](double from, double length) {
    return Add(150, Bytes().Plain<std::int16_t>({0}).Reals({from, 0, 1, 0, 0, length}), {cylinder});
  };
  const auto half = border(-kPi / 2, kPi);
  const auto whole = border(0, 2 * kPi);
  const auto chord = Add(100, Bytes().Reals({0, -1, 0, 0, 2, 0, 1, 0, 1}));
  const auto from = Add(510, Bytes().Bytes({0}));
  const auto to = Add(510, Bytes().Bytes({0}));
  const auto edge = [&](std::int32_t curve, std::int32_t curveOfPoints, double end) {
    const auto link = Add(191, Bytes().Count(0).Reals({0, 1, 0}).Ints({0}), {chord, curve});
    const auto at = [&](double t) { return Add(11, Bytes().Reals({t}).Ints({1}), {curveOfPoints}); };
    return Add(511, Bytes(), {link, from, to, at(0), at(end)});
  };
  const std::vector uses{half, edge(half, half, kPi), whole, edge(whole, chord, 1)};
  const auto loop = Add(521, Bytes().Count(2).Shorts({1, 1, -1, 1, 1, 1, -1, 1, -1}), uses);
  const auto id = Add(512, Bytes().Shorts({1}), {cylinder, loop});
  ASSERT_TRUE(Decode());

  const auto face = NewFace(id, this, nullptr);
  const auto loopOfFace = face->GetLoop(0);
  const SegmentEndStruct& ends = *loopOfFace->GetSegmentEndData(1);
  EXPECT_NEAR(ends.end.parameter - ends.start.parameter, kPi, 1e-5);
  EXPECT_NEAR(ends.start.uv[0], -kPi / 2, 1e-5);
  EXPECT_NEAR(ends.end.uv[0], kPi / 2, 1e-5);
  UvBox box;
  ASSERT_EQ(face->GetUVBox(box), 1);
  EXPECT_NEAR(box.uMin, -kPi / 2, 1e-5);
  EXPECT_NEAR(box.uMax, kPi / 2, 1e-5);
}

TEST_F(EndSearch, KeepsNoTableThatIsHalfBuilt) {
  const auto line = Add(100, Bytes().Reals({0, 0, 0, 1, 0, 0, 1, 0, 5}));
  const auto point = Add(11, Bytes().Reals({2}).Ints({1}), {line});
  const auto id = Add(521, Bytes().Count(0).Shorts({1, 1, -1}),
                      {line, Add(511, Bytes(), {line, 0, 0, point, point}), line, Add(511, Bytes(), {line})});
  ASSERT_TRUE(Decode());
  const CKvLoop loop(id, this, nullptr);
  EXPECT_EQ(loop.ComputeSegmentEndData(), -1);
  EXPECT_EQ(loop.GetSegmentEndData(0), nullptr);
  EXPECT_EQ(loop.GetSegment(0)->GetEndParameter(), 2);
  EXPECT_EQ(loop.GetSegment(0)->GetOrientation(), 0);
}

}  // namespace
}  // namespace norvlumo::testing
