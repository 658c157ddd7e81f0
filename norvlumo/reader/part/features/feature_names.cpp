// The names that a user sees. A document holds internal names, numbers and the aliases that a user gave.
#include <ranges>

#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/parameters/feature_name_table.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::features;

namespace {

using Name = CKvPartFeatureModel::Name;

constexpr std::string_view kShapeDesignPrefix = "GSM";
constexpr const char* kMainBodyName = "PartBody";

std::string_view InternalNameOf(const Feature* feature) {
  const char* name = Feature::GetName(feature);
  return name == nullptr ? std::string_view() : name;
}

std::string WithNumber(std::string name, const Feature* feature) {
  if (feature->GetInstanceNumber() != 0) name += '.' + std::to_string(feature->GetInstanceNumber());
  return name;
}

bool IsReferencePlaneName(std::string_view name) {
  return name == "xy-plane" || name == "yz-plane" || name == "zx-plane";
}

Name PlaneNameOf(const Feature* feature) {
  const std::string_view name = InternalNameOf(feature);
  if (!IsReferencePlaneName(name)) return std::nullopt;
  return std::string(name).replace(2, 1, " ");
}

bool IsMainBody(const Feature* feature) {
  return feature == CKvSpecBlock::GetMainTool(Feature::GetBlock(feature));
}

// The names that every builder replaces. Null for any other.
const char* CommonNameOf(const Feature* feature) {
  const std::string_view name = InternalNameOf(feature);
  if (name == "Open_body") return IsMarkedOrdered(feature) ? "Ordered Geometrical Set" : "Geometrical Set";
  return name == "CATSt3DCurveFeatureName" ? "3D Curve" : nullptr;
}

bool HasBodyName(const Feature* feature) {
  const std::string_view name = InternalNameOf(feature);
  return name == "MechanicalTool" || name == "HybridBody" ||
         (name == kMainBodyName && Is(feature, kMechanicalTool));
}

// The alias; of a copy, what it was copied from: "Result (3) of Copy of Pad.1".
Name GetCopyName(const Feature* feature) {
  if (Feature::FindValue(feature, "MMAlias") == nullptr) return std::nullopt;
  const CKvSpecVal* steps = Feature::FindValue(feature, "_MMListOfInt");
  const std::int32_t stepCount = CKvSpecVal::CountOfKind(steps, SpecValueKind::kInt) / 2;
  const Name original = stepCount == 0 ? std::nullopt : Feature::FindString(feature, "_MMCopyAlias");
  if (!original) return Feature::FindString(feature, "MMAlias");
  std::string name;
  for (std::int32_t step = stepCount - 1; step >= 0; --step) {
    const std::int32_t number = CKvSpecVal::GetInt(steps, step * 2 + 1);
    name += CKvSpecVal::GetInt(steps, step * 2) != 0 ? "Result " : "Copy ";
    name += number < 2 ? "of " : '(' + std::to_string(number) + ") of ";
  }
  return name + *original;
}

// That of its active group comes before its own.
Name GetVisibleGroupAlias(const Feature* feature) {
  for (const Feature* group : All(feature, "VisGrp")) {
    if (Feature::FindInt(group, "VisGrpActi") != 1) continue;
    if (Name alias = Feature::FindString(group, "MMAlias")) return alias;
  }
  return GetCopyName(feature);
}

// Null where the loft does not tell what it makes.
const char* GetLoftDisplayName(const Feature* loft, norvlumo::SpecVersion specVersion) {
  constexpr norvlumo::SpecVersion kFirstVersionOfMultiSections = norvlumo::kSpecR12;
  enum Made { kByItsBody = 0, kSurface = 1, kSolid = 2 };

  if (specVersion < kFirstVersionOfMultiSections) return "Loft";
  const auto graph = Feature::FindInt(loft, "VisuGraph");
  const std::int32_t made = graph ? *graph >> 16 & 0xFF : -1;
  if (made == kSolid || (made == kByItsBody && Is(FatherOf(loft), kMechanicalTool)))
    return "Multi-sections Solid";
  if (made != kSurface && made != kByItsBody) return nullptr;
  return Feature::FindInt(loft, "Context") >= 1 ? "Multi-sections Volume" : "Multi-sections Surface";
}

Name AxisNameOf(const Feature* feature) {
  constexpr const char* kAxes[] = {"GSMAxisExplicit", "X Axis", "Y Axis", "Z Axis"};
  if (InternalNameOf(feature) != kAxes[0]) return std::nullopt;
  const std::int32_t axis = Feature::FindInt(feature, "AxisReferenceNumber").value_or(0);
  return kAxes[axis > 0 && axis < std::ssize(kAxes) ? axis : 0];
}

// What names a feature that lies in a father: a body names its solids, and a set lets each name itself.
const Feature* FindNamingObject(const Feature* father, const Feature* feature) {
  const std::int32_t catalog = CatalogOf(feature);
  if (Is(father, kMechanicalTool)) return catalog == kSketchElements ? feature : father;
  if (Is(father, kHybridBody)) {
    return catalog == kHybridShape || catalog == kSketchElements || catalog == kStyling ? feature : father;
  }
  if (IsSet(father)) return InternalNameOf(feature) == "Solid" ? FatherOf(feature) : feature;
  return FatherOf(father) == nullptr && Feature::GetLateTypeName(father) == nullptr ? father : nullptr;
}

// The set that the root lists under an attribute, as long as nobody has renamed it.
bool IsSetOfReferences(const Feature* root, const char* attribute, const Feature* set) {
  const FeatureList sets = All(root, attribute);
  return std::ranges::find(sets, set) < std::ranges::find(sets, nullptr) && Has(set, "MMAlias") &&
         Feature::FindValue(set, "MMAlias") == nullptr;
}

// The operations that a multiple output can be made of.
bool AppliesToManyElements(const Feature* operation) {
  return IsAnyOf(operation, {kGsmIntersect, kGsmProject, kGsmSplit, kGsmScaling, kGsmSymmetry, kGsmRotate,
                             kGsmTranslate, kGsmAffinity, kGsmCurveSmooth, kGsmAxisToAxis, kGsmGridTranslate,
                             kGsmViewSectionIntersect, kGsmViewSectionAxisToAxis});
}

bool LiesAtOrigin(const Feature* axisSystem) {
  bool hasCoordinate = false;
  for (std::int32_t axis = 0; axis < 3; ++axis) {
    const Feature* coordinate = Feature::GetReferencedObject(axisSystem, "_Coord", axis);
    if (!Is(coordinate, norvlumo::literal_type::kLength)) return false;
    const CKvSpecVal* value = Feature::GetLiteralValue(coordinate);
    if (CKvSpecVal::GetValueKind(value) != SpecValueKind::kDouble) continue;
    if (CKvSpecVal::GetDouble(value, 0) != 0.0) return false;
    hasCoordinate = true;
  }
  return hasCoordinate;
}

}  // namespace

std::string CKvPartFeatureModel::Translate(std::int32_t catalog, const char* name) const {
  return CKvFeatureNameTable(record_.release).GetDisplayName(catalog, name);
}

const Feature* CKvPartFeatureModel::FindNameable(std::int32_t id) const {
  return HasStoredError() ? nullptr : FindFeatureOrLiteral(id);
}

// Without its number.
std::string CKvPartFeatureModel::ComposeName(const Feature* feature, bool isVolume) const {
  const char* fixed =
      Is(feature, kGsmLoft) ? GetLoftDisplayName(feature, specVersion_) : CommonNameOf(feature);
  if (fixed != nullptr) return fixed;
  const std::string name = Translate(CatalogOf(feature), Feature::GetName(feature));
  return isVolume && InternalNameOf(feature).starts_with(kShapeDesignPrefix) ? "Volume " + name : name;
}

bool CKvPartFeatureModel::IsAbsoluteAxisSystem(const Feature* feature) const {
  constexpr std::int32_t kModeMask = 0x10008E;
  constexpr std::int32_t kAbsoluteMode = 0x8E;

  if (IdOf(feature) != document_.GetFirstAxisSystemId() || !LiesAtOrigin(feature)) return false;
  const FeatureList planes = All(GetRoot(), "_ReferencePlanes");
  if ((Feature::FindInt(feature, "_Mode").value_or(0) & kModeMask) != kAbsoluteMode || planes.size() != 3)
    return false;
  const std::array<const Feature*, 3> normalTo{planes[1], planes[2], planes[0]};
  const FeatureList elements = All(feature, "_Elts");
  if (elements.size() == normalTo.size()) return std::ranges::equal(elements, normalTo);
  return normalTo == std::array{Referenced(feature, "_XAxis"), Referenced(feature, "_YAxis"),
                                Referenced(feature, "_ZAxis")};
}

const Feature* CKvPartFeatureModel::FindNamedObject(const Feature* feature, std::int32_t mode,
                                                    std::int32_t kind) const {
  if (FatherOf(feature) == GetRoot() || kind == kOwnName) return feature;
  if (mode == kSurfaceResult && Is(feature, kSolid)) return kind == kBodyMember ? feature : FatherOf(feature);
  const Feature* last = feature;
  for (SpecWalk at(feature); at; at.Up()) {
    last = at;
    if (CatalogOf(at) == kAxisSystems || CatalogOf(at) == kCloudEditor) break;
    if (const Feature* naming = FindNamingObject(FatherOf(at), feature))
      return kind == kBodyMember ? last : naming;
  }
  return last;
}

Name CKvPartFeatureModel::GetFeatureDisplayName(std::int32_t id, std::int32_t mode, bool isFeatureName,
                                                std::int32_t kind) const {
  const Feature* feature = FindNameable(id);
  if (feature == nullptr) return std::nullopt;
  if (Name alias = GetVisibleGroupAlias(feature)) return alias;
  if (kind == kBodyMember && Has(feature, "MMAlias") && Feature::FindValue(feature, "MMAlias") == nullptr) {
    if (Name own = Feature::GetDisplayName(feature)) return own;
  }
  if (IsAbsoluteAxisSystem(feature)) return "Absolute Axis System";
  if (Feature::GetName(feature) == nullptr) return std::nullopt;
  if (Name plane = PlaneNameOf(feature)) return plane;
  if (CatalogOf(feature) == kSketches && isFeatureName) return Feature::GetDisplayName(feature);

  const Feature* named = FindNamedObject(feature, mode, kind);
  if (named == nullptr) return std::nullopt;
  if (Name alias = named == feature ? std::nullopt : Feature::FindString(named, "MMAlias")) return alias;
  if (IsMainBody(named)) return kMainBodyName;
  if (Feature::GetName(named) == nullptr) return std::nullopt;
  if (Name axis = AxisNameOf(named)) return axis;
  const bool isVolume = !isFeatureName && mode == kSolidResult && kind != kBodyMember;
  return WithNumber(HasBodyName(named) ? "Body" : ComposeName(named, isVolume), named);
}

// "(name)" for a feature that was imported from a publication.
std::string CKvPartFeatureModel::GetPublicationSuffix(const Feature* feature) const {
  const Feature* importer = feature;
  if (!Has(feature, "FromExternalSpecification") && Feature::FindInt(feature, "HasADatum") == 1) {
    for (const Feature* member : MembersOf(feature)) importer = Is(member, kSketchDatum) ? member : importer;
  }
  const CKvSpecAttribute* input =
      Feature::FindAttribute(Referenced(importer, "FromExternalSpecification"), "PrdInput");
  if (CKvSpecAttribute::GetRawDataCount(input) != 1) return {};
  const auto id =
      static_cast<std::uint32_t>(CKvRawData::GetReferencedId(CKvSpecAttribute::GetRawData(input, 0)));
  const CKvSpecBlock* links = document_.GetContainers().Get(ContainerSlot::kDocumentLinks);
  const Name name = Feature::FindString(CKvSpecBlock::FindObject(links, id), "PubName");
  return name ? '(' + *name + ')' : std::string();
}

Name CKvPartFeatureModel::GetFeaturePathName(std::int32_t id, std::int32_t mode, bool isFeatureName) const {
  const Feature* feature = FindNameable(id);
  if (feature == nullptr) return std::nullopt;
  if (const Name alias = GetCopyName(feature)) return *alias + GetPublicationSuffix(feature);
  if (Feature::GetName(feature) == nullptr) return std::nullopt;
  if (Name plane = PlaneNameOf(feature)) return plane;
  if (IsMainBody(feature) || InternalNameOf(feature) == kMainBodyName) return kMainBodyName;
  if (Name axis = AxisNameOf(feature)) return axis;

  const bool repeatsAxisSystems =
      Is(feature, kGsmPointsRepetition) && Feature::FindInt(feature, "createAxisSys") == 1;
  std::string name = repeatsAxisSystems ? "Repetition (Axis Systems)"
                                        : ComposeName(feature, !isFeatureName && mode == kSolidResult);
  if (feature->GetInstanceNumber() > 0) name = WithNumber(std::move(name), feature);
  const Name text = Is(feature, norvlumo::literal_type::kString)
                        ? CKvSpecVal::GetString(Feature::GetLiteralValue(feature), 0)
                        : std::nullopt;
  if (text) name = '`' + name + "`=" + *text;
  for (const Feature* output : Is(feature, kGsmMultiSel) ? MembersOf(feature) : FeatureList()) {
    const char* type = AppliesToManyElements(output) ? Feature::GetLateTypeName(output) : nullptr;
    if (type == nullptr) continue;
    name += " (" + Translate(kHybridShape, type) + ')';
    break;
  }
  return name + GetPublicationSuffix(feature);
}

Name CKvPartFeatureModel::GetFeatureShortName(std::int32_t id, bool isVolume) const {
  using Replacement = std::pair<std::string_view, const char*>;
  static constexpr Replacement kShortNames[] = {{"MechanicalTool", "Body"}, {"HybridBody", "Body"},
                                                {"GSMRevol", "Revolute"},   {"GSMCurve", "Spline"},
                                                {"GSMAssemble", "Join"},    {"GSMBiDim", "Surface"}};

  const Feature* feature = FindNameable(id);
  if (Name alias = Feature::FindString(feature, "MMAlias")) return alias;
  if (Feature::GetName(feature) == nullptr) return std::nullopt;
  std::string name(InternalNameOf(feature));
  if (IsReferencePlaneName(name)) return name;
  if (IsMainBody(feature) || name == kMainBodyName) return kMainBodyName;
  if (const Replacement* row = std::ranges::find(kShortNames, name, &Replacement::first);
      row != std::end(kShortNames)) {
    name = row->second;
  } else if (const char* common = CommonNameOf(feature)) {
    name = common;
  } else if (name.starts_with(kShapeDesignPrefix)) {
    name.replace(0, kShapeDesignPrefix.size(), isVolume ? "Volume " : "");
  }
  return name + '.' + std::to_string(feature->GetInstanceNumber());
}

Name CKvPartFeatureModel::GetOwningBodyName(std::int32_t id) const {
  const Feature* feature = FindFeatureOrLiteral(id);
  if (feature == nullptr || IsReferencePlaneName(InternalNameOf(feature))) return std::nullopt;
  if (FatherOf(feature) == GetRoot()) {
    if (CatalogOf(feature) == kAxisSystems) return std::nullopt;
    const std::int32_t kind = GetResultKind(id);
    if (kind != 0 && kind != norvlumo::entity_type::kSolidGroup) return "Reference Elements";
  }
  const Feature* body = FindUpwards(feature, IsBodyOrSet);
  if (body == nullptr) return std::nullopt;
  if (Name alias = GetVisibleGroupAlias(body)) return alias;
  if (IsMainBody(body)) return kMainBodyName;
  if (Feature::GetName(body) == nullptr) return std::nullopt;
  if (InternalNameOf(body) != "Open_body")
    return WithNumber(HasBodyName(body) ? "Body" : Feature::GetName(body), body);
  if (IsSetOfReferences(GetRoot(), "BodyForExternalReferences", body)) return "External References";
  if (IsSetOfReferences(GetRoot(), "BodyForIsolatedExternalReferences", body))
    return "Isolated External References";
  return WithNumber(CommonNameOf(body), body);
}

Name CKvPartFeatureModel::GetAliasOrName(const Feature* feature, std::int32_t mode) const {
  if (HasStoredError()) return std::nullopt;
  if (Name alias = Feature::FindString(feature, "Alias")) return alias;
  if (Feature::GetName(feature) == nullptr) return std::nullopt;
  return mode == 1 && Has(feature, "Alias") ? Feature::GetDisplayName(feature)
                                            : WithNumber(Feature::GetName(feature), feature);
}

const Feature* CKvPartFeatureModel::GetFatherObject(std::int32_t id) const {
  return FatherOf(FindNameable(id));
}

std::vector<FeatureLevel> CKvPartFeatureModel::GetFeatureAncestors(std::int32_t id) const {
  std::vector<FeatureLevel> levels;
  FeatureSet seen;
  for (const Feature* at = GetFatherObject(id); at != nullptr && seen.insert(at).second; at = FatherOf(at)) {
    levels.push_back({GetFeatureShortName(IdOf(at), false).value_or(""), IdOf(at)});
  }
  return levels;
}

std::int32_t CKvPartFeatureModel::GetCatalogIndexOfFeature(std::int32_t id) const {
  if (HasStoredError()) return -static_cast<std::int32_t>(record_.error);
  const Feature* feature = FindFeatureOrLiteral(id);
  return feature == nullptr ? -1 : CatalogOf(feature);
}
