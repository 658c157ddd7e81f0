/*
 * Composes blocks of zeros with settings written into them, and wraps them as numbered items of an
 * entry. The standards and the format lists do not depend on the document, so they are built at
 * first use and kept; DraftingStandardEntry() copies the standards and adapts the copy to the
 * release. DimensionDefaultsEntry() builds its blocks anew at each call, and from kR14 on leaves
 * out the item with the links.
 */
#include "norvlumo/containers/drafting_standard.h"

#include <initializer_list>
#include <string_view>

#include "norvlumo/containers/dimension_settings.h"
#include "norvlumo/containers/drafting_fonts.h"
#include "norvlumo/containers/drafting_formats.h"
#include "norvlumo/containers/setting_blocks.h"
#include "norvlumo/format/drafting_settings.h"
#include "norvlumo/format/lasting.h"

namespace norvlumo {
namespace {

using drafting_settings::Standard;

// Indexed by Standard, so the rows must stand in the order of its values.
constexpr struct {
  std::string_view name, parent;
} kStandards[] = {{"ISO", "ISO"}, {"ANSI", "ANSI"}, {"DIN", "DIN"},
                  {"JIS", "JIS"}, {"ASME", "ANSI"}, {"ISO", "ISO"}};

// The start is kept because the buffer may already hold other blocks. Zeros fill the block to its
// full length before WriteSettings() enters the values.
void AppendStandard(ByteBuffer& buffer, Standard standard) {
  const std::size_t block = buffer.Size();
  drafting_settings::AppendPadded(buffer, kStandards[standard].name, 16);
  drafting_settings::AppendPadded(buffer, kStandards[standard].parent, 16);
  buffer.ZerosUpTo(block + drafting_settings::kStandardLength);
  drafting_settings::WriteSettings(buffer, block, drafting_settings::kStandardSettings, standard);
}

// These are the same in all documents, so they are composed once.
const ByteBuffer& AllStandards() {
  using namespace drafting_settings;
  static const Lasting kComposed = [] {
    ByteBuffer buffer;
    buffer.F64(1).U16(kOwn).U16(1).U32(0);
    for (const Standard standard : {kIso, kAnsi, kDin, kJis, kAsme}) AppendStandard(buffer, standard);
    AppendPadded(buffer, "CHURCH", 8);  // which ends the list in every document
    return buffer;
  }();
  return *kComposed;
}
const ByteBuffer& AllFormats() {
  static const Lasting kComposed = [] {
    ByteBuffer buffer;
    AppendDraftingFormats(buffer);
    return buffer;
  }();
  return *kComposed;
}

struct StandardItem {
  std::uint16_t type;
  const ByteBuffer& data;
};

std::vector<std::uint8_t> ComposeStandardEntry(std::uint32_t place,
                                               std::initializer_list<StandardItem> items) {
  ByteBuffer entry;
  entry.U16(1).U16(static_cast<std::uint16_t>(items.size())).U32(place);
  // The length counts the item's own 8 bytes of head as one word: 16 bytes of data give 16 / 8 + 1
  // = 3. Data must be a multiple of 8 bytes long, since the division drops the rest.
  for (std::uint16_t itemPlace = 1; const auto& [type, data] : items)
    entry.U16(itemPlace++).U16(type).U32(static_cast<std::uint32_t>(data.Size() / 8 + 1)).Raw(data.Bytes());
  return entry.Take();
}

}  // namespace

std::vector<std::uint8_t> DraftingStandardEntry(Release release, std::span<const DraftingFont> fonts) {
  constexpr std::size_t kLaterMark = 24217;  // of JIS, from V5R15 on
  // A copy, because the patch for older releases must not reach the shared buffer, which later
  // calls use again.
  ByteBuffer standards = AllStandards();
  if (release < kR15) standards.Patch(kLaterMark, std::uint8_t{0});

  ByteBuffer lists;
  // The counts must match what is appended below: 48 fixed fonts and two own ones give 50. This
  // head takes 13 * 4 + 4 = 56 bytes, so the fonts begin at a multiple of 8.
  lists.U32(0).U32(0).U32(1).U32(static_cast<std::uint32_t>(FixedFonts().size() + fonts.size())).U32(0);
  lists.U32(kDraftingFormatCounts.numbers).U32(0).U32(kDraftingFormatCounts.frames).U32(0);
  lists.U32(kDraftingFormatCounts.tolerances).U32(0).U32(0).U32(0);
  drafting_settings::AppendPadded(lists.U8(1), "", 3);
  AppendFonts(lists, fonts);
  lists.Raw(AllFormats().Bytes());
  return ComposeStandardEntry(1, {{0x119, standards}, {0x11A, lists}});
}

std::vector<std::uint8_t> DimensionDefaultsEntry(Release release) {
  using namespace drafting_settings;
  constexpr std::size_t kLaterChoice = 4080;  // 2 from V5R12 on
  ByteBuffer dimensions, standard, links;
  dimensions.Zeros(kDimensionSettingsLength);
  WriteSettings(dimensions, 0, kDimensionSettings);
  AppendStandard(standard, kOwn);
  if (release < kR12) standard.Patch(kLaterChoice, std::uint8_t{1});
  if (release >= kR14) return ComposeStandardEntry(2, {{0xA8, dimensions}, {0xA9, standard}});

  for (const std::uint16_t link : kDimensionLinks) links.U16(link);
  links.ZerosUpTo(kDimensionLinksLength);
  return ComposeStandardEntry(2, {{0xA8, dimensions}, {0xA9, standard}, {0xAA, links}});
}

}  // namespace norvlumo
