// The XML journal of a document: one numbered entry for most interface calls. The file is
//
//   <?xml version="1.0" encoding="ISO-8859-1"?>
//   <root><NORVLUMOVersion>35.0.0 20220330</NORVLUMOVersion>entry entry ... </root>
//
// with nothing between the entries. Texts stand in it as the host gave them.
#pragma once

#include <cstdint>
#include <cstdio>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/platform/files.h"

namespace norvlumo {

// The name of a journal's root element: the file name of the path that the journal is named after.
std::string JournalRootName(std::string_view namingPath);

class JournalFile {
public:
  JournalFile() = default;
  ~JournalFile() { Close(); }
  JournalFile(const JournalFile&) = delete;
  JournalFile& operator=(const JournalFile&) = delete;

  // Creates the file and writes its head; false when it cannot be opened.
  bool Open(const std::string& path, std::string rootName);
  const std::string& Path() const { return path_; }
  void SetRootName(std::string name) { rootName_ = std::move(name); }

  void WriteEntry(std::string_view type, int id, std::string_view first, std::string_view second);

  // The side file with the points of clouds; opened when first asked for, null when it cannot be.
  std::FILE* CloudFile();

  // A file of bytes beside the journal, in the place of an earlier one: doc.PREVIEW beside doc.xml. Gives its
  // path; none when it could not be written.
  std::optional<std::string> WriteSideFile(std::string_view extension,
                                           std::span<const std::uint8_t> bytes) const;

  // Ends the root element, and that of the side file. A process that was forked meanwhile leaves both as they
  // are.
  void Close();

private:
  platform::FileHandle file_;
  platform::FileHandle cloudFile_;
  platform::OwnerProcess owner_;
  std::string path_;
  std::string absolutePath_;  // for the side files: hosts change their folder while documents are open
  std::string rootName_;
  unsigned entries_ = 0;  // goes on when another file is opened
  bool cloudFileAsked_ = false;
};

}  // namespace norvlumo
