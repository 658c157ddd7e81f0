#include "norvlumo/platform/plain_print.h"

#include <clocale>

#ifdef __APPLE__
#include <xlocale.h>
#endif

namespace norvlumo::platform {

void PrintPlain(std::FILE* file, const char* format, std::va_list arguments) {
#ifdef _WIN32
  static const _locale_t plain = _create_locale(LC_ALL, "C");
  _vfprintf_l(file, format, plain, arguments);
#else
  static const locale_t plain = newlocale(LC_ALL_MASK, "C", nullptr);
  const locale_t ofThread = uselocale(plain);
  std::vfprintf(file, format, arguments);
  uselocale(ofThread);
#endif
}

}  // namespace norvlumo::platform
