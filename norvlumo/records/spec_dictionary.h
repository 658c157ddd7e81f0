// A spec stream writes a text in full once and refers to it by a number afterwards. These tables hand out the
// numbers while records are filled.
#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace norvlumo {

// Text to number. A text keeps the number of its first registration, yet every registration uses one up.
class NumberTable {
public:
  explicit NumberTable(int first) : next_(first) {}

  void Add(std::string_view text) { Enter(text, next_++); }
  // -1 when absent.
  int Find(std::string_view text) const;
  // Empty when no text has the number.
  std::string_view TextOf(int number) const;
  std::size_t Count() const { return entries_.size(); }
  // Gives an entry another text, which keeps its own number when it is known already.
  void ReplaceKey(std::string_view oldText, std::string_view newText);

protected:
  void SkipNumber() { ++next_; }

private:
  struct Entry {
    std::string text;
    int number;
  };
  // A part has a name for each of its features. Looking one up in a flat table touches one place in memory,
  // so that large parts are built as fast as small ones.
  struct Slot {
    std::uint32_t hash = 0;
    std::uint32_t entry = 0;  // counted from 1; 0 in a free slot
  };

  void Enter(std::string_view text, int number);
  // The slot that holds the text, or the free one where it belongs.
  std::size_t SlotOf(std::string_view text, std::uint32_t hash) const;
  void DoubleSlots();

  std::deque<Entry> entries_;  // in ascending order of their numbers
  std::vector<Slot> slots_;    // none or a power of two, half of them free at least
  int next_;
};

// The names of a stream, also in the order of registration, in which the OSMX form writes them: position p
// holds number 52 + p. A text registered twice stands twice.
class NameTable : public NumberTable {
public:
  static constexpr int kFirst = 52;

  NameTable() : NumberTable(kFirst) {}

  void Add(std::string_view text);
  // The text takes a number, but is not found by it.
  void AddApart(std::string_view text);
  // The text's number, registered first when it is new.
  int Number(std::string_view text);
  // That of a constant, which is known again by its place in memory. -1 when absent.
  int FindConstant(std::string_view name);
  // For a name of a record: sets its index when it is known, else registers it and sets the text to spell.
  void Use(std::string_view name, std::uint32_t& index, std::string& text);
  void UseConstant(std::string_view name, std::uint32_t& index, std::string& text);
  const std::vector<std::string>& InOrder() const { return inOrder_; }

private:
  struct Constant {
    std::string_view name;
    int number = -1;
  };

  std::vector<std::string> inOrder_;
  std::vector<Constant> constants_;  // each at a place that follows from that in memory, or not at all
};

struct SpecDictionary {
  NameTable names;
  NumberTable types{1};
  NumberTable attributeKeys{1};
};

}  // namespace norvlumo
