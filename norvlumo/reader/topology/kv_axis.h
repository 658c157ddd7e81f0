// An axis system of a part. Its graphics are those of its body, the three planes. Its shown state is its own:
// the group of that body is never shown.
#pragma once

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/records/record_values.h"

class NORVLUMO_API CKvAxis final : public CKvEntity {
public:
  using CKvEntity::CKvEntity;

  std::int32_t GetType() const override { return norvlumo::entity_type::kAxis; }

  // In the part's space, the origin in millimetres. 1, or 0 for a record that is no axis system.
  std::int32_t GetOrigin(Coordinates& origin) const;
  std::int32_t GetXDirection(Coordinates& direction) const;
  std::int32_t GetYDirection(Coordinates& direction) const;
  std::int32_t GetZDirection(Coordinates& direction) const;
  // 1 with one; else both are 0.
  std::int32_t GetFeatureId(std::int32_t& id) const;

  std::int32_t IsShown() const override;
  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  std::int32_t GetLayer() const override;

private:
  bool GetLineValue(LineValue which, bool isEdge, std::int32_t& value) const override;
  // -1 without a body.
  std::int32_t GetAxisTag() const;
  std::int32_t GetAxisFeatureId() const;
};

NORVLUMO_API std::int32_t GetAxisCount(const EntityContext& document);
// Null outside that count.
NORVLUMO_API std::unique_ptr<CKvAxis> NewAxis(std::int32_t index, EntityContext& document);
