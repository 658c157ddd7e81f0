// A map between ids in ascending order.
#pragma once

#include <cstdint>
#include <map>
#include <optional>

class CKvIdMap {
public:
  // An existing key takes the new value.
  void Insert(std::int32_t key, std::int32_t value) { values_.insert_or_assign(key, value); }
  std::optional<std::int32_t> Find(std::int32_t key) const {
    const auto found = values_.find(key);
    if (found == values_.end()) return std::nullopt;
    return found->second;
  }
  std::size_t Count() const { return values_.size(); }
  auto begin() const { return values_.begin(); }
  auto end() const { return values_.end(); }

private:
  std::map<std::int32_t, std::int32_t> values_;
};
