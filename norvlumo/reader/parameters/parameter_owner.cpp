/*
 * Bundles a part document's release, blocks and links as borrowed pointers; isProduct, proxyBlock
 * and partNumber keep their defaults.
 */
#include "norvlumo/reader/parameters/parameter_owner.h"

#include "norvlumo/reader/loader/document_contents.h"

ParameterOwner norvlumo::ParameterOwnerOfPart(const DocumentContents& part) {
  return {.release = part.GetRecord().release,
          .block = part.GetPartBlock(),
          .productBlock = part.GetContainers().Get(ContainerSlot::kProduct),
          .links = part.GetDocProp()};
}
