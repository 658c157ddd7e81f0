/*
 * Makes random materials for a host and compares them with what the reader finds on a feature or
 * in a material document. One table, indexed by the kind of analysis, tells how to make an
 * analysis, how many values it has and how to read them, so filling and comparing stay in step.
 * The comparisons build on one another: a document's and a linked material's both end in the one
 * that checks name, look and analysis.
 */
#include "tests/memory/materials.h"

#include <algorithm>
#include <array>
#include <memory>
#include <span>
#include <vector>

#include "tests/memory/shaders.h"
#include "tests/memory/textures.h"

namespace norvlumo::memory {
namespace {

// Gives each analysis class a plain function of one type, so that the table can hold its address.
template <typename Analysis>
KvWAnalysis* New() {
  return new Analysis;
}

// The values of an analysis follow its kind. Those of an orthotropic one are compared up to the yield
// strength, which the reader lacks.
struct AnalysisKind {
  // How many doubles ValuesOf spans, which are both filled at random and compared.
  KvWAnalysis* (*make)();
  std::size_t values;
  CKv_ERROR (*read)(const CKvAnalysisMaterial& from, std::span<double> to);
};
// The place of a row must equal the analysisKind of what it makes, because both ValuesOf and
// Compare index by that kind. The second row reads 18 values but compares 17, which leaves the
// last one read out.
constexpr AnalysisKind kAnalyses[] = {
    {New<KvWIsotropicMaterial>, 5,
     [](auto& from, auto to) { return from.GetIsotropicProperties(to.template first<5>()); }},
    {New<KvWOrthotropicMaterial2D>, 17,
     [](auto& from, auto to) { return from.GetOrthotropicProperties(to.template first<18>()); }},
    {New<KvWFiberMaterial>, 14,
     [](auto& from, auto to) { return from.GetFiberProperties(to.template first<14>()); }},
    {New<KvWHoneyCombMaterial>, 7,
     [](auto& from, auto to) { return from.GetHoneyCombProperties(to.template first<7>()); }},
    {New<KvWOrthotropicMaterial3D>, 20,
     [](auto& from, auto to) { return from.GetOrthotropic3DProperties(to.template first<20>()); }},
    {New<KvWAnIsotropicMaterial>, 13,
     [](auto& from, auto to) { return from.GetAnisotropicProperties(to.template first<13>()); }},
};
// The cast serves only to find the first double; the row of the real kind gives the length. A
// count greater than the doubles of that kind would reach past the object.
std::span<double> ValuesOf(KvWAnalysis& analysis) {
  return {&static_cast<KvWIsotropicMaterial&>(analysis).youngModulus,
          kAnalyses[static_cast<std::size_t>(analysis.analysisKind)].values};
}

void CompareRendering(StoryTeller& story, const std::string& where, const KvWRendering& said,
                      const CKvRenderingMaterial& read) {
  // The two sides name the same things differently, so the arrays pair them by position:
  // ambientCoefficient with luminosity, roughness with specularExponent. A member moved in one
  // array has to move in the other.
  const KvWLighting& light = said.lighting;
  CKvRmaLighting seen;
  read.GetLighting(seen);
  story.Compare(
      "material: coefficients", where,
      std::array{light.ambientCoefficient, light.diffuseCoefficient, light.specularCoefficient,
                 light.roughness, light.transparencyCoefficient, light.refraction, light.reflectivity},
      std::array{seen.luminosity, seen.contrast, seen.shininess, seen.specularExponent, seen.transparency,
                 seen.refraction, seen.reflectivity});
  story.Compare(
      "material: colours", where,
      std::array{light.ambientColor, light.diffuseColor, light.specularColor, light.transparencyColor},
      std::array{seen.ambientColor, seen.diffuseColor, seen.specularColor, seen.transparencyColor});

  CompareTexture(story, where, said, read);
  std::unique_ptr<CKvRmaShader> shader;
  read.GetShader(shader);
  Compare(story, where, said.shader, shader.get());
}

}  // namespace

KvWMaterial AnyMaterial(Choices& choices, int release) {
  KvWMaterial material;
  material.name = CopyText(choices.Word().c_str());
  material.inheritanceMode = static_cast<KvWMaterialInheritanceMode>(choices.Number(0, 2));
  KvWLighting& light = material.rendering.lighting;
  for (double* coefficient :
       {&light.ambientCoefficient, &light.diffuseCoefficient, &light.specularCoefficient, &light.roughness,
        &light.transparencyCoefficient, &light.reflectivity}) {
    *coefficient = choices.Real(0, 1);
  }
  // Drawn apart from the other coefficients, as it runs from 1 to 3 and they run from 0 to 1.
  light.refraction = choices.Real(1, 3);
  for (KvWColor* color :
       {&light.ambientColor, &light.diffuseColor, &light.specularColor, &light.transparencyColor}) {
    *color = choices.Color();
  }
  choices.Perhaps("texture", 3, [&](Choices& part) { SetAnyTexture(part, material.rendering); });
  // A material for a release before 19 never gets a shader.
  if (release >= 19) {
    choices.Perhaps("shader", 3, [&](Choices& part) { SetAnyShader(part, material.rendering); });
  }
  // Older releases know fewer kinds.
  material.analysis = release >= 14 ? choices.Of(kAnalyses).make() : kAnalyses[0].make();
  // Fills just what the kind has: 5 values for the first row, 20 for the fifth.
  for (double& value : ValuesOf(*material.analysis)) value = choices.Real(1, 9999);
  return material;
}

void Compare(StoryTeller& story, const std::string& where, const KvWMaterial& said,
             const CKvMaterialFeature* read) {
  std::string name;
  if (read == nullptr || read->GetLabel(name) != CKV_DONE) {
    // Ends here, since everything below needs the feature.
    return story.Compare("material: one", where, said.name, "none");
  }
  story.Compare("material: name", where, said.name, name);

  std::unique_ptr<CKvRenderingMaterial> rendering;
  read->GetRenderingMaterial(rendering);
  story.Compare("material: its look", where, true, rendering != nullptr);
  if (rendering != nullptr) CompareRendering(story, where, said.rendering, *rendering);

  std::unique_ptr<CKvAnalysisMaterial> analysis;
  read->GetAnalysisMaterial(analysis);
  // Stays -1 without an analysis, which matches no row of the table. The return below then keeps
  // the missing analysis from being used and the table from being indexed with it.
  std::int32_t kind = -1;
  if (analysis != nullptr) analysis->GetAnalysisKind(kind);
  story.Compare("material: kind of analysis", where, said.analysis->analysisKind, kind);
  if (kind != said.analysis->analysisKind) return;
  // As long as the longest row needs. A new kind with more values needs more room here.
  std::array<double, 20> values{};
  const AnalysisKind& row = kAnalyses[static_cast<std::size_t>(kind)];
  row.read(*analysis, values);
  story.Compare("material: values of its analysis", where, ValuesOf(*said.analysis),
                std::span(values).first(row.values));
}

// Checks first how the material is borne. If both sides have a link, it follows the path and
// number that were read, not those said, so a wrong link shows up in the material it leads to.
void Compare(StoryTeller& story, const std::string& where, const SaidMaterial& said,
             const CKvMaterialFeature* read, const std::string& materialDocument) {
  if (read == nullptr) return story.Compare("material: one", where, said.material.name, "none");
  // Values that the reader leaves untouched: -1 is none of the modes 0 to 2 that AnyMaterial
  // draws.
  std::int32_t mode = -1, isLink = 0;
  read->GetInheritance(mode);
  story.Compare("material: inheritance", where, said.material.inheritanceMode, mode);
  read->GetAsLink(isLink);
  story.Compare("material: as a link", where, said.linkId > 0, isLink > 0);
  // Without a link on both sides, the feature itself is compared. A link that was said but not
  // read has already been told above.
  if (said.linkId == 0 || isLink <= 0) return Compare(story, where, said.material, read);

  std::string path;
  std::int32_t id = -1;
  read->GetMaterialLink(path, id);
  story.Compare("material: its document", where, materialDocument, path);
  const CKvMaterialDocument document(path);
  std::unique_ptr<CKvMaterialFeature> linked;
  // If nothing is found under the number, the pointer stays null and the comparison tells "none".
  document.GetMaterial(id, linked);
  Compare(story, where, said.material, linked.get());
}

// Puts the materials of all families into one list, family by family, and pairs it with what was
// said by position.
void Compare(StoryTeller& story, const std::string& path, const std::vector<SaidMaterial>& said) {
  const CKvMaterialDocument document(path);
  std::vector<std::unique_ptr<CKvMaterialFeature>> read;
  std::uint32_t families = 0;
  document.GetFamilyCount(families);
  for (std::uint32_t i = 0; i < families; ++i) {
    std::unique_ptr<CKvMaterialFamily> family;
    document.GetFamily(i, family);
    std::uint32_t materials = 0;
    // A family that is not there counts no materials, so the loop below never touches it.
    if (family) family->GetMaterialCount(materials);
    // The place is made before the reader fills it. A material that fails to read stays as null,
    // keeps its position and is told as "none".
    for (std::uint32_t k = 0; k < materials; ++k) family->GetMaterial(k, read.emplace_back());
  }
  story.Compare("material document: number of materials", path, said.size(), read.size());
  // Goes on when the numbers differ, but only as far as both lists reach.
  for (std::size_t i = 0; i < std::min(said.size(), read.size()); ++i) {
    Compare(story, "material document", said[i].material, read[i].get());
  }
}

}  // namespace norvlumo::memory
