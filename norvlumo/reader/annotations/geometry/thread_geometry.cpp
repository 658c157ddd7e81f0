// The thread behind a construction thread or cylinder: a hole, a thread feature, or a technological result.
#include "norvlumo/numerics/vector.h"
#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/geometry/construction_geometry.h"
#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/geometry/surfaces/analytic_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/carried_surfaces.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/topology/kv_group.h"
#include "norvlumo/reader/topology/kv_skin.h"

using namespace norvlumo::tps;

namespace {

using norvlumo::numerics::ToVec3;
using norvlumo::numerics::Vec3;
using ThreadGeometry = CKvTPSCGThread::Geometry;

// The context travels with the feature because ids and faces are looked up in the part that holds
// it, which may not be the annotation's own. A context without a feature means that a linked part
// was opened but the feature was not found in it.
struct ThreadFeature {
  const Object* feature = nullptr;
  SharedContext context;  // it keeps the feature's part open; null where none was found
};

// Tries a direct reference first, then a link to a feature of another part, then a connector in
// the drafting container that leads to a technological result. A PartThread id that is not 0 but
// does not resolve as a reference is taken for the id of a connector.
ThreadFeature GetThreadFeature(const Object* object, SharedContext context) {
  if (const Object* feature = Referenced(object, "PartThread")) return {feature, context};
  const bool isLinked = RawIdOf(object, "PartThread") == 0;
  const std::int32_t id = RawIdOf(object, isLinked ? "ExtLinkPartThread" : "PartThread");
  const std::int32_t link = isLinked ? IntAt(object, "ExtLinkPartThread") : 0;
  // Without a link of its own it goes by a connector, to a technological result.
  const Object* connector = link == 0 ? ObjectIn(context->drafting, id) : nullptr;
  if (id == 0 || (link == 0 && connector == nullptr)) return {};
  // The link number is the object's own or, where that is 0, the connector's. The switch of
  // context must come before the lookups below, because they search the opened part.
  if (isLinked) context = context->OpenLinkedPart(link != 0 ? link : IntAt(connector, "CntrFeat"));
  if (!context) return {};
  if (link != 0) return {context->Feature(id), context};
  const Object* result = FeatureIn(context->document->GetContainers().Get(ContainerSlot::kTechnoResult),
                                   RawIdOf(connector, "CntrFeat"));
  // For a connector without a link a missing result drops the context too, so ReadThreadPitch
  // reports done with a pitch of -1. For a linked part the context stays, and the same gap is not
  // reported as done.
  return {result, result != nullptr || isLinked ? context : nullptr};
}

ThreadGeometry MakeThread(const Vec3& origin, const Vec3& first, const Vec3& second, double diameter,
                          double depth) {
  return {{origin.x, origin.y, origin.z},
          {first.x, first.y, first.z, second.x, second.y, second.z},
          diameter,
          depth};
}

ThreadGeometry ThreadOfResult(const Object* result) {
  // A missing value reads as -1, and that holds for coordinates as well as for the diameter and
  // depth.
  const auto real = [&](const char* name) { return RealAt(result, name, 0, -1); };
  const Vec3 x{real("TechnoResultX1"), real("TechnoResultX2"), real("TechnoResultX3")};
  const Vec3 z{real("TechnoResultZ1"), real("TechnoResultZ2"), real("TechnoResultZ3")};
  // The order of the two directions makes their cross product point along z. With x = (1,0,0) and
  // z = (0,0,1) the first is (0,-1,0), the second is x, and first cross second is (0,0,1) again.
  return MakeThread({real("TechnoResultOx"), real("TechnoResultOy"), real("TechnoResultOz")},
                    CrossProduct(x, z), x, real("Diameter"), real("Depth"));
}

ThreadGeometry ThreadOfHole(const Object* hole) {
  const Object* sketch = Referenced(hole, "Sketch");
  // Reals 0 to 2 are the first direction of the sketch, 3 to 5 the second and 6 to 8 its origin.
  // The u and v of the centre count along these directions.
  const KvTPSPlane plane = RealsFrom<9>(Referenced(sketch, "AbsoluteAxis"), "DataBloc");
  const Object* centre =
      CKvSpecAttribute::FindObjectOfType(Object::FindAttribute(sketch, "_FtrList"), spec_type::kSketchPoint);
  const auto [u, v] = RealsFrom<2>(centre, "DataBloc");
  const Vec3 first = ToVec3(&plane[0]);
  const Vec3 second = ToVec3(&plane[3]);
  // The directions are handed over swapped, so their cross product is opposite to the sketch
  // normal. With the origin (10,0,5), directions (1,0,0) and (0,1,0), u = 3 and v = 4, the thread
  // starts at (13,4,5) and points along (0,0,-1).
  return MakeThread(ToVec3(&plane[6]) + u * first + v * second, second, first,
                    RealOfLiteral(Referenced(hole, "DiameterThread")),
                    RealOfLiteral(Referenced(hole, "ThreadDepth")));
}

// With the surface of the first face that a feature stands for, if that is of the class.
template <typename Class, typename Use>
void UseSurfaceOf(const Object* feature, const Context& context, Use use) {
  // Each step depends on the one before. Where one finds nothing, use is not called and the
  // caller's values stay as they were. The objects are held by locals here, so use must copy what
  // it needs and keep no reference.
  const auto tag = context.BodyTagOf(Object::GetSignedId(feature));
  const CKvGroup* group = tag ? context.part->Cells().FindBodyGroupByTag(*tag) : nullptr;
  const auto member = group == nullptr ? nullptr : group->GetMember(0);
  const auto* skin = dynamic_cast<const CKvSkin*>(member.get());
  const auto face = skin == nullptr ? nullptr : skin->GetFace(0);
  const auto surface = face ? face->CreateSurface() : nullptr;
  // An offset surface is judged by the surface that it is offset from, one level deep.
  const auto* offset = dynamic_cast<const CKvOffsetSurface*>(surface.get());
  const auto support = offset == nullptr ? nullptr : offset->GetSupportSurface();
  if (const auto* found = dynamic_cast<const Class*>(support ? support.get() : surface.get())) use(*found);
}

// It begins where the axis of its cylinder meets its limiting plane.
ThreadGeometry ThreadOfFaces(const Object* thread, const Context& context) {
  // The zeros matter: a face that is missing or of another class leaves a zero normal or axis, and
  // so a slope of 0, which is caught below.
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
  // Neither vector has to be of unit length, since their scales cancel out. With the plane through
  // (0,0,10), the cylinder centre (2,3,0) and both vectors (0,0,1), the slope is 1, the distance
  // 10 and the origin (2,3,10). A cylinder parallel to the plane gets the zero origin.
  const Vec3 origin =
      std::abs(slope) < 1e-16
          ? Vec3{}
          : ToVec3(centre) + DotProduct(ToVec3(point) - ToVec3(centre), normal) / slope * axis;
  return MakeThread(origin, ToVec3(u), ToVec3(v), RealOfLiteral(Referenced(thread, "Diameter")),
                    RealOfLiteral(Referenced(thread, "Depth")));
}

CKv_ERROR ReadThreadPitch(const Object* object, const SharedContext& context, double& pitch, bool& isStandard,
                          bool isPitchWanted) try {
  pitch = -1;
  isStandard = false;
  const auto [feature, document] = GetThreadFeature(object, context);
  double stored = -1;
  if (Object::GetCatalogIndex(feature) == norvlumo::catalogs::kTechnoFeatures) {
    stored = RealAt(feature, "Pitch", 0, -1);
    isStandard = TextAt(feature, "ThreadDescription") != nullptr;
  } else if (Object::IsOfType(feature, spec_type::kHole) || Object::IsOfType(feature, spec_type::kThread)) {
    const Object* length = Referenced(feature, Object::IsOfType(feature, spec_type::kHole) ? "Pas" : "Pitch");
    if (IsParameter(length)) stored = RealOfLiteral(length);
    isStandard = Object::IsOfType(Referenced(feature, "StandardTable"), spec_type::kDesignTable);
  }
  // Assigned after the reading, so an exception leaves the -1 from above, as does a caller that
  // wants just isStandard.
  if (isPitchWanted) pitch = stored;
  // An object that leads to no thread at all counts as done, with a pitch of -1.
  return DoneIf(feature != nullptr || !document);
} catch (...) {
  return CKV_NOT_BUILT;
}

}  // namespace

CKv_ERROR CKvTPSCGCylinder::GetThreadPitch(double& pitch, bool& isStandard, bool isPitchWanted) const {
  return ReadThreadPitch(object_, context_, pitch, isStandard, isPitchWanted);
}

CKv_ERROR CKvTPSCGThread::GetThreadPitch(double& pitch, bool& isStandard, bool isPitchWanted) const {
  return ReadThreadPitch(object_, context_, pitch, isStandard, isPitchWanted);
}

// Without a feature this is not done, unlike the pitch. A feature of some other type gives done
// with the empty geometry.
CKv_ERROR CKvTPSCGThread::GetThreadGeometry(Geometry& geometry) const try {
  geometry = {};
  const auto [feature, context] = GetThreadFeature(object_, context_);
  // Narrower than for the pitch, which is read from whatever feature belongs to this catalog.
  if (Object::IsOfType(feature, {norvlumo::catalogs::kTechnoFeatures, "CATTRThread"}))
    geometry = ThreadOfResult(feature);
  if (Object::IsOfType(feature, spec_type::kHole)) geometry = ThreadOfHole(feature);
  if (Object::IsOfType(feature, spec_type::kThread)) geometry = ThreadOfFaces(feature, *context);
  return DoneIf(feature != nullptr);
} catch (...) {
  return CKV_NOT_BUILT;
}
