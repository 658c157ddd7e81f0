// The kinds of annotations and their display names.
#include "norvlumo/reader/annotations/tps_shape.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/semantics/gdt_semantic.h"
#include "norvlumo/reader/drafting/tolerance_boxes.h"

namespace norvlumo::tps {
namespace {

using namespace KvTPSKind;
using Semantic = CKvTPSGDTSemantic;

constexpr std::pair<std::string_view, std::int32_t> kLateTypes[] = {
    {"CATTPSSet", kSet},
    {"CATTPSView", kView},
    {"CATTPSText", kText},
    {"CATTPSFlagNote", kFlagNote},
    {"CATTPSDatum", kDatum},
    {"CATTPSNonSemanticDatum", kDatum},
    {"CATTPSTarget", kDatumTarget},
    {"CATTPSNonSemanticTarget", kDatumTarget},
    {"CATTPSReferenceFrame", kReferenceFrame},
    {"CATTPSNonSemanticGDT", kTolerance},
    {"CATTPSToleranceWithDRF", kTolerance},
    {"CATTPSToleranceWithoutDRF", kTolerance},
    {"CATTPSRoughness", kRoughness},
    {"CATTPSNonSemanticDimension", kDimension},
    {"CATTPSDimension", kDimension},
    {"CATTPSBasicDim", kDimension},
    {"CATTPSCoordDim", kCoordDimension},
    {"CATTPSWeld", kWeld},
    {"CATTPSCapture", kCapture},
    {"CATTPSNoa", kNote},
};

constexpr std::pair<SpecType, std::int32_t> kFeatureTypes[] = {
    {{catalogs::kTolerancing, "TPSCGPoint"}, kPoint},
    {{catalogs::kTolerancing, "TPSCGLine"}, kLine},
    {{catalogs::kTolerancing, "TPSCGPlane"}, kPlane},
    {{catalogs::kTolerancing, "TPSCGCircle"}, kCircle},
    {{catalogs::kTolerancing, "TPSCGCylinder"}, kCylinder},
    {{catalogs::kTolerancing, "TPSCGThread"}, kThread},
    {{catalogs::kTolerancing, "TPSCGExtendedCylinder"}, kExtendedCylinder},
};

// From V5R23 on no document tells their type, but no other has a third list of coordinates.
bool Is3DLeader(const Object* feature) {
  constexpr std::int32_t kLeaderInSpace = 10;
  return Object::GetCatalogIndex(feature) == catalogs::kIndicators &&
         (Object::GetTypeIndex(feature) == kLeaderInSpace || Has(feature, "ZList"));
}

// A stored name is a type id, a point and a counter.
struct TypeId {
  std::int32_t kind;
  std::string_view id;
  std::string_view word;
  std::int32_t characteristic = 0;
};

constexpr TypeId kTypeIds[] = {
    {kSet, "f4a2d38f3ddc11d3a929006094b99c4b", "Annotation Set"},
    {kView, "83ac740f150011d4949b0004ac96129fSectView", "View"},
    {kView, "83ac740f150011d4949b0004ac96129fSCutView", "View"},
    {kView, "83ac740f150011d4949b0004ac96129fProjView", "View"},
    {kText, "f4a2d3943ddc11d3a929006094b99c4b", "Text"},
    {kFlagNote, "75a60f98400611d3a92c006094b99c4b", "Flag Note"},
    {kDatum, "7cecb0fca0ed11d3a94e006094b99c4b", "Datum"},
    {kDatum, "75a60f95400611d3a92c006094b99c4b", "Simple Datum"},
    {kDatumTarget, "a78a75cb3c8811d494b10004ac96129f", "Datum Target"},
    {kDatumTarget, "75a60f96400611d3a92c006094b99c4b", "Datum Target"},
    {kReferenceFrame, "335352e6432a11d3a92d006094b99c4b", "Datum Reference Frame"},
    {kRoughness, "75a60f9a400611d3a92c006094b99c4b", "Roughness"},
    {kDimension, "e41043ae361041eb81dcfff3ce045be4", "Oriented Angular Dimension"},
    {kDimension, "53ce38e693b911d4907c0004ac96df1d", "Dimension"},
    {kDimension, "17f49a80ec074a8a875dccac19a5cda9", "Oriented Linear Dimension"},
    {kDimension, "75a60f90400611d3a92c006094b99c4b", "Linear Size"},
    {kDimension, "75a60f91400611d3a92c006094b99c4b", "Angular Size"},
    {kDimension, "75a60f92400611d3a92c006094b99c4b", "Second Linear Size"},
    {kDimension, "75a60f94400611d3a92c006094b99c4b", "Chamfer Dim"},
    {kDimension, "75a60f99400611d3a92c006094b99c4b", "Basic dimension"},
    {kCoordDimension, "ea0e21c47f38456da94cb0c32cd3cead", "Coordinate Dimension"},
    {kWeld, "3dccd85dccb211d394740004ac96129f", "WeldSymbol"},
    {kCapture, "c0074552099b11d6be990003479ec69d", "Capture"},
    {kTolerance, "75a60f80400611d3a92c006094b99c4b", "Geometrical Tolerance"},
    {kTolerance, "75a60f81400611d3a92c006094b99c4b", "Straightness", Semantic::kStraightness},
    {kTolerance, "75a60f82400611d3a92c006094b99c4b", "Flatness", Semantic::kFlatness},
    {kTolerance, "75a60f83400611d3a92c006094b99c4b", "Circularity", Semantic::kCircularity},
    {kTolerance, "75a60f84400611d3a92c006094b99c4b", "Cylindricity", Semantic::kCylindricity},
    {kTolerance, "75a60f85400611d3a92c006094b99c4b", "Profile tolerance of any line", Semantic::kLineProfile},
    {kTolerance, "75a60f86400611d3a92c006094b99c4b", "Profile tolerance of any surface",
     Semantic::kSurfaceProfile},
    {kTolerance, "75a60f87400611d3a92c006094b99c4b", "Pattern location"},
    {kTolerance, "75a60f88400611d3a92c006094b99c4b", "Parallelism", Semantic::kParallelism},
    {kTolerance, "75a60f89400611d3a92c006094b99c4b", "Perpendicularity", Semantic::kPerpendicularity},
    {kTolerance, "75a60f8a400611d3a92c006094b99c4b", "Angularity", Semantic::kAngularity},
    {kTolerance, "75a60f8b400611d3a92c006094b99c4b", "Position", Semantic::kPosition},
    {kTolerance, "75a60f8c400611d3a92c006094b99c4b", "Concentricity", Semantic::kConcentricity},
    {kTolerance, "75a60f8d400611d3a92c006094b99c4b", "Symmetry", Semantic::kSymmetry},
    {kTolerance, "75a60f8e400611d3a92c006094b99c4b", "Total runout", Semantic::kTotalRunout},
    {kTolerance, "75a60f8f400611d3a92c006094b99c4b", "Circular runout", Semantic::kCircularRunout},
    {kTolerance, "10bdbb717a3611d3a93f006094b99c4b", "Position linear profile",
     Semantic::kPositionOfLineProfile},
    {kTolerance, "10bdbb707a3611d3a93f006094b99c4b", "Position surfacic profile",
     Semantic::kPositionOfSurfaceProfile},
};

constexpr std::pair<std::int32_t, std::string_view> kViewWords[] = {
    {1, "Front View"}, {9, "Section View"}, {10, "Section Cut View"}};

// The middle of the name of construction geometry.
constexpr std::pair<std::string_view, std::string_view> kConstructionWords[] = {
    {"ConePoint", "Cone Apex"},
    {"IntersectingPoint", "Intersecting Point"},
    {"CirclePoint", "Circle Center Point"},
    {"SpherePoint", "Sphere Center Point"},
    {"TorusPoint ", "Torus Center Point"},
    {"CylindricalAxis", "Cylinder Axis"},
    {"ConeAxis", "Cone Axis"},
    {"TorusAxis", "Torus Axis"},
    {"RevolutionAxis", "Revolute Axis"},
    {"IntersectingAxis", "Intersecting Axis"},
    {"IntersectingCircle", "Intersecting Circle"},
    {"ConePlane", "Gage Plane"},
    {"PassingPlane", "Passing Plane"},
    {"MedianPlane", "Center Plane"},
    {"AnglePlane", "Angle Plane"},
    {"TorusPlane", "Torus Center Plane"},
    {"UpperThreadPlane", "Upper Thread Plane"},
    {"LowerThreadPlane", "Lower Thread Plane"},
    {"ConeCircle", "Gage Circle"},
    {"CirclingCylinder", "Circling Cylinder"},
    {"RefCirclingCylinder", "Circling Cylinder"},
    {"ThreadCylinder", "Thread Cylinder"},
    {"ExtendedCylinder", "Extended Cylinder"},
    {"Curve", "Curve"},
    {"ElementsThread", "Geometrical Representation of Thread"},
};

const TypeId* TypeIdOf(const Object* object) {
  const std::string_view name = TextOrEmpty(Object::GetName(object));
  const std::int32_t kind = GetAnnotationKind(object);
  for (const TypeId& type : kTypeIds) {
    if (type.kind != kind) continue;
    if (IsOneOf(kind, kSet, kView) ? name.substr(0, name.rfind('.')) == type.id : name.starts_with(type.id))
      return &type;
  }
  return nullptr;
}

// Some words changed with the release, or follow the standard.
std::string_view WordOf(const TypeId& type, const Object* object, const Context& context) {
  constexpr std::int32_t kFirstWithDatumFeatures = 1100000;
  constexpr std::int32_t kFirstWithDatumSystems = 52403;
  constexpr Release kFirstWithSurfaceTextures = kR31;
  const Data level(object, "CATIARelease");
  if (type.kind == kDatum && level.Int(0) >= kFirstWithDatumFeatures) return "Datum Feature";
  if (type.kind == kRoughness && context.GetRelease() >= kFirstWithSurfaceTextures) return "Surface texture";
  if (type.kind == kReferenceFrame && level.Int(0, kFirstWithDatumSystems) >= kFirstWithDatumSystems) {
    return context.IsIsoFamily() ? "Datum system" : "Datum reference frame";
  }
  if (type.kind != kView) return type.word;
  const std::optional<std::int32_t> view = Object::FindInt(context.DisplayOf(object, "ViewBloc"), "Type");
  for (const auto& [code, word] : kViewWords) {
    if (view == code) return word;
  }
  return view ? type.word : "";
}

std::string ConstructionNameOf(std::string_view name) {
  constexpr std::size_t kIdLength = 32;
  const std::size_t end = name.find('.') == kIdLength ? name.find('.', kIdLength + 1) : name.npos;
  if (end == name.npos) return std::string(name);
  for (const auto& [key, word] : kConstructionWords) {
    if (key.starts_with(name.substr(kIdLength + 1, end - kIdLength - 1)))
      return std::string(word).append(name.substr(end));
  }
  return std::string(name);
}

std::string DisplayNameOf(const Object* object, const Context& context) {
  if (IsConstruction(object)) return ConstructionNameOf(TextOrEmpty(TextAt(object, "Name")));
  const std::string_view name = TextOrEmpty(Object::GetName(object));
  const TypeId* type = TypeIdOf(object);
  if (type == nullptr) return std::string(name);
  std::string word(WordOf(*type, object, context));
  return word.empty() ? word : word.append(name.substr(std::min(name.rfind('.'), name.size())));
}

// 0 where the name tells none, which its user may have changed.
std::int32_t NamedCharacteristicOf(const Object* tolerance) {
  const TypeId* type = TypeIdOf(tolerance);
  return type == nullptr ? 0 : type->characteristic;
}

}  // namespace

bool IsSemanticTolerance(const Object* tolerance) {
  return NamedCharacteristicOf(tolerance) != 0 || IsA(tolerance, "CATTPSToleranceWithDRF") ||
         IsA(tolerance, "CATTPSToleranceWithoutDRF");
}

std::int32_t CharacteristicOf(const Object* tolerance, const Context& context) {
  using enum Semantic::Characteristic;
  // By the KvToleranceType that the frame shows.
  constexpr std::array kOfFrames{Semantic::Characteristic{},
                                 kStraightness,
                                 kFlatness,
                                 kCircularity,
                                 kCylindricity,
                                 kLineProfile,
                                 kSurfaceProfile,
                                 kAngularity,
                                 kPerpendicularity,
                                 kParallelism,
                                 kPosition,
                                 kConcentricity,
                                 kSymmetry,
                                 kCircularRunout,
                                 kTotalRunout};
  if (const std::int32_t named = NamedCharacteristicOf(tolerance); named != 0) return named;
  return ItemOr(kOfFrames, ToleranceBoxes(context.DisplayOf(tolerance)).ToleranceType(0).value_or(0));
}

}  // namespace norvlumo::tps

using namespace norvlumo::tps;

std::int32_t GetAnnotationKind(const CKvSpecObject* object) {
  if (object == nullptr) return KvTPSKind::kNone;
  if (TextOrEmpty(Object::GetName(object)) == "DrwLeader") return KvTPSKind::kLeader;
  if (Object::GetKind(object) == Object::kFeature) {
    for (const auto& [type, kind] : kFeatureTypes) {
      if (Object::IsOfType(object, type)) return kind;
    }
    if (Is3DLeader(object)) return KvTPSKind::k3DLeader;
  }
  const std::string_view lateType = TextOrEmpty(Object::GetLateType(object));
  for (const auto& [name, kind] : kLateTypes) {
    if (name == lateType) return kind;
  }
  return KvTPSKind::kNone;
}

CKv_ERROR CKvTPSShape::GetName(std::string& name) const {
  name.clear();
  return Guarded([&] {
    name = DisplayNameOf(object_, *context_);
    if (IsConstruction(object_)) return DoneIf(!name.empty());
    const std::int32_t kind = GetAnnotationKind(object_);
    // The word for a view comes from its drafting feature.
    if (kind == KvTPSKind::kView && name.empty())
      return DoneIf(
          context_->DisplayOf(object_, "ViewBloc") != nullptr && Object::GetName(object_) != nullptr,
          CKV_OBJECT_MISSING);
    return DoneIf(Object::GetName(object_) != nullptr || kind == KvTPSKind::kNote, CKV_OBJECT_MISSING);
  });
}

CKv_ERROR CKvTPSShape::GetId(std::int32_t& id) const {
  id = Object::GetSignedId(object_);
  return DoneIf(object_ != nullptr);
}

CKv_ERROR CKvTPSShape::GetType(std::int32_t& kind) const {
  kind = GetAnnotationKind(object_);
  return CKV_DONE;
}

CKv_ERROR CKvTPSShape::GetAssociatedPosition(Shape& shape) const {
  shape.reset();
  return CKV_NOTHING_TO_RESOLVE;
}

CKv_ERROR CKvTPSShape::GetAssociatedOrientation(Shape& shape) const {
  shape.reset();
  return CKV_NOTHING_TO_RESOLVE;
}

CKv_ERROR CKvTPSShape::GetLeaderStd(bool&) const { return CKV_NOTHING_TO_RESOLVE; }

CKv_ERROR CKvTPSShape::GetApplicationMode(std::unique_ptr<CKvTPSAnnotApplicationMode>&) const {
  return CKV_NOTHING_TO_RESOLVE;
}

CKv_ERROR CKvTPSShape::GetPrincipalTPS(Collection& annotations) const {
  annotations.reset();
  return CKV_NOTHING_TO_RESOLVE;
}

CKv_ERROR CKvTPSShape::IsManufacturingConsumable(bool& flag) const {
  flag = true;
  return CKV_NOTHING_TO_RESOLVE;
}
