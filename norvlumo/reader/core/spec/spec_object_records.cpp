// The first pass over the objects: what each one is.
#include <algorithm>

#include "norvlumo/format/object_flags.h"
#include "norvlumo/format/spec_relations.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_parser.h"

using namespace norvlumo::releases;
using norvlumo::kNumberFollows;
using norvlumo::kSpecR12;
using norvlumo::kSpecR13;
using norvlumo::kSpecR16;
using norvlumo::kSpecR17Alpha;
using norvlumo::kSpecR19;
using norvlumo::kSpecR6Late;
using norvlumo::kSpecR7;

namespace {

// Null for a type that locations do not have.
const char* LocationAttributeName(std::int32_t type) {
  return type == CKvSpecAttribute::kByte        ? "_Name"
         : type == CKvSpecAttribute::kReference ? "_Creating_Spec"
         : type == CKvSpecAttribute::kComponent ? "Component"
                                                : nullptr;
}

}  // namespace

norvlumo::ArenaPtr<CKvSpecObject> SpecParser::ReadObject() {
  constexpr std::uint8_t kLast = 222;

  const std::uint32_t begin = in_.Tell();
  if (HasSections()) {
    if (Skip(kLast)) return nullptr;
    recordEnd_ = begin + ReadSection().length;
  }
  const std::uint8_t kind = in_.ReadByte();
  if (kind == kLast) return nullptr;

  auto object = block_.NewObject(static_cast<CKvSpecObject::Kind>(kind));
  Note(*object, SpecObjectSlot::kRecord, begin);
  try {
    ReadObjectOfKind(kind, *object);
    if (HasListedTypes()) ReadIdentifier();
  } catch (CKvException& failure) {
    failure.AddPlace(PlaceOf(*object, begin));
    throw;
  }
  return object;
}

void SpecParser::ReadObjectOfKind(std::uint8_t kind, CKvSpecObject& object) {
  switch (kind) {
    case 0:
    case 1:
    case 7:
      ReadFeature(object);
      break;
    case CKvSpecObject::kLiteral:
      ReadFeature(object);
      ReadLiteral(object);
      break;
    case CKvSpecObject::kReference:
      ReadNamedObject(object);
      break;
    case CKvSpecObject::kStartup:
      ReadStartupObject(object);
      break;
    default:
      throw CKvException("Unknow SpecObject Type");
  }
}

void SpecParser::ReadFeature(CKvSpecObject& object) {
  ReadSection();
  const bool hasTexts = version_ < kSpecR19 ? ReadEarlyIdentity(object) : ReadIdentity(object);
  if (version_ >= kSpecR17Alpha) in_.Skip(1);
  if (const std::int32_t texts = hasTexts ? in_.ReadCompactInt() : 0; texts > 0) {
    SkipStrings(texts - 1);
    object.EnsureDetails().headerString = in_.ReadString();
  }
  if (HasListedTypes()) {
    ReadListedStartup(object);
  } else {
    ReadStartup(object);
  }
  if (HasSections()) Note(object, SpecObjectSlot::kAttributeDefinitions, in_.Tell());
  ReadSection();
  ReadAttributeDefinitions(object);
  if (CKvSpecObject::GetName(&object) == nullptr) throw CKvException("Null Object Error @ Spec");
}

bool SpecParser::ReadEarlyIdentity(CKvSpecObject& object) {
  constexpr std::uint8_t kSecondName = 2;

  object.SetName(in_.ReadString());
  if (version_ >= kSpecR7) object.SetUpdateStamp(static_cast<std::uint32_t>(in_.ReadCompactInt()));
  object.SetChangeDate(static_cast<std::uint32_t>(in_.ReadCompactInt()));
  SkipIntegers(1);
  object.SetIdentifierBytes(ReadIdentifier());
  const std::uint8_t flags = in_.ReadByte();
  if (version_ >= kSpecR12) in_.Skip(1);
  if ((flags & norvlumo::kNumberedObject) != 0) object.SetInstanceNumber(in_.ReadCompactInt());
  if ((flags & kSecondName) != 0) object.SetSecondName(in_.ReadString());
  ReadId(object);
  if (version_ == kSpecR16) Skip(0);
  return true;
}

bool SpecParser::ReadIdentity(CKvSpecObject& object) {
  const std::uint8_t flags = in_.ReadByte();
  const std::uint8_t form = in_.ReadByte();
  object.SetInstanceNumber(form & 1);
  object.SetTypeName(in_.ReadString());
  object.SetName(in_.ReadString());
  ReadId(object);
  object.SetIdentifierBytes(ReadIdentifier());
  if (norvlumo::HasInstanceNumber(form)) object.SetInstanceNumber(in_.ReadCompactInt());
  object.SetUpdateStamp(static_cast<std::uint32_t>(in_.ReadCompactInt()));
  object.SetChangeDate(static_cast<std::uint32_t>(in_.ReadCompactInt()));
  SkipIntegers(1);
  return (flags & norvlumo::kWithTexts) != 0;
}

// A number refers to a startup. Anything else is a link, which makes the object itself a startup.
void SpecParser::ReadStartup(CKvSpecObject& object) {
  const bool isNumbered = in_.ReadByte() == kNumberFollows;
  if (isNumbered) {
    const std::int32_t number = in_.ReadCompactInt();
    Note(object, SpecObjectSlot::kStartupNumber, static_cast<std::uint32_t>(number));
    if (number > 0) {
      object.SetStartup(StartupAt(number));
      return;
    }
  }
  in_.Unread();
  const Link link = ReadLink();
  if (link.raw) object.SetStartupType(Classify(object, *link.raw, link.number.value_or(0)));
  if (link.object == nullptr && !link.raw) return;
  startups_.push_back(&object);
  if (!isNumbered && in_.GetRelease() < kR21) {
    Note(object, SpecObjectSlot::kStartupNumber, static_cast<std::uint32_t>(startups_.size()));
  }
  object.SetStartup(link.object);
}

// The first object of a listed type becomes its startup.
void SpecParser::ReadListedStartup(CKvSpecObject& object) {
  Skip(kNumberFollows);
  const std::int32_t number = in_.ReadCompactInt();
  Note(object, SpecObjectSlot::kStartupNumber, static_cast<std::uint32_t>(number));
  if (number < 1) return;
  ListedType& type = EntryOf(types_, static_cast<std::size_t>(number) - 1);
  if (type.startup == nullptr) {
    object.SetStartupType(Classify(object, type.definition, type.link));
    startups_.push_back(&object);
    type.startup = &object;
  }
  object.SetStartup(type.startup);
}

SpecType SpecParser::Classify(const CKvSpecObject& object, std::span<const std::uint8_t> definition,
                              std::int32_t link) const {
  if (EqualTexts(CKvSpecObject::GetTypeName(&object), "CATSpecObject_Broken")) {
    return {SpecType::kBrokenCatalog, -1};
  }
  return ClassifyStartup(definition, link, in_.GetRelease(), block_.document_,
                         CKvSpecObject::GetTypeName(&object));
}

void SpecParser::ReadLiteral(CKvSpecObject& object) {
  object.SetStateFlags(in_.ReadCompactInt());
  const std::uint8_t type = MapStreamTypeCode(static_cast<std::uint8_t>(in_.ReadCompactInt()));
  if (version_ >= kSpecR6Late) SkipIntegers(1);
  if (const char* name = in_.ReadString()) object.SetLiteralName(name);

  const std::uint32_t begin = in_.Tell();
  Note(object, SpecObjectSlot::kLiteralValue, begin);
  switch (type) {
    case CKvSpecAttribute::kReal:
    case CKvSpecAttribute::kMeasure:
      object.SetLiteralValue(arena_.Make<CKvSpecValDouble>()).AddDouble(in_.ReadTaggedDouble());
      break;
    case CKvSpecAttribute::kTruth:
    case CKvSpecAttribute::kInteger:
      object.SetLiteralValue(arena_.Make<CKvSpecValInt>()).AddInt(in_.ReadCompactInt());
      break;
    case CKvSpecAttribute::kString:
      object.SetLiteralValue(arena_.Make<CKvSpecValString>()).AddString(in_.ReadString());
      break;
    default:
      break;
  }
  Note(object, SpecObjectSlot::kLiteralValueSize, in_.Tell() - begin);
}

// Most named objects hold data blocks; a location in the B-rep names cells of a body instead.
void SpecParser::ReadNamedObject(CKvSpecObject& object) {
  const char* name = in_.ReadString();
  const char* lateType = in_.ReadString();
  if (name == nullptr) throw CKvException("Error While Parsing Spec Container");
  object.SetName(name);
  object.SetLateType(lateType);
  const auto isLocation = [](const char* text) {
    return EqualTexts(text, "CATEarlySpecBrpLocation") || EqualTexts(text, "BrpLocation");
  };
  object.SetBrpLocationFlag(!isLocation(name) && !isLocation(lateType));

  ReadId(object);
  SkipIntegers(2);
  if (HasSections()) in_.Skip(1);
  if (CKvSpecObject::GetBrpLocationFlag(&object) != 0) {
    ReadDataBlocks(object);
  } else {
    ReadLocations(object);
  }
}

void SpecParser::ReadDataBlocks(CKvSpecObject& object) {
  constexpr std::uint8_t kEndOfObjects = 222;
  constexpr std::size_t kShortestBlock = 2;

  std::int32_t count = in_.ReadCompactInt();
  if (HasListedTypes()) ReadIdentifier();
  auto& blocks = object.EnsureDetails().dataBlocks;
  for (; count > 0; --count) {
    in_.ExpectItems(count, kShortestBlock);
    if (blocks.empty()) blocks.reserve(static_cast<std::size_t>(count));
    CKvSpecDataBlock& block = blocks.emplace_back();
    const std::uint32_t begin = in_.Tell();
    block.ReadValues(in_);
    if (block_.offsets_) {
      block.EnsureOffsets().values = begin;
      block.EnsureOffsets().valuesEnd = in_.Tell();
    }
  }
  if (const std::uint8_t next = in_.PeekByte(); next >= 128 && next != kEndOfObjects) SkipIntegers(1);
}

// From V5R21 on an identifier follows the count. Some writers leave it out, which only the length of the
// record tells.
void SpecParser::ReadLocations(CKvSpecObject& object) {
  const std::int32_t count = in_.ReadCompactInt();
  const auto read = [&](bool isIdentified) {
    object.EnsureDetails().locationInts.clear();
    object.SetLocationFlag(true);
    locationAttributes_.clear();
    if (isIdentified) ReadIdentifier();
    ReadLocationEntries(object, count);
  };
  const auto fillsRecord = [&](bool isIdentified) {
    return in_.EndsAt(recordEnd_, [&] {
      read(isIdentified);
      ReadIdentifier();
    });
  };
  bool isIdentified = HasListedTypes();
  if (isIdentified && trustsRecordEnds_ && !fillsRecord(true)) {
    isIdentified = !fillsRecord(false);
    // Trials over wrong lengths could cover the stream once for each of its records.
    if (isIdentified) trustsRecordEnds_ = false;
  }
  read(isIdentified);

  auto attributes = arena_.MakeArray<CKvSpecAttribute>(locationAttributes_.size());
  for (std::size_t i = 0; i < locationAttributes_.size(); ++i) {
    attributes.Items()[i].SetName(LocationAttributeName(locationAttributes_[i]));
    attributes.Items()[i].SetTypeCode(locationAttributes_[i]);
  }
  object.SetAttributes(std::move(attributes));
}

void SpecParser::ReadLocationEntries(CKvSpecObject& object, std::int32_t count) {
  for (std::int32_t i = 0; i < count; ++i) {
    SkipStrings(1);
    const bool hasIntegers = in_.PeekByte() != kEnd;
    SkipStrings(1);
    if (hasIntegers) {
      ReadLocationIntegers(object);
    } else {
      object.SetLocationFlag(false);
    }
    if (HasSections()) in_.Skip(1);

    const bool isLast = in_.ReadCompactInt() == 0;
    SkipIntegers(1);
    if (isLast) return;
    const std::int32_t attributes = in_.ReadCompactInt();
    ReadLocationAttributes(attributes);
    SkipIntegers(2);
    if (count == 1 || i > 0) {
      if (in_.ReadCompactInt() != 0) SkipIntegers(1);
      if (version_ < kSpecR6Late && attributes == 0) SkipIntegers(1);
    }
  }
}

// One list, from V5R17 on six, of which one holds reals and one texts.
void SpecParser::ReadLocationIntegers(CKvSpecObject& object) {
  constexpr int kReals = 1;
  constexpr int kTexts = 2;
  constexpr int kLast = 5;

  std::vector<std::int32_t>& integers = object.EnsureDetails().locationInts;
  const int lists = HasSections() ? kLast + 1 : 1;
  for (int list = 0; list < lists; ++list) {
    const std::int32_t count = in_.ReadCompactInt();
    for (std::int32_t i = 0; i < count; ++i) {
      if (list == kReals) {
        in_.ReadTaggedDouble();
      } else if (list == kTexts) {
        in_.ReadString();
      } else {
        integers.push_back(in_.ReadCompactInt());
      }
    }
    if (list != kLast || count == 0) continue;
    if (Skip(kNumberFollows)) {
      SkipIntegers(1);
    } else {
      in_.ReadByteBuffer();
    }
  }
}

void SpecParser::ReadLocationAttributes(std::int32_t count) {
  for (; count > 0; --count) {
    const std::int32_t code = in_.ReadCompactInt();
    if (LocationAttributeName(code) == nullptr) continue;
    locationAttributes_.push_back(static_cast<std::uint8_t>(code));
    SkipIntegers(in_.ReadCompactInt());
  }
}

void SpecParser::ReadStartupObject(CKvSpecObject& object) {
  object.SetName(in_.ReadString());
  object.SetLateType(in_.ReadString());
  if (HasListedTypes()) ReadIdentifier();
  SkipIntegers(2);
  ReadId(object);
  const bool hasLinkNumber = version_ >= kSpecR13;
  RawLink definition;
  if (!hasLinkNumber || !SkipEnd()) {
    SkipIntegers(1);
    definition = ReadShortLink().raw;
  }
  const std::int32_t link = hasLinkNumber ? in_.ReadCompactInt() : 0;
  if (definition) object.SetStartupType(Classify(object, *definition, link));
  if (link != 0) {
    object.SetExtraText(in_.ReadString());
    SkipIntegers(1);
  }
  if (const std::int32_t size = in_.ReadCompactInt(); size > 0) {
    object.SetExtraData(in_.ReadBytes(size));
  }
  in_.Skip(1);
}
