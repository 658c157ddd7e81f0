#include "norvlumo/session/document_registries.h"

#include <algorithm>
#include <utility>

#include "norvlumo/session/entity.h"

bool DocumentRegistries::RegisterEntity(int id, std::shared_ptr<CCatV5Entity> entity) {
  Enter(entities, id, std::move(entity));
  return true;
}

bool DocumentRegistries::RegisterEntitySecondary(int id, std::shared_ptr<CCatV5Entity> entity) {
  Enter(secondaryEntities, id, std::move(entity));
  return true;
}

CCatV5Entity* DocumentRegistries::GetEntity(int id) const {
  const auto found = entities.find(id);
  return found == entities.end() ? nullptr : found->second.get();
}

int DocumentRegistries::GetEntityType(int id) const {
  const CCatV5Entity* entity = GetEntity(id);
  return entity == nullptr ? -1 : static_cast<int>(entity->Type());
}

void DocumentRegistries::UnregisterEntity(int id) {
  if (auto node = entities.extract(id)) unlistedEntities_.push_back(std::move(node.mapped()));
  RemoveFromGeometryQueue(id);
}

void DocumentRegistries::SetEntityAside(int id) {
  if (auto node = entities.extract(id)) Enter(entitiesAside, id, std::move(node.mapped()));
}

void DocumentRegistries::RestoreEntity(int id) {
  if (auto node = entitiesAside.extract(id)) {
    Enter(entities, id, std::move(node.mapped()));
    geometryQueue.push_back(id);
  }
}

void DocumentRegistries::RemoveFromGeometryQueue(int id) {
  const auto found = std::find(geometryQueue.begin(), geometryQueue.end(), id);
  if (found == geometryQueue.end()) return;
  // The entries behind it move up, and none may be taken for a written one.
  if (static_cast<std::size_t>(found - geometryQueue.begin()) < geometryWritten) --geometryWritten;
  geometryQueue.erase(found);
}

void DocumentRegistries::DetachEntities() {
  for (auto* registry : {&entities, &secondaryEntities, &entitiesAside}) {
    for (const auto& [id, entity] : *registry) entity->Detach();
    registry->clear();
  }
  for (const auto& entity : unlistedEntities_) entity->Detach();
  unlistedEntities_.clear();
  geometryQueue.clear();
}

void DocumentRegistries::Enter(std::map<int, std::shared_ptr<CCatV5Entity>>& registry, int id,
                               std::shared_ptr<CCatV5Entity> entity) {
  if (!registry.try_emplace(id, std::move(entity)).second) unlistedEntities_.push_back(std::move(entity));
}
