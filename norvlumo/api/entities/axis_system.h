// A named frame of a part: an origin and three axes.
#pragma once

#include "norvlumo/api/entities/entity.h"

class NORVLUMO_API CKvWAxisSystem : public CKvWGeom {
public:
  // The axes are orthogonal within 1e-5, none is zero (else -5201), and they keep their lengths. It stands in
  // its geometrical set or hybrid body when asked to, else under the part's root. The newest is the part's
  // current axis system.
  int CreateEntity(KvWVector origin, KvWVector xAxis, KvWVector yAxis, KvWVector zAxis, const char* name,
                   bool inBody);

  using CKvWEntity::AddToSelectionSet;
  using CKvWEntity::SetColor;
  using CKvWEntity::SetCurveLineThickness;
  using CKvWEntity::SetCurveLineType;
  using CKvWEntity::SetLayer;
  using CKvWEntity::SetPublication;
  using CKvWEntity::SetVisibility;
};
