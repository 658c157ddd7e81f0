/*
 * Builds geometry streams byte by byte in memory, loads them and checks the table that comes out.
 * Geometry writes the head, the record area and the model block in the form that a release uses,
 * and a test may add an attribute section as the tail. LoadGeometryContainer fills a
 * V5ContainerStruct from these bytes; the tests of the entity table then resolve the headers,
 * which links children and references, and one goes on to decode the records. The order matters,
 * as each step works on what the one before left in the same record.
 */
#include "norvlumo/reader/brep/geometry_container.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/tag_positions.h"
#include "norvlumo/reader/core/container/geometry_release.h"

namespace {

using namespace norvlumo;
using ::testing::ElementsAre;
using Bytes = std::vector<std::uint8_t>;

// A masked compact integer below 128, and a compact one from -64 to 63.
std::uint8_t Masked(int value) { return static_cast<std::uint8_t>(0x80 | value); }
// The low bit is set in both cases, and the bit above it marks a negative value, whose complement
// is stored. So 1 becomes 5, -1 becomes 3 and -4 becomes 15; 63 and -64 give 253 and 255, the last
// that fit a byte.
std::uint8_t Compact(int value) {
  return static_cast<std::uint8_t>(value < 0 ? (~value << 2) | 3 : value << 2 | 1);
}

struct Record {
  std::int16_t type;  // for late releases its number
  std::uint32_t tag;
  Bytes data;
  // Written from kR20 on. A form from 165 to 170 gets a length of four bytes and others one byte,
  // so data of more than 255 bytes needs such a form.
  std::uint8_t form = 20;
};

// A geometry stream in the form of a release.
class Geometry {
public:
  // From kR22 on, what follows the head is little-endian even in a big-endian stream, hence the
  // two orders.
  Geometry(Release release, ByteOrder order)
      : release_(release), order_(order), stored_(release >= kR22 ? ByteOrder::kLittle : order) {}

  // Reaches the stream from kR20 on; earlier forms have no place for it.
  Geometry& Flags(std::uint16_t flags) {
    flags_ = flags;
    return *this;
  }
  // After the model block.
  Geometry& Tail(Bytes tail) {
    tail_ = std::move(tail);
    return *this;
  }

  // A count of -1 writes the true number of records; another value lets the stream promise more
  // than it holds. Either must stay below 128 to fit Masked. Build leaves the object as it is, so
  // one Geometry can build several streams.
  Bytes Build(const std::vector<Record>& records, int count = -1) const {
    // The table begins with release -1, so the number is moved up by one.
    const std::string tag(kReleaseTags[Number(release_) + 1]);
    ByteBuffer stream(order_);
    // The zero holds the place of the total size, at offset 1 behind the byte-order byte, until
    // the stream is complete.
    stream.U8(order_ == ByteOrder::kLittle).U32(0).U32(static_cast<std::uint32_t>(tag.size())).Text(tag);
    if (release_ >= kR18 && release_ < kR20) stream.U16(0);
    if (release_ >= kR20) {
      stream.U32(3).Text("xyz");
      stream.SetOrder(stored_);
      stream.U16(flags_);
      if (release_ >= kR22) stream.U16(0);
      // Bytes(n) in parentheses is n zero bytes; in braces it would be a single byte of value n.
      if (release_ >= kR23) stream.Raw(Bytes(release_ >= kR26 ? 19 : release_ == kR25 ? 9 : 1)).U32(1 + 2);
    }
    stream.U8(Masked(count < 0 ? static_cast<int>(records.size()) : count));
    if (release_ >= kR23) stream.Raw(Bytes(2));
    if (release_ >= kR12) stream.U8(Masked(2)).U8(Masked(7)).U8(Masked(8));
    if (release_ >= kR27) stream.U8(0);
    stream.Raw(Bytes(release_ < kR20 ? 7 : 5));

    const Bytes area = Records(records);
    ByteBuffer model(stored_);
    // 0x80 is a masked zero, so this is a run of zeros: five from kR17 to kR20, otherwise one.
    model.U8(Masked(1)).U8(Masked(5)).Raw(Bytes(release_ >= kR17 && release_ < kR21 ? 5 : 1, 0x80));
    if (release_ < kR20 || release_ == kR21) {
      model.U32(0);
    } else {
      // In kR20 this byte depends on the flag of value 2, while kR22 and later have it whatever
      // the flags are. Flags(5) leaves that flag clear, so the kR20 streams of ReadsEveryForm go
      // without the byte.
      if (release_ != kR20 || (flags_ & 2) != 0) model.U8(16);
      model.U32(0);
    }
    // The values differ, so a reader that is one double off is noticed: the third is expected as
    // the resolution and the fourth as the extent.
    model.F64(1).F64(2).F64(3).F64(4);
    // The lengths stand in the opposite order to their blocks: that of the model comes first,
    // although the area is written before it. The tail is in neither length, only in the total
    // size.
    stream.U32(static_cast<std::uint32_t>(model.Size())).U32(static_cast<std::uint32_t>(area.size()));
    stream.Raw(area).Raw(model.Bytes()).Raw(tail_);
    // The size belongs to the head and needs the order of the head again, which from kR22 on may
    // differ from that of the blocks. The 5 takes off the byte-order byte and the size field
    // itself.
    stream.SetOrder(order_);
    stream.Patch(1, static_cast<std::uint32_t>(stream.Size() - 5));
    return stream.Take();
  }

private:
  Bytes Records(const std::vector<Record>& records) const {
    ByteBuffer area(stored_);
    std::uint32_t lastTag = 0;
    for (const Record& record : records) {
      const auto length = static_cast<std::uint32_t>(record.data.size());
      if (release_ < kR20) {
        // Length and tag take four bytes each right before the data, so the length starts eight
        // bytes ahead of it. The test with a cut record counts on this distance.
        area.Raw(Bytes{0, 0, 1}).Number(record.type).U32(length).U32(record.tag);
      } else {
        area.U8(record.form).U8(0x0B).U8(static_cast<std::uint8_t>(record.type));
        if (record.form >= 165 && record.form <= 170) {
          area.U32(length);
        } else {
          area.U8(static_cast<std::uint8_t>(length));
        }
        if (release_ == kR20) {
          area.U32(record.tag);
        } else {
          // The unsigned difference is turned into a signed one, so tags may also go down: 7, 3, 9
          // is written as 7, -4, 6. Each distance must lie from -64 to 63.
          area.U8(Compact(static_cast<int>(record.tag - lastTag)));
        }
        area.U16(0);  // the flags tell of it
      }
      lastTag = record.tag;
      area.Raw(record.data);
    }
    return area.Take();
  }

  Release release_;
  ByteOrder order_;
  ByteOrder stored_;
  std::uint16_t flags_ = 0;
  Bytes tail_;
};

// Keeps the order of the table, which lets a test see that the entities were sorted.
std::vector<std::uint32_t> Tags(const V5ContainerStruct& record) {
  std::vector<std::uint32_t> tags;
  for (const EntityRecord& entity : record.entities) tags.push_back(entity.tag);
  return tags;
}

TEST(GeometryContainer, TellsItsReleaseByTheLatestTag) {
  EXPECT_EQ(FindReleaseTag("  V5R18-000:062007"), kR18);
  EXPECT_EQ(FindReleaseTag("V5R8"), kR8);
  // Of the two releases in one text, the 9 must win over the 7.
  EXPECT_EQ(FindReleaseTag("CXR7 V5R9"), kR9);
  EXPECT_EQ(FindReleaseTag("2021Fall@x"), kR32);
  EXPECT_EQ(FindReleaseTag("V4"), kUnknownRelease);
  EXPECT_EQ(FindReleaseTag("V2R0"), Release{-1});
  for (const Release release : kWrittenReleases) {
    EXPECT_EQ(FindReleaseTag(kVersionTexts[release]), release);
  }
}

TEST(GeometryContainer, ReadsEveryForm) {
  for (const ByteOrder order : {ByteOrder::kLittle, ByteOrder::kBig}) {
    for (Release release = kR6; release <= kR32; release = Release{Number(release) + 1}) {
      // Late streams number their types differently: the 2 written here must come out as the same
      // type 10 that an early stream states directly.
      const bool isLate = release >= kR20;
      V5ContainerStruct record;
      // A point and two bodies, out of order.
      const std::vector<Record> records = {{static_cast<std::int16_t>(isLate ? 91 : 500), 7, Bytes(300), 166},
                                           {static_cast<std::int16_t>(isLate ? 2 : 10), 3, {1, 2}},
                                           {static_cast<std::int16_t>(isLate ? 91 : 500), 9, {}}};
      ASSERT_NO_THROW(LoadGeometryContainer(Geometry(release, order).Flags(5).Build(records), record))
          << Number(release);
      EXPECT_EQ(record.release, release);
      EXPECT_EQ(record.formatFlags, isLate ? 5 : 0);
      EXPECT_THAT(Tags(record), ElementsAre(3, 7, 9)) << Number(release);
      // These are indexes into the sorted table, not tags: the bodies with the tags 7 and 9 come
      // second and third.
      EXPECT_THAT(record.bodies, ElementsAre(1, 2));
      EXPECT_EQ(record.entities[0].type, 10);
      EXPECT_THAT(record.entities[0].raw, ElementsAre(1, 2));
      // The offset leads to the first data byte of the record within the geometry, so one further
      // on lies the 2 of {1, 2}.
      EXPECT_EQ(record.geometry[GetRecordOffset(record.entities[0], record) + 1], 2);
      EXPECT_EQ(record.modelResolution, 3);
      EXPECT_EQ(record.modelExtent, 4);
      EXPECT_EQ(record.numberList.size(), release >= kR12 ? 2u : 0u);
    }
  }
}

TEST(GeometryContainer, LoadsOnlyWhatIsWanted) {
  const Bytes stream = Geometry(kR18, ByteOrder::kLittle).Build({{10, 3, {}}, {10, 4, {}}});
  V5ContainerStruct record;
  record.options.loadGeometry = 0;
  EXPECT_NO_THROW(LoadGeometryContainer(stream, record));
  EXPECT_TRUE(record.entities.empty());
  // A drawing gets its geometry although loadGeometry is still 0.
  record.drawing = true;
  EXPECT_NO_THROW(LoadGeometryContainer(stream, record));
  EXPECT_EQ(record.entities.size(), 2u);
  // This record already holds two entities, and an empty stream passes without an exception. Into
  // a fresh record it must throw, as the loop below expects for length 0.
  EXPECT_NO_THROW(LoadGeometryContainer({}, record));
  V5ContainerStruct early;
  // A release before kR6 is passed over: no exception, and no entities either.
  EXPECT_NO_THROW(
      LoadGeometryContainer(Geometry(Release{5}, ByteOrder::kLittle).Build({{10, 3, {}}}), early));
  EXPECT_TRUE(early.entities.empty());
  // The count may promise more than the area holds.
  V5ContainerStruct few;
  EXPECT_NO_THROW(LoadGeometryContainer(Geometry(kR18, ByteOrder::kLittle).Build({{10, 3, {}}}, 100), few));
  EXPECT_EQ(few.entities.size(), 1u);
  // Cuts the stream at each length up to two bytes short of its end and expects an exception, with
  // a fresh record each time so that nothing carries over.
  for (std::size_t length = 0; length + 1 < stream.size(); ++length) {
    V5ContainerStruct cut;
    EXPECT_THROW(LoadGeometryContainer({stream.begin(), stream.begin() + length}, cut), CKvException)
        << length;
  }
}

// One axis system with a body 4 and one whose body does not exist, as an attribute section.
Bytes AxisSystems(Release release, std::uint16_t type = 703) {
  const bool isLate = release >= kR23;
  ByteBuffer section;
  section.Raw(Bytes(4)).U16(700).U16(179).U32(0).U8(Masked(1));
  // The length covers the two names with their own lengths and the number after them: 4 + 10 + 4 +
  // 25 = 43, plus one byte for the compact number or four for the plain one, which gives 44 or 47.
  section.U32(1).U16(701).U16(179).U32(isLate ? 44 : 47).U32(10).Text("CATCGMBODY");
  section.U32(25).Text("CATCGMCoordSystemBodyAttr");
  isLate ? section.U8(Compact(1)) : section.U32(1);
  section.Raw(Bytes(4)).U16(702).U16(179).U32(0).U8(Masked(2)).U32(2);
  ByteBuffer bodies, sizes;
  for (const std::uint8_t body : {Masked(4), Masked(6)}) {
    ByteBuffer data;
    data.U8(Masked(1)).Raw(Bytes(isLate ? 0 : 4)).U8(Masked(1)).U8(body);
    data.U8(Masked(2)).U8(Masked(7)).U8(Masked(8)).Raw(Bytes(isLate ? 0 : 4));  // the tags of its cells
    for (int i = 1; i <= 12; ++i) data.F64(i);
    // Six single bytes and twelve doubles make 102, and the two gaps of the early form raise that
    // to 110, so the size fits the single byte it gets in the list of sizes.
    const auto size = static_cast<std::uint32_t>(data.Size());
    // Only the early form puts a head before each body, so the type argument has no effect from
    // kR23 on.
    if (!isLate) bodies.U32(body == Masked(4) ? 1 : 2).U16(type).U16(179).U32(size);
    bodies.Raw(data.Bytes());
    sizes.U8(2).U8(static_cast<std::uint8_t>(size)).U8(89).U8(193);
  }
  if (isLate) section.U32(static_cast<std::uint32_t>(bodies.Size()));
  section.Raw(bodies.Bytes());
  // The late form keeps the sizes apart, behind the bodies. Eight is the length of that list, four
  // bytes for each of the two.
  if (isLate) section.U32(8).Raw(sizes.Bytes());
  return section.Take();
}

TEST(GeometryContainer, AppendsAxisSystemsWithTheirBodies) {
  // These releases lie on both sides of the changes at kR20, kR22 and kR23.
  for (const Release release : {kR18, kR20, kR22, kR23, kR32}) {
    V5ContainerStruct record;
    const std::int16_t body = release < kR20 ? 500 : 91;
    const Geometry geometry = Geometry(release, ByteOrder::kLittle).Tail(AxisSystems(release));
    ASSERT_NO_THROW(LoadGeometryContainer(geometry.Build({{body, 4, {}}, {body, 5, {}}}), record))
        << Number(release);
    // The kept axis system becomes an entity of its own with the tag 6, one above the highest tag
    // in the stream. The one that names a body 6 is dropped and must not take the new entity for
    // its body.
    EXPECT_THAT(Tags(record), ElementsAre(4, 5, 6)) << Number(release);
    EXPECT_EQ(GetAppendedEntityCount(record), 1);
    const std::int32_t axisSystem = GetAppendedEntityIndex(0, record);
    EXPECT_EQ(GetAppendedEntityIndex(1, record), kNotFound);
    EXPECT_EQ(GetEntityChildTagOfType500(axisSystem, record), 4);
    EXPECT_EQ(GetEntityChildTagOfType500(0, record), -1);
    // The body that an axis system names is marked as well, though it came from the stream like
    // the others.
    EXPECT_TRUE(record.entities[0].appendedBody);
    EXPECT_EQ(GetAxisSystemOrigin(axisSystem, record), (Coordinates{1, 2, 3})) << Number(release);
    EXPECT_EQ(GetAxisSystemDirection1(axisSystem, record), (Coordinates{4, 5, 6}));
    EXPECT_EQ(GetAxisSystemDirection2(axisSystem, record), (Coordinates{7, 8, 9}));
    EXPECT_EQ(GetAxisSystemDirection3(axisSystem, record), (Coordinates{10, 11, 12}));
    EXPECT_EQ(GetAxisSystemOrigin(0, record), std::nullopt);
  }
}

TEST(GeometryContainer, AnAxisSystemThatCallsItselfABodyIsNone) {
  V5ContainerStruct record;
  const Geometry geometry = Geometry(kR18, ByteOrder::kLittle).Tail(AxisSystems(kR18, 500));
  ASSERT_NO_THROW(LoadGeometryContainer(geometry.Build({{500, 4, {}}}), record));
  ASSERT_EQ(GetEntityTypeCode(1, record), 500);
  // The entity has the type of a body but the data of an axis system, so asking for its points
  // must give nothing instead of reading the doubles as points.
  EXPECT_TRUE(GetBodyPoints(1, record).empty());
}

TEST(GeometryContainer, KeepsTheAttributesOfCloudCells) {
  ByteBuffer section;
  section.Raw(Bytes(4)).U16(700).U16(179).U32(0).U8(Masked(2));
  for (const auto& [first, second] : {std::pair<std::string_view, std::string_view>("Other", "Other"),
                                      {"CATCldCellAttributesId", "CATCldCellAttributes"}}) {
    section.Raw(Bytes(8)).U32(100);
    for (const auto name : {first, second}) section.U32(static_cast<std::uint32_t>(name.size())).Text(name);
    section.U32(0);
  }
  // Of another domain, cut, of no domain, and sound: for the cells 4 and 5, with the member 9.
  const Bytes sound = {Masked(2), Masked(2), Masked(4), Masked(5), Masked(1), Masked(9), 0x77};
  // The length is the sum of the four records written next: 7 + 3 + 1 + 7 = 18.
  section.Raw(Bytes(12)).U8(Masked(0)).U32(4).U32(7 + 3 + 1 + 7);
  section.U8(Masked(1))
      .Raw(std::span(sound).subspan(1))
      .Raw(std::span(sound).first(3))
      .U8(Masked(0))
      .Raw(sound)
      .U32(0);
  // One entry of five bytes for each record. The size is shifted up by one with the low bit set,
  // so 7 is written as 15.
  for (const int size : {7, 3, 1, 7}) section.U8(static_cast<std::uint8_t>(size << 1 | 1)).U8(1).U8(4).U16(0);

  V5ContainerStruct record;
  const Geometry geometry = Geometry(kR28, ByteOrder::kLittle).Tail(section.Take());
  ASSERT_NO_THROW(LoadGeometryContainer(geometry.Build({{73, 4, {}}}), record));
  EXPECT_THAT(record.clouds, ElementsAre(0));
  const CellAttributeRecord* found =
      FindCellAttribute(5, "CATCldCellAttributesId", "CATCldCellAttributes", record);
  ASSERT_NE(found, nullptr);
  // Of the four records only the sound one is kept; the others are left out without an exception.
  EXPECT_EQ(record.cellAttributes->attributes.size(), 1u);
  // The class is the position of the pair of names in the list above, counted from 1.
  EXPECT_EQ(found->attributeClass, 2);
  EXPECT_EQ(found->record.tag, 4u);
  EXPECT_THAT(found->members, ElementsAre(9));
  // The header ends after class, count, two cells, count and member, six bytes in all, so the next
  // byte is the 0x77.
  EXPECT_EQ(found->record.raw[found->record.headerLength], 0x77);
  // The 9 is a member of the attribute and not one of its cells, so it finds nothing.
  EXPECT_EQ(FindCellAttribute(9, "CATCldCellAttributesId", "CATCldCellAttributes", record), nullptr);
  EXPECT_EQ(FindCellAttribute(5, "Other", "Other", record), nullptr);

  // They lie in their stream, and go with it where a second one replaces a stream without records.
  V5ContainerStruct twice;
  ASSERT_NO_THROW(LoadGeometryContainer(geometry.Build({}, 1), twice));
  ASSERT_NE(twice.cellAttributes, nullptr);
  ASSERT_NO_THROW(LoadGeometryContainer(Geometry(kR28, ByteOrder::kLittle).Build({{73, 4, {}}}), twice));
  EXPECT_EQ(twice.cellAttributes, nullptr);
}

TEST(GeometryContainer, ARecordThatIsCutLeavesNoAxisSystems) {
  // The 0x55 marks the data of the last record. Its length is raised to 2 while one byte is left
  // in the area, so reading it runs past the end.
  Bytes stream = Geometry(kR18, ByteOrder::kLittle).Build({{10, 3, {}}, {10, 4, {0x55}}});
  *(std::ranges::find(stream, 0x55) - 8) = 2;  // its length
  V5ContainerStruct record;
  EXPECT_THROW(LoadGeometryContainer(stream, record), CKvException);
  // The record before the cut one stays in the table after the exception.
  EXPECT_EQ(record.entities.size(), 1u);
  EXPECT_EQ(GetAppendedEntityCount(record), 0);
}

class EntityTable : public ::testing::Test {
protected:
  void Load(Release release, const std::vector<Record>& records, std::uint16_t flags = 0) {
    ASSERT_NO_THROW(
        LoadGeometryContainer(Geometry(release, ByteOrder::kLittle).Flags(flags).Build(records), record_));
  }
  // Shared by the steps of one test; it is emptied before a second Load so that nothing of the
  // first stream remains.
  V5ContainerStruct record_;
};

TEST_F(EntityTable, LinksChildrenByTag) {
  // Groups of an early release, and of a late one, which stores distances and no leading byte.
  Load(kR18,
       {{10, 3, {0}}, {524, 4, {0, Masked(3)}}, {520, 5, {Masked(3), Masked(4), Masked(9), Masked(3)}}});
  ASSERT_NO_THROW(ResolveEntityHeaders(record_));
  // Children are indexes. The tags 4, 9 and 3 become 1 and 0, because no entity has the tag 9 and
  // it is dropped.
  EXPECT_THAT(GetEntityChildren(2, record_), ElementsAre(1, 0));
  EXPECT_THAT(GetEntityReferences(0, record_), ElementsAre(1, 2));
  // The count and three tags are all part of the header, also the tag that led to no child.
  EXPECT_EQ(record_.entities[2].headerLength, 4u);
  EXPECT_EQ(GetEntityChildId(2, 2, record_), kNotFound);
  EXPECT_EQ(GetEntityChildIdAt(record_, 2, 2), -1);
  EXPECT_EQ(GetEntityReferenceIdAt(record_, 0, 1), 2);
  // A negative index comes back unchanged, while one past the end gives kNotFound.
  EXPECT_EQ(GetEntityTag(-5, record_), -5);
  EXPECT_EQ(GetEntityTag(3, record_), kNotFound);
  EXPECT_EQ(ClassifyEntityChildren(2, record_), 5);
  EXPECT_EQ(ClassifyEntityChildren(1, record_), kNotFound);

  record_ = {};
  Load(kR28, {{2, 3, {}}, {100, 4, {Compact(1)}}, {97, 5, {Masked(1), Compact(1)}}});
  ASSERT_NO_THROW(ResolveEntityHeaders(record_));
  // A distance is taken off the entity's own tag: 4 - 1 = 3, which is the tag of entity 0.
  EXPECT_THAT(GetEntityChildren(1, record_), ElementsAre(0));
  EXPECT_EQ(ClassifyEntityChildren(2, record_), 1);
}

TEST(TagPositions, AreThoseOfTagsThatLieTogetherAndDoNotRepeat) {
  const auto recordsOf = [](const std::vector<std::uint32_t>& tags) {
    std::vector<EntityRecord> records(tags.size());
    for (std::size_t i = 0; i < tags.size(); ++i) records[i].tag = tags[i];
    return records;
  };
  const std::vector<std::uint32_t> tags{60, 66, 67, 123, 124, 300, 4'294'967'295};
  // Leaves out the last tag, which is so far from the rest that the table with it is not usable,
  // as checked below.
  const TagPositions positions(recordsOf({tags.begin(), tags.end() - 1}));
  ASSERT_TRUE(positions.IsUsable());
  for (std::uint32_t tag = 0; tag < 500; ++tag) {
    const auto found = std::ranges::find(tags, tag);
    EXPECT_EQ(positions.Find(tag), found == tags.end() ? kNotFound : found - tags.begin()) << tag;
  }
  EXPECT_EQ(positions.Find(UINT32_MAX), kNotFound);
  EXPECT_FALSE(TagPositions(recordsOf(tags)).IsUsable());
  // With a repeated tag there is no single position to give, so the table must decline.
  EXPECT_FALSE(TagPositions(recordsOf({1, 2, 2})).IsUsable());
  EXPECT_FALSE(TagPositions({}).IsUsable());
}

TEST_F(EntityTable, ResolvesHeadersOnce) {
  // A face has five children, however few records there are.
  Load(kR18,
       {{10, 3, {0}}, {511, 4, {0, Masked(3), Masked(3), Masked(9), Masked(9), Masked(3), 0, Masked(4)}}});
  for (int pass = 0; pass < 2; ++pass) {
    ASSERT_NO_THROW(ResolveEntityHeaders(record_));
    // The tags are 3, 3, 9, 9, 3; both 9s lead nowhere and repeated children stay. The second pass
    // must not add them again.
    EXPECT_THAT(GetEntityChildren(1, record_), ElementsAre(0, 0, 0));
    EXPECT_THAT(GetEntityReferences(0, record_), ElementsAre(1, 1, 1));
    // One leading byte and five tags. The two bytes after them are data and must not be read as
    // children.
    EXPECT_EQ(record_.entities[1].headerLength, 6u);
  }
}

TEST_F(EntityTable, RefusesCutHeaders) {
  // The count promises two tags and only one follows.
  Load(kR18, {{10, 3, {0}}, {520, 4, {Masked(2), Masked(3)}}});
  EXPECT_THROW(ResolveEntityHeaders(record_), CKvException);
  record_ = {};
  Load(kR18, {{520, 4, {Masked(100)}}});
  EXPECT_THROW(ResolveEntityHeaders(record_), CKvException);
}

TEST_F(EntityTable, TellsHelicesFromSpirals) {
  // 105 with the data of a helix, 105 with a point, 105 alone, and helix data on its own.
  Load(kR21, {{72, 1, {}},
              {2, 2, {}},
              {19, 3, {Masked(1), Compact(2)}},
              {19, 4, {Masked(1), Compact(2)}},
              {19, 5, {Masked(0)}}});
  ASSERT_NO_THROW(ResolveEntityHeaders(record_));
  // Records 2 and 3 hold the same bytes. The distance 2 leads the first to tag 1 and the second to
  // tag 2, so the type of the child decides between 106 and 105.
  EXPECT_EQ(record_.entities[2].type, 106);
  EXPECT_EQ(record_.entities[3].type, 105);
  EXPECT_EQ(record_.entities[4].type, 106);
}

TEST_F(EntityTable, FindsTheChildrenOfFacesByDistances) {
  // Child 3 of the face tells where child 0 is.
  Load(kR21,
       {{2, 1, {}},
        {2, 2, {}},
        {2, 3, {}},
        {2, 4, {}},
        {100, 6, {Compact(5), Compact(0)}},
        {94, 9, {Compact(7), Compact(6), Compact(3), Compact(5)}}},
       0x200);
  // Set before the headers are resolved, so entity 4 is treated as type 10 there.
  record_.entities[4].type = 10;
  ASSERT_NO_THROW(ResolveEntityHeaders(record_));
  // The four distances give the children 1 to 4: 9 - 7 = 2, 9 - 6 = 3, 9 - 3 = 6 and 9 - 5 = 4,
  // which lie at the indexes 1, 2, 4 and 3. Child 0 is not among the stored distances.
  EXPECT_THAT(GetEntityChildren(5, record_), ElementsAre(4, 1, 2, 4, 3));
  EXPECT_EQ(record_.entities[5].headerLength, 0u);
}

TEST_F(EntityTable, DecodesBodies) {
  ByteBuffer points;
  points.U8(Masked(0)).U32(77).U8(1);
  for (int i = 0; i < 6; ++i) points.F32(static_cast<float>(i));
  ByteBuffer none;
  none.U8(Masked(0)).U32(78).U8(0x80);
  Load(kR18, {{500, 1, points.Take()}, {500, 2, none.Take()}, {13, 3, {Masked(0)}}});
  ASSERT_NO_THROW(ResolveEntityHeaders(record_));
  // Needs the header lengths that the step before has found.
  ASSERT_NO_THROW(DecodeAllEntityRecords(record_));
  EXPECT_EQ(GetBodyPointCount(0, record_), 1);
  EXPECT_EQ(GetBodyPoints(0, record_)[0][5], 5);
  // The count byte 0x80 is read as signed, so it gives -128, and a negative count means no points.
  EXPECT_EQ(GetBodyPointCount(1, record_), -128);
  EXPECT_TRUE(GetBodyPoints(1, record_).empty());
  EXPECT_EQ(GetBodyPointCount(2, record_), 0);
  EXPECT_EQ(GetContainerBodyEntity(1, record_), 1);
  EXPECT_EQ(GetContainerBodyEntity(2, record_), kNotFound);
}

}  // namespace
