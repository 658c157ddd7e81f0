#include "norvlumo/reader/loader/document_contents.h"

#include "norvlumo/platform/large_arrays.h"
#include "norvlumo/reader/brep/shown_elements.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/loader/document_cgr.h"
#include "norvlumo/reader/naming/part_naming.h"

DocumentContents::DocumentContents(CKvDocProp::Mode linkMode) : linkMode_(linkMode) {
  naming_ = std::make_unique<CKvMfBrpBlock>([this] {
    CKvSpecBlock* part = record_.drawing ? nullptr : GetPartBlock();
    return part != nullptr ? part : containers_.Get(ContainerSlot::kDrawing);
  });
  partNaming_ = std::make_unique<norvlumo::PartNaming>(*naming_, *this);
}

DocumentContents::~DocumentContents() = default;

CKvDocProp* DocumentContents::GetDocProp() const {
  if (!propertyStream_) return properties_.get();
  try {
    properties_ = std::make_unique<CKvDocProp>(*propertyStream_, linkMode_);
    properties_->SetContainerRecord(&record_);
    if (CKvDocProp::GetLinkSearchMode(properties_.get()) != -1) properties_->SetLinkSearchMode(0);
  } catch (const CKvException&) {
    SetContainerError(ReaderError::kPropertyStream, record_);
  }
  // Every type of a document asks for its link, so a damaged stream, too, is read only once. One for which
  // there was no memory stays for the next who asks.
  propertyStream_.reset();
  return properties_.get();
}

std::span<const std::uint8_t> DocumentContents::GetLinkIdentifier(std::int32_t link) const {
  const DocumPropStruct::Identifier* identifier = CKvDocProp::GetLinkIdentifier(GetDocProp(), link);
  if (identifier == nullptr) return {};
  return *identifier;
}

void DocumentContents::KeepPropertyStream(std::vector<std::uint8_t> bytes) {
  properties_.reset();
  propertyStream_ = std::move(bytes);
}

void DocumentContents::LoadSeeBodyContainer(std::span<const std::uint8_t> bytes) {
  LoadSeeBodyLists(bytes, record_);
}

void DocumentContents::LoadMfBrpContainer(std::span<const std::uint8_t> bytes) {
  ::LoadMfBrpContainer(bytes, record_, *naming_);
}

norvlumo::PartNaming& DocumentContents::GetPartNaming() { return *partNaming_; }

CellNaming& DocumentContents::GetCellNaming() { return GetPartNaming(); }

void DocumentContents::NoteAxisSystem(std::uint32_t objectId) {
  if (firstAxisSystem_ == -1) firstAxisSystem_ = static_cast<std::int32_t>(objectId);
}

std::unique_ptr<DocumentCgr> DocumentContents::NewDocumentCgr() {
  return std::make_unique<DocumentCgr>(*this);
}

void DocumentContents::LoadCgrContainer(std::span<const std::uint8_t> bytes) {
  cgr_ = NewDocumentCgr();
  // It has the order that the geometry names, also where the records of that have another.
  cgr_->reader = CKvCgr::CreateFromContainer({bytes.begin(), bytes.end()}, record_.release,
                                             record_.geometryOrder != 0, *cgr_);
}

CKvCgr& DocumentContents::ReadCgrFile(norvlumo::Release release, std::int32_t byteOrder) {
  cgr_ = NewDocumentCgr();
  const auto file = OpenRecordFile(record_);
  auto content =
      norvlumo::platform::ZeroedArray<std::uint8_t>(file ? static_cast<std::size_t>(file->Length()) : 0);
  if (!file || !file->ReadAt(0, content)) content.clear();
  cgr_->reader = CKvCgr::CreateFromFile(std::move(content), release, byteOrder, *cgr_);
  return *cgr_->reader;
}

CKvCgr* DocumentContents::GetCgr() const { return cgr_ ? cgr_->reader.get() : nullptr; }

CellGraphics* DocumentContents::GetCellGraphics() { return GetCgr() == nullptr ? nullptr : cgr_.get(); }
