// Journal entries of materials, of the properties of bodies and of the initialisation of parts.
#include <cstdint>

#include "norvlumo/format/lasting.h"
#include "norvlumo/journal/entry_text.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/session/document.h"

using norvlumo::EntryText;

namespace {

// The last element of a two-dimensional orthotropic material has another name in the entries of parts.
constexpr const char* kShearLimitTag = "ShearStressLimit_XY";
constexpr const char* kShearLimitTagOfParts = "ShearStressLimit";

// An analysis counts as what its kind says, as long as it is of that class.
template <typename Analysis>
const Analysis* As(const KvWAnalysis& analysis) {
  return analysis.analysisKind == Analysis().analysisKind ? dynamic_cast<const Analysis*>(&analysis)
                                                          : nullptr;
}

void AddAnalysis(EntryText& text, const KvWAnalysis& analysis, const char* shearLimitTag) {
  const auto open = [&](const char* kind) -> EntryText& {
    return text.Text("<Analysis Type = \"").Text(kind).Text("\">");
  };
  if (const auto* isotropic = As<KvWIsotropicMaterial>(analysis)) {
    open("Isotropic")
        .Joined(isotropic->youngModulus, isotropic->poissonRatio, isotropic->density, isotropic->shearModulus,
                isotropic->thermalExpansion);
  } else if (const auto* flat = As<KvWOrthotropicMaterial2D>(analysis)) {
    open("Orthotropic2D")
        .Element("YoungsModulus", flat->youngModulus11, flat->youngModulus22)
        .Element("PoissonRatio", flat->poissonRatio12)
        .Element("ShearModulus", flat->shearModulus12, flat->shearModulus1Z, flat->shearModulus2Z)
        .Element("Density", flat->density)
        .Element("TensileStress", flat->tensileStressLimitX, flat->tensileStressLimitY)
        .Element("CompressiveStress", flat->compressiveStressLimitX, flat->compressiveStressLimitY)
        .Element("ThermalExpansion", flat->thermalExpansionX, flat->thermalExpansionY)
        .Element("TensileStrain", flat->tensileStrainLimitX, flat->tensileStrainLimitY)
        .Element("CompressiveStrain", flat->compressiveStrainLimitX, flat->compressiveStrainLimitY)
        .Element("YieldStrength", flat->yieldStrength)
        .Element(shearLimitTag, flat->shearStressLimit12);
  } else if (const auto* fiber = As<KvWFiberMaterial>(analysis)) {
    open("Fiber")
        .Element("YoungsModulus", fiber->youngModulus11, fiber->youngModulus22)
        .Element("PoissonRatio", fiber->poissonRatio12)
        .Element("ShearModulus", fiber->shearModulus12, fiber->shearModulus2Z)
        .Element("Density", fiber->density)
        .Element("TensileStress", fiber->tensileStressLimitX, fiber->tensileStressLimitY)
        .Element("CompressiveStress", fiber->compressiveStressLimitX, fiber->compressiveStressLimitY)
        .Element("ThermalExpansion", fiber->thermalExpansionX, fiber->thermalExpansionY)
        .Element("ShearStressLimit", fiber->shearStressLimit12, fiber->shearStressLimit23);
  } else if (const auto* comb = As<KvWHoneyCombMaterial>(analysis)) {
    open("HoneyComb")
        .Element("NormalYoungsModulus", comb->youngModulus33)
        .Element("ShearModulus", comb->shearModulus1Z, comb->shearModulus2Z)
        .Element("Density", comb->density)
        .Element("ShearStressLimit", comb->shearStressLimit13, comb->shearStressLimit23)
        .Element("NormalThermalExpansion", comb->thermalExpansion33);
  } else if (const auto* solid = As<KvWOrthotropicMaterial3D>(analysis)) {
    open("Orthotropic3D")
        .Element("YoungsModulus", solid->youngModulus11, solid->youngModulus22, solid->youngModulus33)
        .Element("PoissonRatio", solid->poissonRatio12, solid->poissonRatio13, solid->poissonRatio23)
        .Element("ShearModulus", solid->shearModulus12, solid->shearModulus13, solid->shearModulus23)
        .Element("Density", solid->density)
        .Element("TensileStress", solid->tensileStressLimitX, solid->tensileStressLimitY)
        .Element("CompressiveStress", solid->compressiveStressLimitX, solid->compressiveStressLimitY)
        .Element("ThermalExpansion", solid->thermalExpansionX, solid->thermalExpansionY,
                 solid->thermalExpansionZ)
        .Element("ShearStressLimit", solid->shearStressLimit12, solid->shearStressLimit13,
                 solid->shearStressLimit23);
  } else if (const auto* anisotropic = As<KvWAnIsotropicMaterial>(analysis)) {
    open("AnIsotropic")
        .Element("ShearModulus", anisotropic->shearModulus11, anisotropic->shearModulus22,
                 anisotropic->shearModulus33, anisotropic->shearModulus12, anisotropic->shearModulus13,
                 anisotropic->shearModulus23)
        .Element("Density", anisotropic->density)
        .Element("ThermalExpansion", anisotropic->thermalExpansionX, anisotropic->thermalExpansionY,
                 anisotropic->thermalExpansionZ)
        .Element("Stress", anisotropic->tensileStressLimit, anisotropic->compressiveStressLimit,
                 anisotropic->shearStressLimit);
  } else {
    open("NotDefined");
  }
  text.Text("</Analysis>\n");
}

void AddRendering(EntryText& text, const KvWLighting& lighting) {
  text.Open("Rendering")
      .Line("Ambient", lighting.ambientCoefficient, lighting.ambientColor)
      .Line("Diffuse", lighting.diffuseCoefficient, lighting.diffuseColor)
      .Line("Specular", lighting.specularCoefficient, lighting.specularColor)
      .Line("Roughness", lighting.roughness)
      .Line("Transparency", lighting.transparencyCoefficient, lighting.transparencyColor)
      .Line("Refraction", lighting.refraction)
      .Line("Reflectivity", lighting.reflectivity)
      .Text("</Rendering>\n");
}

// A material without analysis is an isotropic one, all zero.
void AddProperties(EntryText& text, const KvWMaterial& material, const char* shearLimitTag) {
  static const norvlumo::Lasting<KvWIsotropicMaterial> kNoAnalysis;
  const KvWAnalysis* const analysis = material.analysis;
  AddAnalysis(text, analysis == nullptr ? *kNoAnalysis : *analysis, shearLimitTag);
  AddRendering(text, material.rendering.lighting);
}

void AddMaterial(EntryText& text, const KvWMaterial& material, const char* lineEnd,
                 const char* shearLimitTag) {
  text.Element("Name", material.name).Text(lineEnd);
  text.Element("InheritanceMode", material.inheritanceMode).Text(lineEnd);
  AddProperties(text, material, shearLimitTag);
}

const char* BodyTypeWord(int bodyType) {
  switch (bodyType) {
    case 0:
      return "GeometricalSet";
    case 2:
      return "PartBody";
    case 3:
      return "Ordered GeometricalSet";
    default:
      return "HybridBodySet";
  }
}

void AddBodyProperties(EntryText& text, const KvWBodyProp& properties, int parent) {
  text.Text("\n")
      .Line("EntityName", properties.name)
      .Line("ParentID", parent)
      .Line("Color", properties.color)
      .Line("LayerNumber", properties.layer)
      .Line("Visibility", norvlumo::VisibilityWord(properties.visibility != 0))
      .Line("BodyType", BodyTypeWord(properties.bodyType))
      .Open("MaterialProp");
  if (const auto* material = dynamic_cast<const KvWMaterial*>(properties.GetMaterial())) {
    AddMaterial(text, *material, "\n", kShearLimitTag);
  }
  text.Text("</MaterialProp>\n");
}

}  // namespace

int CCatiaV5File::LogMaterial(const KvWMaterialGeneric& material, int id, bool toLinkedFile) {
  EntryText text;
  const char* type = "";
  if (toLinkedFile) text.Text("<MaterialPropToLinkedFile>\n");
  if (const auto* full = dynamic_cast<const KvWMaterial*>(&material)) {
    type = "KvWMaterial";
    AddMaterial(text, *full, "\n", kShearLimitTagOfParts);
  } else if (const auto* link = dynamic_cast<const KvWMaterialAsLink*>(&material)) {
    type = "KvWMaterialAsLink";
    text.Line("LinkedMaterialFeatureID", link->GetReferenceMaterialID())
        .Line("LinkedMaterialInheritance", link->GetInheritanceMode());
  }
  if (toLinkedFile) text.Text("</MaterialPropToLinkedFile>\n");
  WriteJournalEntity(type, id, {}, text);
  return 0;
}

int CCatiaV5File::LogMaterialLinkToFirstBody(int material) {
  WriteJournalEntity("KvWMaterialAsLink", -1, {},
                     EntryText()
                         .Text("<MatlAsLinkToFirstBodyProp>\n")
                         .Line("LinkedMaterialFeatureID", material)
                         .Text("</MatlAsLinkToFirstBodyProp>\n"));
  return 0;
}

std::string CLogFile::MaterialPropAnalysRendering(const KvWMaterial* material, std::string& text) {
  EntryText properties;
  AddProperties(properties, norvlumo::OrEmpty(material), kShearLimitTag);
  return text += properties;
}

void CLogFile::ComponentMatlProperties(int component, const KvWMaterialGeneric* material, int id,
                                       Document document, bool toLinkedFile) {
  EntryText text;
  if (material != nullptr) {
    const char* const wrapper = toLinkedFile ? "MaterialPropToLinkedFile" : "MaterialProp";
    text.Open(wrapper);
    if (!toLinkedFile) text.Element("ComponentID", component);
    if (const auto* full = dynamic_cast<const KvWMaterial*>(material)) {
      AddMaterial(text, *full, "", kShearLimitTag);
    }
    text.Close(wrapper);
  }
  document.WriteJournalEntity("KvWMaterial", id, {}, text);
}

void CLogFile::LogCreateLinkMaterialDoc(const std::string& path, Document document) {
  document.WriteJournalEntity(
      "LinkedMatlDoc", 0, {},
      EntryText().Text("<LinkedMatlDoc>\n").Element("path", path).Text("</LinkedMatlDoc>\n"));
}

std::string CLogFile::BodyProp_LogFile(const KvWBodyProp* properties, std::string& text, int parent) {
  EntryText body;
  if (properties != nullptr) AddBodyProperties(body, *properties, parent);
  return text += body;
}

void CLogFile::InitCatpart(KvWV5Rx release, const KvWBodyProp* properties, Document document) {
  EntryText text;
  text.Element("Release", "V5R" + std::to_string(std::int64_t{release} + 10));
  if (properties != nullptr) AddBodyProperties(text, *properties, -1);
  document.WriteJournalEntity("INITIALIZECATPART", -1, {}, text);
}
