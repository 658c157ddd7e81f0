// The geometry of written parts as the reader finds it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/entities/curves/line.h"
#include "norvlumo/entities/curves/point.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "tests/containers/written_file.h"
#include "tests/part/part_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::ElementsAreArray;

constexpr int kSet = 2;  // the first body that can hold wires

class WrittenGeometry {
public:
  explicit WrittenGeometry(CCatV5Part& part) {
    EXPECT_EQ(part.WriteAndCloseDocument(), 1);
    const std::string stream =
        WrittenFile(part.path).Stream(part.identity.Of(part_containers::kGeometry).DataStreamName());
    const std::vector<std::uint8_t> bytes(stream.begin(), stream.end());
    EXPECT_NO_THROW(LoadGeometryContainer(bytes, record_));
    EXPECT_NO_THROW(ResolveEntityHeaders(record_));
  }

  std::int32_t Count() const { return static_cast<std::int32_t>(record_.entities.size()); }

  // The types of a record and of those that it refers to, down to the last.
  std::string Tree(int tag) const { return Describe(Find(tag)); }

  std::vector<std::size_t> Sizes(int first) const {
    std::vector<std::size_t> sizes;
    for (std::int32_t entity = Find(first); entity < Count(); ++entity) {
      sizes.push_back(record_.entities[entity].raw.size());
    }
    return sizes;
  }

  std::vector<double> Reals(int tag, std::size_t count) const {
    const EntityRecord& entity = record_.entities[Find(tag)];
    ByteCursor cursor(entity.raw, ByteOrder::kLittle);
    cursor.Skip(entity.headerLength);
    std::vector<double> reals;
    while (count-- > 0) reals.push_back(cursor.Read<double>().value());
    return reals;
  }

private:
  std::int32_t Find(int tag) const {
    for (std::int32_t entity = 0; entity < Count(); ++entity) {
      if (GetEntityTag(entity, record_) == tag) return entity;
    }
    ADD_FAILURE() << "no record " << tag;
    return 0;
  }

  std::string Describe(std::int32_t entity) const {
    std::string text = std::to_string(record_.entities[entity].type);
    const auto children = GetEntityChildren(entity, record_);
    if (children.empty()) return text;
    for (const std::int32_t child : children) {
      text += (child == children.front() ? "(" : " ") + Describe(child);
    }
    return text + ")";
  }

  V5ContainerStruct record_;
};

TEST(WrittenGeometry, APointIsABodyOfOneVertex) {
  constexpr ByRelease<std::array<std::size_t, 5>> kSizes{
      {kR10, {25, 9, 4, 2, 3}}, {kR20, {25, 6, 3, 2, 3}}, {kR21, {24, 9, 3, 2, 2}}, {kR22, {24, 7, 2, 2, 2}}};
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    PartMaker maker;
    const auto part = maker.Part(release, BodyKind::kGeometricalSet);
    ASSERT_EQ(std::make_shared<CPoint3D>(*part, kSet)->Create({1, -2, 3.5}, nullptr), 116);
    EXPECT_EQ(part->counters.nextRecordId, 121U);

    const WrittenGeometry geometry(*part);
    EXPECT_EQ(geometry.Count(), 99 + 5);
    EXPECT_EQ(geometry.Tree(116), "500(524(510(13(10))))");
    EXPECT_THAT(geometry.Reals(115, 3), ElementsAre(1, -2, 3.5));
    EXPECT_THAT(geometry.Sizes(115), ElementsAreArray(kSizes[release]));
  }
}

TEST(WrittenGeometry, ALineIsABodyOfOneEdge) {
  // Curve, body, wire, edge curve, two points on it, the points of two vertices, these, edge.
  constexpr ByRelease<std::array<std::size_t, 11>> kSizes{
      {kR10, {73, 34, 12, 36, 32, 32, 3, 3, 4, 4, 12}}, {kR11, {73, 34, 12, 33, 29, 29, 3, 3, 4, 4, 12}},
      {kR20, {73, 31, 10, 29, 23, 23, 3, 3, 4, 4, 12}}, {kR21, {72, 33, 11, 19, 27, 27, 2, 2, 2, 2, 5}},
      {kR22, {72, 31, 9, 19, 21, 21, 2, 2, 2, 2, 6}},   {kR23, {72, 31, 9, 12, 13, 13, 2, 2, 2, 2, 6}}};
  for (const Release release : kWrittenReleases) {
    SCOPED_TRACE(release);
    PartMaker maker;
    const auto part = maker.Part(release, BodyKind::kGeometricalSet);
    ASSERT_EQ(std::make_shared<CLine3D>(*part, kSet)->Create({0, 0, 1}, {3, 4, 1}, nullptr), 128);
    EXPECT_EQ(part->counters.nextRecordId, 139U);

    const WrittenGeometry geometry(*part);
    EXPECT_EQ(geometry.Count(), 99 + 11);
    const std::string point = "14(192(100) 100)";
    const std::string vertex = "510(13(" + point + "))";
    EXPECT_EQ(geometry.Tree(128),
              "500(502(511(192(100) " + vertex + " " + vertex + " " + point + " " + point + ")))");
    EXPECT_THAT(geometry.Reals(127, 9), ElementsAre(0, 0, 1, 0.6, 0.8, 0, 1, 0, 5));
    EXPECT_THAT(geometry.Sizes(127), ElementsAreArray(kSizes[release]));
  }
}

TEST(WrittenGeometry, LengthsAreExactAtEveryScale) {
  PartMaker maker;
  const auto part = maker.Part(kR32, BodyKind::kGeometricalSet);
  for (const auto& [end, length] :
       {std::pair{KvWVector{2, 10, 11}, 15.0}, {{0, 1e-200, 0}, 1e-200}, {{0, 0, -1e15}, 1e15}}) {
    const auto line = std::make_shared<CLine3D>(*part, kSet);
    ASSERT_GT(line->Create({0, 0, 0}, end, nullptr), 0);
    EXPECT_EQ(line->GetCurveData().end, length);
  }
}

TEST(WrittenGeometry, LinesWithoutEndSpanTheModelOfTheirRelease) {
  for (const auto& [release, extent] : {std::pair{kR13, 1e6}, {kR14, 1e7}, {kR32, 1e7}}) {
    SCOPED_TRACE(release);
    PartMaker maker;
    const auto part = maker.Part(release, BodyKind::kGeometricalSet);
    const KvWVector corner{1e7, 1e7, 1e7};  // a point like any other
    for (const auto type : {KvW_INFINITELINE_BOTHDIRECTION, KvW_INFINITELINE_ONEDIRECTION}) {
      EXPECT_GT(std::make_shared<CLine3D>(*part, kSet)->CreateInfinite(corner, {0, 0, 2}, type, nullptr), 0);
    }
    EXPECT_GT(std::make_shared<CLine3D>(*part, kSet)->Create({0, 0, 1e7}, corner, nullptr), 0);

    const WrittenGeometry geometry(*part);
    EXPECT_THAT(geometry.Reals(127, 9), ElementsAre(1e7, 1e7, 1e7, 0, 0, 1, 1, -extent, extent));
    EXPECT_THAT(geometry.Reals(151, 9), ElementsAre(1e7, 1e7, 1e7, 0, 0, 1, 1, 0, extent));
    EXPECT_DOUBLE_EQ(geometry.Reals(175, 9)[8], std::sqrt(2) * 1e7);
  }
}

}  // namespace
}  // namespace norvlumo::testing
