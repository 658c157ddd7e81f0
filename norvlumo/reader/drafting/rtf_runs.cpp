#include "norvlumo/reader/drafting/rtf_runs.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

#include "norvlumo/format/texts.h"

namespace norvlumo {
namespace {

constexpr std::size_t kNowhere = std::string_view::npos;

bool RtfHolds(std::string_view text, std::string_view piece) { return text.find(piece) != kNowhere; }

// Escaped characters are text like any other.
std::string WithoutEscapes(std::string_view rtf) {
  constexpr std::string_view kEscaped = R"(\{})";
  std::string text(rtf);
  for (std::size_t at = 0; (at = text.find('\\', at)) != kNowhere; ++at) {
    if (at + 1 < text.size() && kEscaped.find(text[at + 1]) != kNowhere) text.replace(at++, 2, "xx");
  }
  return text;
}

// The first control word after the tables of the header.
std::size_t FindRtfBody(std::string_view rtf) {
  std::size_t last = rtf.rfind("\\blue");
  if (last == kNowhere) last = rtf.find("\\colortbl");
  if (last == kNowhere) last = rtf.find(";}}");
  return rtf.find('\\', last == kNowhere ? 0 : last + 1);
}

// A run starts where the style words before a piece of text differ from those before the last piece.
class RunPlanner {
public:
  void AddStyleWord(std::string word) {
    if (metLiteral_ && !startedInGroup_ && !previous_.contains(word)) {
      ++run_;
      startedInGroup_ = true;
      metLiteral_ = false;
    }
    if (word == "ql" || word == "qc" || word == "qr" || word == "qj") ++paragraph_;
    current_.insert(std::move(word));
    paragraphRuns_[paragraph_] = run_;
  }

  // A symbol may have no style words of its own.
  void AddLiteral() {
    if (current_.empty()) return;
    metLiteral_ = true;
    if (!startedInGroup_ && current_.size() < previous_.size()) paragraphRuns_[paragraph_] = ++run_;
    previous_ = std::exchange(current_, {});
    startedInGroup_ = false;
  }

  RtfRunPlan Finish(bool hasText) { return {run_ + (hasText ? 1 : 0), std::move(paragraphRuns_)}; }

private:
  std::multiset<std::string> previous_, current_;
  std::map<int, std::size_t> paragraphRuns_;
  std::size_t run_ = 0;
  int paragraph_ = 0;
  bool metLiteral_ = false;
  bool startedInGroup_ = false;
};

}  // namespace

RtfRunPlan PlanRtfRuns(std::string_view escaped) {
  const std::string plain = WithoutEscapes(escaped);
  const std::string_view rtf = plain;
  RunPlanner planner;
  const std::size_t lastGroup = rtf.rfind('{');
  const bool hasSymbols = RtfHolds(rtf, "\\symb");
  bool hasText = false;
  bool inField = false;
  for (std::size_t next = FindRtfBody(rtf); next != kNowhere;) {
    const std::size_t start = next + 1;
    next = rtf.find('\\', start);
    const std::string_view token = rtf.substr(start, next - start);
    const std::size_t blank = std::min(token.find(' '), token.size());
    const std::string word = InSmallLetters(token.substr(0, blank));
    const std::string_view literal = token.substr(std::min(blank + 1, token.size()));
    const bool groupFollows = lastGroup != kNowhere && lastGroup > next;

    // The braces that close the text are part of the literal.
    const std::size_t braces = (inField ? 4u : 2u) - (groupFollows ? 1u : 0u);
    if (literal.size() > braces) {
      hasText = true;
      inField = false;
    }
    bool skipsToGroup = false;
    if (RtfHolds(word, "field") || RtfHolds(word, "fldrslt")) {
      inField = true;
      skipsToGroup = !RtfHolds(word, "fldrslt");
    } else if (word == "symb" || (hasSymbols && word.starts_with("par}"))) {
      // Beside symbols, a line break in a group of its own is text as well, since a line that ends in a
      // symbol has one. Elsewhere it starts a run.
      planner.AddLiteral();
    } else if (word != "chbrdr" && word != "brdrst" && word != "brdrs" && !RtfHolds(word, "dsb")) {
      planner.AddStyleWord(word);
      if (literal.empty()) continue;
      planner.AddLiteral();
      skipsToGroup = !RtfHolds(literal, "}");
      hasText = hasText || skipsToGroup;
    }
    if (skipsToGroup && groupFollows) next = rtf.find('\\', rtf.find('{', next));
  }
  return planner.Finish(hasText);
}

}  // namespace norvlumo
