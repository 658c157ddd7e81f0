// Which products this document defines for its neutral files, and their part numbers. Programs tell products
// by these, so no two are the same unless the host says so.
#include <bit>
#include <set>
#include <tuple>

#include "norvlumo/product/structure/product_spec.h"
#include "norvlumo/session/host_text.h"

using namespace norvlumo;

namespace {

// Equal for equal properties.
auto KeyOf(const KvWFileProperties& properties) {
  std::vector<std::tuple<std::string, int, bool, int, std::uint64_t, std::string>> added;
  for (const KvWAddedProperty& property : AddedProperties(properties)) {
    const KvWAPVal& value = property.value;
    added.emplace_back(HostText(property.name), property.valueType, value.booleanValue, value.integerValue,
                       std::bit_cast<std::uint64_t>(value.realValue), HostText(value.textValue));
  }
  return std::tuple(HostText(properties.partNumber), HostText(properties.revision),
                    HostText(properties.definition), HostText(properties.nomenclature),
                    StoredDescription(properties), properties.source, std::move(added));
}

std::string StatedNumber(const Component& component) {
  return component.properties ? HostText(component.properties->partNumber) : "";
}

}  // namespace

// Components of one file are instances of one reference. Those with other properties have another; those with
// children or attributes have their own. It stands before the first component of its file, or after all
// components.
void CProductSPEC::SettleReferences() {
  const KvWFileProperties none;
  std::map<std::pair<const ExistingFile*, decltype(KeyOf(none))>, int> shared;
  const auto settle = [&](Component& component, bool standsApart) {
    component.reference = static_cast<int>(references_.size());
    if (component.children.empty() && !component.attributes.contains(InstanceAttribute::kOfReference)) {
      const auto key = KeyOf(component.properties ? *component.properties : none);
      const auto [known, isNew] = shared.try_emplace({component.file, key}, component.reference);
      component.reference = known->second;
      if (!isNew) return;
    }
    references_.push_back({&component, StatedNumber(component), standsApart});
  };

  std::set<const ExistingFile*> files;
  std::vector<Component*> further;
  for (Component& component : product_.components) {
    if (component.file == nullptr || !component.file->IsNeutral()) continue;
    if (files.insert(component.file).second) {
      settle(component, false);
    } else {
      further.push_back(&component);
    }
  }
  for (Component* component : further) settle(*component, true);
  NumberParts();
}

CProductSPEC::Reference* CProductSPEC::ReferenceBefore(const Component& component) {
  if (component.file == nullptr || !component.file->IsNeutral()) return nullptr;
  Reference& reference = references_[component.reference];
  return reference.component == &component && !reference.standsApart ? &reference : nullptr;
}

void CProductSPEC::NumberParts() {
  std::set<std::string, std::less<>> taken{RootPartNumber()};
  for (const Reference& reference : references_) taken.insert(reference.partNumber);
  std::map<std::string, int> copies;
  for (Reference& reference : references_) {
    if (!reference.partNumber.empty()) continue;
    const std::string name = reference.component->file->ProductName();
    reference.partNumber = name;
    while (!taken.insert(reference.partNumber).second)
      reference.partNumber = name + "." + std::to_string(++copies[name]);
  }
}
