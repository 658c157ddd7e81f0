// The root, and the references and instances of the components.
#include <algorithm>

#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/product/structure/product_spec.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/session/display_names.h"
#include "norvlumo/session/host_text.h"

using namespace norvlumo;

namespace {

// Up to V5R13 an instance repeats the whole look of the one that it stands for. Later it has what its own
// product changes, and follows that one in all else.
constexpr Release kFirstThatInheritsLooks = kR14;

// Of an instance, without those of its host. Thousands are held until the product is closed.
constexpr std::size_t kMostAttributes = 9;

}  // namespace

std::string CProductSPEC::RootPartNumber() const {
  const auto& properties = product_.fileProperties;
  return properties && HasText(properties->partNumber) ? HostText(properties->partNumber)
                                                       : DocumentFiles::SplitPath(product_.path).name;
}

void CProductSPEC::WriteRootProduct() {
  const KvWFileProperties properties = product_.fileProperties.value_or(KvWFileProperties());
  const std::string name = RootPartNumber();
  Record root(structure_, product_kinds::kReference, name);
  root.Attributes({{"_ViewsList", {0, kList | kComponent}}});
  WriteInstanceAttributes(root, FindAttributes(product_.components.front(), 0));
  root.Attributes({{"_Connectors", {0, kList | kSource | kComponent}}});
  WriteText(root, "_Revision", {4558, kWithoutC0 | kString}, HostText(properties.revision));
  root.Attributes({{"_RepresentedBy", {0, kList | kSource | kComponent}},
                   {"_Component", {0, kList | kSource | kComponent}}});
  WriteText(root, "_Source", {4559, kWithoutC0 | kString}, HostText(SourceWord(properties)));
  WriteText(root, "_PartNumber", {4554, kWithoutC0 | kPrivate | kString}, name);
  WriteDescriptions(root, properties);
  root.EndReference(properties, kRootBag, product_.components.front().material != nullptr);
  root.entry.AddValue("IsRoot", "8382");
  WriteLook(root, product_.components.front().look);
  root.Append({});
}

void CProductSPEC::WriteRootBagRep() {
  Record bag(structure_, product_kinds::kBag, product_kinds::kBagName);
  bag.Attributes(
      {{"_Version", {691, kWithoutC0 | kInteger}, IntegerValue(3)}, {"_Reps", {0, kList | kComponent}}});
  bag.Append({.father = kRootProduct});
}

// Siblings differ in their names; those that the host gives come before the others.
void CProductSPEC::NameInstances() {
  auto& components = product_.components;
  std::map<std::string, int> uses;
  std::vector<std::string> defaultNames;
  for (const Component& component : components) {
    const std::string name = component.file == nullptr ? "" : component.file->ProductName();
    defaultNames.push_back(name + "." + std::to_string(++uses[name]));
  }
  for (const Component& parent : components) {
    DisplayNames names;
    for (const int id : parent.children) {
      if (auto& given = components[id].instanceName) given = names.Take(*given);
    }
    for (const int id : parent.children) {
      Component& child = components[id];
      if (!child.instanceName) child.instanceName = names.Take(defaultNames[id]);
    }
  }
}

void CProductSPEC::WriteComponent(const Component& component) {
  if (const Reference* reference = ReferenceBefore(component)) WriteReference(*reference);
  for (int depth = 0; depth <= component.layout.level; ++depth) {
    WriteComponentProduct(component, depth);
    WriteSubProductReferences(component, depth);
    if (depth == 0) WriteLinkInstance(component);
  }
}

// A neutral file is the shape of a product that this document defines.
void CProductSPEC::WriteReference(const Reference& ofFile) {
  const Component& component = *ofFile.component;
  const KvWFileProperties properties = component.properties.value_or(KvWFileProperties());
  const std::string& name = ofFile.partNumber;
  Record reference(structure_, product_kinds::kReference, name, ofFile.product);
  reference.Attributes({{"_ViewsList", {0, kList | kComponent}}});
  WriteInstanceAttributes(reference, FindAttributes(component, InstanceAttribute::kOfReference));
  reference.Attributes({{"_Connectors", {0, kList | kSource | kComponent}}});
  WriteText(reference, "_Revision", {4558, kWithoutC0 | kString}, HostText(properties.revision));
  WriteText(reference, "_Source", {4559, kWithoutC0 | kString}, HostText(SourceWord(properties)));
  WriteDescriptions(reference, properties);
  reference.Attributes({{"_RepresentedBy", {0, kList | kSource | kComponent}},
                        {"_Component", {0, kList | kSource | kComponent}}});
  WriteText(reference, "_PartNumber", {4554, kWithoutC0 | kPrivate | kString}, name);
  reference.EndReference(properties, ofFile.bag);
  reference.Append({});

  Record bag = BeginBag(ofFile.bag, {});
  bag.Attributes({{"_Version", {691, kWithoutC0 | kInteger}, IntegerValue(3)},
                  {"_Reps", {1, kList | kComponent}},
                  {"_DftRep",
                   {701, kLinkForm[release_]},
                   "81" + product_.identity.LinkTo(product_containers::kProduct, ofFile.shape) + "FE"}});
  AppendBag(bag, {.father = reference.number}, ofFile.shape);

  Record shape(structure_, product_kinds::kShape, product_kinds::kShapeName, ofFile.shape);
  shape.Attributes({{"_Version", {703, kWithoutC0 | kInteger}, IntegerValue(3)}});
  WriteText(shape, "_Name", {706, kWithoutC0 | kString}, std::string(product_kinds::kShapeName));
  shape.Attributes({{"_Shapes",
                     {709, kLinkListForm[release_]},
                     "8281" + EncodeInteger(product_.links.Refer(LinkDocument(*component.file)))
                                  .append(Code("E8016FFE", "E8016F81FE"))}});
  shape.Append({.father = bag.number});
}

CProductSPEC::Record CProductSPEC::BeginInstance(int object, std::string_view name, int instanceNumber,
                                                 const std::vector<InstanceAttribute>* attributes) {
  Record instance(structure_, product_kinds::kInstance, name, object);
  instance.entry.object.instanceNumber = instanceNumber;
  instance.entry.object.attributes.reserve(kMostAttributes);
  instance.Attributes({{"_ViewsList", {0, kList | kComponent}}});
  WriteInstanceAttributes(instance, attributes);
  instance.Attributes({{"_Connectors", {0, kList | kSource | kComponent}},
                       {"_RepresentedBy", {0, kList | kSource | kComponent}},
                       {"_Component", {0, kList | kSource | kComponent}}});
  return instance;
}

void CProductSPEC::WriteComponentProduct(const Component& component, int depth) {
  const ExistingFile& file = *component.file;
  const ComponentLayout& layout = component.layout;
  Record instance = BeginInstance(layout.Instance(depth), file.ProductName(), component.instanceNumber,
                                  FindAttributes(component, depth));
  if (depth == 0) WriteText(instance, "_InstanceName", {1, kWithoutC0 | kString}, *component.instanceName);
  instance.EndInstance(depth == 0, layout.SubComponents(file.topInstances, depth));
  if (depth == 0) instance.entry.data.Link("_BagRepsList", std::vector{layout.Bag()});

  // The host speaks of the instance that the root sees.
  const bool isLast = depth == layout.level;
  WriteInstanceLook(instance, isLast ? component.look : InstanceLook(), file.look);
  if (isLast && component.HasPlacedSubComponents() && file.isRepresented)
    geometryTargets_.push_back(instance.number);

  const bool isLinked = depth == 0 && !file.IsNeutral();
  if (isLinked) product_.links.CountProduct(LinkDocument(file));
  const auto prototype = [&] {
    return depth > 0 ? layout.Instance(depth - 1) : references_[component.reference].product;
  };
  instance.Append({.prototype = isLinked ? LinkTo(file, file.root) : EncodeInteger(prototype()),
                   .father = FatherOf(component, depth)});
}

void CProductSPEC::WriteSubProductReferences(const Component& component, int depth) {
  const ComponentLayout& layout = component.layout;
  const bool isLast = depth == layout.level;
  const bool takesPositions = isLast && component.HasPlacedSubComponents();
  const std::vector<Placing> placings = takesPositions ? FindPlacings(component) : std::vector<Placing>();

  for (int place = 0; place < layout.subComponents; ++place) {
    const ExistingInstance& existing = component.file->instances[place];
    const int number = std::max(existing.instanceNumber, 1);
    Record instance = BeginInstance(layout.SubComponent(place, depth), existing.name, number);
    instance.EndInstance(takesPositions && placings[place] != Placing::kNone,
                         layout.SubComponents(existing.children, depth));

    WriteInstanceLook(instance, isLast ? component.ChangeAt(place).look : InstanceLook(), existing.look);
    if (takesPositions && existing.isRepresented) geometryTargets_.push_back(instance.number);

    ProductRelations relations{.father = layout.SubComponent(existing.parent, depth)};
    if (depth > 0) {
      relations.prototype = EncodeInteger(layout.SubComponent(place, depth - 1));
    } else {
      relations.prototype = LinkTo(*component.file, existing.id);
      product_.links.CountProduct(LinkDocument(*component.file));
      relations.instanceNumber = number;
    }
    instance.Append(relations);
  }
}

void CProductSPEC::WriteComponentLists() {
  for (const Component& parent : product_.components) {
    if (parent.children.empty()) continue;
    const int level = product_.components[parent.children.front()].layout.level;
    for (int depth = 0; depth <= level; ++depth) {
      std::vector<int> children;
      for (const int child : parent.children)
        children.push_back(product_.components[child].layout.Instance(depth));
      const int father = FatherOf(product_.components[parent.children.front()], depth);
      structure_.DataOf(father).Link("_Component", std::move(children));
    }
  }
}

void CProductSPEC::WriteLook(Record& record, const InstanceLook& look) {
  const bool isInherited = release_ >= kFirstThatInheritsLooks;
  if (!look.style.IsEmpty() || look.deniedFields != 0)
    record.entry.AddValue("VPAsm",
                          EncodeInstanceStyle(look.style, isInherited ? look.deniedFields : kAllFields));
  if (!look.isShown) return;
  constexpr std::string_view kShown[] = {"8EEA84E7FF00", "8EE9840100"},
                             kHidden[] = {"8EEA84EFFF00", "8EE9840900"};
  record.entry.AddValue("VPGlobal", (*look.isShown ? kShown : kHidden)[isInherited]);
}

void CProductSPEC::WriteInstanceLook(Record& record, InstanceLook said, const InstanceLook& below) {
  if (release_ < kFirstThatInheritsLooks) {
    Complete(said, below);
    said.deniedFields = kAllFields;
    said.isShown = !said.IsHidden();
  }
  WriteLook(record, said);
}

// An empty text is no attribute.
void CProductSPEC::WriteText(Record& record, std::string_view attribute, const AttributeHead& head,
                             std::string text) {
  if (!text.empty()) record.entry.object.AddAttribute(attribute, head, "FE").valueName = std::move(text);
}

void CProductSPEC::WriteDescriptions(Record& record, const KvWFileProperties& properties) {
  WriteText(record, "_Definition", {4556, kWithoutC0 | kString}, HostText(properties.definition));
  WriteText(record, "_Nomenclature", {4557, kWithoutC0 | kString}, HostText(properties.nomenclature));
  WriteText(record, "_DescriptionRef", {4555, kWithoutC0 | kString}, StoredDescription(properties));
}

const std::vector<InstanceAttribute>* CProductSPEC::FindAttributes(const Component& component, int depth) {
  const auto found = component.attributes.find(depth);
  return found == component.attributes.end() ? nullptr : &found->second;
}

void CProductSPEC::WriteInstanceAttributes(Record& record, const std::vector<InstanceAttribute>* attributes) {
  // By the alternatives of an attribute's value.
  constexpr AttributeHead kHeads[] = {
      {1, kWithoutC0 | kInteger}, {1, kReal},         {1, kWithoutC0 | kPrivate | kString},
      {1, kList | kInteger},      {1, kList | kReal}, {1, kList | kString}};
  if (attributes == nullptr) return;

  for (const InstanceAttribute& given : *attributes) {
    SpecAttributeRecord& attribute =
        record.entry.object.AddAttribute(given.name, kHeads[given.value.index()]);
    const auto write = [&]<typename Value>(const Value& value) {
      if constexpr (std::is_same_v<Value, int>) {
        attribute.value = IntegerValue(value);
      } else if constexpr (std::is_same_v<Value, double>) {
        attribute.value = RealValue(value);
      } else if constexpr (std::is_same_v<Value, std::string>) {
        attribute.valueName = value;
        attribute.value = "FE";
      } else if constexpr (std::is_same_v<Value, std::vector<int>>) {
        attribute.value = IntegersValue(value);
      } else if constexpr (std::is_same_v<Value, std::vector<double>>) {
        attribute.value = RealsValue(value);
      } else {
        attribute.texts = value;
      }
    };
    std::visit(write, given.value);
  }
}
