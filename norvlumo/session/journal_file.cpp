#include "norvlumo/session/journal_file.h"

#include <algorithm>

#include "norvlumo/api/session.h"
#include "norvlumo/session/document_files.h"

namespace norvlumo {
namespace {

void Write(std::FILE* file, std::string_view text) {
  if (file != nullptr) std::fwrite(text.data(), 1, text.size(), file);
}

}  // namespace

std::string JournalRootName(std::string_view namingPath) {
  const PathParts parts = DocumentFiles::SplitPath(namingPath);
  std::string name = parts.name;
  std::replace(name.begin(), name.end(), ' ', '_');
  const unsigned char first = name.empty() ? '\0' : static_cast<unsigned char>(name.front());
  const bool startsWithLetter = (first >= 'A' && first <= 'Z') || (first >= 'a' && first <= 'z');
  return (startsWithLetter ? "" : "_") + name + parts.extension;
}

bool JournalFile::Open(const std::string& path, std::string rootName) {
  Close();
  // The file last: without memory for its path, none is open.
  path_ = path;
  absolutePath_ = platform::AbsolutePath(path);
  rootName_ = std::move(rootName);
  file_ = platform::OpenUnbuffered(path, "wb+");
  if (!file_) return false;
  owner_ = {};
  Write(file_.get(), "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?>\n<" + rootName_ + "><NORVLUMOVersion>" +
                         CKvGetNORVLUMOVersion() + "</NORVLUMOVersion>");
  return true;
}

void JournalFile::WriteEntry(std::string_view type, int id, std::string_view first, std::string_view second) {
  const std::string number = std::to_string(++entries_);
  std::string entry = "<Entity" + number + " Type = \"";
  entry.append(type).append("\">\n<EID>").append(std::to_string(id)).append("</EID>\n");
  if (!first.empty()) entry.append(first).append("\n");
  entry.append(second).append(" \n</Entity").append(number).append(">");
  Write(file_.get(), entry);
}

std::FILE* JournalFile::CloudFile() {
  if (!cloudFileAsked_ && file_) {
    cloudFileAsked_ = true;
    cloudFile_ =
        platform::OpenUnbuffered(DocumentFiles::SplitPath(absolutePath_).WithExtension(".CLD"), "wb+");
    Write(cloudFile_.get(), "<cloudFile>");
  }
  return cloudFile_.get();
}

std::optional<std::string> JournalFile::WriteSideFile(std::string_view extension,
                                                      std::span<const std::uint8_t> bytes) const {
  if (!file_) return std::nullopt;
  const platform::FileHandle file =
      platform::OpenFile(DocumentFiles::SplitPath(absolutePath_).WithExtension(extension), "wb+");
  if (!file || std::fwrite(bytes.data(), 1, bytes.size(), file.get()) != bytes.size() ||
      std::fflush(file.get()) != 0) {
    return std::nullopt;
  }
  return DocumentFiles::SplitPath(path_).WithExtension(extension);
}

void JournalFile::Close() {
  if (!file_) return;
  if (owner_.IsRunning()) {
    std::fprintf(file_.get(), "</%s>", rootName_.c_str());  // without allocating: the destructor comes here
    Write(cloudFile_.get(), "</cloudFile>");
  }
  file_.reset();
  cloudFile_.reset();
  cloudFileAsked_ = false;
}

}  // namespace norvlumo
