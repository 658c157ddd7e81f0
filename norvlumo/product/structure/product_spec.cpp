#include "norvlumo/product/structure/product_spec.h"

#include <algorithm>

#include "norvlumo/product/structure/product_kinds.h"
#include "norvlumo/records/member_list.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/records/spec_stream_writer.h"
#include "norvlumo/session/host_text.h"

using namespace norvlumo;

CProductSPEC::CProductSPEC(CCatV5Product& product)
    : product_(product), release_(product.releaseIndex), stream_(product.specStreams.main) {}

void CProductSPEC::WriteRecords() {
  const auto& components = product_.components;
  product_.content.materials = SettleMaterials();
  WriteCatalogManager();
  WriteRootProduct();
  WriteRootBagRep();
  std::for_each(components.begin() + 1, components.end(), [&](const Component& one) { WriteComponent(one); });
  WriteComponentLists();
  if (std::ranges::any_of(components, &Component::HasPlacedSubComponents)) {
    for (const Component& component : components) WriteInstances(component);
    geometryTargets_.push_back(kRootObject);
    for (const int target : geometryTargets_) WriteComponentGeometry(target);
  }

  const auto hasBom = [](const auto& properties) {
    return properties && !AddedProperties(*properties).empty();
  };
  ContentFlags& content = product_.content;
  content.addedProperties =
      hasBom(product_.fileProperties) || std::ranges::any_of(components, hasBom, &Component::properties);
  product_.streams = {.documentLinks = product_.documentProperties.LinkCount(),
                      .namedViews = content.productNamedViews,
                      .materials = content.materials,
                      .sections = content.sections,
                      .scenes = content.scenes,
                      .addedProperties = content.addedProperties,
                      .parameters = content.parameters,
                      .annotations = content.annotations};

  const int materialLiteral = content.materials ? WriteMaterials() : 0;
  if (hasBom(product_.fileProperties)) {
    WriteBomManager(*product_.fileProperties, kRootObject, DocumentFiles::SplitPath(product_.path).name);
  }
  SetRootLiteralLinks(materialLiteral, product_.parameters.empty() ? 0 : WriteParameterSet());
  for (const Component& component : components) {
    if (!hasBom(component.properties)) continue;
    const char* partNumber = component.properties->partNumber;
    WriteBomManager(*component.properties, component.layout.first,
                    HasText(partNumber) ? partNumber : DocumentFiles::SplitPath(component.file->path).name);
  }
  EndDataParts();
}

std::vector<std::uint8_t> CProductSPEC::ComposeSpecBlock() {
  const SpecProfile profile{
      .numbersNames = true, .lastRelease = 22, .abilityCode = std::uint8_t(release_ < 11 ? 5 : 4)};
  ByteBuffer block = ComposeSpecStream(stream_, release_, profile);
  if (release_ < 7) block.U8(0);
  return block.Take();
}

FeatureRecord CProductSPEC::Begin(FeatureKind kind, std::string_view name, int catalog) {
  kind.name = name;
  kind.type.catalog = catalog;
  return {{stream_, release_, unusedTypeIds_, product_.objectIdentifiers, product_.sequenceNumbers, {}},
          kind};
}

// The data part begins with flags that tell which relations follow. Up to release index 7 the type's number
// stands in the same byte; later it is the first of the relations, from 11 on only where there is no
// prototype.
void CProductSPEC::Append(Record& record, const Relations& relations) {
  SpecObjectRecord& object = record.entry.object;
  if (object.literal == nullptr && !object.attributes.empty()) record.EndAttributes();
  if (object.literal == nullptr && object.attributes.empty() && release_ < 7) object.dataBlock += "FE";

  const bool hasPrototype = !relations.prototype.empty();
  const bool hasNumber = relations.instanceNumber.has_value();
  const bool hasFather = relations.father != 0;
  const std::string first = relations.prototype + (hasNumber ? EncodeInteger(*relations.instanceNumber) : "");
  const std::string father = hasFather ? EncodeInteger(relations.father) : "";
  SpecDataRecord& data = record.entry.data;
  if (release_ < 8) {
    data.size = 16 * object.typeIndex + (hasPrototype ? 1 : 0) + (hasNumber ? 2 : 0) + (hasFather ? 4 : 0);
    data.firstHex = first;
    if (relations.isInherited) {
      data.size += 8;
      data.inheritedList = "_BagRepsList";
    }
    data.secondHex = (relations.isInherited ? "82" : "") + father + "FE";
    if (release_ == 7) {
      if (relations.isInherited)
        data.firstHex += EncodeNameIndex(stream_.dictionary.names.Number(data.inheritedList));
      data.firstHex += std::exchange(data.secondHex, {});
    }
  } else {
    data.hasPrototype = hasPrototype && release_ >= 11;
    data.size = 2 + (hasPrototype && !data.hasPrototype ? 4 : 0) + (hasNumber ? 8 : 0) + (hasFather ? 16 : 0);
    data.firstHex = (data.hasPrototype ? "" : record.TypeNumber()) + first + father;
  }
  record.Append();
}

void CProductSPEC::EndDataParts() {
  for (int object = kRootObject; object < static_cast<int>(stream_.NextObjectNumber()); ++object) {
    SpecDataRecord& data = stream_.At(object).data;
    if (!data.attributes.empty()) {
      data.attributes.back().value += "FE";
    } else if (release_ < 7) {
      data.secondHex += "FE";
    }
  }
}

SpecAttributeRecord CProductSPEC::ListOf(std::string_view name, const std::vector<int>& objects) const {
  MemberList list(release_);
  for (const int object : objects) list.Add(object);
  SpecAttributeRecord attribute;
  attribute.name = name;
  attribute.typeCode = list.Head();
  attribute.value = list.Members();
  return attribute;
}

int CProductSPEC::LinkDocument(const ExistingFile& file) {
  const int count = product_.documentProperties.AddLink(file.path, file.identifier);
  return linkNumbers_.try_emplace(&file, kProductModelLink + count).first->second;
}

std::string CProductSPEC::LinkTo(const ExistingFile& file, std::uint32_t object, std::string_view mark) {
  const auto known = linkNumbers_.find(&file);
  return BareObjectLink(file.identifier, object, mark) +
         EncodeInteger(known != linkNumbers_.end() ? known->second : LinkDocument(file));
}
