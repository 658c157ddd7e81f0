/*
 * Turns internal names into the names shown in a given language. Each row of the name table is a
 * text whose field 0 is the internal name, followed by one field per language. A name is first
 * resolved to its place, a category and a row, and TextIn then picks the field and converts it to
 * the code page of the language. Bodies and constraints skip the lookup and go to their rows
 * directly.
 */
#include "norvlumo/reader/designtable/display_names.h"

#include <algorithm>
#include <map>

#include "norvlumo/format/lasting.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/base/text_conversion.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/designtable/display_name_table.h"

namespace norvlumo {
namespace {

namespace names = design_table_names;
using enum CKvDTLanguage;

std::map<std::string_view, DesignTableName> FillNamePlaces() {
  std::map<std::string_view, DesignTableName> places;
  for (const auto& [category, rows] : names::kCategories) {
    // insert keeps the first place of a name that occurs in several rows. The keys are views into
    // the table's text, not copies.
    for (std::size_t i = 0; i < rows.size(); ++i) places.insert({*FieldOf(rows[i], 0), {category, i}});
  }
  return places;
}

std::optional<std::string> TextIn(std::string_view row, CKvDTLanguage language) {
  constexpr int kCodePages[] = {1252, 1252, 1252, 1252, 932, 949, 936, 1251};
  // Also bounds the index into the eight code pages. Language 4, for example, takes field 5, since
  // field 0 is the internal name, and page 932.
  if (language > kRussian) return std::nullopt;
  const auto index = static_cast<std::size_t>(language);
  const std::string_view text = *FieldOf(row, index + 1);
  // A dash marks a name without a text in this language; TranslateDesignTableName then returns the
  // internal name.
  if (text == "-") return std::nullopt;
  const bool isAscii = std::ranges::none_of(text, [](char byte) { return (byte & 0x80) != 0; });
  return isAscii ? std::string(text) : Utf8ToCodePage(text, kCodePages[index]);
}

}  // namespace

std::optional<DesignTableName> LookupDesignTableName(std::string_view name) {
  // Built on the first call and shared by the later ones.
  static const Lasting places = FillNamePlaces();
  const auto found = places->find(name);
  return found == places->end() ? std::nullopt : std::optional(found->second);
}

std::optional<std::string> GetDesignTableDisplayName(DesignTableName name, CKvDTLanguage language) {
  const auto* category = std::ranges::find(names::kCategories, name.category, &names::Category::number);
  // The place may come from any caller, so both its category and its row are checked before use.
  const bool isName = category != std::end(names::kCategories) && name.index < category->rows.size();
  return isName ? TextIn(category->rows[name.index], language) : std::nullopt;
}

std::string TranslateDesignTableName(std::string_view name, CKvDTLanguage language) {
  const auto place = LookupDesignTableName(name);
  return (place ? GetDesignTableDisplayName(*place, language) : std::nullopt).value_or(std::string(name));
}

std::optional<std::string> GetDefaultBodyDisplayName(const CKvSpecObject* object, CKvDTLanguage language) {
  const char* type = CKvSpecObject::GetLateTypeName(object);
  if (type == nullptr) return std::nullopt;
  // TextIn has no text beyond Russian, so the type name itself is returned for such a language.
  if (language > kRussian) return type;
  if (EqualTexts(type, "HybridBody") || EqualTexts(type, "MechanicalTool")) {
    return TextIn(names::kBody, language);
  }
  if (!EqualTexts(type, "Open_body")) return type;
  const bool isOrdered = CKvSpecObject::FindInt(object, "_Type") == 1;
  return TextIn(isOrdered ? names::kOrderedGeometricalSet : names::kGeometricalSet, language);
}

std::optional<std::string> GetConstraintDisplayName(CKvDTLanguage language, std::int32_t kind) {
  constexpr std::int32_t kLastTranslatedKind = 19;
  static_assert(std::size(names::kConstraintNames) == kConstraintKinds);
  if (kind < 0 || kind >= kConstraintKinds) return std::nullopt;
  // Kinds from 20 on are given in English whatever the language is: kind 19 is still translated,
  // kind 20 is not.
  return TextIn(names::kConstraintNames[kind], kind > kLastTranslatedKind ? kEnglish : language);
}

}  // namespace norvlumo
