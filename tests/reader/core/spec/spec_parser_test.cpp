// The parser on streams made by hand, with the forms that only other writers produce.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>

#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "tests/support/spec_hex.h"

namespace norvlumo::testing {
namespace {

using Attribute = CKvSpecAttribute;
using Block = CKvSpecBlock;
using Object = CKvSpecObject;

const std::string kIdentifier = "FEF6 00000001 00000002 00000E11 00000004";

std::string Byte(int value) {
  std::string hex;
  AppendHexNumber(hex, static_cast<std::uint8_t>(value));
  return hex;
}
std::string Number(int value) { return Byte(0x81 + value); }
std::string Id(int id) { return "EA" + Byte(id) + "000000"; }

// A raw link of 29 bytes to an object or to the type of that index, without its number.
std::string RawLink(int target, std::size_t catalog = 8) {
  return "E5 1D000000 1103" + std::string(kCatalogFiles[catalog].identifier) + "07000000050009" +
         Byte(target) + "000000";
}

// One object in the three passes. Relations and values left empty are none.
struct Record {
  std::string object;
  std::string relations = {};
  std::string values = {};
  std::string properties = "81";
};

class SpecParserTest : public ::testing::Test {
protected:
  std::string InSection(const char* code, const std::string& content) const {
    return version < kSpecR17Beta ? content : std::string("{") + code + content + "}";
  }

  std::string Feature(int id, const std::string& attributes = "FE", const std::string& startup = "",
                      const std::string& name = "'f'") const {
    const std::string identity = version < kSpecR19
                                     ? name + (version >= kSpecR7 ? "81" : "") + "8181" + kIdentifier +
                                           (version >= kSpecR12 ? "0000" : "00") + Id(id) +
                                           (version >= kSpecR17Alpha ? "02" : "") + "81"
                                     : "0000 'F'" + name + Id(id) + kIdentifier + "818181 02";
    return "00" + InSection("06", identity + (startup.empty() ? "FE" : startup)) +
           InSection("07", attributes);
  }

  std::string Stream(const std::vector<Record>& records, const std::string& types = "FE") const {
    std::string objects, relations, properties;
    for (const Record& record : records) {
      objects += InSection("05", record.object + (version >= kSpecR21 ? kIdentifier : ""));
      const bool hasValues = !record.object.starts_with("03") && record.relations != "FE" &&
                             (!record.object.starts_with("08") || version >= kSpecR18Beta);
      const std::string none = version < kSpecR18Beta ? "00 FEFEFEFE" : "01 FE";
      relations += InSection("09", (record.relations.empty() ? none : record.relations) +
                                       (hasValues ? InSection("0A", record.values + "FE") : ""));
      properties += record.properties;
    }
    const std::string head = SpecHex(
        "<OSMX>" + Number(static_cast<int>(version)) + "82" + (version >= kSpecR15 ? "'x' 'V5R21SP0'" : "") +
        (version >= kSpecR18 ? "E6" : "") + (version >= kSpecR25 ? "<LS=0>" : ""));
    const std::string body = SpecHex(
        (version >= kSpecR12 ? InSection("03", types) : "") + Number(static_cast<int>(records.size())) +
        InSection("04", objects + "DE") + InSection("08", relations) + InSection("0B", properties) + "FE");
    if (version < kSpecR17Beta) return head + body;
    std::string offset;
    AppendHexNumber(offset, static_cast<std::uint32_t>((head.size() + body.size()) / 2 + 4));
    return head + offset + body + "{02 82 'listed'}";
  }

  // "parsed", "too old", "failed", or the message of the exception.
  std::string Outcome(const std::string& notation) {
    std::vector<std::uint8_t> bytes = HexToBytes(SpecHex(notation));
    block = std::make_unique<Block>(record_, nullptr, true);
    block->AttachStream(bytes, kind);
    try {
      const Block::ParseResult result = block->Parse();
      return result == Block::ParseResult::kParsed   ? "parsed"
             : result == Block::ParseResult::kTooOld ? "too old"
                                                     : "failed";
    } catch (const CKvException& exception) {
      return std::string(exception.GetMessage());
    }
  }

  // Gives the last object. A further one after it shows that every pass has kept in step.
  const Object* Parse(std::vector<Record> records, const std::string& types = "FE") {
    records.push_back({.object = Feature(99, "'a' 81 E8C008 FE 88 FE FE"), .properties = "82 'p' 8C 'end'"});
    EXPECT_EQ(Outcome(Stream(records, types)), "parsed");
    EXPECT_STREQ(CKvSpecProperty::GetText(Object::FindProperty(Block::FindFeature(block.get(), 99), "p")),
                 "end");
    return Block::GetObject(block.get(), static_cast<int>(records.size()) - 2);
  }

  SpecVersion version = kSpecR13;
  int kind = CKvSpecStream::kPart;
  std::unique_ptr<Block> block;

private:
  V5ContainerStruct record_;
};

int IdOf(const Object* object) { return object == nullptr ? 0 : static_cast<int>(Object::GetId(object)); }

std::string Describe(const CKvSpecVal* value) {
  std::ostringstream text;
  for (int i = 0; i < CKvSpecVal::GetValueCount(value); ++i) {
    switch (CKvSpecVal::GetValueKind(value)) {
      case SpecValueKind::kString:
        text << " '" << CKvSpecVal::GetString(value, i).value_or("") << "'";
        break;
      case SpecValueKind::kObject:
        text << " #" << IdOf(CKvSpecVal::GetObject(value, i));
        break;
      default:
        text << ' ' << CKvSpecVal::GetDouble(value, i);
    }
  }
  return text.str();
}

// The type, the elements of the value, and what else the attribute holds.
std::string Describe(const Attribute* attribute) {
  std::string text =
      std::to_string(Attribute::GetTypeCodeByte(attribute)) + ":" + Describe(Attribute::GetValue(attribute));
  for (int i = 0; i < Attribute::GetRawDataCount(attribute); ++i) {
    text += " link " + std::to_string(CKvRawData::GetReferencedId(Attribute::GetRawData(attribute, i)));
  }
  for (int i = 0; i < Attribute::GetRawIntegerCount(attribute); ++i) {
    text += " raw " + BytesToHex(*Attribute::GetRawInteger(attribute, i));
  }
  if (const auto bytes = Attribute::GetRawBytes(attribute)) text += " bytes " + BytesToHex(*bytes);
  if (const Attribute::Details* details = attribute == nullptr ? nullptr : attribute->GetDetails()) {
    if (details->text != nullptr) text += std::string(" text ") + details->text;
    for (const int step : details->path) text += " step " + std::to_string(step);
    for (const char* item : details->itemTexts)
      text += std::string(" item ") + (item == nullptr ? "-" : item);
    for (const auto& entry : details->sceneEntries) text += " scene " + std::to_string(entry.number);
  }
  return text;
}

std::string DescribeRelations(const Object* object) {
  std::string text;
  const auto add = [&](const char* name, int number) {
    if (number > 0) text += std::string(text.empty() ? "" : " ") + name + " " + std::to_string(number);
  };
  add("startup", IdOf(Object::GetStartup(object)));
  add("father", IdOf(Object::GetFather(object)));
  add("prototype", IdOf(Object::GetPrototype(object)));
  add("reference", static_cast<int>(Object::GetReferenceId(object)));
  add("record", CKvRawData::GetReferencedId(Object::GetReferenceRecord(object)));
  add("external", object->GetExternalLinkId());
  add("link", CKvRawData::GetReferencedId(Object::GetExternalLink(object)));
  add("related", IdOf(object->GetRelatedObject()));
  add("number", Object::GetRelationNumber(object));
  return text;
}

TEST_F(SpecParserTest, TellsWhatIsWrongWithAStream) {
  const std::string head = "<SPEC> 9582 FE 82";
  const std::pair<std::string, const char*> cases[] = {
      {"<SPEC> 8C82", "too old"},
      {"<SPEB> 9582 FE 81 DE", "parsed"},
      {"<OSMN> 'a' 'b' 9582 FE 81 DE", "parsed"},
      {"<OSMN> 'a' 9882 FE 81 DE", "parsed"},
      {"<SPEC> 9582 81 82 E701 E702 FE 81 DE", "parsed"},
      {"<SPEA> 9582 FE 81 DE", "Unknown Spec Header"},
      {"<OSMB> 9982 'a' FE", "Error while Retrieving Spec Version"},
      {"<OSMX> 9D82 'a' 'b' FFFFFF7F", "Out of buffer range @ Spec Stream"},
      {head + "05", "Unknow SpecObject Type"},
      {head + "03 FE 'a'", "Error While Parsing Spec Container"},
      {head + "03 'a' 'b' E9010203", "Source Buffer NULL"},
      {head + "00 'f' 818181 FEE701", "Source Buffer NULL"},
      {head + Feature(1) + "00 'f' 818181 81 40", "Invalid Vector Subscipt"},
      {head + Feature(1, "FE", "", "FE"), "Null Object Error @ Spec"},
      {head + Feature(1, "FE 81 E7C0 FE FE FE"), "Unknow SpecObject Type"},
      {head + Feature(1, "33 81 E7C0 FE FE FE"), "failed"},
      {Stream({{.object = Feature(1), .values = "'undefined' 82"}}), "failed"},
  };
  for (const auto& [stream, outcome] : cases) EXPECT_EQ(Outcome(stream), outcome) << stream;

  version = kSpecR21;
  EXPECT_EQ(Outcome(Stream({{Feature(1, "FE", "82")}})), "Invalid Vector Subscipt");
  EXPECT_EQ(Outcome(Stream({{.object = Feature(1), .properties = "82 FE 81"}})), "failed");
}

TEST_F(SpecParserTest, FindsAttributesOfLongNamesByTheirText) {
  for (const int length : {127, 128, 129, 255}) {
    const auto name = [&](char last) {
      return "00" + Byte(length) + "000000 <" + std::string(static_cast<std::size_t>(length - 1), 'n') +
             last + ">";
    };
    const std::string reference = "81 E8C017 FE FE FE";
    const std::string feature = Feature(1, name('a') + reference + name('b') + reference + "FE");
    const Object* object = Parse({{.object = feature, .values = name('b') + Number(1)}});
    EXPECT_EQ(Describe(Object::GetAttribute(object, 0)), "23:");
    EXPECT_EQ(Describe(Object::GetAttribute(object, 1)), "23: #1");
    EXPECT_EQ(Outcome(Stream({{.object = feature, .values = name('c') + Number(1)}})), "failed");
  }
}

TEST_F(SpecParserTest, ReadsAFeatureInEveryVersion) {
  for (int number = 12; number <= 38; ++number) {
    SCOPED_TRACE(number);
    version = SpecVersion{number};
    const Object* object = Parse({{Feature(7, "FE", "", version >= kSpecR17Beta ? "34" : "'listed'")}});
    EXPECT_EQ(IdOf(object), 7);
    EXPECT_STREQ(Object::GetName(object), "listed");
    EXPECT_EQ(block->GetRelease(), version >= kSpecR15 ? kR21 : Release{});
  }
}

TEST_F(SpecParserTest, ReadsWhatFlagsAnnounceInAFeature) {
  const std::string other = "FEF6 0000000A 0000000B 00001C20 00000000";
  const Object* early =
      Parse({{Feature(1)},
             {"00 'f' 818181" + other + "0000" + Id(2) + "81 FE FE"},
             {"00 'f' 86 8181 80C5CF6A00 48 0300 84 'second'" + Id(3) + "83 'a' 'header' FE FE"}});
  EXPECT_EQ(early->GetUpdateStamp(), 5U);
  EXPECT_EQ(early->GetInstanceNumber(), 3);
  EXPECT_STREQ(Object::GetSecondName(early), "second");
  EXPECT_STREQ(early->GetHeaderString(), "header");
  // The words of the second identifier, the hour of the first, and 7.000005 seconds.
  EXPECT_EQ(BytesToHex(early->GetIdentifierBytes()), SpecHex("0000000A 0000000B 00000E17 00000005"));

  // Before 1970, where these two lie in different hours.
  const auto dated = [](const std::string& identifier, int id) {
    return Record{"00 'f' 818181" + identifier + "0000" + Id(id) + "81 FE FE"};
  };
  const Object* dark = Parse({{Feature(1)},
                              dated("FEF6 0000000A 0000000B FFFFE3E0 00000000", 2),
                              dated("FEF6 0000000A 0000000B FFFFE3E1 00000000", 3),
                              dated("80C5CF6A00 4A", 4)});
  EXPECT_EQ(BytesToHex(dark->GetIdentifierBytes()), SpecHex("0000000A 0000000B FFFFF1F7 00000005"));

  version = kSpecR19;
  const auto feature = [&](const std::string& flags, const std::string& instance, const std::string& texts) {
    return Parse({{"00 {06" + flags + "'F' 'f'" + Id(1) + kIdentifier + instance + "818181 02" + texts +
                   "FE} {07 FE}"}});
  };
  EXPECT_EQ(feature("0001", "", "")->GetInstanceNumber(), 1);
  EXPECT_EQ(feature("002D", "88", "")->GetInstanceNumber(), 7);
  EXPECT_STREQ(feature("0800", "", "82 'header'")->GetHeaderString(), "header");
}

TEST_F(SpecParserTest, ObjectsShareTheTypeOfTheirStartup) {
  const auto describe = [](const Object* object) {
    const char* type = Object::GetLateTypeName(object);
    return std::to_string(IdOf(Object::GetStartup(object))) + " " + (type == nullptr ? "-" : type);
  };
  const Record body{Feature(1, "FE", RawLink(62) + "82"), "10 FE"};
  EXPECT_EQ(describe(Parse({body, {Feature(2, "FE", "FD82"), "10 FE"}})), "1 MechanicalTool");
  EXPECT_EQ(describe(Parse({body, {Feature(2, "FE", "FD83")}})), "0 -");

  version = kSpecR21;
  const std::string types = "83 82" + RawLink(62) + "E681 82" + RawLink(4) + "E5 01000000 AA BB";
  for (const char* number : {"83", "FD83"}) {
    EXPECT_EQ(describe(Parse({{Feature(1, "FE", "82")}, {Feature(2, "FE", "83")}, {Feature(3, "FE", number)}},
                             types)),
              "2 MechanicalPart");
  }
}

TEST_F(SpecParserTest, FindsTheFirstObjectOfAnId) {
  const auto literal = [&](int id) { return Record{"02" + Feature(id).substr(2) + "85 88 82 FE E7"}; };
  Parse({literal(2), {Feature(2)}, {Feature(3)}, {Feature(3)}, {Feature(1)}, literal(3)});
  const auto position = [](const Object* object) {
    return object == nullptr ? -1 : static_cast<int>(object->GetPosition());
  };
  EXPECT_EQ(position(Block::FindObject(block.get(), 1)), 4);
  EXPECT_EQ(position(Block::FindObject(block.get(), 2)), 0);
  EXPECT_EQ(position(Block::FindFeature(block.get(), 2)), 1);
  EXPECT_EQ(position(Block::FindObject(block.get(), 3)), 2);
  EXPECT_EQ(position(Block::FindFeature(block.get(), 3)), 2);
  EXPECT_EQ(position(Block::FindLiteral(block.get(), 3)), 5);
  EXPECT_EQ(position(Block::FindLiteral(block.get(), 1)), -1);
  EXPECT_EQ(position(Block::FindObject(block.get(), 4)), -1);
  EXPECT_EQ(position(Block::FindObject(block.get(), 0)), -1);
}

TEST_F(SpecParserTest, ReadsLiteralsByTheirType) {
  const std::pair<const char*, const char*> cases[] = {
      {"88 82 FE E9", " -1"},   {"96 82 'LENGTH' E7", " 1"}, {"92 82 FE 83", " 2"}, {"9D 82 FE D150", " 80"},
      {"93 82 FE 'a'", " 'a'"}, {"D207 82 FE E7", " 1"},     {"95 82 FE", ""},
  };
  for (const auto& [literal, value] : cases) {
    EXPECT_EQ(Describe(Object::GetLiteralValue(Parse({{"02" + Feature(1).substr(2) + "85" + literal}}))),
              value);
  }
}

TEST_F(SpecParserTest, KeepsTheStateOfALiteral) {
  for (const auto& [stored, flags] : {std::pair{4, 2}, {5, 0}, {0x30, 0}, {0x2C, 4}, {0x50, 8}, {0x78, 12}}) {
    const Object* literal =
        Parse({{"02" + Feature(1).substr(2) + "80" + Byte(stored) + "000000" + "88 82 FE E7"}});
    EXPECT_EQ(literal->GetStateFlags(), flags) << stored;
    EXPECT_EQ(literal->IsParameter(), stored == 4);
  }
}

TEST_F(SpecParserTest, ReadsAttributeDefinitions) {
  const std::pair<std::string, const char*> cases[] = {
      {"E6 FE", "0:"},
      {"E7C0 FE", "0:"},
      {"E8C007 FE E9", "7: -1"},
      {"E8C007 FE FE", "7:"},
      {"E8C008 FE 80 00000100", "8: 65536 raw 00000100"},
      {"E9C01210 'a' 'b' 'c'", "18: 'c'"},
      {"E9C01D02 FE 'path'", "29: text path"},
      {"E8C01F FE FE", "23:"},
      {"E8C019 FE FE", "64:"},
      {"E8C018 FE 83" + RawLink(5), "24: 2 link 5"},
      // With restrictions.
      {"E9C00701 FE E7 83 80FFFFFFFF 'a' 83 E7 E9", "7: 1"},
      {"E9C00801 FE 84 82 82 E7", "8: 3"},
      {"E9C01C01 FE 84 86 81 83 81 81 80FFFFFFFF 'a'", "28: 0 2 0 0 -1"},
      {"E9C01201 FE 'a' 84 81 81 80FEFFFFFF 'b' 'c'", "18: 'a'"},
      {"E9C01201 FE 'a' 88 85 E8E7E7E8 81 81 81 80FEFFFFFF 'b' 'c' 82 E7 81", "18: 'a'"},
      {"E9C01201 FE FE 82 82 E7", "18:"},
      {"E9C00801 FE FE 82 82", "8: 1"},
      {"E9C01B01 FE", "27:"},
      // Lists.
      {"E82007 FE 83 81 E7 E8", "7: 1 0"},
      {"E8201C FE 84 81 80FFFFFFFF 82 8002000000", "28: -1 1 2 raw FFFFFFFF raw 02000000"},
      {"E82012 FE 83 81 'a' 'b'", "18: 'a' 'b'"},
      {"E82012 FE 81", "18:"},
      {"E8200A FE 83 81 0102", "10: bytes 0102"},
      {"E8200A FE 83 81 D150 82", "10:"},
      {"E82018 FE 83 81 FE 84" + RawLink(6), "24: 3 link 6"},
  };
  for (const auto& [definition, expected] : cases) {
    const Object* object = Parse({{Feature(1, "'x' 81" + definition + "FE FE")}});
    EXPECT_EQ(Describe(Object::FindAttribute(object, "x")), expected) << definition;
  }
}

// The pixels of an icon are thousands, and small. The last one is what a list can have beside them.
TEST_F(SpecParserTest, ReadsLongListsOfIntegers) {
  constexpr int kPixels = 1000;
  for (const auto& [stored, last] : {std::pair{"82", 1}, {"D1FF", 255}, {"D2FF", 511}, {"80FFFFFFFF", -1}}) {
    std::string list = "D4E9 81";  // 1001
    for (int i = 0; i < kPixels; ++i) list += i % 250 < 80 ? Number(i % 250) : "D1" + Byte(i % 250);
    const Object* object = Parse({{Feature(1, "'x' 81 E82008 FE" + list + stored + "FE FE")}});
    const CKvSpecVal* value = Object::FindValue(object, "x");
    ASSERT_EQ(CKvSpecVal::GetValueCount(value), kPixels + 1) << stored;
    for (int i = 0; i < kPixels; ++i) ASSERT_EQ(CKvSpecVal::GetInt(value, i), i % 250) << stored;
    EXPECT_EQ(CKvSpecVal::GetInt(value, kPixels), last);
    EXPECT_EQ(CKvSpecVal::GetInt(value, kPixels + 1), -1);
    int sum = 0;
    for (const std::int32_t integer : SpecValueAs<const CKvSpecValInt>(value)->Elements()) sum += integer;
    EXPECT_EQ(sum, 4 * (249 * 250 / 2) + last);
  }
}

TEST_F(SpecParserTest, KeepsTheFlagsOfAByteListWhoseBytesItDrops) {
  kind = CKvSpecStream::kDrawing;
  for (const auto& [list, flags] : {std::pair{"83 81 3102", 1}, {"82 81 89", 9}, {"81", 0}}) {
    const Object* object = Parse({{Feature(1, std::string("'MngFlgs' 81 E8200A FE") + list + "FE FE")}});
    EXPECT_EQ(Object::GetAttribute(object, 0)->GetFlagNibble(), flags) << list;
  }
}

TEST_F(SpecParserTest, KeepsBytesOfAnyValueFromV5R18On) {
  version = kSpecR18;
  const Object* object = Parse({{Feature(1, "'BitmapData' 81 E8200A FE 84 81 D15082 FE FE")}});
  EXPECT_EQ(Describe(Object::GetAttribute(object, 0)), "10: bytes D15082");
}

TEST_F(SpecParserTest, KeepsOnlyTheScenesOfADrawing) {
  kind = CKvSpecStream::kDrawing;
  const std::string scene = "<V5SceneGraph> 000000000000 71" + std::string(72, '0') +
                            "02 00 01 07000000 0000 01 00 0000803F 00000040 <nine byte>";
  const std::pair<std::string, const char*> cases[] = {{"83 81 0102", "10:"},
                                                       {"D153 81" + scene, "10: scene 7"}};
  for (const auto& [list, expected] : cases) {
    EXPECT_EQ(Describe(Object::GetAttribute(Parse({{Feature(1, "'x' 81 E8200A FE" + list + "FE FE")}}), 0)),
              expected);
  }
}

TEST_F(SpecParserTest, ReadsValuesThatReferToObjects) {
  const struct {
    SpecVersion version;
    const char* header;
    std::string value;
    const char* expected;
  } cases[] = {
      {kSpecR13, "C017", "83", "23: #2"},
      {kSpecR13, "C017", "'named' 81 82", "23: #1"},
      {kSpecR13, "C017", "7F 81 82 85 83 86 87", "23: step 5 step 6"},
      {kSpecR13, "C017", RawLink(9) + "83", "23: link 9"},
      {kSpecR13, "C01A", "FD" + RawLink(9) + "83 'a'", "26: link 9"},
      {kSpecR13, "E01A", "84 81 82 90 83", "26: #1 #2"},
      {kSpecR17, "E01A", "84 81 82 81 FE 83 81", "26: #1 #2"},
      {kSpecR9, "E00B", "83 81 82 FD000000", "11:"},
      {kSpecR13, "E00B", "86 81 '0 1 0 0 0' FB82 'a' FC81 83 FD" + RawLink(9) + "81 'b' 82",
       "11: #1 #2 #0 #1 link 0 link 0 link 9 link 0"},
      {kSpecR13, "E00B", "82 81 '1' 'a'", "11:"},
      {kSpecR17, "E00B", "86 81 01 82 'a' 81 0A 'b' 07 FE 81 05 83 81 05 FE", "11: #1 #2"},
  };
  for (const auto& [caseVersion, header, value, expected] : cases) {
    version = caseVersion;
    const Object* object = Parse(
        {{Feature(1)},
         {Feature(2)},
         {.object = Feature(3, std::string("'x' 81 E8") + header + "FE FE FE FE"), .values = "'x'" + value}});
    EXPECT_EQ(Describe(Object::FindAttribute(object, "x")), expected) << value;
  }
}

TEST_F(SpecParserTest, KeepsEveryItemOfTheOutputOfADesignTable) {
  const auto read = [&](SpecVersion ofCase, const std::string& items) {
    version = ofCase;
    const Object* table = Parse({{Feature(1, "'paramout' 81 E8E00B FE FE FE FE", RawLink(173, 5) + "82"),
                                  "10 FE", "'paramout'" + items}});
    return Describe(Object::GetAttribute(table, 0));
  };
  EXPECT_EQ(read(kSpecR17,
                 "86 81 01 82 'a' 81 0A 'b' 01" + RawLink(9) + "81 FE 81 05" + RawLink(8) + "81 81 05 82 81"),
            "11: #1 #0 #0 #1 link 0 link 9 link 8 link 0 item a item - item - item -");
  EXPECT_EQ(read(kSpecR13, "84 81 '0 0 0' FB82" + RawLink(9) + "81 FD82 'a'"),
            "11: #1 #0 #1 link 0 link 9 link 0 item - item - item a");
}

// The object 4 after the startup 1 and two others.
TEST_F(SpecParserTest, ReadsTheTypeAndThenEachRelation) {
  const struct {
    SpecVersion version;
    std::string relations;
    const char* expected;
  } cases[] = {
      {kSpecR7, "08 FE", "startup 1 prototype 1"},
      {kSpecR13, "10 FE", "startup 1 prototype 1"},
      {kSpecR13, "00 FD82 FE", "startup 1 prototype 1"},
      {kSpecR13, "1F 83 86 'list' 81 84 85", "startup 1 father 3 prototype 2 reference 2 number 5"},
      {kSpecR13, "10 83", "startup 1 father 2 prototype 1"},
      {kSpecR13, "1C 84 FE", "startup 1 father 3 prototype 1"},  // no list to inherit without a prototype
      {kSpecR13, "15" + RawLink(7) + "89" + RawLink(9) + "81 FE",
       "startup 1 reference 8 record 7 external 9 link 9"},
      {kSpecR13, "00 83 FE", "startup 2 prototype 2"},
      {kSpecR13, "00" + RawLink(9) + "81 FE", "startup 4"},
      {kSpecR13, "04 FE 83 'a' 84 FE", "father 3 related 2"},
      {kSpecR19, "FE", ""},
      {kSpecR19, "02 82", "startup 1"},
      {kSpecR19, "7E 82 83 86 'list' 81 84 85", "startup 1 father 3 prototype 2 reference 2 number 5"},
      {kSpecR19, "42 82 83", "startup 1 father 2"},
      {kSpecR19, "16 82" + RawLink(7) + "89" + RawLink(9) + "86",
       "startup 1 reference 8 record 7 external 5 link 9"},
      {kSpecR19, "10 83 84", "startup 2 father 3"},
      {kSpecR19, "10" + RawLink(9) + "81 84", "startup 4 father 3"},
      {kSpecR19, "12" + RawLink(9) + "81 84", "startup 4 father 3"},
      {kSpecR19, "10 FE 84", "father 3"},
      {kSpecR19, "15 'a' 83 84", "father 3 prototype 2 reference 2"},
      {kSpecR21, "1401 82 83", "startup 1 father 2"},
      {kSpecR21, "1400 83 84", "father 3 prototype 2 reference 2"},
      {kSpecR21, "1201 83 84", "startup 2 father 3"},
      {kSpecR21, "15 'a' 83 84", "father 3 prototype 2 reference 2"},
  };
  for (const auto& [caseVersion, relations, expected] : cases) {
    version = caseVersion;
    // Objects that name a startup add none of their own.
    const std::string plain = version < kSpecR18Beta ? (version < kSpecR7Late ? "08 FE" : "10 FE") : "";
    const Object* object = Parse({{Feature(1, "FE", version < kSpecR21 ? RawLink(62) + "82" : "82"), plain},
                                  {Feature(2), plain},
                                  {Feature(3), plain},
                                  {Feature(4), relations}},
                                 version < kSpecR21 ? "FE" : "82 82" + RawLink(62) + "00");
    EXPECT_EQ(DescribeRelations(object), expected) << static_cast<int>(version) << ": " << relations;
  }
}

TEST_F(SpecParserTest, OnlyAPartHasNoFather) {
  for (const auto& [type, father] : {std::pair{4, 0}, {62, 1}}) {
    const Object* object = Parse({{Feature(1)}, {Feature(2, "FE", RawLink(type) + "82"), "14 82 FE"}});
    EXPECT_EQ(IdOf(Object::GetFather(object)), father);
  }
}

TEST_F(SpecParserTest, AStartupHandsItsNameToItsInstances) {
  const Object* related = Parse({{Feature(1), "00 FE FE 'type' FE"},
                                 {Feature(2), "00 82 FE"},
                                 {Feature(3)},
                                 {Feature(4), "00 FE 82 FE FE"}});
  Object* startup = Block::FindFeature(block.get(), 1);
  Object* instance = Block::FindFeature(block.get(), 2);
  EXPECT_STREQ(Object::GetInheritedName(startup), "type");
  EXPECT_STREQ(Object::GetInheritedName(instance), "type");
  EXPECT_EQ(Object::GetInheritedName(related), nullptr);
  EXPECT_TRUE(
      std::ranges::equal(Object::GetInstances(startup), std::array<const Object*, 2>{instance, related}));
  EXPECT_TRUE(Object::GetInstances(instance).empty());
  EXPECT_TRUE(Object::GetInstances(nullptr).empty());
}

TEST_F(SpecParserTest, KeepsAnIdRecordOfAnyLength) {
  EXPECT_EQ(BytesToHex(Object::GetIdRecord(Parse({{Feature(7)}}))), "07000000");
  const Object* longer = Parse({{"00 'f' 818181" + kIdentifier + "0000 EC 07010000AABB 81 FE FE"}});
  EXPECT_EQ(IdOf(longer), 0x107);
  EXPECT_EQ(BytesToHex(Object::GetIdRecord(longer)), "07010000AABB");
}

TEST_F(SpecParserTest, ReadsLocationsWithAndWithoutTheirIdentifier) {
  const std::string groups = "82 85 82 E7 82 'a' 81 81 82 86 FD81 00";
  const std::string end = "82 81 82 8B 82 81 8181 81";
  const struct {
    SpecVersion version;
    std::string entry;
    const char* relations;
  } cases[] = {
      {kSpecR13, "82 'a' 'b' 83 85 86" + end, "FE 81 81 82 82 81 82 90"},
      {kSpecR17, "00 82 'a' 'b'" + groups + end, "FE 81 81 'a' 'b' 82 82 82 90 00"},
      {kSpecR21, "00 82 8100 'a' 'b'" + groups + end, "10 82 81 'a' 'b' 82 82 82 90 00"},
      {kSpecR21, "00 82 'a' 'b'" + groups + end, "02 81 'a' 'b' 82 82 82 90 00"},
  };
  for (const auto& [caseVersion, entry, relations] : cases) {
    version = caseVersion;
    const Object* location =
        Parse({{Feature(1)}, {"03 'BrpLocation' FE" + Id(2) + "8181" + entry, relations}});
    EXPECT_EQ(Object::GetBrpLocationFlag(location), 0);
    ASSERT_EQ(Object::GetLocationIntCount(location), 2) << entry;
    EXPECT_EQ(Object::GetLocationInt(location, 1), 5);
    ASSERT_EQ(Object::GetListedIdCount(location), 2);
    EXPECT_EQ(Object::GetListedId(location, 0), 1);
    EXPECT_EQ(Object::GetListedId(location, 1), 0);
    EXPECT_EQ(Describe(Object::FindAttribute(location, "_Name")), "10:");
  }
}

TEST_F(SpecParserTest, ReadsStartupObjects) {
  const struct {
    SpecVersion version;
    std::string type;
    SpecType expected;
    const char* text;
  } cases[] = {
      {kSpecR11, "81" + RawLink(62), spec_type::kMechanicalTool, nullptr},
      {kSpecR13, "81" + RawLink(62) + "82 'extra' 81", spec_type::kMechanicalTool, "extra"},
      {kSpecR19, "81" + RawLink(62) + "81", spec_type::kMechanicalTool, nullptr},
      {kSpecR19, "FE 81", {}, nullptr},
  };
  for (const auto& [caseVersion, type, expected, text] : cases) {
    SCOPED_TRACE(type);
    version = caseVersion;
    const Object* object =
        Parse({{"08 'name' 'late' 8181" + Id(5) + type + "83 0102 00", version < kSpecR18Beta ? "00" : ""}});
    EXPECT_EQ(Block::FindStartupObject(block.get(), 5), object);
    EXPECT_STREQ(Object::GetLateType(object), "late");
    EXPECT_STREQ(Object::GetExtraText(object), text);
    EXPECT_EQ(BytesToHex(CKvByteBuffer::GetBytes(Object::GetExtraData(object))), "0102");
    EXPECT_EQ(object->GetStartupType(), expected);
  }
}

TEST_F(SpecParserTest, ReadsPropertiesByTheirType) {
  const struct {
    SpecVersion version;
    const char* property;
    const char* expected;  // number, bytes, text
  } cases[] = {
      {kSpecR13, "'p' 81", "0  "},
      {kSpecR13, "'p' 84 D150", "80  "},
      {kSpecR13, "'p' 87 E6 0000000000000040", "0  "},
      {kSpecR13, "'p' 86 80 0A000000", "10 0A000000 "},
      {kSpecR13, "'p' 86 81", "0 81 "},
      {kSpecR13, "'p' 86 D150", "80  "},
      {kSpecR13, "'p' 8D 86 83 81 84 80 FFFFFFFF 87 E7 8C 'b' 8F 'a'", "0  a"},
      {kSpecR13, "'p' 8E E9 842200", "0 842200 "},
      {kSpecR13, "'p' 8F", "0  "},
      {kSpecR17, "'p' 8F 'a'", "0  a"},
  };
  for (const auto& [caseVersion, property, expected] : cases) {
    version = caseVersion;
    const CKvSpecProperty* read =
        Object::GetProperty(Parse({{.object = Feature(1), .properties = std::string("82") + property}}), 0);
    ASSERT_NE(read, nullptr);
    const char* text = CKvSpecProperty::GetText(read);
    EXPECT_EQ(std::to_string(read->GetNumber()) + " " +
                  BytesToHex(CKvByteBuffer::GetBytes(CKvSpecProperty::GetBytes(read))) + " " +
                  (text == nullptr ? "" : text),
              expected)
        << property;
  }

  // Where the numbers are big-endian, the bytes of a colour are stored the other way round.
  version = kSpecR13;
  std::string stream = Stream({{.object = Feature(1), .properties = "82 'p' 86 80 0A141E00"}});
  stream.replace(10, 2, Number(0));  // behind the version
  ASSERT_EQ(Outcome(stream), "parsed");
  const CKvSpecProperty* color = Object::GetProperty(Block::GetObject(block.get(), 0), 0);
  EXPECT_EQ(BytesToHex(CKvByteBuffer::GetBytes(CKvSpecProperty::GetBytes(color))), "001E140A");
}

}  // namespace
}  // namespace norvlumo::testing
