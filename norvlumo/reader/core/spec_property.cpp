/*
 * Gives a property's name, or null for a null property.
 */
#include "norvlumo/reader/core/spec_property.h"

const char* CKvSpecProperty::GetName(const CKvSpecProperty* property) {
  return property == nullptr ? nullptr : property->name_;
}
