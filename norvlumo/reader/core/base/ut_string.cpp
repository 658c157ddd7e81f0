/*
 * Implements a string whose content ends at the first zero byte of its buffer. Reading methods go
 * through View(), which finds that end anew each time, so a zero written through operator[]
 * shortens the text at once. Append, Insert and Remove all come down to Replace, which builds a
 * new buffer and swaps it in at the end; arguments may therefore point into the string itself.
 * Comparing and searching share one mode, where 1 means exact bytes and other values compare
 * lowered copies.
 */
#include "norvlumo/reader/core/base/ut_string.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cwchar>
#include <iomanip>
#include <istream>
#include <limits>
#include <ostream>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/ut_vector.h"

using norvlumo::PrintRangeMessage;

namespace {

constexpr int kExact = 1;

// The cast is needed because tolower is undefined for negative values other than EOF, and char may
// be signed.
char Lower(char character) { return static_cast<char>(std::tolower(static_cast<unsigned char>(character))); }
char Upper(char character) { return static_cast<char>(std::toupper(static_cast<unsigned char>(character))); }

std::string Lowered(std::string_view text) {
  std::string lowered(text);
  std::transform(lowered.begin(), lowered.end(), lowered.begin(), Lower);
  return lowered;
}

int ToPosition(std::size_t position) {
  return position == std::string_view::npos ? -1 : static_cast<int>(position);
}

// Prints twice: first without a buffer to learn the length, then for real. 42 with "%d" has length
// 2 and gets 3 bytes, the last for the terminator, which pop_back drops. The format must suit the
// type of the value. An error or an empty result gives an empty string.
template <typename Value>
std::string Format(const char* format, Value value) {
  const int length = std::snprintf(nullptr, 0, format, value);
  if (length <= 0) return {};
  std::string text(static_cast<std::size_t>(length) + 1, '\0');
  std::snprintf(text.data(), text.size(), format, value);
  text.pop_back();
  return text;
}

// What an access outside a text reaches.
char& SpareCharacter() {
  // The storage outlives the call, so the returned reference stays valid, and threads do not share
  // it. It is zeroed at each call, so a stray write is not seen by the next stray access.
  thread_local char spare;
  return spare = '\0';
}

}  // namespace

CUtString::CUtString(const char* text) : text_(text == nullptr ? "" : text) {}
CUtString::CUtString(std::string_view text) : text_(text.substr(0, text.find('\0'))) {}
CUtString::CUtString(char character, int count)
    : text_(static_cast<std::size_t>(std::max(count, 0)), character) {}
CUtString::CUtString(const char* format, int value) : text_(Format(format, value)) {}
CUtString::CUtString(const char* format, double value) : text_(Format(format, value)) {}

// Converts by the multibyte encoding of the current C locale; characters that it lacks become
// question marks.
CUtString::CUtString(const char16_t* text) {
  if (text == nullptr) return;
  std::mbstate_t state{};
  std::array<char, MB_LEN_MAX> bytes;
  for (; *text != u'\0'; ++text) {
    wchar_t character = *text;
    // Where a wchar_t has 32 bits, a pair is one character. A first half always takes the next unit along.
    if constexpr (sizeof(wchar_t) > sizeof(char16_t)) {
      if ((*text & 0xFC00) == 0xD800) {
        // A first half at the very end is dropped and ends the conversion.
        if (*++text == u'\0') return;
        // 0xD83D 0xDE00 gives 0x10000 + (0x3D << 10) + 0x200 = 0x1F600.
        if ((*text & 0xFC00) == 0xDC00) character = 0x10000 + ((character & 0x3FF) << 10) + (*text & 0x3FF);
      }
    }
    const std::size_t count = std::wcrtomb(bytes.data(), character, &state);
    if (count == static_cast<std::size_t>(-1)) {
      // After a failure the conversion state is unspecified, so it starts afresh for the next
      // character.
      state = {};
      text_ += '?';
    } else {
      text_.append(bytes.data(), count);
    }
  }
}

CUtString& CUtString::operator=(const char* text) {
  if (text != nullptr) text_ = std::string(text);  // the text may be a part of this string
  return *this;
}

void CUtString::SetInt(int value) { text_ = std::to_string(value); }

bool CUtString::IsAscii() const {
  return std::all_of(View().begin(), View().end(),
                     [](char c) { return static_cast<unsigned char>(c) < 0x80; });
}

char& CUtString::operator[](std::size_t index) {
  // The limit is the visible length, so neither the terminator nor bytes behind an embedded zero
  // can be reached.
  if (index < GetLength()) return text_[index];
  PrintRangeMessage("Out of range in CUtString::operator[]");
  return SpareCharacter();
}

char CUtString::operator[](std::size_t index) const {
  if (index < GetLength()) return text_[index];
  PrintRangeMessage("Out of range in CUtString::operator[] const");
  return '\0';
}

char& CUtString::operator()(std::size_t index) {
  if (index < GetLength()) return text_[index];
  PrintRangeMessage("Out of range in CUtString::operator()");
  return SpareCharacter();
}

char CUtString::operator()(std::size_t index) const {
  if (index < GetLength()) return text_[index];
  PrintRangeMessage("Out of range in CUtString::operator() const");
  return '\0';
}

CUtString CUtString::operator()(std::size_t position, std::size_t count) const {
  // A count that runs past the end is cut by substr. Mid gives the same part but stays silent
  // about a bad position.
  if (position < GetLength()) return CUtString(View().substr(position, count));
  PrintRangeMessage("Out of range in CUtString::operater()(size_t, size_t)");
  return {};
}

CUtString CUtString::Left(std::size_t count) const { return CUtString(View().substr(0, count)); }

CUtString CUtString::Right(std::size_t count) const {
  const std::string_view text = View();
  // A count above the length is cut to it, so Right(5) of "abc" is the whole text rather than an
  // underflowing position.
  return CUtString(text.substr(text.size() - std::min(count, text.size())));
}

CUtString CUtString::Mid(std::size_t position) const {
  return position < GetLength() ? CUtString(View().substr(position)) : CUtString();
}

CUtString CUtString::Mid(std::size_t position, int count) const {
  // The negative count is caught before the cast, which would turn it into "the whole rest".
  if (position >= GetLength() || count < 0) return {};
  return CUtString(View().substr(position, static_cast<std::size_t>(count)));
}

int CUtString::Compare(const char* text, int mode) const {
  if (text == nullptr) return 1;
  // The mode can change the order: "B" comes before "a" by bytes (66 and 97) but after it when
  // both are lowered.
  const int order = mode == kExact ? View().compare(text) : Lowered(View()).compare(Lowered(text));
  return (order > 0) - (order < 0);
}

int CUtString::Find(char character) const { return ToPosition(View().find(character)); }
int CUtString::ReverseFind(char character) const { return ToPosition(View().rfind(character)); }

int CUtString::Find(const char* text, std::size_t start, int mode) const {
  // No start is valid in an empty string, so even an empty text is not found there.
  if (text == nullptr || start >= GetLength()) return -1;
  return ToPosition(mode == kExact ? View().find(text, start) : Lowered(View()).find(Lowered(text), start));
}

bool CUtString::Contains(const char* text, int mode) const {
  // The empty text is contained in every string, which Find alone would deny for an empty one.
  return text != nullptr && (*text == '\0' || Find(text, 0, mode) >= 0);
}

CUtString CUtString::SkipToken(const CUtString& delimiters) const {
  const std::string_view text = View();
  const std::size_t delimiter = text.find_first_of(delimiters.View());
  if (delimiter == std::string_view::npos) return {};
  // For "a,;b" and the delimiters ",;" the first delimiter is at 1 and the next other character at
  // 3, which leaves "b". Leading delimiters form the first run themselves.
  const std::size_t next = text.find_first_not_of(delimiters.View(), delimiter);
  return next == std::string_view::npos ? CUtString() : CUtString(text.substr(next));
}

void CUtString::Append(const char* text) { Replace(GetLength(), 0, text); }
void CUtString::Append(char character, std::size_t count) { Append(std::string(count, character).c_str()); }

void CUtString::Replace(std::size_t position, std::size_t count, const char* text) {
  const std::string_view old = View();
  position = std::min(position, old.size());
  std::string replaced(old.substr(0, position));
  if (text != nullptr) replaced += text;
  // The count is limited by what is left, not by adding it to the position, which could overflow.
  // With "abcdef", position 2 and count 10, four bytes go and nothing follows the new text.
  replaced += old.substr(position + std::min(count, old.size() - position));
  text_ = std::move(replaced);
}

void CUtString::Truncate(std::size_t position) {
  // Only shortens; a position at or past the end changes nothing.
  if (position < GetLength()) text_.resize(position);
}

void CUtString::ReplaceAll(const char* oldText, const char* newText) {
  const std::string old = oldText == nullptr ? "" : oldText;
  const std::string_view replacement = norvlumo::TextOrEmpty(newText);
  if (old.empty()) return;
  // A replacement that grows the text could feed itself for ever.
  const bool rescans = replacement.find(old) == std::string_view::npos;
  // A growing replacement is limited to as many rounds as the text had bytes at the start. One of
  // equal or smaller size ends by itself and needs no limit.
  std::size_t left = replacement.size() > old.size() ? GetLength() : std::numeric_limits<std::size_t>::max();
  std::string text(View());
  for (std::size_t found = text.find(old); found != std::string::npos && left > 0; --left) {
    text.replace(found, old.size(), replacement);
    // Replacing "ab" by "b" in "aab" first gives "ab" and, searched again from the front, "b".
    // When the new text holds the old one, the search goes on behind it: "a" by "aa" turns "aa"
    // into "aaaa".
    found = text.find(old, rescans ? 0 : found + replacement.size());
  }
  text_ = std::move(text);
}

void CUtString::Reverse() {
  Truncate(GetLength());
  std::reverse(text_.begin(), text_.end());
}
void CUtString::ToLower() { std::transform(text_.begin(), text_.end(), text_.begin(), Lower); }
void CUtString::ToUpper() { std::transform(text_.begin(), text_.end(), text_.begin(), Upper); }

// With spaces only, the search gives npos, and the minimum makes that the full length, so
// everything goes.
void CUtString::TrimLeft() { Remove(0, std::min(View().find_first_not_of(' '), GetLength())); }
// With spaces only, npos + 1 wraps to 0 and the text is emptied.
void CUtString::TrimRight() { Truncate(View().find_last_not_of(' ') + 1); }
void CUtString::Trim() {
  TrimLeft();
  TrimRight();
}

bool CUtString::ToDouble(double& value) const {
  if (IsEmpty()) return false;
  char* end = nullptr;
  // The value is written even when the result is false: "1.5x" stores 1.5 but stops at the x.
  // Leading white space is accepted, trailing is not. The decimal point is that of the locale.
  value = std::strtod(GetText(), &end);
  return *end == '\0';
}

bool CUtString::ToInt(int& value) const {
  if (IsEmpty()) return false;
  char* end = nullptr;
  // Numbers too large for an int are clamped and still succeed: "3000000000" gives 2147483647
  // where int has 32 bits.
  value = static_cast<int>(std::clamp<long long>(std::strtoll(GetText(), &end, 10), INT_MIN, INT_MAX));
  return *end == '\0';
}

std::istream& CUtString::ReadLine(std::istream& stream, char delimiter) {
  std::array<char, 1999> line{};
  // Stores at most 1998 characters. A longer line sets the failbit and leaves its rest in the
  // stream, so further reads fail until the caller clears the state. The delimiter is taken but
  // not stored.
  stream.getline(line.data(), line.size(), delimiter);
  text_ = line.data();
  return stream;
}

std::ostream& operator<<(std::ostream& stream, const CUtString& text) { return stream << text.GetText(); }

std::istream& operator>>(std::istream& stream, CUtString& text) {
  constexpr int kLongestWord = 1999;
  std::string word;
  // The width caps the word; the rest of a longer one stays for the next read. If nothing can be
  // read, the text becomes empty.
  stream >> std::setw(kLongestWord) >> word;
  text = word.c_str();
  return stream;
}

CUtString operator+(const CUtString& left, const CUtString& right) { return left + right.GetText(); }

CUtString operator+(const CUtString& left, const char* right) {
  CUtString sum(left);
  // A null right side adds nothing, as Replace skips it.
  sum.Append(right);
  return sum;
}

CUtString operator+(const char* left, const CUtString& right) { return CUtString(left) + right.GetText(); }
