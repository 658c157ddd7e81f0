// The spec streams of a part, and the containers that they belong to.

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/spec_stream_writer.h"

using norvlumo::SpecProfile;
using norvlumo::SpecStream;
namespace part_containers = norvlumo::part_containers;
namespace spec_profiles = norvlumo::spec_profiles;

namespace {

// Composes the whole stream with the part's release and identity, then appends it under the
// container's data stream name. It adds no frame: that is left to the caller.
void Write(CCatV5Part& part, SpecStream& stream, const SpecProfile& profile,
           const norvlumo::ContainerClass& container) {
  const norvlumo::ByteBuffer bytes =
      norvlumo::ComposeSpecStream(stream, part.release, profile, part.identity);
  part.output.AppendStream(part.identity.Of(container).DataStreamName(), bytes.Bytes());
}

}  // namespace

// The product comes first in the file, but it changes after the features that it shows.
void CCatV5Part::WritePartSpecStream() {
  CompleteSpecRecords();
  // The features are composed into a buffer here but appended after the product, which puts the
  // product first in the file. What BuildProductStructure changes later in specStreams.main would
  // no longer reach these bytes.
  const norvlumo::ByteBuffer features =
      norvlumo::ComposeSpecStream(specStreams.main, release, spec_profiles::kFeatures, identity);
  WriteProductStructureStream();
  output.AppendStream(identity.Of(part_containers::kSpec).DataStreamName(), features.Bytes());
}

// The records have to be built before the stream is composed. The product's frame is added here,
// whereas the frame of kSpec is left to WriteMainContainers.
void CCatV5Part::WriteProductStructureStream() {
  BuildProductStructure();
  Write(*this, specStreams.partProduct, spec_profiles::kPartProduct, part_containers::kProduct);
  norvlumo::AppendFrame(*this, part_containers::kProduct);
}

// Every kind other than kFeatures ends up in the selection sets.
void CCatV5Part::WriteSpecStreamOfKind(SpecKind specKind) {
  if (specKind == SpecKind::kFeatures) {
    CompleteSpecRecords(false);
    Write(*this, specStreams.main, spec_profiles::kFeatures, part_containers::kSpec);
  } else {
    Write(*this, specStreams.selectionSets, spec_profiles::kFeatures, part_containers::kSelectionSets);
  }
}

// Adds its own frame, so a caller must not add another.
void CCatV5Part::WriteMaterialStream() {
  Write(*this, specStreams.materials, spec_profiles::kMaterials, part_containers::kMaterials);
  norvlumo::AppendFrame(*this, part_containers::kMaterials);
}

// Adds no frame; WriteMainContainers appends it after the call.
void CCatV5Part::WriteCameraStream() {
  Write(*this, specStreams.partViews, spec_profiles::kViews, part_containers::kNamedViews);
}

void CCatV5Part::WriteAnnotationStream() {
  Write(*this, specStreams.annotations, spec_profiles::kAnnotations, part_containers::kDrafting);
}

void CCatV5Part::WriteAnnotationStdStream() {
  Write(*this, specStreams.annotationStandard, spec_profiles::kAnnotations, part_containers::kInDrafting[0]);
}

void CCatV5Part::WriteAnnotationCatalogStream() {
  Write(*this, specStreams.annotationCatalog, spec_profiles::kAnnotations, part_containers::kInDrafting[2]);
}
