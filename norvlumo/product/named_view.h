// Turns a host's camera into an entry of the product's stream of views.
#pragma once

#include "norvlumo/api/values/views.h"

class CCatV5Product;

class CProductNamedView {
public:
  explicit CProductNamedView(CCatV5Product& product) : product_(product) {}
  int Create(const KvWProductNamedView& view);

private:
  void AddCameraEntry(const KvWProductNamedView& view);

  CCatV5Product& product_;
};
