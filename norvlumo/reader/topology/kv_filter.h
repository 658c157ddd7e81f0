// The layer filters of a document's drafting standard.
#pragma once

#include <memory>

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/core/standard/std_block.h"

class NORVLUMO_API CKvFilter final : public CKvEntity {
public:
  // The block must outlive it. One that was never filled counts as none.
  explicit CKvFilter(const CKvStdBlock* block)
      : block_(block != nullptr && block->IsLoaded() ? block : nullptr) {}

  std::int32_t GetType() const override { return norvlumo::entity_type::kFilter; }

  // -1 without a current filter.
  std::int32_t GetCurrentFilterIndex() const {
    return block_ != nullptr ? block_->GetCurrentFilterIndex() : -1;
  }
  // Which layers a filter shows, such as "(Layer=2 + Layer=4)" or "Layer!=3"; "*" for all, "$" for the
  // current one. The text is the block's; null outside the filters.
  const char* GetFilterDefinition(std::int32_t filter) const {
    return block_ != nullptr ? block_->GetFilterDefinition(filter) : nullptr;
  }

private:
  const CKvStdBlock* block_;
};

inline std::unique_ptr<CKvFilter> NewFilterOfBlock(const CKvStdBlock& block) {
  return std::make_unique<CKvFilter>(&block);
}
