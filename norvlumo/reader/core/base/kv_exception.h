// The reader's exception. It is thrown by value and caught by the operation that started the work; none
// leaves the reader.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "norvlumo/api/export.h"
#include "norvlumo/platform/windows_macros.h"

class NORVLUMO_API CKvException {
public:
  explicit CKvException(std::string_view message) { SetMessage(message); }

  std::int32_t GetCode() const { return code_; }
  const std::string& GetMessage() const { return message_; }

  void Reset();
  void SetCode(std::int32_t code) { code_ = code; }
  // Keeps at most 99 characters.
  void SetMessage(std::string_view message);

private:
  std::int32_t code_ = 0;
  std::string message_;
};
