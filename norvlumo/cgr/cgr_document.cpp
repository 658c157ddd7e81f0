#include "norvlumo/cgr/cgr_document.h"

// CGR documents cannot be written yet: none is set up.
CCatV5CGR::CCatV5CGR(std::string_view outputPath, int release, bool representationMode) {
  kind = norvlumo::DocumentKind::kCgr;
  path = outputPath;
  releaseIndex = cgrReleaseIndex = release;
  cgrOption = representationMode;
  setUpStatus = -1;
}
