// What places an annotation in its view: leaders, positions, orientation, frame.
#include <utility>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/records/object_link.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kLeader{"DrwLeader", 37};
constexpr DraftingKind kPosition{"DrwAssociativePosition", 133};
constexpr DraftingKind kOrientation{"DrwAssociativeOrientation", 85};
constexpr DraftingKind kFrame{"DrwAnnFrame", 5};

// How V5 came to know more kinds of angles between a leader and its annotation.
constexpr ByRelease<int> kLeaderVersions{{kR10, 0}, {kR14, 1}, {kR19, 4}, {kR21, 6}, {kR26, 11}, {kR29, 14}};

// The same of positions and orientations.
constexpr ByRelease<int> kPositionVersions{{kR10, 0}, {kR14, 2},  {kR18, 5},  {kR19, 6},
                                           {kR20, 7}, {kR23, 10}, {kR26, 14}, {kR29, 16}};
constexpr ByRelease<int> kOrientationVersions{{kR10, 0}, {kR14, 1},  {kR20, 7},
                                              {kR23, 9}, {kR26, 12}, {kR29, 16}};

// Frames of free size are 1 to 20, those of fixed size 51 to 70. A few have another number for hosts.
int FrameCode(int frameType) {
  constexpr std::pair<int, int> kOtherCodes[] = {{11, 12}, {12, 13}, {13, 11}, {60, 62},
                                                 {61, 63}, {62, 60}, {63, 61}};
  for (const auto& [type, code] : kOtherCodes) {
    if (type == frameType) return code;
  }
  return IsInRange(frameType, 1, 20) || IsInRange(frameType, 51, 70) ? frameType : 0;
}

}  // namespace

DraftingWriter::Placement DraftingWriter::Place(int annotation, const KvWViewSet& view,
                                                const UserSurface& surface, int frameType, int anchorPoint) {
  Placement placement;
  if (HasSingleLeader(view)) {
    const auto& [x, y] = view.leaderPos;
    const int leader =
        WriteDrwLeaderRecord({{&x, 1}, {&y, 1}, anchorPoint, {}, true, surface.IsThere()}, annotation);
    stream_.Link(leader,
                 {{"PointAssoc", WriteDrwAssociativePosition(Positioned::kLeader, surface, x, y, leader)}});
    placement.leader = stream_.List(std::array{leader});
  }
  placement.position = WriteDrwAssociativePosition(Positioned::kAnnotation, surface, view.annotPos[0],
                                                   view.annotPos[1], annotation);
  if (frameType != 0) placement.frame = WriteDrwAnnFrameRecord(frameType, annotation);
  placement.leaders = WriteLeaderList(Leaders(view), annotation, &view, surface, anchorPoint);
  return placement;
}

// Each leader has a position of its own: its first point, or the leader position of the view. Those that
// branch off others have none, and are written without the view.
std::string DraftingWriter::WriteLeaderList(std::span<const KvWLeader> leaders, int owner,
                                            const KvWViewSet* view, const UserSurface& surface,
                                            int anchorPoint) {
  std::vector<int> records;
  for (const KvWLeader& given : leaders) {
    const Leader leader{HostItems(given.xValues, given.pointCount),
                        HostItems(given.yValues, given.pointCount),
                        AnchorPoint(given, anchorPoint),
                        HostItems(given.gaps, given.gapCount, 2),
                        view != nullptr,
                        surface.IsThere()};
    const int record = records.emplace_back(WriteDrwLeaderRecord(leader, owner));
    std::string position;
    if (view != nullptr) {
      const auto& [x, y] = view->leaderPos;
      position = WriteDrwAssociativePosition(Positioned::kLeader, surface, leader.x.empty() ? x : leader.x[0],
                                             leader.y.empty() ? y : leader.y[0], record);
    }
    const std::string children =
        WriteLeaderList(HostItems(given.children, given.childCount), record, nullptr, surface, 0);
    stream_.Link(record, {{"PointAssoc", position}, {"LeaderList", children}});
  }
  return stream_.List(records);
}

int DraftingWriter::WriteDrwLeaderRecord(const Leader& leader, int owner) {
  const Release release = stream_.GetRelease();
  const bool hasGapList = release >= kR21 || !leader.gaps.empty();
  const std::string gaps = hasGapList && leader.gaps.empty() ? "81FE" : RealsValue(leader.gaps);
  DraftingRecord record(stream_, kLeader);
  record.Attributes({{"YList", {3, kList | kInput | kReal}, RealsValue(leader.y)},
                     {"PointAssoc", AssociationHead(leader.isTied, 2, 444), kNoValue, leader.isPositioned},
                     {"LeadAngletype",
                      {1764, kInput | kInteger},
                      IntegerValue(kLeaderVersions[release] << 24 | 1),
                      release >= kR14},
                     {"SymbolType", {1765, kInput | kInteger}, IntegerValue(-1)},
                     {"AnchorPoint", {1763, kInput | kInteger}, IntegerValue(leader.anchorPoint)},
                     {"XList", {3, kList | kInput | kReal}, RealsValue(leader.x)},
                     {"GapList", {1, hasGapList ? kList | kReal : kList | kReal | kUnset}, gaps},
                     {"LeaderList", {0, kList | kInput | kComponent}}});
  record.SetOwner(owner);
  record.AddProperty("VPLine", "8EEE8439FFFFFF010100");
  record.AddProperty("VPGlobal", "8EEA84E7FF01");
  return record.Append();
}

std::string DraftingWriter::FeatureLink(int feature) const {
  return ObjectLink(context_.featureContainer, static_cast<std::uint32_t>(feature), kUndated) + "81";
}

std::string DraftingWriter::WriteDrwAssociativePosition(Positioned what, const UserSurface& surface, double x,
                                                        double y, int owner) {
  if (!surface.IsThere()) return {};
  const Release release = stream_.GetRelease();
  const KvWVector place =
      Sum(surface.inAxes.origin, Sum(Scaled(surface.inAxes.uVector, x), Scaled(surface.inAxes.vVector, y)));
  const int kind = release < kR19 ? 0 : what == Positioned::kLeader ? 30 : 10;
  DraftingRecord record(stream_, kPosition);
  record.Attributes(
      {{"PositionnalReference", {1, kInput | kReference}},
       {"YLocal", {1687, kReal}, RealValue(place.y)},
       {"XLocal", {1685, kReal}, RealValue(place.x)},
       {"XViewCoord", {1686, kReal}, RealValue(x)},
       {"YViewCoord", {1686, kReal}, RealValue(y)},
       {"PositioningBehavior", {1610, kInteger}, IntegerValue(kPositionVersions[release] << 8 | kind)},
       {"RelativeShift", {1611, kReal}, RealValue(place.z)},
       {"ProjectingMode", {1610, kInteger}, IntegerValue(what == Positioned::kAnnotation)},
       {"SecondaryReference", {1, kInput | kReference}},
       {"Type3D", {8, kBoolean}, IntegerValue(0), release >= kR29}});
  record.SetOwner(owner);
  stream_.Link(record.Append(), {{"PositionnalReference", FeatureLink(surface.feature)}});
  return EncodeInteger(record.number);
}

std::string DraftingWriter::WriteDrwAssociativeOrientationRecord(const UserSurface& surface,
                                                                 const double (&point)[2], int owner) {
  if (!surface.IsThere()) return {};
  const auto& [x, y] = point;
  DraftingRecord record(stream_, kOrientation);
  record.Attributes(
      {{"ProjectingMode", {14493, kInteger}, IntegerValue(0)},
       {"Criteria", {7073, kInteger}, IntegerValue(kOrientationVersions[stream_.GetRelease()] << 8 | 1)},
       {"Point", {7081, kList | kReal}, RealsValue(std::array{x, y, x, y, x + 1, y, x, y})},
       {"PositionnalReference", {6982, kInput | kReference}},
       {"Angle1", {7074, kReal}, RealValue(0.0)}});
  record.SetOwner(owner);
  stream_.Link(record.Append(), {{"PositionnalReference", FeatureLink(surface.feature)}});
  return EncodeInteger(record.number);
}

std::string DraftingWriter::WriteDrwAnnFrameRecord(int frameType, int owner) {
  DraftingRecord record(stream_, kFrame);
  record.Attributes({{"DescriptNo", {5338, kInput | kInteger}, IntegerValue(FrameCode(frameType))}});
  record.SetOwner(owner);
  if (stream_.GetRelease() >= kR19) record.AddProperty("VPLine", "8EEB8401000000");
  stream_.Link(record.Append(), {});
  return EncodeInteger(record.number);
}

}  // namespace norvlumo
