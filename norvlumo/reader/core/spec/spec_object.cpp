#include "norvlumo/reader/core/spec/spec_object.h"

#include <algorithm>
#include <cassert>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_block.h"

CKvSpecObject::Details& CKvSpecObject::EnsureDetails() {
  if (!details_) details_ = std::make_unique<Details>();
  return *details_;
}

void CKvSpecObject::SetIdRecord(std::span<const std::uint8_t> bytes) {
  assert(bytes.size() >= sizeof id_);
  id_ = norvlumo::LoadNumber<std::uint32_t>(bytes.data(), norvlumo::ByteOrder::kLittle);
  if (bytes.size() > sizeof id_) EnsureDetails().idRecordTail = CKvByteBuffer(bytes.subspan(sizeof id_));
}

void CKvSpecObject::SetIdentifierBytes(std::span<const std::uint8_t, 16> bytes) {
  std::copy(bytes.begin(), bytes.end(), identifier_.begin());
}

void CKvSpecObject::ClassifyStartup(std::int32_t linkNumber, norvlumo::Release release, bool isBroken) {
  const CKvRawData* header = details_ ? details_->headerRecord.get() : nullptr;
  const auto bytes = CKvByteBuffer::GetBytes(CKvRawData::GetBuffer(header));
  const SpecDocument* document = block_ == nullptr ? nullptr : block_->GetDocument();
  startupType_ = isBroken ? SpecType{SpecType::kBrokenCatalog, -1}
                          : ::ClassifyStartup(bytes, linkNumber, release, document, typeName_);
}

void CKvSpecObject::SetStateFlags(std::int32_t stored) {
  stateFlags_ = stored == 4 ? kParameterFlag : 0;
  if ((stored & 0x28) == 0x28) stateFlags_ |= kStateFlag4;
  if ((stored & 0x50) == 0x50) stateFlags_ |= kStateFlag8;
}

std::uint32_t CKvSpecObject::GetId(const CKvSpecObject* object) {
  return object == nullptr ? 0xFFFFFFFF : object->id_;
}

std::int32_t CKvSpecObject::GetKind(const CKvSpecObject* object) {
  return object == nullptr ? -1 : object->kind_;
}

const char* CKvSpecObject::GetName(const CKvSpecObject* object) {
  return object == nullptr ? nullptr : object->name_;
}

const char* CKvSpecObject::GetTypeName(const CKvSpecObject* object) {
  return object == nullptr ? nullptr : object->typeName_;
}

CKvSpecObject* CKvSpecObject::GetFather(const CKvSpecObject* object) {
  return object == nullptr ? nullptr : object->father_;
}

CKvSpecObject* CKvSpecObject::GetStartup(const CKvSpecObject* object) {
  return object == nullptr ? nullptr : object->startup_;
}

SpecType CKvSpecObject::GetType(const CKvSpecObject* object) {
  constexpr std::int32_t kLargest = 2100;
  const CKvSpecObject* startup = GetStartup(object);
  SpecType type = startup == nullptr ? SpecType() : startup->startupType_;
  if (type.index < 0 || type.index > kLargest) type.index = -1;
  return type;
}

std::int32_t CKvSpecObject::GetCatalogIndex(const CKvSpecObject* object) { return GetType(object).catalog; }

std::int32_t CKvSpecObject::GetTypeIndex(const CKvSpecObject* object) { return GetType(object).index; }

bool CKvSpecObject::IsOfType(const CKvSpecObject* object, const SpecType& type) {
  return object != nullptr && GetType(object) == type;
}

bool CKvSpecObject::IsOfAnyType(const CKvSpecObject* object, std::initializer_list<SpecType> types) {
  return object != nullptr && std::ranges::find(types, GetType(object)) != types.end();
}

const char* CKvSpecObject::GetLateTypeName(const CKvSpecObject* object) {
  return ::GetLateTypeName(GetType(object), GetTypeName(GetStartup(object)));
}

std::int32_t CKvSpecObject::GetAttributeCount(const CKvSpecObject* object) {
  return object == nullptr ? 0 : static_cast<std::int32_t>(object->attributes_.Items().size());
}

CKvSpecAttribute* CKvSpecObject::GetAttribute(const CKvSpecObject* object, std::int32_t index) {
  if (index < 0 || index >= GetAttributeCount(object)) return nullptr;
  return &object->attributes_.Items()[static_cast<std::size_t>(index)];
}

CKvSpecAttribute* CKvSpecObject::FindAttribute(const CKvSpecObject* object, const char* name) {
  if (object == nullptr) return nullptr;
  for (CKvSpecAttribute& attribute : object->attributes_.Items()) {
    if (EqualTexts(CKvSpecAttribute::GetName(&attribute), name)) return &attribute;
  }
  return nullptr;
}

CKvSpecVal* CKvSpecObject::GetLiteralValue(const CKvSpecObject* object) {
  return object == nullptr ? nullptr : object->literalValue_.get();
}

std::int32_t CKvSpecObject::GetBrpLocationFlag(const CKvSpecObject* object) {
  return object == nullptr ? -1 : static_cast<std::int32_t>(object->isBrpLocation_);
}
