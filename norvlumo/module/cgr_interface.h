// CKvWCATCgrInside, the CGR document interface that hosts receive. It owns its document, and every operation
// acts on that one.
#pragma once

#include <memory>
#include <utility>

#include "norvlumo/api/cgr_document.h"
#include "norvlumo/cgr/cgr_document.h"

class CKvWCATCgrInside : public CKvWCATCgr {
public:
  explicit CKvWCATCgrInside(std::unique_ptr<CCatV5CGR> document) : document_(std::move(document)) {}

  CCatV5CGR& Document() { return *document_; }

  int EnableVisualization() override;
  int SetBoundingSphere(const KvWBoundingSphere& sphere) override;
  int SetDefaultPlanesOff() override;
  int CreateKvWCGREntity(KvW_CGREntityType type, CKvWEntity*& entity) override;
  int RemoveEntity(CKvWEntity*& entity) override;
  int CreateKvWRepCollection(KvWRepCollection*& collection) override;
  int RemoveRepCollection(KvWRepCollection*& collection) override;

private:
  std::unique_ptr<CCatV5CGR> document_;
};
