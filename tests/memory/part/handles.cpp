// Handles of a part's interface that the host removes again, most of them unused.
#include <algorithm>
#include <cmath>

#include "tests/memory/part/part_host.h"

namespace norvlumo::memory {

void PartHost::RemoveHandle(int id, Choices& choices) {
  if (interface_ == nullptr) return;
  constexpr int kPoint = 0, kSolid = 24, kLast = 31;
  // Kinds that a part body refuses; any other body takes them.
  static constexpr int kNotInPartBodies[] = {0, 1, 2, 3, 4, 5, 23, 25, 26, 27, 31};
  const SaidBody& body = *choices.Among(said_.bodies);
  const int kind = choices.Once(3) ? kPoint : choices.Number(0, kLast);
  // The insert fails for the second solid handle of a body, which the library is expected to
  // refuse. Sets are ruled out first, so they do not enter the record.
  const bool suits = kind == kSolid
                         ? !body.IsSet() && bodiesWithHandles_.insert(body.number).second
                         : body.kind != kPartBody || std::ranges::count(kNotInPartBodies, kind) == 0;
  CKvWEntity* handle = nullptr;
  const int result = interface_->CreateKvWEntity(kind, handle, body.number);
  story_.Note(Text("handle ", kind, " for ", body.Label(), " -> ", result));
  story_.Compare("handle: for a body", Text("kind ", kind, " for ", body.Description()),
                 suits ? 0 : codes::kUnsuitableBody, result);

  // A point is drawn before its handle is removed, so the comparison expects the entity to outlast
  // the handle. For a refused handle or another kind the cast gives null, and nothing is drawn.
  if (auto* point = dynamic_cast<CKvWPoint3D*>(handle)) {
    Feature& feature = said_.features.emplace_back();
    feature.id = id;
    feature.kind = "point";
    feature.body = body.number;
    feature.isInPicture = said_.isVisualised;
    const KvWVector at = PlaceFor(feature, choices);
    feature.shape.result = story_.Call("draw " + feature.Label(), point->CreateEntity(at, nullptr));
    feature.shape.distance = [=](const KvWVector& other) {
      return std::hypot(other.x - at.x, other.y - at.y, other.z - at.z);
    };
  }
  story_.Call("remove the handle", interface_->RemoveEntity(handle));
  // The removal is expected to set the host's pointer back to null.
  story_.Compare("handle: left after its removal", Text("kind ", kind), false, handle != nullptr);
}

}  // namespace norvlumo::memory
