#include "norvlumo/annotations/annotation_fonts.h"

#include <algorithm>
#include <iterator>

namespace norvlumo {
namespace {

// The doubled parenthesis of Century Gothic is part of its name.
constexpr AnnotationFont kFonts[] = {
    {"Andale Mono IPA (TrueType)", "ANDMOIPA.TTF", "PUQEMGVE", 116},
    {"Arial (TrueType)", "arial.ttf", "A9NDZQ3M", 34},
    {"Arial Black (TrueType)", "ariblk.ttf", "SIARVUP5", 38},
    {"Arial Narrow (TrueType)", "ARIALN.TTF", "5IKA3RK0", 121},
    {"Book Antiqua (TrueType)", "BKANT.TTF", "1R0HDW3F", 125},
    {"Bookman Old Style (TrueType)", "BOOKOSB.TTF", "HCI84WEQ", 127},
    {"CATIA Symbols", "SymbC.pfb", "HIBQPIFM", 187},
    {"CATIA Symbols (TrueType)", "SymbC.ttf", "3VOZH1MJ", 94},
    {"Century Gothic (TrueType))", "GOTHIC.TTF", "6DIPDQV4", 133},
    {"Comic Sans MS (TrueType)", "comic.ttf", "P6UQL7UK", 39},
    {"Courier New (TrueType)", "cour.ttf", "V9WV06JT", 41},
    {"Courier10 BT", "Coure.pfb", "YCW9X9U6", 167},
    {"Courier10 BT (TrueType)", "Coure.ttf", "LHGQOS13", 44},
    {"Dutch801 Rm BT", "Dutch.pfb", "R8CRA65S", 171},
    {"Dutch801 Rm BT (TrueType)", "Dutch.ttf", "QE69OSYG", 49},
    {"Estrangelo Edessa (TrueType)", "estre.ttf", "D6CLNPKT", 53},
    {"Franklin Gothic Medium (TrueType)", "framd.ttf", "0VVZ7VKQ", 54},
    {"Garamond (TrueType)", "GARA.TTF", "9JX34PQO", 130},
    {"Gautami (TrueType)", "gautami.ttf", "IP6MFRQA", 56},
    {"Georgia (TrueType)", "georgia.ttf", "EZM0QXIP", 57},
    {"GOTH", "GOTH.font", "KZZQXX1J", 0},
    {"Haettenschweiler (TrueType)", "HATTEN.TTF", "H8NX0UTY", 137},
    {"Impact (TrueType)", "impact.ttf", "TWRKFDMT", 61},
    {"Ipa-samd Uclphon1 SILDoulosL (TrueType)", "IP769292.TTF", "DOVLOTD1", 138},
    {"Kartika (TrueType)", "kartika.ttf", "ZZAD1ZL2", 62},
    {"KOHG", "KOHG.font", "5QXDGCQJ", 4},
    {"Latha (TrueType)", "latha.ttf", "LYA7EQ03", 63},
    {"LINE", "LINE.font", "LSXTZQ76", 6},
    {"Lucida Console (TrueType)", "lucon.ttf", "1C8KPQBQ", 68},
    {"Lucida Sans (TrueType)", "lsansd.ttf", "0YV6BYIU", 65},
    {"Lucida Sans Unicode (TrueType)", "l_10646.ttf", "U8G23NM4", 69},
    {"Mangal (TrueType)", "mangal.ttf", "TEACH9N0", 70},
    {"Marlett (TrueType)", "marlett.ttf", "6YQSPS3F", 71},
    {"Microsoft Sans Serif (TrueType)", "micross.ttf", "9PRHTHK0", 73},
    {"Monospac821 BT", "Monos.pfb", "1AA197QQ", 176},
    {"Monospac821 BT (TrueType)", "Monos.ttf", "O3PU5HVN", 74},
    {"Monotype Corsiva (TrueType)", "MTCORSVA.TTF", "4ROS3HKF", 139},
    {"MS Outlook (TrueType)", "OUTLOOK.TTF", "7R7ZSS8B", 140},
    {"MV Boli (TrueType)", "mvboli.ttf", "XGKN2DW5", 78},
    {"Palatino Linotype (TrueType)", "pala.ttf", "G0WPAUMD", 79},
    {"Raavi (TrueType)", "raavi.ttf", "CAK3DZDS", 83},
    {"ROM1", "ROM1.font", "2NRVNZ8U", 8},
    {"ROM2", "ROM2.font", "Z8KYQJST", 10},
    {"ROM3", "ROM3.font", "2F8RTUHU", 12},
    {"Shruti (TrueType)", "shruti.ttf", "VCNQMWSC", 84},
    {"SICH", "SICH.font", "H42BLT6P", 14},
    {"SSS3", "SSS3.font", "SXJJ5HAB", 20},
    {"SSS4", "SSS4.font", "7XCHAPTV", 22},
    {"Swis721 BdOul BT", "SwiOuB.pfb", "NPN81P46", 180},
    {"Swis721 BdOul BT (TrueType)", "SwiOuB.ttf", "KBGB48OD", 86},
    {"Swis721 BT", "Swiss.pfb", "67B226G6", 181},
    {"Swis721 BT (TrueType)", "Swiss.ttf", "SIHUFBOZ", 87},
    {"Swis721 LtCn BT", "SwissCL.pfb", "CM0SOD87", 184},
    {"Swis721 LtCn BT (TrueType)", "SwissCL.ttf", "HWV7GZYD", 90},
    {"Sylfaen (TrueType)", "sylfaen.ttf", "KNOXKOGX", 93},
    {"SYM4", "SYM4.font", "P0PFRWTA", 30},
    {"Symbol (TrueType)", "symbol.ttf", "9S1H8DJR", 96},
    {"SymbolMono BT", "SymbM.pfb", "VXEYZWYO", 188},
    {"SymbolMono BT (TrueType)", "SymbM.ttf", "50A5W4C2", 95},
    {"SymbolProp BT", "SymbP.pfb", "OSNF5L2A", 189},
    {"SymbolProp BT (TrueType)", "SymbP.ttf", "US05CKM3", 97},
    {"Tahoma (TrueType)", "tahoma.ttf", "DOIAZVZZ", 98},
    {"Times New Roman (TrueType)", "times.ttf", "F0ZLOSGG", 100},
    {"Traveller Standard (TrueType)", "Std.ttf", "HW5ZRR0S", 85},
    {"TRCH", "TRCH.font", "DUWZUXDR", 32},
    {"Trebuchet MS (TrueType)", "trebuc.ttf", "D1PHGREN", 104},
    {"Tunga (TrueType)", "tunga.ttf", "9VIKJAYU", 108},
    {"TWAbookcase (TrueType)", "TWAbookcase.TTF", "IYFZGRB0", 141},
    {"UniversalMath1 BT", "Mathe.pfb", "LCATJT0T", 175},
    {"UniversalMath1 BT (TrueType)", "Mathe.ttf", "YCKCRRMG", 72},
    {"Verdana (TrueType)", "verdana.ttf", "H4PE07DW", 109},
    {"Vrinda (TrueType)", "vrinda.ttf", "7UA2AT8I", 113},
    {"Webdings (TrueType)", "webdings.ttf", "D006WLC7", 114},
    {"Wingdings (TrueType)", "wingding.ttf", "AJ52SCIY", 115},
    {"Wingdings 2 (TrueType)", "WINGDNG2.TTF", "9SNRLYXA", 142},
    {"Wingdings 3 (TrueType)", "WINGDNG3.TTF", "A9NDZQ3M", 143},
};

constexpr const AnnotationFont* Find(std::string_view displayName) {
  return std::find_if(std::begin(kFonts), std::end(kFonts),
                      [&](const AnnotationFont& font) { return font.displayName == displayName; });
}

constexpr const AnnotationFont* kDefault = Find(kDefaultAnnotationFont);
static_assert(kDefault != std::end(kFonts));

}  // namespace

const AnnotationFont& FindAnnotationFont(std::string_view displayName) {
  const AnnotationFont* font = Find(displayName);
  return font != std::end(kFonts) ? *font : *kDefault;
}

}  // namespace norvlumo
