// Chooses the class of an item of a view's geometry. Null for what has none.
#pragma once

#include <memory>

#include "norvlumo/reader/core/container/entity_record.h"
#include "norvlumo/reader/drawing/drw_entity.h"

namespace norvlumo::drawing {

// By the type of a sketch element.
std::unique_ptr<CKvDrwGeomEntity> CreateGeometry(const CKvSpecObject* element,
                                                 const DrwViewTransform& transform = {});
// By the type of the record that holds the geometry of a generated item or a sketch element.
std::unique_ptr<CKvDrwGeomEntity> CreateGeometry(const CKvSpecObject* element, const EntityRecord& record);

}  // namespace norvlumo::drawing
