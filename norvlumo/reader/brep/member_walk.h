// The walk of an entity with members, and the lists of them. Classes differ in their rule.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/members.h"

namespace norvlumo {

struct WalkRule {
  // When the walk opens a level of the document's callback. Only the second and the third can be stopped.
  enum class Level { kNever, kBeforeEnter, kAfterEnter, kIfEntered };
  // The answer of a walk without a visitor. With one it is that of Leave.
  enum class Status { kOne, kOfLastMember, kOfLastFailure, kZeroOnFailure };

  Level level = Level::kNever;
  bool countsVisits = false;
  Status status = Status::kOne;
};

using MemberMaker = std::function<std::unique_ptr<CKvEntity>(std::int32_t position)>;
// Between Enter and the members. An answer ends the walk: the visitor is left, and that answer given.
using WalkPrelude = std::function<std::optional<std::int32_t>()>;

// Ends with 0 when it is asked to stop, and when it has met more members than a sound document can list.
std::int32_t WalkMembers(CKvEntity& owner, const WalkRule& rule, std::int32_t count, const MemberMaker& make,
                         const WalkPrelude& prelude = nullptr);

template <typename Owner, typename Member>
Members<Member> MakeAllMembers(const Owner& owner, std::int32_t count,
                               std::unique_ptr<Member> (Owner::*make)(std::int32_t) const) {
  Members<Member> members;
  members.reserve(static_cast<std::size_t>(count));
  for (std::int32_t i = 0; i < count; ++i) members.push_back((owner.*make)(i));
  return members;
}

// The test gives, for a child of the owner's record that makes no member, the type to report.
template <typename Test>
std::vector<UnsupportedMember> ListUnsupportedMembers(const CKvEntity& owner, Test test) {
  std::vector<UnsupportedMember> listed;
  std::int32_t position = 0;
  for (const std::int32_t child : GetEntityChildren(owner.GetId(), owner.Table())) {
    if (const std::optional<std::int32_t> type = test(child)) listed.push_back({position, *type});
    ++position;
  }
  return listed;
}

// The member over a child of the owner's record; null without that child.
template <typename Member>
std::unique_ptr<Member> NewMemberOfChild(const CKvEntity& owner, std::int32_t position) {
  const std::int32_t child = GetEntityChildId(owner.GetId(), position, owner.Table());
  return child == kNotFound ? nullptr : std::make_unique<Member>(child, &owner);
}

}  // namespace norvlumo
