// A V5 container file of any kind with all that this layer of the reader makes of it: its tables, its links,
// its drafting standard, its entity table, and the spec objects of every container that holds some. The
// containers of the layers above (shown bodies, the B-rep of features, CGR) stay unread.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/container/doc_prop.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/loader/document_loader.h"

class NORVLUMO_API WholeDocument final : public LoadedDocument {
public:
  // Never throws for what the file holds. What was loaded before a failure can be asked.
  explicit WholeDocument(std::string_view path);
  ~WholeDocument() override;
  WholeDocument(const WholeDocument&) = delete;
  WholeDocument& operator=(const WholeDocument&) = delete;

  bool IsWhole() const { return failure_.empty(); }
  // What keeps it from being whole, such as "the geometry is damaged". Names in it are the file's.
  const std::string& GetFailure() const { return failure_; }

  const DocumentProbe& GetProbe() const { return probe_; }
  const V5ContainerStruct& GetRecord() const { return record_; }
  // Null for a document without the stream of its links.
  CKvDocProp* GetDocProp() const { return properties_.get(); }
  // Null for a container that holds no spec objects. The position is that in the record's containers.
  CKvSpecBlock* GetBlock(std::size_t container) const;
  // Of the first container of that name.
  CKvSpecBlock* FindBlock(std::string_view name) const;

  CKvSpecBlock* GetPartBlock() const override { return containers_.Get(ContainerSlot::kPart); }
  std::span<const std::uint8_t> GetLinkIdentifier(std::int32_t link) const override;
  DocumentContainers& GetContainers() override { return containers_; }
  std::unique_ptr<CKvStdBlock>& GetStdBlock() override { return standard_; }
  std::unique_ptr<DataBlock>& GetDataBlock() override { return dataBlock_; }

private:
  void NoteAxisSystem(std::uint32_t) override {}
  void NoteUnparsedContainer(std::string_view name, std::string_view reason) override;
  void KeepPropertyStream(std::vector<std::uint8_t> bytes) override;
  bool LoadSeeBodyContainer(std::span<const std::uint8_t>) override { return true; }
  void LoadMfBrpContainer(std::span<const std::uint8_t>) override {}
  void LoadCgrContainer(std::span<const std::uint8_t>) override {}

  void Load(std::string_view path);
  void CheckStreams();
  void CollectBlocks();
  CKvSpecBlock* ParseOtherContainer(const ContainerEntry& container);
  // The first failure stays.
  void Fail(std::string failure);

  std::string failure_;
  DocumentProbe probe_;
  V5ContainerStruct record_;
  std::unique_ptr<CKvDocProp> properties_;
  std::unique_ptr<CKvStdBlock> standard_;
  std::unique_ptr<DataBlock> dataBlock_;
  DocumentContainers containers_;
  std::vector<std::unique_ptr<CKvSpecBlock>> otherBlocks_;  // of containers that the table has no slot for
  std::vector<CKvSpecBlock*> blocks_;                       // per container
};
