// The measures of inertia and volume that a designer stored with a part; those of lengths, radii and
// distances are in spec objects only. Nothing is computed: the values are those that were saved. Each object
// lives no longer than its part.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"

class CKvSpecObject;
class DocumentContainers;

// A value that is absent stays -1, a coordinate kUnsetCoordinate. The status tells why.
class NORVLUMO_API CKvMeasure : public CKvObject {
public:
  enum Kind : std::int32_t { kOther = 2, kInertia = 990, kVolume = 991 };
  static constexpr double kUnsetCoordinate = 1.7e-308;

  virtual CKv_ERROR GetKind(std::int32_t& kind) const = 0;
  // The values in the order of the measure's components.
  CKv_ERROR GetValue0(double& value) const { return ReadValue(0, value); }
  CKv_ERROR GetValue1(double& value) const { return ReadValue(1, value); }
  // The centre of gravity.
  virtual CKv_ERROR GetPoint(std::array<double, 3>& point) const = 0;
  CKv_ERROR GetVisibility(bool& shown) const;
  CKv_ERROR GetLayer(std::int32_t& layer) const;  // -1 without one

protected:
  explicit CKvMeasure(const CKvSpecObject* feature) : feature_(feature) {}

  CKv_ERROR ReadValue(std::int32_t position, double& value) const;
  CKv_ERROR ReadPoint(std::int32_t position, std::array<double, 3>& point) const;

  const CKvSpecObject* feature_;
};

// Its values 0 to 3 are area, volume, density and mass in SI units, the point is in millimetres. That of a
// surface has no volume, and for the density the mass of a square metre.
class NORVLUMO_API CKvMeasureInertia final : public CKvMeasure {
public:
  explicit CKvMeasureInertia(const CKvSpecObject* feature) : CKvMeasure(feature) {}

  CKv_ERROR GetKind(std::int32_t& kind) const override {
    kind = kInertia;
    return CKV_DONE;
  }
  CKv_ERROR GetValue2(double& value) const { return ReadValue(2, value); }
  CKv_ERROR GetValue3(double& value) const { return ReadValue(3, value); }
  CKv_ERROR GetPoint(std::array<double, 3>& point) const override { return ReadPoint(4, point); }
};

// What its values are no document tells.
class NORVLUMO_API CKvMeasureVolume final : public CKvMeasure {
public:
  CKvMeasureVolume(const CKvSpecObject* feature, const DocumentContainers& containers)
      : CKvMeasure(feature), containers_(&containers) {}

  CKv_ERROR GetKind(std::int32_t& kind) const override {
    kind = kVolume;
    return CKV_DONE;
  }
  CKv_ERROR GetPoint(std::array<double, 3>& point) const override { return ReadPoint(2, point); }
  // Whether the measure names an axis system for its coordinates, and that system's name if the part has it.
  CKv_ERROR GetAxisSystem(bool& hasAxisSystem, std::string& name) const;

private:
  const DocumentContainers* containers_;
};

// One stored measure, of whatever kind.
class NORVLUMO_API CKvMassProperty : public CKvObject {
public:
  CKvMassProperty(std::int32_t measureId, const DocumentContainers& containers);

  // Null for a measure that is neither of inertia nor of volume.
  CKv_ERROR GetMeasure(std::unique_ptr<CKvMeasure>& measure) const;
  CKv_ERROR GetMeasureKind(std::int32_t& kind) const;
  CKv_ERROR GetName(std::string& name) const;
  // 1 when the measured feature has not changed since, 0 when it has, -1 when that is not known.
  CKv_ERROR IsUpToDate(std::int32_t& isUpToDate) const;

private:
  const CKvSpecObject* feature_;
  const DocumentContainers* containers_;
};

namespace norvlumo {

CKvMeasure::Kind MeasureKindOf(const CKvSpecObject* feature);

}  // namespace norvlumo
