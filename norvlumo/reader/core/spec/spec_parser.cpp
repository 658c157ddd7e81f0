#include "norvlumo/reader/core/spec/spec_parser.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <string_view>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/reader/core/base/kv_exception.h"

using norvlumo::kSpecR12;
using norvlumo::kSpecR15;
using norvlumo::kSpecR18;
using norvlumo::kSpecR25;
using norvlumo::kSpecR6;
using norvlumo::kSpecR9;
using namespace norvlumo::releases;
using norvlumo::SpecVersion;

using ParseResult = CKvSpecBlock::ParseResult;

ParseResult SpecParser::Parse() {
  try {
    if (!ReadHead()) return ParseResult::kTooOld;
    ReadTexts();
    ReadTypes();
    const bool isWhole = ReadObjects() && ReadAllRelations() && ReadAllProperties();
    return isWhole ? ParseResult::kParsed : ParseResult::kFailed;
  } catch (CKvException& failure) {
    failure.AddPlace({.byte = in_.Tell()});
    throw;
  }
}

// The id is 0 until it has been read.
ReadingPlace SpecParser::PlaceOf(const CKvSpecObject& object, std::uint32_t begin) {
  const std::uint32_t id = CKvSpecObject::GetId(&object);
  return {.record = id == 0 ? "an object" : "object " + std::to_string(id), .byte = begin};
}

bool SpecParser::RefuseRecord(const CKvSpecObject& object, std::uint32_t begin) {
  block_.damage_ = PlaceOf(object, begin);
  return false;
}

bool SpecParser::ReadHead() {
  constexpr std::string_view kForms[] = {"SPEC", "OSMB", "OSMX", "OSMN"};
  constexpr SpecVersion kFirstVersion = kSpecR6;
  constexpr std::uint8_t kVersionOfNamedForm = 152;

  const std::string form = in_.ReadChars(4);
  for (std::size_t i = 0; i < form.size(); ++i) {
    const auto agrees = [&](std::string_view known) { return known[i] == form[i]; };
    if (std::none_of(std::begin(kForms), std::end(kForms), agrees)) throw CKvException("Unknown Spec Header");
  }
  const bool isNamed = form == "OSMN";
  if (isNamed) {
    in_.ReadString();
    if (in_.PeekByte() != kVersionOfNamedForm && in_.ReadString() == nullptr) in_.Unread();
  }
  version_ = SpecVersion{in_.ReadCompactInt()};
  in_.SetSpecVersion(version_);
  in_.SetByteOrderWord(static_cast<std::uint32_t>(in_.ReadCompactInt()));
  if (version_ < kFirstVersion) return false;

  if (version_ >= kSpecR15 && !isNamed) {
    in_.ReadString();
    const char* build = in_.ReadString();  // "V5R21SP0..."
    if (build == nullptr) throw CKvException("Error while Retrieving Spec Version");
    const std::string_view text(build);
    if (text.size() > 3) in_.SetRelease(Release{std::atoi(std::string(text.substr(3, 2)).c_str())});
  }
  if (version_ >= kSpecR18) in_.ReadByteBuffer();
  if (version_ >= kSpecR25) in_.Skip(4);
  return true;
}

void SpecParser::ReadTexts() {
  constexpr std::uint32_t kSectionHeaderSize = 6;

  if (!HasSections()) return;
  in_.ClearStringTable();
  const std::uint32_t position = in_.Tell();
  const auto begin = static_cast<std::uint32_t>(in_.ReadInt32());
  const std::uint32_t after = in_.Tell();
  Note(SpecSectionSlot::kTextsPointer, position);
  Note(SpecSectionSlot::kTexts, begin);
  in_.Seek(begin);
  const Section section = ReadSection();
  Note(SpecSectionSlot::kTextsLength, section.length);
  const std::int32_t count = in_.ReadCompactInt();
  Note(SpecSectionSlot::kTextCountSize, in_.Tell() - kSectionHeaderSize - begin);
  SkipStrings(count);
  Note(SpecSectionSlot::kTextsEnd, in_.Tell());
  in_.Seek(after);
}

void SpecParser::ReadTypes() {
  const bool hasSection = version_ >= kSpecR12;
  if (hasSection) ReadSection(SpecSectionSlot::kTypes);
  if (hasSection && !SkipEnd()) {
    if (!HasListedTypes()) SkipIntegers(1);
    std::int32_t count = in_.ReadCompactInt();
    Note(SpecSectionSlot::kTypeCount, static_cast<std::uint32_t>(count));
    for (; count > 0; --count) {
      if (HasListedTypes()) {
        ReadListedType();
      } else {
        in_.ReadByteBuffer();
        in_.ReadByteBuffer();
      }
    }
    SkipEnd();
  }
  Note(SpecSectionSlot::kTypesEnd, in_.Tell());
}

void SpecParser::ReadListedType() {
  constexpr std::uint8_t kNumberTrailer = 230;
  const std::int32_t link = in_.ReadCompactInt();
  types_.push_back({in_.ReadByteBuffer(), link});
  if (in_.PeekByte() == kLongBuffer) {
    in_.ReadByteBuffer();
    in_.Skip(1);
  } else if (in_.ReadByte() == kNumberTrailer) {
    SkipIntegers(1);
  }
}

bool SpecParser::ReadObjects() {
  constexpr std::uint8_t kFirstRelations = 9;

  block_.highestId_ = in_.ReadCompactInt();
  Note(SpecSectionSlot::kObjectCount, static_cast<std::uint32_t>(block_.highestId_));
  ReadSection(SpecSectionSlot::kObjects);
  std::uint32_t begin = in_.Tell();
  while (norvlumo::ArenaPtr<CKvSpecObject> object = ReadObject()) {
    const CKvSpecObject& added = block_.AddObject(std::move(object));
    if (isDamaged_) return RefuseRecord(added, begin);
    begin = in_.Tell();
  }
  const Section section = ReadSection(SpecSectionSlot::kRelations);
  // Some streams have no header around all relations.
  if (section.code == kFirstRelations) in_.Seek(section.begin);
  return true;
}

bool SpecParser::ReadAllRelations() {
  for (const auto& object : block_.objects_) {
    const std::uint32_t begin = in_.Tell();
    Note(*object, SpecObjectSlot::kRelations, begin);
    try {
      ReadSection();
      if (CKvSpecObject::GetKind(object.get()) == CKvSpecObject::kReference) {
        ReadNamedRelations(*object);
      } else {
        ReadRelations(*object);
      }
    } catch (CKvException& failure) {
      failure.AddPlace(PlaceOf(*object, begin));
      throw;
    }
    if (isDamaged_) return RefuseRecord(*object, begin);
  }
  return true;
}

bool SpecParser::ReadAllProperties() {
  ReadSection(SpecSectionSlot::kProperties);
  for (const auto& object : block_.objects_) {
    const std::uint32_t begin = in_.Tell();
    Note(*object, SpecObjectSlot::kProperties, begin);
    try {
      ReadProperties(*object);
    } catch (CKvException& failure) {
      failure.AddPlace(PlaceOf(*object, begin));
      throw;
    }
    Note(*object, SpecObjectSlot::kPropertiesEnd, in_.Tell());
    const std::int32_t catalog = CKvSpecObject::GetCatalogIndex(object.get());
    if (catalog == spec_type::kAxisSystem.catalog && block_.document_ != nullptr) {
      block_.document_->NoteAxisSystem(CKvSpecObject::GetId(object.get()));
    }
    if (catalog == norvlumo::catalogs::kPartDesign) block_.hasPartDesign_ = true;
    if (isDamaged_) return RefuseRecord(*object, begin);
  }
  return true;
}

SpecParser::Section SpecParser::ReadSection() {
  Section section{in_.Tell()};
  if (HasSections()) {
    in_.Skip(1);
    section.code = in_.ReadByte();
    section.length = static_cast<std::uint32_t>(in_.ReadInt32());
  }
  return section;
}

SpecParser::Section SpecParser::ReadSection(std::size_t slot) {
  const Section section = ReadSection();
  if (HasSections()) {
    Note(slot, section.begin);
    Note(slot + 1, section.length);
  }
  return section;
}

void SpecParser::Note(std::size_t slot, std::uint32_t value) {
  if (block_.offsets_) block_.offsets_->places[slot] = value;
}

void SpecParser::Note(CKvSpecObject& object, std::size_t slot, std::uint32_t value) {
  if (!block_.offsets_) return;
  auto& offsets = object.EnsureDetails().offsets;
  if (!offsets) offsets = std::make_unique<std::array<std::uint32_t, 10>>();
  (*offsets)[slot] = value;
}

void SpecParser::SkipIntegers(std::int64_t count) {
  for (; count > 0; --count) in_.ReadCompactInt();
}

void SpecParser::SkipStrings(std::int64_t count) {
  for (; count > 0; --count) in_.ReadString();
}

void SpecParser::ReadId(CKvSpecObject& object) {
  const auto bytes = in_.ReadByteBuffer();
  if (bytes.size() < sizeof(std::uint32_t)) throw CKvException("Source Buffer NULL");
  object.SetIdRecord(bytes);
}

// An identifier is stored in full, or as the time within the hour of one that was, with the numbers of the
// other parts: two bits for the first word, three for the second, three for the hour.
SpecParser::Identifier SpecParser::ReadIdentifier() {
  constexpr std::int32_t kSecondsOfHour = 3600;  // seconds have a sign
  constexpr std::uint32_t kMicroseconds = 1000000;
  using norvlumo::ByteOrder;

  auto& [machines, processes, hours] = in_.GetIdentifierWords();
  Identifier identifier{};
  if (SkipEnd()) {
    const auto bytes = in_.ReadByteBuffer();
    if (bytes.size() < identifier.size()) throw CKvException("Source Buffer NULL");
    std::copy_n(bytes.begin(), identifier.size(), identifier.begin());
    const auto word = [&](std::size_t i) {
      return norvlumo::LoadNumber<std::uint32_t>(&identifier[i * 4], ByteOrder::kBig);
    };
    const auto add = [](std::vector<std::uint32_t>& known, std::uint32_t value) {
      constexpr std::size_t kPlaces = 8;  // that a short one can name
      if (known.size() < kPlaces && std::ranges::find(known, value) == known.end()) known.push_back(value);
    };
    add(machines, word(0));
    add(processes, word(1));
    add(hours, static_cast<std::uint32_t>(static_cast<std::int32_t>(word(2)) / kSecondsOfHour));
    return identifier;
  }
  const auto time = static_cast<std::uint32_t>(in_.ReadCompactInt());
  const std::uint8_t places = in_.ReadByte();
  const std::uint32_t words[] = {EntryOf(machines, places >> 6), EntryOf(processes, places >> 3 & 7),
                                 EntryOf(hours, places & 7) * kSecondsOfHour + time / kMicroseconds,
                                 time % kMicroseconds};
  for (std::size_t i = 0; i < std::size(words); ++i) {
    norvlumo::StoreNumber(&identifier[i * 4], words[i], ByteOrder::kBig);
  }
  return identifier;
}

void SpecParser::ThrowBadNumber() { throw CKvException("Invalid Vector Subscipt"); }

CKvSpecObject* SpecParser::FindObject(std::int32_t number) const {
  return number < 1 ? nullptr : CKvSpecBlock::FindObject(&block_, static_cast<std::uint32_t>(number));
}

CKvSpecObject* SpecParser::StartupAt(std::int32_t number) const {
  const bool isKnown = number > 0 && static_cast<std::size_t>(number) <= startups_.size();
  return isKnown ? startups_[static_cast<std::size_t>(number) - 1] : nullptr;
}

SpecParser::Link SpecParser::ReadLink() {
  constexpr std::uint8_t kEmpty = 253;

  Link link;
  const std::uint8_t first = in_.ReadByte();
  if (first == kPathLink) {
    SkipIntegers(1);
    SkipIntegers(in_.ReadCompactInt());
    for (std::int32_t count = in_.ReadCompactInt(); count > 0; --count) {
      link.path.push_back(in_.ReadCompactInt());
    }
  } else if (first >= kEmpty) {
    if (first == kEmpty && version_ == kSpecR9) in_.Skip(3);
  } else {
    in_.Unread();
    if (first >= kLongBuffer) {
      link.raw = in_.ReadByteBuffer();
      link.number = in_.ReadCompactInt();
    } else if (first > kPathLink) {
      link.object = ReadObjectNumber();
    } else {
      SkipStrings(1);
      SkipIntegers(1);
      link.object = ReadObjectNumber();
    }
  }
  return link;
}

SpecParser::Link SpecParser::ReadShortLink() {
  constexpr std::uint8_t kEmpty = 253;

  Link link;
  const std::uint8_t first = in_.PeekByte();
  if (first < 128 || first >= kEmpty) {
    in_.Skip(1);
  } else if (first < kLongBuffer) {
    link.object = ReadObjectNumber();
  } else {
    link.raw = in_.ReadByteBuffer();
  }
  return link;
}
