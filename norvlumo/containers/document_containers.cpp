#include "norvlumo/containers/document_containers.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "norvlumo/containers/properties/storage_property.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr HeldContainer kOfParts[] = {
    {.container = part_containers::kProduct, .propertySets = &property_sets::kProductStructure},
    {.container = part_containers::kSpec, .propertySets = &property_sets::kPartSpec},
    {.container = part_containers::kGeometry},
    {.container = part_containers::kGraphicAttributes},
    {.container = part_containers::kSeeBody, .propertySets = &property_sets::kSeeBody},
    {.container = part_containers::kBRepMode},
    {.container = part_containers::kStandard},
    {.container = part_containers::kVisualisation},
    {.container = part_containers::kSelectionSets, .content = &ContentFlags::selectionSets},
    {.container = part_containers::kMaterials,
     .propertySets = &property_sets::kMaterials,
     .content = &ContentFlags::materials},
    {.container = part_containers::kNamedViews,
     .propertySets = &property_sets::kCameras,
     .content = &ContentFlags::partNamedViews},
    {.container = part_containers::kDefaultView,
     .propertySets = &property_sets::kCameras,
     .content = &ContentFlags::defaultCamera},
    {.container = part_containers::kDrafting,
     .propertySets = &property_sets::kDrafting,
     .inner = part_containers::kInDrafting,
     .content = &ContentFlags::annotations},
};

constexpr HeldContainer kOfProducts[] = {
    {.container = product_containers::kNamedViews,
     .propertySets = &property_sets::kCameras,
     .content = &ContentFlags::productNamedViews},
    {.container = product_containers::kMaterials,
     .propertySets = &property_sets::kMaterials,
     .content = &ContentFlags::materials},
    {.container = product_containers::kSections,
     .propertySets = &property_sets::kSections,
     .content = &ContentFlags::sections},
    {.container = product_containers::kSectionLists,
     .propertySets = &property_sets::kSections,
     .content = &ContentFlags::sections},
    {.container = product_containers::kDefaultView,
     .propertySets = &property_sets::kCameras,
     .content = &ContentFlags::defaultCamera,
     .otherContent = &ContentFlags::scenes},
    {.container = product_containers::kScenes, .content = &ContentFlags::scenes, .last = kR12},
    {.container = product_containers::kSceneComponents,
     .propertySets = &property_sets::kProductStructure,
     .content = &ContentFlags::scenes,
     .last = kR12},
    {.container = product_containers::kNewScenes,
     .propertySets = &property_sets::kNewScenes,
     .content = &ContentFlags::scenes,
     .from = kFirstNewScenes},
    {.container = product_containers::kTolerancing,
     .propertySets = &property_sets::kTolerancing,
     .content = &ContentFlags::annotations},
    {.container = product_containers::kDrafting,
     .propertySets = &property_sets::kDrafting,
     .inner = product_containers::kInDrafting,
     .content = &ContentFlags::annotations},
    {.container = product_containers::kStandard, .content = &ContentFlags::annotations},
};

std::span<const HeldContainer> AllOf(DocumentKind kind) {
  if (kind == DocumentKind::kPart) return kOfParts;
  if (kind == DocumentKind::kProduct) return kOfProducts;
  return {};
}

}  // namespace

bool HeldContainer::IsIn(const ContentFlags& flags, Release release) const {
  return release >= from && release <= last && (content == nullptr || flags.*content || flags.*otherContent);
}

std::vector<const HeldContainer*> ContainersOf(const CCatiaV5File& document) {
  std::vector<const HeldContainer*> containers;
  for (const HeldContainer& held : AllOf(document.kind)) {
    if (held.IsIn(document.content, document.release)) containers.push_back(&held);
  }
  return containers;
}

StorageTree StoragesOf(const CCatiaV5File& document) {
  const DocumentIdentity& identity = document.identity;
  StorageTree tree(identity.OfSave().StorageName());
  const std::uint32_t content = tree.AddStorage(StorageTree::kOutermost, "CATIA1");
  for (const std::string_view name :
       {"Format", "GesToler", "Indexe", "Data", "Project", "ProjectHeader", "TimeStamp"}) {
    tree.AddStream(content, name);
  }
  for (const HeldContainer* held : ContainersOf(document)) {
    const ContainerIdentifier& identifier = identity.Of(held->container);
    const std::uint32_t storage = tree.AddStorage(content, identifier.StreamName());
    tree.AddStream(storage, identifier.DataStreamName());
    tree.AddStream(storage, kStorageProperty);
    if (held->propertySets != nullptr) tree.AddStream(storage, kPropertySets);
    for (const ContainerClass& inner : held->inner) {
      tree.AddStream(storage, identity.Of(inner).DataStreamName());
    }
  }
  for (const std::string_view name : {kStorageProperty, kDocumentProperty, kPropertySets, kPreviewStream}) {
    tree.AddStream(content, name);
  }
  tree.AddStream(StorageTree::kOutermost, kStorageProperty);
  return tree;
}

void AppendFrame(CCatiaV5File& document, const ContainerClass& container) {
  const auto containers = ContainersOf(document);
  const auto held = std::ranges::find_if(
      containers, [&](const HeldContainer* row) { return &row->container == &container; });
  if (held == containers.end()) {
    throw std::logic_error("a document has no container " + std::string(container.type));
  }

  const Release release = document.release;
  const ContainerIdentifier& identifier = document.identity.Of(container);
  std::vector<ContainerStream> streams{{std::string(kStorageProperty), Compose({.type = container.type,
                                                                                .name = container.Name(),
                                                                                .identifier = identifier.hex,
                                                                                .release = release})}};
  if ((*held)->propertySets != nullptr) {
    streams.push_back({std::string(kPropertySets), (*held)->propertySets->Bytes(release)});
  }
  streams.push_back(StoragesOf(document).ListOf(identifier.StreamName()));
  AppendStreams(document.output, streams);
}

}  // namespace norvlumo
