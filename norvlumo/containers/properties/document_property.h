// The stream "CATDocumentProperty": the documents that a document refers to, and how often. The first is the
// document itself. Then come the others with their uses and the product objects that lead there, and at the
// end their numbers, counted from 1; what nothing uses any more leaves a gap.
#pragma once

#include <cstdint>
#include <vector>

class CCatiaV5File;

namespace norvlumo {

// All spec streams of the document must be composed, since they tell which catalogs they use.
std::vector<std::uint8_t> ComposeDocumentProperty(CCatiaV5File& document);

}  // namespace norvlumo
