// CCatDocProperty, the stream "CATDocumentProperty": the documents that a document refers to. The first is
// the document itself, then come the catalogs of the features that it holds, then the components of a
// product. Records refer to a link by its place, counted from 0.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/containers/container_object.h"

class CCatiaV5File;

namespace norvlumo {

// The catalogs whose links the records of a product name.
namespace catalogs {
inline constexpr std::string_view kLiterals = "Literals.feat";
inline constexpr std::string_view kProductModel = "ProductModel.feat";
inline constexpr std::string_view kCameras = "CATCamCatalog.feat";
inline constexpr std::string_view kMaterialExtensions = "MaterialExt.feat";
inline constexpr std::string_view kSections = "CATSiMuStUpDocument.feat";
inline constexpr std::string_view kScenes = "CATObjectSceneStUp.feat";
inline constexpr std::string_view kNewScenes = "CATNewScenesStUp.CATfct";
inline constexpr std::string_view kObjectSpecs = "ObjectSpecsModeler.feat";
inline constexpr std::string_view kDrafting = "DraftCatalog.feat";
inline constexpr std::string_view kSketch = "WF2D.feat";
inline constexpr std::string_view kWireframe = "WF3D.feat";
}  // namespace catalogs

// The numbers of a product's links to one catalog; 0 where it has none.
struct CatalogLinks {
  int byName = 0;
  int byIdentifier = 0;
  int lastByIdentifier = 0;  // materials bring a link of their own to the literals
};

}  // namespace norvlumo

class CCatDocProperty : public CContainerObject {
public:
  CCatDocProperty() = default;
  explicit CCatDocProperty(std::string_view fileName) : fileName_(fileName) {}

  // The file of a component, each time that one is added. The identifier has 32 hex digits, all F for a file
  // without one. Gives the number of different files.
  int AddLink(std::string_view fileName, std::string_view identifier);
  // Null for a file that was never added.
  const std::string* FindLinkIdentifier(std::string_view fileName) const;
  int LinkCount() const { return static_cast<int>(links_.size()); }

  // They shift with the components and with what the product holds.
  norvlumo::CatalogLinks FindCatalog(const CCatiaV5File& product, std::string_view catalog) const;

  // Appends the stream to the document's file and gives its size.
  std::uint32_t Write(CCatiaV5File& document) const;

private:
  struct Link {
    std::string fileName;
    std::string identifier;
    std::string type;  // the extension
    std::uint32_t uses = 1;
  };

  // The stream of a product, with its components among the catalogs.
  std::uint32_t WriteLinks(CCatiaV5File& product) const;

  std::string fileName_;
  std::vector<Link> links_;
  std::map<std::string, std::size_t, std::less<>> linksByName_;
};
