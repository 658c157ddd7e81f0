// Magnitudes: what knowledge parameters and added properties measure. The host names a magnitude by its code,
// a document by the type of its literal.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "norvlumo/format/type_table.h"

namespace norvlumo {

struct Magnitude {
  std::string_view enumerator;    // the code's name; the key under which writers register the literal type
  std::string_view name;          // as documents spell it, which is also the name of the literal type
  std::uint16_t typeIndex;        // place of the literal type in the catalog of literals
  TypeIdentifier typeIdentifier;  // of the literal type
  // Index and last word are not known. Fillers stand for them, which no known type has, but an unknown one
  // may.
  bool hasFillers = false;
};

// By code, 0 to 418. The magnitudes from 217 on share one enumerator name and the literal type "Magnitude".
inline constexpr int kFirstGeneralMagnitude = 217;
std::span<const Magnitude> Magnitudes();

// One beyond the table is general, and has no name. Everything is empty for a negative code.
Magnitude MagnitudeOfCode(int code);

// What a literal of the type Boolean stores. 0, which nobody has set, is true like 2.
constexpr bool IsTrueLiteral(std::int32_t stored) { return stored != 1; }

}  // namespace norvlumo
