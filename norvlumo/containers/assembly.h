// How a step writes a container: it lets the container compose its streams, takes it out of the document's
// registry, where the container has entered itself, and appends the streams to the file.
#pragma once

#include <utility>

#include "norvlumo/containers/container_object.h"
#include "norvlumo/session/document_registries.h"
#include "norvlumo/session/output_file.h"

namespace norvlumo {

// The number of bytes; -1, and nothing written, when no container of that kind is registered.
int WriteRegistered(OutputFile& output, DocumentRegistries::ContainerMap& registry, int kind);

// For the containers that register with the others of a document's content. Most follow their data in the
// file; one that composes its data takes what it needs from the arguments:
//   WriteContainer<CStdCont>(part, layers, filters);
template <typename Container, typename Document, typename... Arguments>
int WriteContainer(Document& document, Arguments&&... arguments) {
  Container container(std::forward<Arguments>(arguments)...);
  container.Write(document);
  return WriteRegistered(document.output, document.containers, Container::kKind);
}

}  // namespace norvlumo
