// The reader's string: zero-terminated bytes with value semantics. The bytes are taken as they are; cases
// are those of the current locale. Accesses outside the text are reported on standard output and answered
// with a zero byte.
#pragma once

#include <cstddef>
#include <iosfwd>
#include <string>
#include <string_view>

#include "norvlumo/api/export.h"

class NORVLUMO_API CUtString {
public:
  CUtString() = default;
  // Null gives the empty string.
  CUtString(const char* text);
  // Ends at the first zero byte.
  explicit CUtString(std::string_view text);
  explicit CUtString(char character) : CUtString(character, 1) {}
  CUtString(char character, int count);
  CUtString(const char* format, int value);
  CUtString(const char* format, double value);
  explicit CUtString(const char16_t* text);

  // Null leaves the string as it is.
  CUtString& operator=(const char* text);
  void SetInt(int value);

  const char* GetText() const { return text_.c_str(); }
  std::size_t GetLength() const { return View().size(); }
  bool IsEmpty() const { return View().empty(); }
  bool IsAscii() const;
  CUtString Copy() const { return *this; }

  char& operator[](std::size_t index);
  char operator[](std::size_t index) const;
  char& operator()(std::size_t index);
  char operator()(std::size_t index) const;
  CUtString operator()(std::size_t position, std::size_t count) const;
  CUtString Left(std::size_t count) const;
  CUtString Right(std::size_t count) const;
  CUtString Mid(std::size_t position) const;
  CUtString Mid(std::size_t position, int count) const;

  // Mode 1 takes the bytes as stored, any other mode ignores the case. -1, 0 or 1; null comes before any
  // text.
  int Compare(const char* text, int mode = 1) const;
  int Compare(const CUtString& text, int mode = 1) const { return Compare(text.GetText(), mode); }
  // Positions, -1 when there is none.
  int Find(char character) const;
  int ReverseFind(char character) const;
  int Find(const char* text, std::size_t start = 0, int mode = 1) const;
  bool Contains(const char* text, int mode = 1) const;
  // The text after the first run of delimiters.
  CUtString SkipToken(const CUtString& delimiters) const;

  void Append(const char* text);
  void Append(const CUtString& text) { Append(text.GetText()); }
  void Append(char character, std::size_t count);
  CUtString& operator+=(const char* text) { return Append(text), *this; }
  CUtString& operator+=(const CUtString& text) { return Append(text), *this; }
  // A position past the end appends.
  void Replace(std::size_t position, std::size_t count, const char* text);
  void Replace(std::size_t position, std::size_t count, const CUtString& text) {
    Replace(position, count, text.GetText());
  }
  void Insert(std::size_t position, const char* text) { Replace(position, 0, text); }
  void Insert(std::size_t position, const CUtString& text) { Replace(position, 0, text); }
  void Remove(std::size_t position, std::size_t count) { Replace(position, count, nullptr); }
  void Truncate(std::size_t position);
  // Text that a replacement made takes part in the next match, unless the new text holds the old one.
  void ReplaceAll(const char* oldText, const char* newText);
  void Reverse();
  void ToLower();
  void ToUpper();
  // Spaces only.
  void TrimLeft();
  void TrimRight();
  void Trim();

  // True when the whole text is a number. An empty text leaves the value.
  bool ToDouble(double& value) const;
  bool ToInt(int& value) const;

  std::istream& ReadLine(std::istream& stream, char delimiter = '\n');
  friend NORVLUMO_API std::ostream& operator<<(std::ostream& stream, const CUtString& text);
  friend NORVLUMO_API std::istream& operator>>(std::istream& stream, CUtString& text);

private:
  // A zero byte written through operator[] ends the text.
  std::string_view View() const { return text_.c_str(); }

  std::string text_;
};

NORVLUMO_API CUtString operator+(const CUtString& left, const CUtString& right);
NORVLUMO_API CUtString operator+(const CUtString& left, const char* right);
NORVLUMO_API CUtString operator+(const char* left, const CUtString& right);

inline bool operator==(const CUtString& left, const CUtString& right) { return left.Compare(right) == 0; }
inline bool operator==(const CUtString& left, const char* right) { return left.Compare(right) == 0; }
inline auto operator<=>(const CUtString& left, const CUtString& right) { return left.Compare(right) <=> 0; }
inline auto operator<=>(const CUtString& left, const char* right) { return left.Compare(right) <=> 0; }
