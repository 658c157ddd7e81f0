#include "norvlumo/reader/core/container/document_survey.h"

#include <algorithm>

#include "norvlumo/reader/core/base/checked_cursor.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/geometry_release.h"

namespace norvlumo {
namespace {

// Feature containers begin with a form and a code byte that grows with the releases.
constexpr std::uint8_t kFirstCode = 134;
constexpr std::uint8_t kFirstTextCode = 165;  // the release is told by a text
constexpr std::uint8_t kLastCode = 167;
constexpr std::int8_t kReleasesByCode[] = {1,  2,  3,  4,  4,  5,  5,  6,  6,  7,  7,   // 134 to 144
                                           9,  10, 11, 12, 13, 14, -1, 15, 15, 16,      // 145 to 154
                                           -1, -1, 17, 18, 18, 19, 20, -1, -1, 21, 22,  // 155 to 165
                                           25, 26};

std::optional<std::uint8_t> ReadCodeByte(std::int32_t stream, const V5ContainerStruct& record) {
  const std::vector<std::uint8_t> head = ReadContainerStreamPrefix(stream, 512, record);
  const auto at = [&](std::int32_t position) -> std::optional<std::uint8_t> {
    if (position < 0 || static_cast<std::size_t>(position) >= head.size()) return std::nullopt;
    return head[static_cast<std::size_t>(position)];
  };
  if (!TextOf(head).starts_with("OSMN")) return at(4);
  const std::int32_t skipped = static_cast<std::int8_t>(at(4).value_or(0));
  const auto mark = at(5 + skipped);
  const bool endsHere = mark == 0x81 || (mark == 0x82 && at(6 + skipped) == 0xFE);
  return at(4 + skipped + (endsHere ? 0 : static_cast<std::int8_t>(at(4 + skipped).value_or(0))));
}

// The release text that follows another text after the code byte, such as "V5R22". Nothing for a container
// that is too short to hold it. Throws a CKvException when it is not there.
std::optional<std::string> ReadReleaseText(std::int32_t stream, ByteOrder order,
                                           const V5ContainerStruct& record) {
  constexpr std::uint32_t kHeadLength = 121;
  const std::vector<std::uint8_t> bytes = ReadContainerStreamPrefix(stream, kHeadLength, record);
  if (bytes.size() < kHeadLength) return std::nullopt;
  CheckedCursor head(bytes, order);
  head.Seek(6);
  const auto readLength = [&]() -> std::uint32_t {
    // Lengths from 255 on stand after a zero.
    const auto count = head.Read<std::uint8_t>();
    return count != 0 ? count - 1u : head.Read<std::uint32_t>();
  };
  head.Skip(readLength());
  // The end of the text may lie after the head.
  constexpr std::uint32_t kWithRelease = 5;
  const std::uint32_t length = readLength();
  return std::string(
      head.TakeText(std::min<std::size_t>(length, std::max<std::size_t>(head.Remaining(), kWithRelease))));
}

Release ReadContainerRelease(std::int32_t stream, ByteOrder order, const V5ContainerStruct& record) {
  const auto code = ReadCodeByte(stream, record);
  if (!code || *code < kFirstCode) return kUndetermined;
  if (*code > kLastCode) return kTooNew;
  const Release release{kReleasesByCode[*code - kFirstCode]};
  if (*code != kFirstTextCode && *code != kLastCode) return release;
  const auto text = ReadReleaseText(stream, order, record);
  if (!text) return release;
  const Release told{text->size() < 4 ? 0 : LeadingNumber(std::string_view(*text).substr(3))};
  if (*code == kFirstTextCode || told <= kLatestRelease) return told;
  return text->starts_with("V5R") ? kTooNew : kUnknownRelease;
}

Release ReadPartRelease(std::int32_t stream, const V5ContainerStruct& record) {
  constexpr std::uint32_t kHeadLength = 108;
  V5ContainerStruct unloaded;  // what the release tells a record is for its load
  const auto release = ReadGeometryRelease(ReadContainerStreamPrefix(stream, kHeadLength, record), unloaded);
  if (!release) return Release{0};
  if (*release == kUnknownRelease || *release >= kR6) return *release;
  constexpr int kFirstReleases[] = {0, 1, 3, 3, 4, 4, 5};  // as feature containers count them
  return Release{kFirstReleases[Number(*release) + 1]};
}

}  // namespace

Survey SurveyContainers(const V5ContainerStruct& record) {
  Survey survey;
  for (std::int32_t stream = 0; stream < GetContainerStreamCount(record); ++stream) {
    const std::string name = GetContainerStreamName(stream, record);
    if (name == "_CATDocumentProperty") {
      const auto bytes = ReadContainerStream(stream, record).value_or(std::vector<std::uint8_t>{});
      survey.order = DocumentPropertyOrder(bytes);
      survey.shape = CheckShape(bytes);
      continue;
    }
    for (const auto& [container, seen] : {std::pair{"CATPrtCont", &Survey::hasPart},
                                          {"CATProdCont", &Survey::hasProduct},
                                          {"CATDrwCont", &Survey::hasDrawing},
                                          {"CATMaterialCont", &Survey::hasMaterials}}) {
      if (name == container && !ReadContainerStreamPrefix(stream, 1, record).empty()) survey.*seen = true;
    }
  }
  return survey;
}

Release ReadRelease(std::int32_t stream, const Survey& survey, const V5ContainerStruct& record) {
  return survey.hasPart ? ReadPartRelease(stream, record)
                        : ReadContainerRelease(stream, survey.order, record);
}

}  // namespace norvlumo
