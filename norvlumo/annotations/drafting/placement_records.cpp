// What places an annotation in its view: leaders, positions, orientation, frame.
#include <utility>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/records/object_link.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kLeader{"DrwLeader", 0x3C, 37};
constexpr DraftingKind kPosition{"DrwAssociativePosition", 0x24, 133};
constexpr DraftingKind kOrientation{"DrwAssociativeOrientation", 0x25, 85};
constexpr DraftingKind kFrame{"DrwAnnFrame", 0x43, 5};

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

DraftingWriter::Placement DraftingWriter::Place(int annotation, const KvWViewSet& view, int reference,
                                                int frameType, int anchorPoint) {
  Placement placement;
  if (HasSingleLeader(view)) {
    const auto& [x, y] = view.leaderPos;
    const int leader = WriteDrwLeaderRecord({{&x, 1}, {&y, 1}, anchorPoint}, annotation);
    stream_.Link(leader,
                 {{"PointAssoc", WriteDrwAssociativePosition(Positioned::kLeader, reference, x, y, leader)},
                  {"AttachElem", EncodeInteger(annotation)}});
    placement.leader = stream_.List(std::array{leader});
  }
  placement.position = WriteDrwAssociativePosition(Positioned::kAnnotation, reference, view.annotPos[0],
                                                   view.annotPos[1], annotation);
  if (frameType != 0) placement.frame = WriteDrwAnnFrameRecord(frameType, annotation);
  placement.leaders = WriteLeaderList(Leaders(view), annotation, annotation, &view, reference);
  return placement;
}

// Only the first leader of an annotation has a position: its first point, or the leader position of the view.
std::string DraftingWriter::WriteLeaderList(std::span<const KvWLeader> leaders, int owner, int annotation,
                                            const KvWViewSet* positioned, int reference) {
  std::vector<int> records;
  for (const KvWLeader& given : leaders) {
    const KvWViewSet* view = std::exchange(positioned, nullptr);
    const Leader leader{HostItems(given.xValues, given.pointCount),
                        HostItems(given.yValues, given.pointCount), given.anchorPoint,
                        HostItems(given.gaps, given.gapCount, 2), view != nullptr};
    const int record = records.emplace_back(WriteDrwLeaderRecord(leader, owner));
    std::string position;
    if (view != nullptr) {
      position = WriteDrwAssociativePosition(Positioned::kLeader, reference,
                                             leader.x.empty() ? view->leaderPos[0] : leader.x[0],
                                             leader.y.empty() ? view->leaderPos[1] : leader.y[0], record);
    }
    const std::string children =
        WriteLeaderList(HostItems(given.children, given.childCount), record, annotation, nullptr, reference);
    stream_.Link(
        record,
        {{"PointAssoc", position}, {"AttachElem", EncodeInteger(annotation)}, {"LeaderList", children}});
  }
  return stream_.List(records);
}

int DraftingWriter::WriteDrwLeaderRecord(const Leader& leader, int owner) {
  DraftingRecord record(stream_, kLeader);
  record.Attributes({{"YList", "80361B0000E8E407", RealsValue(leader.y)},
                     {"PointAssoc", "801B1B0000E8C41A", "FEFE", leader.isPositioned},
                     {"LeadAngletype", "80A5390000E8C41C", "8001000001FE", stream_.GetRelease() >= kR14},
                     {"SymbolType", "80031B0000E8C41C", "80FFFFFFFFFE"},
                     {"AnchorPoint", "800B1B0000E8C41C", IntegerValue(leader.anchorPoint)},
                     {"XList", "80351B0000E8E407", RealsValue(leader.x)},
                     {"GapList", "80061B0000E9E00704", RealsValue(leader.gaps)},
                     {"AttachElem", "80091B0000E8C017", "FEFE"},
                     {"LeaderList", "808B1B0000E8E41A", "FEFE"}});
  record.SetOwner(owner);
  record.AddProperty("VPLine", "8EEE8439FFFFFF010100");
  record.AddProperty("VPGlobal", "8EEA84E7FF01");
  return record.Append();
}

std::string DraftingWriter::FeatureLink(int feature) const {
  return ObjectLink(context_.featureContainer, static_cast<std::uint32_t>(feature)) + "81";
}

std::string DraftingWriter::WriteDrwAssociativePosition(Positioned what, int reference, double x, double y,
                                                        int owner) {
  const bool ofLeader = what == Positioned::kLeader;
  const bool isLocal = stream_.GetRelease() >= kR14;
  DraftingRecord record(stream_, kPosition);
  record.Attributes(
      {{"PositionnalReference", ofLeader ? "80121B0000E8C417" : "802A1B0000E8C417", "FEFE"},
       {"YLocal", ofLeader ? "80171B0000E8C007" : "802F1B0000E8C007", RealValue(isLocal ? y : 0.0)},
       {"XLocal", ofLeader ? "80161B0000E8C007" : "802E1B0000E8C007", RealValue(isLocal ? x : 0.0)},
       {"XViewCoord", ofLeader ? "80181B0000E8C007" : "80301B0000E8C007", RealValue(x)},
       {"YViewCoord", ofLeader ? "80191B0000E8C007" : "80311B0000E8C007", RealValue(y)},
       {"PositioningBehavior", ofLeader ? "80111B0000E8C01C" : "80291B0000E8C01C", "81FE"},
       {"RelativeShift", ofLeader ? "80151B0000E8C007" : "802D1B0000E8C007", "E8FE"},
       {"ProjectingMode", ofLeader ? "80101B0000E8C01C" : "80281B0000E8C01C", ofLeader ? "81FE" : "82FE"},
       {"SecondaryReference", ofLeader ? "80141B0000E8C417" : "802C1B0000E8C417", "FEFE"}});
  record.SetOwner(owner);
  stream_.Link(record.Append(), {{"PositionnalReference", FeatureLink(reference)}});
  return EncodeInteger(record.number);
}

std::string DraftingWriter::WriteDrwAssociativeOrientationRecord(int reference, const double (&point)[2],
                                                                 int owner) {
  DraftingRecord record(stream_, kOrientation);
  record.Attributes({{"ProjectingMode", "809D380000E8C01C", "81FE"},
                     {"Criteria", "80A11B0000E8C01C", "82FE"},
                     {"Point", "80A91B0000E8E007", RealsValue(std::array{point[0], point[1], 0.0, 0.0})},
                     {"PositionnalReference", "80461B0000E8C417", "FEFE"},
                     {"Angle1", "80A21B0000E8C007", "E8FE"}});
  record.SetOwner(owner);
  stream_.Link(record.Append(), {{"PositionnalReference", FeatureLink(reference)}});
  return EncodeInteger(record.number);
}

std::string DraftingWriter::WriteDrwAnnFrameRecord(int frameType, int owner) {
  DraftingRecord record(stream_, kFrame);
  record.Attributes({{"DescriptNo", "80DA140000E8C41C", IntegerValue(FrameCode(frameType))}});
  record.SetOwner(owner);
  stream_.Link(record.Append(), {});
  return EncodeInteger(record.number);
}

}  // namespace norvlumo
