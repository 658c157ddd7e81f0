#include "norvlumo/reader/drawing/geometry/item_factory.h"

#include "norvlumo/reader/brep/records/record_types.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/geometry/analytic_items.h"
#include "norvlumo/reader/drawing/geometry/piecewise_items.h"
#include "norvlumo/reader/drawing/geometry/point_chains.h"

namespace norvlumo::drawing {

std::unique_ptr<CKvDrwGeomEntity> CreateGeometry(const Object* element, const DrwViewTransform& transform) {
  if (!IsSketchElement(element)) return nullptr;
  const CKvDrwGeomEntity::Source sketched{element, true, transform}, freeForm{element, false, transform};
  switch (Object::GetTypeIndex(element)) {
    case spec_type::kSketchPoint.index:
      return std::make_unique<CKvDrw2DPoint>(sketched, nullptr);
    case spec_type::kSplinePoint.index:
      return std::make_unique<CKvDrw2DPoint>(CKvDrwGeomEntity::Source{element, true}, nullptr);
    case spec_type::kSketchLine.index:
    case spec_type::kSplineTangent.index:
      return std::make_unique<CKvDrw2DLine>(sketched, nullptr);
    case spec_type::kSketchCircle.index:
      return std::make_unique<CKvDrw2DArc>(sketched, nullptr);
    case spec_type::kSketchEllipse.index:
      return std::make_unique<CKvDrw2DEllipse>(sketched, nullptr);
    case spec_type::kSketchSpline.index:
      return std::make_unique<CKvDrw2DSplineCurve>(freeForm);
    case spec_type::kSketchNurbs.index:
      return std::make_unique<CKvDrw2DBSplineCurve>(freeForm, nullptr);
    case spec_type::kSketchPolyline.index:
      return std::make_unique<CKvDrw2DPolyLine>(sketched);
    default:
      return nullptr;
  }
}

std::unique_ptr<CKvDrwGeomEntity> CreateGeometry(const Object* element, const EntityRecord& record) {
  constexpr std::int32_t kPolylineRecord = 35;

  const CKvDrwGeomEntity::Source source{
      element, Is(element, spec_type::kSketchConic) || Is(element, spec_type::kSketchConnect)};
  switch (record.type) {
    case record_type::kPointOnSurface:
      return std::make_unique<CKvDrw2DPoint>(source, &record);
    case kPolylineRecord:
      return std::make_unique<CKvDrw2DPolyLine>(source);
    case record_type::kEdgeLine:
      return std::make_unique<CKvDrw2DLine>(source, &record);
    case record_type::kEdgeArc:
      return std::make_unique<CKvDrw2DArc>(source, &record);
    case record_type::kEdgeEllipse:
      return std::make_unique<CKvDrw2DEllipse>(source, &record);
    case record_type::kEdgePolynomialCurve:
      return std::make_unique<CKvDrw2DPolynomialCurve>(source, &record);
    case record_type::kEdgeBSplineCurve:
      if (Is(element, spec_type::kSketchSpline)) return std::make_unique<CKvDrw2DSplineCurve>(source);
      return std::make_unique<CKvDrw2DBSplineCurve>(source, &record);
    default:
      return nullptr;
  }
}

}  // namespace norvlumo::drawing
