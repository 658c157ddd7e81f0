// As much of a part's file as tells what it says to products: its shapes, its number and other properties.
#pragma once

#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/product/assembly/product_objects.h"

namespace norvlumo::assembly {

class PartStructure final : public DocumentContents {
public:
  explicit PartStructure(const char* path);

  // The product that the part is; null for a file that tells none.
  const Object* Root() const { return root_; }

private:
  CKvSpecBlock block_{record_, this, false};
  const Object* root_ = nullptr;
};

}  // namespace norvlumo::assembly
