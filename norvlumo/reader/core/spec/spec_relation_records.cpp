// The second pass over the objects: how they belong together.
#include "norvlumo/format/spec_relations.h"
#include "norvlumo/reader/core/spec/spec_parser.h"

using namespace norvlumo;

std::int32_t SpecParser::Link::TargetId() const {
  if (!number) return -1;
  return *number == 0 && raw ? CKvRawData::GetReferencedId(*raw) : *number;
}

void SpecParser::ReadRelations(CKvSpecObject& object) {
  const bool isEarly = version_ < kSpecR18Beta;
  if (isEarly && CKvSpecObject::GetKind(&object) == CKvSpecObject::kStartup) {
    in_.Skip(1);
    return;
  }
  if (!isEarly && SkipEnd()) return;
  ReadRelated(object, isEarly ? ReadEarlyType(object) : ReadType(object));
  if (HasSections()) Note(object, SpecObjectSlot::kAttributeValues, in_.Tell());
  ReadSection();
  ReadAttributeValues(object);
}

std::uint32_t SpecParser::ReadType(CKvSpecObject& object) {
  std::uint8_t stored = in_.ReadByte();
  if (HasListedTypes() && TypeFormOf(stored) != kTypeByName) {
    stored -= kListedTypes;
    if (in_.ReadByte() == kPrototypeFollows) return RelationsOf(stored) | kWithPrototype;
  }
  if (TypeFormOf(stored) == kTypeByName) {
    KeepHeaderText(object, in_.ReadString());
  } else if (TypeFormOf(stored) == kTypeByLink || in_.PeekByte() == kLongBuffer) {
    ReadLinkedType(object);
  } else {
    object.SetStartup(StartupAt(in_.ReadCompactInt()));
  }
  return RelationsOf(stored);
}

std::uint32_t SpecParser::ReadEarlyType(CKvSpecObject& object) {
  const int bits = RelationBits(version_);
  const std::uint8_t stored = in_.ReadByte();
  std::int32_t number = stored >> bits;
  if (number == 0 && Skip(kNumberFollows)) number = in_.ReadCompactInt();

  const char* name = nullptr;
  if (number != 0) {
    object.SetStartup(StartupAt(number));
  } else if (!ReadLinkedType(object)) {
    object.SetRelatedObject(ReadLink().object);
    name = in_.ReadString();
    KeepHeaderText(object, name);
  }
  CKvSpecObject* type = CKvSpecObject::GetStartup(&object);
  object.SetInheritedName(name != nullptr ? name : CKvSpecObject::GetInheritedName(type));
  if (type != &object) object.SetPrototype(type);
  const std::uint32_t relations = (stored & ((1U << bits) - 1)) | kWithRoot;
  // Without a prototype there is nothing to inherit from, whatever the bit says.
  return (relations & kWithPrototype) != 0 ? relations : relations & ~kWithInheritedList;
}

// A link begins a new type, the object's own if it leads to none here. False for an empty one.
bool SpecParser::ReadLinkedType(CKvSpecObject& object) {
  if (SkipEnd()) return false;
  const Link link = ReadLink();
  if (link.raw) object.SetStartupType({SpecType::kBrokenCatalog, object.GetStartupType().index});
  startups_.push_back(link.object == nullptr ? &object : link.object);
  object.SetStartup(startups_.back());
  return true;
}

void SpecParser::ReadRelated(CKvSpecObject& object, std::uint32_t relations) {
  if ((relations & kWithPrototype) != 0) {
    const Link link = ReadLink();
    object.SetPrototype(link.object);
    object.SetReferenceId(link.object != nullptr ? CKvSpecObject::GetId(link.object)
                                                 : static_cast<std::uint32_t>(link.number.value_or(-1)));
    if (link.raw) object.SetReferenceRecord(*link.raw);
  }
  if ((relations & kWithInstanceNumber) != 0) object.SetRelationNumber(in_.ReadCompactInt());
  if ((relations & kWithInheritedList) != 0) {
    SkipStrings(1);
    SkipIntegers(1);
  }
  if ((relations & (kWithOwner | kWithRoot)) == 0) return;
  const Link father = ReadLink();
  if ((relations & kWithOwner) != 0 && (relations & kWithRoot) != 0) ReadLink();
  if (!CKvSpecObject::IsOfType(&object, spec_type::kMechanicalPart)) object.SetFather(father.object);
  if (father.raw) object.SetExternalLink(*father.raw);
  object.SetExternalLinkId(father.TargetId());
}

void SpecParser::KeepHeaderText(CKvSpecObject& object, const char* text) {
  if (in_.GetKind() == CKvSpecStream::kStartupCamera) object.EnsureDetails().headerString = text;
}
