#include "norvlumo/records/feature_type.h"

#include <algorithm>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/type_dates.h"
#include "norvlumo/format/type_table.h"
#include "norvlumo/records/catalogs.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// From here on a type list at the head of the stream names the catalogs, and definitions don't.
constexpr Release kFirstWithTypeList = kR21;

std::optional<TypeIdentifier> IdentifierOf(std::string_view catalog, std::uint32_t index) {
  const auto identifier = FindTypeIdentifier(catalog, index);
  if (identifier || catalog != FeatureCatalogs()[kLiteralCatalogIndex]) return identifier;
  const auto found = std::ranges::find_if(Magnitudes(), [index](const Magnitude& magnitude) {
    return magnitude.typeIndex == index && !magnitude.hasFillers;
  });
  return found == Magnitudes().end() ? std::nullopt : std::optional(found->typeIdentifier);
}

bool TakeKnownType(SpecObjectRecord& object, std::string_view name, int link,
                   const SpecDictionary& dictionary) {
  const int known = dictionary.types.Find(name);
  if (known < 0) return false;
  object.referenceFlag = SpecObjectRecord::kTypeByNumber;
  object.dataBlock = EncodeInteger(known);
  object.catalog = link;
  object.typeIndex = static_cast<std::uint32_t>(known);
  return true;
}

void DefineNewType(SpecObjectRecord& object, std::string_view name, int link, std::string_view definition,
                   SpecDictionary& dictionary, Release release) {
  dictionary.types.Add(name);
  object.dataBlock = DatedDefinition(definition, release);
  if (release < kFirstWithTypeList) object.dataBlock += EncodeInteger(link);
  object.typeDetail = static_cast<std::uint32_t>(link);
  object.catalog = link;
  object.typeIndex = static_cast<std::uint32_t>(dictionary.types.Find(name));
}

}  // namespace

std::string DatedDefinition(std::string_view definition, Release release) {
  constexpr std::size_t kLength = 8, kDate = 8;  // digits
  std::string dated(definition);
  if (dated.size() < kLength + kDate) return dated;
  // Of most values; the others have their own.
  constexpr ByRelease<std::string_view> kDateOfValues{{kR10, "00000000"}, {kR14, "54263E40"},
                                                      {kR16, "8024EE42"}, {kR18, "00000000"},
                                                      {kR29, "01000000"}, {kR30, "00000000"}};
  const std::size_t end = dated.size() - kDate;
  const std::string_view type = definition.substr(kLength, end - kLength);
  std::string_view date = DateOfType(type, release);
  if (date.empty() && type.substr(4).starts_with(catalogs::kLiterals.identifier))
    date = kDateOfValues[release];
  return date.empty() ? dated : dated.replace(end, kDate, date);
}

std::optional<std::string> DefinitionByIdentifier(std::string_view definition, Release release) {
  constexpr std::string_view kByIndex = "2E0000001103";
  constexpr std::size_t kCatalog = 10, kCatalogDigits = 34, kIndex = 58, kIndexDigits = 8;
  if (!definition.starts_with(kByIndex)) return std::string(definition);

  const std::string_view catalog = definition.substr(kCatalog, kCatalogDigits);
  const std::vector<std::uint8_t> index = HexToBytes(definition.substr(kIndex, kIndexDigits));
  const auto identifier = IdentifierOf(catalog, LoadNumber<std::uint32_t>(index.data(), ByteOrder::kLittle));
  if (!identifier) return std::nullopt;
  std::string digits;
  for (const std::uint32_t word : *identifier) AppendHexNumber(digits, word, ByteOrder::kBig);
  return DatedDefinition(
      IdentifiedTypeDefinition(catalog.substr(2), digits, definition.substr(definition.size() - 8)), release);
}

void SetType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary, Release release) {
  if (!TakeKnownType(object, type.name, type.link, dictionary)) DefineType(object, type, dictionary, release);
}

void SetLiteralType(SpecObjectRecord& object, std::string_view name, int link, std::string_view definition,
                    SpecDictionary& dictionary, Release release) {
  if (!TakeKnownType(object, name, link, dictionary))
    DefineNewType(object, name, link, definition, dictionary, release);
}

void DefineType(SpecObjectRecord& object, const FeatureType& type, SpecDictionary& dictionary,
                Release release) {
  DefineNewType(object, type.name, type.link, TypeDefinition(type.catalog.identifier, type.index, type.mark),
                dictionary, release);
}

void AddStandardValues(SpecEntry& entry, Release release) {
  if (release > kR16) return;
  const std::string_view owner = release == kR10 || release == kR13 ? "81" : "8F";
  if (release < kR14) entry.AddValue("CreationDate", "81");
  entry.AddValue("Identifier", owner);
  entry.AddValue("OwnerName", owner);
}

}  // namespace norvlumo
