// Small routines over texts, bytes and files that the whole reader and the writer's session share.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/platform/files.h"

const char* StrChrNullSafe(const char* text, char character);
// By unsigned bytes: -1, 0 or 1; norvlumo::kNotFound when either text is null, so that null equals nothing.
std::int32_t StrCmpNullSafe(const char* left, const char* right);
inline bool EqualTexts(const char* left, const char* right) {
  // Most names that are compared differ at once.
  return left != nullptr && right != nullptr && *left == *right && std::strcmp(left, right) == 0;
}
// Folds the letters of ASCII only, as file names and formats need it.
bool EqualIgnoringCase(std::string_view left, std::string_view right);

// -1 when the destination is null or the source too short, else 0. A destination that is too small is
// cleared.
int BoundedCopy(void* destination, std::size_t capacity, const void* source, std::size_t sourceSize,
                std::size_t count);
// 0, or 22 for a missing argument and 34 for a destination that is too small, which is cleared.
int CopyBytesChecked(void* destination, std::size_t capacity, const void* source, std::size_t count);

// Units before the terminator, at most 40000.
std::size_t Utf16Length(const char16_t* text);
// The low byte of each unit up to a zero unit.
std::string Utf16ToNarrowTruncated(std::u16string_view text);
// Two-byte sequences of the Latin-1 range as single bytes; the other bytes stay.
std::string FoldUtf8ToLatin1(std::string_view text);
// The number of characters; -1 for null, for ill-formed text and for characters outside the basic plane.
std::int32_t Utf8Validate(const char* text);
bool IsValidUtf8Text(const char* text);
std::optional<std::u16string> Utf8ToUtf16(std::string_view text);
// Nothing for a text with surrogates or one of the units 0xFFFE and 0xFFFF.
std::optional<std::string> Utf16ToUtf8(std::u16string_view text);
// The bytes of that text; -1 for null and where there is none.
std::int32_t Utf16ToUtf8Length(const char16_t* text);

// Files by UTF-8 path, or by a path in the system's own narrow text.
norvlumo::platform::FileHandle OpenFileShared(const char* path, const char* mode);
// 0 when the file exists (mode 0) or can be read (4), written (2) or both (6), else -1.
int CheckFileAccess(const char* path, int mode);
int RemoveDocumentFile(const char* path);
