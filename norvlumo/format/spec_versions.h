// The versions of spec streams, which tell what their records hold.
#pragma once

namespace norvlumo {

// Each is named after the first release that writes it: R23 and R24 write that of R22, and all from R26 on
// write that of R26.
enum class SpecVersion : int {};

inline constexpr SpecVersion kSpecR10{17}, kSpecR11{18}, kSpecR12{19}, kSpecR13{20}, kSpecR14{21},
    kSpecR15{24}, kSpecR16{25}, kSpecR17{28}, kSpecR18{30}, kSpecR19{31}, kSpecR20{32}, kSpecR21{35},
    kSpecR22{36}, kSpecR25{37}, kSpecR26{38};

// Only readers meet those of earlier releases, and of builds that led to a release.
inline constexpr SpecVersion kSpecR6{12}, kSpecR6Late{13}, kSpecR7{14}, kSpecR7Late{15}, kSpecR9{16},
    kSpecR17Alpha{26}, kSpecR17Beta{27}, kSpecR18Beta{29};

}  // namespace norvlumo
