#include "norvlumo/reader/annotations/geometry/construction_geometry.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/brep/topology/kv_group.h"
#include "norvlumo/reader/brep/topology/kv_skin.h"
#include "norvlumo/reader/geometry/numerics/vector.h"
#include "norvlumo/reader/geometry/surfaces/analytic_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/carried_surfaces.h"
#include "norvlumo/reader/part/part_inside.h"

using namespace norvlumo::tps;

namespace {

using norvlumo::numerics::ToVec3;
using norvlumo::numerics::Vec3;
using ThreadGeometry = CKvTPSCGThread::Geometry;

constexpr SpecType kHoleType{9, 29};
constexpr SpecType kThreadType{9, 63};
constexpr SpecType kThreadResultType{17, 2};

struct ThreadFeature {
  const Object* feature = nullptr;
  SharedContext context;
};

ThreadFeature GetThreadFeature(const Object* object, SharedContext context) {
  if (const Object* feature = Referenced(object, "PartThread")) return {feature, context};
  const bool isLinked = RawIdOf(object, "PartThread") == 0;
  const std::int32_t id = RawIdOf(object, isLinked ? "ExtLinkPartThread" : "PartThread");
  const std::int32_t link = isLinked ? IntAt(object, "ExtLinkPartThread") : 0;
  // Without a link of its own it goes by a connector, to a technological result.
  const Object* connector = link == 0 ? ObjectIn(context->drafting, id) : nullptr;
  if (id == 0 || (link == 0 && connector == nullptr)) return {};
  if (isLinked) context = context->OpenLinkedPart(link != 0 ? link : IntAt(connector, "CntrFeat"));
  if (!context) return {};
  if (link != 0) return {context->Feature(id), context};
  return {FeatureIn(context->document->GetContainers().Get(ContainerSlot::kTechnoResult),
                    RawIdOf(connector, "CntrFeat")),
          context};
}

ThreadGeometry MakeThread(const Vec3& origin, const Vec3& first, const Vec3& second, double diameter,
                          double depth) {
  return {{origin.x, origin.y, origin.z},
          {first.x, first.y, first.z, second.x, second.y, second.z},
          diameter,
          depth};
}

ThreadGeometry ThreadOfResult(const Object* result) {
  const auto real = [&](const char* name) { return RealAt(result, name, 0, -1); };
  const Vec3 x{real("TechnoResultX1"), real("TechnoResultX2"), real("TechnoResultX3")};
  const Vec3 z{real("TechnoResultZ1"), real("TechnoResultZ2"), real("TechnoResultZ3")};
  return MakeThread({real("TechnoResultOx"), real("TechnoResultOy"), real("TechnoResultOz")},
                    CrossProduct(x, z), x, real("Diameter"), real("Depth"));
}

ThreadGeometry ThreadOfHole(const Object* hole) {
  const Object* sketch = Referenced(hole, "Sketch");
  const KvTPSPlane plane = RealsFrom<9>(Referenced(sketch, "AbsoluteAxis"), "DataBloc");
  const auto [u, v] = RealsFrom<2>(
      CKvSpecAttribute::FindObjectOfType(Object::FindAttribute(sketch, "_FtrList"), 12, 12), "DataBloc");
  const Vec3 first = ToVec3(&plane[0]);
  const Vec3 second = ToVec3(&plane[3]);
  return MakeThread(ToVec3(&plane[6]) + u * first + v * second, second, first,
                    RealOfLiteral(Referenced(hole, "DiameterThread")),
                    RealOfLiteral(Referenced(hole, "ThreadDepth")));
}

// With the surface of the first face that a feature stands for, if that is of the class.
template <typename Class, typename Use>
void UseSurfaceOf(const Object* feature, const Context& context, Use use) {
  const auto tag = context.BodyTagOf(Object::GetSignedId(feature));
  const CKvGroup* group = tag ? context.part->Cells().FindBodyGroupByTag(*tag) : nullptr;
  const auto member = group == nullptr ? nullptr : group->GetMember(0);
  const auto* skin = dynamic_cast<const CKvSkin*>(member.get());
  const auto face = skin == nullptr ? nullptr : skin->GetFace(0);
  const auto surface = face ? face->CreateSurface() : nullptr;
  const auto* offset = dynamic_cast<const CKvOffsetSurface*>(surface.get());
  const auto support = offset == nullptr ? nullptr : offset->GetSupportSurface();
  if (const auto* found = dynamic_cast<const Class*>(support ? support.get() : surface.get())) use(*found);
}

// It begins where the axis of its cylinder meets its limiting plane.
ThreadGeometry ThreadOfFaces(const Object* thread, const Context& context) {
  std::array<double, 3> point{}, u{}, v{}, centre{}, x{}, y{};
  UseSurfaceOf<CKvPlane>(Referenced(thread, "FaceLimit"), context, [&](const CKvPlane& plane) {
    plane.GetOrigin(point.data());
    plane.GetUDirection(u.data());
    plane.GetVDirection(v.data());
  });
  UseSurfaceOf<CKvCylinder>(Referenced(thread, "FaceSupport"), context, [&](const CKvCylinder& cylinder) {
    cylinder.GetOrigin(centre.data());
    cylinder.GetXAxis(x.data());
    cylinder.GetYAxis(y.data());
  });
  const Vec3 normal = CrossProduct(ToVec3(u), ToVec3(v));
  const Vec3 axis = CrossProduct(ToVec3(x), ToVec3(y));
  const double slope = DotProduct(normal, axis);
  const Vec3 origin =
      std::abs(slope) < 1e-16
          ? Vec3{}
          : ToVec3(centre) + DotProduct(ToVec3(point) - ToVec3(centre), normal) / slope * axis;
  return MakeThread(origin, ToVec3(u), ToVec3(v), RealOfLiteral(Referenced(thread, "Diameter")),
                    RealOfLiteral(Referenced(thread, "Depth")));
}

}  // namespace

void norvlumo::tps::GetThreadPitch(const Object* object, const SharedContext& context, double& pitch,
                                   bool& isStandard) {
  const ThreadFeature thread = GetThreadFeature(object, context);
  pitch = -1;
  isStandard = false;
  if (Object::GetCatalogIndex(thread.feature) == kThreadResultType.catalog) {
    pitch = RealAt(thread.feature, "Pitch", 0, -1);
    isStandard = TextAt(thread.feature, "ThreadDescription") != nullptr;
  } else if (Object::GetCatalogIndex(thread.feature) == spec_type::kPartDesignCatalog) {
    const Object* length =
        Referenced(thread.feature, Object::IsOfType(thread.feature, kHoleType) ? "Pas" : "Pitch");
    if (IsParameter(length)) pitch = RealOfLiteral(length);
    isStandard = Object::IsOfType(Referenced(thread.feature, "StandardTable"), spec_type::kDesignTable);
  }
}

CKv_ERROR CKvTPSConstructionGeometry::GetVisibility(bool& isShown) const {
  return isShown = Object::IsShown(object_), CKV_DONE;
}
CKv_ERROR CKvTPSConstructionGeometry::GetGeomType(std::int32_t& code) const {
  return ReadInt(object_, "GeomType", code = -1);
}
CKv_ERROR CKvTPSConstructionGeometry::Read(const char* name, Parameter& parameter) const {
  return context_->GetParameter(object_, name, parameter);
}
CKv_ERROR CKvTPSConstructionGeometry::Read(const char* name, Surface& surface) const {
  return context_->GetUserSurface(object_, name, surface);
}

CKv_ERROR CKvTPSConstructionGeometry::FirstFailure(std::initializer_list<CKv_ERROR> statuses) {
  for (const CKv_ERROR status : statuses) {
    if (status != CKV_DONE) return status;
  }
  return CKV_DONE;
}

CKv_ERROR CKvTPSCGPoint::GetPosition(std::array<double, 3>& position) const {
  position = RealsFrom<3>(object_, "Position");
  return DoneIf(Object::FindValue(object_, "Position") != nullptr);
}

CKv_ERROR CKvTPSCGCircle::GetAssociatedPlane(Shape& plane) const {
  return context_->Build(Referenced(object_, "AssocPlane"), plane,
                         Has(object_, "AssocPlane") ? CKV_NOTHING : CKV_ATTRIBUTE_MISSING, CKV_DONE);
}

CKv_ERROR CKvTPSCGPlane::GetPlaneType(std::int32_t& code) const {
  return ReadInt(object_, "Type", code = -1);
}

CKv_ERROR CKvTPSCGPlane::GetOffsetDefinition(Surface& reference, Parameter& offset,
                                             std::int32_t& direction) const {
  return FirstFailure({ReadInt(object_, "Direction", direction = 1), Read("Offset", offset),
                       Read("FirstReference", reference)});
}

CKv_ERROR CKvTPSCGThread::GetComponent(std::int32_t geomType, Shape& component) const {
  component.reset();
  for (const Object* listed : Object::GetReferencedObjects(object_, "Component")) {
    if (IntAt(listed, "GeomType") == geomType)
      return component = context_->CreateAnnotation(listed), CKV_DONE;
  }
  return Has(object_, "Component") ? CKV_NOTHING : CKV_ATTRIBUTE_MISSING;
}

CKv_ERROR CKvTPSCGThread::GetThreadGeometry(Geometry& geometry) const try {
  geometry = {};
  const auto [feature, context] = GetThreadFeature(object_, context_);
  if (Object::IsOfType(feature, kThreadResultType)) geometry = ThreadOfResult(feature);
  if (Object::IsOfType(feature, kHoleType)) geometry = ThreadOfHole(feature);
  if (Object::IsOfType(feature, kThreadType)) geometry = ThreadOfFaces(feature, *context);
  return DoneIf(feature != nullptr);
} catch (...) {
  return CKV_NOTHING;
}

CKv_ERROR CKvTPSCGExtendedCylinder::GetBasicDimensions(Shape& own, Shape& relative) const {
  own.reset();
  relative.reset();
  const Object* plane = Referenced(object_, "ReferencePlaneTTRS");
  const Object* cylinder = Referenced(object_, "TTRS");
  for (const Object* dimension : Object::GetReferencedObjects(object_, "BasicDim")) {
    if (plane == nullptr || cylinder == nullptr) return CKV_NOTHING;
    if (Data(dimension, "TTRSBloc").Ids() == 0) continue;
    const Object* measured = context_->Any(Data(dimension, "TTRSBloc").Id(0));
    const Data components(measured, "Components");
    if (!components) return CKV_NOTHING;
    Objects surfaces;
    for (std::int32_t i = 0; i < components.Ids(); ++i) {
      if (IsTtrs(context_->Reference(components.Id(i))))
        surfaces.push_back(context_->Reference(components.Id(i)));
    }
    const bool isRelative = surfaces == Objects{plane, cylinder} || surfaces == Objects{cylinder, plane};
    if (!isRelative && !(surfaces.empty() && measured == cylinder)) continue;
    if (context_->Build(dimension, isRelative ? relative : own) != CKV_DONE) return CKV_NOTHING;
  }
  return CKV_DONE;
}
