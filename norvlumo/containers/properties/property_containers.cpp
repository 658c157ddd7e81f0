#include "norvlumo/containers/properties/property_containers.h"

#include <algorithm>

#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/part_frames.h"
#include "norvlumo/containers/properties/storage_property.h"
#include "norvlumo/containers/stream_numbers.h"
#include "norvlumo/format/backwards.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/session/document.h"

using norvlumo::NameList;
using norvlumo::PartStreamNumbers;
using norvlumo::ProductStreamNumbers;
using namespace norvlumo::releases;

namespace {

// The numbers of a document's own property streams follow each other from this one on.
std::uint32_t FirstPropertyNumber(const CCatiaV5File& document) {
  if (document.IsPart()) return PartStreamNumbers(document.content).properties;
  if (document.IsProduct()) return ProductStreamNumbers(document.content, document.release).properties;
  return norvlumo::kFirstOwnStream;
}

// Those with the highest numbers first.
void ListPartContainers(NameList& list, const CCatiaV5File& part) {
  for (const norvlumo::PartFrame* row : norvlumo::Backwards(norvlumo::part_frames::kAll)) {
    if (!row->IsIn(part)) continue;
    const norvlumo::ContainerFrame frame = row->Of(part);
    list.Container(frame.number, frame.identifier.StreamName());
  }
}

void ListProductContainers(NameList& list, const CCatiaV5File& product) {
  using namespace norvlumo::product_containers;
  const norvlumo::ContentFlags& content = product.content;
  const ProductStreamNumbers numbers(content, product.release);
  if (content.annotations) {
    list.Container(numbers.standard, product.identity.Of(kStandard).StreamName());
    list.Container(numbers.drafting, product.identity.Of(kDrafting).StreamName());
    list.Container(numbers.tolerancing, product.identity.Of(kTolerancing).StreamName());
  }
  if (content.scenes && ProductStreamNumbers::HasNewScenes(product.release)) {
    list.Container(numbers.scenes, product.identity.Of(kNewScenes).StreamName());
  } else if (content.scenes) {
    list.Container(numbers.sceneComponents, product.identity.Of(kSceneComponents).StreamName());
    list.Container(numbers.scenes, product.identity.Of(kScenes).StreamName());
  }
  if (content.scenes || content.defaultCamera) {
    list.Container(numbers.defaultView, product.identity.Of(kDefaultView).StreamName());
  }
  if (content.sections) list.Container(numbers.sections, product.identity.Of(kSections).StreamName());
  if (content.materials) list.Container(numbers.materials, product.identity.Of(kMaterials).StreamName());
  if (content.productNamedViews)
    list.Container(numbers.namedViews, product.identity.Of(kNamedViews).StreamName());
}

// A file name of at most 255 bytes in whole characters, which keeps its extension.
std::string ShortFileName(std::string_view path) {
  constexpr std::size_t kLongest = 255;
  const norvlumo::PathParts parts = CCatiaV5File::SplitPath(path);
  const std::string extension = parts.extension.substr(0, kLongest);
  std::size_t length = std::min(parts.name.size(), kLongest - extension.size());
  const auto splitsCharacter = [&] {
    return length < parts.name.size() && (static_cast<unsigned char>(parts.name[length]) & 0xC0) == 0x80;
  };
  while (length > 0 && splitsCharacter()) --length;
  return parts.name.substr(0, length) + extension;
}

}  // namespace

int CCatStorageProperty1::Write(CCatiaV5File& document) {
  const std::string_view type = document.IsPart()      ? "CATPart"
                                : document.IsProduct() ? "CATProduct"
                                                       : "CATMaterial";
  AddStream(std::string(norvlumo::kStorageProperty),
            norvlumo::Compose({.kind = norvlumo::Stored::kDocument,
                               .type = type,
                               .name = type,
                               .identifier = document.identity.Of(document.OutermostContainer()).hex,
                               .release = document.release}));
  document.AddPropertyContainer(norvlumo::kStorageProperty1Container, *this);
  return 0;
}

int CCatStorageProperty2::Write(CCatiaV5File& document) {
  const std::string name = document.release < kR20 ? ShortFileName(document.path) : "";
  AddStream(std::string(norvlumo::kStorageProperty),
            norvlumo::Compose({.kind = norvlumo::Stored::kApplication,
                               .type = "CATIA",
                               .name = name,
                               .release = document.release}));
  document.AddPropertyContainer(norvlumo::kStorageProperty2Container, *this);
  return 0;
}

int CCATIA1::Write(CCatiaV5File& document) {
  const std::uint32_t properties = FirstPropertyNumber(document);
  NameList list(3);
  if (!document.preview.empty()) list.Stream(properties + 4, norvlumo::kPreviewStream);
  list.Stream(properties + 2, norvlumo::kPropertySets);
  list.Stream(properties + 1, norvlumo::kDocumentProperty);
  list.Stream(properties, norvlumo::kStorageProperty);
  if (document.IsPart()) ListPartContainers(list, document);
  if (document.IsProduct()) ListProductContainers(list, document);
  std::uint32_t number = norvlumo::kFirstOwnStream - 1;
  for (const std::string_view name :
       {"TimeStamp", "ProjectHeader", "Project", "Data", "Indexe", "GesToler", "Format"}) {
    list.Stream(number--, name);
  }
  AddStream("CATIA1", list.Take());
  document.AddPropertyContainer(norvlumo::kCatia1Container, *this);
  return 0;
}

std::string_view CGUID_File::Name(const CCatiaV5File& document) {
  return document.IsPart()      ? ".b57540f02c0500003fd96341c2030000"
         : document.IsProduct() ? ".499a8dbab0050000cee2aa417030000"
                                : ".b18232dab0350000f04f355d97000000";
}

int CGUID_File::Write(CCatiaV5File& document) {
  NameList list(2);
  list.Stream(FirstPropertyNumber(document) + 3, norvlumo::kStorageProperty).Container(3, "CATIA1");
  AddStream(std::string(Name(document)), list.Take());
  document.AddPropertyContainer(norvlumo::kGuidFileContainer, *this);
  return 0;
}
