// The bodies of a part, numbered from 1 in the order of their creation.
#pragma once

#include <array>
#include <cstddef>
#include <map>
#include <set>
#include <utility>
#include <vector>

namespace norvlumo {

enum class BodyKind { kGeometricalSet = 0, kHybridBody = 1, kPartBody = 2, kOrderedGeometricalSet = 3 };

struct Body {
  BodyKind kind = BodyKind::kPartBody;
  int featureId = 0;  // object number of the body's feature
  bool shown = true;
  std::vector<int> solids = {};  // the features that make one; the last is the body's result
  std::set<int> hiddenSolids = {};
  bool hasSolidHandle = false;    // a host asked for its solid body
  std::vector<int> members = {};  // object numbers of the features in the body, in creation order
  int standsFor = 0;  // of a set that the library made: the body in whose place it became the current one

  bool TakesSolids() const { return kind == BodyKind::kPartBody || kind == BodyKind::kHybridBody; }
  int Result() const { return solids.empty() ? 0 : solids.back(); }
};

class PartBodies {
public:
  // The new body's number.
  int Add(Body body) {
    ++counts_[static_cast<std::size_t>(body.kind)];
    numbersByFeature_.emplace(body.featureId, Count() + 1);
    bodies_.emplace(Count() + 1, std::move(body));
    return Count();
  }
  int Count(BodyKind kind) const { return counts_[static_cast<std::size_t>(kind)]; }
  int Count() const { return static_cast<int>(bodies_.size()); }
  Body* Find(int number) {
    const auto found = bodies_.find(number);
    return found == bodies_.end() ? nullptr : &found->second;
  }
  const Body* Find(int number) const { return const_cast<PartBodies*>(this)->Find(number); }
  int FindByFeature(int featureId) const {
    const auto found = numbersByFeature_.find(featureId);
    return found == numbersByFeature_.end() ? -1 : found->second;
  }
  const std::map<int, Body>& All() const { return bodies_; }

private:
  std::map<int, Body> bodies_;
  std::map<int, int> numbersByFeature_;
  std::array<int, 4> counts_{};
};

}  // namespace norvlumo
