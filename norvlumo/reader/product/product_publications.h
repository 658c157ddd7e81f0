// What products publish: geometry of their components, under names by which constraints and annotations hold
// on to it, too.
#pragma once

#include <string>

#include "norvlumo/reader/product/assembly/assembly_node.h"

namespace norvlumo::assembly {

// Where a public name leads, before a part is opened for it: to a connector of the node's product, or to what
// the part that the node is publishes by a name.
struct PublishedPlace {
  const CKvProdAsm* node = nullptr;  // null for a name that leads nowhere
  const Object* connector = nullptr;
  std::string name = {};  // without a connector

  // Null where the product itself is published, too.
  const CKvProdAsm* Component() const {
    return connector == nullptr ? node
                                : node->FindNodeByObjectId(Object::GetSignedId(Object::GetFather(connector)));
  }
};

// What the connectors' family of a connection holds on to: a connector of the node's product, or a public
// name. That is one that the product publishes, or instance names, each before a "!", and what the part or
// product there publishes: "Door!Handle!Grip".
PublishedPlace FindHeldPlace(const Object* family, const CKvProdAsm& product);
// The connector that names the geometry; null without one. The component's document may be opened for it.
const Object* FindNamingConnector(const PublishedPlace& place);

}  // namespace norvlumo::assembly
