// Scenes and sections of products. A builder is made for one call of its host and keeps in the product what
// is written at close.
#pragma once

#include "norvlumo/api/values/views.h"
#include "norvlumo/product/product_document.h"

class CProductScene {
public:
  explicit CProductScene(CCatV5Product& product) : product_(product) {}
  // 0; -6212 for a component that the product does not have, -6264 for a sub-component.
  int Create(const KvWScene& scene);
  // At close, when the numbers of the objects are known.
  void WriteRecords(norvlumo::Scene& scene);

private:
  CCatV5Product& product_;
};

class CProductSectionView {
public:
  explicit CProductSectionView(CCatV5Product& product) : product_(product) {}
  void Create(const KvWSectionPlane& plane);
  // At close, when the numbers of the links are known.
  void WriteRecords(const KvWSectionPlane& plane);

private:
  CCatV5Product& product_;
};
