// Texts: those of RTF, which notes and captures are, and the plain ones of datums and older symbols.
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kText{"DrwText", 0x72, 21};
constexpr DraftingKind kTextStyle{"DrwTextStyle", 0x3B, 37};
constexpr DraftingKind kSubText{.name = "DrwSubText", .typeNumber = 0x3A, .objectClass = 53};
constexpr DraftingKind kSubTextLiteral{"LittSubText",       0x05,    0, DraftingKind::kLiteral,
                                       catalogs::kLiterals, "String"};
constexpr DraftingKind kActivity{"Activity", 0x2C, 0, DraftingKind::kLiteral, catalogs::kLiterals, "Boolean"};

}  // namespace

int DraftingWriter::WriteDrwTextForText(KvWDrwText& text, int reference) {
  return WriteNote(CCatiaV5File::BuildAnnotationTextRtf(text.textProperties, text.textCount, text.texts),
                   text.textProperties, text.viewSet, TextLayout::kText, reference);
}

int DraftingWriter::WriteDrwTextForFlagNote(KvWDrwFlagNote& note, int reference) {
  return WriteNote(CCatiaV5File::BuildAnnotationTextRtf(note.textProperties, note.nameCount, note.nameTexts),
                   note.textProperties, note.viewSet, TextLayout::kNote, reference);
}

// The name stands where the others have RTF.
int DraftingWriter::WriteDrwTextForNoa(KvWDrwNoteObjectAttribute& note, int reference) {
  return WriteNote(note.name != nullptr ? note.name : "", note.textProperties, note.viewSet,
                   TextLayout::kNote, reference);
}

int DraftingWriter::WriteNote(const std::string& rtf, KvWTextProperties& properties, const KvWViewSet& view,
                              TextLayout layout, int reference) {
  MendFrameColor(properties);
  const int text = WriteDrwText(rtf, properties, view, layout, kShownRecord);
  const std::string activity = WriteActivityRecord(text);
  const Placement placement = Place(text, view, reference, properties.frameType);
  stream_.Link(text, {{"AssocPos", placement.position},
                      {"LeaderList", placement.leader},
                      {"GlobalTextFrame", placement.frame},
                      {"InactivationFlag", activity},
                      {"LeaderList", placement.leaders}});
  return text;
}

int DraftingWriter::WriteDrwTextForCapture(const KvWCapture& capture, std::string_view visibility) {
  const KvWTextProperties& properties = capture.textProperties;
  const KvWText line{false, capture.name};
  const int text = WriteDrwText(CCatiaV5File::BuildAnnotationTextRtf(properties, 1, &line), properties,
                                capture.viewSet, TextLayout::kCapture, visibility);
  const std::string activity = WriteActivityRecord(text);
  Placement placement;
  if (capture.threeDState && capture.viewSet.isLeader) {
    constexpr double kAtOrigin[] = {0.0};
    const int leader = WriteDrwLeaderRecord({kAtOrigin, kAtOrigin}, text);
    stream_.Link(leader, {});
    placement.leader = stream_.List(std::array{leader});
  }
  if (capture.threeDState && properties.frameType != 0) {
    placement.frame = WriteDrwAnnFrameRecord(properties.frameType, text);
  }
  stream_.Link(text, {{"LeaderList", placement.leader},
                      {"GlobalTextFrame", placement.frame},
                      {"InactivationFlag", activity}});
  return text;
}

int DraftingWriter::WriteDrwText(const std::string& rtf, const KvWTextProperties& properties,
                                 const KvWViewSet& view, TextLayout layout, std::string_view visibility) {
  const Release release = stream_.GetRelease();
  DraftingRecord record(stream_, kText);
  if (release < kR18) {
    DescribeOlderText(record, rtf, properties, view, layout);
  } else {
    DescribeText(record, rtf, properties, view, layout != TextLayout::kCapture || view.isLeader);
  }
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", visibility);
  record.AddProperty("VPLine", FrameLine(properties));
  if (release >= kR19) record.AddProperty("DeltaValueModes", "8D8383828382");
  return record.Append();
}

void DraftingWriter::DescribeText(DraftingRecord& record, const std::string& rtf,
                                  const KvWTextProperties& properties, const KvWViewSet& view,
                                  bool hasPosition) const {
  constexpr ForEachRelease<int> kVersions{
      {kR10, 0},  {kR11, 0},  {kR12, 0},  {kR13, 0},  {kR14, 0},  {kR15, 0},  {kR16, 0},  {kR17, 0},
      {kR18, 6},  {kR19, 7},  {kR20, 8},  {kR21, 12}, {kR22, 12}, {kR23, 15}, {kR24, 15}, {kR25, 15},
      {kR26, 15}, {kR27, 15}, {kR28, 22}, {kR29, 23}, {kR30, 24}, {kR31, 25}, {kR32, 26}};
  const Release release = stream_.GetRelease();
  const bool isFirst = release == kR18;
  record.Attributes({{"CharSlant", {1539, "C007"}, "E8FE"},
                     {"InactivationFlag", {0, "D41A"}, "FEFE"},
                     {"AutoFlip", {1537, "C01C"}, "82FE"},
                     {"SubSize", {3834, "C007"}, RealValue(0.604)},
                     TextAttribute("RTFString", {2159, "C012"}, rtf),
                     {"IsAPresentationOf", {0, "D41A04"}, "FEFE", release >= kR21},
                     {"SupSize", {3830, "C007"}, RealValue(0.604)},
                     {"GeometryConnection", {0, "D41704"}, "FEFE", release >= kR21},
                     {"GeomLink", {0, "D41704"}, "FEFE", release >= kR23},
                     {"OrientationReference", {1824, "C01C"}, "81FE", isFirst},
                     {"ObjectList", {1, "F417"}, "FEFE"},
                     {"AnchorPos", {1533, "C01C"}, IntegerValue(Anchor<KvWDrwText>(view) + 1)},
                     {"LineSpacing", {2167, "C007"}, "E8FE"},
                     {"WrappingWidth", {1, "C007"}, "FEFE", release < kR23},
                     {"TextGlobalParameter2", {4293, "C01C"}, IntegerValue(kVersions[release])},
                     {"DefinitionList", {1, "E012"}, "FEFE"},
                     {"RefForAnnotFields", {3, "D41844"}, "FEFE", !isFirst},
                     {"TextGlobalParameter", {2177, "C01C"}, "800000000CFE"},
                     {"AnnotationPlane", {0, "D41A04"}, "FEFE", release >= kR28},
                     {"3DLeaderList", {0, "F41A04"}, "FEFE", release >= kR28},
                     {"VisuPriority", {1, "D41C04"}, "8DFE", release >= kR28},
                     {"OffsetFromAnnotationPlane", {1, "C407"}, RealValue(view.shiftDist), release >= kR28},
                     {"AnnAngle", {1820, "C007"}, "E8FE", isFirst},
                     {"SupOffset", {3828, "C007"}, RealValue(0.725)},
                     {"LeaderList", {0, "E41A"}, "FEFE"},
                     {"LeaderStd", {1827, "C01C"}, "82FE"},
                     {"AssocOri", {2208, "D41A04"}, "FEFE"},
                     {"AssocPos", {1, "C41A"}, "FEFE"},
                     {"AnnPositionX", {1828, "C007"}, RealValue(view.annotPos[0]), hasPosition},
                     {"AnnPositionY", {1827, "C007"}, RealValue(view.annotPos[1]), hasPosition},
                     {"SubOffset", {3832, "C007"}, RealValue(0.2772)},
                     {"ParmLinks", {0, "F41A"}, "FEFE"},
                     {"VariableList", {1, "F40B"}, "FEFE"},
                     {"ENOVIATimeStamp", {1, "E01C"}, "FEFE"},
                     {"GlobalTextFrame", {2, "C01A"}, "FEFE", properties.frameType != 0},
                     {"FrameContent", {1, "C01A"}, "FEFE", release >= kR23},
                     {"AnchorLeaderDelta", {2165, "E007"}, RealsValue(std::array{3.0, 3.0})}});
}

void DraftingWriter::DescribeOlderText(DraftingRecord& record, const std::string& rtf,
                                       const KvWTextProperties& properties, const KvWViewSet& view,
                                       TextLayout layout) const {
  const Release release = stream_.GetRelease();
  const bool isNote = layout != TextLayout::kCapture;
  const bool hasPosition = isNote || view.isLeader;
  const bool hasFormat = isNote && release >= kR11;
  const bool hasIndexes = isNote && release >= kR12;
  record.Attributes({{"AnnPositionY", {6968, "C007"}, RealValue(view.annotPos[1]), hasPosition},
                     {"AnnAngle", {14747, "C007"}, "E8FE", hasFormat},
                     {"AnnPositionX", {6967, "C007"}, RealValue(view.annotPos[0]), hasPosition},
                     {"AssocPos", {6962, "C41A"}, "FEFE"},
                     {"AssocOri", {2208, "D41A04"}, "FEFE", layout != TextLayout::kNote},
                     {"OrientationReference", {14746, "C01C"}, "81FE", hasFormat},
                     {"LeaderStd", {14748, "C01C"}, "82FE", hasFormat},
                     {"AnchorLeaderDelta", {6909, "E007"}, "8381E60000000000000840E60000000000000840FE"},
                     {"LeaderList", {6922, "E41A"}, "FEFE"},
                     {"LineSpacing", {14733, "C007"}, "E8FE", hasFormat},
                     {"GlobalTextFrame", {5780, "C01A"}, "FEFE", properties.frameType != 0},
                     {"InactivationFlag", {12170, "D41A"}, "FEFE"},
                     TextAttribute("RTFString", {6951, "C012"}, rtf),
                     {"WrappingWidth", {6906, "C007"}, "FEFE", hasFormat},
                     {"AnchorPos", {6907, "C01C"}, IntegerValue(Anchor<KvWDrwText>(view) + 1)},
                     {"AutoFlip", {14737, "C01C"}, "82FE", hasFormat},
                     {"CharSlant", {14728, "C007"}, "E8FE", hasFormat},
                     {"TextGlobalParameter", {6907, "C01C"}, "800000000CFE"},
                     {"VariableList", {1616, "F40B04"}, "FEFE"},
                     {"DefinitionList", {6901, "E01204"}, "FEFE"},
                     {"ObjectList", {6903, "F417"}, "FEFE"},
                     {"ENOVIATimeStamp", {14708, "E01C"}, "FEFE", release >= kR12},
                     {"SupOffset", {14739, "C007"}, RealValue(0.725), hasIndexes},
                     {"SupSize", {14740, "C007"}, RealValue(0.604), hasIndexes},
                     {"SubOffset", {14741, "C007"}, RealValue(0.2772), hasIndexes},
                     {"SubSize", {14742, "C007"}, RealValue(0.604), hasIndexes},
                     {"TextGlobalParameter2", {14743, "C01C"}, "83FE", isNote && release >= kR14}});
}

std::string DraftingWriter::WriteActivityRecord(int owner) {
  DraftingRecord literal(stream_, kActivity);
  literal.SetValue("849281" + stream_.Text("Boolean") + "81");
  literal.SetOwner(owner);
  stream_.Link(literal.Append(), {});
  return EncodeInteger(literal.number);
}

std::string DraftingWriter::WriteDrwTextStyleRecord(const KvWTextProperties& properties, int owner) {
  const std::string font = FontName(properties);
  const KvWColor& color = properties.textColor;
  stream_.Repeat(font);
  DraftingRecord style(stream_, kTextStyle);
  style.Attributes({{"CharHeight", {6908, "C407"}, RealValue(properties.fontSize)},
                    {"CharSpacing", {6911, "C407"}, RealValue(0.25)},
                    TextAttribute("PoliceName", {6907, "C412"}, font),
                    {"CharWidth", {6909, "C407"}, RealValue(3.0)},
                    {"Color", {6918, "C41C"}, "80FF" + ColorHex({color.b, color.g, color.r}) + "FE"},
                    {"CharSlant", {6910, "C407"}, "E8FE"},
                    {"CharFixedRatioMode", {6912, "C41C"}, "82FE"},
                    {"Bold", {6913, "C408"}, IntegerValue(properties.bold)},
                    {"Italic", {6914, "C408"}, IntegerValue(properties.italic)}});
  style.SetOwner(owner);
  stream_.Link(style.Append(), {});
  return EncodeInteger(style.number);
}

std::string DraftingWriter::WriteSubTexts(std::span<const char* const> texts, int owner) {
  std::vector<int> subTexts;
  for (const char* text : texts) {
    DraftingRecord subText(stream_, kSubText);
    subText.Attributes({{"TextString", {6871, "C41A"}, "FEFE"}});
    subText.SetOwner(owner);
    subTexts.push_back(subText.Append());

    DraftingRecord literal(stream_, kSubTextLiteral);
    const bool isNone = text == nullptr && stream_.HasOlderForm();
    const std::string type = stream_.GetRelease() < kR20 ? "FE" : stream_.Text("String");
    literal.SetValue("849382" + type + (isNone ? "01" : stream_.Text(text != nullptr ? text : "")));
    literal.SetOwner(subText.number);
    stream_.Link(literal.Append(), {});
    stream_.Link(subText.number, {{"TextString", EncodeInteger(literal.number)}});
  }
  return stream_.List(subTexts);
}

}  // namespace norvlumo
