/*
 * Fills in the frame of one row for a given part, with the number looked up for the part's content
 * and property sets only where the row names some.
 */
#include "norvlumo/containers/part_frames.h"

namespace norvlumo {

ContainerFrame PartFrame::Of(const CCatiaV5File& part) const {
  const Release release = part.release;
  ContainerFrame frame{.container = container,
                       .identifier = part.identity.Of(container),
                       .number = PartStreamNumbers(part.content).*number,
                       .release = release};
  if (propertySets != nullptr) frame.propertySets = propertySets->Bytes(release);
  return frame;
}

}  // namespace norvlumo
