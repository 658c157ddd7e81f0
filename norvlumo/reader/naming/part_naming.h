// All that a document learns from its naming stream, made on first use and kept as long as the document: the
// names of its cells, which of them touch, their colours. Entities ask it through CellNaming.
#pragma once

#include "norvlumo/platform/lock.h"
#include "norvlumo/reader/brep/entity_context.h"
#include "norvlumo/reader/naming/colors/ent_color.h"
#include "norvlumo/reader/naming/colors/ent_spec_color.h"
#include "norvlumo/reader/naming/persistent_id.h"

namespace norvlumo {

class PartNaming final : public CellNaming {
public:
  // Keeps references alone: the document is not loaded yet.
  PartNaming(const CKvMfBrpBlock& block, EntityContext& part)
      : block_(block),
        part_(part),
        names_(block),
        topology_(part.GetRecord()),
        featureColors_(block, part),
        historyColors_(block, names_, topology_) {}

  const CKvMfBrpBlock& GetBlock() const { return block_; }
  EntityContext& GetPart() const { return part_; }
  CellNames& GetNames() { return names_; }
  CellTopology& GetTopology() { return topology_; }
  CKvEntSpecColor& GetHistoryColors() { return historyColors_; }

  // Nothing for a name that is bad or too long.
  std::optional<CKvPersistentID> BuildPersistentID(const CKvMfBrpNode& node);
  CKvCompressedPersistentID BuildCompressedPersistentID(const CKvMfBrpNode& node);

  std::int32_t FindCreatingFeatureId(std::int32_t tag) override { return block_.GetFeatureIndexOfTag(tag); }
  std::int32_t GetStreamVersion() override { return block_.GetStreamVersion(); }
  bool HasNode(const CKvEntity& cell) override { return NodeOf(cell) != nullptr; }
  std::unique_ptr<CKvPersistentID> NewPersistentID(const CKvEntity& cell) override;
  std::unique_ptr<CKvCompressedPersistentID> NewCompressedPersistentID(const CKvEntity& cell) override;
  // The number of codes of the plain identifier, and those of all its parts.
  std::int32_t ResolveToCell(const CKvEntity& cell) override;
  std::vector<std::int32_t> ResolveToCells(const CKvEntity& cell) override;
  std::optional<ReportNode> FindReportNode(std::int32_t tag) override;
  std::vector<ReportNode> FindDuplicateReportNodes(std::int32_t tag, std::int32_t scopeTag) override;

  KvRgb GetCellColor(std::int32_t scopeTag, std::int32_t tag) override {
    const std::lock_guard lock(lock_);
    return featureColors_.GetColor(scopeTag, tag);
  }
  std::int32_t GetCellTransparency(std::int32_t scopeTag, std::int32_t tag) override {
    const std::lock_guard lock(lock_);
    return featureColors_.GetTransparency(scopeTag, tag);
  }
  KvRgb GetFeatureColor(std::int32_t scopeTag, VisualKind kind) override {
    return featureColors_.GetFeatureColor(scopeTag, kind);
  }
  std::int32_t GetFeatureTransparency(std::int32_t scopeTag, VisualKind kind) override {
    return featureColors_.GetFeatureTransparency(scopeTag, kind);
  }
  bool GetCellFeatureColor(std::int32_t tag, std::int32_t bodyTag, KvRgb& color) override {
    return block_.GetCellFeatureColor(tag, bodyTag, color);
  }
  bool GetCellFeatureTransparency(std::int32_t tag, std::int32_t bodyTag,
                                  std::int32_t& transparency) override {
    return block_.GetCellFeatureTransparency(tag, bodyTag, transparency);
  }
  ColorRecord GetCellColorRecord(std::int32_t scopeTag, const CKvEntity& face) override;
  std::optional<ColorRecord> GetCellColorWord(std::int32_t scopeTag, const CKvEntity& face) override;
  std::optional<std::int32_t> FindTransparency(std::int32_t scopeTag, const CKvEntity& face) override;

private:
  AskedCell FindBrpScopeAndNode(std::int32_t scopeTag, const CKvEntity& cell) const;
  const CKvMfBrpNode* NodeOf(const CKvEntity& cell) const;
  // Null also for a node that identifiers cannot name, as those of sheet metal and sets of them.
  const CKvMfBrpNode* IdentifiedNodeOf(const CKvEntity& cell, Spelling spelling);

  const CKvMfBrpBlock& block_;
  EntityContext& part_;
  CellNames names_;
  CellTopology topology_;
  CKvEntColor featureColors_;
  CKvEntSpecColor historyColors_;
  platform::Lock lock_;  // held by queries that keep what they find
};

}  // namespace norvlumo
