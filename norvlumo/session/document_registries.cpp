#include "norvlumo/session/document_registries.h"

#include <algorithm>
#include <utility>

#include "norvlumo/session/entity.h"

bool DocumentRegistries::RegisterEntity(int id, std::shared_ptr<CCatV5Entity> entity) {
  entities.Add(id, std::move(entity));
  return true;
}

int DocumentRegistries::GetEntityType(int id) const {
  const CCatV5Entity* entity = GetEntity(id);
  return entity == nullptr ? -1 : static_cast<int>(entity->Type());
}

void DocumentRegistries::UnregisterEntity(int id) {
  entities.Take(id);
  RemoveFromGeometryQueue(id);
}

void DocumentRegistries::SetEntityAside(int id) { entitiesAside.Add(id, entities.Take(id)); }

void DocumentRegistries::RestoreEntity(int id) {
  if (auto entity = entitiesAside.Take(id)) QueueEntity(id, std::move(entity));
}

void DocumentRegistries::QueueEntity(int id, std::shared_ptr<CCatV5Entity> entity) {
  RegisterEntity(id, std::move(entity));
  geometryQueue.push_back(id);
}

void DocumentRegistries::RemoveFromGeometryQueue(int id) {
  // What is taken back was made last.
  const auto last = std::find(geometryQueue.rbegin(), geometryQueue.rend(), id);
  if (last == geometryQueue.rend()) return;
  const auto found = std::prev(last.base());
  // The entries after it move up, and none may be taken for a written one.
  if (static_cast<std::size_t>(found - geometryQueue.begin()) < geometryWritten) --geometryWritten;
  geometryQueue.erase(found);
}

void DocumentRegistries::ClearEntities() {
  entities = {};
  entitiesAside = {};
  geometryQueue.clear();
  geometryWritten = 0;
}
