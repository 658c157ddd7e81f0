// The product and its components, as the host gives them.
#include "norvlumo/product/product_document.h"

#include <algorithm>

#include "norvlumo/api/codes.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/records/finite_values.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_text.h"
#include "norvlumo/session/session_log.h"
#include "norvlumo/session/session_state.h"

using norvlumo::Component;
using norvlumo::ComponentKind;
using norvlumo::GraphicStyle;
using norvlumo::Trace;
using norvlumo::TraceReturn;
using norvlumo::platform::FileIdentity;
using namespace norvlumo::releases;

namespace {

void TraceComponentCall(const char* operation, int component) {
  Trace("CCatV5Module::%s\n", operation);
  Trace("ComponentId: %d\n", component);
}

// False for a value that is known already.
template <typename Value>
bool TakeOnce(std::optional<Value>& known, const std::optional<Value>& given) {
  if (!given) return true;
  if (known) return false;
  known = given;
  return true;
}

// Each field of a look is set once; a second time is refused without a trace.
template <typename Value>
int SetOnce(Component* component, std::optional<Value> GraphicStyle::*field, const Value& value) {
  if (component == nullptr) return TraceReturn(-1);
  return TakeOnce(component->look.style.*field, std::optional(value)) ? TraceReturn(0) : -1;
}

// Of the document that is there once all are closed: an open one takes the file's place.
Release ReleaseToCome(const norvlumo::ExistingFile& file) {
  return file.IsNeutral() ? file.release : norvlumo::FindOpenRelease(file.place).value_or(file.release);
}

bool TakesChildren(ComponentKind kind) {
  return kind > ComponentKind::kProduct && kind != ComponentKind::kStep;
}

int SetMaterialOnce(Component& component, const KvWMaterialGeneric& material, Release release) {
  if (component.material != nullptr) return codes::kComponentMaterialSetBefore;
  component.material = norvlumo::AcceptMaterial(&material, release);
  return 0;
}

}  // namespace

CCatV5Product::CCatV5Product(std::string_view outputPath, Release ofDocument, bool withScenes,
                             std::string_view existingIdentifier)
    : components(1) {
  kind = norvlumo::DocumentKind::kProduct;
  path = outputPath;
  release = ofDocument;
  processesScenes = withScenes;
  // What every product uses stands first. From V5R25 on the first link has none, so that the second begins.
  links.ByName(norvlumo::catalogs::kLiterals);
  links.ByName(norvlumo::catalogs::kProductModel);
  if (!existingIdentifier.empty()) {
    identity.Keep(norvlumo::product_containers::kProduct, existingIdentifier);
  }
  if (!output.Open(path)) setUpStatus = -1;
}

Component* CCatV5Product::FindComponent(int id) {
  return id >= 1 && HasComponent(id) ? &components[id] : nullptr;
}

int CCatV5Product::GetInstanceNumber(int id) const {
  return id == 0 ? norvlumo::kRootProduct : components[id].layout.Last();
}

int CCatV5Product::AddExistingComponent(const char* componentPath, const KvWTransform* placement,
                                        ComponentId parent) {
  if (!HasComponent(parent) || (parent > 0 && !TakesChildren(components[parent].file->kind))) {
    return codes::kBadParentComponent;
  }
  if (componentPath == nullptr) return codes::kBadPath;
  const auto fileKind = norvlumo::FindComponentKind(componentPath);
  if (!fileKind) return codes::kUnknownFile;
  if (FileIdentity(componentPath) == FileIdentity(output.Path())) return codes::kUnknownFile;
  const norvlumo::ExistingFile* file = existingFiles.Find(componentPath, *fileKind);
  const Release savedBy =
      file != nullptr ? ReleaseToCome(*file) : norvlumo::ReadExistingRelease(componentPath);
  if (savedBy > release) return codes::kUnknownFile;
  if (file == nullptr) return codes::kUnreadableFile;
  if (placement != nullptr && !norvlumo::IsPlacement(*placement)) return -1;

  const int id = static_cast<int>(components.size());
  Component component{.file = file, .parent = parent};
  component.layout = {.level = parent == 0 ? 0 : components[parent].layout.level + 1,
                      .hasShape = file->HasShape(),
                      .subComponents = static_cast<int>(file->instances.size())};
  const std::int64_t objects =
      mostObjects_ + (component.layout.level + std::int64_t{2}) * (component.layout.subComponents + 6);
  if (objects > std::numeric_limits<int>::max() / 4) {
    throw norvlumo::FormatLimitError("a product has too many objects");
  }
  if (placement != nullptr) component.position = *placement;

  std::vector<int>& siblings = components[parent].children;
  siblings.push_back(id);
  try {
    components.push_back(std::move(component));
  } catch (...) {
    siblings.pop_back();
    throw;
  }
  mostObjects_ = objects;
  return id;
}

int CCatV5Product::SetComponentColor(ComponentId id, const KvWColor& color) {
  if (!norvlumo::IsColor(color)) return codes::kBadColor;
  TraceComponentCall("SetComponentColor", id);
  Trace("Color: %d %d %d\n", color.r, color.g, color.b);
  return SetOnce(FindComponent(id), &GraphicStyle::color, color);
}

int CCatV5Product::SetComponentVisibility(ComponentId id, KvWVisibility visibility) {
  TraceComponentCall("SetComponentVisibility", id);
  Trace("Visibility: %d\n", static_cast<int>(visibility));
  Component* component = FindComponent(id);
  if (component == nullptr) return TraceReturn(-1);
  if (component->look.IsHidden()) return -1;
  component->look.isShown = visibility != KvW_HIDE;
  return TraceReturn(0);
}

int CCatV5Product::SetComponentTransparency(ComponentId id, const int& transparency) {
  if (!norvlumo::IsTransparency(transparency)) return codes::kBadTransparency;
  TraceComponentCall("SetComponentTransparency", id);
  Trace("Transparency: %d\n", transparency);
  return SetOnce(FindComponent(id), &GraphicStyle::opacity, norvlumo::kOpaque - transparency);
}

int CCatV5Product::SetComponentLineType(ComponentId id, const int& lineType) {
  TraceComponentCall("SetComponentLineType", id);
  Trace("Line Type: %d\n", lineType);
  return SetOnce(FindComponent(id), &GraphicStyle::lineType, lineType);
}

int CCatV5Product::SetComponentLineThickness(ComponentId id, const int& thickness) {
  TraceComponentCall("SetComponentLineThickness", id);
  Trace("Line Thickness: %d\n", thickness);
  return SetOnce(FindComponent(id), &GraphicStyle::lineThickness, thickness);
}

int CCatV5Product::SetComponentInstanceName(ComponentId id, const char* name) {
  TraceComponentCall("SetComponentInstanceName", id);
  Component* component = FindComponent(id);
  if (component == nullptr || component->instanceName) return TraceReturn(codes::kInstanceNameRefused);
  component->instanceName = name;
  return TraceReturn(0);
}

// Parts and products have properties of their own.
int CCatV5Product::SetComponentProductProp(ComponentId id, const KvWFileProperties* properties) {
  TraceComponentCall("SetComponentProductProp", id);
  Component* component = FindComponent(id);
  if (component == nullptr || properties == nullptr || component->properties ||
      !TakesChildren(component->file->kind) ||
      !std::ranges::all_of(norvlumo::AddedProperties(*properties), norvlumo::IsSound)) {
    return TraceReturn(-1);
  }
  KvWFileProperties copy = *properties;
  norvlumo::ReleaseOwned()(copy.displayProperties);
  component->properties = std::move(copy);
  return TraceReturn(0);
}

int CCatV5Product::SetComponentMaterial(int id, const KvWMaterial* material) {
  if (material == nullptr || FindComponent(id) == nullptr) return -1;
  if (!norvlumo::IsAnalysisAccepted(*material, release)) return codes::kAnalysisRefused;
  const int result = SetMaterialOnce(components[id], *material, release);
  return result == 0 && norvlumo::LosesShader(*material, release) ? codes::kShaderDropped : result;
}

int CCatV5Product::SetComponentMaterialLink(int id, const KvWMaterialAsLink* material) {
  if (material == nullptr || FindComponent(id) == nullptr) return -1;
  if (release < norvlumo::kFirstMaterialLinkRelease) return codes::kNotInRelease;
  // A link that comes before the material document holds if its material follows.
  const int reference = material->GetReferenceMaterialID();
  if (reference < 0 || (content.linkedMaterial && GetLinkedMaterialName(reference) == nullptr)) {
    return codes::kBadMaterialLink;
  }
  return SetMaterialOnce(components[id], *material, release);
}

int CCatV5Product::SetRootDisplayProperties(const KvWDisplayProp& properties) {
  const auto given = [](int value) { return value == -1 ? std::nullopt : std::optional(value); };
  GraphicStyle style{.lineType = given(properties.lineType),
                     .lineThickness = given(properties.lineThickness)};
  if (properties.color.r != norvlumo::kUnsetColor.r) style.color = properties.color;
  if (given(properties.transparency)) style.opacity = norvlumo::kOpaque - properties.transparency;
  const bool isHidden = properties.visibility == KvW_HIDE;
  const KvWMaterialGeneric* material = properties.GetMaterial();
  if (style.IsEmpty() && !isHidden && material == nullptr) return -1;
  if (style.color && !norvlumo::IsColor(*style.color)) return codes::kBadColor;

  norvlumo::InstanceLook& look = components.front().look;
  if (!TakeOnce(look.style.color, style.color) || !TakeOnce(look.style.lineThickness, style.lineThickness) ||
      !TakeOnce(look.style.lineType, style.lineType) || !TakeOnce(look.style.opacity, style.opacity)) {
    return -1;
  }
  if (isHidden && look.IsHidden()) return -1;
  if (isHidden) look.isShown = false;
  if (material == nullptr) return 0;

  std::unique_ptr<KvWMaterialGeneric>& kept = components.front().material;
  const bool isLink = dynamic_cast<const KvWMaterialAsLink*>(material) != nullptr;
  if (kept != nullptr || (isLink && release < norvlumo::kFirstMaterialLinkRelease)) return -1;
  kept = norvlumo::AcceptMaterial(material, release);
  return kept == nullptr ? -1 : 0;
}
