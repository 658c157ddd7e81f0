/*
 * Builds names from their innermost groups outwards, as entries in an arena that refer to their
 * members by id, and reads and prints them as text. Add looks for an equal group before it appends
 * one, except for groups of one node. Members are in the tree before the groups that use them, so
 * a group's id is higher than those of its members. Lengths and code counts are summed on
 * appending, which lets Print and Codes refuse a name before spelling it out. Match and NameIndex
 * build on Alternatives, which lists once what a name that holds a set may stand for.
 */
#include "norvlumo/reader/naming/names/name_tree.h"

#include <algorithm>
#include <charconv>
#include <unordered_map>

#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/first_use.h"

namespace norvlumo {
namespace {

constexpr std::string_view kHeads[] = {"(E,", "(S", "(T"};  // by kind

// The cap is half the range, so that two capped values can be added without wrapping.
std::uint64_t SaturatedSum(std::uint64_t a, std::uint64_t b) { return std::min(a + b, UINT64_MAX / 2); }

std::string HeadOf(const NameTree::GroupView& group) {
  std::string head(kHeads[group.kind]);
  if (group.kind == NameTree::kCell) head += HexText(group.feature);
  return head.append(group.flags);
}

std::uint64_t HashOf(const NameTree::GroupView& group) {
  std::uint64_t hash = MixHash(HashIndex::Seed(), std::uint64_t{group.feature} << 2 | group.kind);
  for (const char character : group.flags) hash = MixHash(hash, static_cast<std::uint8_t>(character));
  // The complement of an id has its high bits set, so a member never enters the hash as the same
  // value as a flag byte.
  for (const NameId member : group.members) hash = MixHash(hash, ~static_cast<std::uint64_t>(member));
  return hash;
}

bool AreEqual(const NameTree::GroupView& a, const NameTree::GroupView& b) {
  return a.kind == b.kind && a.feature == b.feature && a.flags == b.flags &&
         std::ranges::equal(a.members, b.members);
}

std::string MarkText(std::uint32_t mark, Spelling spelling) {
  if (spelling == Spelling::kPlain)
    return mark == 0 ? "" : ',' + HexText(std::min<std::uint32_t>(mark, INT32_MAX));
  return mark == 0 && spelling != Spelling::kCompressed ? ",*" : ",*" + HexText(mark);
}

std::string DigitsText(std::span<const std::uint8_t> bytes, Spelling spelling) {
  const bool isPlain = spelling == Spelling::kPlain;
  std::string text = isPlain ? "" : ",";
  bool needsComma = isPlain;
  for (const std::uint8_t byte : bytes) {
    if (byte == '-' && !isPlain) text += '-';
    // A dash lies below '0' as well, so it ends here whether or not it was written. Other bytes
    // count from '0' and are written in hex: 'A' is 65 - 48 = 17, which gives "11".
    if (byte < '0') continue;
    if (needsComma) text += ',';
    text += HexText(byte - std::uint32_t{'0'});
    needsComma |= spelling == Spelling::kCompressed;
  }
  return text;
}

// Takes what stands before the members.
std::optional<NameTree::Group> TakeHead(std::string_view& text) {
  const auto head =
      std::ranges::find_if(kHeads, [&](std::string_view mark) { return text.starts_with(mark); });
  if (head == std::end(kHeads)) return std::nullopt;
  text.remove_prefix(head->size());
  NameTree::Group group{.kind = static_cast<NameTree::Kind>(head - kHeads)};
  if (group.kind == NameTree::kCell) group.feature = TakeHex(text);
  // Flags reach up to the first member, a reference or the closing parenthesis; without any of
  // these they take the rest of the text.
  group.flags = text.substr(0, text.find_first_of("(#)"));
  text.remove_prefix(group.flags.size());
  return group;
}

}  // namespace

std::string HexText(std::uint32_t number) {
  char digits[8];
  return InCapitals({digits, std::to_chars(digits, std::end(digits), number, 16).ptr});
}

std::uint32_t TakeHex(std::string_view& text) {
  std::uint32_t number = 0;
  // A number beyond 32 bits gives 0, though all its digits are taken. Without digits the text
  // keeps its size, by which EncodeNameCodes tells that no number stood there.
  const char* end = std::from_chars(text.data(), text.data() + text.size(), number, 16).ptr;
  text.remove_prefix(static_cast<std::size_t>(end - text.data()));
  return number;
}

std::string FlagText(std::span<const std::uint8_t> flags, Spelling spelling) {
  ByteCursor words(flags);
  const auto first = words.Read<std::uint32_t>();
  if (!first) return {};
  if (words.AtEnd()) return MarkText(*first, spelling);
  // The words 2, 1, 2 pass as a list, since two words follow the count, and give ",+1-2". The
  // plain spelling has no lists, so there the bytes after the first word are read as digits in any
  // case.
  if (spelling == Spelling::kPlain || *first != words.Remaining() / 4) {
    return DigitsText(flags.subspan(4), spelling);
  }
  std::string text = ",+";
  while (const auto word = words.Read<std::uint32_t>()) text += HexText(*word) + (words.Has(4) ? "-" : "");
  return text;
}

NameId NameTree::Add(Group group) {
  // Print depends on this: it uses kNothing on its stack as a closing parenthesis, so no stored
  // group may have such a member.
  std::erase(group.members, NameId::kNothing);
  if (std::ranges::count(group.members, NameId::kBad) > 0) return NameId::kBad;
  // The view points into the local group, which is enough for the search; Append copies what it
  // keeps.
  const GroupView view{group.kind, group.feature, group.flags, group.members};
  return group.isOfOneNode ? Append(view) : FindOrAppend(view);
}

NameId NameTree::FindOrAppend(const GroupView& group) {
  if (!group.members.empty()) {
    // Equal groups have the same youngest member, the one with the highest id, so comparing with
    // its first user often settles the search. The reference outlives the growth of entries_ in
    // Append, because that vector holds pointers and the entries themselves stay in the arena.
    NameId& firstUser = entries_[static_cast<std::size_t>(std::ranges::max(group.members))]->firstUser;
    if (firstUser == NameId::kNothing) return firstUser = Append(group);
    if (AreEqual((*this)[firstUser], group)) return firstUser;
  }
  // Reached by groups without members and by those whose youngest member already has another first
  // user.
  const std::uint64_t hash = HashOf(group);
  const auto known =
      byContents_.Find(hash, [&](std::uint32_t id) { return AreEqual(entries_[id]->group, group); });
  if (known) return static_cast<NameId>(*known);
  byContents_.MakeRoom();  // so that no name is kept which can't be found again
  const NameId name = Append(group);
  byContents_.Add(hash, static_cast<std::size_t>(name));
  return name;
}

NameId NameTree::Append(const GroupView& group) {
  // The 1 is for the closing parenthesis. "(E,1A,3(E,F,1))" has 7 + 1 for its own part and 7 for
  // its member, so 15; its codes are 2 + 2 = 4. Counting commas gives the number of codes only for
  // flags in the plain spelling, where each number follows one.
  std::uint64_t length = HeadOf(group).size() + 1;
  auto codeCount = static_cast<std::uint64_t>(std::ranges::count(group.flags, ',') + (group.kind == kCell));
  bool holdsSet = group.kind == kSet;
  for (const NameId member : group.members) {
    length = SaturatedSum(length, EntryOf(member).length);
    codeCount += EntryOf(member).codeCount;
    holdsSet |= EntryOf(member).holdsSet;
  }
  const std::span<const char> flags = memory_.Keep(group.flags);
  entries_.push_back(memory_.Make<Entry>(
      Entry{.group = {group.kind, group.feature, {flags.data(), flags.size()}, memory_.Keep(group.members)},
            .length = length,
            .codeCount = static_cast<std::uint32_t>(std::min(codeCount, kLongestName + 1)),
            .holdsSet = holdsSet}));
  return static_cast<NameId>(entries_.size() - 1);
}

NameId NameTree::AddText(std::string_view stored) {
  const std::string capitals = InCapitals(stored);
  std::string_view text = capitals;
  if (!text.starts_with("2(")) return NameId::kBad;
  text.remove_prefix(1);

  // Entry 0 stays bad, so "#0" is bad too.
  std::vector<NameId> numbered{NameId::kBad};  // groups count from 1, and are bad while they are open
  std::vector<std::pair<Group, std::size_t>> open;
  while (!text.empty()) {
    if (text.front() == '(') {
      std::optional<Group> group = TakeHead(text);
      if (!group) break;
      open.emplace_back(*std::move(group), numbered.size());
      numbered.push_back(NameId::kBad);
      continue;
    }
    // At least one group is open here: the text begins with a parenthesis, and the loop returns
    // once the outermost group closes. Whatever follows that group is ignored.
    const char mark = text.front();
    text.remove_prefix(1);
    NameId name = NameId::kBad;
    if (mark == '#') {
      name = ElementOr(numbered, TakeHex(text), NameId::kBad);
    } else if (mark == ')') {
      name = numbered[open.back().second] = Add(std::move(open.back().first));
      open.pop_back();
    }
    // A character that is neither '#' nor ')' leaves the name bad and ends the reading here.
    if (open.empty() || name == NameId::kBad) return name;
    open.back().first.members.push_back(name);
  }
  return NameId::kBad;
}

std::optional<std::string> NameTree::Print(NameId name, std::optional<std::uint32_t> firstNumber) const {
  if (name == NameId::kNothing) return "";
  // The stored length is that of the text without references, so it can't rule out one with them;
  // that text is checked as it grows.
  if (name == NameId::kBad || (!firstNumber && EntryOf(name).length > kLongestName)) return std::nullopt;
  std::string text;
  std::unordered_map<NameId, std::uint32_t> labels;
  // Nothing stands for a closing parenthesis.
  for (std::vector<NameId> pending{name}; !pending.empty();) {
    const NameId next = pending.back();
    pending.pop_back();
    if (text.size() > kLongestName) return std::nullopt;
    if (next == NameId::kNothing) {
      text += ')';
    } else if (const auto label = labels.find(next); label != labels.end()) {
      text += '#' + HexText(label->second);
    } else {
      // Numbers are given in the order of opening parentheses, as AddText counts them. A set that
      // holds the cell "(E,1A)" twice prints as "(S(E,1A)#2)" when counting starts at 1.
      if (firstNumber) labels.emplace(next, (*firstNumber)++);
      const GroupView& group = (*this)[next];
      text += HeadOf(group);
      // The parenthesis goes below the members, and these go in reverse, so that the first member
      // is popped first and the parenthesis last.
      pending.push_back(NameId::kNothing);
      pending.insert(pending.end(), group.members.rbegin(), group.members.rend());
    }
  }
  return text;
}

std::string NameTree::Text(NameId name, bool withReferences) const {
  const auto group = Print(name, withReferences ? std::optional(1U) : std::nullopt);
  return group ? '2' + *group : "";
}

std::optional<std::string> NameTree::GroupText(NameId name, std::uint32_t number) const {
  return Print(name, number);
}

std::int32_t NameTree::CountCodes(NameId name) const {
  const std::uint64_t count = IsGroup(name) ? EntryOf(name).codeCount : 0;
  // A count above the limit is only known to be too large, so 0 is returned for it, as for a name
  // that is no group.
  return count > kLongestName ? 0 : static_cast<std::int32_t>(count);
}

std::optional<std::vector<std::int32_t>> NameTree::Codes(NameId name) const {
  std::vector<std::int32_t> codes;
  if (name == NameId::kNothing) return codes;
  if (name == NameId::kBad || EntryOf(name).codeCount > kLongestName) return std::nullopt;
  for (std::vector<NameId> pending{name}; !pending.empty();) {
    const GroupView& group = (*this)[pending.back()];
    pending.pop_back();
    if (group.kind == kCell) codes.push_back(static_cast<std::int32_t>(group.feature));
    for (std::string_view numbers = group.flags; !numbers.empty();) {
      // Drops the comma before each number. It also shortens the flags on every round, so the loop
      // ends even where no digits follow.
      numbers.remove_prefix(1);
      codes.push_back(static_cast<std::int32_t>(TakeHex(numbers)));
    }
    pending.insert(pending.end(), group.members.rbegin(), group.members.rend());
  }
  return codes;
}

std::span<const NameId> NameTree::Alternatives(NameId name) {
  if (!IsGroup(name) || !EntryOf(name).holdsSet) return {};
  // Listing can add names to the tree while it reads this group. That works because the group lies
  // in the arena and not in the vector that grows.
  return MadeOnce(alternatives_, name, [&] { return ListAlternatives((*this)[name]); });
}

// Only the first set of a cell counts, and only as its own member. What follows that set is dropped.
std::vector<NameId> NameTree::ListAlternatives(const GroupView& group) {
  std::vector<NameId> names;
  const auto set =
      std::ranges::find_if(group.members, [&](NameId member) { return EntryOf(member).holdsSet; });
  if (group.kind == kSet) {
    names.assign(group.members.begin(), group.members.end());
  } else if (IsSet(*set) &&
             (group.members.size() + group.flags.size()) * (*this)[*set].members.size() <= kLongestName) {
    // The copy ends with the set, whose place each of its members takes in turn.
    // "(E,5(S(E,1)(E,2))(E,3))" gives "(E,5(E,1))" and "(E,5(E,2))".
    Group cell{group.kind, group.feature, std::string(group.flags), {group.members.begin(), set + 1}};
    for (const NameId member : (*this)[*set].members) {
      cell.members.back() = member;
      names.push_back(Add(cell));
    }
  }
  // Match searches this list by bisection, so it has to be sorted by id.
  std::ranges::sort(names);
  names.erase(std::unique(names.begin(), names.end()), names.end());
  return names;
}

bool NameTree::Match(NameId a, NameId b, bool looksIntoCells) {
  if (!IsGroup(a) || !IsGroup(b)) return false;
  // Two sets of the same length are either the same or strangers.
  if (EntryOf(a).length == EntryOf(b).length) return a == b;
  // An alternative is shorter than the name it comes from, so only those of the longer name can
  // lead to the other.
  const auto [shorter, longer] = EntryOf(a).length < EntryOf(b).length ? std::pair(a, b) : std::pair(b, a);
  if (!looksIntoCells && !IsSet(longer)) return false;
  const auto alternatives = Alternatives(longer);
  const auto isOne = [&](NameId piece) { return std::ranges::binary_search(alternatives, piece); };
  // "(S(E,1)(E,2))" matches "(E,2)", and also a longer set that has "(E,2)" as a member. With
  // looksIntoCells, "(E,5(S(E,1)(E,2)))" matches "(E,5(E,2))" too.
  return IsSet(shorter) ? std::ranges::any_of((*this)[shorter].members, isOne) : isOne(shorter);
}

NameIndex::NameIndex(std::span<const NameId> names, NameTree& tree) {
  byName_.Reserve(names.size());
  for (std::size_t position = 0; position < names.size(); ++position) {
    if (IsGroup(names[position])) byName_.Add(static_cast<std::int32_t>(names[position]), position);
  }
  byName_.Sort();
  for (std::size_t position = 0; position < names.size(); ++position) {
    const NameId name = names[position];
    // A name that occurs at several positions is entered once, at its first; byName_ has to be
    // filled and sorted before this pass for that.
    if (tree.Alternatives(name).empty() || byName_.First(static_cast<std::int32_t>(name)) != position)
      continue;
    for (const NameId alternative : tree.Alternatives(name)) {
      // The second value is the id of a name and not a position, and FindRelated casts it back.
      byAlternative_.Add(static_cast<std::int32_t>(alternative), static_cast<std::size_t>(name));
    }
  }
  byAlternative_.Sort();
}

std::vector<std::uint32_t> NameIndex::FindEqual(NameId name) const {
  std::vector<std::uint32_t> positions;
  for (const auto& entry : byName_.All(static_cast<std::int32_t>(name))) positions.push_back(entry.position);
  return positions;
}

std::vector<std::uint32_t> NameIndex::FindRelated(NameId name, NameTree& tree) const {
  // Collects the name, its alternatives, and the names that have any of these as an alternative.
  // The result is wider than the rules: two sets of equal length that share a member are related
  // here, but Match refuses them.
  std::vector<NameId> related;
  const auto add = [&](NameId key) {
    related.push_back(key);
    for (const auto& entry : byAlternative_.All(static_cast<std::int32_t>(key))) {
      related.push_back(static_cast<NameId>(entry.position));
    }
  };
  add(name);
  std::ranges::for_each(tree.Alternatives(name), add);
  std::ranges::sort(related);
  // Without duplicates among the names no position comes twice, since each position has one name.
  related.erase(std::unique(related.begin(), related.end()), related.end());

  std::vector<std::uint32_t> positions;
  for (const NameId other : related) std::ranges::copy(FindEqual(other), std::back_inserter(positions));
  std::ranges::sort(positions);
  return positions;
}

}  // namespace norvlumo
