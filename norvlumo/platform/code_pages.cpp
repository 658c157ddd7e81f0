#include "norvlumo/platform/code_pages.h"

#include <climits>

#ifdef _WIN32
#include <windows.h>
#else
#include <iconv.h>
#endif

namespace norvlumo::platform {
namespace {

constexpr bool IsKnownPage(int page) {
  return page == 932 || page == 936 || page == 949 || page == 950 || (page >= 1250 && page <= 1258);
}

}  // namespace

#ifdef _WIN32

std::optional<std::u16string> CodePageToUtf16(std::string_view text, int codePage) {
  if (!IsKnownPage(codePage) || text.size() > INT_MAX) return std::nullopt;
  if (text.empty()) return std::u16string();
  const int size = static_cast<int>(text.size());
  const int units = MultiByteToWideChar(codePage, MB_ERR_INVALID_CHARS, text.data(), size, nullptr, 0);
  if (units <= 0) return std::nullopt;
  std::u16string wide(units, u'\0');
  MultiByteToWideChar(codePage, MB_ERR_INVALID_CHARS, text.data(), size,
                      reinterpret_cast<wchar_t*>(wide.data()), units);
  return wide;
}

#else

std::optional<std::u16string> CodePageToUtf16(std::string_view text, int codePage) {
  if (!IsKnownPage(codePage)) return std::nullopt;
  const iconv_t converter = iconv_open("UTF-16LE", ("CP" + std::to_string(codePage)).c_str());
  if (converter == reinterpret_cast<iconv_t>(-1)) return std::nullopt;
  std::u16string wide(text.size(), u'\0');  // no page gives more units than bytes
  char* source = const_cast<char*>(text.data());
  char* target = reinterpret_cast<char*>(wide.data());
  std::size_t sourceLeft = text.size();
  std::size_t targetLeft = wide.size() * sizeof(char16_t);
  const bool converted =
      iconv(converter, &source, &sourceLeft, &target, &targetLeft) != static_cast<std::size_t>(-1);
  iconv_close(converter);
  if (!converted) return std::nullopt;
  wide.resize(wide.size() - targetLeft / sizeof(char16_t));
  return wide;
}

#endif

std::optional<std::string> Utf16ToSystemText(std::u16string_view text) {
  std::string narrow;
#ifdef _WIN32
  if (text.empty()) return narrow;
  const auto* units = reinterpret_cast<const wchar_t*>(text.data());
  const int count = static_cast<int>(text.size());
  const int length = WideCharToMultiByte(CP_ACP, 0, units, count, nullptr, 0, nullptr, nullptr);
  if (length <= 0) return std::nullopt;
  narrow.resize(static_cast<std::size_t>(length));
  WideCharToMultiByte(CP_ACP, 0, units, count, narrow.data(), length, nullptr, nullptr);
#else
  for (const char16_t unit : text) narrow += unit < 0x100 ? static_cast<char>(unit) : '?';
#endif
  return narrow;
}

bool LooksLikeUtf16(std::string_view bytes) {
  if (bytes.starts_with("\xFF\xFE")) return true;
  bytes = bytes.substr(0, 256);
  std::size_t narrowUnits = 0;
  for (std::size_t i = 1; i < bytes.size(); i += 2) narrowUnits += bytes[i - 1] != 0 && bytes[i] == 0;
  return narrowUnits > bytes.size() / 4;
}

}  // namespace norvlumo::platform
