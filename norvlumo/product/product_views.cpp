#include "norvlumo/product/product_views.h"

#include <stdexcept>

// Products cannot be written yet.
int CProductScene::Create(const KvWScene&) { throw std::logic_error("no scenes in " + product_.path); }
void CProductSectionView::Create(const KvWSectionPlane&) {
  throw std::logic_error("no sections in " + product_.path);
}
