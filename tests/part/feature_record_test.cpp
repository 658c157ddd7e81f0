/*
 * Checks how a FeatureRecord fills in the type, owner and numbers of a spec entry, and how display
 * names are kept unique. Constructing a record settles its object number and whether it defines
 * its type or refers back to it, SetOwner settles the instance number, and Append puts the record
 * into the part. The state behind this lives in the part, so the tests start from a new one made
 * by PartOfRelease.
 */
#include "norvlumo/part/feature_record.h"

#include <gtest/gtest.h>

#include <memory>

#include "norvlumo/part/part_document.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo {
namespace {

constexpr FeatureKind kRoot{.name = "Part1", .type = {"CATPart1", catalogs::kMechanicalModeler, 4}};
constexpr FeatureKind kPoint{.name = "GSMPoint",
                             .className = "GSMPoint",
                             .classFlags = kNumbered,
                             .objectClass = 0x11,
                             .type = {"GSMPoint", catalogs::kHybridShape, 10}};
constexpr FeatureKind kReal{
    .kind = ObjectKind::kLiteral, .name = "XAxisX", .type = {"XAxisX", catalogs::kLiterals, 5}};

class FeatureRecordTest : public ::testing::Test {
protected:
  // A part that holds its catalog manager and its root, number 2.
  CCatV5Part& PartOfRelease(Release release) {
    // The former part goes away here, so a reference from an earlier call must not be used any
    // longer.
    part_ = std::make_unique<CCatV5Part>(scratch_.File("a.CATPart"), "");
    part_->release = release;
    // The catalog manager has to come first, as the root is to be number 2 and the next record
    // number 3.
    FeatureRecord(*part_, {.name = "catalogManager"}).Append();
    FeatureRecord(*part_, kRoot).Append();
    return *part_;
  }

private:
  // Declared before the part, so that the part is destroyed first and its directory last.
  testing::ScratchDirectory scratch_;
  std::unique_ptr<CCatV5Part> part_;
};

TEST_F(FeatureRecordTest, TheFirstOfATypeDefinesIt) {
  for (const Release release : {kR10, kR20, kR21, kR32}) {
    CCatV5Part& part = PartOfRelease(release);
    // Not appended: the type counts as defined once this record is constructed, and second already
    // refers back to it.
    const FeatureRecord first(part, kPoint);
    const CatalogObject& type = kPoint.type;
    EXPECT_EQ(first.entry.object.typeHex,
              TypeDefinition(type.catalog, type.index, release) +
                  (release < kR21 ? EncodeInteger(first.entry.object.catalog) : ""));
    EXPECT_EQ(first.entry.object.typeTag, 0xE5);
    const FeatureRecord second(part, kPoint);
    EXPECT_EQ(second.entry.object.typeHex, "83");
    EXPECT_EQ(second.entry.object.typeTag, 0xFD);
    EXPECT_EQ(second.entry.object.typeIndex, 2u);
  }
}

TEST_F(FeatureRecordTest, OwnersByRelease) {
  struct Case {
    Release release;
    std::uint32_t size;
    std::string_view owner;
    std::uint32_t literalSize;
    std::string_view literalOwner;
  };
  // The owner 9 is written as 8A. It comes first in the cases up to kR17 and behind another byte
  // in that of kR18.
  for (const auto& [release, size, owner, literalSize, literalOwner] : {
           Case{kR16, 36, "8A83", 52, "8AFE"},
           Case{kR17, 36, "8A83", 52, "8AFE"},
           Case{kR18, 82, "838A83", 18, "848A"},
       }) {
    CCatV5Part& part = PartOfRelease(release);
    FeatureRecord point(part, kPoint);
    point.SetOwner(9);
    EXPECT_EQ(point.entry.data.size, size);
    EXPECT_EQ(point.entry.data.firstHex, owner);
    FeatureRecord real(part, kReal);
    real.SetLiteralOwner(9);
    EXPECT_EQ(real.entry.data.size, literalSize);
    EXPECT_EQ(real.entry.data.firstHex, literalOwner);
  }
}

TEST_F(FeatureRecordTest, FeaturesOfTheTreeAreNumberedByTheirNames) {
  CCatV5Part& part = PartOfRelease(kR23);
  const auto numberOf = [&](FeatureKind kind, std::string_view name, bool inTree) {
    kind.name = name;
    FeatureRecord record(part, kind);
    // SetOwner alone takes the next number of the name; the record is dropped without an Append.
    record.SetOwner(9, inTree);
    return record.entry.object.instanceNumber;
  };
  EXPECT_EQ(numberOf(kPoint, "GSMPoint", true), 1);
  EXPECT_EQ(numberOf(kPoint, "GSMMonoDim", true), 1);
  EXPECT_EQ(numberOf(kPoint, "GSMPoint", true), 2);
  EXPECT_EQ(numberOf(kPoint, "GSMPoint", false), 0) << "outside of the tree";
  EXPECT_EQ(numberOf(kReal, "GSMPoint", true), 0) << "of a kind without numbers";
}

TEST_F(FeatureRecordTest, NothingComesBetweenARecordAndItsNumber) {
  CCatV5Part& part = PartOfRelease(kR23);
  FeatureRecord early(part, kPoint);
  // Both records are constructed for number 3. Once this one has taken it, early can no longer be
  // appended.
  EXPECT_EQ(FeatureRecord(part, kPoint).Append(), 3);
  EXPECT_THROW(early.Append(), std::logic_error);
}

TEST_F(FeatureRecordTest, DisplayNamesAreUnique) {
  CCatV5Part& part = PartOfRelease(kR23);
  const auto take = [&](const char* name) { return TakeDisplayName(part, name, "Point.1"); };
  EXPECT_EQ(take("N"), "N");
  EXPECT_EQ(take("N"), "N_2");
  EXPECT_EQ(take("N"), "N_3");
  // An absent or empty name gives the fallback as it stands, even twice, while asking for the same
  // name outright gets a suffix.
  EXPECT_EQ(take(nullptr), "Point.1");
  EXPECT_EQ(take(""), "Point.1");
  EXPECT_EQ(take("Point.1"), "Point.1_2");
  EXPECT_EQ(take("N_4"), "N_4");
  // N_4 was taken by name just before, so the search goes on to 5.
  EXPECT_EQ(take("N"), "N_5");
}

}  // namespace
}  // namespace norvlumo
