// What a host may say of an entity that it has made. A member is empty where the entity's handle does not
// offer it.
#pragma once

#include <algorithm>
#include <array>
#include <functional>
#include <memory>

#include "norvlumo/norvlumo.h"
#include "tests/memory/annotations.h"
#include "tests/memory/choices.h"

namespace norvlumo::memory {

using LineStyle = std::array<int, 2>;  // type and thickness
// Braces fix the order of the draws, the type before the thickness, so the same choices give the
// same style.
inline LineStyle AnyLines(Choices& choices) { return {choices.Number(1, 7), choices.Number(1, 55)}; }

struct Attributes {
  // Gives back the result of the handle's own call.
  template <typename Value>
  using Setter = std::function<int(Value)>;

  Setter<const KvWColor&> color;
  Setter<int> transparency, layer, selectionSet;
  Setter<const LineStyle&> lines, edges;
  Setter<KvWVisibility> visibility;
  Setter<const char*> publication;
  Setter<const KvWParameter&> parameter;
  Setter<KvWMaterialGeneric*> material;
  Setter<const SaidAnnotation&> annotation;

  // Leaves all members empty. Calling an empty one throws std::bad_function_call, so test it
  // first.
  Attributes() = default;
  template <typename Handle>
  explicit Attributes(const std::shared_ptr<Handle>& handle) {
    // Stands only in the requires expressions, which are never run. Each checks whether a call
    // compiles, and a handle without the method drops that branch instead of failing to build. The
    // functions hold the shared pointer itself, so the handle lives as long as any of them does.
    Handle* const to = handle.get();
    if constexpr (requires { to->SetColor({}); }) {
      color = [handle](const KvWColor& value) { return handle->SetColor(value); };
    }
    if constexpr (requires { to->SetTransparency(0); }) {
      transparency = [handle](int value) { return handle->SetTransparency(value); };
    }
    if constexpr (requires { to->SetCurveLineType(1); }) {
      lines = [handle](const LineStyle& value) {
        // Both calls are made whatever the first gives, and the lower result stands for the two.
        return std::min(handle->SetCurveLineType(value[0]), handle->SetCurveLineThickness(value[1]));
      };
    }
    if constexpr (requires { to->SetEdgeLineType(1); }) {
      edges = [handle](const LineStyle& value) {
        return std::min(handle->SetEdgeLineType(value[0]), handle->SetEdgeLineThickness(value[1]));
      };
    }
    if constexpr (requires { to->SetLayer(1, ""); }) {
      // Takes the number alone; the layer gets no name.
      layer = [handle](int value) { return handle->SetLayer(value, nullptr); };
    }
    if constexpr (requires { to->AddToSelectionSet(1); }) {
      selectionSet = [handle](int value) { return handle->AddToSelectionSet(value); };
    }
    if constexpr (requires { to->SetVisibility(KvW_HIDE); }) {
      visibility = [handle](KvWVisibility value) { return handle->SetVisibility(value); };
    }
    if constexpr (requires { to->SetPublication(""); }) {
      publication = [handle](const char* value) { return handle->SetPublication(value); };
    }
    if constexpr (requires { to->SetParameter(KvWParameter()); }) {
      parameter = [handle](const KvWParameter& value) { return handle->SetParameter(value); };
    }
    if constexpr (requires { to->SetMaterial(nullptr); }) {
      material = [handle](KvWMaterialGeneric* value) { return handle->SetMaterial(value); };
    }
    // One kind of annotation serves as the test for all, and GiveTo then hands over whichever kind
    // was said.
    if constexpr (requires(KvWDrwText * text) { to->SetAnnotation(text); }) {
      annotation = [handle](const SaidAnnotation& value) { return value.GiveTo(*handle); };
    }
  }
};

}  // namespace norvlumo::memory
