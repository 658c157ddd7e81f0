/*
 * Produces the geometry records and the graphic attributes of the three reference planes for a
 * given release index. ReferencePlaneGeometry sends each plane through one PlaneWriter into a
 * common set of records and composes the bytes at the end; AppendReferencePlaneAttributes
 * describes the faces and edges of the same planes. The two share only kReferencePlanes and meet
 * through record ids counted from a plane's body, so an offset changed in one place must change in
 * the others. What a surface or line spells out depends on the release index.
 */
#include "norvlumo/part/reference_planes.h"

#include <initializer_list>
#include <string_view>

#include "norvlumo/format/by_release.h"
#include "norvlumo/part/brep_records.h"
#include "norvlumo/part/graphic_attributes.h"

namespace norvlumo {
namespace {

// Of features whose geometry is a surface.
constexpr std::string_view kPlaneAttributes = "9899A54150F20D00";

constexpr GeometryRecordType kLine{150, 24, true};
constexpr GeometryRecordType kPlane{200, 39, true};
constexpr GeometryRecordType kFace{512, 95};
constexpr GeometryRecordType kShell{520, 97};
constexpr GeometryRecordType kLoop{521, 98};
constexpr std::uint8_t kFaceFlags = 0x83;

// Directions and signs behind a record's references.
constexpr ByRelease<std::string_view> kFaceEnd{{0, "0100"}, {10, "05"}, {11, "0100"}, {12, "05"}};
constexpr ByRelease<std::string_view> kShellEnd{
    {0, "8103000100FFFF"}, {10, "810D010003"}, {11, "13FFFF"}, {12, "1303"}, {18, "001303"}};
constexpr ByRelease<std::string_view> kLoopEnd{
    {0, "8401000100FFFF0100010001000100010001000100010001000100010001000000"},
    {10, "8405050301000100010001000100010001000100010001000100010001"},
    {11, "8441FF0F0000"},
    {12, "8441FF0F01"}};

// The sides run around the square. Line is origin + t * direction, for t from one end of the extent to the
// other.
struct Side {
  double u, v;  // in units of the extent
  double du, dv;
  // From release index 10 on: 1 a line of constant u, 2 of constant v, which need no direction; 0 any other.
  std::uint8_t kind;
  // From release index 13 on: a byte that tells which values are the plane's own limits.
  std::uint8_t defaults;
};
// With t from -extent to extent, side 0 runs from (-1, -1) to (1, -1), side 1 on to (1, 1), side 2
// to (-1, 1) and side 3 back to the start. Each side ends where the next begins, which the shared
// corners in Write rely on. Sides 2 and 3 run against their axis and so keep kind 0, which writes
// the direction out.
constexpr std::array<Side, 4> kSides{
    {{0, -1, 1, 0, 2, 0x1E}, {1, 0, 0, 1, 1, 0x0D}, {0, 1, -1, 0, 0, 0xA4}, {-1, 0, 0, -1, 0, 0x54}}};

void AppendReals(ByteBuffer& data, std::initializer_list<double> values) {
  for (const double value : values) data.F64(value);
}

class PlaneWriter {
public:
  explicit PlaneWriter(GeometryRecords& records) : records_(records), release_(records.Release()) {}

  // The plane spanned by two of the axes x, y and z, which are numbered from 0.
  void Write(const ReferencePlane& plane, std::uint8_t uAxis, std::uint8_t vAxis) {
    // For body 3 this gives surface 7, lines from 8, curves from 12, corners from 24, loop 36 and
    // shell 38. The next plane's body is 41, so the ids do not meet.
    const std::uint32_t surface = plane.body + 4, line = plane.body + 5, curve = plane.body + 9,
                        corner = plane.body + 21, loop = plane.body + 33, shell = plane.body + 35;
    // The remainder lets callers name the next side as i + 1 and the one before as i + 3 without
    // leaving the square.
    const auto curveOf = [&](std::uint32_t side) { return curve + 3 * (side % 4); };
    const auto startOf = [&](std::uint32_t side) { return curveOf(side) + 1; };
    const auto endOf = [&](std::uint32_t side) { return curveOf(side) + 2; };
    const auto vertexOf = [&](std::uint32_t side) { return corner + 2 * (side % 4) + 1; };

    AppendBody(records_, plane.body, shell);
    WriteSurface(records_.Begin(kPlane, surface, {}), uAxis, vAxis);
    for (std::uint32_t i = 0; i < 4; ++i) {
      WriteLine(records_.Begin(kLine, line + i, {surface}), kSides[i]);
    }
    for (std::uint32_t i = 0; i < 4; ++i) {
      AppendEdgeCurve(records_, curveOf(i), line + i, -extent_, extent_, EdgeLimits::kOfCurve);
      AppendPointOnCurve(records_, startOf(i), curveOf(i), line + i, -extent_, CurveEnd::kStartOfCurve);
      AppendPointOnCurve(records_, endOf(i), curveOf(i), line + i, extent_, CurveEnd::kEndOfCurve);
    }
    for (std::uint32_t i = 0; i < 4; ++i) {
      // The corner where side i starts is also the end of the side before it: corner 0 takes the
      // end of side 3.
      const std::uint32_t before = endOf(i + 3);
      const std::uint32_t point = vertexOf(i) - 1;
      // Keeps the lower id first. For body 3, corner 0 joins 13, the start of side 0, and 23, the
      // end of side 3; corner 1 joins 14 and 16, where the end of the side before is the lower
      // one.
      if (i == 0) {
        AppendVertexPoint(records_, point, {startOf(i), before});
      } else {
        AppendVertexPoint(records_, point, {before, startOf(i)});
      }
      AppendVertex(records_, vertexOf(i), point);
    }
    for (std::uint32_t i = 0; i < 4; ++i) {
      // Edge i leads from corner i to the next, and edge 3 returns to corner 0.
      AppendEdge(records_, plane.Edge(i),
                 {curveOf(i), {vertexOf(i), vertexOf(i + 1)}, {startOf(i), endOf(i)}});
    }
    records_
        .Begin(kLoop, loop,
               {line, plane.Edge(0), line + 1, plane.Edge(1), line + 2, plane.Edge(2), line + 3,
                plane.Edge(3), surface})
        .Hex(kLoopEnd[release_]);
    records_.Begin(kFace, plane.Face(), {surface, loop}, kFaceFlags).Hex(kFaceEnd[release_]);
    records_.Begin(kShell, shell, {plane.Face()}).Hex(kShellEnd[release_]);
  }

private:
  // Origin, both directions, two scales and the limits. Release indexes 8 and 9 leave out components that are
  // 0, later ones also scales and limits, and from 13 on the directions are bits.
  void WriteSurface(ByteBuffer& data, std::uint8_t uAxis, std::uint8_t vAxis) const {
    // One bit for each component of the two directions, u in bits 0 to 2 and v in bits 3 to 5, set
    // where the component is 0. Axes 0 and 1 give 0x2E.
    const auto zeros = static_cast<std::uint8_t>(0x3F & ~(1 << uAxis) & ~(8 << vAxis));
    if (release_ >= 13) {
      // The low three bits go into this byte and the high three into the next: 0x2E becomes 0xEF
      // and 0x0D. Nothing else of the surface is written from release index 13 on, not even the
      // origin.
      data.U8(0x08).U8(static_cast<std::uint8_t>(0x8F | (zeros & 0x07) << 4));
      data.U8(static_cast<std::uint8_t>(0x08 | zeros >> 3));
      return;
    }
    AppendReals(data, {0, 0, 0});
    // Release index 10 spells out all six components, just as those below 8 do; 8, 9, 11 and 12
    // write the bits and then the two components that are 1.
    if (release_ < 8 || release_ == 10) {
      for (const std::uint8_t axis : {uAxis, vAxis}) {
        for (std::uint8_t i = 0; i < 3; ++i) data.F64(i == axis ? 1.0 : 0.0);
      }
    } else {
      data.U8(release_ < 10 ? zeros : zeros | 0xC0);
      AppendReals(data, {1, 1});
    }
    if (release_ < 11) {
      AppendReals(data, {1, 1, -extent_, extent_, -extent_, extent_});
    }
  }

  void WriteLine(ByteBuffer& data, const Side& side) const {
    if (release_ >= 13) {
      data.U8(side.defaults);
      // Of the four sides only side 1 has kind 1 and writes a value, the extent itself; the others
      // consist of their byte alone.
      if (side.kind == 1) data.F64(extent_ * side.u);
      return;
    }
    // Below release index 10 each side is written with origin and direction, whatever its kind.
    const std::uint8_t kind = release_ < 10 ? 0 : side.kind;
    if (release_ == 11) {
      data.U16(kind);
    } else if (release_ >= 10) {
      // Kinds 0, 1 and 2 become 1, 5 and 9.
      data.U8(static_cast<std::uint8_t>(kind << 2 | 1));
    }
    if (kind == 0) {
      AppendReals(data, {extent_ * side.u, extent_ * side.v});
      if (release_ < 8) data.Hex("CDF8CEFECDF8CEFE");
      AppendReals(data, {side.du, side.dv});
    } else {
      // Only the constant coordinate is needed: -extent for side 0, extent for side 1.
      data.F64(kind == 1 ? extent_ * side.u : extent_ * side.v);
    }
    AppendReals(data, {-extent_, extent_});
    if (release_ < 8) data.F64(1);
  }

  GeometryRecords& records_;
  int release_;
  // Members are initialized in the order of their declaration, so release_ has to stay above this
  // one.
  double extent_ = kModelExtent[release_];
};

}  // namespace

std::vector<std::uint8_t> ReferencePlaneGeometry(int releaseIndex) {
  GeometryRecords records(releaseIndex, GeometryRecords::Heads::kShort);
  PlaneWriter writer(records);
  for (std::uint8_t i = 0; i < 3; ++i) {
    // The axis pairs are (0, 1), (1, 2) and (2, 0), for xy, yz and zx in the order of
    // kReferencePlanes.
    writer.Write(kReferencePlanes[i], i, static_cast<std::uint8_t>((i + 1) % 3));
  }
  std::uint32_t lastId = 0;
  return records.Compose(lastId).Take();
}

void AppendReferencePlaneAttributes(int releaseIndex, ByteBuffer& scopes, ByteBuffer& nodes) {
  std::uint32_t id = 1;
  for (const ReferencePlane& plane : kReferencePlanes) {
    GraphicAttributes attributes{.id = id,
                                 .type = kPlaneAttributes,
                                 .feature = plane.feature,
                                 .body = plane.body,
                                 .cells = {{plane.Face()}},
                                 .lastByteFrom = 7};
    // The face is already the first cell; the edges follow it with the numbers 1 to 4.
    for (std::uint32_t side = 0; side < 4; ++side) attributes.cells.push_back({plane.Edge(side), side + 1});
    attributes.AppendTo(releaseIndex, scopes, nodes);
    // Each plane uses one id for itself and one for each of its five cells, so the planes begin at
    // 1, 7 and 13.
    id += static_cast<std::uint32_t>(attributes.cells.size()) + 1;
  }
}

}  // namespace norvlumo
