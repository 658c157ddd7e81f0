#include "norvlumo/reader/part/publications/published_target.h"

#include "norvlumo/format/byte_cursor.h"
#include "norvlumo/reader/core/container/document_survey.h"
#include "norvlumo/reader/core/spec/spec_details.h"
#include "norvlumo/reader/naming/names/stored_name.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/part_inside.h"

namespace norvlumo {
namespace {

using namespace features;
using Kind = PublishedTarget::Kind;
using Publication = CKvPublication;

// A name begins with the id of its feature.
constexpr std::size_t kNameHead = sizeof(std::int32_t);

std::optional<std::string_view> InlineTextOf(const Feature* object, const char* name) {
  const auto* details = DetailsOf(Feature::FindAttribute(object, name));
  if (details == nullptr || details->text == nullptr) return std::nullopt;
  return details->text;
}

std::optional<std::string_view> TextAfter(std::string_view text, std::string_view mark) {
  const std::size_t start = text.find(mark);
  return start == std::string_view::npos ? std::nullopt : std::optional(text.substr(start + mark.size()));
}

std::span<const std::int32_t> PointingPathOf(const Feature& entry) {
  const auto* details = DetailsOf(Feature::FindAttribute(&entry, "_Pointage"));
  return details == nullptr ? std::span<const std::int32_t>() : details->path;
}

// Positions of a path count from 1.
const Feature* ListedAt(const Feature* object, const char* list, std::int32_t position) {
  return position > 0 ? Feature::GetReferencedObject(object, list, position - 1) : nullptr;
}

const Feature* ProductRootOf(const CKvPartInside& part) {
  return CKvSpecBlock::GetProductRoot(part.Block(ContainerSlot::kProduct));
}

std::int32_t IdAt(std::string_view bytes, std::size_t offset) {
  return ByteCursor(AsBytes(bytes)).Peek<std::int32_t>(offset).value_or(0);
}

void AimAtFeature(std::int32_t id, PublishedTarget& target) {
  const Feature* feature = id == 0 ? nullptr : target.part->Features().FindObject(id);
  if (feature == nullptr) return;
  target.status = Publication::kResolved;
  target.featureId = id;
  target.kind = IsBodyOrSet(feature) ? Kind::kBody : Kind::kFeature;
  target.type = IsBodyOrSet(feature) ? Publication::kBody : Publication::kFeature;
}

std::size_t CountMarks(std::string_view text, std::string_view mark) {
  std::size_t count = 0;
  for (std::size_t at = text.find(mark); at != std::string_view::npos; at = text.find(mark, at + 1)) ++count;
  return count;
}

// By the letter after the first dot.
Publication::ElementType ClassifyCells(std::string_view decoded, const PublishedTarget& target) {
  const std::size_t dot = decoded.find('.', kNameHead);
  if (dot == std::string_view::npos || dot + 1 == decoded.size()) return Publication::kUnclassified;
  const std::string_view rest = decoded.substr(dot + 1);
  switch (rest.front()) {
    case 'S':
      return decoded[dot - 2] == 'A' || decoded[dot - 3] == 'A' ? Publication::kAxisOfFace
                                                                : Publication::kFace;
    case 'I':
      return Publication::kEdge;
    case 'W':
      return Publication::kWire;
    case 'V': {
      const std::size_t faces = CountMarks(rest, "S.");
      if (faces == 2) return Publication::kVertexOfTwoFaces;
      return faces == 3 || (faces == 1 && CountMarks(rest, "B.") == 2) ? Publication::kVertex
                                                                       : Publication::kUnclassified;
    }
    case 'B': {
      const auto cells = target.part->Cells().ResolveName(target.name, true);
      const std::int32_t type = cells.empty() || cells.front() == nullptr ? 0 : cells.front()->GetType();
      if (type >= record_type::kPoint && type <= record_type::kPointOnSurface)
        return Publication::kBorderPoint;
      return entity_type::IsSegment(type) ? Publication::kBorderEdge : Publication::kUnclassified;
    }
    default:
      return Publication::kUnclassified;
  }
}

// In bytes, which then have a zero in their head, or in letter pairs.
void AimAtName(std::string_view name, PublishedTarget& target) {
  constexpr std::size_t kNameOfFeature = 11;  // a kind and an id in letter pairs, and an end mark

  target.name = name;
  const bool isCoded = name.substr(0, kNameHead).find('\0') == std::string_view::npos;
  const auto letters = std::ranges::find_if(name, [](char letter) { return letter < 'A'; }) - name.begin();
  if (isCoded && letters % 2 != 0) return;
  const std::string decoded = isCoded ? DecodeLetterPairs(name) : std::string(name);
  if (isCoded && name.size() == kNameOfFeature) return AimAtFeature(IdAt(decoded, 1), target);

  const std::int32_t id = IdAt(decoded, 0);
  const Feature* feature = id == 0 ? nullptr : target.part->Features().FindObject(id);
  if (feature == nullptr ||
      !IsActive(CatalogOf(feature) == kMechanicalModeler ? FatherOf(feature) : feature) ||
      target.part->GetMfBrpBlock().CountScopesOfFeature(id) == 0) {
    return;
  }
  target.status = Publication::kResolved;
  target.kind = Kind::kCells;
  target.featureId = id;
  target.type = ClassifyCells(decoded, target);
}

// After its head the record holds texts, each after its length. The name is the one before "\5CATIA".
std::string_view NameInShapeConnector(std::span<const std::uint8_t> record) {
  constexpr std::int64_t kRecordHead = 22;

  ByteCursor texts(record);
  if (!texts.Skip(kRecordHead)) return {};
  while (const auto length = texts.Read<std::uint16_t>()) {
    const std::string_view text = *length > kNameHead ? texts.TakeText(*length).value_or("") : "";
    if (!TextOf(record.subspan(texts.Position())).starts_with("\5CATIA")) continue;
    const std::string_view name = text.substr(0, text.find('\0', kNameHead));
    return IsNameOfCell(name) ? name : "";
  }
  return {};
}

// The ends and plugs of a wire harness have it under a name of their own.
const CKvSpecAttribute* FindShapeConnector(const Feature* connector) {
  const CKvSpecAttribute* record = Feature::FindAttribute(connector, "_ShapeConnector");
  return record != nullptr ? record : Feature::FindAttribute(connector, "_ElecRepresentation");
}

bool NamesItsTarget(const Feature* connector) {
  return InlineTextOf(connector, "_TechnoLinkAttr") || FindShapeConnector(connector) != nullptr;
}

void AimAtConnector(const Feature* connector, PublishedTarget& target) {
  if (const auto text = InlineTextOf(connector, "_TechnoLinkAttr")) {
    if (const auto name = TextAfter(*text, "Geometry:")) AimAtName(*name, target);
    return;
  }
  const CKvRawData* record = CKvSpecAttribute::GetRawData(FindShapeConnector(connector), 0);
  const std::string_view name = NameInShapeConnector(CKvByteBuffer::GetBytes(CKvRawData::GetBuffer(record)));
  if (name.empty()) return AimAtFeature(CKvRawData::GetReferencedId(record), target);
  target.status = Publication::kResolved;
  target.kind = Kind::kCells;
  AimAtName(name, target);
}

void AimAtParameter(const Feature& entry, PublishedTarget& target) {
  const std::string_view text = InlineTextOf(&entry, "_PointageTechno").value_or("");
  const auto number = TextAfter(text, "CATPrtCont|");
  if (!number && !TextAfter(text, "Parameters:")) return;
  target.kind = Kind::kParameter;
  target.type = Publication::kParameter;
  if (number) target.featureId = LeadingNumber(*number);
  if (target.featureId != 0) target.status = Publication::kResolved;
}

}  // namespace

const CKvSpecObject* FindConnector(const CKvSpecObject& entry, const CKvSpecObject* root,
                                   std::size_t fewestIndexes) {
  if (const Feature* listed = Referenced(&entry, "_Pointage")) return listed;
  const auto path = PointingPathOf(entry);
  if (path.empty() || path.size() < fewestIndexes) return nullptr;
  for (const std::int32_t position : path.first(path.size() - 1)) {
    if (HasList(root, "_Component")) root = ListedAt(root, "_Component", position);
  }
  return ListedAt(root, "_Connectors", path.back());
}

PublishedTarget ResolveConnector(const CKvSpecObject* connector, CKvPartInside& part) {
  PublishedTarget target{.part = &part};
  if (part.GetPartBlock() != nullptr) AimAtConnector(connector, target);
  return target;
}

std::vector<CKvEntity*> FindElements(const PublishedTarget& target) {
  if (target.status != Publication::kResolved) return {};
  CellMaps& cells = target.part->Cells();
  if (target.kind == Kind::kCells) return cells.ResolveName(target.name, true);
  if (target.kind == Kind::kBody) return cells.CollectSubtreeResultEntities(target.featureId);
  if (target.kind != Kind::kFeature) return {};
  if (CKvEntity* result = cells.FindResultEntity(target.featureId)) return {result};
  const Feature* output = Referenced(target.part->Features().FindObject(target.featureId), "ResultOUT");
  return {cells.GetFeatureResultEntity(IdOf(output))};
}

PublishedTarget ResolveInPart(const CKvSpecObject& entry, CKvPartInside& part) {
  PublishedTarget target{.part = &part};
  if (part.GetPartBlock() == nullptr) return target;
  const Feature* connector = Referenced(&entry, "_Pointage");
  if (const auto path = PointingPathOf(entry); connector == nullptr && !path.empty()) {
    connector = ListedAt(ProductRootOf(part), "_Connectors", path.front());
  }
  if (NamesItsTarget(connector)) {
    AimAtConnector(connector, target);
  } else {
    AimAtParameter(entry, target);
  }
  return target;
}

}  // namespace norvlumo
