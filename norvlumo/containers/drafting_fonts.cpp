#include "norvlumo/containers/drafting_fonts.h"

#include <vector>

#include "norvlumo/containers/setting_blocks.h"
#include "norvlumo/format/lasting.h"

namespace norvlumo {

// Proportional fonts leave `kind` unwritten and write `first` on both sides of `second`:
// kProportional gives 1, 3, 1.
struct FontStyle {
  std::uint8_t kind = 0;  // 1 to 3; what it and the two values tell is not known
  double first = 1, second = 1;
  double spacing = 0.2;
  double slant = 0;
  std::string_view marks = "";
  bool isProportional = false;
};

namespace {

constexpr FontFile kLetters{"SSS1.font", 16}, kMoreLetters{"SSS2.font", 18}, kKanji{"KANJ.font", 2};
constexpr FontFile kAnsiSymbols{"SYM1.font", 24}, kIsoSymbols{"SYM2.font", 26}, kSigns{"SYM3.font", 28};

constexpr double k15Degrees = 0.2617993877991494;
constexpr double kCplSpacing = 0.2857142686843872;

constexpr FontStyle kProportional{.second = 3, .isProportional = true};
constexpr FontStyle kChr{2, 1, 1};
constexpr FontStyle kOwnFont{2, 1, 3};
constexpr FontStyle kVcf{3, 1, 1.75, 0.25};
constexpr FontStyle kScf{3, 1, 1.75, 0.25, k15Degrees};
constexpr FontStyle kMcf{3, 1, 1.75, 0.25, 0, "YY"};
constexpr FontStyle kNls{3, 1, 1.75, 0.2, 0, "YY"};
constexpr FontStyle kCplChr{3, 1, 0.7142857313156128, kCplSpacing};
constexpr FontStyle kCpl{1, 0.714285007867966, 1, kCplSpacing};

constexpr double kUsualHeight = 3.5, kJapaneseHeight = 3.15;

// ?? stands for each language.
constexpr std::string_view kLanguages[] = {"US", "DT", "FC", "HB", "IT", "JP", "SD", "UK"};
// The order of the rows counts, because elements name fonts by place. The first row takes places 1
// to 8, one for each language, so CHR_DSFT is font 9; a row put in between would renumber all that
// follow. The 20 rows make 48 fonts.
constexpr struct {
  std::string_view name, code;
  const FontFile& file;
  const FontStyle& style;
  double height = kUsualHeight;
} kFixedFonts[] = {
    {"CHR_DS??", "DS??", kLetters, kChr},
    {"CHR_DSFT", "DSFT", kAnsiSymbols, kProportional},
    {"CHR_DSIS", "DSIS", kIsoSymbols, kChr},
    {"CHR_KANJ", "KANK", kKanji, kChr, 4.5},
    {"*ANS-DSFTGRAPHID", "DSFT", kAnsiSymbols, kProportional, 1},
    {"*ISO-DSISGRAPHID", "DSIS", kIsoSymbols, kChr, 1},
    {"EU??_VCF", "DS??", kLetters, kVcf},
    {"EU??_SCF", "DS??", kLetters, kScf},
    {"CPL_CHR", "DSUS", kLetters, kCplChr, 1},
    {"CPL_USSM", "DSUS", kLetters, kCpl, 4.1671875},
    {"CPL_USLG", "DSUS", kLetters, kCpl, 6.25078125},
    {"CPL_FTSM", "DSFT", kAnsiSymbols, kCpl, 4.1671875},
    {"CPL_FTLG", "DSFT", kAnsiSymbols, kCpl, 6.25078125},
    {"CHR_DSES", "DSES", kSigns, kChr},
    {"NLS_ISO1", "ISO1", kMoreLetters, kChr},
    {"NLS_I850", "I850", kMoreLetters, kChr},
    {"NLS_S932", "S932", kLetters, kChr},
    {"EU??_MCF", "DS??", kLetters, kMcf},
    {"NLS_ISO2", "ISO2", kMoreLetters, kNls},
    {"NLS_ISO5", "ISO5", kMoreLetters, kNls},
};

std::string InLanguage(std::string_view text, std::string_view language) {
  std::string result(text);
  return result.replace(result.find("??"), language.size(), language);
}

std::vector<FixedFont> ListFixedFonts() {
  std::vector<FixedFont> fonts;
  for (const auto& [name, code, file, style, height] : kFixedFonts) {
    if (name.find("??") == std::string_view::npos) {
      fonts.push_back({std::string(name), std::string(code), &file, &style, height});
      continue;
    }
    for (const std::string_view language : kLanguages) {
      // Compares addresses, not values, so a row must refer to kMcf itself. EUJP_VCF gets height
      // 3.15, while EUJP_MCF keeps 3.5.
      const bool isJapanese = language == "JP" && &style != &kMcf;
      fonts.push_back({InLanguage(name, language), InLanguage(code, language), &file, &style,
                       isJapanese ? kJapaneseHeight : height});
    }
  }
  return fonts;
}

void AppendFont(ByteBuffer& buffer, std::string_view name, std::string_view code, double height,
                const FontStyle& style) {
  using drafting_settings::AppendPadded;
  AppendPadded(buffer, name, 16);
  AppendPadded(buffer, code, 8).F64(style.slant).F64(style.spacing);
  AppendPadded(buffer, style.marks, 6).U8(name.front() == '*' ? 0x81 : 1).U8(style.isProportional ? 2 : 1);
  buffer.F64(height);
  if (style.isProportional) {
    buffer.F64(style.first).F64(style.second).F64(style.first);
  } else {
    // One byte and seven of padding stand where a proportional font has its first double, so both
    // kinds take 24 bytes here and 80 in all.
    AppendPadded(buffer.U8(style.kind), "", 7);
    buffer.F64(style.first).F64(style.second);
  }
}

}  // namespace

std::span<const FixedFont> FixedFonts() {
  static const Lasting kFonts = ListFixedFonts();
  return *kFonts;
}

void AppendFonts(ByteBuffer& buffer, std::span<const DraftingFont> ownFonts) {
  for (const FixedFont& font : FixedFonts())
    AppendFont(buffer, font.name, font.code, font.height, *font.style);
  for (const DraftingFont& font : ownFonts) {
    // A copy, since the slant of the document's font replaces that of the constant. The first own
    // font is number 49.
    FontStyle style = font.isProportional ? kProportional : kOwnFont;
    style.slant = font.slant;
    AppendFont(buffer, font.code, font.code, kUsualHeight, style);
  }
}

}  // namespace norvlumo
