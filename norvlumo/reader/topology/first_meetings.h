// The lists of a damaged document may have gaps, and may name the same members again and again at every
// level. A search that goes through this meets each member once, and so takes no longer than the lists are.
#pragma once

#include <cstdint>
#include <unordered_set>

#include "norvlumo/reader/brep/kv_entity.h"
#include "norvlumo/reader/brep/members.h"

namespace norvlumo {

class FirstMeetings {
public:
  bool IsNew(const CKvEntity* member) { return member != nullptr && met_.insert(member->GetId()).second; }

  template <typename Member>
  Members<Member> Among(Members<Member> members) {
    std::erase_if(members, [&](const auto& member) { return !IsNew(member.get()); });
    return members;
  }

private:
  std::unordered_set<std::int32_t> met_;
};

}  // namespace norvlumo
