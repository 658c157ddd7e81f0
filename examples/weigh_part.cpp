// An example host that measures: prints the material, density, volume and mass of each solid that a part
// shows, and says which are not exact. One whose material cannot be found gets no mass.
//
//   weigh_part PART
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "output.h"
#include "solid_volume.h"

namespace {

struct Material {
  std::string name = "no material";
  double density = 1000;  // in kg/m3: V5 takes that of water where it knows none
};

// 0 for a material without one.
double DensityOf(const CKvAnalysisMaterial& material) {
  using Analysis = CKvAnalysisMaterial;
  double density = 0;
  // All but the kind that the material is of give zeros.
  const auto ask = [&]<std::size_t kCount>(CKv_ERROR (Analysis::*get)(std::span<double, kCount>) const,
                                           std::size_t place) {
    std::array<double, kCount> values{};
    const CKv_ERROR status = (material.*get)(values);
    density += values[place];
    if (density == 0 && status != CKV_DONE && status != CKV_NOTHING)
      throw std::runtime_error("the density of its material cannot be read");
  };
  ask(&Analysis::GetIsotropicProperties, 2);
  ask(&Analysis::GetOrthotropicProperties, 6);
  ask(&Analysis::GetFiberProperties, 5);
  ask(&Analysis::GetHoneyCombProperties, 3);
  ask(&Analysis::GetOrthotropic3DProperties, 9);
  ask(&Analysis::GetAnisotropicProperties, 6);
  return density;
}

Material Describe(const CKvMaterialFeature& feature) {
  Material material;
  feature.GetLabel(material.name);
  std::unique_ptr<CKvAnalysisMaterial> analysis;
  if (feature.GetAnalysisMaterial(analysis) != CKV_DONE)
    throw std::runtime_error("its material cannot be read");
  const double density = analysis ? DensityOf(*analysis) : 0;
  if (density > 0) material.density = density;
  return material;
}

// A material may stay in its material document.
Material Find(const CKvMaterialFeature& applied) {
  std::int32_t isLink = 0, id = 0;
  applied.GetAsLink(isLink);
  if (isLink <= 0) return Describe(applied);
  std::string path;
  if (applied.GetMaterialLink(path, id) == CKV_FILE_MISSING)
    throw std::runtime_error("the document with its material is damaged, or another has taken its place");
  const CKvMaterialDocument document(path);
  std::unique_ptr<CKvMaterialFeature> feature;
  document.GetMaterial(id, feature);
  if (!feature)
    throw std::runtime_error("its material cannot be found in " + Printable(path) + ": " +
                             FailureOf(path, "no such material"));
  return Describe(*feature);
}

// As V5 shows it: that of the part, unless the body's holds against it.
Material MaterialOf(const CKvGroup& solid, CKvPart& part) {
  constexpr std::int32_t kHolds = 2;
  std::unique_ptr<CKvMaterialFeature> ofBody, ofPart;
  solid.GetMaterial(ofBody);
  part.GetMaterial(ofPart);
  std::int32_t inheritance = 0;
  if (ofBody) ofBody->GetInheritance(inheritance);
  const auto& counts = ofPart && inheritance != kHolds ? ofPart : ofBody;
  return counts ? Find(*counts) : Material();
}

// Prints what it weighs.
void Weigh(const CKvGroup& solid, const std::string& name, CKvPart& part) {
  double error = 0;
  const double signedVolume = VolumeOf(BodyFaces(solid), &error), volume = std::abs(signedVolume);
  if (!(error < volume)) throw std::runtime_error("its volume cannot be found");
  const auto [material, density] = MaterialOf(solid, part);
  // Records are read when they are asked for: only here it shows whether they are sound. main tells it.
  if (part.GetError() != ReaderError::kNone) return;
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
  // A CGR file opens, too, but has a picture alone.
  if (part == nullptr || part->GetNodeCount() == 0) {
    std::fprintf(stderr, "weigh_part: %s\n", FailureOf(arguments[1], "no part").c_str());
    return EXIT_FAILURE;
  }
  int status = EXIT_SUCCESS;
  bool showsSolid = false;
  // A part keeps a solid for many steps of its history, and shows the last.
  for (const CKvGroup* group : part->GetBodyGroups()) {
    if (!group || group->GetType() != norvlumo::entity_type::kSolidGroup || group->IsShown() != 1) continue;
    showsSolid = true;
    const std::string name = Printable(group->GetBodyName().value_or("solid"));
    try {
      Weigh(*group, name, *part);
    } catch (const std::exception& failure) {
      std::fprintf(stderr, "%s: %s\n", name.c_str(), failure.what());
      status = EXIT_FAILURE;
    }
  }
  if (part->GetError() != ReaderError::kNone) {
    std::fputs("weigh_part: the part is damaged\n", stderr);
    status = EXIT_FAILURE;
  } else if (!showsSolid) {
    std::fputs("weigh_part: the part shows no solid\n", stderr);
  }
  CKvObject* object = part;
  ReleaseReaderObject(&object);
  return Finish(status);
}
