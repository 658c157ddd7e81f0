// A lenient parser: an end tag closes all elements up to the one that it names. A declaration is never
// closed, so it holds the rest of the document. Time is in proportion to the text.
#include <algorithm>

#include "norvlumo/reader/cgr/xml/xml_node.h"
#include "norvlumo/reader/core/base/text_helpers.h"

namespace norvlumo {
namespace {

struct XmlToken {
  enum Kind { kWord, kQuoted, kOpen, kOpenEnd, kClose, kEquals, kOpenDeclaration, kCloseEmpty, kClear, kEnd };

  Kind kind;
  std::string_view text;
  const XmlClearTag* clearTag = nullptr;
};

class XmlParser {
public:
  XmlParser(std::string_view text, std::uint64_t mostItems) : text_(text), mostItems_(mostItems) {}

  KvXmlResult Parse(CKvXmlNode& root) {
    ParseContent(root, 0);
    if (IsOverfull()) error_ = XmlError::kInvalidTag;
    const std::string_view before =
        text_.substr(0, error_ == XmlError::kMissingEndTag ? warningPosition_ : position_);
    // Without a line feed the search gives -1, which is right.
    return {error_, static_cast<std::int32_t>(std::ranges::count(before, '\n') + 1),
            static_cast<std::int32_t>(before.size() - before.rfind('\n'))};
  }

private:
  static constexpr int kDeepest = 256;
  enum class Outcome { kStop, kEnded, kOpen };

  bool IsSpace(char character) const { return kXmlWhiteSpace.find(character) != std::string_view::npos; }
  bool IsOverfull() const { return items_ > mostItems_; }
  std::string_view Rest() const { return text_.substr(position_); }
  std::size_t After(std::size_t position) const {
    return std::min(position + (options_.isUtf8 ? Utf8Length(text_[position]) : 1), text_.size());
  }
  XmlToken Take(XmlToken::Kind kind, std::size_t length, const XmlClearTag* clearTag = nullptr) {
    position_ += length;
    return {kind, text_.substr(position_ - length, length), clearTag};
  }

  XmlToken NextToken() {
    while (position_ < text_.size() && IsSpace(text_[position_])) ++position_;
    if (position_ == text_.size()) return Take(XmlToken::kEnd, 0);
    switch (const char first = text_[position_]) {
      case '<':
        return TakeOpening();
      case '>':
        return Take(XmlToken::kClose, 1);
      case '=':
        return Take(XmlToken::kEquals, 1);
      case '/':
        return Rest().starts_with("/>") ? Take(XmlToken::kCloseEmpty, 2) : TakeWord();
      case '"':
      case '\'':
        return TakeQuoted(first);
      default:
        return TakeWord();
    }
  }

  XmlToken TakeOpening() {
    for (const XmlClearTag& tag : kXmlClearTags) {
      if (StartsIgnoringCase(Rest(), tag.open)) return Take(XmlToken::kClear, tag.open.size(), &tag);
    }
    if (Rest().starts_with("</")) return Take(XmlToken::kOpenEnd, 2);
    return Rest().starts_with("<?") ? Take(XmlToken::kOpenDeclaration, 2) : Take(XmlToken::kOpen, 1);
  }

  // A search that fails has passed no such quote, so none repeats it.
  XmlToken TakeQuoted(char quote) {
    std::size_t end = position_ + 1;
    while (end < text_.size() && text_[end] != quote && text_[end] != '<') end = After(end);
    return end < text_.size() && text_[end] == quote ? Take(XmlToken::kQuoted, end + 1 - position_)
                                                     : TakeWord();
  }

  XmlToken TakeWord() {
    std::size_t end = After(position_);
    for (; end < text_.size(); end = After(end)) {
      const char next = text_[end];
      if (IsSpace(next) || next == '<' || next == '=' || next == '>' || text_.substr(end, 2) == "/>") break;
    }
    const XmlToken word = Take(XmlToken::kWord, end - position_);
    if (end < text_.size() && IsSpace(text_[end])) ++position_;
    return word;
  }

  Outcome Stop(XmlError error) {
    error_ = error;
    return Outcome::kStop;
  }
  void Warn() {
    error_ = XmlError::kMissingEndTag;
    warningPosition_ = position_;
  }
  Outcome StopAtEnd(const CKvXmlNode& element) {
    if (!element.IsDeclaration() && element.GetName() != nullptr) Warn();
    return Outcome::kStop;
  }

  Outcome ParseAttributes(CKvXmlNode& element) {
    // The question mark that closes a declaration sticks to the word before it.
    const auto unmarked = [&](std::string_view word) {
      return element.IsDeclaration() && word.ends_with('?') ? word.substr(0, word.size() - 1) : word;
    };
    for (XmlToken token = NextToken();; ++items_) {
      if (IsOverfull()) return Outcome::kStop;
      if (token.kind == XmlToken::kClose) return Outcome::kOpen;
      if (token.kind == XmlToken::kCloseEmpty) return Outcome::kEnded;
      if (token.kind == XmlToken::kEnd) return StopAtEnd(element);
      if (token.kind != XmlToken::kWord) return Stop(XmlError::kUnexpectedToken);
      std::string_view name = token.text;
      token = NextToken();
      if (token.kind != XmlToken::kEquals) {
        if (token.kind != XmlToken::kWord) name = unmarked(name);
        if (!name.empty() && token.kind != XmlToken::kEnd)
          element.AddAttribute({std::string(name), std::nullopt});
        continue;
      }
      token = NextToken();
      if (token.kind == XmlToken::kEnd) return StopAtEnd(element);
      if (token.kind != XmlToken::kWord && token.kind != XmlToken::kQuoted)
        return Stop(XmlError::kUnexpectedToken);
      auto value = DecodeEntities(
          token.kind == XmlToken::kWord ? unmarked(token.text) : token.text.substr(1, token.text.size() - 2));
      if (!value) return Stop(XmlError::kUnknownEntity);
      element.AddAttribute({std::string(name), std::move(value)});
      token = NextToken();
    }
  }

  Outcome ParseContent(CKvXmlNode& element, int depth) {
    for (Outcome outcome = Outcome::kOpen;;) {
      if (outcome != Outcome::kOpen) return outcome;
      if (IsOverfull()) return Outcome::kStop;
      const char* textStart = text_.data() + position_;
      XmlToken token = NextToken();
      while (token.kind != XmlToken::kEnd && !token.text.starts_with('<')) token = NextToken();
      if (token.kind == XmlToken::kEnd) return StopAtEnd(element);
      if (!AddPendingText(element, {textStart, token.text.data()})) return Stop(XmlError::kUnknownEntity);
      outcome = token.kind == XmlToken::kClear ? ParseClear(element, *token.clearTag)
                : token.kind == XmlToken::kOpenEnd
                    ? ParseEndTag(element)
                    : ParseElement(element, token.kind == XmlToken::kOpenDeclaration, depth);
    }
  }

  bool AddPendingText(CKvXmlNode& element, std::string_view text) {
    while (options_.dropsWhiteSpace && !text.empty() && IsSpace(text.front())) text.remove_prefix(1);
    while (options_.dropsWhiteSpace && !text.empty() && IsSpace(text.back())) text.remove_suffix(1);
    if (text.empty()) return true;
    ++items_;
    auto decoded = DecodeEntities(text);
    if (decoded) element.AddText(*std::move(decoded));
    return decoded.has_value();
  }

  // This and the next two answer what becomes of the parent.
  Outcome ParseElement(CKvXmlNode& parent, bool isDeclaration, int depth) {
    const XmlToken name = NextToken();
    if (name.kind != XmlToken::kWord) return Stop(XmlError::kMissingTagName);
    if (depth == kDeepest) return Stop(XmlError::kInvalidTag);
    ++items_;
    CKvXmlNode child = parent.AddChild(std::string(name.text), isDeclaration);
    Outcome outcome = ParseAttributes(child);
    if (outcome == Outcome::kOpen) outcome = ParseContent(child, depth + 1);
    if (outcome == Outcome::kStop) return outcome;
    if (openEndTag_.empty()) return Outcome::kOpen;
    if (parent.GetName() == nullptr) return Stop(XmlError::kUnmatchedEndTag);
    if (!NameMismatch(parent, openEndTag_)) openEndTag_ = {};
    return Outcome::kEnded;
  }

  Outcome ParseEndTag(const CKvXmlNode& element) {
    const XmlToken name = NextToken();
    if (name.kind != XmlToken::kWord || NextToken().kind != XmlToken::kClose)
      return Stop(XmlError::kMissingEndTagName);
    if (NameMismatch(element, name.text)) {
      Warn();
      openEndTag_ = name.text;
    }
    return Outcome::kEnded;
  }

  // A DOCTYPE with declarations of its own is passed over whole; its entities stay unknown.
  Outcome ParseClear(CKvXmlNode& element, const XmlClearTag& tag) {
    const std::string_view rest = Rest();
    std::string_view close = tag.close;
    if (close == ">") {
      const std::size_t bracket = rest.find_first_of("<>");
      if (bracket != std::string_view::npos && rest[bracket] == '<') close = "]>";
    }
    const std::size_t length = rest.find(close);
    if (length == std::string_view::npos) return Stop(XmlError::kUnmatchedClearTag);
    ++items_;
    element.AddClear({std::string(rest.substr(0, length)), std::string(tag.open), std::string(close)});
    position_ += length + close.size();
    return Outcome::kOpen;
  }

  static bool NameMismatch(const CKvXmlNode& element, std::string_view endTag) {
    if (element.GetName() == nullptr) return true;
    const std::string_view name = element.GetName();
    return !StartsIgnoringCase(endTag, name) || (endTag.size() > name.size() && endTag[name.size()] != '/');
  }

  const XmlOptions options_ = CurrentXmlOptions();
  std::string_view text_;
  std::uint64_t mostItems_;
  std::uint64_t items_ = 0;
  std::size_t position_ = 0;
  XmlError error_ = XmlError::kNone;
  std::size_t warningPosition_ = 0;
  std::string_view openEndTag_;  // one that has not met its element yet
};

CKvXmlNode FindFirstTag(CKvXmlNode element, std::string_view tag) {
  const auto isSought = [&](const CKvXmlNode& node) {
    return node.GetName() && EqualIgnoringCase(node.GetName(), tag);
  };
  if (tag.empty() || isSought(element)) return element;
  for (std::int32_t i = 0; i < element.GetChildCount();) {
    const CKvXmlNode child = element.GetChildAt(i++);
    if (isSought(child)) return child;
    if (!child.IsDeclaration()) continue;
    element = child;
    i = 0;
  }
  return {};
}

}  // namespace

CKvXmlNode CKvXmlNode::ParseText(const char* text, std::string_view tag, KvXmlResult* result,
                                 std::uint64_t mostItems) {
  KvXmlResult outcome{XmlError::kNoElements};
  CKvXmlNode top;
  if (text != nullptr) {
    CKvXmlNode root = CreateRoot(std::nullopt);
    outcome = XmlParser(text, mostItems).Parse(root);
    if (outcome.error <= XmlError::kMissingEndTag) {
      top = FindFirstTag(root.GetItemCount() == 1 && root.GetChildCount() == 1 ? root.GetChildAt(0) : root,
                         tag);
      if (top.IsEmpty()) outcome = {XmlError::kFirstTagNotFound};
    }
  }
  if (result != nullptr)
    *result =
        outcome.error == XmlError::kNone ? KvXmlResult{outcome.error, result->line, result->column} : outcome;
  return top;
}

}  // namespace norvlumo
