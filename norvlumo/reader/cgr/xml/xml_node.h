// A small XML reader and writer. A node is a handle: copies share the element, and an element lives as long
// as a handle or its parent holds it. What is not found is the empty node, on which every query finds
// nothing. Names are compared without regard to the case of ASCII letters. Texts that are handed out stay
// with their element.
//
//   const CKvXmlNode root = CKvXmlNode::ParseText(text, "TolerancingData");
//   const char* name = root.GetChild("AnnotationSet").GetChild("Na").GetAttributeValue("V");
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/reader/cgr/xml/xml_text.h"

namespace norvlumo {

class CKvXmlNode {
public:
  struct Attribute {
    std::string name;
    std::optional<std::string> value;
  };
  // A section that is taken as it stands, such as a comment.
  struct Clear {
    std::string value;
    std::string openTag;
    std::string closeTag;
  };
  enum class ItemKind { kChild, kAttribute, kText, kClear };
  struct Item {
    ItemKind kind;
    std::int32_t index;  // among those of its kind

    bool operator==(const Item&) const = default;
  };
  // A position in the order of children, texts and clear sections. Any outside it is the end.
  static constexpr std::int32_t kEnd = -1;

  CKvXmlNode() = default;

  // xml_parser.cpp. The element of that name, looked for below the top and inside declarations; without a
  // name, the top. Elements that are left open are a warning; any error gives the empty node. So do more
  // than mostItems elements, attributes, texts and clear sections: each takes up to some 250 bytes.
  static CKvXmlNode ParseText(const char* text, std::string_view tag = {}, KvXmlResult* result = nullptr,
                              std::uint64_t mostItems = UINT64_MAX);

  // xml_files.cpp
  static CKvXmlNode ParseFile(std::string_view path, std::string_view tag = {},
                              KvXmlResult* result = nullptr);
  // Sets the encoding to that of the file. Tells the user of any error or warning, and gives the empty node.
  static CKvXmlNode OpenFileChecked(std::string_view path, std::string_view tag = {});
  std::string CreateText(bool isFormatted = true) const;
  // The encoding's name is used only while texts are not UTF-8.
  XmlError WriteFile(std::string_view path, const char* encoding = nullptr, bool isFormatted = true) const;

  static void SetOptions(const XmlOptions& options) { CurrentXmlOptions() = options; }
  static const char* GetVersionText() { return "1.0"; }

  bool IsEmpty() const { return data_ == nullptr; }
  bool IsDeclaration() const;
  // Null for the root of a parsed text.
  const char* GetName() const;
  CKvXmlNode GetParent() const;

  std::int32_t GetChildCount() const;
  CKvXmlNode GetChildAt(std::int32_t index) const;
  // From the cursor on, which then stands after the one found.
  CKvXmlNode GetChild(std::string_view name, std::int32_t* cursor = nullptr) const;
  // Searches from the start: walk a list with a cursor.
  CKvXmlNode GetNthChild(std::string_view name, std::int32_t number) const;
  std::int32_t CountChildren(std::string_view name) const;
  CKvXmlNode FindChildWithAttribute(std::string_view name, std::string_view attribute,
                                    const char* value = nullptr, std::int32_t* cursor = nullptr) const;

  std::int32_t GetAttributeCount() const;
  const Attribute* GetAttributeAt(std::int32_t index) const;
  bool HasAttribute(std::string_view name) const { return FindAttribute(name) >= 0; }
  // Null also for an attribute without a value.
  const char* FindAttributeValue(std::string_view name, std::int32_t* cursor = nullptr) const;
  const char* GetAttributeValue(std::string_view name, std::int32_t number = 0) const;
  // The index, or -1.
  std::int32_t FindAttribute(std::string_view name, std::int32_t from = 0) const;

  std::int32_t GetTextCount() const;
  const char* GetTextAt(std::int32_t index) const;
  std::int32_t GetClearCount() const;
  const Clear* GetClearAt(std::int32_t index) const;

  // The attributes, then all else in the order of the document.
  std::int32_t GetItemCount() const;
  std::optional<Item> GetItemAt(std::int32_t index) const;
  // Of a child, text or clear section; kEnd where there is none.
  std::int32_t GetPosition(const Item& item) const;

  // Editing. On the empty node these do nothing. An update of what is missing adds it.
  static CKvXmlNode CreateRoot(std::optional<std::string> name, bool isDeclaration = false);
  CKvXmlNode AddChild(std::string name, bool isDeclaration = false, std::int32_t position = kEnd);
  void AddAttribute(Attribute attribute);
  void AddText(std::string text, std::int32_t position = kEnd);
  void AddClear(Clear clear, std::int32_t position = kEnd);
  void UpdateAttribute(std::int32_t index, Attribute attribute);
  void UpdateAttribute(std::string_view name, Attribute attribute) {
    UpdateAttribute(FindAttribute(name), std::move(attribute));
  }
  void UpdateText(std::int32_t index, std::string text);
  void UpdateClear(std::int32_t index, std::string value);
  void DeleteAttribute(std::int32_t index);
  void DeleteAttribute(std::string_view name) { DeleteAttribute(FindAttribute(name)); }
  void DeleteText(std::int32_t index);
  void DeleteClear(std::int32_t index);

private:
  struct Data;

  explicit CKvXmlNode(std::shared_ptr<Data> data) : data_(std::move(data)) {}
  // That of an element without anything for the empty node.
  const Data& Read() const;
  void WriteElement(std::string& text, int depth, bool isFormatted) const;

  std::shared_ptr<Data> data_;
};

}  // namespace norvlumo
