// Reads a spec stream into its block. The stream has a head, the texts that its names refer to, the types of
// its objects, and then the objects in three passes: what each one is, with its attributes; how they belong
// together, with the values of attributes that refer to objects; and their properties.
//
// Each release stores a little more than the one before, which the spec version in the head tells. From
// V5R17 on every section begins with a header of two bytes and its length.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_offsets.h"

class SpecParser {
public:
  explicit SpecParser(CKvSpecBlock& block) : block_(block), in_(block.stream_), arena_(block.GetArena()) {}

  CKvSpecBlock::ParseResult Parse();

private:
  static constexpr std::uint8_t kEnd = 254;         // ends lists, and stands for what is absent
  static constexpr std::uint8_t kPathLink = 127;    // links that begin below it begin with a name
  static constexpr std::uint8_t kLongBuffer = 229;  // begins long byte buffers, and with them most raw links

  using Identifier = std::array<std::uint8_t, 16>;
  using RawLink = std::optional<std::span<const std::uint8_t>>;

  // A reference. Objects of this stream are found once they have been read.
  struct Link {
    CKvSpecObject* object = nullptr;
    // Names a type in a feature catalog or an object of another container. The number is that of the
    // document's link there, 0 within the document.
    RawLink raw;
    std::optional<std::int32_t> number;
    std::vector<std::int32_t> path;

    // The id of the target, -1 for an empty link.
    std::int32_t TargetId() const;
  };

  // The first object of a listed type is the startup of all.
  struct ListedType {
    std::span<const std::uint8_t> definition;
    std::int32_t link = 0;
    CKvSpecObject* startup = nullptr;
  };

  struct Section {
    std::uint32_t begin = 0;
    std::uint8_t code = 0;
    std::uint32_t length = 0;
  };

  // An attribute's value can be restricted by numbers. A negative one is followed by that many texts, a
  // positive one by reals, if the place of the number has its bit here; the last bit is for all further
  // places.
  struct RestrictionForm {
    std::uint8_t texts;
    std::uint8_t reals;
  };

  bool HasSections() const { return version_ >= norvlumo::kSpecR17Beta; }
  bool HasListedTypes() const { return version_ >= norvlumo::kSpecR21; }

  static ReadingPlace PlaceOf(const CKvSpecObject& object, std::uint32_t begin);
  // Keeps the place of a record that ends the parse, and gives false.
  bool RefuseRecord(const CKvSpecObject& object, std::uint32_t begin);

  bool ReadHead();
  void ReadTexts();
  void ReadTypes();
  void ReadListedType();
  bool ReadObjects();
  bool ReadAllRelations();
  bool ReadAllProperties();

  // Sections are empty in streams that have none. With a slot, position and length are noted there.
  Section ReadSection();
  Section ReadSection(std::size_t slot);
  void Note(std::size_t slot, std::uint32_t value);
  void Note(CKvSpecObject& object, std::size_t slot, std::uint32_t value);

  // Takes the next byte when it is that one.
  bool Skip(std::uint8_t byte) { return in_.SkipIf(byte); }
  bool SkipEnd() { return Skip(kEnd); }
  void SkipIntegers(std::int64_t count);
  void SkipStrings(std::int64_t count);
  void ReadId(CKvSpecObject& object);
  Identifier ReadIdentifier();
  Link ReadLink();
  Link ReadShortLink();
  // Throws when the stream has no such entry.
  template <typename List>
  static auto& EntryOf(List& list, std::int64_t index) {
    if (index < 0 || static_cast<std::size_t>(index) >= list.size()) ThrowBadNumber();
    return list[static_cast<std::size_t>(index)];
  }
  [[noreturn]] static void ThrowBadNumber();
  CKvSpecObject* ReadObjectNumber() { return FindObject(in_.ReadCompactInt()); }
  CKvSpecObject* FindObject(std::int32_t number) const;
  // Startups are numbered from 1. Null when there is none of that number.
  CKvSpecObject* StartupAt(std::int32_t number) const;

  norvlumo::ArenaPtr<CKvSpecObject> ReadObject();
  void ReadObjectOfKind(std::uint8_t kind, CKvSpecObject& object);
  void ReadFeature(CKvSpecObject& object);
  // These tell whether texts follow.
  bool ReadEarlyIdentity(CKvSpecObject& object);
  bool ReadIdentity(CKvSpecObject& object);
  void ReadStartup(CKvSpecObject& object);
  void ReadListedStartup(CKvSpecObject& object);
  SpecType Classify(const CKvSpecObject& object, std::span<const std::uint8_t> definition,
                    std::int32_t link) const;
  void ReadLiteral(CKvSpecObject& object);
  void ReadNamedObject(CKvSpecObject& object);
  void ReadDataBlocks(CKvSpecObject& object);
  void ReadLocations(CKvSpecObject& object);
  void ReadLocationEntries(CKvSpecObject& object, std::int32_t count);
  void ReadLocationIntegers(CKvSpecObject& object);
  void ReadLocationAttributes(std::int32_t count);
  void ReadStartupObject(CKvSpecObject& object);

  void ReadAttributeDefinitions(CKvSpecObject& object);
  void ReadAttributeDefinition(CKvSpecAttribute& attribute);
  void ReadSingleValue(CKvSpecAttribute& attribute, bool isRestricted);
  void ReadRestrictionsWithoutValue(CKvSpecAttribute& attribute);
  void ReadRestrictions(const RestrictionForm& form, CKvSpecValInt* numbers = nullptr);
  std::int32_t ReadInteger(CKvSpecAttribute& attribute);
  void ReadIntegers(CKvSpecAttribute& attribute, std::int32_t count);
  void ReadListValue(CKvSpecAttribute& attribute);
  void ReadDataBytes(CKvSpecAttribute& attribute, std::uint32_t count);
  void ReadSceneEntries(CKvSpecAttribute& attribute, std::uint32_t end);
  void ReadReferenceList(CKvSpecAttribute& attribute, std::int32_t count);
  void ReadObjectList(CKvSpecAttribute& attribute, std::int32_t count);
  void ReadTypedObjectList(CKvSpecAttribute& attribute, std::int32_t count);
  void KeepLink(CKvSpecAttribute& attribute, Link link);
  void KeepItem(CKvSpecAttribute& attribute, const Link& link, const char* text);
  void ReadReferenceValue(CKvSpecAttribute& attribute);
  void ReadAttributeValues(CKvSpecObject& object);

  void ReadRelations(CKvSpecObject& object);
  // These give the relations, which follow.
  std::uint32_t ReadType(CKvSpecObject& object);
  std::uint32_t ReadEarlyType(CKvSpecObject& object);
  bool ReadLinkedType(CKvSpecObject& object);
  void ReadRelated(CKvSpecObject& object, std::uint32_t relations);
  void KeepHeaderText(CKvSpecObject& object, const char* text);

  void ReadNamedRelations(CKvSpecObject& object);
  void ReadListedIds(CKvSpecObject& object);
  void ReadDataBlockLinks(CKvSpecObject& object);
  static std::int32_t IdOf(const Link& link);
  void ReadEarlyLinks(CKvSpecDataBlock& block);
  void ReadLinksOfBlock(CKvSpecDataBlock& block, std::int32_t count);

  void ReadProperties(CKvSpecObject& object);
  void ReadProperty(CKvSpecProperty& property);
  void ReadColor(CKvSpecProperty& property);
  void ReadPropertyItems(CKvSpecProperty& property);

  CKvSpecBlock& block_;
  CKvSpecStream& in_;
  norvlumo::Arena& arena_;
  norvlumo::SpecVersion version_{};
  std::vector<ListedType> types_;
  std::vector<CKvSpecObject*> startups_;
  std::uint32_t recordEnd_ = 0;
  bool trustsRecordEnds_ = true;
  std::vector<CKvSpecAttribute> attributes_;      // of the object in work
  std::vector<std::uint8_t> locationAttributes_;  // their types, of the location in work
  bool isDamaged_ = false;
};
