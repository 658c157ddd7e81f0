// The stream "CATStorageProperty": what is stored, its name, and its identifier. A document has two of them,
// one for itself and one for the application that wrote it; every container has one. From V5R14 on it has its
// second form, with the bytes of identifiers in one piece.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "norvlumo/containers/properties/property_writer.h"

namespace norvlumo {

enum class Stored : std::uint8_t { kApplication = 1, kDocument = 2, kContainer = 3 };

struct StorageProperty {
  Stored kind = Stored::kContainer;
  std::string_view type;
  std::string_view name;
  std::string_view identifier = {};  // 32 hex digits; none for an application
  Release release;                   // of the document
};

std::vector<std::uint8_t> Compose(const StorageProperty& property);

}  // namespace norvlumo
