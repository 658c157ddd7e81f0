/*
 * Checks how a created point, line or composite curve is recorded in the part: its feature object,
 * attributes, name, body membership, cell labels and picture. Tests create entities through the
 * fixture and then read the part's streams and tables directly. The expected numbers rest on a
 * fresh part, where the first feature is object 16, so an additional entity made earlier in a test
 * shifts them. Refused entities must leave those numbers as they were.
 */
#include "norvlumo/entities/feature_entity.h"

#include "norvlumo/entities/curves/composite_curve.h"
#include "tests/entities/entity_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

using FeatureEntityTest = EntityTest;

// A blank follows each name, the last one included, so the expected lists end in a blank as well.
std::string Names(const auto& records) {
  std::string names;
  for (const auto& record : records) names += record.name + " ";
  return names;
}

// Reads valueName without a check, so an MMAlias attribute has to carry one; an entry without that
// attribute gives an empty text.
std::string Alias(const SpecEntry& entry) {
  for (const SpecAttributeRecord& attribute : entry.object.attributes) {
    if (attribute.name == "MMAlias") return *attribute.valueName;
  }
  return "";
}

TEST_F(FeatureEntityTest, FeaturesByRelease) {
  struct Case {
    Release release;
    std::string_view values, global, data;
  };
  const std::string_view early = "CreationDate Identifier OwnerName FromArtToShape VPGlobal ";
  // The earlier the release, the more values are written out on the feature: five names for V5R10,
  // only VPGlobal from V5R18 on.
  for (const auto& [release, values, global, data] : {
           Case{kR10, early, "8EE9842200", "9083"},
           Case{kR16, "Identifier OwnerName FromArtToShape VPGlobal ", "8EEA84C4FF00", "9083"},
           Case{kR17, "Identifier OwnerName VPGlobal ", "8EEA84C4FF00", "9083"},
           Case{kR18, "VPGlobal ", "8EEA84C4FF00", "8C9083"},
           Case{kR23, "VPGlobal ", "8EEA84C4FF00", "8C9083"},
       }) {
    SCOPED_TRACE(release);
    Begin(release);
    const auto line = Line();
    EXPECT_EQ(line->SpecId(), 16U);
    const SpecEntry& feature = FeatureOf(*line);
    EXPECT_EQ(Names(feature.attributeValues), values);
    EXPECT_EQ(Value(*line, "VPGlobal"), global);
    EXPECT_EQ(Names(feature.object.attributes),
              "Type TypeObject VisuGraph Activity NewActivity MMAlias FromExternalSpecification ");
    EXPECT_EQ(feature.data.firstHex, data) << "type, owner, root";
    EXPECT_EQ(feature.data.links.front().object, 17) << "what the line is made of follows it";
    EXPECT_EQ(Feature(*part, 17).object.name, "GSMInternal");
    EXPECT_EQ(FeatureOf(*Line()).object.typeTag, 0xFD) << "defined by the first";
    // Each line takes two object numbers, itself and the object behind it, so the second line is
    // 18 and not 17.
    EXPECT_THAT(part->bodies.Find(kSet)->members, ElementsAre(16, 18));
  }
}

// Unnamed entities are numbered by kind, and named ones count too: after four lines the next is
// Line.5. A given name is kept apart across kinds, so three points and three lines called "A" run
// up to A_6.
TEST_F(FeatureEntityTest, EachKindIsNumberedByItself) {
  Begin(kR19);
  std::vector<std::string> names;
  const auto add = [&](const CCatV5Entity& entity) { names.push_back(Alias(FeatureOf(entity))); };
  for (const char* name : {static_cast<const char*>(nullptr), "A", "A", "A"}) {
    add(*Point(name));
    add(*Line(name));
  }
  add(*Line());
  EXPECT_THAT(names, ElementsAre("Point.1", "Line.1", "A", "A_2", "A_3", "A_4", "A_5", "A_6", "Line.5"));
}

TEST_F(FeatureEntityTest, RefusedEntitiesLeaveNoTrace) {
  Begin(kR19);
  // A copy taken before the refused calls, to show that none of them used up a record number.
  const auto before = part->counters;
  const auto line = [&](int body = kSet) { return std::make_shared<CLine3D>(*part, body); };
  EXPECT_EQ(line()->Create(kEnd, kEnd, nullptr), -1);
  // A direction of zeros is refused, and -0.0 counts as zero.
  EXPECT_EQ(line()->CreateInfinite(kEnd, {0, -0.0, 0}, KvW_INFINITELINE_ONEDIRECTION, nullptr), -1);
  EXPECT_EQ(line(3)->Create(kOrigin, kEnd, nullptr), -1) << "no such body";
  EXPECT_EQ(part->counters.nextRecordId, before.nextRecordId);
  EXPECT_EQ(part->counters.lines, 0U);
  EXPECT_EQ(part->specStreams.main.NextObjectNumber(), 16U);
  EXPECT_TRUE(part->entities.IsEmpty());
  // However short a line is, it has a direction.
  EXPECT_GT(line()->Create(kOrigin, {0, 1e-200, 0}, nullptr), 0);
}

TEST_F(FeatureEntityTest, CellsAreKnownByTheirLabels) {
  Begin(kR19);
  const auto line = Line();
  ASSERT_EQ(part->graphicAttributes.size(), 3U + 1) << "after the reference planes";
  const GraphicAttributes& attributes = part->graphicAttributes.back();
  EXPECT_EQ(attributes.feature, line->SpecId());
  EXPECT_EQ(attributes.body, line->GeometryId());
  // Reads the last entry anew at each call, so after the chain is made it gives the chain's labels
  // and no longer the line's.
  const auto labels = [&] {
    std::vector<std::uint32_t> ofCells;
    for (const AttributeCell& cell : part->graphicAttributes.back().cells) ofCells.push_back(cell.label);
    return ofCells;
  };
  EXPECT_THAT(labels(), ElementsAre(0, 2, 3)) << "an edge and two vertices";

  // The two pieces meet in kEnd, which leaves two vertices at the outer ends.
  const auto chain = std::make_shared<CCompositeCurve3D>(*part, kSet);
  chain->AddLineData(kOrigin, kEnd);
  chain->AddLineData(kEnd, {3, 0, 0});
  ASSERT_GT(chain->Create(nullptr, false), 0);
  EXPECT_THAT(labels(), ElementsAre(1, 2, 3, 4)) << "two edges and two vertices";
}

TEST_F(FeatureEntityTest, TessellatedPartsShowTheirEntities) {
  Begin(kR19);
  Point();
  // Without visualization a point adds no visual record, so the records read below come from
  // entities made after the switch.
  EXPECT_TRUE(part->visualRecords.empty());
  part->SetVisualization(true);
  const auto point = Point();
  EXPECT_EQ(part->visualRecords.back().kind, 0);
  EXPECT_THAT(part->visualRecords.back().point, ElementsAre(3, 4, 0));

  const auto line = Line();
  const CgrVisualRecord& shown = part->visualRecords.back();
  EXPECT_EQ(shown.feature, static_cast<int>(line->SpecId()));
  EXPECT_EQ(part->graphicRecords.at(shown.feature).parent, 15);
  EXPECT_THAT(shown.body.wires.front().polylines.front().points,
              ElementsAre(ElementsAre(0, 0, 0), ElementsAre(3, 4, 0)));
  EXPECT_EQ(part->curveCells.at(line->GeometryId()).edge, line->GeometryId() + 10);

  struct Case {
    KvW_InfiniteLineType type;
    std::size_t points;
    float radius, center;
  };
  // The drawn line reaches 1e7 from its origin at x = 1. In one direction it runs from 1 to
  // 10000001, so its centre is 5000001 and its radius 5e6; in both directions the centre stays at
  // 1 and the radius is 1e7.
  for (const auto& [type, points, radius, center] : {Case{KvW_INFINITELINE_BOTHDIRECTION, 3, 1e7F, 1},
                                                     Case{KvW_INFINITELINE_ONEDIRECTION, 2, 5e6F, 5000001}}) {
    std::make_shared<CLine3D>(*part, kSet)->CreateInfinite({1, 0, 0}, {1, 0, 0}, type, nullptr);
    const CBodyCGR& body = part->visualRecords.back().body;
    EXPECT_TRUE(body.wires.front().polylines.front().isInfiniteLine);
    EXPECT_EQ(body.wires.front().polylines.front().points.size(), points);
    EXPECT_EQ(body.boundingSphere.radius, radius);
    EXPECT_EQ(body.boundingSphere.center[0], center);
  }
}

}  // namespace
}  // namespace norvlumo::testing
