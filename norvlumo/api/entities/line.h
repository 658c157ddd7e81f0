#pragma once

#include "norvlumo/api/entities/entity.h"

class NORVLUMO_API CKvWLine3D : public CKvWCurve {
public:
  int CreateEntity(const KvWVector& start, const KvWVector& end, const char* name);
  // A line without end.
  int CreateEntity(const KvWVector& point, const KvWVector& direction, KvW_InfiniteLineType type,
                   const char* name);

  using CKvWEntity::AddToSelectionSet;
  using CKvWEntity::SetAnnotation;
  using CKvWEntity::SetColor;
  using CKvWEntity::SetCurveLineThickness;
  using CKvWEntity::SetCurveLineType;
  using CKvWEntity::SetLayer;
  using CKvWEntity::SetMaterial;
  using CKvWEntity::SetParameter;
  using CKvWEntity::SetPublication;
  using CKvWEntity::SetVisibility;
};
