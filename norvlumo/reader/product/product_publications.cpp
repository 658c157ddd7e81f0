// A product publishes what one of its components has published, by a label such as "Door!Handle!Grip", or
// points at a connector of a component. Either way the target is found in the part that the way leads to.
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/part/publications/published_target.h"
#include "norvlumo/reader/product/assembly/product_loader.h"
#include "norvlumo/reader/product/product_neighbours.h"

namespace norvlumo::assembly {
namespace {

bool CanPublish(const CKvProdAsm* node) {
  return node != nullptr && node->IsActive() && node->GetSource().isLoaded &&
         !node->GetSource().isFileMissing;
}

const Object* FindPublication(const Object* product, const std::string& name) {
  for (const Object* entry : Object::GetReferencedObjects(product, "_PubConnectors")) {
    if (Object::FindString(entry, "_PubName") == name) return entry;
  }
  return nullptr;
}

// The node to which the instance names in a label lead. They are taken off it.
const CKvProdAsm* WalkLabel(const CKvProdAsm* node, std::string& label) {
  std::size_t start = 0;
  for (std::size_t end = label.find('!'); end != std::string::npos; end = label.find('!', start)) {
    node = end == start ? nullptr
                        : node->FindChildByInstanceName(std::string_view(label).substr(start, end - start));
    if (!CanPublish(node)) return nullptr;
    start = end + 1;
  }
  label.erase(0, start);
  return start == 0 || label.empty() ? nullptr : node;
}

CKvPartInside* OpenPublishingPart(const CKvProdAsm& node) {
  if (node.GetKind() != CKvProduct::kPartDocument) return nullptr;
  const CKvPart* part = node.GetLoader()->GetDocuments().OpenPart(node.GetSource());
  return part == nullptr ? nullptr : &CKvPartInside::Of(*part);
}

PublishedTarget ResolveInComponent(const CKvProdAsm& node, const std::string& name) {
  CKvPartInside* part = OpenPublishingPart(node);
  const Object* root =
      part == nullptr ? nullptr : CKvSpecBlock::GetProductRoot(part->Block(ContainerSlot::kProduct));
  const Object* entry = FindPublication(root, name);
  PublishedTarget target = entry == nullptr
                               ? PublishedTarget()
                               : norvlumo::ResolveConnector(FindConnector(*entry, root, 1), *part);
  target.componentId = node.GetInstanceId();
  return target;
}

PublishedTarget ResolveConnector(const CKvProdAsm& node, const Object& entry) {
  const Object* product = node.GetProductObject();
  const Object* connector = FindConnector(entry, product, 2);
  const Object* component = Object::GetFather(connector);
  if (component == nullptr) return {};
  const CKvProdAsm* holder = node.FindNodeByObjectId(Object::GetSignedId(component));
  if (holder == nullptr ? component != product : !CanPublish(holder)) return {};

  PublishedTarget target;
  if (holder == nullptr || holder->GetKind() == CKvProduct::kComponent) {
    target.status = CKvPublication::kComponent;
  } else if (CKvPartInside* part = OpenPublishingPart(*holder)) {
    CKvProdApp& document = *node.GetLoader();
    connector = document.GetDocuments().FindNamingConnector(connector, document);
    target = norvlumo::ResolveConnector(connector, *part);
  }
  target.componentId = holder == nullptr ? Object::GetSignedId(product) : holder->GetInstanceId();
  return target;
}

// Each label leads further down the assembly.
PublishedTarget ResolveInProduct(const CKvProdAsm* node, const Object* entry) {
  while (entry != nullptr) {
    auto label = Object::FindString(entry, "_Etiquette");
    if (!label) return ResolveConnector(*node, *entry);
    node = WalkLabel(node, *label);
    if (node == nullptr) break;
    if (node->GetProductObject() == nullptr) return ResolveInComponent(*node, *label);
    entry = FindPublication(node->GetProductObject(), *label);
  }
  return {};
}

}  // namespace

std::unique_ptr<CKvPublicationManager> MakePublicationManager(const CKvProdAsm& node) {
  const auto resolve = [&node](const Object& entry) { return ResolveInProduct(&node, &entry); };
  return NewPublicationManager(node.GetProductObject(), resolve);
}

}  // namespace norvlumo::assembly
