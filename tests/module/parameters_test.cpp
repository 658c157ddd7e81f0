/*
 * Parameters are given to a document as one set, or singly to a body, and both ways have to judge
 * a parameter's values alike. A document takes its set once, even an empty one, and a refused set
 * stores nothing and leaves the turn open. A body can take several parameters, but each name once.
 * Tests that store on a body use a part from PartMaker, the others part_.
 */
#include "tests/module/module_fixture.h"
#include "tests/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

KvWParameter Named(const char* name) {
  KvWParameter parameter;
  parameter.name = CopyText(name);
  return parameter;
}

using ParametersTest = PartTest;

TEST_F(ParametersTest, ADocumentTakesOneSet) {
  // One nameless parameter is enough to refuse the whole set.
  KvWParameter parameters[] = {Named("Length"), Named("")};
  EXPECT_EQ(Module().SetParameterDetails({parameters, 2}), -13000);
  EXPECT_EQ(Module().SetParameterDetails({nullptr, 2}), -13000);
  EXPECT_TRUE(part_.parameters.empty());

  parameters[1] = Named("Width");
  // Drops the traces of the two refusals above.
  Log();
  EXPECT_EQ(Module().SetParameterDetails({parameters, 2}), 0);
  EXPECT_EQ(Module().SetParameterDetails({parameters, 1}), -13000);
  EXPECT_EQ(
      Log(),
      "CCatV5Module::SetParameterDetails\nReturn: 0\nCCatV5Module::SetParameterDetails\nReturn: -13000\n");
  ASSERT_EQ(part_.parameters.size(), 2u);
  EXPECT_STREQ(part_.parameters[1].name, "Width");
}

TEST_F(ParametersTest, AnEmptySetIsASet) {
  EXPECT_EQ(Module().SetParameterDetails({}), 0);
  EXPECT_EQ(Module().SetParameterDetails({}), -13000);
}

TEST_F(ParametersTest, AValueOutsideTheListOfTheTypeIsRefused) {
  // Integers are checked against the integer list and lengths against the real one; the other list
  // does not help. With one value, a current value of 0 or 1 passes while 7 and -1 do not. A
  // string with lists is refused, and KvW_BOOL passes with 7. Without lists, or with a count of 0,
  // the current value is not checked.
  struct {
    int type;
    int currentValue;
    bool hasInteger, hasReal;
    int code;
    int count = 1;
  } cases[] = {
      {KvW_INTEGER, 1, false, true, -13000}, {KvW_LENGTH, 1, true, false, -13000},
      {KvW_STRING, 0, true, true, -13000},   {KvW_INTEGER, 7, true, false, -13000},
      {KvW_LENGTH, -1, false, true, -13000}, {KvW_INTEGER, 0, true, false, 0},
      {KvW_LENGTH, 1, true, true, 0},        {KvW_BOOL, 7, true, false, 0},
      {KvW_LENGTH, 7, false, false, 0},      {KvW_LENGTH, 7, true, false, 0, 0},
  };
  PartMaker maker;
  const std::unique_ptr<CCatV5Part> part = maker.Part(kR20);
  for (const auto& expected : cases) {
    // The index in the name keeps the names apart, since all cases go to the same body and a
    // repeated name would give -13001.
    KvWParameter parameter = Named(("Of case " + std::to_string(&expected - cases)).c_str());
    parameter.type = expected.type;
    parameter.currentValue = expected.currentValue;
    if (expected.hasInteger) parameter.values.integerValues = new int[1]{7};
    if (expected.hasReal) parameter.values.realValues = new double[1]{7};
    parameter.values.valueCount = expected.count;
    WorkOn(part_);
    // Reopens the document for a set; otherwise every case after the first accepted one would get
    // -13000.
    part_.content.parameters = false;
    EXPECT_EQ(Module().SetParameterDetails({&parameter, 1}), expected.code) << parameter.name;
    WorkOn(*part);
    EXPECT_EQ(Module().SetBodyLevelParameter(parameter, 1), expected.code) << parameter.name;
  }
}

TEST_F(ParametersTest, BodyParametersNeedABody) {
  AddBody(BodyKind::kPartBody);
  // Body 1 exists, so the refusal is for the missing name.
  EXPECT_EQ(Module().SetBodyLevelParameter(KvWParameter(), 1), -13000);
  // Body 2 is one past the end, and 0 does not stand for the current body here.
  for (const int body : {-1, 0, 2}) {
    EXPECT_EQ(Module().SetBodyLevelParameter(Named("Length"), body), -8202) << body;
  }
}

TEST_F(ParametersTest, ABodyTakesEachNameOnce) {
  PartMaker maker;
  const std::unique_ptr<CCatV5Part> part = maker.Part(kR20);
  WorkOn(*part);
  KvWParameter count = Named("Count");
  count.values.integerValues = new int[1]{7};
  count.values.valueCount = count.currentValue = 1;
  EXPECT_EQ(Module().SetBodyLevelParameter(count, 1), 0);
  EXPECT_EQ(Module().SetBodyLevelParameter(count, 1), -13001);
}

}  // namespace
}  // namespace norvlumo::testing
