// The picture by which a document is shown in a list of files.
#pragma once

#include <cstdint>
#include <vector>

namespace norvlumo {

// For documents whose host gives none: plain light grey, as a JPEG of the usual 130 x 110 points.
std::vector<std::uint8_t> NeutralPreview();

}  // namespace norvlumo
