/*
 * Checks the table that turns a magnitude's code into its enumerator, name, type index and type
 * identifier. Codes below kFirstGeneralMagnitude have a type of their own; those from there on
 * share one and are told apart by name. Fixed samples pin single entries, and walks over the table
 * check order and uniqueness.
 */
#include "norvlumo/format/magnitudes.h"

#include <gtest/gtest.h>

#include <set>
#include <string>
#include <string_view>

#include "norvlumo/format/hex_text.h"

namespace norvlumo {
namespace {

// The samples include the edges: 418 is the last code of the table, 419 lies past it and yields
// the shared type without a name, and -1 yields empty texts and zeros. Spellings are compared
// exactly, down to the tab that ends one enumerator.
TEST(Magnitudes, KnownTypesStandAsDocumentsHoldThem) {
  struct {
    int code;
    const char* enumerator;
    const char* name;
    int index;
    const char* identifier;
  } cases[] = {
      {2, "KvW_BOOL", "Boolean", 0x2C, "11EAD4E400000F70452BC6F700000036"},
      {5, "KvW_LENGTH", "LENGTH", 0x38, "11EAD4E400000F70452BC6F700000037"},
      {12, "KvW_ENERGY", "ENERGY", 0x62, "11EAD4E400000F70452BC6F70000003F"},
      {34, "KvW_LINEARFEEDRATE", "LINEARFEEDRATE", 0xCA, "11EAD4E400000F70452BC6F70000005E"},
      {35, "KvW_ANGULARFEEDRATE", "ANGULARFEEDRATE", 0xCD, "11EAD4E400000F70452BC6F70000005F"},
      {36, "KvW_LINEARSPINDLESPEED", "LINEARSPINDLESPEED", 0xD0, "11EAD4E400000F70452BC6F700000060"},
      {40, "KvW_HEATTRANSFERRESISTANCE\t", "HEATTRANSFERRESISTANCE", 0xFB,
       "11EAD4E400000F70452BC6F70000007D"},
      {43, "KvW_MOLECULARDENSITY", "MOLECULARDENSITY", 0x0102, "11EAD4E400000F70452BC6F700000080"},
      {210, "KvW_Exothermy", "Exothermy", 0x03A0, "11EAD4E400001F7C45DDBB480000072E"},
      {216, "KvW_SPECIFICHEATCAPACITYCUBICPART", "SPECIFIC_HEAT_CAPACITY_CUBIC_PART", 0x03A6,
       "5E6445FC00000CEC47F1E2B100000737"},
      {217, "KvW_ELECTRICALCONDUCTIVITY_END", "ELECTRICAL_CONDUCTIVITY", 0x08,
       "11EAD4E400000F70452BC6F700000025"},
      {418, "KvW_ELECTRICALCONDUCTIVITY_END", "STRESS_OVER_SQUARE_TEMPERATURE", 0x08,
       "11EAD4E400000F70452BC6F700000025"},
      {419, "KvW_ELECTRICALCONDUCTIVITY_END", "", 0x08, "11EAD4E400000F70452BC6F700000025"},
      {-1, "", "", 0, "00000000000000000000000000000000"},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.code);
    const Magnitude magnitude = MagnitudeOfCode(expected.code);
    EXPECT_EQ(magnitude.enumerator, expected.enumerator);
    EXPECT_EQ(magnitude.name, expected.name);
    EXPECT_EQ(magnitude.typeIndex, expected.index);
    std::string identifier;
    // Big-endian words put one after another read as the 32 digits of the sample.
    for (const std::uint32_t word : magnitude.typeIdentifier)
      AppendHexNumber(identifier, word, ByteOrder::kBig);
    EXPECT_EQ(identifier, expected.identifier);
  }
}

TEST(Magnitudes, CodesRiseFromEnergyOn) {
  constexpr int kEnergy = 12;
  // Stops one early since each step also looks at the next entry; the shared type, with its low
  // index 0x08, would break the rise.
  for (int code = kEnergy; code < kFirstGeneralMagnitude - 1; ++code) {
    const Magnitude &one = Magnitudes()[static_cast<std::size_t>(code)], &next = *(&one + 1);
    EXPECT_LT(one.typeIndex, next.typeIndex) << next.name;
    EXPECT_LT(one.typeIdentifier[3], next.typeIdentifier[3]) << next.name;
  }
}

// A document could not tell two magnitudes with one type apart.
TEST(Magnitudes, TypesAreDistinct) {
  std::set<std::string_view> names;
  std::set<std::uint16_t> indexes;
  std::set<TypeIdentifier> identifiers;
  ASSERT_EQ(Magnitudes().size(), 419u);
  for (const Magnitude& magnitude : Magnitudes()) names.insert(magnitude.name);
  // Includes kFirstGeneralMagnitude itself, once for all codes that share its type; hence one more
  // type than there are codes below it.
  for (int code = 0; code <= kFirstGeneralMagnitude; ++code) {
    indexes.insert(MagnitudeOfCode(code).typeIndex);
    identifiers.insert(MagnitudeOfCode(code).typeIdentifier);
  }
  EXPECT_EQ(names.size(), 419u);
  EXPECT_EQ(indexes.size(), kFirstGeneralMagnitude + 1u);
  EXPECT_EQ(identifiers.size(), kFirstGeneralMagnitude + 1u);
}

}  // namespace
}  // namespace norvlumo
