// How a product is written. Its structure stands inside "Data", whose head tells its size, so all records are
// made before the first byte; the optional containers and the directory follow.
#include "norvlumo/containers/assembly.h"
#include "norvlumo/containers/container_directory.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/product_containers.h"
#include "norvlumo/containers/properties/property_containers.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/product/product_views.h"
#include "norvlumo/product/structure/product_spec.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/spec_stream_writer.h"

namespace {

using norvlumo::ContainerClass;
using norvlumo::DirectoryRow;
using norvlumo::SpecStream;
using norvlumo::StreamStamps;
namespace catalogs = norvlumo::catalogs;
namespace containers = norvlumo::product_containers;

// Views, scenes and sections have the older form in every release.
template <typename Frame>
void WriteViewGroup(CCatV5Product& product, const ContainerClass& container, SpecStream& stream,
                    norvlumo::Release form = norvlumo::kR10,
                    const norvlumo::SpecProfile& profile = norvlumo::spec_profiles::kViews) {
  product.output.AppendStream(product.identity.Of(container).DataStreamName(),
                              norvlumo::ComposeOlderForm(stream, form, profile, product.identity).Bytes());
  norvlumo::WriteContainer<Frame>(product);
}

class ProductDirectory {
public:
  explicit ProductDirectory(const norvlumo::DocumentIdentity& identity) : identity_(identity) {}

  void Add(DirectoryRow::Kind kind, std::uint32_t link, const StreamStamps& stamps, std::string_view name) {
    rows_.push_back({kind, link, stamps, names_.emplace_back(name)});
  }

  // The list of a container's streams, its data, and its properties. The last of these is linked to the
  // document.
  void AddGroup(const ContainerClass& container, const StreamStamps& stamps, std::uint32_t link,
                std::uint32_t storageLink, bool hasPropertySets = true) {
    Add(DirectoryRow::kList, link, stamps, identity_.Of(container).StreamName());
    Add(DirectoryRow::kData, link, stamps, identity_.Of(container).DataStreamName());
    Add(DirectoryRow::kData, storageLink, stamps, norvlumo::kStorageProperty);
    if (hasPropertySets) Add(DirectoryRow::kData, 3, stamps, norvlumo::kPropertySets);
  }

  void AddMaterials() {
    constexpr std::string_view kMade = "A07974B001C7F5F7";
    const std::size_t list = rows_.size();
    AddGroup(containers::kMaterials, {kMade}, 11, 11);
    rows_[list] = {DirectoryRow::kList, 3, {kMade, "A07703B001C7F5F7"}, rows_[list].name};
  }

  void AddAnnotations() {
    constexpr StreamStamps kStamps{"4EF4897001C659FB", "4EE6319001C659FB"};
    AddGroup(containers::kTolerancing, {"3032007001D2755C"}, 35, 11);
    AddGroup(containers::kDrafting, kStamps, 39, 11);
    for (const ContainerClass& inner : containers::kInDrafting) {
      const bool isLast = &inner == std::end(containers::kInDrafting) - 1;
      Add(DirectoryRow::kData, isLast ? 3 : 39, kStamps, identity_.Of(inner).DataStreamName());
    }
    AddGroup(containers::kStandard, kStamps, 48, 3, false);
    rows_.back().kind = DirectoryRow::kList;  // that is meant
  }

  // The place of the last row, counted from 0.
  std::uint32_t Last() const { return static_cast<std::uint32_t>(rows_.size()) - 1; }
  const std::vector<DirectoryRow>& Rows() const { return rows_; }

private:
  const norvlumo::DocumentIdentity& identity_;
  std::deque<std::string> names_;
  std::vector<DirectoryRow> rows_;
};

}  // namespace

int CCatV5Product::WriteMainContainers() {
  CProductSPEC structure(*this);
  structure.WriteRecords();
  for (const KvWSectionPlane& plane : sectionPlanes) CProductSectionView(*this).WriteRecords(plane);
  if (content.annotations) WriteStoredAnnotations();

  constexpr std::uint32_t kWordSize = 8;
  std::vector<std::uint8_t> block = structure.ComposeSpecBlock();
  block.resize((block.size() + kWordSize - 1) / kWordSize * kWordSize);
  innerStreamSize = static_cast<std::uint32_t>(block.size());
  BeginWrite();
  output.Append(norvlumo::ByteBuffer().U32(innerStreamSize / kWordSize + 1).Bytes());
  output.Append(block);
  return 1;
}

int CCatV5Product::BeginWrite() {
  norvlumo::AppendFileHeader(output);
  return WriteContent();
}

int CCatV5Product::WriteContent() {
  WriteFormatContainer();
  WriteGesTolerContainer();
  WriteIndexeContainer();
  WriteContainerTable();
  return 1;
}

int CCatV5Product::WriteOptionalContainers() {
  WriteProductContainerList();
  WriteProjectContainer();
  WriteProjectHeaderContainer();
  WriteTimeStampContainer();

  if (content.productNamedViews) {
    WriteViewGroup<CProductCameraCont>(*this, containers::kNamedViews, specStreams.productViews);
  }
  if (content.materials) {
    output.AppendStream(identity.Of(containers::kMaterials).DataStreamName(),
                        norvlumo::ComposeSpecStream(specStreams.productMaterials, release,
                                                    norvlumo::spec_profiles::kFeatures, identity)
                            .Bytes());
    norvlumo::WriteContainer<CMaterialCont>(*this);
  }
  if (content.sections) {
    WriteViewGroup<CProductSectionCont>(*this, containers::kSections, specStreams.sections, norvlumo::kR10,
                                        specStreams.sections.listedCatalogs.empty()
                                            ? norvlumo::spec_profiles::kSections
                                            : norvlumo::spec_profiles::kViews);
  }
  if (content.scenes || content.defaultCamera) {
    WriteDefaultViewSpec();
    norvlumo::WriteContainer<CProductCamStUp>(*this);
  }
  if (content.scenes && norvlumo::ProductStreamNumbers::HasNewScenes(release)) {
    WriteViewGroup<CProductNewScene>(*this, containers::kNewScenes, specStreams.newScenes, norvlumo::kR13);
  } else if (content.scenes) {
    WriteViewGroup<CProductWorkScene>(*this, containers::kScenes, specStreams.scenes);
    WriteViewGroup<CProductWorkSceneProd>(*this, containers::kSceneComponents, specStreams.sceneComponents);
  }
  if (content.annotations) WriteAnnotationGroup();

  WriteStorageProperty1Container();
  WriteDocPropertyContainer();
  WriteLastContainers();
  return 1;
}

int CCatV5Product::WriteContainerDirectory() {
  constexpr std::string_view kCreated = "767457E001C4D5F0";
  constexpr StreamStamps kOfScenes{"1B5A23E001C9F3CC"};
  constexpr std::uint32_t kDistance = 4642;
  using enum DirectoryRow::Kind;

  ProductDirectory directory(identity);
  directory.Add(kList, 2, {kCreated, "0000000000000000"}, CGUID_File::Name(*this));
  directory.Add(kList, 3, {kCreated, "76714AA001C4D5F0"}, "CATIA1");
  for (const std::string_view name :
       {"Format", "GesToler", "Indexe", "Data", "Project", "ProjectHeader", "TimeStamp"}) {
    directory.Add(kData, 3, {kCreated}, name);
  }
  if (content.productNamedViews) directory.AddGroup(containers::kNamedViews, {"6F0F45C001C7F463"}, 15, 15);
  if (content.materials) directory.AddMaterials();
  if (content.sections) directory.AddGroup(containers::kSections, {"44AB7DB001C816CF"}, 15, 15);
  if (content.scenes && !norvlumo::ProductStreamNumbers::HasNewScenes(release)) {
    directory.AddGroup(containers::kDefaultView, kOfScenes, 15, 15);
    directory.AddGroup(containers::kScenes, kOfScenes, 19, 3, false);
    directory.AddGroup(containers::kSceneComponents, kOfScenes, 22, 22);
  } else if (content.scenes || content.defaultCamera) {
    const std::uint32_t last = directory.Last();
    directory.AddGroup(containers::kDefaultView, kOfScenes, last + 2, last + 2);
    if (content.scenes) directory.AddGroup(containers::kNewScenes, {"C8E7DE8001C9FBD3"}, last + 7, last + 7);
  }
  if (content.annotations) directory.AddAnnotations();

  directory.Add(kData, 3, {kCreated}, norvlumo::kStorageProperty);
  directory.Add(kData, 3, {kCreated}, norvlumo::kDocumentProperty);
  directory.Add(kData, 2, {kCreated}, norvlumo::kPropertySets);
  directory.Add(kData, 2, {kCreated}, norvlumo::kStorageProperty);
  if (!preview.empty()) directory.Add(kData, 2, {"6A66376001C91EFE"}, norvlumo::kPreviewStream);
  norvlumo::AppendDirectory(output, directory.Rows(), {kDistance});
  return 1;
}
