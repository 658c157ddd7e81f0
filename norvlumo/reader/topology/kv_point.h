// Points: by their coordinates, on a curve, on a surface. Coordinates are millimetres in the part's space.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/records/record_values.h"
#include "norvlumo/reader/geometry/curves/kv_curve.h"

class CKvSurface;

// Its colours are those of its owner, a group.
class NORVLUMO_API CKvPointEntity : public CKvEntity {
public:
  using CKvEntity::CKvEntity;

  // 1, or 0 for a point that cannot be evaluated.
  virtual std::int32_t GetCoordinates(Coordinates& point) const = 0;

  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  std::int32_t GetVisuColor(KvRgb& color, bool& isSet) const override;
};

class NORVLUMO_API CKvPoint final : public CKvPointEntity {
public:
  using CKvPointEntity::CKvPointEntity;

  std::int32_t GetType() const override { return norvlumo::record_type::kPoint; }
  std::int32_t GetCoordinates(Coordinates& point) const override;
  std::int32_t GetXYZ(double& x, double& y, double& z) const;
};

// Its curve is reached through the links that say which other curves are the same.
class NORVLUMO_API CKvPointOnCurve final : public CKvPointEntity {
public:
  using CKvPointEntity::CKvPointEntity;

  std::int32_t GetType() const override { return norvlumo::record_type::kPointOnCurve; }
  std::int32_t GetCoordinates(Coordinates& point) const override;

  // It has no owner. Null when the links lead to no curve.
  std::unique_ptr<CKvCurve> CreateCurve() const;
  // On that curve; norvlumo::kMissingReal without one.
  double GetParameter() const;
  // The natural parameter on the last curve of the first link, and the range in which that link maps it
  // there, in ascending order. norvlumo::kMissingReal and 0 without a link that maps.
  double GetLinkedParameter() const;
  std::int32_t GetLinkedRange(double& low, double& high) const;
  // How far the curves of the first link may be apart; 0.001 unless it says so.
  double GetTolerance() const;
  std::int32_t GetLinkKind() const;  // norvlumo::kNotFound without a link

private:
  const CKvCurve* KeptCurve() const;
  double ParameterOn(const CKvCurve& curve) const;
  std::optional<double> GetNaturalParameter() const;

  mutable std::unique_ptr<CKvCurve> curve_;  // from the first query on
};

class NORVLUMO_API CKvPointOnSurface final : public CKvPointEntity {
public:
  using CKvPointEntity::CKvPointEntity;

  std::int32_t GetType() const override { return norvlumo::record_type::kPointOnSurface; }
  std::int32_t GetCoordinates(Coordinates& point) const override;

  std::unique_ptr<CKvSurface> CreateSurface() const;
  // As that surface evaluates them. 1, or 0 without a surface.
  std::int32_t GetParameters(double& u, double& v) const;
  // In a sketch, the element that the point stands for; 0 elsewhere.
  std::int32_t FindReportFeatureId() const;
  std::optional<std::string> GetFeatureName() const override;
};

// Null for a record that is no point.
NORVLUMO_API std::unique_ptr<CKvPointEntity> NewPoint(std::int32_t entity, EntityContext* context,
                                                      const CKvEntity* owner);
