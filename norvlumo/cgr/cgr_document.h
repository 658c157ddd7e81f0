// CCatV5CGR, a tessellated document under construction.
#pragma once

#include <string_view>

#include "norvlumo/session/document.h"

class CCatV5CGR : public CCatiaV5File {
public:
  // Opens the output file; setUpStatus is negative when the document could not be set up. In representation
  // mode the document is built from representation collections.
  CCatV5CGR(std::string_view outputPath, int release, bool representationMode);
};
