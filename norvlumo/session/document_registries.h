// The registries through which the rest of the writer finds a document's entities and containers by number.
#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "norvlumo/api/values/cgr.h"

class CCatV5Entity;
class CContainerObject;

// Entities by id. The document owns every entity that was created in it; host handles share the object, so
// that a call on an entity of a closed document finds it detached and not gone.
class DocumentRegistries {
public:
  // An id keeps its first entity. Always true.
  bool RegisterEntity(int id, std::shared_ptr<CCatV5Entity> entity);
  // Bodies, clouds and curve visual data.
  bool RegisterEntitySecondary(int id, std::shared_ptr<CCatV5Entity> entity);
  // Null, and -1, for an unknown id.
  CCatV5Entity* GetEntity(int id) const;
  int GetEntityType(int id) const;
  void UnregisterEntity(int id);

  // Takes an entity out of the registry for a while, and puts it back and into the queue again.
  void SetEntityAside(int id);
  void RestoreEntity(int id);

  // Empties the registries when the document closes; handles that outlive it find their entities detached.
  void DetachEntities();

  // Entities whose geometry waits to be written, in creation order.
  void RemoveFromGeometryQueue(int id);

  // Containers while they are written, by kind. A container registers itself when it has composed its bytes
  // and the assembly step that made it takes it out again.
  void AddContainer(int kind, CContainerObject& container) { containers[kind] = &container; }
  void AddHeaderContainer(int kind, CContainerObject& container) {
    headerContainers.emplace(kind, &container);
  }
  void AddPropertyContainer(int kind, CContainerObject& container) {
    propertyContainers.emplace(kind, &container);
  }
  void AddCgrContainer(int kind, CContainerObject& container) { cgrContainers.emplace(kind, &container); }
  void AddCgrHeaderContainer(int kind, CContainerObject& container) {
    cgrHeaderContainers.emplace(kind, &container);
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

  std::map<int, std::shared_ptr<CCatV5Entity>> entities;
  std::map<int, std::shared_ptr<CCatV5Entity>> secondaryEntities;
  std::map<int, std::shared_ptr<CCatV5Entity>> entitiesAside;
  std::vector<int> geometryQueue;
  std::size_t geometryWritten = 0;  // entries of the queue whose geometry is written
  ContainerMap containers;
  ContainerMap headerContainers;
  ContainerMap propertyContainers;
  ContainerMap cgrContainers;
  ContainerMap cgrHeaderContainers;
  std::vector<KvWCGRAnnotation> cgrAnnotations;
  std::vector<KvWCGRViewPlane> cgrViewPlanes;

private:
  void Enter(std::map<int, std::shared_ptr<CCatV5Entity>>& registry, int id,
             std::shared_ptr<CCatV5Entity> entity);

  // Entities that no registry lists, or lists no longer. They still belong to the document.
  std::vector<std::shared_ptr<CCatV5Entity>> unlistedEntities_;
};
