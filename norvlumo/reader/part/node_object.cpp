#include "norvlumo/reader/part/node_object.h"

#include "norvlumo/reader/core/base/kv_callback.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/part/show_filter.h"
#include "norvlumo/reader/topology/kv_group.h"

using namespace norvlumo::features;

namespace {

constexpr const char* kReferenceElementsName = "Reference Elements";

bool IsReferenceGeometry(const Feature* feature) {
  return IsAnyOf(feature, {kGsmMonoDim, kGsmBiDim, kGsmPoint, kGsmLine, kGsmCircle, kGsmPlane, kGsmOffset,
                           kGsmFill, kGsmLoft, kGsmIntersect, kGsmProject, kGsmJoin, kGsmSplit, kGsmNear,
                           kGsmAffinity, kGsmExtrude, kGsmExtract, kGsmLawDistProj, kGsmMultiExtract}) ||
         IsAnyOf(feature, {kGeometricalElement, kSolid, kHole, kPadFeature, kPocketFeature, kShaftFeature,
                           kSketch, kAxisSystem, kUdfFeature}) ||
         IsAnyOf(feature, {{kMechanicalModeler, 117}, {kSketchElements, 55}});  // their names are not known
}

constexpr std::int32_t kLastLevel = 256;

}  // namespace

CKvNodeObject::CKvNodeObject(std::int32_t featureId, const CKvPart& part, const CKvNodeObject* owner)
    : CKvEntity(featureId, part.GetContext(), owner),
      part_(CKvPartInside::Of(part)),
      partLife_(part_.Life()),
      level_(owner == nullptr ? 1 : owner->level_ + 1) {
  if (const CKvSpecObject* feature = Feature()) SetActivity(part_.Features().IsFeatureActive(feature));
  const std::int32_t tag = part_.Features().FindBodyTagOfFeature(featureId);
  if (tag == 0) return;
  CKvGroup* group = part_.Cells().FindBodyGroupByTag(tag);
  if (group != nullptr) group->SetLinkedObject(owner);
  result_ = group != nullptr ? group : part_.Cells().GetFeatureResultEntity(featureId);
}

CKvNodeObject::~CKvNodeObject() {
  if (partLife_.expired() || result_ == nullptr || !norvlumo::entity_type::IsGroup(result_->GetType()))
    return;
  auto& group = static_cast<CKvGroup&>(*result_);
  if (group.GetLinkedObject() == GetParent()) group.SetLinkedObject(nullptr);
}

const CKvSpecObject* CKvNodeObject::Feature() const { return part_.Features().FindFeature(GetId()); }

std::int32_t CKvNodeObject::GetType() const {
  if (result_ != nullptr) return result_->GetType();
  const CKvSpecObject* feature = Feature();
  if (IsBody(feature)) return kBody;
  if (IsSet(feature)) return kGeometricalSet;
  if (Is(feature, kGsmMultiSel)) return kMultipleOutput;
  if (Is(feature, kGsmPointsRepetition)) return kRepetition;
  return IsReferenceGeometry(feature) ? kReferenceGeometry : 0;
}

std::int32_t CKvNodeObject::GetChildCount() const {
  return level_ >= kLastLevel ? 0 : part_.Features().GetChildCount(GetId());
}

std::unique_ptr<CKvNodeObject> CKvNodeObject::GetChild(std::int32_t index) const {
  if (level_ >= kLastLevel) return nullptr;
  const auto children = part_.Features().GetChildren(GetId());
  const std::int32_t* id = norvlumo::ElementAt(children, index);
  return id == nullptr ? nullptr : Held(std::make_unique<CKvNodeObject>(*id, part_, this));
}

void CKvNodeObject::Enter() {
  CKvEntityVisitor* visitor = result_ == nullptr ? GetVisitor() : nullptr;
  if (visitor != nullptr) visitor->Enter();
  if (result_ == nullptr) return;
  const bool isResultShown = result_->IsShown() != 0;
  const bool agrees =
      !norvlumo::entity_type::IsGroup(result_->GetType()) || (IsShown() != 0) == isResultShown;
  if (agrees && norvlumo::PassesShowFilter(isResultShown, *this)) norvlumo::TraverseKept(*result_);
}

std::int32_t CKvNodeObject::Leave() {
  CKvEntityVisitor* visitor = result_ == nullptr ? GetVisitor() : nullptr;
  return visitor == nullptr ? 1 : visitor->Leave();
}

std::int32_t CKvNodeObject::Traverse() {
  struct Level {
    std::unique_ptr<CKvNodeObject> made;  // null for this one
    CKvNodeObject* node;
    std::int32_t next = 0;
  };
  const auto isStopped = [&] {
    return part_.GetCallback() != nullptr && part_.GetCallback()->IsStopRequested();
  };

  Enter();
  std::vector<Level> levels;
  levels.push_back({nullptr, this});
  while (true) {
    Level& level = levels.back();
    if (auto child = isStopped() ? nullptr : level.node->GetChild(level.next++)) {
      // A node outside the tree can lie in a circle.
      if (child->GetId() == GetId()) continue;
      CKvNodeObject* node = child.get();
      levels.push_back({std::move(child), node});
      node->Enter();
    } else if (const std::int32_t status = level.node->Leave(); level.node == this) {
      return status;
    } else {
      levels.pop_back();
    }
  }
}

std::optional<std::string> CKvNodeObject::GetName() const {
  using Model = CKvPartFeatureModel;
  if (GetId() == kReferenceElements) return kReferenceElementsName;
  const Model& model = part_.Features();
  const CKvSpecObject* feature = model.FindFeatureOrLiteral(GetId());
  if (IsBodyOrSet(feature)) return model.GetOwningBodyName(GetId());
  if (HasManyOutputs(feature)) return model.GetFeaturePathName(GetId(), Model::kAnyResult, true);
  const std::int32_t type = GetType();
  const Model::NameMode mode = type == norvlumo::entity_type::kSolidGroup     ? Model::kSolidResult
                               : type == norvlumo::entity_type::kSurfaceGroup ? Model::kSurfaceResult
                                                                              : Model::kAnyResult;
  return model.GetFeatureDisplayName(GetId(), mode, true, Model::kStandIn);
}

std::optional<std::string> CKvNodeObject::GetOwningBodyName() const {
  return GetId() == kReferenceElements ? kReferenceElementsName : part_.Features().GetOwningBodyName(GetId());
}

std::optional<std::string> CKvNodeObject::GetFeatureDisplayName() const {
  return GetId() == kReferenceElements ? kReferenceElementsName : CKvSpecObject::GetDisplayName(Feature());
}

bool CKvNodeObject::IsOrderedSet() const {
  return GetType() == kGeometricalSet && IsMarkedOrdered(Feature());
}

bool CKvNodeObject::GetLinkedValue(std::int32_t& operationId, bool alsoInPlainSet) const {
  if (GetId() == kReferenceElements) return false;
  operationId = 0;
  const CKvSpecObject* user = part_.Features().States().FindUser(Feature(), alsoInPlainSet);
  if (user != nullptr) operationId = IdOf(user);
  return user != nullptr;
}

std::int32_t CKvNodeObject::IsShown() const {
  const CKvSpecObject* feature = Feature();
  if (feature == nullptr) return GetId() == kReferenceElements && part_.GetPartBlock() != nullptr ? 1 : -1;
  // V5 draws by its lists, whatever the features say. They leave out the bodies of axis systems.
  const bool goesByLists =
      result_ != nullptr && Table().shownElements != nullptr && CatalogOf(feature) != kAxisSystems;
  return goesByLists ? result_->IsShown() : part_.Features().States().IsShown(feature);
}

std::int32_t CKvNodeObject::GetColor(KvRgb& color, bool& isSet) const {
  if (result_ != nullptr && result_->GetColor(color, isSet) == 1 && isSet) return 1;
  color = DefaultColors().surface;
  isSet = false;
  if (!AreGraphicsLoaded()) return 0;
  const bool isFound = CKvSpecObject::FindMeshColor(Feature(), color, true);
  isSet = isFound && color.red != -1 && color.green != -1 && color.blue != -1;
  return isFound;
}

bool CKvNodeObject::GetTransparency(std::int32_t& transparency) const {
  transparency = 0;
  if (result_ != nullptr) return result_->GetTransparency(transparency);
  return AreGraphicsLoaded() && CKvSpecObject::FindMeshTransparency(Feature(), transparency, true);
}

std::int32_t CKvNodeObject::GetLayer() const {
  std::int32_t layer = -1;
  if (Feature() != nullptr) CKvSpecObject::GetLayerChecked(Feature(), layer);
  return layer;
}
