// What can bear a material in a part, and which material it has in the end.
#include "tests/materials/material_fixture.h"
#include "tests/support/shape_host.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// Runs each test once per release. The tests add bodies, solids, sheets and curves to a part, give
// them materials, and then compare the whole list of bearers found in the written file, so a
// material borne by something unexpected fails as well.
class Bearers : public MaterialHost {
protected:
  // Closes the part. Of each bearer its name, the text of its literal, and its material.
  std::vector<std::string> CloseAndList() {
    // The part must be closed first, since the list comes from reading the written file.
    Close();
    const WholeDocument part(part_);
    EXPECT_EQ(part.GetFailure(), "");
    std::vector<std::string> lines;
    for (const auto& [id, material] : AppliedMaterials(part)) {
      const CKvSpecObject* bearer = CKvSpecBlock::FindFeature(part.GetPartBlock(), std::uint32_t(id));
      // The bearer refers to a literal that holds the material's name as text. A question mark
      // stands for a missing text. With the description behind it, a line reads "MechanicalTool
      // Gold Gold", or "Open_body Steel ->4" for a link to material 4.
      const CKvSpecObject* literal = CKvSpecObject::GetReferencedObject(bearer, "MaterialLiteral", 0);
      lines.push_back(std::string(CKvSpecObject::GetName(bearer)) + " " +
                      CKvSpecVal::GetString(CKvSpecObject::GetLiteralValue(literal), 0).value_or("?") + " " +
                      Describe(*material));
    }
    return lines;
  }

  // ASSERT_GT leaves only this helper when it fails, not the calling test. With isVolume set, the
  // bearer is listed as GSMTriDim and keeps a material of its own.
  void AddSolid(CKvWSolidBody& solid, bool isVolume = false) {
    const int lump = host_.Lump({host_.Shell(host_.Faces(Box()))});
    ASSERT_GT(solid.CreateEntity(1, &lump, nullptr, nullptr, isVolume), 0);
  }
  void AddSheet(CKvWSheetBody& sheet) {
    const CellHooks colored{.onFace = [](CKvWFace& face, int) { face.SetColor({1, 2, 3}); }};
    const int shell = host_.Shell(host_.Faces(Box(), colored), false);
    ASSERT_GT(sheet.CreateEntity(1, &shell, nullptr, nullptr), 0);
  }
  // Returns the result unchecked, because some tests expect a refusal such as -6106 here.
  // BeginBody is the variant that insists on success and makes the new body current.
  int AddBody(int kind, const KvWMaterialGeneric* material) {
    KvWBodyProp properties;
    properties.bodyType = kind;
    properties.SetMaterial(material);
    return Module().CreateCurrentBody(&properties, 0);
  }
  void BeginBody(int kind, const KvWMaterialGeneric* material) {
    ASSERT_GE(Module().SetCurrentBody(AddBody(kind, material)), 0);
  }
  // Callers may pass a temporary, and the properties are local too, so the part must have taken
  // what it needs before this returns.
  void GivePart(const KvWMaterialGeneric& material) {
    KvWFileProperties properties;
    properties.displayProperties = new KvWDisplayProp;
    properties.displayProperties->SetMaterial(&material);
    ASSERT_EQ(Module().SetFileProperties(properties), 0);
  }

  ShapeHost host_;
  KvWMaterial steel_ = NamedMaterial("Steel"), gold_ = NamedMaterial("Gold");
};
INSTANTIATE_TEST_SUITE_P(Releases, Bearers,
                         ::testing::Values(kR10, kR11, kR12, kR13, kR14, kR15, kR16, kR17, kR18, kR19, kR20,
                                           kR21, kR23, kR32));

// Each solid's material ends up at a MechanicalTool, in place of the steel the first body began
// with, while the sheet bears its own as GSMBiDim.
TEST_P(Bearers, SolidsGiveTheirMaterialToTheirBodiesAndSheetsKeepIt) {
  KvWShader shader;
  gold_.rendering.SetShader(KvWShaderType(2), &shader);
  BeginPart(kPartBody, &steel_);
  // A material with an empty name is written as "New Material", which is what the first line of
  // the list expects.
  GivePart(NamedMaterial(""));
  CKvWSolidBody first, second;
  CKvWSheetBody sheet;
  AddSolid(first);
  AddSolid(second);
  AddSheet(sheet);
  EXPECT_EQ(first.SetMaterial(&gold_), 0) << "in place of its body's, and silent about the shader";
  EXPECT_EQ(second.SetMaterial(&steel_), 0);
  // Before kR19 the sheet answers -6104 for a material with a shader, but still takes it: the list
  // below shows its gold for every release.
  EXPECT_EQ(sheet.SetMaterial(&gold_), GetParam() < kR19 ? -6104 : 0);
  // A second material for the same solid or sheet is refused with -6100, and the first one stays.
  EXPECT_EQ(first.SetMaterial(&steel_), -6100);
  EXPECT_EQ(sheet.SetMaterial(&steel_), -6100);
  EXPECT_THAT(CloseAndList(),
              ElementsAre(::testing::EndsWith(" New Material New Material"), "MechanicalTool Gold Gold",
                          "MechanicalTool Steel Steel", "GSMBiDim Gold Gold"));

  // As a host asks for them.
  CKvManager* manager = nullptr;
  CKvPart* opened = nullptr;
  const LoadOptionsStruct options{.loadMaterials = 1, .loadFeatures = 1};
  GetReaderManager(manager);
  manager->OpenPart(part_.c_str(), nullptr, opened, ::DocumentKind::kProbe, &options);
  // OpenPart hands over a raw pointer, and the test deletes the part through this one.
  const std::unique_ptr<CKvPart> part(opened);
  std::unique_ptr<CKvMaterialFeature> material;
  ASSERT_EQ(part->GetMaterial(material), 0);
  std::vector labels{LabelOf(*material)};
  for (const CKvGroup* group : part->GetBodyGroups()) {
    // Groups may be null or have no material; both are passed over. IsSupersetOf allows further
    // labels but needs two separate groups with Gold.
    if (group != nullptr && group->GetMaterial(material) == 0) labels.push_back(LabelOf(*material));
  }
  EXPECT_THAT(labels, ::testing::IsSupersetOf({"New Material", "Gold", "Gold", "Steel"}));
}

// The body keeps the diffuse colour -5,0,0 as it is, while the line made with the same material
// gets 255,255,255. The specular colour has no negative component and stays 0,1,2 in both, so each
// colour is judged by itself.
TEST_P(Bearers, CurvesMakeColorsWithANegativeComponentWhite) {
  gold_.rendering.lighting.diffuseColor = {-5, 0, 0};
  gold_.rendering.lighting.specularColor = {0, 1, 2};
  BeginPart(kPartBody, &gold_);
  EXPECT_EQ(AddLine(gold_), 0);
  Close();
  std::vector<KvMaterialColor> colors;
  const WholeDocument part(part_);
  for (const auto& [id, material] : AppliedMaterials(part)) {
    CKvRmaLighting light;
    Take(*material, &CKvMaterialFeature::GetRenderingMaterial)->GetLighting(light);
    colors.insert(colors.end(), {light.diffuseColor, light.specularColor});
  }
  EXPECT_THAT(colors, ElementsAre(KvMaterialColor{-5, 0, 0}, KvMaterialColor{0, 1, 2},
                                  KvMaterialColor{255, 255, 255}, KvMaterialColor{0, 1, 2}));
}

// Unlike solids, volumes do not change the material of the set around them: the set keeps steel
// though its first volume is gold. The kind of the first body depends on the release, so only the
// end of its line is compared.
TEST_P(Bearers, VolumesOfOneSetHaveTheirOwn) {
  BeginPart(GetParam() < kR14 ? kPartBody : kHybridBody);
  CKvWSolidBody solid, volume, another;
  AddSolid(solid);
  EXPECT_EQ(solid.SetMaterial(&steel_), 0);
  BeginBody(kSet, &steel_);
  AddSolid(volume, true);
  AddSolid(another, true);
  EXPECT_EQ(volume.SetMaterial(&gold_), 0);
  EXPECT_EQ(another.SetMaterial(&steel_), 0);
  EXPECT_EQ(AddLine(gold_), 0);
  EXPECT_THAT(CloseAndList(),
              ElementsAre(::testing::EndsWith(" Steel Steel"), "Open_body Steel Steel", "GSMTriDim Gold Gold",
                          "GSMTriDim Steel Steel", "GSMLine Gold Gold"));
}

// No material document exists, so material 4 cannot be found. The part accepts the link without
// complaint, bodies, solids and sheets refuse it with codes that depend on the release, and in the
// end neither a bearer nor the material container is written.
TEST_P(Bearers, LinksThatLeadNowhereAreRefused) {
  BeginPart();
  KvWMaterialAsLink link = LinkTo(4);
  GivePart(link);
  EXPECT_EQ(AddBody(kPartBody, &link), -6106);
  CKvWSolidBody solid;
  CKvWSheetBody sheet;
  AddSolid(solid);
  AddSheet(sheet);
  EXPECT_EQ(solid.SetMaterial(&link), GetParam() < kR19 ? -6106 : -1);
  EXPECT_EQ(sheet.SetMaterial(&link), GetParam() < kR19 ? -6220 : -1);
  EXPECT_THAT(CloseAndList(), IsEmpty());
  EXPECT_EQ(WholeDocument(part_).FindBlock("CATMaterialCont"), nullptr);
}

class Links : public Bearers {};
INSTANTIATE_TEST_SUITE_P(Releases, Links, ::testing::Values(kR19, kR20, kR32));

TEST_P(Links, EveryKindOfFirstBodyTakesOneWhetherOrNotItHadAMaterial) {
  KvWShader shader;
  gold_.rendering.SetShader(KvWShaderType(1), &shader);  // its records follow the positioned material
  for (const auto& [kind, name] : {std::pair{kSet, "Open_body"},
                                   {kHybridBody, "HybridBody"},
                                   {kPartBody, "MechanicalTool"},
                                   {kOrderedSet, "Open_body"}}) {
    // The cast gives both elements the same type; with a bare nullptr the compiler could not
    // deduce the type of the list.
    for (const KvWMaterial* before : {&gold_, static_cast<KvWMaterial*>(nullptr)}) {
      BeginPart(kind, before);
      ASSERT_GT(Module().CreateLinkedMaterialDoc(library_.c_str()), 0);
      // The result is the material's id in the library. Passing true also gives the material to
      // the current body; the calls with false only make it available to links.
      EXPECT_EQ(Module().AddMaterialToLinkedFile(&steel_, true), 4);
      EXPECT_THAT(CloseAndList(), ElementsAre(name + std::string(" Steel ->4"))) << kind;
    }
  }
}

// The set's steel is written before the twenty wires, and its replacement comes after them. The
// list has 1 + 20 lines, and the wires must still have their own materials.
TEST_P(Links, ASetGetsAnotherMaterialAfterManyWereWritten) {
  BeginPart(kSet, &steel_);
  for (int i = 0; i < 20; ++i) {
    KvWMaterial material = NamedMaterial("Wire " + std::to_string(i));
    EXPECT_EQ(AddLine(material), 0);
  }
  Module().CreateLinkedMaterialDoc(library_.c_str());
  EXPECT_EQ(Module().AddMaterialToLinkedFile(&gold_, true), 4);
  const std::vector<std::string> bearers = CloseAndList();
  ASSERT_EQ(bearers.size(), 21U);
  EXPECT_EQ(bearers.front(), "Open_body Gold ->4");
  EXPECT_THAT(bearers.back(), ::testing::EndsWith(" Wire 19 Wire 19"));
}

TEST_P(Links, DoNotAnswerWithAMaterialOfThePartThatHasTheirId) {
  BeginPart(kSet);
  Module().CreateLinkedMaterialDoc(library_.c_str());
  Module().AddMaterialToLinkedFile(&steel_, false);
  KvWMaterialAsLink link = LinkTo(Module().AddMaterialToLinkedFile(&steel_, false));
  // The link carries an id of the library. Each line adds records to the part until the gold's own
  // id there is the same number, which the check on referenceMaterialId confirms before anything
  // is concluded from it.
  for (int i = 0; i < 3; ++i) ASSERT_EQ(AddLine(link), 0);  // their records bring the next one to that id
  ASSERT_EQ(AddLine(gold_), 0);
  Close();

  const WholeDocument part(part_);
  CKvSpecBlock* block = part.FindBlock("CATMaterialCont");
  ASSERT_EQ(LabelOf(CKvMaterialFeature(&part, link.referenceMaterialId, block, true)), "Gold");
  const auto applied = AppliedMaterials(part);
  const CKvMaterialFeature& linked = *applied.begin()->second;
  // Whichever value AsLink has, the linked material must not be looked up among the part's own,
  // where its id would find the gold. The values are changed in the loaded block, not in the file.
  for (const int asLink : {1, 0}) {
    for (const CKvSpecObject* object : ObjectsOf(block)) {
      CKvSpecAttribute* attribute = CKvSpecObject::FindAttribute(object, "AsLink");
      if (attribute != nullptr) attribute->SetValue(block->GetArena().Make<CKvSpecValInt>()).AddInt(asLink);
    }
    std::string label;
    EXPECT_EQ(linked.GetLabel(label), CKV_OBJECT_MISSING);
    EXPECT_EQ(Take(linked, &CKvMaterialFeature::GetAnalysisMaterial), nullptr);
  }
  EXPECT_EQ(LabelOf(*applied.rbegin()->second), "Gold");
}

TEST_P(Links, KeepTheirNamesWhenTheMaterialDocumentClosesFirst) {
  BeginPart();
  KvWMaterialAsLink link = LinkTo(4), unknown = LinkTo(5);
  // The link is given before the library exists, and is resolved later: the first line of the list
  // ends with Steel.
  GivePart(link);
  const int library = Module().CreateLinkedMaterialDoc(library_.c_str());
  ASSERT_EQ(Module().AddMaterialToLinkedFile(&steel_, false), 4);
  CKvWSolidBody solid;
  CKvWSheetBody sheet;
  AddSolid(solid);
  AddSheet(sheet);
  // A refused link does not count as the solid's material, so the next call succeeds instead of
  // returning -6100.
  EXPECT_EQ(solid.SetMaterial(&unknown), -6106);
  EXPECT_EQ(solid.SetMaterial(&link), 0);
  // From here on the library is closed, yet the part still tells id 4 from the unknown 5 and still
  // knows the name Steel.
  ASSERT_GE(Module().CloseV5File(library), 0);
  EXPECT_EQ(sheet.SetMaterial(&unknown), -6106);
  EXPECT_EQ(sheet.SetMaterial(&link), 0);
  EXPECT_EQ(AddLine(link), 0);
  EXPECT_EQ(AddBody(kSet, &unknown), -6106);
  BeginBody(kSet, &link);
  EXPECT_THAT(CloseAndList(), ElementsAre(::testing::EndsWith(" Steel ->4"), "MechanicalTool Steel ->4",
                                          "GSMBiDim Steel ->4", "GSMLine Steel ->4", "Open_body Steel ->4"));
}

}  // namespace
}  // namespace norvlumo::testing
