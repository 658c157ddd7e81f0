// A product publishes what one of its components has published, by a label such as "Door!Handle!Grip", or
// points at a connector of a component. Either way the target is found in the part that the way leads to.
#include "norvlumo/reader/product/product_publications.h"

#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/part/publications/published_target.h"
#include "norvlumo/reader/product/assembly/product_loader.h"
#include "norvlumo/reader/product/product_neighbours.h"

namespace norvlumo::assembly {
namespace {

// A component that is inactive, not loaded or without its file can't give geometry to a
// publication.
bool CanPublish(const CKvProdAsm& node) {
  return node.IsActive() && node.GetSource().isLoaded && !node.GetSource().isFileMissing;
}

const Object* FindPublication(const CKvProdAsm& product, const std::string& name) {
  return product.GetLoader()->GetDocuments().FindPublication(product.GetProductObject(), name);
}

// The node to which the instance names in a label lead. They are taken off it.
const CKvProdAsm* WalkLabel(const CKvProdAsm* node, std::string& label) {
  // "Door!Handle!Grip" has its marks at 4 and 11. The walk goes to the child Door, then to Handle
  // below it, and start ends at 12, which leaves "Grip" in the label.
  std::size_t start = 0;
  for (std::size_t end = label.find('!'); end != std::string::npos; end = label.find('!', start)) {
    // An empty instance name, as in "!Grip" or "Door!!Grip", leads nowhere.
    node = end == start ? nullptr
                        : node->FindChildByInstanceName(std::string_view(label).substr(start, end - start));
    if (node == nullptr) return nullptr;
    start = end + 1;
  }
  label.erase(0, start);
  // A label without "!" or with nothing after its last one is refused. Every label that is
  // accepted has thus gone down at least one level, which is what ends the recursion between
  // PlaceOfLabel and PlaceOfEntry.
  return start == 0 || label.empty() ? nullptr : node;
}

PublishedPlace PlaceOfLabel(const CKvProdAsm& product, std::string label);

// Each label leads further down the assembly.
PublishedPlace PlaceOfEntry(const CKvProdAsm& product, const Object* entry) {
  if (entry == nullptr) return {};
  // The label goes before a connector; the connector is looked for only in an entry that has no
  // label.
  if (auto label = Object::FindString(entry, "_Etiquette")) return PlaceOfLabel(product, *std::move(label));
  const Object* connector = FindConnector(*entry, product.GetProductObject(), 2);
  return {connector == nullptr ? nullptr : &product, connector};
}

PublishedPlace PlaceOfLabel(const CKvProdAsm& product, std::string label) {
  const CKvProdAsm* node = WalkLabel(&product, label);
  if (node == nullptr) return {};
  // A node without a product object has no publications to follow, so the rest of the label is
  // kept as the name to look up in its part later.
  if (node->GetProductObject() == nullptr) return {node, nullptr, std::move(label)};
  return PlaceOfEntry(*node, FindPublication(*node, label));
}

PublishedTarget ResolveInProduct(const CKvProdAsm& product, const Object& entry) {
  const PublishedPlace place = PlaceOfEntry(product, &entry);
  if (place.node == nullptr) return {};
  // Each node from the place up to the product, which is itself left out, must be able to publish.
  // The climb relies on the place lying at or below the product, as the walk down by labels
  // ensures.
  for (const CKvProdAsm* node = place.node; node != &product; node = node->GetParent()) {
    if (!CanPublish(*node)) return {};
  }
  const CKvProdAsm* component = place.Component();
  const Object* owner = place.node->GetProductObject();
  // A null component means the product itself only if the connector's father is the product
  // object; otherwise the father's node was not found. A component may lie below the place, where
  // the climb above did not test it.
  if (component == nullptr ? Object::GetFather(place.connector) != owner : !CanPublish(*component)) return {};

  PublishedTarget target;
  // The product itself and a plain component have no part to open, so the component is the target.
  if (component == nullptr || component->GetKind() == CKvProduct::kComponent) {
    target.status = CKvPublication::kComponent;
  } else if (component->GetKind() == CKvProduct::kPartDocument) {
    const CKvPart* part = component->GetLoader()->GetDocuments().OpenPart(component->GetSource());
    // If the part can't be opened, target keeps its default status but still gets the component's
    // id below.
    if (part != nullptr) target = ResolveConnector(FindNamingConnector(place), CKvPartInside::Of(*part));
  }
  target.componentId = component == nullptr ? Object::GetSignedId(owner) : component->GetInstanceId();
  return target;
}

}  // namespace

PublishedPlace FindHeldPlace(const Object* family, const CKvProdAsm& product) {
  // A direct reference to a connector goes before a public name.
  if (const Object* connector = Referenced(family, "_ToConnectors")) return {&product, connector};
  auto publicName = Object::FindString(family, "_ToPublicNames");
  if (!publicName) return {};
  // A name such as "Grip" has to be looked up among the product's own publications here, because
  // the walk along a label refuses names without "!".
  const bool isOwn = publicName->find('!') == std::string::npos;
  return isOwn ? PlaceOfEntry(product, FindPublication(product, *publicName))
               : PlaceOfLabel(product, *std::move(publicName));
}

const Object* FindNamingConnector(const PublishedPlace& place) {
  CKvProdApp* document = place.node == nullptr ? nullptr : place.node->GetLoader();
  if (document == nullptr) return nullptr;
  // A connector is already at hand in the product. Without one, the part is opened and the name is
  // looked up below the root of its product objects.
  if (place.connector != nullptr)
    return document->GetDocuments().FindNamingConnector(place.connector, *document);
  CKvPart* part = document->GetDocuments().OpenPart(place.node->GetSource());
  const Object* root = part == nullptr ? nullptr : CKvSpecBlock::GetProductRoot(ProductObjectsOf(*part));
  const Object* entry = document->GetDocuments().FindPublication(root, place.name);
  return entry == nullptr ? nullptr : FindConnector(*entry, root, 1);
}

std::unique_ptr<CKvPublicationManager> MakePublicationManager(const CKvProdAsm& node) {
  // Captures the node by reference, so the resolver must not be called after the node is gone.
  const auto resolve = [&node](const Object& entry) { return ResolveInProduct(node, entry); };
  return NewPublicationManager(node.GetProductObject(), resolve);
}

}  // namespace norvlumo::assembly
