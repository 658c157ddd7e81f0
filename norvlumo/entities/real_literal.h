// The numbers that an axis system or a direction is made of. Each is a literal of its own in the main stream.
#pragma once

#include <string_view>

#include "norvlumo/format/release.h"
#include "norvlumo/part/feature_record.h"

namespace norvlumo {

// The first literal of a kind gives its name to the type.
constexpr FeatureType RealType(std::string_view name) {
  return {name,
          kLiteralCatalog,
          {{kR10,
            "2E00000011038086F01C00006EF135DAEBC0000B71B7070000"
            "0005000903000000000C000000000000000000000400000000"},
           {kR23,
            "3B00000011038086F01C00006EF135DAEBC0000B71"
            "B7140000001200021011EAD4E400000F70452BC6F7"
            "00000021000C000000000000000000000400000000"}}};
}

// The head of the value, and the value.
inline void SetReal(FeatureRecord& literal, std::string_view head, double value) {
  literal.entry.object.literal->hex = head;
  literal.entry.object.literal->real = value;
}

}  // namespace norvlumo
