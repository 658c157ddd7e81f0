// Planes and axis systems: glyphs that keep their size on screen.
#include <cmath>
#include <numbers>

#include "norvlumo/cgr/scene_nodes.h"

namespace norvlumo {
namespace {

constexpr float kSizeOfPlane = 15;
constexpr float kSizeInAxisSystem = 10;
constexpr auto kHalfRoot = static_cast<float>(std::numbers::sqrt2 / 2);

// A square, by the directions of its diagonals.
struct PlaneGlyph {
  VisualPoint origin, first, second;
};

VisualPoint UnitOf(const VisualPoint& a) {
  const double length = std::sqrt(double{a[0]} * a[0] + double{a[1]} * a[1] + double{a[2]} * a[2]);
  return length < 1e-11 ? a : ToFloats({a[0] / length, a[1] / length, a[2] / length});
}

VisualPoint UnitCross(const VisualPoint& a, const VisualPoint& b) {
  return UnitOf({a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]});
}

PlaneGlyph GlyphOf(const VisualPoint& origin, const VisualPoint& u, const VisualPoint& v) {
  const VisualPoint normal = UnitCross(u, v), along = UnitOf(u), across = UnitCross(normal, along);
  VisualPoint diagonal;
  for (std::size_t axis = 0; axis < 3; ++axis) diagonal[axis] = kHalfRoot * (along[axis] + across[axis]);
  return {origin, diagonal, UnitCross(diagonal, normal)};
}

ByteBuffer& AppendGlyph(ByteBuffer& bytes, std::uint32_t id, const PlaneGlyph& glyph, bool isInAxisSystem) {
  bytes.U32(id).U16(0);
  for (const VisualPoint& vector : {glyph.origin, glyph.first, glyph.second}) AppendFloats(bytes, vector);
  return bytes.F32(isInAxisSystem ? kSizeInAxisSystem : kSizeOfPlane).U8(isInAxisSystem);
}

NodeHeader GlyphHeader(const VisualPoint& origin, std::uint32_t id) {
  return {.sphere = {0, {origin[0], origin[1], origin[2]}}, .screenRadius = kGlyphRadius, .id = id};
}

}  // namespace

void WriteAxisRep(SceneWriter& scene, const CgrVisualRecord& record) {
  const CgrAxisSystem& axes = *record.axisSystem;
  const auto vectorAt = [&](std::size_t i) {
    return ToFloats({axes.frame[3 * i], axes.frame[3 * i + 1], axes.frame[3 * i + 2]});
  };
  const VisualPoint origin = vectorAt(0);
  const VisualPoint directions[] = {vectorAt(1), vectorAt(2), vectorAt(3)};
  const std::uint32_t id = axes.geometryId;
  const auto appendPlane = [&](ByteBuffer& bytes, std::uint32_t i) {
    AppendGlyph(bytes.U8('V'), id + i, GlyphOf(origin, directions[i], directions[(i + 1) % 3]),
                !axes.isPlane);
    bytes.Hex(LineAttributeOf(record)).Raw(axes.color);
  };
  if (axes.isPlane) {
    return scene.Leaf(NodeType::kCustom, GlyphHeader(origin, id + 32),
                      [&](ByteBuffer& bytes) { appendPlane(bytes.U8(1), 0); });
  }
  scene.Leaf(NodeType::kCustom, GlyphHeader(origin, id + 4), [&](ByteBuffer& bytes) {
    AppendFloats(bytes.U8(7).U8('T').U32(id - 25).Hex("00000501"), origin)
        .Hex(kPlainLineAttribute)
        .Raw(axes.color);
    for (std::uint32_t i = 0; i < 3; ++i) {
      AppendFloats(AppendFloats(bytes.U8('U').U32(id - 12 + 3 * i).U16(0), origin), directions[i]);
      bytes.Hex("0A000101").U8(static_cast<std::uint8_t>('x' + i)).Hex(kPlainLineAttribute).Raw(axes.color);
    }
    for (std::uint32_t i = 0; i < 3; ++i) appendPlane(bytes, i);
  });
}

void WriteDefaultPlanes(SceneWriter& scene) {
  struct DefaultPlane {
    std::uint32_t feature, body, surface;
    PlaneGlyph glyph;
  };
  constexpr DefaultPlane kPlanes[kDefaultPlaneCount] = {
      {3, 3, 1, {{}, {kHalfRoot, kHalfRoot, 0}, {kHalfRoot, -kHalfRoot, 0}}},
      {5, 41, 39, {{}, {0, kHalfRoot, kHalfRoot}, {0, kHalfRoot, -kHalfRoot}}},
      {7, 79, 77, {{}, {kHalfRoot, 0, kHalfRoot}, {-kHalfRoot, 0, kHalfRoot}}}};
  constexpr ByRelease<std::string_view> kAttribute{
      {kR10, kGroupAttribute}, {kR11, kRootAttribute}, {kFirstNewCgrLayout, kGroupAttribute}};

  for (const DefaultPlane& plane : kPlanes) {
    scene.Collection(GroupHeader(kAttribute[scene.release], plane.feature), 1);
    NodeHeader header = GlyphHeader({}, scene.release == kR10 ? 0 : plane.body);
    if (scene.release >= kFirstCgrWithBlocks) {
      scene.Leaf(NodeType::kCustom, header, [&](ByteBuffer& bytes) {
        AppendGlyph(bytes.U8(1).U8('V'), plane.surface, plane.glyph, false)
            .Hex(kPlainLineAttribute)
            .Raw(kVisualWhite);
      });
      continue;
    }
    header.attribute = kPlainLineAttribute;
    header.color = kVisualWhite;
    if (scene.release == kR10) header.role = NodeRole::kNone;
    scene.Leaf(NodeType::kOldPlane, header,
               [&](ByteBuffer& bytes) { AppendGlyph(bytes, 0, plane.glyph, false); });
  }
}

}  // namespace norvlumo
