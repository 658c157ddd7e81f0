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
    case kDimension:
      return std::make_unique<CKvDrwDimension>(asStored);
    case kLeader:
      return std::make_unique<CKvDrwLeader>(mapped);
    case kDrwDatumTarget:
    case kDftDatumTarget:
      return std::make_unique<CKvDrwDatumTarget>(asStored);
    case kDrwDatum:
    case kDftDatum:
      return std::make_unique<CKvDrwSimpleDatum>(asStored);
    case kText:
    case kBalloon:
      return std::make_unique<CKvDrwText>(mapped);
    case kTolerance:
      return std::make_unique<CKvDrwGeometricTolerance>(asStored);
    default:
      return nullptr;
  }
}

}  // namespace norvlumo::drawing
