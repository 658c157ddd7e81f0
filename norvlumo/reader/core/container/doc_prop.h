// The document-property stream: the document itself and every document that it links to. Features name a
// linked document by a link id; the file is found where it was stored, beside the document, re-rooted when
// both have moved, or in the reader's search folders, and is accepted by the identifier that it carries.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/ut_string.h"
#include "norvlumo/reader/core/container/container_record.h"
#include "norvlumo/reader/core/container/document_links.h"
#include "norvlumo/reader/core/container/linked_files.h"

// Where the documents of an assembly are looked for.
struct LinkSearchContext {
  CUtString folder;
  FileFinder* finder = nullptr;
};

class NORVLUMO_API CKvDocProp : public CKvObject {
public:
  // Kept links are those of a document whose links are read as far as they go, and kept as they are stored.
  enum class Mode { kProperties, kKeptLinks };

  // The pieces of the stream. One after the other they are all of it.
  struct KeptLinks {
    std::vector<std::uint8_t> header;
    std::vector<std::vector<std::uint8_t>> records;  // that of the document itself first
    std::vector<std::uint8_t> idTable;               // with whatever follows the last whole record
  };

  CKvDocProp() = default;
  // Throws a CKvException for properties whose ids do not match their links.
  CKvDocProp(std::span<const std::uint8_t> stream, Mode mode);

  // These answer on a null object too.
  static const char* GetLinkName(const CKvDocProp* properties, std::int32_t id);  // id 0: the document's own
  static const DocumPropStruct::Identifier* GetLinkIdentifier(const CKvDocProp* properties, std::int32_t id);
  // The path is looked for once and kept. Null for an unknown id and a link without name.
  static const char* ResolveLinkPath(CKvDocProp* properties, std::int32_t id, bool& found, bool& match);
  // Of a link to any file, which is never opened: its path where one is there, else the name as it is stored.
  static const char* FindLinkPath(CKvDocProp* properties, std::int32_t id);
  // Of the name or path of a link: false for null, and for that of a link that stands for no file.
  static bool NamesFile(const char* name) {
    return name != nullptr && std::string_view(name) != "CATUnloadable";
  }
  // 1 the search context's folder, 0 the document's own, -1 after a stream that could not be read.
  static std::int32_t GetLinkSearchMode(const CKvDocProp* properties);
  // Including the document itself. Ids have gaps, so some lie beyond it, in real documents by up to 140.
  // GetLinkName gives null in a gap and for a link without a name: a search for all of them may never end.
  static std::int32_t GetRecordCount(const CKvDocProp* properties);

  void SetLinkSearchMode(std::int32_t mode) { searchMode_ = mode; }
  void SetContainerRecord(const V5ContainerStruct* record) { record_ = record; }
  void SetSearchContext(LinkSearchContext* context) { context_ = context; }
  // That of the assembly which a part belongs to, in place of its own.
  void SetFinder(FileFinder& finder) { finder_ = &finder; }
  // Of kept links: whether one is the catalogue of literals.
  bool HasLiteralCatalogue() const { return hasLiteralCatalogue_; }
  // Empty in the other mode, and when the header is cut.
  const KeptLinks& GetKeptLinks() const { return kept_; }

private:
  const DocumPropStruct* Resolve(std::int32_t id);
  CKvDocPropStruct BeginSearch();
  bool IsInAssembly() const { return searchMode_ == 1 && context_ != nullptr; }
  const DocumPropStruct* FindLink(std::int32_t id) const;

  std::map<std::int32_t, DocumPropStruct> links_;  // by id
  std::map<std::int32_t, std::string> filePaths_;  // of links to any file, by id
  std::string ownName_;
  KeptLinks kept_;
  const V5ContainerStruct* record_ = nullptr;
  LinkSearchContext* context_ = nullptr;
  FileFinder ownFinder_;
  FileFinder* finder_ = nullptr;
  std::int32_t recordCount_ = 0;
  std::int32_t searchMode_ = 1;
  bool hasLiteralCatalogue_ = false;
};
