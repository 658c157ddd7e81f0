// What products publish: geometry of their components, under names by which constraints hold on to it, too.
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

// By instance names, each before a "!", and what the part or product there publishes: "Door!Handle!Grip".
PublishedPlace FindPublishedPlace(const CKvProdAsm& product, const std::string& publicName);
// The connector that names the geometry; null without one. The component's document may be opened for it.
const Object* FindNamingConnector(const PublishedPlace& place);

}  // namespace norvlumo::assembly
