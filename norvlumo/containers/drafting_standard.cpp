#include "norvlumo/containers/drafting_standard.h"

#include <initializer_list>
#include <string_view>

#include "norvlumo/format/byte_buffer.h"

namespace norvlumo {
namespace {

constexpr std::string_view kStandardName = "ISO             ";
constexpr std::uint32_t kFixedFonts = 48;

struct StandardItem {
  std::uint16_t type;
  std::size_t words;       // with its head
  const ByteBuffer& data;  // zeros follow
};

std::vector<std::uint8_t> ComposeStandardEntry(std::uint32_t place,
                                               std::initializer_list<StandardItem> items) {
  ByteBuffer entry;
  entry.U16(1).U16(static_cast<std::uint16_t>(items.size())).U32(place);
  for (std::uint16_t itemPlace = 1; const StandardItem& item : items) {
    const std::size_t end = entry.Size() + 8 * item.words;
    entry.U16(itemPlace++).U16(item.type).U32(static_cast<std::uint32_t>(item.words));
    entry.Raw(item.data.Bytes()).ZerosUpTo(end);
  }
  return entry.Take();
}

}  // namespace

std::vector<std::uint8_t> DraftingStandardEntry(std::span<const std::string> fontDescriptors) {
  constexpr std::size_t kNameOffset = 16;
  constexpr std::size_t kOwnFontsOffset = 3896;
  constexpr std::size_t kFontWords = 10;

  ByteBuffer settings, fonts;
  settings.ZerosUpTo(kNameOffset).Text(kStandardName);
  fonts.U32(0).U32(0).U32(1).U32(kFixedFonts + static_cast<std::uint32_t>(fontDescriptors.size()));
  fonts.ZerosUpTo(kOwnFontsOffset);
  for (const std::string& descriptor : fontDescriptors) fonts.Hex(descriptor);
  return ComposeStandardEntry(
      1, {{0x119, 3914, settings}, {0x11A, 2455 + kFontWords * fontDescriptors.size(), fonts}});
}

std::vector<std::uint8_t> DraftingSymbolsEntry(std::size_t fontCount) {
  constexpr std::size_t kFontCountOffset = 2216;

  ByteBuffer first, second;
  first.Text(kStandardName).ZerosUpTo(kFontCountOffset);
  first.U32(fontCount == 0 ? 1 : kFixedFonts + static_cast<std::uint32_t>(fontCount));
  second.Text(kStandardName);
  return ComposeStandardEntry(2, {{0xA8, 299, first}, {0xA9, 783, second}, {0xAA, 105, ByteBuffer()}});
}

}  // namespace norvlumo
