// The analysis of a material: one record, and a literal for each of its values.
#include <algorithm>
#include <iterator>

#include "norvlumo/materials/material_records.h"
#include "norvlumo/records/parameter_literal.h"

namespace norvlumo {
namespace {

// Expansions are plain numbers in older catalogs.
constexpr Release kFirstWithExpansions = kR14;

// Gives the unit code for a quantity. Ratios and strain limits have no dimension and are plain
// reals. Whatever isn't listed counts as a pressure, which suits moduli and stress limits, so a
// new quantity with another unit needs its own case here.
int MagnitudeOf(analysis::Quantity quantity, Release release) {
  switch (quantity) {
    case analysis::kPoissonRatio:
    case analysis::kStrainLimit:
      return KvW_REAL;
    case analysis::kPlainExpansion:
      // The one case that depends on the release: a real before R14, an inverse temperature from
      // R14 on.
      return release < kFirstWithExpansions ? KvW_REAL : KvW_INVERSETEMPRTRE;
    case analysis::kThermalExpansion:
      return KvW_INVERSETEMPRTRE;
    case analysis::kDensity:
      return KvW_DENSITY;
    default:
      return KvW_PRESSURE;
  }
}

// In the order of the class's fields.
std::vector<double> AnalysisValues(const KvWAnalysis* given) {
  // The position in each list is what AnalysisProperty::field indexes, so moving or inserting a
  // value silently shifts those after it. For an isotropic material field 2 is the density. A
  // dynamic_cast of a null pointer gives null, so a missing analysis passes all the tests and
  // returns an empty list.
  if (const auto* m = dynamic_cast<const KvWIsotropicMaterial*>(given)) {
    return {m->youngModulus, m->poissonRatio, m->density, m->shearModulus, m->thermalExpansion};
  }
  if (const auto* m = dynamic_cast<const KvWOrthotropicMaterial2D*>(given)) {
    return {m->youngModulus11,
            m->youngModulus22,
            m->poissonRatio12,
            m->shearModulus12,
            m->shearModulus1Z,
            m->shearModulus2Z,
            m->density,
            m->tensileStressLimitX,
            m->compressiveStressLimitX,
            m->tensileStressLimitY,
            m->compressiveStressLimitY,
            m->thermalExpansionX,
            m->thermalExpansionY,
            m->tensileStrainLimitX,
            m->compressiveStrainLimitX,
            m->tensileStrainLimitY,
            m->compressiveStrainLimitY,
            m->yieldStrength,
            m->shearStressLimit12};
  }
  // Fibres put the thermal expansions before the stress limits, the reverse of the 2D orthotropic
  // list, and density is field 5 instead of 6. Positions therefore can't be carried over from one
  // class to another.
  if (const auto* m = dynamic_cast<const KvWFiberMaterial*>(given)) {
    return {m->youngModulus11,          m->youngModulus22,      m->poissonRatio12,
            m->shearModulus12,          m->shearModulus2Z,      m->density,
            m->thermalExpansionX,       m->thermalExpansionY,   m->tensileStressLimitX,
            m->compressiveStressLimitX, m->tensileStressLimitY, m->compressiveStressLimitY,
            m->shearStressLimit12,      m->shearStressLimit23};
  }
  if (const auto* m = dynamic_cast<const KvWHoneyCombMaterial*>(given)) {
    return {m->youngModulus33,     m->shearModulus1Z,     m->shearModulus2Z,    m->density,
            m->shearStressLimit13, m->shearStressLimit23, m->thermalExpansion33};
  }
  if (const auto* m = dynamic_cast<const KvWOrthotropicMaterial3D*>(given)) {
    return {m->youngModulus11,          m->youngModulus22,
            m->youngModulus33,          m->poissonRatio12,
            m->poissonRatio13,          m->poissonRatio23,
            m->shearModulus12,          m->shearModulus13,
            m->shearModulus23,          m->density,
            m->thermalExpansionX,       m->thermalExpansionY,
            m->thermalExpansionZ,       m->tensileStressLimitX,
            m->compressiveStressLimitX, m->tensileStressLimitY,
            m->compressiveStressLimitY, m->shearStressLimit12,
            m->shearStressLimit13,      m->shearStressLimit23};
  }
  if (const auto* m = dynamic_cast<const KvWAnIsotropicMaterial*>(given)) {
    return {m->shearModulus11,    m->shearModulus12,     m->shearModulus13,
            m->shearModulus22,    m->shearModulus23,     m->shearModulus33,
            m->density,           m->thermalExpansionX,  m->thermalExpansionY,
            m->thermalExpansionZ, m->tensileStressLimit, m->compressiveStressLimit,
            m->shearStressLimit};
  }
  return {};
}

}  // namespace

void MaterialRecords::WriteAnalysis(const KvWAnalysis* given) {
  constexpr std::size_t kIsotropic = 0;
  // The kind is an index into kModels. A missing analysis is treated as isotropic, and so is an
  // index beyond the table; a negative kind becomes a huge unsigned number and is caught by the
  // same test.
  std::size_t kind = given == nullptr ? kIsotropic : static_cast<std::size_t>(given->analysisKind);
  if (kind >= std::size(analysis::kModels)) kind = kIsotropic;
  const analysis::Model& model = analysis::kModels[kind];

  FeatureRecord record(target_,
                       {.name = model.name,
                        .className = model.name,
                        .classFlags = kNumbered,
                        .objectClass = 1,
                        .type = {model.name, catalogs::kAnalysis, static_cast<std::uint32_t>(model.type)}});
  record.entry.object.instanceNumber = 1;
  // Comment and SupportList are written for the isotropic model only; SonsList, between them, is
  // common to all models.
  if (kind == kIsotropic) AddText(record, "Comment", {4426, kString}, "");
  record.Attributes({{"SonsList", {0, kList | kSource | kComponent}}});
  if (kind == kIsotropic) record.Attributes({{"SupportList", {0, kList | kSource | kReference | kUnset}}});
  const auto isStored = [this](const analysis::AnalysisProperty& property) {
    return property.IsStoredIn(GetRelease());
  };
  // The sons are given as a run of consecutive numbers starting right after this record. The
  // property records must therefore be written directly after it, with nothing in between, and
  // their number must match this count. That is why the count and the loop below share the
  // isStored test.
  AddRun(record, "SonsList", record.number + 1,
         static_cast<int>(std::ranges::count_if(model.properties, isStored)));
  // The record is finished before its literals are written, because each literal needs its number
  // to refer back to its owner.
  const int owner = Finish(record, EncodeInteger(record.number - 4));

  const std::vector<double> values = AnalysisValues(given);
  for (const analysis::AnalysisProperty& property : model.properties) {
    if (isStored(property))
      WriteProperty(property, property.field < values.size() ? values[property.field] : 0.0, owner);
  }
}

void MaterialRecords::WriteProperty(const analysis::AnalysisProperty& property, double value, int owner) {
  const int code = MagnitudeOf(property.quantity, GetRelease());
  // The last argument is false for a value of exactly zero, so a zero literal is marked
  // differently from one with a real value.
  FeatureRecord record = LiteralRecord(target_, code, {.name = property.name},
                                       HasOlderForm() ? kGivenByUser : kGiven, value != 0.0);
  record.entry.object.literal->real = value;

  // From R14 on, a plain expansion is described by a PhysicalType text and finished with its
  // owner's number, without a prototype. The early return keeps the record from being completed a
  // second time by the code below, which serves all other properties and the older releases.
  if (property.quantity == analysis::kPlainExpansion && GetRelease() >= kFirstWithExpansions) {
    AddText(record, "PhysicalType", {0, kString}, "COEFFICIENT_OF_THERMAL_EXPANSION");
    Finish(record, EncodeInteger(owner));
    return;
  }
  record.SetPrototype({property.name, catalogs::kAnalysis, property.role}, owner);
  record.Append();
}

}  // namespace norvlumo
