// The structural properties of a material, one class for each kind of analysis. Values are stored as they are
// given, in SI units: moduli and stress limits in pascals, densities in kg/m^3, expansions per kelvin.
#pragma once

#include "norvlumo/api/export.h"

struct NORVLUMO_API KvWAnalysis {
  explicit KvWAnalysis(int kind = 0) : analysisKind(kind) {}
  KvWAnalysis(const KvWAnalysis&) = default;
  KvWAnalysis& operator=(const KvWAnalysis&) = default;
  virtual ~KvWAnalysis() = default;

  int analysisKind;  // each class below sets its own
};

struct NORVLUMO_API KvWIsotropicMaterial : KvWAnalysis {
  KvWIsotropicMaterial() : KvWAnalysis(0) {}

  double youngModulus = 0.0;
  double poissonRatio = 0.0;
  double density = 0.0;
  double shearModulus = 0.0;  // real documents have the yield strength in this place
  double thermalExpansion = 0.0;
};

struct NORVLUMO_API KvWOrthotropicMaterial2D : KvWAnalysis {
  KvWOrthotropicMaterial2D() : KvWAnalysis(1) {}

  double youngModulus11 = 0.0;
  double youngModulus22 = 0.0;
  double poissonRatio12 = 0.0;
  double shearModulus12 = 0.0;
  double shearModulus1Z = 0.0;
  double shearModulus2Z = 0.0;
  double density = 0.0;
  double tensileStressLimitX = 0.0;
  double compressiveStressLimitX = 0.0;
  double tensileStressLimitY = 0.0;
  double compressiveStressLimitY = 0.0;
  double thermalExpansionX = 0.0;
  double thermalExpansionY = 0.0;
  double tensileStrainLimitX = 0.0;
  double compressiveStrainLimitX = 0.0;
  double tensileStrainLimitY = 0.0;
  double compressiveStrainLimitY = 0.0;
  double yieldStrength = 0.0;
  double shearStressLimit12 = 0.0;
};

struct NORVLUMO_API KvWFiberMaterial : KvWAnalysis {
  KvWFiberMaterial() : KvWAnalysis(2) {}

  double youngModulus11 = 0.0;
  double youngModulus22 = 0.0;
  double poissonRatio12 = 0.0;
  double shearModulus12 = 0.0;
  double shearModulus2Z = 0.0;
  double density = 0.0;
  double thermalExpansionX = 0.0;
  double thermalExpansionY = 0.0;
  double tensileStressLimitX = 0.0;
  double compressiveStressLimitX = 0.0;
  double tensileStressLimitY = 0.0;
  double compressiveStressLimitY = 0.0;
  double shearStressLimit12 = 0.0;
  double shearStressLimit23 = 0.0;
};

struct NORVLUMO_API KvWHoneyCombMaterial : KvWAnalysis {
  KvWHoneyCombMaterial() : KvWAnalysis(3) {}

  double youngModulus33 = 0.0;
  double shearModulus1Z = 0.0;
  double shearModulus2Z = 0.0;
  double density = 0.0;
  double shearStressLimit13 = 0.0;
  double shearStressLimit23 = 0.0;
  double thermalExpansion33 = 0.0;
};

struct NORVLUMO_API KvWOrthotropicMaterial3D : KvWAnalysis {
  KvWOrthotropicMaterial3D() : KvWAnalysis(4) {}

  double youngModulus11 = 0.0;
  double youngModulus22 = 0.0;
  double youngModulus33 = 0.0;
  double poissonRatio12 = 0.0;
  double poissonRatio13 = 0.0;
  double poissonRatio23 = 0.0;
  double shearModulus12 = 0.0;
  double shearModulus13 = 0.0;
  double shearModulus23 = 0.0;
  double density = 0.0;
  double thermalExpansionX = 0.0;
  double thermalExpansionY = 0.0;
  double thermalExpansionZ = 0.0;
  double tensileStressLimitX = 0.0;
  double compressiveStressLimitX = 0.0;
  double tensileStressLimitY = 0.0;
  double compressiveStressLimitY = 0.0;
  double shearStressLimit12 = 0.0;
  double shearStressLimit13 = 0.0;
  double shearStressLimit23 = 0.0;
};

struct NORVLUMO_API KvWAnIsotropicMaterial : KvWAnalysis {
  KvWAnIsotropicMaterial() : KvWAnalysis(5) {}

  double shearModulus11 = 0.0;
  double shearModulus12 = 0.0;
  double shearModulus13 = 0.0;
  double shearModulus22 = 0.0;
  double shearModulus23 = 0.0;
  double shearModulus33 = 0.0;
  double density = 0.0;
  double thermalExpansionX = 0.0;
  double thermalExpansionY = 0.0;
  double thermalExpansionZ = 0.0;
  double tensileStressLimit = 0.0;
  double compressiveStressLimit = 0.0;
  double shearStressLimit = 0.0;
};

// A copy of the same class; null when it is none of the library's, nor derived from one.
NORVLUMO_API KvWAnalysis* Clone(const KvWAnalysis& analysis);
