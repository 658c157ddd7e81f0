// The links of a document that its material records name: to the catalogs that define their types, to images,
// and to the material document.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "norvlumo/containers/document_locator.h"
#include "norvlumo/records/catalogs.h"
#include "norvlumo/session/document.h"

namespace norvlumo {

class MaterialLinks {
public:
  // A part links the catalogs with its first material. The others have ten fixed links to them, a product
  // from that number on.
  static MaterialLinks OfPart(CCatiaV5File& part);
  static MaterialLinks OfProduct(CCatiaV5File& product, int first);
  static MaterialLinks OfLibrary(CCatiaV5File& library);

  std::array<int, 4> managed;  // those that the catalog manager lists
  int objectSpecs, material, extension, analysis, drafting, unloadable, literals;

  // Each is linked when it is asked for first. Throws FormatLimitError for a path that no link can hold.
  int Image(std::string_view path) { return File(HyperlinkLocator(path)); }
  int File(const DocumentLocator& file);
  int ShaderCatalog();

private:
  MaterialLinks(DocumentLinks& added, bool isOfPart, int unloadableLink);
  std::string Text(const DocumentLocator& locator, std::uint32_t uses, LinkType type) const;

  DocumentLinks* added_;
  bool isOfPart_;
  int shift_ = 0;  // from the numbers that the added links give to those of the document
};

// The document's material document, as links name it.
inline DocumentLocator LinkedMaterialLocator(const CCatiaV5File& document) {
  return {document.linkedMaterialPath, document.linkedMaterialIdentifier, "CATMaterial"};
}

}  // namespace norvlumo
