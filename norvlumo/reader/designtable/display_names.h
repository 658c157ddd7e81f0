// The names under which the paths of design tables show features, attributes, bodies and constraints.
// Documents do not hold them. Where a text is not known the English one stands for it, and for that the name
// in the part's tree, or the internal name without "GSM". Nothing falls back where a language has no text.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/reader/designtable/kv_design_table.h"

namespace norvlumo {

struct DesignTableName {
  std::int32_t category;  // 1 to 14
  std::size_t index;

  friend bool operator==(const DesignTableName&, const DesignTableName&) = default;
};

// Of a name in several categories, the first in their order of search.
std::optional<DesignTableName> LookupDesignTableName(std::string_view name);
std::optional<std::string> GetDesignTableDisplayName(DesignTableName name, CKvDTLanguage language);
// Both steps; the name itself where they give nothing.
std::string TranslateDesignTableName(std::string_view name, CKvDTLanguage language);

// The late type name for any other object, and in a language that does not exist.
const char* GetDefaultBodyDisplayName(const CKvSpecObject* object, CKvDTLanguage language);

inline constexpr std::int32_t kConstraintKinds = 22;
// Null for a kind or a language that does not exist. The last two kinds are English in any language.
const char* GetConstraintDisplayName(CKvDTLanguage language, std::int32_t kind);

}  // namespace norvlumo
