/*
 * Numbers the last changes of a stream's objects and writes these numbers, with dates,
 * identifiers, attribute heads and links, into a caller's buffers. Settle marks which links are
 * inputs, then Number walks them so that inputs take their numbers first. The numbers rest in
 * stream_.changes, apart from the entries, so the Append methods still find that of an object
 * whose entry is packed. For an object that was not settled they would write 0.
 */
#include "norvlumo/records/spec_stamps.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// Not 0, so that begin turns away an object that is still on the stack; replaced before Number
// returns.
constexpr std::uint32_t kBeingNumbered = 0xFFFFFFFF;

void AppendNumber(ByteBuffer& out, std::uint32_t value) {
  AppendInteger(out, static_cast<std::int32_t>(value));
}

bool IsInput(const SpecObjectRecord& object, const SpecLinkRecord& link) {
  const auto attribute = std::ranges::find(object.attributes, link.name, &SpecAttributeRecord::name);
  return attribute != object.attributes.end() && attribute->head.IsMadeFrom();
}

}  // namespace

void SpecStamps::Settle(SpecStream::Run run) {
  stream_.changes.resize(stream_.entries.size());
  for (const auto& entry : run) {
    if (entry == nullptr) continue;
    const SpecObjectRecord& object = entry->object;
    if (object.catalog != 0) stream_.catalogUses[object.catalog] += object.catalogUses;
    if (object.prototypeCatalog != 0) ++stream_.catalogUses[object.prototypeCatalog];
    if (!countsInputs_) continue;
    for (SpecLinkRecord& link : entry->data.links) link.isInput = IsInput(entry->object, link);
  }
  // A second pass, because Number may reach an entry later in the run, whose links must be marked
  // by then.
  for (const auto& entry : run) {
    if (entry != nullptr && entry->object.objectNumber != kRootNumber) Number(entry->object.objectNumber);
  }
  if (stream_.Find(kRootNumber) != nullptr) Number(kRootNumber);
}

// What an object is made from gets its number first; a circle of such objects ends where it began. Entries
// that are packed have theirs already.
void SpecStamps::Number(std::uint32_t object) {
  // A stack of its own, so that long chains need no recursion. With 5 made from 7 and 7 from 9,
  // the order is 9, 7, 5.
  std::vector<std::pair<std::uint32_t, std::vector<int>>> pending;
  const auto begin = [&](std::uint32_t number) {
    const SpecEntry* entry = stream_.Find(number);
    if (entry == nullptr || stream_.changes[number - 1] != 0) return;
    stream_.changes[number - 1] = kBeingNumbered;
    pending.emplace_back(number, InputsOf(number));
  };
  for (begin(object); !pending.empty();) {
    auto& [number, inputs] = pending.back();
    if (inputs.empty()) {
      const SpecObjectRecord& record = stream_.Find(number)->object;
      const bool isUncounted = !record.isDated || (record.isManager && version_ >= kSpecR21);
      // An uncounted object goes back to 0 and takes no change, so another path may walk it again
      // with the same result.
      stream_.changes[number - 1] = isUncounted ? 0 : identity_.TakeChange();
      pending.pop_back();
    } else {
      // Copied and removed before begin, which may grow pending and leave number and inputs
      // dangling.
      const auto input = static_cast<std::uint32_t>(inputs.back());
      inputs.pop_back();
      begin(input);
    }
  }
}

// The last one first.
std::vector<int> SpecStamps::InputsOf(std::uint32_t object) const {
  const SpecEntry& entry = *stream_.Find(object);
  std::vector<int> inputs;
  for (const SpecLinkRecord& link : entry.data.links) {
    if (link.isInput) link.ForEach([&](int input) { inputs.push_back(input); });
  }
  if (entry.object.list != nullptr) {
    for (const SpecList::Input& input : entry.object.list->inputs) inputs.push_back(input.object);
  }
  // Number takes from the back, so links to 5 and 7 become 7, 5, and 5 is numbered first.
  std::ranges::reverse(inputs);
  return inputs;
}

void SpecStamps::AppendChange(ByteBuffer& out, const SpecObjectRecord& object) const {
  AppendNumber(out, stream_.ChangeOf(static_cast<int>(object.objectNumber)));
}

void SpecStamps::AppendListChange(ByteBuffer& out, const SpecObjectRecord& object) const {
  AppendInteger(out, object.isDated ? 0 : 1);
  AppendChange(out, object);
}

void SpecStamps::AppendDates(ByteBuffer& out, const SpecObjectRecord& object) const {
  AppendChange(out, object);
  const std::uint32_t madeAt = object.madeAt != 0 ? object.madeAt : identity_.MadeAt();
  AppendNumber(out, object.isDated ? madeAt : 0);
  AppendNumber(out, object.isDated && object.kind != ObjectKind::kLiteral ? madeAt : 0);
}

void SpecStamps::AppendIdentifier(ByteBuffer& out, const SpecObjectRecord& object) const {
  AppendIdentifier(out, identity_.Take(), object.objectNumber == 1, 0);
}

void SpecStamps::AppendLastChange(ByteBuffer& out, const SpecObjectRecord& object) const {
  if (object.kind != ObjectKind::kLiteral) {
    AppendIdentifier(out, identity_.Take(), false, 0);
    return;
  }
  if (stream_.firstLiteral == 0) {
    const auto isLiteral = [](const auto& entry) {
      return entry != nullptr && entry->object.kind == ObjectKind::kLiteral;
    };
    // Searched once, while the literal being written is still among the entries. The number is
    // kept because a search after entries are packed could end at a later literal.
    stream_.firstLiteral = (*std::ranges::find_if(stream_.entries, isLiteral))->object.objectNumber;
  }
  // 1 in each of three fields, 64 + 8 + 1 = 73, where other identifiers have 0: the zeros are the
  // second set of words that the stream spells out.
  constexpr std::uint8_t kSecondOfEach = 1 << 6 | 1 << 3 | 1;
  AppendIdentifier(out, {}, object.objectNumber == stream_.firstLiteral, kSecondOfEach);
}

void SpecStamps::AppendIdentifier(ByteBuffer& out, const Identifier& identifier, bool isSpelledOut,
                                  std::uint8_t place) const {
  constexpr std::uint32_t kShortNumbers = 1'000'000, kSecondsPerHour = 3600;
  if (isSpelledOut || identifier.number >= kShortNumbers) {
    out.Hex("FEF6").Hex(identifier.Hex());
  } else {
    // Second 125 of the hour and number 42 give 125,000,042. A number from 1,000,000 on would run
    // into the seconds, hence the full form above. The highest result, 3,599,999,999, needs all 32
    // bits.
    AppendNumber(out, identifier.time % kSecondsPerHour * kShortNumbers + identifier.number);
    out.U8(place);
  }
}

void SpecStamps::AppendHead(ByteBuffer& out, const SpecEntry& entry,
                            const SpecAttributeRecord& attribute) const {
  constexpr std::uint8_t kEmptyRun = 0xE6;
  std::uint32_t changes = attribute.head.changes;
  if (attribute.head.IsMadeFrom()) {
    for (const SpecLinkRecord& link : entry.data.links) {
      if (!link.isInput || link.name != attribute.name) continue;
      // The highest change wins: with 4 in the head and inputs changed at 12 and 9, 12 is written.
      link.ForEach([&](int input) { changes = std::max(changes, stream_.ChangeOf(input)); });
    }
  }
  AppendNumber(out, changes);
  constexpr std::uint8_t kC0 = 0xC0;
  const AttributeForm form = attribute.head.form;
  const bool hasC0 = version_ >= kSpecR17 || !form.Has(kWithoutC0);
  const bool hasFurtherFlags = form.FurtherFlags() != 0;
  // The tag grows with the bytes after it: E8 before flags and type, E9 when further flags follow.
  out.U8(kEmptyRun + (hasFurtherFlags ? 3 : 2));
  out.U8(hasC0 ? form.Flags() | kC0 : form.Flags()).U8(form.Type());
  if (hasFurtherFlags) out.U8(form.FurtherFlags());
}

void SpecStamps::AppendNewestInput(ByteBuffer& out, const SpecList& list, std::size_t value) const {
  // Optional, since an input whose change is 0 still writes 0, while a value without inputs writes
  // nothing.
  std::optional<std::uint32_t> newest;
  for (const auto& [place, object] : list.inputs) {
    if (place == value) newest = std::max(newest.value_or(0), stream_.ChangeOf(object));
  }
  if (newest) AppendNumber(out, *newest);
}

void SpecStamps::AppendLink(ByteBuffer& out, const SpecLinkRecord& link) const {
  if (link.object != 0) AppendInteger(out, link.object);
  if (link.isList && link.members.empty()) {
    out.U8(0xFE);  // readers expect nothing after a count of 0
  } else if (link.isList) {
    AppendInteger(out, static_cast<std::int32_t>(link.members.size()));
    AppendInteger(out, 0);
    for (const int member : link.members) {
      AppendInteger(out, member);
      // Input members 5 and 7 with changes 12 and 9 give 2, 0, 5, 12, 7, 9, or below kSpecR17 2,
      // 0, 5, 7.
      if (version_ >= kSpecR17) AppendNumber(out, link.isInput ? stream_.ChangeOf(member) : 0);
    }
  }
  out.Hex(link.hex);
}

}  // namespace norvlumo
