#include "norvlumo/records/spec_dictionary.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace norvlumo {
namespace {

std::uint32_t HashOf(std::string_view text) {
  return static_cast<std::uint32_t>(std::hash<std::string_view>{}(text));
}

}  // namespace

int NumberTable::Find(std::string_view text) const {
  if (slots_.empty()) return -1;
  const Slot& slot = slots_[SlotOf(text, HashOf(text))];
  return slot.entry == 0 ? -1 : entries_[slot.entry - 1].number;
}

std::string_view NumberTable::TextOf(int number) const {
  const auto found = std::ranges::lower_bound(entries_, number, {}, &Entry::number);
  return found == entries_.end() || found->number != number ? std::string_view() : found->text;
}

void NumberTable::ReplaceKey(std::string_view oldText, std::string_view newText) {
  if (Find(oldText) < 0 || oldText == newText) return;
  const bool isKnown = Find(newText) >= 0;
  const std::deque<Entry> before = std::exchange(entries_, {});
  std::ranges::fill(slots_, Slot{});
  for (const auto& [text, number] : before) {
    if (text != oldText) {
      Enter(text, number);
    } else if (!isKnown) {
      Enter(newText, number);
    }
  }
}

void NumberTable::Enter(std::string_view text, int number) {
  if (2 * entries_.size() >= slots_.size()) DoubleSlots();
  const std::uint32_t hash = HashOf(text);
  Slot& slot = slots_[SlotOf(text, hash)];
  if (slot.entry != 0) return;
  entries_.push_back({std::string(text), number});
  slot = {hash, static_cast<std::uint32_t>(entries_.size())};
}

std::size_t NumberTable::SlotOf(std::string_view text, std::uint32_t hash) const {
  const std::size_t mask = slots_.size() - 1;
  for (std::size_t place = hash & mask;; place = (place + 1) & mask) {
    const Slot& slot = slots_[place];
    if (slot.entry == 0 || (slot.hash == hash && entries_[slot.entry - 1].text == text)) return place;
  }
}

void NumberTable::DoubleSlots() {
  const std::size_t size = std::max<std::size_t>(16, 2 * slots_.size());
  for (const Slot& slot : std::exchange(slots_, std::vector<Slot>(size))) {
    if (slot.entry != 0) slots_[SlotOf(entries_[slot.entry - 1].text, slot.hash)] = slot;
  }
}

void NameTable::Add(std::string_view text) {
  NumberTable::Add(text);
  inOrder_.emplace_back(text);
}

void NameTable::AddApart(std::string_view text) {
  SkipNumber();
  inOrder_.emplace_back(text);
}

int NameTable::Number(std::string_view text) {
  if (const int known = Find(text); known >= 0) return known;
  Add(text);
  return Find(text);
}

int NameTable::FindConstant(std::string_view name) {
  constexpr std::size_t kPlaces = 512;
  if (constants_.empty()) constants_.resize(kPlaces);
  const auto address = reinterpret_cast<std::uintptr_t>(name.data());
  Constant& constant = constants_[(address ^ address >> 9) % kPlaces];
  if (constant.name.data() == name.data() && constant.name.size() == name.size()) return constant.number;
  const int number = Find(name);
  if (number >= 0) constant = {name, number};
  return number;
}

void NameTable::UseConstant(std::string_view name, std::uint32_t& index, std::string& text) {
  if (const int known = FindConstant(name); known >= 0) {
    index = static_cast<std::uint32_t>(known);
  } else {
    Use(name, index, text);
  }
}

void NameTable::Use(std::string_view name, std::uint32_t& index, std::string& text) {
  if (const int known = Find(name); known >= 0) {
    index = static_cast<std::uint32_t>(known);
  } else {
    Add(name);
    text = name;
  }
}

}  // namespace norvlumo
