// A document's entities by id. Ids are those of records and features, which lie close together: a flat table
// finds an entity at once, however many there are.
#pragma once

#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

class CCatV5Entity;

namespace norvlumo {

class EntityTable {
public:
  using Pointer = std::shared_ptr<CCatV5Entity>;

  bool IsEmpty() const { return count_ == 0; }
  // Null for an unknown id.
  CCatV5Entity* Get(int id) const {
    return Holds(id) ? entities_[static_cast<std::size_t>(id)].get() : nullptr;
  }

  // An id keeps its first entity. There is none below 0.
  void Add(int id, Pointer entity) {
    if (id < 0 || entity == nullptr || Get(id) != nullptr) return;
    if (!Holds(id)) entities_.resize(static_cast<std::size_t>(id) + 1);
    entities_[static_cast<std::size_t>(id)] = std::move(entity);
    ++count_;
  }
  // What Get gives, which the table then no longer holds.
  Pointer Take(int id) {
    if (Get(id) == nullptr) return nullptr;
    --count_;
    return std::exchange(entities_[static_cast<std::size_t>(id)], nullptr);
  }

  // Calls visit(id, entity) for all, by rising id.
  void ForEach(auto visit) const {
    for (std::size_t id = 0; id < entities_.size(); ++id) {
      if (entities_[id] != nullptr) visit(static_cast<int>(id), *entities_[id]);
    }
  }

private:
  bool Holds(int id) const { return id >= 0 && static_cast<std::size_t>(id) < entities_.size(); }

  std::vector<Pointer> entities_;
  std::size_t count_ = 0;
};

}  // namespace norvlumo
