/*
 * Gathers null-tolerant comparisons, checked copies, narrow and UTF-16 conversions and file calls.
 * The functions keep no state; most test their arguments first and report failure by a return
 * value, in the form of a code, a null or an empty optional. The UTF-8 checks and lengths are
 * built on the conversions and counts themselves, so a length exists only for a text that
 * converts.
 */
#include "norvlumo/reader/core/base/text_helpers.h"

#include <algorithm>
#include <cstring>

#include "norvlumo/format/texts.h"
#include "norvlumo/format/utf8.h"
#include "norvlumo/reader/core/base/missing_values.h"

namespace platform = norvlumo::platform;

const char* StrChrNullSafe(const char* text, char character) {
  // A search for the zero character finds the terminator, as strchr defines it.
  return text == nullptr ? nullptr : std::strchr(text, character);
}

std::int32_t StrCmpNullSafe(const char* left, const char* right) {
  if (left == nullptr || right == nullptr) return norvlumo::kNotFound;
  const int order = std::strcmp(left, right);
  // strcmp promises only a sign, so the result is reduced to -1, 0 or 1: an order of 5 gives 1 -
  // 0, one of -3 gives 0 - 1.
  return (order > 0) - (order < 0);
}

bool EqualIgnoringCase(std::string_view left, std::string_view right) {
  return std::ranges::equal(left, right, {}, norvlumo::SmallLetter, norvlumo::SmallLetter);
}

int BoundedCopy(void* destination, std::size_t capacity, const void* source, std::size_t sourceSize,
                std::size_t count) {
  if (destination == nullptr || count > sourceSize) return -1;
  // The code of the copy is not passed on, so 0 also covers a destination that was cleared because
  // it was too small.
  CopyBytesChecked(destination, capacity, source, count);
  return 0;
}

int CopyBytesChecked(void* destination, std::size_t capacity, const void* source, std::size_t count) {
  constexpr int kMissingArgument = 22;
  constexpr int kTooSmall = 34;
  // Copying nothing succeeds before the pointers are looked at, even when they are null.
  if (count == 0) return 0;
  if (destination == nullptr) return kMissingArgument;
  if (source != nullptr && capacity >= count) {
    std::memcpy(destination, source, count);
    return 0;
  }
  // The whole capacity is zeroed, not just count bytes: with a capacity of 4 and a count of 5,
  // four bytes are cleared and 34 is returned.
  std::memset(destination, 0, capacity);
  return source == nullptr ? kMissingArgument : kTooSmall;
}

std::size_t Utf16Length(const char16_t* text) {
  constexpr std::size_t kLongest = 40000;
  // The text must not be null. The loop tests the limit before it reads a unit, so a text without
  // a terminator is read for 40000 units at most.
  std::size_t length = 0;
  while (length < kLongest && text[length] != u'\0') ++length;
  return length;
}

std::string Utf16ToNarrowTruncated(std::u16string_view text) {
  // Without a zero unit, find returns npos and substr keeps the whole text.
  const std::u16string_view units = text.substr(0, text.find(u'\0'));
  std::string narrow(units.size(), '\0');
  std::transform(units.begin(), units.end(), narrow.begin(),
                 [](char16_t unit) { return static_cast<char>(unit); });
  return narrow;
}

std::string FoldUtf8ToLatin1(std::string_view text) {
  std::string folded;
  folded.reserve(text.size());
  for (std::size_t i = 0; i < text.size(); ++i) {
    const auto byte = static_cast<unsigned char>(text[i]);
    if (byte != 0xC2 && byte != 0xC3) {
      folded += text[i];
      continue;
    }
    // The increment consumes the follower together with its lead byte; 0 stands for a missing one.
    const int follower = ++i < text.size() ? static_cast<unsigned char>(text[i]) : 0;
    if (byte == 0xC3) {
      // 0xC3 0xA9 becomes 0xA9 + 0x40 = 0xE9, while after 0xC2 the follower is already the Latin-1
      // value.
      folded += static_cast<char>(follower + 0x40);
    } else if (follower != 0) {
      folded += static_cast<char>(follower);
    }
  }
  return folded;
}

std::int32_t Utf8Validate(const char* text) {
  const auto count = text == nullptr ? std::nullopt : norvlumo::CountUtf8Characters(text);
  return count ? static_cast<std::int32_t>(*count) : -1;
}

// The count must be above 0, so a text without characters does not pass, although Utf8Validate
// does not treat it as an error.
bool IsValidUtf8Text(const char* text) { return Utf8Validate(text) > 0; }

std::optional<std::u16string> Utf8ToUtf16(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  while (!text.empty()) {
    const auto character = norvlumo::TakeUtf8Character(text);
    // Each character must fit one unit. Utf8ToWide writes a surrogate pair in this case; here the
    // whole text is refused.
    if (!character || *character > 0xFFFF) return std::nullopt;
    units += static_cast<char16_t>(*character);
  }
  return units;
}

std::optional<std::string> Utf16ToUtf8(std::u16string_view text) { return norvlumo::Utf16ToStrictUtf8(text); }

std::int32_t Utf16ToUtf8Length(const char16_t* text) {
  // The length is found by a full conversion and leaves out the terminator.
  const auto utf8 = text == nullptr ? std::nullopt : Utf16ToUtf8(text);
  return utf8 ? static_cast<std::int32_t>(utf8->size()) : -1;
}

platform::FileHandle OpenFileShared(const char* path, const char* mode) {
  return path == nullptr || mode == nullptr ? nullptr : platform::OpenFile(path, mode);
}

int CheckFileAccess(const char* path, int mode) {
  // Other modes fail before the platform is asked, and a null path never reaches it.
  const bool isMode = mode == 0 || mode == 2 || mode == 4 || mode == 6;
  return path != nullptr && isMode && platform::HasFileAccess(path, mode) ? 0 : -1;
}

int RemoveDocumentFile(const char* path) { return path != nullptr && platform::RemoveFile(path) ? 0 : -1; }
