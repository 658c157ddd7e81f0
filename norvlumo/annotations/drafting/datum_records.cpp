// Datums and datum targets. Each is an older element, too.
#include "norvlumo/annotations/drafting/drafting_elements.h"
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kDatum{"DrwDatumFeature", 53};
constexpr DraftingKind kOlderTarget{"DrwDatumTarget", 53};
constexpr DraftingKind kTarget{"DftDatumTarget", 53};

// From this release on, the texts of a target go into one RTF string on its record. Before it,
// they are records of their own, with a text style record beside them.
constexpr Release kFirstWithRtfTargets = kR26;
constexpr int kTargetFrame = 4;

// Which of the two parts of the target is read depends on targetType, so the type is tested first.
// A target of neither type has no diameter.
bool HasDiameter(const KvWDrwDatumTarget& target) {
  return (target.targetType == kNonSemanticTarget && target.nonSemantic.hasDiameter) ||
         (target.targetType == kSemanticTarget && target.semantic.targetForm == kCircularTarget);
}

// A semantic target names no symbol itself, so its form decides: the bool gives symbol 1 for a
// circular target and 0 for the others.
KvWDrwDatumTargetSymbolType SymbolOf(const KvWDrwDatumTarget& target) {
  return target.targetType == kSemanticTarget ? KvWDrwDatumTargetSymbolType{HasDiameter(target)}
                                              : target.nonSemantic.symbolType;
}

}  // namespace

int DraftingWriter::WriteDrwDatumFeatureRecord(const KvWDrwDatumElement& datum, const UserSurface& surface) {
  const KvWViewSet& view = datum.viewSet;
  const int anchor = Anchor<KvWDrwDatumElement>(view);
  DraftingRecord record(stream_, kDatum);
  record.Attributes({{"TextStyle", {6869, kInput | kComponent}},
                     {"JeleV4Elt", {7082, kLink}, NextElementValue()},
                     {"LeaderList", {17920, kList | kInput | kComponent}},
                     {"HorzAnchor", {6919, kInput | kInteger}, IntegerValue(HorizontalAnchor(anchor))},
                     {"VertAnchor", {6920, kInput | kInteger}, IntegerValue(VerticalAnchor(anchor))},
                     {"InactivationFlag", {6860, kInput | kComponent}},
                     {"TextLeaderList", {6857, kList | kInput | kComponent}},
                     {"SubtextList", {6887, kList | kInput | kComponent}},
                     {"AnnPositionY", {7072, kInput | kReal}, RealValue(view.annotPos[1])},
                     {"AnnAngle", {7066, kInput | kReal}, RealValue(0.0)},
                     {"AnnPositionX", {7071, kInput | kReal}, RealValue(view.annotPos[0])},
                     {"AssocPos", AssociationHead(surface.IsThere(), 6976)}});
  // The owner is the record numbered just before this one, so the caller must have written it
  // directly before this call.
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", kShownRecord);
  const int number = record.Append();
  // JeleV4Elt above already names the number of the next element. This element has to take that
  // number, so nothing may be added to the elements in between.
  content_.elements.push_back(
      DatumElement(datum, NextElement(), UseFont(datum.textProperties), stream_.GetRelease()));

  // The records that belong to the datum name it by its number, so they are written after Append.
  // Link comes last, because it needs their numbers in turn.
  const std::string activity = WriteActivityRecord(number);
  const std::string style = WriteDrwTextStyleRecord(datum.textProperties, number);
  const std::string subTexts = WriteSubTexts(std::array<const char*, 1>{datum.label}, number);
  const Placement placement = Place(number, view, surface, 0, kDatumAnchorPoint);
  // LeaderList stands here twice, before and after the other links. Link leaves out empty values,
  // so the string that Place has filled decides where the leaders are linked.
  stream_.Link(number, {{"TextStyle", style},
                        {"LeaderList", placement.leader},
                        {"InactivationFlag", activity},
                        {"SubtextList", subTexts},
                        {"AssocPos", placement.position},
                        {"LeaderList", placement.leaders}});
  return number;
}

int DraftingWriter::WriteDrwDatumTargetRecord(const KvWDrwDatumTarget& target, const UserSurface& surface) {
  const KvWViewSet& view = target.viewSet;
  const KvWTextProperties& properties = target.textProperties;
  const int anchor = Anchor<KvWDrwDatumTarget>(view);
  const bool hasRtf = stream_.GetRelease() >= kFirstWithRtfTargets;
  std::optional<std::string> upper = UpperText(target);
  // This points into the string held by upper, which must stay alive and unchanged until
  // WriteSubTexts has run. It is null where the target has no upper text.
  char* const upperText = upper ? upper->data() : nullptr;
  std::string rtf;
  if (hasRtf) {
    rtf = CCatiaV5File::BuildDatumTargetRtf(properties, {{false, upperText}, {false, target.label}},
                                            SymbolOf(target));
    // This has to come before Attributes, which registers the same text. Afterwards Repeat would
    // find it in any case and list it once more even on its first use.
    stream_.Repeat(rtf);
  }

  DraftingRecord record(stream_, hasRtf ? kTarget : kOlderTarget);
  // One table serves both kinds: rows marked !hasRtf belong to the older target, rows marked
  // hasRtf to the newer one, and unmarked rows to both. The newer form stores the anchor in a
  // single number, so that anchor 5 becomes 26, where the older one splits it into HorzAnchor and
  // VertAnchor.
  record.Attributes(
      {{"TextStyle", {6869, kInput | kComponent}, kNoValue, !hasRtf},
       {"JeleV4Elt", {7082, kLink}, NextElementValue(), !hasRtf},
       {"LeaderList", {17920, kList | kInput | kComponent}},
       {"HorzAnchor", {6919, kInput | kInteger}, IntegerValue(HorizontalAnchor(anchor)), !hasRtf},
       {"VertAnchor", {6920, kInput | kInteger}, IntegerValue(VerticalAnchor(anchor)), !hasRtf},
       {"InactivationFlag", {6860, kInput | kComponent}},
       {"TextLeaderList", {6857, kList | kInput | kComponent}, kNoValue, !hasRtf},
       {"SubtextList", {6887, kList | kInput | kComponent}, kNoValue, !hasRtf},
       {"HasDiameter", {9039, kInput | kInteger}, IntegerValue(HasDiameter(target)), !hasRtf},
       TextAttribute("RTFString", {6951, kString}, rtf, hasRtf),
       {"AnnPositionY", {7072, hasRtf ? kReal : kInput | kReal}, RealValue(view.annotPos[1])},
       {"AnnAngle", {7066, kInput | kReal}, RealValue(0.0), !hasRtf},
       {"AnnPositionX", {7071, hasRtf ? kReal : kInput | kReal}, RealValue(view.annotPos[0])},
       {"GlobalTextFrame", {5780, kComponent}, kNoValue, hasRtf},
       {"Movable", {0, kInteger}, kNoValue, hasRtf},
       {"ObjectList", {1, kList | kInput | kReference}, kNoValue, hasRtf},
       {"AnchorLeaderDelta", {2163, kList | kReal}, RealsValue(std::array{3.0, 3.0}), hasRtf},
       {"AnchorPos", {1537, kInteger}, IntegerValue(anchor + 21), hasRtf},
       {"AssocPos", AssociationHead(surface.IsThere(), 6976)}});
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", kShownRecord);
  // No text style record is written in this form, so the text colour is put on the record itself.
  if (hasRtf) record.AddProperty("VPLine", EncodeGraphicStyle({.color = properties.textColor}));
  const int number = record.Append();
  // Both forms get an element, although only the older record has the attribute that names its
  // number.
  content_.elements.push_back(
      TargetElement(target, NextElement(), UseFont(properties), stream_.GetRelease()));

  const std::string activity = WriteActivityRecord(number);
  // What the chosen form does not write stays empty here, and Link then drops it. That matters, as
  // the names of absent attributes were not registered by this record.
  std::string frame, style, subTexts;
  if (hasRtf) {
    frame = WriteDrwAnnFrameRecord(kTargetFrame, number);
  } else {
    style = WriteDrwTextStyleRecord(properties, number);
    subTexts = WriteSubTexts(std::array<const char*, 2>{upperText, target.label}, number);
  }
  const Placement placement = Place(number, view, surface, 0, kDatumAnchorPoint);
  stream_.Link(number, {{"TextStyle", style},
                        {"LeaderList", placement.leader},
                        {"InactivationFlag", activity},
                        {"GlobalTextFrame", frame},
                        {"SubtextList", subTexts},
                        {"AssocPos", placement.position},
                        {"LeaderList", placement.leaders}});
  return number;
}

}  // namespace norvlumo
