#include "norvlumo/reader/drawing/annotations/annotation_factory.h"

#include "norvlumo/reader/drawing/annotations/drw_dimension.h"
#include "norvlumo/reader/drawing/annotations/drw_leader.h"
#include "norvlumo/reader/drawing/annotations/drw_symbols.h"
#include "norvlumo/reader/drawing/annotations/drw_text.h"
#include "norvlumo/reader/drawing/drawing_features.h"

namespace norvlumo::drawing {

std::unique_ptr<CKvDrwAnnotationEntity> CreateAnnotation(const Object* feature,
                                                         const CKvDrwDocument& document,
                                                         const DrwViewTransform& transform) {
  if (feature == nullptr || !transform.IsUsable()) return nullptr;
  const CKvDrwAnnotationEntity::Source asStored{*feature, document}, mapped{*feature, document, transform};
  switch (Object::GetTypeIndex(feature)) {
    case drafting_type::kDimension.index:
      return std::make_unique<CKvDrwDimension>(asStored);
    case drafting_type::kLeader.index:
      return std::make_unique<CKvDrwLeader>(mapped);
    case drafting_type::kOldDatumTarget.index:
    case drafting_type::kDatumTarget.index:
      return std::make_unique<CKvDrwDatumTarget>(asStored);
    case drafting_type::kOldDatum.index:
    case drafting_type::kDatum.index:
      return std::make_unique<CKvDrwSimpleDatum>(asStored);
    case drafting_type::kText.index:
    case drafting_type::kBalloon.index:
      return std::make_unique<CKvDrwText>(mapped);
    case drafting_type::kTolerance.index:
      return std::make_unique<CKvDrwGeometricTolerance>(asStored);
    default:
      return nullptr;
  }
}

}  // namespace norvlumo::drawing
