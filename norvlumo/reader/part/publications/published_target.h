// Where a publication leads. An entry of "_PubConnectors" points at a connector, and that names a feature or
// a cell of a part, in a text or in a binary record:
//
//   entry -"_Pointage"-> connector  "_TechnoLinkAttr" = "...Geometry:<name in letter pairs>"
//                                   "_ShapeConnector" = reference record, perhaps with a name
//   entry  "_PointageTechno" = "...CATPrtCont|<id of a parameter>!..."
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/reader/core/spec/spec_object.h"
#include "norvlumo/reader/part/publications/publication.h"

class CKvEntity;
class CKvPartInside;

namespace norvlumo {

struct PublishedTarget {
  enum class Kind { kCells, kFeature, kBody, kParameter, kNone };

  CKvPublication::Status status = CKvPublication::kUnresolved;
  Kind kind = Kind::kNone;
  CKvPublication::ElementType type = CKvPublication::kUnclassified;
  CKvPartInside* part = nullptr;
  std::int32_t featureId = -1;
  std::string name = {};  // of the cells
  std::int32_t componentId = 0;
};

// Of an entry of the part's own list.
PublishedTarget ResolveInPart(const CKvSpecObject& entry, CKvPartInside& part);
// Of any connector that names something in the part.
PublishedTarget ResolveConnector(const CKvSpecObject* connector, CKvPartInside& part);
// They stay the part's. One that has no entity is null.
std::vector<CKvEntity*> FindElements(const PublishedTarget& target);
// The connector of an entry: the one that it lists or, from a root, the one at the end of its path through
// "_Component" lists. Null without one, and for a path of fewer indexes.
const CKvSpecObject* FindConnector(const CKvSpecObject& entry, const CKvSpecObject* root,
                                   std::size_t fewestIndexes);

// Over the "_PubConnectors" of a product object; null when it publishes nothing. The manager and each of its
// publications keep a copy of the function, and what that owns.
using PublicationResolver = std::function<PublishedTarget(const CKvSpecObject& entry)>;
std::unique_ptr<CKvPublicationManager> NewPublicationManager(const CKvSpecObject* product,
                                                             PublicationResolver resolve);

}  // namespace norvlumo
