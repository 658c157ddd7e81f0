// Groups, joints and their elements are "PRDCONNECTION" objects, each in the "_Connections" of the one above.
#pragma once

#include <string>
#include <string_view>

#include "norvlumo/reader/product/assembly/assembly_node.h"

namespace norvlumo::assembly {

// The "PRDLINK" objects of a connection whose names hold a mark.
Objects LinksOf(const Object* connection, std::string_view mark);
// The instance names at the end of a link's text, each followed by '!'.
CKv_ERROR ReadLinkedInstances(const Object* link, std::string_view& instances);
// By the container that holds the element's data.
CKv_ERROR ReadElementKind(const Object* element, std::int32_t& kind);

// A null connection answers CKV_NOTHING.
template <typename Interface>
class ConnectionOf : public Interface {
public:
  CKv_ERROR GetName(std::string& name) const override {
    const char* alias = TextAt(described_, "_UserAlias");
    name = alias == nullptr ? "" : alias;
    if (described_ != nullptr && !Has(described_, "_UserAlias")) return CKV_ATTRIBUTE_MISSING;
    const bool isText =
        CKvSpecVal::GetValueKind(Object::FindValue(described_, "_UserAlias")) == SpecValueKind::kString;
    return alias != nullptr ? CKV_DONE : described_ == nullptr || isText ? CKV_NOTHING : CKV_VALUE_MISSING;
  }

  CKv_ERROR GetGraphicProperties(AsmGraphicPropertiesStruct& graphics) const override {
    graphics = {};
    if (described_ == nullptr) return CKV_NOTHING;
    bool found = false;
    Object::GetAsmColorInherited(described_, graphics.color, found);
    graphics.isColorFound = found;
    graphics.isPickable = Object::IsAsmPickable(described_);
    Object::GetAsmLineThickness(described_, graphics.lineThickness);
    Object::GetAsmLineType(described_, graphics.lineType);
    Object::GetLayer(described_, graphics.layer);
    Object::GetAsmTransparency(described_, graphics.transparency);
    return CKV_DONE;
  }

  CKv_ERROR GetColor(KvRgb& color, bool& found) const override {
    color = kUnsetColor;
    found = described_ != nullptr && Object::GetAsmColor(described_, color);
    return described_ == nullptr ? CKV_NOTHING : CKV_DONE;
  }

  CKv_ERROR GetShowState(bool& shown) const override {
    shown = Object::IsAsmShown(described_);
    return described_ == nullptr ? CKV_NOTHING : CKV_DONE;
  }

protected:
  ConnectionOf(const Object* connection, const CKvProdAsm& root) : root_(root), described_(connection) {}

  const CKvProdAsm& root_;
  const Object* described_;
};

}  // namespace norvlumo::assembly
