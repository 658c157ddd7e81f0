// What ties an annotation to geometry: a geometric component names the entity, a user surface describes it.
#include <initializer_list>

#include "norvlumo/annotations/annotation_writer.h"

namespace norvlumo {
namespace {

// By the movements that leave the geometry as it is.
int SurfaceClass(EntityType type) {
  constexpr std::pair<EntityType, int> kClasses[] = {
      {EntityType::kPoint, 0}, {EntityType::kLine, 1}, {EntityType::kCircle, 4}, {EntityType::kBSpline, 5}};
  constexpr int kComplex = 6;
  for (const auto& [known, number] : kClasses) {
    if (known == type) return number;
  }
  return kComplex;
}

std::string VectorsHex(std::initializer_list<KvWVector> vectors) {
  std::string hex = EncodeInteger(static_cast<std::int32_t>(3 * vectors.size()));
  for (const KvWVector& vector : vectors)
    hex += EncodeReal(vector.x) + EncodeReal(vector.y) + EncodeReal(vector.z);
  return hex;
}

void AddComponentInteger(BlockFeature& component, std::string_view name, int value) {
  const std::string hex = "83" + EncodeInteger(value) + "81";
  component.Block(name, "RGEInteger", hex, hex + "818181818102").type += "D500818182";
}

void AddSurfaceInteger(BlockFeature& surface, std::string_view name, int value) {
  const std::string hex = "83" + EncodeInteger(value) + "8181";
  surface.Block(name, "RGEInteger", hex, hex + "818181810281");
}

void AddAnchor(BlockFeature& surface, std::string_view name,
               const std::optional<AnnotationAnchors::Anchor>& anchor) {
  const auto [position, direction] = anchor.value_or(AnnotationAnchors::Anchor{});
  const std::string hex = (anchor ? "8282" : "8281") + VectorsHex({position, direction}) + "81";
  surface.Block(name, "RGEBlocMath", hex, hex + "8181810681");
}

}  // namespace

int AnnotationWriter::WriteGeometricComponent(const AnnotatedGeometry& geometry) {
  const bool isCell = geometry.cellFeature != 0;
  BlockFeature component(GetRelease(), NextNumber(), NextName("CATMmrRGE", "Geometric Component."),
                         "CATMmrRGE");
  // It refers to an entity, but holds the feature of a face or an edge.
  component.ListBlock("ReferencedGeom", "RGESpecObject", "D5008282808B2A0000");
  component.Lists(isCell ? std::string(kNoFeature) : FeatureList({geometry.feature}));
  component.ListBlock("AgregatedGeom", "RGEComponent", "D500828281");
  component.Lists({}, isCell ? FeatureList({geometry.cellFeature}) : std::string(kEmptyList));
  AddComponentInteger(component, "Type", isCell ? 0 : 1);
  AddComponentInteger(component, "TTRSClass", SurfaceClass(geometry.type));
  if (GetRelease() >= kR11) component.ReleaseBlock(SupportLevel(GetRelease()), "CATIAReleaseBloc");
  if (GetRelease() >= kR13) {
    component.Block("TTRSCGMId", "TTRSGeomCGMId", "81D500818181", "81818181818102D500818181");
    component.Block("TTRSCGMIdPart", "TTRSGeomCGMIdPart", "81D500818181", "81818181818102D500818181");
  }
  component.SetOwner(geometry.feature);
  return Append(component);
}

void AnnotationWriter::WriteUserSurface(const AnnotatedGeometry& geometry, int component,
                                        const KvWPlane& plane) {
  BlockFeature surface(GetRelease(), NextNumber(), NextName("CATMmrTTRS", "User Surface."), "CATMmrTTRS");
  AddSurfaceInteger(surface, "TTRSClass", SurfaceClass(geometry.type));
  surface.ListBlock("Components", "RGESpecObject", "D500828280892C0000");
  surface.Lists(FeatureList({component}));
  AddSurfaceInteger(surface, "Nature", 0);
  surface.ListBlock("ConstructedRGE", "RGESpecObject", "D500818181");
  surface.Lists(kNoFeature);
  AddAnchor(surface, "MRGEPoint", geometry.anchors.point);
  AddAnchor(surface, "MRGELine", geometry.anchors.line);
  AddAnchor(surface, "MRGEPlane", geometry.anchors.plane);
  AddSurfaceInteger(surface, "AssocCase", 0);
  AddSurfaceInteger(surface, "PMP", 0);
  AddSurfaceInteger(surface, "SurfCan", geometry.type == EntityType::kCircle ? 3 : 1);
  AddSurfaceInteger(surface, "AdmisType", 0x4000);
  AddSurfaceInteger(surface, "FoS", 2);
  AddSurfaceInteger(surface, "Validity", 0);
  if (GetRelease() >= kR11) surface.ReleaseBlock(SupportLevel(GetRelease()), "CATIAReleaseBloc");
  if (GetRelease() >= kR14) {
    const std::string axis = "8282" + VectorsHex({plane.origin, plane.uVector, plane.vVector});
    surface.Block("LocalAxis", "TTRSLocalAxis", axis, axis + "8181818106").type += "D500818183";
  }
  surface.SetOwner(0);
  Append(surface);
}

}  // namespace norvlumo
