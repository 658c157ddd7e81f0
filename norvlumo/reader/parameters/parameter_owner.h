// What parameters and design tables need of the part or product that they belong to. All pointers are
// borrowed from the document, and may be null.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "norvlumo/format/release.h"

class CKvDocProp;
class CKvSpecBlock;
class CKvSpecObject;
class DocumentContents;

struct ParameterOwner {
  bool isProduct = false;
  norvlumo::Release release{};
  const CKvSpecBlock* block = nullptr;         // of a part's features, or of a product's structure
  const CKvSpecBlock* productBlock = nullptr;  // of a part: its "CATProdCont"
  const CKvSpecBlock* proxyBlock = nullptr;    // of a product: its proxy parameters
  CKvDocProp* links = nullptr;
  std::string partNumber = {};  // of a product; that of a part is found in its blocks
  // Of a part: the name in the tree of a feature with a result entity, of a body or of a geometrical set.
  // Nothing for any other object.
  std::function<std::optional<std::string>(const CKvSpecObject& feature)> nameFeature = {};
};

namespace norvlumo {

// All but the naming of features.
ParameterOwner ParameterOwnerOfPart(const DocumentContents& part);

}  // namespace norvlumo
