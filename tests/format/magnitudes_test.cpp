#include "norvlumo/format/magnitudes.h"

#include <gtest/gtest.h>

#include <set>
#include <string>

namespace norvlumo {
namespace {

TEST(Magnitudes, KnownTypesStandAsDocumentsHoldThem) {
  struct {
    int code;
    const char* enumerator;
    const char* name;
    const char* index;
    const char* identifier;
  } cases[] = {
      {2, "KvW_BOOL", "Boolean", "2C00", "11EAD4E400000F70452BC6F700000036"},
      {5, "KvW_LENGTH", "LENGTH", "3800", "11EAD4E400000F70452BC6F700000037"},
      {12, "KvW_ENERGY", "ENERGY", "6200", "11EAD4E400000F70452BC6F70000003F"},
      {34, "KvW_LINEARFEEDRATE", "LINEARFEEDRATE", "CA00", "11EAD4E400000F70452BC6F70000005E"},
      {35, "KvW_ANGULARFEEDRATE", "ANGULARFEEDRATE", "CD00", "11EAD4E400000F70452BC6F70000005F"},
      {36, "KvW_LINEARSPINDLESPEED", "LINEARSPINDLESPEED", "D000", "11EAD4E400000F70452BC6F700000060"},
      {40, "KvW_HEATTRANSFERRESISTANCE\t", "HEATTRANSFERRESISTANCE", "FB00",
       "11EAD4E400000F70452BC6F70000007D"},
      {43, "KvW_MOLECULARDENSITY", "MOLECULARDENSITY", "0201", "11EAD4E400000F70452BC6F700000080"},
      {210, "KvW_Exothermy", "Exothermy", "A003", "11EAD4E400001F7C45DDBB480000072E"},
      {216, "KvW_SPECIFICHEATCAPACITYCUBICPART", "SPECIFIC_HEAT_CAPACITY_CUBIC_PART", "A603",
       "5E6445FC00000CEC47F1E2B100000737"},
      {217, "KvW_ELECTRICALCONDUCTIVITY_END", "ELECTRICAL_CONDUCTIVITY", "0800",
       "11EAD4E400000F70452BC6F700000025"},
      {418, "KvW_ELECTRICALCONDUCTIVITY_END", "STRESS_OVER_SQUARE_TEMPERATURE", "0800",
       "11EAD4E400000F70452BC6F700000025"},
      {419, "KvW_ELECTRICALCONDUCTIVITY_END", "", "0800", "11EAD4E400000F70452BC6F700000025"},
      {-1, "", "", "", ""},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.code);
    const ParamTypeInfo beforeR23 = GetParamTypeInfo(expected.code, kR22);
    EXPECT_EQ(beforeR23.enumerator, expected.enumerator);
    EXPECT_EQ(beforeR23.magnitudeName, expected.name);
    EXPECT_EQ(beforeR23.typeCode, expected.index);
    EXPECT_EQ(GetParamTypeInfo(expected.code, kR23).typeCode, expected.identifier);
  }
}

TEST(Magnitudes, CodesRiseFromEnergyOn) {
  constexpr int kEnergy = 12;
  for (int code = kEnergy; code < kFirstGeneralMagnitude - 1; ++code) {
    const Magnitude &one = Magnitudes()[static_cast<std::size_t>(code)], &next = *(&one + 1);
    EXPECT_LT(one.typeIndex, next.typeIndex) << next.name;
    EXPECT_LT(one.typeIdentifier[3], next.typeIdentifier[3]) << next.name;
  }
}

// A document could not tell two magnitudes with one type apart.
TEST(Magnitudes, TypesAreDistinct) {
  std::set<std::string_view> names;
  std::set<std::string> types;
  ASSERT_EQ(Magnitudes().size(), 419u);
  for (const Magnitude& magnitude : Magnitudes()) names.insert(magnitude.name);
  for (int code = 0; code <= kFirstGeneralMagnitude; ++code) {
    types.insert(GetParamTypeInfo(code, kR22).typeCode);
    types.insert(GetParamTypeInfo(code, kR23).typeCode);
  }
  EXPECT_EQ(names.size(), 419u);
  EXPECT_EQ(types.size(), 2u * (kFirstGeneralMagnitude + 1));
}

}  // namespace
}  // namespace norvlumo
