/*
 * Builds the hex text that defines a catalog type, either by its index or by its identifier, and
 * turns the first form into the second. The conversion reads the catalog and the index back out of
 * the text and looks up the date anew for the full release, whereas the index form stops at the
 * dates of R22.
 */
#include "norvlumo/records/type_definition.h"

#include <algorithm>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/type_table.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/type_dates.h"

namespace norvlumo {
namespace {

std::optional<TypeIdentifier> IdentifierOf(Catalog catalog, std::uint32_t index) {
  const auto identifier = FindTypeIdentifier(catalog, index);
  // Only kLiterals has a second source: types that the type table does not know are searched among
  // the magnitudes.
  if (identifier || catalog != catalogs::kLiterals) return identifier;
  const auto found = std::ranges::find(Magnitudes(), index, &Magnitude::typeIndex);
  return found == Magnitudes().end() ? std::nullopt : std::optional(found->typeIdentifier);
}

std::string Define(Catalog catalog, std::uint32_t index, const TypeIdentifier& identifier, Release release) {
  std::string definition = "3B0000001103";
  definition.append(kCatalogFiles[catalog].identifier).append("1400000012000210");
  for (const std::uint32_t word : identifier) AppendHexNumber(definition, word, ByteOrder::kBig);
  return definition.append("000C0000000000000000000004").append(DateOfType(catalog, index, release));
}

}  // namespace

std::string TypeDefinition(Catalog catalog, std::uint32_t index, Release release) {
  const std::string_view date = DateOfType(catalog, index, std::min(release, kR22));
  // The first byte of a link is the object's reference flag.
  return BareObjectLink(kCatalogFiles[catalog].identifier, index, date).erase(0, 2);
}

std::optional<std::string> DefinitionByIdentifier(std::string_view definition, Release release) {
  constexpr std::string_view kByIndex = "2E0000001103";
  constexpr std::size_t kCatalogDigits = 32, kIndex = 58, kIndexDigits = 8;
  // Text in another form comes back unchanged. That includes the result of Define, which starts
  // with 3B, so converting twice does no harm.
  if (!definition.starts_with(kByIndex)) return std::string(definition);

  const auto catalog = FindCatalog(definition.substr(kByIndex.size(), kCatalogDigits));
  if (!catalog) return std::nullopt;
  // The index is stored with its lowest byte first: "0A000000" is 10. The text must reach digit
  // 66, or fewer than the four bytes read here are there.
  const std::vector<std::uint8_t> bytes = HexToBytes(definition.substr(kIndex, kIndexDigits));
  const auto index = LoadNumber<std::uint32_t>(bytes.data(), ByteOrder::kLittle);
  const auto identifier = IdentifierOf(*catalog, index);
  return identifier ? std::optional(Define(*catalog, index, *identifier, release)) : std::nullopt;
}

}  // namespace norvlumo
