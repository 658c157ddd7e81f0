/*
 * Checks the bytes of the geometry stream and of the attribute stream release by release.
 * GeometryStream::Around builds the head and the end that enclose the records and takes their
 * WordSum, so the records must be complete before it runs. Lengths are compared with a table, and
 * whole streams go through LoadGeometryContainer and ResolveEntityHeaders to see whether the
 * bodies come back. The attribute tests compare hex text, either as a whole or at the places that
 * their input should change.
 */
#include "norvlumo/part/geometry/geometry_stream.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <functional>
#include <numeric>
#include <set>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/part/geometry/attribute_stream.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "tests/support/release_text.h"

namespace norvlumo {
namespace {

constexpr std::string_view kIdentifier = "F04075B50000052C4163D93300000286";
// The bodies of the three planes. Each lies 38 ids after the one before, and its entities have ids
// from 2 below it to 35 above it, that is 1 to 38, 39 to 76 and 77 to 114.
constexpr std::uint32_t kPlanes[] = {3, 41, 79};

WordSum SumOf(std::span<const std::uint8_t> bytes) {
  WordSum sum;
  sum.Add(bytes);
  return sum;
}

// Readers skip over what they do not know, so that every stream must have exactly the length that its release
// gives it.
struct Lengths {
  int records;  // of the reference planes
  int frame;    // around them
  int attributes;
};
// Each row differs from the one before in at least one length; releases between two rows, such as
// kR13 to kR16, have no row of their own.
constexpr ByRelease<Lengths> kLengths{
    {kR10, {3972, 109, 739}}, {kR11, {3864, 114, 739}}, {kR12, {3864, 126, 739}}, {kR17, {3864, 130, 754}},
    {kR18, {3579, 132, 783}}, {kR20, {2823, 157, 795}}, {kR21, {2187, 158, 811}}, {kR22, {2028, 157, 811}},
    {kR23, {918, 159, 815}},  {kR24, {918, 153, 859}},  {kR25, {918, 177, 859}},  {kR26, {918, 181, 917}},
    {kR27, {918, 188, 917}},  {kR28, {921, 188, 917}},  {kR29, {921, 188, 925}}};

TEST(GeometryStream, ReferencePlanesHaveTheLengthsOfTheirRelease) {
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    const std::vector<std::uint8_t> records = ReferencePlaneGeometry(release);
    // The 99 records are three bodies of 33 entities, and 114 is the highest id of the last plane,
    // 79 + 35.
    const auto [head, end] = GeometryStream{.release = release,
                                            .recordCount = 99,
                                            .lastRecordId = 114,
                                            .identifier = kIdentifier,
                                            .shownBodies = kPlanes}
                                 .Around(SumOf(records));
    const std::vector<GraphicAttributes> planes = ReferencePlaneAttributes();
    EXPECT_EQ(records.size(), kLengths[release].records);
    EXPECT_EQ(head.size() + end.size(), kLengths[release].frame);
    EXPECT_EQ((AttributeStream{release, 0, planes, kPlanes}.Compose().size()), kLengths[release].attributes);
    // The length field follows the first byte and counts neither that byte nor its own four. For
    // kR10 it holds 3972 + 109 - 5 = 4076.
    EXPECT_EQ(LoadNumber<std::uint32_t>(head.data() + 1, ByteOrder::kLittle),
              head.size() + records.size() + end.size() - 5);
  }
}

// The tags of an entity and of all that it is made of.
void CollectTags(std::int32_t entity, const V5ContainerStruct& record, std::set<std::int32_t>& tags) {
  ASSERT_GE(entity, 0);
  if (!tags.insert(GetEntityTag(entity, record)).second) return;
  for (const std::int32_t child : GetEntityChildren(entity, record)) CollectTags(child, record, tags);
}

TEST(GeometryStream, ReferencePlanesReadBackAsThreeBodies) {
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    const std::vector<std::uint8_t> records = ReferencePlaneGeometry(release);
    const auto [head, end] = GeometryStream{.release = release,
                                            .recordCount = 99,
                                            .lastRecordId = 114,
                                            .identifier = kIdentifier,
                                            .shownBodies = kPlanes}
                                 .Around(SumOf(records));
    V5ContainerStruct record;
    ASSERT_NO_THROW(LoadGeometryContainer(ByteBuffer().Raw(head).Raw(records).Raw(end).Take(), record));
    ASSERT_NO_THROW(ResolveEntityHeaders(record));
    EXPECT_EQ(record.release, release);
    EXPECT_EQ(record.entities.size(), 99U);
    ASSERT_EQ(record.bodies.size(), 3U);
    for (std::size_t i = 0; i < 3; ++i) {
      std::set<std::int32_t> tags;
      CollectTags(record.bodies[i], record, tags);
      ASSERT_EQ(tags.size(), 33U);
      EXPECT_EQ(*tags.begin(), kPlanes[i] - 2);
      EXPECT_EQ(*tags.rbegin(), kPlanes[i] + 35);
    }
  }
}

// From V5R25 on. Records come in pieces of any length.
TEST(GeometryStream, HoldsTheSumOfAllThatFollowsIt) {
  const std::vector<std::uint8_t> records{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
  // The second piece starts at byte 3, in the middle of a word, so the sum has to remember where
  // the first piece ended.
  WordSum inPieces = SumOf(std::span(records).first(3));
  inPieces.Add(std::span(records).subspan(3));
  for (const auto& [release, flags] : {std::pair{kR25, 5}, {kR26, 15}, {kR32, 15}}) {
    const auto [head, end] = GeometryStream{.release = release, .identifier = kIdentifier}.Around(inPieces);
    const std::vector<std::uint8_t> stream = ByteBuffer().Raw(head).Raw(records).Raw(end).Take();
    // The sum lies behind the first byte and the length, the version text counted twice with 4
    // more bytes each time, and the flags.
    const std::size_t field = 5 + 2 * (4 + kVersionTexts[release].size()) + flags;
    std::array<std::uint8_t, 8> sum{};
    // Byte i goes into place (i - field) % 8 by exclusive or, starting after the eight bytes of
    // the field itself. Around was given the sum of the records alone, so it has to add the rest
    // of the head and the end.
    for (std::size_t i = field + 8; i < stream.size(); ++i) sum[(i - field) % 8] ^= stream[i];
    EXPECT_TRUE(std::ranges::equal(sum, std::span(stream).subspan(field, 8))) << release;
  }
}

// Up to V5R22 every attribute carries its length in front, later ones all after the data.
TEST(GeometryStream, AxisSystemsFollowTheRecords) {
  const AxisSystemAttribute axis[] = {{{1, 2, 3, 4, 5, 6, 7}, 8, {}}};
  for (const auto& [release, length] : {std::pair{kR15, 216}, {kR16, 222}, {kR22, 219}, {kR23, 211}}) {
    GeometryStream stream{.release = release, .identifier = kIdentifier};
    // The same stream is composed without and with the axis system, so that the difference is the
    // length of that one attribute.
    const std::size_t without = stream.Around({}).end.size();
    stream.axisSystems = axis;
    EXPECT_EQ(stream.Around({}).end.size() - without, length) << release;
  }
}

std::string AttributesAsHex(Release release, std::span<const std::uint32_t> shown) {
  const GraphicAttributes face{.feature = 16, .body = 120, .cells = {{119, 12, true}}};
  return BytesToHex(AttributeStream{release, 0x01020304, {&face, 1}, shown}.Compose());
}

TEST(AttributeStream, TellsTimesAndLabelsAndWhoHoldsACell) {
  // The time 0x01020304 appears as 04030201, lowest byte first, followed by feature 16 as 10000000
  // and body 120 as 78000000.
  const std::string_view scope =
      "020001000000200000000004030201316E090004001000000001"
      "01000200000000000100040078000000";
  const std::string_view node =
      "03000200000020000000010000000000000600020000003132000001"
      "0100030000000100040077000000";
  const std::string_view holder = "0500030000001000000001000400030000000100000002003136";
  ByteBuffer stream;
  stream.Hex("0A000100000000").U32(1).Hex(scope).U32(1).Hex(node).U32(0).U32(1).Hex(holder).U16(0);
  EXPECT_EQ(AttributesAsHex(kR11, {}), BytesToHex(stream.Bytes()));
}

TEST(AttributeStream, TellsTheIdsOfScopes) {
  const std::vector<GraphicAttributes> features{
      {.feature = 16, .body = 120, .cells = {{119, 12, true}, {118, 13}}},
      {.feature = 17, .body = 130, .cells = {{129, 2}}},
      {.feature = 18, .body = 140, .cells = {}}};
  for (const Release release : {kR11, kR18, kR24, kR32}) {
    const AttributeStream stream{.release = release, .features = features};
    const std::string written = BytesToHex(stream.Compose());
    for (const auto& [feature, scope] : stream.Scopes()) {
      const std::string record = "0200" + BytesToHex(ByteBuffer().U32(scope).Bytes());
      const std::size_t end = written.find("000400" + BytesToHex(ByteBuffer().U32(feature).Bytes()));
      // The scope's record starts with 0200 and its id, 12 digits in all. Another 24 digits, or 12
      // bytes, lie between them and the 000400 in front of the feature.
      EXPECT_EQ(written.rfind(record, end), end - record.size() - 24) << release << ' ' << feature;
    }
  }
}

// Once for the body, and once for its cell.
TEST(AttributeStream, TellsWhatIsShown) {
  // Only body 120 makes the difference, as 3 is in both lists.
  const std::uint32_t shown[] = {3, 120}, others[] = {3};
  for (const auto& [release, flags] : {std::pair{kR11, 0}, {kR12, 2}, {kR32, 2}}) {
    const std::string one = AttributesAsHex(release, shown), other = AttributesAsHex(release, others);
    ASSERT_EQ(one.size(), other.size());
    // Counts the digits that differ. The equal lengths asserted above keep it from reading past
    // the end of other.
    EXPECT_EQ(std::inner_product(one.begin(), one.end(), other.begin(), 0, std::plus(), std::not_equal_to()),
              flags)
        << release;
  }
}

}  // namespace
}  // namespace norvlumo
