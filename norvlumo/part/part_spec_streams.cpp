// The spec streams of a part, and the containers that they belong to.
#include <string_view>

#include "norvlumo/containers/part_frames.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/records/spec_stream_writer.h"

using norvlumo::DataStreamName;
using norvlumo::SpecProfile;
using norvlumo::SpecStream;
using namespace norvlumo::releases;
namespace part_containers = norvlumo::part_containers;
namespace spec_profiles = norvlumo::spec_profiles;

namespace {

void Write(CCatV5Part& part, SpecStream& stream, const SpecProfile& profile, std::string_view identifier) {
  const norvlumo::ByteBuffer bytes = norvlumo::ComposeSpecStream(stream, part.release, profile);
  part.output.AppendStream(DataStreamName(identifier), bytes.Bytes());
}

}  // namespace

void CCatV5Part::WritePartSpecStream() {
  CompleteSpecRecords();
  Write(*this, specStreams.main, spec_profiles::kFeatures, specContainer.hex);
}

void CCatV5Part::WriteProductStructureStream() {
  BuildProductStructure();
  Write(*this, specStreams.partProduct, spec_profiles::kPartProduct, productContainer.hex);
  norvlumo::AppendStreams(output, norvlumo::part_frames::kProduct.Of(*this).Streams());
}

void CCatV5Part::WriteSpecStreamOfKind(SpecKind specKind) {
  if (specKind == SpecKind::kFeatures) {
    CompleteSpecRecords(false);
    Write(*this, specStreams.main, spec_profiles::kSelectionSets, specContainer.hex);
  } else {
    Write(*this, specStreams.selectionSets, spec_profiles::kSelectionSets,
          part_containers::kSelectionSets.identifier);
  }
}

void CCatV5Part::WriteMaterialStream() {
  Write(*this, specStreams.materials, spec_profiles::kMaterials, part_containers::kMaterials.identifier);
  norvlumo::AppendStreams(output, norvlumo::part_frames::kMaterials.Of(*this).Streams());
}

// Views have the older form in every release.
void CCatV5Part::WriteCameraStream() {
  const norvlumo::ByteBuffer bytes =
      norvlumo::ComposeOlderForm(specStreams.partViews, kR10, spec_profiles::kViews);
  output.AppendStream(DataStreamName(part_containers::kNamedViews.identifier), bytes.Bytes());
}

void CCatV5Part::WriteAnnotationStream() {
  Write(*this, specStreams.annotations, spec_profiles::kAnnotations, part_containers::kDrafting.identifier);
}

void CCatV5Part::WriteAnnotationStdStream() {
  Write(*this, specStreams.annotationStandard, spec_profiles::kAnnotations,
        part_containers::kInDrafting[0].identifier);
}

void CCatV5Part::WriteAnnotationCatalogStream() {
  Write(*this, specStreams.annotationCatalog, spec_profiles::kAnnotations,
        part_containers::kInDrafting[2].identifier);
}
