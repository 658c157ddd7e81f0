#include "norvlumo/reader/core/base/kv_exception.h"

void CKvException::Reset() {
  code_ = 0;
  message_ = "No_Error";
}

void CKvException::SetMessage(std::string_view message) {
  constexpr std::size_t kLongest = 99;
  message_ = message.substr(0, kLongest);
}
