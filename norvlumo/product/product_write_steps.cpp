// How a product is written. Its structure stands inside "Data", whose head tells its size, so all records are
// made before the first byte; the optional containers and the directory follow.
#include "norvlumo/containers/document_containers.h"
#include "norvlumo/containers/file_header.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/product/product_views.h"
#include "norvlumo/product/structure/product_spec.h"
#include "norvlumo/records/attribute_values.h"
#include "norvlumo/records/spec_stream_writer.h"

namespace {

using norvlumo::ContainerClass;
using norvlumo::SpecStream;
namespace catalogs = norvlumo::catalogs;
namespace containers = norvlumo::product_containers;

void WriteViewGroup(CCatV5Product& product, const ContainerClass& container, SpecStream& stream,
                    const norvlumo::SpecProfile& profile = norvlumo::spec_profiles::kViews) {
  product.output.AppendStream(
      product.identity.Of(container).DataStreamName(),
      norvlumo::ComposeSpecStream(stream, product.release, profile, product.identity).Bytes());
  norvlumo::AppendFrame(product, container);
}

}  // namespace

int CCatV5Product::WriteMainContainers() {
  CProductSPEC structure(*this);
  structure.WriteRecords();
  for (norvlumo::Scene& scene : scenes) CProductScene(*this).WriteRecords(scene);
  for (const KvWSectionPlane& plane : sectionPlanes) CProductSectionView(*this).WriteRecords(plane);
  if (content.annotations) WriteStoredAnnotations();

  constexpr std::uint32_t kWordSize = 8;
  std::vector<std::uint8_t> block = structure.ComposeSpecBlock();
  block.resize((block.size() + kWordSize - 1) / kWordSize * kWordSize);
  innerStreamSize = static_cast<std::uint32_t>(block.size());
  BeginWrite();
  output.Append(block);
  return 1;
}

int CCatV5Product::BeginWrite() {
  norvlumo::AppendFileHeader(output, release);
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
    WriteViewGroup(*this, containers::kNamedViews, specStreams.productViews);
  }
  if (content.materials) {
    output.AppendStream(identity.Of(containers::kMaterials).DataStreamName(),
                        norvlumo::ComposeSpecStream(specStreams.productMaterials, release,
                                                    norvlumo::spec_profiles::kMaterials, identity)
                            .Bytes());
    norvlumo::AppendFrame(*this, containers::kMaterials);
  }
  if (content.sections) {
    const norvlumo::SpecProfile& profile = specStreams.sections.listedCatalogs.empty()
                                               ? norvlumo::spec_profiles::kOlderSections
                                               : norvlumo::spec_profiles::kViews;
    WriteViewGroup(*this, containers::kSections, specStreams.sections, profile);
    WriteViewGroup(*this, containers::kSectionLists, specStreams.sectionLists, profile);
  }
  if (content.scenes || content.defaultCamera) {
    WriteDefaultViewSpec();
    norvlumo::AppendFrame(*this, containers::kDefaultView);
  }
  if (content.scenes && release >= norvlumo::kFirstNewScenes) {
    WriteViewGroup(*this, containers::kNewScenes, specStreams.newScenes);
  } else if (content.scenes) {
    WriteViewGroup(*this, containers::kScenes, specStreams.scenes);
    WriteViewGroup(*this, containers::kSceneComponents, specStreams.sceneComponents);
  }
  if (content.annotations) WriteAnnotationGroup();

  WriteStorageProperty1Container();
  WriteDocPropertyContainer();
  WriteLastContainers();
  return 1;
}
