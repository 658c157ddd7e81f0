// CKvTPSFormattedText: RTF, parsed with the symbols of the document's standard.
#include "norvlumo/reader/core/base/text_conversion.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/drafting/feature_values.h"
#include "norvlumo/reader/drafting/rtf_text.h"
#include "norvlumo/reader/drafting/text_records.h"

namespace norvlumo::drafting {
namespace {

std::optional<char16_t> FindSymbolCode(const CKvStdBlock& standard, std::string_view name) {
  StdValueRecord found;
  standard.FindTableValue("EngineeringSymbols", "Name", std::string("<").append(name).append(">"), "Charcode",
                          found);
  // Real standards store the number of the character.
  if (found.integers.size() == 1) return static_cast<char16_t>(found.integers.front());
  if (found.strings.size() != 1 || !found.strings.front()) return std::nullopt;
  const auto wide = Utf8ToWide(*found.strings.front());
  if (!wide || wide->empty()) return std::nullopt;
  return wide->front();
}

SymbolLookup SymbolsOfStandard(const CKvStdBlock* standard, std::int32_t version) {
  constexpr std::int32_t kFirstWithSymbols = 90;
  if (standard == nullptr || version < kFirstWithSymbols) return {};
  return [standard](std::string_view name) {
    if (const auto code = FindSymbolCode(*standard, name)) return *code;
    return FindSymbolCode(*standard, "SUBSTITUTION").value_or(kSubstituteSymbol);
  };
}

FormattedText ParseSource(const CKvTPSFormattedText::Source& source) {
  FormattedText parsed;
  if (source.isPlain)
    parsed.text = source.text;
  else
    parsed = ParseFormattedText(source.text, SymbolsOfStandard(source.standard, source.standardVersion));
  for (TPSTextRun& run : parsed.runs) {
    run.style.slant = source.slant;
    run.style.globalFlag = source.globalFlag;
  }
  return parsed;
}

}  // namespace
}  // namespace norvlumo::drafting

template <typename List>
CKv_ERROR CKvTPSFormattedText::Get(List norvlumo::FormattedText::*member, List& copy) const {
  copy.clear();
  return norvlumo::drafting::Guarded([&] {
    if (!parsed_) parsed_ = norvlumo::drafting::ParseSource(source_);
    copy = List((*parsed_).*member);
    return CKV_DONE;
  });
}

CKv_ERROR CKvTPSFormattedText::GetText(std::string& text) const {
  return Get(&norvlumo::FormattedText::text, text);
}
CKv_ERROR CKvTPSFormattedText::GetRuns(std::vector<TPSTextRun>& runs) const {
  return Get(&norvlumo::FormattedText::runs, runs);
}
CKv_ERROR CKvTPSFormattedText::GetSymbols(std::vector<TPSTextSymbol>& symbols) const {
  return Get(&norvlumo::FormattedText::symbols, symbols);
}
CKv_ERROR CKvTPSFormattedText::GetInnerFrames(std::vector<TPSInnerFrame>& frames) const {
  return Get(&norvlumo::FormattedText::frames, frames);
}
