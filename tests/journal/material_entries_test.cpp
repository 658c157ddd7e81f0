/*
 * Checks how materials, links to materials and body properties are told in the journal of a part.
 * Some functions append to a string, which is compared together with the text already in it; the
 * others write an entry that ExpectEntry reads back. Those entries reach the file being read
 * because the fixture moves the open journal from the document into the part. The expected texts
 * share constants for the parts that repeat, and differ in where line feeds stand: part entries
 * break after name and inheritance mode, component entries do not.
 */
#include <climits>

#include "norvlumo/journal/log_file.h"
#include "norvlumo/part/part_document.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

// What a material tells when its rendering was never touched. The ~ is still in it, so it has to
// pass through Reals before a direct comparison; ExpectEntry does that itself.
constexpr char kRendering[] =
    "<Rendering><Ambient>1~,255,255,255</Ambient>\n<Diffuse>1~,255,255,255</Diffuse>\n"
    "<Specular>0~,255,255,255</Specular>\n<Roughness>0~</Roughness>\n"
    "<Transparency>0~,255,255,255</Transparency>\n<Refraction>1~</Refraction>\n"
    "<Reflectivity>0~</Reflectivity>\n</Rendering>\n";
// A material without an analysis is told as an isotropic one with five zeros, not left out.
constexpr char kNoAnalysis[] = "<Analysis Type = \"Isotropic\">0~,0~,0~,0~,0~</Analysis>\n";

// An analysis in which every value is its own number.
template <typename Analysis, std::size_t kCount>
Analysis* Numbered(double Analysis::*const (&values)[kCount]) {
  // The length of the array comes from the braced list at the call, so a member added there is
  // numbered without further changes.
  auto* analysis = new Analysis;
  // A member's number is its place in the list, so a value under the wrong element shows up. The
  // seventh honeycomb member, thermalExpansion33, gets 6 and is expected in
  // NormalThermalExpansion.
  for (std::size_t i = 0; i < kCount; ++i) analysis->*values[i] = static_cast<double>(i);
  return analysis;
}

// The analysis may be null, which stands for a material that has none.
KvWMaterial Material(KvWAnalysis* analysis) {
  KvWMaterial material;
  material.analysis = analysis;
  material.name = CopyText("Steel");
  return material;
}

// Lets a part write into the journal that JournalTest opened.
class MaterialEntries : public JournalTest {
protected:
  // The base has opened the journal on document before this body runs. The swap hands it to the
  // part, so the part's entries land in the log.xml that ExpectEntry reads, numbered from 1.
  // Without it the part would keep its own journal and the expectations would find no text.
  MaterialEntries() : part(folder.File("part.CATPart"), "") { std::swap(part.journal, document.journal); }

  CCatV5Part part;
};

TEST_F(MaterialEntries, TellEveryKindOfAnalysis) {
  using Flat = KvWOrthotropicMaterial2D;
  using Fiber = KvWFiberMaterial;
  using Comb = KvWHoneyCombMaterial;
  using Solid = KvWOrthotropicMaterial3D;
  using Any = KvWAnIsotropicMaterial;
  // Order matters twice: the numbers follow the member lists, the texts follow the writer. Limits
  // are listed by axis but told by kind, so tensile stress reads 7,9 and compressive 8,10 in the
  // first orthotropic case. The anisotropic shear moduli are listed by row but told with the
  // diagonal first: 11, 22, 33 are 0, 3, 5, then 12, 13, 23 are 1, 2, 4.
  struct {
    KvWAnalysis* analysis;
    // Just the middle of the element, from the type's opening quote to the last value. The loop
    // adds what stands before and after.
    const char* text;
  } const cases[] = {
      {Numbered<KvWIsotropicMaterial>({&KvWIsotropicMaterial::youngModulus,
                                       &KvWIsotropicMaterial::poissonRatio, &KvWIsotropicMaterial::density,
                                       &KvWIsotropicMaterial::shearModulus,
                                       &KvWIsotropicMaterial::thermalExpansion}),
       "\"Isotropic\">0~,1~,2~,3~,4~"},
      {Numbered<Flat>({&Flat::youngModulus11, &Flat::youngModulus22, &Flat::poissonRatio12,
                       &Flat::shearModulus12, &Flat::shearModulus1Z, &Flat::shearModulus2Z, &Flat::density,
                       &Flat::tensileStressLimitX, &Flat::compressiveStressLimitX, &Flat::tensileStressLimitY,
                       &Flat::compressiveStressLimitY, &Flat::thermalExpansionX, &Flat::thermalExpansionY,
                       &Flat::tensileStrainLimitX, &Flat::compressiveStrainLimitX, &Flat::tensileStrainLimitY,
                       &Flat::compressiveStrainLimitY, &Flat::yieldStrength, &Flat::shearStressLimit12}),
       "\"Orthotropic2D\"><YoungsModulus>0~,1~</YoungsModulus><PoissonRatio>2~</PoissonRatio>"
       "<ShearModulus>3~,4~,5~</ShearModulus><Density>6~</Density><TensileStress>7~,9~</TensileStress>"
       "<CompressiveStress>8~,10~</CompressiveStress><ThermalExpansion>11~,12~</ThermalExpansion>"
       "<TensileStrain>13~,15~</TensileStrain><CompressiveStrain>14~,16~</CompressiveStrain>"
       "<YieldStrength>17~</YieldStrength><ShearStressLimit_XY>18~</ShearStressLimit_XY>"},
      {Numbered<Fiber>(
           {&Fiber::youngModulus11, &Fiber::youngModulus22, &Fiber::poissonRatio12, &Fiber::shearModulus12,
            &Fiber::shearModulus2Z, &Fiber::density, &Fiber::thermalExpansionX, &Fiber::thermalExpansionY,
            &Fiber::tensileStressLimitX, &Fiber::compressiveStressLimitX, &Fiber::tensileStressLimitY,
            &Fiber::compressiveStressLimitY, &Fiber::shearStressLimit12, &Fiber::shearStressLimit23}),
       "\"Fiber\"><YoungsModulus>0~,1~</YoungsModulus><PoissonRatio>2~</PoissonRatio>"
       "<ShearModulus>3~,4~</ShearModulus><Density>5~</Density><TensileStress>8~,10~</TensileStress>"
       "<CompressiveStress>9~,11~</CompressiveStress><ThermalExpansion>6~,7~</ThermalExpansion>"
       "<ShearStressLimit>12~,13~</ShearStressLimit>"},
      {Numbered<Comb>({&Comb::youngModulus33, &Comb::shearModulus1Z, &Comb::shearModulus2Z, &Comb::density,
                       &Comb::shearStressLimit13, &Comb::shearStressLimit23, &Comb::thermalExpansion33}),
       "\"HoneyComb\"><NormalYoungsModulus>0~</NormalYoungsModulus><ShearModulus>1~,2~</ShearModulus>"
       "<Density>3~</Density><ShearStressLimit>4~,5~</ShearStressLimit>"
       "<NormalThermalExpansion>6~</NormalThermalExpansion>"},
      {Numbered<Solid>({&Solid::youngModulus11,          &Solid::youngModulus22,
                        &Solid::youngModulus33,          &Solid::poissonRatio12,
                        &Solid::poissonRatio13,          &Solid::poissonRatio23,
                        &Solid::shearModulus12,          &Solid::shearModulus13,
                        &Solid::shearModulus23,          &Solid::density,
                        &Solid::thermalExpansionX,       &Solid::thermalExpansionY,
                        &Solid::thermalExpansionZ,       &Solid::tensileStressLimitX,
                        &Solid::compressiveStressLimitX, &Solid::tensileStressLimitY,
                        &Solid::compressiveStressLimitY, &Solid::shearStressLimit12,
                        &Solid::shearStressLimit13,      &Solid::shearStressLimit23}),
       "\"Orthotropic3D\"><YoungsModulus>0~,1~,2~</YoungsModulus><PoissonRatio>3~,4~,5~</PoissonRatio>"
       "<ShearModulus>6~,7~,8~</ShearModulus><Density>9~</Density><TensileStress>13~,15~</TensileStress>"
       "<CompressiveStress>14~,16~</CompressiveStress><ThermalExpansion>10~,11~,12~</ThermalExpansion>"
       "<ShearStressLimit>17~,18~,19~</ShearStressLimit>"},
      {Numbered<Any>({&Any::shearModulus11, &Any::shearModulus12, &Any::shearModulus13, &Any::shearModulus22,
                      &Any::shearModulus23, &Any::shearModulus33, &Any::density, &Any::thermalExpansionX,
                      &Any::thermalExpansionY, &Any::thermalExpansionZ, &Any::tensileStressLimit,
                      &Any::compressiveStressLimit, &Any::shearStressLimit}),
       "\"AnIsotropic\"><ShearModulus>0~,3~,5~,1~,2~,4~</ShearModulus><Density>6~</Density>"
       "<ThermalExpansion>7~,8~,9~</ThermalExpansion><Stress>10~,11~,12~</Stress>"},
      {new KvWAnalysis(6), "\"NotDefined\">"},
      {new KvWAnalysis(1), "\"NotDefined\">"},  // says what it is not
  };
  for (const auto& [analysis, expected] : cases) {
    // Text that is already there must survive, as the function appends.
    std::string text = "before";
    const KvWMaterial material = Material(analysis);
    // The result equals the string that was passed in, so callers may use either.
    EXPECT_EQ(CLogFile::MaterialPropAnalysRendering(&material, text), text);
    // The rendering follows the analysis in every case, also after NotDefined, which has no
    // values.
    EXPECT_EQ(text, Reals(std::string("before<Analysis Type = ") + expected + "</Analysis>\n" + kRendering));
  }
}

TEST_F(MaterialEntries, OfPartsStandOnLines) {
  part.LogMaterial(Material(nullptr), 12);
  // Name and inheritance mode end with a line feed here, unlike in the entries of components
  // further down.
  const std::string material =
      std::string("<Name>Steel</Name>\n<InheritanceMode>0</InheritanceMode>\n") + kNoAnalysis + kRendering;
  ExpectEntry("KvWMaterial", 12, material);
  // The flag wraps the same text in an element of its own; the material itself is told no
  // differently.
  part.LogMaterial(Material(nullptr), 3, true);
  ExpectEntry("KvWMaterial", 3, "<MaterialPropToLinkedFile>\n" + material + "</MaterialPropToLinkedFile>\n");
  // The 3 is the id of the linked material, not of the entry, which is told as -1.
  part.LogMaterialLinkToFirstBody(3);
  ExpectEntry("KvWMaterialAsLink", -1,
              "<MatlAsLinkToFirstBodyProp>\n<LinkedMaterialFeatureID>3</LinkedMaterialFeatureID>\n"
              "</MatlAsLinkToFirstBodyProp>\n");
  KvWMaterialAsLink link;
  link.inheritanceMode = KvWMaterialInheritanceMode{1};
  link.referenceMaterialId = 4;
  // A link tells the material it refers to and its inheritance, but no analysis or rendering. The
  // 12 is the entry's id and the 4 the material's.
  part.LogMaterial(link, 12);
  ExpectEntry("KvWMaterialAsLink", 12,
              "<LinkedMaterialFeatureID>4</LinkedMaterialFeatureID>\n"
              "<LinkedMaterialInheritance>1</LinkedMaterialInheritance>\n");
  // The last limit of a two-dimensional orthotropic material is ShearStressLimit in this entry,
  // but ShearStressLimit_XY when MaterialPropAnalysRendering writes it.
  part.LogMaterial(Material(new KvWOrthotropicMaterial2D), 12);
  EXPECT_NE(NewText().find(Reals("<ShearStressLimit>0~</ShearStressLimit></Analysis>")), std::string::npos);
}

TEST_F(MaterialEntries, OfComponentsStandOnOne) {
  const KvWMaterial material = Material(nullptr);
  const std::string text =
      std::string("<Name>Steel</Name><InheritanceMode>0</InheritanceMode>") + kNoAnalysis + kRendering;
  CLogFile::ComponentMatlProperties(3, &material, 0, part);
  ExpectEntry("KvWMaterial", 0, "<MaterialProp><ComponentID>3</ComponentID>" + text + "</MaterialProp>");
  // With the flag set, the wrapping element changes and the component id is left out.
  CLogFile::ComponentMatlProperties(-1, &material, 2, part, true);
  ExpectEntry("KvWMaterial", 2, "<MaterialPropToLinkedFile>" + text + "</MaterialPropToLinkedFile>");
  const KvWMaterialAsLink link;
  // A link in place of a material leaves just the component id, though the entry's type is still
  // KvWMaterial.
  CLogFile::ComponentMatlProperties(3, &link, 0, part);
  ExpectEntry("KvWMaterial", 0, "<MaterialProp><ComponentID>3</ComponentID></MaterialProp>");
  // A null material still gives an entry, empty but for its id, so a refused call leaves its error
  // code.
  CLogFile::ComponentMatlProperties(3, nullptr, -6204, part);
  ExpectEntry("KvWMaterial", -6204, "");
  CLogFile::LogCreateLinkMaterialDoc("C:\\mat\\lib.CATMaterial", part);
  ExpectEntry("LinkedMatlDoc", 0, "<LinkedMatlDoc>\n<path>C:\\mat\\lib.CATMaterial</path></LinkedMatlDoc>\n");
}

TEST_F(MaterialEntries, TellThePropertiesOfBodies) {
  KvWBodyProp properties;
  // What untouched properties tell: no name, and -1 for parent, colour and layer. It starts with a
  // line feed, since it follows the release on the same line.
  const std::string head =
      "\n<EntityName></EntityName>\n<ParentID>-1</ParentID>\n<Color>-1,-1,-1</Color>\n"
      "<LayerNumber>-1</LayerNumber>\n";
  // The release is the enumeration's value plus 10: 20 is told as V5R30.
  CLogFile::InitCatpart(KvWV5Rx{20}, &properties, part);
  ExpectEntry("INITIALIZECATPART", -1,
              "<Release>V5R30</Release>" + head +
                  "<Visibility>KvW_SHOW</Visibility>\n<BodyType>PartBody</BodyType>\n"
                  "<MaterialProp></MaterialProp>\n");
  properties.visibility = KvW_HIDE;
  // 7 is told as HybridBodySet, the word that 1 has as well.
  properties.bodyType = 7;
  const KvWMaterial material = Material(nullptr);
  properties.SetMaterial(&material);
  // As above, the function must append and leave the start alone.
  std::string text = "before";
  EXPECT_EQ(CLogFile::BodyProp_LogFile(&properties, text, -1), text);
  EXPECT_EQ(text, Reals("before" + head +
                        "<Visibility>KvW_HIDE</Visibility>\n<BodyType>HybridBodySet</BodyType>\n"
                        "<MaterialProp><Name>Steel</Name>\n<InheritanceMode>0</InheritanceMode>\n" +
                        kNoAnalysis + kRendering + "</MaterialProp>\n"));
  // The sum must be made in a type wider than int, as 2147483647 plus 10 does not fit. Null
  // properties leave the release alone in the entry.
  CLogFile::InitCatpart(KvWV5Rx{INT_MAX}, nullptr, part);
  ExpectEntry("INITIALIZECATPART", -1, "<Release>V5R2147483657</Release>");
}

}  // namespace
}  // namespace norvlumo::testing
