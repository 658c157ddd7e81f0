#include "norvlumo/containers/container_frame.h"

#include "norvlumo/containers/name_list.h"
#include "norvlumo/containers/properties/storage_property.h"

namespace norvlumo {

ContainerStream ContainerFrame::PropertyStream() const {
  return {std::string(kStorageProperty), Compose({.type = container.type,
                                                  .name = container.Name(),
                                                  .identifier = identifier.hex,
                                                  .release = release})};
}

ContainerStream ContainerFrame::StreamList() const {
  NameList list(number);
  for (const auto& [furtherNumber, name] : further) list.Stream(furtherNumber, name);
  if (!propertySets.empty()) list.Stream(number + 3, kPropertySets);
  list.Stream(number + 2, kStorageProperty).Stream(number + 1, identifier.DataStreamName());
  return {identifier.StreamName(), list.Take()};
}

std::vector<ContainerStream> ContainerFrame::Streams() const {
  std::vector<ContainerStream> streams{PropertyStream()};
  if (!propertySets.empty()) streams.push_back({std::string(kPropertySets), propertySets});
  streams.push_back(StreamList());
  return streams;
}

}  // namespace norvlumo
