// The analysis of a material: one record, and a literal for each of its values.
#include <algorithm>
#include <iterator>

#include "norvlumo/materials/material_records.h"
#include "norvlumo/records/object_link.h"

namespace norvlumo {
namespace {

struct LiteralKind {
  std::string_view name;
  std::uint16_t type;  // in the catalog of literals
  std::string_view typeStamp;
};
constexpr LiteralKind kPressure{"PRESSURE", 0x78, "54263E40"};
constexpr LiteralKind kPlainReal{"Real", 3, "6EA95E36"};
constexpr LiteralKind kPerTemperature{"INVERSE_TEMPRTRE", 0x341, "00000000"};
constexpr LiteralKind kMassPerVolume{"DENSITY", 0x53, "54263E40"};

struct QuantityForm {
  const LiteralKind& magnitude;
  std::string_view prefixInPart;  // of the value
  std::string_view prefixElsewhere;
  std::uint8_t classFlags;   // as in a part
  std::uint8_t objectClass;  // from V5R14
};
// By analysis::Quantity.
constexpr QuantityForm kQuantityForms[] = {
    {kPressure, "859681", "849681", 4, 4},       {kPressure, "859681", "849681", 4, 4},
    {kPressure, "849681", "849681", 0, 0},       {kPlainReal, "858881", "848881", 4, 4},
    {kPlainReal, "848881", "848881", 0, 0},      {kPlainReal, "858881", "858881", 4, 20},
    {kPerTemperature, "849681", "849681", 0, 0}, {kMassPerVolume, "859681", "859681", 8, 4},
};

// In the order of the class's fields.
std::vector<double> AnalysisValues(const KvWAnalysis* given) {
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
  constexpr std::size_t kIsotropic = 0, kFiber = 2, kOrthotropic3D = 4;
  std::size_t kind = given == nullptr ? kIsotropic : static_cast<std::size_t>(given->analysisKind);
  if (kind >= std::size(analysis::kModels)) kind = kIsotropic;
  const analysis::Model& model = analysis::kModels[kind];

  FeatureRecord record(target_, {.name = model.name, .className = model.name, .objectClass = 1});
  SpecObjectRecord& object = record.entry.object;
  GiveType(record, {model.name, catalogs::kAnalysis, model.type, model.typeStamp});
  if (IsPart() && GetRelease() >= kR19) object.osmxFlags = kind == kFiber || kind == kOrthotropic3D ? 12 : 8;
  if (kind == kIsotropic) {
    object.objectClass = GetRelease() == kR10 ? 21 : 17;
    object.rootMark = 1;
    AddText(record, "Comment", {4426, "C012"}, "");
    record.Attributes({{"SonsList", {0, "E41A"}, "FEFE"}, {"SupportList", {0, "F417"}, "FEFE"}});
  } else {
    object.extraHex = EncodeInteger(-1);
    record.Attributes({{"SonsList", {1, "F41A"}, "FEFE"}});
  }
  const auto isStored = [this](const analysis::AnalysisProperty& property) {
    return property.IsStoredIn(GetRelease());
  };
  AddRun(record, "SonsList", record.number + 2,
         static_cast<int>(std::ranges::count_if(model.properties, isStored)));
  const int owner = Finish(record, EncodeInteger(record.number - 3));

  WritePattern();
  const std::vector<double> values = AnalysisValues(given);
  for (const analysis::AnalysisProperty& property : model.properties) {
    if (isStored(property))
      WriteProperty(property, property.field < values.size() ? values[property.field] : 0.0, owner);
  }
}

void MaterialRecords::WriteProperty(const analysis::AnalysisProperty& property, double value, int owner) {
  const QuantityForm& form = kQuantityForms[property.quantity];
  const LiteralKind& magnitude = form.magnitude;
  const bool isDensity = property.quantity == analysis::kDensity;
  const bool isPlainExpansion = property.quantity == analysis::kPlainExpansion;
  FeatureRecord record(target_,
                       {.kind = ObjectKind::kLiteral,
                        .name = property.name,
                        .className = isPlainExpansion && !IsPart() ? kPerTemperature.name : magnitude.name,
                        .classFlags = IsPart() || isDensity ? form.classFlags : std::uint8_t{0}});
  const bool isTypeKnown = target_.stream.dictionary.types.Find(magnitude.name) >= 0;
  GiveType(record, {magnitude.name, catalogs::kLiterals, magnitude.type, magnitude.typeStamp});
  if (GetRelease() >= kR14 && (IsPart() || isPlainExpansion || (isDensity && HasOlderForm()))) {
    record.entry.object.objectClass = form.objectClass;
  }

  const bool isFurtherShear = property.quantity == analysis::kShearModulus && isTypeKnown && !HasOlderForm();
  SpecLiteral& literal = *record.entry.object.literal;
  literal.hex.append(IsPart() || isFurtherShear ? form.prefixInPart : form.prefixElsewhere);
  if (&magnitude == &kPlainReal && GetRelease() < kR20) {
    literal.hex += "FE";
  } else {
    literal.typeName = magnitude.name;
  }
  literal.real = value;

  constexpr std::uint8_t kLastIsotropicRole = 6;
  const bool isStamped = property.role <= kLastIsotropicRole || isPlainExpansion;
  const std::string role =
      BareObjectLink(catalogs::kAnalysis.identifier, property.role, isStamped ? "F6E20F39" : "00000000");
  Finish(record,
         role + EncodeInteger(links_.Refer(links_.ByIdentifier(catalogs::kAnalysis))) + EncodeInteger(owner));
}

}  // namespace norvlumo
