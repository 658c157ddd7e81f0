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

std::optional<std::string> Utf16ToCodePage(std::u16string_view text, int codePage) {
  if (!IsKnownPage(codePage) || text.size() > INT_MAX) return std::nullopt;
  if (text.empty()) return std::string();
  const auto* units = reinterpret_cast<const wchar_t*>(text.data());
  const int count = static_cast<int>(text.size());
  const auto convert = [&](char* target, int capacity, BOOL* isLacking) {
    return WideCharToMultiByte(codePage, WC_NO_BEST_FIT_CHARS, units, count, target, capacity, nullptr,
                               isLacking);
  };
  BOOL isLacking = FALSE;
  const int size = convert(nullptr, 0, &isLacking);
  if (size <= 0 || isLacking) return std::nullopt;
  std::string narrow(size, '\0');
  convert(narrow.data(), size, nullptr);
  return narrow;
}

#else

namespace {

// Nothing where the system lacks one of the encodings, and the text a character. The target must have room.
template <typename Target, typename Source>
std::optional<Target> Convert(Source text, const std::string& from, const std::string& to, std::size_t room) {
  const iconv_t converter = iconv_open(to.c_str(), from.c_str());
  if (converter == reinterpret_cast<iconv_t>(-1)) return std::nullopt;
  constexpr std::size_t kUnit = sizeof(typename Target::value_type);
  Target converted(room, typename Target::value_type{});
  char* source = reinterpret_cast<char*>(const_cast<typename Source::value_type*>(text.data()));
  char* target = reinterpret_cast<char*>(converted.data());
  std::size_t sourceLeft = text.size() * sizeof(typename Source::value_type);
  std::size_t targetLeft = room * kUnit;
  // Some systems replace what an encoding lacks, and count it. The pages 1255 and 1258 hold the last letter
  // back, as a mark may follow it.
  const bool isWhole = iconv(converter, &source, &sourceLeft, &target, &targetLeft) == 0 &&
                       iconv(converter, nullptr, nullptr, &target, &targetLeft) == 0;
  iconv_close(converter);
  if (!isWhole) return std::nullopt;
  converted.resize(room - targetLeft / kUnit);
  return converted;
}

}  // namespace

std::optional<std::u16string> CodePageToUtf16(std::string_view text, int codePage) {
  if (!IsKnownPage(codePage)) return std::nullopt;
  // No page gives more units than bytes.
  return Convert<std::u16string>(text, "CP" + std::to_string(codePage), "UTF-16LE", text.size());
}

std::optional<std::string> Utf16ToCodePage(std::u16string_view text, int codePage) {
  if (!IsKnownPage(codePage)) return std::nullopt;
  constexpr std::size_t kMostBytes = 3;  // of a character in any page: a Hebrew letter with two marks
  return Convert<std::string>(text, "UTF-16LE", "CP" + std::to_string(codePage), kMostBytes * text.size());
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
