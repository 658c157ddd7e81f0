#include "norvlumo/containers/part_frames.h"

namespace norvlumo {

ContainerFrame PartFrame::Of(const CCatiaV5File& part) const {
  const Release release = part.release;
  ContainerFrame frame{.container = container,
                       .identifier = part.identity.Of(container),
                       .number = PartStreamNumbers(part.content).*number,
                       .identifierInOnePiece = release >= onePieceFrom};
  if (propertySets != nullptr) frame.propertySets = propertySets->Bytes(release);
  if (release >= olderFormatFrom) frame.format = PropertyWriter::kOlderFormat;
  return frame;
}

}  // namespace norvlumo
