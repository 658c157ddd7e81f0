// Follows the solids of each body through its results. A solid is named by the result in which it appeared,
// was split or was merged; so it keeps its name while later features change it.
#include <map>
#include <set>

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::features;

namespace {

using Lineage = CKvPartFeatureModel::Lineage;
using Tags = std::vector<std::int32_t>;

// What a member of a feature list gives to the results of its body.
struct ShapeResult {
  const CKvSpecAttribute* inner = nullptr;  // the results of this list come first
  const Feature* feature = nullptr;
};

// The result of a feature of no special kind.
const Feature* PlainShapeResultOf(const Feature* member) {
  constexpr SpecType kShmTool{kSheetMetalModeler, "ShmTool"};
  constexpr SpecType kBend{kSheetMetalFeatures, "Bend"};
  constexpr SpecType kFoldedBend{kSheetMetalFeatures, "Bend_FD"};
  constexpr SpecType kMechanicalShapeFeature{kMechanicalModeler, "MechanicalShapeFeature"};

  const Feature* output = Referenced(member, "ResultOUT");
  if (output == nullptr)
    return Is(member, kSolid) || IsBetween(member, kGsmSweep, kGsmTriDim) ? member : nullptr;
  const Feature* bend = Is(output, kShmTool) ? Referenced(output, "ResultOUT") : nullptr;
  const Feature* folded = Is(bend, kBend) ? Referenced(bend, "ResultOUT_ShmFD") : nullptr;
  if (Is(folded, kFoldedBend) && Referenced(folded, "ResultOUT_ShmFD"))
    output = Referenced(folded, "ResultOUT_ShmFD");
  return IsAnyOf(output, {kSolid, kMechanicalShapeFeature}) || IsBetween(output, kCircPattern, kUserPattern)
             ? output
             : nullptr;
}

ShapeResult ShapeResultOf(const Feature* member, norvlumo::SpecVersion specVersion) {
  const auto innerOrItself = [&](const char* name) {
    const CKvSpecAttribute* list = Feature::FindAttribute(member, name);
    return ShapeResult{list, list == nullptr ? member : nullptr};
  };

  const Feature* output = Referenced(member, "ResultOUT");
  if (!IsActive(member)) {
    if (specVersion < kInactiveResultsVersion || output == member || !IsTransformation(member)) return {};
    return {nullptr, output != nullptr ? output : member};
  }
  if (IsBetween(member, kGsmSymmetry, kGsmTranslate) ||
      IsAnyOf(member, {{kSheetMetalParts, "CATSHM_FeatForTopoStorage"}, {kSheetMetalParts, "SHM_NewRoot"}}) ||
      Is(member, kUdfFeature)) {
    return {nullptr, member};
  }
  if (IsBetween(member, kHole, kAssemble))
    return {nullptr, output == nullptr || Is(output, kSolid) ? output : member};
  if (Is(member, kGsmLoft)) return innerOrItself("ShapeFeatureOut");
  if (IsAnyOf(member, {kGsmMultiSel, kMechanicalTool}) ||
      IsBetween(member, {kSheetMetalParts, "CATSmCutOut"}, {kSheetMetalParts, "CATSm_Hole3D"}) ||
      IsBetween(member, {kSheetMetalDesign, "CATSmd_Wall"}, {kSheetMetalDesign, "CATSmd_Stamp"})) {
    return innerOrItself("_FtrList");
  }
  if (IsWallFeature(member))
    return innerOrItself(Has(member, "ResultOUT_ShmFD") ? "ResultOUT_ShmFD" : "ResultOUT");
  if (CatalogOf(member) == kUnknown) return {Feature::FindAttribute(member, "_FtrList"), member};
  return {nullptr, PlainShapeResultOf(member)};
}

// In the order in which the body went through them.
Tags CollectShapeResultIds(const Feature* body, norvlumo::SpecVersion specVersion) {
  struct Step {
    const Feature* feature;
    bool isResult;
  };
  Tags ids;
  std::vector<Step> pending;
  std::set<const CKvSpecAttribute*> opened;
  const auto open = [&](const CKvSpecAttribute* list) {
    if (!opened.insert(list).second) return;
    for (const Feature* member :
         norvlumo::Backwards(CKvSpecVal::GetObjects(CKvSpecAttribute::GetValue(list)))) {
      pending.push_back({member, false});
    }
  };
  open(Feature::FindAttribute(body, "_FtrList"));
  while (!pending.empty()) {
    const Step step = pending.back();
    pending.pop_back();
    if (step.feature == nullptr) continue;
    if (step.isResult) {
      ids.push_back(IdOf(step.feature));
      continue;
    }
    const ShapeResult result = ShapeResultOf(step.feature, specVersion);
    pending.push_back({result.feature, true});
    open(result.inner);
  }
  return ids;
}

// The faces of a solid, below its volumes and their skins.
Tags CollectGrandchildTags(std::int32_t solid, const V5ContainerStruct& record) {
  std::set<std::int32_t> skins;
  const auto listed = GetEntityChildren(solid, record);
  for (const std::int32_t volume : std::set(listed.begin(), listed.end())) {
    for (const std::int32_t skin : GetEntityChildren(volume, record)) skins.insert(skin);
  }
  Tags faces;
  for (const std::int32_t skin : skins) {
    for (const std::int32_t face : GetEntityChildren(skin, record))
      faces.push_back(GetEntityTag(face, record));
  }
  return faces;
}

// The second may have more.
bool HaveSameChildren(std::int32_t first, std::int32_t second, const V5ContainerStruct& record) {
  const auto begins = [&](std::int32_t one, std::int32_t other, auto equal) {
    const auto own = GetEntityChildren(one, record);
    const auto others = GetEntityChildren(other, record);
    return own.size() <= others.size() && std::equal(own.begin(), own.end(), others.begin(), equal);
  };
  return first == second || begins(first, second, [&](std::int32_t one, std::int32_t other) {
           return one == other || begins(one, other, std::equal_to());
         });
}

// Solids with the same children have the same one; -1 for a solid without any.
std::int32_t FirstSkinOf(std::int32_t solid, const V5ContainerStruct& record) {
  return GetEntityChildIdAt(record, GetEntityChildIdAt(record, solid, 0), 0);
}

// One body, result by result.
class LineageWalk {
public:
  LineageWalk(const CKvPartFeatureModel& model, const Feature* body,
              std::unordered_map<std::int32_t, Lineage>& lineages)
      : model_(model), record_(model.GetRecord()), body_(body), lineages_(lineages) {}

  void Add(std::int32_t resultId, std::int32_t tag) {
    const auto* body = model_.FindBody(tag);
    if (body == nullptr || walked_.contains(resultId)) return;
    Result result{.id = resultId, .tag = tag};
    for (const std::int32_t member : GetEntityChildren(body->entity, record_)) {
      if (GetEntityTypeCode(member, record_) != norvlumo::record_type::kLump) continue;
      result.solids.push_back(
          {member, GetEntityTag(member, record_), CollectGrandchildTags(member, record_), {}});
    }
    if (result.solids.empty()) return;

    const Feature* feature = model_.FindObject(resultId);
    const bool isFirst = previous_.solids.empty();
    const bool isUnrelated =
        IsSet(body_) || CatalogOf(feature) == kHybridShape || CatalogOf(FatherOf(feature)) == kHybridShape;
    for (std::size_t i = 0; i < result.solids.size(); ++i) {
      Solid& solid = result.solids[i];
      result.solidsByFirstSkin.emplace(FirstSkinOf(solid.entity, record_), i);
      if (!isFirst && isUnrelated) continue;
      for (const std::int32_t face : solid.faces) result.solidsByFace.try_emplace(face, i);
      if (!isFirst) FindPredecessors(result, solid);
    }
    Store(result);
    NoteWalked(feature);
    previous_ = std::move(result);
  }

private:
  struct Solid {
    std::int32_t entity;
    std::int32_t tag;
    Tags faces;
    Tags predecessors;
  };
  using SolidIndex = std::multimap<std::int32_t, std::size_t>;  // to positions in a result
  struct Result {
    std::int32_t id = 0;
    std::int32_t tag = 0;
    std::vector<Solid> solids = {};
    std::map<std::int32_t, std::size_t> solidsByFace = {};
    SolidIndex solidsByFirstSkin = {};
    // Made when the next result first needs them.
    std::optional<SolidIndex> solidsByNode = {};
    std::optional<SolidIndex> solidsBySourceNode = {};
  };

  // The first of the previous result; null without one.
  const Solid* FindSolidWithSameChildren(const Solid& solid) const {
    const auto isSame = [&](const Solid& before) {
      return HaveSameChildren(solid.entity, before.entity, record_);
    };
    const std::int32_t skin = FirstSkinOf(solid.entity, record_);
    if (skin == -1) {
      const auto found = std::ranges::find_if(previous_.solids, isSame);
      return found == previous_.solids.end() ? nullptr : &*found;
    }
    for (auto [entry, end] = previous_.solidsByFirstSkin.equal_range(skin); entry != end; ++entry) {
      if (isSame(previous_.solids[entry->second])) return &previous_.solids[entry->second];
    }
    return nullptr;
  }

  // By shared volumes, else by shared faces, else by the nodes that the faces were made from.
  void FindPredecessors(const Result& result, Solid& solid) {
    if (const Solid* same = FindSolidWithSameChildren(solid)) return solid.predecessors.push_back(same->tag);
    std::set<std::size_t> sharing;
    for (const std::int32_t face : solid.faces) {
      const auto before = previous_.solidsByFace.find(face);
      if (before != previous_.solidsByFace.end()) sharing.insert(before->second);
    }
    for (const std::size_t before : sharing) solid.predecessors.push_back(previous_.solids[before].tag);
    const auto isNew = [&](std::int32_t face) { return model_.IsCellOfFeature(face, result.tag, result.id); };
    if (!sharing.empty() || std::ranges::all_of(solid.faces, isNew)) return;

    const auto source = [&](std::int32_t face) {
      return model_.GetResultNodeTag(face, result.id, result.tag);
    };
    const auto earlierSource = [&](std::int32_t face) {
      return model_.GetResultNodeTag(face, previous_.id, previous_.tag);
    };
    MatchNodes(solid, source, previous_.solidsByNode, [&](std::int32_t face) {
      const CKvMfBrpNode* node = model_.FindNodeOfScope(face, previous_.tag);
      return node == nullptr ? 0 : node->GetTag();
    });
    if (!solid.predecessors.empty()) return;
    const auto sourceOfSource = [&](std::int32_t face) {
      const CKvMfBrpNode* node = model_.GetNaming().FindNode(source(face));
      return node == nullptr ? 0 : earlierSource(node->GetGuidTag());
    };
    MatchNodes(solid, sourceOfSource, previous_.solidsBySourceNode, earlierSource);
  }

  // Both functions give the tag of a node for a face, or 0. The index keeps the answers of the second.
  template <typename Own, typename Earlier>
  void MatchNodes(Solid& solid, Own ownNode, std::optional<SolidIndex>& index, Earlier earlierNode) const {
    const SolidIndex& solidsOf = norvlumo::MadeOnce(index, [&] {
      SolidIndex solids;
      for (std::size_t before = 0; before < previous_.solids.size(); ++before) {
        for (const std::int32_t node : NodesOf(previous_.solids[before], earlierNode))
          solids.emplace(node, before);
      }
      return solids;
    });
    std::set<std::size_t> sharing;
    for (const std::int32_t node : NodesOf(solid, ownNode)) {
      for (auto [entry, end] = solidsOf.equal_range(node); entry != end; ++entry)
        sharing.insert(entry->second);
    }
    for (const std::size_t before : sharing) solid.predecessors.push_back(previous_.solids[before].tag);
  }

  template <typename NodeOfFace>
  static std::set<std::int32_t> NodesOf(const Solid& solid, NodeOfFace nodeOfFace) {
    std::set<std::int32_t> nodes;
    for (const std::int32_t face : solid.faces) nodes.insert(nodeOfFace(face));
    nodes.erase(0);
    return nodes;
  }

  void Store(const Result& result) {
    std::size_t newCount = 0;
    std::map<std::int32_t, std::size_t> successorCounts;
    for (const Solid& solid : result.solids) {
      if (solid.predecessors.empty()) ++newCount;
      if (solid.predecessors.size() == 1) ++successorCounts[solid.predecessors.front()];
    }
    for (const Solid& solid : result.solids) {
      Lineage lineage{{result.id}, solid.predecessors};
      if (solid.predecessors.size() == 1) {
        if (successorCounts[solid.predecessors.front()] > 1) {
          lineage.ownIds.push_back(solid.tag);
        } else {
          lineage.ownIds.clear();
        }
      } else if (solid.predecessors.empty() && newCount > 1) {
        lineage.ownIds.push_back(solid.tag);
      }
      lineages_.try_emplace(solid.tag, std::move(lineage));
    }
  }

  // The tools of an operation are no results of the body.
  void NoteWalked(const Feature* result) {
    const Feature* operation = Is(result, kSolid) ? FatherOf(result) : result;
    const Feature* user = Is(result, kSolid) && Is(operation, kAssemble) ? FatherOf(operation) : operation;
    const Feature* tool = Referenced(Referenced(user, "GenerTool"), "ResultOUT");
    walked_.insert({IdOf(result), IdOf(operation), IdOf(user)});
    for (const Feature* input : {tool, Referenced(user, "CloseElement"), Referenced(user, "SplitPlane")}) {
      walked_.insert({IdOf(input), IdOf(Referenced(input, "ResultOUT"))});
    }
  }

  const CKvPartFeatureModel& model_;
  const V5ContainerStruct& record_;
  const Feature* body_;
  std::unordered_map<std::int32_t, Lineage>& lineages_;
  std::set<std::int32_t> walked_;
  Result previous_;
};

}  // namespace

void CKvPartFeatureModel::BuildSolidLineage() {
  std::set<std::int32_t> handledTags;
  FeatureSet handledBodies{nullptr};
  for (const std::int32_t entity : record_.bodies) {
    std::int32_t tag = GetEntityTag(entity, record_);
    if (FindEntityChildOfType(entity, norvlumo::record_type::kLump, record_) < 0 ||
        !handledTags.insert(tag).second)
      continue;
    const Feature* body =
        FindObject(static_cast<std::int32_t>(Feature::GetOwningBodyId(FindFeatureOfTag(tag))));
    if (!handledBodies.insert(body).second) continue;

    LineageWalk walk(*this, body, lineages_);
    for (std::int32_t result : CollectShapeResultIds(body, specVersion_)) {
      handledTags.insert(tag);
      tag = FindBodyTagOfFeature(result);
      if (tag == 0) {  // older parts give the first solid of a body to the operation that made it
        result = IdOf(FatherOf(FindObject(result)));
        tag = FindBodyTagOfFeature(result);
      }
      walk.Add(result, tag);
    }
  }
}

std::optional<std::vector<Tags>> CKvPartFeatureModel::BuildPersistentId(std::int32_t solidTag) {
  std::call_once(lineageBuilt_, [this] { BuildSolidLineage(); });
  if (!lineages_.contains(solidTag)) return std::nullopt;
  std::vector<Tags> parts;
  std::set<std::int32_t> seen;
  Tags pending{solidTag};
  while (!pending.empty()) {
    const auto solid = lineages_.find(pending.back());
    pending.pop_back();
    if (solid == lineages_.end() || !seen.insert(solid->first).second) continue;
    const Lineage& lineage = solid->second;
    if (!lineage.ownIds.empty()) parts.push_back(lineage.ownIds);
    pending.insert(pending.end(), lineage.predecessors.rbegin(), lineage.predecessors.rend());
  }
  return parts;
}
