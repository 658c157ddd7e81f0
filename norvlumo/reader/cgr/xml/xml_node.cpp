#include "norvlumo/reader/cgr/xml/xml_node.h"

#include <algorithm>

#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/base/text_helpers.h"

namespace norvlumo {

struct CKvXmlNode::Data {
  std::optional<std::string> name;
  bool isDeclaration = false;
  std::weak_ptr<Data> parent;
  std::vector<CKvXmlNode> children;
  std::vector<Attribute> attributes;
  std::vector<std::string> texts;
  std::vector<Clear> clears;
  std::vector<ItemKind> order;

  template <typename T>
  void Insert(std::vector<T>& list, ItemKind kind, std::int32_t position, T value) {
    const auto place = ElementAt(order, position) == nullptr ? order.end() : order.begin() + position;
    list.insert(list.end() - std::count(place, order.end(), kind), std::move(value));
    order.insert(place, kind);
  }
  template <typename T>
  void Erase(std::vector<T>& list, std::int32_t index, std::int32_t position) {
    list.erase(list.begin() + index);
    order.erase(order.begin() + position);
  }
};

const CKvXmlNode::Data& CKvXmlNode::Read() const {
  static const Data kNothing;
  return data_ ? *data_ : kNothing;
}

bool CKvXmlNode::IsDeclaration() const { return Read().isDeclaration; }
const char* CKvXmlNode::GetName() const { return Read().name ? Read().name->c_str() : nullptr; }
CKvXmlNode CKvXmlNode::GetParent() const { return CKvXmlNode(Read().parent.lock()); }
std::int32_t CKvXmlNode::GetChildCount() const { return CountOf(Read().children); }
std::int32_t CKvXmlNode::GetAttributeCount() const { return CountOf(Read().attributes); }
std::int32_t CKvXmlNode::GetTextCount() const { return CountOf(Read().texts); }
std::int32_t CKvXmlNode::GetClearCount() const { return CountOf(Read().clears); }
std::int32_t CKvXmlNode::GetItemCount() const { return GetAttributeCount() + CountOf(Read().order); }

CKvXmlNode CKvXmlNode::GetChildAt(std::int32_t index) const {
  const CKvXmlNode* child = ElementAt(Read().children, index);
  return child == nullptr ? CKvXmlNode() : *child;
}

CKvXmlNode CKvXmlNode::GetChild(std::string_view name, std::int32_t* cursor) const {
  for (std::int32_t i = cursor == nullptr ? 0 : *cursor;
       const CKvXmlNode* child = ElementAt(Read().children, i); ++i) {
    if (!EqualIgnoringCase(*child->data_->name, name)) continue;
    if (cursor != nullptr) *cursor = i + 1;
    return *child;
  }
  return {};
}

CKvXmlNode CKvXmlNode::GetNthChild(std::string_view name, std::int32_t number) const {
  CKvXmlNode child;
  for (std::int32_t cursor = 0; number >= 0 && !(child = GetChild(name, &cursor)).IsEmpty();) --number;
  return child;
}

std::int32_t CKvXmlNode::CountChildren(std::string_view name) const {
  std::int32_t count = 0;
  for (std::int32_t cursor = 0; !GetChild(name, &cursor).IsEmpty();) ++count;
  return count;
}

CKvXmlNode CKvXmlNode::FindChildWithAttribute(std::string_view name, std::string_view attribute,
                                              const char* value, std::int32_t* cursor) const {
  std::int32_t next = cursor == nullptr ? 0 : *cursor;
  for (CKvXmlNode child; !(child = GetChild(name, &next)).IsEmpty();) {
    const bool fits = std::ranges::any_of(child.data_->attributes, [&](const Attribute& held) {
      return EqualIgnoringCase(held.name, attribute) &&
             (value == nullptr || (held.value && EqualIgnoringCase(*held.value, value)));
    });
    if (!fits) continue;
    if (cursor != nullptr) *cursor = next;
    return child;
  }
  return {};
}

const CKvXmlNode::Attribute* CKvXmlNode::GetAttributeAt(std::int32_t index) const {
  return ElementAt(Read().attributes, index);
}

std::int32_t CKvXmlNode::FindAttribute(std::string_view name, std::int32_t from) const {
  for (; const Attribute* attribute = GetAttributeAt(from); ++from) {
    if (EqualIgnoringCase(attribute->name, name)) return from;
  }
  return -1;
}

const char* CKvXmlNode::FindAttributeValue(std::string_view name, std::int32_t* cursor) const {
  const std::int32_t index = FindAttribute(name, cursor == nullptr ? 0 : *cursor);
  if (index < 0) return nullptr;
  if (cursor != nullptr) *cursor = index + 1;
  const std::optional<std::string>& value = GetAttributeAt(index)->value;
  return value ? value->c_str() : nullptr;
}

const char* CKvXmlNode::GetAttributeValue(std::string_view name, std::int32_t number) const {
  std::int32_t index = FindAttribute(name);
  for (; number > 0 && index >= 0; --number) index = FindAttribute(name, index + 1);
  return number < 0 ? nullptr : FindAttributeValue(name, &index);
}

const char* CKvXmlNode::GetTextAt(std::int32_t index) const {
  const std::string* text = ElementAt(Read().texts, index);
  return text == nullptr ? nullptr : text->c_str();
}

const CKvXmlNode::Clear* CKvXmlNode::GetClearAt(std::int32_t index) const {
  return ElementAt(Read().clears, index);
}

std::optional<CKvXmlNode::Item> CKvXmlNode::GetItemAt(std::int32_t index) const {
  if (GetAttributeAt(index) != nullptr) return Item{ItemKind::kAttribute, index};
  const std::vector<ItemKind>& order = Read().order;
  const ItemKind* kind = ElementAt(order, std::int64_t{index} - GetAttributeCount());
  if (kind == nullptr) return std::nullopt;
  return Item{*kind, static_cast<std::int32_t>(std::count(order.data(), kind, *kind))};
}

std::int32_t CKvXmlNode::GetPosition(const Item& item) const {
  std::int32_t passed = 0;
  for (std::int32_t position = 0; const ItemKind* kind = ElementAt(Read().order, position); ++position) {
    if (*kind == item.kind && passed++ == item.index) return position;
  }
  return kEnd;
}

CKvXmlNode CKvXmlNode::CreateRoot(std::optional<std::string> name, bool isDeclaration) {
  CKvXmlNode root(std::make_shared<Data>());
  root.data_->name = std::move(name);
  root.data_->isDeclaration = isDeclaration;
  return root;
}

CKvXmlNode CKvXmlNode::AddChild(std::string name, bool isDeclaration, std::int32_t position) {
  if (IsEmpty()) return {};
  CKvXmlNode child = CreateRoot(std::move(name), isDeclaration);
  child.data_->parent = data_;
  data_->Insert(data_->children, ItemKind::kChild, position, child);
  return child;
}

void CKvXmlNode::AddAttribute(Attribute attribute) {
  if (data_) data_->attributes.push_back(std::move(attribute));
}

void CKvXmlNode::AddText(std::string text, std::int32_t position) {
  if (data_) data_->Insert(data_->texts, ItemKind::kText, position, std::move(text));
}

void CKvXmlNode::AddClear(Clear clear, std::int32_t position) {
  if (data_) data_->Insert(data_->clears, ItemKind::kClear, position, std::move(clear));
}

void CKvXmlNode::UpdateAttribute(std::int32_t index, Attribute attribute) {
  if (GetAttributeAt(index) == nullptr) return AddAttribute(std::move(attribute));
  *ElementAt(data_->attributes, index) = std::move(attribute);
}

void CKvXmlNode::UpdateText(std::int32_t index, std::string text) {
  if (GetTextAt(index) == nullptr) return AddText(std::move(text));
  *ElementAt(data_->texts, index) = std::move(text);
}

void CKvXmlNode::UpdateClear(std::int32_t index, std::string value) {
  if (GetClearAt(index) != nullptr) {
    ElementAt(data_->clears, index)->value = std::move(value);
  } else {
    AddClear({std::move(value), std::string(kXmlClearTags[0].open), std::string(kXmlClearTags[0].close)});
  }
}

void CKvXmlNode::DeleteAttribute(std::int32_t index) {
  if (GetAttributeAt(index) != nullptr) data_->attributes.erase(data_->attributes.begin() + index);
}

void CKvXmlNode::DeleteText(std::int32_t index) {
  if (GetTextAt(index) != nullptr) data_->Erase(data_->texts, index, GetPosition({ItemKind::kText, index}));
}

void CKvXmlNode::DeleteClear(std::int32_t index) {
  if (GetClearAt(index) != nullptr)
    data_->Erase(data_->clears, index, GetPosition({ItemKind::kClear, index}));
}

std::string CKvXmlNode::CreateText(bool isFormatted) const {
  std::string text;
  WriteElement(text, 0, isFormatted && CurrentXmlOptions().dropsWhiteSpace);
  return text;
}

// What follows a declaration is held by it, and what a text holds by the root without a name.
void CKvXmlNode::WriteElement(std::string& text, int depth, bool isFormatted) const {
  const Data& data = Read();
  const auto writeLine = [&](const std::string& line, int indentation) {
    text += isFormatted ? std::string(static_cast<std::size_t>(indentation), '\t') + line + '\n' : line;
  };
  const bool encloses = data.name && !data.isDeclaration && !data.order.empty();
  if (data.name) {
    std::string tag = (data.isDeclaration ? "<?" : "<") + *data.name;
    for (const auto& [name, value] : data.attributes)
      tag += ' ' + name + (value ? "=\"" + EncodeEntities(*value) + '"' : "");
    writeLine(tag + (data.isDeclaration ? "?>" : encloses ? ">" : "/>"), depth);
  }
  const int inner = encloses ? depth + 1 : depth;
  auto child = data.children.begin();
  auto ownText = data.texts.begin();
  auto clear = data.clears.begin();
  for (const ItemKind kind : data.order) {
    if (kind == ItemKind::kChild) child++->WriteElement(text, inner, isFormatted);
    if (kind == ItemKind::kText) writeLine(EncodeEntities(*ownText++), inner);
    if (kind != ItemKind::kClear) continue;
    writeLine(clear->openTag + clear->value + clear->closeTag, inner);
    ++clear;
  }
  if (encloses) writeLine("</" + *data.name + '>', depth);
}

}  // namespace norvlumo
