#include "norvlumo/reader/core/container/linked_files.h"

#include <algorithm>
#include <filesystem>

#include "norvlumo/format/texts.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/search_paths.h"

using norvlumo::InSmallLetters;
using norvlumo::SmallLetter;

namespace {

constexpr std::string_view kSeparators = "\\/";
constexpr char kSeparator = static_cast<char>(std::filesystem::path::preferred_separator);

bool IsSeparator(char character) { return kSeparators.find(character) != std::string_view::npos; }

// Of a hyperlink: "https://…", "mailto:…". A single letter is a drive.
bool HasScheme(std::string_view name) {
  const std::size_t length = std::min(name.find(':'), name.size());
  return length > 1 && length < name.size() &&
         std::ranges::all_of(name.substr(0, length), [](char character) {
           const char small = SmallLetter(character);
           return (small >= 'a' && small <= 'z') || (small >= '0' && small <= '9') || small == '+' ||
                  small == '-' || small == '.';
         });
}

// How many characters of the beginnings agree, by letters or by both being separators, and where the last
// separator among them ends.
struct CommonHead {
  std::size_t length = 0;
  std::size_t afterSeparator = 0;
};
template <typename Left, typename Right>
CommonHead CompareHeads(Left left, Left leftEnd, Right right, Right rightEnd) {
  CommonHead head;
  for (; left != leftEnd && right != rightEnd; ++left, ++right, ++head.length) {
    const bool separates = IsSeparator(*left);
    if (separates != IsSeparator(*right) || (!separates && SmallLetter(*left) != SmallLetter(*right))) break;
    if (separates) head.afterSeparator = head.length + 1;
  }
  return head;
}

// Without the drive, for the same folders can lie on another. With the separator at the end, for "Pump" is no
// folder above "Pump2".
std::string_view FoldersOf(std::string_view path) {
  const std::size_t begin = path.find(':') == 1 ? 2 : 0;
  const std::size_t end = std::max(path.find_last_of(kSeparators) + 1, begin);
  return path.substr(begin, end - begin);
}

// Or on one share, which "\\host\share\..." names.
bool AreOnOneDrive(std::string_view left, std::string_view right) {
  const auto driveLength = [](std::string_view path) -> std::size_t {
    if (path.find_first_not_of(kSeparators) != 2) return path.find(':') == 1 ? 2 : 0;
    return path.find_first_of(kSeparators, path.find_first_of(kSeparators, 2) + 1) + 1;
  };
  return CompareHeads(left.begin(), left.end(), right.begin(), right.end()).length >=
         std::max(driveLength(left), driveLength(right));
}

// Neither from a root nor from a drive.
bool IsRelative(std::string_view name) {
  return !name.empty() && !IsSeparator(name.front()) && name.find(':') != 1;
}

bool IsExtension(std::string_view name, std::initializer_list<std::string_view> extensions) {
  const std::size_t dot = name.rfind('.');
  return dot != std::string_view::npos && std::ranges::any_of(extensions, [&](std::string_view extension) {
           return EqualIgnoringCase(name.substr(dot), extension);
         });
}

std::string Join(std::string_view folder, std::string_view name) {
  std::string path(folder);
  if (!path.empty() && !IsSeparator(path.back())) path += kSeparator;
  path += name;
  return path;
}

// Where a relative name leads from a folder, without "." and "..".
std::string Follow(std::string_view folder, std::string_view name) {
  const std::size_t nameStart = name.find_last_of(kSeparators) + 1;
  if (nameStart == 0) return Join(folder, name);
  std::string inner = Join(folder, name.substr(0, nameStart - 1));
  std::ranges::replace_if(inner, IsSeparator, kSeparator);
  return Join(norvlumo::platform::PlainFolderPath(inner), name.substr(nameStart));
}

// The candidate of each place in turn, until one is the linked document. Another one of its name is the
// answer only where no place has it: the first that was met.
class Search {
public:
  Search(std::string_view storedName, const std::optional<DocumPropStruct::Identifier>& identifier,
         bool takeAnyFile, FileFinder& finder)
      : identifier_(identifier),
        finder_(finder),
        isCheckable_(!takeAnyFile && (IsExtension(storedName, {".CATPart", ".CATProduct"}) ||
                                      (identifier && IsExtension(storedName, {".CATMaterial"})))) {
    file_.path = storedName;
  }

  // Whether the search is over.
  bool Try(const std::string& path) {
    const std::optional<std::string> found = finder_.Find(path);
    const bool isMatch = found && (!isCheckable_ || IsLinkedDocumentFile(*found, identifier_));
    if (isMatch || !file_.found) file_ = {found.value_or(path), found.has_value(), isMatch};
    return isMatch;
  }

  LinkedFile& File() { return file_; }

private:
  const std::optional<DocumPropStruct::Identifier>& identifier_;
  FileFinder& finder_;
  bool isCheckable_;
  LinkedFile file_;
};

LinkedFile FindFile(std::string_view storedName, const std::optional<DocumPropStruct::Identifier>& identifier,
                    const CKvDocPropStruct& search) {
  FileFinder ownFinder;
  Search files(storedName, identifier, search.takeAnyFile,
               search.finder != nullptr ? *search.finder : ownFinder);
  LinkedFile& file = files.File();
  const bool isDocument = IsExtension(storedName, {".CATPart", ".model", ".cgr", ".CATProduct", ".igs"});
  const std::size_t nameStart = storedName.find_last_of(kSeparators) + 1;
  const std::string_view name = storedName.substr(nameStart);
  const bool isOnlyAName = nameStart == 0 && !isDocument;  // it is looked for as it stands, and left alone

  // A relative name leads from the document, wherever the process stands.
  if (IsRelative(storedName) && !isOnlyAName && files.Try(Follow(search.folder, storedName))) return file;
  if (files.Try(std::string(storedName)) || name.empty() || isOnlyAName) return file;

  // Beside the document.
  if (files.Try(Join(search.folder, name))) return file;

  // Where it lies when both have moved together.
  const std::string folder = norvlumo::platform::PlainFolderPath(search.folder);
  const auto root = ReRootLinkPath(search.ownName, storedName, folder);
  if (root) {
    std::string moved = folder.substr(0, root->kept) + kSeparator + std::string(storedName.substr(root->cut));
    std::ranges::replace_if(moved, IsSeparator, kSeparator);
    if (files.Try(moved)) return file;
  }

  for (std::int32_t i = 0; i < GetSearchPathCount(); ++i) {
    if (files.Try(Join(GetSearchPath(i), name))) return file;
  }
  if (search.keepStoredName && !file.found) file.path = storedName;
  if (!root || AreOnOneDrive(storedName, search.ownName)) return file;

  // Another drive can lead to any folder above the document, up to the new root. Only a match counts there.
  const LinkedFile other = file;
  for (std::size_t end = folder.size(); end > root->kept;) {
    end = folder.find_last_of(kSeparators, end - 1);
    if (files.Try(Join(folder.substr(0, end + 1), name))) return file;
  }
  return other;
}

bool FindIdentifierInIndex(const V5ContainerStruct& record, const DocumPropStruct::Identifier& identifier) {
  for (std::size_t i = 0; i < record.indexEntries.size(); ++i) {
    if (record.indexEntries[i].type != IndexEntry::kContainerDescriptor) continue;
    for (const DirectoryItem& item : record.directoryEntries[i]) {
      if (item.type == DirectoryItem::kIdentifier && item.data.size() >= 16 &&
          std::equal(identifier.begin() + 1, identifier.end(), item.data.begin())) {
        return true;
      }
    }
  }
  return false;
}

}  // namespace

std::string_view FolderOf(std::string_view path) {
  const std::size_t separator = path.find_last_of(kSeparators);
  return path.substr(0, separator == std::string_view::npos ? 0 : std::max<std::size_t>(separator, 1));
}

LinkedFile ResolveLinkedDocumentPath(std::string_view storedName,
                                     const std::optional<DocumPropStruct::Identifier>& identifier,
                                     const CKvDocPropStruct& search) {
  if (HasScheme(storedName)) return {.path = std::string(storedName)};
  LinkedFile file = FindFile(storedName, identifier, search);
  std::ranges::replace(file.path, '/', kSeparator);
  return file;
}

std::optional<MovedRoot> ReRootLinkPath(std::string_view ownName, std::string_view storedName,
                                        std::string_view folder) {
  const std::string_view link = FoldersOf(storedName), own = FoldersOf(ownName);
  const CommonHead head = CompareHeads(link.begin(), link.end(), own.begin(), own.end());
  // The link lay beside the document or has no folder in common with it, or the document has not moved.
  if (head.afterSeparator == 0 || (head.length == link.size() && head.length == own.size())) {
    return std::nullopt;
  }
  const std::string_view ownFolder = FolderOf(ownName);
  const CommonHead tail = CompareHeads(ownFolder.rbegin(), ownFolder.rend(), folder.rbegin(), folder.rend());
  if (tail.length == ownFolder.size() && tail.length == folder.size()) return std::nullopt;

  MovedRoot root;
  root.cut = static_cast<std::size_t>(link.data() - storedName.data()) + head.afterSeparator;
  root.kept = folder.size() - tail.afterSeparator;
  if (tail.afterSeparator == 0) return root;

  // Folders below the new root may stand in the stored name already, in front of what is left of it.
  const std::string_view cutFolders = storedName.substr(0, root.cut - 1);
  const std::string_view moved = folder.substr(std::min(root.kept + 1, folder.size()));
  for (std::size_t end = 0; end < moved.size();) {
    end = std::min(moved.find_first_of(kSeparators, end + 1), moved.size());
    if (end >= cutFolders.size()) break;
    const std::string_view last = cutFolders.substr(cutFolders.size() - end);
    const std::string_view walked = moved.substr(0, end);
    const bool isSame =
        CompareHeads(last.begin(), last.end(), walked.begin(), walked.end()).length == walked.size();
    if (isSame && IsSeparator(cutFolders[cutFolders.size() - end - 1])) {
      root.kept += 1 + end;
      break;
    }
  }
  return root;
}

std::optional<std::string> FileFinder::Find(std::string_view path) {
  const Found found = LookFor(path);
  found_.try_emplace(std::string(path), found);
  return found.path.empty() ? std::nullopt : std::optional(found.path);
}

bool FileFinder::IsUpToDate() const {
  FileFinder now;  // the listings may be outdated, too
  return std::ranges::all_of(found_,
                             [&](const auto& entry) { return now.LookFor(entry.first) == entry.second; });
}

// Names come from documents: a device or a pipe must not pass for a file.
FileFinder::Found FileFinder::LookFor(std::string_view path) {
  namespace platform = norvlumo::platform;
  const auto regularFile = [](std::string spelled) {
    const platform::FileStatus file = platform::StatusOf(spelled);
    return file.kind == platform::FileKind::kRegular ? Found{std::move(spelled), file} : Found();
  };
  if (Found found = regularFile(std::string(path)); !found.path.empty()) return found;

  const std::size_t first = std::min(path.find_first_not_of(kSeparators), path.size());
  std::string found(first, kSeparator);
  // The name of a host is no folder that could be asked for.
  const bool hasHost = first == 2 && kSeparator == '\\';
  for (std::size_t begin = first; begin < path.size();) {
    const std::size_t end = std::min(path.find_first_of(kSeparators, begin), path.size());
    std::string_view name = path.substr(begin, end - begin);
    if (!(hasHost && begin == first) && !platform::FileExists(found + std::string(name))) {
      const Listing& listing = ListingOf(found);
      const auto entry = listing.find(InSmallLetters(name));
      if (entry == listing.end()) return {};
      name = entry->second;
    }
    found += name;
    if (end < path.size()) found += kSeparator;
    begin = end + 1;
  }
  return regularFile(std::move(found));
}

const FileFinder::Listing& FileFinder::ListingOf(const std::string& folder) {
  const std::string path = folder.empty() ? "." : folder;
  return norvlumo::MadeOnce(listings_, norvlumo::platform::FileIdentity(path), [&] {
    std::vector<std::string> names = norvlumo::platform::ListFolder(path);
    std::ranges::sort(names);
    Listing listing;
    for (const std::string& name : names) listing.try_emplace(InSmallLetters(name), name);
    return listing;
  });
}

bool IsLinkedDocumentFile(std::string_view path,
                          const std::optional<DocumPropStruct::Identifier>& identifier) {
  if (!identifier) return false;
  V5ContainerStruct record;
  const auto file = OpenContainerFile(path, {}, record);
  return file && ReadContainerFileVersion(*file) == 2 &&
         ReadFileHeaderAndDirectory(record) == DirectoryResult::kRead && FindHeaderStreams(record) &&
         ReadHeaderStreams(record) && FindIdentifierInIndex(record, *identifier);
}
