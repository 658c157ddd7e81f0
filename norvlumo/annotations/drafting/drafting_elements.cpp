/*
 * Packs datums, datum targets and roughness symbols into binary drawing elements and returns them
 * as hex text. Element gathers the bytes in one buffer: opening a section closes the one before,
 * and sizes and counts are patched in once they are known, so Finish must come last. BeginDatum
 * writes what datums and targets share and leaves the section of texts open, to which the callers
 * add their texts before the layout. Roughness symbols go their own way through the same Element
 * and have no section of leaders.
 */
#include "norvlumo/annotations/drafting/drafting_elements.h"

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <numbers>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/format/by_release.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/hex_text.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// The tags run on from 0xA0 without a gap, up to 0xA6 for the layout, so a new one in the middle
// would shift those after it.
enum class SectionTag : std::uint16_t { kPlace = 0xA0, kStyle, kName, kLeaders, kLines, kTexts, kLayout };

constexpr int kSymbolFont = 9;
constexpr int kLayFont = 49;
// Text writes its size as a multiple of this, so that 7.0 becomes 2.0.
constexpr double kUnitFontSize = 3.5;

// A double beyond the range of float has no defined conversion, so it is held at the largest float
// of its sign.
float Narrow(double value) {
  constexpr double kMost = std::numeric_limits<float>::max();
  return static_cast<float>(std::clamp(value, -kMost, kMost));
}

class Element {
public:
  // The size at byte 0 and the count of sections at byte 6 are still zero here; Finish fills them
  // in.
  explicit Element(int number) { bytes_.U32(0).U16(1).U16(0).I32(number); }

  // Ends the section before it.
  ByteBuffer& Section(SectionTag tag) {
    EndSection();
    sectionStart_ = bytes_.Size();
    // Places count from 1. The size stays zero until EndSection patches it, and the content is
    // appended to the buffer that is returned.
    return bytes_.U16(++sections_).U16(static_cast<std::uint16_t>(tag)).U32(0);
  }

  void Style(std::string_view head, std::initializer_list<float> measures, std::uint32_t count,
             std::string_view tail) {
    Section(SectionTag::kStyle).U32(7).U32(count).Hex(head);
    for (const double length : {1.0, 5.0, 0.0, 5.0, 0.0, 0.0, 0.0}) bytes_.F64(length);
    for (const float measure : measures) bytes_.F32(measure);
    bytes_.Hex(tail);
    // The name section is opened here too, so nothing more can be added to the style after this
    // call.
    Section(SectionTag::kName).Hex("0300000020202020");
  }

  void Leaders(const KvWViewSet& view, std::string_view end) {
    Section(SectionTag::kLeaders).Hex("0202010001010102");
    // The qualified name is needed because this method hides the free function.
    const std::span<const KvWLeader> leaders = norvlumo::Leaders(view);
    const std::size_t count = HasSingleLeader(view) ? 1 : leaders.size();
    const double length = count == 0 ? 50.0 : 0.0;
    bytes_.F64(0.0).F64(0.0).F64(length).F64(length).F64(0.0).U32(static_cast<std::uint32_t>(count)).U32(0);
    // The view's own leader position stands for a leader with one point, its x and y lying side by
    // side. The count is then 1, so the loop below must find no further leaders or it would no
    // longer match.
    if (HasSingleLeader(view)) Leader(1, kDatumAnchorPoint, {view.leaderPos, 1}, {view.leaderPos + 1, 1});
    for (std::uint16_t place = 0; const KvWLeader& leader : leaders) {
      Leader(++place, AnchorPoint(leader, kDatumAnchorPoint), HostItems(leader.xValues, leader.pointCount),
             HostItems(leader.yValues, leader.pointCount));
    }
    bytes_.U16(static_cast<std::uint16_t>(count)).Hex("010000000000");
    for (std::size_t i = 0; i < count; ++i) bytes_.Hex(end);
  }

  // Text appends to whichever section is open, so this call must come before the first text and no
  // other section may be opened until the last.
  void BeginTexts(std::string_view head) {
    Section(SectionTag::kLines).Hex("0201000000002020");
    Section(SectionTag::kTexts).Hex(head);
  }

  void Text(std::string_view text, int font, double size = kUnitFontSize) {
    // The length is stored in 16 bits. Without the cut, a text of 65536 bytes would be written in
    // full under a length of 0.
    text = text.substr(0, std::numeric_limits<std::uint16_t>::max());
    const auto length = static_cast<std::uint16_t>(text.size());
    bytes_.F32(Narrow(size / kUnitFontSize)).F32(1.0F).U16(length).U16(static_cast<std::uint16_t>(font));
    bytes_.Hex("0907050100000000000000000000").U16(length).Hex(TextToHex(text));
    bytes_.PadTo(4);
  }

  std::string Finish() {
    EndSection();
    // The header has 12 bytes and the sections fill whole words, so four bytes are always left
    // over. With 80 bytes of sections, 92 / 8 gives 11, and the size becomes 12.
    bytes_.Patch(0, static_cast<std::uint32_t>(bytes_.Size() / kWord + 1));
    bytes_.Patch(6, sections_);
    return BytesToHex(bytes_.Bytes());
  }

private:
  static constexpr std::size_t kWord = 8;

  // The number of points is taken from x, so y must have at least as many values.
  void Leader(std::uint16_t place, int anchorPoint, std::span<const double> x, std::span<const double> y) {
    bytes_.F32(25.0F).F32(5.0F).U8(static_cast<std::uint8_t>(x.size())).Hex("01020801");
    bytes_.U8(static_cast<std::uint8_t>(anchorPoint)).U16(place);
    for (std::size_t i = 0; i < x.size(); ++i) bytes_.Hex("0101012020202020").F64(x[i]).F64(y[i]);
  }

  void EndSection() {
    if (sections_ == 0) return;
    // Sizes are rounded up to whole words and include the eight bytes of the section's own head:
    // 21 bytes give (21 + 7) / 8 = 3 words, filled up to 24 bytes.
    const std::size_t words = (bytes_.Size() - sectionStart_ + kWord - 1) / kWord;
    bytes_.ZerosUpTo(sectionStart_ + words * kWord);
    bytes_.Patch(sectionStart_ + 4, static_cast<std::uint32_t>(words));
  }

  ByteBuffer bytes_;
  std::size_t sectionStart_ = 0;
  std::uint16_t sections_ = 0;
};

// What datums and targets differ in, up to their texts.
struct DatumForm {
  std::string_view kind;
  float frameSize, frameAngle;
  std::string_view frame, leaderEnd, texts;
};
constexpr DatumForm kDatumForm{
    "0D", 3.0F, 0.0F, "0A", "0801000000000000", "0201010000000100000060403333B33F"};
constexpr DatumForm kTargetForm{
    "0C", 2.0F, std::numbers::pi_v<float> / 6, "01", "0A01000000000000", "02010300000001000000604067660640"};

Element BeginDatum(const DatumForm& form, const KvWViewSet& view, int number, Release release) {
  constexpr ByRelease<std::string_view> kVersions{{kR10, "18"}, {kR18, "1A"}, {kR21, "1B"}};
  Element element(number);
  element.Section(SectionTag::kPlace)
      .Hex("0100010C")
      .Hex(form.kind)
      .Hex("010101")
      .Hex(kVersions[release])
      .Hex("0202010101010101010101000201010000000000000000")
      .F64(view.annotPos[0])
      .F64(view.annotPos[1]);
  element.Style("0700120000000100",
                {0.2F, 1.0F, 2.0F, 2.0F, 2.0F, 0.5F, 5.0F, 0.5F,           0.0F,
                 0.2F, 0.1F, 0.1F, 2.0F, 5.0F, 0.0F, 1.0F, form.frameSize, form.frameAngle,
                 0.2F, 0.0F, 0.0F},
                19, "0000" + std::string(form.frame) + "00000001010102010302020105010205040202060200000000");
  element.Leaders(view, form.leaderEnd);
  element.BeginTexts(form.texts);
  return element;
}

// Only null becomes a blank; an empty text stays empty.
const char* OrBlank(const char* text) { return text != nullptr ? text : " "; }

}  // namespace

std::string DatumElement(const KvWDrwDatumElement& datum, int number, int font, Release release) {
  Element element = BeginDatum(kDatumForm, datum.viewSet, number, release);
  element.Text(OrBlank(datum.label), font, datum.textProperties.fontSize);
  element.Section(SectionTag::kLayout).Hex("0201010001010000000005804F0001000700000100000000");
  return element.Finish();
}

std::string TargetElement(const KvWDrwDatumTarget& target, int number, int font, Release release) {
  const double size = target.textProperties.fontSize;
  Element element = BeginDatum(kTargetForm, target.viewSet, number, release);
  element.Text(UpperText(target).value_or(" "), font, size);
  element.Text(OrBlank(target.label), font, size);
  if (target.targetType == kSemanticTarget ? target.semantic.targetForm == kCircularTarget
                                           : target.nonSemantic.hasDiameter) {
    element.Text("\xF5", kSymbolFont, size);
  } else {
    // The blank keeps the number of texts at three, as the layout below is the same with and
    // without a diameter.
    element.Text(" ", kSymbolFont);
  }
  element.Section(SectionTag::kLayout)
      .Hex("0201060001010000000027801B020200050000000900000001001208C702060003000000000000003433B3C0")
      .Hex("060005004F0001003333333F00000000050005004F0002000000000000000000020012004701040000000000")
      .F32(Narrow(size * -1.6))
      .Hex("020005004F000300000000000000000000000000");
  return element.Finish();
}

std::string RoughnessElement(const KvWDrwRoughness& roughness, int number, int font) {
  Element element(number);
  element.Section(SectionTag::kPlace)
      .Hex("0400010C10010101180202010101010101010101000101010000000000000000")
      .F64(roughness.viewSet.leaderPos[0])
      .F64(roughness.viewSet.leaderPos[1]);
  element.Style("01000E0000000100", {0.0F, 2.0F, 2.0F, 2.0F, 3.0F, 5.0F, 3.0F, 0.0F, 0.2F}, 9,
                "0000010101020101050102030402020200000000");

  const auto addFields = [&](std::initializer_list<std::size_t> fields) {
    for (const std::size_t field : fields) {
      const std::string text = PlainField(roughness, field);
      // An empty field is written as a blank, so that eight texts come out whatever is filled in:
      // a symbol, three fields, the lay and three more fields. kSteps has one step for each of
      // them.
      element.Text(text.empty() ? " " : text, font);
    }
  };
  constexpr std::string_view kLays = " MCRPX=t";  // the last is a symbol
  const auto lay = static_cast<std::size_t>(SurfaceLay(roughness));
  element.BeginTexts("0201080000000103000060403333B33F");
  element.Text(" ", kSymbolFont);
  addFields({0, 1, 3});
  // Lays count from 1, so 2 gives M in the lay font and 8 gives the last character in the symbol
  // font. A lay of 0 would wrap around and make substr throw.
  element.Text(kLays.substr(lay - 1, 1), lay == kLays.size() ? kSymbolFont : kLayFont);
  addFields({2, 4, 5});

  // Where each text stands, seen from the one before it.
  constexpr struct {
    std::uint16_t code;
    float x, y;
  } kSteps[] = {{27, 0.0F, 0.0F},     {63, 4.9F, 10.5F},  {81, 0.0F, -4.55F},  {79, 5.6F, 5.6F},
                {61, -4.2F, -10.15F}, {63, -7.35F, 0.0F}, {79, 11.55F, 4.55F}, {61, 0.0F, -4.55F}};
  ByteBuffer& layout = element.Section(SectionTag::kLayout);
  layout.Hex(
      "02010A0001010000000027001B01020001001200470803000400050006000700080009000A00000000000000CDCC9CC0");
  // Each step names its own number and the one it starts from: the first is 2 after 1, the last 9
  // after 8. Steps add up, so the third text stands at 4.9, 10.5 - 4.55 = 5.95.
  for (std::uint16_t before = 1; const auto& [code, x, y] : kSteps) {
    layout.U16(static_cast<std::uint16_t>(before + 1)).U16(5).U16(code).U16(before).F32(x).F32(y);
    ++before;
  }
  return element.Finish();
}

}  // namespace norvlumo
