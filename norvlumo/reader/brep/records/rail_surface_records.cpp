#include "norvlumo/reader/brep/records/rail_surface_records.h"

#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {
namespace {

void ReadRailSurface(RecordCursor& bytes, std::size_t quantityCount, RailSurface& surface) {
  bytes.Integer();
  surface.knots = ReadKnotHead(bytes).head;
  surface.table = ReadSurfaceTable(bytes, quantityCount, surface.knots.breakpoints.size());
  bytes.SkipReals(2);
  bytes.Fill(surface.vLimits);
  RequireUsable(surface.knots.FullKnotCount() <= static_cast<std::int64_t>(bytes.Size()));
}

}  // namespace

DecodedRecord DecodeFilletCRRecord(RecordCursor& bytes) {
  constexpr std::size_t kBeforeSectionLength = 20;
  auto fillet = std::make_unique<FilletCRRecordStruct>();
  ReadRailSurface(bytes, FilletCRRecordStruct::kAngle + 1, *fillet);
  std::int32_t number;
  std::array<double, 2> pair;
  bytes.Fill(fillet->vLength, number, pair, fillet->mode);
  const bool hasPoints = bytes.Byte() == 1;
  if (hasPoints) bytes.SkipReals(3 * std::ssize(fillet->knots.breakpoints));
  if (bytes.GetRelease() < kR29) {
    fillet->sectionLength = fillet->vLength;
  } else if (bytes.Remaining() >= kBeforeSectionLength + sizeof(double)) {
    bytes.Skip(kBeforeSectionLength);
    bytes.Fill(fillet->sectionLength);
  }
  return fillet;
}

DecodedRecord DecodeRuleSurfaceRecord(RecordCursor& bytes) {
  auto surface = std::make_unique<RuleSurfaceRecordStruct>();
  ReadRailSurface(bytes, RailSurface::kSecondRail + 3, *surface);
  bytes.Fill(surface->ruling);
  return surface;
}

}  // namespace norvlumo
