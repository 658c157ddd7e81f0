/*
 * Compares whole spec streams with their expected bytes, from V5R10 to the newest written release.
 * The tests fill a SpecStream, compose it under a fixed identity and compare the hex text with a
 * short notation that SpecHex and Expected expand. Releases before V5R17 use the older form, later
 * ones the OSMX form with its table of names at the end. Other tests compose the same content
 * twice, with and without packing entries into bytes early, and demand equal results. Names are
 * numbered from 34 (52) in the order in which they are met, so one more name shifts the numbers
 * behind it.
 */
#include "norvlumo/records/spec_stream_writer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/records/encoders.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/records/feature_type.h"
#include "norvlumo/records/type_definition.h"
#include "tests/support/fixed_identity.h"
#include "tests/support/release_text.h"
#include "tests/support/spec_hex.h"

namespace norvlumo::testing {
namespace {

using spec_profiles::kAnnotations;
using spec_profiles::kFeatures;
using spec_profiles::kPartProduct;
using ::testing::EndsWith;
using ::testing::HasSubstr;

// Each call makes a new identity under the fixed one, so identifiers start again from the same
// number and streams composed separately can be compared. Composing also uses the entries up: an
// object added afterwards begins again as number 1 and spells its name anew.
std::string Compose(SpecStream& stream, Release release, const SpecProfile& profile) {
  const FixedIdentity fixed;
  DocumentIdentity identity;
  return BytesToHex(ComposeSpecStream(stream, release, profile, identity).Bytes());
}

// Notation with identifiers of the fixed identity: #1 is the one of that number in full, ~2 the short form.
std::string Expected(std::string notation) {
  const FixedIdentity fixed;
  const Identifier first = DocumentIdentity().Take();
  // The digit behind the mark is the number, so only 1 to 9 can be written. The inserted digits
  // contain neither mark, so the search can go on from the same place.
  for (std::size_t at = 0; (at = notation.find_first_of("#~", at)) != std::string::npos;) {
    Identifier identifier = first;
    identifier.number += static_cast<std::uint32_t>(notation[at + 1] - '1');
    // The short form counts millionths of the hour: the seconds since its start times a million,
    // plus the running number.
    const std::uint32_t ofHour = identifier.time % 3600 * 1'000'000 + identifier.number;
    notation.replace(at, 2,
                     notation[at] == '#' ? "FEF6" + identifier.Hex()
                                         : EncodeInteger(static_cast<std::int32_t>(ofHour)) + "00");
  }
  return SpecHex(notation);
}

// Kinds 2 and 3 need their literal or list before anything is set in them. The tests use the
// returned reference only until they add the next object.
SpecEntry& AddObject(SpecStream& stream, std::string_view name, std::uint8_t kind = 0) {
  SpecEntry entry;
  entry.object.kind = ObjectKind{kind};
  entry.object.name = name;
  entry.object.objectNumber = stream.NextObjectNumber();
  entry.object.isDated = false;
  if (kind == 2) entry.object.literal = std::make_unique<SpecLiteral>();
  if (kind == 3) entry.object.list = std::make_unique<SpecList>();
  return stream.Append(std::move(entry));
}

// What stands between the head of a stream in the older form and its end.
std::string Body(SpecStream& stream, Release release, const SpecProfile& profile) {
  const std::string text = Compose(stream, release, profile);
  // An empty stream of the same release shows how long the head is; the closing part is 81FE up to
  // V5R12 and FE after it. This holds as long as the head of a filled stream has the same length.
  SpecStream empty;
  const std::string frame = Compose(empty, release, profile);
  const std::size_t end = release <= kR12 ? 4 : 2;
  const std::size_t head = frame.size() - end;
  return text.substr(head, text.size() - head - end);
}

// Entries that are bytes before others take the numbers of their identifiers first.
std::string ButIdentifiers(std::string hex) {
  constexpr std::size_t kShort = 12;  // digits: 80, the number, of which two bytes differ, and 00
  const std::string ofHour =
      EncodeInteger(static_cast<std::int32_t>(FixedIdentity::kTime % 3600 * 1'000'000));
  for (std::size_t at = 0; (at = hex.find("80", at)) != std::string::npos;) {
    // The two lower bytes vary with the running number, so only the two upper ones and the closing
    // 00 are compared. The search moves by single digits and may meet an 80 that is no identifier;
    // the comparison leaves such a place alone.
    if (hex.compare(at + 6, 6, ofHour.substr(6) + "00") == 0) {
      hex.erase(at, kShort);
    } else {
      ++at;
    }
  }
  return hex;
}

// The first name of a value stands in a packed entry, and the manager's type takes its number late.
std::string ComposeInRuns(Release release, bool packs) {
  const FixedIdentity fixed;
  DocumentIdentity identity;
  SpecStream stream;
  // These names get their numbers before any entry is packed; VPGlobal and VPLine are left out and
  // are first met inside packed entries.
  for (const char* name : {"", "manager", "record", "list"}) stream.dictionary.names.Add(name);
  AddObject(stream, "manager");
  // Runs of 0 to 3 records follow the manager, so the first call packs an empty range. After the
  // third run comes a record that is not packed, which puts loose entries between packed ones.
  for (int run = 0; run < 4; ++run) {
    const std::uint32_t first = stream.NextObjectNumber();
    for (int i = 0; i < run; ++i) {
      SpecEntry& entry = AddObject(stream, "record");
      entry.object.AddAttribute("list", {0, kList | kReal}, EncodeInteger(run));
      entry.data.firstHex = EncodeInteger(i);
      entry.AddValue(i == 0 ? "VPGlobal" : "VPLine", EncodeInteger(run / 2));
    }
    if (packs) PackSpecEntries(stream, first, release, kAnnotations, identity);
    if (run == 2) AddObject(stream, "record").AddValue("FromArtToShape", "82");
  }
  // Number 2 is the first record of the runs; once packed it can no longer be found as an entry.
  EXPECT_EQ(stream.Find(2) == nullptr, packs);
  return ButIdentifiers(Compose(stream, release, kAnnotations));
}

TEST(PackedSpecEntries, GiveTheBytesOfThoseThatAreNot) {
  for (const Release release : kWrittenReleases) {
    EXPECT_EQ(ComposeInRuns(release, true), ComposeInRuns(release, false)) << release;
  }
}

// Every entry brings new names, and every third gets another value in the end.
std::string ComposeAroundRecords(Release release, bool packs) {
  const FixedIdentity fixed;
  DocumentIdentity identity;
  SpecStream stream;
  for (int i = 0; i < 12; ++i) {
    SpecEntry& entry = AddObject(stream, "record " + std::to_string(i));
    // Two neighbours share each list name, so a name can be met first in a packed entry and again
    // in one that stays a record, or the other way round.
    entry.object.AddAttribute("list " + std::to_string(i / 2), {0, kList | kReal}, "81");
    entry.data.firstHex = i == 0 ? "" : "FE";
    entry.data.AddHex("list " + std::to_string(i / 2), "82");
    entry.staysRecord = i % 3 == 0;
    if (packs && (i == 3 || i == 7 || i == 10))
      PackOsmxForm(stream, stream.FirstAfterPacked(), release, kFeatures, identity);
  }
  // The last packing happens at i = 10, when 11 objects exist, so 12 is the first one after it.
  EXPECT_EQ(stream.FirstAfterPacked(), packs ? 12U : 1U);
  // Numbers 1, 4, 7 and 10 are those with i % 3 == 0. They stay records and can still be changed
  // after the packing, here to a value of another length.
  for (int number = 1; number < 12; number += 3) stream.At(number).object.attributes[0].value = "D1D1";
  return ButIdentifiers(Compose(stream, release, kFeatures));
}

TEST(PackedSpecEntries, LeaveNamesTheirNumbersAroundThoseThatStayRecords) {
  for (const Release release : kWrittenReleases) {
    if (release < kR17) continue;
    EXPECT_EQ(ComposeAroundRecords(release, true), ComposeAroundRecords(release, false)) << release;
  }
}

TEST(OlderSpecForm, BeginsAndEndsByRelease) {
  const std::pair<Release, const char*> cases[] = {
      {kR10, "<SPEC> 9282 81 81FE"},
      {kR11, "<SPEC> 9382 81 81FE"},
      {kR12, "<SPEC> 9482 FE 81 81FE"},
      {kR13, "<SPEC> 9582 FE 81 FE"},
      {kR14, "<SPEC> 9682 FE 81 FE"},
      {kR15, "<OSMB> 9982 'NOTHING-CNEXTINFOS' 'V5R15SP0HF0 built on 03-25-2005.22.00' FE 81 FE"},
      {kR16, "<OSMB> 9A82 'NOTHING-CNEXTINFOS' 'V5R16SP0HF0 built on 09-23-2005.19.30' FE 81 FE"},
  };
  for (const auto& [release, expected] : cases) {
    SpecStream stream;
    EXPECT_EQ(Compose(stream, release, kFeatures), SpecHex(expected));
  }
}

TEST(OlderSpecForm, WritesAPlainObjectWithItsDefaults) {
  SpecStream stream;
  AddObject(stream, "a");
  EXPECT_EQ(Body(stream, kR10, kAnnotations), Expected("00 'a' 818181 #1 00 EA01000000 8181 FEFE 81"));
  AddObject(stream, "a");
  // V5R12 writes one more 00 before the object number.
  EXPECT_EQ(Body(stream, kR12, kAnnotations), Expected("00 'a' 818181 #1 00 00 EA01000000 8181 FEFE 81"));
}

TEST(OlderSpecForm, SpellsANameOnceAndRefersToItsNumber) {
  // A text of up to 48 characters has its length plus one in a single byte, here 31. With 49
  // characters it takes 00 and a length of four bytes.
  const std::string x48(48, 'x');
  SpecStream stream;
  for (const std::string& name : {x48, x48 + "x", x48 + "x"}) {
    AddObject(stream, name, 3).object.list->location = "A1";
  }
  // The first object uses 34 for its name, 35 for data and 36 for BrpLocation, so the longer name
  // gets 37, which the third object refers to.
  EXPECT_EQ(Body(stream, kR10, kFeatures),
            Expected("03 31 <" + x48 + "> EA01000000 828182 'data' 'BrpLocation' A1 " + "03 0031000000 <x" +
                     x48 + "> EA02000000 828182 35 36 A1 " + "03 37 EA03000000 828182 35 36 A1 818181"));
}

TEST(OlderSpecForm, EveryTextInFullTakesANumber) {
  SpecStream stream;
  AddObject(stream, "a").object.nameSpelling = SpecSpelling::kApart;
  AddObject(stream, "a");
  SpecObjectRecord& third = AddObject(stream, "a").object;
  third.nameSpelling = SpecSpelling::kAlways;
  third.AddAttribute("b", {1, kString}, "").valueName = "b";
  AddObject(stream, "a", 2);
  // The name spelled apart takes 34 but is not found later, so the second object spells it again
  // as 35. The third spells it once more and uses up 36, yet the last object still refers to 35.
  // That is why b has 37.
  EXPECT_EQ(Body(stream, kR10, kPartProduct),
            Expected("00 'a' 818181 #1 00 EA01000000 8181 FE "
                     "00 'a' 818181 ~2 00 EA02000000 8181 FE "
                     "00 'a' 818181 ~3 00 EA03000000 8181 'b' 82 E8C012 01 37 FEFE "
                     "02 35 818181 ~4 00 EA04000000 8181 FE FEFEFEFE 81818181"));
}

TEST(OlderSpecForm, ListsReferToKnownTextsByTheirNumbers) {
  SpecStream stream;
  for (const char* name : {"a", "b"})
    AddObject(stream, name).object.AddAttribute("l", {1, kList | kSource | kString}).texts = {"x", "a"};
  EXPECT_EQ(Body(stream, kR10, kFeatures),
            Expected("00 'a' 818181 #1 00 EA01000000 8181 'l' 82 E8F412 01 8381 'x' 34 FE FE "
                     "00 'b' 818181 ~2 00 EA02000000 8181 35 82 E8F412 01 8381 36 34 FE FE FEFE 8181"));
}

TEST(OlderSpecForm, NumbersTheNamesOfValuesBehindAllOthers) {
  const std::pair<Release, const char*> cases[] = {{kR10, "83 'k' A1 'l' A2 82 38 A3"},
                                                   {kR12, "83 'k' 84 A1 'l' A2 82 38 A3"},
                                                   {kR15, "83 'k' A1 'l' A2 82 3A A3"}};
  // The name l is first spelled behind the objects, and the second entry refers to it as 38. In
  // V5R15, whose head spells two texts, the number is 3A.
  for (const auto& [release, values] : cases) {
    SpecStream stream;
    SpecEntry& first = AddObject(stream, "a");
    first.data.AddHex("link", "A0");
    first.AddValue("k", "A1");
    first.AddValue("l", "A2");
    AddObject(stream, "a").AddValue("l", "A3");
    EXPECT_THAT(Body(stream, release, kFeatures), EndsWith(Expected("'link' A0 FE FE") + SpecHex(values)));
  }
}

// The text has 71 characters, more than the 48 of the short form, so its length is written as 47
// in four bytes.
constexpr std::string_view kAbilities =
    "82 0047000000 <NOTHING-CNEXTINFOS-UpdateVersion-StreamBlock-SafeEarlyBlock-StrongEarly>";

TEST(OsmxForm, BeginsByReleaseAndStream) {
  const struct {
    Release release;
    const char* version;
    const char* rest;  // build, offset of the names, types
  } cases[] = {
      {kR17, "9D", "'V5R17SP0HF0 built on 07-06-2006.20.00' 98000000 {03 FE}"},
      {kR18, "9F", "'V5R18SP0HF0 built on 06-20-2007.21.12' E704 9A000000 {03 FE}"},
      {kR19, "A0", "'V5R19SP0HF0 built on 06-11-2008.20.00' E704 9A000000 {03 FE}"},
      {kR20, "A1", "'V5R20SP0HF0 built on 10-29-2009.20.00' E704 9A000000 {03 FE}"},
      {kR21, "A4", "'V5R21SP0HF0 built on 04-14-2011.20.00' E704 9A000000 {0C 81}"},
      {kR24, "A5", "'V5R24SP0HF0 built on 01-15-2014.20.00' E704 9A000000 {0C 81}"},
      {kR25, "A6", "'V5R25SP0HF0 built on 01-14-2015.21.30' E704 <LS=0> 9E000000 {0C 81}"},
      {kR26, "A7", "'V5R26SP0HF0' E704 <LS=0> 84000000 {0C 81}"},
  };
  // The offset follows the length of the head: the two bytes E704 raise 98 to 9A in V5R18, and the
  // build text of V5R26, 26 characters shorter, lowers 9E to 84.
  for (const auto& [release, version, rest] : cases) {
    SpecStream stream;
    EXPECT_EQ(Compose(stream, release, kFeatures), SpecHex("<OSMX>") + version + SpecHex(kAbilities) +
                                                       SpecHex(rest) +
                                                       SpecHex("81 {04 DE} {08} {0B} FE {02 81}"))
        << release;
  }
}

// A catalog manager, and a parameter that defines its type.
void AddManagerAndParameter(SpecStream& stream) {
  SpecEntry& manager = AddObject(stream, "m");
  manager.object.className = "M";
  manager.object.AddAttribute("links", {0, kList | kLink}, "A2");
  manager.data.size = 1;
  manager.object.isManager = true;

  SpecEntry& parameter = AddObject(stream, "p", 2);
  SpecObjectRecord& object = parameter.object;
  object.className = "P";
  object.classFlags = 0x2C;
  object.objectClass = 0x21;
  object.instanceNumber = 3;
  object.referencedName = "r";
  object.typeHex = "DD";
  object.typeTag = SpecObjectRecord::kDefinesType;
  object.catalog = 9;
  object.typeIndex = 1;
  object.literal->hex = "C1";
  object.literal->real = -1;
  parameter.data.size = 18;
  parameter.data.firstHex = "C2";
  parameter.data.AddHex("links", "C3C4");
  parameter.AddValue("k", "8F").valueName = "m";
}

TEST(OsmxForm, ObjectsOfV5R17SayHowTheirUsersKnowThem) {
  struct Case {
    const char* name;
    int instance;
    const char* identifier;
  };
  // The prefix GSM is dropped and a hyphen becomes a blank. The instance number follows a dot, and
  // instance 0 adds none.
  for (const Case& c : {Case{"GSMPlane", 3, "'Plane.3'"}, Case{"CONNECTOR", 1, "'CONNECTOR.1'"},
                        Case{"xy-plane", 0, "'xy plane'"}}) {
    SpecStream stream;
    SpecEntry& object = AddObject(stream, c.name);
    object.object.instanceNumber = c.instance;
    for (const char* value : {"Identifier", "OwnerName"}) object.AddValue(value, "8F");
    EXPECT_THAT(Compose(stream, kR17, kFeatures), HasSubstr(Expected(c.identifier))) << c.name;
  }
}

TEST(OsmxForm, LaysObjectsOutByRelease) {
  const std::pair<Release, const char*> cases[] = {
      {kR17,
       "{03 FE} 83 {04 {05 00 {06 34 818181 #1 00 00 EA01000000 01 81 81} {07 35 81E8E018 36 A2}}"
       "{05 02 {06 37 818181 ~2 21 00 84 EA02000000 01 82 38 E5 DD} {07 FE} C1 E9} DE}"
       "{08 {09 01 FEFE 39 FEFE {0A FE}} {09 12 C2 {0A 35 C3C4 FE}}} {0B 81 82 3A 8F 34} FE"
       "{02 88 'm' 'links' '' 'p' 'r' 'CATCatalogManager' 'k'}"},
      {kR20,
       "{03 FE} 83 {04 {05 00 {06 0000 34 35 EA01000000 #1 818181 02 81} {07 36 81E8E018 37 A2}}"
       "{05 02 {06 082C 38 39 EA02000000 ~2 84 818181 02 82 3A E5 DD} {07 FE} C1 E9} DE}"
       "{08 {09 01 3B {0A FE}} {09 12 C2 {0A 36 C3C4 FE}}} {0B 81 82 3C 8F 35} FE"
       "{02 8A 'M' 'm' 'links' '' 'P' 'p' 'r' 'CATCatalogManager' 'k'}"},
      {kR21,
       "{0C 82 8A E5 DD E681} 83 {04 {05 00 {06 0000 34 35 EA01000000 #1 818181 03 80FFFFFFFF}"
       "{07 36 81E8E018 37 A2} ~2}"
       "{05 02 {06 082C 38 39 EA02000000 ~3 84 818181 03 82 3A 82} {07 FE} C1 E9 FEF6 "
       "00000000000000000000000000000000} DE}"
       "{08 {09 01 3B {0A FE}} {09 1401 C2 {0A 36 C3C4 FE}}} {0B 81 82 3C 8F 35} FE"
       "{02 8A 'M' 'm' 'links' '' 'P' 'p' 'r' 'CATCatalogManager' 'k'}"},
  };
  // The name blocks show the numbering: V5R20 also stores the class names M and P, so links moves
  // from 35 to 36. CATCatalogManager comes behind the names of the objects, since the manager's
  // type is written with the data. From V5R21 on, the type DD stands in the block 0C at the front
  // and the parameter refers to it.
  for (const auto& [release, expected] : cases) {
    SpecStream stream;
    AddManagerAndParameter(stream);
    EXPECT_THAT(Compose(stream, release, kFeatures), EndsWith(Expected(expected))) << release;
  }
}

// A type of the catalog of drawings, and a value whose prototype stands in that of analyses.
std::string ComposeTypes(Release release, std::uint32_t type, bool packs) {
  const FixedIdentity fixed;
  DocumentIdentity identity;
  SpecStream stream;
  AddObject(stream, "m").staysRecord = true;
  SpecEntry& value = AddObject(stream, "v", 2);
  value.data.size = 18;
  value.data.hasPrototype = true;
  value.data.firstHex = "E5" + TypeDefinition(catalogs::kAnalysis, 2, release) + "8384";
  // The value is packed before the type of the last object is known. If that type has to be named
  // by its index, the prototype inside the packed bytes must change as well.
  if (packs) PackOsmxForm(stream, 1, release, kFeatures, identity);
  DocumentLinks links;
  DefineType(AddObject(stream, "t").object, {"t", catalogs::kDrafting, type},
             {stream, release, identity, links});
  return ButIdentifiers(Compose(stream, release, kFeatures));
}

TEST(OsmxForm, NamesTypesByTheirIdentifiersFromV5R23OnWhereAllAreKnown) {
  constexpr std::uint32_t kView = 16, kTolerance = 174;
  const std::string byIndex = "0700000005000902000000", byIdentifier = "80926F31000007BD390FE2F60009B063000C";
  const struct {
    Release release;
    std::uint32_t type;
    const char* build;
    std::string definition;
    std::string prototype;
  } cases[] = {
      {kR22, kView, "<V5R22>", "0700000005000910000000", byIndex},
      {kR23, kView, "<V5R23>", "5F9B5476000000DE35EFA7D300000016000C", byIdentifier},
      {kR32, kView, "<V5R32>", "5F9B5476000000DE35EFA7D300000016000C", byIdentifier},
      {kR32, kTolerance, "<V5R22>", "07000000050009AE000000", byIndex},
  };
  // The last four bytes of an index form are the type, low byte first: 10 for 16 and AE for 174.
  // The last case has a type without a known identifier, so the whole stream falls back to indices
  // and to the build of V5R22, even for V5R32.
  for (const auto& [release, type, build, definition, prototype] : cases) {
    const std::string text = ComposeTypes(release, type, false);
    for (const std::string& part : {SpecHex(build), definition, prototype})
      EXPECT_THAT(text, HasSubstr(part));
    EXPECT_EQ(ComposeTypes(release, type, true), text) << release;
  }
}

void AddList(SpecStream& stream) {
  SpecEntry& note = AddObject(stream, "b", 3);
  note.object.list->secondName = "a";
  for (const std::vector<std::string>& texts : {std::vector<std::string>{"a"}, {"", "a"}}) {
    SpecValueRecord& value = note.object.list->values.emplace_back();
    value.name = "b";
    value.secondName = texts.size() == 1 ? "a" : "c";
    value.type = "B1";
    value.texts = texts;
    value.value = "B2";
  }
  // Only the first of the two values gets data; the second is written with the default 818100.
  note.data.values.emplace_back("B3");
}

TEST(OsmxForm, LaysListsOutByRelease) {
  const std::pair<Release, const char*> cases[] = {
      {kR17,
       "{04 {05 03 34 35 EA01000000 8281 00 83 34 35 B1 35 B2 34 36 B1 37 35 B2} DE}"
       "{08 {09 FEFE 38 FEFE 83 34 35 B3 34 36 818100}}"},
      {kR18, "{08 {09 00 38 83 34 35 B3 34 36 818100}}"},
      {kR21,
       "{04 {05 03 34 35 EA01000000 8281 00 83 #1 34 35 B1 35 B2 34 36 B1 37 35 B2 ~2} DE}"
       "{08 {09 00 83 34 35 B3 34 36 818100}}"},
  };
  // Names are numbered as b 34, a 35, c 36 and the empty text 37. So the first value reads 34 35
  // B1 35 B2, and the second, with its two texts, 34 36 B1 37 35 B2.
  for (const auto& [release, expected] : cases) {
    SpecStream stream;
    AddList(stream);
    EXPECT_THAT(Compose(stream, release, kFeatures), HasSubstr(Expected(expected))) << release;
  }
}

TEST(OsmxForm, WritesTheSizeOfADataPartByReleaseAndStream) {
  const auto compose = [](std::uint32_t size, Release release, const SpecProfile& profile) {
    SpecStream stream;
    SpecDataRecord& data = AddObject(stream, "a").data;
    data.size = size;
    data.firstHex = "A1";
    return Compose(stream, release, profile);
  };
  // A size of 0 is left out in V5R17, and 260 is written as 4 + 16 * 16. V5R18 has no form for 260
  // and must refuse it rather than cut it short.
  EXPECT_THAT(compose(0, kR17, kFeatures), HasSubstr(SpecHex("{09 A1 {0A FE}}")));
  EXPECT_THAT(compose(0, kR17, kAnnotations), HasSubstr(SpecHex("{09 A1 {0A FE}}")));
  EXPECT_THAT(compose(260, kR17, kFeatures), HasSubstr(SpecHex("{09 04FD91 A1 {0A FE}}")));
  EXPECT_THROW(compose(260, kR18, kFeatures), FormatLimitError);
}

}  // namespace
}  // namespace norvlumo::testing
