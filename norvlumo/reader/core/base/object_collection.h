// Several objects that one query hands out. They stay with the collection.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "norvlumo/api/export.h"
#include "norvlumo/reader/core/base/kv_object.h"

class NORVLUMO_API CKvObjectCollection : public CKvObject {
public:
  // False for an empty collection.
  virtual bool GetCount(std::int32_t& count) const = 0;
  // False, with null, outside 0 to count - 1.
  virtual bool GetItem(std::int32_t index, CKvObject*& object) const = 0;
  // Into an array with room for all; false for null.
  virtual bool CopyItems(CKvObject** objects) const = 0;
};

class CKvObjectCollectionInside final : public CKvObjectCollection {
public:
  explicit CKvObjectCollectionInside(std::vector<std::unique_ptr<CKvObject>> objects)
      : objects_(std::move(objects)) {}

  bool GetCount(std::int32_t& count) const override {
    count = static_cast<std::int32_t>(objects_.size());
    return count != 0;
  }
  bool GetItem(std::int32_t index, CKvObject*& object) const override {
    const bool isInside = index >= 0 && index < std::ssize(objects_);
    object = isInside ? objects_[static_cast<std::size_t>(index)].get() : nullptr;
    return isInside;
  }
  bool CopyItems(CKvObject** objects) const override {
    if (objects == nullptr) return false;
    std::ranges::transform(objects_, objects, &std::unique_ptr<CKvObject>::get);
    return true;
  }

private:
  std::vector<std::unique_ptr<CKvObject>> objects_;
};
