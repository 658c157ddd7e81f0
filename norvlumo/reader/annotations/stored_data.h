// What several kinds of annotations store alike. All of these take null.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"
#include "norvlumo/reader/drafting/drafting_types.h"
#include "norvlumo/reader/drafting/feature_values.h"

namespace norvlumo::tps {

using namespace drafting;
using Objects = std::vector<const Object*>;

inline bool IsTtrs(const Object* object) { return IsA(object, "CATMmrTTRS"); }
inline bool IsParameter(const Object* object) {
  return Object::GetCatalogIndex(object) == spec_type::kMagnitude.catalog;
}
inline bool IsConstruction(const Object* object) {
  return Object::GetCatalogIndex(object) == catalogs::kTolerancing;
}

// The dimension that a datum or tolerance shows as a part of itself; 0 without one.
inline std::int32_t DisplayedDimensionOf(const Object* annotation) {
  const Data shown(annotation, Data(annotation, "DimsVisuBloc") ? "DimsVisuBloc" : "DimVisuBloc");
  return shown.Ids() == 1 ? std::max(shown.Id(0), 0) : 0;
}

// The feature that an element of a user surface stands for in a part; 0 without one.
inline std::int32_t GeometryIdOf(const Object* element) {
  const Data own(element, "AgregatedGeom");
  return own.Ids() == 1 && own.Id(0) != 0 ? own.Id(0) : Data(element, "ReferencedGeom").Id(0);
}

// The second half of the "Point" of an orientation.
inline std::array<double, 4> OrientationValues(const Object* owner, const char* name) {
  const Object* orientation = Referenced(owner, name);
  return RealsFrom<4>(CountIn(orientation, "Point", SpecValueKind::kDouble) == 8 ? orientation : nullptr,
                      "Point", 4);
}

inline double DisplayRatioOf(const Object* view) { return Data(view, "DisplayRatioBloc").Real(0, 1); }

// The drafting view whose dress-up holds a drafting feature.
inline const Object* DraftingViewOf(const Object* feature) {
  const Object* dressUp = Object::GetFather(feature);
  const Object* view = Object::GetFather(dressUp);
  const bool isDressUp = Object::IsOfType(dressUp, drafting_type::kDressUp);
  return isDressUp && Object::IsOfType(view, drafting_type::kView) ? view : nullptr;
}

}  // namespace norvlumo::tps
