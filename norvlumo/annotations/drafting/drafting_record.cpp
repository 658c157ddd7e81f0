/*
 * Builds the records of a drafting stream and hands out the numbers of their names and texts. A
 * DraftingRecord fills its object part in the constructor and in Attributes and its data part in
 * SetOwner, and Append puts it into the stream. DraftingStream then adds the links by record
 * number and packs finished records. Many of these calls add to the shared name table, so changing
 * their order changes the numbers that are written.
 */
#include "norvlumo/annotations/drafting/drafting_record.h"

#include <algorithm>
#include <utility>

#include "norvlumo/records/catalog_manager.h"
#include "norvlumo/records/spec_releases.h"
#include "norvlumo/records/spec_stream_writer.h"

namespace norvlumo {
namespace {

// A literal gets no class flags, a used instance is only numbered, and the other forms, the root
// among them, are marked unused as well.
FeatureKind FeatureKindOf(const DraftingKind& kind) {
  const bool isLiteral = kind.form == DraftingKind::kLiteral;
  const bool isUsed = kind.form == DraftingKind::kUsedInstance;
  return {.kind = isLiteral ? ObjectKind::kLiteral : ObjectKind::kFeature,
          .name = {},
          .classFlags = static_cast<std::uint8_t>(isLiteral ? 0 : kNumbered | (isUsed ? 0 : kUnused)),
          .objectClass = kind.objectClass,
          .type = kind.type};
}

}  // namespace

DraftingStream::DraftingStream(SpecStream& stream, const FeatureStream& features)
    : target_{stream, features.release, features.identity, features.links} {}

void DraftingStream::WriteCatalogManager(const std::vector<Catalog>& listed) {
  // These names are added ahead of the record, so that they take their numbers before anything the
  // record itself may add.
  if (HasOlderForm() && !kSpecAbilities[GetRelease()].empty()) {
    Names().Add(kSpecAbilities[GetRelease()]);
    Names().Add(kSpecReleases[GetRelease()].build);
  }
  if (GetRelease() >= kR19) Names().Add(kCatalogManagerType);
  Names().Add("catalogManager");
  Names().Add("catalogLinks");
  if (!HasOlderForm()) Names().Add("");

  norvlumo::WriteCatalogManager(target_, listed);
}

std::string DraftingStream::Text(std::string_view text) {
  // In the older form the first use of a text spells it out and registers it, and later uses give
  // its number. The search must therefore come before the text is added.
  if (!HasOlderForm() || Names().Find(text) >= 0) return EncodeNameIndex(Names().Number(text));
  // The first data part spells the manager's type out, whether a host has used that text or not.
  if (text == kCatalogManagerType) {
    Names().AddApart(text);
  } else {
    Names().Add(text);
  }
  // An empty text takes no number when it is read; one zero byte keeps the count.
  return SpellOut(text.empty() ? std::string_view("", 1) : text);
}

void DraftingStream::Repeat(std::string_view text) {
  // A text that is still new is left alone, since its first use registers it. Call this before
  // that use.
  if (!HasOlderForm() && Names().Find(text) >= 0) Names().Add(text);
}

std::string DraftingStream::List(std::span<const int> records) const {
  // An empty result makes Link leave the link out, so no list with a count of zero is written.
  if (records.empty()) return {};
  std::string list = EncodeInteger(static_cast<std::int32_t>(records.size())) + "81";
  for (const int record : records) list.append(EncodeInteger(record)).append(HasOlderForm() ? "" : "81");
  return list;
}

void DraftingStream::Link(int record, std::initializer_list<DraftingLink> links) {
  // The record must have been appended already, as it is looked up by its number.
  SpecDataRecord& data = target_.stream.At(record).data;
  const auto isGiven = [](const DraftingLink& link) { return !link.value.empty(); };
  data.links.reserve(static_cast<std::size_t>(std::ranges::count_if(links, isGiven)));
  for (const DraftingLink& link : links) {
    if (!isGiven(link)) continue;
    // The name is only looked up here, not added, so it must have been registered before, as
    // Attributes does for the attributes that are present.
    data.AddHex("", std::string(link.value)).nameIndex =
        static_cast<std::uint32_t>(Names().FindConstant(link.name));
  }
}

void DraftingStream::Pack(int first) {
  PackSpecEntries(target_.stream, static_cast<std::uint32_t>(first), GetRelease(),
                  spec_profiles::kAnnotations, target_.identity);
}

DraftingRecord::DraftingRecord(DraftingStream& stream, const DraftingKind& kind)
    : FeatureRecord(stream.target_, FeatureKindOf(kind)),
      stream_(stream),
      isRecounted_(stream.GetRelease() >= kR29 && kind.type.catalog == catalogs::kDrafting) {
  SpecObjectRecord& object = entry.object;
  // The name of the type is registered before the record's own, which fixes the order of their
  // numbers.
  if (stream.GetRelease() >= kR19) {
    stream.Names().UseConstant(kind.type.name, object.classNameIndex, object.className);
  }
  stream.Names().UseConstant(kind.name, object.nameIndex, object.name);
  if (kind.form == DraftingKind::kInstance || kind.form == DraftingKind::kUsedInstance)
    object.instanceNumber = 1;
  // A root has no owner to name, so its data part is begun here instead of in SetOwner.
  if (kind.form == DraftingKind::kRoot) {
    object.instanceNumber = SpecObjectRecord::kUncounted;
    BeginData(kNoRelations, "", "FE");
  }
}

void DraftingRecord::Attributes(std::initializer_list<DraftingAttribute> attributes) {
  std::vector<SpecAttributeRecord>& records = entry.object.attributes;
  records.reserve(attributes.size());
  for (const DraftingAttribute& attribute : attributes) {
    // An absent attribute is skipped before its name is registered, so it leaves no trace in the
    // numbering.
    if (!attribute.isPresent) continue;
    SpecAttributeRecord& record = records.emplace_back();
    stream_.Names().UseConstant(attribute.name, record.nameIndex, record.name);
    record.head = attribute.head;
    constexpr std::uint32_t kOlderCounts = 100;
    // A count of 6869 becomes 1 here, while counts up to 100 are kept.
    if (isRecounted_ && record.head.changes > kOlderCounts) record.head.changes = 1;
    record.value = attribute.value;
    for (const std::string& text : attribute.texts) {
      // Each text goes in front of the last two characters, the closing FE, so texts A and B give
      // A, B, FE. The value must therefore end in FE wherever texts are given.
      record.value.insert(record.value.size() - 2, stream_.Text(text));
    }
  }
}

void DraftingRecord::SetValue(std::string hex) { entry.object.literal->hex = std::move(hex); }

void DraftingRecord::SetOwner(int owner, bool inSketch) {
  const std::string hex = EncodeInteger(owner);
  if (inSketch) {
    BeginData(kWithOwner | kWithRoot, hex + hex, "");
  } else {
    BeginData(kWithOwner, hex, "FE");
  }
}

void DraftingRecord::BeginData(std::uint32_t relations, std::string_view owners, std::string_view olderEnd) {
  entry.data.size = DataSize(stream_.GetRelease(), entry.object.typeIndex, relations);
  // Below R18 the owners are followed by olderEnd, so an ordinary owner ends in FE and one in a
  // sketch does not. From R18 on the type number leads and olderEnd is dropped.
  if (stream_.GetRelease() < kR18) {
    entry.data.firstHex.assign(owners).append(olderEnd);
  } else {
    entry.data.firstHex = TypeNumber().append(owners);
  }
}

}  // namespace norvlumo
