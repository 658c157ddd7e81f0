#include "norvlumo/api/values/annotations.h"

void KvWDrwNonSemanticDatumTarget::SetSymbolType(KvWDrwDatumTargetSymbolType type) {
  symbolType = type;
  hasDiameter = type == 1;
}
