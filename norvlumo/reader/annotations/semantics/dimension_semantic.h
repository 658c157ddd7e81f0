// What a semantic dimension means, apart from how it is drawn. Codes are handed out as they are stored; no
// document has shown yet what those without words mean.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvTPSDimensionSemantic final : public CKvTPSObject {
public:
  using CKvTPSObject::CKvTPSObject;
  CKv_ERROR GetDimensionKind(std::int32_t& kind) const;        // 0 to 6
  CKv_ERROR GetDimensionSubtype(std::int32_t& subtype) const;  // 0 to 5; 3 is a thread
  // It tells which of the next four answers: 0, 1, 2 or 4. The others give CKV_NOTHING_TO_RESOLVE.
  CKv_ERROR GetToleranceKind(std::int32_t& kind) const;
  CKv_ERROR GetLimits(Parameter& lower, Parameter& upper, bool& flag) const;
  CKv_ERROR GetToleranceParameter(Parameter& value) const;
  CKv_ERROR GetToleranceWithFlag(Parameter& value, bool& flag) const;
  CKv_ERROR GetGeneralTolerance(std::string& text) const;
  // Of the subtype 3. The pitch is -1 where none is shown; the fit is null for none and for "H7". In a
  // product this opens the part that has the thread.
  CKv_ERROR GetThread(bool& hasPitch, double& pitch, Parameter& fit, bool& isStandard) const;
  // Of the kinds 5 and 6.
  CKv_ERROR GetOrientation(Surface& surface) const;
  CKv_ERROR GetModifiers(std::vector<std::int32_t>& codes, Shape& text) const;  // 28 to 32

private:
  CKv_ERROR GetCode(std::int32_t index, std::int32_t count, std::int32_t& code) const;
  CKv_ERROR Require(std::int32_t index, std::int32_t code) const;
  CKv_ERROR GetTolerance(std::int32_t kind, std::int32_t leastIds, std::int32_t index,
                         Parameter& value) const;
};
