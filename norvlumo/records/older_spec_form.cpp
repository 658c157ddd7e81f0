/*
 * Writes a spec stream in the older layout: a head, the objects, their data parts, the values of
 * attributes and an end mark. OlderForm either composes the whole stream or packs a run of entries
 * into bytes that Compose later copies as they are. Where the profile numbers names, a text
 * already in the table is written as its number, so the order of writing decides the numbers. The
 * table lives in the stream's dictionary and lasts from one OlderForm to the next. Composing uses
 * up the entries.
 */
#include <map>
#include <string_view>
#include <utility>

#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/encoders.h"
#include "norvlumo/records/spec_releases.h"
#include "norvlumo/records/spec_stamps.h"
#include "norvlumo/records/spec_stream_writer.h"

namespace norvlumo {
namespace {

// Made anew for a single Compose or Pack: the buffer, the keys of values and the flag for the
// manager's name start empty and are not reset.
class OlderForm {
public:
  OlderForm(SpecStream& stream, Release release, const SpecProfile& profile, DocumentIdentity& identity)
      : stream_(stream),
        names_(stream.dictionary.names),
        release_(release),
        version_(kSpecReleases[release_].version),
        stamps_(stream, version_, identity, profile.countsInputs),
        profile_(profile) {}

  ByteBuffer Compose() {
    out_.Reserve(stream_.LikelySize());
    stamps_.Settle(stream_.From(1));
    WriteHead();
    stream_.ForEach(
        [&](SpecEntry& entry) {
          WriteObject(entry);
          const ObjectKind kind = entry.object.kind;
          // Frees the object's memory before the next one is written. The kind has to survive,
          // because WriteData decides by it whether an end mark follows.
          entry.object = {};
          entry.object.kind = kind;
        },
        [&](PackedEntries& run) { out_.Raw(std::exchange(run.objects, {})); });
    stream_.ForEach(
        [&](SpecEntry& entry) {
          WriteData(entry);
          entry.data = {};
        },
        [&](PackedEntries& run) { out_.Raw(std::exchange(run.data, {})); });
    // The first data part spells this name out. The names of values are counted from it.
    if (profile_.hasManager) names_.Number(kCatalogManagerType);
    // The last number taken by a name: with three names in the table it is kFirst + 2, and the
    // first new key gets kFirst + 3.
    lastNumber_ = NameTable::kFirst - 1 + static_cast<int>(names_.InOrder().size());
    stream_.ForEachValues([&](const auto& values) { WriteValues(values); });
    stream_.ClearEntries();
    out_.Hex(version_ <= kSpecR12 ? "81FE" : "FE");
    // A member is not moved on return by itself; without the move the whole buffer would be
    // copied.
    return std::move(out_);
  }

  // Object parts and data parts go into one buffer and are split at the size the objects reached,
  // since Compose writes the two kinds in separate passes. The entries of the run must not be
  // null.
  void Pack(SpecStream::Run run) {
    stamps_.Settle(run);
    for (const auto& entry : run) WriteObject(*entry);
    const std::size_t objectsSize = out_.Size();
    for (const auto& entry : run) WriteData(*entry);
    stream_.Pack(run, out_.Bytes().first(objectsSize), out_.Bytes().subspan(objectsSize));
  }

private:
  void WriteHead() {
    const SpecRelease& form = kSpecReleases[release_];
    out_.Text(form.form);
    AppendInteger(out_, static_cast<std::int32_t>(form.version));
    out_.U8(0x82);
    for (const std::string_view text : {kSpecAbilities[release_], form.build}) {
      if (text.empty()) continue;
      AppendCountedText(out_, text);
      // These are spelled directly and not through WriteText, so they have to be entered here for
      // later numbers to stay in step.
      if (profile_.numbersNames) names_.Add(text);
    }
    if (version_ >= kSpecR12) out_.U8(0xFE);
    AppendInteger(out_, static_cast<std::int32_t>(stream_.entries.size()));
  }

  void WriteObject(const SpecEntry& entry) {
    const SpecObjectRecord& object = entry.object;
    out_.Number(object.kind);
    // Lists have a layout of their own. A kList object without a list is written like other
    // objects.
    if (object.kind == ObjectKind::kList && object.list) return WriteList(object, *object.list);
    WriteName(object.nameIndex, object.name, object.nameSpelling);
    stamps_.AppendDates(out_, object);
    stamps_.AppendIdentifier(out_, object);
    out_.U8(object.objectClass);
    if (version_ >= kSpecR12) out_.U8(0);
    if (object.instanceNumber != 0) AppendInteger(out_, object.instanceNumber);
    out_.U8(SpecObjectRecord::kNumberTag).U32(object.objectNumber);
    const bool hasText = !object.referencedName.empty();
    AppendInteger(out_, hasText ? 1 : 0);
    if (hasText) WriteText(object.referencedName);
    out_.U8(object.typeTag).Hex(object.typeHex);
    for (const SpecAttributeRecord& attribute : object.attributes) WriteAttribute(entry, attribute);
    if (!object.isManager) out_.U8(kEndOfAttributes);
    if (object.literal != nullptr) WriteLiteral(*object.literal);
  }

  // A list with a location is written as a single value under two fixed names, and its own values
  // are not looked at.
  void WriteList(const SpecObjectRecord& object, const SpecList& list) {
    if (list.location.empty()) {
      WriteName(object.nameIndex, object.name, object.nameSpelling);
    } else {
      WriteAnyText(object.name);  // V5R10 gives locations none
    }
    if (!list.secondName.empty()) WriteText(list.secondName);
    out_.U8(SpecObjectRecord::kNumberTag).U32(object.objectNumber);
    stamps_.AppendListChange(out_, object);
    if (!list.location.empty()) {
      AppendInteger(out_, 1);
      WriteText(kLocationData);
      WriteText(kLocationName);
      out_.Hex(list.location);
      return;
    }
    AppendInteger(out_, static_cast<std::int32_t>(list.values.size()));
    for (std::size_t i = 0; i < list.values.size(); ++i) {
      const SpecValueRecord& value = list.values[i];
      WriteText(value.name);
      WriteText(value.secondName);
      out_.Hex(value.type);
      stamps_.AppendNewestInput(out_, list, i);
      for (const std::string& text : value.texts) WriteText(text);
      out_.Hex(value.value);
    }
  }

  void WriteAttribute(const SpecEntry& entry, const SpecAttributeRecord& attribute) {
    WriteName(attribute.nameIndex, attribute.name, attribute.nameSpelling);
    stamps_.AppendHead(out_, entry, attribute);
    WriteAnyText(attribute.valueClass);
    if (attribute.valueName) {
      WriteText(*attribute.valueName, attribute.valueNameSpelling);
      if (profile_.endsValueNames) out_.U8(0xFE);
    }
    // Texts inside the value go back through WriteText, so they share the numbers of the names.
    AppendValue(out_, attribute, [this](const std::string& text) { WriteText(text); });
  }

  void WriteLiteral(const SpecLiteral& literal) {
    out_.Hex(literal.hex);
    if (literal.typeName) WriteText(*literal.typeName, literal.typeNameSpelling);
    if (literal.text) WriteText(*literal.text);
    if (literal.real) out_.Hex((literal.realInFull ? EncodeFullReal : EncodeReal)(*literal.real));
    // Tests presence, not value: an integer 0, which stands for true in a boolean literal, is
    // still written.
    if (literal.integer) AppendInteger(out_, *literal.integer);
  }

  void WriteData(const SpecEntry& entry) {
    const SpecDataRecord& data = entry.data;
    if (data.size != 0) AppendCompactSize(out_, static_cast<std::int32_t>(data.size));
    out_.Hex(data.firstHex);
    if (!data.name.empty()) WriteText(data.name);
    out_.Hex(data.secondHex);
    for (const SpecLinkRecord& link : data.links) {
      if (link.nameIndex != 0 || !link.name.empty()) WriteName(link.nameIndex, link.name, link.nameSpelling);
      if (!link.attribute.empty()) out_.U8(kAttributeLink);
      stamps_.AppendLink(out_, link);
      if (!link.attribute.empty()) WriteText(link.attribute);
    }
    if (entry.object.kind != ObjectKind::kList) out_.U8(kEndOfAttributes);
  }

  void WriteValues(const std::vector<SpecAttrValueRecord>& values) {
    // The count is folded into the byte: three values give 0x84.
    out_.U8(static_cast<std::uint8_t>(0x81 + values.size()));
    // In these two versions one 0x84 follows the first key of a group of several values, and the
    // loop drops the flag after it.
    bool marked = (version_ == kSpecR11 || version_ == kSpecR12) && values.size() > 1;
    for (const SpecAttrValueRecord& value : values) {
      WriteKey(value);
      if (marked) out_.U8(0x84);
      marked = false;
      out_.Hex(value.value);
      if (value.valueName) {
        AppendCountedText(out_, *value.valueName);
        // The value's name takes a number though nothing refers to it, or the keys after it would
        // be numbered too low.
        ++lastNumber_;
      }
    }
  }

  // Names of values are written like other texts, but numbered by themselves.
  void WriteKey(const SpecAttrValueRecord& value) {
    // A key is spelled on its first use and referred to afterwards. If the last number is 40, a
    // new key gets 41, its value's name takes 42, the same key is then written as 41, and the next
    // new one gets 43. An empty key writes nothing and takes no number.
    const std::string_view key =
        value.keyIndex == 0 ? value.name
                            : stream_.dictionary.attributeKeys.TextOf(static_cast<int>(value.keyIndex));
    if (key.empty()) return;
    if (const auto known = keys_.find(key); known != keys_.end()) {
      AppendCompactInt(out_, known->second);
    } else {
      keys_.emplace(key, ++lastNumber_);
      AppendCountedText(out_, key);
    }
  }

  // An index wins over the text, which is then ignored.
  void WriteName(std::uint32_t index, std::string_view text, SpecSpelling spelling = SpecSpelling::kOnce) {
    if (index != 0) {
      AppendCompactInt(out_, static_cast<std::int32_t>(index));
    } else {
      WriteText(text, spelling);
    }
  }

  void WriteText(std::string_view text, SpecSpelling spelling = SpecSpelling::kOnce) {
    const bool mayRefer = profile_.numbersNames && spelling == SpecSpelling::kOnce;
    // Find gives a negative number for an unknown text, which is then spelled. With a spelling
    // other than kOnce the text is written in full even if it is known.
    if (const int number = mayRefer ? names_.Find(text) : -1; number >= 0) {
      AppendCompactInt(out_, number);
    } else {
      Spell(text, spelling);
    }
  }

  // One that may be missing, and then takes no number.
  void WriteAnyText(std::string_view text) {
    if (text.empty()) {
      AppendCountedText(out_, text);
    } else {
      WriteText(text);
    }
  }

  // Without numbered names just the manager's name is entered, and from its second spelling on:
  // the exchange gives false the first time and true afterwards.
  void Spell(std::string_view text, SpecSpelling spelling) {
    // Writers of records number all names but the manager's, which a host may have taken for an object, too.
    if (profile_.numbersNames || (text == kCatalogManagerType && std::exchange(isManagerSpelled_, true))) {
      if (spelling == SpecSpelling::kApart) {
        names_.AddApart(text);
      } else {
        names_.Add(text);
      }
    }
    // An empty text takes no number when it is read; one zero byte keeps the count.
    AppendCountedText(out_, text.empty() ? std::string_view("", 1) : text);
  }

  SpecStream& stream_;
  NameTable& names_;
  Release release_;
  // Set from release_ and used for stamps_, so these three must keep this order: members are
  // initialized as they are declared.
  SpecVersion version_;
  SpecStamps stamps_;
  const SpecProfile& profile_;
  ByteBuffer out_;
  bool isManagerSpelled_ = false;
  int lastNumber_ = 0;
  std::map<std::string, int, std::less<>> keys_;
};

}  // namespace

ByteBuffer ComposeOlderForm(SpecStream& stream, Release release, const SpecProfile& profile,
                            DocumentIdentity& identity) {
  return OlderForm(stream, release, profile, identity).Compose();
}

void PackOlderForm(SpecStream& stream, std::uint32_t first, Release release, const SpecProfile& profile,
                   DocumentIdentity& identity) {
  OlderForm(stream, release, profile, identity).Pack(stream.From(first));
}

}  // namespace norvlumo
