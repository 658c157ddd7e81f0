// The texts of XML: settings, errors, characters and entities.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace norvlumo {

enum class XmlError : std::int32_t {
  kNone = 0,
  kMissingEndTag = 1,  // a warning
  kEmpty = 2,
  kMissingTagName = 4,
  kMissingEndTagName = 5,
  kUnmatchedEndTag = 7,
  kUnmatchedClearTag = 8,
  kUnexpectedToken = 9,
  kInvalidTag = 10,  // nested too deeply, or too many items
  kNoElements = 11,
  kFileNotFound = 12,
  kFirstTagNotFound = 13,
  kUnknownEntity = 14,
  kConversion = 15,
  kCannotOpen = 16,
  kCannotWrite = 17,
  kBase64Length = 18,
  kBase64Character = 19,
  kBase64Truncated = 20,
  kBase64BufferTooSmall = 21,
};
const char* GetErrorText(XmlError error);

struct KvXmlResult {
  XmlError error = XmlError::kNone;
  // From 1; 0 for an error without a place.
  std::int32_t line = 0;
  std::int32_t column = 0;
};

struct XmlOptions {
  bool guessesUnicode = true;   // files may be UTF-16
  bool isUtf8 = true;           // else a character is a byte
  bool dropsWhiteSpace = true;  // around texts; lets the writer indent
};
// Of the process, without a lock.
XmlOptions& CurrentXmlOptions();

struct XmlClearTag {
  std::string_view open;
  std::string_view close;
};
inline constexpr XmlClearTag kXmlClearTags[] = {{"<![CDATA[", "]]>"},
                                                {"<!DOCTYPE", ">"},
                                                {"<PRE>", "</PRE>"},
                                                {"<Script>", "</Script>"},
                                                {"<!--", "-->"}};
inline constexpr std::string_view kXmlWhiteSpace = " \t\n\r";
inline constexpr std::string_view kUtf8Signature = "\xEF\xBB\xBF";

// The bytes of the UTF-8 character that begins so.
constexpr std::size_t Utf8Length(char lead) {
  const auto byte = static_cast<std::uint8_t>(lead);
  return byte < 0xC2 || byte > 0xF4 ? 1 : byte < 0xE0 ? 2 : byte < 0xF0 ? 3 : 4;
}

bool StartsIgnoringCase(std::string_view text, std::string_view start);
// The five names of XML, and numbers, of which the low byte is kept. Nothing for any other entity.
std::optional<std::string> DecodeEntities(std::string_view text);
std::string EncodeEntities(std::string_view text);
// From the beginning of a file.
bool GuessUtf8(std::string_view text, bool honoursDeclaration);

}  // namespace norvlumo
