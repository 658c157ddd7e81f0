/*
 * Checks how parameters get their names, types, values, ranges and comments. The first tests hold
 * the tables of phrases and of magnitude codes against known answers and against each other. The
 * others build literals by hand in a SpecGraph and read them through CKvParameter or
 * CKvUserParameter, which take a node together with a ParameterOwner. The owner usually has the
 * block that Finish returns, so the nodes are completed before that call. The name of a parameter
 * is a path that depends on the sets above it, the version of the graph and the phrases in the
 * tables.
 */
#include <gmock/gmock.h>

#include <map>
#include <set>

#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/parameters/feature_name_table.h"
#include "norvlumo/reader/parameters/feature_names.h"
#include "norvlumo/reader/parameters/kv_parameter.h"
#include "norvlumo/reader/parameters/literal_types.h"
#include "tests/reader/core/spec/spec_graph.h"

namespace norvlumo::testing {
namespace {

using Integers = std::vector<std::int32_t>;
using Reals = std::vector<double>;

// Sets both halves of a name, such as Geometry and 1 for Geometry.1. It returns the node that it
// was given, so that calls can be nested while a graph is built.
SpecNode& Named(SpecNode& node, const char* name, std::int32_t number = 0) {
  node->SetName(name);
  node->SetInstanceNumber(number);
  return node;
}

CKvSpecProperty TextProperty(const char* name, const char* text) {
  CKvSpecProperty property;
  property.SetName(name);
  property.SetText(text);
  return property;
}

// Takes one of the naming methods as a pointer to member and expects it to succeed. After a
// failure the test goes on with the string as the method left it.
std::string NameBy(const CKvUserParameter& parameter, auto query) {
  std::string name;
  EXPECT_EQ((parameter.*query)(name), CKV_DONE);
  return name;
}

TEST(FeatureNameTable, TranslatesByCatalogAndRelease) {
  const std::tuple<Release, int, const char*, const char*> cases[] = {
      {kR20, 0, "GSMZeroDim", "Point"},
      {kR20, 0, "GSMPlane", "Plane"},
      {kR20, 0, "GSMCurvePar", "Parallel curve"},
      {kR20, 8, "GSMZeroDim", nullptr},
      {kR20, 0, "gsmzerodim", nullptr},
      {kR20, -1, "AxisSystem", nullptr},
      {kR20, 36, "CATStBreakSurfaceFeatureName", "Break Surface"},
      {kR20, 5, "ANGLE", "Angle"},
      {kR20, 5, "RelationExpPg", "Rule"},
      {kR20, 5, "DesignTable", "DesignTable"},
      {kR29, 5, "ENTROPY", "Entropy"},
      {kR30, 5, "ENTROPY", "Specific Entropy"},
      {kR30, 5, "LENGTH", "Length"}};
  // A null phrase means that nothing may be found, because the name is not in that catalog, is in
  // lower case, or the catalog is -1. ENTROPY has one phrase at kR29 and another at kR30, so a
  // table is made for the release of each case.
  for (const auto& [release, catalog, name, shown] : cases) {
    EXPECT_EQ(CKvFeatureNameTable(release).FindDisplayName(catalog, name),
              shown == nullptr ? std::nullopt : std::optional<std::string>(shown));
  }
  const std::pair<const char*, int> codes[] = {{"LENGTH", 4},  {"MASS", 7},       {"INERTIAMOMENT", 11},
                                               {"ENERGY", 12}, {"POWERbis", 242}, {"FREQUENCY_NOISE", 417},
                                               {"Length", 0},  {"Real", 0},       {"INERTIA_PRODUCT", 0}};
  // 0 says that a name has no code. Spelling counts: LENGTH has 4, Length has 0.
  for (const auto& [name, code] : codes) EXPECT_EQ(CKvFeatureNameTable::GetMagnitudeCode(name), code) << name;
}

TEST(ParameterType, HasACodeOfTheWriter) {
  EXPECT_EQ(KvParameterType::ToWriter(KvParameterType::kNone), KvParameterType::kNone);
  EXPECT_EQ(MagnitudeOfCode(KvParameterType::ToWriter(KvParameterType::kInteger)).name, "Integer");
  EXPECT_EQ(MagnitudeOfCode(KvParameterType::ToWriter(KvParameterType::kReal)).name, "Real");
  EXPECT_EQ(MagnitudeOfCode(KvParameterType::ToWriter(KvParameterType::kString)).name, "String");
  EXPECT_EQ(MagnitudeOfCode(KvParameterType::ToWriter(KvParameterType::kBoolean)).name, "Boolean");
  // The way back differs from the way there. INERTIAMOMENT has the code 11, but 11 leads to
  // INERTIA_PRODUCT, whose own code is 0. The loop below skips names with 0, so this one is
  // checked by itself.
  EXPECT_EQ(MagnitudeOfCode(KvParameterType::ToWriter(11)).name, "INERTIA_PRODUCT");
  for (const Magnitude& magnitude : Magnitudes()) {
    // Goes from the name to its code, on to the code of the writer, and back to the name.
    const std::int32_t type = CKvFeatureNameTable::GetMagnitudeCode(magnitude.name);
    if (type == 0) continue;
    EXPECT_EQ(MagnitudeOfCode(KvParameterType::ToWriter(type)).name, magnitude.name);
  }
}

TEST(FeatureNameTable, HasAPhraseForEachName) {
  // Numbers of different names in each catalog. A set does the counting below, so a name that
  // stands in two rows counts once.
  const std::map<std::int32_t, std::size_t> sizes{{0, 171}, {2, 4},   {3, 1},   {5, 503}, {8, 72},
                                                  {9, 192}, {10, 4},  {11, 4},  {12, 71}, {14, 17},
                                                  {16, 2},  {17, 44}, {28, 10}, {36, 34}};
  std::map<std::int32_t, std::size_t> found;
  const CKvFeatureNameTable table(kR20);
  for (const auto& [catalog, rows] : feature_names::kCatalogs) {
    std::set<std::string_view> names;
    for (const char* row : rows) {
      const std::string_view name = *FieldOf(row, 0);
      names.insert(name);
      // These two names are shown with their underscore. In the others an underscore would mean
      // that a raw name came through.
      const bool staysAsItIs = name == "Open_body" || name == "Thickness_Value";
      // A name without a phrase becomes an underscore, so it fails the same check.
      const std::string shown = table.FindDisplayName(catalog, name).value_or("_");
      EXPECT_EQ(shown.find('_') != shown.npos, staysAsItIs) << row;
    }
    found[catalog] = names.size();
  }
  // Comparing whole maps also catches a catalog too many or too few.
  EXPECT_EQ(found, sizes);
  for (const Magnitude& magnitude : Magnitudes()) {
    if (CKvFeatureNameTable::GetMagnitudeCode(magnitude.name) == 0) continue;
    // A magnitude that has a code needs a phrase among the literals too, or it would have a type
    // but no name to show.
    EXPECT_TRUE(table.FindDisplayName(catalogs::kLiterals, magnitude.name)) << magnitude.name;
  }
}

TEST(Parameter, GivesTypeValueAndList) {
  SpecGraph graph;
  // What one literal should give. count and values are those of the value together with its list.
  struct Case {
    const CKvSpecObject* literal;
    std::int32_t type;
    CKv_ERROR status;  // of the value alone
    std::int32_t count;
    KvParameterValues values;
  };
  // Vectors of const char* compare addresses, so the graph and the expected values share this
  // pointer.
  const char* const steel = "steel";
  // Type 3 turns its integers round: a stored 1 reads as 0, 0 reads as 1, and -3 reads as -1 with
  // CKV_NOTHING. Its list is left out, hence the count of 1 beside two listed integers. Listed
  // reals of an integer literal lose their fraction, 1.9 to 1 and -2.7 to -2. Texts listed beside
  // a real give their count of 2 but no values. TWIST has a type of its own, while NEW gives 1,
  // the type of a plain real. Without a value of the right sort the type is -1.
  const Case cases[] = {
      {graph.Literal(44).Ints(nullptr, {1}), 3, CKV_DONE, 1, Integers{0}},
      {graph.Literal(44).Ints(nullptr, {0}).Ints("ListOfValues", {1, 2}), 3, CKV_DONE, 1, Integers{1}},
      {graph.Literal(44).Ints(nullptr, {-3}), 3, CKV_NOTHING, 1, Integers{-1}},
      {graph.Literal(4).Ints(nullptr, {7}).Reals("ListOfValues", {1.9, -2.7}), 0, CKV_DONE, 3,
       Integers{7, 1, -2}},
      {graph.Literal(3).Reals(nullptr, {0.5}).Texts("ListOfValues", {"a", "b"}), 1, CKV_DONE, 2, {}},
      {graph.Literal(56).Reals(nullptr, {0.5}).Reals("ListOfValues", {2}), 4, CKV_DONE, 2, Reals{0.5, 2}},
      {graph.Literal(8).Reals(nullptr, {1}).Property(TextProperty("CkeType", "TWIST")), 398, CKV_DONE, 1,
       Reals{1}},
      {graph.Literal(8).Reals(nullptr, {1}).Property(TextProperty("CkeType", "NEW")), 1, CKV_DONE, 1,
       Reals{1}},
      {graph.Literal(5).Texts(nullptr, {steel}).Texts("ListOfValues", {""}), 2, CKV_NOTHING, 2,
       std::vector<const char*>{steel, nullptr}},
      {graph.Literal(5).Ints(nullptr, {1}), -1, CKV_NOTHING, 0, {}},
      {graph.Literal(4), -1, CKV_DONE, 0, {}}};
  const ParameterOwner owner{.block = graph.Finish()};
  for (const Case& expected : cases) {
    SCOPED_TRACE(&expected - cases);
    const CKvUserParameter parameter(expected.literal, owner);
    std::int32_t type = 0, count = 0;
    KvParameterValues value, values;
    // This succeeds even where the type is -1.
    EXPECT_EQ(parameter.GetType(type), CKV_DONE);
    EXPECT_EQ(type, expected.type);
    EXPECT_EQ(parameter.GetValue(value), expected.status);
    parameter.GetValueAndListOfValues(count, values);
    EXPECT_EQ(count, expected.count);
    EXPECT_EQ(values, expected.values);
  }
  std::int32_t count = 0;
  KvParameterValues list;
  // Asked for the list alone, the same literal does count its 2 entries, but the values stay at
  // the first alternative, as in a default-constructed variant.
  CKvParameter(cases[1].literal, owner).GetListOfValues(count, list);
  EXPECT_EQ(std::pair(count, list.index()), std::pair(2, std::size_t{0}));
  CKvParameter(cases[3].literal, owner).GetListOfValues(count, list);
  // The value 7 is not part of the list.
  EXPECT_EQ(list, KvParameterValues(Integers{1, -2}));
}

TEST(Parameter, GivesRangeAndComment) {
  SpecGraph graph;
  // A range is stored as lower limit, its kind, upper limit, its kind. Kind 2 gives true and 0
  // gives false, so -2, 2, 5, 0 reads as -2 to 5 with the flags true and false.
  SpecNode& literal = graph.Literal(3).Reals("Range", {-2, 2, 5, 0}).Texts("Comment", {"Mind"});
  SpecNode& unbounded = graph.Literal(3).Reals("Range", {0, 0, 0, 0});
  SpecNode& linked = graph.Literal(3).Ints("UserInfoURL", {4});
  const ParameterOwner owner{.block = graph.Finish()};
  KvParameterRange range;
  KvParameterInfo info;
  EXPECT_EQ(CKvParameter(literal, owner).GetRange(range), CKV_DONE);
  EXPECT_THAT(range, ::testing::FieldsAre(true, std::array{-2.0, 5.0}, std::array{true, false}));
  // Four zeros are read with CKV_DONE as well. It is hasRange that tells of the missing limits.
  EXPECT_EQ(CKvParameter(unbounded, owner).GetRange(range), CKV_DONE);
  EXPECT_FALSE(range.hasRange);
  EXPECT_EQ(CKvParameter(literal, owner).GetUserInfo(info), CKV_DONE);
  EXPECT_EQ(info.comment, "Mind");
  // This node has a UserInfoURL but no Comment, and the answer is CKV_NOTHING.
  EXPECT_EQ(CKvParameter(linked, owner).GetUserInfo(info), CKV_NOTHING);
}

TEST(UserParameter, NamesItsSetsAsTheVersionDoes) {
  // With kSpecR14 the steps below the outermost set have instance numbers, with kSpecR13 the
  // parameter itself loses its number, and with kSpecR12 there are no numbers and ListType keeps
  // its raw form. An outermost ParameterSet is left out of the path, but an ExternalParameterSet
  // opens it as External Parameters.
  const std::tuple<SpecVersion, const char*, const char*> cases[] = {
      {kSpecR14, "ParameterSet", "Geometry.1\\List.3\\Angle.2"},
      {kSpecR13, "ParameterSet", "Geometry.1\\List.3\\Angle"},
      {kSpecR12, "ParameterSet", "Geometry\\ListType\\Angle"},
      {kSpecR14, "ExternalParameterSet", "External Parameters\\Geometry.1\\List.3\\Angle.2"}};
  for (const auto& [version, outermost, path] : cases) {
    SpecGraph graph({.specVersion = version});
    graph.Part().Property(TextProperty("IsRoot", "")).Texts("_PartNumber", {"B-7"});
    SpecNode& root = Named(graph.Loose(literal_type::kParameterSet), outermost);
    SpecNode& set = Named(graph.Add(root, literal_type::kParameterSet), "Geometry", 1);
    SpecNode& list = Named(graph.Add(set, literal_type::kList), "ListType", 3);
    SpecNode& angle = Named(graph.Add(list, spec_type::kMagnitude), "nls://x", 2);
    angle.Property(TextProperty("CkeType", "ANGLE")).Texts("name", {""});
    const CKvUserParameter parameter(angle, {.block = graph.Finish()});
    // GetName keeps the number in each of these versions, even where the path drops it.
    EXPECT_EQ(NameBy(parameter, &CKvParameter::GetName), "Angle.2");
    EXPECT_EQ(NameBy(parameter, &CKvUserParameter::GetAliasName), path);
    // The full name is the path with the part number in front.
    EXPECT_EQ(NameBy(parameter, &CKvUserParameter::GetFullName), std::string("B-7\\") + path);
  }
}

TEST(UserParameter, NamesItsFeaturesAndEndsInACircleOfFathers) {
  SpecGraph graph;
  SpecNode& body = graph.Add(graph.Part(), spec_type::kMechanicalTool);
  SpecNode& list = Named(graph.Add(graph.Add(body, SpecGraph::kPad), literal_type::kList), "ListType", 3);
  SpecNode& length = Named(graph.Add(list, literal_type::kLength), "LENGTH", 1);
  SpecNode& circle = Named(graph.Loose(literal_type::kParameterSet), "Round");
  // The set becomes its own father, so a walk up the fathers needs a way to stop other than
  // reaching the top.
  circle->SetFather(circle);
  SpecNode& given = graph.Add(circle, literal_type::kLength).Texts("name", {"Width"});
  // Names features for the owner. It has an answer for the body alone, and the pad between the
  // body and the list does not appear in the path below.
  const auto nameBody = [&](const CKvSpecObject& feature) {
    return &feature == body ? std::optional<std::string>("Body.2") : std::nullopt;
  };
  const ParameterOwner owner{.block = graph.Finish(), .nameFeature = nameBody};
  EXPECT_EQ(NameBy({length, owner, CKvUserParameter::kOfFeature}, &CKvUserParameter::GetFullName),
            "Body.2\\List\\Length.1");
  // The circle adds no step and no part number goes in front, so both names come down to that of
  // the parameter.
  EXPECT_EQ(NameBy({given, owner}, &CKvUserParameter::GetFullName), "Width");
  EXPECT_EQ(NameBy({given, owner}, &CKvUserParameter::GetAliasName), "Width");
  std::string name;
  // An owner without a block gives CKV_OBJECT_MISSING, although the literal itself is there.
  EXPECT_EQ(CKvUserParameter(given, {}).GetAliasName(name), CKV_OBJECT_MISSING);
}

}  // namespace
}  // namespace norvlumo::testing
