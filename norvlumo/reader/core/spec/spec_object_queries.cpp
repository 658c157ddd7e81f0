// What an object holds: its links, the values of its attributes, its properties and data blocks.
#include <algorithm>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_details.h"
#include "norvlumo/reader/core/spec/spec_object.h"

namespace {

// The member pointer lets one helper serve all texts kept in the details. Null means either that
// there are no details or that the text is unset.
const char* DetailText(const CKvSpecObject* object, const char* CKvSpecObject::Details::*text) {
  const auto* details = DetailsOf(object);
  return details == nullptr ? nullptr : details->*text;
}

// The first of several properties with the same name wins. The result points into the given span,
// so it lives no longer than the object's properties.
const CKvSpecProperty* FindByName(std::span<const CKvSpecProperty> properties, const char* name) {
  for (const CKvSpecProperty& property : properties) {
    if (EqualTexts(CKvSpecProperty::GetName(&property), name)) return &property;
  }
  return nullptr;
}

}  // namespace

// The record is the id followed by the kept tail bytes. An object without details still yields its
// id, while a null object yields an empty record.
std::vector<std::uint8_t> CKvSpecObject::GetIdRecord(const CKvSpecObject* object) {
  if (object == nullptr) return {};
  const CKvByteBuffer* tail = object->details_ ? &object->details_->idRecordTail : nullptr;
  return norvlumo::ByteBuffer().U32(object->id_).Raw(CKvByteBuffer::GetBytes(tail)).Take();
}

const char* CKvSpecObject::GetLateType(const CKvSpecObject* object) {
  return DetailText(object, &Details::lateType);
}

const char* CKvSpecObject::GetSecondName(const CKvSpecObject* object) {
  return DetailText(object, &Details::secondName);
}

const char* CKvSpecObject::GetInheritedName(const CKvSpecObject* object) {
  return DetailText(object, &Details::inheritedName);
}

// Null for an object that has no literal name, which GetComponentTypeName uses to tell literals
// from other objects.
const char* CKvSpecObject::GetLiteralName(const CKvSpecObject* object) {
  return object == nullptr ? nullptr : object->literalName_;
}

std::int32_t CKvSpecObject::GetRelationNumber(const CKvSpecObject* object) {
  return object == nullptr ? 0 : object->relationNumber_;
}

CKvSpecBlock* CKvSpecObject::GetBlock(const CKvSpecObject* object) {
  return object == nullptr ? nullptr : object->block_;
}

CKvSpecObject* CKvSpecObject::GetPrototype(const CKvSpecObject* object) {
  return object == nullptr ? nullptr : object->prototype_;
}

// Walks the whole block on each call, so the cost grows with the number of its objects. Instances
// that live in another block are not found.
std::vector<CKvSpecObject*> CKvSpecObject::GetInstances(const CKvSpecObject* object) {
  const CKvSpecBlock* block = GetBlock(object);
  std::vector<CKvSpecObject*> instances;
  for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
    CKvSpecObject* other = CKvSpecBlock::GetObject(block, i);
    // An object may refer to itself, but it is not its own instance.
    if (other == object) continue;
    // Any one of the three links is enough, and an object that matches by several is still listed
    // once.
    if (other->startup_ == object || other->prototype_ == object || other->GetRelatedObject() == object) {
      instances.push_back(other);
    }
  }
  return instances;
}

std::uint32_t CKvSpecObject::GetReferenceId(const CKvSpecObject* object) {
  return object == nullptr ? 0 : object->referenceId_;
}

// The details keep ownership of the record, so callers must not delete it or hold it longer than
// the object.
const CKvRawData* CKvSpecObject::GetReferenceRecord(const CKvSpecObject* object) {
  const Details* details = DetailsOf(object);
  return details == nullptr ? nullptr : details->referenceRecord.get();
}

const CKvRawData* CKvSpecObject::GetExternalLink(const CKvSpecObject* object) {
  const Details* details = DetailsOf(object);
  return details == nullptr ? nullptr : details->externalLink.get();
}

// The readers below all go through here, and they look at the kind of the value before trusting a
// number in it.
CKvSpecVal* CKvSpecObject::FindValue(const CKvSpecObject* object, const char* name) {
  return CKvSpecAttribute::GetValue(FindAttribute(object, name));
}

CKvSpecObject* CKvSpecObject::GetReferencedObject(const CKvSpecObject* object, const char* name,
                                                  std::int32_t index) {
  return CKvSpecVal::GetObject(FindValue(object, name), index);
}

// The span is a view of the value's own list. BuildParameterMap walks it in place, so the value
// must not change during such a loop.
std::span<CKvSpecObject* const> CKvSpecObject::GetReferencedObjects(const CKvSpecObject* object,
                                                                    const char* name) {
  return CKvSpecVal::GetObjects(FindValue(object, name));
}

// Only the first integer is read. An empty result keeps a missing attribute apart from a stored 0
// or -1, which ReadIntAttribute can't do.
std::optional<std::int32_t> CKvSpecObject::FindInt(const CKvSpecObject* object, const char* name) {
  const CKvSpecVal* value = FindValue(object, name);
  if (CKvSpecVal::CountOfKind(value, SpecValueKind::kInt) == 0) return std::nullopt;
  return CKvSpecVal::GetInt(value, 0);
}

std::optional<std::string> CKvSpecObject::FindString(const CKvSpecObject* object, const char* name) {
  return CKvSpecVal::GetString(FindValue(object, name), 0);
}

// A null object leaves the value as the caller had it. Otherwise it is overwritten even when the
// count is 0, so it may then be null or hold another kind.
std::int32_t CKvSpecObject::GetAttributeValues(const CKvSpecObject* object, const char* name,
                                               SpecValueKind kind, CKvSpecVal*& value) {
  if (object == nullptr) return 0;
  value = FindValue(object, name);
  return CKvSpecVal::CountOfKind(value, kind);
}

// A missing integer reads as -1 and can't be told from a stored -1; use FindInt where that
// matters.
void CKvSpecObject::ReadIntAttribute(const CKvSpecObject* object, const char* name, std::int32_t& value) {
  value = FindInt(object, name).value_or(-1);
}

// Differs from ReadIntAttribute only for a null object, where the caller's value stays untouched
// instead of becoming -1.
void CKvSpecObject::GetIntAttribute(const CKvSpecObject* object, const char* name, std::int32_t& value) {
  if (object != nullptr) ReadIntAttribute(object, name, value);
}

void CKvSpecObject::ReadDoubleAttribute(const CKvSpecObject* object, const char* name, double& value) {
  const CKvSpecVal* reals = FindValue(object, name);
  // A value that holds only integers counts as missing here and gives -1.0, since nothing is
  // converted.
  value = CKvSpecVal::CountOfKind(reals, SpecValueKind::kDouble) > 0 ? CKvSpecVal::GetDouble(reals, 0) : -1.0;
}

void CKvSpecObject::GetDoubleAttribute(const CKvSpecObject* object, const char* name, double& value) {
  if (object != nullptr) ReadDoubleAttribute(object, name, value);
}

std::span<const CKvSpecProperty> CKvSpecObject::GetProperties(const CKvSpecObject* object) {
  if (object == nullptr) return {};
  return object->properties_;
}

// The view ends at the first property without a name. With the properties A, an unnamed one and B,
// it holds only A.
std::span<const CKvSpecProperty> CKvSpecObject::GetNamedProperties(const CKvSpecObject* object) {
  const auto all = GetProperties(object);
  return {all.begin(), std::find_if(all.begin(), all.end(), [](const CKvSpecProperty& property) {
            return CKvSpecProperty::GetName(&property) == nullptr;
          })};
}

std::int32_t CKvSpecObject::GetPropertyCount(const CKvSpecObject* object) {
  return static_cast<std::int32_t>(GetProperties(object).size());
}

const CKvSpecProperty* CKvSpecObject::GetProperty(const CKvSpecObject* object, std::int32_t index) {
  // A null object has a count of 0, so this test also turns it away before the span is indexed.
  if (index < 0 || index >= GetPropertyCount(object)) return nullptr;
  return &GetProperties(object)[static_cast<std::size_t>(index)];
}

// Searches all properties, including those behind an unnamed one. It can therefore find a property
// that HasProperty denies, such as B in the order A, unnamed, B.
const CKvSpecProperty* CKvSpecObject::FindProperty(const CKvSpecObject* object, const char* name) {
  return FindByName(GetProperties(object), name);
}

bool CKvSpecObject::HasProperty(const CKvSpecObject* object, const char* name) {
  return FindByName(GetNamedProperties(object), name) != nullptr;
}

std::int32_t CKvSpecObject::GetDataBlockCount(const CKvSpecObject* object) {
  return DetailCount(object, &Details::dataBlocks);
}

CKvSpecDataBlock* CKvSpecObject::GetDataBlock(const CKvSpecObject* object, std::int32_t index) {
  // The cast gives callers a writable block even from a const object. The block still belongs to
  // the details.
  return const_cast<CKvSpecDataBlock*>(DetailAt(object, &Details::dataBlocks, index));
}

// Compares the blocks in stored order and returns the first match, so a later block with the same
// name is reached only by index.
CKvSpecDataBlock* CKvSpecObject::FindDataBlock(const CKvSpecObject* object, const char* name) {
  for (std::int32_t i = 0; i < GetDataBlockCount(object); ++i) {
    CKvSpecDataBlock* block = GetDataBlock(object, i);
    if (EqualTexts(CKvSpecDataBlock::GetName(block), name)) return block;
  }
  return nullptr;
}

std::int32_t CKvSpecObject::GetLocationIntCount(const CKvSpecObject* object) {
  return DetailCount(object, &Details::locationInts);
}

std::int32_t CKvSpecObject::GetLocationInt(const CKvSpecObject* object, std::int32_t index) {
  const std::int32_t* integer = DetailAt(object, &Details::locationInts, index);
  // An index out of range gives 0, just like a stored 0. Check it against GetLocationIntCount to
  // tell them apart.
  return integer == nullptr ? 0 : *integer;
}

std::int32_t CKvSpecObject::GetListedIdCount(const CKvSpecObject* object) {
  return DetailCount(object, &Details::listedIds);
}

// A null object gives -1, but a bad index on a real object gives 0.
std::int32_t CKvSpecObject::GetListedId(const CKvSpecObject* object, std::int32_t index) {
  if (object == nullptr) return -1;
  const std::int32_t* id = DetailAt(object, &Details::listedIds, index);
  return id == nullptr ? 0 : *id;
}

const char* CKvSpecObject::GetExtraText(const CKvSpecObject* object) {
  return DetailText(object, &Details::extraText);
}

const CKvByteBuffer* CKvSpecObject::GetExtraData(const CKvSpecObject* object) {
  const Details* details = DetailsOf(object);
  // The pointer leads into the details and is null when no data was set. Data that was set but is
  // empty still gives a pointer.
  return details == nullptr || !details->extraData ? nullptr : &*details->extraData;
}
