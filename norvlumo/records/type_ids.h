// Document ids of record types: the first record of a type writes its definition, later ones refer to its id.
#pragma once

#include <map>

namespace norvlumo {

class TypeIds {
public:
  explicit TypeIds(int base) : base_(base) {}

  // The id of a type code. A new one gets the next: 16 more than the last one, and the offset.
  int Register(int typeCode, int offset = 0) {
    if (!ids_.contains(typeCode)) ids_.emplace(typeCode, (base_ += 16) + offset);
    return Find(typeCode);
  }
  // Gives a type code an id outside the sequence.
  void Set(int typeCode, int id) { ids_[typeCode] = id; }
  // -1 for a type code that was never registered.
  int Find(int typeCode) const {
    const auto found = ids_.find(typeCode);
    return found == ids_.end() ? -1 : found->second;
  }

private:
  std::map<int, int> ids_;
  int base_;
};

}  // namespace norvlumo
