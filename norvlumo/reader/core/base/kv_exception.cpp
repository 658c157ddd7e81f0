#include "norvlumo/reader/core/base/kv_exception.h"

#include <utility>

CKvException::CKvException(std::string_view message) : CKvException(message, {}) {}

CKvException::CKvException(std::string_view message, ReadingPlace place) : place_(std::move(place)) {
  SetMessage(message);
}

void CKvException::Reset() {
  code_ = 0;
  message_ = "No_Error";
}

void CKvException::SetMessage(std::string_view message) {
  constexpr std::size_t kLongest = 99;
  message_ = message.substr(0, kLongest);
}

void CKvException::AddPlace(ReadingPlace place) {
  if (!place.container.empty()) {
    place_.container = place.container + (place_.container.empty() ? "" : "/") + place_.container;
  }
  if (place_.record.empty() && !place_.byte) {
    place_.record = std::move(place.record);
    place_.byte = place.byte;
  }
  if (place_.release == norvlumo::Release{}) place_.release = place.release;
}

std::string CKvException::Describe() const {
  std::string text = message_;
  if (!place_.record.empty()) text += " in the record of " + place_.record;
  if (place_.byte)
    text += (place_.record.empty() ? " at byte " : " from byte ") + std::to_string(*place_.byte);
  if (!place_.record.empty() && place_.byte) text += " on";
  if (place_.release > norvlumo::Release{}) {
    text += " (V5R" + std::to_string(Number(place_.release)) + ")";
  }
  return text;
}
