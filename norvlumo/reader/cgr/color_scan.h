// The colours of cells in the CGR of a part below V5R14. They are found in the raw bytes: after a
// cell's tag, the next marker announces its attribute.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/platform/lock.h"
#include "norvlumo/reader/cgr/cgr_owner.h"

namespace norvlumo {

class CgrColorScan {
public:
  // Red, green, blue and transparency.
  using Color = std::array<std::uint32_t, 4>;
  enum FaceKind : std::size_t { kSolid, kSurface };
  enum RecordKind : std::size_t { kEdge, kPoint };

  // Borrows the bytes.
  CgrColorScan(std::span<const std::uint8_t> data, ByteOrder order);

  void ExtractFaceColors(const CgrOwner::FaceTags& tags);
  std::optional<Color> FindTagColor(std::uint32_t tag, FaceKind kind) const;
  // Of an edge or a point, which have no transparency.
  std::optional<Color> FindRecordColor(std::uint32_t tag, RecordKind kind);
  // A line for each face of a solid: tag, red, green, blue, transparency.
  bool DumpColors(std::string_view path) const;

private:
  using Position = std::size_t;
  struct Hit {
    Position tag = 0;
    FaceKind kind = kSolid;
  };
  struct Face {
    std::array<bool, 2> isListed{};  // by kind
    std::optional<Hit> firstAfterMarker;
  };
  struct Record {
    Position last = 0;
    std::optional<Position> firstAfterMarker;
  };

  // Bytes outside the data read as 0.
  std::uint8_t At(Position position) const { return position < data_.size() ? data_[position] : 0; }
  std::uint32_t TagAt(Position position) const { return LoadNumber<std::uint32_t>(&data_[position], order_); }
  bool Has(Position position, const std::array<std::uint8_t, 3>& bytes) const;
  bool IsColorMarker(Position position) const;
  bool IsRecordMarker(Position position) const;
  // The byte beside a marker that tells the kind of cell.
  std::uint8_t KindByte(Position marker) const { return At(isBig_ ? marker + 3 : marker - 1); }
  Color ReadColor(Position red) const;

  bool FollowsFaceLetter(Position position) const {
    return At(position - 1) == 'P' || At(position - 1) == 'Q';
  }
  std::optional<Hit> FindFaceHit(Position position, const Face& face) const;
  bool RecordFaceColor(const Hit& hit);
  bool IsRecord(Position position, RecordKind kind) const;
  void IndexRecords();

  std::span<const std::uint8_t> data_;
  ByteOrder order_;
  bool isBig_;
  Position start_ = 0;
  Position end_ = 0;
  // Flat data names its faces once before the first marker, and again with their records.
  Position firstMarker_ = 0;
  Position lastMarker_ = 0;
  std::vector<Position> colorMarkers_;
  std::vector<Position> recordMarkers_;

  std::array<std::map<std::uint32_t, Color>, 2> faceColors_;
  bool areRecordsIndexed_ = false;
  platform::Lock lock_;  // of the records
  std::array<std::unordered_map<std::uint32_t, Record>, 2> records_;
};

}  // namespace norvlumo
