// The spec streams of a part, each with the container that it belongs to.
#include <string_view>

#include "norvlumo/containers/container_frame.h"
#include "norvlumo/containers/fixed_data.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/spec_stream_writer.h"

using norvlumo::DataStreamName;
using norvlumo::SpecProfile;
using norvlumo::SpecStream;
namespace part_containers = norvlumo::part_containers;
namespace spec_profiles = norvlumo::spec_profiles;

namespace {

void Write(CCatV5Part& part, SpecStream& stream, const SpecProfile& profile, std::string_view identifier) {
  part.output.AppendStream(DataStreamName(identifier),
                           norvlumo::ComposeSpecStream(stream, part.releaseIndex, profile).Bytes());
}

}  // namespace

void CCatV5Part::WritePartSpecStream() {
  CompleteSpecRecords();
  Write(*this, specStreams.main, spec_profiles::kFeatures, specContainer.hex);
}
void CCatV5Part::WritePartSpecBlock() { WritePartSpecStream(); }

void CCatV5Part::WriteProductStructureStream() {
  BuildProductStructure();
  Write(*this, specStreams.partProduct, spec_profiles::kPartProduct, productContainer.hex);
  for (const norvlumo::ContainerStream& stream :
       norvlumo::ContainerFrame{.container = part_containers::kProduct,
                                .number = 11,
                                .identifierInOnePiece = releaseIndex >= 7,
                                .propertySets = norvlumo::property_sets::kPartProduct.Bytes(releaseIndex),
                                .identifier = productContainer.hex}
           .Streams()) {
    output.AppendStream(stream.name, stream.bytes);
  }
}
void CCatV5Part::WritePartProdBlock() { WriteProductStructureStream(); }

void CCatV5Part::WriteSpecStreamOfKind(int) {
  Write(*this, specStreams.selectionSets, spec_profiles::kSelectionSets, part_containers::kSelectionSets.identifier);
}
void CCatV5Part::WriteSpecBlockOfKind(int kind_) { WriteSpecStreamOfKind(kind_); }
