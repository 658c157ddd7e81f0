// The registries through which the rest of the writer finds a document's entities and containers by number.
#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "norvlumo/api/values/cgr.h"
#include "norvlumo/session/entity_table.h"

class CContainerObject;

// Entities by id. Host handles share them with the document.
class DocumentRegistries {
public:
  // An id keeps its first entity. Always true.
  bool RegisterEntity(int id, std::shared_ptr<CCatV5Entity> entity);
  // Null, and -1, for an unknown id.
  CCatV5Entity* GetEntity(int id) const { return entities.Get(id); }
  int GetEntityType(int id) const;
  void UnregisterEntity(int id);

  // Takes an entity out of the registry for a while, and puts it back and into the queue again.
  void SetEntityAside(int id);
  void RestoreEntity(int id);

  // Registers an entity whose geometry waits to be written.
  void QueueEntity(int id, std::shared_ptr<CCatV5Entity> entity);
  void RemoveFromGeometryQueue(int id);
  void ClearEntities();

  // Containers while they are written, by kind. A container registers itself when it has composed its bytes
  // and the assembly step that made it takes it out again.
  void AddHeaderContainer(int kind, CContainerObject& container) {
    headerContainers.emplace(kind, &container);
  }
  void AddPropertyContainer(int kind, CContainerObject& container) {
    propertyContainers.emplace(kind, &container);
  }

  // Annotations of solid bodies in CGR documents, and the planes that they stand on. Each gets its number,
  // from 1.
  int AddCgrAnnotation(KvWCGRAnnotation annotation) {
    cgrAnnotations.push_back(std::move(annotation));
    return static_cast<int>(cgrAnnotations.size());
  }
  int AddCgrViewPlane(KvWCGRViewPlane plane) {
    cgrViewPlanes.push_back(std::move(plane));
    return static_cast<int>(cgrViewPlanes.size());
  }

  using ContainerMap = std::map<int, CContainerObject*>;

  norvlumo::EntityTable entities;
  norvlumo::EntityTable entitiesAside;
  std::vector<int> geometryQueue;   // in creation order
  std::size_t geometryWritten = 0;  // entries of the queue whose geometry is written
  ContainerMap headerContainers;
  ContainerMap propertyContainers;
  std::vector<KvWCGRAnnotation> cgrAnnotations;
  std::vector<KvWCGRViewPlane> cgrViewPlanes;
};
