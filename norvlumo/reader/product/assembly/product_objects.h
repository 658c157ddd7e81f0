// What the readers of a product's objects share: their types, and the ways in which they name each other.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "norvlumo/reader/core/base/lists.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_lookups.h"
#include "norvlumo/reader/product/product_values.h"

namespace spec_type {
inline constexpr SpecType kAsmDiscipline{norvlumo::catalogs::kProductModel, 4};
inline constexpr SpecType kAsmGeometry{norvlumo::catalogs::kProductModel, 5};
inline constexpr SpecType kBagOfRepresentations{norvlumo::catalogs::kProductModel, 18};
inline constexpr SpecType kRepresentationBag{norvlumo::catalogs::kProductModel, 22};
inline constexpr SpecType kProductLink{norvlumo::catalogs::kProductModel, 28};
inline constexpr SpecType kSectionPlane{norvlumo::catalogs::kSections, 13};
inline constexpr SpecType kSectionResult{norvlumo::catalogs::kSections, 14};
inline constexpr SpecType kWeld{norvlumo::catalogs::kWelds, 2};
inline constexpr SpecType kWorkScene{norvlumo::catalogs::kScenes, 1};
inline constexpr SpecType kNewScene{norvlumo::catalogs::kNewScenes, 2};
inline constexpr SpecType kConstraintSet{norvlumo::catalogs::kAssemblyConstraints, 21};
inline constexpr SpecType kFixTogether{norvlumo::catalogs::kAssemblyConstraints, 22};
inline constexpr SpecType kManikin{norvlumo::catalogs::kManikins, 2};
inline constexpr SpecType kManikinSegment{norvlumo::catalogs::kManikins, 7};
inline constexpr SpecType kManikinSegmentNode{norvlumo::catalogs::kManikins, 14};
}  // namespace spec_type

namespace norvlumo::assembly {

using namespace spec_lookups;

using Object = CKvSpecObject;
using Objects = std::vector<const Object*>;

template <typename List>
const Object* ObjectAt(const List& list, std::int64_t index) {
  const auto* element = ElementAt(list, index);
  return element == nullptr ? nullptr : *element;
}

inline const Object* ObjectWithId(const CKvSpecBlock* block, std::int32_t id) {
  return id < 1 ? nullptr : CKvSpecBlock::FindObject(block, static_cast<std::uint32_t>(id));
}
// Empty without one.
std::string_view NameOf(const Object* object);
// The text that some attributes hold in place of a value; null without one.
const char* LinkTextOf(const Object* object, const char* name);
std::span<const double> RealsOf(const Object* object, const char* name);
std::vector<std::int32_t> IntegersOf(const Object* object, const char* name);
std::optional<double> FirstRealOf(const Object* object, const char* name);
// Nothing for fewer than 12 reals.
std::optional<KvPlacement> PlacementOf(std::span<const double> reals);

std::span<const std::uint8_t> BytesOf(const CKvRawData* reference);
// The container that the bytes of a reference lead into.
std::optional<KvIdentifier> ContainerOf(std::span<const std::uint8_t> reference);

Objects FeaturesOfType(const CKvSpecBlock* block, const SpecType& type);

// The objects that an attribute lists, each once, and never the owner.
Objects ListedOnce(const Object* owner, const char* name);

// The objects below a root, by one list of each. A damaged document may list an object twice, or within
// itself: it stands where it is met first, so that this is a tree whatever the lists say.
class ObjectTree {
public:
  using Test = std::function<bool(const Object*)>;

  // Only the lists of objects that pass the test are followed, and the root's.
  ObjectTree(const Object* root, const char* listName, const Test& follows = nullptr);

  // Depth first, the root before all.
  const Objects& All() const { return all_; }
  std::span<const Object* const> ChildrenOf(const Object* object) const;

private:
  Objects all_;
  std::unordered_map<const Object*, Objects> children_;
};

// A connector names a cell as letters, "A" to "P" for each half of a byte: one byte, the tag in four, and
// more. Nothing for a name that is too short or has other letters.
std::optional<std::int32_t> DecodeCellTag(std::string_view codedName);
// What follows "Geometry:" in the text of a link.
std::optional<std::string_view> GeometryNameIn(const char* linkText);

}  // namespace norvlumo::assembly
