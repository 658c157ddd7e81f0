// How drafting records and elements read the values of a host.
#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "norvlumo/api/values.h"
#include "norvlumo/records/graphic_properties.h"
#include "norvlumo/session/display_ranges.h"
#include "norvlumo/session/host_arrays.h"

namespace norvlumo {

inline constexpr int kSemanticTarget = 1, kNonSemanticTarget = 2;
inline constexpr int kPointTarget = 1, kCircularTarget = 2, kRectangularTarget = 3;
// Where the leaders of datums and their targets begin, unless the host names another place.
inline constexpr int kDatumAnchorPoint = 9;
inline int AnchorPoint(const KvWLeader& leader, int usual) {
  return leader.anchorPoint != 0 ? leader.anchorPoint : usual;
}

// "VPGlobal" of what is shown and on no layer.
inline constexpr std::string_view kShownRecord = "8EEA84C4FF00";

inline std::span<const KvWLeader> Leaders(const KvWViewSet& view) {
  return HostItems(view.leaders.leaders, view.leaders.count);
}
// The leader to the view's leader position, which a list of leaders replaces.
inline bool HasSingleLeader(const KvWViewSet& view) { return view.isLeader && Leaders(view).empty(); }

// One of three by three, column by column; else the default of the annotation's kind.
template <typename Annotation>
int Anchor(const KvWViewSet& view) {
  return IsInRange(view.anchorPos, 0, 8) ? view.anchorPos : Annotation().viewSet.anchorPos;
}
constexpr int HorizontalAnchor(int anchor) { return anchor / 3; }
constexpr int VerticalAnchor(int anchor) { return 2 - anchor % 3; }

inline int SurfaceLay(const KvWDrwRoughness& roughness) {
  return IsInRange(roughness.surfaceLay, 1, 8) ? roughness.surfaceLay : 1;
}
// The texts of a field, counted from 0, without its symbols.
std::string PlainField(const KvWDrwRoughness& roughness, std::size_t field);

const char* FontName(const KvWTextProperties& properties);
// A colour with a negative component is none, and becomes white.
void MendFrameColor(KvWTextProperties& properties);

// "VPLine" of what has a frame.
std::string FrameLine(const KvWTextProperties& properties);

double TargetDimension(double given);
// The size of a semantic target, the upper text of any other.
std::optional<std::string> UpperText(const KvWDrwDatumTarget& target);

}  // namespace norvlumo
