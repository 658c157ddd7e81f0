/*
 * Checks what the setters for looks, layers, selection sets, publications and parameters return,
 * and what they leave in the part. A test begins a part, makes points or lines through the
 * fixture, calls setters in a chosen order, then compares the return codes, the stored attribute
 * text or the part's own tables. The order of calls matters, since an accepted value can block a
 * second one, and a handle whose entity was never created is refused with -1.
 */
#include "tests/entities/entity_fixture.h"

namespace norvlumo::testing {
namespace {

using FeatureAttributes = EntityTest;

// Colour, line type and thickness share one value: 10, 20, 30 appear as 0A141E, and 02 and 03
// follow it. The leading bytes change with what is present.
TEST_F(FeatureAttributes, EachStyleKeepsTheOthers) {
  const KvWColor color{10, 20, 30};
  Begin(kR19);
  const auto first = Line();
  EXPECT_EQ(first->SetColor(color), 0);
  EXPECT_EQ(Value(*first, "VPLine"), "8EEB84010A141E");
  EXPECT_EQ(first->SetCurveLineType(2), 0);
  EXPECT_EQ(Value(*first, "VPLine"), "8EEC84090A141E02");
  EXPECT_EQ(first->SetCurveLineThickness(3), 0);
  EXPECT_EQ(Value(*first, "VPLine"), "8EED84190A141E0203");

  // The same three styles in the opposite order end in the same text as for the first line, so the
  // value doesn't depend on which setter ran first.
  const auto second = Line();
  second->SetCurveLineThickness(3);
  EXPECT_EQ(Value(*second, "VPLine"), "8EE9841003");
  second->SetCurveLineType(2);
  EXPECT_EQ(Value(*second, "VPLine"), "8EEA84180203");
  second->SetColor(color);
  EXPECT_EQ(Value(*second, "VPLine"), "8EED84190A141E0203");

  const auto point = Point();
  EXPECT_EQ(point->SetColor(color), 0);
  EXPECT_EQ(Value(*point, "VPPoint"), "8EEB84010A141E");
}

// Hiding changes a single byte of the stored value and leaves the layer as it was, for instance
// 040500 becomes 0D0500.
TEST_F(FeatureAttributes, LayersAndVisibilityShareAValue) {
  struct Case {
    Release release;
    int layer;
    std::string_view shown, hidden;
  };
  for (const auto& [release, layer, shown, hidden] :
       {Case{kR17, 999, "8EEA84C4E700", "8EEA84CDE700"}, Case{kR17, 0, "8EEA84040000", "8EEA840D0000"},
        Case{kR10, 5, "8EEA84040500", "8EEA840D0500"}, Case{kR10, 300, "8EEA84442C00", "8EEA844D2C00"}}) {
    SCOPED_TRACE(layer);
    Begin(release);
    const auto layerFirst = Point();
    EXPECT_EQ(layerFirst->SetLayer(layer, nullptr), 0);
    EXPECT_EQ(Value(*layerFirst, "VPGlobal"), shown);
    EXPECT_EQ(layerFirst->SetVisibility(KvW_HIDE), 0);
    EXPECT_EQ(Value(*layerFirst, "VPGlobal"), hidden);
    EXPECT_FALSE(layerFirst->IsShown());
    // Hidden before it has a layer, the point gets a value that depends on the release; setting
    // the layer then has to give the same text as the other order.
    const auto hiddenFirst = Point();
    hiddenFirst->SetVisibility(KvW_HIDE);
    EXPECT_EQ(Value(*hiddenFirst, "VPGlobal"), release == kR10 ? "8EE9842B00" : "8EEA84CDFF00");
    hiddenFirst->SetLayer(layer, "Axes\t");
    EXPECT_EQ(Value(*hiddenFirst, "VPGlobal"), hidden);
  }
}

// A value out of range leaves the attribute to be set, whatever else fails does not.
TEST_F(FeatureAttributes, CanBeSetOnce) {
  Begin(kR19);
  const auto line = Line();
  const auto neverCreated = std::make_shared<CLine3D>(*part, kSet);
  struct Case {
    std::function<int(CCatV5Entity&, int)> set;
    std::vector<int> refused;
    int refusal, again;
  };
  // The value 1 is valid for all four setters; for visibility it is shifted to 0, so 0 and 3 try
  // -1 and 2. Line type and thickness answer with one code both for a bad value and for a second
  // call.
  for (const auto& [set, refused, refusal, again] : {
           Case{[](auto&entity, int value) {
                  return entity.SetColor({0, value, 0});
                },
                {-1, 256},
                -5008,
                -5009},
           Case{[](auto&entity, int value) { return entity.SetCurveLineType(value); }, {0, 8}, -8002, -8002},
           Case{[](auto&entity, int value) { return entity.SetCurveLineThickness(value); },
                {0, 56},
                -8003,
                -8003},
           Case{[](auto&entity, int value) { return entity.SetVisibility(KvWVisibility(value - 1)); },
                {0, 3},
                -5010,
                -5011},
       }) {
    for (const int value : refused) EXPECT_EQ(set(*line, value), refusal);
    EXPECT_EQ(set(*line, 1), 0);
    EXPECT_EQ(set(*line, 1), again);
    // The entity doesn't exist, so the first call fails with -1, yet it uses up the attribute: the
    // second call gets the code of a repeated one.
    EXPECT_EQ(set(*neverCreated, 1), -1);
    EXPECT_EQ(set(*neverCreated, 1), again);
  }
  EXPECT_EQ(line->SetLayer(1000, nullptr), -1);
  EXPECT_EQ(line->SetLayer(-1, nullptr), -1);
  EXPECT_EQ(line->SetLayer(7, nullptr), 0);
  EXPECT_EQ(line->SetLayer(7, nullptr), -5015);
  EXPECT_EQ(neverCreated->SetLayer(7, nullptr), -1);
}

// Visualization is switched on before the line is made, and each later setter has to reach the
// line's graphic record too. The line type was not set, so it stays empty there.
TEST_F(FeatureAttributes, TessellatedPartsFollow) {
  Begin(kR19);
  part->SetVisualization(true);
  const auto line = Line();
  line->SetColor({1, 2, 3});
  line->SetCurveLineThickness(4);
  line->SetLayer(5, nullptr);
  line->SetVisibility(KvW_HIDE);
  const BodyGraphicRecord& record = part->graphicRecords.at(static_cast<int>(line->SpecId()));
  EXPECT_EQ(record.style.color->b, 3);
  EXPECT_EQ(record.style.lineThickness, 4);
  EXPECT_FALSE(record.style.lineType);
  EXPECT_EQ(record.layer, 5);
  EXPECT_FALSE(record.shown);
}

TEST_F(FeatureAttributes, SelectionSetsHoldAnEntityOnce) {
  Begin(kR19);
  for (const char* name : {"A", "B"}) part->CreateSelectionSet(name);
  const auto point = Point();
  // Two sets exist, so 0 and 3 are refused. The second attempt at 2 is refused as a duplicate,
  // while set 1 still takes the same point.
  for (const auto& [set, result] : {std::pair{0, -8102}, {3, -8102}, {2, 0}, {2, -8102}, {1, 0}}) {
    EXPECT_EQ(point->AddToSelectionSet(set), result) << set;
  }
  EXPECT_EQ(std::make_shared<CPoint3D>(*part, kSet)->AddToSelectionSet(1), -1);
  EXPECT_EQ(part->selectionSetMembers.size(), 2U);
  EXPECT_EQ(part->selectionSetMembers.begin()->second.featureId, 16);
}

TEST_F(FeatureAttributes, NamesAndEntitiesArePublishedOnce) {
  Begin(kR19);
  const auto point = Point();
  const auto line = Line();
  EXPECT_EQ(point->SetPublication("A\tB"), 0);
  EXPECT_EQ(line->SetPublication("A B"), -8201) << "as it is stored";
  EXPECT_EQ(point->SetPublication("C"), -8203);
  // The refused attempt by the point did not reserve "C", so the line can still take it.
  EXPECT_EQ(line->SetPublication("C"), 0);
  EXPECT_EQ(std::make_shared<CPoint3D>(*part, kSet)->SetPublication("D"), -1);
  EXPECT_EQ(part->publications.size(), 2U);
}

// The same parameter is refused twice on one entity but accepted on another, so names need to be
// unique only within their entity.
TEST_F(FeatureAttributes, ParametersBelongToTheirEntity) {
  Begin(kR19);
  KvWParameter parameter;
  parameter.name = CopyText("Length");
  const auto point = Point();
  EXPECT_EQ(point->SetParameter(parameter), 0);
  EXPECT_EQ(point->SetParameter(parameter), -13001);
  EXPECT_EQ(Line()->SetParameter(parameter), 0);
  EXPECT_EQ(std::make_shared<CPoint3D>(*part, kSet)->SetParameter(parameter), -1);
  EXPECT_EQ(part->WriteAndCloseDocument(), 1);
}

}  // namespace
}  // namespace norvlumo::testing
