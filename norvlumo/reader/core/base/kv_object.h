// The root of the reader's classes.
#pragma once

#include "norvlumo/api/export.h"

class NORVLUMO_API CKvObject {
public:
  CKvObject() = default;
  CKvObject(const CKvObject&) = default;
  CKvObject(CKvObject&&) = default;
  CKvObject& operator=(const CKvObject&) = default;
  CKvObject& operator=(CKvObject&&) = default;
  virtual ~CKvObject() = default;
};
