// The document-property stream: the document itself and every document that it links to. Features name a
// linked document by a link id; the file is found where it was stored, beside the document, re-rooted when
// both have moved, or in the reader's search folders, and is accepted by the identifier that it carries.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/reader/core/container_record.h"
#include "norvlumo/reader/core/kv_buffer.h"
#include "norvlumo/reader/core/kv_object.h"
#include "norvlumo/reader/core/ut_string.h"

// Where the documents of an assembly are looked for.
struct LinkSearchContext {
  CUtString folder;
  std::int32_t prefixLength = 0;
};

struct DocumentLink {
  // A kind byte and the 16-byte identifier of a container of the linked document.
  using Identifier = std::array<std::uint8_t, 17>;

  std::optional<Identifier> identifier;
  std::optional<std::string> name;
  std::string application;

  std::optional<std::string> resolvedPath;
  bool found = false;
  bool match = false;
  bool resolved = false;
};

class CKvDocProp : public CKvObject {
public:
  enum class Mode { kProperties, kKeptLinks };

  explicit CKvDocProp(Mode mode) : mode_(mode) {}
  // Throws a CKvException for a stream whose ids do not match its links.
  CKvDocProp(CKvBuffer& stream, Mode mode);

  // These answer on a null object too.
  static const char* GetLinkName(const CKvDocProp* properties, std::int32_t id);  // id 0: the document's own
  static const DocumentLink::Identifier* GetLinkRecord(const CKvDocProp* properties, std::int32_t id);
  static const char* ResolveLinkPath(CKvDocProp* properties, std::int32_t id, bool& found, bool& match);
  // 1 the search context's folder, 0 the document's own, -1 after a stream that could not be read.
  static std::int32_t GetLinkSearchMode(const CKvDocProp* properties);
  static std::int32_t GetRecordCount(const CKvDocProp* properties);

  void SetLinkSearchMode(std::int32_t mode) { searchMode_ = mode; }
  void SetContainerRecord(const V5ContainerStruct* record) { record_ = record; }
  void SetSearchContext(LinkSearchContext* context) { context_ = context; }
  bool HasLiteralCatalogue() const { return hasLiteralCatalogue_; }

private:
  std::vector<std::unique_ptr<DocumentLink>> links_;
  std::map<std::int32_t, DocumentLink*> linksById_;
  const V5ContainerStruct* record_ = nullptr;
  LinkSearchContext* context_ = nullptr;
  CUtString ownName_;
  std::int32_t recordCount_ = 0;
  std::int32_t searchMode_ = 1;
  Mode mode_;
  bool hasLiteralCatalogue_ = false;
};
