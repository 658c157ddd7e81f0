// What stands in a file behind the data of a container:
//
//   "CATStorageProperty"  the container's class, name and identifier
//   "CATPropertySets"     of most containers
//   IDENTIFIER            the numbers of all these streams; named after the container, such as
//                         "f04075b5_52c_4163d934_28c"
//
// The container's own stream has the first of its numbers, its data the next.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "norvlumo/containers/container_object.h"
#include "norvlumo/format/release.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/records/document_identity.h"

namespace norvlumo {

struct ContainerFrame {
  const ContainerClass& container;
  const ContainerIdentifier& identifier;
  std::uint32_t number;                         // of the container's own stream
  Release release;                              // of the document
  std::vector<std::uint8_t> propertySets = {};  // none: the container has no such stream
  // Other data streams with their numbers, the highest first.
  std::vector<std::pair<std::uint32_t, std::string>> further = {};

  ContainerStream PropertyStream() const;
  ContainerStream StreamList() const;
  // All of them, in the order of the file.
  std::vector<ContainerStream> Streams() const;
};

}  // namespace norvlumo
