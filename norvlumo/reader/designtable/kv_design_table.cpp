#include "norvlumo/reader/designtable/kv_design_table.h"

#include "norvlumo/reader/core/container/doc_prop.h"
#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/parameters/literal_types.h"

namespace {

using Object = CKvSpecObject;
using Value = CKvSpecVal;

CKv_ERROR ReadInteger(const Object* sheet, const char* name, std::int32_t& number) {
  const Value* value = Object::FindValue(sheet, name);
  if (value == nullptr) return CKV_NOTHING;
  number = Value::GetInt(value, 0);
  return CKV_DONE;
}

// What is to stand for an empty text may be null.
std::vector<const char*> TextsOf(const Value* value, const char* empty) {
  std::vector<const char*> texts;
  for (std::int32_t i = 0; i < Value::GetValueCount(value); ++i) {
    const char* text = Value::GetText(value, i);
    texts.push_back(text == nullptr ? empty : text);
  }
  return texts;
}

}  // namespace

bool CKvDTTextSheet::IsCopyMode() const {
  std::int32_t mode = 0;
  ReadInteger(object_, "copymode", mode);
  return mode != 0;
}

CKv_ERROR CKvDTTextSheet::GetRowCount(std::int32_t& count) const {
  return ReadInteger(object_, "rowsNb", count);
}

CKv_ERROR CKvDTTextSheet::GetColumnCount(std::int32_t& count) const {
  return ReadInteger(object_, "columnsNb", count);
}

CKv_ERROR CKvDTTextSheet::GetFilePath(const char*& path) const {
  const Value* link =
      Object::FindAttribute(object_, "filepath") != nullptr
          ? Object::FindValue(object_, "filepath")
          : Object::FindValue(Object::GetReferencedObject(object_, "excelSheet", 0), "CATInsertedObject");
  if (link == nullptr) return CKV_NOTHING;
  path = CKvDocProp::FindLinkPath(links_, Value::GetInt(link, 0));
  return CKV_DONE;
}

std::int32_t CKvDTTextSheet::GetVerticalColumns() const {
  const CKvSpecAttribute* attribute = Object::FindAttribute(object_, "verticalColumns");
  return attribute == nullptr ? 1 : Value::GetInt(CKvSpecAttribute::GetValue(attribute), 0);
}

std::int32_t CKvDTTextSheet::GetSheetNumber() const {
  std::int32_t number = 0;
  ReadInteger(object_, "sheetIndex", number);
  return number;
}

CKv_ERROR CKvDTTextSheet::GetSheetCopy(std::vector<const char*>& cells) const {
  cells = TextsOf(Object::FindValue(object_, "sheetCopy"), "");
  return cells.empty() ? CKV_NOTHING : CKV_DONE;
}

CKvDesignTable::CKvDesignTable(const CKvSpecObject* table, ParameterOwner owner)
    : object_(table), owner_(std::move(owner)) {
  if (const Object* sheet = Object::GetReferencedObject(table, "sheet", 0))
    sheet_.emplace(sheet, owner_.links);
}

const char* CKvDesignTable::GetName() const {
  const CKvSpecAttribute* alias = Object::FindAttribute(object_, "CkeAliasName");
  return alias == nullptr ? Object::GetName(object_) : Value::GetText(CKvSpecAttribute::GetValue(alias), 0);
}

CKv_ERROR CKvDesignTable::IsActive(bool& isActive) const {
  constexpr std::int32_t kTrue = 2;
  const Object* literal = Object::GetReferencedObject(object_, "active", 0);
  const Value* value = Object::IsOfType(literal, norvlumo::literal_type::kBoolean)
                           ? Object::GetLiteralValue(literal)
                           : nullptr;
  isActive = Value::GetInt(value, 0) == kTrue;
  return value == nullptr ? CKV_NOTHING : CKV_DONE;
}

CKv_ERROR CKvDesignTable::GetComment(const char*& comment) const {
  const Value* value = Object::FindValue(object_, "comment");
  if (Value::GetValueCount(value) == 0) return CKV_NOTHING;
  comment = Value::GetText(value, 0);
  return CKV_DONE;
}

std::int32_t CKvDesignTable::GetAssociationCount(std::vector<const char*>& columns) const {
  const Value* value = Object::FindValue(object_, "associations");
  if (Value::GetValueKind(value) != SpecValueKind::kString) return 0;
  columns = TextsOf(value, nullptr);
  return Value::GetValueCount(value);
}

CKv_ERROR CKvDesignTable::GetConfigurationRow(std::int32_t& row) const {
  // The parameter "Configuration". A formula or another table may drive it, and leaves "configrow" as it was.
  const Object* configuration = Object::GetReferencedObject(object_, "paramin", 0);
  if (Object::IsOfType(configuration, norvlumo::literal_type::kInteger)) {
    if (const Value* value = Object::GetLiteralValue(configuration); Value::GetValueCount(value) != 0) {
      row = Value::GetInt(value, 0);
      return CKV_DONE;
    }
  }
  const Value* value = Object::FindValue(object_, "configrow");
  if (Value::GetValueKind(value) != SpecValueKind::kInt) return object_ == nullptr ? CKV_NOTHING : CKV_DONE;
  if (Value::GetValueCount(value) == 0) return CKV_NOTHING;
  row = Value::GetInt(value, 0);
  return CKV_DONE;
}

CKv_ERROR CKvDesignTable::GetSheet(const CKvDTTextSheet*& sheet) const {
  sheet = sheet_ ? &*sheet_ : nullptr;
  const bool isListed = Value::GetValueKind(Object::FindValue(object_, "sheet")) == SpecValueKind::kObject;
  return object_ == nullptr || (isListed && !sheet_) ? CKV_NOTHING : CKV_DONE;
}
