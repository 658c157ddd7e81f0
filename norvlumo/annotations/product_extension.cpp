#include "norvlumo/annotations/product_extension.h"

#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/product_record.h"
#include "norvlumo/records/type_definition.h"

namespace norvlumo {
namespace {

constexpr std::string_view kExtensionName = "CATTPSExtension";

constexpr FeatureKind kExtension{.kind = ObjectKind::kExtension,
                                 .name = kExtensionName,
                                 .className = kExtensionName,
                                 .classKind = 7,
                                 .classFlags = kUnused};
constexpr FeatureKind kExtensionLink{.kind = ObjectKind::kExtension,
                                     .name = kExtensionName,
                                     .className = kExtensionName,
                                     .classKind = 6,
                                     .classFlags = kNumbered | kUnused};
constexpr FeatureKind kExtensionList{.name = "CATSpecXMan",
                                     .className = "CATSpecXMan",
                                     .classFlags = kNumbered | kUnused,
                                     .type = {catalogs::kObjectSpecs, "CATSpecXMan"}};

// The one that it is derived from. V5R21 and V5R22 name it by its identifier, too.
std::string ExtensionType(Release release) {
  const std::string byIndex =
      TypeDefinition(catalogs::kObjectSpecs, TypeNamed(catalogs::kObjectSpecs, "FeatExt"), release);
  return "E5" + (release < kR21 ? byIndex : DefinitionByIdentifier(byIndex, release).value());
}

void WriteAnnotationCatalog(const FeatureStream& features) {
  for (const std::string_view name :
       {kCatalogManagerType, std::string_view("catalogManager"), {"catalogLinks"}, {}}) {
    features.stream.dictionary.names.Add(name);
  }
  WriteCatalogManager(features, {catalogs::kLiterals});
}

// It is a type itself.
void WriteTPSExtension(const FeatureStream& features) {
  SpecDictionary& dictionary = features.stream.dictionary;
  dictionary.types.Add(kExtensionName);
  FeatureRecord extension(features, kExtension);
  SpecObjectRecord& object = extension.entry.object;
  object.typeIndex = kNoTypeIndex;
  extension.Attributes({{"TPSSets", {0, kList | kLink}}});
  object.catalog = features.links.ByIdentifier(catalogs::kObjectSpecs);
  object.catalogUses = 1;
  extension.entry.data.size = kStartupData;
  extension.entry.data.firstHex =
      EncodeNameIndex(dictionary.names.Number(kExtensionName)).append(ExtensionType(features.release)) +
      EncodeInteger(object.catalog);
  extension.Append();
}

void WriteTPSExtensionLink(const FeatureStream& features) {
  FeatureRecord link(features, kExtensionLink);
  link.entry.object.typeTag = static_cast<std::uint8_t>(0x81 + link.number - 1);  // the extension
  link.entry.object.typeIndex =
      static_cast<std::uint32_t>(features.stream.dictionary.types.Find(kExtensionName));
  const std::string set = ObjectLink(features.identity.Of(product_containers::kTolerancing).hex,
                                     static_cast<std::uint32_t>(link.number + 2), kUndated);
  link.Attributes({{"TPSSets", {1, kList | kLink}, "828181" + set + "81FE"}});
  link.entry.data.size = kOwnedData;
  link.entry.data.firstHex = link.TypeNumber() + EncodeInteger(link.number + 1);
  link.Append();
}

void WriteSpecExtensionList(const FeatureStream& features) {
  FeatureRecord list(features, kExtensionList);
  list.Attributes({{"ListOfExtensions", {1, kList | kComponent}}});
  list.entry.data.size = kOwnedData;
  list.entry.data.firstHex =
      list.TypeNumber() + features.identity.LinkTo(product_containers::kProduct, kRootProduct) + "81";
  list.entry.data.Link("ListOfExtensions", std::vector{list.number - 1});
  list.Append();
}

}  // namespace

void WriteAnnotationSetRecords(const FeatureStream& features) {
  WriteAnnotationCatalog(features);
  WriteTPSExtension(features);
  WriteTPSExtensionLink(features);
  WriteSpecExtensionList(features);
}

}  // namespace norvlumo
