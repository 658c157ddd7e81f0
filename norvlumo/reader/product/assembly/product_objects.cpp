/*
 * Turns the raw attributes, lists and byte references of objects into views, small vectors and
 * optionals, with an empty result where the data is absent or too short. The views point into the
 * data they come from, so they hold only as long as it does. ObjectTree follows a list attribute
 * from object to object and visits each object once, even if the lists form a loop.
 */
#include "norvlumo/reader/product/assembly/product_objects.h"

#include <algorithm>
#include <unordered_set>

#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/spec/spec_details.h"

namespace norvlumo::assembly {

std::string_view NameOf(const Object* object) {
  const char* name = Object::GetName(object);
  return name == nullptr ? "" : name;
}

const char* LinkTextOf(const Object* object, const char* name) {
  const auto* details = DetailsOf(Object::FindAttribute(object, name));
  return details == nullptr ? nullptr : details->text;
}

std::span<const double> RealsOf(const Object* object, const char* name) {
  const auto* reals = SpecValueAs<const CKvSpecValDouble>(Object::FindValue(object, name));
  if (reals == nullptr) return {};
  return {reals->Elements().begin(), reals->Elements().end()};
}

std::vector<std::int32_t> IntegersOf(const Object* object, const char* name) {
  const CKvSpecVal* value = Object::FindValue(object, name);
  std::vector<std::int32_t> integers;
  for (std::int32_t i = 0; i < CKvSpecVal::CountOfKind(value, SpecValueKind::kInt); ++i) {
    integers.push_back(CKvSpecVal::GetInt(value, i));
  }
  return integers;
}

std::optional<double> FirstRealOf(const Object* object, const char* name) {
  const auto reals = RealsOf(object, name);
  return reals.empty() ? std::nullopt : std::optional(reals[0]);
}

// Surplus reals are ignored; too few give no placement rather than a partly filled one.
std::optional<KvPlacement> PlacementOf(std::span<const double> reals) {
  KvPlacement placement;
  if (reals.size() < placement.size()) return std::nullopt;
  std::copy_n(reals.begin(), placement.size(), placement.begin());
  return placement;
}

std::span<const std::uint8_t> BytesOf(const CKvRawData* reference) {
  return CKvByteBuffer::GetBytes(CKvRawData::GetBuffer(reference));
}

std::optional<KvIdentifier> ContainerOf(std::span<const std::uint8_t> reference) {
  constexpr std::size_t kOffset = 2;
  KvIdentifier identifier;
  // The identifier lies behind two bytes, so the reference must be at least 2 bytes longer than
  // it.
  if (reference.size() < kOffset + identifier.size()) return std::nullopt;
  std::copy_n(reference.begin() + kOffset, identifier.size(), identifier.begin());
  return identifier;
}

Objects FeaturesOfType(const CKvSpecBlock* block, const SpecType& type) {
  Objects features;
  for (std::int32_t i = 0; i < CKvSpecBlock::GetFeatureCount(block); ++i) {
    const Object* feature = CKvSpecBlock::GetFeature(block, i);
    if (Object::IsOfType(feature, type)) features.push_back(feature);
  }
  return features;
}

Objects ListedOnce(const Object* owner, const char* name) {
  Objects objects;
  // Null and the owner count as seen from the start, so neither gets into the result.
  std::unordered_set<const Object*> seen{nullptr, owner};
  for (const Object* object : Listed(owner, name)) {
    if (seen.insert(object).second) objects.push_back(object);
  }
  return objects;
}

// Walks depth first with a stack of its own. Children go on in reverse so that the first comes off
// next: if the root lists A and B, and A lists C, All gives root, A, C, B.
ObjectTree::ObjectTree(const Object* root, const char* listName, const Test& follows) {
  if (root == nullptr) return;
  children_.try_emplace(root);
  for (Objects open{root}; !open.empty();) {
    const Object* object = all_.emplace_back(open.back());
    open.pop_back();
    // An object that fails the test stays in All, but its list is not opened. The root is not
    // tested.
    if (object != root && follows && !follows(object)) continue;
    Objects& children = children_[object];
    for (const Object* child : Listed(object, listName)) {
      // try_emplace also marks the child as met, so it belongs to the first parent that lists it,
      // and a loop ends.
      if (child != nullptr && children_.try_emplace(child).second) children.push_back(child);
    }
    open.insert(open.end(), children.rbegin(), children.rend());
  }
}

std::span<const Object* const> ObjectTree::ChildrenOf(const Object* object) const {
  const auto found = children_.find(object);
  if (found == children_.end()) return {};
  return found->second;
}

std::optional<std::int32_t> DecodeCellTag(std::string_view codedName) {
  constexpr std::size_t kShortest = 11;  // five bytes and the mark that ends the name
  if (codedName.size() < kShortest) return std::nullopt;
  std::uint32_t tag = 0;
  // Each letter from A to P holds four bits, and each pair one byte. BCAAAAAA gives 1 << 4 plus 2
  // << 0, which is 18; i ^ 1 swaps the halves of each pair.
  for (std::size_t i = 0; i < 8; ++i) {
    const char letter = codedName[2 + i];
    if (letter < 'A' || letter > 'P') return std::nullopt;
    // Low bytes come first, and high halves.
    tag |= static_cast<std::uint32_t>(letter - 'A') << 4 * (i ^ 1);
  }
  return static_cast<std::int32_t>(tag);
}

std::optional<std::string_view> GeometryNameIn(const char* linkText) {
  constexpr std::string_view kMark = "Geometry:";
  const std::string_view text = TextOrEmpty(linkText);
  const std::size_t mark = text.find(kMark);
  // A mark at the very end gives an empty name, not nullopt.
  return mark == std::string_view::npos ? std::nullopt : std::optional(text.substr(mark + kMark.size()));
}

}  // namespace norvlumo::assembly
