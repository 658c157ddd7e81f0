// What the queries for an object's colour, transparency, layer and lines share: finding a record among its
// properties, and finding the bodies that it inherits from.
#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_walk.h"

namespace spec_graphics {

using Block = CKvSpecBlock;
using Object = CKvSpecObject;
using Property = CKvSpecProperty;
using Names = std::initializer_list<std::string_view>;

// The first property of one of these names that passes the test. A property without a name ends the search.
template <typename Test>
const Property* FindRecord(const Object* object, Names names, Test passes) {
  for (const Property& property : Object::GetNamedProperties(object)) {
    const std::string_view name = Property::GetName(&property);
    if (std::ranges::count(names, name) > 0 && passes(&property)) return &property;
  }
  return nullptr;
}

inline const Property* FindRecord(const Object* object, Names names) {
  return FindRecord(object, names, [](const Property*) { return true; });
}

inline bool HasNamelessProperty(const Object* object) {
  return Object::GetNamedProperties(object).size() < Object::GetProperties(object).size();
}

inline bool IsOpenBody(const Object* object) { return Object::IsOfType(object, spec_type::kOpenBody); }
inline bool IsTool(const Object* object) { return Object::IsBody(object) || IsOpenBody(object); }

// Some rules know a type by its index alone, in whatever catalog.
inline bool HasIndexOf(const Object* object, const SpecType& type) {
  return Object::GetTypeIndex(object) == type.index;
}
inline bool HasBodyIndex(const Object* object) {
  return HasIndexOf(object, spec_type::kMechanicalTool) || HasIndexOf(object, spec_type::kHybridBody);
}

inline bool IsInDrawing(const Object* object) {
  const Block* block = Object::GetBlock(object);
  return block != nullptr && block->IsDrawing();
}

inline const Block* PartBlockOf(const Object* object) {
  return Block::GetPartBlock(Object::GetBlock(object));
}

// The body or set of the part container that holds this one or uses it up; null when there is none.
inline const Object* EnclosingTool(const Object* tool) {
  const Block* part = PartBlockOf(tool);
  const std::int32_t id = Block::GetEnclosingToolId(part, Object::GetSignedId(tool));
  return id == -1 ? nullptr : Block::FindObject(part, static_cast<std::uint32_t>(id));
}

// A body that was used up looks like the one that shows its result.
inline const Object* ShowingBody(const Object* body) {
  if (Object::IsVisuOn(body) != 0) return body;
  const Block* block = Object::GetBlock(body);
  const std::int32_t id = Block::FindVisibleTool(block, Object::GetSignedId(body));
  return id == -1 ? body : Block::FindFeature(block, static_cast<std::uint32_t>(id));
}

}  // namespace spec_graphics
