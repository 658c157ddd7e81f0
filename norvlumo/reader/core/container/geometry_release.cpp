#include "norvlumo/reader/core/container/geometry_release.h"

#include <algorithm>
#include <iterator>

#include "norvlumo/format/release_tags.h"
#include "norvlumo/reader/core/base/checked_cursor.h"

using norvlumo::ByteOrder;
using namespace norvlumo::releases;

std::optional<Release> ReadGeometryRelease(std::span<const std::uint8_t> bytes, V5ContainerStruct& record) {
  try {
    norvlumo::CheckedCursor stream(bytes);
    const ByteOrder order = stream.Read<std::uint8_t>() == 0 ? ByteOrder::kBig : ByteOrder::kLittle;
    stream.SetOrder(order);
    stream.Skip(4);
    const Release release = FindReleaseTag(stream.TakeText(stream.Read<std::uint32_t>()));
    record.order = order;
    record.geometryOrder = order == ByteOrder::kBig ? 0 : 1;
    record.release = release;
    return release;
  } catch (const CKvException&) {
    return std::nullopt;
  }
}

Release FindReleaseTag(std::string_view text) {
  const auto last = std::rend(norvlumo::kReleaseTags);
  const auto tag = std::find_if(std::rbegin(norvlumo::kReleaseTags), last, [&](std::string_view candidate) {
    return text.find(candidate) != std::string_view::npos;
  });
  if (tag == last) return norvlumo::kUnknownRelease;
  // There is a tag for each release, the latest with the last.
  return Release{Number(norvlumo::kLastWritten) -
                 static_cast<int>(tag - std::rbegin(norvlumo::kReleaseTags))};
}
