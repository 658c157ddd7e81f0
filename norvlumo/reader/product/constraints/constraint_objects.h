// A constraint is a feature of "CATMechProdCont" and a connection of the product container:
//   connection -"_ShapeConnector"-> feature
//   connection -"_ToConnectorsFamily"-> family -"_ToConnectors"-> connector, whose father is a component
//                                       family  "_ToPublicNames" = the name of published geometry
// Components are fixed together as a group. Its connection may have some of them, and its feature others:
//   feature -"bloc_children"-> components, by references like that of a connection, and groups within
#pragma once

#include <memory>

#include "norvlumo/reader/product/assembly/assembly_node.h"

namespace norvlumo::assembly {

// The connection may be null, and so may the family. The members are those of a group, as ids of components.
std::unique_ptr<CKvConstraint> MakeConstraint(const Object& feature, const Object* connection,
                                              std::vector<std::int32_t> members, const CKvProdAsm& root);
std::unique_ptr<CKvConstraintElement> MakeConstraintElement(const Object* family, const CKvProdAsm& root);

inline std::int32_t ComponentIdOf(const Object* connector) {
  return Object::GetSignedId(Object::GetFather(connector));
}
// The connectors of what a connection fixes.
inline std::span<Object* const> FixedBy(const Object* connection) {
  return Listed(Referenced(connection, "_ToConnectorsFamily"), "_ToConnectors");
}

}  // namespace norvlumo::assembly
