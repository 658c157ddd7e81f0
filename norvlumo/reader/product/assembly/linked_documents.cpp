#include "norvlumo/reader/product/assembly/linked_documents.h"

#include <algorithm>

#include "norvlumo/format/texts.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/part/kv_part.h"
#include "norvlumo/reader/product/assembly/assembly.h"
#include "norvlumo/reader/product/assembly/part_structure.h"
#include "norvlumo/reader/product/product_neighbours.h"

namespace norvlumo::assembly {
namespace {

// By its extension, or else by what the file holds.
CKvProduct::Kind KindOfFile(const char* path, bool isThere) {
  DocumentKind kind = GetDocumentKindByExtension(path);
  const bool isTold = kind == DocumentKind::kPart || kind == DocumentKind::kProduct;
  if (!isTold && isThere) kind = static_cast<DocumentKind>(ProbeDocument(path).result);
  return kind == DocumentKind::kPart      ? CKvProduct::kPartDocument
         : kind == DocumentKind::kProduct ? CKvProduct::kProductDocument
                                          : CKvProduct::kOtherDocument;
}

// Without folder and extension, in small letters: files are found in any case.
std::string GetFileName(std::string_view path) {
  const std::string_view name = path.substr(path.find_last_of("\\/") + 1);
  return InSmallLetters(name.substr(0, name.rfind('.')));
}

}  // namespace

std::optional<KvIdentifier> Source::GetDocumentIdentifier() const {
  if (linkingLoader == nullptr) return std::nullopt;
  if (linkIndex == 0) return linkingLoader->GetIdentifier(ContainerSlot::kProduct);
  const auto block = linkingLoader->GetLinkIdentifier(linkIndex);
  if (block.empty()) return std::nullopt;
  KvIdentifier identifier;
  std::ranges::copy(block.subspan(1), identifier.begin());
  return identifier;
}

LinkedDocuments::LinkedDocuments(const OpenSettings& settings)
    : settings_(settings), texts_(settings.options.foldLatin1 != 0) {}

LinkedDocuments::~LinkedDocuments() = default;

const Source& LinkedDocuments::OfTopDocument(const char* path) {
  top_.path = texts_.KeepPath(path);
  top_.linkIndex = 0;
  LoadLinkedProduct(top_, true);
  if (top_.isLoaded) {
    top_.kind = CKvProduct::kProductDocument;
    top_.linkingLoader = top_.product->document;
  }
  return top_;
}

const Source& LinkedDocuments::OfComponent(CKvProdApp& document, const Object& product) {
  return MadeOnce(components_, &product, [&] {
    return Source{.kind = CKvProduct::kComponent,
                  .path = document.GetPath(),
                  .linkingLoader = &document,
                  .linkIndex = 0,
                  .product = &document.AttributesOf(product),
                  .representations = &document.RepresentationsOf(product)};
  });
}

const Source* LinkedDocuments::OfLink(CKvProdApp& document, std::int32_t link) {
  // A file that is missing here stays so: none of the steps may take a lack of memory for one.
  return ReaderCall::LetThrow([&] {
    const std::pair key(&document, link);
    const bool isNew = !links_.contains(key);
    std::optional<Source>& source = MadeOnce(links_, key, [&] { return ResolveLinkPath(document, link); });
    if (isNew && source) RegisterDocumentIdentifier(*source);
    return source ? &*source : nullptr;
  });
}

std::optional<Source> LinkedDocuments::ResolveLinkPath(CKvProdApp& document, std::int32_t link) {
  Source source;
  source.linkingLoader = &document;
  source.linkIndex = link;
  const char* name = link > 0 ? CKvDocProp::GetLinkName(document.GetDocProp(), link) : nullptr;
  if (name == nullptr) {
    source.isLoaded = false;
    return source;
  }

  bool found = false;
  bool match = false;
  const char* path = CKvDocProp::ResolveLinkPath(document.GetDocProp(), link, found, match);
  source.path = texts_.KeepPath(path == nullptr ? name : path);
  source.isFileMissing = !found || !match;
  source.kind = KindOfFile(source.path.stored, !source.isFileMissing);
  if (source.isFileMissing) return source;
  if (source.kind == CKvProduct::kOtherDocument) return std::nullopt;

  if (source.kind == CKvProduct::kPartDocument) {
    source.part = &MadeOnce(parts_, platform::FileIdentity(path), [&] {
      auto shapes = ReadLinkedPartRepresentations(path, texts_, finder_, error_);
      const bool isSound = shapes.has_value();
      return LinkedPart{std::move(shapes).value_or(Representations()), isSound, nullptr, std::nullopt};
    });
    source.representations = &source.part->representations;
  } else if (!settings_.structureOnly) {
    LoadLinkedProduct(source, false);
  }
  return source;
}

void LinkedDocuments::LoadLinkedProduct(Source& source, bool isTopLevel) {
  const auto& document = MadeOnce(products_, platform::FileIdentity(source.path.stored), [&] {
    auto read = std::make_unique<CKvProdApp>(*this, source.path.stored, isTopLevel);
    const bool isRead = read->ReadContainers();
    if (error_ == ReaderError::kNone) error_ = read->GetRecord().error;
    return isRead ? std::move(read) : nullptr;
  });
  source.isLoaded = document != nullptr;
  if (!document) return;
  source.product = &document->AttributesOf(*document->FindRoot());
  source.representations = &document->RepresentationsOf(*document->FindRoot());
}

const Source& LinkedDocuments::Unloaded(const Source& source) {
  Source& unloaded = unloaded_.insert_or_assign(&source, source).first->second;
  unloaded.isLoaded = false;
  unloaded.product = nullptr;
  unloaded.representations = nullptr;
  return unloaded;
}

void LinkedDocuments::RegisterDocumentIdentifier(Source& source) {
  if (const auto identifier = source.GetDocumentIdentifier()) {
    namesakes_[{*identifier, GetFileName(source.path.stored)}].push_back(&source);
  }
}

bool LinkedDocuments::UnifyFiles() {
  bool hasChanged = false;
  for (const auto& [name, sources] : namesakes_) {
    const Source* last = nullptr;
    for (const Source* source : sources) {
      const bool isBetter = last == nullptr || source->IsRead() || !last->IsRead();
      if (!source->isFileMissing && isBetter) last = source;
    }
    if (last == nullptr) continue;
    for (Source* source : sources) {
      const Source own = *source;
      *source = *last;
      source->linkingLoader = own.linkingLoader;
      source->linkIndex = own.linkIndex;
      const bool isFound = source->kind == CKvProduct::kProductDocument && own.isFileMissing;
      hasChanged = hasChanged || isFound || source->product != own.product;
    }
  }
  return hasChanged;
}

const Object* LinkedDocuments::FindPublication(const Object* product, const std::string& name) {
  const auto& entries = MadeOnce(publications_, product, [&] {
    std::map<std::string, const Object*> named;
    for (const Object* entry : Object::GetReferencedObjects(product, "_PubConnectors")) {
      if (auto own = Object::FindString(entry, "_PubName")) named.try_emplace(*std::move(own), entry);
    }
    return named;
  });
  const auto entry = entries.find(name);
  return entry == entries.end() ? nullptr : entry->second;
}

const Object* LinkedDocuments::ProductOf(const Source& part) {
  if (part.part == nullptr) return nullptr;
  auto& structure = part.part->structure;
  if (!structure && platform::IsRegularFile(part.path.stored))
    structure = std::make_unique<const PartStructure>(part.path.stored);
  return structure ? structure->Root() : nullptr;
}

CKvPart* LinkedDocuments::OpenPart(const Source& part) {
  if (part.part == nullptr) return nullptr;
  auto& opened = part.part->opened;
  if (!opened && platform::IsRegularFile(part.path.stored)) opened = OpenPartWithGeometry(part.path.stored);
  return opened ? opened->get() : nullptr;
}

const Object* LinkedDocuments::FindNamingConnector(const Object* connector, CKvProdApp& document) {
  CKvProdApp* holder = &document;
  const CKvSpecBlock* block = document.GetBlock(ContainerSlot::kProduct);
  // A circle ends here, too.
  for (int step = 0; step < Assembly::kMostLevels && connector != nullptr; ++step) {
    if (Has(connector, "_TechnoLinkAttr") || Has(connector, "_ShapeConnector")) return connector;
    // Of an object here, or the number of a link where a reference comes with it.
    const auto id = static_cast<std::int32_t>(Object::GetReferenceId(connector));
    const CKvRawData* reference = Object::GetReferenceRecord(connector);
    if (reference == nullptr) {
      connector = ObjectWithId(block, id);
      continue;
    }
    const Source* source = holder == nullptr ? nullptr : OfLink(*holder, id);
    if (source == nullptr || source->isFileMissing) return nullptr;
    holder = source->product == nullptr ? nullptr : source->product->document;
    CKvPart* part = holder == nullptr ? OpenPart(*source) : nullptr;
    block = holder != nullptr ? holder->GetBlock(ContainerSlot::kProduct)
            : part != nullptr ? ProductObjectsOf(*part)
                              : nullptr;
    connector = ObjectWithId(block, CKvRawData::GetReferencedId(reference));
  }
  return nullptr;
}

}  // namespace norvlumo::assembly
