/*
 * Reads the stored name of an element into tokens: single letters for its kind and structure, and
 * ids of cell names that are added to a NameTree. The bytes begin with a header of four, and text
 * follows up to a zero byte. Names wholly in letter pairs are decoded first. TokenReader then
 * tries the tagged form, whose cells are binary records in letter pairs, and turns to the plain
 * form, whose cells are texts beginning with "2(", if that gave no token.
 */
#include "norvlumo/reader/naming/names/stored_name.h"

#include <algorithm>
#include <charconv>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/checked_cursor.h"

namespace norvlumo {
namespace {

constexpr std::size_t kHeaderSize = 4;
constexpr std::string_view kTaggedMark = "EFGCHCFAA";  // "EbrP" in letter pairs

bool IsOneOf(char letter, std::string_view letters) { return letters.find(letter) != letters.npos; }
bool Holds(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }
// The zero given beyond the end is in none of the letter lists, so a text that is cut fails those
// tests without a check of its length.
char LetterAt(std::string_view text, std::size_t position) {
  return position < text.size() ? text[position] : '\0';
}
std::string_view From(std::string_view text, std::size_t position) {
  return text.substr(std::min(position, text.size()));
}

std::string_view TextAfterHeader(std::string_view bytes) {
  const std::string_view text = From(bytes, kHeaderSize);
  return text.substr(0, text.find('\0'));
}

// A name that is not written in letter pairs as it is, any other decoded.
std::string_view PlainBytes(std::string_view bytes, std::string& decoded) {
  const std::string_view text = TextAfterHeader(bytes);
  if (Holds(text, "2(") || Holds(text, kTaggedMark)) return bytes;
  // The view returned may point into decoded, so the caller has to keep that string for as long as
  // it uses the view.
  return decoded = DecodeLetterPairs(bytes);
}

// Gives 0 for a text without leading digits and for a number beyond 32 bits.
std::size_t DecimalOf(std::string_view text) {
  std::uint32_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

// Takes a length, a '.' and as many characters. Nothing without a '.'.
std::optional<std::string_view> TakeCounted(std::string_view& text) {
  const std::size_t dot = text.find('.');
  if (dot == text.npos) return std::nullopt;
  // "3.abcX" gives "abc" and leaves "X". A length beyond the end gives just what is left, so a
  // piece may be shorter than told.
  const std::string_view piece = text.substr(dot + 1, DecimalOf(text));
  text.remove_prefix(dot + 1 + piece.size());
  return piece;
}

// A record: u32 length from here, 'S' or 'E'; of a cell then a word, the feature, u32 count and flag bytes.
// Its members follow up to its end.
NameId DecodeRecords(CheckedCursor& bytes, NameTree& tree) {
  std::vector<std::pair<NameTree::Group, std::uint64_t>> open;
  for (;;) {
    const std::uint64_t begin = bytes.Position();
    const std::uint64_t end = begin + bytes.Read<std::uint32_t>();
    const char kind = static_cast<char>(bytes.Read<std::uint8_t>());
    if (!IsOneOf(kind, "SE")) return NameId::kBad;
    NameTree::Group group{.kind = kind == 'S' ? NameTree::kSet : NameTree::kCell};
    if (group.kind == NameTree::kCell) {
      bytes.Skip(4);
      group.feature = bytes.Read<std::uint32_t>();
      group.flags = FlagText(bytes.Take(bytes.Read<std::uint32_t>()), Spelling::kName);
    }
    open.emplace_back(std::move(group), end);
    // One position can end several records. A set of two cells without flag bytes is 5 + 17 + 17 =
    // 39 bytes long: the first cell closes at 22, the second at 39 and the set with it. A record
    // closes only where its end is met exactly.
    while (open.back().second == bytes.Position()) {
      const NameId name = tree.Add(std::move(open.back().first));
      open.pop_back();
      if (open.empty()) return name;
      open.back().first.members.push_back(name);
    }
  }
}

class TokenReader {
public:
  // Keeps references into the StoredName, which therefore has to outlive the reader and stay in
  // place.
  TokenReader(NameTree& tree, StoredName& stored)
      : tree_(tree), tokens_(stored.tokens), hasReferences_(stored.hasReferences) {}

  void ParsePlainName(std::string_view text) {
    constexpr std::size_t kLongestKind = 12;
    std::size_t at = text.find_first_of("ZAB");
    if (at == text.npos) return;
    tokens_.push_back({text[at++]});
    const std::size_t dot = text.substr(at, kLongestKind).find('.');
    at += dot == text.npos ? kLongestKind : dot + 1;
    if (at >= text.size()) return;
    tokens_.push_back({text[at]});
    while (++at < text.size()) {
      if (IsOneOf(text[at], "BSW")) tokens_.push_back({text[at]});
      if (!text.substr(at - 1).starts_with(".2(")) continue;
      // The length stands between the '.' or ')' before it and the dot before the name, as in
      // ".7.2(E,1A)".
      const std::size_t length = DecimalOf(text.substr(text.find_last_of(".)", at - 2) + 1));
      const std::string_view name = text.substr(at, length);
      tokens_.push_back({0, tree_.AddText(name)});
      hasReferences_ |= Holds(name, "#");
      // Steps over the name, so that letters inside it, such as the S of "(S", are not taken for
      // tokens.
      at += name.size();
    }
  }

  // Such as "B9.I.", then for each face that meets there "25.9.S." and its names.
  void ParseTaggedName(std::string_view text) {
    const char kind = LetterAt(text, 0);
    const char role = LetterAt(text, 3);
    // Returning before any token is added is what lets ReadStoredName try the plain form.
    if (!IsOneOf(kind, "AB") || !IsOneOf(LetterAt(text, 1), "256789")) return;
    tokens_.push_back({kind});
    if (IsOneOf(role, "SBW")) ParseTaggedElement(text.substr(3));
    if (!IsOneOf(role, "IV")) return;

    tokens_.push_back({role});
    std::vector<std::string_view> elements;
    text = From(text, 5);
    while (const auto element = TakeCounted(text)) {
      // All elements are collected before one is parsed, so a short one drops them all and leaves
      // just the kind and the role. The check also ensures that ParseTaggedElement gets a text
      // that is not empty, as it reads the first letter unchecked.
      if (element->size() < 3) return;
      elements.push_back(element->substr(2));
      if (text.starts_with('0')) break;
    }
    for (const std::string_view element : elements) {
      if (!ParseTaggedElement(element)) return;
    }
  }

private:
  // The name of a cell, then "0.", or a number and the names of its neighbours up to the end. False when it
  // is cut, which ends the whole name.
  bool ParseTaggedElement(std::string_view text) {
    if (!IsOneOf(text.front(), "SBW")) return true;
    tokens_.push_back({text.front()});
    text = From(text, 2);
    while (const auto piece = TakeCounted(text)) {
      if (*piece == "0") return true;
      if (*piece == "1") {
        text = From(text, 1);
        continue;
      }
      DecodeCodedPiece(DecodeLetterPairs(*piece));
      if (text.starts_with('0')) return true;
      // Names are in letters, so what stands before another number is not the length of one.
      const std::size_t next = text.find('.') + 1;
      // In "2.40.E" a digit follows the first dot, so "2." is dropped and 40 is the next length.
      if (IsOneOf(LetterAt(text, next), "0123456789")) text = From(text, next);
    }
    // What is left here has no '.', so it can't be another piece; the element is complete only if
    // nothing is left.
    return text.empty();
  }

  void DecodeCodedPiece(std::string_view piece) {
    // The size is given because the literal holds zero bytes, at the first of which the view would
    // otherwise end.
    constexpr std::string_view kHead{"EbrP\1\0\0\0", 8};
    if (!piece.starts_with(kHead) || !IsOneOf(LetterAt(piece, kHead.size() + 4), "SE")) return;
    CheckedCursor bytes(AsBytes(piece.substr(kHead.size())));
    try {
      tokens_.push_back({0, DecodeRecords(bytes, tree_)});
    } catch (const CKvException&) {
      // The failed cell still gets a token, so the tokens after it keep their places.
      tokens_.emplace_back();
    }
  }

  NameTree& tree_;
  std::vector<NameToken>& tokens_;
  bool& hasReferences_;
};

}  // namespace

std::string DecodeLetterPairs(std::string_view letters) {
  std::string bytes;
  for (; letters.size() >= 2; letters.remove_prefix(2)) {
    // The cast makes bytes from 128 up negative, so they end the decoding like any character below
    // 'A'. "EF" gives 4 * 16 + 5 = 69, which is 'E'. An odd last letter is dropped.
    const int high = static_cast<signed char>(letters[0]) - 'A';
    const int low = static_cast<signed char>(letters[1]) - 'A';
    if (high < 0 || low < 0) break;
    bytes += static_cast<char>(high * 16 + low);
  }
  return bytes;
}

bool IsNameOfCell(std::string_view text) {
  constexpr std::string_view kMarks[] = {kTaggedMark, "2(E,", "2(S", "2(T"};
  // Searches the bytes as they are given, without decoding letter pairs.
  return std::ranges::any_of(kMarks,
                             [&](std::string_view mark) { return Holds(From(text, kHeaderSize), mark); });
}

StoredName ReadStoredName(std::string_view bytes, NameTree& tree) {
  // Declared out here because text may view it until both parsers are done; the tokens themselves
  // hold only letters and ids.
  std::string decoded;
  bytes = PlainBytes(bytes, decoded);
  const std::string_view text = TextAfterHeader(bytes);
  StoredName name{ByteCursor(AsBytes(bytes)).Read<std::int32_t>().value_or(0), {}};
  TokenReader reader(tree, name);
  if (!Holds(text, "2(")) reader.ParseTaggedName(text);
  if (name.tokens.empty()) reader.ParsePlainName(text);
  return name;
}

char ReadNameKind(std::string_view bytes) {
  constexpr std::string_view kMark = "Z10G";
  constexpr std::size_t kLettersBefore = 2, kDigitsAfter = 5;

  std::string decoded;
  const std::string_view text = TextAfterHeader(PlainBytes(bytes, decoded));
  // The mark counts only at positions 0 to 2. Found at 1, it puts the kind at 1 + 4 + 5 = 10;
  // otherwise the first letter is the kind, and an empty text gives a zero character.
  const std::size_t mark = text.substr(0, kLettersBefore + kMark.size()).find(kMark);
  return LetterAt(text, mark == text.npos ? 0 : mark + kMark.size() + kDigitsAfter);
}

}  // namespace norvlumo
