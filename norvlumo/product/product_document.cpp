#include "norvlumo/product/product_document.h"

#include "norvlumo/api/result_codes.h"

// Products cannot be written yet: none is set up, and no operation does anything.
CCatV5Product::CCatV5Product(std::string_view outputPath, int release, bool scenes, std::string_view) {
  kind = norvlumo::DocumentKind::kProduct;
  path = outputPath;
  releaseIndex = release;
  processesScenes = scenes;
  setUpStatus = -1;
}

int CCatV5Product::AddExistingComponent(const char*, const KvWTransform*, int) { return -1; }
int CCatV5Product::SetComponentColor(int, const KvWColor&) { return -1; }
int CCatV5Product::SetComponentVisibility(int, KvWVisibility) { return -1; }
int CCatV5Product::SetComponentTransparency(int, const int&) { return -1; }
int CCatV5Product::SetComponentLineType(int, const int&) { return -1; }
int CCatV5Product::SetComponentLineThickness(int, const int&) { return -1; }
int CCatV5Product::SetComponentProductProp(int, const KvWFileProperties*) { return -1; }
int CCatV5Product::SetComponentInstanceName(int, const char*) { return -1; }
int CCatV5Product::GetSubCompData(int, int&, char**&, int*&, int*&) { return -1; }
int CCatV5Product::SetSubCompColor(int, int, const KvWColor&) { return -1; }
int CCatV5Product::SetSubCompTransparency(int, int, const int&) { return -1; }
int CCatV5Product::SetSubCompVisibility(int, int, KvWVisibility) { return -1; }
int CCatV5Product::SetSubCompLineType(int, int, const int&) { return -1; }
int CCatV5Product::SetSubCompLineThickness(int, int, const int&) { return -1; }
int CCatV5Product::SetSubCompTransformationMatrix(int, int, const KvWTransform*) { return -1; }
int CCatV5Product::SetComponentMaterial(int, const KvWMaterial*) { return -1; }
int CCatV5Product::SetComponentMaterialLink(int, const KvWMaterialAsLink*) { return -1; }
int CCatV5Product::SetProductDisplayProp(const KvWDisplayProp&) { return -1; }
int CCatV5Product::CheckSectionComponents(const KvWSectionPlane&) const { return codes::kNoSuchComponent; }
int CCatV5Product::AddInstanceSpecAttribute(int, const NORVLUMOExtension::SPECAttributeType&) { return -1; }
