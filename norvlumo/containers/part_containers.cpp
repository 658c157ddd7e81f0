#include "norvlumo/containers/part_containers.h"

#include "norvlumo/containers/container_frame.h"
#include "norvlumo/containers/fixed_data.h"
#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/stream_numbers.h"
#include "norvlumo/part/part_document.h"

using norvlumo::ContainerClass;
using norvlumo::ContainerFrame;
using norvlumo::DataStreamName;
using norvlumo::PartStreamNumbers;
using norvlumo::ProductStreamNumbers;
namespace part_containers = norvlumo::part_containers;
namespace product_containers = norvlumo::product_containers;
namespace property_sets = norvlumo::property_sets;

int CPartSPEC::Write(CCatV5Part& part) {
  ContainerFrame frame{.container = part_containers::kSpec,
                       .number = 15,
                       .identifierInOnePiece = part.releaseIndex >= 10,
                       .propertySets = property_sets::kPartSpec.Bytes(part.releaseIndex),
                       .identifier = part.specContainer.hex};
  if (part.content.selectionSets) {
    frame.further.emplace_back(PartStreamNumbers(part.content).selectionSets,
                               DataStreamName(part_containers::kSelectionSets.identifier));
  }
  AddStreams(frame.Streams());
  part.AddContainer(kKind, *this);
  return 0;
}

int CSeeBody::Write(CCatiaV5File& part) {
  data_.resize(data_.size() + 8);
  AddStream(DataStreamName(part_containers::kSeeBody.identifier), std::move(data_));
  AddStreams(ContainerFrame{.container = part_containers::kSeeBody,
                            .number = 25,
                            .identifierInOnePiece = part.releaseIndex >= 10,
                            .propertySets = property_sets::kSeeBody.Bytes(part.releaseIndex)}
                 .Streams());
  part.AddContainer(kKind, *this);
  return 0;
}

int CBRepMode::Write(CCatiaV5File& part) {
  AddStream(DataStreamName(part_containers::kBRepMode.identifier), std::move(data_));
  AddStreams(ContainerFrame{
      .container = part_containers::kBRepMode, .number = 29, .identifierInOnePiece = part.releaseIndex >= 10}
                 .Streams());
  part.AddContainer(kKind, *this);
  return 0;
}

int CCameraCont::Write(CCatiaV5File& part) {
  AddStreams(ContainerFrame{.container = part_containers::kNamedViews,
                            .number = PartStreamNumbers(part.content).namedViews,
                            .propertySets = property_sets::kPartViews.Bytes(part.releaseIndex)}
                 .Streams());
  part.AddContainer(kKind, *this);
  return 0;
}

int CCameraStUpCont::Write(CCatiaV5File& part) {
  AddStreams(ContainerFrame{.container = part_containers::kDefaultView,
                            .number = PartStreamNumbers(part.content).defaultView,
                            .identifierInOnePiece = true,
                            .propertySets = property_sets::kPartDefaultView.Bytes(part.releaseIndex),
                            .format = norvlumo::PropertyWriter::kOlderFormat}
                 .Streams());
  part.AddContainer(kKind, *this);
  return 0;
}

namespace {

// The containers inside that of the annotations keep their data among its streams.
ContainerFrame DraftingFrame(const CCatiaV5File& document) {
  const int release = document.releaseIndex;
  const bool isPart = document.IsPart();
  ContainerFrame frame{
      .container = isPart ? part_containers::kDrafting : product_containers::kDrafting,
      .number = isPart ? PartStreamNumbers(document.content).drafting
                       : ProductStreamNumbers(document.content, release).drafting,
      .identifierInOnePiece = !isPart || release >= 7,
      .propertySets =
          (isPart ? property_sets::kPartDrafting : property_sets::kProductDrafting).Bytes(release)};
  std::uint32_t number = frame.number + 4;
  for (const ContainerClass& inner :
       isPart ? part_containers::kInDrafting : product_containers::kInDrafting) {
    frame.further.emplace(frame.further.begin(), number++, DataStreamName(inner.identifier));
  }
  return frame;
}

}  // namespace

int CDrwSPEC::Write(CCatiaV5File& document) {
  ContainerFrame frame = DraftingFrame(document);
  if (document.IsPart()) {
    AddStream(std::string(norvlumo::kStorageProperty), frame.PropertyStream().bytes);
    AddStream(std::string(norvlumo::kPropertySets), std::move(frame.propertySets));
  } else {
    AddStreams(frame.Streams());
  }
  document.AddContainer(kKind, *this);
  return 0;
}

norvlumo::ContainerStream CDrwSPEC::StreamList(CCatiaV5File& document) {
  return DraftingFrame(document).StreamList();
}
