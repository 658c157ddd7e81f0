// The containers of a part's 3D annotations. The drafting container holds the annotations and the data of
// five more: standards, 3D geometry, default settings, and the geometry and attributes of drawings. Only
// standards and settings hold records.
#include "norvlumo/containers/assembly.h"
#include "norvlumo/containers/container_classes.h"
#include "norvlumo/containers/part_containers.h"
#include "norvlumo/part/geometry/attribute_stream.h"
#include "norvlumo/part/geometry/geometry_stream.h"
#include "norvlumo/part/part_document.h"

using norvlumo::DataStreamName;

namespace {

constexpr std::string_view kGeometry3D = norvlumo::part_containers::kInDrafting[1].identifier;
constexpr std::string_view kDraftingGeometry = norvlumo::part_containers::kInDrafting[3].identifier;
constexpr std::string_view kDraftingAttributes = norvlumo::part_containers::kInDrafting[4].identifier;

}  // namespace

void CCatV5Part::WriteAnnotationGroup() {
  WriteAnnotationStream();
  norvlumo::WriteContainer<CDrwSPEC>(*this);
  WriteAnnotationStdStream();
  output.AppendStream(DataStreamName(kGeometry3D), {});
  WriteAnnotationCatalogStream();
  WriteAnnotationReleaseBlock();
  WriteAnnotationClosingBlock();
  WriteAnnotationStorage();
}

void CCatV5Part::WriteAnnotationReleaseBlock() {
  output.AppendStream(DataStreamName(kDraftingGeometry),
                      norvlumo::EmptyGeometryStream(release, kDraftingGeometry));
}

void CCatV5Part::WriteAnnotationClosingBlock() {
  output.AppendStream(DataStreamName(kDraftingAttributes), norvlumo::EmptyAttributeStream(release));
}

void CCatV5Part::WriteAnnotationStorage() {
  const norvlumo::ContainerStream list = CDrwSPEC::StreamList(*this);
  output.AppendStream(list.name, list.bytes);
}
