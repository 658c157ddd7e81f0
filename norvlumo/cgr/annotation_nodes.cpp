// An annotation, like a view plane, is a bag of two drawings. Each drawing has a place in space and groups of
// primitives.
#include <initializer_list>

#include "norvlumo/cgr/annotations.h"

namespace norvlumo {
namespace {

// How the head of a node ends.
constexpr std::string_view kPlainHead = "00000404FDFF0000000100";
// Picks the second drawing of an annotation, the first of a view plane and each leader group. The
// constructor also ends the head of the outer node with it.
constexpr std::string_view kMarkedHead = "00000404FDFF0000000300";
// Follows the line and again the arrow of an axis, in the place where AppendPrimitiveColor puts a
// color for other primitives.
constexpr std::string_view kAxisAttribute = "002404F5FF000000";
constexpr ByRelease<std::string_view> kDrawingTail{{kR10, ""}, {kR15, "000000"}};

// The size of a group counts itself, its head and the first byte of what follows.
constexpr std::size_t kGroupFrameSize = 41;

// Writes one node. The constructor already appends its opening, so a composer must be followed by
// exactly one call of Annotation or ViewPlane. It keeps references to the buffer and the sphere,
// which must outlive it.
class NodeComposer {
public:
  NodeComposer(ByteBuffer& bytes, const KvWBoundingSphere& sphere, Release release)
      : bytes_(bytes), sphere_(sphere), release_(release) {
    Sphere(bytes_.U8(0x62).Hex(kMarkedHead));
  }

  // The first drawing holds the graphics and the frame, the second one group for each leader. Of
  // the plane only the origin is used, at the end of the first drawing.
  void Annotation(const KvWCGRAnnotation& annotation, const KvWCGRViewPlane& plane) {
    const auto graphics = HostItems(annotation.primitives, annotation.primitiveCount);
    const auto frame = HostItems(annotation.frame.shapes, annotation.frame.shapeCount);
    const auto leaders = HostItems(annotation.leaders, annotation.leaderCount);
    bytes_.Hex("00000000FF03000000").Hex("FF02000000");

    // The group count is written before the groups, so it must leave out just those that
    // PrimitiveGroup skips for being empty.
    BeginDrawing(kPlainHead, annotation.transformation, {0, 0, 0, 1e6F}, true,
                 (graphics.empty() ? 0U : 1U) + (frame.empty() ? 0U : 1U));
    PrimitiveGroup("00000404FDFF0000000200000000BF0000003F000000BF0000003F00000000", graphics);
    PrimitiveGroup("00000404FDFF0000000100000000C01CAE7241442C4CC08069DB4000000000", frame);
    EndDrawing(plane.firstTransformation, kDrawingTail[release_]);

    BeginDrawing(kMarkedHead, annotation.transformation, {1e6F, 0, 0, 0}, true, leaders.size());
    for (const KvWCGRLeader& leader : leaders) LeaderGroup(leader);
    EndDrawing({}, release_ < kFirstPackedAnnotations ? kDrawingTail[release_] : "");
  }

  // With a frame and axis lines the first drawing announces 1 + 2 = 3 groups, the frame and axes 0
  // and 1, and the second drawing one, axis 2. These counts must match the conditions under which
  // the groups are written.
  void ViewPlane(const KvWCGRViewPlane& plane) {
    bytes_.Hex("00000000FFFF000000").Hex("FF02000000");

    BeginDrawing(kMarkedHead, plane.firstTransformation, {0, 30, 0, 30}, false,
                 (plane.isViewFrame ? 1U : 0U) + (plane.isAxisLines ? 2U : 0U));
    if (plane.isViewFrame) FrameGroup(plane.frame);
    for (const int axis : {0, 1}) AxisGroup(plane, axis);
    EndDrawing(plane.firstTransformation, kDrawingTail[release_]);

    BeginDrawing(kPlainHead, plane.secondTransformation, {0, 10, 0, 0}, false, plane.isAxisLines ? 1 : 0);
    AxisGroup(plane, 2);
    EndDrawing(plane.firstTransformation, kDrawingTail[release_]);
  }

private:
  void Sphere(ByteBuffer& bytes) const { AppendFloats(bytes.F32(sphere_.radius).F32(0), sphere_.center); }

  // The last column is always that of a rigid motion.
  void Matrix(const CgrMatrix& matrix) {
    // Writes 16 floats: three elements of each row, then 0, or 1 after the last row. The fourth
    // element of a row in the value is ignored.
    for (std::size_t row = 0; row < 4; ++row)
      AppendFloats(bytes_, std::span(matrix.elements).subspan(4 * row, 3)).F32(row == 3 ? 1 : 0);
  }

  // The node that places it, and the bag inside that.
  void BeginDrawing(std::string_view head, const CgrMatrix& place, std::initializer_list<float> box,
                    bool hasIdentity, std::size_t groupCount) {
    Sphere(bytes_.Hex("0089").Hex(head));
    bytes_.Hex("00000000FFFF000001");
    Matrix(place);
    AppendFloats(bytes_.Hex("FF01000000").Hex("0070").Hex(head), box).F32(0).U8(hasIdentity);
    if (hasIdentity) Matrix({});
    AppendLongCount(bytes_, groupCount);
  }

  // With the origin of a plane.
  void EndDrawing(const CgrMatrix& plane, std::string_view tail) {
    // Elements 12 to 14 are the translation, the last row that Matrix writes.
    AppendFloats(bytes_.U8(0), std::span(plane.elements).subspan(12, 3)).Hex(tail);
  }

  // The content gives the group's size.
  template <typename Content>
  void Group(Content content) {
    // The size is unknown until the content is written, so a zero holds its place, and its
    // position is kept for the patch.
    const std::size_t sizeField = bytes_.Hex("0071FF").Size();
    bytes_.U32(0);
    const auto size = static_cast<std::uint32_t>(content());
    // The complement is stored: a size of 86 becomes 0xFFFFFFA9.
    bytes_.Patch(sizeField, ~size);
  }

  void PrimitiveGroup(std::string_view head, std::span<KvWCGRGraphicPrimitive* const> primitives) {
    if (primitives.empty()) return;
    Group([&] {
      std::size_t size = kGroupFrameSize;
      AppendLongCount(bytes_.Hex(head), primitives.size());
      for (const KvWCGRGraphicPrimitive* primitive : primitives) {
        // An arrow is still written here; only its size is left out. A circle of 73 and an arrow
        // give 41 + 73 = 114.
        const std::size_t own = WriteGraphicPrimitive(bytes_, *primitive, release_);
        if (primitive->primitiveType != kCgrArrow) size += own;  // meant
      }
      return size;
    });
  }

  void LeaderGroup(const KvWCGRLeader& leader) {
    Group([&] {
      bytes_.Hex(kMarkedHead).Hex("8B4121C1A7BA91416EB146C1885898BF00000000").U8(2);
      const std::size_t lineSize = AppendPolyLine(bytes_, leader.line, release_, AppendCount);
      AppendPrimitiveColor(bytes_, leader.line.color);
      const std::size_t arrowSize = AppendArrow(bytes_, leader.arrow);
      AppendPrimitiveColor(bytes_, leader.line.color);
      // The count of 2 takes one byte. A line of two points and an arrow with a direction give 37
      // + 37 + 41 = 115.
      return kGroupFrameSize - sizeof(std::uint32_t) + lineSize + arrowSize;  // its count is short
    });
  }

  void FrameGroup(const KvWCGR2DRectangle& frame) {
    Group([&] {
      AppendRectangle(bytes_.Hex("00000404FDFF0000000200").Hex("000000BF0000003F000000BF0000003F0000000001"),
                      frame);
      bytes_.Hex("00040CFBFF000000");
      return 86;
    });
  }

  // The size is measured, not summed, so it includes the byte that AppendPolyLine adds from V5R18:
  // the 111 below then becomes 112.
  void AxisGroup(const KvWCGRViewPlane& plane, int axis) {
    if (!plane.isAxisLines) return;
    Group([&] {
      const std::size_t start = bytes_.Size();
      bytes_.Hex("00002404F5FF0000000100").Hex("000000000000F04100000000000000000000000002");
      AppendPolyLine(bytes_, plane.axisLines[axis], release_);
      AppendArrow(bytes_.Hex(kAxisAttribute), plane.arrowSymbols[axis], true);
      // 111 for a line of two points and an arrow with a direction before V5R18: it doesn't count itself.
      return bytes_.Hex(kAxisAttribute).Size() - start + 1;
    });
  }

  ByteBuffer& bytes_;
  const KvWBoundingSphere& sphere_;
  Release release_;
};

}  // namespace

void AppendAnnotationNode(ByteBuffer& bytes, const KvWCGRAnnotation& annotation, const KvWCGRViewPlane& plane,
                          Release release) {
  NodeComposer(bytes, annotation.boundingSphere, release).Annotation(annotation, plane);
}

void AppendViewPlaneNode(ByteBuffer& bytes, const KvWCGRViewPlane& plane, Release release) {
  NodeComposer(bytes, plane.boundingSphere, release).ViewPlane(plane);
}

}  // namespace norvlumo
