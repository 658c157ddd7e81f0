// An example host that measures: prints the material, density, volume and mass of each solid that a part
// shows.
//
//   weigh_part PART
#include <cstdio>
#include <cstdlib>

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
      const double volume = VolumeOf(BodyFaces(*group));
      const auto [material, density] = MaterialOf(*group, *part);
      std::printf("%s: %s, %g kg/m3, %.6g mm3, %.6g kg\n", name.c_str(), Printable(material).c_str(), density,
                  volume, volume * 1e-9 * density);
    } catch (const std::exception& failure) {
      std::fprintf(stderr, "%s: %s\n", name.c_str(), failure.what());
      status = EXIT_FAILURE;
    }
  }
  CKvObject* object = part;
  ReleaseReaderObject(&object);
  return status;
}
