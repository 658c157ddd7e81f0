#include "norvlumo/reader/core/spec/spec_value.h"

#include "norvlumo/reader/core/base/stream_decoding.h"

namespace {

template <typename Value>
auto StoredElement(const CKvSpecVal* value, std::int32_t index) {
  const auto* list = SpecValueAs<const Value>(value);
  const bool exists = list != nullptr && list->Elements().Has(index);
  return exists ? std::optional(list->Elements()[static_cast<std::size_t>(index)]) : std::nullopt;
}

}  // namespace

std::int32_t CKvSpecVal::GetInt(const CKvSpecVal* value, std::int32_t index) {
  if (const auto real = StoredElement<CKvSpecValDouble>(value, index)) return TruncateToInt(*real);
  return StoredElement<CKvSpecValInt>(value, index).value_or(-1);
}

double CKvSpecVal::GetDouble(const CKvSpecVal* value, std::int32_t index) {
  if (const auto integer = StoredElement<CKvSpecValInt>(value, index)) return *integer;
  return StoredElement<CKvSpecValDouble>(value, index).value_or(-1.0);
}

CKvSpecObject* CKvSpecVal::GetObject(const CKvSpecVal* value, std::int32_t index) {
  return StoredElement<CKvSpecValSpecObject>(value, index).value_or(nullptr);
}

std::span<CKvSpecObject* const> CKvSpecVal::GetObjects(const CKvSpecVal* value) {
  const auto* list = SpecValueAs<const CKvSpecValSpecObject>(value);
  if (list == nullptr) return {};
  return {list->Elements().Data(), static_cast<std::size_t>(list->Elements().Size())};
}

const char* CKvSpecVal::GetText(const CKvSpecVal* value, std::int32_t index) {
  const char* text = StoredElement<CKvSpecValString>(value, index).value_or(nullptr);
  return text == nullptr || *text == '\0' ? nullptr : text;
}

std::optional<std::string> CKvSpecVal::GetString(const CKvSpecVal* value, std::int32_t index) {
  const char* text = GetText(value, index);
  if (text == nullptr) return std::nullopt;
  return text;
}
