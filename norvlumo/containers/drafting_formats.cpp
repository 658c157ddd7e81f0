/*
 * Writes three tables of constants as runs of binary records: number formats, then frames, then
 * tolerance formats. Within a table the records have one length (328, 64 and 312 bytes), whichever
 * branch writes them. The published counts are taken from the same tables, so a new row changes
 * counts and output together. Some fields are runs of digits, kept as text such as "12221110" and
 * written as one byte for each digit.
 */
#include "norvlumo/containers/drafting_formats.h"

#include <iterator>

#include "norvlumo/containers/setting_blocks.h"

namespace norvlumo {
namespace {

using drafting_settings::AppendPadded;

// The length of the text decides how many bytes are written, so a digit too many or too few shifts
// all that follows. "281" gives the bytes 2, 8, 1.
ByteBuffer& AppendDigits(ByteBuffer& buffer, std::string_view digits) {
  for (const char digit : digits) buffer.U8(static_cast<std::uint8_t>(digit - '0'));
  return buffer;
}

// The values go into the output as they are, and the angles must stay behind the lengths:
// AppendNumberFormat() takes units from kRadian on as angles.
enum Unit : std::uint8_t { kMillimetre = 1, kInch, kRadian, kDegree, kGrade };
enum Separator : std::uint8_t { kComma = 6, kPoint = 11 };
// One byte, since a part has room for a single char; in UTF-8 the sign would take two.
constexpr char kDegreeSign = '\xB0';

// A number has up to three parts, the smallest one first: inches and feet, or seconds, minutes and degrees.
struct NumberPart {
  std::uint8_t zeroMode;  // 1 or 2
  char sign = ' ';
  // The sign is written whether or not this is set: the second part of DISTINCH has a sign with
  // the flag at 0.
  bool hasSign = false;
  // The size of this part in the unit of the format: 12 for feet in inches, 1 / 3600. for seconds
  // in degrees. The point there matters, as 1 / 3600 is 0 in whole numbers.
  double factor = 1;
  double raised = 0;
};

// All three parts are written even where `shownParts` is 1. `choices` needs eight digits. The
// format's own `factor` scales the unit: with millimetres, 0.001 makes microns and 1000 makes
// metres.
struct NumberFormat {
  std::string_view name;
  double factor = 1;
  Unit unit = kMillimetre;
  std::uint8_t shownParts = 1;
  NumberPart parts[3] = {{1}, {2}, {1}};
  std::string_view choices = "12221110";
  Separator separator = kPoint;
  float rest = 0.5;
};

constexpr NumberFormat kNumberFormats[] = {
    {.name = "NUM.DIMM"},
    {.name = "NUM,DIMM", .separator = kComma},
    {.name = "NUM.DINC", .unit = kInch, .parts = {{1}, {1}, {1}}, .choices = "22222110"},
    {.name = "NUM.DIMP",
     .unit = kInch,
     .shownParts = 2,
     .parts = {{1, '"', true, 1, 0.2}, {2, '\'', true, 12, 0.2}, {1}},
     .choices = "22221110"},
    {.name = "ANS.DIMM", .choices = "22222110"},
    {.name = "NUM.ADMS",
     .unit = kDegree,
     .shownParts = 3,
     .parts = {{2, '"', true, 1 / 3600., 0.2},
               {2, '\'', true, 1 / 60., 0.2},
               {1, kDegreeSign, true, 1, 0.2}}},
    {.name = "NUM,ADMS",
     .unit = kDegree,
     .shownParts = 3,
     .parts = {{1, '"', true, 1 / 3600., 0.2}, {2, '\'', true, 1 / 60., 0.2}, {1, kDegreeSign, true, 1, 0.2}},
     .separator = kComma},
    {.name = "INC.ADMS",
     .unit = kDegree,
     .shownParts = 3,
     .parts = {{1, '"', true, 1 / 3600., 0.2}, {1, '\'', true, 1 / 60., 0.2}, {1, kDegreeSign, true, 1, 0.2}},
     .choices = "22222110"},
    {.name = "NUM.ARAD", .unit = kRadian},
    {.name = "DISTMM", .parts = {{2}, {2}, {1}}},
    {.name = "DISTINCH", .unit = kInch, .parts = {{1, '"', true}, {2, '\''}, {1}}},
    {.name = "ANGLEDEC", .unit = kDegree, .parts = {{2, kDegreeSign, true}, {2}, {1}}},
    {.name = "ANGLEDMS",
     .unit = kDegree,
     .shownParts = 3,
     .parts = {{2, '"', true, 1 / 3600.}, {2, '\'', true, 1 / 60.}, {1, kDegreeSign, true}}},
    {.name = "FEET-INC",
     .unit = kInch,
     .shownParts = 2,
     .parts = {{1, '"', true}, {1, '\'', true, 12}, {1}},
     .choices = "12211110"},
    {.name = "micron", .factor = 0.001},
    {.name = "mm"},
    {.name = "cm", .factor = 10},
    {.name = "m", .factor = 1000},
    {.name = "km", .factor = 1000000},
    {.name = "in", .unit = kInch},
    {.name = "ftinch",
     .unit = kInch,
     .shownParts = 2,
     .parts = {{1, '"', true}, {2, '\'', true, 12}, {1}},
     .choices = "22221110",
     .rest = 0},
    {.name = "grade", .unit = kGrade},
};

// The name and the head take 40 bytes, the three parts 80 each and the rest 48, which makes 328.
void AppendNumberFormat(ByteBuffer& buffer, const NumberFormat& format) {
  const std::uint8_t isAngle = format.unit >= kRadian;
  AppendPadded(buffer, format.name, 16).F64(format.factor);
  buffer.U8(1).U8(1 + isAngle).U8(format.unit).U8(0).U8(format.shownParts).U8(1);
  AppendPadded(buffer, "", 10);
  for (const NumberPart& part : format.parts) {
    buffer.F64(part.factor).F64(0).F64(part.raised).F64(1).F64(1).U32(1).U32(1).U8(part.zeroMode);
    AppendPadded(buffer, "", 5).U8(part.hasSign).U8(0);
    AppendPadded(buffer, {&part.sign, 1}, 24);
  }
  AppendDigits(buffer.F64(1).F32(0).F32(format.rest).U32(1), format.choices);
  AppendPadded(buffer.U32(format.separator).U32(1), "", 4).F64(0.5);
}

// The shape decides how the other fields are written. Shapes up to 3 need four digits in `choices`
// and store `values` as three doubles; the others need one digit, and their second value is stored
// as a float.
struct Frame {
  std::string_view name;
  std::uint8_t shape;
  std::string_view choices;
  double values[3];

  // Rectangles, flags and oblongs have widths; balls, triangles and the like a size.
  bool HasWidths() const { return shape <= 3; }
};

// A name may fill all 16 bytes, as *ISO-FEATURECTRL does, and then no padding ends it.
constexpr Frame kFrames[] = {
    {"FRM_RECT", 1, "2231", {2, 2, 4}},
    {"FRM_FLAG", 2, "2221", {2, 2, 5}},
    {"FRM_OBLO", 3, "2231", {0.1, 2, 4}},
    {"FRM_BALL", 4, "2", {0.78, 0, 1}},
    {"*ISO-FEATURECTRL", 1, "3331", {0.5, 0.5, 4}},
    {"*ISO-COMPOSIFEAT", 1, "3331", {0.5, 1.5, 4}},
    {"*ISO-DATUMFEATUR", 5, "3", {0.78, 0, 1}},
    {"*ANS-DATUMFEATUR", 1, "4331", {4, 0.5, 4}},
    {"*ISO-DATUMTARGET", 8, "3", {0.78, 0.30000001192092896, 0.7692307692307693}},
    {"*ANS-DATUMTARGET", 8, "3", {0.78, 0.30000001192092896, 0.673076923076923}},
    {"RECTP11", 1, "2231", {1, 1, 4}},
    {"FLAGP115", 2, "2221", {1, 1, 5}},
    {"OBLOP11", 3, "2231", {1, 1, 4}},
    {"BALR3.5", 4, "1", {0.78, 0, 3.5}},
    {"BALR5", 4, "1", {0.78, 0, 5}},
    {"BALR7", 4, "1", {0.78, 0, 7}},
    {"BALR10", 4, "1", {0.78, 0, 10}},
    {"BALR12.5", 4, "1", {0.78, 0, 12.5}},
    {"TRIR3.5", 6, "1", {0.78, 0, 3.5}},
    {"TRIR5", 6, "1", {0.78, 0, 5}},
    {"MARKR3.5", 7, "1", {0.7853981633974483, 0, 3.5}},
};

void AppendFrame(ByteBuffer& buffer, const Frame& frame) {
  const auto& [first, second, third] = frame.values;
  AppendPadded(buffer, frame.name, 16).U8(frame.name.front() == '*' ? 0x81 : 1).U8(1).U8(0);
  AppendPadded(buffer, "", 3).U8(frame.shape).U8(' ');
  // Both branches write 40 bytes: 8 + 4 + 4 + 24 with widths, 8 + 8 + 1 + 3 + 4 + 8 + 8 with a
  // size.
  if (frame.HasWidths()) {
    AppendPadded(AppendDigits(buffer.F64(0), frame.choices), "", 4).F64(first).F64(second).F64(third);
  } else {
    AppendPadded(AppendDigits(buffer.F64(first).F64(0), frame.choices), "", 3)
        .F32(static_cast<float>(second));
    AppendPadded(buffer, "", 8).F64(third);
  }
}

// Tolerances are numbers (types 1 and 2) or texts, in one line or in two, at the middle or the bottom of the
// value. A combination has the numbers of two other formats.
struct ToleranceFormat {
  std::string_view name;
  std::uint8_t type = 1;
  // Does not follow from the type: TOL_ALP2 and TOL_ALP3 both have type 4, the first with one line
  // and the second with two.
  std::uint8_t lines = 2;
  double intY = 0, intX = 0, extY = 0, extX = 0;
  double displayFactor = 1;
  bool isCentred = false;
  int separators[2] = {0, 0};
  // Written for formats of one line only.
  int lineSeparator = 0;
  double scale = 1;
  std::string_view choices = "21112121";
  // Places in kToleranceFormats, counted from 1; 0 in the first means no combination. The 13 and
  // 12 of ISOCOMB are ISOALPH1 and ISONUM, so a row put in before those makes the numbers wrong.
  int combined[2] = {0, 0};

  bool IsNumeric() const { return type <= 2; }
};

constexpr ToleranceFormat kToleranceFormats[] = {
    {.name = "TOL_NUM2", .intY = 0.6, .extX = 0.6, .isCentred = true, .scale = 0.7},
    {.name = "ANS_NUM2", .intY = 0.6, .extX = 0.6, .isCentred = true, .choices = "01112121"},
    {.name = "DIN_NUM2", .intY = 0.6, .extX = 0.6, .isCentred = true, .scale = 0.7, .choices = "21111111"},
    {.name = "SGL_NUM2",
     .intY = 0.6,
     .extX = 0.6,
     .displayFactor = 2,
     .isCentred = true,
     .separators = {3, 4},
     .scale = 0.7,
     .choices = "01112121"},
    {.name = "INC_NUM2", .intY = 0.6, .extX = 0.6, .isCentred = true, .choices = "21112222"},
    {.name = "TOL_RES2", .type = 2, .intY = 0.6},
    {.name = "TOL_ALP1", .type = 3, .lines = 1, .extX = 0.6},
    {.name = "TOL_ALP2", .type = 4, .lines = 1, .intX = 0.6, .extX = 0.6, .lineSeparator = 1},
    {.name = "TOL_ALP3", .type = 4, .intY = 0.6, .extX = 0.6, .isCentred = true, .scale = 0.7},
    {.name = "TOL_0.7", .intY = 0.25, .extX = 0.5, .scale = 0.715, .choices = "21111111"},
    {.name = "TOL_1.0", .intY = 0.5, .extX = 0.5},
    {.name = "ISONUM",
     .intY = 0.5,
     .extX = -0.5,
     .displayFactor = 2.5,
     .separators = {3, 4},
     .choices = "02112121"},
    {.name = "ISOALPH1", .type = 3, .lines = 1, .extX = 0.5},
    {.name = "ISOALPH2", .type = 4, .intY = 0.25, .extX = 0.5, .scale = 0.715},
    {.name = "CPL_FLA1", .type = 3, .lines = 1, .extX = 0.2857142686843872, .displayFactor = 25.4},
    {.name = "CPL_FLA3", .type = 4, .intY = 0.5, .extX = 0.2857142686843872, .isCentred = true},
    {.name = "CPL_50A1",
     .type = 3,
     .lines = 1,
     .extY = 0.25,
     .extX = 0.2142857015132904,
     .displayFactor = 25.4,
     .scale = 0.5},
    {.name = "CPL_50A3",
     .type = 4,
     .intY = 0.25,
     .extX = 0.2142857015132904,
     .isCentred = true,
     .scale = 0.5},
    {.name = "CPL_75A1",
     .type = 3,
     .lines = 1,
     .extY = 0.125,
     .extX = 0.25,
     .displayFactor = 25.4,
     .scale = 0.75},
    {.name = "CPL_75A3",
     .type = 4,
     .intY = 0.375,
     .extX = 0.25,
     .displayFactor = 25.4,
     .isCentred = true,
     .scale = 0.75},
    {.name = "MTL_A1N2", .extX = 0.6, .isCentred = true, .combined = {7, 4}},
    {.name = "ISOCOMB", .extX = -0.5, .scale = 0.001, .combined = {13, 12}},
    {.name = "TOL_RES1", .type = 2, .lines = 1, .lineSeparator = 16},
};

void AppendSeparator(ByteBuffer& buffer, int number, std::size_t blanks) {
  AppendPadded(buffer.U8(2), "", blanks).U16(1).I32(number).U32(1);
  AppendPadded(buffer, "", 24);
}

// Follows the name that AppendToleranceFormat() has written, and must come to the same 296 bytes
// as a plain format: 8 + 192 + 2 * 48. It uses `extX`, `scale`, `isCentred` and `combined`; other
// fields set in such a row have no effect.
void AppendCombination(ByteBuffer& buffer, const ToleranceFormat& format) {
  AppendPadded(buffer.U8(1).U8(2).U8(0), "", 3);
  AppendPadded(buffer.U8(2).U8(0), "", 192);
  for (const int number : format.combined) {
    buffer.F64(format.extX).F64(0).F64(format.scale).U8(' ');
    AppendDigits(buffer, format.isCentred ? "281" : "391").I32(number).U32(0).U32(1).U16(1);
    AppendPadded(buffer, "", 6);
  }
}

void AppendToleranceFormat(ByteBuffer& buffer, const ToleranceFormat& format) {
  AppendPadded(buffer, format.name, 16);
  if (format.combined[0] != 0) return AppendCombination(buffer, format);

  const bool hasTwoLines = format.lines == 2;
  AppendPadded(buffer.U8(1).U8(1).U8(0), "", 3).U8(format.type).U8(format.lines);
  buffer.F64(format.intY).F64(format.intX).F64(format.extY).F64(format.extX).F64(format.displayFactor).U32(1);
  AppendPadded(AppendDigits(buffer, format.isCentred ? "08232" : "09332"), "", 7);
  for (const int number : format.separators) AppendSeparator(buffer, number, 1);
  buffer.F64(format.scale);
  // Both branches take 24 bytes, so what follows stands at offset 184 of the record either way.
  if (format.IsNumeric()) {
    // The larger number is the next double after 1, so its bytes differ from those of 1; rounding
    // it would change the output.
    AppendDigits(buffer.F64(hasTwoLines ? 1.0000000000000002 : 1).U32(1).U32(1), format.choices);
  } else {
    AppendPadded(buffer.U32(1).U8(2), "", 19);
  }
  // Two bytes and 126 of padding take the same 128 bytes as a double and three separators of 40.
  if (hasTwoLines) {
    AppendPadded(AppendDigits(buffer, "11"), "", 126);
  } else {
    buffer.F64(1);
    for (const int number : {0, format.lineSeparator, 0}) AppendSeparator(buffer, number, 5);
  }
}

}  // namespace

const DraftingFormatCounts kDraftingFormatCounts = {std::size(kNumberFormats), std::size(kFrames),
                                                    std::size(kToleranceFormats)};

// With 22 number formats, 21 frames and 23 tolerance formats this appends 7216 + 1344 + 7176 =
// 15736 bytes. That is a multiple of 8, which the word count in ComposeStandardEntry() relies on.
void AppendDraftingFormats(ByteBuffer& buffer) {
  for (const NumberFormat& format : kNumberFormats) AppendNumberFormat(buffer, format);
  for (const Frame& frame : kFrames) AppendFrame(buffer, frame);
  for (const ToleranceFormat& format : kToleranceFormats) AppendToleranceFormat(buffer, format);
}

}  // namespace norvlumo
