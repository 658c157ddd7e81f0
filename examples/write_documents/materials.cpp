// A material that a document holds itself, and one that it links in a material document.
#include "host.h"

namespace {

constexpr int kFirstReleaseWithShaders = 19;

// SI units.
KvWMaterial Metal(const char* name, double density, double youngModulus, const KvWColor& color, int release) {
  KvWMaterial material;
  material.name = norvlumo::CopyText(name);
  auto* analysis = new KvWIsotropicMaterial;
  material.analysis = analysis;  // the material owns both
  analysis->density = density;
  analysis->youngModulus = youngModulus;
  material.rendering.lighting.diffuseColor = color;
  if (release < kFirstReleaseWithShaders) return material;
  constexpr KvWShaderType kPolishedMetal{3};
  KvWShader defaults;
  Check(material.rendering.SetShader(kPolishedMetal, &defaults), "making the shader");
  return material;
}

}  // namespace

KvWMaterial Copper(int release) { return Metal("Copper", 8900, 1.1e11, {200, 110, 60}, release); }

// It is closed with the part, whose first body gets its steel.
void AddMaterialDocument(const std::string& path, int release) {
  Check(Module().CreateLinkedMaterialDoc(path.c_str()), "creating " + path);
  KvWMaterial steel = Metal("Steel", 7860, 2e11, {160, 160, 170}, release);
  Check(Module().AddMaterialToLinkedFile(&steel, true), "giving the first body steel");
}
