// The steps that write the streams of a document that describe it as a whole.

#include "norvlumo/containers/container_directory.h"
#include "norvlumo/containers/default_view.h"
#include "norvlumo/containers/document_containers.h"
#include "norvlumo/containers/header_containers.h"
#include "norvlumo/containers/preview.h"
#include "norvlumo/containers/properties/document_property.h"
#include "norvlumo/containers/properties/property_containers.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

// The number of bytes; -1, and nothing written, when no container of that kind is registered.
int WriteRegistered(OutputFile& output, DocumentRegistries::ContainerMap& registry, int kind) {
  const auto entry = registry.extract(kind);
  return entry.empty() ? -1 : static_cast<int>(AppendStreams(output, entry.mapped()->Streams()));
}

template <typename Container>
int WriteHeader(CCatiaV5File& document, HeaderContainerKind kind) {
  Container container;
  container.Write(document);
  return WriteRegistered(document.output, document.headerContainers, kind);
}

template <typename Container>
int WriteProperty(CCatiaV5File& document, PropertyContainerKind kind) {
  Container container;
  container.Write(document);
  return WriteRegistered(document.output, document.propertyContainers, kind);
}

}  // namespace
}  // namespace norvlumo

using namespace norvlumo;

int CCatiaV5File::WriteFormatContainer() { return WriteHeader<CFormat>(*this, kFormatContainer); }
int CCatiaV5File::WriteGesTolerContainer() { return WriteHeader<CGesToler>(*this, kGesTolerContainer); }
int CCatiaV5File::WriteIndexeContainer() { return WriteHeader<CIndexe>(*this, kIndexeContainer); }
int CCatiaV5File::WriteContainerTable() { return WriteHeader<CData>(*this, kDataContainer); }
int CCatiaV5File::WriteProjectContainer() { return WriteHeader<CProject>(*this, kProjectContainer); }
int CCatiaV5File::WriteProjectHeaderContainer() {
  return WriteHeader<CProjectHeader>(*this, kProjectHeaderContainer);
}
int CCatiaV5File::WriteTimeStampContainer() { return WriteHeader<CTimeStamp>(*this, kTimeStampContainer); }

int CCatiaV5File::WriteProductContainerList() {
  CData list;
  list.WriteContainerList(*this);
  propertyContainers.erase(kContainerListContainer);
  const std::vector<std::uint8_t>& bytes = list.Streams().front().bytes;
  output.Append(bytes);
  output.ExtendStream();
  return static_cast<int>(bytes.size());
}

int CCatiaV5File::WriteStorageProperty1Container() {
  return WriteProperty<CCatStorageProperty1>(*this, kStorageProperty1Container);
}

int CCatiaV5File::WriteDocPropertyContainer() {
  const std::vector<std::uint8_t> stream = ComposeDocumentProperty(*this);
  return static_cast<int>(output.AppendStream(std::string(kDocumentProperty), stream).size);
}

int CCatiaV5File::WritePropertySetsContainer() {
  return WriteProperty<CCatPropertySets>(*this, kPropertySetsContainer);
}

int CCatiaV5File::WriteStorageProperty2Container() {
  return WriteProperty<CCatStorageProperty2>(*this, kStorageProperty2Container);
}

int CCatiaV5File::WritePreviewBlock() {
  ByteBuffer block;
  block.U32(0).Raw(preview.empty() ? NeutralPreview() : preview);
  return static_cast<int>(output.AppendStream(std::string(kPreviewStream), block.Bytes()).size);
}

void CCatiaV5File::WriteStorageLists() {
  const StorageTree storages = StoragesOf(*this);
  AppendStreams(output, {storages.ListOf("CATIA1"), storages.ListOf(identity.OfSave().StorageName())});
}

int CCatiaV5File::WriteContainerDirectory() {
  AppendDirectory(output, StoragesOf(*this), {.savedAt = identity.SavedAt(), .release = release});
  return 0;
}

int CCatiaV5File::WriteDefaultViewSpec() {
  const ContainerClass& container =
      IsPart() ? part_containers::kDefaultView : product_containers::kDefaultView;
  if (IsProduct() && specStreams.defaultView.entries.empty()) CDefaultNamedView(*this).CreateForScenes();
  const ByteBuffer stream =
      ComposeSpecStream(specStreams.defaultView, release, spec_profiles::kViews, identity);
  return static_cast<int>(output.AppendStream(identity.Of(container).DataStreamName(), stream.Bytes()).size);
}
