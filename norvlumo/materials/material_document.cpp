#include "norvlumo/materials/material_document.h"

#include "norvlumo/containers/document_locator.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/records/spec_stream_writer.h"

CCatV5Material::CCatV5Material(std::string_view outputPath, int release, bool /*registered*/)
    : documentIdentifier(MakeRandomId()),
      records_(
          {.stream = specStreams.materials,
           .releaseIndex = release,
           .typeIds = typeIds_,
           .identifiers = objectIdentifiers,
           .sequenceNumbers = sequenceNumbers,
           .identity = {.streamKind = 9, .timeStamp = 0, .code = 0x550A0000, .prefix = "0000000000001118"}},
          {.objectSpecs = 4,
           .material = 5,
           .extension = 6,
           .analysis = 7,
           .drafting = 8,
           .unloadable = 9,
           .literals = 10},
          [this](std::string_view image) { return LinkImage(image); }) {
  kind = norvlumo::DocumentKind::kMaterial;
  path = outputPath;
  releaseIndex = release;
  setUpStatus = output.Open(path) ? 0 : -1;
  records_.WriteCatalogManager({1, 2, 3, 4});
  records_.WriteLibrary();
}

int CCatV5Material::LinkImage(std::string_view image) {
  if (const int known = links.FindPath(image); known >= 0) return known;
  const int link = links.Add(
      norvlumo::ProductLinkText(norvlumo::HyperlinkLocator(image), 1, norvlumo::LinkType::kDocument));
  links.NotePath(std::string(image), link);
  return link;
}

int CCatV5Material::AddMaterial(const KvWMaterial& material) {
  const int feature = records_.WriteMaterial(material);
  if (!records_.Holds(material.rendering.shader)) return feature;
  if (shaderCatalog_ == 0) {
    constexpr auto kCatalog = norvlumo::LinkType::kCatalog;
    std::string byName = norvlumo::ProductLinkText({"CATRmaCatalog.feat"}, 1, kCatalog);
    // The number of its uses has another tag than in all other links.
    constexpr std::size_t kTagFromEnd = 24;
    links.Add(byName.replace(byName.size() - kTagFromEnd, 2, "22"));
    shaderCatalog_ = links.Add(norvlumo::ProductLinkText(
        {"CATRmaCatalog.feat", norvlumo::material_catalogs::kShaders}, 2, kCatalog));
  }
  records_.WriteShader(*material.rendering.shader, feature, shaderCatalog_);
  return feature;
}

int CCatV5Material::WriteMainContainers() {
  constexpr norvlumo::SpecProfile kLibrary{.abilityCode = 4};
  constexpr std::size_t kWordSize = 8;
  records_.ListFamilyMaterials();
  std::vector<std::uint8_t> block =
      norvlumo::ComposeSpecStream(specStreams.materials, releaseIndex, kLibrary).Take();
  block.resize((block.size() + kWordSize - 1) / kWordSize * kWordSize);
  innerStreamSize = static_cast<std::uint32_t>(block.size());
  norvlumo::AppendFileHeader(output);
  WriteFormatContainer();
  WriteGesTolerContainer();
  WriteIndexeContainer();
  WriteContainerTable();
  output.Append(block);
  output.ExtendStream();
  return 1;
}

int CCatV5Material::WriteOptionalContainers() {
  WriteProjectContainer();
  WriteProjectHeaderContainer();
  WriteTimeStampContainer();
  WriteStorageProperty1Container();
  WriteDocPropertyContainer();
  WritePropertySetsContainer();
  WriteStorageProperty2Container();
  WriteCatia1Container();
  WriteGuidFileContainer();
  return 1;
}

int CCatV5Material::SetMaterialName(int id, std::string_view name) {
  names_.emplace(id, name);
  return 0;
}

const std::string* CCatV5Material::GetMaterialName(int id) const {
  const auto found = names_.find(id);
  return found == names_.end() ? nullptr : &found->second;
}
