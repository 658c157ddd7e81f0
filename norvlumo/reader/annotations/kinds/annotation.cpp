/*
 * Answers the questions that annotations of different kinds have in common, with a table of rules
 * for the points where the kinds differ. The constructor settles the kind and the drafting feature
 * that displays the annotation. Position, text, leaders, frame and view are then read from that
 * feature, while surfaces and components come from the annotation object itself. Both lists are
 * built at first use and kept, so repeated access by index does not walk the tree again.
 */
#include "norvlumo/reader/annotations/kinds/annotation.h"

#include <unordered_set>

#include "norvlumo/numerics/vector.h"
#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/annotations/geometry/labelled_cells.h"
#include "norvlumo/reader/core/spec/feature_types.h"
#include "norvlumo/reader/drafting/drafting_text.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/topology/kv_group.h"

using namespace norvlumo::tps;

namespace {

// Where the kinds answer the common questions differently.
struct KindRules {
  // The leader flag is not offered, is an attribute of its own, or is one bit of
  // TextGlobalParameter.
  enum LeaderStd { kNever, kAttribute, kParameterBit };

  std::int32_t kind;
  LeaderStd leaderStd;
  bool hasApplicationMode;
  // The next two are the codes returned where a view wrapper cannot be built and where a component
  // leads to no entity. They differ by kind, so callers may see different codes for the same gap.
  CKv_ERROR viewNotBuilt;
  CKv_ERROR noComponent;
  TextForm text = TextForm::kText;
  std::int32_t symbolAnchor = 0;  // of those whose frame is a symbol's, where none is stored
};

const KindRules& RulesOf(std::int32_t kind) {
  using namespace KvTPSKind;
  using enum KindRules::LeaderStd;
  // clang-format off
  static constexpr KindRules kRules[] = {
      {kText,           kAttribute,    true,  CKV_NOT_BUILT,      CKV_NOTHING},
      {kFlagNote,       kAttribute,    true,  CKV_NOT_BUILT,      CKV_OBJECT_MISSING, TextForm::kNote},
      {kNote,           kAttribute,    true,  CKV_NOT_BUILT,      CKV_OBJECT_MISSING, TextForm::kNote},
      {kWeld,           kNever,        false, CKV_NOT_BUILT,      CKV_NOTHING,        TextForm::kWeld},
      {kCapture,        kNever,        false, CKV_NOT_BUILT,      CKV_NOTHING,        TextForm::kCapture},
      {kTolerance,      kParameterBit, true,  CKV_OBJECT_MISSING, CKV_NOTHING,        TextForm::kText, 2},
      {kRoughness,      kNever,        true,  CKV_OBJECT_MISSING, CKV_NOTHING,        TextForm::kText, 36},
      {kDatum,          kAttribute,    false, CKV_NOT_BUILT,      CKV_NOTHING},
      {kDatumTarget,    kNever,        false, CKV_NOT_BUILT,      CKV_NOTHING},
      {kDimension,      kNever,        true,  CKV_NOT_BUILT,      CKV_NOTHING},
      {kCoordDimension, kNever,        false, CKV_NOT_BUILT,      CKV_NOTHING},
  };
  // clang-format on
  const auto* found = std::ranges::find(kRules, kind, &KindRules::kind);
  // A kind without a row takes the first one, so the row of kText has to stay on top.
  return found == std::end(kRules) ? kRules[0] : *found;
}

// Only a dimension may name several.
const Object* FeatureOf(const Object* annotation, std::int32_t kind, const Context& context) {
  // Other kinds need exactly one link. With none or several the feature is null, and the methods
  // that read from it have nothing to show.
  const bool isClear = kind == KvTPSKind::kDimension || Data(annotation, "AnnotBloc").Links() == 1;
  return isClear ? context.DisplayOf(annotation) : nullptr;
}

// Out of the plane of its view. V5 adds all distances that it stores.
double ShiftOf(const Object* annotation) {
  const Data distances(annotation, "AnnotBloc");
  double shift = 0;
  for (std::int32_t i = 0; i < distances.Reals(); ++i) shift += distances.Real(i);
  return shift;
}

// The objects without components below a surface, depth first, each once.
Objects LeavesBelow(const Object* surface, const Context& context) {
  Objects leaves;
  Objects pending{surface};
  std::unordered_set<const Object*> seen;
  while (!pending.empty()) {
    const Object* object = pending.back();
    pending.pop_back();
    if (object == nullptr || !seen.insert(object).second) continue;
    const Data below(object, "Components");
    // An object that has the attribute but lists no ids is not a leaf and adds nothing.
    if (!below) leaves.push_back(object);
    // Pushed from the last to the first, so that the first child is popped next and the stored
    // order is kept.
    for (std::int32_t i = below.Ids(); i-- > 0;) pending.push_back(context.Reference(below.Id(i)));
  }
  return leaves;
}

// The first member decides for the whole list. If it has components itself, the tree is flattened
// to its leaves; otherwise the members are taken as listed, with nulls and repeats kept, so that
// an index matches the stored one. If the first does not resolve, the list is empty.
Objects ComponentsOf(const Object* surface, const Context& context) {
  const Data listed(surface, "Components");
  const Object* first = context.Reference(listed.Id(0));
  if (Data(first, "Components")) return LeavesBelow(surface, context);
  Objects components;
  for (std::int32_t i = 0; first != nullptr && i < listed.Ids(); ++i)
    components.push_back(context.Reference(listed.Id(i)));
  return components;
}

}  // namespace

// The initialisers build on each other: feature_ needs kind_, and both need the base first,
// because context has been moved into context_. Members are initialised in the order of their
// declaration, so kind_ must be declared before feature_.
CKvTPSAnnotation::CKvTPSAnnotation(const CKvSpecObject* object, SharedContext context)
    : CKvTPSShape(object, std::move(context)),
      kind_(GetAnnotationKind(object)),
      feature_(FeatureOf(object, kind_, *context_)) {}

CKv_ERROR CKvTPSAnnotation::GetAssociatedPosition(Shape& shape) const {
  return context_->GetAssociatedGeometry(feature_, "AssocPos", shape);
}

CKv_ERROR CKvTPSAnnotation::GetAssociatedOrientation(Shape& shape) const {
  return context_->GetAssociatedGeometry(feature_, "AssocOri", shape);
}

CKv_ERROR CKvTPSAnnotation::GetLeaderStd(bool& flag) const {
  constexpr std::int32_t kLeaderStdBit = 1024;
  const KindRules::LeaderStd source = RulesOf(kind_).leaderStd;
  if (source == KindRules::kNever) return CKV_NOTHING_TO_RESOLVE;
  // A missing LeaderStd counts as set, by the default of 1. In the other form a value of 1027,
  // which is 1024 + 3, has the bit set, and 1023 does not.
  flag = source == KindRules::kAttribute ? IntAt(feature_, "LeaderStd", 0, 1) != 0
                                         : (IntAt(feature_, "TextGlobalParameter") & kLeaderStdBit) != 0;
  return DoneIf(feature_ != nullptr);
}

CKv_ERROR CKvTPSAnnotation::GetApplicationMode(std::unique_ptr<CKvTPSAnnotApplicationMode>& mode) const {
  if (!RulesOf(kind_).hasApplicationMode) return CKV_NOTHING_TO_RESOLVE;
  const Data isDefault(object_, "IsADefAnnotBloc");
  // A mode needs both a flag other than 0 and the block itself. Having none is regular where the
  // flag is absent or holds a number; a flag attribute without a number is not done.
  return MakeIf(isDefault.Int(0) != 0 && Data(object_, "DefAnnotBloc"), object_, context_, mode,
                DoneIf(!isDefault || isDefault.Ints() > 0));
}

CKv_ERROR CKvTPSAnnotation::GetPrincipalTPS(Collection& annotations) const {
  annotations.reset();
  const Data listed(object_, "CATTPSPrincipalTPSDataBloc");
  if (!listed) return CKV_ATTRIBUTE_MISSING;
  return Guarded([&] {
    std::vector<std::unique_ptr<CKvObject>> built;
    for (std::int32_t i = 0; i < listed.Ids(); ++i) {
      // References that give no annotation are skipped, so the collection can be shorter than the
      // stored list.
      if (Shape shape = context_->CreateAnnotation(context_->Reference(listed.Id(i))))
        built.push_back(std::move(shape));
    }
    annotations = Collect(std::move(built));
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSAnnotation::IsManufacturingConsumable(bool& flag) const {
  constexpr norvlumo::Release kFirstRelease = norvlumo::kR30;
  // Before this release, and for principal annotations in any release, the general answer of the
  // base applies. For the rest a missing property means consumable.
  if (context_->GetRelease() < kFirstRelease || object_->IsPrincipal())
    return CKvTPSShape::IsManufacturingConsumable(flag);
  flag = PropertyNumber(object_, "TPSManufacturingConsumable", 1) != 0;
  return CKV_DONE;
}

CKv_ERROR CKvTPSAnnotation::GetVisibility(bool& isShown) const {
  isShown = feature_ == nullptr || Object::IsShown(feature_);
  return IfDrawn();
}

CKv_ERROR CKvTPSAnnotation::GetLayer(std::int32_t& layer) const {
  // Set before the call, whose result is not looked at, so that there is a defined value if no
  // layer is found.
  layer = -1;
  Object::GetLayer(feature_, layer);
  return IfDrawn();
}

CKv_ERROR CKvTPSAnnotation::GetView(std::unique_ptr<CKvTPSProjectedView>& view) const {
  // The feature is not asked for its view; the index is searched for the view that holds it.
  const Object* found = context_->index->ViewHolding(feature_);
  view = found == nullptr ? nullptr : New<CKvTPSProjectedView>(found, context_);
  return found == nullptr ? CKV_OBJECT_MISSING : DoneIf(view != nullptr, RulesOf(kind_).viewNotBuilt);
}

CKv_ERROR CKvTPSAnnotation::GetAxis(KvTPSPlane& plane) const {
  const Object* axis = Referenced(DraftingViewOf(feature_), "AbsoluteAxis");
  plane = RealsFrom<9>(Object::IsOfType(axis, spec_type::kSketchSupport) ? axis : nullptr, "DataBloc");
  const Object* father = Object::GetFather(feature_);
  // The status says whether the feature hangs in something, not whether an axis was read: a
  // dress-up without a father of its own counts as loose, like no father at all.
  const bool isLoose =
      father == nullptr || (Object::IsOfType(father, drafting_type::kDressUp) && !Object::GetFather(father));
  return DoneIf(!isLoose, CKV_OBJECT_MISSING);
}

CKv_ERROR CKvTPSAnnotation::GetLeaderCount(std::int32_t& count) const {
  count = CountIn(feature_, "LeaderList", SpecValueKind::kObject) +
          CountIn(feature_, "3DLeaderList", SpecValueKind::kObject);
  return IfDrawn();
}

CKv_ERROR CKvTPSAnnotation::GetLeader(std::unique_ptr<CKvTPSLeaderGeneric>& leader,
                                      std::int32_t index) const {
  leader.reset();
  std::int32_t count = 0;
  GetLeaderCount(count);
  if (!IsInside(index, count)) return IfDrawn(CKV_OUT_OF_RANGE);
  const std::int32_t flat = CountIn(feature_, "LeaderList", SpecValueKind::kObject);
  // Flat leaders come first and the 3D ones continue the count. With two flat leaders and one in
  // 3D, index 2 is entry 0 of 3DLeaderList. GetLeaderCount adds the same two lists, so both must
  // change together.
  const Object* object = index < flat ? Referenced(feature_, "LeaderList", index)
                                      : Referenced(feature_, "3DLeaderList", index - flat);
  leader = CreateLeader(object, context_);
  return object == nullptr ? CKV_OBJECT_MISSING : DoneIf(leader != nullptr, CKV_NOT_BUILT);
}

const Objects& CKvTPSAnnotation::Surfaces() const {
  // Filled at the first call although the method is const. If building the list throws, nothing is
  // stored and the next call tries again.
  if (!surfaces_) surfaces_ = SurfacesOf(object_, *context_);
  return *surfaces_;
}

const Objects& CKvTPSAnnotation::Components() const {
  if (!components_) components_ = ComponentsOf(SurfaceOf(object_, 0, *context_), *context_);
  return *components_;
}

CKv_ERROR CKvTPSAnnotation::GetGeometryCount(std::int32_t& count, bool ofComponents) const {
  count = -1;
  // Components need an open part, surfaces just the stored block. Without these the count stays
  // -1, which differs from an empty list with 0.
  const bool hasAny = ofComponents
                          ? context_->part != nullptr && Data(SurfaceOf(object_, 0, *context_), "Components")
                          : static_cast<bool>(Data(object_, "TTRSBloc"));
  if (!hasAny) return CKV_NOTHING;
  return Guarded([&] {
    // Surfaces are reported as one at most: three of them give 1, while three components give 3.
    count = ofComponents ? CountOf(Components()) : std::min(CountOf(Surfaces()), 1);
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSAnnotation::GetGeometry(std::int32_t index, Surface& surface) const {
  surface.reset();
  return Guarded([&] { return context_->Build(ItemOr(Surfaces(), index), surface); });
}

CKv_ERROR CKvTPSAnnotation::GetGeometricComponent(std::int32_t index,
                                                  std::unique_ptr<CKvEntity>& entity) const {
  entity.reset();
  const CKv_ERROR none = RulesOf(kind_).noComponent;
  if (context_->part == nullptr) return none;
  return Guarded([&] {
    const std::int32_t id = GeometryIdOf(ItemOr(Components(), index));
    // An id of 0 skips the tag lookup and takes the branches below.
    if (const auto tag = id == 0 ? std::nullopt : context_->BodyTagOf(id)) {
      const CKvGroup* group = context_->part->Cells().FindBodyGroupByTag(*tag);
      // A group of several members is ambiguous and gives no entity, so the code of the kind is
      // returned.
      if (group != nullptr && group->GetMemberCount() == 1) entity = group->GetMember(0);
    } else if (IsConstruction(context_->Feature(id))) {
      // Not a failure of the lookup: it tells the caller to ask for construction geometry, which
      // is no entity of the body.
      return CKV_CONSTRUCTION_GEOMETRY;
    } else {
      entity = CreateLabelledCell(*context_->part, context_->Feature(id));
    }
    return DoneIf(entity != nullptr, none);
  });
}

CKv_ERROR CKvTPSAnnotation::GetTextData(TextDataStruct& data, TextStyleStruct& style) const {
  const TextForm form = RulesOf(kind_).text;
  const CKv_ERROR status = ReadTextData(feature_, context_->GetStandard(), data, style, form);
  if (feature_ == nullptr) return status;
  // A capture ignores both the stored property and the distances: it is parallel to the screen and
  // has no shift. For other kinds a missing property means not parallel.
  const bool isCapture = form == TextForm::kCapture;
  data.parallelToScreen = isCapture ? 1 : PropertyNumber(object_, "TPSDisplayParallelOnScreen", 0);
  data.shift = isCapture ? 0 : ShiftOf(object_);
  return status;
}

CKv_ERROR CKvTPSAnnotation::GetFrame(TextFrameStruct& frame) const {
  const KindRules& rules = RulesOf(kind_);
  // The anchor in the table doubles as the switch: 0 means a text frame, any other value a symbol
  // frame, where it is the fallback for a missing anchor.
  return rules.symbolAnchor != 0 ? ReadSymbolFrame(feature_, rules.symbolAnchor, frame)
                                 : ReadTextFrame(feature_, frame, rules.text);
}

CKv_ERROR CKvTPSAnnotation::GetPosition(Placement& placement) const {
  const auto real = [&](const char* name) {
    const bool isTaken =
        kind_ != KvTPSKind::kRoughness || CountIn(feature_, name, SpecValueKind::kDouble) == 1;
    return isTaken ? RealAt(feature_, name) : 0;
  };
  placement = {real("AnnPositionX"), real("AnnPositionY"), ShiftOf(object_), real("AnnAngle")};
  return CKV_DONE;
}

CKv_ERROR CKvTPSAnnotation::GetPosition(std::int32_t& anchor, Position& position) const {
  std::int32_t anchorKind = 0;
  return GetAnchoredPosition(anchor, position, anchorKind);
}

CKv_ERROR CKvTPSAnnotation::GetAnchoredPosition(std::int32_t& anchor, Position& position,
                                                std::int32_t& anchorKind) const {
  const AnchoredPosition read = ReadAnchoredPosition(feature_, kind_ == KvTPSKind::kCoordDimension);
  anchor = read.anchor;
  position = {read.x, read.y};
  anchorKind = read.anchorKind;
  return IfDrawn();
}

CKv_ERROR CKvTPSAnnotation::GetRotation(double& angle, std::array<double, 3>& axis) const {
  using norvlumo::numerics::ToVec3;
  angle = ShiftOf(object_);
  axis = {};
  // With a sum of 0 there is nothing to turn, so the axis stays zero and no view is needed.
  if (angle == 0) return CKV_DONE;

  const Object* dressUp = Object::GetFather(feature_);
  const Object* view = Object::GetFather(dressUp);
  // The feature must sit in a DrwDressUp within a View, both recognised by name. Elsewhere there
  // is no support to take the axis from.
  const bool isInView =
      TextOrEmpty(Object::GetName(dressUp)) == "DrwDressUp" && TextOrEmpty(Object::GetName(view)) == "View";
  const Object* support = isInView ? Referenced(view, "AbsoluteAxis") : nullptr;
  if (support == nullptr) return CKV_OBJECT_MISSING;
  if (!Has(support, "DataBloc")) return CKV_ATTRIBUTE_MISSING;
  const auto directions = RealsFrom<6>(support, "DataBloc");
  // The axis is the normal of the view plane: directions (1,0,0) and (0,1,0) give (0,0,1). It is
  // not scaled to unit length here.
  const auto normal = CrossProduct(ToVec3(&directions[0]), ToVec3(&directions[3]));
  axis = {normal.x, normal.y, normal.z};
  return DoneIf(CountIn(support, "DataBloc", SpecValueKind::kDouble) > 0);
}

CKv_ERROR CKvTPSAnnotation::GetAngle(double& angle) const {
  angle = RealAt(feature_, "AnnAngle");
  // The value alone cannot tell a stored angle from a missing one, so the attribute is checked
  // separately.
  return IfDrawn(DoneIf(!LacksValue(feature_, "AnnAngle"), CKV_VALUE_MISSING));
}

CKv_ERROR CKvTPSAnnotation::GetDisplayMode(std::int32_t& mode) const {
  mode = DisplayModeOf(feature_);
  return IfDrawn();
}

CKv_ERROR CKvTPSAnnotation::GetVisualizedDimension(Shape& dimension) const {
  const std::int32_t id = DisplayedDimensionOf(object_);
  dimension.reset();
  // An id of 0 means that no dimension is displayed, which is done with a null shape. An id that
  // does not resolve and a shape that cannot be built have separate codes.
  return id == 0 ? CKV_DONE
                 : context_->Build(context_->Reference(id), dimension, CKV_OBJECT_MISSING, CKV_NOT_BUILT);
}
