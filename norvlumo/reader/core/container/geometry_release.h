// The head of a geometry stream, which names the release that wrote it.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "norvlumo/reader/core/container/container_record.h"

// Also kept in the record, with the stream's byte order; nothing for a stream that is cut.
std::optional<norvlumo::Release> ReadGeometryRelease(std::span<const std::uint8_t> bytes,
                                                     V5ContainerStruct& record);
// That of the latest release tag that the text holds, -1 to 7 for those before V5R8; kUnknownRelease when it
// holds none.
norvlumo::Release FindReleaseTag(std::string_view text);
