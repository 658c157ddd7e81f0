/*
 * Turns the payload of one surface record into its typed object, with one function for each record
 * type. A function makes the object, reads the fields in stored order and hands over ownership, so
 * the order of the arguments to Fill is the layout of the record. Limits that refer to spans go
 * through two helpers, as local parameters and span numbers lie apart in the bytes. Values that
 * are read and not kept still have to be consumed, or the fields after them would shift.
 */
#include "norvlumo/reader/brep/records/derived_surface_records.h"

#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {
namespace {

// The local parameters of all limits, then their spans.
void ReadSpanLimits(RecordCursor& bytes, auto&... limits) {
  // Two limits a and b are stored as a.local, b.local, a.span, b.span, so a limit cannot be filled
  // whole.
  bytes.Fill(limits.local...);
  bytes.Fill(limits.span...);
}

// The corner of the minima comes before that of the maxima, so u and v alternate.
void ReadSupportLimits(RecordCursor& bytes, SupportLimits& limits) {
  ReadSpanLimits(bytes, limits.uMin, limits.vMin, limits.uMax, limits.vMax);
}

}  // namespace

DecodedRecord DecodeExtrudeRecord(RecordCursor& bytes) {
  auto surface = std::make_unique<ExtrudeData>();
  bytes.Fill(surface->direction, surface->vLimits, surface->uScale, surface->uOffset);
  ReadSpanLimits(bytes, surface->uLimits[0], surface->uLimits[1]);
  return surface;
}

DecodedRecord DecodeRevolveRecord(RecordCursor& bytes) {
  auto surface = std::make_unique<RevolveData>();
  std::int32_t unused;
  ReadSurfaceAxes(bytes, *surface);
  bytes.Fill(surface->vLimits);
  ReadSpanLimits(bytes, surface->uLimits[0], surface->uLimits[1]);
  bytes.Fill(surface->vReference, surface->vScale, surface->uScale, surface->uOffset, unused);
  return surface;
}

DecodedRecord DecodeOffsetSurfaceRecord(RecordCursor& bytes) {
  auto surface = std::make_unique<OffsetSurfaceData>();
  std::int16_t unused;
  bytes.Fill(surface->distance, unused, surface->limits);
  return surface;
}

DecodedRecord DecodeProcOffsetSurfaceRecord(RecordCursor& bytes) {
  auto surface = std::make_unique<ProcOffsetSurfaceData>();
  // Both starts come before both ends, so the ranges cannot be filled one after the other.
  bytes.Fill(surface->distance, surface->uLimits.start, surface->vLimits.start, surface->uLimits.end,
             surface->vLimits.end);
  return surface;
}

DecodedRecord DecodeFilletRecord(RecordCursor& bytes) {
  auto fillet = std::make_unique<FilletRecordStruct>();
  auto& [first, kind, second, third, fourth, fifth] = fillet->numbers;
  bytes.Fill(first, kind);
  // Only a kind of 1 is followed by this number. It has to be taken here, before the second
  // number, and is left empty for other kinds.
  if (kind == 1) fillet->parameter = bytes.Real();
  bytes.Fill(second, third, fillet->value, fourth, fifth);
  return fillet;
}

DecodedRecord DecodeDraftRecord(RecordCursor& bytes) {
  auto draft = std::make_unique<DraftRecordStruct>();
  bytes.Fill(draft->numbers);
  return draft;
}

DecodedRecord DecodeChamferRecord(RecordCursor& bytes) {
  auto chamfer = std::make_unique<ChamferRecordStruct>();
  // The flag lies between the second and the third number.
  bytes.Fill(chamfer->numbers[0], chamfer->numbers[1], chamfer->flag, chamfer->numbers[2]);
  return chamfer;
}

DecodedRecord DecodeSpecSurfaceRecord(RecordCursor& bytes) {
  auto surface = std::make_unique<SpecSurfaceRecordStruct>();
  bytes.Fill(surface->first, surface->values);
  return surface;
}

DecodedRecord DecodeLinTrfRecord(RecordCursor& bytes) {
  auto surface = std::make_unique<LinTrfRecordStruct>();
  ReadSupportLimits(bytes, *surface);
  bytes.Fill(surface->transform);
  return surface;
}

DecodedRecord DecodeNonLinTrfRecord(RecordCursor& bytes) {
  auto surface = std::make_unique<NonLinTrfRecordStruct>();
  ReadSupportLimits(bytes, *surface);
  bytes.Fill(surface->factor, surface->kind);
  surface->parameters = bytes.List(bytes.Integer());
  std::int16_t frameKind;
  // A short stands before each frame. Both go to the same variable, which only moves the cursor
  // on.
  bytes.Fill(frameKind, surface->localFrame, frameKind, surface->outputFrame);
  bytes.SkipReals(4);
  std::array<std::int32_t, 4> spansAgain;
  // Releases before kR27 store four more integers here, which are consumed and dropped.
  if (bytes.GetRelease() < kR27) bytes.Fill(spansAgain);
  // BendRate() takes the first parameter, so the list must not be empty.
  RequireUsable(!surface->parameters.empty());
  return surface;
}

}  // namespace norvlumo
