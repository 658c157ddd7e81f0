// Journal entries of the attributes of entities: one for each that is set. Its type is the name of the
// entity's class and the attribute's own suffix, such as "CKvWLine3DCOLOR"; its id is the entity's.
//
//   JournalAttribute(document, "CKvWLine3D", kColorAttribute, id, color);
#pragma once

#include <string>
#include <string_view>

#include "norvlumo/journal/entry_text.h"
#include "norvlumo/session/document.h"

namespace norvlumo {

enum class TextSlot { kFirst, kSecond };

struct EntityAttribute {
  std::string_view suffix;
  std::string_view tag;
  TextSlot slot = TextSlot::kSecond;
};

inline constexpr EntityAttribute kColorAttribute{"COLOR", "COLOR"};
inline constexpr EntityAttribute kLayerAttribute{"LAYER", "LAYER"};
inline constexpr EntityAttribute kVisibilityAttribute{"VISIBILITY", "VISIBILITY"};  // only when hidden
inline constexpr EntityAttribute kLineTypeAttribute{"LineType", "LineType"};
inline constexpr EntityAttribute kLineThicknessAttribute{"LineThickness", "LineThickness"};
inline constexpr EntityAttribute kTransparencyAttribute{"Transparency", "Transparency"};
inline constexpr EntityAttribute kCloudTransparencyAttribute{"TRANSPARENCY", "TRANSPARENCY"};
inline constexpr EntityAttribute kSelectionSetAttribute{"SelectionSet", "SSID"};
inline constexpr EntityAttribute kPublicationAttribute{"Publication", "PubName", TextSlot::kFirst};

inline constexpr std::string_view kHiddenValue = "HIDDEN";

// Writes the entry when the document's journal is on. Edge curves have both their entries, selection set and
// publication, in the first text, faces all of theirs in the second.
template <typename Value>
void JournalAttribute(CCatiaV5File& document, std::string_view className, const EntityAttribute& attribute,
                      int id, const Value& value, TextSlot slot) {
  if (!document.IsJournalOn()) return;
  const std::string type = std::string(className).append(attribute.suffix);
  EntryText element;
  element.Element(attribute.tag, value);
  if (slot == TextSlot::kFirst) {
    document.WriteJournalEntity(type, id, element, {});
  } else {
    document.WriteJournalEntity(type, id, {}, element);
  }
}
template <typename Value>
void JournalAttribute(CCatiaV5File& document, std::string_view className, const EntityAttribute& attribute,
                      int id, const Value& value) {
  JournalAttribute(document, className, attribute, id, value, attribute.slot);
}

}  // namespace norvlumo
