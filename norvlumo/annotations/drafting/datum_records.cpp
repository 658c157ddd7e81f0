// Datums and datum targets. Each is an older element, too.
#include "norvlumo/annotations/drafting/drafting_elements.h"
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kDatum{"DrwDatumFeature", 0x44, 53};
constexpr DraftingKind kOlderTarget{"DrwDatumTarget", 0x41, 53};
constexpr DraftingKind kTarget{"DftDatumTarget", 0xBF, 53};

constexpr Release kFirstWithRtfTargets = kR26;
constexpr int kTargetFrame = 4;

bool HasDiameter(const KvWDrwDatumTarget& target) {
  return (target.targetType == kNonSemanticTarget && target.nonSemantic.hasDiameter) ||
         (target.targetType == kSemanticTarget && target.semantic.targetForm == kCircularTarget);
}

}  // namespace

int DraftingWriter::WriteDrwDatumFeatureRecord(const KvWDrwDatumElement& datum, int reference) {
  const KvWViewSet& view = datum.viewSet;
  const int anchor = Anchor<KvWDrwDatumElement>(view);
  DraftingRecord record(stream_, kDatum);
  record.Attributes({{"TextStyle", "80D51A0000E8C41A", "FEFE"},
                     {"JeleV4Elt", "80AA1B0000E8C018", NextElementValue()},
                     {"LeaderList", "8000460000E8E41A", "FEFE"},
                     {"HorzAnchor", "80071B0000E8C41C", IntegerValue(HorizontalAnchor(anchor))},
                     {"VertAnchor", "80081B0000E8C41C", IntegerValue(VerticalAnchor(anchor))},
                     {"InactivationFlag", "80CC1A0000E8C41A", "FEFE"},
                     {"TextLeaderList", "80C91A0000E8E41A", "FEFE"},
                     {"SubtextList", "80E71A0000E8E41A", "FEFE"},
                     {"AnnPositionY", "80A01B0000E8C407", RealValue(view.annotPos[1])},
                     {"AnnAngle", "809A1B0000E8C407", "E8FE"},
                     {"AnnPositionX", "809F1B0000E8C407", RealValue(view.annotPos[0])},
                     {"AssocPos", "80401B0000E8C41A", "FEFE"}});
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", kShownRecord);
  const int number = record.Append();
  content_.elements.push_back(DatumElement(datum, NextElement(), UseFont(datum.textProperties)));

  const std::string activity = WriteActivityRecord(number);
  const std::string style = WriteDrwTextStyleRecord(datum.textProperties, number);
  const std::string subTexts = WriteSubTexts(std::array<const char*, 1>{datum.label}, number);
  const Placement placement = Place(number, view, reference);
  stream_.Link(number, {{"TextStyle", style},
                        {"LeaderList", placement.leader},
                        {"InactivationFlag", activity},
                        {"SubtextList", subTexts},
                        {"AssocPos", placement.position},
                        {"LeaderList", placement.leaders}});
  return number;
}

int DraftingWriter::WriteDrwDatumTargetRecord(const KvWDrwDatumTarget& target, int reference) {
  const KvWViewSet& view = target.viewSet;
  const KvWTextProperties& properties = target.textProperties;
  const int anchor = Anchor<KvWDrwDatumTarget>(view);
  const bool hasRtf = stream_.GetRelease() >= kFirstWithRtfTargets;
  std::string rtf;
  if (hasRtf) {
    rtf = CCatiaV5File::BuildDatumTargetRtf(properties,
                                            {{false, target.nonSemantic.upperText}, {false, target.label}},
                                            target.nonSemantic.symbolType);
    stream_.Repeat(rtf);
  }

  DraftingRecord record(stream_, hasRtf ? kTarget : kOlderTarget);
  record.Attributes(
      {{"TextStyle", "80D51A0000E8C41A", "FEFE", !hasRtf},
       {"JeleV4Elt", "80AA1B0000E8C018", NextElementValue(), !hasRtf},
       {"LeaderList", "8000460000E8E41A", "FEFE"},
       {"HorzAnchor", "80071B0000E8C41C", IntegerValue(HorizontalAnchor(anchor)), !hasRtf},
       {"VertAnchor", "80081B0000E8C41C", IntegerValue(VerticalAnchor(anchor)), !hasRtf},
       {"InactivationFlag", "80CC1A0000E8C41A", "FEFE"},
       {"TextLeaderList", "80C91A0000E8E41A", "FEFE", !hasRtf},
       {"SubtextList", "80E71A0000E8E41A", "FEFE", !hasRtf},
       {"HasDiameter", "804F230000E8C41C", IntegerValue(HasDiameter(target)), !hasRtf},
       TextAttribute("RTFString", "80271B0000E8C012", rtf, hasRtf),
       {"AnnPositionY", hasRtf ? "80A01B0000E8C007" : "80A01B0000E8C407", RealValue(view.annotPos[1])},
       {"AnnAngle", "809A1B0000E8C407", "E8FE", !hasRtf},
       {"AnnPositionX", hasRtf ? "809F1B0000E8C007" : "809F1B0000E8C407", RealValue(view.annotPos[0])},
       {"GlobalTextFrame", "8094160000E8C01A", "FEFE", hasRtf},
       {"Movable", "81E8C01C", "FEFE", hasRtf},
       {"ObjectList", "82E8E417", "FEFE", hasRtf},
       {"AnchorLeaderDelta", "D973E8E007", RealsValue(std::array{3.0, 3.0}), hasRtf},
       {"AnchorPos", "D701E8C01C", IntegerValue(anchor + 21), hasRtf},
       {"AssocPos", "80401B0000E8C41A", "FEFE"}});
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", kShownRecord);
  if (hasRtf) record.AddProperty("VPLine", EncodeGraphicStyle({.color = properties.textColor}));
  const int number = record.Append();
  content_.elements.push_back(TargetElement(target, NextElement(), UseFont(properties)));

  const std::string activity = WriteActivityRecord(number);
  std::string frame, style, subTexts;
  if (hasRtf) {
    frame = WriteDrwAnnFrameRecord(kTargetFrame, number);
  } else {
    const std::optional<std::string> upper = UpperText(target);
    style = WriteDrwTextStyleRecord(properties, number);
    subTexts =
        WriteSubTexts(std::array<const char*, 2>{upper ? upper->c_str() : nullptr, target.label}, number);
  }
  const Placement placement = Place(number, view, reference, 0, kTargetAnchorPoint);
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
