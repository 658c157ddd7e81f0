// Attributes of the product and of its components, such as those of a data management system.
#include "norvlumo/api/extension.h"
#include "tests/memory/product/product_host.h"

namespace norvlumo::memory {
namespace {

Value ValueOf(const CKvSpecVal* value) {
  std::vector<double> numbers;
  std::vector<std::string> texts;
  // Whatever is not a string is read as a double, integers included, so the comparison has one
  // form for numbers.
  const bool hasTexts = CKvSpecVal::GetValueKind(value) == SpecValueKind::kString;
  for (int i = 0; i < CKvSpecVal::GetValueCount(value); ++i) {
    if (hasTexts) texts.push_back(CKvSpecVal::GetString(value, i).value_or(""));
    if (!hasTexts) numbers.push_back(CKvSpecVal::GetDouble(value, i));
  }
  return hasTexts ? Value(texts) : numbers;
}

}  // namespace

void ProductHost::AddAttribute(int id, Choices& choices) {
  const Component* const component = choices.Once(4) ? nullptr : choices.Among(components_);
  // The step's id makes the name unique, which CompareAttributes relies on to find a single
  // bearer.
  const std::string name = Text("_VKL_PDM_", choices.Word(), "-", id);
  const bool isList = choices.Once(2);
  // A list may be empty, but a single value has a count of 1, so the reads at position 0 below are
  // valid.
  const int count = isList ? choices.Number(0, 3) : 1, kind = choices.Number(0, 2);
  std::vector<int> integers;
  std::vector<double> reals;
  std::vector<std::string> texts;
  // All three kinds are filled, whichever is used, so the kind does not alter which choices are
  // made here.
  for (int i = 0; i < count; ++i) {
    integers.push_back(choices.Number(-99, 99));
    reals.push_back(choices.Real(-99, 99));
    texts.push_back(choices.Word());
  }
  // Collected only once texts is full, because a growing vector moves its strings and would leave
  // the pointers dangling.
  std::vector<const char*> pointers;
  for (const std::string& text : texts) pointers.push_back(text.c_str());
  // The lists point into the vectors, and the attribute points to a list, so all of them must live
  // until the call at the end.
  const NORVLUMOExtension::SPECAttributeList<int> integerList{count, integers.data()};
  const NORVLUMOExtension::SPECAttributeList<double> realList{count, reals.data()};
  const NORVLUMOExtension::SPECAttributeList<const char*> textList{count, pointers.data()};

  NORVLUMOExtension::SPECAttributeType attribute;
  attribute.name = name.c_str();
  // The kinds 0, 1 and 2 are integer, real and text, and a list adds 10: a list of reals is 11.
  attribute.type = isList ? 10 + kind : kind;
  // Level 1 is the instance of a file of another format, 0 its product.
  if (component != nullptr && component->IsForeign()) attribute.level = choices.Number(0, 1);
  switch (attribute.type) {
    case 0:
      attribute.integer = integers[0];
      break;
    case 1:
      attribute.real = reals[0];
      break;
    case 2:
      attribute.text = pointers[0];
      break;
    case 10:
      attribute.integers = &integerList;
      break;
    case 11:
      attribute.reals = &realList;
      break;
    case 12:
      attribute.texts = &textList;
      break;
  }
  // Stands in the order of the kinds, so that kind picks the value that was sent.
  const Value values[] = {integers, reals, texts};
  const bool isOfReference = component != nullptr && component->IsForeign() && attribute.level == 0;
  // The component is kept by address, and CompareAttributes looks it up by that address, so it
  // must stay where it is until then.
  attributes_.push_back({name, values[kind], component, isOfReference});
  story_.Call(Text("attribute ", name, " of ", component != nullptr ? component->Label() : "the product",
                   " at level ", attribute.level, ": ", values[kind].Text()),
              NORVLUMOExtension::AddInstanceSpecAttribute(component != nullptr ? component->number : 0,
                                                          &attribute, interface_));
}

// Looks for each attribute by name through all objects of the block, then checks that the object
// bearing it is the right one in the reader's tree.
void ProductHost::CompareAttributes(const CKvProduct& product) {
  const WholeDocument document(path_);
  const CKvSpecBlock* const block = document.FindBlock("CATProdCont");
  for (const SaidAttribute& said : attributes_) {
    std::vector<const CKvSpecObject*> bearers;
    for (int i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
      const CKvSpecObject* const object = CKvSpecBlock::GetObject(block, i);
      if (CKvSpecObject::FindAttribute(object, said.name.c_str()) != nullptr) bearers.push_back(object);
    }
    story_.Compare("attribute: its bearers", said.name, 1, bearers.size());
    // With no bearer there is nothing to read, and with several it is unclear which is meant.
    if (bearers.size() != 1) continue;
    story_.Compare("attribute: value", said.name, said.values,
                   ValueOf(CKvSpecObject::FindValue(bearers.front(), said.name.c_str())));

    std::unique_ptr<CKvProduct> child;
    // The position of a component in the list serves as its child number in the product, so both
    // must keep the same order. If the attribute is the product's own, no address matches and the
    // product itself is used below.
    for (int i = 0; const Component& component : components_) {
      if (&component == said.component) child = product.GetChild(i);
      ++i;
    }
    const CKvProduct& node = child ? *child : product;
    // An attribute of the reference is recognised by the part number, one of an instance by the
    // last id on its path.
    if (said.isOfReference) {
      story_.Compare("attribute: part number of its bearer", said.name, node.GetPartNumber(),
                     CKvSpecObject::FindString(bearers.front(), "_PartNumber"));
    } else {
      story_.Compare("attribute: its bearer", said.name, node.GetInstancePath().back(),
                     CKvSpecObject::GetId(bearers.front()));
    }
  }
}

}  // namespace norvlumo::memory
