// The structural sides of a material. Values come as they are stored, in SI units.
#pragma once

#include <span>

#include "norvlumo/reader/materials/material_side.h"

class NORVLUMO_API CKvAnalysisMaterial : public norvlumo::MaterialSideOf<CKvMaterial::kAnalysis> {
public:
  using MaterialSideOf::MaterialSideOf;

  // 0 isotropic, 1 orthotropic, 2 fibre, 3 honeycomb, 4 orthotropic in three dimensions, 5 anisotropic.
  CKv_ERROR GetAnalysisKind(std::int32_t& kind) const;

  // Each gives CKV_NOTHING and zeros for another kind. The order is that of the fields of
  // KvWIsotropicMaterial and its siblings; the orthotropic one lacks the yield strength. In real documents
  // the "shear modulus" of an isotropic material is its yield strength.
  CKv_ERROR GetIsotropicProperties(std::span<double, 5> values) const { return Read(0, values); }
  CKv_ERROR GetOrthotropicProperties(std::span<double, 18> values) const { return Read(1, values); }
  CKv_ERROR GetFiberProperties(std::span<double, 14> values) const { return Read(2, values); }
  CKv_ERROR GetHoneyCombProperties(std::span<double, 7> values) const { return Read(3, values); }
  CKv_ERROR GetOrthotropic3DProperties(std::span<double, 20> values) const { return Read(4, values); }
  CKv_ERROR GetAnisotropicProperties(std::span<double, 13> values) const { return Read(5, values); }

private:
  CKv_ERROR Read(std::int32_t kind, std::span<double> values) const;
};

struct CKvCompositeParameters {
  double uncuredThickness = 0.0;
  double curedThickness = 0.0;
  double maxDeformation = 0.0;
  double limitDeformation = 0.0;
  double widthOfFabrics = 0.0;
  double weightPerSurfaceUnit = 0.0;
  double costPerMassUnit = 0.0;
  std::int32_t uniBiDirNCF = 0;  // 0 to 3
};

class NORVLUMO_API CKvCompositeMaterial : public norvlumo::MaterialSideOf<CKvMaterial::kComposite> {
public:
  using MaterialSideOf::MaterialSideOf;

  CKv_ERROR GetParameters(CKvCompositeParameters& parameters) const;
  CKv_ERROR GetUniBiDirNCF(std::int32_t& code) const;
};
