// Chooses the class of an annotation.
#pragma once

#include "norvlumo/reader/drawing/annotations/drw_annotation.h"

namespace norvlumo::drawing {

// Null for null, for a type that has no class, and for a transform that is unusable.
std::unique_ptr<CKvDrwAnnotationEntity> CreateAnnotation(const CKvSpecObject* feature,
                                                         const CKvDrwDocument& document,
                                                         const DrwViewTransform& transform = {});

}  // namespace norvlumo::drawing
