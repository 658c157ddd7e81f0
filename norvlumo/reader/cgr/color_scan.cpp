#include "norvlumo/reader/cgr/color_scan.h"

#include <algorithm>
#include <cstdio>

#include "norvlumo/platform/files.h"

namespace norvlumo {
namespace {

constexpr std::uint8_t kPointByte = 5;
constexpr std::uint8_t kEdgeByte = 20;
constexpr std::array<std::uint8_t, 3> kLongRecordMarker{4, 0x34, 0};  // only in big-endian data

std::optional<std::size_t> NextMarker(const std::vector<std::size_t>& markers, std::size_t from) {
  const auto marker = std::ranges::lower_bound(markers, from);
  return marker == markers.end() ? std::nullopt : std::optional(*marker);
}

}  // namespace

CgrColorScan::CgrColorScan(std::span<const std::uint8_t> data, ByteOrder order)
    : data_(data), order_(order), isBig_(order == ByteOrder::kBig) {
  if (data.size() < 12) return;
  const bool isContainer = data[0] == 'V' && data[1] == '5';
  const Position directory = LoadNumber<std::uint32_t>(&data[8], ByteOrder::kBig);
  start_ = !isContainer ? 0 : isBig_ ? 64 : 73;
  end_ = (isContainer ? std::clamp<Position>(directory, 4, data.size()) : data.size()) - 4;
  lastMarker_ = end_;
  for (Position position = start_; position < end_; ++position) {
    const bool isColor = IsColorMarker(position);
    if (!isColor && !IsRecordMarker(position)) continue;
    (isColor ? colorMarkers_ : recordMarkers_).push_back(position);
    if (isContainer) continue;
    if (firstMarker_ == 0) firstMarker_ = position;
    lastMarker_ = position;
  }
}

bool CgrColorScan::Has(Position position, const std::array<std::uint8_t, 3>& bytes) const {
  return At(position) == bytes[0] && At(position + 1) == bytes[1] && At(position + 2) == bytes[2];
}

bool CgrColorScan::IsColorMarker(Position position) const {
  if (isBig_) return Has(position, {255, 4, 4});
  // 0x20, 0x30, 0xA0 or 0xB0 before it.
  return Has(position, {4, 4, 255}) && (position == 0 || (At(position - 1) & 0x6F) == 0x20);
}

bool CgrColorScan::IsRecordMarker(Position position) const {
  return isBig_ ? Has(position, kLongRecordMarker) || Has(position, {255, 255, 4})
                : Has(position, {4, 255, 255});
}

// Green and blue follow in big-endian data, and stand before it in little-endian data.
CgrColorScan::Color CgrColorScan::ReadColor(Position red) const {
  const auto part = [&](Position place) -> std::uint32_t { return At(isBig_ ? red + place : red - place); };
  return {part(0), part(1), part(2), 255 - part(3)};
}

// A tag after 'P' or 'Q', where the next colour marker is of a kind that the face is listed as.
std::optional<CgrColorScan::Hit> CgrColorScan::FindFaceHit(Position position, const Face& face) const {
  if (!FollowsFaceLetter(position)) return std::nullopt;
  const auto marker = NextMarker(colorMarkers_, position);
  if (!marker || KindByte(*marker) == kPointByte || KindByte(*marker) == kEdgeByte) return std::nullopt;
  const FaceKind kind = (KindByte(*marker) & 0x7F) == 0x20 ? kSurface : kSolid;
  return face.isListed[kind] ? std::optional(Hit{position, kind}) : std::nullopt;
}

// The first colour of a tag stays.
bool CgrColorScan::RecordFaceColor(const Hit& hit) {
  const Position marker = *NextMarker(colorMarkers_, hit.tag);
  return faceColors_[hit.kind].try_emplace(TagAt(hit.tag), ReadColor(marker + (isBig_ ? 4 : 6))).second;
}

void CgrColorScan::ExtractFaceColors(const CgrOwner::FaceTags& tags) {
  std::unordered_map<std::uint32_t, Face> faces;
  for (const std::uint32_t tag : tags.ofSolids) faces[tag].isListed[kSolid] = true;
  for (const std::uint32_t tag : tags.ofSurfaces) faces[tag].isListed[kSurface] = true;
  if (faces.empty()) return;

  for (Position position = firstMarker_; firstMarker_ != 0 && position < lastMarker_; ++position) {
    if (!FollowsFaceLetter(position)) continue;
    const auto face = faces.find(TagAt(position));
    if (face == faces.end() || face->second.firstAfterMarker) continue;
    face->second.firstAfterMarker = FindFaceHit(position, face->second);
  }
  for (Position position = start_; position < lastMarker_; ++position) {
    if (position >= firstMarker_ && !FollowsFaceLetter(position)) continue;
    const auto found = faces.find(TagAt(position));
    if (found == faces.end()) continue;
    const auto& [tag, face] = *found;
    // A tag of both kinds waits for the colour of its solid first.
    const bool awaitsSolid =
        face.isListed[kSolid] && !(face.isListed[kSurface] && faceColors_[kSolid].contains(tag));
    const bool isTakenAhead =
        position < firstMarker_ && face.firstAfterMarker && RecordFaceColor(*face.firstAfterMarker);
    const auto hit = FindFaceHit(position, face);
    if (hit && (!isTakenAhead || (hit->kind == kSolid) == awaitsSolid)) RecordFaceColor(*hit);
  }
}

std::optional<CgrColorScan::Color> CgrColorScan::FindTagColor(std::uint32_t tag, FaceKind kind) const {
  const auto color = faceColors_[kind].find(tag);
  return color == faceColors_[kind].end() ? std::nullopt : std::optional(color->second);
}

bool CgrColorScan::IsRecord(Position position, RecordKind kind) const {
  const bool fits = kind == kPoint
                        ? Has(position + 4, {255, 255, 2})
                        : At(position - 1) == 'R' || (At(position - 1) == 1 && At(position - 2) == 'S');
  const auto marker = fits ? NextMarker(recordMarkers_, position) : std::nullopt;
  if (!marker) return false;
  if (kind == kPoint) return KindByte(*marker) == kPointByte;
  return KindByte(*marker) == kEdgeByte ||
         (isBig_ && Has(*marker, kLongRecordMarker) && At(*marker - 1) == 255);
}

// A tag's last record counts, unless it stands before the first marker too: then the first after that.
void CgrColorScan::IndexRecords() {
  for (const RecordKind kind : {kEdge, kPoint}) {
    auto& records = records_[kind];
    for (Position position = start_; position < end_; ++position) {
      if (!IsRecord(position, kind)) continue;
      Record& record = records[TagAt(position)];
      record.last = position;
      if (position >= firstMarker_ && !record.firstAfterMarker) record.firstAfterMarker = position;
    }
    for (Position position = start_; position < firstMarker_; ++position) {
      const auto record = records.find(TagAt(position));
      if (record != records.end())
        record->second.last = record->second.firstAfterMarker.value_or(record->second.last);
    }
  }
  areRecordsIndexed_ = true;
}

std::optional<CgrColorScan::Color> CgrColorScan::FindRecordColor(std::uint32_t tag, RecordKind kind) {
  const std::lock_guard lock(lock_);
  if (!areRecordsIndexed_) IndexRecords();
  const auto record = records_[kind].find(tag);
  if (record == records_[kind].end()) return std::nullopt;
  Color color = ReadColor(*NextMarker(recordMarkers_, record->second.last) + (isBig_ ? 3 : 5));
  color[3] = 0;
  return color;
}

bool CgrColorScan::DumpColors(std::string_view path) const {
  platform::FileHandle file = platform::OpenFile(path, "wb+");
  if (!file) return false;
  for (const auto& [tag, color] : faceColors_[kSolid]) {
    const auto [red, green, blue, transparency] = color;
    std::fprintf(file.get(), "%d %u %u %u %u\n", static_cast<int>(tag), red, green, blue, transparency);
  }
  return platform::CloseFile(std::move(file));
}

}  // namespace norvlumo
