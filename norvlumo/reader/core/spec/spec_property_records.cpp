// What follows the identity of named objects, and the last pass: the properties of all.
#include <algorithm>
#include <array>

#include "norvlumo/format/identifier_text.h"
#include "norvlumo/format/spec_relations.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/spec/spec_parser.h"

using norvlumo::kSpecR18Beta;

namespace {

// How the value of a property is stored.
enum PropertyType : std::int32_t {
  kEmpty = 0,
  kColor = 5,
  kReal = 6,
  kText = 11,
  kItems = 12,
  kBytes = 13,
  kLateText = 14,  // from V5R17 on
};

// The identifier of the container that a link leads to.
std::string ContainerText(std::span<const std::uint8_t> link) {
  constexpr std::size_t kIdentifier = 2;
  if (link.empty()) throw CKvException("Error While Parsing SpecContainer");
  std::array<std::uint8_t, 16> identifier{};
  const auto bytes = link.subspan(std::min(kIdentifier, link.size()));
  std::copy_n(bytes.begin(), std::min(identifier.size(), bytes.size()), identifier.begin());
  return norvlumo::IdentifierText(identifier);
}

}  // namespace

void SpecParser::ReadNamedRelations(CKvSpecObject& object) {
  std::uint32_t relations = norvlumo::kWithPrototype | norvlumo::kWithOwner;
  if (version_ >= kSpecR18Beta) {
    relations = norvlumo::RelationsOf(in_.ReadByte());
    // An empty link. Some writers have it in later releases, too.
    if (!HasListedTypes() || relations == norvlumo::kNoRelations) SkipEnd();
  }
  ReadRelated(object, relations);

  if (CKvSpecObject::GetBrpLocationFlag(&object) != 0) {
    ReadDataBlockLinks(object);
  } else if (object.HasLocations()) {
    ReadListedIds(object);
  } else if (HasSections()) {
    SkipIntegers(1);
    SkipStrings(2);
    in_.Skip(1);
  }
}

void SpecParser::ReadListedIds(CKvSpecObject& object) {
  if (HasSections()) {
    SkipIntegers(1);
    SkipStrings(2);
  }
  for (int list = 0; list < 2; ++list) {
    if (!HasSections()) SkipIntegers(1);
    for (std::int32_t count = in_.ReadCompactInt(); count > 0; --count) {
      const CKvSpecObject* listed = ReadLink().object;
      object.AddListedId(listed == nullptr ? 0 : CKvSpecObject::GetSignedId(listed));
    }
  }
  if (HasSections()) in_.Skip(1);
}

void SpecParser::ReadDataBlockLinks(CKvSpecObject& object) {
  constexpr std::uint8_t kNoLinks = 1;

  auto& blocks = object.EnsureDetails().dataBlocks;
  if (!HasSections()) {
    for (CKvSpecDataBlock& block : blocks) ReadEarlyLinks(block);
    return;
  }
  const std::int32_t count = in_.ReadCompactInt();
  for (std::int32_t i = 0; i < count; ++i) {
    CKvSpecDataBlock& block = EntryOf(blocks, i);
    if (block_.offsets_) block.EnsureOffsets().links = in_.Tell() - 1;
    SkipStrings(2);
    if (Skip(kNoLinks)) continue;
    ReadLinksOfBlock(block, in_.ReadCompactInt());
    for (std::int32_t more = in_.ReadCompactInt(); more > 0; --more) {
      if (const std::int32_t id = IdOf(ReadLink()); id > 0) block.AddObjectId(id);
    }
    in_.Skip(1);
    if (block_.offsets_) block.EnsureOffsets().linksEnd = in_.Tell();
  }
}

// Before V5R17 a block has one or two groups of links, by its type.
void SpecParser::ReadEarlyLinks(CKvSpecDataBlock& block) {
  const std::int32_t type = block.GetTypeCode();
  const int groups = type < 1 ? 0 : type > 1000 || type == 107 ? 2 : 1;
  for (int group = 0; group < groups; ++group) {
    const std::int32_t mark = in_.ReadCompactInt();
    const std::int32_t count = mark == 0 ? 0 : in_.ReadCompactInt();
    if (mark != 0 && (count != 0 || mark < 255)) {
      ReadLinksOfBlock(block, count);
    } else {
      in_.Unread();
    }
  }
}

void SpecParser::ReadLinksOfBlock(CKvSpecDataBlock& block, std::int32_t count) {
  const bool isPrincipal = EqualTexts(CKvSpecDataBlock::GetName(&block), "CATTPSPrincipalTPSDataBloc");
  const char* keptText = "";  // neighbours mostly name the same container
  for (std::int32_t i = 0; i < count; ++i) {
    if (i == 1) block.SetSecondLinkFlag(in_.PeekByte() != kEnd);
    const Link link = ReadLink();
    if (isPrincipal && link.object != nullptr) link.object->SetPrincipal();
    const std::string text = link.raw ? ContainerText(*link.raw) : std::string();
    if (const std::int32_t id = IdOf(link); id > 0) {
      block.AddObjectId(id);
      if (link.raw && text != keptText) keptText = in_.KeepText(text);
      block.AddLinkText(link.raw ? keptText : nullptr);
    }
    if (!link.raw) continue;
    if (const std::int32_t id = CKvRawData::GetReferencedId(*link.raw); id > 0) block.AddLinkId(id);
  }
}

std::int32_t SpecParser::IdOf(const Link& link) {
  if (link.number.value_or(0) > 0) return *link.number;
  return link.object == nullptr ? -1 : static_cast<std::int32_t>(CKvSpecObject::GetId(link.object));
}

void SpecParser::ReadProperties(CKvSpecObject& object) {
  constexpr std::size_t kShortestProperty = 2;

  const std::int32_t kind = CKvSpecObject::GetKind(&object);
  if (kind == CKvSpecObject::kStartup) {
    SkipIntegers(1);
    return;
  }
  std::int32_t count = in_.ReadCompactInt();
  std::vector<CKvSpecProperty> properties;
  properties.reserve(in_.MostItems(count, kShortestProperty));
  for (; count > 0; --count) {
    const std::uint32_t begin = in_.Tell();
    const char* name = in_.ReadString();
    if (name == nullptr && HasSections() && kind != CKvSpecObject::kReference) {
      isDamaged_ = true;
      break;
    }
    CKvSpecProperty& property = properties.emplace_back();
    property.SetName(name);
    ReadProperty(property);
    if (block_.offsets_) property.SetOffsets({begin, in_.Tell()});
  }
  object.SetProperties(std::move(properties));
}

void SpecParser::ReadProperty(CKvSpecProperty& property) {
  switch (in_.ReadCompactInt()) {
    case kEmpty:
      break;
    case kColor:
      ReadColor(property);
      break;
    case kReal:
      in_.ReadTaggedDouble();
      break;
    case kText:
      property.SetText(in_.ReadString());
      break;
    case kLateText:
      if (HasSections()) property.SetText(in_.ReadString());
      break;
    case kItems:
      ReadPropertyItems(property);
      break;
    case kBytes:
      property.SetBytes(in_.ReadByteBuffer());
      break;
    default:
      property.SetNumber(in_.ReadCompactInt());
      break;
  }
}

// A colour is stored as a number, in the order of the stream: its four bytes, or a single one.
void SpecParser::ReadColor(CKvSpecProperty& property) {
  constexpr std::uint8_t kFirstOfTwo = 209;

  const std::uint8_t first = in_.PeekByte();
  if (auto color = in_.PeekLongInteger()) {
    if (in_.GetByteOrder() == norvlumo::ByteOrder::kBig) std::ranges::reverse(*color);
    property.SetColorNumber(*color);
  } else if (first < kFirstOfTwo) {
    property.SetBytes({&first, 1});
  }
  property.SetNumber(in_.ReadCompactInt());
}

void SpecParser::ReadPropertyItems(CKvSpecProperty& property) {
  for (std::int32_t count = in_.ReadCompactInt(); count > 0; --count) {
    switch (in_.ReadCompactInt()) {
      case kReal:
        in_.ReadTaggedDouble();
        break;
      case kText:
      case kLateText:
        property.SetText(in_.ReadString());
        break;
      default:
        SkipIntegers(1);
        break;
    }
  }
}
