// CKvWCATCgr, a tessellated document that its host works on directly. CreateV5Cgr of the module makes it,
// CloseV5CATCgr writes the document and ends both.
//
// An operation returns 0, and a negative code when it fails. Hosts call operations by their position: their
// order never changes.
#pragma once

#include "norvlumo/api/export.h"
#include "norvlumo/api/values.h"

class CKvWEntity;
class KvWRepCollection;

class NORVLUMO_API CKvWCATCgr {
public:
  virtual ~CKvWCATCgr() = default;

  virtual int EnableVisualization() = 0;
  virtual int SetBoundingSphere(const KvWBoundingSphere& sphere) = 0;
  virtual int SetDefaultPlanesOff() = 0;

  // Handles that take tessellated data. The host owns them until it removes them.
  virtual int CreateKvWCGREntity(KvW_CGREntityType type, CKvWEntity*& entity) = 0;
  virtual int RemoveEntity(CKvWEntity*& entity) = 0;
  virtual int CreateKvWRepCollection(KvWRepCollection*& collection) = 0;
  virtual int RemoveRepCollection(KvWRepCollection*& collection) = 0;
};
