// Materials that the library writes come back, and those of real parts have all their sides.
#include <cstring>
#include <map>

#include "norvlumo/norvlumo.h"
#include "tests/reader/part/part_fixture.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using AppliedMaterials = std::map<std::string, std::unique_ptr<CKvMaterialFeature>>;

AppliedMaterials MaterialsByLabel(CKvPart& part) {
  AppliedMaterials materials;
  const auto add = [&](std::unique_ptr<CKvMaterialFeature> material) {
    std::string label;
    std::int32_t asLink = 0;
    if (material == nullptr || (material->GetAsLink(asLink), asLink > 0)) return;
    material->GetLabel(label);
    materials[label] = std::move(material);
  };
  for (const CKvGroup* group : part.GetBodyGroups()) {
    if (group == nullptr) continue;
    CKvMaterialFeature* material = nullptr;
    group->GetMaterial(material);
    add(std::unique_ptr<CKvMaterialFeature>(material));
  }
  std::unique_ptr<CKvMaterialFeature> own;
  part.GetMaterial(own);
  add(std::move(own));
  return materials;
}

template <typename Side>
std::unique_ptr<Side> SideOfMaterial(const CKvMaterialFeature& material,
                                     CKv_ERROR (CKvMaterialFeature::*get)(Side*&) const) {
  Side* side = nullptr;
  (material.*get)(side);
  return std::unique_ptr<Side>(side);
}

// -1 unless all values of its kind are read.
double DensityOfMaterial(const CKvAnalysisMaterial& analysis) {
  std::array<double, 20> room{};
  const std::span values(room);
  if (analysis.GetIsotropicProperties(values.first<5>()) == CKV_DONE) return values[2];
  if (analysis.GetOrthotropicProperties(values.first<18>()) == CKV_DONE) return values[6];
  if (analysis.GetFiberProperties(values.first<14>()) == CKV_DONE) return values[5];
  if (analysis.GetHoneyCombProperties(values.first<7>()) == CKV_DONE) return values[3];
  if (analysis.GetOrthotropic3DProperties(values) == CKV_DONE) return values[9];
  return analysis.GetAnisotropicProperties(values.first<13>()) == CKV_DONE ? values[6] : -1;
}

template <typename Analysis>
KvWAnalysis* AnalysisOfDensity(double density) {
  auto* analysis = new Analysis;
  analysis->density = density;
  return analysis;
}

// Each in a set of its own, with its kind in its name, image and density.
void WriteMaterialsOfKinds(const std::string& path, int release, const std::vector<int>& kinds) {
  constexpr KvWAnalysis* (*kMakers[])(double) = {
      AnalysisOfDensity<KvWIsotropicMaterial>,     AnalysisOfDensity<KvWOrthotropicMaterial2D>,
      AnalysisOfDensity<KvWFiberMaterial>,         AnalysisOfDensity<KvWHoneyCombMaterial>,
      AnalysisOfDensity<KvWOrthotropicMaterial3D>, AnalysisOfDensity<KvWAnIsotropicMaterial>};
  const RunningSession session;
  CCatV5Module& module = session.Module();
  KvWBodyProp mainBody;
  mainBody.bodyType = 2;
  ASSERT_EQ(module.InitializeCATPart(&mainBody, KvWV5Rx(release), false), 0);
  const int document = module.CreateV5File(path.c_str(), false);
  for (const int kind : kinds) {
    KvWMaterial material;
    material.name = CopyText(std::to_string(kind).c_str());
    material.analysis = kMakers[kind](7860.0 + kind);
    material.rendering.lighting.diffuseColor = {10, 128, 255};
    KvWTextureImage image;
    std::strcpy(image.imagePath, (std::to_string(kind) + ".jpg").c_str());
    material.rendering.SetTexture(&image);
    KvWShader shader;
    ASSERT_EQ(material.rendering.SetShader(KvWShaderType(kind + 1), &shader), 0);
    KvWBodyProp set;
    set.bodyType = 0;
    set.SetMaterial(&material);
    ASSERT_GE(module.SetCurrentBody(module.CreateCurrentBody(&set, 0)), 0);
    CKvWLine3D line;
    ASSERT_GE(line.CreateEntity({0, 0, 1}, {3, 4, 1}, nullptr), 0);
    EXPECT_EQ(line.SetMaterial(&material), release < 9 ? -6104 : 0) << "older releases lose the shader";
  }
  ASSERT_GE(module.CloseV5File(document), 0);
}

class WrittenMaterials : public ::testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Releases, WrittenMaterials, ::testing::Values(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 22));

TEST_P(WrittenMaterials, ComeBackInEitherOrder) {
  const ScratchDirectory scratch;
  std::vector<int> kinds{0, 1, 2, 3, 4, 5};
  if (GetParam() < 4) kinds.resize(GetParam() == 0 ? 1 : 2);
  for (const char* name : {"up.CATPart", "down.CATPart"}) {
    WriteMaterialsOfKinds(scratch.File(name), GetParam(), kinds);
    EXPECT_EQ(WholeDocument(scratch.File(name)).GetFailure(), "");
    const auto part = OpenWholePart(scratch.File(name));
    ASSERT_NE(part, nullptr);
    EXPECT_EQ(part->GetError(), ReaderError::kNone);
    const AppliedMaterials materials = MaterialsByLabel(*part);
    ASSERT_EQ(materials.size(), kinds.size());
    for (const auto& [label, material] : materials) {
      const auto analysis = SideOfMaterial(*material, &CKvMaterialFeature::GetAnalysisMaterial);
      const auto rendering = SideOfMaterial(*material, &CKvMaterialFeature::GetRenderingMaterial);
      const auto drawing = SideOfMaterial(*material, &CKvMaterialFeature::GetDrawingMaterial);
      ASSERT_TRUE(analysis && rendering && drawing) << label;
      std::int32_t kind = 0;
      analysis->GetAnalysisKind(kind);
      EXPECT_EQ(std::to_string(kind), label);
      EXPECT_EQ(DensityOfMaterial(*analysis), 7860.0 + kind);
      CKvRmaLighting lighting;
      EXPECT_EQ(rendering->GetLighting(lighting), CKV_DONE);
      EXPECT_EQ(lighting.diffuseColor, (KvMaterialColor{10, 128, 255}));
      CKvRmaImageTexture image;
      EXPECT_EQ(rendering->GetImageTexture(image), CKV_DONE);
      EXPECT_EQ(image.fileName, label + ".jpg");
      drawing->GetPatternKind(kind);
      EXPECT_EQ(kind, CKvDrawingMaterial::kPlain);
    }
    std::ranges::reverse(kinds);
  }
}

TEST(MaterialDocument, HoldsWhatTheFirstBodyLinksTo) {
  const ScratchDirectory scratch;
  const std::string library = scratch.File("m.CATMaterial");
  int id = 0;
  {
    const RunningSession session;
    CCatV5Module& module = session.Module();
    KvWBodyProp mainBody;
    mainBody.bodyType = 2;
    module.InitializeCATPart(&mainBody, KvWV5Rx(12), false);
    const int document = module.CreateV5File(scratch.File("a.CATPart").c_str(), false);
    ASSERT_GT(module.CreateLinkedMaterialDoc(library.c_str()), document);
    KvWMaterial material;
    material.name = CopyText("Steel");
    material.analysis = AnalysisOfDensity<KvWFiberMaterial>(7860.0);
    KvWShader shader;
    material.rendering.SetShader(KvWShaderType(1), &shader);
    id = module.AddMaterialToLinkedFile(&material, true);
    CKvWLine3D line;
    ASSERT_GE(line.CreateEntity({0, 0, 1}, {3, 4, 1}, nullptr), 0);
    ASSERT_GE(module.CloseV5File(document), 0);
  }
  EXPECT_EQ(WholeDocument(scratch.File("a.CATPart")).GetFailure(), "");
  const WholeDocument part(scratch.File("a.CATPart"));
  const CKvSpecBlock* block = part.FindBlock("CATMaterialCont");
  constexpr std::int32_t kBearer = 4, kFirstBody = 9;
  EXPECT_EQ(CKvSpecBlock::FindFeature(block, kBearer)->GetExternalLinkId(), kFirstBody);
  std::string text;
  std::int32_t linked = 0;
  CKvMaterialFeature(&part, kBearer, block, false).GetMaterialLink(text, linked);
  EXPECT_THAT(text, ::testing::EndsWith("m.CATMaterial"));
  EXPECT_EQ(linked, id);

  const WholeDocument whole(library);
  ASSERT_EQ(whole.GetFailure(), "");
  const CKvMaterialDocument document(library);
  CKvMaterialFamily* family = nullptr;
  CKvMaterialFeature* listed = nullptr;
  EXPECT_EQ(document.GetFamily(1, family), kKvIndexOutsideList);
  EXPECT_EQ(document.GetMaterial(id + 1, listed), CKV_OBJECT_MISSING);
  ASSERT_EQ(document.GetFamily(0, family), CKV_DONE);
  ASSERT_EQ(std::unique_ptr<CKvMaterialFamily>(family)->GetMaterial(0, listed), CKV_DONE);
  const std::unique_ptr<CKvMaterialFeature> owner(listed);
  const CKvMaterialFeature& material = *listed;
  material.GetLabel(text);
  EXPECT_EQ(text, "Steel");
  const auto analysis = SideOfMaterial(material, &CKvMaterialFeature::GetAnalysisMaterial);
  ASSERT_NE(analysis, nullptr);
  EXPECT_EQ(DensityOfMaterial(*analysis), 7860.0);
}

TEST(RealMaterials, HaveALabelALookAndAllValuesOfTheirAnalysis) {
  NORVLUMO_NEED_SAMPLES();
  int count = 0;
  for (const std::string& path : Samples(".CATPart")) {
    const auto part = OpenWholePart(path);
    if (part == nullptr) continue;
    for (const auto& [label, material] : MaterialsByLabel(*part)) {
      SCOPED_TRACE(path + ": " + label);
      ++count;
      EXPECT_NE(label, "");
      const auto rendering = SideOfMaterial(*material, &CKvMaterialFeature::GetRenderingMaterial);
      CKvRmaLighting lighting;
      EXPECT_TRUE(rendering && rendering->GetLighting(lighting) == CKV_DONE);
      const auto analysis = SideOfMaterial(*material, &CKvMaterialFeature::GetAnalysisMaterial);
      EXPECT_GE(analysis ? DensityOfMaterial(*analysis) : 0.0, 0.0);
    }
  }
  EXPECT_GT(count, 0);
  RecordProperty("materials", count);
}

}  // namespace
}  // namespace norvlumo::testing
