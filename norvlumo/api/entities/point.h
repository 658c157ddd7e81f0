// A point in space.
#pragma once

#include "norvlumo/api/entities/entity.h"

class NORVLUMO_API CKvWPoint3D : public CKvWCurve {
public:
  int CreateEntity(const KvWVector& point, const char* name);

  using CKvWEntity::AddToSelectionSet;
  using CKvWEntity::SetAnnotation;
  using CKvWEntity::SetColor;
  using CKvWEntity::SetLayer;
  using CKvWEntity::SetParameter;
  using CKvWEntity::SetPublication;
  using CKvWEntity::SetVisibility;
};
