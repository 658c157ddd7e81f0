#include "norvlumo/reader/brep/records/analytic_surface_records.h"

#include "norvlumo/reader/brep/records/record_cursor.h"

namespace norvlumo {
namespace {

void ReadPlaneRanges(RecordCursor& bytes, PlaneData& plane) {
  bytes.Fill(plane.uScale, plane.vScale, plane.uLimits, plane.vLimits);
}

// The origin, a mask, and the components of two directions that are not 0. Gives the mask.
unsigned ReadMaskedFrame(RecordCursor& bytes, Coordinates& origin, Coordinates& first, Coordinates& second) {
  bytes.Fill(origin);
  const unsigned mask = bytes.Byte();
  bytes.FillUnless(mask, first);
  bytes.FillUnless(mask >> 3, second);
  return mask;
}

void ReadEarlyMaskedPlane(RecordCursor& bytes, PlaneData& plane) {
  constexpr ParameterRange kUsualLimits{-1e7, 1e7};
  const unsigned mask = ReadMaskedFrame(bytes, plane.origin, plane.uDirection, plane.vDirection);
  if (bytes.GetRelease() < kR21) return ReadPlaneRanges(bytes, plane);
  plane.uLimits = plane.vLimits = kUsualLimits;
  if (!HasBit(mask, 0x40)) bytes.Fill(plane.uScale, plane.vScale);
  if (!HasBit(mask, 0x80)) bytes.Fill(plane.uLimits, plane.vLimits);
}

// The components whose bits are clear are stored, or are 1 in a direction along an axis.
void ReadPlaneDirection(RecordCursor& bytes, bool isAlongAxis, unsigned zeros, Coordinates& direction) {
  if (!isAlongAxis) return bytes.FillUnless(zeros, direction);
  for (std::size_t i = 0; i < direction.size(); ++i) direction[i] = HasBit(zeros >> i, 1) ? 0 : 1;
}

// One byte of masks, whose bits have the opposite sense in a plane that stores nothing more.
void ReadPlaneOfOneMask(RecordCursor& bytes, PlaneData& plane) {
  const unsigned form = bytes.Byte();
  const bool isShort = HasBit(form, 0x02);
  const unsigned zeros = isShort ? ~form : form;
  bytes.FillUnless(zeros >> 2, plane.origin);
  bytes.FillUnless((zeros >> 6 & 3) | (zeros >> 3 & 4), plane.uDirection);
  if (isShort) return;
  bytes.Fill(plane.vDirection);
  ReadPlaneRanges(bytes, plane);
}

// The masks of the v direction and the scales are the high half of the first byte or, in an unbounded plane,
// the low half of a third.
void ReadPlaneOfTwoMasks(RecordCursor& bytes, PlaneData& plane) {
  constexpr unsigned kUnbounded = 8;
  const unsigned form = bytes.Byte();
  const unsigned first = bytes.Byte();
  const unsigned second = form == kUnbounded ? bytes.Byte() : form >> 4;
  bytes.FillUnless(first, plane.origin);
  ReadPlaneDirection(bytes, HasBit(first, 0x08), first >> 4, plane.uDirection);
  ReadPlaneDirection(bytes, HasBit(first, 0x80), second, plane.vDirection);
  if (!HasBit(second, 0x08)) bytes.Fill(plane.uScale, plane.vScale);
  if (form != kUnbounded) bytes.Fill(plane.uLimits, plane.vLimits);
}

}  // namespace

void ReadSurfaceAxes(RecordCursor& bytes, SurfaceAxes& axes) {
  bytes.Fill(axes.origin, axes.xAxis, axes.yAxis, axes.zAxis);
}

// Only its length tells the form of a plane.
DecodedRecord DecodePlaneRecord(RecordCursor& bytes) {
  constexpr std::size_t kUnmasked = 15 * sizeof(double);
  auto plane = std::make_unique<PlaneData>();
  plane->uLimits = plane->vLimits = {-bytes.ModelExtent(), bytes.ModelExtent()};
  if (bytes.Remaining() == kUnmasked) {
    bytes.Fill(plane->origin, plane->uDirection, plane->vDirection);
    ReadPlaneRanges(bytes, *plane);
  } else if (bytes.GetRelease() < kR23) {
    ReadEarlyMaskedPlane(bytes, *plane);
  } else if (bytes.Remaining() % sizeof(double) == 1) {
    ReadPlaneOfOneMask(bytes, *plane);
  } else {
    ReadPlaneOfTwoMasks(bytes, *plane);
  }
  return plane;
}

DecodedRecord DecodeCylinderRecord(RecordCursor& bytes) {
  auto cylinder = std::make_unique<CylinderData>();
  const bool isMasked = bytes.GetRelease() >= kR21;
  if (isMasked) {
    ReadMaskedFrame(bytes, cylinder->origin, cylinder->xAxis, cylinder->yAxis);
  } else {
    bytes.Fill(cylinder->origin, cylinder->xAxis, cylinder->yAxis);
  }
  bytes.Fill(cylinder->radius, cylinder->uLimits, cylinder->vLimits);
  const unsigned unitScales = isMasked ? bytes.Byte() : 0;
  if (!HasBit(unitScales, 1)) bytes.Fill(cylinder->uScale);
  if (!HasBit(unitScales, 2)) bytes.Fill(cylinder->vScale);
  return cylinder;
}

DecodedRecord DecodeConeRecord(RecordCursor& bytes) {
  auto cone = std::make_unique<ConeData>();
  ReadSurfaceAxes(bytes, *cone);
  bytes.Fill(cone->angle, cone->radius, cone->uLimits, cone->vLimits, cone->uScale, cone->vScale,
             cone->vOffset);
  bytes.SkipReals(2);
  return cone;
}

DecodedRecord DecodeSphereRecord(RecordCursor& bytes) {
  auto sphere = std::make_unique<SphereData>();
  ReadSurfaceAxes(bytes, *sphere);
  bytes.Fill(sphere->radius, sphere->uLimits, sphere->vLimits, sphere->scale);
  return sphere;
}

DecodedRecord DecodeTorusRecord(RecordCursor& bytes) {
  auto torus = std::make_unique<TorusData>();
  ParameterRange unused;
  ReadSurfaceAxes(bytes, *torus);
  bytes.Fill(torus->majorRadius, torus->minorRadius, torus->uLimits, unused, torus->vLimits, unused,
             torus->uScale, torus->vScale, torus->vOffset);
  return torus;
}

}  // namespace norvlumo
