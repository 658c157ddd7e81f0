// Loads a document: reads its tables, then hands each container to its reader, in a fixed order and as far
// as the options allow.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/spec/spec_block.h"

class CKvException;
class CKvStdBlock;
struct DataBlock;

// The feature containers of a document.
enum class ContainerSlot : std::size_t {
  kProduct = 0,
  kPart = 1,
  kDrawing = 2,
  kTtrs = 3,
  kMeasure = 6,
  kTechnoResult = 7,
  kMaterial = 8,
  kCamera = 9,
  kSelectionSets = 10,
  kDocumentLinks = 11,
  kStartupCamera = 12,
  // Of products only.
  kSections,
  kSimulationLists,
  kWelds,
  kScenes,
  kWorkScenes,
  kWorkSceneProducts,
  kKnowledgeProxies,
  kConstraints,
  kPiping,
  kHanger,
  kMultiDiscipline,
  kEquipment,
  kElectrical,
  kHvac,
};

// Nothing for a container of another name.
NORVLUMO_API std::optional<ContainerSlot> FindContainerSlot(std::string_view name);

// Their blocks, null for a container that is not loaded.
class DocumentContainers {
public:
  static constexpr std::size_t kSlots = static_cast<std::size_t>(ContainerSlot::kHvac) + 1;

  CKvSpecBlock* Get(ContainerSlot slot) const { return entries_[static_cast<std::size_t>(slot)].block; }
  // These delete the block that was there, unless it was lent.
  void Set(ContainerSlot slot, std::unique_ptr<CKvSpecBlock> block) {
    entries_[static_cast<std::size_t>(slot)] = {block.get(), std::move(block)};
  }
  void Lend(ContainerSlot slot, CKvSpecBlock* block) {
    entries_[static_cast<std::size_t>(slot)] = {block, nullptr};
  }
  void Clear(ContainerSlot slot) { Set(slot, nullptr); }

private:
  struct Entry {
    CKvSpecBlock* block = nullptr;
    std::unique_ptr<CKvSpecBlock> owned;
  };
  std::array<Entry, kSlots> entries_;
};

// The document that is being loaded: a part, a product or a drawing.
class NORVLUMO_API LoadedDocument : public SpecDocument {
public:
  virtual DocumentContainers& GetContainers() = 0;
  // The bytes of the document-property stream, which a document keeps until it is asked for its links.
  virtual void KeepPropertyStream(std::vector<std::uint8_t> bytes) = 0;
  virtual std::unique_ptr<CKvStdBlock>& GetStdBlock() = 0;
  virtual std::unique_ptr<DataBlock>& GetDataBlock() = 0;
  // For documents that tell more of a failure than the record's error does. The place names its container.
  virtual void NoteFailure(const CKvException& /*failure*/) {}

  // Containers whose readers stand above this folder. They throw a CKvException for a damaged stream.
  virtual void LoadSeeBodyContainer(std::span<const std::uint8_t> bytes) = 0;
  virtual void LoadMfBrpContainer(std::span<const std::uint8_t> bytes) = 0;
  virtual void LoadCgrContainer(std::span<const std::uint8_t> bytes) = 0;
};

enum class LoadMode : std::int32_t {
  kFull = 0,
  // A part's product structure or a drawing's features, with the offsets of their records.
  kMainContainer = 1,
  kPropertiesOnly = 2,
  // As kFull, but a record of the geometry is decoded when somebody asks for it.
  kOnDemand = 3,
};

// Of a record whose file OpenContainerFile has opened. What was loaded before a failure stays. A feature
// container that is damaged does not fail the load: its code becomes the record's error.
NORVLUMO_API bool ReadV5Document(V5ContainerStruct& record, LoadedDocument& document, LoadMode mode);
NORVLUMO_API bool ReadDocumentPropertyStreams(V5ContainerStruct& record, LoadedDocument& document);
NORVLUMO_API bool LoadDocumentContainers(V5ContainerStruct& record, LoadedDocument& document, LoadMode mode);
// False when a container fails that the document cannot be without.
NORVLUMO_API bool LoadContainerByName(std::string_view name, std::vector<std::uint8_t> bytes,
                                      V5ContainerStruct& record, LoadedDocument& document, LoadMode mode);

// Parses a block from the bytes of a container, as the kind of stream that its name tells, and tells the
// document when that fails. Nothing for a stream that is malformed.
NORVLUMO_API std::optional<CKvSpecBlock::ParseResult> ParseContainer(std::string_view name,
                                                                     std::span<const std::uint8_t> bytes,
                                                                     CKvSpecBlock& block,
                                                                     LoadedDocument& document);
// The same as a stream of that kind.
NORVLUMO_API std::optional<CKvSpecBlock::ParseResult> ParseContainer(std::string_view name,
                                                                     CKvSpecStream::Kind kind,
                                                                     std::span<const std::uint8_t> bytes,
                                                                     CKvSpecBlock& block,
                                                                     LoadedDocument& document);
