// The named selections that a part stores. They need the load option loadSelectionSets. Entities stay with
// the part.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"
#include "norvlumo/reader/core/base/reader_errors.h"

class CKvEntity;
class CKvPartInside;
class CKvSpecObject;

// A feature, or cells by their persistent name.
class NORVLUMO_API CKvSelectionSetElement : public CKvObject {
public:
  CKvSelectionSetElement(CKvPartInside& part, std::int32_t featureId, std::string name)
      : part_(part), featureId_(featureId), name_(std::move(name)) {}

  // The cells of the name, the result of a feature, or all results in a body or geometrical set.
  CKv_ERROR GetCount(std::int32_t& count);
  // Null and 0 from the count on; CKV_NOTHING for a negative index.
  CKv_ERROR GetItem(std::int32_t index, std::int32_t& tag, CKvEntity*& entity);

private:
  const std::vector<CKvEntity*>& Entities();
  std::vector<CKvEntity*> FindEntities() const;

  CKvPartInside& part_;
  std::int32_t featureId_;
  std::string name_;
  std::optional<std::vector<CKvEntity*>> entities_;  // found on first use
};

// Counts answer CKV_NOTHING for 0; so does an index outside them, with null.
class NORVLUMO_API CKvSelectionSet : public CKvObject {
public:
  CKvSelectionSet(CKvPartInside& part, const CKvSpecObject& set) : part_(part), set_(set) {}

  CKv_ERROR GetName(std::string& name) const;
  CKv_ERROR GetCount(std::int32_t& count) const;
  CKv_ERROR GetElement(std::int32_t index, std::unique_ptr<CKvSelectionSetElement>& element) const;

private:
  CKvPartInside& part_;
  const CKvSpecObject& set_;
};

class NORVLUMO_API CKvSelectionSetFactory : public CKvObject {
public:
  explicit CKvSelectionSetFactory(CKvPartInside& part);

  CKv_ERROR GetCount(std::int32_t& count) const;
  CKv_ERROR GetSelectionSet(std::int32_t index, std::unique_ptr<CKvSelectionSet>& set) const;

private:
  CKvPartInside& part_;
  std::vector<const CKvSpecObject*> sets_;
};
