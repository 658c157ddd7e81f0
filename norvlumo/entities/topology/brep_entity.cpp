#include "norvlumo/entities/topology/brep_entity.h"

#include <algorithm>

namespace norvlumo {

int BrepEntity::WriteGeometry() {
  CCatV5Part& part = Part();
  geometry_ = std::make_unique<GeometryRecords>(part.release);
  AppendRecords(*geometry_);
  const std::uint32_t count = geometry_->Count();
  CCatV5Entity::WriteGeometry();
  part.counters.recordCount += count;
  isWritten_ = true;
  hasRecords_ = count > 0;
  return 0;
}

int BrepEntity::Queue(std::uint32_t idCount, std::uint32_t position) {
  CCatV5Part& part = Part();
  geometryId_ = part.counters.TakeRecordIds(idCount) + position;
  part.QueueEntity(static_cast<int>(geometryId_), shared_from_this());
  return static_cast<int>(geometryId_);
}

void DiscardQueued(CCatV5Part& part, std::size_t position) {
  std::vector<int>& queue = part.geometryQueue;
  const auto first = static_cast<std::ptrdiff_t>(std::clamp(position, part.geometryWritten, queue.size()));
  const auto discard = [&](int id) {
    auto* entity = Find<BrepEntity>(part, id);
    if (entity == nullptr || entity->Type() == EntityType::kVolume || entity->Type() == EntityType::kLump) {
      return false;
    }
    entity->Discard();
    part.entities.Take(id);
    return true;
  };
  queue.erase(std::remove_if(queue.begin() + first, queue.end(), discard), queue.end());
}

void RollbackShellBuild(CCatV5Part& part) {
  PendingShell& pending = part.shellBuild->pending;
  DiscardQueued(part, pending.firstQueued);
  pending = {.hasVertices = pending.hasVertices, .firstQueued = part.geometryQueue.size()};
}

}  // namespace norvlumo
