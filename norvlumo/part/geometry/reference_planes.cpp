/*
 * Writes the geometry of the three reference planes, and the graphic attributes of their faces and
 * edges. ReferencePlaneGeometry goes through kReferencePlanes, and for each one writes the plane's
 * record and then the square sheet on it, with ids counted from the plane's body.
 * ReferencePlaneAttributes takes faces and edges from the same Face() and Edge(), so its cells
 * name the records written here. AppendPlane stands apart from the sheets and packs a plane's
 * values as the release wants them.
 */
#include "norvlumo/part/geometry/reference_planes.h"

#include "norvlumo/format/by_release.h"
#include "norvlumo/part/geometry/brep_records.h"
#include "norvlumo/records/geometry_values.h"

namespace norvlumo {
namespace {

constexpr ByRelease<std::uint8_t> kPlaneFlags{{kR10, kBodyFlags}, {kR18, kPlainFlags}};

// Vectors without the components that are 0, and a bit for each of those.
std::uint8_t ZerosOf(const KvWVector& vector) {
  // (0, 1, 0) gives 1 | 4 = 5.
  return static_cast<std::uint8_t>((vector.x == 0) | (vector.y == 0) << 1 | (vector.z == 0) << 2);
}
// Goes with ZerosOf: a reader needs those bits to tell which components the numbers belong to.
void AppendOthers(ByteBuffer& data, const KvWVector& vector) {
  for (const double value : {vector.x, vector.y, vector.z}) {
    if (value != 0) data.F64(value);
  }
}

// All components are 0 or 1, and need no more than those bits.
bool IsOfBits(const KvWVector& vector) {
  // -1 is no bit: without its number it could not be told from 1.
  const auto isBit = [](double value) { return value == 0 || value == 1; };
  return isBit(vector.x) && isBit(vector.y) && isBit(vector.z);
}

// Spanned by two of the axes x, y and z, which are numbered from 0.
void AppendReferencePlane(GeometryRecords& records, const ReferencePlane& plane, std::size_t uAxis,
                          std::size_t vAxis) {
  constexpr KvWVector kAxes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  const Release release = records.GetRelease();
  SquareSheet sheet{.body = plane.body,
                    .shell = plane.body + 9,
                    .face = plane.Face(),
                    .loop = plane.body + 11,
                    .surface = plane.body - 2};
  for (std::uint32_t i = 0; i < 4; ++i) {
    // A side takes six ids. With body 3, side 0 has vertex 15, its points 16, edge 17 and edge
    // curve 18; side 1 begins with vertex 21.
    const std::uint32_t edge = plane.Edge(i);
    sheet.sides[i] = {.line = plane.body + 5 + i,
                      .edgeCurve = edge + 1,
                      .edge = edge,
                      .vertex = edge - 2,
                      .pointsOfVertex = edge - 1};
  }
  AppendPlane(records.Begin(record_type::kPlane, sheet.surface, {}, kPlaneFlags[release]), release,
              {{0, 0, 0}, kAxes[uAxis], kAxes[vAxis]});
  AppendSquareSheet(records, sheet);
}

}  // namespace

// Origin, both directions, two scales and the limits. Later releases leave out what is 0, or usual.
void AppendPlane(ByteBuffer& data, Release release, const KvWPlane& plane) {
  const auto& [origin, u, v] = plane;
  const std::uint8_t uZeros = ZerosOf(u), vZeros = ZerosOf(v);
  if (release >= kR23) {
    constexpr std::uint8_t kUsualLimits = 0x08, kUsualScales = 0x18;
    data.U8(kUsualLimits);
    // For origin 0, u = (1, 0, 0) and v = (0, 1, 0) this is 0x07 | 0x08 | 0x60 | 0x80 = 0xEF, and
    // the next byte is 0x18 | 5 = 0x1D. No number follows then.
    data.U8(static_cast<std::uint8_t>(ZerosOf(origin) | IsOfBits(u) << 3 | uZeros << 4 | IsOfBits(v) << 7));
    data.U8(kUsualScales | vZeros);
    AppendOthers(data, origin);
    if (!IsOfBits(u)) AppendOthers(data, u);
    if (!IsOfBits(v)) AppendOthers(data, v);
    return;
  }
  AppendVectors(data, {origin});
  // R20 writes both directions in full again, though R18 and R19 already pack them.
  if (release < kR18 || release == kR20) {
    AppendVectors(data, {u, v});
  } else {
    constexpr std::uint8_t kUsualScalesAndLimits = 0xC0;
    // The same u and v give 6 | 5 << 3 = 0x2E, and 0xEE from R21 on.
    data.U8(static_cast<std::uint8_t>(uZeros | vZeros << 3 | (release >= kR21 ? kUsualScalesAndLimits : 0)));
    AppendOthers(data, u);
    AppendOthers(data, v);
  }
  // From R21 on the two upper bits stand for scales and limits, so the numbers below must not
  // follow.
  if (release >= kR21) return;
  const double extent = kModelExtent[release];
  AppendReals(data, {1, 1, -extent, extent, -extent, extent});
}

std::vector<std::uint8_t> ReferencePlaneGeometry(Release release) {
  GeometryRecords records(release);
  // The axes go round, x-y, y-z and z-x, so the normals u × v point along +z, +x and +y.
  for (std::size_t i = 0; i < 3; ++i) AppendReferencePlane(records, kReferencePlanes[i], i, (i + 1) % 3);
  std::uint32_t lastId = 0;
  return records.Compose(lastId).Take();
}

std::vector<GraphicAttributes> ReferencePlaneAttributes() {
  std::vector<GraphicAttributes> planes;
  for (const ReferencePlane& plane : kReferencePlanes) {
    std::vector<AttributeCell> cells{{plane.Face()}};
    // The face comes first; sides 0 to 3 are numbered 2 to 5.
    for (std::uint32_t side = 0; side < 4; ++side) cells.push_back({plane.Edge(side), side + 2});
    planes.push_back({plane.feature, plane.body, std::move(cells)});
  }
  return planes;
}

}  // namespace norvlumo
