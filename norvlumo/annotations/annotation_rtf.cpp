// The visible text of a 3D annotation as its drafting records hold it: a small RTF document. Its font 1 and
// its only colour are those of the annotation; every line of text is a group of its own:
//
//   {{\fonttbl{\f1 Monospac821 BT;}}{\colortbl\red0\green0\blue0;}{\ql\fs200\f1\cf1 AB}}
//
// Of the characters of a text backslash and braces are escaped.
#include <algorithm>
#include <cstdint>
#include <iterator>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/format/engineering_symbols.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/format/utf8.h"
#include "norvlumo/session/document.h"

namespace {

struct SymbolFonts {
  std::string_view table;  // after font 1
  std::string_view field;  // opens a symbol
};
constexpr SymbolFonts kAnnotationSymbols{R"({\f2 SYM2;}{\f3 SYM1;})", R"({\field{\*\dsindex-3}{\fldrslt )"};
constexpr SymbolFonts kRoughnessSymbols{R"({\f2SYM2;})", R"({\field{\*\dsindex-2}{\fldrslt )"};

constexpr KvWDrwDatumTargetSymbolType kDiameterSymbol{1}, kSquareSymbol{2};

int InThousandths(double size) {
  constexpr int kMost = std::numeric_limits<int>::max();
  constexpr double kMostSize = kMost / 1000.0;
  return size < kMostSize ? static_cast<int>(std::max(size, -kMostSize) * 1000.0) : kMost;
}

std::string Header(const KvWTextProperties& properties, std::string_view symbolFonts) {
  const KvWColor& color = properties.textColor;
  std::string rtf = R"({{\fonttbl{\f1 )";
  rtf += norvlumo::FontName(properties);
  rtf.append(";}").append(symbolFonts).append("}");
  rtf += R"({\colortbl\red)" + std::to_string(color.r) + R"(\green)" + std::to_string(color.g) + R"(\blue)" +
         std::to_string(color.b) + ";}";
  return rtf;
}

// Opens the group of a line.
std::string Style(const KvWTextProperties& properties, bool underline) {
  std::string style = R"({\ql\fs)" + std::to_string(InThousandths(properties.fontSize)) + R"(\f1\cf1)";
  if (properties.bold) style += R"(\b)";
  if (properties.italic) style += R"(\i)";
  if (underline) style += R"(\ul)";
  return style + " ";
}

void AppendEscaped(std::string& rtf, std::string_view line) {
  for (const char c : line) {
    if (c == '\\' || c == '{' || c == '}') rtf += '\\';
    rtf += c;
  }
}

// A document has them as characters.
void AppendSymbols(std::string& rtf, std::string_view symbols) {
  using norvlumo::EngineeringSymbol, norvlumo::kEngineeringSymbols;
  while (!symbols.empty()) {
    std::string_view character = symbols;
    if (!norvlumo::TakeUtf8Character(symbols)) symbols.remove_prefix(1);
    character.remove_suffix(symbols.size());
    const auto* known = std::end(kEngineeringSymbols);
    if (character.size() == 1) {
      const auto place = static_cast<std::uint8_t>(character.front());
      known = std::ranges::find(kEngineeringSymbols, place, &EngineeringSymbol::code);
    }
    AppendEscaped(rtf, known != std::end(kEngineeringSymbols) ? known->utf8 : character);
  }
}

// The last line of a text ends no paragraph: the next text goes on after it.
void AppendLines(std::string& rtf, std::string_view text, std::string_view style) {
  for (std::size_t end; (end = text.find('\n')) != std::string_view::npos; text.remove_prefix(end + 1)) {
    AppendEscaped(rtf.append(style), text.substr(0, end));
    rtf += R"(\par})";
  }
  AppendEscaped(rtf.append(style), text);
  rtf += "}";
}

std::string BuildTexts(const KvWTextProperties& properties, std::span<const KvWText> texts,
                       const SymbolFonts& symbols) {
  const bool anySymbol =
      std::any_of(texts.begin(), texts.end(), [](const KvWText& text) { return text.isSymbol; });
  std::string rtf = Header(properties, anySymbol ? symbols.table : "");
  const std::string style = Style(properties, properties.underline);
  const std::size_t start = rtf.size();
  for (const KvWText& text : texts) {
    if (text.text == nullptr) continue;
    if (text.isSymbol) {
      AppendSymbols(rtf.append(symbols.field).append(style), text.text);
      rtf += "}}}";
    } else {
      AppendLines(rtf, text.text, style);
    }
  }
  // Without any text there is an empty line.
  if (rtf.size() == start) AppendLines(rtf, "", style);
  return rtf + "}";
}

}  // namespace

std::string CCatiaV5File::BuildAnnotationTextRtf(const KvWTextProperties& properties, int count,
                                                 const KvWText* texts) {
  return BuildTexts(properties, norvlumo::HostItems(texts, count), kAnnotationSymbols);
}

std::string CCatiaV5File::BuildRoughnessRtf(const KvWTextProperties& properties,
                                            const std::vector<KvWText>& texts) {
  return BuildTexts(properties, texts, kRoughnessSymbols);
}

std::string CCatiaV5File::BuildDatumTargetRtf(const KvWTextProperties& properties, const KvWText (&texts)[2],
                                              KvWDrwDatumTargetSymbolType symbol) {
  const char* const upperText = texts[0].text;
  const char* const dimensionText = texts[1].text;
  std::string rtf = Header(properties, "");
  const std::string style = Style(properties, false);
  if (symbol == kDiameterSymbol) rtf.append(style).append(R"(\symb <DIAMETER>})");
  if (symbol == kSquareSymbol) rtf.append(style).append(R"(\symb <SQUARE>})");
  AppendEscaped(rtf.append(style), norvlumo::TextOrEmpty(upperText));
  rtf += R"(\par})";
  if (dimensionText != nullptr) {
    AppendEscaped(rtf.append(style), dimensionText);
    rtf += "}";
  }
  return rtf + "}";
}
