// For a test that compares bytes: every document is made by the same program in the same second.
#pragma once

#include "norvlumo/records/document_identity.h"

namespace norvlumo::testing {

class FixedIdentity {
public:
  static constexpr std::uint32_t kTime = 0x4163D932;

  FixedIdentity() {
    identitySource = {[] { return kTime; }, [] { return 0xF04075B5; }};
  }
  ~FixedIdentity() { identitySource = before_; }
  FixedIdentity(const FixedIdentity&) = delete;
  FixedIdentity& operator=(const FixedIdentity&) = delete;

private:
  const IdentitySource before_ = identitySource;
};

}  // namespace norvlumo::testing
