#include "norvlumo/api/values/cgr.h"

void KvWCGRArrowSymbol::InitializeDefaultValues() {
  size = 2.0F;
  angle = 22.5F;
}
