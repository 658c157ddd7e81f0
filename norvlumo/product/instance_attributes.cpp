// User attributes of the product and of its components' objects.
#include <algorithm>
#include <span>

#include "norvlumo/api/codes.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/host_arrays.h"
#include "norvlumo/session/host_text.h"
#include "norvlumo/session/session_log.h"

namespace {

using norvlumo::InstanceAttribute;

// Level 0 is the first instance, or the reference of a neutral file; 1 is the instance of such a file, and
// from 6 on come the further instances.
std::optional<int> DepthOf(const norvlumo::Component& component, int level) {
  // Level 6 is depth 1 and needs a component at least one level below the root's children; level 7
  // is depth 2. Levels 2 to 5 name no instance, nor does 1 unless the file is neutral.
  constexpr int kBeforeFurther = 5;
  const bool isNeutral = component.file != nullptr && component.file->IsNeutral();
  if (level == 0) return isNeutral ? InstanceAttribute::kOfReference : 0;
  if (level == 1 && isNeutral) return 0;
  if (level <= kBeforeFurther || level - kBeforeFurther > component.layout.level) return std::nullopt;
  return level - kBeforeFurther;
}

// A missing list counts as one without values.
template <typename Value>
std::span<const Value> ValuesOf(const NORVLUMOExtension::SPECAttributeList<Value>* list) {
  if (list == nullptr) return {};
  return norvlumo::HostItems(list->values, list->count);
}

// Nothing for an unknown type, and for numbers that are not finite.
std::optional<InstanceAttribute> CopySpecAttribute(const NORVLUMOExtension::SPECAttributeType& given) {
  // The numbers that a host gives in type; that of a list is the number of its single value plus
  // 10.
  enum { kInteger = 0, kReal = 1, kText = 2, kIntegers = 10, kReals = 11, kTexts = 12 };
  // The values are copied out of the host's arrays, since the attribute stays with the component
  // after the call has returned.
  const auto copy = [](const auto& values) { return std::vector(values.begin(), values.end()); };
  InstanceAttribute attribute{HostText(given.name), 0};
  switch (given.type) {
    case kInteger:
      attribute.value = given.integer;
      break;
    case kReal:
      if (!norvlumo::AreFinite(given.real)) return std::nullopt;
      attribute.value = given.real;
      break;
    case kText:
      attribute.value = HostText(given.text);
      break;
    case kIntegers:
      attribute.value = copy(ValuesOf(given.integers));
      break;
    case kReals:
      if (!norvlumo::AreFinite(ValuesOf(given.reals))) return std::nullopt;
      attribute.value = copy(ValuesOf(given.reals));
      break;
    case kTexts: {
      auto& texts = attribute.value.emplace<std::vector<std::string>>();
      for (const char* text : ValuesOf(given.texts)) texts.push_back(HostText(text));
      break;
    }
    default:
      return std::nullopt;
  }
  return attribute;
}

}  // namespace

// Each check comes before the component is changed, so a refused attribute leaves the stored ones
// as they were.
int CCatV5Product::AddInstanceSpecAttribute(int id, const NORVLUMOExtension::SPECAttributeType& given) {
  norvlumo::Trace("namespace NORVLUMOExtension::AddInstanceSpecAttribute\n");
  norvlumo::Trace("ComponentId: %d\n", id);
  if (!std::string_view(given.name).starts_with("_VKL_PDM_")) return codes::kBadInstanceAttribute;

  // HasComponent goes first, so that components is not indexed with an unknown id. An unknown
  // component and a level that it lacks give the same code.
  const std::optional<int> depth = HasComponent(id) ? DepthOf(components[id], given.level) : std::nullopt;
  if (!depth) return codes::kNoSuchObject;

  std::optional<InstanceAttribute> attribute = CopySpecAttribute(given);
  if (!attribute) return codes::kBadInstanceAttribute;
  std::vector<InstanceAttribute>& list = components[id].attributes[*depth];
  // A name may occur once for each depth of a component. A second one is refused and does not
  // replace the first, while the same name at another depth is accepted.
  if (std::ranges::count(list, attribute->name, &InstanceAttribute::name) > 0)
    return codes::kBadInstanceAttribute;
  list.push_back(*std::move(attribute));
  return 0;
}
