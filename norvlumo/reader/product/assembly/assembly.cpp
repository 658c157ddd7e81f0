// Each instance is built anew from the objects of its product, and then takes what the product above says of
// it and of the nodes below it. No subtree is copied.
#include "norvlumo/reader/product/assembly/assembly.h"

#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/kv_exception.h"

namespace norvlumo::assembly {
namespace {

bool IsBag(const Object* object) {
  return Object::IsOfType(object, spec_type::kRepresentationBag) ||
         Object::IsOfType(object, spec_type::kBagOfRepresentations) || NameOf(object) == "3DIC";
}

bool IsWithin(const CKvProdAsm* node, const InstanceAttributes* product) {
  while (node != nullptr && node->GetSource().product != product) node = node->GetParent();
  return node != nullptr;
}

}  // namespace

Assembly::Assembly(const char* path, const OpenSettings& settings) : documents_(settings) {
  const Source& top = documents_.OfTopDocument(path);
  BuildProductTree(AddNode(top, nullptr));
  if (!documents_.UnifyFiles()) return;
  // Every link has been followed by now, so that nothing more will change.
  nodes_.clear();
  entries_ = 0;
  BuildProductTree(AddNode(top, nullptr));
}

CKvProdAsm& Assembly::AddNode(const Source& source, CKvProdAsm* parent) {
  if (nodes_.size() > kMostNodes) throw CKvException("Too many nodes");
  if (parent != nullptr && parent->GetLevel() >= kMostLevels) throw CKvException("Too many levels");
  CKvProdAsm& node = nodes_.emplace_back(*this, source, parent);
  if (parent != nullptr) parent->AddChild(node);
  return node;
}

void Assembly::Spend(std::size_t entries) {
  entries_ += entries;
  if (entries_ > kMostEntries) throw CKvException("Too many instances");
}

std::vector<const InstanceAttributes*> Assembly::ComponentsOf(const InstanceAttributes& attributes) {
  Spend(attributes.components.size());
  std::vector<const InstanceAttributes*> components;
  for (const Object* object : attributes.components) {
    if (object != nullptr) components.push_back(&attributes.document->AttributesOf(*object));
  }
  return components;
}

void Assembly::BuildProductTree(CKvProdAsm& node) {
  const InstanceAttributes* product = node.GetSource().product;
  if (product == nullptr) return;
  if (node.IsOwner()) node.AddLayer(node, *product);
  for (const InstanceAttributes* instance : ComponentsOf(*product)) {
    const Source* source = SourceOf(*instance);
    if (source == nullptr) continue;
    if (source->product != nullptr && IsWithin(&node, source->product))
      source = &documents_.Unloaded(*source);
    CKvProdAsm& child = AddNode(*source, &node);
    BuildProductTree(child);
    const auto unpaired = ReadComponentAttributes(child, node, *instance);
    // What is inside a product whose file is missing is told by its instance alone.
    const bool isKnownInside = source->kind != CKvProduct::kProductDocument || !source->isFileMissing;
    if (isKnownInside || documents_.GetSettings().structureOnly) continue;
    for (const InstanceAttributes* component : unpaired)
      AddNode(documents_.Placeholder(), &child).AddLayer(node, *component);
  }
}

const Source* Assembly::SourceOf(const InstanceAttributes& instance) {
  return MadeOnce(sources_, &instance, [&] { return FindSource(*instance.document, instance.object); });
}

// The reference id of an instance, and that of its bag, is the number of a link where a reference into
// another document comes with it, else the id of the product or of the product's bag.
const Source* Assembly::FindSource(CKvProdApp& document, const Object* instance) {
  const bool hasOwnBag = Has(instance, "_BagRepsList");
  const Object* bag = Referenced(hasOwnBag ? instance : Object::GetStartup(instance), "_BagRepsList");
  if (bag == nullptr) return nullptr;
  const bool bagTells = hasOwnBag && static_cast<std::int32_t>(Object::GetReferenceId(bag)) != -1;
  const Object* referrer = bagTells ? bag : instance;
  const auto id = static_cast<std::int32_t>(Object::GetReferenceId(referrer));
  if (Object::GetReferenceRecord(referrer) != nullptr) return documents_.OfLink(document, id);

  const Object* target = document.FindObject(id);
  if (bagTells && target != nullptr && !IsBag(target)) return documents_.OfLink(document, id);
  const Object* product = IsBag(target) ? Object::GetFather(target) : target;
  return product == nullptr ? nullptr : &documents_.OfComponent(document, *product);
}

// An object names the one that it stands for by its id, for the product inside may have been changed since.
// The result is the objects of the list that have no partner.
std::vector<const InstanceAttributes*> Assembly::ReadComponentAttributes(
    CKvProdAsm& node, const CKvProdAsm& scope, const InstanceAttributes& attributes) {
  const auto layers = node.GetLayers();
  const CKvProdAsm* inner = layers.empty() ? &node : layers.back().scope;
  node.AddLayer(scope, attributes);
  if (attributes.components.empty()) return {};

  Spend(node.GetChildren().size());
  std::unordered_map<std::int32_t, CKvProdAsm*> partners;
  for (CKvProdAsm* child : node.GetChildren()) {
    // Ids tell nothing outside their document.
    const bool isKnownInside = child->GetOutermost()->document == inner->GetLoader();
    if (isKnownInside) partners.try_emplace(child->GetInstanceId(), child);
  }
  std::vector<const InstanceAttributes*> unpaired;
  for (const InstanceAttributes* component : ComponentsOf(attributes)) {
    if (const auto partner = partners.extract(component->partnerId)) {
      ReadComponentAttributes(*partner.mapped(), scope, *component);
    } else {
      unpaired.push_back(component);
    }
  }
  return unpaired;
}

}  // namespace norvlumo::assembly
