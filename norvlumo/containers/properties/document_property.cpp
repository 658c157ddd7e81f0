/*
 * Composes the stream that lists the documents a document refers to. The uses of a link are summed
 * from the spec streams and from the link's own references, and links without uses are dropped.
 * The document itself is then written first, the remaining links follow in the order of their
 * numbers, and the numbers close the stream.
 */
#include "norvlumo/containers/properties/document_property.h"

#include <algorithm>
#include <map>
#include <span>

#include "norvlumo/containers/properties/property_writer.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

// By the numbers of the links. A catalog that is linked by name has its uses from the managers that list it,
// one that is linked by identifier from the objects whose types it defines.
std::map<int, std::uint32_t> CountCatalogUses(const SpecStreams& streams) {
  // Sorted by link number, which gives the link objects and the list of numbers at the end the
  // same order.
  std::map<int, std::uint32_t> uses;
  streams.ForEach([&](const SpecStream& stream) {
    for (const int link : stream.listedCatalogs) ++uses[link];
    for (const auto& [link, count] : stream.catalogUses) uses[link] += static_cast<std::uint32_t>(count);
  });
  return uses;
}

void WriteLink(PropertyWriter& writer, std::span<const std::uint8_t> locator, std::uint32_t uses,
               std::uint32_t products) {
  // The field has 16 bits, so larger counts stop at 65535 instead of wrapping: 65536 would
  // otherwise become 0.
  const auto count = static_cast<std::uint16_t>(std::min(products, 0xFFFFU));
  // The first End closes only the locator's object. The one on the next line closes the object
  // that the caller must have begun.
  writer.Begin(0xE0, 3).Number(static_cast<std::uint32_t>(locator.size())).SingleBytes(locator).End();
  writer.Number(0).Number(0).Uses(uses).ShortNumber(count).ShortNumber(0).End();
}

std::string_view ExtensionOf(std::string_view fileName) {
  // Separators are searched along with the dot, so that a dot in a folder name does not count:
  // "a.b/c" stops at the slash and has no extension, "a/b.c" gives "c".
  const std::size_t dot = fileName.find_last_of("./\\");
  return dot == std::string_view::npos || fileName[dot] != '.' ? "" : fileName.substr(dot + 1);
}

}  // namespace

std::vector<std::uint8_t> ComposeDocumentProperty(CCatiaV5File& document) {
  // The root product leads to its catalog.
  document.links.CountProduct(document.links.ByIdentifier(catalogs::kProductModel));
  const std::vector<DocumentLink>& links = document.links.All();
  std::map<int, std::uint32_t> uses = CountCatalogUses(document.specStreams);
  // Indexing makes an entry even for a link with no uses, which the next line removes. Uses of 2,
  // 0 and 1 leave the numbers 1 and 3. This must happen before uses.size() is written as the
  // count.
  for (int number = 1; const DocumentLink& link : links) uses[number++] += link.references;
  std::erase_if(uses, [](const auto& use) { return use.second == 0; });

  PropertyWriter writer(document.release);
  writer.Class("CATDocumentProperty")
      .Begin(0x80, 1)
      .Number(2)
      .Number(static_cast<std::uint32_t>(uses.size()));
  // Class names stand only before the first object of their class, so the loop below begins its
  // objects without them. "CATOctetArray" belongs to the locator that WriteLink begins.
  writer.Class("CATSymbolProperty").Begin(0xE0, 2).Number(2).Class("CATOctetArray");
  const std::string& path = document.output.Path();
  WriteLink(writer, Compose({.name = path, .type = ExtensionOf(path)}), 0, 0);
  for (const auto& [number, count] : uses) {
    // Numbers start at 1, positions at 0. A spec stream that names a link beyond the list makes
    // at() throw.
    const DocumentLink& link = links.at(static_cast<std::size_t>(number) - 1);
    writer.Begin(0xE0, 2).Number(2);
    WriteLink(writer, link.locator, count, link.products);
  }
  constexpr std::uint8_t kNumberTag = 0x24, kOlderNumberTag = 0x22;
  for (const auto& [number, count] : uses)
    writer.Number(static_cast<std::uint32_t>(number), document.release < kR14 ? kOlderNumberTag : kNumberTag);
  return writer.End().Finish();
}

}  // namespace norvlumo
