#include "norvlumo/session/spec_dictionary.h"

namespace norvlumo {

int NumberTable::Find(std::string_view text) const {
  const auto found = numbers_.find(text);
  return found == numbers_.end() ? -1 : found->second;
}

std::string_view NumberTable::TextOf(int number) const {
  for (const auto& [text, textNumber] : numbers_) {
    if (textNumber == number) return text;
  }
  return {};
}

void NumberTable::ReplaceKey(std::string_view oldText, std::string_view newText) {
  const auto found = numbers_.find(oldText);
  if (found == numbers_.end()) return;
  const int number = found->second;
  numbers_.erase(found);
  numbers_.emplace(newText, number);
}

void NameTable::Add(std::string_view text) {
  NumberTable::Add(text);
  inOrder_.emplace_back(text);
}

int NameTable::Number(std::string_view text) {
  if (Find(text) < 0) Add(text);
  return Find(text);
}

}  // namespace norvlumo
