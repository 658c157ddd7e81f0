/*
 * Copies what the RTF parsers return into the structs that the library hands out, and parses
 * nothing itself. ParseRTF and ParseFormattedRTF both pass their styles through StyleOf, so the
 * single style of a simple text and the style of each run are filled by the same rules.
 */
#include "norvlumo/reader/annotations/kinds/annotation_text.h"

#include "norvlumo/reader/drafting/drafting_text.h"
#include "norvlumo/reader/drafting/rtf_text.h"

namespace {

TextStyleStruct StyleOf(const norvlumo::RtfStyle& parsed) {
  TextStyleStruct style;
  style.bold = parsed.bold;
  style.underline = parsed.underline;
  style.italic = parsed.italic;
  // A text without a font gets an empty name, while one without a colour leaves the optional
  // unset, so that it can be told from black.
  style.fontName = parsed.font.value_or("");
  style.height = parsed.height;
  if (const auto& color = parsed.color) style.color = KvRgb{(*color)[0], (*color)[1], (*color)[2]};
  style.scale = parsed.scale;
  style.spacing = parsed.spacing;
  style.justification = parsed.justification;
  style.strikeThrough = parsed.strike;
  style.overline = parsed.overline;
  style.subscript = parsed.subscript;
  style.superscript = parsed.superscript;
  return style;
}

}  // namespace

KvSimpleText ParseRTF(std::string_view rtf) {
  const norvlumo::RtfText parsed = norvlumo::ParseRTFText(rtf);
  KvSimpleText simple{{}, {}, StyleOf(parsed.style)};
  // Even entries are text, odd ones flags: of four entries, 0 and 2 join the text, 1 and 3 the
  // flags. The flags match the text byte for byte only while this order holds.
  for (std::size_t i = 0; i < parsed.pairs.size(); ++i)
    (i % 2 == 0 ? simple.text : simple.symbolFlags) += parsed.pairs[i];
  return simple;
}

CKvTPSFormattedText ParseFormattedRTF(std::string_view rtf, const CKvStdBlock* standard,
                                      std::int32_t version) {
  const auto parsed =
      norvlumo::ParseFormattedText(rtf, norvlumo::drafting::SymbolsOfStandard(standard, version));
  CKvTPSFormattedText formatted{parsed.text};
  for (const auto& symbol : parsed.symbols)
    formatted.symbols.push_back({symbol.first, symbol.last, symbol.code, symbol.name});
  for (const auto& run : parsed.runs) formatted.runs.push_back({run.first, run.last, StyleOf(run.style)});
  for (const auto& frame : parsed.frames)
    formatted.innerFrames.push_back({frame.first, frame.last, frame.kind});
  return formatted;
}
