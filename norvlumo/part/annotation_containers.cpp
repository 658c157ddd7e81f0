// The containers of a part's 3D annotations. The drafting container holds the annotations and the data of
// five more: standards, 3D geometry, default settings, and the geometry and attributes of drawings. Only
// standards and settings hold records.
#include "norvlumo/containers/document_containers.h"
#include "norvlumo/part/geometry/attribute_stream.h"
#include "norvlumo/part/geometry/geometry_stream.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/container_classes.h"

namespace part_containers = norvlumo::part_containers;

void CCatV5Part::WriteAnnotationGroup() {
  WriteAnnotationStream();
  norvlumo::AppendFrame(*this, part_containers::kDrafting);
  WriteAnnotationStdStream();
  output.AppendStream(identity.Of(part_containers::kInDrafting[1]).DataStreamName(), {});
  WriteAnnotationCatalogStream();
  WriteAnnotationReleaseBlock();
  WriteAnnotationClosingBlock();
}

void CCatV5Part::WriteAnnotationReleaseBlock() {
  const norvlumo::ContainerIdentifier& geometry = identity.Of(part_containers::kInDrafting[3]);
  output.AppendStream(geometry.DataStreamName(),
                      norvlumo::EmptyGeometryStream(release, identity.Take().Hex(), identity.SavedAt()));
}

void CCatV5Part::WriteAnnotationClosingBlock() {
  output.AppendStream(identity.Of(part_containers::kInDrafting[4]).DataStreamName(),
                      norvlumo::AttributeStream{.release = release}.Compose());
}
