/*
 * Translates character entities to characters and back, guesses whether the beginning of a file is
 * UTF-8, and gives the texts of errors and the options of the process. Decoding and encoding share
 * one table of the named entities. The helpers that take a text by reference consume it from the
 * front when they succeed and leave it as it was when they fail, so a caller can go on where a
 * helper stopped.
 */
#include "norvlumo/reader/cgr/xml/xml_text.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

#include "norvlumo/platform/code_pages.h"
#include "norvlumo/reader/core/base/text_helpers.h"

namespace norvlumo {
namespace {

struct Entity {
  std::string_view text;
  char character;
};
constexpr Entity kEntities[] = {
    {"&amp;", '&'}, {"&lt;", '<'}, {"&gt;", '>'}, {"&quot;", '"'}, {"&apos;", '\''}};

// The number of an XmlError is the index here, so the order must stay. Entries 3 and 6 have no
// enumerator but hold the places of those after them.
constexpr const char* kErrorTexts[] = {
    "No error",
    "Warning: Unmatched end tag",
    "Error: No XML data",
    "Error: First token not start tag",
    "Error: Missing start tag name",
    "Error: Missing end tag name",
    "Error: Unmatched quote",
    "Error: Unmatched end tag",
    "Error: Unmatched clear tag end",
    "Error: Unexpected token found",
    "Error: Invalid tag found",
    "Error: No elements found",
    "Error: File not found",
    "Error: First Tag not found",
    "Error: Unknown character entity",
    "Error: unable to convert between UNICODE and MultiByte chars",
    "Error: unable to open file for writing",
    "Error: cannot write into file",
    "Warning: Base64-string length is not a multiple of 4",
    "Error: Base64-string contains an illegal character",
    "Warning: Base64-string is truncated",
    "Error: Base64 decode output buffer is too small",
};

// Takes the entity that the text begins with off it.
std::optional<char> TakeEntity(std::string_view& text) {
  for (const Entity& entity : kEntities) {
    if (!StartsIgnoringCase(text, entity.text)) continue;
    text.remove_prefix(entity.text.size());
    return entity.character;
  }
  // A numeric entity must have its semicolon somewhere in the rest of the text; without one
  // nothing is taken.
  const std::size_t end = text.starts_with("&#") ? text.find(';') : std::string_view::npos;
  if (end == std::string_view::npos) return std::nullopt;
  const bool isHex = StartsIgnoringCase(text, "&#x");
  const int base = isHex ? 16 : 10;
  std::uint8_t value = 0;
  for (const char& character : text.substr(0, end).substr(isHex ? 3 : 2)) {
    int digit = 0;
    // Parsing one character at a time refuses signs and digits outside the base, which ends the
    // whole decoding.
    if (std::from_chars(&character, &character + 1, digit, base).ec != std::errc()) return std::nullopt;
    // The cast wraps at each step: "&#300;" goes 3, 30, 300 - 256 = 44 and yields a comma.
    value = static_cast<std::uint8_t>(value * base + digit);
  }
  text.remove_prefix(end + 1);
  return static_cast<char>(value);
}

// A character that the end cuts is no fault.
bool HasUtf8Structure(std::string_view text) {
  // Bytes that cannot lead a character have length 1, so the walk moves on in any case. A byte E4
  // before a plain letter fails, as it asks for two continuation bytes.
  for (std::size_t i = 0; i < text.size(); i += Utf8Length(text[i])) {
    const std::string_view rest = text.substr(i + 1, Utf8Length(text[i]) - 1);
    if (!std::ranges::all_of(rest, [](char byte) { return (byte & 0xC0) == 0x80; })) return false;
  }
  return true;
}

// Takes white space and one of the characters off the text.
bool TakeOneOf(std::string_view& text, std::string_view characters) {
  const std::size_t next = text.find_first_not_of(kXmlWhiteSpace);
  if (next == std::string_view::npos || characters.find(text[next]) == std::string_view::npos) return false;
  text.remove_prefix(next + 1);
  return true;
}

}  // namespace

const char* GetErrorText(XmlError error) {
  // A negative code becomes a huge index here, so the one comparison below catches both ends.
  const auto code = static_cast<std::size_t>(error);
  return code < std::size(kErrorTexts) ? kErrorTexts[code] : "Unknown";
}

XmlOptions& CurrentXmlOptions() {
  static XmlOptions options;
  return options;
}

bool StartsIgnoringCase(std::string_view text, std::string_view start) {
  return EqualIgnoringCase(text.substr(0, start.size()), start);
}

std::optional<std::string> DecodeEntities(std::string_view text) {
  std::string decoded;
  for (std::size_t start; (start = text.find('&')) != std::string_view::npos;) {
    decoded += text.substr(0, start);
    text.remove_prefix(start);
    // What was decoded is not looked at again: "&amp;lt;" becomes "&lt;" and not "<".
    const std::optional<char> character = TakeEntity(text);
    if (!character) return std::nullopt;
    decoded += *character;
  }
  decoded += text;
  return decoded;
}

std::string EncodeEntities(std::string_view text) {
  std::string encoded;
  for (const char character : text) {
    // Where char is signed, the bytes of a UTF-8 character are negative and would pass for control
    // characters below.
    const auto byte = static_cast<std::uint8_t>(character);
    if (const Entity* entity = std::ranges::find(kEntities, character, &Entity::character);
        entity != std::end(kEntities)) {
      encoded += entity->text;
    } else if (byte < ' ' && character != '\t') {
      // The longest is "&#x1F;", six characters and the terminator. A line feed becomes "&#xA;",
      // while a tab stays as it is.
      char number[8];
      std::snprintf(number, sizeof number, "&#x%X;", unsigned{byte});
      encoded += number;
    } else {
      encoded += character;
    }
  }
  return encoded;
}

bool GuessUtf8(std::string_view text, bool honoursDeclaration) {
  constexpr std::string_view kEncoding = "encoding";
  if (text.size() < 25 || platform::LooksLikeUtf16(text)) return false;
  // The signature decides before the structure is looked at, but not for a text under 25 bytes.
  if (text.starts_with(kUtf8Signature)) return true;
  if (!HasUtf8Structure(text)) return false;
  const std::size_t name = text.substr(0, 200).find(kEncoding);
  if (!honoursDeclaration || name == std::string_view::npos) return true;
  text.remove_prefix(name + kEncoding.size());
  // A declaration without the equals sign or the quote says nothing, so the structure has the last
  // word. With encoding="ISO-8859-1" both are taken, and the name left at the front makes the
  // answer false.
  if (!TakeOneOf(text, "=") || !TakeOneOf(text, "\"'")) return true;
  return StartsIgnoringCase(text, "utf-8") || StartsIgnoringCase(text, "utf8");
}

}  // namespace norvlumo
