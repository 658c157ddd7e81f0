// The head of a geometry stream, which names the release that wrote it.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "norvlumo/reader/core/container/container_record.h"

// The release number, also kept in the record with the stream's byte order; nothing for a stream that is cut.
std::optional<std::int32_t> ReadGeometryReleaseNumber(std::span<const std::uint8_t> bytes,
                                                      V5ContainerStruct& record);
// Position, from 1, of the latest release tag that the text holds; 0 when it holds none.
std::int32_t FindReleaseTag(std::string_view text);
