// An input of fuzz_stream: a byte for the kind of stream, one for the V5 release of its document, the
// stream.
#pragma once

#include <cstddef>
#include <string_view>

namespace norvlumo::testing {

inline constexpr std::string_view kRtfKind = "RTF", kXmlKind = "XML";
// All others are the names of containers.
inline constexpr std::string_view kStreamKinds[] = {
    kRtfKind,     kXmlKind,      "CGMGeom",    "CATMFBRP",    "CATCGRCont",     "CATStdCont",
    "CATPrtCont", "CATProdCont", "CATDrwCont", "CATTTRSCont", "CATMaterialCont"};
inline constexpr std::size_t kStreamInputHead = 2;

}  // namespace norvlumo::testing
