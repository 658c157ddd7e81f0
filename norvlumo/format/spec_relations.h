// How the objects of a spec stream belong together. Bits tell which relations an object has, and what they
// stand for follows in the order of this list.
#pragma once

#include <cstdint>

#include "norvlumo/format/spec_versions.h"

namespace norvlumo {

enum SpecRelations : std::uint32_t {
  kNoRelations = 0,
  kWithPrototype = 1,       // a link
  kWithInstanceNumber = 2,  // tells it from others of its name
  kWithInheritedList = 8,   // a text and a number; before V5R18 only beside a prototype
  kWithOwner = 4,           // a link
  kWithRoot = 16,           // a link; before V5R18 all objects have it, without this bit
};

// Stands before the number of what the stream has told before.
inline constexpr std::uint8_t kNumberFollows = 0xFD;

// Before V5R18 a byte has the relations in so many lower bits, and above them the number of the object's
// type. A larger number follows the byte.
constexpr int RelationBits(SpecVersion version = kSpecR10) { return version < kSpecR7Late ? 3 : 4; }

// From V5R18 on a byte holds the relations above two bits that tell how the object's type is given, in front
// of them. Named objects have no type.
enum SpecTypeForm : std::uint32_t { kTypeByLink, kTypeByName, kTypeByNumber };
constexpr std::uint32_t RelationsByte(std::uint32_t relations, std::uint32_t typeForm = 0) {
  return 4 * relations + typeForm;
}
constexpr std::uint32_t RelationsOf(std::uint32_t byte) { return byte / 4; }
constexpr std::uint32_t TypeFormOf(std::uint32_t byte) { return byte % 4; }

// From V5R21 on, unless the type is given by its name, the byte is larger by this, and a second one tells
// what stands in the type's place: a prototype or the type.
inline constexpr std::uint32_t kListedTypes = 2;
inline constexpr std::uint8_t kPrototypeFollows = 0, kTypeFollows = 1;

}  // namespace norvlumo
