/*
 * Builds the frame of an optional product container from its fixed row and the product's identity,
 * content and release, adds its streams to the object and hands that to the product.
 */
#include "norvlumo/containers/product_containers.h"

#include <utility>

#include "norvlumo/containers/container_frame.h"
#include "norvlumo/session/document.h"

using namespace norvlumo::releases;

int norvlumo::ProductContainer::Write(CCatiaV5File& product) {
  // Other documents are left untouched, and the result is 0 as after a write.
  if (!product.IsProduct()) return 0;
  const Release release = product.release;
  ContainerFrame frame{.container = frame_.container,
                       .identifier = product.identity.Of(frame_.container),
                       .number = ProductStreamNumbers(product.content, release).*frame_.number,
                       .release = release};
  if (frame_.propertySets != nullptr) frame.propertySets = frame_.propertySets->Bytes(release);
  AddStreams(frame.Streams());
  product.AddContainer(frame_.kind, *this);
  return 0;
}
