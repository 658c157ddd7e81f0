/*
 * Draws random knowledge parameters, turns them into the writer's form and compares them with what
 * the reader gives back. The type drawn first decides which alternative of the variant is filled,
 * and both later steps go by that alternative. ValueOf brings the reader's values into the form in
 * which a story compares them.
 */
#include "tests/memory/parameters.h"

#include <algorithm>
#include <cstddef>

#include "tests/memory/host_array.h"

namespace norvlumo::memory {
namespace {

// Calls make once for each item, in order; a count of zero gives an empty list.
template <typename Item, typename Make>
std::vector<Item> ListOf(int count, Make make) {
  std::vector<Item> list;
  while (count-- > 0) list.push_back(make());
  return list;
}

}  // namespace

SaidParameter::SaidParameter(Choices& choices, std::string itsName) : name(std::move(itsName)) {
  static constexpr int kTypes[] = {KvW_INTEGER, KvW_REAL,  KvW_BOOL,           KvW_STRING,
                                   KvW_LENGTH,  KvW_ANGLE, KvW_MASS,           KvW_TIME,
                                   KvW_VOL,     KvW_AREA,  KvW_INERTIAPRODUCT, KvW_DENSITY};
  type = choices.Of(kTypes);
  const int count = choices.Once(2) ? 1 : choices.Number(2, 4);
  // A single value may be current as 0 or as 1, so both spellings get written. In a list the
  // number runs from 1 to its length.
  current = count == 1 ? choices.Number(0, 1) : choices.Number(1, count);
  // Ends early: a yes or no has neither a list nor a range.
  if (type == KvW_BOOL) {
    values = choices.Once(2);
    return;
  }
  if (type == KvW_STRING) {
    values = ListOf<std::string>(count, [&] { return choices.Word(); });
    return;
  }
  if (type == KvW_INTEGER) {
    values = ListOf<int>(count, [&] { return choices.Number(-99, 99); });
  } else {
    values = ListOf<double>(count, [&] { return choices.Real(-99, 99); });
  }
  // The bounds lie beyond -99 and 99 on either side, so every number drawn above is within them.
  // Texts never come this far.
  range = choices.Perhaps("range", 3, [](Choices& part) {
    return std::array{part.Real(-500, -100), part.Real(100, 500)};
  });
}

// Makes new copies of the name and the lists at each call, so no two results share memory and the
// SaidParameter keeps its own.
KvWParameter SaidParameter::ForHost() const {
  KvWParameter parameter;
  parameter.name = CopyText(name.c_str());
  parameter.type = type;
  parameter.currentValue = current;
  parameter.hasRange = range.has_value();
  if (range) parameter.rangeLowerBound = range->front(), parameter.rangeUpperBound = range->back();
  KvWParamVal& list = parameter.values;
  if (const auto* yes = std::get_if<bool>(&values)) list.booleanValue = *yes;
  // Sets the number and the array together. The type of the items picks the array, and the others
  // stay as they were made.
  const auto take = [&]<typename Item>(const std::vector<Item>& items, Item*& to) {
    list.valueCount = static_cast<int>(items.size());
    to = CopyOf(items);
  };
  if (const auto* integers = std::get_if<std::vector<int>>(&values)) take(*integers, list.integerValues);
  if (const auto* reals = std::get_if<std::vector<double>>(&values)) take(*reals, list.realValues);
  // Two layers: each text is copied by itself, then the array of pointers to those copies.
  if (const auto* texts = std::get_if<std::vector<std::string>>(&values)) {
    std::vector<char*> copies;
    for (const std::string& text : *texts) copies.push_back(CopyText(text.c_str()));
    take(copies, list.textValues);
  }
  return parameter;
}

// The result has the type of the alternative held, so a list stays a list and a single value a
// single one.
Value ValueOf(const KvParameterValues& values) {
  return std::visit(
      []<typename List>(const List& list) -> Value {
        if constexpr (std::is_same_v<List, std::monostate>) {
          return "none";
        } else {
          return list;
        }
      },
      values);
}

namespace {

void Compare(StoryTeller& story, const std::string& where, const SaidParameter& said,
             const CKvUserParameter& read) {
  std::string name;
  read.GetFullName(name);
  // Only what follows the last backslash counts: "Part\Length" gives "Length". Without one, rfind
  // gives npos, and adding 1 wraps it to 0, which keeps the whole name.
  story.Compare("parameter: name", where, said.name, name.substr(name.rfind('\\') + 1));

  std::int32_t type = KvParameterType::kNone;
  read.GetType(type);
  story.Compare("parameter: type", where, said.type, KvParameterType::ToWriter(type));

  KvParameterValues value;
  read.GetValue(value);
  // From the host's count to an index: 0 and 1 both give 0, and 3 gives 2.
  const std::size_t current = static_cast<std::size_t>(std::max(said.current, 1)) - 1;
  std::visit(
      [&]<typename List>(const List& list) {
        if constexpr (std::is_same_v<List, bool>) {
          story.Compare("parameter: yes or no", where, list, ValueOf(value));
        } else {
          story.Compare("parameter: value", where, list[current], ValueOf(value));
          std::int32_t count = 0;
          KvParameterValues all;
          read.GetListOfValues(count, all);
          // One value alone was not said as a list, so only its current value is compared.
          if (list.size() > 1) story.Compare("parameter: list of values", where, list, ValueOf(all));
        }
      },
      said.values);

  KvParameterRange range;
  read.GetRange(range);
  story.Compare("parameter: range", where, said.range,
                range.hasRange ? std::optional(range.bounds) : std::nullopt);
}

}  // namespace

// The question takes the first word of the place, so that "body 3" and "body 7" share one
// question, while the place itself is told in full.
void Compare(StoryTeller& story, std::string_view where, const std::vector<SaidParameter>& said,
             const std::vector<const CKvUserParameter*>& read) {
  story.Compare(Text("parameters of a ", where.substr(0, where.find(' ')), ": their number"), where,
                said.size(), read.size());
  // With different numbers, pairing by position would compare strangers or run past the shorter
  // list.
  if (said.size() != read.size()) return;
  for (std::size_t i = 0; i < said.size(); ++i) {
    Compare(story, Text("parameter ", said[i].name, " of ", where), said[i], *read[i]);
  }
}

}  // namespace norvlumo::memory
