// Values own what a host hands them: copies are independent, and nothing is released twice or never. The
// sanitizers judge the memory, the tests the contents.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/norvlumo.h"

namespace {

using norvlumo::CopyText;

// The array and the texts in it are separate allocations; the value that is given the array has to
// release both.
KvWText* NewTexts(int count) {
  auto* texts = new KvWText[std::size_t(count)];
  for (int i = 0; i < count; ++i) texts[i].text = CopyText("item");
  return texts;
}

// Depth 0 is a leader without children, and each level above has two, so depth 3 makes 1 + 2 + 4 +
// 8 = 15 leaders. A gap takes two doubles, which is why gapCount is 1 for an array of two.
KvWLeader LeaderWithChildren(int depth) {
  KvWLeader leader;
  leader.pointCount = 2;
  leader.xValues = new double[2]{1.0, 2.0};
  leader.yValues = new double[2]{3.0, 4.0};
  leader.gapCount = 1;
  leader.gaps = new double[2]{5.0, 6.0};
  if (depth > 0) {
    leader.childCount = 2;
    leader.children = new KvWLeader[2];
    // The right side is a temporary that dies at the end of the statement, so the assignment must
    // take over or copy its arrays, not just their addresses.
    leader.children[0] = LeaderWithChildren(depth - 1);
    leader.children[1] = LeaderWithChildren(depth - 1);
  }
  return leader;
}

TEST(Ownership, LeadersAreCopiedToAnyDepth) {
  KvWLeaderMultiple copy;
  {
    KvWLeaderMultiple leaders;
    leaders.count = 1;
    leaders.leaders = new KvWLeader[1];
    leaders.leaders[0] = LeaderWithChildren(3);
    // The source is destroyed at the end of this block. A copy of the pointers alone would leave
    // the checks below reading released memory.
    copy = leaders;
  }
  // Lies two levels below the top, so it is there only if copying a leader also copies its
  // children's children.
  const KvWLeader& grandchild = copy.leaders[0].children[1].children[0];
  EXPECT_THAT(std::vector(grandchild.gaps, grandchild.gaps + 2), testing::ElementsAre(5.0, 6.0));
  EXPECT_EQ(grandchild.yValues[1], 4.0);
}

TEST(Ownership, AnnotationsOwnTheTextsOfTheirItems) {
  KvWDrwFlagNote note;
  note.textProperties.fontName = CopyText("Arial");
  note.hiddenText = CopyText("hidden");
  note.links[0] = CopyText("first");
  // The slots between 0 and 48 stay empty, so a copy that stopped at the first gap would lose this
  // one.
  note.links[48] = CopyText("last");
  note.nameCount = 2;
  note.nameTexts = NewTexts(2);

  KvWDrwFlagNote copy = note;
  // Writes into the source's characters after the copy was made, which would show in the copy if
  // both held the same text.
  note.nameTexts[1].text[0] = 'I';
  EXPECT_STREQ(copy.nameTexts[1].text, "item");
  EXPECT_STREQ(copy.links[48], "last");
  EXPECT_NE(copy.textProperties.fontName, note.textProperties.fontName);

  // The source must come out with null pointers and zero counts, or its destructor would release
  // what the new object now owns.
  const KvWDrwFlagNote moved = std::move(copy);
  EXPECT_STREQ(moved.hiddenText, "hidden");
  EXPECT_EQ(copy.hiddenText, nullptr);  // NOLINT(bugprone-use-after-move): as new
  EXPECT_EQ(copy.nameCount, 0);
}

TEST(Ownership, CountsWithoutArraysAreHarmless) {
  KvWDrwRoughness roughness;
  // Announces seven texts without an array, so the copy has to look at the pointer before it uses
  // the count.
  roughness.fieldCounts[3] = 7;
  KvWParamVal values;
  // The opposite case: an array is there, but its count is negative, and the copy takes nothing of
  // it.
  values.valueCount = -1;
  values.textValues = new char* [1] { CopyText("a") };
  // With a count of -1 nothing tells how many texts the array holds, so the test releases its one
  // text by hand.
  norvlumo::ReleaseText(values.textValues[0]);
  const KvWDrwRoughness copy = roughness;
  const KvWParamVal copiedValues = values;
  EXPECT_EQ(copy.fieldTexts[3], nullptr);
  EXPECT_EQ(copiedValues.textValues, nullptr);
}

TEST(Ownership, PrimitivesKeepTheirClass) {
  KvWCGRAnnotation annotation;
  annotation.primitiveCount = 3;
  // The braces make all three slots null. Slot 1 stays so, and the copy has to keep the gap in its
  // place.
  annotation.primitives = new KvWCGRGraphicPrimitive* [3] {};
  auto* line = new KvWCGR2DPolyLine;
  line->pointCount = 2;
  line->points = new float[4]{1.0F, 2.0F, 3.0F, 4.0F};
  auto* text = new KvWCGR2DGeometricText;
  text->text = CopyText("0.1");
  annotation.primitives[0] = line;
  annotation.primitives[2] = text;

  // The primitives are reached through base pointers and must be copied by their own class; one
  // cut down to its base would make the casts below throw.
  const KvWCGRAnnotation copy = annotation;
  EXPECT_EQ(dynamic_cast<KvWCGR2DPolyLine&>(*copy.primitives[0]).points[3], 4.0F);
  EXPECT_EQ(copy.primitives[1], nullptr);
  EXPECT_STREQ(dynamic_cast<KvWCGR2DGeometricText&>(*copy.primitives[2]).text, "0.1");
}

TEST(Ownership, FilePropertiesOwnTheMaterialThatAHostSetInTheirDisplayProperties) {
  KvWFileProperties properties;
  properties.addedPropertyCount = 1;
  properties.addedProperties = new KvWAddedProperty[1];
  properties.addedProperties[0].name = CopyText("Supplier");
  properties.addedProperties[0].value.textValue = CopyText("unknown");
  properties.displayProperties = new KvWDisplayProp;
  auto* material = new KvWMaterial;
  material->analysis = new KvWFiberMaterial;
  // From here the file properties answer for the material, through their display properties, and
  // the test deletes nothing itself.
  properties.displayProperties->hostMaterial = material;

  const KvWFileProperties copy = properties;
  EXPECT_STREQ(copy.addedProperties[0].value.textValue, "unknown");
  const auto& copied = dynamic_cast<KvWMaterial&>(*copy.displayProperties->hostMaterial);
  // A copy that took over the address would have both file properties release one material.
  EXPECT_NE(&copied, material);
  EXPECT_NE(dynamic_cast<KvWFiberMaterial*>(copied.analysis), nullptr);
}

// On their own, display properties leave that material to the host.
TEST(Ownership, DisplayPropertiesBorrowTheHostsMaterial) {
  // Lives on the stack, so releasing it along with the properties would be an error.
  KvWMaterialAsLink material;
  KvWDisplayProp properties;
  properties.hostMaterial = &material;
  const KvWDisplayProp copy = properties;
  EXPECT_EQ(copy.hostMaterial, &material);
}

TEST(Ownership, CloudsCopyWhatTheirPointsCount) {
  KvWCloudBody cloud;
  cloud.points = new KvWCloudPoints;
  cloud.points->count = 2;
  cloud.points->coordinates = new float[6]{0, 1, 2, 3, 4, 5};
  // The activations have no count of their own: one byte per point goes by the points' count, just
  // as three coordinates per point do.
  cloud.activations = new unsigned char[2]{1, 0};
  const KvWCloudBody copy = cloud;
  EXPECT_EQ(copy.points->coordinates[5], 5.0F);
  EXPECT_EQ(copy.activations[0], 1);
}

// A tessellation owns the pixels of its material and borrows its arrays.
TEST(Ownership, TessellationsLeaveTheirArraysToTheHost) {
  KvWFaceTess face;
  KvWBodyTess body;
  body.nFaces = 1;
  // Points to a local object, so the body may neither clone nor release it. The pixels come from
  // new[], and PixelLength says how many bytes to copy.
  body.FaceDetails = &face;
  body.material.TextureData.PixelLength = 3;
  body.material.TextureData.pixels = new unsigned char[3]{7, 8, 9};
  const KvWBodyTess copy = body;
  EXPECT_EQ(copy.FaceDetails, &face);
  EXPECT_NE(copy.material.TextureData.pixels, body.material.TextureData.pixels);
  EXPECT_EQ(copy.material.TextureData.pixels[2], 9);
}

}  // namespace
