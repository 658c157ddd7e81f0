/*
 * Writes a spec stream as nested sections, whose lengths are filled in once their content is
 * known. Texts are written as numbers in the stream's table of names, which can grow until the
 * last value is written; the table therefore comes last, and its offset is patched into the head.
 * Objects, data parts and values follow one another in separate passes. Runs of entries can be
 * packed earlier; their names and types stay in the stream, and their data parts are reworked if
 * the types can be identified. From V5R21 on, objects refer to a list of types.
 */
#include <algorithm>
#include <iterator>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/records/spec_releases.h"
#include "norvlumo/records/spec_stamps.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "norvlumo/records/type_definition.h"

namespace norvlumo {
namespace {

// After an object's dates, of one that this release made or changed. From V5R21 on the identifier of its last
// change stands at its end.
constexpr std::uint8_t kNoMark = 0, kMarkOfR17 = 1, kOlderMark = 2, kMarkWithLastChange = 3;

// What V5R17 calls objects that are named otherwise, as far as documents tell it.
struct ShownName {
  std::string_view name, shown;
};
constexpr ShownName kShownNames[] = {{"xy-plane", "xy plane"},
                                     {"yz-plane", "yz plane"},
                                     {"zx-plane", "zx plane"},
                                     {"GSMPlane", "Plane"},
                                     {"FeatureRSUR", "Face"},
                                     {"LENGTH", "Length"},
                                     {"MechanicalPartProperties", "Mechanical Property"},
                                     {"ParameterSet", "Parameters"},
                                     {"SketchSupport", "AbsoluteAxis"}};

// The second byte of a section's tag.
enum SectionTag : std::uint8_t {
  // The rest count on from 2, up to 12 for kTypesSection, and go into the stream as they are, so a
  // new one in the middle would change the tags after it.
  kNamesSection = 2,
  kNoTypesSection,
  kObjectPartsSection,
  kObjectSection,
  kIdentitySection,
  kAttributesSection,
  kDataPartsSection,
  kDataSection,
  kDataAttributesSection,
  kValuesSection,
  kTypesSection,
};

class OsmxForm {
public:
  OsmxForm(SpecStream& stream, Release release, const SpecProfile& profile, DocumentIdentity& identity)
      : stream_(stream),
        entries_(stream.entries),
        names_(stream.dictionary.names),
        keys_(stream.dictionary.attributeKeys),
        release_(release),
        version_(kSpecReleases[release_].version),
        stamps_(stream, version_, identity, profile.countsInputs),
        profile_(profile) {}

  ByteBuffer Compose() {
    out_.Reserve(stream_.LikelySize());
    Settle(stream_.From(1));
    // Has to come before the head, which names release_ as the writer: this step may lower it to
    // V5R22. The data parts depend on its outcome too.
    IdentifyTypes();
    const std::size_t namesOffset = WriteHead();
    WriteTypes();
    WriteCount(entries_.size());
    Section(kObjectPartsSection, [&] {
      stream_.ForEach(
          [&](SpecEntry& entry) {
            WriteObjectPart(entry);
            KeepForDataPart(entry.object);
          },
          [&](PackedEntries& run) { out_.Raw(std::exchange(run.objects, {})); });
      out_.U8(0xDE);
    });
    // Object parts packed earlier are copied as they are, but packed data parts still carry
    // prototypes without identifiers, because Pack does not identify types.
    Section(kDataPartsSection, [&] {
      stream_.ForEach(
          [&](SpecEntry& entry) {
            WriteDataPart(entry);
            entry.object = {};
            entry.data = {};
          },
          [&](PackedEntries& run) { WritePackedData(std::exchange(run.data, {})); });
    });
    // Keys and names of values still enter the table of names here, so this pass must be over
    // before the table is written.
    Section(kValuesSection, [&] { stream_.ForEachValues([&](const auto& values) { WriteValues(values); }); });
    stream_.ClearEntries();
    out_.U8(0xFE);
    out_.Patch(namesOffset, static_cast<std::uint32_t>(out_.Size()));
    Section(kNamesSection, [&] {
      WriteCount(names_.InOrder().size());
      for (const std::string& name : names_.InOrder()) AppendCountedText(out_, name);
    });
    return std::move(out_);
  }

  // Entries that stay records split the run. For a, b, S, c it packs a and b, writes S into the
  // buffer for the sake of its names, then packs c; Compose writes S itself later. A run is empty
  // where two such entries meet or where one stands at either end.
  void Pack(SpecStream::Run rest) {
    while (true) {
      const auto staying = std::ranges::find_if(rest, [](const auto& entry) { return entry->staysRecord; });
      PackRun({rest.begin(), staying});
      if (staying == rest.end()) return;
      WriteObjectPart(**staying);  // only so that its names take their numbers in turn
      rest = {staying + 1, rest.end()};
    }
  }

private:
  void Settle(SpecStream::Run run) {
    stamps_.Settle(run);
    if (version_ == kSpecR17) NameValues(run);
    if (HasTypeList()) ListTypes(run);
  }

  // V5R17 alone stores a text behind these two: how its user knows the object, and the name of an owner,
  // which none has.
  void NameValues(SpecStream::Run run) {
    for (const auto& entry : run) {
      if (entry == nullptr) continue;
      if (SpecAttrValueRecord* identifier = entry->FindValue("Identifier"))
        identifier->valueName = ShownIdentifier(entry->object);
      if (SpecAttrValueRecord* owner = entry->FindValue("OwnerName")) owner->valueName = "";
    }
  }

  // The name yz-plane with instance number 2 becomes "yz plane.2". A name that is not in the table
  // stays as it is, and an instance number of 0 adds nothing.
  std::string ShownIdentifier(const SpecObjectRecord& object) const {
    const std::string_view name =
        object.nameIndex == 0 ? object.name : names_.TextOf(static_cast<int>(object.nameIndex));
    const auto* shown = std::ranges::find(kShownNames, name, &ShownName::name);
    std::string identifier(shown == std::end(kShownNames) ? name : shown->shown);
    if (object.instanceNumber > 0) identifier += '.' + std::to_string(object.instanceNumber);
    return identifier;
  }

  void PackRun(SpecStream::Run run) {
    // Drops the bytes that a staying record left behind; they belong to no run.
    out_.Clear();
    Settle(run);
    for (const auto& entry : run) WriteObjectPart(*entry);
    const std::size_t objectsSize = out_.Size();
    for (const auto& entry : run) WriteDataPart(*entry);
    stream_.Pack(run, out_.Bytes().first(objectsSize), out_.Bytes().subspan(objectsSize));
  }

  void WriteObjectPart(const SpecEntry& entry) {
    // The first entry is told by its address, because WriteIdentity gives it -1 in place of a type
    // number.
    Section(kObjectSection, [&] { WriteObject(entry, &entry == entries_.front().get()); });
  }

  // Walks the packed data sections by the length after their tag and rewrites those whose second
  // content byte is kPrototypeFollows; the stretches between are copied in one go. With parts of
  // 40, 90 and 30 bytes, the second having a prototype, it copies the first 40, builds a new
  // section, sets written to 130 and copies the last 30. Nested sections can be copied unchanged,
  // since they count their length from their own start. Without identified types everything is
  // copied.
  void WritePackedData(std::span<const std::uint8_t> parts) {
    constexpr std::size_t kSizeAt = 2, kHead = 6, kRelations = 2;
    std::size_t written = 0;
    for (std::size_t at = 0; isIdentified_ && at < parts.size();) {
      const auto part =
          parts.subspan(at, LoadNumber<std::uint32_t>(&parts[at + kSizeAt], ByteOrder::kLittle));
      if (part.size() > kHead + kRelations && part[kHead + 1] == kPrototypeFollows) {
        out_.Raw(parts.subspan(written, at - written));
        Section(kDataSection, [&] {
          out_.Raw(part.subspan(kHead, kRelations));
          WriteWithPrototype(BytesToHex(part.subspan(kHead + kRelations)));
        });
        written = at + part.size();
      }
      at += part.size();
    }
    out_.Raw(parts.subspan(written));
  }

  void WriteDataPart(const SpecEntry& entry) {
    Section(kDataSection, [&] { WriteData(entry); });
  }

  // From V5R21 on types are listed once, and objects refer to them.
  bool HasTypeList() const { return version_ >= kSpecR21; }

  // Gives the place where the offset of the names belongs.
  std::size_t WriteHead() {
    const SpecRelease& form = kSpecReleases[release_];
    out_.Text(form.form);
    AppendInteger(out_, static_cast<std::int32_t>(form.version));
    out_.U8(0x82);
    AppendCountedText(out_, kSpecAbilities[release_]);
    AppendCountedText(out_, form.build);
    if (version_ >= kSpecR18) out_.Hex("E704");
    // Asks the release that the head names, which IdentifyTypes may have lowered, while version_
    // keeps that of the document's records.
    if (form.version >= kSpecR25) out_.Text("LS=0");
    const std::size_t namesOffset = out_.Size();
    out_.U32(0);
    return namesOffset;
  }

  // By their numbers; objects can define them in another order.
  void ListTypes(SpecStream::Run run) {
    for (const auto& entry : run) {
      if (entry == nullptr) continue;
      const SpecObjectRecord& object = entry->object;
      // An object without a type number is itself a type, found by its name; one that the
      // dictionary does not know is passed over.
      const bool isType = object.typeIndex == kNoTypeIndex;
      if (!object.DefinesType() && !isType) continue;
      if (isType) {
        const int number = stream_.dictionary.types.Find(object.name);
        if (number >= 0) stream_.types[number].object = static_cast<int>(object.objectNumber);
      } else {
        // The map makes the type on first sight and keeps it ordered by number, which WriteTypes
        // relies on.
        ListedType& type = stream_.types[static_cast<int>(object.typeIndex)];
        type.catalog = object.catalog;
        type.definition = object.typeHex;
      }
    }
  }

  // Where no document tells the identifier of a type, by which V5R23 and later know it, the whole stream
  // keeps the form of V5R22.
  void IdentifyTypes() {
    if (release_ < kR23) return;
    // Works on a copy, so that one unknown type in the middle leaves the stream's list as it was,
    // without a mix of two forms.
    std::map<int, ListedType> identified = stream_.types;
    for (auto& [number, type] : identified) {
      std::optional<std::string> definition = DefinitionByIdentifier(type.definition, release_);
      if (!definition) {
        release_ = kR22;
        return;
      }
      type.definition = std::move(*definition);
    }
    stream_.types = std::move(identified);
    isIdentified_ = true;
  }

  void WriteTypes() {
    if (!HasTypeList()) {
      Section(kNoTypesSection, [&] { out_.U8(0xFE); });
      return;
    }
    Section(kTypesSection, [&] {
      WriteCount(stream_.types.size());
      // The number itself is not written, so the ascending order of the map is what carries it.
      for (const auto& [number, type] : stream_.types) {
        AppendInteger(out_, type.catalog);
        // A type without a definition is one that an object of the stream stands for, and is
        // written by the number of that object.
        if (type.definition.empty()) {
          out_.Hex("E6E6");
          AppendInteger(out_, type.object);
        } else {
          out_.U8(SpecObjectRecord::kDefinesType).Hex(type.definition).Hex("E681");
        }
      }
    });
  }

  void WriteObject(const SpecEntry& entry, bool isFirst) {
    const SpecObjectRecord& object = entry.object;
    out_.Number(object.kind);
    if (object.kind == ObjectKind::kList) {
      WriteList(object, *object.list);
    } else {
      Section(kIdentitySection, [&] { WriteIdentity(object, isFirst); });
      Section(kAttributesSection, [&] {
        for (const SpecAttributeRecord& attribute : object.attributes) WriteAttribute(entry, attribute);
        if (!object.isManager) out_.U8(kEndOfAttributes);
      });
      if (object.literal != nullptr) WriteLiteral(*object.literal);
    }
    if (HasTypeList()) stamps_.AppendLastChange(out_, object);
  }

  // Before V5R19 the name and the dates lead, and the count of referenced names is written even
  // when it is 0. From V5R19 on the class leads, and kWithTexts in the first byte tells whether
  // such a count follows at all.
  void WriteIdentity(const SpecObjectRecord& object, bool isFirst) {
    if (version_ < kSpecR19) {
      WriteName(object.name, object.nameIndex);
      stamps_.AppendDates(out_, object);
      stamps_.AppendIdentifier(out_, object);
      constexpr std::uint8_t kKnownFlags = 7;
      // V5R18 keeps the lowest three bits: a class of 13 is written as 5.
      out_.U8(version_ == kSpecR18 ? object.objectClass & kKnownFlags : object.objectClass).U8(0);
      if (object.instanceNumber != 0) AppendInteger(out_, object.instanceNumber);
      out_.U8(SpecObjectRecord::kNumberTag).U32(object.objectNumber);
      out_.U8(version_ == kSpecR17 ? kMarkOfR17 : kOlderMark);
      WriteReferencedName(object);
    } else {
      const bool hasText = !object.referencedName.empty();
      out_.U8(hasText ? object.classKind | kWithTexts : object.classKind).U8(object.classFlags);
      WriteName(object.className, object.classNameIndex);
      WriteName(object.name, object.nameIndex);
      out_.U8(SpecObjectRecord::kNumberTag).U32(object.objectNumber);
      stamps_.AppendIdentifier(out_, object);
      // Readers expect one, also of an object that has none.
      if (HasInstanceNumber(object.classFlags))
        AppendInteger(out_, object.instanceNumber == 0 ? 1 : object.instanceNumber);
      stamps_.AppendDates(out_, object);
      // An unmarked object gets 0, a marked one 2 in V5R19 and V5R20, and 3 once there is a list
      // of types.
      out_.U8(!object.isMarked ? kNoMark : HasTypeList() ? kMarkWithLastChange : kOlderMark);
      if (hasText) WriteReferencedName(object);
    }
    if (!HasTypeList()) {
      out_.U8(object.typeTag).Hex(object.typeHex);
    } else {
      AppendInteger(out_, isFirst ? -1 : static_cast<std::int32_t>(object.typeIndex));
    }
  }

  void WriteReferencedName(const SpecObjectRecord& object) {
    const bool hasText = !object.referencedName.empty();
    WriteCount(hasText ? 1 : 0);
    if (hasText) WriteText(object.referencedName);
  }

  void WriteAttribute(const SpecEntry& entry, const SpecAttributeRecord& attribute) {
    WriteName(attribute.name, attribute.nameIndex);
    stamps_.AppendHead(out_, entry, attribute);
    WriteText(attribute.valueClass);
    if (attribute.valueName) {
      WriteText(*attribute.valueName);
      if (profile_.endsValueNames) out_.U8(0xFE);
    }
    AppendValue(out_, attribute, [this](const std::string& text) { WriteText(text); });
  }

  void WriteLiteral(const SpecLiteral& literal) {
    out_.Hex(literal.hex);
    if (literal.typeName) WriteText(*literal.typeName);
    if (literal.text) WriteText(*literal.text);
    // Takes the same encoding for all reals; realInFull matters to OlderForm.
    if (literal.real) out_.Hex(EncodeReal(*literal.real));
    if (literal.integer) AppendInteger(out_, *literal.integer);
  }

  void WriteList(const SpecObjectRecord& object, const SpecList& list) {
    WriteName(object.name, object.nameIndex);
    WriteText(list.secondName);
    out_.U8(SpecObjectRecord::kNumberTag).U32(object.objectNumber);
    stamps_.AppendListChange(out_, object);
    out_.U8(0);
    WriteCount(list.values.size());
    if (HasTypeList()) stamps_.AppendIdentifier(out_, object);
    for (std::size_t i = 0; i < list.values.size(); ++i) {
      const SpecValueRecord& value = list.values[i];
      WriteConstant(value.name);
      WriteConstant(value.secondName);
      out_.Hex(value.type);
      stamps_.AppendNewestInput(out_, list, i);
      for (const std::string& text : value.texts) WriteText(text);
      out_.Hex(value.value);
    }
  }

  // Of an object whose part is written, its data part needs no more than the kind and the list.
  static void KeepForDataPart(SpecObjectRecord& object) {
    SpecObjectRecord kept;
    kept.kind = object.kind;
    // Taken out before the assignment below destroys the old record with its attributes, which
    // frees their memory ahead of the data pass.
    kept.list = std::move(object.list);
    object = std::move(kept);
  }

  void WriteData(const SpecEntry& entry) {
    const SpecDataRecord& data = entry.data;
    const SpecList* list = entry.object.kind == ObjectKind::kList ? entry.object.list.get() : nullptr;
    WriteSize(data, list);
    // A prototype comes first because its link may have to be replaced. Otherwise a second part
    // brings the name between the two, and a first part stands alone. With neither, the manager's
    // type name fills the place, except for a list where types are listed.
    if (data.hasPrototype) {
      WriteWithPrototype(data.firstHex);
    } else if (!data.secondHex.empty()) {
      out_.Hex(data.firstHex);
      if (!data.name.empty()) WriteText(data.name);
      out_.Hex(data.secondHex);
    } else if (!data.firstHex.empty()) {
      out_.Hex(data.firstHex);
    } else if (list == nullptr || !HasTypeList()) {
      const std::string_view frame = version_ == kSpecR17 ? "FEFE" : "";
      out_.Hex(frame);
      WriteText(kCatalogManagerType);
      out_.Hex(frame);
    }
    if (list == nullptr) {
      Section(kDataAttributesSection, [&] {
        for (const SpecLinkRecord& link : data.links) {
          WriteName(link.name, link.nameIndex);
          if (!link.attribute.empty()) out_.U8(kAttributeLink);
          stamps_.AppendLink(out_, link);
          if (!link.attribute.empty()) WriteText(link.attribute);
        }
        out_.U8(kEndOfAttributes);
      });
    } else {
      WriteDataValues(list->values, data.values);
    }
  }

  void WriteSize(const SpecDataRecord& data, const SpecList* list) {
    std::uint32_t size = data.size;
    if (version_ == kSpecR17) {
      if (size != 0) AppendCompactSize(out_, static_cast<std::int32_t>(size));
      return;
    }
    // The form is read from the size as given, before kListedTypes is added to it. The byte
    // written after the size is the one that WritePackedData looks at.
    const bool hasListedType = HasTypeList() && list == nullptr && TypeFormOf(size) != kTypeByName;
    if (hasListedType) size += kListedTypes;
    if (size > 0xFF) throw FormatLimitError("the size of a data part does not fit its byte");
    out_.U8(static_cast<std::uint8_t>(size));
    if (hasListedType) out_.U8(data.hasPrototype ? kPrototypeFollows : kTypeFollows);
  }

  // The prototype of a value is an object of a catalog, and is named as the types are.
  void WriteWithPrototype(std::string_view hex) {
    // The hex holds a mark of one byte, then a link of 50 bytes, then the rest, which is why more
    // than 102 digits are needed. When the link has no identified form, the hex is written
    // unchanged.
    constexpr std::size_t kMark = 2, kLink = 100;
    if (isIdentified_ && hex.size() > kMark + kLink) {
      if (const auto& link = IdentifiedPrototype(hex.substr(kMark, kLink))) {
        out_.Hex(hex.substr(0, kMark)).Hex(*link);
        hex.remove_prefix(kMark + kLink);
      }
    }
    out_.Hex(hex);
  }

  // Thousands of values can have the same.
  const std::optional<std::string>& IdentifiedPrototype(std::string_view link) {
    // A new link starts with an empty result, so a failed search is kept as well and not repeated.
    // The returned reference stays valid, because a map does not move its elements. By now
    // release_ no longer changes, as WriteWithPrototype checks isIdentified_ first.
    const auto [known, isNew] = prototypes_.try_emplace(std::string(link));
    if (isNew) known->second = DefinitionByIdentifier(link, release_);
    return known->second;
  }

  void WriteDataValues(const std::vector<SpecValueRecord>& names, const std::vector<std::string>& values) {
    WriteCount(names.size());
    for (std::size_t i = 0; i < names.size(); ++i) {
      WriteConstant(names[i].name);
      WriteConstant(names[i].secondName);
      // The names decide how many values are written; where a value is missing or empty, the
      // default below takes its place. Three names with two filled values give the default for the
      // third.
      const bool isGiven = i < values.size() && !values[i].empty();
      out_.Hex(isGiven ? std::string_view(values[i]) : "818100");
    }
  }

  void WriteValues(const std::vector<SpecAttrValueRecord>& values) {
    WriteCount(values.size());
    for (const SpecAttrValueRecord& value : values) {
      // Keys share the one table of names, where OlderForm numbers them apart.
      WriteText(value.keyIndex == 0 ? value.name : keys_.TextOf(static_cast<int>(value.keyIndex)));
      out_.Hex(value.value);
      if (value.valueName) WriteText(*value.valueName);
    }
  }

  // An absent name refers to the empty one.
  void WriteName(std::string_view text, std::uint32_t index) {
    // Here the text wins over the index, the other way round from OlderForm.
    if (text.empty() && index != 0) {
      AppendCompactInt(out_, static_cast<std::int32_t>(index));
    } else {
      WriteText(text);
    }
  }

  // Nothing is spelled here: the text enters the table if it is new, and its number is written.
  void WriteText(std::string_view text) { AppendCompactInt(out_, names_.Number(text)); }
  void WriteConstant(std::string_view name) {
    const int known = names_.FindConstant(name);
    AppendCompactInt(out_, known >= 0 ? known : names_.Number(name));
  }

  void WriteCount(std::size_t count) { AppendInteger(out_, static_cast<std::int32_t>(count)); }

  // The length is patched in after the content and counts the six bytes of tag and length too: 10
  // bytes of content give 16. The start is a local, so sections can nest.
  template <typename Content>
  void Section(SectionTag tag, Content content) {
    const std::size_t start = out_.Size();
    out_.U8(0x7C).U8(tag).U32(0);
    content();
    out_.Patch(start + 2, static_cast<std::uint32_t>(out_.Size() - start));
  }

  SpecStream& stream_;
  const std::vector<std::unique_ptr<SpecEntry>>& entries_;
  NameTable& names_;
  const NumberTable& keys_;
  Release release_;            // the one that the stream names as its writer
  SpecVersion version_;        // of the document's: no record changed its form after V5R22
  bool isIdentified_ = false;  // it names types by their identifiers, which is known when it has them all
  std::map<std::string, std::optional<std::string>> prototypes_;  // see IdentifiedPrototype
  SpecStamps stamps_;
  const SpecProfile& profile_;
  ByteBuffer out_;
};

}  // namespace

ByteBuffer ComposeOsmxForm(SpecStream& stream, Release release, const SpecProfile& profile,
                           DocumentIdentity& identity) {
  return OsmxForm(stream, release, profile, identity).Compose();
}

// Makes a fresh OsmxForm for the call: what must last between calls, the names and the types,
// lives in the stream.
void PackOsmxForm(SpecStream& stream, std::uint32_t first, Release release, const SpecProfile& profile,
                  DocumentIdentity& identity) {
  OsmxForm(stream, release, profile, identity).Pack(stream.From(first));
}

}  // namespace norvlumo
