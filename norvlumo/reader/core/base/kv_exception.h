// The reader's exception. It is thrown by value and caught by the operation that started the work; none
// leaves the reader.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "norvlumo/api/export.h"
#include "norvlumo/format/release.h"
#include "norvlumo/platform/windows_macros.h"

// Where a reading stopped, as far as it is known.
struct ReadingPlace {
  std::string container = {};              // "CATPrtCont"; one inside another is "CATCGRCont/SceneGraph"
  std::string record = {};                 // "object 4", "tag 48 (type 202)"
  std::optional<std::uint64_t> byte = {};  // where that record begins in the container's stream
  norvlumo::Release release{};
};

class NORVLUMO_API CKvException {
public:
  // Not inline, so that a check which never fails stays a small one.
  explicit CKvException(std::string_view message);
  CKvException(std::string_view message, ReadingPlace place);

  std::int32_t GetCode() const { return code_; }
  const std::string& GetMessage() const { return message_; }

  void Reset();
  void SetCode(std::int32_t code) { code_ = code; }
  // Keeps at most 99 characters.
  void SetMessage(std::string_view message);

  const ReadingPlace& GetPlace() const { return place_; }
  // For the levels that an exception passes on its way up. Each adds what it knows; the record, its byte and
  // the release are those of the lowest level that tells them.
  //
  //   } catch (CKvException& failure) {
  //     failure.AddPlace({.container = name});
  //     throw;
  //   }
  void AddPlace(ReadingPlace place);
  // "Record too short in the record of tag 48 (type 202) from byte 1437 on (V5R24)"
  std::string Describe() const;

private:
  std::int32_t code_ = 0;
  std::string message_;
  ReadingPlace place_;
};
