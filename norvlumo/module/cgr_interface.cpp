#include "norvlumo/module/cgr_interface.h"

// Not written yet: each operation refuses.
int CKvWCATCgrInside::EnableVisualization() { return -5603; }
int CKvWCATCgrInside::SetBoundingSphere(const KvWBoundingSphere&) { return -5603; }
int CKvWCATCgrInside::SetDefaultPlanesOff() { return -5603; }
int CKvWCATCgrInside::CreateKvWCGREntity(KvW_CGREntityType, CKvWEntity*&) { return -5603; }
int CKvWCATCgrInside::RemoveEntity(CKvWEntity*&) { return -5603; }
int CKvWCATCgrInside::CreateKvWRepCollection(KvWRepCollection*&) { return -5603; }
int CKvWCATCgrInside::RemoveRepCollection(KvWRepCollection*&) { return -5603; }
