/*
 * Checks how parameters become spec records and how they read back. AddBodyParameters and
 * AddEntityParameters write at once and return 0 or a negative code, while the part's own list in
 * parameters is written only by WriteParameterSet or when ParsedStream::Features completes the
 * records. The helpers at the top build the input, and the fixture keeps the part that was made
 * last. A new part has 14 objects here, so the first record added is number 15.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/records/parameter_literal.h"
#include "tests/part/parsed_stream.h"
#include "tests/part/part_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo {
namespace {

using ::testing::ElementsAre;
using testing::Feature;
using testing::ParsedStream;

KvWParameter Parameter(const char* name, int type) {
  KvWParameter parameter;
  parameter.name = CopyText(name);
  parameter.type = type;
  // Positions count from 1, so this points at the first value, if there is one.
  parameter.currentValue = 1;
  return parameter;
}
KvWParameter WithReals(KvWParameter parameter, const std::vector<double>& values) {
  parameter.values.valueCount = static_cast<int>(values.size());
  parameter.values.realValues = new double[values.size()];
  std::copy(values.begin(), values.end(), parameter.values.realValues);
  return parameter;
}
KvWParameter WithTexts(KvWParameter parameter, const std::vector<const char*>& values) {
  parameter.values.valueCount = static_cast<int>(values.size());
  parameter.values.textValues = new char*[values.size()];
  std::transform(values.begin(), values.end(), parameter.values.textValues, CopyText);
  return parameter;
}

// The literal's hex text and whatever else it writes.
std::string Written(const SpecLiteral& literal) {
  std::string text = literal.hex;
  if (literal.typeName) text += " " + *literal.typeName;
  if (literal.text) text += " '" + *literal.text + "'";
  // std::to_string writes six decimals, hence the r2.500000 of the expected texts.
  if (literal.real) text += " r" + std::to_string(*literal.real);
  if (literal.integer) text += " i" + std::to_string(*literal.integer);
  return text;
}

class ParameterRecordsTest : public ::testing::Test {
protected:
  // Makes a new part each time, so the returned entry is valid only until the next call.
  SpecEntry& Add(Release release, const KvWParameter& parameter) {
    part_ = maker_.Part(release);
    EXPECT_EQ(part_->AddBodyParameters(parameter, 1), 0);
    return Feature(*part_, 15);
  }
  static std::vector<std::string> Attributes(const SpecEntry& entry) {
    std::vector<std::string> attributes;
    for (const SpecAttributeRecord& attribute : entry.object.attributes) {
      attributes.push_back(attribute.name + " " + attribute.value);
    }
    return attributes;
  }

  testing::PartMaker maker_;
  std::unique_ptr<CCatV5Part> part_;
};

TEST_F(ParameterRecordsTest, ValuesByTypeAndRelease) {
  KvWParameter integer = Parameter("n", 0);
  integer.values.valueCount = 2;
  integer.values.integerValues = new int[2]{7, 8};
  integer.currentValue = 2;
  KvWParameter boolean = Parameter("b", 2);
  boolean.firstState = boolean.secondState = true;
  const KvWParameter real = WithReals(Parameter("r", 1), {1.0});
  const KvWParameter text = WithTexts(Parameter("t", 3), {"Abc"});
  const KvWParameter length = WithReals(Parameter("l", 5), {2.5});
  struct Case {
    Release release;
    const KvWParameter& parameter;
    std::string_view literal;
  };
  // In kR19 the integer, real and text literals end in FE and give no type name; in kR20 the name
  // takes the place of FE. Boolean and length literals give theirs in kR18 already.
  for (const auto& [release, parameter, literal] : {
           Case{kR19, integer, "859D82FE i8"},
           Case{kR20, integer, "859D82 Integer i8"},
           Case{kR19, real, "858882FE r1.000000"},
           Case{kR20, real, "858882 Real r1.000000"},
           Case{kR18, boolean, "D17C9282 Boolean i1"},
           Case{kR19, text, "859382FE 'Abc'"},
           Case{kR20, text, "859382 String 'Abc'"},
           Case{kR18, length, "859682 LENGTH r2.500000"},
       }) {
    EXPECT_EQ(Written(*Add(release, parameter).object.literal), literal);
  }
}

TEST_F(ParameterRecordsTest, Attributes) {
  KvWParameter parameter = WithReals(Parameter("r", 1), {1, 0});
  EXPECT_THAT(Attributes(Add(kR16, parameter)), ElementsAre("name FE", "ListOfValues 8381E7E8FE"));
  // A range gets an attribute of its own, in front of the values, once hasRange is set.
  parameter.hasRange = true;
  parameter.rangeUpperBound = 1;
  EXPECT_THAT(Attributes(Add(kR17, parameter)),
              ElementsAre("name FE", "Range 8581E8E7E7E7FE", "ListOfValues 8381E7E8FE"));
  // The values and the range are still set, but a boolean writes neither of them.
  parameter.type = 2;
  EXPECT_THAT(Attributes(Add(kR17, parameter)), ElementsAre("name FE"));
}

TEST_F(ParameterRecordsTest, ListsOfTexts) {
  const KvWParameter parameter = WithTexts(Parameter("t", 3), {"Ab", "c"});
  EXPECT_THAT(Add(kR16, parameter).object.attributes.back().texts, ElementsAre("Ab", "c"));
}

TEST_F(ParameterRecordsTest, ControlBytesInNamesAreBlanks) {
  EXPECT_EQ(Add(kR19, Parameter("Wall\tA", 5)).object.FindAttribute("name")->valueName, "Wall A");
  // The tab was replaced before the name was recorded, so the same name with a blank is a
  // duplicate on this body.
  EXPECT_EQ(part_->AddBodyParameters(Parameter("Wall A", 5), 1), -13001);
}

TEST_F(ParameterRecordsTest, AValueThatNoPositionPointsAtIsTheFirst) {
  KvWParameter parameter = WithReals(Parameter("r", 1), {2.5});
  parameter.currentValue = 0;
  EXPECT_EQ(Written(*Add(kR18, parameter).object.literal), "858882FE r2.500000");
}

TEST_F(ParameterRecordsTest, AHostsCountsAreNotTrusted) {
  KvWParameter parameter = Parameter("r", 1);
  // Five values are announced but no array is set, and position 9 lies past even the announced
  // count. A real then falls back to 0 and a text to an empty one.
  parameter.values.valueCount = 5;
  parameter.currentValue = 9;
  EXPECT_EQ(Written(*Add(kR18, parameter).object.literal), "858882FE r0.000000");
  parameter.currentValue = 0;
  parameter.type = 3;
  EXPECT_EQ(Written(*Add(kR18, parameter).object.literal), "859382FE ''");
}

TEST_F(ParameterRecordsTest, NamesAndTypesAreRefused) {
  part_ = maker_.Part(kR10);
  const KvWParameter length = WithReals(Parameter("l", 5), {1});
  EXPECT_EQ(part_->AddBodyParameters(length, 1), 0);
  EXPECT_EQ(part_->AddBodyParameters(length, 1), -13001);
  // The same name is free here, since names have to be unique within an owner and not within the
  // part.
  EXPECT_EQ(part_->AddEntityParameters(length, 3), 0);
  // kR10 knows the types 0 to 137, so 138 is the first to be refused. Its name is recorded before
  // that, as the next call shows.
  EXPECT_EQ(part_->AddEntityParameters(Parameter("m", 138), 3), -1) << "a later release's magnitude";
  EXPECT_EQ(part_->AddEntityParameters(Parameter("m", 5), 3), -13001) << "the name stays taken";
  // The 14 objects of the new part and the two accepted parameters; a refused one leaves no
  // record.
  EXPECT_EQ(part_->specStreams.main.entries.size(), 16u);
}

TEST_F(ParameterRecordsTest, ThePartsOwnParametersFormASet) {
  struct Case {
    Release release;
    std::uint32_t size;
    std::string_view data, memberData;
  };
  // The data holds the owner's number: the root, 2, as 83 for the set, and the set, 15, as 90 for
  // a member. In kR18 another byte stands in front.
  for (const auto& [release, size, data, memberData] : {
           Case{kR16, 164, "8383", "9083"},
           Case{kR18, 82, "8B8383", "8C9083"},
       }) {
    SCOPED_TRACE(release);
    part_ = maker_.Part(release);
    for (const char* name : {"a", "b", "a"}) part_->parameters.push_back(WithReals(Parameter(name, 5), {1}));
    // Placed between known parameters, so that the numbers 16 to 18 show that a skipped type
    // leaves no gap. Neither release knows type 418.
    part_->parameters.insert(part_->parameters.begin() + 1, Parameter("unknown", 418));
    part_->WriteParameterSet();
    const SpecEntry& set = Feature(*part_, 15);
    EXPECT_EQ(set.data.size, size);
    EXPECT_EQ(set.data.firstHex, data);
    EXPECT_THAT(set.data.links.front().members, ElementsAre(16, 17, 18));
    ASSERT_EQ(part_->specStreams.main.entries.size(), 18u);
    EXPECT_EQ(Feature(*part_, 16).data.firstHex, memberData);
    const SpecObjectRecord& last = Feature(*part_, 18).object;
    EXPECT_EQ(last.name, "LENGTH");
    EXPECT_EQ(last.instanceNumber, 3);
    EXPECT_EQ(last.attributes.front().valueName, "a") << "as the first";
  }
}

TEST_F(ParameterRecordsTest, ValuesAndOwnersReadBack) {
  const std::string longText(300, 'x');
  KvWParameter width = WithReals(Parameter("Width", 5), {1, 2.5});
  width.currentValue = 2;
  width.hasRange = true;
  // The 300 characters need more than one byte for their length. The empty text in front and the
  // repeated ones behind show that values are found by position and not by their text.
  KvWParameter finish = WithTexts(Parameter("Finish", 3), {"", longText.c_str(), "Width", "Width"});
  finish.currentValue = 2;
  finish.hasRange = true;
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    part_ = maker_.Part(release);
    ASSERT_EQ(part_->AddBodyParameters(width, 1), 0);     // 15
    ASSERT_EQ(part_->AddEntityParameters(finish, 5), 0);  // 16
    // Written only by the completion in Features, after the parameters above: the set becomes 17
    // and its members follow it.
    part_->parameters = {finish, width};                  // 18 and 19
    const auto features = ParsedStream::Features(*part_);
    EXPECT_THAT(features.Members(9, "_FtrList"), ElementsAre(15));
    EXPECT_THAT(features.Members(5, "_FtrList"), ElementsAre(16));
    EXPECT_THAT(features.Members(2, "_FtrList"), ElementsAre(3, 5, 7, 9, 11, 17));
    EXPECT_THAT(features.Members(17, "Components"), ElementsAre(18, 19));
    for (const auto& [number, owner] : {std::pair{15, 9}, {19, 17}}) {
      EXPECT_EQ(features.Text(number, "name"), "Width");
      EXPECT_EQ(features.Father(number), owner);
      // The literal holds the current value, the second of 1 and 2.5, while the list keeps both in
      // their order.
      EXPECT_EQ(CKvSpecVal::GetDouble(features.Literal(number), 0), 2.5);
      EXPECT_EQ(CKvSpecVal::GetDouble(features.Value(number, "ListOfValues"), 0), 1);
    }
    for (const auto& [number, owner] : {std::pair{16, 5}, {18, 17}}) {
      EXPECT_EQ(features.Text(number, "name"), "Finish");
      EXPECT_EQ(features.Father(number), owner);
      EXPECT_EQ(CKvSpecVal::GetString(features.Literal(number), 0), longText);
      EXPECT_EQ(features.Text(number, "ListOfValues", 3), "Width");
    }
  }
}

// Below V5R18 a data part tells its type by an id, which soon outgrows its byte.
TEST_F(ParameterRecordsTest, EveryTypeOfAReleaseIsDefinedOnceAndReferredToLater) {
  for (const auto& [release, types] :
       {std::pair{kR10, 138}, {kR16, 210}, {kR17, 210}, {kR18, 211}, {kR20, 229}, {kR32, 419}}) {
    SCOPED_TRACE(release);
    part_ = maker_.Part(release);
    // The codes 0 to 419 come twice. Unknown ones are skipped, so each round leaves as many
    // records as the release has types: for kR10 these are 2 * 138, which with the first 15
    // objects makes 291.
    for (int i = 0; i < 2 * 420; ++i) part_->parameters.push_back(Parameter("p", i % 420));
    const auto features = ParsedStream::Features(*part_);
    ASSERT_EQ(features.Count(), 15 + 2 * types);
    for (int type = 0; type < types; ++type) {
      // For type 0 in kR10 these are 16 and 16 + 138 = 154, one from each round.
      const int first = 16 + type, second = first + types;
      ASSERT_EQ(features.Father(second), 15) << type;
      ASSERT_EQ(CKvSpecObject::GetTypeIndex(features[second]), CKvSpecObject::GetTypeIndex(features[first]))
          << type;
      if (type >= kFirstGeneralMagnitude) continue;
      ASSERT_STREQ(CKvSpecObject::GetLateTypeName(features[second]),
                   std::string(MagnitudeOfCode(type).name).c_str());
    }
  }
}

TEST_F(ParameterRecordsTest, ASetWithoutKnownParametersIsEmpty) {
  for (const Release release : {kR10, kR16, kR17, kR21}) {
    SCOPED_TRACE(release);
    part_ = maker_.Part(release);
    part_->parameters = {Parameter("unknown", 418)};
    const auto features = ParsedStream::Features(*part_);
    // The set is written as number 15 even though its one parameter is skipped.
    EXPECT_EQ(features.Count(), 15);
    EXPECT_THAT(features.Members(15, "Components"), ElementsAre());
    EXPECT_TRUE(CKvSpecObject::HasProperty(features[9], "VPGlobal")) << "what follows the data parts";
  }
}

}  // namespace
}  // namespace norvlumo
