// What the scene graph of a part says about the cells and entities of its B-rep. The first word on each
// stays.
#pragma once

#include <cstdint>
#include <map>
#include <utility>

#include "norvlumo/reader/cgr/model/graphic_attribute.h"

namespace norvlumo {

class CgrCellAttributes {
public:
  void AddCellAttributeRecord(std::uint32_t cell, std::uint32_t owner,
                              const CKvGraphicAttributeSet& attribute) {
    const auto [entry, isFirst] = cells_.try_emplace(cell, Record{owner, attribute});
    if (isFirst) return;
    entry->second.isOnly = false;
    further_.try_emplace({cell, owner}, attribute);
  }
  void SetEntityGraphicAttribute(std::uint32_t entity, const CKvGraphicAttributeSet& attribute) {
    entities_.try_emplace(entity, attribute);
  }

  // A cell with one record gives it to any owner.
  bool FindCell(CKvGraphicAttributeSet& set, std::uint32_t cell, std::uint32_t owner) const {
    const auto first = cells_.find(cell);
    if (first == cells_.end()) return false;
    if (!first->second.isOnly && first->second.owner != owner) return Find(further_, {cell, owner}, set);
    set = first->second.attribute;
    return true;
  }
  bool FindEntity(CKvGraphicAttributeSet& set, std::uint32_t entity) const {
    return Find(entities_, entity, set);
  }

private:
  struct Record {
    std::uint32_t owner;
    CKvGraphicAttributeSet attribute;
    bool isOnly = true;
  };

  template <typename Map>
  static bool Find(const Map& map, const typename Map::key_type& key, CKvGraphicAttributeSet& set) {
    const auto entry = map.find(key);
    if (entry != map.end()) set = entry->second;
    return entry != map.end();
  }

  std::map<std::uint32_t, Record> cells_;
  std::map<std::pair<std::uint32_t, std::uint32_t>, CKvGraphicAttributeSet> further_;  // by cell and owner
  std::map<std::uint32_t, CKvGraphicAttributeSet> entities_;
};

}  // namespace norvlumo
