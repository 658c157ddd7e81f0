// The entries of a scene.
#pragma once

#include <memory>

#include "norvlumo/reader/product/assembly/assembly_node.h"

namespace norvlumo::assembly {

// The first entry of a scene of the root's product.
std::unique_ptr<CKvSceneProduct> MakeSceneProduct(const Object& entry, CKvScene::Mode mode,
                                                  const CKvProdAsm& root);

}  // namespace norvlumo::assembly
