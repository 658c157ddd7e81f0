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
  auto& components = product_.components;
  const KvWFileProperties none;
  std::map<std::pair<const ExistingFile*, decltype(KeyOf(none))>, int> shared;
  int next = components.back().layout.End();
  for (Component& component : components) {
    if (component.file == nullptr || !component.file->IsNeutral()) continue;
    int own = 0;
    const bool isShared = component.children.empty() && component.attributes.empty();
    int& known =
        isShared ? shared[{component.file, KeyOf(component.properties ? *component.properties : none)}] : own;
    int& reference = component.layout.reference;
    if (reference == 0 && known != 0) {
      reference = known;
      continue;
    }
    if (reference == 0) reference = std::exchange(next, next + ComponentLayout::kReferenceSize);
    if (known == 0) known = reference;
    references_.emplace(reference, Reference{&component, StatedNumber(component)});
    if (!component.attributes.empty())
      product_.instanceAttributes[reference] = std::move(component.attributes);
  }
  NumberParts();
}

void CProductSPEC::NumberParts() {
  std::set<std::string, std::less<>> taken{RootPartNumber()};
  for (const auto& [number, reference] : references_) taken.insert(reference.partNumber);
  std::map<std::string, int> copies;
  for (auto& [number, reference] : references_) {
    if (!reference.partNumber.empty()) continue;
    const std::string name = reference.component->file->ProductName();
    reference.partNumber = name;
    while (!taken.insert(reference.partNumber).second)
      reference.partNumber = name + "." + std::to_string(++copies[name]);
  }
}
