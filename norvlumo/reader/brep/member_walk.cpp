#include "norvlumo/reader/brep/member_walk.h"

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

// A record is walked as often as it is listed, so a few hundred bytes of lists that repeat each other would
// make a walk without end. The walk of an entity and those of its members therefore share an allowance.
class WalkAllowance {
public:
  explicit WalkAllowance(const CKvEntity& walked)
      : walked_(&walked),
        outer_(std::exchange(innermost_, this)),
        own_(kLeastMembers + kMembersOfLink * std::ssize(walked.Table().children)),
        left_(outer_ != nullptr && outer_->walked_ == walked.GetParent() ? outer_->left_ : own_) {}
  ~WalkAllowance() { innermost_ = outer_; }
  WalkAllowance(const WalkAllowance&) = delete;
  WalkAllowance& operator=(const WalkAllowance&) = delete;

  bool TakeMember() { return --left_ >= 0; }
  bool IsExceeded() const { return left_ < 0; }

private:
  // Without shared records a walk follows each link of the table once at most.
  static constexpr std::int64_t kMembersOfLink = 16;
  static constexpr std::int64_t kLeastMembers = 1024;
  static thread_local WalkAllowance* innermost_;

  const CKvEntity* walked_;
  WalkAllowance* outer_;
  std::int64_t own_;
  std::int64_t& left_;
};
thread_local WalkAllowance* WalkAllowance::innermost_ = nullptr;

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
  if (rule.level == WalkRule::Level::kIfEntered) level.emplace(callback, count);
  if (const auto ending = prelude ? prelude() : std::nullopt) return leaveWith(*ending);

  WalkAllowance allowance(owner);
  for (std::int32_t i = 0; i < count; ++i) {
    if (!allowance.TakeMember()) return leaveWith(0);
    std::optional<std::int32_t> walked;
    if (const auto member = make(i)) walked = member->Traverse();
    status = NextWalkStatus(rule.status, status, walked);
    if (!walked || callback == nullptr) continue;
    if (rule.countsVisits) callback->CountVisit();
    if (rule.level != WalkRule::Level::kIfEntered && callback->IsStopRequested()) return leaveWith(0);
  }
  if (allowance.IsExceeded()) return leaveWith(0);
  return visitor != nullptr ? visitor->Leave() : status;
}

}  // namespace norvlumo
