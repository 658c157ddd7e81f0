/*
 * Holds the links of a document by id and answers for their names, identifiers and file paths. The
 * constructor has the stream parsed and pairs each id with the link at the same position. Names
 * and identifiers come straight from that table, while a path needs a file search set up by
 * BeginSearch. Both path queries keep their outcome, so the search mode, context, record and
 * finder must be set before the first path query for an id: a later change leaves a kept path as
 * it is.
 */
#include "norvlumo/reader/core/container/doc_prop.h"

#include <algorithm>
#include <utility>

#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/kv_exception.h"

namespace {

// Bounds 210, 400 and 520 in a stream of 600 bytes give a header of 210 bytes, records of 190 and
// 120, and a last piece of 80. One bound alone gives no records.
CKvDocProp::KeptLinks KeepLinks(std::span<const std::uint8_t> stream, std::span<const std::size_t> bounds) {
  if (bounds.empty()) return {};
  const auto piece = [&](std::size_t begin, std::size_t end) {
    return std::vector<std::uint8_t>(stream.data() + begin, stream.data() + end);
  };
  CKvDocProp::KeptLinks kept{piece(0, bounds.front()), {}, piece(bounds.back(), stream.size())};
  for (std::size_t i = 1; i < bounds.size(); ++i) kept.records.push_back(piece(bounds[i - 1], bounds[i]));
  return kept;
}

}  // namespace

CKvDocProp::CKvDocProp(std::span<const std::uint8_t> stream, Mode mode) {
  DocumentLinks read = ReadDocumentLinks(stream);
  if (read.own) {
    recordCount_ = static_cast<std::int32_t>(read.links.size()) + 1;
    ownName_ = read.own->name.value_or("");
  }
  if (mode == Mode::kKeptLinks) {
    kept_ = KeepLinks(stream, read.recordBounds);
    const auto isLiterals = [](const DocumPropStruct& link) {
      return link.application == "CATIA" && link.name == "Literals.feat";
    };
    hasLiteralCatalogue_ = (read.own && isLiterals(*read.own)) || std::ranges::any_of(read.links, isLiterals);
  } else if (!read.complete) {
    // The links read before the cut are dropped, while the own name and the record count stay.
    searchMode_ = -1;
    return;
  } else if (read.ids.empty() || read.ids.size() != read.links.size()) {
    throw CKvException("Error while reading Document Property");
  }
  // Only kept links can differ in number from their ids here, and the surplus of either is left
  // out. When an id comes twice, the later link replaces the earlier.
  for (std::size_t i = 0; i < std::min(read.ids.size(), read.links.size()); ++i) {
    links_.insert_or_assign(read.ids[i], std::move(read.links[i]));
  }
}

const DocumPropStruct* CKvDocProp::FindLink(std::int32_t id) const {
  const auto found = links_.find(id);
  return found == links_.end() ? nullptr : &found->second;
}

const char* CKvDocProp::GetLinkName(const CKvDocProp* properties, std::int32_t id) {
  if (properties == nullptr || id < 0) return nullptr;
  if (id == 0) return properties->ownName_.c_str();
  const DocumPropStruct* link = properties->FindLink(id);
  return link == nullptr || !link->name ? nullptr : link->name->c_str();
}

const DocumPropStruct::Identifier* CKvDocProp::GetLinkIdentifier(const CKvDocProp* properties,
                                                                 std::int32_t id) {
  const DocumPropStruct* link = properties == nullptr ? nullptr : properties->FindLink(id);
  return link == nullptr || !link->identifier ? nullptr : &*link->identifier;
}

CKvDocPropStruct CKvDocProp::BeginSearch() {
  CKvDocPropStruct search;
  search.ownName = ownName_;
  search.keepStoredName = searchMode_ == 0;
  search.finder = finder_ != nullptr ? finder_ : &ownFinder_;
  // An assembly's context overrides the finder chosen above, even one given by SetFinder.
  if (IsInAssembly()) {
    search.folder = context_->folder.GetText();
    search.finder = context_->finder;
  } else if (record_ != nullptr) {
    search.folder = FolderOf(record_->path);
  }
  return search;
}

const DocumPropStruct* CKvDocProp::Resolve(std::int32_t id) {
  if (!links_.contains(id)) return nullptr;
  DocumPropStruct& link = links_.at(id);
  // A link that the parser marked resolved, because its locator ended at the extension, skips the
  // search and has no path, so ResolveLinkPath gives null for it.
  if (!link.resolved) {
    if (!link.name) return nullptr;
    const LinkedFile file = ResolveLinkedDocumentPath(*link.name, link.identifier, BeginSearch());
    link.resolvedPath = file.path;
    link.found = file.found;
    link.match = file.match;
    link.resolved = true;
  }
  return &link;
}

const char* CKvDocProp::ResolveLinkPath(CKvDocProp* properties, std::int32_t id, bool& found, bool& match) {
  const DocumPropStruct* link = properties == nullptr ? nullptr : properties->Resolve(id);
  found = link != nullptr && link->found;
  match = link != nullptr && link->match;
  return link != nullptr && link->resolvedPath ? link->resolvedPath->c_str() : nullptr;
}

const char* CKvDocProp::FindLinkPath(CKvDocProp* properties, std::int32_t id) {
  const DocumPropStruct* link = properties == nullptr ? nullptr : properties->FindLink(id);
  if (link == nullptr || !link->name) return nullptr;
  // Kept apart from the path that Resolve stores, because this search sets takeAnyFile and passes
  // no identifier, so the two answers may differ.
  const std::string& path = norvlumo::MadeOnce(properties->filePaths_, id, [&] {
    CKvDocPropStruct search = properties->BeginSearch();
    search.takeAnyFile = true;
    LinkedFile file = ResolveLinkedDocumentPath(*link->name, {}, search);
    return file.found ? std::move(file.path) : *link->name;
  });
  return path.c_str();
}

std::int32_t CKvDocProp::GetLinkSearchMode(const CKvDocProp* properties) {
  return properties == nullptr ? -1 : properties->searchMode_;
}

std::int32_t CKvDocProp::GetRecordCount(const CKvDocProp* properties) {
  return properties == nullptr ? 0 : properties->recordCount_;
}
