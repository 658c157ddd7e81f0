// The instances inside an existing product. Hosts count them from 1, each before its children.
#include "norvlumo/api/codes.h"
#include "norvlumo/platform/host_memory.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/session/display_ranges.h"

using norvlumo::GraphicStyle;
using norvlumo::IsColor;
using norvlumo::IsLineThickness;
using norvlumo::IsLineType;
using norvlumo::IsTransparency;

namespace {

// A null component counts as one without instances, so the setters can pass on what FindComponent
// returns and need no test of their own.
int CountSubComponents(const norvlumo::Component* component) {
  return component == nullptr ? 0 : component->layout.subComponents;
}

// Null when there is no such sub-component.
norvlumo::SubComponent* ChangeOf(norvlumo::Component* component, int id) {
  // Ids start at 1 and changes at 0: with three sub-components, id 3 gives changes[2], while 0 and
  // 4 give null. A null component has a count of 0, so every id fails before the pointer is
  // followed.
  return id < 1 || id > CountSubComponents(component) ? nullptr : &component->changes[id - 1];
}

// What is out of range takes the value away, and that of the sub-component's own product with it.
template <typename Value>
int Set(norvlumo::SubComponent* change, std::optional<Value> GraphicStyle::*value,
        norvlumo::GraphicFlag field, const Value& given, bool isInRange) {
  if (change == nullptr) return -1;
  // A value out of range is no failure of the call: it empties the optional, and the result is
  // still 0. Only a missing sub-component gives -1.
  change->look.style.*value = isInRange ? std::optional(given) : std::nullopt;
  if (!isInRange) change->look.deniedFields |= field;
  return 0;
}

}  // namespace

int CCatV5Product::GetSubCompData(ComponentId id, int& count, char**& names, int*& levels, int*& ids) {
  namespace platform = norvlumo::platform;
  // The count is cleared before anything can fail. The three arrays are left untouched on failure,
  // so a host must go by the result or the count.
  count = 0;
  const norvlumo::Component* component = FindComponent(id);
  if (CountSubComponents(component) == 0) return codes::kNoSubComponent;

  const auto& instances = component->file->instances;
  using Memory = std::unique_ptr<void, decltype(&platform::ReleaseHostMemory)>;
  std::vector<Memory> memory;
  // Room for one name per instance and the three arrays, 5 entries for 2 instances. Without it,
  // emplace_back could throw while growing and lose the block that was just allocated.
  memory.reserve(instances.size() + 3);
  const auto keep = [&]<typename T>(T* allocated) {
    memory.emplace_back(allocated, platform::ReleaseHostMemory);
    return allocated;
  };
  const auto array = [&](std::size_t size) {
    // The extra element keeps the request above zero bytes when there are no instances.
    return keep(platform::AllocateHostMemory((instances.size() + 1) * size));
  };
  auto* const newNames = static_cast<char**>(array(sizeof(char*)));
  auto* const newLevels = static_cast<int*>(array(sizeof(int)));
  auto* const newIds = static_cast<int*>(array(sizeof(int)));
  for (std::size_t i = 0; i < instances.size(); ++i) {
    // If a later allocation throws, the destructor of memory releases the arrays and all names
    // copied so far.
    newNames[i] = keep(platform::CopyTextToHost(instances[i].name));
    newLevels[i] = instances[i].level;
    newIds[i] = static_cast<int>(i) + 1;
  }

  // Nothing below can throw, so ownership passes to the host only when the whole result exists.
  // Each name is a block of its own, beside the three arrays.
  for (Memory& handedOver : memory) static_cast<void>(handedOver.release());
  count = static_cast<int>(instances.size());
  names = newNames;
  levels = newLevels;
  ids = newIds;
  return 0;
}

int CCatV5Product::SetSubCompColor(ComponentId id, int subComponent, const KvWColor& color) {
  return Set(ChangeOf(FindComponent(id), subComponent), &GraphicStyle::color, norvlumo::kWithColor, color,
             IsColor(color));
}

int CCatV5Product::SetSubCompTransparency(ComponentId id, int subComponent, const int& transparency) {
  // Stored is the opposite measure: a transparency of 0 becomes kOpaque. The range test is on the
  // given value, not on the difference.
  return Set(ChangeOf(FindComponent(id), subComponent), &GraphicStyle::opacity, norvlumo::kWithOpacity,
             norvlumo::kOpaque - transparency, IsTransparency(transparency));
}

int CCatV5Product::SetSubCompLineType(ComponentId id, int subComponent, const int& lineType) {
  return Set(ChangeOf(FindComponent(id), subComponent), &GraphicStyle::lineType, norvlumo::kWithLineType,
             lineType, IsLineType(lineType));
}

int CCatV5Product::SetSubCompLineThickness(ComponentId id, int subComponent, const int& thickness) {
  return Set(ChangeOf(FindComponent(id), subComponent), &GraphicStyle::lineThickness,
             norvlumo::kWithLineThickness, thickness, IsLineThickness(thickness));
}

int CCatV5Product::SetSubCompVisibility(ComponentId id, int subComponent, KvWVisibility visibility) {
  norvlumo::SubComponent* change = ChangeOf(FindComponent(id), subComponent);
  if (change == nullptr) return -1;
  // Any value other than KvW_SHOW hides the sub-component.
  change->look.isShown = visibility == KvW_SHOW;
  return 0;
}

int CCatV5Product::SetSubCompTransformationMatrix(ComponentId id, int subComponent,
                                                  const KvWTransform* matrix) {
  norvlumo::Component* component = FindComponent(id);
  if (CountSubComponents(component) == 0) return -1;
  norvlumo::SubComponent* change = matrix == nullptr ? nullptr : ChangeOf(component, subComponent);
  if (change == nullptr) return codes::kNoSubComponent;
  // Tested before the origins are made, so a rejected matrix changes nothing in the component.
  if (!norvlumo::IsPlacement(*matrix)) return -1;
  if (!component->HasPlacedSubComponents()) {
    // Gathered apart and moved in when complete, so a throw midway leaves component->origins as it
    // was. Here place counts from 0, unlike subComponent.
    std::vector<norvlumo::InstanceOrigin> origins;
    for (int place = 0; place < CountSubComponents(component); ++place) {
      origins.push_back(existingFiles.FindOrigin(*component->file, place));
    }
    component->origins = std::move(origins);
  }
  change->position = *matrix;
  return 0;
}
