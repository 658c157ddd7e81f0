// The second pass over the objects: how they belong together.
#include <algorithm>
#include <cstdlib>

#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/spec/spec_parser.h"

using norvlumo::kSpecR18Beta;
using norvlumo::kSpecR7Late;

std::int32_t SpecParser::Link::TargetId() const {
  if (!number) return -1;
  return *number == 0 && raw ? CKvRawData::GetReferencedId(*raw) : *number;
}

void SpecParser::ReadRelations(CKvSpecObject& object) {
  if (version_ >= kSpecR18Beta) {
    if (!ReadCodedRelations(object)) return;
  } else if (CKvSpecObject::GetKind(&object) != CKvSpecObject::kStartup) {
    ReadFlaggedRelations(object);
  } else {
    in_.Skip(1);
    return;
  }
  if (HasSections()) Note(object, SpecObjectSlot::kAttributeValues, in_.Tell());
  ReadSection();
  ReadAttributeValues(object);
  hidesNamedLinks_ = false;
}

// Where types are listed the code is raised by two. A zero behind some codes leaves the startup out.
SpecParser::RelationForm SpecParser::ReadRelationForm(std::uint8_t storedCode) {
  const auto isAmong = [&](std::initializer_list<int> codes) {
    return std::ranges::count(codes, storedCode) > 0;
  };
  if (!HasListedTypes() || isAmong({1, 5, 85})) return {storedCode};
  const bool isZero = in_.ReadByte() == 0;
  if (isZero && isAmong({20, 28, 60, 84})) return {static_cast<std::uint8_t>(storedCode + 2), false};
  return {isZero && storedCode == 92 ? storedCode : static_cast<std::uint8_t>(storedCode - 2)};
}

// Which relations follow, and in which order, stands in a code.
bool SpecParser::ReadCodedRelations(CKvSpecObject& object) {
  if (SkipEnd()) return false;
  const auto [code, hasStartup] = ReadRelationForm(in_.ReadByte());

  Relations relations;
  Link link;
  const auto readStartup = [&] { relations.startup = StartupAt(in_.ReadCompactInt()); };
  const auto readStartupLink = [&] { relations.startup = ReadLink().object; };
  const auto readFather = [&] {
    link = ReadLink();
    relations.father = link.object;
    relations.fatherLink = link.raw;
  };
  const auto readFatherId = [&] {
    if (relations.father == nullptr) relations.externalId = link.TargetId();
  };
  const auto readPrototype = [&] { relations.prototype = ReadLink().object; };
  const auto readOtherFather = [&] {
    link = ReadLink();
    relations.otherFather = link.object;
    relations.externalLink = link.raw;
  };
  switch (code) {
    case 1:
      KeepHeaderText(object, in_.ReadString());
      break;
    case 2:
      if (in_.PeekByte() == kLongBuffer) {
        ReadLink();
      } else {
        readStartup();
      }
      break;
    case 4:
      readStartupLink();
      readFather();
      break;
    case 5:
      KeepHeaderText(object, in_.ReadString());
      ReadLink();
      break;
    case 6:
    case 18:
    case 66:
      readStartup();
      readFather();
      readFatherId();
      break;
    case 10:
    case 16:
      if (in_.PeekByte() == kLongBuffer) {
        relations.externalLink = ReadLink().raw;
      } else if (!SkipEnd()) {
        SkipIntegers(1);
      }
      readFather();
      break;
    case 14:
    case 22:
      if (hasStartup) readStartup();
      readFather();
      if (relations.father == nullptr && !link.number) throw CKvException("NULL Pointer");
      relations.externalId = relations.father == nullptr
                                 ? *link.number
                                 : static_cast<std::int32_t>(CKvSpecObject::GetId(relations.father));
      link = ReadLink();
      relations.prototype = link.object;
      if (link.number && link.raw) {
        object.SetExternalLinkId(*link.number);
        object.SetExternalLink(*link.raw);
      }
      break;
    case 20:
    case 80:
      link = ReadLink();
      if (link.raw) MarkBroken(object);
      relations.startup = link.object;
      startups_.push_back(link.object == nullptr ? &object : link.object);
      readFather();
      readPrototype();
      break;
    case 26:
      readStartup();
      readFather();
      readPrototype();
      break;
    case 28:
      readFather();
      readPrototype();
      SkipIntegers(2);
      break;
    case 30:
    case 62:
    case 86:
      if (hasStartup) readStartup();
      readFather();
      relations.referenceId =
          link.object != nullptr ? CKvSpecObject::GetSignedId(link.object) : link.number.value_or(-1);
      if (code == 62) {
        SkipStrings(1);
        SkipIntegers(1);
      }
      readPrototype();
      readOtherFather();
      if (relations.otherFather == nullptr) relations.externalId = link.TargetId();
      break;
    case 82:
      readStartup();
      readFather();
      readFatherId();
      readPrototype();
      break;
    case 84:
      readStartupLink();
      readFather();
      readPrototype();
      if (!HasListedTypes()) SkipIntegers(1);
      break;
    case 85:
      SkipStrings(1);
      readStartupLink();
      readFather();
      readPrototype();
      break;
    case 90:
      readStartup();
      SkipIntegers(std::abs(std::int64_t{in_.ReadCompactInt()}));
      if (in_.PeekByte() < 128) in_.Skip(1);
      readFather();
      break;
    case 92:
      readStartupLink();
      readFather();
      readPrototype();
      readOtherFather();
      break;
    case 94:
      readStartup();
      readFather();
      SkipIntegers(1);
      readPrototype();
      readOtherFather();
      break;
    case 54:
      readStartupLink();
      readFather();
      SkipStrings(1);
      SkipIntegers(1);
      relations.prototype = ReadObjectNumber();
      break;
    default:
      if (HasListedTypes()) Skip(0);
      readStartupLink();
      SkipStrings(1);
      SkipIntegers(1);
      relations.prototype = ReadObjectNumber();
      break;
  }
  Apply(relations, code, object);
  return true;
}

void SpecParser::Apply(const Relations& relations, std::uint8_t code, CKvSpecObject& object) const {
  const auto keepExternalLink = [&](const RawLink& link) {
    if (link) object.SetExternalLink(*link);
  };
  const auto keepReference = [&](const RawLink& link) {
    if (link) object.SetReferenceRecord(*link);
  };
  if (code == 10 || code == 16) {
    if (!relations.externalLink) return;
    keepExternalLink(relations.externalLink);
    object.SetFather(relations.father);
    return;
  }
  object.SetStartup(relations.startup);
  switch (code) {
    case 18:
    case 82:
      if (!CKvSpecObject::IsOfType(&object, spec_type::kMechanicalPart)) object.SetFather(relations.father);
      if (code == 18 && HasListedTypes()) object.SetPrototype(relations.father);
      keepExternalLink(relations.fatherLink);
      object.SetExternalLinkId(relations.externalId);
      break;
    case 20:
      object.SetReferenceId(static_cast<std::uint32_t>(relations.externalId));
      object.SetFather(relations.prototype);
      keepExternalLink(relations.fatherLink);
      break;
    case 22:
      object.SetReferenceId(static_cast<std::uint32_t>(relations.externalId));
      object.SetFather(relations.prototype);
      keepReference(relations.fatherLink);
      break;
    case 54:
    case 84:
    case 85:
      object.SetFather(relations.prototype);
      break;
    case 86:
      object.SetFather(relations.prototype);
      keepReference(relations.fatherLink);
      break;
    case 80:
      if (relations.startup == nullptr) object.SetStartup(&object);
      object.SetFather(relations.father);
      break;
    case 30:
      // An instance within an instance names the one that it stands for.
      object.SetReferenceId(static_cast<std::uint32_t>(relations.referenceId));
      keepReference(relations.fatherLink);
      [[fallthrough]];
    default:
      object.SetFather(relations.father != nullptr ? relations.father : relations.otherFather);
      object.SetPrototype(relations.prototype);
      keepExternalLink(relations.externalLink);
      object.SetExternalLinkId(relations.externalId);
      break;
  }
}

// Before V5R18 a byte of flags tells what follows. Its upper five bits are the number of the startup,
// once or, from late V5R7 on, twice; a larger number stands behind the byte.
void SpecParser::ReadFlaggedRelations(CKvSpecObject& object) {
  constexpr std::uint8_t kReference = 1;
  constexpr std::uint8_t kNumber = 2;
  constexpr std::uint8_t kFather = 4;
  constexpr std::uint8_t kWithoutNamedLinks = 244;

  if (SkipEnd() && in_.PeekByte() == 128) in_.Unread();
  const std::uint8_t flags = in_.ReadByte();
  hidesNamedLinks_ = flags == kWithoutNamedLinks;
  std::int32_t number = flags >> 3;
  const bool isNumbered = number < 2 && Skip(kNumberFollows);
  if (isNumbered) number = in_.ReadCompactInt();

  CKvSpecObject* startup = CKvSpecObject::GetStartup(&object);
  bool isDefined = false;
  if (number == 0) {
    const Link link = ReadLink();
    if (link.raw) MarkBroken(object);
    if (link.object != nullptr) object.SetReferenceId(CKvSpecObject::GetId(link.object));
    if (startup == nullptr) {
      startup = link.object;
      isDefined = link.raw.has_value();
    }
  } else {
    startup = StartupOfFlags(number, isNumbered, startup);
  }

  const bool hasStartup = startup != nullptr || isDefined;
  CKvSpecObject* prototype = startup;
  CKvSpecObject* related = nullptr;
  if (hasStartup) {
    if ((flags & kReference) != 0) {
      const Link link = ReadLink();
      if (link.object != nullptr) {
        object.SetReferenceId(CKvSpecObject::GetId(link.object));
      } else if (link.number) {
        object.SetReferenceId(static_cast<std::uint32_t>(*link.number));
      }
      if (link.raw) object.SetReferenceRecord(*link.raw);
      if (link.object != nullptr || link.raw) prototype = link.object;
    }
    if ((flags & kNumber) != 0) ReadRelationNumber(object);
    if (number == 0) startups_.push_back(startup == nullptr ? &object : startup);
    object.SetInheritedName(CKvSpecObject::GetInheritedName(startup));
  } else {
    related = ReadLink().object;
    if (related != nullptr) object.SetRelatedObject(related);
    object.SetInheritedName(in_.ReadString());
    KeepHeaderText(object, CKvSpecObject::GetInheritedName(&object));
  }

  CKvSpecObject* father = nullptr;
  bool isFatherRelated = false;
  if ((flags & kFather) != 0) {
    const auto startups = static_cast<std::int64_t>(startups_.size());
    if (startups >= (isNumbered ? number : number / 2) || !hasStandardPlanes_ || hasStartup) {
      const Link link = ReadLink();
      father = link.object;
      if (link.number) object.SetExternalLinkId(link.TargetId());
      if (link.raw) object.SetExternalLink(*link.raw);
    } else {
      father = related;
      isFatherRelated = true;
    }
  }
  if (CKvSpecObject::GetStartup(&object) == nullptr) {
    object.SetStartup(startup == nullptr ? &object : startup);
  }
  object.SetPrototype(startup == &object ? nullptr : prototype);

  SkipEndOfFlaggedRelations(isFatherRelated);
  if (father != nullptr) object.SetFather(father);
}

void SpecParser::SkipEndOfFlaggedRelations(bool isFatherRelated) {
  const std::uint8_t last = in_.PeekByte();
  if (last >= kLongBuffer && last < kNumberFollows) {
    ReadLink();
  } else if (last >= 128 && last < kLongBuffer) {
    SkipIntegers(1);
  } else if (last >= 128 || !isFatherRelated) {
    in_.Skip(1);
  }
}

CKvSpecObject* SpecParser::StartupOfFlags(std::int32_t number, bool isNumbered, CKvSpecObject* present) {
  const auto count = static_cast<std::int64_t>(startups_.size());
  const std::int32_t half = number / 2;
  if (count == 0 || (isNumbered ? number : half) > count) {
    return isNumbered && count > 0 ? startups_.back() : present;
  }
  if (isNumbered || version_ < kSpecR7Late) return EntryOf(startups_, std::int64_t{number} - 1);
  return half > 0 ? EntryOf(startups_, half - 1) : present;
}

void SpecParser::ReadRelationNumber(CKvSpecObject& object) {
  constexpr std::uint8_t kSecondNumber = 130;

  const std::int32_t number = in_.ReadCompactInt();
  object.SetRelationNumber(number);
  if (number == 0) {
    in_.Unread();
    if (in_.ReadByte() < 128) SkipIntegers(2);
  }
  if (Skip(kSecondNumber)) SkipIntegers(1);
}

void SpecParser::KeepHeaderText(CKvSpecObject& object, const char* text) {
  if (in_.GetKind() == CKvSpecStream::kStartupCamera) object.EnsureDetails().headerString = text;
}

void SpecParser::MarkBroken(CKvSpecObject& object) {
  object.SetStartupType({SpecType::kBrokenCatalog, object.GetStartupType().index});
}
