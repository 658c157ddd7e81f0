// Relates the features of a loaded document to its geometry: which body a feature made, which results are
// final, what is shown, what it is called, and where it stands in the tree. Nothing of this is stored; it is
// derived on first use and kept. Features are named by their ids in the part's spec block, bodies and cells
// by the tags of their records. Every query takes null and unknown ids, and ends on any document.
//
// Each group of members below is defined in the file that its comment names.
#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "norvlumo/reader/brep/entity_context.h"
#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/naming/mf_brp_block.h"
#include "norvlumo/reader/part/features/feature_states.h"
#include "norvlumo/reader/part/features/recursive_rule.h"

class CKvPartFeatureModel {
public:
  using Feature = CKvSpecObject;
  using Name = std::optional<std::string>;

  // What the result of a feature is, to the builders of names.
  enum NameMode : std::int32_t { kAnyResult = 0, kSolidResult = 1, kSurfaceResult = 2 };
  // Whose name is wanted: that of the body that stands for a feature, of the member of that body in which the
  // feature lies, or the feature's own.
  enum NameKind : std::int32_t { kStandIn = 0, kBodyMember = 1, kOwnName = 2 };

  struct Body {
    std::int32_t entity = 0;
    std::int32_t kind = 0;  // the type of its group; 0 when it has none
    bool beginsWithSolid = false;
  };

  // Of a document that is loaded.
  explicit CKvPartFeatureModel(DocumentContents& document);

  // feature_model.cpp
  const V5ContainerStruct& GetRecord() const { return record_; }
  const CKvSpecBlock* GetBlock() const { return block_; }
  const CKvMfBrpBlock& GetNaming() const { return naming_; }
  const Feature* GetRoot() const { return CKvSpecBlock::GetRootObject(block_); }
  const Feature* FindFeature(std::int32_t id) const;
  const Feature* FindObject(std::int32_t id) const;
  const Feature* FindFeatureOrLiteral(std::int32_t id) const;
  // The one that made a body.
  const Feature* FindFeatureOfTag(std::int32_t tag) const;
  // The feature in work.
  const Feature* GetCurrentFeature() const;
  // The position in the body's feature list; -1 when it is not there.
  std::int32_t GetFeatureListIndex(const Feature* body, const Feature* feature);
  // The boolean operation that uses a body up.
  std::optional<std::int32_t> FindConsumingOperation(std::int32_t bodyId) const;
  // The body or set that holds a body or set, or uses it up; the father of any other feature.
  const Feature* FindEnclosing(const Feature* feature) const;
  // The nearest father that is a body, a set or a sketch.
  static const Feature* FindOwningBody(const Feature* feature);
  const Feature* FindBodyListingFeature(const Feature* feature);
  std::int32_t GetBodyCount() const { return static_cast<std::int32_t>(record_.bodies.size()); }
  const Body* FindBody(std::int32_t tag) const;
  // The type of the group of a feature's body; 0 without one.
  std::int32_t GetResultKind(std::int32_t id) const;
  // Of the last record with the tag; -1 without one.
  std::int32_t GetEntityIndexOfTag(std::int32_t tag) const;
  std::int32_t FindCloudOfTag(std::int32_t tag) const;
  // An error but that of the tessellation.
  bool HasStoredError() const;

  // feature_results.cpp
  bool HasSolidResult(const Feature* feature) const;
  // One of its solid bodies stores its box.
  bool HasPointBodyResult(std::int32_t id) const;
  bool HaveSameSolidCells(std::int32_t firstId, std::int32_t secondId) const;
  // Of its first body or cloud; 0 without one.
  std::int32_t FindBodyTagOfFeature(std::int32_t id) const;
  // The body or set whose feature made the tag; -1 without one, or the document's error negated.
  std::int32_t FindFeatureIdOfTag(std::int32_t tag) const;
  // The feature whose result stands for this one; for a body as it is at a position of its list. Else -1.
  std::int32_t FindResultFeatureId(const Feature* feature);
  std::int32_t FindResultInFeatureList(const Feature* body, std::int32_t position) const;
  // 1 or 0, also by the bodies above it; -1 without a feature.
  std::int32_t IsFeatureActive(const Feature* feature) const;
  // 1 when the body with the tag is reported by itself, else 0; -1 for a document with an error. The modes
  // leave out what is used up, the second also in a plain set; any other leaves out nothing.
  enum StandaloneMode : std::int32_t { kUnlessConsumed = 1, kUnlessUsedAnywhere = 2 };
  std::int32_t IsStandaloneResult(std::int32_t tag, std::int32_t mode);

  // body_results.cpp
  // It is the state of a body at the feature in work.
  bool IsResultFeature(std::int32_t id);
  // The bodies whose result the feature in work decides.
  struct BodyResult {
    std::int32_t bodyId;
    std::int32_t resultId;  // below 1 for none
  };
  std::vector<BodyResult> CollectBodyResults();
  // The result of a body, after the solids without history that stand beside it.
  std::vector<std::int32_t> WithSolidsBeside(std::int32_t resultId) const;
  // The feature in work lies in a "MechanicalTool", at whatever depth.
  bool IsOfMechanicalStyle() const;

  // feature_graphics.cpp
  // By the graphic properties alone. 1 or 0; -1 for a document with an error, -2 without the feature.
  std::int32_t IsFeatureShown(std::int32_t id);
  std::int32_t GetVisuOnOff(std::int32_t id) const;
  bool ComputeFeatureShown(const Feature* feature);
  static bool IsShownByVPGlobal(const Feature* feature);
  bool IsShownByLayerFilter(const Feature* feature) const;
  // Whether the fourth list of V5R10 counts: only while none of the other three shows a solid.
  bool CheckTagLists();
  // For a tag of the fourth list.
  bool GetTagShownState(std::int32_t tag);
  // Also by the properties of its body.
  bool IsFeatureVisible(const Feature* feature);
  void FindColorOfFeature(std::int32_t id, const char* property, KvRgb& color) const;

  // feature_tree.cpp. Id 0 stands for the root.
  static constexpr std::int32_t kReferenceElements = -1;  // the node of loose geometry
  std::span<const std::int32_t> GetChildren(std::int32_t id);
  std::int32_t GetChildCount(std::int32_t id) { return static_cast<std::int32_t>(GetChildren(id).size()); }
  // Depth first.
  std::vector<std::int32_t> GetDescendants(std::int32_t id);
  void BuildFeatureTree();
  // They are worked out with the tree.
  FeatureStates& States() {
    BuildFeatureTree();
    return *states_;
  }
  // A feature is placed once; its first parent keeps it.
  void AddTreeLink(std::int32_t parentId, std::int32_t childId);
  bool IsPlaced(std::int32_t id) const { return treeFeatures_.contains(id); }

  // feature_names.cpp. Nothing for a document with an error, and for a feature that has no name.
  // With isFeatureName a sketch is named for itself, and a wireframe feature's solid is no "Volume".
  Name GetFeatureDisplayName(std::int32_t id, std::int32_t mode, bool isFeatureName, std::int32_t kind) const;
  // With the publication that it was imported from, and the operation of a multiple output.
  Name GetFeaturePathName(std::int32_t id, std::int32_t mode, bool isFeatureName) const;
  Name GetFeatureShortName(std::int32_t id, bool isVolume) const;
  Name GetOwningBodyName(std::int32_t id) const;
  // In mode 1 a feature whose "Alias" is no text has its display name.
  Name GetAliasOrName(const Feature* feature, std::int32_t mode) const;
  // From its father upwards.
  std::vector<FeatureLevel> GetFeatureAncestors(std::int32_t id) const;
  const Feature* GetFatherObject(std::int32_t id) const;
  std::int32_t GetCatalogIndexOfFeature(std::int32_t id) const;
  bool IsAbsoluteAxisSystem(const Feature* feature) const;

  // cell_features.cpp
  const CKvMfBrpNode* FindNodeOfScope(std::int32_t cellTag, std::int32_t bodyTag) const;
  bool IsCellOfFeature(std::int32_t cellTag, std::int32_t bodyTag, std::int32_t id) const;
  std::int32_t GetResultNodeTag(std::int32_t cellTag, std::int32_t id, std::int32_t bodyTag) const;
  // Of the features that a node comes from, the first in the part.
  const Feature* ResolveNodeFeature(const CKvMfBrpNode& node);
  // The path name of the feature that made a cell of a body.
  Name GetEntityFeaturePathName(std::int32_t cellTag, std::int32_t bodyTag);
  bool IsSketchCell(std::int32_t tag) const;
  // 1 when another feature uses the sketch, else 0; -1 when the body is no sketch's.
  std::int32_t IsUsedSketchCell(std::int32_t tag);
  // The topmost record of another cell that shares a record with this one; -1 without one.
  std::int32_t FindNeighbourCellTag(std::int32_t entity) const;

  // solid_lineage.cpp
  struct Lineage {
    std::vector<std::int32_t> ownIds;        // none for a solid that only continues another
    std::vector<std::int32_t> predecessors;  // tags of solids
  };
  // The ids that name a solid, then those of the solids that it came from. Nothing for an unknown tag.
  std::optional<std::vector<std::vector<std::int32_t>>> BuildPersistentId(std::int32_t solidTag);

  // feature_links.cpp. Ids of other containers; 0 where there is none.
  std::int32_t GetMaterialOfFeature(std::int32_t id);
  std::int32_t GetMaterialOfBody(std::int32_t tag);
  // -1 without a material.
  std::int32_t GetPositionedMaterialInheritance(std::int32_t materialId) const;
  std::span<const std::int32_t> GetMeasureLinks(std::int32_t id);
  // Those of the body that a solid group stands for, then those of the operation that made it.
  std::vector<std::int32_t> GetMeasuresOfTag(std::int32_t tag);
  std::optional<std::int32_t> FindOperandOperation(std::int32_t bodyId);
  // The position in a depth-first walk of the bodies and sets.
  std::int32_t GetFeatureOrder(std::int32_t id);

private:
  template <typename Value>
  using ById = std::unordered_map<std::int32_t, Value>;
  using FeatureSet = std::unordered_set<const Feature*>;

  template <typename Test>
  std::int32_t FindTagOfFeature(std::int32_t id, Test passes) const;
  bool IsSolidTransformation(const Feature* feature) const;
  std::int32_t FindInnerResult(const Feature* feature) const;
  std::int32_t ApplyResultRule(const Feature* feature);
  std::int32_t FindOwnResult(const Feature* feature);
  std::int32_t FindLastListedResult(const Feature* feature);
  std::int32_t ChooseResult(const Feature* operation, const Feature* output);
  std::int32_t AskResultOfOutputs(const Feature* userFeature);
  std::optional<std::int32_t> FindResultOfMember(const Feature* member) const;
  std::unordered_set<std::int32_t> CollectResultFeatures();
  std::int32_t CollectResultsOfBody(const Feature* body);

  bool CanStandAlone(const Feature* feature);
  bool IsToolShown(std::int32_t bodyId);

  const Feature* FindNamedObject(const Feature* feature, std::int32_t mode, std::int32_t kind) const;
  const Feature* FindNameable(std::int32_t id) const;
  std::string ComposeName(const Feature* feature, bool isVolume) const;
  std::string GetPublicationSuffix(const Feature* feature) const;
  std::string Translate(std::int32_t catalog, const char* name) const;

  bool ComputeFeaturePositionKey(const Feature* feature, std::vector<std::int32_t>& key);
  void BuildSolidLineage();
  ById<std::int32_t> ListFeatureOrder() const;

  DocumentContents& document_;
  const V5ContainerStruct& record_;
  const CKvSpecBlock* block_;
  const CKvMfBrpBlock& naming_;
  norvlumo::SpecVersion specVersion_;

  ById<Body> bodies_;          // by tag, as the next two
  ById<std::int32_t> clouds_;  // entity indexes
  mutable ById<std::int32_t> tagIndex_;
  mutable std::once_flag tagIndexBuilt_;
  std::unordered_map<const Feature*, ById<std::int32_t>> listPositions_;
  std::optional<ById<const Feature*>> listingBodies_;

  norvlumo::RecursiveRule<std::int32_t> results_{-1};
  std::optional<std::unordered_set<std::int32_t>> resultFeatures_;

  std::optional<FeatureStates> states_{*this};
  ById<bool> shownTools_;
  std::optional<bool> cellCheckCache_;

  bool isTreeBuilt_ = false;
  std::unordered_set<std::int32_t> treeFeatures_;
  ById<std::vector<std::int32_t>> treeChildren_;

  std::optional<std::unordered_set<std::int32_t>> usedSketches_;
  ById<Lineage> lineages_;
  std::once_flag lineageBuilt_;

  std::optional<ById<std::int32_t>> featureMaterials_;
  std::optional<ById<std::int32_t>> bodyMaterials_;
  std::optional<ById<std::vector<std::int32_t>>> measureLinks_;
  std::optional<CKvIdMap> operandOperations_;
  std::optional<ById<std::int32_t>> featureOrder_;
};

namespace norvlumo::features {

// The value of a key, or the one given.
template <typename Map>
typename Map::mapped_type ValueOr(const Map& map, const typename Map::key_type& key,
                                  typename Map::mapped_type missing) {
  const auto found = map.find(key);
  return found == map.end() ? missing : found->second;
}

// The list of a key; empty without one.
template <typename Map>
std::span<const std::int32_t> ListOf(const Map& map, std::int32_t key) {
  const auto found = map.find(key);
  return found == map.end() ? std::span<const std::int32_t>() : found->second;
}

}  // namespace norvlumo::features
