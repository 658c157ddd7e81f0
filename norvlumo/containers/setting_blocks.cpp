/*
 * Fills blocks of drafting settings from tables. WriteSettings works out the place of each value
 * and picks the number and text of the standard, and WriteValue converts them to the setting's
 * type. Values are patched over bytes that are already in the buffer, so the whole block must have
 * been appended before. AppendPadded, in contrast, makes the buffer longer.
 */
#include "norvlumo/containers/setting_blocks.h"

#include "norvlumo/session/vectors.h"

namespace norvlumo::drafting_settings {
namespace {

constexpr std::size_t kTextLength = 8;

// The step from one value to the next within a group. It must agree with the width that WriteValue
// gives the type; the default covers long reals, long angles, texts and symbols.
constexpr std::size_t SizeOf(Type type) {
  switch (type) {
    case kByte:
    case kDigits:
      return 1;
    case kShort:
      return 2;
    case kInteger:
    case kReal:
    case kAngle:
      return 4;
    default:
      return 8;
  }
}

void WriteText(ByteBuffer& buffer, std::size_t place, std::string_view text) {
  // Fills exactly 8 bytes: a shorter text gets blanks after it, a longer one is cut.
  for (std::size_t i = 0; i < kTextLength; ++i) buffer.Patch(place + i, i < text.size() ? text[i] : ' ');
}

void WriteSymbols(ByteBuffer& buffer, std::size_t place, std::string_view symbols) {
  // Symbols are stored from the last byte backwards, with unused places in front: "AB" becomes six
  // times 40, then B, then A.
  constexpr char kBlankSymbol = 0x40;
  for (std::size_t i = 0; i < kTextLength; ++i)
    buffer.Patch(place + kTextLength - 1 - i, i < symbols.size() ? symbols[i] : kBlankSymbol);
}

// Digits, texts and symbols are taken from the text, all other types from the number. The casts to
// whole numbers drop the fraction, so 2.7 becomes 2.
void WriteValue(ByteBuffer& buffer, std::size_t place, Type type, double number, std::string_view text) {
  switch (type) {
    case kByte:
      return buffer.Patch(place, static_cast<std::uint8_t>(number));
    case kDigits:
      // Each digit is stored as its value, not as a character: "305" gives the bytes 3, 0, 5.
      for (const char digit : text) buffer.Patch(place++, static_cast<std::uint8_t>(digit - '0'));
      return;
    case kShort:
      return buffer.Patch(place, static_cast<std::int16_t>(number));
    case kInteger:
      return buffer.Patch(place, static_cast<std::int32_t>(number));
    case kReal:
      return buffer.Patch(place, static_cast<float>(number));
    case kAngle:
      return buffer.Patch(place, static_cast<float>(ToRadians(number)));
    case kLongReal:
      return buffer.Patch(place, number);
    case kLongAngle:
      return buffer.Patch(place, ToRadians(number));
    case kText:
      return WriteText(buffer, place, text);
    case kSymbols:
      return WriteSymbols(buffer, place, text);
  }
}

}  // namespace

void WriteSettings(ByteBuffer& buffer, std::size_t block, std::span<const Setting> settings,
                   Standard standard) {
  for (const auto& [places, type, values, name] : settings) {
    for (int group = 0; group < places.groups; ++group) {
      // The distance runs from the start of one group to the start of the next. Two groups of
      // three shorts with first 10 and distance 40 fill 10, 12, 14 and 50, 52, 54, counted from
      // the block.
      std::size_t place = block + static_cast<std::size_t>(places.first + group * places.distance);
      for (int i = 0; i < places.count; ++i, place += SizeOf(type))
        WriteValue(buffer, place, type, values.numbers[standard], values.texts[standard]);
    }
  }
}

ByteBuffer& AppendPadded(ByteBuffer& buffer, std::string_view text, std::size_t size) {
  buffer.Text(text);
  // A text longer than the size is appended whole, not cut.
  for (std::size_t i = text.size(); i < size; ++i) buffer.U8(' ');
  return buffer;
}

}  // namespace norvlumo::drafting_settings
