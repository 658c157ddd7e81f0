// CKvWEntity, the root of the handles through which a host creates entities.
#pragma once

#include "norvlumo/api/export.h"

class NORVLUMO_API CKvWEntity {
public:
  virtual ~CKvWEntity() = default;
};
