// Finds the file of a linked document. Names are stored with the separators of the system that wrote them;
// the paths found have those of this one.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/platform/file_status.h"
#include "norvlumo/reader/core/container/document_links.h"

// Finds regular files by paths that may differ from theirs in separators and in the case of ASCII letters, as
// they do when a document comes from another system. It lists a folder once.
class FileFinder {
public:
  // The path as this system spells it. The exact name of a component goes first.
  std::optional<std::string> Find(std::string_view path);
  // Whether each path leads to the same unchanged file as when it was first looked for, or still to none.
  bool IsUpToDate() const;

private:
  struct Found {
    std::string path;
    norvlumo::platform::FileStatus file;  // regular, or nothing

    friend bool operator==(const Found&, const Found&) = default;
  };
  Found LookFor(std::string_view path);

  using Listing = std::map<std::string, std::string>;  // names by their lower case
  const Listing& ListingOf(const std::string& folder);

  std::map<std::string, Listing> listings_;  // by the identity of the folder
  std::map<std::string, Found> found_;       // by the path that was looked for
};

// Where one search begins.
struct CKvDocPropStruct {
  std::string folder;            // where the document lies now
  std::string ownName;           // as the document itself was stored
  bool keepStoredName = false;   // in place of a path that does not exist
  bool takeAnyFile = false;      // of the name, whatever it holds; it is not opened
  FileFinder* finder = nullptr;  // to share its listings between searches
};

struct LinkedFile {
  std::string path;
  bool found = false;
  bool match = false;  // it is the linked document, as far as that can be told
};

// A relative name leads from the document's folder. One with a scheme stays as it is: it is no file.
LinkedFile ResolveLinkedDocumentPath(std::string_view storedName,
                                     const std::optional<DocumPropStruct::Identifier>& identifier,
                                     const CKvDocPropStruct& search);

// How a path changes when a document and those beside it have moved: so much is cut off the stored name, and
// put after so much of the new folder. Nothing where both lay in one folder or had none in common, and where
// the document has not moved.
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

// Up to the last separator, without it unless it is the root.
std::string_view FolderOf(std::string_view path);
