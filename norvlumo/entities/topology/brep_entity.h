// The entities that sheets and solids are made of: surfaces, pcurves, edge curves, cells. They have no
// feature. Each takes its id when it is created and waits in the part's queue, until a body has all that
// waits written.
//
//   const int vertex = Make<CVertex>(part, points);
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <utility>

#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/part/geometry/shell_build.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/session/entity.h"

namespace norvlumo {

class BrepEntity : public CCatV5Entity {
public:
  BrepEntity(CCatV5Part& part, EntityType type) : CCatV5Entity(part, type) {}

  // Builds the records now, and counts them: the part's count is always that of its stream.
  int WriteGeometry() final;
  bool IsWritten() const { return isWritten_; }
  // Writes the records now if it had none when its turn came.
  void WriteIfPassedOver() {
    if (isWritten_ && !hasRecords_) WriteGeometry();
  }
  // Takes back what the entity filed in the part, when its shell has failed.
  virtual void Discard() {}

  CCatV5Part& Part() const { return static_cast<CCatV5Part&>(*Document()); }

protected:
  // Takes as many ids, of which the entity's own is the one at that position. Gives that id.
  int Queue(std::uint32_t idCount = 1, std::uint32_t position = 0);
  virtual void AppendRecords(GeometryRecords& records) const = 0;

private:
  bool isWritten_ = false;
  bool hasRecords_ = false;
};

// Null when the id names nothing, or something else.
template <typename Entity, typename Id>
Entity* Find(const CCatV5Part& part, Id id) {
  return dynamic_cast<Entity*>(part.GetEntity(static_cast<int>(id)));
}

// Gives the new entity's id, or the code of what is wrong with it.
template <typename Entity, typename... Arguments>
int Make(CCatV5Part& part, Arguments&&... arguments) {
  return std::make_shared<Entity>(part)->Create(std::forward<Arguments>(arguments)...);
}

// Removes the entities that wait in the queue from that position on. Volumes and lumps stay: they hold shells
// that are complete. No id is given out again.
void DiscardQueued(CCatV5Part& part, std::size_t position);
// Removes all that was made for the shell under construction, its drafts and their attributes.
void RollbackShellBuild(CCatV5Part& part);

// While it lives the library builds a shell of its own, and that of the host waits untouched.
class OwnShellBuild {
public:
  explicit OwnShellBuild(CCatV5Part& part)
      : build_(*part.shellBuild),
        hosts_(std::exchange(build_.pending, {.firstQueued = part.geometryQueue.size()})),
        lastElement_(build_.lastElement) {}
  ~OwnShellBuild() {
    build_.pending = std::move(hosts_);
    build_.lastElement = lastElement_;
  }
  OwnShellBuild(const OwnShellBuild&) = delete;
  OwnShellBuild& operator=(const OwnShellBuild&) = delete;

private:
  ShellBuild& build_;
  PendingShell hosts_;
  int lastElement_;
};

}  // namespace norvlumo
