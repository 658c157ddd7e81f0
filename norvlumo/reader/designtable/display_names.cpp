#include "norvlumo/reader/designtable/display_names.h"

#include <algorithm>
#include <map>

#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/designtable/internal_names.h"
#include "norvlumo/reader/designtable/known_display_names.h"
#include "norvlumo/reader/parameters/feature_name_table.h"

namespace norvlumo {
namespace {

namespace names = design_table_names;
using enum CKvDTLanguage;

struct NameLists {
  std::map<std::int32_t, std::vector<std::string_view>> byCategory;
  std::map<std::string_view, DesignTableName> places;
};

const NameLists& Lists() {
  static const NameLists lists = [] {
    NameLists made;
    for (const names::Category& category : names::kCategories) {
      const auto& list = made.byCategory[category.number] = SplitNames(category.names);
      for (std::size_t i = 0; i < list.size(); ++i) made.places.insert({list[i], {category.number, i}});
    }
    return made;
  }();
  return lists;
}

const char* TextIn(const names::Texts& texts, CKvDTLanguage language) {
  return language > kRussian ? nullptr : texts[static_cast<std::size_t>(language)];
}

bool HasCategory(CKvDTLanguage language, std::int32_t category) {
  using enum names::CategoryNumber;
  constexpr std::int32_t kNotInRussian[] = {kComposites, kPlant, kElectrical, kSecondSheetMetal, kStacking};
  if (language == kItalian) return category != kElectrical;
  return language < kRussian || (language == kRussian && std::ranges::count(kNotInRussian, category) == 0);
}

// These rows hold a text of no characters.
bool IsBlank(DesignTableName name, CKvDTLanguage language) {
  if (name.category == names::kElectrical)
    return language == kChinese && name.index >= 255 && name.index <= 257;
  if (name.category != names::kSheetMetal || language == kEnglish) return false;
  return name.index == 42 || name.index == 98 || (name.index == 96 && language == kKorean);
}

std::string EnglishText(DesignTableName place, std::string_view name) {
  // "OriginX" to "ZAxisZ" are the coordinates of a point or an axis.
  if (place.category == names::kAxisSystem && place.index >= 2 && place.index <= 13) {
    return std::string(name).insert(name.size() - 1, 1, '\\');
  }
  constexpr std::pair<std::int32_t, std::int32_t> kCatalogOfCategory[] = {
      {names::kProduct, 10}, {names::kPartDesign, 9}, {names::kAssembly, 28}, {names::kSurface, 0}};
  for (const auto& [category, catalog] : kCatalogOfCategory) {
    if (category != place.category) continue;
    if (auto shown = CKvFeatureNameTable(0).FindDisplayName(catalog, name)) return *shown;
  }
  return std::string(FillerDisplayName(name));
}

}  // namespace

std::optional<DesignTableName> LookupDesignTableName(std::string_view name) {
  const auto found = Lists().places.find(name);
  return found == Lists().places.end() ? std::nullopt : std::optional(found->second);
}

std::optional<std::string> GetDesignTableDisplayName(DesignTableName name, CKvDTLanguage language) {
  const auto list = Lists().byCategory.find(name.category);
  if (list == Lists().byCategory.end() || name.index >= list->second.size() ||
      !HasCategory(language, name.category)) {
    return std::nullopt;
  }
  const std::string_view internalName = list->second[name.index];
  for (const names::Row& row : names::kRows) {
    if (row.category != name.category || row.name != internalName) continue;
    const char* text = TextIn(row.texts, language);
    return text == nullptr ? std::nullopt : std::optional<std::string>(text);
  }
  return IsBlank(name, language) ? "" : EnglishText(name, internalName);
}

std::string TranslateDesignTableName(std::string_view name, CKvDTLanguage language) {
  const auto place = LookupDesignTableName(name);
  return (place ? GetDesignTableDisplayName(*place, language) : std::nullopt).value_or(std::string(name));
}

const char* GetDefaultBodyDisplayName(const CKvSpecObject* object, CKvDTLanguage language) {
  const char* type = CKvSpecObject::GetLateTypeName(object);
  if (language > kRussian) return type;
  if (EqualTexts(type, "HybridBody") || EqualTexts(type, "MechanicalTool")) {
    return TextIn(names::kBody, language);
  }
  if (!EqualTexts(type, "Open_body")) return type;
  const bool isOrdered = CKvSpecObject::FindInt(object, "_Type") == 1;
  return TextIn(isOrdered ? names::kOrderedGeometricalSet : names::kGeometricalSet, language);
}

const char* GetConstraintDisplayName(CKvDTLanguage language, std::int32_t kind) {
  constexpr std::int32_t kLastTranslatedKind = 19;
  static_assert(std::size(names::kConstraints) == kConstraintKinds);
  if (kind < 0 || kind >= kConstraintKinds) return nullptr;
  return TextIn(names::kConstraints[kind], kind > kLastTranslatedKind ? kEnglish : language);
}

}  // namespace norvlumo
