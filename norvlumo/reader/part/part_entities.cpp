// The entities at the top of a part, by index and by traversal.
#include "norvlumo/reader/core/base/kv_callback.h"
#include "norvlumo/reader/part/node_object.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/part/show_filter.h"
#include "norvlumo/reader/topology/kv_axis.h"
#include "norvlumo/reader/topology/kv_group.h"

namespace {

// The part has a callback with an open level for as long as this lives, and none afterwards.
class PartWalk {
public:
  PartWalk(CKvPart& part, std::int32_t entryCount) : part_(part), callback_(part.GetCallback()) {
    if (callback_ == nullptr) callback_ = GetDefaultCallback();
    if (callback_ == nullptr) callback_ = &own_;
    part.SetCallback(callback_);
    callback_->Reset();
    callback_->PushLevel(entryCount);
  }
  ~PartWalk() {
    callback_->PopLevel();
    part_.SetCallback(nullptr);
  }
  PartWalk(const PartWalk&) = delete;
  PartWalk& operator=(const PartWalk&) = delete;

  // False when the callback asks to stop.
  template <typename Entity, typename Test>
  bool Visit(std::int32_t count, Entity (CKvPart::*make)(std::int32_t), Test isWanted) {
    for (std::int32_t i = 0; i < count; ++i) {
      const Entity entity = (part_.*make)(i);
      if (!entity) continue;
      if (isWanted(*entity)) norvlumo::TraverseKept(*entity);
      if (callback_->IsStopRequested()) return false;
      callback_->CountVisit();
    }
    return true;
  }

private:
  CKvPart& part_;
  CKvCallback* callback_;
  CKvCallback own_;
};

bool IsWantedEntity(const CKvEntity& entity) {
  return norvlumo::PassesShowFilter(entity.IsShown() != 0, entity);
}

// Of the hidden groups, most are steps of a body's history.
bool IsWantedGroup(const CKvGroup& group) {
  const bool isShown = group.IsShown() != 0;
  return norvlumo::PassesShowFilter(isShown, group) && (isShown || group.IsResultElement() != 0);
}

}  // namespace

CKvVisitorFactory* CKvPart::GetVisitorFactory() const { return Inside().GetVisitorFactory(); }

CKvVisitorFactory* CKvPart::SetVisitorFactory(CKvVisitorFactory* factory) {
  SetVisitor(nullptr);
  return Inside().SetVisitorFactory(factory);
}

CKvCallback* CKvPart::GetCallback() const { return Inside().GetCallback(); }
CKvCallback* CKvPart::SetCallback(CKvCallback* callback) { return Inside().SetCallback(callback); }

std::int32_t CKvPart::Traverse() {
  PartWalk walk(*this, GetAxisCount() + GetBodyGroupCount());
  const auto visitAll = [&] {
    if (!walk.Visit(GetAxisCount(), &CKvPart::GetAxis, IsWantedEntity)) return false;
    CKvVisitorFactory* factory = GetVisitorFactory();
    if (factory != nullptr && factory->CreateVisitor(CKvNodeObject::kGeometricalSet) && GetNodeCount() > 0) {
      return walk.Visit(GetNodeCount(), &CKvPart::GetNode, [](const CKvNodeObject&) { return true; });
    }
    return walk.Visit(GetBodyGroupCount(), &CKvPart::GetBodyGroup, IsWantedGroup) &&
           walk.Visit(GetCloudBodyCount(), &CKvPart::GetCloudBody, IsWantedEntity);
  };

  CKvEntityVisitor* visitor = GetVisitor();
  std::int32_t status = visitor == nullptr ? 1 : visitor->Enter();
  if (status == 1 && !visitAll()) status = 0;
  const std::int32_t left = visitor == nullptr ? 1 : visitor->Leave();
  return status == 1 ? left : status;
}

std::int32_t CKvPart::GetNodeCount() { return Inside().Features().GetChildCount(0); }

std::unique_ptr<CKvNodeObject> CKvPart::GetNode(std::int32_t index) {
  const auto nodes = Inside().Features().GetChildren(0);
  const std::int32_t* id = norvlumo::ElementAt(nodes, index);
  return id == nullptr ? nullptr : Held(std::make_unique<CKvNodeObject>(*id, *this, nullptr));
}

std::int32_t CKvPart::GetBodyGroupCount() { return Inside().Features().GetBodyCount(); }

CKvGroup* CKvPart::GetBodyGroup(std::int32_t index) {
  const std::int32_t* body = norvlumo::ElementAt(Table().bodies, index);
  return body == nullptr ? nullptr : Inside().Cells().GetBodyGroup(*body);
}

std::vector<CKvGroup*> CKvPart::GetBodyGroups() {
  std::vector<CKvGroup*> groups;
  for (std::int32_t i = 0; i < GetBodyGroupCount(); ++i) groups.push_back(GetBodyGroup(i));
  return groups;
}

std::int32_t CKvPart::GetAxisCount() { return ::GetAxisCount(Document()); }

std::unique_ptr<CKvAxis> CKvPart::GetAxis(std::int32_t index) { return Inside().Cells().CreateAxis(index); }

std::vector<std::unique_ptr<CKvAxis>> CKvPart::GetAxes() {
  std::vector<std::unique_ptr<CKvAxis>> axes;
  for (std::int32_t i = 0; i < GetAxisCount(); ++i) axes.push_back(GetAxis(i));
  return axes;
}

std::int32_t CKvPart::GetCloudBodyCount() { return static_cast<std::int32_t>(Table().clouds.size()); }

std::unique_ptr<CKvCloudBody> CKvPart::GetCloudBody(std::int32_t index) {
  const std::int32_t* cloud = norvlumo::ElementAt(Table().clouds, index);
  return cloud == nullptr ? nullptr : Inside().Cells().CreateCloudBody(*cloud);
}
