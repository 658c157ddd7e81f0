// The V5 releases, by the numbers that users know: kR23 is V5R23, for writer and reader alike, so that a
// search for it finds all that changed with that release. Comparisons say from which release on something
// holds.
#pragma once

#include <array>

namespace norvlumo {

// Sources outside this namespace take the names of all releases at once: using namespace norvlumo::releases.
inline namespace releases {

// Documents that are read can name an earlier or later one than those with a name here.
enum class Release : int {};

inline constexpr Release kR6{6}, kR7{7}, kR8{8}, kR9{9}, kR10{10}, kR11{11}, kR12{12}, kR13{13}, kR14{14},
    kR15{15}, kR16{16}, kR17{17}, kR18{18}, kR19{19}, kR20{20}, kR21{21}, kR22{22}, kR23{23}, kR24{24},
    kR25{25}, kR26{26}, kR27{27}, kR28{28}, kR29{29}, kR30{30}, kR31{31}, kR32{32};

}  // namespace releases

constexpr int Number(Release release) { return static_cast<int>(release); }

// Those that documents are written for.
inline constexpr Release kFirstWritten = kR10, kLastWritten = kR32;
inline constexpr int kReleaseCount = Number(kLastWritten) - Number(kFirstWritten) + 1;
constexpr bool IsWritten(Release release) { return release >= kFirstWritten && release <= kLastWritten; }

// Hosts of the writer count from 0 for V5R10 on.
constexpr Release ReleaseOfIndex(int index) { return Release{Number(kFirstWritten) + index}; }
constexpr bool IsReleaseIndex(int index) { return index >= 0 && index < kReleaseCount; }
constexpr int IndexOf(Release release) { return Number(release) - Number(kFirstWritten); }

inline constexpr auto kWrittenReleases = [] {
  std::array<Release, kReleaseCount> releases{};
  for (int index = 0; index < kReleaseCount; ++index)
    releases[static_cast<std::size_t>(index)] = ReleaseOfIndex(index);
  return releases;
}();

}  // namespace norvlumo
