#include "norvlumo/product/structure/product_spec.h"

#include <algorithm>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "norvlumo/session/host_text.h"

using namespace norvlumo;

namespace {

// As documents refer to it: in its own spelling for a part or product, in small letters for a neutral file.
std::string LinkedExtension(std::string_view fileName, bool isNeutral) {
  const std::size_t dot = fileName.find_last_of("./\\");
  const bool hasExtension = dot != std::string_view::npos && fileName[dot] == '.';
  std::string extension(hasExtension ? fileName.substr(dot + 1) : "");
  std::string small = InSmallLetters(extension);
  if (isNeutral) return small;
  if (small == "catpart") return "CATPart";
  return small == "catproduct" ? "CATProduct" : extension;
}

}  // namespace

CProductSPEC::CProductSPEC(CCatV5Product& product)
    : product_(product), release_(product.release), structure_{product.FeaturesIn(product.specStreams.main)} {
  // Their links stand before those of the components.
  for (const Catalog catalog : {catalogs::kProductModel, catalogs::kLiterals})
    product.links.ByIdentifier(catalog);
}

void CProductSPEC::WriteRecords() {
  const auto& components = product_.components;
  RenewFiles();
  product_.content.materials = SettleMaterials();
  SettleReferences();
  NameInstances();
  WriteCatalogManager();
  WriteRootProduct();
  WriteRootBagRep();
  NumberObjects();
  std::for_each(components.begin() + 1, components.end(), [&](const Component& one) { WriteComponent(one); });
  for (const Reference& reference : references_) {
    if (reference.standsApart) WriteReference(reference);
  }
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

  const int materialLiteral = WriteMaterialLiteral();
  if (hasBom(product_.fileProperties)) {
    WriteBomManager(*product_.fileProperties, kRootProduct, DocumentFiles::SplitPath(product_.path).name);
  }
  SetRootLiteralLinks(materialLiteral, product_.parameters.empty() ? 0 : WriteParameterSet());
  for (const Reference& reference : references_) {
    const auto& properties = reference.component->properties;
    if (!hasBom(properties)) continue;
    const char* partNumber = properties->partNumber;
    WriteBomManager(
        *properties, reference.product,
        HasText(partNumber) ? partNumber : DocumentFiles::SplitPath(reference.component->file->path).name);
  }
  if (product_.identity.kept.HasPlaces()) structure_.NumberTypes();
}

// A host may have written files again since it added them, the last of them just before it closes the
// product.
void CProductSPEC::RenewFiles() {
  for (Component& component : product_.components) {
    if (component.file == nullptr) continue;
    component.file = &product_.existingFiles.Renew(*component.file);
    component.layout.hasShape = component.file->HasShape();
    for (const InstanceOrigin& origin : component.origins) {
      if (origin.file != nullptr) product_.existingFiles.Renew(*origin.file);
    }
    for (int place = 0; InstanceOrigin & origin : component.origins)
      origin = product_.existingFiles.FindOrigin(*component.file, place++);
  }
}

std::vector<std::uint8_t> CProductSPEC::ComposeSpecBlock() {
  ByteBuffer block =
      ComposeSpecStream(structure_.stream, release_, spec_profiles::kFeatures, product_.identity);
  if (release_ < kR17) block.U8(0);
  return block.Take();
}

// Views and sections have no managers of their own before V5R14.
void CProductSPEC::WriteCatalogManager() const {
  std::vector<Catalog> further;
  if (product_.content.sections) further.push_back(catalogs::kSections);
  if (product_.content.scenes && release_ < kFirstNewScenes) further.push_back(catalogs::kScenes);
  structure_.WriteCatalogManager(further);
}

int CProductSPEC::LinkDocument(const ExistingFile& file) {
  const auto [known, isNew] = linkNumbers_.try_emplace(&file);
  if (isNew) {
    const bool isNeutral = file.IsNeutral();
    known->second = product_.links.To({.name = file.path,
                                       .identifier = isNeutral ? "" : std::string_view(file.identifier),
                                       .type = LinkedExtension(file.path, isNeutral)});
  }
  return known->second;
}

std::string CProductSPEC::LinkTo(const ExistingFile& file, std::uint32_t object) {
  return BareObjectLink(file.identifier, object, file.DateOf(object)) +
         EncodeInteger(product_.links.Refer(LinkDocument(file)));
}
