/*
 * Checks what renderings, materials and body properties keep of the values a host hands them.
 * SetTexture, SetShader and SetMaterial take a pointer, answer with 0 or a negative code, and keep
 * a copy, so a source may change or go away afterwards. CopyMaterialGeneric fills in a missing
 * name or analysis and brings the lighting into range, in the copy alone.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>
#include <limits>

#include "norvlumo/api/values.h"

namespace {

using norvlumo::CopyText;

// Stands for a class of the host's own, whose type SetMaterial does not accept.
struct UnknownMaterial : KvWMaterialGeneric {
  int GetType() const override { return 3; }
};

TEST(Texture, KeepsTheAdaptiveCoefficientOfAdaptivePreviewsOnly) {
  KvWRendering rendering;
  KvWTextureMarble marble;
  marble.adaptiveCoefficient = 7;
  marble.gain = 0.25;
  // The second pass replaces the texture of the first. Type 3 must lose the coefficient 7 and type
  // 5 keep it, while the gain comes through in both.
  for (const int previewType : {3, 5}) {
    marble.previewType = previewType;
    ASSERT_EQ(rendering.SetTexture(&marble), 0);
    const auto& copy = dynamic_cast<KvWTextureMarble&>(*rendering.texture);
    EXPECT_EQ(copy.adaptiveCoefficient, previewType == 5 ? 7 : 0);
    EXPECT_EQ(copy.gain, 0.25);
  }
}

TEST(Texture, TakesImagesWithAPathOnly) {
  KvWRendering rendering;
  KvWTextureImage image;
  EXPECT_EQ(rendering.SetTexture(nullptr), -1);
  // A new image has no path yet, which gets a code different from that for a null pointer.
  EXPECT_EQ(rendering.SetTexture(&image), -5002);
  EXPECT_EQ(rendering.texture, nullptr);

  std::memset(image.imagePath, 'a', sizeof image.imagePath);  // a host's path without an end
  EXPECT_EQ(rendering.SetTexture(&image), 0);
  // The source array was filled to its last byte, so the copy has to set the terminator itself.
  EXPECT_EQ(std::strlen(dynamic_cast<KvWTextureImage&>(*rendering.texture).imagePath), 259);
}

TEST(Texture, IgnoresTypesThatAreNotItsOwn) {
  KvWRendering rendering;
  KvWTextureRock rock;
  // A mismatch is no error: the answer is 0 although nothing is stored, so a caller has to look at
  // texture to learn whether it was taken.
  for (const int type : {0, 7, 6}) {
    rock.textureType = type;
    EXPECT_EQ(rendering.SetTexture(&rock), 0);
    EXPECT_EQ(rendering.texture, nullptr);
  }
}

TEST(Material, IsKeptWithinItsRanges) {
  KvWMaterial source;
  source.name = CopyText("Blue\tsteel");
  source.inheritanceMode = KvWMaterialInheritanceMode{2};
  KvWLighting& given = source.rendering.lighting;
  // 1.5 and -0.1 are moved to the nearer end of 0 to 1, and a refraction below 1 is raised to 1.
  // The reflectivity lies in range and must stay as it is.
  given.diffuseCoefficient = 1.5;
  given.specularCoefficient = -0.1;
  given.refraction = 0.5;
  given.reflectivity = 0.75;
  given.diffuseColor = {300, 0, 0};
  given.specularColor = {-5, 0, 0};

  KvWMaterial copy;
  CopyMaterialGeneric(&source, &copy);
  EXPECT_STREQ(copy.name, "Blue steel");
  EXPECT_EQ(copy.inheritanceMode, 2);
  const KvWLighting& kept = copy.rendering.lighting;
  EXPECT_EQ(kept.diffuseCoefficient, 1.0);
  EXPECT_EQ(kept.specularCoefficient, 0.0);
  EXPECT_EQ(kept.refraction, 1.0);
  EXPECT_EQ(kept.reflectivity, 0.75);
  // Red was the component out of range at 300, yet green, given as 0, comes back as 255: the other
  // components are not kept either.
  EXPECT_EQ(kept.diffuseColor.g, 255);
  // A negative component passes through, so users of a kept colour cannot count on values from 0
  // up.
  EXPECT_EQ(kept.specularColor.r, -5);
  EXPECT_EQ(given.diffuseCoefficient, 1.5);
}

TEST(Material, GetsANameAndAnAnalysis) {
  KvWMaterial source;
  KvWMaterial copy;
  CopyMaterialGeneric(&source, &copy);
  EXPECT_STREQ(copy.name, "New Material");
  EXPECT_NE(dynamic_cast<KvWIsotropicMaterial*>(copy.analysis), nullptr);
  EXPECT_EQ(source.analysis, nullptr);

  source.name = CopyText("");
  source.analysis = new KvWHoneyCombMaterial;
  // The target still holds the name and the isotropic analysis of the first copy, so this also
  // covers replacing them.
  CopyMaterialGeneric(&source, &copy);
  EXPECT_STREQ(copy.name, "New Material");
  EXPECT_NE(dynamic_cast<KvWHoneyCombMaterial*>(copy.analysis), nullptr);
}

TEST(Material, OfAClassThatAHostDerivedKeepsItsValues) {
  // Adds no fields to its base, so a copy made as a plain KvWIsotropicMaterial still holds
  // everything, including this density.
  struct SteelAnalysis : KvWIsotropicMaterial {
    SteelAnalysis() { density = 7860.0; }
  };
  struct Steel : KvWMaterial {
    Steel() { analysis = new SteelAnalysis; }
  };
  KvWBodyProp properties;
  properties.hostMaterial = new Steel;
  KvWBodyProp copy = properties;
  ASSERT_EQ(copy.SetMaterial(copy.hostMaterial), 0);
  const KvWAnalysis* kept = dynamic_cast<KvWMaterial&>(*copy.GetMaterial()).analysis;
  ASSERT_NE(kept, nullptr);
  EXPECT_EQ(dynamic_cast<const KvWIsotropicMaterial&>(*kept).density, 7860.0);
}

TEST(Material, KeepsNoLightingThatIsNotANumber) {
  KvWLighting lighting;
  // NaN compares false with any bound, so a plain clamp would let it through.
  lighting.refraction = std::numeric_limits<double>::quiet_NaN();
  lighting.BringIntoRange();
  EXPECT_EQ(lighting.refraction, 1.0);
}

// The same material on two bodies, with its host's object gone before either is written.
TEST(Material, IsCopiedWithItsTextureAndShaderForEachBody) {
  KvWBodyProp first;
  KvWDisplayProp second;
  {
    KvWMaterial material;
    KvWTextureChess chess;
    chess.tileU = 4.0;
    KvWShader shader;
    ASSERT_EQ(material.rendering.SetTexture(&chess), 0);
    ASSERT_EQ(material.rendering.SetShader(KvWShaderType{12}, &shader), 0);
    ASSERT_EQ(first.SetMaterial(&material), 0);
    ASSERT_EQ(second.SetMaterial(&material), 0);
  }
  // Would take texture and shader away from the second body if the two copies shared them without
  // shared ownership.
  first.ClearMaterial();
  EXPECT_EQ(first.GetMaterial(), nullptr);
  const KvWRendering& rendering = dynamic_cast<KvWMaterial&>(*second.GetMaterial()).rendering;
  EXPECT_EQ(dynamic_cast<KvWTextureChess&>(*rendering.texture).tileU, 4.0);
  // The host's shader was given no parameters, so this row comes from the table of kind 12.
  EXPECT_EQ(rendering.shader->Entries()[1].name, "base_color");
}

TEST(BodyProperties, TakeLinksWithAnIdOnly) {
  KvWBodyProp properties;
  KvWMaterialAsLink link;
  EXPECT_EQ(link.SetReferenceMaterialID(-1), -6106);
  EXPECT_EQ(link.SetReferenceMaterialID(0), 0);
  EXPECT_EQ(link.SetInheritanceMode(KvWMaterialInheritanceMode{1}), 0);
  ASSERT_EQ(properties.SetMaterial(&link), 0);
  const KvWMaterialGeneric* kept = properties.GetMaterial();

  // A link whose id was not set is refused with the same code as the id -1, whereas 0 is a valid
  // id.
  const KvWMaterialAsLink unset;
  EXPECT_EQ(properties.SetMaterial(&unset), -6106);
  EXPECT_EQ(properties.SetMaterial(nullptr), -1);
  // The same object, not an equal one: a refused call must leave the stored material alone.
  EXPECT_EQ(properties.GetMaterial(), kept);
  EXPECT_EQ(dynamic_cast<const KvWMaterialAsLink&>(*kept).GetInheritanceMode(), 1);

  const UnknownMaterial unknown;
  // Answers -1 as for null, but drops the stored material, so kept must not be used from here on.
  EXPECT_EQ(properties.SetMaterial(&unknown), -1);
  EXPECT_EQ(properties.GetMaterial(), nullptr);
}

}  // namespace
