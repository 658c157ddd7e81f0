// Bags with their positions and shapes, and the geometry that constraints attach to.
#include <algorithm>

#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/product/structure/product_spec.h"

using namespace norvlumo;

// Writes bags, which give instances a position and a shape, along with the shape and geometry
// objects that go with them. WriteLinkInstance does this for a component that comes from an
// existing file, WriteInstances for the instances inside such a file once the host has placed one
// of them; FindPlacings decides which of these need a bag. Both build it with BeginBag, which adds
// a position only if there is one, and AppendBag, and then write the shape through WriteShapeRep
// under the number already linked from the bag.
ProductRecord CProductSPEC::BeginBag(int object, const std::optional<KvWTransform>& position) {
  Record bag(structure_, position ? product_kinds::kPlacedBag : product_kinds::kBag, product_kinds::kBagName,
             object);
  if (position)
    bag.Attributes({{"_Position", {1, kWithoutC0 | kList | kSource | kReal}, EncodePosition(*position)}});
  return bag;
}

void CProductSPEC::AppendBag(Record& bag, const ProductRelations& relations, int shape) {
  if (shape != 0) bag.entry.data.Link("_Reps", std::vector{shape});
  bag.Append(relations);
}

void CProductSPEC::WriteLinkInstance(const Component& component) {
  const ExistingFile& file = *component.file;
  const ComponentLayout& layout = component.layout;
  // A neutral file has its reference among references_, so plain object numbers serve as
  // prototypes. For other files the prototype is a link into the file itself.
  const Reference* reference = file.IsNeutral() ? &references_[component.reference] : nullptr;
  const int shape = layout.hasShape ? layout.Shape() : 0;
  Record bag = BeginBag(layout.Bag(), component.position);
  bag.Attributes({{"_Reps", {0, kList | kComponent}}});
  AppendBag(bag,
            {.prototype = reference != nullptr ? EncodeInteger(reference->bag) : LinkTo(file, file.bag.bag),
             .father = layout.Instance(0)},
            shape);
  if (shape == 0) return;
  WriteShapeRep(shape, bag.number,
                reference != nullptr ? EncodeInteger(reference->shape) : LinkTo(file, file.bag.shape));
}

void CProductSPEC::WriteShapeRep(int object, int bag, std::string prototype) {
  Record shape(structure_, product_kinds::kShape, product_kinds::kShapeName, object);
  shape.Append({.prototype = std::move(prototype), .father = bag});
}

// All down to the level of the deepest one that is placed get a bag, and so do the children of the placed
// ones.
std::vector<CProductSPEC::Placing> CProductSPEC::FindPlacings(const Component& component) {
  const std::vector<ExistingInstance>& instances = component.file->instances;
  std::vector<Placing> placings(instances.size());
  int deepest = 0;
  // If one instance at level 2 is placed, all down to level 2 are set to kOwn and its children at
  // level 3 to kInherited. The second loop needs the deepest level, so it runs afterwards, and it
  // overrides kInherited for children that are not below that level.
  for (const auto& [place, change] : component.changes) {
    if (!change.position) continue;
    deepest = std::max(deepest, instances[place].level);
    for (const int child : instances[place].children) placings[child] = Placing::kInherited;
  }
  for (std::size_t place = 0; place < instances.size(); ++place) {
    const bool isPlaced = component.ChangeAt(static_cast<int>(place)).position.has_value();
    if (instances[place].level <= deepest) placings[place] = Placing::kOwn;
    // A bag without prototype and position would move its instance to the origin.
    if (!isPlaced && component.origins[place].file == nullptr) placings[place] = Placing::kNone;
  }
  return placings;
}

// Only what the host has placed has a position; the other bags leave theirs to their prototypes.
void CProductSPEC::WriteInstances(const Component& component) {
  if (!component.HasPlacedSubComponents()) return;
  const std::vector<Placing> placings = FindPlacings(component);
  for (int place = 0; place < component.layout.subComponents; ++place) {
    if (placings[place] == Placing::kNone) continue;
    const InstanceOrigin& origin = component.origins[place];
    const int instance = component.layout.SubComponent(place, component.layout.level);
    // An origin that has a shape must also have its file, because the link to the shape
    // dereferences it.
    const bool hasShape = origin.bag.shape != 0 && !component.file->instances[place].isRepresented;

    // Numbers are found by path: the bag's from its instance, the shape's from the bag. The bag
    // must therefore be begun before the shape's number is asked for.
    Record bag =
        BeginBag(structure_.NumberOf({instance, "_BagRepsList"}), component.ChangeAt(place).position);
    const int shape = hasShape ? structure_.NumberOf({bag.number, "_Reps"}) : 0;
    bag.Attributes({{"_Reps", {0, kList | kComponent}}});
    AppendBag(bag,
              {.prototype = origin.file == nullptr ? "" : LinkTo(*origin.file, origin.bag.bag),
               .father = instance,
               .isInherited = placings[place] == Placing::kInherited},
              shape);
    structure_.DataOf(instance).LinkAt(0, "_BagRepsList", {bag.number});
    if (hasShape) WriteShapeRep(shape, bag.number, LinkTo(*origin.file, origin.bag.shape));
  }
}

void CProductSPEC::WriteComponentGeometry(int product) {
  Record geometry(structure_, product_kinds::kGeometry, structure_.stream.At(product).object.name + "_geom",
                  structure_.NumberOf({product, "_RepresentedBy"}));
  geometry.Attributes(
      {{"_hasConnections", {0, kList | kSource | kComponent | kFlag20}},
       {"_AlternateShapeRep", {0, kList | kComponent}},
       {"_Position", {4563, kWithoutC0 | kList | kSource | kReal | kUnset}, EncodePosition(kIdentity)}});
  geometry.Append({.father = product});
  SpecDataRecord& data = structure_.DataOf(product);
  // A link already there, that of the bag, keeps place 0 and the geometry goes behind it.
  // SetRootLiteralLinks counts on this order when it puts the literals at 1 or 2.
  data.LinkAt(data.links.empty() ? 0 : 1, "_RepresentedBy", {geometry.number});
}
