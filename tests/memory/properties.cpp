/*
 * Makes random file properties and display settings for a host to say, and compares file
 * properties with what the reader gives back. Added properties are held differently by writer and
 * reader, so the two ValueOf functions turn both into a Value that can be compared. Which member
 * of an added value counts depends on its type, and the reader's list has to keep the order in
 * which the properties were said.
 */
#include "tests/memory/properties.h"

#include <span>
#include <vector>

namespace norvlumo::memory {
namespace {

// Picks the member that belongs to the type. Reals and lengths both fall to the default and use
// realValue.
Value ValueOf(const KvWAddedProperty& property) {
  switch (property.valueType) {
    case KvW_INTEGER:
      return property.value.integerValue;
    case KvW_BOOL:
      return property.value.booleanValue;
    case KvW_STRING:
      return property.value.textValue;
    default:
      return property.value.realValue;
  }
}

// Tries integer, real and text in turn. A property that holds none of them reads as "none".
Value ValueOf(const CKvPartProductInfo::Property& property) {
  if (const auto* integer = std::get_if<std::int32_t>(&property.value)) return *integer;
  if (const auto* real = std::get_if<double>(&property.value)) return *real;
  if (const auto* text = std::get_if<const char*>(&property.value)) return *text;
  return "none";
}

}  // namespace

KvWFileProperties AnyProperties(Choices& choices) {
  KvWFileProperties properties;
  const auto say = [&](const char* name, char*& text) {
    choices.Perhaps(name, 2, [&](Choices& part) { text = CopyText(part.Word().c_str()); });
  };
  say("number", properties.partNumber);
  say("revision", properties.revision);
  say("definition", properties.definition);
  say("nomenclature", properties.nomenclature);
  choices.Perhaps("description", 2, [&](Choices& part) {
    std::string text = part.Word();
    // Up to three more words follow the first, each behind its own break, so a description can run
    // over several lines: "a", CR LF, "b", tab, "c", newline, "d".
    for (const char* end : {"\r\n", "\t", "\n"}) {
      if (part.Once(4)) text += end + part.Word();
    }
    properties.description = CopyText(text.c_str());
  });
  properties.source = choices.Number(KvW_UNKNOWN, KvW_BOUGHT);
  choices.Perhaps("added", 2, [&](Choices& part) {
    static constexpr int kTypes[] = {KvW_INTEGER, KvW_REAL, KvW_BOOL, KvW_STRING, KvW_LENGTH};
    properties.addedPropertyCount = part.Number(1, 4);
    properties.addedProperties =
        new KvWAddedProperty[static_cast<std::size_t>(properties.addedPropertyCount)];
    for (int i = 0; i < properties.addedPropertyCount; ++i) {
      KvWAddedProperty& added = properties.addedProperties[i];
      // The index keeps the names apart even when the same word is drawn twice, as in "word-0" and
      // "word-1".
      added.name = CopyText((part.Word() + '-' + std::to_string(i)).c_str());
      added.valueType = part.Of(kTypes);
      // All four members are filled whatever the type is, and ValueOf reads just the one that
      // counts. Braces evaluate from left to right, so the draws keep a fixed order.
      added.value = {part.Once(2), part.Number(-99, 99), part.Real(-99, 99), CopyText(part.Word().c_str())};
    }
  });
  return properties;
}

std::optional<KvWDisplayProp> AnyDisplay(Choices& choices) {
  // What is not drawn here keeps its default in KvWDisplayProp. The result is empty when the
  // display as a whole is not said.
  return choices.Perhaps("display", 2, [](Choices& part) {
    KvWDisplayProp display;
    if (part.Once(2)) display.color = part.Color();
    if (part.Once(2)) display.transparency = part.Number(0, 255);
    if (part.Once(2)) display.lineType = part.Number(1, 7);
    if (part.Once(2)) display.lineThickness = part.Number(1, 55);
    if (part.Once(3)) display.visibility = KvW_HIDE;
    return display;
  });
}

void Compare(StoryTeller& story, const std::string& where, const KvWFileProperties& said,
             const CKvPartProductInfo* read) {
  // Properties are expected in any case, so a null reading is itself a difference, and it ends the
  // comparison.
  story.Compare("properties: any", where, true, read != nullptr);
  if (read == nullptr) return;
  const auto ask = [&](const char* question, const char* text, const std::optional<std::string>& answer) {
    // An answer that the reader does not have counts as empty text.
    story.Compare(question, where, text, answer.value_or(""));
  };
  if (said.partNumber != nullptr) ask("properties: part number", said.partNumber, read->GetPartNumber());
  ask("properties: revision", said.revision, read->GetRevision());
  ask("properties: definition", said.definition, read->GetDefinition());
  ask("properties: nomenclature", said.nomenclature, read->GetNomenclature());
  ask("properties: description", said.description, read->GetDescriptionRef());
  // Indexed by the said source, so the order must follow the writer's constants from KvW_UNKNOWN
  // to KvW_BOUGHT.
  static constexpr const char* kSources[] = {"UnKnown", "made", "bought"};
  ask("properties: source", kSources[said.source], read->GetSource());

  const std::vector<CKvPartProductInfo::Property> added = read->GetProperties();
  const std::span saidAdded(said.addedProperties, static_cast<std::size_t>(said.addedPropertyCount));
  story.Compare("properties: number of added ones", where, saidAdded.size(), added.size());
  // The loop pairs both lists by index and would run past the shorter one if their lengths
  // differed.
  if (added.size() != saidAdded.size()) return;
  for (std::size_t i = 0; i < added.size(); ++i) {
    story.Compare("properties: name of an added one", where, saidAdded[i].name, added[i].name);
    // Yes or no has a question of its own, because a long run tells each question once: a
    // difference in booleans then does not hide one in other values.
    story.Compare(
        saidAdded[i].valueType == KvW_BOOL ? "properties: an added yes or no" : "properties: an added value",
        Text(where, ": ", saidAdded[i].name), ValueOf(saidAdded[i]), ValueOf(added[i]));
  }
}

}  // namespace norvlumo::memory
