// The names of cells, each distinct one held once, so that names are equal when their ids are.
//
//   2(S(E,1A,3(E,F,1))(E,2B,0#3))
//
// After the "2" stands one group. "(E," is a cell: the feature that made it in hex, flags that tell it from
// the other cells of that feature, and the cells that it was made from. "(T," is a cell of sheet metal, told
// by flags and what it was made from alone. "(S" is a set of cells that have merged. "#3" repeats the group
// of the third opening parenthesis.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/reader/core/base/arena.h"
#include "norvlumo/reader/core/base/hash_index.h"
#include "norvlumo/reader/core/base/tag_index.h"

namespace norvlumo {

// Neither of these two is a group, nor matches one. A member that is nothing is left out; a group with a bad
// member is bad.
enum class NameId : std::int32_t { kBad = -2, kNothing = -1 };
constexpr bool IsGroup(NameId name) { return name > NameId::kNothing; }

// Groups that repeat each other double with each level. A longer text or list of codes is not generated.
inline constexpr std::uint64_t kLongestName = 1 << 20;

// How the flag bytes of a cell are written. They begin with a word, which is a mark when it stands alone and
// a count when as many words follow; any other flags are digits and dashes.
enum class Spelling {
  kName,        // as documents store it: ",*1A"  ",+1-2"  ",0-3"
  kStored,      // the same, to be printed with references
  kCompressed,  // to be printed so too; digits apart, and a mark of 0 written: ",0-,3"
  kPlain,       // only what plain identifiers keep, each number after a comma: ",1A"  ""  ",0,3"
};
std::string FlagText(std::span<const std::uint8_t> flags, Spelling spelling);

std::string HexText(std::uint32_t number);
// Takes the hex digits that a text begins with; 0 without any.
std::uint32_t TakeHex(std::string_view& text);

class NameTree {
public:
  // As nodes of the naming stream number them.
  enum Kind : std::uint8_t { kCell, kSet, kSheetMetalCell };

  struct Group {
    Kind kind = kCell;
    std::uint32_t feature = 0;  // of a cell
    std::string flags = {};
    std::vector<NameId> members = {};
    // A reference stands for the same node, not for an equal one. So the groups of names to be printed equal
    // no other.
    bool isOfOneNode = false;
  };
  // A group as the tree holds it, for as long as it lives.
  struct GroupView {
    Kind kind;
    std::uint32_t feature;
    std::string_view flags;
    std::span<const NameId> members;
  };

  NameId Add(Group group);
  // Bad for a text that is cut, holds another kind of group, or refers to a group that is not complete yet.
  NameId AddText(std::string_view text);

  const GroupView& operator[](NameId name) const { return EntryOf(name).group; }
  bool IsSet(NameId name) const { return IsGroup(name) && (*this)[name].kind == kSet; }

  // The whole name, with references or without. Empty for one that is bad or too long.
  std::string Text(NameId name, bool withReferences) const;
  // A group alone, with references, which count its own parenthesis as that number.
  std::optional<std::string> GroupText(NameId name, std::uint32_t number) const;
  // Of a name in the plain spelling: its features and numbers, depth first. Nothing when it is bad or too
  // long.
  std::optional<std::vector<std::int32_t>> Codes(NameId name) const;
  std::int32_t CountCodes(NameId name) const;

  // The rules by which a cell that has merged with others, or parted from them, is still the one named. Both
  // ask for a member of the longer name among the shorter one and its members. For the rule of colours the
  // longer name may also be a cell that was made from a set: it stands for one made from any of its members.
  bool MatchNameGroups(NameId a, NameId b) { return Match(a, b, false); }
  bool MatchPersistentNames(NameId a, NameId b) { return Match(a, b, true); }
  // In ascending order: the members of a set, or those cells made from the members of a set.
  std::span<const NameId> Alternatives(NameId name);

private:
  struct Entry {
    GroupView group;
    std::uint64_t length;     // of its text without references
    std::uint32_t codeCount;  // counted to just beyond the longest name
    // The first group that has this one as its youngest member. Most have no second, so that a name is
    // mostly found beside its member and not in a table of all.
    NameId firstUser = NameId::kNothing;
    bool holdsSet;
  };

  const Entry& EntryOf(NameId name) const { return *entries_[static_cast<std::size_t>(name)]; }
  NameId FindOrAppend(const GroupView& group);
  NameId Append(const GroupView& group);
  std::vector<NameId> ListAlternatives(const GroupView& group);
  bool Match(NameId a, NameId b, bool looksIntoCells);
  // Without a number there are no references.
  std::optional<std::string> Print(NameId name, std::optional<std::uint32_t> firstNumber) const;

  Arena memory_;
  std::vector<ArenaPtr<Entry>> entries_;
  HashIndex byContents_;  // all groups that are neither a first user nor of one node
  std::map<NameId, std::vector<NameId>> alternatives_;
};

// Finds, among many names, the few that can match one by either rule.
class NameIndex {
public:
  NameIndex() = default;
  NameIndex(std::span<const NameId> names, NameTree& tree);

  // Their positions, in ascending order.
  std::vector<std::uint32_t> FindRelated(NameId name, NameTree& tree) const;
  std::vector<std::uint32_t> FindEqual(NameId name) const;

private:
  TagIndex byName_;
  TagIndex byAlternative_;  // to names, which byName_ leads on from
};

}  // namespace norvlumo
