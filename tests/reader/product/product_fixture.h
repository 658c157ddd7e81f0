// Folders of made products, and their trees as texts.
#pragma once

#include <gmock/gmock.h>

#include "norvlumo/reader.h"
#include "tests/support/made_product.h"

namespace norvlumo::testing {

inline constexpr LoadOptionsStruct kAllOfProducts{
    .loadAnnotations = 1, .loadMaterials = 1, .loadConnections = 1, .loadScenes = 1, .loadConstraints = 1};

inline std::unique_ptr<CKvProduct> Open(const std::string& path) {
  return OpenProductFile(path.c_str(), kAllOfProducts);
}

// The children: name, kind, '?' for a missing file, '!' for one that is not loaded, and the place if asked.
inline std::string TreeOf(const CKvProduct& product, bool withPlaces = true) {
  std::string text;
  for (std::int32_t i = 0; i < product.GetChildCount(); ++i) {
    const auto child = product.GetChild(i);
    std::int32_t status = 0;
    child->GetDocumentPath(status);
    text += std::string(i > 0 ? " " : "") + (child->GetInstanceName() ? child->GetInstanceName() : "") + ':' +
            std::to_string(child->GetDocumentKind()) + (status != 0 ? "?" : "") +
            (child->IsDocumentLoaded() ? "" : "!");
    if (const double x = child->GetPosition()[9]; withPlaces && x != 0)
      text += '@' + std::to_string(std::lround(x));
    if (child->GetChildCount() > 0) text += '(' + TreeOf(*child, withPlaces) + ')';
  }
  return text;
}

class MadeProducts : public ::testing::Test {
protected:
  MadeProducts() { MadeProduct("part").Save(File("p.CATPart")); }
  std::string File(std::string_view name) const { return scratch_.File(name); }
  std::unique_ptr<CKvProduct> OpenMade() { return Open(top_.Save(File("top.CATProduct"))); }

  ScratchDirectory scratch_;
  MadeProduct top_{"top"};
};

}  // namespace norvlumo::testing
