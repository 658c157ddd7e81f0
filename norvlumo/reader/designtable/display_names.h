// The names under which the paths of design tables show features, attributes, bodies and constraints, in the
// code page of the language. Documents do not hold them. No language falls back on another. A text comes to
// nothing where the system lacks the code page.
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
std::optional<std::string> GetDefaultBodyDisplayName(const CKvSpecObject* object, CKvDTLanguage language);

inline constexpr std::int32_t kConstraintKinds = 22;
// Nothing for a kind or a language that does not exist. The last two kinds are English in any language.
std::optional<std::string> GetConstraintDisplayName(CKvDTLanguage language, std::int32_t kind);

}  // namespace norvlumo
