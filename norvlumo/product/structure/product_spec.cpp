#include "norvlumo/product/structure/product_spec.h"

#include <algorithm>

#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "norvlumo/session/host_text.h"

using namespace norvlumo;

CProductSPEC::CProductSPEC(CCatV5Product& product)
    : product_(product),
      release_(product.release),
      structure_{product.specStreams.main, release_,
                 product.FindCatalog(catalogs::kProductModel).byIdentifier, 0} {}

void CProductSPEC::WriteRecords() {
  const auto& components = product_.components;
  product_.content.materials = SettleMaterials();
  structure_.WriteCatalogManager();
  WriteRootProduct();
  WriteRootBagRep();
  std::for_each(components.begin() + 1, components.end(), [&](const Component& one) { WriteComponent(one); });
  WriteComponentLists();
  if (std::ranges::any_of(components, &Component::HasPlacedSubComponents)) {
    for (const Component& component : components) WriteInstances(component);
    geometryTargets_.push_back(kRootProduct);
    for (const int target : geometryTargets_) WriteComponentGeometry(target);
  }

  const auto hasBom = [](const auto& properties) {
    return properties && !AddedProperties(*properties).empty();
  };
  ContentFlags& content = product_.content;
  content.addedProperties =
      hasBom(product_.fileProperties) || std::ranges::any_of(components, hasBom, &Component::properties);
  if (content.materials) WriteMaterials();
  structure_.literalCatalog = product_.FindCatalog(catalogs::kLiterals).byIdentifier;

  const int materialLiteral = WriteMaterialLiteral();
  if (hasBom(product_.fileProperties)) {
    WriteBomManager(*product_.fileProperties, kRootProduct, DocumentFiles::SplitPath(product_.path).name);
  }
  SetRootLiteralLinks(materialLiteral, product_.parameters.empty() ? 0 : WriteParameterSet());
  for (const Component& component : components) {
    if (!hasBom(component.properties)) continue;
    const char* partNumber = component.properties->partNumber;
    WriteBomManager(*component.properties, component.layout.first,
                    HasText(partNumber) ? partNumber : DocumentFiles::SplitPath(component.file->path).name);
  }
}

std::vector<std::uint8_t> CProductSPEC::ComposeSpecBlock() {
  ByteBuffer block =
      ComposeSpecStream(structure_.stream, release_, spec_profiles::kFeatures, product_.identity);
  if (release_ < kR17) block.U8(0);
  return block.Take();
}

// The links to documents follow that to the catalog of products.
int CProductSPEC::LinkDocument(const ExistingFile& file) {
  const int count = product_.documentProperties.AddLink(file.path, file.identifier);
  return linkNumbers_.try_emplace(&file, structure_.productCatalog + count).first->second;
}

std::string CProductSPEC::LinkTo(const ExistingFile& file, std::uint32_t object) {
  const auto known = linkNumbers_.find(&file);
  return BareObjectLink(file.identifier, object, file.DateOf(object)) +
         EncodeInteger(known != linkNumbers_.end() ? known->second : LinkDocument(file));
}
