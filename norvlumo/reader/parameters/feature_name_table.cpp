#include "norvlumo/reader/parameters/feature_name_table.h"

#include <algorithm>
#include <map>

#include "norvlumo/format/magnitudes.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/format/type_table.h"
#include "norvlumo/reader/parameters/feature_names.h"
#include "norvlumo/reader/parameters/kv_parameter.h"

namespace {

using norvlumo::kLiteralCatalogIndex;

// Behind the first eight, the codes are those of the writer.
std::map<std::string_view, std::int32_t> FillMagnitudeTable() {
  constexpr std::string_view kFirstMagnitudes[] = {"LENGTH", "ANGLE",   "TIME", "MASS",
                                                   "VOLUME", "DENSITY", "AREA", "INERTIAMOMENT"};
  constexpr std::int32_t kLastMagnitude = 417;
  std::map<std::string_view, std::int32_t> codes;
  std::int32_t code = KvParameterType::kFirstMagnitude;
  for (const std::string_view name : kFirstMagnitudes) codes.emplace(name, code++);
  for (; code <= kLastMagnitude; ++code) {
    codes.emplace(norvlumo::Magnitudes()[static_cast<std::size_t>(code)].name, code);
  }
  return codes;
}

const std::map<std::string_view, std::int32_t>& MagnitudeCodes() {
  static const auto codes = FillMagnitudeTable();
  return codes;
}

// Null for a name whose display name is not known.
using FeatureNameMap =
    std::map<std::pair<std::int32_t, std::string_view>, const norvlumo::feature_names::Known*>;

FeatureNameMap FillFeatureNameMap() {
  FeatureNameMap names;
  for (const auto& catalog : norvlumo::feature_names::kCatalogs) {
    for (const std::string_view name : norvlumo::SplitNames(catalog.names)) names[{catalog.index, name}];
  }
  for (const auto& [name, code] : MagnitudeCodes()) names[{kLiteralCatalogIndex, name}];
  for (const auto& known : norvlumo::feature_names::kKnown) names[{known.catalog, known.name}] = &known;
  return names;
}

// Magnitudes are the literals that begin with two capitals, but for the sheets of design tables.
std::string FillerOfLiteral(std::string_view name) {
  const auto isCapital = [](char letter) { return letter >= 'A' && letter <= 'Z'; };
  std::string filler(name);
  if (name.ends_with("Sheet") || !isCapital(name[0]) || (name[1] >= 'a' && name[1] <= 'z')) return filler;
  std::transform(filler.begin() + 1, filler.end(), filler.begin() + 1, norvlumo::SmallLetter);
  return filler;
}

}  // namespace

std::vector<std::string_view> norvlumo::SplitNames(std::string_view names) {
  std::vector<std::string_view> list;
  for (std::size_t end = 0; (end = names.find(' ')) != names.npos; names.remove_prefix(end + 1)) {
    list.push_back(names.substr(0, end));
  }
  return list;
}

std::optional<std::string> CKvFeatureNameTable::FindDisplayName(std::int32_t catalog,
                                                                std::string_view name) const {
  static const FeatureNameMap names = FillFeatureNameMap();
  const auto found = names.find({catalog, name});
  if (found == names.end()) return std::nullopt;
  if (const auto* known = found->second) {
    const bool isNewer = release_ >= 30 && !known->fromRelease30.empty();
    return std::string(isNewer ? known->fromRelease30 : known->displayName);
  }
  return catalog == kLiteralCatalogIndex ? FillerOfLiteral(name)
                                         : std::string(norvlumo::FillerDisplayName(name));
}

std::int32_t CKvFeatureNameTable::GetMagnitudeCode(std::string_view name) {
  const auto found = MagnitudeCodes().find(name);
  return found == MagnitudeCodes().end() ? 0 : found->second;
}
