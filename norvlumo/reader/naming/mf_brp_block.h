// The naming stream of a document, its container "CATMFBRP": which feature made which body and cell.
//
//   CKvMfBrpBlock block([this] { return GetPartBlock(); });
//   LoadMfBrpContainer(bytes, record, block);   // when the loader meets the container
//   block.LinkFeatures(record);                 // after the load, for a part with features
//
// The stream: u8 version, 6 bytes, items of version 16, u32 count and scopes, u32 count and nodes, the graph.
// A GUID tag is the tag of a record of the geometry; a feature index is the id of a spec object.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/naming/brp_graph.h"
#include "norvlumo/reader/naming/mf_brp_node.h"
#include "norvlumo/reader/naming/mf_brp_scope.h"

class CKvSpecBlock;
class CKvSpecMechanicalTool;

class CKvMfBrpBlock {
public:
  enum State : std::uint32_t { kNew = 0, kReading = 1, kRead = 2 };
  // Gives the block of the features: a part's, a drawing's or a mirror's; null when there is none. It is
  // asked anew each time, for a document can replace its block while it loads.
  using SpecBlockSource = std::function<CKvSpecBlock*()>;

  explicit CKvMfBrpBlock(SpecBlockSource source);
  ~CKvMfBrpBlock();
  CKvMfBrpBlock(const CKvMfBrpBlock&) = delete;
  CKvMfBrpBlock& operator=(const CKvMfBrpBlock&) = delete;

  // The block of a "CATDrwMirrorCont" has no graph, and stays in the state kReading.
  void SetMirrorIndex(std::int32_t index) { mirrorIndex_ = index; }
  void SetRelease(norvlumo::Release release) { release_ = release; }
  // Copies the bytes; a block reads once. Throws a CKvException for a damaged stream, and keeps the records
  // before the damage, unlinked.
  void Read(std::span<const std::uint8_t> bytes, bool isDrawing);

  State GetState() const { return state_; }
  bool IsLoaded() const { return state_ != kNew; }
  norvlumo::Release GetRelease() const { return release_; }
  std::uint8_t GetStreamVersion() const { return streamVersion_; }
  bool IsLittleEndian() const { return isLittleEndian_; }
  CKvSpecBlock* GetSpecBlock() const { return source_(); }
  // Null for drawings, mirrors and streams before version 10.
  const CKvBrpGraph* GetGraph() const { return graph_ ? &*graph_ : nullptr; }
  const norvlumo::DefaultDisplay& GetDefaultDisplay() const { return display_; }

  // What is not there is null. Of several records with a tag the last counts; those with one GUID tag or
  // feature index come in stored order.
  std::span<const CKvMfBrpScope> GetScopes() const { return scopes_; }
  std::int32_t GetScopeCount() const { return static_cast<std::int32_t>(scopes_.size()); }
  const CKvMfBrpScope* GetScope(std::int32_t index) const;
  const CKvMfBrpScope* GetScopeByTag(std::int32_t tag) const;
  const CKvMfBrpScope* FindScope(std::int32_t guidTag) const { return GetScopeOfGuidTag(guidTag, 0); }
  std::int32_t CountScopesOfGuidTag(std::int32_t guidTag) const;
  const CKvMfBrpScope* GetScopeOfGuidTag(std::int32_t guidTag, std::int32_t index) const;
  // The first of them whose feature index names a spec object.
  const CKvMfBrpScope* FindScopeWithFeature(std::int32_t guidTag) const;
  std::int32_t CountScopesOfFeature(std::int32_t featureIndex) const;
  // The first whatever the index, unless it is to count.
  const CKvMfBrpScope* GetScopeOfFeature(std::int32_t featureIndex, std::int32_t index,
                                         bool isIndexed = true) const;

  std::span<const CKvMfBrpNode> GetNodes() const { return nodes_; }
  const CKvMfBrpNode* FindNode(std::int32_t tag) const;
  // The first node with that GUID tag, and those after it.
  const CKvMfBrpNode* FindNodeByKey(std::int32_t guidTag) const;
  std::vector<const CKvMfBrpNode*> GetDuplicateGuidNodes(std::int32_t guidTag) const;
  // All that have the tag anywhere among their GUID tags.
  std::vector<const CKvMfBrpNode*> FindNodesOfCell(std::int32_t tag) const;

  // The spec object, of any kind, of a node's feature index.
  CKvSpecObject* GetFeatureOf(const CKvMfBrpNode& node) const;
  // The feature that made a body: -1 when there is none, 0 without a block of features.
  std::int32_t GetFeatureIndexOfTag(std::int32_t guidTag) const;
  // The feature of a cell's first node; -1 when there is none.
  std::int32_t GetFeatureIndexOfNodeGuid(std::int32_t guidTag) const;

  // Ties scopes, nodes and solid bodies to their features, and tells the bodies of the spec block which
  // features they hold and which other bodies they use up. Defined in feature_linking.cpp, as all below.
  void LinkFeatures(const V5ContainerStruct& record);
  // The scope of a solid body.
  const CKvMfBrpScope* FindMap(std::int32_t bodyTag) const;
  // Whether the feature that made a cell of a solid body has one.
  bool GetCellFeatureColor(std::int32_t cellTag, std::int32_t bodyTag, KvRgb& color) const;
  bool GetCellFeatureTransparency(std::int32_t cellTag, std::int32_t bodyTag,
                                  std::int32_t& transparency) const;

  // Notes the features that the one of a body took its cells from. False for a body without nodes of its own.
  bool CollectInputFeatures(std::int32_t guidTag);
  std::int32_t GetInputFeatureCount(std::int32_t featureIndex) const;
  std::int32_t GetInputFeature(std::int32_t featureIndex, std::int32_t index) const;  // 0 when absent

private:
  void ReadRecords(CKvMfBrpStream& stream, bool isDrawing);
  void ReadScopes(CKvMfBrpStream& stream);
  void ReadNodes(CKvMfBrpStream& stream);
  void IndexScopes();
  void IndexNodes();
  void LinkNodes();
  void ForNodesChildrenFirst(void (CKvMfBrpNode::*step)());
  const CKvMfBrpScope* ScopeAt(std::optional<std::uint32_t> position) const;
  const CKvMfBrpNode* NodeAt(std::optional<std::uint32_t> position) const;
  std::vector<const CKvMfBrpNode*> NodesAt(std::span<const norvlumo::TagIndex::Entry> entries) const;

  void AttachFeaturesToTools() const;
  void AssignScopeFeatures();
  void BuildBodyMaps(std::span<const std::int32_t> bodyTags);
  void LinkMechanicalTools() const;
  void LinkToolOperands(CKvSpecMechanicalTool* tool) const;
  const CKvMfBrpNode* FindCellNode(std::int32_t cellTag, std::int32_t bodyTag) const;

  SpecBlockSource source_;
  std::vector<std::uint8_t> bytes_;
  std::vector<CKvMfBrpScope> scopes_;
  std::vector<CKvMfBrpNode> nodes_;
  norvlumo::TagIndex scopesByTag_;
  norvlumo::TagIndex scopesByGuidTag_;
  norvlumo::TagIndex scopesByFeature_;
  norvlumo::TagIndex nodesByTag_;
  norvlumo::TagIndex nodesByGuidTag_;
  norvlumo::TagIndex nodesByCell_;
  std::optional<CKvBrpGraph> graph_;
  norvlumo::DefaultDisplay display_;
  std::map<std::int32_t, const CKvMfBrpScope*> bodyMaps_;
  std::map<std::int32_t, std::vector<std::int32_t>> inputFeatures_;
  State state_ = kNew;
  norvlumo::Release release_ = norvlumo::kUnknownRelease;
  std::int32_t mirrorIndex_ = -1;
  std::uint8_t streamVersion_ = 0;
  bool isLittleEndian_ = true;
};

// Reads the first such container of a document, unless the part's features have failed. Throws a CKvException
// for a damaged stream, as Read does.
void LoadMfBrpContainer(std::span<const std::uint8_t> bytes, V5ContainerStruct& record, CKvMfBrpBlock& block);

// The id of the feature that made the body with that tag; -1 without a block.
inline std::int32_t FindCreatingFeatureId(std::int32_t tag, const CKvMfBrpBlock* block) {
  return block == nullptr ? -1 : block->GetFeatureIndexOfTag(tag);
}

// The tag of the record two levels above an entity, such as the body record of a volume; 0 without one.
std::int32_t GetGrandParentTag(std::int32_t entity, const V5ContainerStruct& record);
