// Blocks of settings of the drafting standard, filled from their tables.
#pragma once

#include <cstddef>
#include <span>
#include <string_view>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/format/drafting_settings.h"

namespace norvlumo::drafting_settings {

// The block begins at that place and holds zeros.
void WriteSettings(ByteBuffer& buffer, std::size_t block, std::span<const Setting> settings,
                   Standard standard = kIso);

// A text with blanks after it.
ByteBuffer& AppendPadded(ByteBuffer& buffer, std::string_view text, std::size_t size);

}  // namespace norvlumo::drafting_settings
