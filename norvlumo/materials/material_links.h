// The links of a document that its material records name: to the catalogs that define their types, to images,
// and to the material document.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "norvlumo/containers/document_locator.h"
#include "norvlumo/session/document.h"

namespace norvlumo {

// The identifiers of these catalogs.
namespace material_catalogs {
inline constexpr std::string_view kObjectSpecs = "AC9606A2000001F53769F5C900000001";
inline constexpr std::string_view kMaterial = "690B9E1600001C2335DD39050004C6F9";
inline constexpr std::string_view kExtension = "80A9235500001388388C53D800072D45";
inline constexpr std::string_view kAnalysis = "80926F310000263D38A3DB44000A0813";
inline constexpr std::string_view kDrafting = "5F9B5476000000DE35EFA7BF00000001";
inline constexpr std::string_view kLiterals = "8086F01C00006EF135DAEBC0000B71B7";
inline constexpr std::string_view kShaders = "722230EF000012B045ACE64300000026";
}  // namespace material_catalogs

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
