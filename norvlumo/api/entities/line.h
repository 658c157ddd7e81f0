// A straight line in space, between two points or without end.
#pragma once

#include "norvlumo/api/entities/entity.h"

class NORVLUMO_API CKvWLine3D : public norvlumo::SpaceCurveHandle {
public:
  int CreateEntity(const KvWVector& start, const KvWVector& end, const char* name);
  // A line without end.
  int CreateEntity(const KvWVector& point, const KvWVector& direction, KvW_InfiniteLineType type,
                   const char* name);
};
