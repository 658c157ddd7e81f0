#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/reader/core/spec/part_product_info.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "tests/reader/core/spec/spec_graph.h"

namespace norvlumo::testing {
namespace {

using Object = CKvSpecObject;
using ::testing::ElementsAre;
using ::testing::VariantWith;

constexpr std::int32_t kReal = 3, kInteger = 4, kString = 5, kMagnitude = 8, kBoolean = 44;

TEST(SpecWalk, SeesEveryObjectOfACircleAndEnds) {
  for (std::size_t tail = 0; tail < 20; ++tail) {
    for (std::size_t circle = 1; circle < 20; ++circle) {
      SpecGraph graph;
      std::vector<Object*> line{graph.Loose({})};
      while (line.size() < tail + circle) line.push_back(graph.Loose({}, line.back()));
      line.front()->SetFather(line[circle - 1]);
      std::size_t steps = 0;
      for (SpecWalk at(line.back()); at; at.Up()) ASSERT_LE(++steps, 4 * line.size());
      EXPECT_GE(steps, line.size());
    }
  }
}

TEST(SpecObject, AttributesAnswerOnlyInTheirKind) {
  SpecGraph graph;
  SpecNode& other = graph.Loose(SpecGraph::kPad);
  SpecNode& node = graph.Loose({}).Ints("n", {2, 8}).Ints("n", {9}).Reals("x", {2.5}).Ints("empty", {});
  node.Links("links", {nullptr, other}).Texts("text", {"", "b"});
  graph.Finish();

  std::int32_t integer = 0;
  double real = 0;
  for (const auto& [name, expectedInteger, expectedReal] : {std::tuple{"n", 2, -1.0},
                                                            {"x", -1, 2.5},
                                                            {"empty", -1, -1.0},
                                                            {"links", -1, -1.0},
                                                            {"none", -1, -1.0}}) {
    Object::GetIntAttribute(node, name, integer);
    Object::GetDoubleAttribute(node, name, real);
    EXPECT_EQ(std::pair(integer, real), std::pair(expectedInteger, expectedReal)) << name;
  }
  integer = 5;
  Object::GetIntAttribute(nullptr, "n", integer);
  EXPECT_EQ(integer, 5);
  Object::ReadIntAttribute(nullptr, "n", integer);
  EXPECT_EQ(integer, -1);

  CKvSpecVal* value = nullptr;
  EXPECT_EQ(Object::GetAttributeValues(node, "n", SpecValueKind::kInt, value), 2);
  EXPECT_EQ(Object::GetAttributeValues(node, "text", SpecValueKind::kInt, value), 0);
  EXPECT_EQ(CKvSpecVal::GetString(value, 0), std::nullopt);
  EXPECT_EQ(CKvSpecVal::GetString(value, 1), "b");
  EXPECT_EQ(CKvSpecVal::GetObject(value, 1), nullptr);

  for (const int index : {-1, 0, 2}) EXPECT_EQ(Object::GetReferencedObject(node, "links", index), nullptr);
  EXPECT_EQ(Object::GetReferencedObject(node, "links", 1), other);
  EXPECT_EQ(CKvSpecAttribute::FindObjectOfType(Object::FindAttribute(node, "links"), SpecGraph::kPad), other);
  EXPECT_EQ(CKvSpecAttribute::FindObjectOfType(Object::FindAttribute(node, "n"), SpecGraph::kPad), nullptr);
}

TEST(SpecObject, RareDataIsMissingOutsideItsList) {
  SpecGraph graph;
  SpecNode& plain = graph.Loose({}).Ints("n", {1});
  SpecNode& rich = graph.Loose({});
  rich->EnsureDetails().listedIds = {7};
  rich.Attribute("n").AddRawInteger({1, 2, 3, 4});
  graph.Finish();

  EXPECT_EQ(Object::GetListedId(rich, 0), 7);
  for (const int index : {-1, 1}) EXPECT_EQ(Object::GetListedId(rich, index), 0);
  EXPECT_EQ(Object::GetListedId(plain, 0), 0);
  EXPECT_EQ(Object::GetListedId(nullptr, 0), -1);
  const CKvSpecAttribute* attribute = Object::GetAttribute(rich, 0);
  EXPECT_THAT(*CKvSpecAttribute::GetRawInteger(attribute, 0), ElementsAre(1, 2, 3, 4));
  EXPECT_EQ(CKvSpecAttribute::GetRawInteger(attribute, 1), nullptr);
  EXPECT_EQ(CKvSpecAttribute::GetRawData(attribute, 0), nullptr);
  EXPECT_FALSE(CKvSpecAttribute::GetRawBytes(attribute));
  EXPECT_EQ(CKvSpecAttribute::GetRawInteger(Object::GetAttribute(plain, 0), 0), nullptr);
}

TEST(SpecObject, ActivityComesFromTheFirstAttributeThatTells) {
  SpecGraph graph;
  const auto literal = [&](std::int32_t stored) -> Object* {
    return graph.Literal(kBoolean).Ints(nullptr, {stored});
  };
  const auto feature = [&]() -> SpecNode& { return graph.Loose({}); };
  const std::vector<std::pair<const Object*, std::int32_t>> cases = {
      {nullptr, 1},
      {feature(), 1},
      {feature().Links("Activity", {literal(0)}), 1},
      {feature().Links("Activity", {literal(1)}), 0},
      {feature().Links("Activity", {literal(2)}), 1},
      {feature().Links("Activity", {literal(INT32_MIN)}), INT32_MAX},
      {feature().Links("Activity", {graph.Literal(kReal).Reals(nullptr, {1})}), 1},
      {feature().Links("Activity", {literal(2)}).Links("_MechModInactiveResultOUT", {}), 0},
      {feature().Links("UdfActivity", {}).Links("_MechModInactiveResultOUT", {}), 1},
      {feature().Links("UdfActivity", {literal(1)}), 0},
      {feature().Ints("Activity2", {5}).Ints("NewActivity", {0}).Ints("Activity", {1, 1}), 0}};
  graph.Finish();
  for (const auto& [object, activity] : cases)
    EXPECT_EQ(Object::IsActive(object), activity) << Object::GetId(object);
}

TEST(SpecObject, DisplayNamesPreferAliasThenMainBody) {
  for (const bool drawing : {false, true}) {
    SpecGraph graph({.drawing = drawing});
    SpecNode& part = graph.Part();
    const auto named = [&](const char* name, int number) -> SpecNode& {
      SpecNode& node = graph.Add(part, spec_type::kMechanicalTool);
      node->SetName(name);
      node->SetInstanceNumber(number);
      return node;
    };
    SpecNode& main = named("MechanicalTool", 1);
    SpecNode& second = named("HybridBody", 2).Texts("MMAlias", {""});
    SpecNode& aliased = named("MechanicalTool", 3).Texts("MMAlias", {"Rim"});
    SpecNode& pad = named("Pad", 3);
    SpecNode& numberless = named("Pad", 0);
    part.Links("MainTool", {main}).Texts("MMAlias", {"without a name"});
    graph.Finish();
    EXPECT_EQ(Object::GetDisplayName(main), drawing ? "Body.1" : "PartBody");
    EXPECT_EQ(Object::GetDisplayName(second), "Body.2");
    EXPECT_EQ(Object::GetDisplayName(aliased), "Rim");
    EXPECT_EQ(Object::GetNumberedName(aliased), "MechanicalTool.3");
    EXPECT_EQ(Object::GetDisplayName(pad), "Pad.3");
    EXPECT_EQ(Object::GetDisplayName(numberless), "Pad");
    EXPECT_EQ(Object::GetDisplayName(part), std::nullopt);
  }
}

TEST(SpecObject, TheMainBodysIdMeansNothingInAnotherContainer) {
  SpecGraph graph;
  SpecNode& part = graph.Part();
  SpecNode& main = graph.Add(part, spec_type::kMechanicalTool);
  part.Links("MainTool", {main});
  graph.Finish();
  CKvSpecBlock measures(graph.record, &graph, false);
  Object measure(&measures, Object::kFeature);
  measure.SetId(Object::GetId(main));
  measure.SetName("Measure");
  measure.SetInstanceNumber(4);
  EXPECT_EQ(Object::GetDisplayName(&measure), "Measure.4");
}

TEST(SpecObject, BelongsToTheNearestBodyOrSet) {
  SpecGraph graph;
  SpecNode& body = graph.Add(graph.Part(), spec_type::kHybridBody);
  SpecNode& set = graph.Add(body, spec_type::kOpenBody);
  SpecNode& point = graph.Add(graph.Add(set, {catalogs::kHybridShape, "GSMFillet"}), SpecGraph::kPoint);
  SpecNode& ownFather = graph.Loose({});
  ownFather->SetFather(ownFather);
  graph.Finish();
  EXPECT_EQ(Object::GetBodyId(body), body.Id());
  EXPECT_EQ(Object::GetBodyId(set), body.Id());
  EXPECT_EQ(Object::GetBodyId(point), set.Id());
  EXPECT_EQ(Object::GetOwningBodyId(body), 0U);
  EXPECT_EQ(Object::GetOwningBodyId(ownFather), 0U);
  EXPECT_EQ(Object::GetBodyId(ownFather), -1);
}

TEST(SpecObject, ParametersListTheirValueAndItsChoices) {
  using Ints = std::vector<std::int32_t>;
  using Reals = std::vector<double>;
  using Texts = std::vector<const char*>;
  const char *const present = "a", *const choice =
                                       "b";  // handed out as they are, however often they are listed
  struct Case {
    Object* literal;
    bool result;
    std::int32_t count;
    decltype(Object::ParameterValues::values) values;
  };
  SpecGraph graph;
  const auto integer = [&](std::int32_t value) -> SpecNode& {
    return graph.Literal(kInteger).Ints(nullptr, {value});
  };
  const std::vector<Case> cases = {
      {graph.Literal(kReal).Reals(nullptr, {0}), true, 0, Reals{0}},
      {graph.Literal(kReal).Reals(nullptr, {0}).Reals("ListOfValues", {1.5}), true, 2, Reals{0, 1.5}},
      {graph.Literal(kReal).Reals(nullptr, {1}).Ints("ListOfValues", {1}), true, 0, {}},
      {graph.Literal(kReal).Ints(nullptr, {1}), true, 0, {}},
      {integer(7), true, 1, Ints{7}},
      {integer(7).Reals("ListOfValues", {-2.9, 3.9}), true, 3, Ints{7, -2, 3}},
      {integer(7).Ints("ListOfValues", {1, 2, 3}), true, 4, Ints{7, 1, 2, 3}},
      {integer(7).Texts("ListOfValues", {"1"}), true, 0, {}},
      {integer(7).Reals("ListOfValues", {}), true, 0, {}},
      {graph.Literal(kString).Texts(nullptr, {present}).Texts("ListOfValues", {"", choice, choice}), true, 4,
       Texts{present, nullptr, choice, choice}},
      {graph.Literal(kString).Texts(nullptr, {""}), true, 0, {}},
      {graph.Literal(2099).Ints(nullptr, {1}), false, 0, {}},
      {graph.Literal(kInteger).Texts("name", {"Teeth"}), false, 0, {}}};
  SpecNode& feature = graph.Loose({});
  graph.Add(feature, SpecGraph::kPoint);
  for (const Case& each : cases) feature.Lists(each.literal);
  graph.Finish();

  std::int32_t count = 0;
  ASSERT_TRUE(Object::BuildParameterMap(feature, count));
  ASSERT_TRUE(Object::BuildParameterMap(feature, count));
  ASSERT_EQ(count, static_cast<int>(cases.size()));
  Object::ParameterValues parameter;
  for (std::int32_t key = 0; const Case& each : cases) {
    SCOPED_TRACE(key);
    EXPECT_EQ(Object::GetParameterValues(feature, key++, parameter), each.result);
    EXPECT_EQ(parameter.count, each.count);
    EXPECT_EQ(parameter.values, each.values);
  }
  EXPECT_EQ(parameter.name, "Teeth");
  EXPECT_FALSE(Object::GetParameterValues(feature, count, parameter));
  EXPECT_EQ(parameter.name, std::nullopt);
  EXPECT_FALSE(Object::BuildParameterMap(cases[0].literal, count));
  EXPECT_EQ(count, -1);
}

TEST(SpecObject, AParameterHasItsOwnNameUnlessAnAttributeHoldsAText) {
  SpecGraph graph;
  const auto literal = [&]() -> SpecNode& {
    SpecNode& node = graph.Literal(kInteger);
    node->SetName("own");
    return node;
  };
  const std::vector<std::pair<Object*, std::optional<std::string>>> cases = {
      {literal(), "own"},
      {literal().Ints("name", {1}), "own"},
      {literal().Texts("name", {}), "own"},
      {literal().Texts("name", {""}), std::nullopt},
      {literal().Texts("name", {"Teeth"}), "Teeth"}};
  SpecNode& feature = graph.Loose({});
  for (const auto& each : cases) feature.Lists(each.first);
  graph.Finish();

  std::int32_t count = 0;
  ASSERT_TRUE(Object::BuildParameterMap(feature, count));
  for (std::int32_t key = 0; const auto& each : cases) {
    Object::ParameterValues parameter;
    Object::GetParameterValues(feature, key++, parameter);
    EXPECT_EQ(parameter.name, each.second) << key;
  }
}

TEST(PartProductInfo, NamesTheTypeOfEachProperty) {
  SpecGraph graph;
  SpecNode& yes = graph.Literal(kBoolean).Ints(nullptr, {2});
  SpecNode& no = graph.Literal(kBoolean).Ints(nullptr, {1});
  yes->SetLiteralName("BOOLEAN");
  CKvSpecProperty type;
  type.SetName("CkeType");
  type.SetText("Torque");
  SpecNode& torque = graph.Literal(kMagnitude).Reals(nullptr, {1.5}).Property(std::move(type));
  torque->SetLiteralName("Magnitude");
  // Handed out as they are, however often they are listed.
  const char* const text = "steel";
  const char* const name = "Note";
  SpecNode& unmarked = graph.Literal(kString).Texts(nullptr, {text});
  SpecNode& valueless = graph.Literal(kString);
  valueless->SetName(name);
  SpecNode& list = graph.Loose({}).Links("Components", {yes, no, torque, unmarked, valueless, nullptr});
  SpecNode& product = graph.Loose({}).Links("_BOMRefLiterals", {list}).Texts("_PartNumber", {""});
  const CKvSpecBlock* block = graph.Finish();

  const CKvPartProductInfo info(static_cast<const Object*>(product));
  EXPECT_EQ(info.GetPartNumber(), std::nullopt);
  EXPECT_EQ(info.GetSource(), "UnKnown");
  using ::testing::FieldsAre;
  using ::testing::StrEq;
  EXPECT_THAT(info.GetProperties(),
              ElementsAre(FieldsAre(nullptr, StrEq("Boolean"), VariantWith<std::int32_t>(1)),
                          FieldsAre(nullptr, StrEq("Boolean"), VariantWith<std::int32_t>(0)),
                          FieldsAre(nullptr, StrEq("Torque"), VariantWith<double>(1.5)),
                          FieldsAre(nullptr, StrEq("String"), VariantWith<const char*>(text)),
                          FieldsAre(name, nullptr, VariantWith<std::monostate>(::testing::_)),
                          FieldsAre(nullptr, nullptr, VariantWith<std::monostate>(::testing::_))));
  // No feature is marked as the root.
  EXPECT_EQ(CKvPartProductInfo(block).GetSource(), std::nullopt);
  EXPECT_TRUE(CKvPartProductInfo(block).GetProperties().empty());
}

}  // namespace
}  // namespace norvlumo::testing
