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
inline constexpr SpecType kAsmDiscipline{norvlumo::catalogs::kProductModel, "ASMDISCIPLINE"};
inline constexpr SpecType kAsmGeometry{norvlumo::catalogs::kProductModel, "ASMGEOMETRY"};
inline constexpr SpecType kBagOfRepresentations{norvlumo::catalogs::kProductModel, "PRDBAGOFREPS"};
inline constexpr SpecType kRepresentationBag{norvlumo::catalogs::kProductModel, "PRDBAGREP"};
inline constexpr SpecType kProductLink{norvlumo::catalogs::kProductModel, "PRDLINK"};
inline constexpr SpecType kSectionPlane{norvlumo::catalogs::kSections, "SECTIONPLANE"};
inline constexpr SpecType kSectionResult{norvlumo::catalogs::kSections, "SECTION_RESULT"};
inline constexpr SpecType kWeld{norvlumo::catalogs::kWelds, "CATAsdWeld"};
inline constexpr SpecType kWorkScene{norvlumo::catalogs::kScenes, "CATWorkSceneFeat"};
inline constexpr SpecType kNewScene{norvlumo::catalogs::kNewScenes, "CATNewSceneFeat"};
inline constexpr SpecType kConstraintSet{norvlumo::catalogs::kAssemblyConstraints, "ASMCSTSET"};
inline constexpr SpecType kFixTogether{norvlumo::catalogs::kAssemblyConstraints, "AsmBloc"};
inline constexpr SpecType kManikin{norvlumo::catalogs::kManikins, "SWKManikin"};
inline constexpr SpecType kManikinSegment{norvlumo::catalogs::kManikins, "SWKSegment"};
inline constexpr SpecType kManikinSegmentNode{norvlumo::catalogs::kManikins, "SWKSegmentNode"};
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
