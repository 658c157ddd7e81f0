// The fonts of the drafting standard. Older drafting elements name a font by its place in this list, from 1
// on; those that a document uses itself stand after the fixed ones.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/session/drafting_content.h"

namespace norvlumo {

struct FontFile {
  std::string_view name;
  int number;
};
struct FontStyle;

struct FixedFont {
  std::string name;
  std::string code;  // 4 letters
  const FontFile* file;
  const FontStyle* style;
  double height;

  // The symbols of ANSI and ISO are no fonts to choose.
  bool IsForSymbols() const { return name.front() == '*'; }
};

std::span<const FixedFont> FixedFonts();

// The descriptors of all, 80 bytes each.
void AppendFonts(ByteBuffer& buffer, std::span<const DraftingFont> ownFonts);

}  // namespace norvlumo
