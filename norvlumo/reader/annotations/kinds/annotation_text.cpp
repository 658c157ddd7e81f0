#include "norvlumo/reader/annotations/kinds/annotation_text.h"

#include <algorithm>
#include <charconv>

#include "norvlumo/reader/core/standard/std_block.h"

namespace {

struct RtfSymbol {
  std::string_view name;
  char16_t character;
  std::uint8_t fontCode;  // 0 where the symbol font has none
};
constexpr RtfSymbol kRtfSymbols[] = {
    {"DIAMETER", 8960, 68},
    {"ENVELOPE", 9402, 69},
    {"FREESTATE", 9403, 70},
    {"LEASTMATERIAL", 9409, 76},
    {"MAXMATERIAL", 9410, 77},
    {"PROJTOLZONE", 9413, 80},
    {"NOACTUALSIZE", 9416, 83},
    {"TANGENTPLANE", 9417, 84},
    {"Unequally", 9418, 85},
    {"ST", 61525, 75},
    {"ARROW", 61526, 66},
    {"LOWEROREQUAL", 8804, 243},
    {"GREATEROREQUAL", 8805, 242},
    {"PERPENDICULAR", 8869, 81},
    {"POSITION", 8982, 1},
    {"PLUSMINUS", 177, 2},
    {"DEGREE", 176, 3},
    {"MICRO", 181, 4},
    {"ANGULAR", 8736, 5},
    {"CIRCULAR", 9711, 6},
    {"CONCENTRIC", 9022, 7},
    {"CYLINDRIC", 9005, 8},
    {"PARALLEL", 8741, 9},
    {"SYMMETRY", 9007, 10},
    {"TOTALRUNOUT", 9008, 11},
    {"STRAIGHT", 9472, 12},
    {"FLATNESS", 61440, 13},
    {"LINEPROFILE", 8978, 14},
    {"SURFPROFILE", 8979, 15},
    {"CIRCULARRUNOUT", 8599, 16},
    {"COUNTERSUNK", 9013, 17},
    {"COUNTERBORE", 9012, 18},
    {"DEPTH", 8615, 19},
    {"CENTERLINE", 8452, 20},
    {"OHM", 8486, 21},
    {"SLOPE", 9011, 22},
    {"CONICALTAPER", 9010, 23},
    {"UPTRIANGLE", 9651, 24},
    {"SQUARE", 9633, 25},
    {"THREADPREFIX", 77, 26},
    {"SpotFace", 61696, 0},
    {"CF", 61697, 0},
    {"Independency", 9406, 0},
    {"RIGHTTRIANGLE", 9655, 0},
    {"LEFTTRIANGLE", 9665, 0},
    {"Reciprocity", 9415, 0},
    {"ModifierA", 9398, 0},
    {"LP", 61698, 0},
    {"LS", 61699, 0},
    {"GG", 61700, 0},
    {"GX", 61701, 0},
    {"GN", 61702, 0},
    {"CC", 61703, 0},
    {"CA", 61704, 0},
    {"CV", 61705, 0},
    {"SX", 61706, 0},
    {"SN", 61707, 0},
    {"SA", 61708, 0},
    {"SM", 61709, 0},
    {"SD", 61710, 0},
    {"SR", 61711, 0},
    {"BETWEEN", 61526, 0},
    {"FROMTO", 61717, 0},
    {"ORIENTATIONCONSTRAINTONLY", 61718, 0},
};
constexpr char16_t kSubstitute = 8727;

using RtfNumber = std::pair<std::string_view, std::int32_t>;
constexpr RtfNumber kFrameKinds[] = {
    {"brdrs", 1},   {"dsbcir", 3},  {"dsbsci", 4},  {"dsbdia", 5},  {"dsbtri", 6},  {"dsbrfl", 7},
    {"dsblfl", 8},  {"dsblos", 9},  {"dsbobl", 10}, {"dsbell", 11}, {"dsbrob", 12}, {"dsblob", 13},
    {"dsbset", 15}, {"dsbfxs", 16}, {"dsbsmp", 18}, {"dsbsms", 19}, {"dsbpar", 21},
};
constexpr RtfNumber kJustifications[] = {{"ql", 0}, {"qr", 1}, {"qc", 2}, {"qj", 3}};
constexpr RtfNumber kCharacters[] = {{"par", '\n'}, {"tab", '\t'}, {"ldblquote", '"'}, {"rdblquote", '"'},
                                     {"{", '{'},    {"}", '}'},    {"\\", '\\'}};
constexpr std::pair<std::string_view, std::int32_t TextStyleStruct::*> kSwitches[] = {
    {"b", &TextStyleStruct::bold},           {"ul", &TextStyleStruct::underline},
    {"i", &TextStyleStruct::italic},         {"strike", &TextStyleStruct::strikeThrough},
    {"ol", &TextStyleStruct::overline},      {"sub", &TextStyleStruct::subscript},
    {"super", &TextStyleStruct::superscript}};
constexpr std::string_view kSkippedGroups[] = {
    "author",  "buptim",   "colortbl", "comment", "creatim", "doccomm",  "footer",  "footerf", "footerl",
    "footerr", "footnote", "ftncn",    "ftnsep",  "ftnsepc", "header",   "headerf", "headerl", "headerr",
    "info",    "keywords", "operator", "pict",    "printim", "private1", "revtim",  "rxe",     "stylesheet",
    "subject", "tc",       "title",    "txe",     "xe",      "red",      "green",   "blue",
};

template <typename Row, std::size_t kCount>
const Row* RowOf(const Row (&table)[kCount], std::string_view word) {
  const Row* row = std::ranges::find(table, word, &Row::first);
  return row == std::end(table) ? nullptr : row;
}

std::string Utf8Of(char16_t code) {
  const auto tail = [](int bits) { return static_cast<char>(0x80 | (bits & 0x3F)); };
  if (code < 0x80) return {static_cast<char>(code)};
  if (code < 0x800) return {static_cast<char>(0xC0 | code >> 6), tail(code)};
  return {static_cast<char>(0xE0 | code >> 12), tail(code >> 6), tail(code)};
}

// Makes both forms in one pass.
class RtfParser {
public:
  RtfParser(std::string_view rtf, const CKvStdBlock* standard) : rest_(rtf), standard_(standard) {
    if (!rtf.starts_with('{')) {
      simple.text = formatted.text = rtf;
      simple.symbolFlags.assign(rtf.size(), '0');
      return;
    }
    while (!rest_.empty() && Step()) {
    }
    simple.style = Resolved(overall_);
  }

  KvSimpleText simple;
  CKvTPSFormattedText formatted;

private:
  struct State {
    TextStyleStruct style;
    std::size_t font = 0, color = 0;
    bool isSkipped = false;
  };

  std::string_view Take(std::size_t count) {
    const std::string_view taken = rest_.substr(0, count);
    rest_.remove_prefix(taken.size());
    return taken;
  }
  std::string_view TakeAll(std::string_view set) { return Take(rest_.find_first_not_of(set)); }
  std::int32_t Position() const { return static_cast<std::int32_t>(formatted.text.size()); }

  bool Step() {
    if (rest_[0] == '\\') return ReadControl();
    if (rest_[0] == '{') {
      saved_.push_back(state_);
    } else if (rest_[0] == '}') {
      if (saved_.empty()) return false;
      state_ = saved_.back();
      saved_.pop_back();
      CloseFrame();
    } else if (rest_[0] != '\r' && rest_[0] != '\n') {
      return Take(PutText(rest_)), true;
    }
    return Take(1), true;
  }

  bool ReadControl() {
    Take(1);
    const std::string_view word = TakeAll("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ");
    if (rest_.empty()) return false;
    if (word.empty()) return ReadControlSymbol(Take(1));
    const bool hasSign = rest_.starts_with('-');
    Take(hasSign ? 1 : 0);
    const std::string_view digits = TakeAll("0123456789");
    std::int32_t value = 1;
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    Take(rest_.starts_with(' ') ? 1 : 0);
    // A paragraph is of symbols when all that selects its font names a symbol font.
    if (word == "dsindex" && hasSign) isSymbolFontPending_ = true;
    if (const auto font = static_cast<std::size_t>(value) - 1; !digits.empty() && font < fonts_.size()) {
      isSymbolFontPending_ = isSymbolFontPending_ && fonts_[font].size() == 4 && fonts_[font] >= "SYM1" &&
                             fonts_[font] <= "SYM4";
    }
    Apply(word, value, std::exchange(isOptional_, false));
    return true;
  }

  bool ReadControlSymbol(std::string_view symbol) {
    isOptional_ = symbol == "*";
    if (symbol != "'") return Apply(symbol, 0, false), true;
    const std::string_view digits = Take(2);
    std::uint8_t byte = 0;
    if (digits.size() < 2 ||
        std::from_chars(digits.data(), digits.data() + 2, byte, 16).ptr != digits.data() + 2)
      return false;
    return PutText(std::string(1, static_cast<char>(byte))), true;
  }

  void Apply(std::string_view word, std::int32_t value, bool isOptional) {
    if (word == "symb") return ReadNamedSymbol();
    if (word == "fonttbl") return ReadFonts();
    if (word == "red") color_.red = value;
    if (word == "green") color_.green = value;
    if (word == "blue") colors_.push_back({color_.red, color_.green, value});
    if (word == "chbrdr" && !frameStart_) frameStart_ = Position();
    if (word == "brdrst") isBordered_ = true;
    if (const auto* kind = RowOf(kFrameKinds, word)) frameKind_ = kind->second;
    if (RowOf(kJustifications, word) != nullptr) hasSymbols_ = std::exchange(isSymbolFontPending_, false);
    if (word == "bin") {
      for (std::string_view bytes = Take(static_cast<std::size_t>(value)); !bytes.empty();)
        bytes.remove_prefix(PutText(bytes));
    } else if (const auto* character = RowOf(kCharacters, word)) {
      PutText(std::string(1, static_cast<char>(character->second)));
    } else if (!state_.isSkipped && SetStyle(word, value, state_)) {
      SetStyle(word, value, overall_);
    } else if (isOptional || std::ranges::count(kSkippedGroups, word) > 0) {
      state_.isSkipped = true;
    }
  }

  static bool SetStyle(std::string_view word, std::int32_t value, State& state) {
    if (const auto* field = RowOf(kSwitches, word)) return state.style.*field->second = value, true;
    if (const auto* side = RowOf(kJustifications, word))
      return state.style.justification = side->second, true;
    if (word == "fs") return state.style.height = value / 1000.0, true;
    if (word == "expnd") return state.style.spacing = value / 1000.0, true;
    if (word == "charscalex") return state.style.scale = value / 10.0, true;
    if (word == "f" || word == "cf")
      return (word == "f" ? state.font : state.color) = static_cast<std::size_t>(value), true;
    return false;
  }

  // Entries are "{\f12 name;}"; the blank may be missing.
  void ReadFonts() {
    constexpr std::size_t kLongestName = 99;
    while (rest_.starts_with("{\\f")) {
      Take(3);
      TakeAll("0123456789");
      Take(rest_.starts_with(' ') ? 1 : 0);
      fonts_.push_back(Take(rest_.find(';')).substr(0, kLongestName));
      Take(rest_.starts_with(";}") ? 2 : 1);
    }
  }

  void ReadNamedSymbol() {
    std::string_view name = Take(rest_.find('}'));
    name.remove_prefix(std::min(name.find('<'), name.size()));
    name = name.substr(0, name.find('>'));
    if (name.empty() || state_.isSkipped) return;
    name.remove_prefix(1);
    const RtfSymbol* known = std::ranges::find(kRtfSymbols, name, &RtfSymbol::name);
    RtfSymbol symbol = known == std::end(kRtfSymbols) ? RtfSymbol{name, kSubstitute, 0} : *known;
    if (standard_ != nullptr)
      symbol.character =
          StandardCharacter(name).value_or(StandardCharacter("SUBSTITUTION").value_or(kSubstitute));
    PutSymbol(symbol);
  }

  std::optional<char16_t> StandardCharacter(std::string_view name) const {
    StdValueRecord found;
    standard_->FindTableValue("EngineeringSymbols", "Name", std::string("<").append(name).append(">"),
                              "Charcode", found);
    if (found.integers.size() != 1) return std::nullopt;
    return static_cast<char16_t>(found.integers[0]);
  }

  // Gives the number of bytes that it took.
  std::size_t PutText(std::string_view bytes) {
    if (state_.isSkipped) return 1;
    const auto first = static_cast<std::uint8_t>(bytes[0]);
    if (hasSymbols_ && (first == 'M' || first >= 0x80)) {
      for (const RtfSymbol& symbol : kRtfSymbols) {
        const std::string sequence = Utf8Of(symbol.character);
        if (symbol.character != first && !bytes.starts_with(sequence)) continue;
        if (symbol.fontCode == 0) PutSimple(sequence, '0');
        PutSymbol(symbol);
        return symbol.character == first ? 1 : sequence.size();
      }
    }
    PutSimple(bytes.substr(0, 1), '0');
    PutFormatted(bytes.substr(0, 1));
    return 1;
  }

  void PutSymbol(const RtfSymbol& symbol) {
    if (symbol.fontCode != 0) PutSimple(std::string(1, static_cast<char>(symbol.fontCode)), '1');
    const std::int32_t first = Position();
    PutFormatted(Utf8Of(symbol.character));
    formatted.symbols.push_back({first, Position() - 1, symbol.character, std::string(symbol.name)});
  }

  void PutSimple(std::string_view bytes, char flag) {
    simple.text += bytes;
    simple.symbolFlags.append(bytes.size(), flag);
  }

  // A run lasts for as long as the style stays.
  void PutFormatted(std::string_view bytes) {
    TextStyleStruct style = Resolved(state_);
    if (formatted.runs.empty() || formatted.runs.back().style != style)
      formatted.runs.push_back({Position(), 0, std::move(style)});
    formatted.text += bytes;
    formatted.runs.back().last = Position() - 1;
  }

  void CloseFrame() {
    if (!isBordered_ || !frameStart_) return;
    formatted.innerFrames.push_back({*frameStart_, Position() - 1, std::exchange(frameKind_, 0)});
    frameStart_.reset();
    isBordered_ = false;
  }

  // Numbers count from 1; any other stands for the first.
  TextStyleStruct Resolved(const State& state) const {
    TextStyleStruct style = state.style;
    if (!fonts_.empty()) style.fontName = fonts_[state.font - 1 < fonts_.size() ? state.font - 1 : 0];
    if (!colors_.empty()) style.color = colors_[state.color - 1 < colors_.size() ? state.color - 1 : 0];
    return style;
  }

  std::string_view rest_;
  const CKvStdBlock* standard_;
  State state_, overall_;
  std::vector<State> saved_;
  std::vector<std::string_view> fonts_;
  std::vector<KvRgb> colors_;
  KvRgb color_;
  std::optional<std::int32_t> frameStart_;
  std::int32_t frameKind_ = 0;
  bool isBordered_ = false, isOptional_ = false, isSymbolFontPending_ = false, hasSymbols_ = true;
};

}  // namespace

KvSimpleText ParseRTF(std::string_view rtf) { return RtfParser(rtf, nullptr).simple; }

CKvTPSFormattedText ParseFormattedRTF(std::string_view rtf, const CKvStdBlock* standard,
                                      std::int32_t version) {
  constexpr std::int32_t kFirstWithSymbols = 90;
  return RtfParser(rtf, version >= kFirstWithSymbols ? standard : nullptr).formatted;
}
