// Hosts may trap these errors, and then the first one ends their program: none comes up while this lives.
#pragma once

#include <gtest/gtest.h>

#include <cfenv>

namespace norvlumo::testing {

class NoFloatErrors {
public:
  NoFloatErrors() { std::feclearexcept(FE_ALL_EXCEPT); }
  ~NoFloatErrors() {
    EXPECT_FALSE(std::fetestexcept(FE_DIVBYZERO)) << "a division by 0";
    EXPECT_FALSE(std::fetestexcept(FE_INVALID)) << "an invalid number";
    EXPECT_FALSE(std::fetestexcept(FE_OVERFLOW)) << "an overflow";
  }
  NoFloatErrors(const NoFloatErrors&) = delete;
  NoFloatErrors& operator=(const NoFloatErrors&) = delete;
};

}  // namespace norvlumo::testing
