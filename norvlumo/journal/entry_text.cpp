/*
 * Gathers an entry's text in memory and hands it to a file only on Flush, formatting numbers with
 * to_chars so that the locale cannot change them.
 */
#include "norvlumo/journal/entry_text.h"

#include <charconv>
#include <limits>

namespace norvlumo {

void EntryText::Flush() {
  if (file_ == nullptr) return;
  std::fwrite(text_.data(), 1, text_.size(), file_);
  text_.clear();
}

void EntryText::Add(int value) {
  // An int can have one digit more than digits10, so 3 covers that digit, the sign and one spare:
  // 12 characters for 32 bits, where -2147483648 needs 11.
  char digits[std::numeric_limits<int>::digits10 + 3];
  text_.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
}

void EntryText::AddReal(double value, int decimals) {
  // Sign, all digits of the largest double, point, sixteen decimals.
  char digits[std::numeric_limits<double>::max_exponent10 + 20];
  text_.append(digits,
               std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, decimals).ptr);
}

std::string NameElement(const char* name) {
  return std::string("<EN>").append(name == nullptr ? "Default" : name).append("</EN>");
}

}  // namespace norvlumo
