// The visible text of a 3D annotation as its drafting records hold it: a small RTF document. Its font 1 and
// its only colour are those of the annotation; every line of text is a group of its own:
//
//   {{\fonttbl{\f1 Monospac821 BT;}}{\colortbl\red0\green0\blue0;}{\ql\fs200\f1\cf1 AB}}
//
// Of the characters of a text backslash and braces are escaped.
#include <algorithm>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "norvlumo/annotations/drafting/drafting_values.h"
#include "norvlumo/format/texts.h"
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

// The last line of a text ends no paragraph: the next text goes on after it.
void AppendText(std::string& rtf, const KvWText& text, std::string_view style, std::string_view symbolField) {
  if (text.text == nullptr) return;
  std::string_view rest = text.text;
  for (bool last = false; !last;) {
    const std::size_t end = rest.find('\n');
    last = end == std::string_view::npos;
    if (text.isSymbol) rtf += symbolField;
    rtf += style;
    AppendEscaped(rtf, rest.substr(0, end));
    if (text.isSymbol) {
      rtf += "}}}";
      if (!last) rtf.append(style).append(R"(\par})");
    } else {
      rtf += last ? "}" : R"(\par})";
    }
    if (!last) rest.remove_prefix(end + 1);
  }
}

std::string BuildTexts(const KvWTextProperties& properties, std::span<const KvWText> texts,
                       const SymbolFonts& symbols) {
  const bool anySymbol =
      std::any_of(texts.begin(), texts.end(), [](const KvWText& text) { return text.isSymbol; });
  std::string rtf = Header(properties, anySymbol ? symbols.table : "");
  const std::string style = Style(properties, properties.underline);
  for (const KvWText& text : texts) AppendText(rtf, text, style, symbols.field);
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
