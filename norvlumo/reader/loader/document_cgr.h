// The CGR of an open document, and what passes between it and the document's entities. A part derives from it
// to give the names of its features.
#pragma once

#include <memory>

#include "norvlumo/reader/brep/entity_context.h"
#include "norvlumo/reader/cgr/kv_cgr.h"

class DocumentContents;

class DocumentCgr : public CgrOwner, public CellGraphics {
public:
  explicit DocumentCgr(DocumentContents& document);

  std::unique_ptr<CKvCgr> reader;

  void NoteFailure(const CKvException& failure) override;
  FaceTags GetFaceTags() override;

private:
  CKvSpecBlock* GetFeatureBlock() override;
  std::int32_t GetFeatureIndexOfTag(std::uint32_t tag) override;

  std::optional<std::uint32_t> FindCellColorWord(std::int32_t tag, std::int32_t ownerTag) override;
  std::optional<std::uint32_t> FindEntityColorWord(std::int32_t key) override;
  bool GetCellColor(std::int32_t tag, KvRgb& color, std::int32_t mode) override;
  bool GetCellTransparency(std::int32_t tag, std::int32_t& transparency, std::int32_t mode) override;
  // No step of the CGR reader gives that error.
  bool HasUnreadableHeader() override { return false; }

  DocumentContents& document_;
};
