// Materials: every side of each that a document holds and applies, or that a material document lists. Real
// parts also keep remains of materials that nothing has any more.
#include <array>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <utility>

#include "norvlumo/reader.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

// Gets a part by its getter and hands over its ownership. The status is dropped, so callers test
// the pointer, which is null unless the getter sets it.
template <typename Owner, typename Result>
std::unique_ptr<Result> TakeFrom(const Owner& owner,
                                 CKv_ERROR (Owner::*get)(std::unique_ptr<Result>&) const) {
  std::unique_ptr<Result> result;
  (owner.*get)(result);
  return result;
}

// Null unless all values of its kind are read.
const double* AskDensity(const CKvAnalysisMaterial& analysis, std::span<double, 20> values) {
  // Tries one kind of analysis after another, and the first that is read decides. All write to the
  // front of the same buffer, and the density sits at a different index in each: an isotropic
  // material fills 5 values and has it at index 2. The result points into the caller's buffer,
  // which must outlive it.
  if (analysis.GetIsotropicProperties(values.first<5>()) == CKV_DONE) return &values[2];
  if (analysis.GetOrthotropicProperties(values.first<18>()) == CKV_DONE) return &values[6];
  if (analysis.GetFiberProperties(values.first<14>()) == CKV_DONE) return &values[5];
  if (analysis.GetHoneyCombProperties(values.first<7>()) == CKV_DONE) return &values[3];
  if (analysis.GetOrthotropic3DProperties(values) == CKV_DONE) return &values[9];
  return analysis.GetAnisotropicProperties(values.first<13>()) == CKV_DONE ? &values[6] : nullptr;
}

void AskPattern(const CKvDrawingMaterial& drawing) {
  std::string text;
  double angle = 0, pitch = 0, offset = 0;
  std::int32_t number = 0, other = 0;
  std::uint32_t count = 0;
  CKvDrawingMaterial::Color color;
  drawing.GetPatternKind(number);
  drawing.GetHatchingCount(count);
  // Asks one index past the last hatching as well, so a count of 0 still makes one call.
  for (std::uint32_t i = 0; i <= count; ++i)
    drawing.GetHatching(i, text, angle, pitch, offset, color, number, other);
  drawing.GetDotting(pitch, number, color);
  drawing.GetColoring(color);
  drawing.GetMotif(text, angle, pitch);
}

// Nodes can form a cycle, so only so many shaders are asked.
void AskShader(const CKvRmaShader& shader, int& shadersLeft) {
  // The budget is shared by reference through the whole walk, so it limits the total number of
  // shaders and not just the depth. With 64 at the start, the 65th shader returns here.
  if (--shadersLeft < 0) return;
  std::int32_t kind = 0;
  shader.GetShaderKind(kind);
  for (std::int32_t i = 0; i < shader.GetParameterCount(); ++i) {
    std::unique_ptr<CKvRmaParameter> parameter;
    if (shader.GetParameter(i, parameter) != CKV_DONE) continue;
    const char* typeName = nullptr;
    std::string name;
    KvMaterialColor color;
    double intensity = 0;
    KvRmaValue value;
    parameter->GetTypeName(typeName);
    Touch(typeName);
    parameter->GetName(name);
    parameter->GetColor(color, intensity);
    parameter->GetValue(value);
    // The node is owned by this scope and stays alive until the recursion into it returns.
    if (const auto node = TakeFrom(*parameter, &CKvRmaParameter::GetConnectedShader))
      AskShader(*node, shadersLeft);
  }
}

void AskISL(const CKvRenderingMaterial& rendering) {
  std::string text;
  KvMaterialColor color;
  double real = 0;
  std::int32_t colors = 0, reals = 0, texts = 0;
  rendering.GetISLFile(text);
  rendering.GetISLColorCount(colors);
  rendering.GetISLFloatCount(reals);
  rendering.GetISLStringCount(texts);
  // One loop serves all three lists, since the sum is at least as large as each count. With 2
  // colors, 1 real and no text, each getter is asked -1 to 3, which includes indices outside its
  // own list.
  for (std::int32_t i = -1; i <= colors + reals + texts; ++i) {
    rendering.GetISLColorName(i, text);
    rendering.GetISLColorValue(i, color, real);
    rendering.GetISLFloatName(i, text);
    rendering.GetISLFloatValue(i, real);
    rendering.GetISLStringName(i, text);
    rendering.GetISLStringValue(i, text);
  }
}

// Tells whether the lighting and the texture are read.
bool AskRendering(const CKvRenderingMaterial& rendering) {
  // Deduces the type of the output from the getter, gives it a zeroed value and keeps only whether
  // the call succeeded.
  const auto isRead = [&]<typename Values>(CKv_ERROR (CKvRenderingMaterial::*get)(Values&) const) {
    Values values{};
    return (rendering.*get)(values) == CKV_DONE;
  };
  using Side = CKvRenderingMaterial;
  // The results of these two are dropped: they are asked, but have no part in the answer.
  isRead(&Side::GetPreviewSize);
  isRead(&Side::GetAdaptativCoeff);
  AskISL(rendering);
  int shadersLeft = 64;
  if (const auto shader = TakeFrom(rendering, &Side::GetShader)) AskShader(*shader, shadersLeft);

  std::int32_t kind = 0;
  rendering.GetTextureType(kind);
  // Adds up how many of the six texture getters succeed. All are asked whatever the kind, so that
  // a texture read under the wrong kind shows as well.
  const int textures = isRead(&Side::GetImageTexture) + isRead(&Side::GetMarbleTexture) +
                       isRead(&Side::GetVeinTexture) + isRead(&Side::GetAlternateVeinTexture) +
                       isRead(&Side::GetRockTexture) + isRead(&Side::GetChessTexture);
  // A kind from kImage to kChess needs exactly one texture, another kind needs none. An image
  // whose getter succeeds together with a second one counts 2 and so fails.
  return isRead(&Side::GetLighting) && textures == (kind >= Side::kImage && kind <= Side::kChess ? 1 : 0);
}

// Serves both the materials applied in a document and those listed in a material document.
// Problems go to the report, while the answer holds the name and, if it is read, the density.
Json AskMaterial(const CKvMaterialFeature& material, Report& report) {
  std::string name;
  if (material.GetLabel(name) != CKV_DONE) report.Problem("a material has no label");
  Json::Object answer{{"name", name}};

  const auto rendering = TakeFrom(material, &CKvMaterialFeature::GetRenderingMaterial);
  // A material must have a look, so its absence is a problem. The drawing, composite and analysis
  // sides below may be missing without one.
  if (!rendering || !AskRendering(*rendering))
    report.Problem("the look of the material " + name + " is not read");
  if (const auto drawing = TakeFrom(material, &CKvMaterialFeature::GetDrawingMaterial)) AskPattern(*drawing);
  if (const auto composite = TakeFrom(material, &CKvMaterialFeature::GetCompositeMaterial)) {
    CKvCompositeParameters parameters;
    composite->GetParameters(parameters);
  }
  if (const auto analysis = TakeFrom(material, &CKvMaterialFeature::GetAnalysisMaterial)) {
    // Not initialised, and declared here because the pointer from AskDensity refers into it.
    std::array<double, 20> values;
    if (const double* density = AskDensity(*analysis, values)) {
      answer.emplace_back("density", *density);
    } else {
      report.Problem("the analysis of the material " + name + " lacks values");
    }
  }
  return answer;
}

// Else a catalogue has it, or the product inside that passes it on, and answers for it.
bool LiesInThisDocument(const CKvSpecObject* bearer) {
  // The link is sought on the first entry of the bearer's extensions, or on the bearer itself
  // where that list gives nothing.
  const CKvSpecObject* listed = CKvSpecObject::GetReferencedObject(bearer, "ListOfExtensions", 0);
  const CKvSpecObject* applied =
      CKvSpecObject::GetReferencedObject(listed == nullptr ? bearer : listed, "PositionedMaterialLink", 0);
  return CKvSpecObject::FindInt(applied, "MaterialLink") == 0;
}

}  // namespace

// Goes through the features of the material block and asks about each material linked from them
// that lies in this document, once for each id.
void AskMaterials(const WholeDocument& document, Report& report) {
  const CKvSpecBlock* block = document.FindBlock("CATMaterialCont");
  Json::Array materials;
  std::set<std::int32_t> asked;
  for (std::int32_t i = 0; i < CKvSpecBlock::GetFeatureCount(block); ++i) {
    const CKvSpecObject* bearer = CKvSpecBlock::GetFeature(block, i);
    const CKvMaterialFeature material(&document, CKvSpecObject::GetSignedId(bearer), block, false);
    std::string path;
    // The id starts at -1, so a feature for which no link is read fails the test for id >= 0
    // below.
    std::int32_t id = -1, asLink = 0;
    material.GetMaterialLink(path, id);
    material.GetAsLink(asLink);
    // The insertion stands last because it has an effect: an id is marked as asked only when its
    // material lies here. Several bearers of one material then yield a single answer.
    if (id >= 0 && LiesInThisDocument(bearer) && asked.insert(id).second)
      materials.push_back(AskMaterial(material, report));
  }
  report.Set("materials", std::move(materials));
}

// Collects the materials of all families into one flat list, and the names and sizes of the
// families into another.
void AskMaterialDocument(const std::string& path, Report& report) {
  const CKvMaterialDocument document(path);
  std::array<std::uint8_t, 16> identifier;
  std::uint32_t familyCount = 0;
  // The first failure skips the checks after it, and one problem is reported for any of them. The
  // survey still goes on: with no family count read the loop does not run and both lists are set
  // empty.
  if (document.GetError() != ReaderError::kNone || document.GetFamilyCount(familyCount) != CKV_DONE ||
      document.GetMaterialContainerId(identifier) != CKV_DONE) {
    report.Problem("it does not open as a material document");
  }
  Json::Array families, materials;
  for (std::uint32_t i = 0; i < familyCount; ++i) {
    std::unique_ptr<CKvMaterialFamily> family;
    if (document.GetFamily(i, family) != CKV_DONE) continue;
    std::uint32_t count = 0;
    family->GetMaterialCount(count);
    for (std::uint32_t k = 0; k < count; ++k) {
      std::unique_ptr<CKvMaterialFeature> material;
      if (family->GetMaterial(k, material) == CKV_DONE) materials.push_back(AskMaterial(*material, report));
    }
    // This is the number the family states, so it can exceed the materials added above if some of
    // them fail to be read.
    families.emplace_back(Json::Object{{"name", family->GetLabel()}, {"materials", count}});
  }
  report.Set("materials", std::move(materials));
  report.Set("families", std::move(families));
}

}  // namespace norvlumo::testing
