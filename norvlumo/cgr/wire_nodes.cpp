// The nodes of curves and points. Where no part gives them ids, they have fixed ones.
#include "norvlumo/cgr/scene_nodes.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// The ids of the first curve and of its edge, and the step to those of the next.
constexpr std::uint32_t kFirstCurveId = 128;
constexpr std::uint32_t kEdgeAfterCurve = 10;
// The first curve has 128 and its edge 138, the second 152 and 162.
constexpr std::uint32_t kIdsOfCurve = 24;

// The point at position p gets first + step * p, so with 116 and 6 the one at position 2 gets 128.
struct PointIds {
  std::uint32_t first, step;
};
constexpr ByRelease<PointIds> kPointIds{{kR10, {0, 0}}, {kR11, {134, 24}}, {kR12, {116, 6}}};

constexpr std::string_view kEndPointAttribute = "000404F9";

ByteBuffer& AppendPoints(ByteBuffer& bytes, std::span<const VisualPoint> points) {
  for (const VisualPoint& point : points) AppendFloats(bytes, point);
  return bytes;
}

ByteBuffer& AppendShapeOf(ByteBuffer& bytes, const CgrPolyline& polyline, Release release) {
  // Two points without a known shape are taken for a straight line. A known shape stays even with
  // two points, so a curve sampled that coarsely does not become a line.
  const bool isLine = polyline.points.size() == 2 && polyline.shape.kind == ExactShape::kUnknown;
  return AppendShape(bytes, isLine ? ExactShape{ExactShape::kLine} : polyline.shape, release, true);
}

void AppendEdge(ByteBuffer& bytes, std::uint32_t id, const CgrPolyline& polyline, std::string_view attribute,
                Release release) {
  AppendCount(AppendShapeOf(bytes.U32(id), polyline, release), polyline.points.size());
  AppendPoints(bytes.U8(1), polyline.points).Hex(attribute).Raw(polyline.color);
}

void AppendEndPoint(ByteBuffer& bytes, std::uint32_t id, const VisualPoint& point) {
  AppendFloats(bytes.U32(id).Hex("00000501"), point);
}

// The first release has no node for wires: they are bodies without vertices and faces.
void AppendFacelessHead(ByteBuffer& bytes, std::string_view attribute, std::size_t edgeCount) {
  // The head ends with the count of edges, so exactly that many edges have to follow directly.
  AppendCount(bytes.Hex("000000").Hex(kTolerances).U8(0).Hex(attribute).Hex("FF000000000002"), edgeCount);
}

// After its end points.
void AppendFacelessEnd(ByteBuffer& bytes, const VisualColor& color = kVisualBlack) {
  bytes.Hex("000000000008").Hex(kEndPointAttribute).Raw(color);
}

// Widens the extent of the body's header by the curves and computes a new sphere only if the
// present one fails the test against that extent. The first curve alone decides whether the node
// is unbounded, so the list must not be empty.
NodeHeader BeginCurves(SceneWriter& scene, const CBodyCGR& body, std::span<const CgrPolyline> curves) {
  NodeHeader header = BeginEntityBody(scene, body);
  header.extent.AddAll(curves);
  if (!header.extent.IsReachedBy(header.sphere)) header.sphere = header.extent.Sphere();
  if (curves.front().isInfiniteLine) header.flags[0] = kUnbounded;
  return header;
}

void WriteFacelessBody(SceneWriter& scene, const CgrVisualRecord& record,
                       std::span<const CgrPolyline> polylines) {
  NodeHeader header = BeginCurves(scene, record.body, polylines);
  if (scene.isEmbedded && header.id == 0) header.id = polylines.front().elementId;
  scene.Leaf(NodeType::kOldBody, header, [&](ByteBuffer& bytes) {
    AppendFacelessHead(bytes, kSurfaceAttribute, polylines.size());
    for (const CgrPolyline& polyline : polylines)
      AppendEdge(bytes.U8('R'), polyline.elementId, polyline, LineAttributeOf(record), scene.release);
    // The zero stands where AppendWireTessCells writes the count of end points, so none follow
    // here.
    AppendFacelessEnd(bytes.U8(0));
  });
}

// Changes the scene besides giving the header: outside a part it opens a collection for one child,
// so exactly one leaf must be written after each call.
NodeHeader BeginWire(SceneWriter& scene, const PointBounds& extent, std::uint32_t id) {
  if (!scene.isEmbedded) scene.Collection(GroupHeader(kWireAttribute, 0), 1);
  return {.attribute = kWireAttribute, .sphere = extent.Sphere(), .extent = extent, .id = id};
}

// With its two ends, unless it has none.
void WriteWire(SceneWriter& scene, const NodeHeader& header, const CgrVisualRecord& record,
               const CgrPolyline& polyline, const CurveCells& cells) {
  scene.Leaf(NodeType::kWire, header, [&](ByteBuffer& bytes) {
    AppendEdge(bytes.Hex(kTolerances).U8(1), cells.edge, polyline, LineAttributeOf(record), scene.release);
    // The count must agree with the end points below. An infinite line has neither them nor the
    // attribute and colour that follow them.
    AppendLongCount(bytes, polyline.isInfiniteLine ? 0 : 2);
    if (polyline.isInfiniteLine) return;
    // The last point goes first, with the second vertex id; each id must stay with its own point.
    AppendEndPoint(bytes, cells.vertices[1], polyline.points.back());
    AppendEndPoint(bytes, cells.vertices[0], polyline.points.front());
    bytes.Hex(kEndPointAttribute).Raw(kVisualBlack);
  });
}

// Unlike the wires from BeginWire it gets no collection around it, and a fixed colour in place of
// its own. The count written is 2 in every case, so the line must have exactly two points.
void WriteAxisLine(SceneWriter& scene, const CgrPolyline& line) {
  const PointBounds extent = PointBounds().Add(line.points);
  const NodeHeader header{.attribute = "001410FF",
                          .color = {255, 0, 0, 255},
                          .sphere = extent.Sphere(),
                          .extent = extent,
                          .id = line.elementId,
                          .role = NodeRole::kNone};
  scene.Leaf(NodeType::kAxisLine, header,
             [&](ByteBuffer& bytes) { AppendPoints(bytes.Hex("000000000000").U16(2), line.points); });
}

void WriteCurvesAsWire(SceneWriter& scene, const CgrVisualRecord& record) {
  const std::vector<CgrPolyline>& curves = record.body.polylines;
  const NodeHeader header = BeginWire(scene, PointBounds().AddAll(curves), record.body.elementId);
  scene.Leaf(NodeType::kWire, header, [&](ByteBuffer& bytes) {
    AppendCount(bytes.Hex(kTolerances), curves.size());
    for (const CgrPolyline& curve : curves)
      AppendEdge(bytes, curve.elementId, curve, LineAttributeOf(record), scene.release);
    // No end points follow, however many curves the wire has.
    AppendLongCount(bytes, 0);
  });
}

// The vertex at the start of each curve, then the curves.
ByteBuffer CellsOfCurves(const CgrVisualRecord& record, Release release) {
  const std::vector<CgrPolyline>& curves = record.body.polylines;
  const auto count = static_cast<std::uint32_t>(curves.size());
  const std::uint32_t body = record.body.elementId;
  // The ids of a composite curve are counted back from that of the body. With body 100 and three
  // curves the vertices get 90, 92 and 94 and the edges 96, 97 and 98. The numbers are unsigned,
  // so the body id must be greater than three times the count.
  const bool isComposite = record.representationType == CgrVisualRecord::kCompositeCurve;
  ByteBuffer cells;
  for (std::uint32_t i = 0; i < count; ++i) {
    const std::uint32_t edge = curves[i].elementId;
    // In other sets the vertex id comes from that of the curve: the first adds 3 and later ones
    // subtract it, so edges 50 and 60 have the vertices 53 and 57.
    cells.U8('T').U32(isComposite ? body - 1 - 3 * count + 2 * i : i == 0 ? edge + 3 : edge - 3).U16(0);
  }
  for (std::uint32_t i = 0; i < count; ++i) {
    cells.U8('R').U32(isComposite ? body - 1 - count + i : curves[i].elementId);
    AppendShapeOf(cells, curves[i], release);
  }
  return cells;
}

NodeHeader PointsHeader(const SceneWriter& scene, std::string_view attribute,
                        std::span<const VisualPoint> points, std::uint32_t id) {
  // The first release keeps neither id nor role for points, so an id passed in is dropped there.
  const bool hasIds = scene.release > kR10;
  const PointBounds extent = PointBounds().Add(points);
  return {.attribute = attribute,
          .sphere = extent.Sphere(),
          .extent = extent,
          .id = hasIds ? id : 0,
          .role = hasIds ? NodeRole::kGeometry : NodeRole::kNone};
}

void WritePoints(SceneWriter& scene, const NodeHeader& header, std::span<const VisualPoint> points,
                 const VisualColor& color) {
  scene.Leaf(NodeType::kCustom, header, [&](ByteBuffer& bytes) {
    AppendPoints(AppendCount(bytes.U8(1).U8('T').Hex("00000000000001"), points.size()), points);
    bytes.Hex("000504FF").Raw(color);
  });
}

// The edges of a wire representation, then their ends. In a body each edge tells its kind.
void AppendWireTessCells(ByteBuffer& bytes, std::span<const CgrPolyline> polylines, bool isBody,
                         Release release) {
  constexpr std::uint32_t kStartId = 0xCB, kEndId = 0xCA;
  // Edges get 138, 162, 186 and so on, whereas all start points share one id and all end points
  // another.
  std::uint32_t id = kFirstCurveId + kEdgeAfterCurve;
  for (const CgrPolyline& polyline : polylines) {
    if (isBody) bytes.U8('R');
    AppendEdge(bytes, std::exchange(id, id + kIdsOfCurve), polyline, kPlainLineAttribute, release);
  }
  // Two ends for each polyline, so three polylines give 6. The loop below reads front and back, so
  // none may be empty.
  AppendLongCount(bytes, 2 * polylines.size());
  for (const CgrPolyline& polyline : polylines) {
    AppendEndPoint(bytes, kStartId, polyline.points.front());
    AppendEndPoint(bytes, kEndId, polyline.points.back());
  }
}

void WriteCloud(SceneWriter& scene, const CgrVisualRecord& record) {
  const std::vector<VisualPoint>& points = record.cloudPoints;
  const PointBounds extent = PointBounds().Add(points);
  const NodeHeader header{.attribute = kWireAttribute,
                          .sphere = extent.Sphere(),
                          .screenRadius = kGlyphRadius,
                          .extent = extent,
                          .id = record.pointId,
                          .role = NodeRole::kNone};
  scene.Leaf(NodeType::kCustom, header, [&](ByteBuffer& bytes) {
    AppendCount(bytes.U8(1).U8('T').U32(record.pointId + 1).Hex("000009"), points.size());
    AppendPoints(bytes, points).Hex("000404FF").Raw(record.color);
  });
}

}  // namespace

// Characters 2 to 5, the second and third byte in hex, are exchanged for the encoded style, and
// the rest of unstyled stays. If only the type or only the thickness is set, the other counts as
// 1. With neither, the text is returned as it was.
std::string LineAttributeOf(const CgrVisualRecord& record, std::string_view unstyled) {
  std::string attribute(unstyled);
  if (!record.lineType && !record.lineThickness) return attribute;
  return attribute.replace(
      2, 4, EncodeLineAttributes(record.lineType.value_or(1), record.lineThickness.value_or(1)));
}

void WriteWireRep(SceneWriter& scene, const CgrVisualRecord& record, std::uint32_t position,
                  const CurveCellsById& edges) {
  // The body must have a wire, and that wire a polyline. The first release writes all polylines of
  // the wire, later ones only the first.
  const std::vector<CgrPolyline>& polylines = record.body.wires.front().polylines;
  if (scene.release == kR10) return WriteFacelessBody(scene, record, polylines);
  const CgrPolyline& polyline = polylines.front();
  if (polyline.isAxisLine) return WriteAxisLine(scene, polyline);
  // Outside a part a polyline of two points is numbered by position: position 2 gives the curve
  // 176 and, if the map has no entry for it, the edge 186. In a part, or with more points, the
  // element id serves for the node and the search.
  const bool hasFixedId = !scene.isEmbedded && polyline.points.size() == 2;
  const std::uint32_t id = hasFixedId ? kFirstCurveId + kIdsOfCurve * position : polyline.elementId;
  const auto cells = edges.find(id);
  NodeHeader header = BeginWire(scene, PointBounds().Add(polyline.points), id);
  if (polyline.isInfiniteLine) header.flags[0] = kUnbounded;
  WriteWire(scene, header, record, polyline,
            cells == edges.end() ? CurveCells{.edge = id + kEdgeAfterCurve} : cells->second);
}

void WriteCurveSetRep(SceneWriter& scene, const CgrVisualRecord& record) {
  const std::vector<CgrPolyline>& curves = record.body.polylines;
  if (scene.release == kR10) return WriteFacelessBody(scene, record, curves);
  // A body is built only for several curves in the newer layout.
  if (scene.IsOldLayout() || curves.size() == 1) return WriteCurvesAsWire(scene, record);

  const NodeHeader header = BeginCurves(scene, record.body, curves);
  scene.Leaf(NodeType::kBody, header, [&](ByteBuffer& bytes) {
    AppendCount(bytes.Hex("00CDCC4C3E0002").Hex("0104"), curves.size());
    // One vertex for each curve, at its start. Vertices, curves, attributes and the ids from
    // CellsOfCurves are written in separate runs, all in the order of the list, so that they match
    // by position.
    for (const CgrPolyline& curve : curves) AppendFloats(bytes.Hex("050801"), curve.points.front());
    AppendCount(bytes.Hex("000404F8FF000000").Hex("0208"), curves.size());
    for (const CgrPolyline& curve : curves)
      AppendPoints(AppendCount(bytes.U8(3), curve.points.size()).U8(1), curve.points);
    for (const CgrPolyline& curve : curves) bytes.Hex(LineAttributeOf(record)).Raw(curve.color);
    scene.Identify(CellsOfCurves(record, scene.release));
  });
}

void WritePointRep(SceneWriter& scene, const CgrVisualRecord& record, std::uint32_t position) {
  if (!scene.isEmbedded) scene.Collection(GroupHeader(kGroupAttribute, record.pointId), 1);
  // A cloud takes precedence, and the single point of the record is then left out.
  if (!record.cloudPoints.empty()) return WriteCloud(scene, record);
  const auto [first, step] = kPointIds[scene.release];
  const std::uint32_t id = scene.isEmbedded ? record.pointId : first + step * position;
  NodeHeader header = PointsHeader(scene, kGroupAttribute, {&record.point, 1}, id);
  header.screenRadius = 1;
  WritePoints(scene, header, {&record.point, 1}, record.color);
}

void WriteWireTessPoints(SceneWriter& scene, const KvWBoundingSphere& sphere,
                         std::span<const VisualPoint> points, const VisualColor& color) {
  NodeHeader header = PointsHeader(scene, kSurfaceAttribute, points, kPointIds[scene.release].first);
  // The sphere of the host replaces the computed one, while the extent stays that of the points.
  header.sphere = sphere;
  WritePoints(scene, header, points, color);
}

void WriteWireTessPolylines(SceneWriter& scene, const KvWBoundingSphere& sphere,
                            std::span<const CgrPolyline> polylines, const VisualColor& color) {
  // The first release takes the wires as a body without faces, so this one flag has to choose
  // head, cells, end and node type together.
  const bool isBody = scene.release == kR10;
  const auto appendContent = [&](ByteBuffer& bytes) {
    if (isBody) {
      AppendFacelessHead(bytes, kGroupAttribute, polylines.size());
      AppendWireTessCells(bytes, polylines, true, scene.release);
      AppendFacelessEnd(bytes, color);
    } else {
      AppendCount(bytes.Hex(kTolerances), polylines.size());
      AppendWireTessCells(bytes, polylines, false, scene.release);
      bytes.Hex(kEndPointAttribute).Raw(color);
    }
  };
  scene.Leaf(isBody ? NodeType::kOldBody : NodeType::kWire,
             {.attribute = kWireAttribute,
              .sphere = sphere,
              .extent = PointBounds().AddAll(polylines),
              .id = kFirstCurveId},
             appendContent);
}

}  // namespace norvlumo
