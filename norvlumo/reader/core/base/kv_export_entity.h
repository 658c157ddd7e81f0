// The base of the visitors that a host's CKvVisitorFactory makes, one for each entity of a traversal.
#pragma once

#include <cstdint>

class CKvEntity;

class CKvExportEntity {
public:
  virtual ~CKvExportEntity() = default;

  // Before the members of the entity. With any result but 1 they are left out.
  virtual std::int32_t Enter() { return 1; }
  // After them, whatever Enter answered.
  virtual std::int32_t Leave() { return 1; }

  CKvEntity* GetEntity() const { return entity_; }
  void SetEntity(CKvEntity* entity) { entity_ = entity; }

private:
  CKvEntity* entity_ = nullptr;
};
