// The text form of a 16-byte identifier, by which the directory names a container's streams.
#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace norvlumo {

// Its four words in lower-case hexadecimal, without leading zeros: "f04075b5_52c_4163d934_28c".
std::string IdentifierText(std::span<const std::uint8_t, 16> identifier);

}  // namespace norvlumo
