// Texts: those of RTF, which notes and captures are, and the plain ones of datums and older symbols.
#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/annotations/drafting/drafting_writer.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/records/parameter_literal.h"
#include "norvlumo/session/document.h"

namespace norvlumo {
namespace {

// Makes the records of annotation texts and of the pieces that hang on them. The note methods and
// the capture method turn their strings into one RTF string, and WriteDrwText appends the text
// record, laid out by one of two describing methods according to the release. Activity literal,
// leaders and frame come after the text because they are given its number, and the text is linked
// last because its links carry theirs. WriteDrwTextStyleRecord and WriteSubTexts stand apart from
// that path: they write for an owner the caller names and return encoded references for the caller
// to link.
constexpr DraftingKind kText{"DrwText", 21};
constexpr DraftingKind kTextStyle{"DrwTextStyle", 37};
constexpr DraftingKind kSubText{"DrwSubText", 53};
// This kind and kActivity take their type from the literals catalog, and their records get a value
// through SetValue where the kinds above get attributes.
constexpr DraftingKind kSubTextLiteral{
    "LittSubText", {catalogs::kLiterals, "String"}, 0, DraftingKind::kLiteral};
constexpr DraftingKind kActivity{"Activity", {catalogs::kLiterals, "Boolean"}, 0, DraftingKind::kLiteral};

// How V5 came to know more of a text.
constexpr ByRelease<int> kTextVersions{{kR10, 0},  {kR14, 2},  {kR18, 6},  {kR19, 7},  {kR20, 8},
                                       {kR21, 12}, {kR23, 15}, {kR26, 20}, {kR28, 22}, {kR29, 23},
                                       {kR30, 24}, {kR31, 25}, {kR32, 26}};

// The value of a literal, up to what it is.
std::string BeginValue(DraftingStream& stream, int magnitude, bool isChanged) {
  const auto literal = BeginLiteral(magnitude, stream.GetRelease(), kGiven, isChanged);
  // The type name goes between the opening hex and the value, which the caller appends. A literal
  // without a type name has its value directly after the hex.
  return literal->typeName ? literal->hex + stream.Text(*literal->typeName) : literal->hex;
}

}  // namespace

// kText and kNote lead to different records only before kR18, where a text has the attribute
// AssocOri and a note has not.
int DraftingWriter::WriteDrwTextForText(KvWDrwText& text, const UserSurface& surface) {
  return WriteNote(CCatiaV5File::BuildAnnotationTextRtf(text.textProperties, text.textCount, text.texts),
                   text.textProperties, text.viewSet, TextLayout::kText, surface);
}

int DraftingWriter::WriteDrwTextForFlagNote(KvWDrwFlagNote& note, const UserSurface& surface) {
  return WriteNote(CCatiaV5File::BuildAnnotationTextRtf(note.textProperties, note.nameCount, note.nameTexts),
                   note.textProperties, note.viewSet, TextLayout::kNote, surface);
}

int DraftingWriter::WriteDrwTextForNoa(KvWDrwNoteObjectAttribute& note, const UserSurface& surface) {
  // There is a single name here, so it becomes an array of one, and the count of 1 has to match
  // it.
  const KvWText name{false, note.name};
  return WriteNote(CCatiaV5File::BuildAnnotationTextRtf(note.textProperties, 1, &name), note.textProperties,
                   note.viewSet, TextLayout::kNote, surface);
}

int DraftingWriter::WriteNote(const std::string& rtf, KvWTextProperties& properties, const KvWViewSet& view,
                              TextLayout layout, const UserSurface& surface) {
  // WriteDrwText takes VPLine from these properties through FrameLine, so the frame colour has to
  // be mended first. The RTF string was built by the caller before this and does not see the
  // mended colour.
  MendFrameColor(properties);
  const int text = WriteDrwText(rtf, properties, view, layout, surface.IsThere(), kShownRecord);
  const std::string activity = WriteActivityRecord(text);
  const Placement placement = Place(text, view, surface, properties.frameType);
  stream_.Link(text, {{"AssocPos", placement.position},
                      {"LeaderList", placement.leader},
                      {"GlobalTextFrame", placement.frame},
                      {"InactivationFlag", activity},
                      {"LeaderList", placement.leaders}});
  return text;
}

// A capture has no surface, so its text is not tied and no AssocPos is linked. Its visibility
// comes from the caller, while notes are written as shown.
int DraftingWriter::WriteDrwTextForCapture(const KvWCapture& capture, std::string_view visibility) {
  const KvWTextProperties& properties = capture.textProperties;
  const KvWText line{false, capture.name};
  const int text = WriteDrwText(CCatiaV5File::BuildAnnotationTextRtf(properties, 1, &line), properties,
                                capture.viewSet, TextLayout::kCapture, false, visibility);
  const std::string activity = WriteActivityRecord(text);
  Placement placement;
  // Leader and frame are made for a capture with threeDState alone. Otherwise both stay as a fresh
  // Placement has them and are linked like that.
  if (capture.threeDState && capture.viewSet.isLeader) {
    constexpr double kAtOrigin[] = {0.0};
    const int leader = WriteDrwLeaderRecord({kAtOrigin, kAtOrigin}, text);
    // Link is called though the leader has nothing to link, as it is for the activity literal and
    // the text style.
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
                                 const KvWViewSet& view, TextLayout layout, bool isTied,
                                 std::string_view visibility) {
  const Release release = stream_.GetRelease();
  DraftingRecord record(stream_, kText);
  if (release < kR18) {
    DescribeOlderText(record, rtf, properties, view, layout, isTied);
  } else {
    // Only a capture without a leader goes without AnnPositionX and AnnPositionY; a text or note
    // has them even when isLeader is false. DescribeOlderText works out the same rule from the
    // layout.
    DescribeText(record, rtf, properties, view, layout != TextLayout::kCapture || view.isLeader, isTied);
  }
  // The owner is whatever record came directly before: text 17 belongs to record 16. The caller
  // must therefore write the owner last, with no other record between the two.
  record.SetOwner(record.number - 1);
  record.AddProperty("VPGlobal", visibility);
  record.AddProperty("VPLine", FrameLine(properties));
  if (release >= kR19) record.AddProperty("DeltaValueModes", "8D8383828382");
  return record.Append();
}

void DraftingWriter::DescribeText(DraftingRecord& record, const std::string& rtf,
                                  const KvWTextProperties& properties, const KvWViewSet& view,
                                  bool hasPosition, bool isTied) const {
  const Release release = stream_.GetRelease();
  // Older releases go to DescribeOlderText, so kR18 is the lowest that arrives here. It alone
  // still has OrientationReference and AnnAngle, and it alone lacks RefForAnnotFields.
  const bool isFirst = release == kR18;
  // The last item of an entry, where there is one, tells whether the release or the annotation has
  // that attribute. At kR23, for example, WrappingWidth is gone and GeomLink and FrameContent are
  // there, but shiftDist is not yet written, as OffsetFromAnnotationPlane starts with kR28.
  record.Attributes(
      {{"CharSlant", {1539, kReal}, RealValue(0.0)},
       {"InactivationFlag", {0, kSource | kComponent}},
       {"AutoFlip", {1537, kInteger}, IntegerValue(1)},
       {"SubSize", {3834, kReal}, RealValue(0.604)},
       TextAttribute("RTFString", {2159, kString}, rtf),
       {"IsAPresentationOf", {0, kSource | kComponent | kUnset}, kNoValue, release >= kR21},
       {"SupSize", {3830, kReal}, RealValue(0.604)},
       {"GeometryConnection", {0, kSource | kReference | kUnset}, kNoValue, release >= kR21},
       {"GeomLink", {0, kSource | kReference | kUnset}, kNoValue, release >= kR23},
       {"OrientationReference", {1824, kInteger}, IntegerValue(0), isFirst},
       {"ObjectList", {1, kList | kSource | kReference}},
       {"AnchorPos", {1533, kInteger}, IntegerValue(Anchor<KvWDrwText>(view) + 1)},
       {"LineSpacing", {2167, kReal}, RealValue(0.0)},
       {"WrappingWidth", {1, kReal}, kNoValue, release < kR23},
       {"TextGlobalParameter2", {4293, kInteger}, IntegerValue(kTextVersions[release])},
       {"DefinitionList", {1, kList | kString}},
       {"RefForAnnotFields", {3, kSource | kLink | kUnset | kFlag40}, kNoValue, !isFirst},
       {"TextGlobalParameter", {2177, kInteger}, IntegerValue(0xC000000)},
       {"AnnotationPlane", {0, kSource | kComponent | kUnset}, kNoValue, release >= kR28},
       {"3DLeaderList", {0, kList | kSource | kComponent | kUnset}, kNoValue, release >= kR28},
       {"VisuPriority", {1, kSource | kInteger | kUnset}, IntegerValue(12), release >= kR28},
       {"OffsetFromAnnotationPlane", {1, kInput | kReal}, RealValue(view.shiftDist), release >= kR28},
       {"AnnAngle", {1820, kReal}, RealValue(0.0), isFirst},
       {"SupOffset", {3828, kReal}, RealValue(0.725)},
       {"LeaderList", {0, kList | kInput | kComponent}},
       {"LeaderStd", {1827, kInteger}, IntegerValue(1)},
       {"AssocOri", {2208, kSource | kComponent | kUnset}},
       {"AssocPos", AssociationHead(isTied, 1)},
       {"AnnPositionX", {1828, kReal}, RealValue(view.annotPos[0]), hasPosition},
       {"AnnPositionY", {1827, kReal}, RealValue(view.annotPos[1]), hasPosition},
       {"SubOffset", {3832, kReal}, RealValue(0.2772)},
       {"ParmLinks", {0, kList | kSource | kComponent}},
       {"VariableList", {1, kList | kSource | kObjectOrText}},
       {"ENOVIATimeStamp", {1, kList | kInteger}},
       {"GlobalTextFrame", {2, kComponent}, kNoValue, properties.frameType != 0},
       {"FrameContent", {1, kComponent}, kNoValue, release >= kR23},
       {"AnchorLeaderDelta", {2165, kList | kReal}, RealsValue(std::array{3.0, 3.0})}});
}

// Serves the releases before kR18, with another order of attributes and mostly other numbers in
// their heads than DescribeText. It needs the layout itself, not just hasPosition, because
// AssocOri depends on kNote.
void DraftingWriter::DescribeOlderText(DraftingRecord& record, const std::string& rtf,
                                       const KvWTextProperties& properties, const KvWViewSet& view,
                                       TextLayout layout, bool isTied) const {
  const Release release = stream_.GetRelease();
  const bool isNote = layout != TextLayout::kCapture;
  const bool hasPosition = isNote || view.isLeader;
  const bool hasFormat = isNote && release >= kR11;
  // A text at kR11 has the format attributes but neither the sub- and superscript ones nor
  // ENOVIATimeStamp. A capture at kR14 has no format and no TextGlobalParameter2, yet it does have
  // ENOVIATimeStamp, which depends on the release alone.
  const bool hasIndexes = isNote && release >= kR12;
  record.Attributes(
      {{"AnnPositionY", {6968, kReal}, RealValue(view.annotPos[1]), hasPosition},
       {"AnnAngle", {14747, kReal}, RealValue(0.0), hasFormat},
       {"AnnPositionX", {6967, kReal}, RealValue(view.annotPos[0]), hasPosition},
       {"AssocPos", AssociationHead(isTied, 6962)},
       {"AssocOri", {2208, kSource | kComponent | kUnset}, kNoValue, layout != TextLayout::kNote},
       {"OrientationReference", {14746, kInteger}, IntegerValue(0), hasFormat},
       {"LeaderStd", {14748, kInteger}, IntegerValue(1), hasFormat},
       {"AnchorLeaderDelta", {6909, kList | kReal}, RealsValue(std::array{3.0, 3.0})},
       {"LeaderList", {6922, kList | kInput | kComponent}},
       {"LineSpacing", {14733, kReal}, RealValue(0.0), hasFormat},
       {"GlobalTextFrame", {5780, kComponent}, kNoValue, properties.frameType != 0},
       {"InactivationFlag", {12170, kSource | kComponent}},
       TextAttribute("RTFString", {6951, kString}, rtf),
       {"WrappingWidth", {6906, kReal}, kNoValue, hasFormat},
       {"AnchorPos", {6907, kInteger}, IntegerValue(Anchor<KvWDrwText>(view) + 1)},
       {"AutoFlip", {14737, kInteger}, IntegerValue(1), hasFormat},
       {"CharSlant", {14728, kReal}, RealValue(0.0), hasFormat},
       {"TextGlobalParameter", {6907, kInteger}, IntegerValue(0xC000000)},
       {"VariableList", {1616, kList | kSource | kObjectOrText | kUnset}},
       {"DefinitionList", {6901, kList | kString | kUnset}},
       {"ObjectList", {6903, kList | kSource | kReference}},
       {"ENOVIATimeStamp", {14708, kList | kInteger}, kNoValue, release >= kR12},
       {"SupOffset", {14739, kReal}, RealValue(0.725), hasIndexes},
       {"SupSize", {14740, kReal}, RealValue(0.604), hasIndexes},
       {"SubOffset", {14741, kReal}, RealValue(0.2772), hasIndexes},
       {"SubSize", {14742, kReal}, RealValue(0.604), hasIndexes},
       {"TextGlobalParameter2",
        {14743, kInteger},
        IntegerValue(kTextVersions[release]),
        isNote && release >= kR14}});
}

// Writes the literal that InactivationFlag refers to, with 0 as its value, and returns its encoded
// number ready for Link. The text must already have its number, which is the owner here.
std::string DraftingWriter::WriteActivityRecord(int owner) {
  DraftingRecord literal(stream_, kActivity);
  literal.SetValue(BeginValue(stream_, KvW_BOOL, false) + EncodeInteger(0));
  literal.SetOwner(owner);
  stream_.Link(literal.Append(), {});
  return EncodeInteger(literal.number);
}

std::string DraftingWriter::WriteDrwTextStyleRecord(const KvWTextProperties& properties, int owner) {
  const std::string font = FontName(properties);
  const KvWColor& color = properties.textColor;
  stream_.Repeat(font);
  DraftingRecord style(stream_, kTextStyle);
  // ColorHex gets blue, green and red in that order, so the first and last channels change places.
  // Height, font, colour, bold and italic come from the properties; spacing, width, slant and
  // ratio mode are the same for each style.
  style.Attributes(
      {{"CharHeight", {6908, kInput | kReal}, RealValue(properties.fontSize)},
       {"CharSpacing", {6911, kInput | kReal}, RealValue(0.25)},
       TextAttribute("PoliceName", {6907, kInput | kString}, font),
       {"CharWidth", {6909, kInput | kReal}, RealValue(3.0)},
       {"Color", {6918, kInput | kInteger}, "80FF" + ColorHex({color.b, color.g, color.r}) + "FE"},
       {"CharSlant", {6910, kInput | kReal}, RealValue(0.0)},
       {"CharFixedRatioMode", {6912, kInput | kInteger}, IntegerValue(1)},
       {"Bold", {6913, kInput | kBoolean}, IntegerValue(properties.bold)},
       {"Italic", {6914, kInput | kBoolean}, IntegerValue(properties.italic)}});
  style.SetOwner(owner);
  stream_.Link(style.Append(), {});
  return EncodeInteger(style.number);
}

// Each text takes two records, a subtext and the literal it owns. With two texts and 50 as the
// next number, the subtexts are 50 and 52 and the literals 51 and 53; the returned list names 50
// and 52 alone.
std::string DraftingWriter::WriteSubTexts(std::span<const char* const> texts, int owner) {
  std::vector<int> subTexts;
  for (const char* text : texts) {
    DraftingRecord subText(stream_, kSubText);
    subText.Attributes({{"TextString", {6871, kInput | kComponent}}});
    subText.SetOwner(owner);
    subTexts.push_back(subText.Append());

    DraftingRecord literal(stream_, kSubTextLiteral);
    // A null text is written as "01" in the older form and as an empty text otherwise. An empty
    // string that is not null is encoded as a text in both.
    const bool isNone = text == nullptr && stream_.HasOlderForm();
    literal.SetValue(BeginValue(stream_, KvW_STRING, true) +
                     (isNone ? "01" : stream_.Text(text != nullptr ? text : "")));
    literal.SetOwner(subText.number);
    stream_.Link(literal.Append(), {});
    // TextString was described before its literal existed, so its value can be linked only now
    // that the literal has a number.
    stream_.Link(subText.number, {{"TextString", EncodeInteger(literal.number)}});
  }
  return stream_.List(subTexts);
}

}  // namespace norvlumo
