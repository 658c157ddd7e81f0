// The structural sides of a material. Values come as they are stored, in SI units.
#pragma once

#include <span>

#include "norvlumo/reader/materials/material_side.h"

class NORVLUMO_API CKvAnalysisMaterial : public norvlumo::MaterialSideOf<CKvMaterial::kAnalysis> {
public:
  enum AnalysisKind : std::int32_t {
    kIsotropic,
    kOrthotropic,
    kFiber,
    kHoneyComb,
    kOrthotropic3D,
    kAnisotropic
  };

  using MaterialSideOf::MaterialSideOf;

  // An AnalysisKind.
  CKv_ERROR GetAnalysisKind(std::int32_t& kind) const;

  // Each gives CKV_NOTHING and zeros for another kind. The order is that of the fields of
  // KvWIsotropicMaterial and its siblings; the orthotropic one lacks the yield strength. In real documents
  // the "shear modulus" of an isotropic material is its yield strength.
  CKv_ERROR GetIsotropicProperties(std::span<double, 5> values) const { return Read(kIsotropic, values); }
  CKv_ERROR GetOrthotropicProperties(std::span<double, 18> values) const {
    return Read(kOrthotropic, values);
  }
  CKv_ERROR GetFiberProperties(std::span<double, 14> values) const { return Read(kFiber, values); }
  CKv_ERROR GetHoneyCombProperties(std::span<double, 7> values) const { return Read(kHoneyComb, values); }
  CKv_ERROR GetOrthotropic3DProperties(std::span<double, 20> values) const {
    return Read(kOrthotropic3D, values);
  }
  CKv_ERROR GetAnisotropicProperties(std::span<double, 13> values) const {
    return Read(kAnisotropic, values);
  }

private:
  CKv_ERROR Read(AnalysisKind kind, std::span<double> values) const;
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
