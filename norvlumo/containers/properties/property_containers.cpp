/*
 * Writes the two storage properties of a document, one for the document itself and one for the
 * application. Each Write composes its stream from the kind, the names and the release, adds it to
 * its own container and registers that container with the document.
 */
#include "norvlumo/containers/properties/property_containers.h"

#include <algorithm>

#include "norvlumo/containers/properties/storage_property.h"
#include "norvlumo/containers/storage_tree.h"
#include "norvlumo/records/container_classes.h"
#include "norvlumo/session/document.h"

using namespace norvlumo::releases;

namespace {

// A file name of at most 255 bytes in whole characters, which keeps its extension.
std::string ShortFileName(std::string_view path) {
  constexpr std::size_t kLongest = 255;
  const norvlumo::PathParts parts = CCatiaV5File::SplitPath(path);
  // Cutting the extension first keeps the subtraction below from going under zero. An extension of
  // 8 bytes leaves 247 for the name.
  const std::string extension = parts.extension.substr(0, kLongest);
  std::size_t length = std::min(parts.name.size(), kLongest - extension.size());
  // In UTF-8 a byte of the form 10xxxxxx continues a character. If the first byte cut off is one,
  // the cut lies inside a character and moves back: E2 82 | AC goes back to before E2. A name that
  // fits whole is left alone.
  const auto splitsCharacter = [&] {
    return length < parts.name.size() && (static_cast<unsigned char>(parts.name[length]) & 0xC0) == 0x80;
  };
  while (length > 0 && splitsCharacter()) --length;
  return parts.name.substr(0, length) + extension;
}

}  // namespace

int CCatStorageProperty1::Write(CCatiaV5File& document) {
  // Whatever is neither part nor product is written as a material document. The type serves as the
  // name too.
  const std::string_view type = document.IsPart()      ? "CATPart"
                                : document.IsProduct() ? "CATProduct"
                                                       : "CATMaterial";
  AddStream(std::string(norvlumo::kStorageProperty),
            norvlumo::Compose({.kind = norvlumo::Stored::kDocument,
                               .type = type,
                               .name = type,
                               .identifier = document.identity.Of(document.OutermostContainer()).hex,
                               .release = document.release}));
  document.AddPropertyContainer(norvlumo::kStorageProperty1Container, *this);
  return 0;
}

int CCatStorageProperty2::Write(CCatiaV5File& document) {
  // PropertyWriter::Text throws above 255 bytes, hence the shortened name. From V5R20 on the text
  // is still written, but empty. The property only holds a view, so this string must live until
  // Compose returns.
  const std::string name = document.release < kR20 ? ShortFileName(document.path) : "";
  AddStream(std::string(norvlumo::kStorageProperty),
            norvlumo::Compose({.kind = norvlumo::Stored::kApplication,
                               .type = "CATIA",
                               .name = name,
                               .release = document.release}));
  document.AddPropertyContainer(norvlumo::kStorageProperty2Container, *this);
  return 0;
}
