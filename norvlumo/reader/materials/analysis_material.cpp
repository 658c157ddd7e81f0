/*
 * Reads the numbers of a material's structural and composite sides from lists of literal objects.
 * What a literal means follows mostly from its place in the list, so the order of the targets is
 * part of the format; names decide only for early orthotropic lists and the last two isotropic
 * values. Outputs are reset first, and reading stops at the first missing literal or value, with
 * those before it already filled in.
 */
#include "norvlumo/reader/materials/analysis_material.h"

#include <algorithm>
#include <iterator>

#include "norvlumo/format/analysis_properties.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/reader/core/spec/spec_object.h"

namespace {

constexpr const char* kCompositeList = "ListOfCompMaterialParams";

// Leaves the target for a value that is no real.
CKv_ERROR ReadRealLiteral(const CKvSpecObject* literal, double& target) {
  if (literal == nullptr) return CKV_OBJECT_MISSING;
  const CKvSpecVal* value = CKvSpecObject::GetLiteralValue(literal);
  if (value == nullptr) return CKV_VALUE_MISSING;
  // A value of another kind still counts as done, so the caller's preset stands: 0, or -1 for the
  // last two isotropic values.
  if (CKvSpecVal::CountOfKind(value, SpecValueKind::kDouble) > 0) target = CKvSpecVal::GetDouble(value, 0);
  return CKV_DONE;
}

bool IsLiteralNamed(const CKvSpecObject* literal, std::string_view name) {
  return norvlumo::TextOrEmpty(CKvSpecObject::GetName(literal)) == name;
}

// V5R11 to V5R13 know no strain limits, so that places don't tell what a value is.
CKv_ERROR ReadEarlyOrthotropic(std::span<CKvSpecObject* const> literals, std::span<double> values) {
  auto target = values.begin();
  for (const auto& property : norvlumo::analysis::kOrthotropic) {
    // A property skipped here has no place in the values, so the target must not advance for it.
    if (!property.IsStoredIn(norvlumo::kLastWritten)) continue;
    // A property that no literal names keeps its 0 and still takes up its place. Of two literals
    // with the same name, the later one wins.
    for (const CKvSpecObject* literal : literals) {
      if (IsLiteralNamed(literal, property.name) && ReadRealLiteral(literal, *target) != CKV_DONE)
        return CKV_VALUE_MISSING;
    }
    ++target;
  }
  return CKV_DONE;
}

}  // namespace

CKv_ERROR CKvAnalysisMaterial::GetAnalysisKind(std::int32_t& kind) const {
  using norvlumo::analysis::kModels;
  const auto* model =
      std::ranges::find(kModels, CKvSpecObject::GetTypeIndex(object_), &norvlumo::analysis::Model::type);
  // The position in kModels is the AnalysisKind, so the table and the enum must keep the same
  // order: its third entry gives 2, kFiber. A type that the table lacks gives 0.
  kind = model == std::end(kModels) ? 0 : static_cast<std::int32_t>(model - kModels);
  return object_ == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
}

CKv_ERROR CKvAnalysisMaterial::Read(AnalysisKind kind, std::span<double> values) const {
  constexpr std::size_t kShearModulus = 3, kExpansion = 4;
  // Comes before every check, so that callers find zeros when the kind differs.
  std::ranges::fill(values, 0.0);
  std::int32_t own = 0;
  if (GetAnalysisKind(own) != CKV_DONE) return CKV_OBJECT_MISSING;
  if (own != kind) return CKV_NOTHING;
  const auto literals = CKvSpecObject::GetReferencedObjects(object_, "SonsList");
  if (kind == kOrthotropic && (literals.size() == 14 || literals.size() == 15))
    return ReadEarlyOrthotropic(literals, values);
  for (std::size_t i = 0; i < values.size(); ++i) {
    // The last two of an isotropic material stand in either order, and are -1 when they are empty.
    const bool isByName = kind == kIsotropic && i >= kShearModulus;
    double value = isByName ? -1.0 : 0.0;
    // A list that is too short gives CKV_OBJECT_MISSING at its end; literals beyond the size of
    // values are ignored.
    const CKv_ERROR status = ReadRealLiteral(i < literals.size() ? literals[i] : nullptr, value);
    if (status != CKV_DONE) return status;
    if (!isByName) {
      values[i] = value;
    } else if (IsLiteralNamed(literals[i], "SAMShearModulus")) {
      // If place 3 holds SAMThermalExpansion and place 4 SAMShearModulus, the values land
      // crosswise in 4 and 3. Under any other name the value is dropped and its field stays 0.
      values[kShearModulus] = value;
    } else if (IsLiteralNamed(literals[i], "SAMThermalExpansion")) {
      values[kExpansion] = value;
    }
  }
  return CKV_DONE;
}

CKv_ERROR CKvCompositeMaterial::GetParameters(CKvCompositeParameters& parameters) const {
  parameters = {};
  std::int32_t place = 0;
  // The targets stand in the order of places 0 to 6 in the list; moving one would shift the
  // values.
  for (double* target : {&parameters.uncuredThickness, &parameters.curedThickness, &parameters.maxDeformation,
                         &parameters.limitDeformation, &parameters.widthOfFabrics,
                         &parameters.weightPerSurfaceUnit, &parameters.costPerMassUnit}) {
    const CKv_ERROR status =
        ReadRealLiteral(CKvSpecObject::GetReferencedObject(object_, kCompositeList, place++), *target);
    if (status != CKV_DONE) return status;
  }
  // The status is not passed on: a list without an eighth literal still succeeds, with code 0.
  GetUniBiDirNCF(parameters.uniBiDirNCF);
  return CKV_DONE;
}

CKv_ERROR CKvCompositeMaterial::GetUniBiDirNCF(std::int32_t& code) const {
  constexpr std::int32_t kPlace = 7, kLastCode = 3;
  code = 0;
  const CKvSpecObject* literal = CKvSpecObject::GetReferencedObject(object_, kCompositeList, kPlace);
  if (literal == nullptr) return CKV_OBJECT_MISSING;
  const CKvSpecVal* value = CKvSpecObject::GetLiteralValue(literal);
  if (value == nullptr) return CKV_VALUE_MISSING;
  const std::int32_t stored =
      CKvSpecVal::CountOfKind(value, SpecValueKind::kInt) > 0 ? CKvSpecVal::GetInt(value, 0) : 0;
  // Other codes, such as 4 or -1, become 0 without an error.
  if (stored > 0 && stored <= kLastCode) code = stored;
  return CKV_DONE;
}
