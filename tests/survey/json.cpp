/*
 * Prints a JSON value as one line of text and reads values back out of it by key or kind. Print
 * visits the variant and picks the overload of Printed for the kind it holds; arrays and objects
 * call Print again for what they contain, so nesting is handled by recursion. Strings go through
 * CharacterLength one character at a time, so the output is valid UTF-8 whatever bytes came in.
 * The accessors answer a wrong kind with a shared empty value or 0 and do not throw.
 */
#include "tests/survey/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>

namespace norvlumo::testing {
namespace {

// Of the well-formed character that begins the text; 0 where there is none.
std::size_t CharacterLength(std::string_view text) {
  struct Form {
    unsigned char firstLead, lastLead, leastSecond, mostSecond;
    std::size_t length;
  };
  // The first row whose lead range fits decides, so the rows for a single lead must stand before
  // the wider row that contains it. 0xED also lies within 0xE1 to 0xEF; were that row first, the
  // stricter limit on its second byte would be lost.
  constexpr Form kForms[] = {{0xC2, 0xDF, 0x80, 0xBF, 2}, {0xE0, 0xE0, 0xA0, 0xBF, 3},
                             {0xED, 0xED, 0x80, 0x9F, 3}, {0xE1, 0xEF, 0x80, 0xBF, 3},
                             {0xF0, 0xF0, 0x90, 0xBF, 4}, {0xF4, 0xF4, 0x80, 0x8F, 4},
                             {0xF1, 0xF3, 0x80, 0xBF, 4}};
  // False beyond the end of the text, so a character cut short fails without a read past it. The
  // casts matter where char is signed, as bytes from 0x80 up would compare as negative.
  const auto within = [&](std::size_t i, unsigned char least, unsigned char most) {
    return i < text.size() && static_cast<unsigned char>(text[i]) >= least &&
           static_cast<unsigned char>(text[i]) <= most;
  };
  if (within(0, 0, 0x7F)) return 1;
  for (const Form& form : kForms) {
    if (!within(0, form.firstLead, form.lastLead)) continue;
    bool isWhole = within(1, form.leastSecond, form.mostSecond);
    for (std::size_t i = 2; i < form.length; ++i) isWhole &= within(i, 0x80, 0xBF);
    return isWhole ? form.length : 0;
  }
  return 0;
}

std::string Printed(std::monostate) { return "null"; }
std::string Printed(bool value) { return value ? "true" : "false"; }
std::string Printed(std::int64_t value) { return std::to_string(value); }

std::string Printed(double value) {
  // JSON has no notation for infinity or NaN.
  if (!std::isfinite(value)) return "null";
  char digits[32];
  // Without a precision, to_chars writes the shortest digits that read back as the same double, so
  // 0.1 stays 0.1.
  return {digits, std::to_chars(digits, std::end(digits), value).ptr};
}

std::string Printed(const std::string& value) {
  std::string printed = "\"";
  for (std::string_view text = value; !text.empty();) {
    const std::size_t length = CharacterLength(text);
    const char first = text.front();
    if (length == 0) {
      printed += "\xEF\xBF\xBD";
    } else if (length == 1 && first < ' ') {
      printed += {'\\', 'u', '0', '0', static_cast<char>('0' + first / 16), "0123456789abcdef"[first % 16]};
    } else {
      if (first == '"' || first == '\\') printed += '\\';
      printed += text.substr(0, length);
    }
    // A bad byte has length 0 but still takes one byte away, or the loop would not end. Each such
    // byte gets its own replacement, and the text after it is read afresh.
    text.remove_prefix(std::max<std::size_t>(length, 1));
  }
  return printed + '"';
}

std::string Printed(const Json::Array& elements) {
  std::string printed = "[";
  // The size is above 1 once an element follows the bracket, so the first gets no comma. No
  // element prints as nothing.
  for (const Json& element : elements) printed += (printed.size() > 1 ? ", " : "") + element.Print();
  return printed + ']';
}

std::string Printed(const Json::Object& members) {
  std::string printed = "{";
  for (const auto& [key, value] : members) {
    printed += (printed.size() > 1 ? ", " : "") + Printed(key) + ": " + value.Print();
  }
  return printed + '}';
}

}  // namespace

const Json& Json::operator[](std::string_view key) const {
  static const Json kNull;
  const auto* members = std::get_if<Object>(&value_);
  if (members == nullptr) return kNull;
  // A linear search that keeps the order of the members; of duplicate keys the first is found.
  const auto found = std::ranges::find(*members, key, &Object::value_type::first);
  return found == members->end() ? kNull : found->second;
}

const Json::Array& Json::Elements() const {
  static const Array kNone;
  const auto* elements = std::get_if<Array>(&value_);
  return elements == nullptr ? kNone : *elements;
}

// A real is not rounded and a bool is not converted: both give 0.
std::int64_t Json::Integer() const {
  const auto* value = std::get_if<std::int64_t>(&value_);
  return value == nullptr ? 0 : *value;
}

// Accepts integers as well, so 7 gives 7.0.
double Json::Real() const {
  const auto* value = std::get_if<double>(&value_);
  return value == nullptr ? static_cast<double>(Integer()) : *value;
}

// The view points into this value and is valid only while the value lives unchanged.
std::string_view Json::Text() const {
  const auto* text = std::get_if<std::string>(&value_);
  return text == nullptr ? std::string_view() : *text;
}

std::string Json::Print() const {
  return std::visit([](const auto& value) { return Printed(value); }, value_);
}

}  // namespace norvlumo::testing
