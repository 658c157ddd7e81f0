#include "norvlumo/module/cgr_interface.h"

#include "norvlumo/api/result_codes.h"

// Not written yet: each operation refuses.
int CKvWCATCgrInside::EnableVisualization() { return codes::kFailed; }
int CKvWCATCgrInside::SetBoundingSphere(const KvWBoundingSphere&) { return codes::kFailed; }
int CKvWCATCgrInside::SetDefaultPlanesOff() { return codes::kFailed; }
int CKvWCATCgrInside::CreateKvWCGREntity(KvW_CGREntityType, CKvWEntity*&) { return codes::kFailed; }
int CKvWCATCgrInside::RemoveEntity(CKvWEntity*&) { return codes::kFailed; }
int CKvWCATCgrInside::CreateKvWRepCollection(KvWRepCollection*&) { return codes::kFailed; }
int CKvWCATCgrInside::RemoveRepCollection(KvWRepCollection*&) { return codes::kFailed; }
