#include "norvlumo/session/entity.h"

#include "norvlumo/session/document.h"

CCatV5Entity::CCatV5Entity(CCatiaV5File& document, norvlumo::EntityType type)
    : type_(type), document_(document.Reference()) {}

CCatV5Entity::~CCatV5Entity() = default;

int CCatV5Entity::WriteGeometry() {
  if (geometry_ == nullptr) return 0;
  CCatiaV5File& document = *Document();
  const norvlumo::ByteBuffer records = geometry_->Compose(document.lastGeometryId);
  document.geometryStream.Append(records.Bytes());
  document.geometrySum.Add(records.Bytes());
  geometry_ = nullptr;
  return 0;
}
