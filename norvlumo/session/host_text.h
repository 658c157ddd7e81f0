// What the operations ask of the texts that hosts hand in, any of which can be null.
#pragma once

#include <cstring>

#include "norvlumo/format/texts.h"
#include "norvlumo/records/plain_text.h"

namespace norvlumo {

// Layers and publications have names of 1 to 255 bytes.
inline bool IsShortName(const char* text) { return HasText(text) && std::strlen(text) <= 255; }

}  // namespace norvlumo
