// Streams made to be costly: the shortest form of one record again and again, and very long names that are
// referred to in one byte.
#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <limits>
#include <string>
#include <vector>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "tests/reader/damaged/heap_meter.h"
#include "tests/support/spec_hex.h"

namespace norvlumo::testing {
namespace {

using Bytes = std::vector<std::uint8_t>;

// The notation of SpecHex, and besides
//
//   [...]  that many times
//   #      the count as a compact integer
//   @      an id of each round's own
//   ~      a text of that length
Bytes Expand(std::string_view notation, std::uint32_t count, std::uint32_t textLength = 1) {
  // Goes from mark to mark: the hex digits before a mark are written first, then the mark acts on
  // the stream. Brackets cannot be nested, as an inner one would move the start of the round.
  ByteBuffer stream;
  std::vector<std::size_t> ids;
  std::size_t repeated = 0;
  while (!notation.empty()) {
    // Without a further mark the search gives npos, which the minimum turns into the end of the
    // text. The blank then stands for no mark.
    const std::size_t end = std::min(notation.find_first_of("[]#@~"), notation.size());
    stream.Raw(HexToBytes(SpecHex(notation.substr(0, end))));
    const char mark = end < notation.size() ? notation[end] : ' ';
    notation.remove_prefix(std::min(end + 1, notation.size()));
    if (mark == '#') stream.U8(0x80).U32(count);
    if (mark == '~') stream.U8(0).U32(textLength).Text(std::string(textLength, 'n'));
    // Remembers where the four bytes of the id lie, behind the EA, so that each copy can get
    // another one. The mark belongs inside brackets, since every place noted before the closing
    // one is patched.
    if (mark == '@') ids.push_back(stream.U8(0xEA).U32(0).Size() - 4);
    if (mark == '[') repeated = stream.Size();
    if (mark != ']') continue;
    // A copy, because the stream grows while the round is appended to it.
    const Bytes round(stream.Bytes().begin() + static_cast<std::ptrdiff_t>(repeated), stream.Bytes().end());
    // The first round is already in the stream, so only count - 1 are added.
    for (std::uint32_t i = 1; i < count; ++i) {
      stream.Raw(round);
      // The same place in copy i lies i rounds further on. With a count of 4097 the copies get
      // 4098, 4099 and so on, clear of the small ids that Feature writes.
      for (const std::size_t id : ids) stream.Patch(id + i * round.size(), count + i);
    }
    ids.clear();
  }
  return stream.Take();
}

// "parsed", or how far it came.
std::string Outcome(const Bytes& stream, bool recordOffsets = false) {
  const V5ContainerStruct record;
  CKvSpecBlock block(record, nullptr, recordOffsets);
  block.AttachStream(stream, CKvSpecStream::kPart);
  try {
    return block.Parse() == CKvSpecBlock::ParseResult::kParsed ? "parsed" : "failed";
  } catch (const CKvException&) {
    // A refusal is told apart by the objects read until then, so a test can see that the reader
    // stopped at the damage and not before.
    return "objects: " + std::to_string(CKvSpecBlock::GetObjectCount(&block));
  }
}

// Lists take most just after they have grown.
constexpr std::uint32_t kRecords = 4097;

// What reading takes, in multiples of the stream's size.
double HeapRatio(const Bytes& stream, const auto& read) {
  // Taken off the peak, so that small fixed costs do not count against a short stream. With a
  // stream of 10,000 bytes, a limit of 26 allows a peak of 280,000.
  constexpr double kFixedBytes = 20'000;
  // Made when the stream already exists, so that building it is not counted.
  const HeapMeter heap;
  read();
  return (static_cast<double>(heap.Peak()) - kFixedBytes) / static_cast<double>(stream.size());
}

// Streams of version 20. The first text is named by 34, the second by 35.
const std::string kHead = "<SPEC> 9582 FE 81";
const std::string kIdentifier = "FEF6 00000001 00000002 00000E11 00000004";
const std::string kNoRelations = "00 FEFEFEFE";

std::string Feature(const std::string& attributes, const std::string& id = "01",
                    const std::string& startup = "FE") {
  // The id is given as two hex digits and becomes the first of four bytes. The name 'f' is spelled
  // out each time, so each feature adds a text to the numbering that starts at 34.
  return "00 'f' 818181" + kIdentifier + "0000 EA" + id + "000000 81" + startup + attributes + "FE";
}

std::string LoneFeature(const std::string& attributes, const std::string& values = "",
                        const std::string& properties = "81", const std::string& startup = "FE") {
  // DE closes the objects. A caller who passes values or properties replaces the count along with
  // the records, hence the # in front of the brackets.
  return kHead + Feature(attributes, "01", startup) + "DE" + kNoRelations + values + "FE" + properties;
}

// A lone object with data blocks, or a location.
std::string Named(const std::string& name, const std::string& contents, const std::string& links = "") {
  // The name is the first text of the stream, so 34 can stand for it here and in the contents.
  return kHead + "03 '" + name + "' 34 EA01000000 8181" + contents + "DE FEFE" + links + "81";
}

TEST(CraftedSpecStream, TakesABoundedMultipleOfItsSize) {
  const std::string designTable = "E5 1D000000 1103" +
                                  std::string(kCatalogFiles[catalogs::kLiterals].identifier) +
                                  "07000000050009 AD000000 81";
  const std::string withBuffer = "CATTPSCapturePartInstAndBodyData";
  // The limit is a multiple of the stream's size. Damaged counts claim far more records than the
  // 4097 that follow, and memory must go by the bytes that are there, not by the claim. The last
  // two cases hold one feature and 4097 repeated objects, hence 4098.
  const struct {
    const char* records;
    double most;
    std::string stream;
    const char* outcome = "parsed";
  } cases[] = {
      {"empty properties", 26, LoneFeature("", "", "# [34 81]")},
      {"colours", 26, LoneFeature("", "", "# [34 86 81]")},
      {"a damaged count of properties", 26, LoneFeature("", "", "80 FFFFFF7F [34 81]"), "objects: 1"},
      {"empty attributes", 26, LoneFeature("[34 81 E6 FE FE]")},
      {"attributes with a text", 38, LoneFeature("[34 81 E9C01202 FE 34 FE]")},
      {"attributes of a location", 23, Named("BrpLocation", "82 34 FE 82 81 # [8B 81] 818181")},
      {"reals", 26, LoneFeature("34 81 E8E007 FE # 81 [E7] FE")},
      {"empty texts", 26, "<OSMX> 9D82 'x' 'V5R21SP0' 30000000 {03 FE} 81 {04 DE} {08} {0B} {02} # [01]"},
      {"empty links", 26, LoneFeature("34 81 E8E00B FE # 81 '0' [FE] FE")},
      {"empty links of a design table", 42,
       LoneFeature("'paramout' 81 E8E00B FE FE FE", "35 # 81 '0' [FE]", "81", designTable)},
      {"raw links", 32, LoneFeature("34 81 E8E00B FE # 81 '0' [E700 81] FE")},
      {"empty data blocks", 23, Named("r", "# [34 34]")},
      {"data blocks with a number", 31, Named("CATTPSCaptureCGData", "# [34 34 82 81]")},
      {"data blocks with a buffer", 41, Named(withBuffer, "# [34 34 82 81 E700 81]")},
      {"too few of them", 23, Named(withBuffer, "80 00380000 [34 34 82 81 E700 81]"), "objects: 0"},
      {"a list in place of the blocks", 46, Named("CATTPSDeviationData", "80 00080000 34 34 # [E7] 81"),
       "objects: 0"},
      {"a damaged count of data blocks", 1, Named("r", "80 FFFFFF7F [34 34]"), "objects: 0"},
      {"links of a data block", 34, Named("RGESpecObject", "82 34 34 81", "82 # [82]")},
      {"raw links of a data block", 16, Named("RGESpecObject", "82 34 34 81", "82 # [E700 82]")},
      // Cut after the objects, which are all there by then.
      {"features", 20, kHead + Feature("") + "[00 34 818181 8100 0000 @ 81 FE FE] DE", "objects: 4098"},
      {"named objects", 43, kHead + Feature("") + "[03 34 34 @ 8181 82 34 34] DE", "objects: 4098"},
  };
  for (const auto& crafted : cases) {
    const Bytes stream = Expand(crafted.stream, kRecords);
    SCOPED_TRACE(crafted.records);
    // The outcome is checked inside the measured call, so a stream that is refused too early
    // cannot pass merely by taking little memory.
    EXPECT_LE(HeapRatio(stream, [&] { EXPECT_EQ(Outcome(stream), crafted.outcome); }), crafted.most);
  }
}

// A stream of V5R23: that many records, and as many attributes of a domain if there is one.
Bytes Geometry(std::uint32_t records, std::uint32_t attributes = 0, std::string_view firstName = "",
               std::string_view secondName = "") {
  // Goes before a record count that is written in full as 32 bits.
  constexpr std::uint8_t kLongNumber = 0x78;
  const auto size = [](const auto& bytes) { return static_cast<std::uint32_t>(bytes.size()); };
  // The table of tags is one entry ahead of the release numbers.
  const std::string_view tag = kReleaseTags[Number(kR23) + 1];
  // Five bytes for each record, so 4097 of them make an area of 20,485 bytes.
  const Bytes area = Expand("[00 00 02 00 05]", records);
  const Bytes model = Expand("80 80 00 [00]", 32);

  ByteBuffer stream;
  stream.U8(1).U32(0).U32(size(tag)).Text(tag).Raw(Bytes(9)).U32(5).U8(kLongNumber).U32(records);
  // The two sizes stand in the opposite order to their contents: the model's size comes first, but
  // the area's bytes do.
  stream.U8(0x80).Raw(Bytes(5)).U32(size(model)).U32(size(area)).Raw(area).Raw(model);
  if (attributes > 0) {
    stream.U32(0).U16(700).Raw(Bytes(6)).U8(0x81).Raw(Bytes(8)).U32(1000);
    stream.U32(size(firstName)).Text(firstName).U32(size(secondName)).Text(secondName).Raw(Bytes(4 + 12 + 1));
    // The second number is the size in bytes of the block behind it, three for each attribute:
    // 12,291 for 4097. It has to follow if the repeated pattern changes length.
    stream.U32(attributes).U32(attributes * 3).Raw(Expand("[81 80 80]", attributes));
    stream.U32(0).Raw(Expand("[07 01 01]", attributes));
  }
  // The length was written as 0 behind the first byte and can be filled in only now. It leaves out
  // that byte and its own four, so a stream of 105 bytes gets 100.
  stream.Patch(1, static_cast<std::uint32_t>(stream.Size() - 5));
  return stream.Take();
}

TEST(CraftedGeometry, TakesABoundedMultipleOfItsSize) {
  V5ContainerStruct record;
  const auto load = [&](const Bytes& stream) {
    // Each load starts from an empty record, which also clears the option, so it is set again. The
    // results of one load have to be checked before the next.
    record = {};
    record.options.loadGeometry = 1;
    return HeapRatio(stream, [&] {
      try {
        LoadGeometryContainer(stream, record);
      } catch (const CKvException&) {
        // What was read before stays.
      }
    });
  };

  EXPECT_LE(load(Geometry(kRecords)), 13);
  EXPECT_EQ(record.entities.size(), kRecords);
  // One record and 4097 attributes here, so that the ratio is that of the attributes and hardly of
  // the records.
  EXPECT_LE(load(Geometry(1, kRecords, "", "CATCGMCoordSystemBodyAttr")), 25);
  EXPECT_EQ(GetAppendedEntityCount(record), 1);  // the first is cut, and ends the load
  EXPECT_LE(load(Geometry(1, kRecords, "CATCldCellAttributesId", "CATCldCellAttributes")), 32);
  ASSERT_NE(record.cellAttributes, nullptr);
  EXPECT_EQ(record.cellAttributes->attributes.size(), kRecords);
}

TEST(CraftedDirectory, TakesABoundedMultipleOfItsSize) {
  // The 0110 is kRecords written by hand, 0x1001 in little-endian order, and must change along
  // with it. Each entry behind it takes eight bytes.
  const Bytes stream = Expand("0000 0000 0000 0000 0000 0110 00000000 [0000 0000 01000000]", kRecords);
  std::vector<IndexEntry> index(1);
  index[0].directoryWord = 1;
  const auto read = [&] {
    EXPECT_EQ(ParseSegmentDirectory(stream, index, ByteOrder::kLittle).at(0).size(), kRecords);
  };
  EXPECT_LE(HeapRatio(stream, read), 10);
}

// The processor's time, which other programs do not add to, and the best of three.
double SecondsToParse(const Bytes& stream) {
  double best = std::numeric_limits<double>::max();
  for (int round = 0; round < 3; ++round) {
    const std::clock_t start = std::clock();
    // A stream that is refused early would look fast, so each round also checks that it was read
    // to the end.
    EXPECT_EQ(Outcome(stream, true), "parsed");
    best = std::min(best, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
  }
  return best;
}

// A long name and many references cost together what each costs alone, not their product.
TEST(CraftedSpecStream, PaysForALongNameOnce) {
  constexpr std::uint32_t kReferences = 9000;
  // About two million characters. Copying them for each of the 9000 references would move nearly
  // 19 GB, which the time limit below could not miss.
  constexpr std::uint32_t kLength = 2 << 20;
  std::string others;
  for (int i = 0; i < 100; ++i) others += "34 81 E6 FE FE";
  // Of version 31, where nobody asks for the lengths of sections.
  const auto typedFeature = [](const std::string& type, const std::string& identifier) {
    // The first feature spells out the long type and its identifier, and the repeated ones refer
    // to both in a few bytes.
    return "{05} 00 {06} 0000" + type + "34 EA01000000" + identifier + "818181 02 FD82 {07} FE";
  };
  const std::string typedFeatures = "<OSMX> A082 'x' 'V5R21SP0' E6 00000000 {03} FE 81 {04}" +
                                    typedFeature("~", kIdentifier) + "[" + typedFeature("34", "8100") +
                                    "] DE {08} {09} FE [{09} FE] {0B} 81 [81]";

  // Texts are numbered as they are spelled, even if equal: 'f' is 34, the long name 35, and its
  // second spelling 36. In the last case the three features spell 'f' anew, so '_BOMRefLiterals'
  // is 36 and 'Components' 38. There substr(2) takes off the leading 00 to put 02 in its place.
  const std::pair<const char*, std::string> cases[] = {
      {"of an attribute", LoneFeature("~ 81 E6 FE FE", "[35]")},
      {"of one of many attributes", LoneFeature("~ 81 E6 FE FE" + others, "[35]")},
      {"spelled twice", LoneFeature("~ 81 E6 FE FE", "~ [36]")},
      {"of many attributes", LoneFeature("~ 81 E6 FE FE [35 81 E6 FE FE]", "35")},
      {"of a data block's type", kHead + "03 ~ 34 EA01000000 8181 # [34 34] DE FEFE 81"},
      {"of a feature's type", typedFeatures},
      {"of a component's type", kHead + Feature("") + Feature("'_BOMRefLiterals' 81 E8C017 FE FE FE", "02") +
                                    "02" + Feature("'Components' 81 E8E017 FE FE FE", "03").substr(2) +
                                    "81 81 81 ~ DE" + kNoRelations + "FE" + kNoRelations + "36 84 FE" +
                                    kNoRelations + "38 # 81 [84] FE 81 82 'IsRoot' 81 81"},
  };
  for (const auto& [name, stream] : cases) {
    SCOPED_TRACE(name);
    // The cost of many references to a name of one character, and of a single reference to the
    // long one.
    const double apart =
        SecondsToParse(Expand(stream, kReferences, 1)) + SecondsToParse(Expand(stream, 1, kLength));
    const double together = SecondsToParse(Expand(stream, kReferences, kLength));
    // The factor and the 20 milliseconds leave room for a noisy clock: parts of 0.01 s each allow
    // 0.10 s together. A cost that grows with the product goes far beyond that.
    EXPECT_LE(together, 4 * apart + 0.02);
  }
}

}  // namespace
}  // namespace norvlumo::testing
