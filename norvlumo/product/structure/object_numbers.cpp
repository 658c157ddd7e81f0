// The numbers of the components' objects. Products above link to them.
#include <map>
#include <set>
#include <string>

#include "norvlumo/product/structure/product_spec.h"

using namespace norvlumo;

int CProductSPEC::FatherOf(const Component& component, int depth) const {
  if (component.parent == 0) return kRootProduct;
  const Component& parent = product_.components[component.parent];
  return depth == 0 ? references_[parent.reference].product : parent.layout.Instance(depth - 1);
}

void CProductSPEC::NumberObjects() {
  structure_.SkipNumbers();
  auto& components = product_.components;
  if (product_.identity.kept.HasPlaces()) {
    for (Component& component : components) {
      if (component.file != nullptr) KeepNumbers(component);
    }
  }

  const auto number = [&](int& object) {
    if (object == 0) object = structure_.stream.TakeNumber();
  };
  const auto numberReference = [&](Reference& reference) {
    for (int* object : {&reference.product, &reference.bag, &reference.shape}) number(*object);
  };
  for (Component& component : components) {
    if (component.file == nullptr) continue;
    if (Reference* reference = ReferenceBefore(component)) numberReference(*reference);
    component.layout.numbers.resize(component.layout.Size());
    for (int& object : component.layout.numbers) number(object);
  }
  for (Reference& reference : references_) numberReference(reference);
  NumberInstances();
}

// A component is known by its name, and what is inside it by the objects that it stands for.
void CProductSPEC::KeepNumbers(Component& component) {
  KeptObjects& kept = product_.identity.kept;
  const ExistingFile& file = *component.file;
  const ComponentLayout& layout = component.layout;
  const auto keep = [&](int owner, std::string_view attribute, std::string name = {}) {
    component.layout.numbers.push_back(kept.Keep({owner, attribute, std::move(name)}));
  };
  for (int depth = 0; depth <= layout.level; ++depth) {
    const int father = FatherOf(component, depth);
    if (depth == 0) {
      keep(father, "_Component", *component.instanceName);
    } else {
      keep(father, kStandIns, NameOfStandIn({}, layout.Instance(depth - 1)));
    }
    for (int place = 0; place < layout.subComponents; ++place) {
      const ExistingInstance& existing = file.instances[place];
      keep(layout.SubComponent(existing.parent, depth), kStandIns,
           depth == 0 ? NameOfStandIn(file.identifier, existing.id)
                      : NameOfStandIn({}, layout.SubComponent(place, depth - 1)));
    }
    if (depth > 0) continue;
    keep(layout.Instance(0), "_BagRepsList");
    if (layout.hasShape) keep(layout.Bag(), "_Reps");
  }

  if (!file.IsNeutral() || references_[component.reference].component != &component) return;
  Reference& reference = references_[component.reference];
  reference.product = kept.Keep({layout.Instance(0), kReferencePlace});
  reference.bag = kept.Keep({reference.product, "_BagRepsList"});
  reference.shape = kept.Keep({reference.bag, "_Reps"});
}

// The instances of products of one name have numbers, too. Those that were there before keep theirs.
void CProductSPEC::NumberInstances() {
  std::map<std::string, std::set<int>> taken;
  for (Component& component : product_.components) {
    if (component.file == nullptr) continue;
    const std::string name = component.file->ProductName();
    const KeptObjects::Object* older = product_.identity.kept.Find(component.layout.Instance(0));
    const bool isSame = older != nullptr && older->name == name && older->instanceNumber > 0;
    component.instanceNumber =
        isSame && taken[name].insert(older->instanceNumber).second ? older->instanceNumber : 0;
  }
  std::map<std::string, int> last;
  for (Component& component : product_.components) {
    if (component.file == nullptr || component.instanceNumber != 0) continue;
    const std::string name = component.file->ProductName();
    do {
      component.instanceNumber = ++last[name];
    } while (taken[name].contains(component.instanceNumber));
  }
}
