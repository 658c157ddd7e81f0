#include "norvlumo/reader/core/spec/spec_types.h"

#include <algorithm>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/format/type_table.h"

namespace {

constexpr std::size_t kIdentifierSize = 17;  // with the byte that tells its kind
constexpr std::uint8_t kContainer = 3;

norvlumo::Catalog FindCatalog(std::span<const std::uint8_t> identifier) {
  if (identifier.empty() || identifier.front() != kContainer) return SpecType::kUnknownCatalog;
  const auto catalog = norvlumo::FindCatalog(norvlumo::BytesToHex(identifier.subspan(1)));
  return catalog.value_or(SpecType::kUnknownCatalog);
}

// A filler may be the index or number of a type that is not known, so it never outvotes a stored name.
const norvlumo::Magnitude* FindMagnitude(const char* storedName, auto isSought) {
  for (const norvlumo::Magnitude& magnitude :
       norvlumo::Magnitudes().first(norvlumo::kFirstGeneralMagnitude)) {
    if (magnitude.hasFillers && norvlumo::HasText(storedName) ? magnitude.name == storedName
                                                              : isSought(magnitude)) {
      return &magnitude;
    }
  }
  return nullptr;
}

}  // namespace

SpecType ClassifyStartup(std::span<const std::uint8_t> startupLink, std::int32_t linkNumber,
                         norvlumo::Release release, const SpecDocument* document, const char* storedName) {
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
  if (release < norvlumo::kR23) {
    if (startupLink.size() >= kIndex + sizeof(std::uint32_t)) {
      type.index = static_cast<std::int32_t>(number(kIndex, ByteOrder::kLittle));
    }
  } else if (startupLink.size() >= kSecondNumber + sizeof(std::uint32_t)) {
    type.index = LookupTypeIndex(type.catalog, number(kFirstNumber, ByteOrder::kBig),
                                 number(kSecondNumber, ByteOrder::kBig), storedName);
  }
  return type;
}

std::int32_t LookupTypeIndex(std::int32_t catalog, std::uint32_t first, std::uint32_t second,
                             const char* storedName) {
  if (catalog == norvlumo::catalogs::kStyling) return -1;
  if (const auto index = norvlumo::FindTypeByNumbers(catalog, first, second)) return *index;
  if (catalog == norvlumo::catalogs::kLiterals) {
    const auto* found = FindMagnitude(storedName, [&](const norvlumo::Magnitude& magnitude) {
      return magnitude.typeIdentifier[1] == first && magnitude.typeIdentifier[3] == second;
    });
    if (found != nullptr) return found->typeIndex;
  }
  return norvlumo::HasText(storedName) ? norvlumo::FindTypeByStoredName(catalog, storedName).value_or(-1)
                                       : -1;
}

const char* GetLateTypeName(const SpecType& type, const char* storedName) {
  constexpr std::int32_t kBroken = 0;
  constexpr std::int32_t kManager = 1;

  if (type.catalog >= SpecType::kUnknownCatalog) return nullptr;
  if (type.index == kBroken) return "CATSpecObject_Broken";
  const auto types = norvlumo::CatalogTypes(type.catalog);
  const auto row = std::ranges::lower_bound(types, type.index, {}, &norvlumo::CatalogType::index);
  if (row != types.end() && row->index == type.index) return row->name;
  if (type.index == kManager) return "catalogManager";
  if (type.catalog == norvlumo::catalogs::kLiterals) {
    const auto* found = FindMagnitude(
        storedName, [&](const norvlumo::Magnitude& magnitude) { return magnitude.typeIndex == type.index; });
    if (found != nullptr) return found->name.data();
  }
  return norvlumo::HasText(storedName) ? storedName : nullptr;
}
