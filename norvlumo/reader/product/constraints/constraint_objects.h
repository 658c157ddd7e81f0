// A constraint is a feature of "CATMechProdCont" and a connection of the product container:
//   connection -"_ShapeConnector"-> feature
//   connection -"_ToConnectorsFamily"-> family -"_ToConnectors"-> connector, whose father is a component
#pragma once

#include <memory>

#include "norvlumo/reader/product/assembly/assembly_node.h"

namespace norvlumo::assembly {

// The connection may be null, and so may the family.
std::unique_ptr<CKvConstraint> MakeConstraint(const Object& feature, const Object* connection,
                                              const CKvProdAsm& root);
std::unique_ptr<CKvConstraintElement> MakeConstraintElement(const Object* family, const CKvProdAsm& root);

inline const CKvProdAsm* NodeOfConnector(const Object* connector, const CKvProdAsm& root) {
  return root.FindNodeByObjectId(Object::GetSignedId(Object::GetFather(connector)));
}

}  // namespace norvlumo::assembly
