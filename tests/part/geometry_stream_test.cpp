#include "norvlumo/part/geometry/geometry_stream.h"

#include <gtest/gtest.h>

#include <set>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/release_tags.h"
#include "norvlumo/part/geometry/graphic_attributes.h"
#include "norvlumo/part/geometry/reference_planes.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "tests/support/release_text.h"

namespace norvlumo {
namespace {

constexpr std::string_view kIdentifier = "F04075B50000052C4163D93300000286";
constexpr std::uint32_t kPlanes[] = {3, 41, 79};

// Readers skip over what they do not know, so that every stream must have exactly the length that its release
// gives it.
struct Lengths {
  int records;  // of the reference planes
  int frame;    // around them
  int scopes, nodes;
};
constexpr ByRelease<Lengths> kLengths{
    {kR10, {3972, 109, 174, 540}}, {kR11, {3864, 114, 174, 540}}, {kR12, {3864, 126, 174, 540}},
    {kR17, {3864, 130, 174, 555}}, {kR18, {3579, 132, 174, 555}}, {kR20, {2823, 157, 186, 555}},
    {kR21, {2187, 158, 198, 555}}, {kR22, {2025, 157, 198, 555}}, {kR23, {915, 159, 198, 555}},
    {kR24, {915, 157, 198, 570}},  {kR25, {915, 181, 198, 570}},  {kR26, {915, 185, 198, 570}},
    {kR27, {915, 192, 198, 570}},  {kR28, {918, 192, 198, 570}}};

TEST(GeometryStream, ReferencePlanesHaveTheLengthsOfTheirRelease) {
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    const auto records = static_cast<std::uint32_t>(ReferencePlaneGeometry(release).size());
    const auto [head, end] = GeometryStream{.release = release,
                                            .recordCount = 99,
                                            .lastRecordId = 114,
                                            .identifier = kIdentifier,
                                            .planes = kPlanes}
                                 .Around(records);
    ByteBuffer scopes, nodes;
    AppendReferencePlaneAttributes(release, scopes, nodes);
    EXPECT_EQ(records, kLengths[release].records);
    EXPECT_EQ(head.size() + end.size(), kLengths[release].frame);
    EXPECT_EQ(scopes.Size(), kLengths[release].scopes);
    EXPECT_EQ(nodes.Size(), kLengths[release].nodes);
    EXPECT_EQ(LoadNumber<std::uint32_t>(head.data() + 1, ByteOrder::kLittle),
              head.size() + records + end.size() - 5);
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
                                            .planes = kPlanes}
                                 .Around(static_cast<std::uint32_t>(records.size()));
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

// Up to V5R22 every attribute carries its length in front, later ones all behind the data.
TEST(GeometryStream, AxisSystemsFollowTheRecords) {
  const std::string axis[] = {std::string(2 * 120, '0')};
  for (const auto& [release, length] : {std::pair{kR22, 222}, {kR23, 219}}) {
    GeometryStream stream{.release = release, .identifier = kIdentifier};
    const std::size_t without = stream.Around(0).end.size();
    stream.axisSystems = axis;
    EXPECT_EQ(stream.Around(0).end.size() - without, length) << release;
  }
}

TEST(GraphicAttributes, CellsCarryTheirLabelsInDigits) {
  ByteBuffer scopes, nodes;
  GraphicAttributes{.id = 19, .type = "9899A54150F20D00", .feature = 16, .body = 120, .cells = {{119, 12}}}
      .AppendTo(kR22, scopes, nodes);
  const std::vector<std::uint8_t> label{6, 0, 2, 0, 0, 0, '1', '2'};
  const auto bytes = nodes.Bytes();
  EXPECT_EQ(std::vector<std::uint8_t>(bytes.begin() + 17, bytes.begin() + 25), label);
  EXPECT_EQ(LoadNumber<std::uint32_t>(bytes.data() + 6, ByteOrder::kLittle), nodes.Size() - 10);
}

}  // namespace
}  // namespace norvlumo
