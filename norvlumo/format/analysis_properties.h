// The values that a material holds for each kind of analysis, in the order in which they are stored.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "norvlumo/format/by_release.h"
#include "norvlumo/format/type_table.h"

namespace norvlumo::analysis {

// Expansion has two quantities. The orthotropic table changes from the plain to the thermal one at
// kR14, the isotropic table keeps the plain one, and the other tables use the thermal one
// throughout.
enum Quantity {
  kYoungModulus,
  kShearModulus,
  kStressLimit,
  kPoissonRatio,
  kStrainLimit,
  kPlainExpansion,
  kThermalExpansion,
  kDensity
};

// One row of a model's table. Rows without releases of their own are stored from kR10 to
// kLastWritten; a row that names just one release is open up to kLastWritten.
struct AnalysisProperty {
  std::string_view name;
  Quantity quantity;
  // Not a unique key within a table: two shear stress limits of kOrthotropic3D share 0x2B.
  std::uint8_t role;   // a type of the analysis catalog
  // Independent of the row's position, which gives the order of storage. Two rows may name the
  // same field if their releases do not overlap.
  std::uint8_t field;  // the place among the values of the writer's class for this kind
  Release firstRelease = kR10;
  Release lastRelease = kLastWritten;

  // Both ends count. A row from kR10 to kR13 is stored in kR13 but not in kR14, and one with kR11
  // twice is stored in that release alone.
  constexpr bool IsStoredIn(Release release) const {
    return release >= firstRelease && release <= lastRelease;
  }
};

// The expansion is stored before the shear modulus although its field is 4 and that of the shear
// modulus is 3, so sorting the rows by field would change the stored order.
inline constexpr AnalysisProperty kIsotropic[] = {
    {"SAMYoungModulus", kYoungModulus, 0x02, 0}, {"SAMPoissonRatio", kPoissonRatio, 0x03, 1},
    {"SAMDensity", kDensity, 0x04, 2},           {"SAMThermalExpansion", kPlainExpansion, 0x05, 4},
    {"SAMShearModulus", kShearModulus, 0x06, 3},
};
// The set of rows depends on the release: 14 are stored in kR10, 15 in kR11 with the additional
// shear modulus, 14 again in kR12 and kR13, and 18 from kR14 on with the strain limits. Each
// expansion has two rows for one field, 11 or 12, whose releases meet without overlapping, so one
// of them applies at a time.
inline constexpr AnalysisProperty kOrthotropic[] = {
    {"SAMYoungModulus_11", kYoungModulus, 0x09, 0},
    {"SAMYoungModulus_22", kYoungModulus, 0x0A, 1},
    {"SAMPoissonRatio_12", kPoissonRatio, 0x0B, 2},
    {"SAMShearModulus_12", kShearModulus, 0x0C, 3},
    {"SAMShearModulus_1Z", kShearModulus, 0x0D, 4},
    {"SAMShearModulus_2Z", kShearModulus, 0x0E, 5},
    {"SAMDensity", kDensity, 0x04, 6},
    {"SAMTensileStressLimit_X", kStressLimit, 0x10, 7},
    {"SAMCompressiveStressLimit_X", kStressLimit, 0x11, 8},
    {"SAMTensileStressLimit_Y", kStressLimit, 0x12, 9},
    {"SAMCompressiveStressLimit_Y", kStressLimit, 0x13, 10},
    {"SAMThermalExpansion_X", kPlainExpansion, 0x14, 11, kR10, kR13},
    {"SAMThermalExpansion_X", kThermalExpansion, 0x17, 11, kR14},
    {"SAMThermalExpansion_Y", kPlainExpansion, 0x15, 12, kR10, kR13},
    {"SAMThermalExpansion_Y", kThermalExpansion, 0x18, 12, kR14},
    {"SAMTensileStrainLimit_X", kStrainLimit, 0x1A, 13, kR14},
    {"SAMCompressiveStrainLimit_X", kStrainLimit, 0x1B, 14, kR14},
    {"SAMTensileStrainLimit_Y", kStrainLimit, 0x1C, 15, kR14},
    {"SAMCompressiveStrainLimit_Y", kStrainLimit, 0x1D, 16, kR14},
    {"SAMShearModulus", kShearModulus, 0x06, 17, kR11, kR11},
    {"SAMShearStressLimit_12", kStressLimit, 0x2B, 18},
};
// Rows and fields run in step from 0 to 13, and no row is bound to a release. The expansions
// therefore have role 0x17 and 0x18 in early releases too, unlike those of kOrthotropic.
inline constexpr AnalysisProperty kFiber[] = {
    {"SAMYoungModulus_11", kYoungModulus, 0x09, 0},
    {"SAMYoungModulus_22", kYoungModulus, 0x0A, 1},
    {"SAMPoissonRatio_12", kPoissonRatio, 0x0B, 2},
    {"SAMShearModulus_12", kShearModulus, 0x0C, 3},
    {"SAMShearModulus_2Z", kShearModulus, 0x0E, 4},
    {"SAMDensity", kDensity, 0x04, 5},
    {"SAMThermalExpansion_X", kThermalExpansion, 0x17, 6},
    {"SAMThermalExpansion_Y", kThermalExpansion, 0x18, 7},
    {"SAMTensileStressLimit_X", kStressLimit, 0x10, 8},
    {"SAMCompressiveStressLimit_X", kStressLimit, 0x11, 9},
    {"SAMTensileStressLimit_Y", kStressLimit, 0x12, 10},
    {"SAMCompressiveStressLimit_Y", kStressLimit, 0x13, 11},
    {"SAMShearStressLimit_12", kStressLimit, 0x2B, 12},
    {"SAMShearStressLimit_23", kStressLimit, 0x2C, 13},
};
// The same role can go with another name here: 0x17 belongs to SAMThermalExpansion_33, but to
// SAMThermalExpansion_X in the tables above and below. A name cannot be derived from the role
// alone.
inline constexpr AnalysisProperty kHoneyComb[] = {
    {"SAMYoungModulus_33", kYoungModulus, 0x46, 0},         {"SAMShearModulus_1Z", kShearModulus, 0x0D, 1},
    {"SAMShearModulus_2Z", kShearModulus, 0x0E, 2},         {"SAMDensity", kDensity, 0x04, 3},
    {"SAMShearStressLimit_13", kStressLimit, 0x2B, 4},      {"SAMShearStressLimit_23", kStressLimit, 0x2C, 5},
    {"SAMThermalExpansion_33", kThermalExpansion, 0x17, 6},
};
// Fields 0 to 19 in the order of the rows. The shear stress limits 12 and 13 have the same role,
// so name and field tell them apart.
inline constexpr AnalysisProperty kOrthotropic3D[] = {
    {"SAMYoungModulus_11", kYoungModulus, 0x09, 0},
    {"SAMYoungModulus_22", kYoungModulus, 0x0A, 1},
    {"SAMYoungModulus_33", kYoungModulus, 0x46, 2},
    {"SAMPoissonRatio_12", kPoissonRatio, 0x0B, 3},
    {"SAMPoissonRatio_13", kPoissonRatio, 0x48, 4},
    {"SAMPoissonRatio_23", kPoissonRatio, 0x49, 5},
    {"SAMShearModulus_12", kShearModulus, 0x0C, 6},
    {"SAMShearModulus_13", kShearModulus, 0x4B, 7},
    {"SAMShearModulus_23", kShearModulus, 0x4C, 8},
    {"SAMDensity", kDensity, 0x04, 9},
    {"SAMThermalExpansion_X", kThermalExpansion, 0x17, 10},
    {"SAMThermalExpansion_Y", kThermalExpansion, 0x18, 11},
    {"SAMThermalExpansion_Z", kThermalExpansion, 0x3E, 12},
    {"SAMTensileStressLimit_X", kStressLimit, 0x10, 13},
    {"SAMCompressiveStressLimit_X", kStressLimit, 0x11, 14},
    {"SAMTensileStressLimit_Y", kStressLimit, 0x12, 15},
    {"SAMCompressiveStressLimit_Y", kStressLimit, 0x13, 16},
    {"SAMShearStressLimit_12", kStressLimit, 0x2B, 17},
    {"SAMShearStressLimit_13", kStressLimit, 0x2B, 18},
    {"SAMShearStressLimit_23", kStressLimit, 0x2C, 19},
};
// Has no Young modulus or Poisson ratio; six shear moduli take their place, one for each pair of
// the three directions, with 12 standing for 21 as well. The stress limits have no direction.
inline constexpr AnalysisProperty kAnisotropic[] = {
    {"SAMShearModulus_11", kShearModulus, 0x35, 0},
    {"SAMShearModulus_12", kShearModulus, 0x0C, 1},
    {"SAMShearModulus_1Z", kShearModulus, 0x0D, 2},
    {"SAMShearModulus_22", kShearModulus, 0x38, 3},
    {"SAMShearModulus_2Z", kShearModulus, 0x0E, 4},
    {"SAMShearModulus_33", kShearModulus, 0x3A, 5},
    {"SAMDensity", kDensity, 0x04, 6},
    {"SAMThermalExpansion_X", kThermalExpansion, 0x17, 7},
    {"SAMThermalExpansion_Y", kThermalExpansion, 0x18, 8},
    {"SAMThermalExpansion_Z", kThermalExpansion, 0x3E, 9},
    {"SAMTensileStressLimit", kStressLimit, 0x3F, 10},
    {"SAMCompressiveStressLimit", kStressLimit, 0x40, 11},
    {"SAMShearStressLimit", kStressLimit, 0x41, 12},
};

// Joins a material's catalog type with its rows. The span does not own them; it may point at the
// tables above because these live as long as the program.
struct Model {
  std::string_view name;
  int type;  // in the analysis catalog
  std::span<const AnalysisProperty> properties;

  // Being consteval, it looks up the type while compiling, so no lookup is left for run time. It
  // is not explicit, which lets kModels list plain pairs of name and table.
  consteval Model(std::string_view itsName, std::span<const AnalysisProperty> itsProperties)
      : name(itsName), type(TypeNamed(catalogs::kAnalysis, itsName)), properties(itsProperties) {}
};

// By the kind of analysis.
inline constexpr Model kModels[] = {
    {"SAMIsotropicMaterial", kIsotropic},
    {"SAMOrthotropicMaterial", kOrthotropic},
    {"SAMFiberMaterial", kFiber},
    {"SAMHoneyCombMaterial", kHoneyComb},
    {"SAMOrthotropic3DMaterial", kOrthotropic3D},
    {"SAMAnisotropicMaterial", kAnisotropic},
};

}  // namespace norvlumo::analysis
