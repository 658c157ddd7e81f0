#include "norvlumo/reader/core/geometry_container.h"

#include <algorithm>
#include <iterator>

#include "norvlumo/format/release_tags.h"
#include "norvlumo/reader/core/checked_cursor.h"

using norvlumo::ByteOrder;
using norvlumo::CheckedCursor;

std::int32_t FindReleaseTag(std::string_view text) {
  // "V5R18" holds "V5R1" too, so the latest release is asked first.
  const auto last = std::rend(norvlumo::kReleaseTags);
  const auto tag = std::find_if(std::rbegin(norvlumo::kReleaseTags), last, [&](std::string_view candidate) {
    return text.find(candidate) != std::string_view::npos;
  });
  return static_cast<std::int32_t>(last - tag);
}

std::optional<std::int32_t> ReadGeometryReleaseNumber(std::span<const std::uint8_t> bytes,
                                                      V5ContainerStruct& record) {
  try {
    CheckedCursor stream(bytes);
    const ByteOrder order = stream.Read<std::uint8_t>() == 0 ? ByteOrder::kBig : ByteOrder::kLittle;
    stream.SetOrder(order);
    stream.Skip(4);
    const std::int32_t release = FindReleaseTag(stream.TakeText(stream.Read<std::uint32_t>()));
    record.order = order;
    record.geometryOrder = order == ByteOrder::kBig ? 0 : 1;
    record.release = release;
    return release;
  } catch (const CKvException&) {
    return std::nullopt;
  }
}
