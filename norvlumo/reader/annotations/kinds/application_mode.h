// How a default annotation applies: by a value, or to surfaces. The questions of the other mode give
// CKV_NOTHING_TO_RESOLVE.
#pragma once

#include "norvlumo/reader/annotations/tps_shape.h"

class NORVLUMO_API CKvTPSAnnotApplicationMode final : public CKvTPSObject {
public:
  enum Mode : std::int32_t { kNoMode = -1, kByValue = 1, kToSurfaces = 2 };
  CKvTPSAnnotApplicationMode(const CKvSpecObject* annotation, norvlumo::tps::SharedContext context);

  CKv_ERROR GetMode(std::int32_t& mode) const;
  // 8 is that of a parameter; no document has shown yet what 0 to 7 mean. Else -1.
  CKv_ERROR GetValue(std::int32_t& value) const;
  CKv_ERROR GetParameter(Parameter& parameter) const;
  CKv_ERROR GetSurfaceCount(std::int32_t& count) const;
  CKv_ERROR GetSurface(std::int32_t index, Surface& surface) const;

private:
  Mode mode_ = kNoMode;
  std::vector<const CKvSpecObject*> surfaces_;
};
