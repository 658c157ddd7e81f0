// A record of a drafting stream while it is built. Its attributes are a table; what it links to is told when
// those records exist:
//
//   DraftingRecord record(stream, kLeader);
//   record.Attributes({{"PointAssoc", {6939, kInput | kComponent}, kNoValue, isPositioned}, ...});
//   record.SetOwner(text);
//   const int leader = record.Append();
//   ...
//   stream.Link(leader, {{"PointAssoc", EncodeInteger(position)}, {"LeaderList", stream.List(children)}});
//
// Names and texts take their numbers here, in the order in which they stand in the stream.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/format/release.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/feature_record.h"

namespace norvlumo {

struct DraftingKind {
  // Others are made from an instance that is used.
  enum Form { kInstance, kUsedInstance, kRoot, kLiteral };

  std::string_view name;
  CatalogObject type;
  std::uint8_t objectClass;
  Form form = kInstance;

  constexpr DraftingKind(std::string_view itsName, const CatalogObject& itsType, std::uint8_t itsClass,
                         Form itsForm)
      : name(itsName), type(itsType), objectClass(itsClass), form(itsForm) {}
  // Most have the name of their type.
  consteval DraftingKind(std::string_view itsName, std::uint8_t itsClass, Form itsForm = kInstance)
      : DraftingKind(itsName, {catalogs::kDrafting, itsName}, itsClass, itsForm) {}
};

struct DraftingAttribute {
  std::string_view name;
  AttributeHead head;
  std::string_view value = kNoValue;  // with its closing FE
  bool isPresent = true;
  std::span<const std::string> texts = {};  // stand before that FE
};
inline DraftingAttribute TextAttribute(std::string_view name, const AttributeHead& head,
                                       const std::string& text, bool isPresent = true) {
  return {name, head, "FE", isPresent, {&text, 1}};
}

struct DraftingLink {
  std::string_view name;
  std::string_view value;  // none: the link is left out
};

class DraftingStream {
public:
  // The stream belongs to the same document as the features.
  DraftingStream(SpecStream& stream, const FeatureStream& features);

  Release GetRelease() const { return target_.release; }
  bool HasOlderForm() const { return GetRelease() < kR17; }
  int NextNumber() const { return static_cast<int>(target_.stream.NextObjectNumber()); }

  // The record that every stream begins with.
  void WriteCatalogManager(const std::vector<Catalog>& listed);

  // A text as a value: its number, but in the older form the text itself where it is new.
  std::string Text(std::string_view text);
  // The newer form lists some texts once more each time that they are used.
  void Repeat(std::string_view text);
  std::string List(std::span<const int> records) const;
  // Ends the data part of a record. It is called once for each, also without links.
  void Link(int record, std::initializer_list<DraftingLink> links);
  // The records from that number on are linked, and never looked at again.
  void Pack(int first);

private:
  friend class DraftingRecord;

  NameTable& Names() const { return target_.stream.dictionary.names; }

  FeatureStream target_;
};

class DraftingRecord : private FeatureRecord {
public:
  DraftingRecord(DraftingStream& stream, const DraftingKind& kind);

  using FeatureRecord::Append;
  using FeatureRecord::number;

  // All attributes of the record.
  void Attributes(std::initializer_list<DraftingAttribute> attributes);
  // Of a literal, which has no attributes.
  void SetValue(std::string hex);
  // A record of a sketch names its owner twice.
  void SetOwner(int owner, bool inSketch = false);
  void AddProperty(std::string_view name, std::string_view value) { entry.AddValue(name, value); }
  void AddProperty(std::string_view name, std::string_view value, std::string text) {
    entry.AddValue(name, value).valueName = std::move(text);
  }

private:
  void BeginData(std::uint32_t relations, std::string_view owners, std::string_view olderEnd);

  DraftingStream& stream_;
  // From V5R29 on the changes of the drafting catalog are counted anew.
  const bool isRecounted_;
};

}  // namespace norvlumo
