#include "norvlumo/reader/core/spec/spec_types.h"

#include <algorithm>
#include <utility>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/type_table.h"

namespace {

constexpr std::size_t kIdentifierSize = 17;

std::int32_t FindCatalog(std::span<const std::uint8_t> identifier) {
  const auto catalogs = norvlumo::FeatureCatalogs();
  const auto found = std::find(catalogs.begin(), catalogs.end(), norvlumo::BytesToHex(identifier));
  return found == catalogs.end() ? SpecType::kUnknownCatalog
                                 : static_cast<std::int32_t>(found - catalogs.begin());
}

}  // namespace

SpecType ClassifyStartup(std::span<const std::uint8_t> startupLink, std::int32_t linkNumber,
                         std::int32_t release, const SpecDocument* document) {
  constexpr std::int32_t kFirstReleaseWithNumbers = 23;
  constexpr std::size_t kIndex = 25;
  constexpr std::size_t kFirstNumber = 30;
  constexpr std::size_t kSecondNumber = 38;
  using norvlumo::ByteOrder;

  SpecType type;
  if (startupLink.size() <= kIdentifierSize) return type;
  auto identifier = startupLink.subspan(1, kIdentifierSize);
  if (std::all_of(identifier.begin() + 1, identifier.end(), [](std::uint8_t byte) { return byte == 0; })) {
    if (document != nullptr) identifier = document->GetLinkIdentifier(linkNumber);
  }
  type.catalog = FindCatalog(identifier);
  if (type.catalog == SpecType::kUnknownCatalog) return type;

  const auto number = [&](std::size_t offset, ByteOrder order) {
    return norvlumo::LoadNumber<std::uint32_t>(&startupLink[offset], order);
  };
  if (release < kFirstReleaseWithNumbers) {
    if (startupLink.size() >= kIndex + sizeof(std::uint32_t)) {
      type.index = static_cast<std::int32_t>(number(kIndex, ByteOrder::kLittle));
    }
  } else if (startupLink.size() >= kSecondNumber + sizeof(std::uint32_t)) {
    type.index = LookupTypeIndex(type.catalog, number(kFirstNumber, ByteOrder::kBig),
                                 number(kSecondNumber, ByteOrder::kBig));
  }
  return type;
}

std::int32_t LookupTypeIndex(std::int32_t catalog, std::uint32_t first, std::uint32_t second) {
  const auto types = norvlumo::CatalogTypes();
  const auto found = std::find_if(types.begin(), types.end(), [&](const norvlumo::CatalogType& type) {
    return type.catalog == catalog && type.first != 0 && type.first == first && type.second == second;
  });
  if (found != types.end()) return found->index;
  if (catalog != norvlumo::kLiteralCatalog) return -1;
  for (const norvlumo::Magnitude& magnitude : norvlumo::Magnitudes()) {
    if (magnitude.typeIdentifier[1] == first && magnitude.typeIdentifier[3] == second) {
      return magnitude.typeIndex;
    }
  }
  return -1;
}

const char* GetLateTypeName(const SpecType& type) {
  constexpr std::int32_t kBroken = 0;
  constexpr std::int32_t kManager = 1;

  if (type.catalog < 0 || type.catalog >= SpecType::kUnknownCatalog) return nullptr;
  if (type.index == kBroken) return "CATSpecObject_Broken";
  const auto types = norvlumo::CatalogTypes();
  const auto found = std::lower_bound(types.begin(), types.end(), type,
                                      [](const norvlumo::CatalogType& row, const SpecType& sought) {
                                        return std::pair<int, int>(row.catalog, row.index) <
                                               std::pair<int, int>(sought.catalog, sought.index);
                                      });
  if (found != types.end() && SpecType{found->catalog, found->index} == type) return found->name;
  if (type.index == kManager) return "catalogManager";
  if (type.catalog != norvlumo::kLiteralCatalog) return nullptr;
  for (const norvlumo::Magnitude& magnitude : norvlumo::Magnitudes()) {
    if (magnitude.typeIndex == type.index) return magnitude.name.data();
  }
  return nullptr;
}
