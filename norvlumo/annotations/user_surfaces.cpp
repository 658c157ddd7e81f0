// What ties an annotation to geometry: a geometric component names the entity, a user surface describes it.
#include <algorithm>
#include <initializer_list>

#include "norvlumo/annotations/annotation_writer.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

constexpr FeatureKind kSurfaceSet{.name = "TTRSSet",
                                  .className = "TTRSSet",
                                  .classFlags = kNumbered,
                                  .objectClass = kNumberedObject,
                                  .type = {"TTRSSet", catalogs::kSurfaces, 2}};
constexpr std::string_view kComponentList = "_FtrList";
constexpr std::string_view kComponentClass = "CATMmrRGE";

// From here on a surface tells its axes. Places are told in them before, too.
constexpr Release kFirstWithAxes = kR14;

struct SurfaceKind {
  EntityType type;
  int movements;  // the class, by the movements that leave the geometry as it is
  int form = 1;
  bool hasSize = false;
};
SurfaceKind KindOf(EntityType type, Release release) {
  constexpr SurfaceKind kKinds[] = {{EntityType::kPoint, 0},
                                    {EntityType::kSphericalSurface, 0},
                                    {EntityType::kLine, 1, 20},
                                    {EntityType::kCylindricalSurface, 1, 8, true},
                                    {EntityType::kPlanarSurface, 2, 7},
                                    {EntityType::kCircle, 4, 3, true},
                                    {EntityType::kConicalSurface, 4},
                                    {EntityType::kToroidalSurface, 4},
                                    {EntityType::kBSpline, 5}};
  constexpr int kComplex = 6;
  const auto* known = std::ranges::find(kKinds, type, &SurfaceKind::type);
  if (known == std::end(kKinds)) return {type, kComplex};
  // The first releases know no form of lines.
  return type == EntityType::kLine && release < kFirstWithAxes ? SurfaceKind{type, known->movements} : *known;
}

std::string VectorsHex(std::initializer_list<KvWVector> vectors) {
  std::string hex = EncodeInteger(static_cast<std::int32_t>(3 * vectors.size()));
  for (const KvWVector& vector : vectors)
    hex += EncodeReal(vector.x) + EncodeReal(vector.y) + EncodeReal(vector.z);
  return hex;
}

// The plane in which an annotation lies: that of its view, shifted along the normal.
KvWPlane InAxes(const KvWPlane& axes, const KvWPlane& view, double shift) {
  const auto& [origin, u, v] = view;
  const auto seen = [&](const KvWVector& way) {
    return KvWVector{Dot(way, axes.uVector), Dot(way, axes.vVector),
                     Dot(way, Cross(axes.uVector, axes.vVector))};
  };
  const KvWVector fromAxes = Sum(origin, Scaled(axes.origin, -1));
  return {seen(Sum(fromAxes, Scaled(Cross(u, v), shift))), seen(u), seen(v)};
}

void AddComponentInteger(BlockFeature& component, std::string_view name, int value) {
  const std::string hex = "83" + EncodeInteger(value) + "81";
  component.Block(name, "RGEInteger", hex, hex + "818181818102").type += "D500818182";
}

void AddSurfaceInteger(BlockFeature& surface, std::string_view name, int value, int second = 0) {
  const std::string hex = "83" + EncodeInteger(value) + EncodeInteger(second) + "81";
  surface.Block(name, "RGEInteger", hex, hex + "818181810281");
}

void AddAnchor(BlockFeature& surface, std::string_view name,
               const std::optional<AnnotationAnchors::Anchor>& anchor) {
  const auto [position, direction] = anchor.value_or(AnnotationAnchors::Anchor{});
  const std::string hex = (anchor ? "8282" : "8281") + VectorsHex({position, direction}) + "81";
  surface.Block(name, "RGEBlocMath", hex, hex + "8181810681");
}

}  // namespace

void AnnotationWriter::WriteSurfaceSet() {
  FeatureRecord set(features_, kSurfaceSet);
  set.entry.object.AddAttribute("Name", {21, kString}, "FE").valueName = "TTRSSet.1";
  set.Attributes({{"$OSM_Xts", {0, kList | kComponent}},
                  {kComponentList, {0, kList | kComponent}},
                  {"CATIARelease", {25, kInteger}, IntegerValue(AnnotationLevel(GetRelease()))}});
  set.SetOwner(kRootNumber);
  surfaceSet_ = set.Append();
  counts_[kComponentClass] = -1;  // its first component has the number 0
}

void AnnotationWriter::CompleteSurfaceSet() {
  if (surfaceSet_ == 0) return;
  SpecEntry& set = features_.stream.At(surfaceSet_);
  set.object.FindAttribute(kComponentList)->head.changes = static_cast<std::uint32_t>(surfaces_.size());
  set.data.Link(kComponentList, surfaces_);
}

int AnnotationWriter::WriteGeometricComponent(const AnnotatedGeometry& geometry) {
  const bool isCell = geometry.cellFeature != 0;
  BlockFeature component(GetRelease(), NextNumber(), NextName(kComponentClass, "Geometric Component."),
                         kComponentClass);
  // It refers to an entity, but holds the feature of a face or an edge.
  component.ListBlock("ReferencedGeom", "RGESpecObject");
  component.Inputs({isCell ? 0 : geometry.feature});
  component.Lists(isCell ? std::string(kNoFeature) : FeatureList({geometry.feature}));
  component.ListBlock("AgregatedGeom", "RGEComponent");
  component.Inputs({geometry.cellFeature});
  component.Lists({}, isCell ? FeatureList({geometry.cellFeature}) : std::string(kEmptyList));
  AddComponentInteger(component, "Type", isCell ? 0 : 1);
  AddComponentInteger(component, "TTRSClass", KindOf(geometry.type, GetRelease()).movements);
  if (GetRelease() >= kR11) component.ReleaseBlock(AnnotationLevel(GetRelease()), "CATIAReleaseBloc");
  if (GetRelease() >= kR13) {
    component.Block("TTRSCGMId", "TTRSGeomCGMId", "81D500818181", "81818181818102D500818181");
    component.Block("TTRSCGMIdPart", "TTRSGeomCGMIdPart", "81D500818181", "81818181818102D500818181");
  }
  component.SetOwner(surfaceSet_ != 0 ? surfaceSet_ : geometry.feature);
  return surfaces_.emplace_back(Append(component));
}

UserSurface AnnotationWriter::WriteUserSurface(const AnnotatedGeometry& geometry, int component,
                                               const KvWPlane& view, double shift) {
  BlockFeature surface(GetRelease(), NextNumber(), NextName("CATMmrTTRS", "User Surface."), "CATMmrTTRS");
  const SurfaceKind kind = KindOf(geometry.type, GetRelease());
  AddSurfaceInteger(surface, "TTRSClass", kind.movements, kind.movements);
  surface.ListBlock("Components", "RGESpecObject");
  surface.Inputs({component});
  surface.Lists(FeatureList({component}));
  AddSurfaceInteger(surface, "Nature", 0);
  surface.ListBlock("ConstructedRGE", "RGESpecObject", "D500818181");
  surface.Lists(kNoFeature);
  AddAnchor(surface, "MRGEPoint", geometry.anchors.point);
  AddAnchor(surface, "MRGELine", geometry.anchors.line);
  AddAnchor(surface, "MRGEPlane", geometry.anchors.plane);
  AddSurfaceInteger(surface, "AssocCase", 0);
  AddSurfaceInteger(surface, "PMP", 0);
  AddSurfaceInteger(surface, "SurfCan", kind.form);
  AddSurfaceInteger(surface, "AdmisType", 0x4000);
  AddSurfaceInteger(surface, "FoS", kind.hasSize ? 1 : 2);
  AddSurfaceInteger(surface, "Validity", 0);
  const bool isListed = surfaceSet_ != 0 && GetRelease() >= kFirstWithVersions;
  constexpr int kListedSurface = 1400000;
  if (GetRelease() >= kR11) {
    surface.ReleaseBlock(AnnotationLevel(GetRelease()) + (isListed ? kListedSurface : 0), "CATIAReleaseBloc");
  }
  const KvWPlane axes = geometry.anchors.axes.value_or(view);
  if (GetRelease() >= kFirstWithAxes) {
    const std::string axis = "8282" + VectorsHex({axes.origin, axes.uVector, axes.vVector});
    surface.Block("LocalAxis", "TTRSLocalAxis", axis, axis + "8181818106").type += "D500818183";
  }
  surface.SetOwner(isListed ? surfaceSet_ : 0);
  Append(surface);
  if (isListed) surfaces_.push_back(surface.number);
  return {surface.number, InAxes(axes, view, shift)};
}

}  // namespace norvlumo
