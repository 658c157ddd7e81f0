#include "norvlumo/part/geometry/reference_planes.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

constexpr ByRelease<std::uint8_t> kPlaneFlags{{kR10, kBodyFlags}, {kR18, kPlainFlags}};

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

// Vectors without the components that are 0, and a bit for each of those.
std::uint8_t ZerosOf(const KvWVector& vector) {
  return static_cast<std::uint8_t>((vector.x == 0) | (vector.y == 0) << 1 | (vector.z == 0) << 2);
}
void AppendOthers(ByteBuffer& data, const KvWVector& vector) {
  for (const double value : {vector.x, vector.y, vector.z}) {
    if (value != 0) data.F64(value);
  }
}

// All components are 0 or 1, and need no more than those bits.
bool IsOfBits(const KvWVector& vector) {
  const auto isBit = [](double value) { return value == 0 || value == 1; };
  return isBit(vector.x) && isBit(vector.y) && isBit(vector.z);
}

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
    constexpr KvWVector kAxes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    AppendPlane(records_.Begin(record_type::kPlane, sheet.surface, {}, kPlaneFlags[release_]), release_,
                {{0, 0, 0}, kAxes[uAxis], kAxes[vAxis]});
    for (std::uint32_t i = 0; i < 4; ++i) {
      const std::uint32_t line = plane.body + 5 + i, edge = plane.Edge(i);
      WriteLine(records_.Begin(record_type::kEdgeLine, line, {sheet.surface}), kSides[i]);
      sheet.sides[i] = {
          .line = line, .edgeCurve = edge + 1, .edge = edge, .vertex = edge - 2, .pointsOfVertex = edge - 1};
    }
    AppendSquareSheet(records_, sheet, extent_, Limits::kOfCurve);
  }

private:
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

// Origin, both directions, two scales and the limits. Later releases leave out what is 0, or usual.
void AppendPlane(ByteBuffer& data, Release release, const KvWPlane& plane) {
  const auto& [origin, u, v] = plane;
  const std::uint8_t uZeros = ZerosOf(u), vZeros = ZerosOf(v);
  if (release >= kR23) {
    constexpr std::uint8_t kUsualLimits = 0x08, kUsualScales = 0x18;
    data.U8(kUsualLimits);
    data.U8(static_cast<std::uint8_t>(ZerosOf(origin) | IsOfBits(u) << 3 | uZeros << 4 | IsOfBits(v) << 7));
    data.U8(kUsualScales | vZeros);
    AppendOthers(data, origin);
    if (!IsOfBits(u)) AppendOthers(data, u);
    if (!IsOfBits(v)) AppendOthers(data, v);
    return;
  }
  AppendVectors(data, {origin});
  if (release < kR18 || release == kR20) {
    AppendVectors(data, {u, v});
  } else {
    constexpr std::uint8_t kUsualScalesAndLimits = 0xC0;
    data.U8(static_cast<std::uint8_t>(uZeros | vZeros << 3 | (release >= kR21 ? kUsualScalesAndLimits : 0)));
    AppendOthers(data, u);
    AppendOthers(data, v);
  }
  if (release >= kR21) return;
  const double extent = kModelExtent[release];
  AppendReals(data, {1, 1, -extent, extent, -extent, extent});
}

std::vector<std::uint8_t> ReferencePlaneGeometry(Release release) {
  GeometryRecords records(release);
  PlaneWriter writer(records);
  for (std::uint8_t i = 0; i < 3; ++i) {
    writer.Write(kReferencePlanes[i], i, static_cast<std::uint8_t>((i + 1) % 3));
  }
  std::uint32_t lastId = 0;
  return records.Compose(lastId).Take();
}

std::vector<GraphicAttributes> ReferencePlaneAttributes() {
  std::vector<GraphicAttributes> planes;
  for (const ReferencePlane& plane : kReferencePlanes) {
    std::vector<AttributeCell> cells{{plane.Face()}};
    for (std::uint32_t side = 0; side < 4; ++side) cells.push_back({plane.Edge(side), side + 2});
    planes.push_back({plane.feature, plane.body, std::move(cells)});
  }
  return planes;
}

}  // namespace norvlumo
