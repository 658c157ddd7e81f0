/*
 * Answers two lookups from tables that are built at the first query and shared from then on: a
 * display name by catalog and internal name, and the code of a magnitude by its name. One name
 * table serves each release, because the release of an object only picks the field of a row. The
 * maps hold views, so the texts behind them have to outlive them.
 */
#include "norvlumo/reader/parameters/feature_name_table.h"

#include <map>

#include "norvlumo/format/lasting.h"
#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/reader/designtable/display_names.h"
#include "norvlumo/reader/parameters/feature_names.h"
#include "norvlumo/reader/parameters/kv_parameter.h"

namespace {

// After the first eight, the codes are those of the writer.
std::map<std::string_view, std::int32_t> FillMagnitudeTable() {
  constexpr std::string_view kFirstMagnitudes[] = {"LENGTH", "ANGLE",   "TIME", "MASS",
                                                   "VOLUME", "DENSITY", "AREA", "INERTIAMOMENT"};
  constexpr std::int32_t kLastMagnitude = 417;
  std::map<std::string_view, std::int32_t> codes;
  std::int32_t code = KvParameterType::kFirstMagnitude;
  // LENGTH gets 4, ANGLE 5 and INERTIAMOMENT 11, which leaves code at 12 for the next loop.
  for (const std::string_view name : kFirstMagnitudes) codes.emplace(name, code++);
  // Here the code is also the index, so Magnitudes() needs at least 418 entries.
  for (; code <= kLastMagnitude; ++code) {
    codes.emplace(norvlumo::Magnitudes()[static_cast<std::size_t>(code)].name, code);
  }
  return codes;
}

const std::map<std::string_view, std::int32_t>& MagnitudeCodes() {
  static const norvlumo::Lasting codes = FillMagnitudeTable();
  return *codes;
}

// The rows of the names.
using FeatureNameMap = std::map<std::pair<std::int32_t, std::string_view>, std::string_view>;

FeatureNameMap FillFeatureNameMap() {
  FeatureNameMap names;
  for (const auto& [catalog, rows] : norvlumo::feature_names::kCatalogs) {
    for (const std::string_view row : rows) names[{catalog, *norvlumo::FieldOf(row, 0)}] = row;
  }
  return names;
}

}  // namespace

std::optional<std::string> CKvFeatureNameTable::FindDisplayName(std::int32_t catalog,
                                                                std::string_view name) const {
  static const norvlumo::Lasting names = FillFeatureNameMap();
  const auto found = names->find({catalog, name});
  if (found == names->end()) return std::nullopt;
  auto shown = norvlumo::FieldOf(found->second, release_ < norvlumo::kR30 ? 1 : 2);
  // A row without a third field keeps its one display name from kR30 on.
  if (!shown) shown = norvlumo::FieldOf(found->second, 1);
  return shown ? std::string(*shown) : norvlumo::TranslateDesignTableName(name, CKvDTLanguage::kEnglish);
}

std::int32_t CKvFeatureNameTable::GetMagnitudeCode(std::string_view name) {
  const auto found = MagnitudeCodes().find(name);
  // Codes start at 4, so 0 is free to mean none; CKvParameter::GetType raises it to kReal.
  return found == MagnitudeCodes().end() ? 0 : found->second;
}
