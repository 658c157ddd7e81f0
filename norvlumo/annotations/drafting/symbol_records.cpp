// Geometrical tolerances and roughness symbols.
#include "norvlumo/annotations/drafting/drafting_elements.h"
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kTolerance{"DftGDT", 21};
constexpr DraftingKind kOlderRoughness{"DrwRough", 53};
constexpr DraftingKind kRoughness{"DftRough", 53};

constexpr Release kFirstWithRtfRoughness = kR13;

// Adds the boxes of a row: its value, then its datums up to the first that is missing.
void AddBoxes(std::vector<std::string>& boxes, const KvWToleranceDetails& row,
              const KvWTextProperties& properties) {
  const auto add = [&](int count, const KvWText* texts) {
    if (HostItems(texts, count).empty()) return false;
    boxes.push_back(CCatiaV5File::BuildAnnotationTextRtf(properties, count, texts));
    return true;
  };
  const bool isOfForm = IsInRange(row.toleranceType, 1, 4);  // these refer to no datum
  if (!add(row.valueCount, row.valueTexts) || isOfForm) return;
  for (std::size_t i = 0; i < std::size(row.referenceTexts); ++i) {
    if (!add(row.referenceCounts[i], row.referenceTexts[i])) return;
  }
}

std::vector<std::string> RoughnessTexts(const KvWDrwRoughness& roughness) {
  constexpr std::string_view kLays[] = {"", "M", "C", "R", "P", "X", "=", "\xE2\x8A\xA5"};
  std::string lay(kLays[SurfaceLay(roughness) - 1]);
  const bool isSymbol = lay == kLays[7];
  std::vector texts{CCatiaV5File::BuildRoughnessRtf(roughness.textProperties, {{isSymbol, lay.data()}})};
  for (const int field : {4, 5, 7, 3, 2, 6, 0, 1}) {
    texts.push_back(CCatiaV5File::BuildAnnotationTextRtf(
        roughness.textProperties, roughness.fieldCounts[field], roughness.fieldTexts[field]));
  }
  return texts;
}

// Both are 0 to 4 afterwards.
void MendSymbol(KvWDrwRoughness& roughness) {
  for (int* value : {&roughness.roughnessContact, &roughness.roughnessType}) {
    if (!IsInRange(*value, 0, 4)) *value = 1;
  }
}

}  // namespace

int DraftingWriter::WriteDftGDTRecord(KvWDrwGeometricalTolerance& tolerance, const UserSurface& surface) {
  MendFrameColor(tolerance.textProperties);
  KvWTextProperties properties = tolerance.textProperties;
  properties.underline = false;
  std::vector<int> types, boxCounts;
  std::vector<std::string> boxes;
  for (const KvWToleranceDetails& row : HostItems(tolerance.rows, tolerance.rowCount)) {
    const std::size_t before = boxes.size();
    AddBoxes(boxes, row, properties);
    types.push_back(row.toleranceType);
    boxCounts.push_back(static_cast<int>(boxes.size() - before));
  }
  const std::string upper =
      CCatiaV5File::BuildAnnotationTextRtf(properties, tolerance.upperTextCount, tolerance.upperTexts);
  const std::string lower =
      CCatiaV5File::BuildAnnotationTextRtf(properties, tolerance.lowerTextCount, tolerance.lowerTexts);

  const KvWViewSet& view = tolerance.viewSet;
  const Release release = stream_.GetRelease();
  DraftingRecord record(stream_, kTolerance);
  record.Attributes(
      {{"OrientationReference", {7893, kInteger}, IntegerValue(0), release >= kR11},
       {"LeaderList", {11030, kList | kInput | kComponent}},
       {"InactivationFlag", {11022, kInput | kComponent}},
       {"ToleranceType", {11156, kList | kInteger}, IntegersValue(types)},
       {"BoxNumber", {11167, kList | kInteger}, IntegersValue(boxCounts)},
       {"StringList", {11171, kList | kString}, TextsValue(boxes.size()), true, boxes},
       TextAttribute("UpperText", {11133, kString}, upper),
       TextAttribute("LowerText", {11138, kString}, lower),
       {"AnchorPosition", {11188, kInteger}, IntegerValue(Anchor<KvWDrwGeometricalTolerance>(view) + 1)},
       {"TextGlobalParameter", {18006, kInteger}, IntegerValue(12), release >= kR12},
       {"AnnPositionY", {6968, kReal}, RealValue(view.annotPos[1])},
       {"AnnAngle", {14747, kReal}, RealValue(0.0), release >= kR11},
       {"AnnPositionX", {6967, kReal}, RealValue(view.annotPos[0])},
       {"AssocPos", AssociationHead(surface.IsThere(), 6962)}});
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", kShownRecord);
  record.AddProperty("VPLine", FrameLine(properties));
  const int number = record.Append();

  const std::string activity = WriteActivityRecord(number);
  const Placement placement = Place(number, view, surface);
  stream_.Link(number, {{"LeaderList", placement.leader},
                        {"InactivationFlag", activity},
                        {"AssocPos", placement.position},
                        {"LeaderList", placement.leaders}});
  return number;
}

// The symbol stands at the leader position, and has no leader.
int DraftingWriter::WriteDrwRoughRecord(KvWDrwRoughness& roughness, const UserSurface& surface) {
  KvWTextProperties& properties = roughness.textProperties;
  const bool hasRtf = stream_.GetRelease() >= kFirstWithRtfRoughness;
  const bool hasFrameColor = stream_.GetRelease() >= kR12;
  if (hasFrameColor && !IsColor(properties.frameColor)) properties.frameColor = kWhite;
  MendSymbol(roughness);
  const int type = std::max(roughness.roughnessType, 1);
  const int contact = roughness.roughnessContact;
  const int anchor = Anchor<KvWDrwRoughness>(roughness.viewSet);
  const double(&point)[2] = roughness.viewSet.leaderPos;
  const std::vector<std::string> texts = hasRtf ? RoughnessTexts(roughness) : std::vector<std::string>();

  DraftingRecord record(stream_, hasRtf ? kRoughness : kOlderRoughness);
  record.Attributes(
      {{"TextStyle", {6869, kInput | kComponent}, kNoValue, !hasRtf},
       {"JeleV4Elt", {7082, kLink}, NextElementValue(), !hasRtf},
       {"HorzAnchor", {6919, kInput | kInteger}, IntegerValue(HorizontalAnchor(anchor)), !hasRtf},
       {"VertAnchor", {6920, kInput | kInteger}, IntegerValue(VerticalAnchor(anchor)), !hasRtf},
       {"AnchorLeaderDelta", {7854, kList | kReal}, RealsValue(std::array{5.0, 5.0, 5.0}), hasRtf},
       {"LeaderList", {7769, kList | kInput | kComponent}, kNoValue, hasRtf},
       {"InactivationFlag", {hasRtf ? 7771U : 6860U, kInput | kComponent}},
       {"Texts", {7936, kList | kString}, TextsValue(texts.size()), hasRtf, texts},
       {"TextLeaderList", {6857, kList | kInput | kComponent}, kNoValue, !hasRtf},
       {"SubtextList", {6887, kList | kInput | kComponent}, kNoValue, !hasRtf},
       {"RoughType", {6962, kInput | kInteger}, IntegerValue(type), !hasRtf},
       {"RoughContactArea", {6963, kInput | kInteger}, IntegerValue(std::max(contact, 1)), !hasRtf},
       {"RoughMode", {6963, kInput | kInteger}, IntegerValue(SurfaceLay(roughness)), !hasRtf},
       {"AnnPositionY", {7072, kInput | kReal}, RealValue(point[1])},
       {"AnnAngle", {7066, kInput | kReal}, RealValue(0.0)},
       {"AnnPositionX", {7071, kInput | kReal}, RealValue(point[0])},
       {"AssocPos", AssociationHead(surface.IsThere(), 6976)},
       {"AssocOri", AssociationHead(surface.IsThere(), 6999)},
       {"GlobalParameter",
        {8346, kInteger},
        IntegerValue(contact == 0 ? 0 : 59 + 4 * contact + type),
        hasRtf},
       {"AnchorPosition", {8262, kInteger}, IntegerValue(anchor + 31), hasRtf}});
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", kShownRecord);
  if (hasFrameColor) record.AddProperty("VPLine", FrameLine(properties));
  const int number = record.Append();

  const std::string activity = WriteActivityRecord(number);
  std::string style, subTexts;
  if (!hasRtf) {
    content_.elements.push_back(RoughnessElement(roughness, NextElement(), UseFont(properties)));
    std::array<std::string, 6> fields;
    std::array<const char*, fields.size()> given{};
    for (std::size_t i = 0; i < fields.size(); ++i) {
      fields[i] = PlainField(roughness, i);
      if (!fields[i].empty()) given[i] = fields[i].c_str();
    }
    style = WriteDrwTextStyleRecord(properties, number);
    subTexts = WriteSubTexts(given, number);
  }
  const std::string position =
      WriteDrwAssociativePosition(Positioned::kSymbol, surface, point[0], point[1], number);
  stream_.Link(number, {{"TextStyle", style},
                        {"InactivationFlag", activity},
                        {"SubtextList", subTexts},
                        {"AssocPos", position},
                        {"AssocOri", WriteDrwAssociativeOrientationRecord(surface, point, number)}});
  return number;
}

}  // namespace norvlumo
