#include "norvlumo/reader/brep/topology/member_walk.h"

#include "norvlumo/reader/core/base/kv_callback.h"

namespace norvlumo {
namespace {

// Closed however the walk ends.
class WalkLevel {
public:
  WalkLevel(CKvCallback* callback, std::int32_t count) : callback_(callback) {
    if (callback_ != nullptr) callback_->PushLevel(count);
  }
  ~WalkLevel() {
    if (callback_ != nullptr) callback_->PopLevel();
  }
  WalkLevel(const WalkLevel&) = delete;
  WalkLevel& operator=(const WalkLevel&) = delete;

private:
  CKvCallback* callback_;
};

// Nothing stands for a member that could not be made.
std::int32_t NextWalkStatus(WalkRule::Status rule, std::int32_t status, std::optional<std::int32_t> member) {
  switch (rule) {
    case WalkRule::Status::kOfLastMember:
      return member.value_or(status);
    case WalkRule::Status::kOfLastFailure:
      return member == 1 ? status : member.value_or(status);
    case WalkRule::Status::kZeroOnFailure:
      return member == 1 ? status : 0;
    case WalkRule::Status::kOne:
      break;
  }
  return 1;
}

}  // namespace

std::int32_t WalkMembers(CKvEntity& owner, const WalkRule& rule, std::int32_t count, const MemberMaker& make,
                         const WalkPrelude& prelude) {
  CKvCallback* callback = rule.level == WalkRule::Level::kNever ? nullptr : owner.Document().GetCallback();
  CKvEntityVisitor* visitor = owner.GetVisitor();
  const auto leaveWith = [&](std::int32_t status) {
    if (visitor != nullptr) visitor->Leave();
    return status;
  };
  std::optional<WalkLevel> level;
  if (rule.level == WalkRule::Level::kBeforeEnter) level.emplace(callback, count);
  std::int32_t status = visitor != nullptr ? visitor->Enter() : 1;
  if (rule.level == WalkRule::Level::kAfterEnter) level.emplace(callback, count);
  if (status != 1) return leaveWith(status);
  if (const auto ending = prelude ? prelude() : std::nullopt) return leaveWith(*ending);

  for (std::int32_t i = 0; i < count; ++i) {
    std::optional<std::int32_t> walked;
    if (const auto member = make(i)) walked = member->Traverse();
    status = NextWalkStatus(rule.status, status, walked);
    if (!walked || callback == nullptr) continue;
    if (rule.countsVisits) callback->CountVisit();
    if (callback->IsStopRequested()) return leaveWith(0);
  }
  return visitor != nullptr ? visitor->Leave() : status;
}

}  // namespace norvlumo
