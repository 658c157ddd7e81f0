/*
 * Writes the two containers whose frames need more than their row in part_frames.h: the features,
 * which may list selection sets, and the annotations, which list the containers inside them. Both
 * take the basic frame, add the further streams to it, turn it into streams of the object and then
 * hand the object to the document.
 */
#include "norvlumo/containers/part_containers.h"

#include <utility>

#include "norvlumo/containers/name_list.h"

using norvlumo::ContainerClass;
using norvlumo::ContainerFrame;
namespace part_containers = norvlumo::part_containers;
namespace part_frames = norvlumo::part_frames;
namespace product_containers = norvlumo::product_containers;

int CPartSPEC::Write(CCatiaV5File& part) {
  ContainerFrame frame = part_frames::kSpec.Of(part);
  if (part.content.selectionSets) {
    // Has to be added before Streams is called, or the list made from the frame would lack the
    // selection sets.
    frame.further.emplace_back(norvlumo::PartStreamNumbers(part.content).selectionSets,
                               part.identity.Of(part_containers::kSelectionSets).DataStreamName());
  }
  AddStreams(frame.Streams());
  part.AddContainer(kKind, *this);
  return 0;
}

namespace {

ContainerFrame ProductDraftingFrame(const CCatiaV5File& product) {
  return {.container = product_containers::kDrafting,
          .identifier = product.identity.Of(product_containers::kDrafting),
          .number = norvlumo::ProductStreamNumbers(product.content, product.release).drafting,
          .release = product.release,
          .propertySets = norvlumo::property_sets::kDrafting.Bytes(product.release)};
}

// The containers inside that of the annotations keep their data among its streams.
ContainerFrame DraftingFrame(const CCatiaV5File& document) {
  const bool isPart = document.IsPart();
  ContainerFrame frame = isPart ? part_frames::kDrafting.Of(document) : ProductDraftingFrame(document);
  // Inner containers are numbered from four past the frame's own number, and each goes in front of
  // those before it. With frame number 40, the first gets 44 and the second 45, and the list reads
  // 45, 44.
  std::uint32_t number = frame.number + 4;
  for (const ContainerClass& inner :
       isPart ? part_containers::kInDrafting : product_containers::kInDrafting) {
    frame.further.emplace(frame.further.begin(), number++, document.identity.Of(inner).DataStreamName());
  }
  return frame;
}

}  // namespace

int CDrwSPEC::Write(CCatiaV5File& document) {
  ContainerFrame frame = DraftingFrame(document);
  // A part gets only these two streams here; its list comes from StreamList.
  if (document.IsPart()) {
    AddStream(std::string(norvlumo::kStorageProperty), frame.PropertyStream().bytes);
    AddStream(std::string(norvlumo::kPropertySets), std::move(frame.propertySets));
  } else {
    AddStreams(frame.Streams());
  }
  document.AddContainer(kKind, *this);
  return 0;
}

norvlumo::ContainerStream CDrwSPEC::StreamList(const CCatiaV5File& document) {
  // The frame is built anew, so the document's content must not change after Write, or the numbers
  // could differ.
  return DraftingFrame(document).StreamList();
}
