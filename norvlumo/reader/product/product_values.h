// Values that a product and its objects hand out.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "norvlumo/reader/core/spec/spec_property.h"

// The x, y and z axes of an instance, then its origin in millimetres, all in the coordinates of its parent.
using KvPlacement = std::array<double, 12>;
inline constexpr KvPlacement kIdentityPlacement{1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0};

inline constexpr KvRgb kUnsetColor{-1, -1, -1};

// Of a container; a document is known by that of its main container. It is no key: documents that were saved
// under another name, and changed since, share it, and often lie side by side.
using KvIdentifier = std::array<std::uint8_t, 16>;

// What an application has attached to an instance. Texts are the document's.
struct ExtensionAttributeStruct {
  enum Discipline : std::int32_t { kPiping = 1, kHanger, kMultiDiscipline, kEquipment, kElectrical, kHvac };

  const char* name = nullptr;
  Discipline discipline = kPiping;
  std::variant<std::monostate, std::int32_t, double, const char*> value;  // its index is the value type
};

// Files by the names that are stored, not those that were found.
struct KvLinkNames {
  std::optional<std::string> own;
  std::vector<std::string> representations;
};
