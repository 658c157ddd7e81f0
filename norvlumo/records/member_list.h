// The value of an attribute that lists objects of its stream:
//
//   count 81   member [type code]   member [type code] ...
//
// Members are object numbers. Their type codes follow them from V5R17 on.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "norvlumo/format/release.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {

class MemberList {
public:
  explicit MemberList(Release release) : hasTypeCodes_(release >= kR17) {}

  // Literals have the type code 81.
  void Add(int object, std::string_view typeCode = "81") {
    ++count_;
    members_ += EncodeInteger(object);
    if (hasTypeCodes_) members_ += typeCode;
  }

  // An empty list is written as no value at all: readers expect nothing behind a count of 0.
  std::string Head() const { return count_ == 0 ? "FE" : EncodeInteger(count_) + "81"; }
  const std::string& Members() const { return members_; }

private:
  bool hasTypeCodes_;
  std::int32_t count_ = 0;
  std::string members_;
};

}  // namespace norvlumo
