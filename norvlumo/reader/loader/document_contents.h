// What every kind of open document holds of its file, and the loader fills: the container record, the blocks
// of the feature containers, the links, the drafting standard.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/brep/entity_context.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/container/doc_prop.h"
#include "norvlumo/reader/loader/document_loader.h"

class CKvCgr;
class CKvMfBrpBlock;
class DocumentCgr;
namespace norvlumo {
class PartNaming;
}

class NORVLUMO_API DocumentContents : public LoadedDocument, public EntityContext {
public:
  // The mode says how strictly the stream of the links is read.
  explicit DocumentContents(CKvDocProp::Mode linkMode = CKvDocProp::Mode::kProperties);
  ~DocumentContents() override;
  DocumentContents(const DocumentContents&) = delete;
  DocumentContents& operator=(const DocumentContents&) = delete;

  V5ContainerStruct& GetRecord() { return record_; }
  const V5ContainerStruct& GetRecord() const final { return record_; }
  DocumentContainers& GetContainers() override { return containers_; }
  const DocumentContainers& GetContainers() const { return containers_; }
  CKvSpecBlock* GetPartBlock() const override { return containers_.Get(ContainerSlot::kPart); }
  std::unique_ptr<CKvStdBlock>& GetStdBlock() override { return standard_; }
  std::unique_ptr<DataBlock>& GetDataBlock() override { return dataBlock_; }

  // The naming stream, which is read with the features; an empty block without it.
  CKvMfBrpBlock& GetMfBrpBlock() const { return *naming_; }
  // What is learnt from it, once the document is loaded.
  norvlumo::PartNaming& GetPartNaming();
  CellNaming& GetCellNaming() override;

  // Made on first use; linked files are looked for beside the document. Null without the stream of the links,
  // and for a damaged one, which becomes the record's error.
  CKvDocProp* GetDocProp() const;
  std::span<const std::uint8_t> GetLinkIdentifier(std::int32_t link) const override;
  // The id of the first axis system that was read, -1 without one.
  std::int32_t GetFirstAxisSystemId() const { return firstAxisSystem_; }
  // The tessellation, which stays with the document; null without one. Its status tells whether it is usable.
  CKvCgr* GetCgr() const;
  CellGraphics* GetCellGraphics() override;

protected:
  // Of a ".cgr" file, which is that of the record. One that cannot be read gives a CGR that has failed.
  CKvCgr& ReadCgrFile(norvlumo::Release release, std::int32_t byteOrder);
  virtual std::unique_ptr<DocumentCgr> NewDocumentCgr();
  void KeepPropertyStream(std::vector<std::uint8_t> bytes) override;
  void NoteAxisSystem(std::uint32_t objectId) override;
  void LoadSeeBodyContainer(std::span<const std::uint8_t> bytes) override;
  void LoadMfBrpContainer(std::span<const std::uint8_t> bytes) override;
  void LoadCgrContainer(std::span<const std::uint8_t> bytes) override;

  mutable V5ContainerStruct record_;  // queries note their errors in it

private:
  CKvDocProp::Mode linkMode_;
  mutable std::optional<std::vector<std::uint8_t>> propertyStream_;  // until it is read
  mutable std::unique_ptr<CKvDocProp> properties_;
  std::unique_ptr<CKvStdBlock> standard_;
  std::unique_ptr<DataBlock> dataBlock_;
  DocumentContainers containers_;
  std::unique_ptr<CKvMfBrpBlock> naming_;
  std::unique_ptr<norvlumo::PartNaming> partNaming_;
  std::unique_ptr<DocumentCgr> cgr_;
  std::int32_t firstAxisSystem_ = -1;
};
