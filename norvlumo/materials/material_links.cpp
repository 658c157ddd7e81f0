/*
 * Works out the link numbers that material records use. The three factories lay out the links to
 * the catalogs for their kind of document, and File and ShaderCatalog add others on demand.
 */
#include "norvlumo/materials/material_links.h"

namespace norvlumo {

// Five numbers count back from the unloadable link: 9 gives 4 to 8, and 10 for the literals. The
// factories must still set managed.
MaterialLinks::MaterialLinks(DocumentLinks& added, bool isOfPart, int unloadableLink)
    : managed{},
      objectSpecs(unloadableLink - 5),
      material(unloadableLink - 4),
      extension(unloadableLink - 3),
      analysis(unloadableLink - 2),
      drafting(unloadableLink - 1),
      unloadable(unloadableLink),
      literals(unloadableLink + 1),
      added_(&added),
      isOfPart_(isOfPart) {}

MaterialLinks MaterialLinks::OfPart(CCatiaV5File& part) {
  using namespace catalog_ids;
  constexpr int kLiteralsOfPart = 9, kExtensionByName = 10;
  int last = part.links.FindCatalog(FeatureCatalog::kMaterial);
  if (last < 0) {
    // The constructor's offsets rest on this order. If the eight links become 11 to 18,
    // ObjectSpecsModeler.feat by identifier is 13 and the unloadable one 18.
    last = part.links.AddCatalog(FeatureCatalog::kMaterial,
                                 {
                                     PartLinkText({"Material.feat"}, 2),
                                     PartLinkText({"ObjectSpecsModeler.feat"}, 1),
                                     PartLinkText({"ObjectSpecsModeler.feat", kObjectSpecs}, 1),
                                     PartLinkText({"Material.feat", kMaterial}, 2),
                                     PartLinkText({"MaterialExt.feat", kMaterialExtensions}, 6),
                                     PartLinkText({"AnalysisMaterial.feat", kAnalysis}, 2),
                                     PartLinkText({"DraftCatalog.feat", kDrafting}, 6),
                                     PartLinkText({.type = "CATUnloadable"}, 4),
                                 });
  }
  MaterialLinks links(part.links, true, last);
  links.managed = {1, kExtensionByName, last - 7, last - 6};
  links.literals = kLiteralsOfPart;
  return links;
}

// With first 21 the managed numbers are 1, 21, 22 and 23, the others run from 24 to 30, and an
// added link n becomes n + 20.
MaterialLinks MaterialLinks::OfProduct(CCatiaV5File& product, int first) {
  MaterialLinks links(product.materialLinks, false, first + 8);
  links.managed = {1, first, first + 1, first + 2};
  links.shift_ = first - 1;
  return links;
}

MaterialLinks MaterialLinks::OfLibrary(CCatiaV5File& library) {
  MaterialLinks links(library.links, false, 9);
  links.managed = {1, 2, 3, 4};
  return links;
}

std::string MaterialLinks::Text(const DocumentLocator& locator, std::uint32_t uses, LinkType type) const {
  return isOfPart_ ? PartLinkText(locator, 1, type) : ProductLinkText(locator, uses, type);
}

// A path asked for again gives the same link. The number is noted without the shift, which is
// added on return.
int MaterialLinks::File(const DocumentLocator& file) {
  int link = added_->FindPath(file.name);
  if (link < 0) {
    link = added_->Add(Text(file, 1, LinkType::kDocument));
    added_->NotePath(std::string(file.name), link);
  }
  return link + shift_;
}

// The result is the link by identifier, the last of the two, as with the catalogs of a part.
int MaterialLinks::ShaderCatalog() {
  if (const int known = added_->FindCatalog(FeatureCatalog::kShaders); known >= 0) return known + shift_;
  constexpr std::string_view kFile = "CATRmaCatalog.feat";
  std::string byName = Text({kFile}, 1, LinkType::kCatalog);
  std::string byIdentifier = Text({kFile, catalog_ids::kShaders}, 2, LinkType::kCatalog);

  // The uses of the link by name have another tag than those of all others. In a part the end of a link
  // stands in front of the next.
  constexpr std::size_t kLinkEnd = 46, kTagOfUses = 22;
  // In a part the tag for the link by name is thus found in the second text. Elsewhere it lies 24
  // characters before the end of the first: at 176 of 200.
  if (isOfPart_) {
    byIdentifier.replace(kTagOfUses, 2, "22");
  } else {
    byName.replace(byName.size() - kLinkEnd + kTagOfUses, 2, "22");
  }
  return added_->AddCatalog(FeatureCatalog::kShaders, {byName, byIdentifier}) + shift_;
}

}  // namespace norvlumo
