// User attributes of product instances, such as those of a product data management system.
#pragma once

#include "norvlumo/api/export.h"

class CKvWCATProduct;

namespace NORVLUMOExtension {

template <typename Value>
struct SPECAttributeList {
  int count = 0;
  const Value* values = nullptr;
};

// The host's own: the library copies what it keeps.
struct SPECAttributeType {
  const char* name = nullptr;  // begins with _VKL_PDM_
  int type = 0;                // which of the values holds
  int level = 0;               // which of the component's objects carries the attribute; 0 for the product
  union {
    int integer = 0;                              // type 0
    double real;                                  // 1
    const char* text;                             // 2
    const SPECAttributeList<int>* integers;       // 10
    const SPECAttributeList<double>* reals;       // 11
    const SPECAttributeList<const char*>* texts;  // 12
  };
};

// Attaches an attribute to a component, or to the product itself when the id is 0. Without a product, the
// session's work document takes it.
//
// 0; -6204 when the work document is no product, -11000 for a component or level that does not fit, -11001
// for a name that is missing, lacks the prefix or is taken, another type, and a number that is not finite,
// -5603 when anything fails.
NORVLUMO_API int AddInstanceSpecAttribute(int component, const SPECAttributeType* attribute,
                                          CKvWCATProduct* product = nullptr);

}  // namespace NORVLUMOExtension
