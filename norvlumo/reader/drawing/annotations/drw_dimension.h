// A dimension of a drawing. All that it shows is in its parts.
#pragma once

#include "norvlumo/reader/drawing/annotations/dimension_parts.h"

class NORVLUMO_API CKvDrwDimension final : public CKvDrwAnnotationEntity {
public:
  enum EarlyObject : std::int32_t { kDimensionEarly = 1, kLinesEarly = 2, kValueEarly = 3 };

  explicit CKvDrwDimension(const Source& source);

  // The parts are made also where their data is missing, and may outlive the dimension.
  CKv_ERROR GetDimensionValue(std::unique_ptr<CKvDrwDimensionValue>& value) const;
  CKv_ERROR GetDimensionLine(std::unique_ptr<CKvDrwDimensionLine>& line) const;
  CKv_ERROR GetExtensionLine(std::unique_ptr<CKvDrwDimExtLine>& lines) const;
  CKv_ERROR GetDressUp(std::unique_ptr<CKvDrwDimDressUp>& dressUp) const;

  // Where the value stands: 0 where V5 chooses, 1 within the line, 2 beyond its end. All real dimensions have
  // 0, also without room: CKvDrwDimensionValue::GetInstValues tells where their values stand.
  CKv_ERROR GetStyleMode(std::int32_t& mode) const;
  // What it measures, of KvDimensionType. These two are -1 where none is stored.
  CKv_ERROR GetInstanceCode(std::int32_t& code) const { return code = stored_.early.type, CKV_DONE; }
  CKv_ERROR GetAngleSector(std::int32_t& sector) const {
    return sector = stored_.early.angleSector, CKV_DONE;
  }
  // The objects whose data blocks the parts read; null for one that is missing.
  const CKvSpecObject* GetEarlyObject(std::int32_t which) const;

private:
  CKvDrwDimPart::Stored stored_;
};
