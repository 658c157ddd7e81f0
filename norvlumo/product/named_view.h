// Turns a host's camera into one of the product's views.
#pragma once

#include "norvlumo/api/values/views.h"

class CCatV5Product;

class CProductNamedView {
public:
  explicit CProductNamedView(CCatV5Product& product) : product_(product) {}
  int Create(const KvWProductNamedView& view);

private:
  CCatV5Product& product_;
};
