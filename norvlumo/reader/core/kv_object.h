// The root of the reader's classes.
#pragma once

class CKvObject {
public:
  CKvObject() = default;
  CKvObject(const CKvObject&) = default;
  CKvObject(CKvObject&&) = default;
  CKvObject& operator=(const CKvObject&) = default;
  CKvObject& operator=(CKvObject&&) = default;
  virtual ~CKvObject() = default;
};
