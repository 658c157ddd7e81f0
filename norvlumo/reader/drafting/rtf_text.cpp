#include "norvlumo/reader/drafting/rtf_text.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <utility>
#include <vector>

#include "norvlumo/format/engineering_symbols.h"
#include "norvlumo/reader/core/base/text_conversion.h"
#include "norvlumo/reader/drafting/rtf_runs.h"
#include "norvlumo/reader/drafting/rtf_tables.h"

namespace norvlumo {
namespace {

constexpr std::string_view kRtfLetters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr std::string_view kRtfDigits = "0123456789";
constexpr std::size_t kLongestRtfWord = 31;
constexpr std::size_t kLongestRtfName = 99;
constexpr std::string_view kSymbolFonts[] = {"SYM1", "SYM2", "SYM3", "SYM4"};
constexpr std::string_view kJustifications[] = {"ql", "qr", "qc", "qj"};
constexpr std::pair<std::string_view, char> kRtfCharacters[] = {
    {"par", '\n'}, {"tab", '\t'}, {"ldblquote", '"'}, {"rdblquote", '"'},
    {"{", '{'},    {"}", '}'},    {"\\", '\\'}};
constexpr std::pair<std::string_view, std::int32_t TextStyleStruct::*> kRtfSwitches[] = {
    {"b", &TextStyleStruct::bold},           {"i", &TextStyleStruct::italic},
    {"ul", &TextStyleStruct::underline},     {"strike", &TextStyleStruct::strikeThrough},
    {"ol", &TextStyleStruct::overline},      {"sub", &TextStyleStruct::subscript},
    {"super", &TextStyleStruct::superscript}};

// Entries count from 1; any other number means the first.
template <typename T>
std::optional<T> RtfTableEntry(const std::vector<T>& table, int number) {
  if (table.empty()) return std::nullopt;
  return number >= 1 && std::cmp_less_equal(number, table.size())
             ? table[static_cast<std::size_t>(number - 1)]
             : table.front();
}

class RtfParser {
public:
  RtfParser(std::string_view rtf, bool symbolMode) : rest_(rtf), symbolMode_(symbolMode) {}

  KvSimpleText Parse() {
    runs_.resize(1);
    ParseBody();
    return {std::move(out_.text), std::move(out_.symbolFlags), std::move(runs_.front().style)};
  }

  FormattedText Parse(RtfRunPlan plan, const SymbolLookup& lookup, TextEncoding encoding) {
    if (plan.count == 0) return {};
    lookup_ = &lookup;
    isUtf8_ = encoding == TextEncoding::kUtf8;
    runs_.resize(plan.count);
    paragraphRuns_ = std::move(plan.paragraphRuns);
    ParseBody();
    CloseRanges();  // an error leaves its group open
    std::ranges::copy_if(runs_, std::back_inserter(out_.runs),
                         [](const Run& run) { return run.first <= run.last; });
    return std::move(out_);
  }

private:
  struct Run : TPSTextRun {
    int font = 0;
    int color = 0;
  };

  void ParseBody() {
    while (!rest_.empty()) Step();
    for (Run& run : runs_) {
      run.style.fontName = RtfTableEntry(fonts_, run.font).value_or("");
      run.style.color = RtfTableEntry(colors_, run.color);
    }
  }

  int Position() const { return static_cast<int>(out_.text.size()); }
  Run& CurrentRun() {
    const auto found = paragraphRuns_.find(paragraph_);
    return runs_[found != paragraphRuns_.end() && found->second < runs_.size() ? found->second : 0];
  }

  void StartParagraph() {
    symbolMode_ = std::exchange(selectionPending_, false);
    ++paragraph_;
    if (Run& run = CurrentRun(); &run != &runs_.front() && run.first == 0) run.first = Position();
  }

  void ApplyFrame(std::string_view word) {
    if (word == "chbrdr" && !frameStart_) {
      frameStart_ = Position();
      bordered_ = false;
    } else if (word == "brdrst") {
      bordered_ = true;
    } else if (word == "brdrs" || word.find("dsb") != word.npos) {
      frameKind_ = 0;
      for (const auto& [name, kind] : kRtfFrameKinds)
        if (name == word) frameKind_ = kind;
    }
  }

  void CloseRanges() {
    if (!paragraphRuns_.empty()) CurrentRun().last = Position() - 1;
    if (!bordered_ || !frameStart_) return;
    out_.frames.push_back({*frameStart_, Position() - 1, std::exchange(frameKind_, 0)});
    frameStart_.reset();
    bordered_ = false;
  }

  void WriteUnicodeSymbol(std::string_view name, char16_t code) {
    if (skipped_) return;
    const int first = Position();
    out_.text += WideToUtf8({&code, 1}).value_or("");
    out_.symbols.push_back({first, Position() - 1, code, std::string(name)});
  }

  std::string_view Take(std::size_t count) {
    const std::string_view taken = rest_.substr(0, count);
    rest_.remove_prefix(taken.size());
    return taken;
  }
  std::string_view TakeAll(std::string_view set) { return Take(rest_.find_first_not_of(set)); }
  std::string_view TakeUpTo(char end) { return Take(rest_.find(end)); }
  bool Accept(char c) { return rest_.starts_with(c) && !Take(1).empty(); }
  void Stop() { rest_ = {}; }

  void Step() {
    if (Accept('\r') || Accept('\n')) return;
    if (Accept('\\')) {
      ReadControlWord();
    } else if (Accept('{')) {
      outerSkipped_.push_back(skipped_);
    } else if (Accept('}')) {
      if (outerSkipped_.empty()) return Stop();
      skipped_ = outerSkipped_.back();
      outerSkipped_.pop_back();
      CloseRanges();
    } else {
      WriteCharacter(Take(CharacterLength()));
    }
  }

  // A UTF-8 sequence stays whole, so that its last byte is not taken for a symbol of one byte.
  std::size_t CharacterLength() const {
    const auto byte = [this](std::size_t i) { return static_cast<unsigned char>(rest_[i]); };
    const std::size_t length = byte(0) >= 0xF0 ? 4 : byte(0) >= 0xE0 ? 3 : byte(0) >= 0xC2 ? 2 : 1;
    for (std::size_t i = 1; i < length; ++i)
      if (i >= rest_.size() || (byte(i) & 0xC0) != 0x80) return 1;
    return length;
  }

  void WritePair(char c, char flag) {
    if (skipped_) return;
    out_.text += c;
    if (!isUtf8_) out_.symbolFlags += flag;
  }

  void WriteCharacter(std::string_view bytes) {
    if (symbolMode_) {
      for (const EngineeringSymbol& symbol : kEngineeringSymbols) {
        const bool isLatin1 = symbol.utf8.starts_with('\xC2') && symbol.utf8.substr(1) == bytes;
        if (!isLatin1 && symbol.utf8 != bytes) continue;
        // As a character, this one has always been reported in the other spelling.
        if (isUtf8_)
          return WriteUnicodeSymbol(symbol.name == "CENTERLINE" ? "CENTRELINE" : symbol.name, symbol.unicode);
        if (symbol.code != 0) return WritePair(static_cast<char>(symbol.code), '1');
      }
    }
    for (const char c : bytes) WritePair(c, '0');
  }

  void ReadControlWord() {
    const std::string_view word = TakeAll(kRtfLetters);
    if (word.empty()) return Apply(Take(1), std::nullopt);
    if (word.size() > kLongestRtfWord) return Stop();
    if (Accept('-') && word == "dsindex") selectionPending_ = true;
    std::optional<int> parameter;
    if (const std::string_view digits = TakeAll(kRtfDigits); !digits.empty()) {
      int value = INT_MAX;  // stays for a number that is too large
      std::from_chars(digits.data(), digits.data() + digits.size(), value);
      parameter = value;
      CheckSelection(value);
    }
    Accept(' ');
    Apply(word, parameter);
  }

  // The parameter of every word counts as a font's number while a selection is pending.
  void CheckSelection(int number) {
    if (!selectionPending_ || number < 1 || std::cmp_greater(number, fonts_.size())) return;
    selectionPending_ =
        std::ranges::count(kSymbolFonts, std::string_view(fonts_[static_cast<std::size_t>(number - 1)])) != 0;
  }

  void Apply(std::string_view word, std::optional<int> parameter) {
    const bool optionalGroup = std::exchange(afterStar_, false);
    if (word == "symb") return ReadSymbol();
    if (word == "fonttbl") return ReadFontTable();
    if (word == "bin") {
      for (const char c : Take(static_cast<std::size_t>(parameter.value_or(0)))) WriteCharacter({&c, 1});
      return;
    }
    if (word == "red") nextColor_.red = parameter.value_or(0);
    if (word == "green") nextColor_.green = parameter.value_or(0);
    if (word == "blue") {
      nextColor_.blue = parameter.value_or(0);
      colors_.push_back(std::exchange(nextColor_, {}));
    }
    if (std::ranges::count(kJustifications, word) != 0) StartParagraph();
    ApplyFrame(word);
    if (skipped_) return;
    if (word == "*") {
      afterStar_ = true;
    } else if (word == "'") {
      ReadHexadecimal();
    } else if (!ApplyCharacter(word) && !ApplyStyle(word, parameter.value_or(1))) {
      skipped_ = (optionalGroup && std::ranges::count(kRtfLayoutWords, word) == 0) ||
                 std::ranges::count(kRtfDestinations, word) != 0;
    }
  }

  bool ApplyCharacter(std::string_view word) {
    for (const auto& [name, character] : kRtfCharacters) {
      if (name != word) continue;
      WritePair(character, '0');
      return true;
    }
    return false;
  }

  bool ApplyStyle(std::string_view word, int value) {
    Run& run = CurrentRun();
    TextStyleStruct& style = run.style;
    for (const auto& [name, member] : kRtfSwitches) {
      if (name != word) continue;
      style.*member = value;
      return true;
    }
    if (const auto* found = std::ranges::find(kJustifications, word); found != std::end(kJustifications))
      style.justification = static_cast<int>(found - kJustifications);
    else if (word == "fs")
      style.height = value / 1000.0;
    else if (word == "expnd")
      style.spacing = value / 1000.0;
    else if (word == "charscalex")
      style.scale = value / 10.0;
    else if (word == "f")
      run.font = value;
    else if (word == "cf")
      run.color = value;
    else
      return false;
    return true;
  }

  void ReadHexadecimal() {
    const std::string_view digits = Take(2);
    unsigned value = 0;
    if (std::from_chars(digits.data(), digits.data() + digits.size(), value, 16).ptr - digits.data() != 2)
      return Stop();
    const char c = static_cast<char>(value);
    WriteCharacter({&c, 1});
  }

  void ReadSymbol() {
    TakeUpTo('<');
    Accept('<');
    const std::string_view name = TakeUpTo('>');
    if (!Accept('>')) return;
    TakeUpTo('}');
    const auto* symbol = std::ranges::find(kEngineeringSymbols, name, &EngineeringSymbol::name);
    const bool isKnown = symbol != std::end(kEngineeringSymbols);
    if (isUtf8_) {
      const char16_t fixed = isKnown ? symbol->unicode : kSubstituteSymbol;
      WriteUnicodeSymbol(name.substr(0, kLongestRtfName), *lookup_ ? (*lookup_)(name) : fixed);
    } else if (isKnown && symbol->code != 0) {
      WritePair(static_cast<char>(symbol->code), '1');
    }
  }

  // Entries are "{\f12 name;}"; the blank may be missing.
  void ReadFontTable() {
    while (rest_.starts_with("{\\f")) {
      Take(3);
      TakeAll(kRtfDigits);
      Accept(' ');
      fonts_.emplace_back(TakeUpTo(';').substr(0, kLongestRtfName));
      if (!Accept(';') || !Accept('}')) return;
    }
    // The table's group stays open, so that a text may close one more than it opens.
    Accept('}');
  }

  std::string_view rest_;
  FormattedText out_;
  const SymbolLookup* lookup_ = nullptr;
  std::vector<Run> runs_;
  std::map<int, std::size_t> paragraphRuns_;
  std::vector<std::string> fonts_;
  std::vector<KvRgb> colors_;
  KvRgb nextColor_{};
  std::vector<bool> outerSkipped_;  // one for each open group
  std::optional<int> frameStart_;
  int frameKind_ = 0;
  int paragraph_ = 0;
  bool isUtf8_ = false;
  bool bordered_ = false;
  bool symbolMode_;
  bool selectionPending_ = false;
  bool skipped_ = false;
  bool afterStar_ = false;
};

}  // namespace

KvSimpleText ParseRTF(std::string_view rtf, bool symbolMode) {
  return rtf.starts_with('{') ? RtfParser(rtf, symbolMode).Parse() : PlainText(rtf);
}

KvSimpleText PlainText(std::string_view text) {
  return {std::string(text), std::string(text.size(), '0'), {}};
}

FormattedText ParseFormattedText(std::string_view rtf, const SymbolLookup& lookup, TextEncoding encoding) {
  if (rtf.starts_with('{')) return RtfParser(rtf, true).Parse(PlanRtfRuns(rtf), lookup, encoding);
  FormattedText plain;
  plain.text = rtf;
  if (encoding != TextEncoding::kUtf8) plain.symbolFlags.assign(rtf.size(), '0');
  return plain;
}

}  // namespace norvlumo
