/*
 * Turns the text of a group into a flat list of numbers and back. The list holds two counts, two
 * bit strings packed into words, and then the codes: features and flag numbers as they are, marks
 * as their negated characters. Commas are dropped when encoding; NameSpeller restores them from
 * the order of the codes, while the bit strings restore the parentheses. Both directions have to
 * count bits alike.
 */
#include "norvlumo/reader/naming/names/name_codes.h"

#include "norvlumo/reader/naming/names/name_tree.h"

namespace norvlumo {
namespace {

constexpr std::string_view kMarks = "S#*+-";
constexpr std::size_t kWordBits = 32;

struct BitSequence {
  std::vector<std::int32_t> words;
  std::size_t count = 0;

  void Add(bool bit) {
    if (count % kWordBits == 0) words.push_back(0);
    words.back() |= static_cast<std::int32_t>(std::uint32_t{bit} << count++ % kWordBits);
  }
};

bool BitAt(std::span<const std::int32_t> words, std::size_t index) {
  return index / kWordBits < words.size() && (words[index / kWordBits] >> index % kWordBits & 1) != 0;
}

// Puts the commas back, for which there are no codes.
class NameSpeller {
public:
  std::string text;

  void Open(std::int32_t code) {
    text += code == -'S' ? "(S" : "(E," + HexText(static_cast<std::uint32_t>(code));
    // No state of the outer group needs keeping, since flags stand before members: once an inner
    // group closes, only groups and references follow.
    hasFlags_ = hasDigit_ = false;
    mark_ = 0;
  }
  void Add(std::int32_t code) {
    const bool isMark = code < 0 && code > -128 && kMarks.find(static_cast<char>(-code)) != kMarks.npos;
    const bool isReference = code == -'#' || mark_ == '#';
    // The codes 0, '-', 3 become ",0-,3", but '+', 1, '-', 2 become ",+1-2", as numbers after a
    // mark don't count as digits.
    if (!isReference && (!hasFlags_ || (!isMark && hasDigit_))) text += ',';
    text += isMark ? std::string(1, static_cast<char>(-code)) : HexText(static_cast<std::uint32_t>(code));
    if (isMark && code != -'-') mark_ = static_cast<char>(-code);
    hasFlags_ = true;
    hasDigit_ |= !isMark && mark_ == 0;
  }

private:
  char mark_ = 0;  // that the numbers belong to; 0 for digits
  bool hasFlags_ = false;
  bool hasDigit_ = false;
};

}  // namespace

std::vector<std::int32_t> EncodeNameCodes(std::string_view group) {
  BitSequence opens, closes;
  std::vector<std::int32_t> codes;
  bool isFirstOfGroup = false;
  const auto push = [&](std::int32_t code) {
    codes.push_back(code);
    opens.Add(std::exchange(isFirstOfGroup, false));
    closes.Add(false);
  };
  while (!group.empty()) {
    const std::size_t left = group.size();
    const std::uint32_t number = TakeHex(group);
    if (group.size() < left) {
      push(static_cast<std::int32_t>(number));
      continue;
    }
    const char character = group.front();
    // "(E," goes as a whole, because E would otherwise be taken for a hex digit.
    group.remove_prefix(group.starts_with("(E,") ? 3 : 1);
    // A parenthesis adds its own bit besides that of each code, so the decoder steps by 2 at an
    // opening. "(E,1A,3(E,F,1))" gives opens 5, closes 192 and the codes 1A, 3, F, 1.
    if (character == '(' || character == ')') closes.Add(character == ')');
    if (character == '(') isFirstOfGroup = true;
    if (kMarks.find(character) != kMarks.npos) push(-character);
  }
  std::vector<std::int32_t> list{static_cast<std::int32_t>(opens.words.size()),
                                 static_cast<std::int32_t>(closes.words.size())};
  for (const auto* part : {&opens.words, &closes.words, &codes})
    list.insert(list.end(), part->begin(), part->end());
  return list;
}

std::string DecodeNameCodes(std::span<const std::int32_t> list) {
  // Summed in 64 bits, since two large counts would overflow 32.
  if (list.size() < 2 || list[0] < 0 || list[1] < 0 ||
      std::int64_t{2} + list[0] + list[1] > std::ssize(list)) {
    return {};
  }
  const auto opens = list.subspan(2, static_cast<std::size_t>(list[0]));
  const auto closes = list.subspan(2 + opens.size(), static_cast<std::size_t>(list[1]));
  const auto codes = list.subspan(2 + opens.size() + closes.size());
  NameSpeller name;
  for (std::size_t index = 0, bit = 0; index < codes.size(); ++index) {
    const bool isOpening = BitAt(opens, index);
    isOpening ? name.Open(codes[index]) : name.Add(codes[index]);
    for (bit += isOpening ? 2 : 1; BitAt(closes, bit); ++bit) name.text += ')';
  }
  return name.text;
}

}  // namespace norvlumo
