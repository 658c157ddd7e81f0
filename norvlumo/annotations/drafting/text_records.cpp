// Texts: those of RTF, which notes and captures are, and the plain ones of datums and older symbols.
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

constexpr DraftingKind kText{"DrwText", 0x72, 21};
constexpr DraftingKind kTextStyle{"DrwTextStyle", 0x3B, 37};
constexpr DraftingKind kSubText{
    .name = "DrwSubText", .typeNumber = 0x3A, .objectClass = 53, .typeMark = "C52E8039"};
constexpr DraftingKind kSubTextLiteral{
    "LittSubText", 0x05, 0, DraftingKind::kLiteral, DraftingCatalog::kLiterals, "String"};
constexpr DraftingKind kActivity{"Activity", 0x2C, 0, DraftingKind::kLiteral, DraftingCatalog::kLiterals,
                                 "Boolean"};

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
    stream_.Link(leader, {{"AttachElem", EncodeInteger(text)}});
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
  const bool isNote = layout != TextLayout::kCapture;
  const bool hasPosition = isNote || view.isLeader;
  const bool hasFormat = isNote && release >= kR11;
  const bool hasIndexes = isNote && release >= kR12;

  DraftingRecord record(stream_, kText);
  record.Attributes({{"AnnPositionY", "80381B0000E8C007", RealValue(view.annotPos[1]), hasPosition},
                     {"AnnAngle", "809B390000E8C007", "E8FE", hasFormat},
                     {"AnnPositionX", "80371B0000E8C007", RealValue(view.annotPos[0]), hasPosition},
                     {"AssocPos", "80321B0000E8C41A", "FEFE"},
                     {"AssocOri", "D9A0E9D41A04", "FEFE", layout != TextLayout::kNote},
                     {"OrientationReference", "809A390000E8C01C", "81FE", hasFormat},
                     {"LeaderStd", "809C390000E8C01C", "82FE", hasFormat},
                     {"AnchorLeaderDelta", "80FD1A0000E8E007", "8381E60000000000000840E60000000000000840FE"},
                     {"LeaderList", "800A1B0000E8E41A", "FEFE"},
                     {"LineSpacing", "808D390000E8C007", "E8FE", hasFormat},
                     {"GlobalTextFrame", "8094160000E8C01A", "FEFE", properties.frameType != 0},
                     {"InactivationFlag", "808A2F0000E8D41A", "FEFE"},
                     TextAttribute("RTFString", "80271B0000E8C012", rtf),
                     {"AnchorPos", "80FB1A0000E8C01C", IntegerValue(Anchor<KvWDrwText>(view) + 1)},
                     {"AutoFlip", "8091390000E8C01C", "82FE", hasFormat},
                     {"CharSlant", "8088390000E8C007", "E8FE", hasFormat},
                     {"TextGlobalParameter", "80FB1A0000E8C01C", "800000000CFE"},
                     {"VariableList", "D750E9F40B04", "FEFE"},
                     {"DefinitionList", "80F51A0000E9E01204", "FEFE"},
                     {"ObjectList", "80F71A0000E8F417", "FEFE"},
                     {"ENOVIATimeStamp", "8074390000E8E01C", "FEFE", release >= kR12},
                     {"SupOffset", "8093390000E8C007", RealValue(0.725), hasIndexes},
                     {"SupSize", "8094390000E8C007", RealValue(0.604), hasIndexes},
                     {"SubOffset", "8095390000E8C007", RealValue(0.2772), hasIndexes},
                     {"SubSize", "8096390000E8C007", RealValue(0.604), hasIndexes}});
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", visibility);
  record.AddProperty("VPLine", EncodeGraphicStyle({.color = properties.frameColor}));
  return record.Append();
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
  style.Attributes({{"CharHeight", "80FC1A0000E8C407", RealValue(properties.fontSize)},
                    {"CharSpacing", "80FF1A0000E8C407", RealValue(0.25)},
                    TextAttribute("PoliceName", "80FB1A0000E8C412", font),
                    {"CharWidth", "80FD1A0000E8C407", RealValue(3.0)},
                    {"Color", "80061B0000E8C41C", "80FF" + ColorHex({color.b, color.g, color.r}) + "FE"},
                    {"CharSlant", "80FE1A0000E8C407", "E8FE"},
                    {"CharFixedRatioMode", "80001B0000E8C41C", "82FE"},
                    {"Bold", "80011B0000E8C408", IntegerValue(properties.bold)},
                    {"Italic", "80021B0000E8C408", IntegerValue(properties.italic)}});
  style.SetOwner(owner);
  stream_.Link(style.Append(), {});
  return EncodeInteger(style.number);
}

std::string DraftingWriter::WriteSubTexts(std::span<const char* const> texts, int owner) {
  std::vector<int> subTexts;
  for (const char* text : texts) {
    DraftingRecord subText(stream_, kSubText);
    subText.Attributes({{"TextString", "80D71A0000E8C41A", "FEFE"}});
    subText.SetOwner(owner);
    subTexts.push_back(subText.Append());

    DraftingRecord literal(stream_, kSubTextLiteral);
    const bool isNone = text == nullptr && stream_.HasOlderForm();
    literal.SetValue("849382FE" + (isNone ? "01" : stream_.Text(text != nullptr ? text : "")));
    literal.SetOwner(subText.number);
    stream_.Link(literal.Append(), {});
    stream_.Link(subText.number, {{"TextString", EncodeInteger(literal.number)}});
  }
  return stream_.List(subTexts);
}

}  // namespace norvlumo
