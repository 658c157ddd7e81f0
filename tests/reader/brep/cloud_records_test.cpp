// Clouds from records made by hand: what our writer never stores, and what is damaged.
#include <gmock/gmock.h>

#include "norvlumo/reader.h"
#include "norvlumo/reader/core/base/kv_callback.h"
#include "tests/support/made_table.h"

namespace norvlumo::testing {
namespace {

using ::testing::Each;
using ::testing::ElementsAre;
using ::testing::Optional;

// Puts cloud records together byte by byte, decodes them and checks what the cloud classes tell,
// for four releases in both byte orders. A test adds its records to table_ first; Body then adds
// the body record, decodes everything, registers the fixture as the visitor factory and keeps the
// result in body_. Only does the same for a single member and returns it with its own type. Loads
// works apart from this, on a table of its own. During a walk each visitor writes to the shared
// entered_, which so holds the ids in the order of entry.
class MadeClouds : public ::testing::TestWithParam<std::tuple<Release, ByteOrder>>, public CKvVisitorFactory {
protected:
  // Notes the records that are entered.
  struct Visitor : CKvEntityVisitor {
    explicit Visitor(std::vector<std::int32_t>& records) : entered(records) {}
    // push_back returns nothing, so the comma operator supplies the 1.
    std::int32_t Enter() override { return entered.push_back(GetEntity()->GetId()), 1; }
    std::int32_t Leave() override { return 1; }
    std::vector<std::int32_t>& entered;
  };
  std::unique_ptr<CKvEntityVisitor> CreateVisitor(std::int32_t) override {
    return std::make_unique<Visitor>(entered_);
  }

  Payload Bytes() const { return table_.Bytes(); }
  // Builds a table of the same release and byte order with this one record, then narrows its view
  // of the bytes to the first size. The size must not exceed that of the whole record.
  bool Loads(std::int32_t type, const Payload& payload, std::size_t size) const {
    MadeTable table(table_.record.release, table_.record.order);
    table.Add(type, payload);
    table.record.entities[0].raw = table.record.entities[0].raw.first(size);
    return table.Decode();
  }

  // The points (1, 2, 3), (4, 5, 6) and (7, 8, 9).
  Payload PointSet() const { return Bytes().Ints({3, 1, 2, 3, 3}).Run(1, 9).Run(0, 6); }
  Payload Scan() const { return Bytes().Bytes({0, 0, 0, 0}).Ints({1, 1}).Bytes({1}); }
  std::int32_t AddSet(std::vector<std::int32_t> members) {
    // The point set is the first link of the record and the members follow it.
    members.insert(members.begin(), points_);
    return table_.Add(405, Bytes().Bytes({0}), members);
  }
  // Decodes the table.
  const CKvCloudBody& Body(std::vector<std::int32_t> members) {
    // The first link is the point set and does not count as a member, so GetMember(0) gives the
    // first of the ids passed in.
    members.insert(members.begin(), points_);
    const std::int32_t body = table_.Add(400, Bytes().Run(0, 7), members);
    // Throws, because the fatal assertions of GoogleTest work only in functions that return void.
    if (!table_.Decode()) throw std::runtime_error("not decoded");
    table_.SetVisitorFactory(this);
    // The reference is valid until the next call, which replaces the body.
    return body_.emplace(body, &table_, nullptr);
  }
  template <typename Member>
  std::unique_ptr<Member> Only(std::int32_t type, const Payload& payload) {
    const CKvCloudBody& body = Body({table_.Add(type, payload, {points_})});
    // Ownership moves from the pointer to the base over to one of the asked type. A member of
    // another type makes the cast throw and so fails the test.
    return std::unique_ptr<Member>(&dynamic_cast<Member&>(*body.GetMember(0).release()));
  }

  // Must stay ahead of points_, whose initializer already adds a record to it, and of body_, which
  // points to it and has to be destroyed first.
  MadeTable table_{std::get<0>(GetParam()), std::get<1>(GetParam())};
  const std::int32_t points_ = table_.Add(421, PointSet());
  std::vector<std::int32_t> entered_;
  std::optional<CKvCloudBody> body_;
};
INSTANTIATE_TEST_SUITE_P(Releases, MadeClouds,
                         ::testing::Combine(::testing::Values(kR19, kR20, kR21, kR22),
                                            ::testing::Values(ByteOrder::kLittle, ByteOrder::kBig)));

TEST_P(MadeClouds, ACutRecordFailsTheLoad) {
  const std::pair<std::int32_t, Payload> records[] = {
      {400, Bytes().Run(0, 7)},
      {401,
       Bytes().Bytes({0}).Ints({1, 1}).Bytes({0x68, 1, 2, 3, 4, 5}).Plain<std::int32_t>({1}).Bytes({'a'})},
      {402, Bytes().Bytes({0, 0, 0, 1}).Run(0, 9).Ints({1, 1}).Bytes({1})},
      {403, Bytes().Bytes({0, 1}).Run(0, 12).Ints({1, 1, 1}).Bytes({1})},
      {404, Bytes().Bytes({0, 1, 1, 1, 0}).Ints({1, 1}).Bytes({5}).Ints({1, 1, 1, 1, 0, 0, 0})},
      {405, Bytes().Bytes({0})},
      {406, Bytes().Bytes({0})},
      {420, Bytes().Ints({1, 1, 1}).Plain<float>({1, 2, 3}).Run(0, 6)},
      {421, PointSet()},
  };
  for (const auto& [type, payload] : records) {
    const std::size_t whole = payload.Stored().size();
    // The whole size is tried as well. It shows that the payload is sound, so that the shorter
    // ones fail for the cut alone.
    for (std::size_t size = 0; size <= whole; ++size) {
      EXPECT_EQ(Loads(type, payload, size), size == whole) << "type " << type << " cut at " << size;
    }
  }
}

TEST_P(MadeClouds, ACountBeyondTheBytesFailsTheLoad) {
  // 1000 is a plausible count that the padding below still cannot hold. INT32_MAX is there for the
  // arithmetic: multiplied by the size of an entry, it no longer fits 32 bits.
  for (const std::int32_t count : {-1, INT32_MIN, 1000, INT32_MAX}) {
    std::pair<std::int32_t, Payload> records[] = {
        {401, Bytes().Bytes({0}).Ints({count})},
        {401, Bytes().Bytes({0}).Ints({1, 1}).Bytes({0x40}).Plain<std::int32_t>({count})},  // of a name
        {402, Bytes().Bytes({0, 0, 0, 0}).Ints({count})},
        {403, Bytes().Bytes({0, 0}).Ints({1, count})},
        {404, Bytes().Bytes({0, 1, 1, 1, 0}).Ints({count})},
        {404, Bytes().Bytes({0, 1, 1, 1, 0}).Ints({0, count})},
        {420, Bytes().Ints({count})},
        {421, Bytes().Ints({count})},
    };
    for (auto& [type, payload] : records) {
      // Leaves plenty of bytes after the count, so that the load fails for the count and not
      // because the record ends right behind it.
      payload.Bytes(std::vector<std::uint8_t>(500));
      EXPECT_FALSE(Loads(type, payload, payload.Stored().size())) << "type " << type << " count " << count;
    }
  }
}

TEST_P(MadeClouds, EntriesHaveExtrasAndMayMissTheirPoints) {
  Payload entries = Bytes().Bytes({0}).Ints({4});
  // The bits of 0x68 are 0x08, 0x20 and 0x40, for a color of four bytes, a symbol of one byte and
  // a name with its length in front: 1 to 4, then 5, then "ab". The 2 before them is the point,
  // counted from 1, hence (4, 5, 6).
  entries.Ints({2}).Bytes({0x68, 1, 2, 3, 4, 5}).Plain<std::int32_t>({2}).Bytes({'a', 'b'});
  // Three entries follow: point 4 of a set of three, point 3, and a negative one. The first two
  // have the flag byte 1. The last has a symbol byte of 10, for which GetPointSymbol gives 0.
  entries.Ints({4}).Bytes({1}).Ints({3}).Bytes({1}).Ints({INT32_MIN}).Bytes({0x20, 10});
  // A box is six reals of eight bytes, 48 in all, so 47 are too few.
  const auto cloud = Only<CKvCloudOfPoints>(401, entries.Bytes(std::vector<std::uint8_t>(47, 1)));

  std::array<std::uint8_t, 4> color{};
  std::uint8_t symbol = 0;
  std::optional<std::string> name;
  EXPECT_EQ(cloud->GetPointColor(0, color), 1);
  EXPECT_THAT(color, ElementsAre(1, 2, 3, 4));
  EXPECT_EQ(cloud->GetPointSymbol(0, symbol), 1);
  EXPECT_EQ(symbol, 5);
  EXPECT_EQ(cloud->GetPointName(0, name), 1);
  EXPECT_EQ(name, "ab");
  EXPECT_EQ(cloud->GetPointColor(3, color), 13);
  EXPECT_EQ(cloud->GetPointSymbol(3, symbol), 0);

  Coordinates point;
  EXPECT_EQ(cloud->GetPoint(0, point), 1);
  EXPECT_THAT(point, ElementsAre(4, 5, 6));
  // An entry whose point does not exist gives 13, and an index outside the four entries gives 3.
  // Both overwrite the point, which held (4, 5, 6) before.
  for (const auto& [entry, status] : {std::pair(1, 13), {3, 13}, {4, 3}, {-1, 3}}) {
    EXPECT_EQ(cloud->GetPoint(entry, point), status) << entry;
    EXPECT_THAT(point, Each(-1e38));
  }

  // One byte is lacking for a box. That of the body is around the one flagged point that exists.
  KvCloudBox box;
  EXPECT_EQ(cloud->GetBoundingBox(box), 1);
  EXPECT_THAT(box, Each(0));
  body_->GetBoundingBox(box);
  EXPECT_THAT(box, ElementsAre(7, 8, 9, 7, 8, 9));
  EXPECT_EQ(body_->GetPointSet()->GetEntryCount(), 3);
}

TEST_P(MadeClouds, ACornerOutsideItsMeshGivesZeros) {
  Payload bytes = Bytes().Bytes({0, 1, 1, 1, 0}).Ints({3});
  for (const std::int32_t point : {3, 1, 9}) bytes.Ints({point}).Bytes({5});
  bytes.Ints({5});
  // Corners count from 1 in the mesh's own list of points 3, 1 and 9. Only the first triangle,
  // with corners 1, 2 and 3, is whole; in the others the third corner is just past the end, zero
  // or negative.
  for (const std::int32_t corner : {3, 4, 0, -1, INT32_MIN}) bytes.Ints({1, 2, corner, 0, 0, 0});
  const auto mesh = Only<CKvCloudMesh>(404, bytes);

  EXPECT_THAT(mesh->GetTriangle(0), ElementsAre(3, 1, 9));
  // -1 and 5 lie outside the five triangles and give the same zeros as a bad corner.
  for (const std::int32_t triangle : {-1, 1, 2, 3, 4, 5}) EXPECT_THAT(mesh->GetTriangle(triangle), Each(0));
  std::array<float, 3> point;
  // The triangle names point 9 without looking it up. The set has only three points, so it is the
  // lookup that fails.
  EXPECT_FALSE(mesh->GetPoint(9, point));
}

TEST_P(MadeClouds, AGridWithoutColumnsHasNoRows) {
  // No columns but one entry: dividing entries by columns to get the rows would divide by zero.
  const auto grid = Only<CKvCloudGrid>(403, Bytes().Bytes({0, 0}).Ints({0, 1, 1}).Bytes({1}));
  std::int32_t columns = -1, rows = -1;
  EXPECT_EQ(grid->GetGridSize(columns, rows), 1);
  EXPECT_EQ(rows, 0);
}

TEST_P(MadeClouds, ASetHasItsBoxAfterAByteOrAReal) {
  const CKvCloudBody& body =
      Body({table_.Add(405, Bytes().Bytes({0}).Run(1, 6)), table_.Add(406, Bytes().Run(0, 7))});
  for (const std::int32_t member : {0, 1}) {
    KvCloudBox box;
    EXPECT_EQ(dynamic_cast<CKvCloudSet&>(*body.GetMember(member)).GetBoundingBox(box), 1);
    EXPECT_THAT(box, ElementsAre(1, 2, 3, 4, 5, 6));
  }
}

TEST_P(MadeClouds, ASetIsWalkedWhereverItIsListedButNotInItself) {
  const std::int32_t scan = table_.Add(402, Scan(), {points_});
  // The ids are needed before the records exist, since the two sets list each other and the inner
  // one also itself. The calls below must therefore follow at once and in this order.
  const std::int32_t inner = table_.Next(), outer = inner + 1;
  AddSet({inner, outer, scan});
  AddSet({inner, points_});
  const std::int32_t body = Body({inner, outer}).GetId();

  // No request stops the walk of a cloud.
  CKvCallback callback(0);
  callback.RequestStop();
  table_.SetCallback(&callback);
  EXPECT_EQ(body_->Traverse(), 1);
  // A set is skipped while it is still open further up. Under inner, outer is entered but not
  // inner again; under outer, inner is entered and its own link to outer is skipped. The scan
  // shows up once in each branch, and the point set never.
  EXPECT_THAT(entered_, ElementsAre(body, inner, outer, scan, outer, inner, scan));
}

TEST_P(MadeClouds, SetsThatDoubleOrNestWithoutEndEndTheWalk) {
  std::int32_t set = AddSet({});
  // Each level lists the one below twice, so a full walk would enter the lowest set 2 to the power
  // of 200 times. The walk has to give up, which it reports with 0.
  for (int level = 0; level < 200; ++level) set = AddSet({set, set});
  Body({set});
  EXPECT_EQ(body_->Traverse(), 0);
  EXPECT_LT(entered_.size(), 20'000u);
}

TEST_P(MadeClouds, AttributesThatAreCutAreDropped) {
  // The record has one byte more from R20 on. With the wrong length for its release, the whole
  // attribute would not count as whole.
  Payload modes = Bytes().Ints({2}).Bytes(std::vector<std::uint8_t>(table_.record.release < kR20 ? 9 : 10));
  Payload third = Bytes().Bytes({1, 2, 3, 4}).Ints({5}).Plain<float>({6}).Ints({7, 8}).Run(0, 2);
  third.Plain<std::int32_t>({1}).Bytes({'a'}).Plain<std::int32_t>({0}).Ints({1, 9, 1}).Reals({10});
  third.Plain<std::int32_t>({11}).Run(0, 2);
  const Payload cell = Bytes().Bytes({1}).Plain<std::int32_t>({1}).Bytes({'a', 1, 10, 20, 30});
  const Payload negativeName = Bytes().Bytes({1}).Plain<std::int32_t>({-1}).Bytes({1, 10, 20, 30});

  table_.record.cellAttributes = std::make_unique<CellAttributeTable>();
  CellAttributeTable& attributes = *table_.record.cellAttributes;
  attributes.domains = {{"Other", "Other"}, {"CATCldCellAttributesId", "CATCldCellAttributes"}};
  // The attribute only views the bytes, so the payloads above have to live until the table is
  // decoded. Class 2 uses the second domain in the list.
  const auto add = [&](std::int32_t attributeClass, std::span<const std::uint8_t> bytes, std::uint32_t tag) {
    CellAttributeRecord& attribute = attributes.attributes.emplace_back();
    attribute.domain = attributeClass == 2 ? 1 : 0;
    attribute.attributeClass = attributeClass;
    attribute.record.raw = bytes;
    attribute.tags = {tag};
  };
  add(2, negativeName.Stored(), 8);
  // Whole attributes get tag 7. Every shorter piece, down to the empty one, gets tag 8, like the
  // one whose name has the length -1.
  for (std::int32_t attributeClass = 0; const auto whole : {modes.Stored(), cell.Stored(), third.Stored()}) {
    add(++attributeClass, whole, 7);
    for (std::size_t size = 0; size < whole.size(); ++size) add(attributeClass, whole.first(size), 8);
  }

  // Unlike a cut cloud record, a cut attribute does not fail the load. It is removed, which leaves
  // the three whole ones and no color for tag 8.
  ASSERT_TRUE(table_.Decode());
  EXPECT_EQ(attributes.attributes.size(), 3u);
  EXPECT_THAT(GetCellAttributeColor(7, table_.record), Optional(ElementsAre(10, 20, 30)));
  EXPECT_EQ(GetCellAttributeColor(8, table_.record), std::nullopt);
}

}  // namespace
}  // namespace norvlumo::testing
