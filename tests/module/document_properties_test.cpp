/*
 * Sends file properties, previews, bounding spheres and the default-plane switch through Module()
 * and compares the return code with what the current document then holds. Most tests work on the
 * fixture's part_; those that need other documents make them and switch with WorkOn. File
 * properties and a preview can be set once per document, so the order of calls matters: refused
 * input comes first and must leave nothing behind, then the accepted call, then the repeat. Log
 * and journal texts are compared where a call leaves them.
 */
#include "norvlumo/cgr/cgr_document.h"
#include "norvlumo/materials/material_document.h"
#include "norvlumo/product/product_document.h"
#include "tests/module/module_fixture.h"
#include "tests/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

using DocumentPropertiesTest = PartTest;

TEST_F(DocumentPropertiesTest, FilePropertiesAreTakenOnce) {
  KvWFileProperties unnamed;
  unnamed.partNumber = CopyText("P-1");
  unnamed.addedPropertyCount = 2;
  EXPECT_EQ(Module().SetFileProperties(unnamed), -5018) << "a count without properties";
  unnamed.addedProperties = new KvWAddedProperty[2];
  unnamed.addedProperties[0].name = CopyText("Supplier");
  unnamed.addedProperties[1].name = CopyText("");
  // The array is there now, but the empty name of its second entry is enough to refuse the whole
  // set. Nothing may be stored, or the valid call below would be refused as a repeat.
  EXPECT_EQ(Module().SetFileProperties(unnamed), -5018);
  EXPECT_FALSE(part_.fileProperties.has_value());

  KvWFileProperties properties = unnamed;
  ReleaseText(std::exchange(properties.addedProperties[1].name, CopyText("Weight")));
  properties.revision = CopyText("");
  // Reading the log drops what the refused calls wrote, so that the comparison below sees two
  // calls only.
  Log();
  EXPECT_EQ(Module().SetFileProperties(properties), 0);
  // Even an empty set counts as a repeat, with the same code as invalid input.
  EXPECT_EQ(Module().SetFileProperties(KvWFileProperties()), -5018);
  EXPECT_EQ(Log(),
            "CCatV5Module::SetFileProperties\nReturn: 0\nCCatV5Module::SetFileProperties\nReturn: -5018\n");

  const KvWFileProperties& stored = part_.fileProperties.value();
  EXPECT_STREQ(stored.partNumber, "P-1");
  EXPECT_EQ(stored.revision, nullptr) << "an empty text is none";
  EXPECT_STREQ(stored.addedProperties[1].name, "Weight");
  // A value that was never given is stored as an empty text, unlike the empty revision, which
  // becomes null.
  EXPECT_STREQ(stored.addedProperties[1].value.textValue, "");
}

TEST_F(DocumentPropertiesTest, APartIsShownAsItsFilePropertiesSay) {
  KvWFileProperties properties;
  properties.displayProperties = new KvWDisplayProp;
  properties.displayProperties->visibility = KvW_HIDE;
  properties.displayProperties->transparency = 80;
  properties.displayProperties->lineType = 3;
  EXPECT_EQ(Module().SetFileProperties(properties), 0);
  EXPECT_EQ(part_.displayProperties->visibility, KvW_HIDE);
  EXPECT_EQ(part_.displayProperties->transparency, 80);
  // Visibility and transparency reach the part, but the line type of 3 doesn't: it stays at -1.
  EXPECT_EQ(part_.displayProperties->lineType, -1);
}

// A material is taken together with all the other properties, or none of them is.
TEST_F(DocumentPropertiesTest, MaterialOfAPart) {
  KvWFileProperties properties;
  properties.displayProperties = new KvWDisplayProp;
  properties.displayProperties->hostMaterial = new KvWMaterial;
  // Either result passes; what counts is that the checks below all agree with it.
  const bool taken = Module().SetFileProperties(properties) == 0;
  EXPECT_EQ(part_.fileProperties.has_value(), taken);
  EXPECT_EQ(part_.displayProperties.has_value(), taken);
  EXPECT_EQ(part_.content.materials, taken);
  // This has to be an ASSERT: operator[] below would insert an empty entry for a missing key, and
  // that would be dereferenced.
  ASSERT_EQ(part_.pendingMaterials.contains(2), taken);
  if (taken) {
    EXPECT_STREQ(dynamic_cast<KvWMaterial&>(*part_.pendingMaterials[2]).name, "New Material");
  }
}

// Parts and products can have the properties without it.
TEST_F(DocumentPropertiesTest, AMaterialOfALaterReleaseIsRefused) {
  KvWMaterial fibre;
  fibre.analysis = new KvWFiberMaterial;
  KvWFileProperties given, held;
  given.displayProperties = new KvWDisplayProp;
  // Copied before the material is added, so that one set gets it through SetMaterial and the other
  // directly in hostMaterial.
  held = given;
  given.displayProperties->SetMaterial(&fibre);
  held.displayProperties->hostMaterial = new KvWMaterial(fibre);
  // The first pair is spelled out because the element type of the list is deduced from it; the
  // second follows.
  for (const auto& [release, result] : {std::pair(kR13, -6101), {kR14, 0}}) {
    for (const KvWFileProperties* properties : {&given, &held}) {
      // New documents for each set, since one that has taken its properties refuses the next.
      PartMaker maker;
      const std::unique_ptr<CCatV5Part> part = maker.Part(release);
      CCatV5Product product(folder_.File("p.CATProduct"), release, false, "");
      for (CCatiaV5File* document : std::initializer_list<CCatiaV5File*>{part.get(), &product}) {
        WorkOn(*document);
        EXPECT_EQ(Module().SetFileProperties(*properties), result);
        // An empty set tells whether the call before left anything: after -6101 it is still taken,
        // after 0 it is a repeat.
        EXPECT_EQ(Module().SetFileProperties({}), result == 0 ? -5018 : 0);
      }
    }
  }
}

TEST_F(DocumentPropertiesTest, ThePreviewIsTakenOnceAndStandsBesideTheJournal) {
  EXPECT_EQ(Module().SetPreview("x", 0), -5501);
  EXPECT_EQ(Module().SetPreview(nullptr, 4), -5501);
  StartJournal();
  // The size counts, not a terminator: the second of the four bytes is zero and must arrive in the
  // file and in the part.
  EXPECT_EQ(Module().SetPreview("a\0b\n", 4), 0);
  EXPECT_EQ(Journal(), Entry("SETPREVIEW", -1, ""));
  EXPECT_EQ(ReadWholeFile(folder_.File("j.PREVIEW")), std::string("a\0b\n", 4));
  EXPECT_EQ(part_.preview.size(), 4u);
  EXPECT_EQ(Module().SetPreview("x", 1), -5502);
}

TEST_F(DocumentPropertiesTest, BoundingSpheresBelongToTessellatedDocuments) {
  KvWBoundingSphere sphere;
  sphere.radius = -0.5F;
  EXPECT_EQ(Module().SetBoundingSphere(sphere), -5004);
  part_.visualization = true;
  EXPECT_EQ(Module().SetBoundingSphere(sphere), -5004);
  // Zero is the smallest radius taken; -0.5 was refused even with visualization on.
  sphere.radius = 0.0F;
  sphere.center[1] = 2.5F;
  Log();
  EXPECT_EQ(Module().SetBoundingSphere(sphere), 0);
  EXPECT_EQ(Log(),
            "CCatV5Module::SetBoundingSphere\n"
            "BoundingSphere:     0.00000000     2.50000000     0.00000000     0.00000000\nReturn: 0\n");
  EXPECT_EQ(part_.boundingSphere.center[1], 2.5F);
  // The sphere that was just taken is now refused, with a code of its own.
  part_.cgrOption = true;
  EXPECT_EQ(Module().SetBoundingSphere(sphere), -5305);
}

TEST_F(DocumentPropertiesTest, DefaultPlanesGoOff) {
  StartJournal();
  EXPECT_EQ(Module().SetDefaultPlanesOff(), 0);
  EXPECT_EQ(Journal(), Entry("DEFAULTPLANESOFF", -1, "<DtmPlane>1</DtmPlane>"));
  EXPECT_EQ(Log(), "CCatV5Module::SetDefaultPlanesOff\nReturn: 0\n");
  EXPECT_TRUE(part_.defaultPlanesOff);
}

// What is said of no document, or of one that doesn't keep it, is no success.
TEST_F(DocumentPropertiesTest, NeedADocumentThatKeepsThem) {
  constexpr int kRefused = -14000;
  CCatiaV5File none;
  CCatV5CGR cgr(folder_.File("a.cgr"), kR19, false);
  CCatV5Material materials(folder_.File("a.CATMaterial"), kR19, false);
  // Only these two results differ by document; file properties and parameter details are refused
  // by all three.
  const struct {
    CCatiaV5File& document;
    int preview, defaultPlanes;
  } cases[] = {{none, kRefused, kRefused}, {cgr, kRefused, 0}, {materials, 0, 0}};
  for (const auto& [document, preview, defaultPlanes] : cases) {
    WorkOn(document);
    EXPECT_EQ(Module().SetFileProperties({}), kRefused);
    EXPECT_EQ(Module().SetParameterDetails({}), kRefused);
    EXPECT_EQ(Module().SetPreview("image", 5), preview);
    EXPECT_EQ(Module().SetDefaultPlanesOff(), defaultPlanes);
  }
}

}  // namespace
}  // namespace norvlumo::testing
