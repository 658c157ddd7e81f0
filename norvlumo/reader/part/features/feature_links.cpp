// What other containers say of the part's features: their materials and measures. And two indexes of the
// features among themselves.

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/materials/material_feature.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"
#include "norvlumo/reader/part/mass_property.h"

using namespace norvlumo::features;

namespace {

// A material together with how it behaves towards what lies below. Id 0 goes with kNone and means
// that there is no material.
struct AppliedMaterial {
  // kForced wins over what comes from above, kInherited gives way to a material that passes down,
  // and kKept stays where it is. The numbers are those that GetPositionedMaterialInheritance
  // returns, since MaterialOf casts them.
  enum Mode { kNone = -1, kInherited = 0, kKept = 1, kForced = 2 };

  std::int32_t id = 0;
  Mode mode = kNone;

  bool PassesDown() const { return mode == kInherited || mode == kForced; }
};

// Whether a member of a set has its own material, or that from above.
bool Prevails(const AppliedMaterial& own, const AppliedMaterial& above) {
  // An inherited material under another inherited one loses, so the one from above is used. Under
  // kNone it prevails, and under kKept the member's own is taken even if it has none.
  return own.mode == AppliedMaterial::kForced || above.mode == AppliedMaterial::kKept ||
         (above.mode == AppliedMaterial::kNone && own.PassesDown());
}

// Both material lookups ask this first, and with either error they read no material.
bool HasMaterialError(const V5ContainerStruct& record) {
  return record.error == ReaderError::kPartContainer || record.error == ReaderError::kMaterialContainer;
}

// Hands the materials of bodies and sets down the tree, to the results that they hold.
class MaterialWalk {
public:
  // Keeps references, so both must outlive the walk. The model is asked while the map is being
  // filled; this works because GetMaterialOfFeature keeps its own map.
  MaterialWalk(CKvPartFeatureModel& model, std::unordered_map<std::int32_t, std::int32_t>& materials)
      : model_(model), materials_(materials) {}

  // Starts with the children of id 0, each with its own material, and works from a stack instead
  // of recursing. A body tag reached twice keeps the material written last.
  void Run() {
    for (const std::int32_t id : model_.GetChildren(0)) {
      const AppliedMaterial material = MaterialOf(id);
      pending_.push_back({id, material, material.PassesDown(), true});
    }
    while (!pending_.empty()) {
      const Holder holder = pending_.back();
      pending_.pop_back();
      PropagateBodyMaterial(holder);
    }
  }

private:
  struct Holder {
    std::int32_t id;
    // What this holder was given from above; at the top, its own.
    AppliedMaterial material;
    bool isFromTop;  // a body or set at the top hands its material down
    bool isTop;
  };

  AppliedMaterial MaterialOf(std::int32_t featureId) const {
    const std::int32_t id = model_.GetMaterialOfFeature(featureId);
    const std::int32_t mode = id == 0 ? AppliedMaterial::kNone : model_.GetPositionedMaterialInheritance(id);
    // A mode outside -1 to 2, 5 for instance, is taken as inherited, so a strange number does not
    // lose the material.
    const bool isKnown = mode >= AppliedMaterial::kNone && mode <= AppliedMaterial::kForced;
    return {id, isKnown ? static_cast<AppliedMaterial::Mode>(mode) : AppliedMaterial::kInherited};
  }

  // Writes nothing for a feature without a body, nor for a kept or missing material; an earlier
  // entry then stays.
  void Apply(std::int32_t featureId, const AppliedMaterial& material) {
    const std::int32_t tag = model_.FindBodyTagOfFeature(featureId);
    if (tag != 0 && material.PassesDown()) materials_[tag] = material.id;
  }

  void PropagateBodyMaterial(const Holder& holder) {
    const Feature* feature = model_.FindFeature(holder.id);
    const AppliedMaterial holdersOwn = MaterialOf(holder.id);
    // A copy, because the mode may change for the decisions here, while handDown passes on
    // holder.material as it came. Marking it kept makes the members of such a set go by their own
    // materials.
    AppliedMaterial above = holder.material;
    if (!holder.isTop && !holder.isFromTop && IsSet(feature) && Has(feature, "_Type"))
      above.mode = AppliedMaterial::kKept;

    for (const std::int32_t id : model_.GetChildren(holder.id)) {
      const Feature* child = model_.FindFeature(id);
      const AppliedMaterial own = MaterialOf(id);
      const auto handDown = [&](bool isOwn, bool isFromTop) {
        pending_.push_back({id, isOwn ? own : holder.material, isFromTop, false});
      };
      // A member's material stays its own inside a body if it is forced or if nothing comes down
      // from above.
      const bool holdsInBody = own.mode == AppliedMaterial::kForced || above.mode == AppliedMaterial::kKept;

      // By kind, or by result for features that are neither holders nor wireframe and surface
      // features.
      const bool isSolid =
          IsSolidFeature(child) ||
          (!IsBodyOrSet(child) && CatalogOf(child) != kHybridShape && model_.HasSolidResult(child));
      const bool standsForItself = isSolid && IsSet(feature);  // and is no body's result

      // The results of a body take their material from the body or from above it, not from
      // themselves.
      if (!standsForItself && (isSolid || (IsTransformation(child) && model_.HasSolidResult(child)))) {
        const auto isBare = [](const AppliedMaterial& material) {
          return material.mode == AppliedMaterial::kNone;
        };
        // With no material on the holder or above it, that of the operation which made the solid
        // is used.
        if (isBare(holdersOwn) && isBare(holder.material)) {
          Apply(id, MaterialOf(IdOf(OperationOf(child))));
        } else if (!holder.isFromTop) {
          Apply(id, holdersOwn);
        } else if (above.PassesDown()) {
          // From the top down the material above applies, unless the body forces its own.
          Apply(id, holdersOwn.mode == AppliedMaterial::kForced ? holdersOwn : above);
        }
      } else if (Is(child, kGsmMultiSel) || IsSet(child)) {
        // An ordered set cannot force its material.
        AppliedMaterial claim = own;
        // The claim settles whose material goes on; handDown still passes own with its real mode.
        // A forced ordered set under an inherited material therefore loses to it.
        if (IsSet(child) && Has(child, "_Type") && own.PassesDown()) claim.mode = AppliedMaterial::kInherited;
        handDown(Prevails(claim, above), holder.isFromTop);
      } else if (standsForItself || (CatalogOf(child) == kHybridShape && !Is(child, kGsmAxisExplicit))) {
        // In a hybrid body that is not reached from the top the own material counts even when
        // there is none.
        const bool isOwn = Prevails(own, above) || (Is(feature, kHybridBody) && !holder.isFromTop);
        const AppliedMaterial material = isOwn ? own : above;
        Apply(id, material);
        pending_.push_back({id, material, holder.isFromTop, false});  // it can hold others
      } else if (Is(child, kHybridBody)) {
        handDown(holder.isTop && IsSet(feature) && holdsInBody, holder.isFromTop);
      } else if (Is(child, kMechanicalTool)) {
        // A body counts as reached from the top just when its holder stands there itself; one
        // level further down the flag is lost.
        handDown(holdsInBody, holder.isTop && holder.isFromTop);
      }
    }
  }

  CKvPartFeatureModel& model_;
  std::unordered_map<std::int32_t, std::int32_t>& materials_;
  std::vector<Holder> pending_;
};

}  // namespace

// Maps the feature that an extension is linked to onto the id of that extension, once for the
// document. With two extensions for one feature the later one stands; 0 means no material.
std::int32_t CKvPartFeatureModel::GetMaterialOfFeature(std::int32_t id) {
  const auto collect = [&] {
    ById<std::int32_t> materialOf;
    const CKvSpecBlock* materials =
        HasMaterialError(record_) ? nullptr : document_.GetContainers().Get(ContainerSlot::kMaterial);
    for (std::int32_t i = 0; i < CKvSpecBlock::GetFeatureCount(materials); ++i) {
      const Feature* bearer = CKvSpecBlock::GetFeature(materials, i);
      if (!Is(bearer, kExtension) || norvlumo::FindPositionedMaterial(bearer) == nullptr) continue;
      materialOf[bearer->GetExternalLinkId()] = IdOf(bearer);
    }
    return materialOf;
  };
  return ValueOr(norvlumo::MadeOnce(featureMaterials_, collect), id, 0);
}

// Asked by body tag, not by feature id. The first call runs the whole MaterialWalk and later ones
// read its map; 0 means no material.
std::int32_t CKvPartFeatureModel::GetMaterialOfBody(std::int32_t tag) {
  const auto collect = [&] {
    ById<std::int32_t> materialOf;
    if (!HasMaterialError(record_)) MaterialWalk(*this, materialOf).Run();
    return materialOf;
  };
  return ValueOr(norvlumo::MadeOnce(bodyMaterials_, collect), tag, 0);
}

// Gives -1 without a positioned material, which MaterialOf reads as kNone, and 0 for a link of
// another type.
std::int32_t CKvPartFeatureModel::GetPositionedMaterialInheritance(std::int32_t materialId) const {
  const CKvSpecBlock* materials = document_.GetContainers().Get(ContainerSlot::kMaterial);
  const Feature* link = norvlumo::FindPositionedMaterial(
      CKvSpecBlock::FindFeature(materials, static_cast<std::uint32_t>(materialId)));
  if (link == nullptr) return -1;
  if (!Is(link, kPositionedMaterial)) return 0;
  // A missing attribute and one without a value differ: the first gives an error code, the second
  // 0. A value that is not an integer is an error as well.
  if (!Has(link, "Inheritance")) return CKV_OBJECT_MISSING;
  const CKvSpecVal* mode = Feature::FindValue(link, "Inheritance");
  if (mode != nullptr && CKvSpecVal::GetValueKind(mode) != SpecValueKind::kInt) return CKV_WRONG_VALUE;
  return Feature::FindInt(link, "Inheritance").value_or(0);
}

// The measures name what they measure, so the map is turned round once: from the measured id to
// its measures, in container order.
std::span<const std::int32_t> CKvPartFeatureModel::GetMeasureLinks(std::int32_t id) {
  const auto collect = [&] {
    ById<std::vector<std::int32_t>> measuresOf;
    const CKvSpecBlock* measures = document_.GetContainers().Get(ContainerSlot::kMeasure);
    for (std::int32_t i = 0; i < CKvSpecBlock::GetFeatureCount(measures); ++i) {
      const Feature* measure = CKvSpecBlock::GetFeature(measures, i);
      const CKvMeasure::Kind kind = norvlumo::MeasureKindOf(measure);
      if (CatalogOf(measure) != kSections || kind == CKvMeasure::kOther) continue;
      const char* name = kind == CKvMeasure::kInertia ? "_SpecObject" : "SpecObjList1";
      // Reads the first value alone, so a measure of several things is filed under the first of
      // them.
      const CKvRawData* measured = CKvSpecAttribute::GetRawData(Feature::FindAttribute(measure, name), 0);
      if (measured != nullptr) measuresOf[CKvRawData::GetReferencedId(measured)].push_back(IdOf(measure));
    }
    return measuresOf;
  };
  return ListOf(norvlumo::MadeOnce(measureLinks_, collect), id);
}

// Empty unless the tag is that of a solid group with a known feature. The measures of that feature
// come first, then those of the operation behind the solid.
std::vector<std::int32_t> CKvPartFeatureModel::GetMeasuresOfTag(std::int32_t tag) {
  const Body* solid = FindBody(tag);
  const std::int32_t bodyId = FindFeatureIdOfTag(tag);
  if (solid == nullptr || solid->kind != norvlumo::entity_type::kSolidGroup || FindFeature(bodyId) == nullptr)
    return {};
  const auto ofBody = GetMeasureLinks(bodyId);
  std::vector<std::int32_t> measures(ofBody.begin(), ofBody.end());
  // When both are the same feature, its measures would otherwise be listed twice.
  if (const std::int32_t id = IdOf(OperationOf(FindFeatureOfTag(tag))); id != bodyId) {
    const auto ofOperation = GetMeasureLinks(id);
    measures.insert(measures.end(), ofOperation.begin(), ofOperation.end());
  }
  return measures;
}

// Turns the link from a boolean operation to its operand round, so that ComputeFeaturePositionKey
// can climb from a body to the operation using it. ToolList is read before SecondOperand; a body
// that is no operand gives nullopt.
std::optional<std::int32_t> CKvPartFeatureModel::FindOperandOperation(std::int32_t bodyId) {
  const auto collect = [&] {
    CKvIdMap operations;
    for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block_); ++i) {
      const Feature* operation = CKvSpecBlock::GetObject(block_, i);
      if (!Feature::IsBooleanOperation(operation)) continue;
      const Feature* operand = Referenced(operation, "ToolList");
      if (operand == nullptr) operand = Referenced(operation, "SecondOperand");
      if (operand != nullptr) operations.Insert(IdOf(operand), IdOf(operation));
    }
    return operations;
  };
  return norvlumo::MadeOnce(operandOperations_, collect).Find(bodyId);
}

// Numbers the features in tree order. A body with a pad, an add of body B that holds a pocket, and
// a fillet gives body 0, pad 1, add 2, B 3, pocket 4, fillet 5.
CKvPartFeatureModel::ById<std::int32_t> CKvPartFeatureModel::ListFeatureOrder() const {
  struct Step {
    const Feature* feature;
    // Whether the members are to be walked; otherwise at most the operand is.
    bool isEntered;
  };
  ById<std::int32_t> order;
  std::vector<Step> pending;
  for (const Feature* member : norvlumo::Backwards(MembersOf(GetRoot()))) {
    // Bodies with a path are left out at the top.
    if (IsSet(member) || (IsBody(member) && CKvSpecBlock::FindPath(block_, IdOf(member)) == nullptr))
      pending.push_back({member, true});
  }
  FeatureSet entered;
  while (!pending.empty()) {
    const Step step = pending.back();
    pending.pop_back();
    // The size is taken before the insertion, so numbers start at 0. A feature met again takes the
    // later number.
    if (IdOf(step.feature) > 0)
      order.insert_or_assign(IdOf(step.feature), static_cast<std::int32_t>(order.size()));
    if (!step.isEntered) {
      // The operand goes on top of the stack, so its whole content comes before the operation's
      // next neighbour.
      if (const auto operand = block_->GetOperands().Find(IdOf(step.feature)))
        pending.push_back({FindFeature(*operand), true});
    } else if (entered.insert(step.feature).second) {
      // Backwards, since the stack returns the last one first. A body listed in another body is
      // numbered but not entered, while one in a set is; entered keeps a circle from running on.
      for (const Feature* member : norvlumo::Backwards(MembersOf(step.feature))) {
        pending.push_back({member, IsSet(member) || (IsBody(member) && IsSet(step.feature))});
      }
    }
  }
  return order;
}

// An id that the walk did not reach gives 0.
std::int32_t CKvPartFeatureModel::GetFeatureOrder(std::int32_t id) {
  return ValueOr(norvlumo::MadeOnce(featureOrder_, [&] { return ListFeatureOrder(); }), id, 0);
}
