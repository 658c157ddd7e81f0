/*
 * Composes spec streams for several releases and profiles and compares their bytes as hex digits.
 * For the tests on entries, the frame that an empty stream gives is cut away first, so that only
 * the bytes of the entries are compared. Composing takes the entries out of the stream, so a
 * stream has to be filled again before the next call.
 */
#include "norvlumo/session/spec_stream_writer.h"

#include <gtest/gtest.h>

#include "norvlumo/format/hex_text.h"

namespace norvlumo {
namespace {

using spec_profiles::kAnnotations;
using spec_profiles::kFeatures;
using spec_profiles::kPartProduct;
using spec_profiles::kSelectionSets;
using spec_profiles::kViews;

std::string Compose(SpecStream& stream, int release, const SpecProfile& profile) {
  return BytesToHex(ComposeSpecStream(stream, release, profile).Bytes());
}

SpecEntry Named(std::string_view name) {
  SpecEntry entry;
  entry.object.name = name;
  return entry;
}

// The text's bytes behind the byte for its length.
std::string Counted(std::string_view text) {
  // The byte is the length plus one: "data" gives 05 and then 64617461. It has room for texts of
  // up to 254 bytes.
  ByteBuffer buffer;
  buffer.U8(static_cast<std::uint8_t>(text.size() + 1)).Text(text);
  return BytesToHex(buffer.Bytes());
}

// What stands between the head of a stream in the older form and its end.
std::string Body(SpecStream& stream, int release, const SpecProfile& profile) {
  const std::string text = Compose(stream, release, profile);
  SpecStream empty;
  const std::string frame = Compose(empty, release, profile);
  // In hex digits, two to a byte: up to release 2 the end is 81FE, after that FE alone. The cut
  // holds as long as the head is as long with entries as without.
  const std::size_t end = release <= 2 ? 4 : 2;
  const std::size_t head = frame.size() - end;
  return text.substr(head, text.size() - head - end);
}

TEST(OlderSpecForm, BeginsAndEndsByRelease) {
  const std::pair<int, std::string> cases[] = {
      {0,
       "53504543"
       "9282"
       "81"
       "81FE"},
      {2,
       "53504543"
       "9482FE"
       "81"
       "81FE"},
      {3,
       "53504543"
       "9582FE"
       "81"
       "FE"},
      {5,
       "4F534D42"
       "9982" +
           Counted("NOTHING-CNEXTINFOS") + Counted("V5R15SP0HF0 built on 03-25-2005.22.00") +
           "FE"
           "81"
           "FE"},
  };
  for (const auto& [release, expected] : cases) {
    SpecStream stream;
    EXPECT_EQ(Compose(stream, release, kFeatures), expected);
  }
}

TEST(OlderSpecForm, WritesAPlainObjectWithItsDefaults) {
  SpecStream stream;
  stream.Append(Named("a"));
  EXPECT_EQ(Body(stream, 0, kAnnotations),
            "00"
            "0261"
            "81818181"
            "00"
            "00"
            "EA00000000"
            "81E5"
            "81");
  stream.Append(Named("a"));
  // Release 2 writes two zero bytes before EA where release 0 writes one.
  EXPECT_EQ(Body(stream, 2, kAnnotations),
            "00"
            "0261"
            "81818181"
            "00"
            "0000"
            "EA00000000"
            "81E5"
            "81");
  EXPECT_TRUE(stream.entries.empty());
}

TEST(OlderSpecForm, SpellsANameOnceAndRefersToItsNumber) {
  const std::string longName(49, 'x');
  SpecStream stream;
  // A name of 48 bytes still has its length in one byte, 31 for 48 + 1; at 49 a zero byte and a
  // length of four bytes stand instead, 31000000. The third name is spelled already and becomes
  // the number 37.
  for (const std::string_view name : {longName.substr(1), longName, longName}) {
    SpecEntry& entry = stream.Append({});
    entry.object.kind = 3;
    entry.object.list = std::make_unique<SpecList>();
    entry.object.list->literalType = 1;
    entry.object.name = name;
    entry.object.list->firstLiteralName = "data";
  }
  const std::string end =
      "EA00000000"
      "828182";
  const std::string x48 = BytesToHex(longName.substr(1));
  // The absent second name counts as a text, too.
  EXPECT_EQ(Body(stream, 0, kFeatures),
            "0301"
            "31" +
                x48 + end + Counted("data") + "0200" +
                "0301"
                "0031000000"
                "78" +
                x48 + end +
                "35"
                "36" +
                "0301"
                "37" +
                end +
                "35"
                "36" +
                "818181");
}

}  // namespace
}  // namespace norvlumo
