/*
 * Loads a container file entirely within the constructor, then answers questions from what was
 * kept. Load opens and probes the file. A CGR file takes a short path of its own; for the other
 * kinds ReadV5Document is handed this object, and CollectBlocks then lines up one block pointer
 * with each container. Problems met on the way go through Fail, which keeps the first, so the
 * order of the checks decides which reason a caller sees. Most of them don't end the load, and the
 * rest of the document is still gathered.
 */
#include "norvlumo/reader/manager/whole_document.h"

#include <algorithm>
#include <map>
#include <new>

#include "norvlumo/reader/cgr/kv_cgr.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/reader_call.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/document_survey.h"
#include "norvlumo/reader/naming/mf_brp_block.h"
#include "norvlumo/reader/product/assembly/product_loader.h"

namespace {

constexpr LoadOptionsStruct kEverything{.loadAnnotations = 1,
                                        .loadMaterials = 1,
                                        .loadSelectionSets = 1,
                                        .loadCgrAnnotations = 1,
                                        .loadCgr = 1,
                                        .loadGeometry = 1,
                                        .loadFeatures = 1};

// Tells whether a container that does not parse counts as damage (see ParseOtherContainer).
bool HasReader(std::string_view container) {
  return FindContainerSlot(container) || CKvProdApp::ReadsFeatureContainer(container);
}

bool HoldsSpecObjects(const ContainerEntry& container, const V5ContainerStruct& record) {
  // Asks for the first four bytes only, so that other containers are not read in full. A failed
  // read gives empty text, which matches no form.
  const auto head = ReadContainerData(container, record, 4).value_or(std::vector<std::uint8_t>{});
  const std::string_view form = norvlumo::TextOf(head);
  return form == "SPEC" || form == "OSMB" || form == "OSMX" || form == "OSMN";
}

// Why the probe names no kind of document.
std::string Refusal(std::string_view path, const DocumentProbe& probe) {
  if (probe.result == DocumentProbe::kNotOpened) return "the file cannot be opened";
  if (probe.result == DocumentProbe::kReleaseNotRead) {
    const norvlumo::Release release{probe.release};
    // What is neither too new nor unknown is reported as too old.
    return release == norvlumo::kTooNew           ? "the document's release is too new"
           : release == norvlumo::kUnknownRelease ? "the document's release is unknown"
                                                  : "the document's release is too old";
  }
  if (norvlumo::platform::FileSize(path) == 0u) return "the file is empty";
  return ReadContainerFileVersion(path) != 0 ? "the document is cut short, or its tables are damaged"
                                             : "the file is no V5 document";
}

}  // namespace

WholeDocument::WholeDocument(std::string_view path) : DocumentContents(CKvDocProp::Mode::kKeptLinks) {
  // Caught inside the constructor, since an exception that left it would destroy the members
  // already filled, and nothing loaded could be asked.
  try {
    ReaderCall::LetThrow([&] { Load(path); });
  } catch (const std::bad_alloc&) {
    Fail("the memory does not hold the document");
  } catch (const CKvException& failure) {
    NoteFailure(failure);
  }
}

// otherBlocks_ goes before the inherited record_ that its blocks were built with, as members are
// destroyed before the base class.
WholeDocument::~WholeDocument() = default;

void WholeDocument::Load(std::string_view path) {
  // Held until Load returns, and so during all the reads below.
  const auto keptOpen = OpenContainerFile(path, {}, record_);
  probe_ = ProbeDocument(record_);
  // Negative results are refusals; the others are the values of DocumentKind, which the cast below
  // relies on.
  if (probe_.result < 0) {
    Fail(Refusal(path, probe_));
    return CloseDocumentContainer(record_);
  }
  record_.kind = static_cast<DocumentKind>(probe_.result);
  record_.options = kEverything;
  if (record_.kind == DocumentKind::kCgr) {
    // It has no containers, and a flat one no streams either.
    CheckStreams();
    ReadCgrFile(norvlumo::Release{probe_.release}, probe_.byteOrder);
    // blocks_ stays empty here, so GetBlock answers null for every position.
    return AskCgr();
  }

  record_.drawing = record_.kind == DocumentKind::kDrawing;
  // For documents without the geometry, which tells it.
  record_.release = norvlumo::Release{probe_.release};
  const bool isRead = ReadV5Document(record_, *this, LoadMode::kFull);
  // Comes before the check of isRead: an unreadable stream is then named instead of the general
  // "tables are damaged", as the first failure stays.
  CheckStreams();
  if (!isRead) Fail("the tables are damaged");
  CollectBlocks();
  if (CKvCgr* cgr = GetCgr(); cgr != nullptr && isRead) cgr->CollectPartFaceTags();
  AskCgr();
}

void WholeDocument::CheckStreams() {
  // A negative size marks a stream that cannot be read. One is enough, since Fail would drop the
  // next.
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record_); ++stream) {
    if (GetContainerStreamSize(stream, record_) >= 0) continue;
    return Fail("the stream " + GetContainerStreamName(stream, record_) + " cannot be read");
  }
}

// Reads what is read on first use.
void WholeDocument::AskCgr() {
  CKvCgr* cgr = GetCgr();
  if (cgr == nullptr) return;
  const CKvCGRAnnotationSet* annotations = nullptr;
  cgr->GetAnnotationSet(annotations);
  cgr->GetBodyCount();
}

void WholeDocument::CollectBlocks() {
  const std::vector<ContainerEntry>& containers = record_.containers;
  // A slot holds one block, and a file may have several containers of a name.
  std::map<std::string_view, int> namesakes;
  for (const ContainerEntry& container : containers) ++namesakes[container.name];
  for (const ContainerEntry& container : containers) {
    const std::optional<ContainerSlot> slot = FindContainerSlot(container.name);
    // With containers named A, B, A, only B may take its block from the slot; each A is parsed on
    // its own. A slot without a block leads there, too.
    CKvSpecBlock* block = slot && namesakes[container.name] == 1 ? GetContainers().Get(*slot) : nullptr;
    // Each pass adds exactly one entry, null included, so blocks_.size() is the position of the
    // current container and both lists keep the same indices.
    blocks_.push_back(block != nullptr ? block : ParseOtherContainer(blocks_.size()));
  }
}

CKvSpecBlock* WholeDocument::ParseOtherContainer(std::size_t position) {
  const ContainerEntry& container = record_.containers[position];
  const auto bytes =
      HoldsSpecObjects(container, record_) ? ReadContainerData(container, record_) : std::nullopt;
  if (!bytes) return nullptr;
  // The block is owned through a pointer, so the address put into blocks_ stays valid while
  // otherBlocks_ grows.
  CKvSpecBlock& block = *otherBlocks_.emplace_back(std::make_unique<CKvSpecBlock>(record_, this, false));
  // Parsing may note a failure in this object. It is saved so that it can be taken back for a
  // container without a reader.
  const std::string failureBefore = failure_;
  const auto result = ParseContainer(container.name, *bytes, block, *this);
  // A container that has a reader keeps its block even after a failed parse, and the failure
  // stands.
  if (result == CKvSpecBlock::ParseResult::kParsed || HasReader(container.name)) return &block;
  failure_ = failureBefore;
  otherBlocks_.pop_back();
  unread_.insert(position);
  return nullptr;
}

void WholeDocument::NoteFailure(const CKvException& failure) {
  CKvException placed = failure;
  placed.AddPlace({.release = norvlumo::Release{probe_.release}});
  const std::string& container = placed.GetPlace().container;
  Fail((container.empty() ? "the document is damaged" : "the container " + container + " does not parse") +
       ": " + placed.Describe());
}

void WholeDocument::KeepPropertyStream(std::vector<std::uint8_t> bytes) {
  // Must look at the bytes before they are moved away. Damaged links are noted, but the stream is
  // kept all the same.
  if (!ReadDocumentLinks(bytes).complete) Fail("the links to other documents are damaged");
  DocumentContents::KeepPropertyStream(std::move(bytes));
}

void WholeDocument::Fail(std::string failure) {
  // An empty text means "whole" to IsWhole, so a failure must never be passed without words.
  if (failure_.empty()) failure_ = std::move(failure);
}

CKvSpecBlock* WholeDocument::GetBlock(std::size_t container) const {
  // The bound also serves positions past a load that ended early, when blocks_ is shorter than the
  // containers.
  return container < blocks_.size() ? blocks_[container] : nullptr;
}

CKvSpecBlock* WholeDocument::FindBlock(std::string_view name) const {
  const auto container = std::ranges::find(record_.containers, name, &ContainerEntry::name);
  // An unknown name gives the end position, for instance 5 of 5 containers, which GetBlock answers
  // with null.
  return GetBlock(static_cast<std::size_t>(container - record_.containers.begin()));
}

WholeDocument::NamingCounts WholeDocument::CountNamingRecords() const {
  return {GetMfBrpBlock().GetScopes().size(), GetMfBrpBlock().GetNodes().size()};
}
