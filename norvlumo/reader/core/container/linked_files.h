// Finds the file of a linked document. Names are stored with the separators of the system that wrote them;
// the paths found have those of this one.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/reader/core/container/document_links.h"

// Where one search begins.
struct CKvDocPropStruct {
  std::string folder;           // where the document lies now
  std::string ownName;          // as the document itself was stored
  bool keepStoredName = false;  // in place of a path that does not exist
};

struct LinkedFile {
  std::string path;
  bool found = false;
  bool match = false;                     // it is the linked document, as far as that can be told
  std::optional<std::int32_t> cutLength;  // what was cut off the stored name; nothing when it was kept
};

LinkedFile ResolveLinkedDocumentPath(std::string_view storedName,
                                     const std::optional<DocumPropStruct::Identifier>& identifier,
                                     const CKvDocPropStruct& search);

// How a path changes when a document and those beside it have moved: so much is cut off the stored name, and
// put behind so much of the new folder.
struct MovedRoot {
  std::size_t cut = 0;
  std::size_t kept = 0;
};
std::optional<MovedRoot> ReRootLinkPath(std::string_view ownName, std::string_view storedName,
                                        std::string_view folder);

// Whether a file is the document that holds a container with the identifier. One of the first file version
// never is.
bool IsLinkedDocumentFile(std::string_view path,
                          const std::optional<DocumPropStruct::Identifier>& identifier);

// Up to the last separator, without it.
std::string_view FolderOf(std::string_view path);
