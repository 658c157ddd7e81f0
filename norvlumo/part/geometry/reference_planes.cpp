#include "norvlumo/part/geometry/reference_planes.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/part/geometry/graphic_attributes.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

constexpr ByRelease<std::uint8_t> kPlaneFlags{
    {kR10, kBodyFlags}, {kR18, kPlainFlags}, {kR21, kBodyFlags}, {kR23, kPlainFlags}};

// The sides run around the square. Line is origin + t * direction, for t from one end of the extent to the
// other.
struct Side {
  double u, v;  // in units of the extent
  double du, dv;
  // From V5R20 on: 1 a line of constant u, 2 of constant v, which need no direction; 0 any other.
  std::uint8_t kind;
  // From V5R23 on: a byte that tells which values are the plane's own limits.
  std::uint8_t defaults;
};
constexpr std::array<Side, 4> kSides{
    {{0, -1, 1, 0, 2, 0x1E}, {1, 0, 0, 1, 1, 0x0D}, {0, 1, -1, 0, 0, 0xA4}, {-1, 0, 0, -1, 0, 0x54}}};

class PlaneWriter {
public:
  explicit PlaneWriter(GeometryRecords& records)
      : records_(records), release_(records.GetRelease()), extent_(kModelExtent[release_]) {}

  // The plane spanned by two of the axes x, y and z, which are numbered from 0.
  void Write(const ReferencePlane& plane, std::uint8_t uAxis, std::uint8_t vAxis) {
    SquareSheet sheet{.body = plane.body,
                      .shell = plane.body + 9,
                      .face = plane.Face(),
                      .loop = plane.body + 11,
                      .surface = plane.body - 2};
    WriteSurface(records_.Begin(kPlaneRecord, sheet.surface, {}, kPlaneFlags[release_]), uAxis, vAxis);
    for (std::uint32_t i = 0; i < 4; ++i) {
      const std::uint32_t line = plane.body + 5 + i, edge = plane.Edge(i);
      WriteLine(records_.Begin(kEdgeLineRecord, line, {sheet.surface}), kSides[i]);
      sheet.sides[i] = {
          .line = line, .edgeCurve = edge + 1, .edge = edge, .vertex = edge - 2, .vertexPoint = edge - 1};
    }
    AppendSquareSheet(records_, sheet, extent_, Limits::kOfCurve);
  }

private:
  // Origin, both directions, two scales and the limits. V5R18 and V5R19 leave out components that are 0,
  // later ones also scales and limits, and from V5R23 on the directions are bits.
  void WriteSurface(ByteBuffer& data, std::uint8_t uAxis, std::uint8_t vAxis) const {
    const auto zeros = static_cast<std::uint8_t>(0x3F & ~(1 << uAxis) & ~(8 << vAxis));
    if (release_ >= kR23) {
      data.U8(0x08).U8(static_cast<std::uint8_t>(0x8F | (zeros & 0x07) << 4));
      data.U8(static_cast<std::uint8_t>(0x18 | zeros >> 3));
      return;
    }
    AppendReals(data, {0, 0, 0});
    if (release_ < kR18 || release_ == kR20) {
      for (const std::uint8_t axis : {uAxis, vAxis}) {
        for (std::uint8_t i = 0; i < 3; ++i) data.F64(i == axis ? 1.0 : 0.0);
      }
    } else {
      data.U8(release_ < kR20 ? zeros : zeros | 0xC0);
      AppendReals(data, {1, 1});
    }
    if (release_ < kR21) {
      AppendReals(data, {1, 1, -extent_, extent_, -extent_, extent_});
    }
  }

  void WriteLine(ByteBuffer& data, const Side& side) const {
    if (release_ >= kR23) {
      data.U8(side.defaults);
      if (side.kind == 1) data.F64(extent_ * side.u);
      return;
    }
    const std::uint8_t kind = release_ < kR20 ? 0 : side.kind;
    if (release_ == kR21) {
      data.U16(kind);
    } else if (release_ >= kR20) {
      data.U8(static_cast<std::uint8_t>(kind << 2 | 1));
    }
    if (kind == 0) {
      AppendReals(data, {extent_ * side.u, extent_ * side.v});
      if (release_ < kR18) data.Hex("CDF8CEFECDF8CEFE");
      AppendReals(data, {side.du, side.dv});
    } else {
      data.F64(kind == 1 ? extent_ * side.u : extent_ * side.v);
    }
    AppendReals(data, {-extent_, extent_});
    if (release_ < kR18) data.F64(1);
  }

  GeometryRecords& records_;
  Release release_;
  double extent_;
};

}  // namespace

std::vector<std::uint8_t> ReferencePlaneGeometry(Release release) {
  GeometryRecords records(release, GeometryRecords::Heads::kShort);
  PlaneWriter writer(records);
  for (std::uint8_t i = 0; i < 3; ++i) {
    writer.Write(kReferencePlanes[i], i, static_cast<std::uint8_t>((i + 1) % 3));
  }
  std::uint32_t lastId = 0;
  return records.Compose(lastId).Take();
}

void AppendReferencePlaneAttributes(Release release, ByteBuffer& scopes, ByteBuffer& nodes) {
  std::uint32_t id = 1;
  for (const ReferencePlane& plane : kReferencePlanes) {
    GraphicAttributes attributes{.id = id,
                                 .type = kSurfaceAttributes,
                                 .feature = plane.feature,
                                 .body = plane.body,
                                 .cells = {{plane.Face()}},
                                 .lastByteFrom = kR17};
    for (std::uint32_t side = 0; side < 4; ++side) attributes.cells.push_back({plane.Edge(side), side + 1});
    attributes.AppendTo(release, scopes, nodes);
    id += static_cast<std::uint32_t>(attributes.cells.size()) + 1;
  }
}

}  // namespace norvlumo
