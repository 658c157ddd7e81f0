#include "norvlumo/reader/topology/report_features.h"

#include <algorithm>
#include <charconv>

#include "norvlumo/reader/core/spec/spec_block.h"

namespace norvlumo {
namespace {

constexpr auto kEdgeSetTypes = TypesNamed(
    catalogs::kSketchElements, "Projected3DGeometrySet", "ProjectedGeomSet", "Intersected3DGeometrySet",
    "IntersectedGeomSet", "R6ProjectedGeometrySet", "R6IntersectedGeometrySet", "R7ProjectedGeometrySet",
    "R7IntersectedGeometrySet", "OffsetGeometrySet", "R21ProjectedGeometrySet", "R21IntersectedGeometrySet");
constexpr auto kEdgeElementTypes = TypesNamed(catalogs::kSketchElements, "Imported3DGeometry",
                                              "R7Imported3DGeometry", "Arc", "Imported3DArc");
constexpr auto kPointSetTypes =
    TypesNamed(catalogs::kSketchElements, "R7ProjectedGeometrySet", "R7IntersectedGeometrySet");
constexpr auto kPointElementTypes = TypesNamed(catalogs::kSketchElements, "R7Imported3DGeometry");

bool IsSketchElement(const CKvSpecObject* object, std::span<const std::int32_t> types) {
  return CKvSpecObject::GetCatalogIndex(object) == norvlumo::catalogs::kSketchElements &&
         std::ranges::count(types, CKvSpecObject::GetTypeIndex(object)) > 0;
}

std::int32_t ReportNumberOf(std::string_view flagText) {
  constexpr std::size_t kFirstDigit = 4;
  std::int32_t number = 0;
  if (flagText.size() > kFirstDigit) {
    std::from_chars(flagText.data() + kFirstDigit, flagText.data() + flagText.size(), number);
  }
  return number;
}

}  // namespace

const ReportingSets kSetsOfEdges{kEdgeSetTypes, kEdgeElementTypes, true};
const ReportingSets kSetsOfPoints{kPointSetTypes, kPointElementTypes, false};

bool HasReportFeatures(const CKvEntity& cell) {
  const CKvEntity& root = cell.GetRootOwner();
  return cell.Table().options.loadFeatures != 0 && entity_type::IsGroup(root.GetType()) &&
         cell.Document().GetEntityFeatures().IsSketchCell(root.GetTag());
}

std::int32_t FindReportFeature(std::string_view flagText, const CKvEntity& cell, const ReportingSets& types) {
  using Object = CKvSpecObject;
  const std::int32_t number = ReportNumberOf(flagText);
  const auto reports = [&](const Object* element) {
    return Object::FindInt(element, "ReportName") == number;
  };
  const Object* sketch = CKvSpecBlock::FindObject(cell.Document().GetPartBlock(),
                                                  static_cast<std::uint32_t>(cell.GetCreatingFeatureId()));
  for (const Object* element : Object::GetReferencedObjects(sketch, "_FtrList")) {
    if (IsSketchElement(element, types.sets)) {
      if (types.mustHaveList && Object::FindAttribute(element, "_FtrList") == nullptr) return 0;
      for (const Object* inner : Object::GetReferencedObjects(element, "_FtrList")) {
        if (IsSketchElement(inner, types.elements) && reports(inner)) return Object::GetSignedId(element);
      }
    }
    if (reports(element)) return Object::GetSignedId(element);
  }
  return 0;
}

}  // namespace norvlumo
