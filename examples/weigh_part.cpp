// An example host that measures: prints the material, density, volume and mass of each solid that a part
// shows, and says which are not exact.
//
//   weigh_part PART
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "printable.h"
#include "solid_volume.h"

namespace {

struct Material {
  std::string name = "no material";
  double density = 1000;  // in kg/m3: V5 takes that of water where it knows none
};

Material Describe(const CKvMaterialFeature& feature) {
  Material material;
  feature.GetLabel(material.name);
  CKvAnalysisMaterial* side = nullptr;
  feature.GetAnalysisMaterial(side);
  const std::unique_ptr<CKvAnalysisMaterial> analysis(side);
  std::array<double, 5> values{};  // as in KvWIsotropicMaterial
  if (analysis && analysis->GetIsotropicProperties(values) == CKV_DONE && values[2] > 0)
    material.density = values[2];
  return material;
}

// That of its body, else that of the part.
Material MaterialOf(const CKvGroup& solid, CKvPart& part) {
  CKvMaterialFeature* own = nullptr;
  solid.GetMaterial(own);
  std::unique_ptr<CKvMaterialFeature> feature(own);
  if (!feature) part.GetMaterial(feature);
  return feature ? Describe(*feature) : Material();
}

// Prints what it weighs.
void Weigh(const CKvGroup& solid, const std::string& name, CKvPart& part) {
  double error = 0;
  const double signedVolume = VolumeOf(BodyFaces(solid), &error), volume = std::abs(signedVolume);
  if (!(error < volume)) throw std::runtime_error("its volume cannot be found");
  const auto [material, density] = MaterialOf(solid, part);
  std::printf("%s: %s, %g kg/m3, %.6g mm3, %.6g kg\n", name.c_str(), Printable(material).c_str(), density,
              volume, volume * 1e-9 * density);
  if (signedVolume < 0) std::fprintf(stderr, "%s: the solid is inside out in its document\n", name.c_str());
  if (error > kVolumePrecision * volume)
    std::fprintf(stderr, "%s: the volume is known to about %.2g %%\n", name.c_str(), 100 * error / volume);
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2) {
    std::fputs("usage: weigh_part PART\n", stderr);
    return 2;
  }
  EnableDefaultLoadFeatures();
  SetDefaultLoadMaterials(1);
  CKvPart* part = OpenPartDocument(arguments[1], nullptr, DocumentKind::kProbe);
  if (part == nullptr) {
    std::fputs("weigh_part: the part cannot be read\n", stderr);
    return EXIT_FAILURE;
  }
  int status = EXIT_SUCCESS;
  // A part keeps a solid for many steps of its history, and shows the last.
  for (const CKvGroup* group : part->GetBodyGroups()) {
    if (!group || group->GetType() != norvlumo::entity_type::kSolidGroup || group->IsShown() != 1) continue;
    const std::string name = Printable(group->GetBodyName().value_or("solid"));
    try {
      Weigh(*group, name, *part);
    } catch (const std::exception& failure) {
      std::fprintf(stderr, "%s: %s\n", name.c_str(), failure.what());
      status = EXIT_FAILURE;
    }
  }
  // Records of the geometry are read when they are asked for.
  if (part->GetError() != ReaderError::kNone) {
    std::fputs("weigh_part: the part is damaged\n", stderr);
    status = EXIT_FAILURE;
  }
  CKvObject* object = part;
  ReleaseReaderObject(&object);
  return status;
}
