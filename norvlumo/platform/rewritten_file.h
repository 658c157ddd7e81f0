// A file that gets a new content, whole or not at all. What it held stays until the new content is complete:
// that is written to a file beside it, which has its owner, group and permissions, and then takes its name.
// Where the folder or another program forbids this, the file itself is written over, once the new content is
// whole in a temporary file and the disk has room for it.
#pragma once

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "norvlumo/platform/file_writer.h"
#include "norvlumo/platform/files.h"

namespace norvlumo::platform {

class RewrittenFile {
public:
  RewrittenFile() = default;
  ~RewrittenFile() { Discard(); }
  RewrittenFile(const RewrittenFile&) = delete;
  RewrittenFile& operator=(const RewrittenFile&) = delete;

  // False when the file can neither be written nor made. One that is missing is made, and empty for now.
  bool Open(std::string_view path, std::string_view temporaryFolder);
  bool IsOpen() const { return file_ != nullptr; }
  // Absolute.
  const std::string& Path() const { return path_; }

  // Both write to the new content; false when it has no place, or the disk refuses the bytes.
  [[nodiscard]] bool Append(std::span<const std::uint8_t> bytes);
  [[nodiscard]] bool Patch(std::uint64_t offset, std::span<const std::uint8_t> bytes);

  // Ends the new content; false, and as after Discard, when bytes were lost. No full disk takes it away from
  // here on, and the old content is still there; where that will be written over, with zeros after it.
  [[nodiscard]] bool Finish();
  // The same, and puts the new content in place.
  [[nodiscard]] bool Commit();
  // Closes the file and removes what was written. It needs no memory.
  void Discard() noexcept;

private:
  // Where the new content goes: to a file beside this one or in the temporary folder, or to the file itself.
  enum class Progress { kNone, kUntouched, kBeside, kApart, kInPlace };

  // Where the new content is written to; null when there is no such place.
  std::FILE* Content();
  bool Begin();
  bool BeginInPlace();
  bool TakeOverSuccessor();
  bool TakeRoom();
  bool WriteOver();

  // Absolute, since hosts change their folder while documents are open; and no symbolic link.
  std::string path_;
  std::filesystem::path native_;
  std::string temporaryFolder_;
  bool existed_ = false;  // before Open
  Progress progress_ = Progress::kNone;
  FileHandle file_;
  TemporaryFile successor_;
  std::optional<std::uint64_t> oldSize_;  // once the file has taken room for the new content
  FileWriter writer_;
  OwnerProcess owner_;
};

}  // namespace norvlumo::platform
