#include "norvlumo/containers/properties/document_property.h"

#include <algorithm>
#include <span>

#include "norvlumo/containers/document_locator.h"
#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/properties/property_writer.h"
#include "norvlumo/containers/stream_numbers.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/records/catalogs.h"
#include "norvlumo/session/document.h"

using norvlumo::DocumentLocator;
using norvlumo::PropertyWriter;
using namespace norvlumo::releases;
namespace catalog_ids = norvlumo::catalog_ids;
namespace catalogs = norvlumo::catalogs;

namespace {

struct DocumentLink {
  std::string_view name = {};
  std::string_view identifier = {};
  std::uint32_t uses = 1;  // by catalogs: how many of their features a new document needs
  std::uint16_t products = 0;
  std::string_view type = "feat";
  std::string_view composed = {};  // hex text, in place of all others
};

constexpr std::string_view kByName = "";

constexpr DocumentLink kPartCatalogs[] = {
    {catalogs::kLiterals, kByName, 2},
    {catalogs::kProductModel, kByName},
    {"MechMod.feat", kByName, 2},
    {"AsmCst.feat", kByName},
    {"MechMod.feat", catalog_ids::kMechanicalModeler, 14},
    {"CATHybridShape.feat", kByName},
    {"CATHybridShape.feat", catalog_ids::kHybridShape, 12},
    {catalogs::kProductModel, catalog_ids::kProductModel, 6, 1},
    {catalogs::kLiterals, catalog_ids::kLiterals, 6},
    {catalogs::kMaterialExtensions, kByName, 2},
};

constexpr DocumentLink kProductCatalogs[] = {
    {catalogs::kLiterals, kByName},
    {catalogs::kProductModel, kByName},
    {"MechMod.feat", kByName},
    {"AsmCst.feat", kByName},
    {catalogs::kProductModel, catalog_ids::kProductModel, 4, 1},
};

constexpr DocumentLink kMaterialCatalogs[] = {
    {catalogs::kMaterialExtensions, kByName},
    {"Material.feat", kByName},
    {catalogs::kObjectSpecs, kByName},
    {catalogs::kObjectSpecs, catalog_ids::kObjectSpecs, 2},
    {"Material.feat", catalog_ids::kMaterial, 6},
    {catalogs::kMaterialExtensions, catalog_ids::kMaterialExtensions, 2},
    {"AnalysisMaterial.feat", catalog_ids::kAnalysis, 6},
    {catalogs::kDrafting, catalog_ids::kDrafting, 4},
    {"", kByName, 4, 0, "CATUnloadable"},
    {catalogs::kLiterals, catalog_ids::kLiterals, 2},
};

constexpr DocumentLink kCameraCatalogs[] = {
    {catalogs::kCameras, kByName},
    {catalogs::kCameras, catalog_ids::kCameras, 2},
};
constexpr DocumentLink kSectionCatalogs[] = {
    {catalogs::kSections, kByName},
    {catalogs::kSections, catalog_ids::kSections, 6},
};
constexpr DocumentLink kSceneCatalogs[] = {
    {catalogs::kScenes, kByName},
    {catalogs::kScenes, catalog_ids::kScenes, 2},
};
constexpr DocumentLink kNewSceneCatalogs[] = {
    {catalogs::kNewScenes, kByName, 1, 0, "CATfct"},
    {catalogs::kNewScenes, catalog_ids::kNewScenes, 4, 0, "CATfct"},
};
constexpr DocumentLink kParameterCatalogs[] = {{catalogs::kLiterals, catalog_ids::kLiterals, 2}};
// Of annotations, when no materials have brought them.
constexpr DocumentLink kDraftingSpecCatalogs[] = {
    {catalogs::kDrafting, catalog_ids::kDrafting, 16},
    {catalogs::kObjectSpecs, kByName},
    {catalogs::kObjectSpecs, catalog_ids::kObjectSpecs, 2},
};
constexpr DocumentLink kDraftingCatalogs[] = {
    {catalogs::kDrafting, kByName, 2},
    {catalogs::kSketch, kByName, 2},
    {catalogs::kWireframe, kByName, 2},
    {catalogs::kSketch, catalog_ids::kSketch, 2},
};

using Links = std::vector<DocumentLink>;

void Append(Links& links, std::span<const DocumentLink> more) {
  links.insert(links.end(), more.begin(), more.end());
}
void Append(Links& links, const norvlumo::DocumentLinks& more) {
  for (const std::string& text : more.Texts()) links.push_back({.composed = text});
}

void AppendProductCatalogs(Links& links, const CCatiaV5File& product) {
  const norvlumo::ContentFlags& content = product.content;
  if (content.productNamedViews) Append(links, kCameraCatalogs);
  if (content.materials) {
    Append(links, kMaterialCatalogs);
    Append(links, product.materialLinks);
  }
  if (content.sections) Append(links, kSectionCatalogs);
  if (content.scenes) {
    const bool newScenes = norvlumo::ProductStreamNumbers::HasNewScenes(product.release);
    Append(links, newScenes ? kNewSceneCatalogs : kSceneCatalogs);
  }
  if ((content.addedProperties && !content.materials) || content.parameters || content.annotations) {
    Append(links, kParameterCatalogs);
  }
  if (content.annotations) {
    if (!content.materials) Append(links, kDraftingSpecCatalogs);
    Append(links, kDraftingCatalogs);
  }
}

std::string_view ExtensionOf(std::string_view fileName) {
  const std::size_t dot = fileName.find_last_of("./\\");
  return dot == std::string_view::npos || fileName[dot] != '.' ? "" : fileName.substr(dot + 1);
}

bool HasIdentifier(std::string_view digits) {
  return digits.find_first_not_of('F') != std::string_view::npos;
}

// As documents refer to it: in its own spelling for a part or product, in small letters for a file without
// an identifier.
std::string LinkedExtension(std::string_view fileName, bool hasIdentifier) {
  std::string small = norvlumo::InSmallLetters(ExtensionOf(fileName));
  if (!hasIdentifier) return small;
  if (small == "catpart") return "CATPart";
  return small == "catproduct" ? "CATProduct" : std::string(ExtensionOf(fileName));
}

void BeginEntry(PropertyWriter& writer, const DocumentLocator& locator) {
  const std::vector<std::uint8_t> bytes = Compose(locator);
  writer.Begin(0xE0, 3).Number(static_cast<std::uint32_t>(bytes.size())).SingleBytes(bytes);
}

void EndEntry(PropertyWriter& writer, std::uint32_t uses, std::uint16_t products) {
  writer.End().Number(0).Number(0).Number(uses, 0x23).ShortNumber(products).ShortNumber(0).End();
}

// The document's own entry, its links, and their numbers.
std::uint32_t AppendStream(CCatiaV5File& document, std::string_view fileName,
                           std::span<const DocumentLink> links) {
  const bool isPart = document.IsPart();
  const auto count = static_cast<std::uint32_t>(links.size() + (isPart ? document.links.Count() : 0));

  PropertyWriter writer;
  writer.Class("CATDocumentProperty").Begin(0x80, 1).Number(2).Number(count);
  writer.Class("CATSymbolProperty").Begin(0xE0, 2).Number(2).Class("CATOctetArray");
  BeginEntry(writer, {.name = fileName, .type = ExtensionOf(fileName)});
  EndEntry(writer, 0, 0);
  for (const DocumentLink& link : links) {
    if (!link.composed.empty()) {
      writer.Hex(link.composed);
      continue;
    }
    writer.Begin(0xE0, 2).Number(2);
    BeginEntry(writer, {link.name, link.identifier, link.type});
    // What was added to a part begins with the end of the link before it.
    if (isPart && &link == &links.back()) {
      for (const std::string& text : document.links.Texts()) writer.Hex(text);
    }
    EndEntry(writer, link.uses, link.products);
  }
  const std::uint8_t numberTag = document.IsProduct() || (isPart && document.release < kR17) ? 0x22 : 0x24;
  for (std::uint32_t number = 1; number <= count; ++number) writer.Number(number, numberTag);

  const std::vector<std::uint8_t> bytes = writer.End().Finish();
  return document.output.AppendStream(std::string(norvlumo::kDocumentProperty), bytes).size;
}

}  // namespace

int CCatDocProperty::AddLink(std::string_view fileName, std::string_view identifier) {
  const auto known = linksByName_.find(fileName);
  if (known != linksByName_.end()) {
    ++links_[known->second].uses;
  } else {
    linksByName_.emplace(fileName, links_.size());
    links_.push_back({std::string(fileName), std::string(identifier),
                      LinkedExtension(fileName, HasIdentifier(identifier))});
  }
  return LinkCount();
}

const std::string* CCatDocProperty::FindLinkIdentifier(std::string_view fileName) const {
  const auto known = linksByName_.find(fileName);
  return known == linksByName_.end() ? nullptr : &links_[known->second].identifier;
}

norvlumo::CatalogLinks CCatDocProperty::FindCatalog(const CCatiaV5File& product,
                                                    std::string_view catalog) const {
  Links links;
  Append(links, kProductCatalogs);
  AppendProductCatalogs(links, product);
  norvlumo::CatalogLinks found;
  for (int place = 1; const DocumentLink& link : links) {
    // The components stand behind the catalogs of every product.
    const int number = place + (place > std::ssize(kProductCatalogs) ? LinkCount() : 0);
    ++place;
    if (link.name != catalog) continue;
    int& first = link.identifier == kByName ? found.byName : found.byIdentifier;
    if (first == 0) first = number;
    if (link.identifier != kByName) found.lastByIdentifier = number;
  }
  return found;
}

std::uint32_t CCatDocProperty::Write(CCatiaV5File& document) const {
  if (document.IsPart()) return AppendStream(document, fileName_, kPartCatalogs);
  if (document.IsProduct()) return WriteLinks(document);
  Links links;
  Append(links, kMaterialCatalogs);
  Append(links, document.links);
  return AppendStream(document, fileName_, links);
}

std::uint32_t CCatDocProperty::WriteLinks(CCatiaV5File& product) const {
  constexpr std::uint32_t kUsesOfComponent = 3;
  Links links;
  Append(links, kProductCatalogs);
  links.back().uses += kUsesOfComponent * static_cast<std::uint32_t>(links_.size());
  for (const Link& link : links_) {
    if (HasIdentifier(link.identifier)) {
      const auto products = static_cast<std::uint16_t>(std::min(link.uses, 0xFFFFU));
      links.push_back({link.fileName, link.identifier, kUsesOfComponent * link.uses, products, link.type});
    } else {
      links.push_back({.name = link.fileName, .type = link.type});
    }
  }
  AppendProductCatalogs(links, product);
  if (product.content.annotations) Append(links, product.links);
  return AppendStream(product, fileName_, links);
}
