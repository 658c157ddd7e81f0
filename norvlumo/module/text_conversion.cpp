// What the module offers for texts, and for the memory that the library hands to hosts.
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/format/utf8.h"
#include "norvlumo/platform/host_memory.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/document.h"

using norvlumo::Guarded;
namespace platform = norvlumo::platform;

// The output is set to null first, so a refused text leaves no stale pointer with the host. The
// result is the length in bytes without a closing zero: the single character U+00E9 gives 2.
int CCatiaV5File::ConvertUnicodeToUTF8String(const unsigned short* text, unsigned char*& utf8) {
  utf8 = nullptr;
  return Guarded(codes::kNotConvertible, [&] {
    if (text == nullptr) return codes::kNotConvertible;
    std::u16string units;
    for (; *text != 0; ++text) units += static_cast<char16_t>(*text);
    const auto converted = norvlumo::Utf16ToStrictUtf8(units);
    if (!converted) return codes::kNotConvertible;
    utf8 = reinterpret_cast<unsigned char*>(platform::CopyTextToHost(*converted));
    return static_cast<int>(converted->size());
  });
}

int CCatiaV5File::KvWMemoryFree(void** memory) {
  // The exchange leaves null in the host's variable, so it does not keep the address of released
  // memory.
  if (memory != nullptr) platform::ReleaseHostMemory(std::exchange(*memory, nullptr));
  return 0;
}

// What counts is whether there is a number of characters, not which, so a count of 0 is still
// valid. Null is refused.
int CCatiaV5File::ValidateUTF8String(const unsigned char* text) {
  const bool valid =
      text != nullptr && norvlumo::CountUtf8Characters(reinterpret_cast<const char*>(text)).has_value();
  return valid ? 0 : codes::kNotUtf8;
}
