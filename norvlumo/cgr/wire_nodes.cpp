// The nodes of curves and points. Where no part gives them ids, they have fixed ones.
#include "norvlumo/cgr/scene_nodes.h"
#include "norvlumo/cgr/tessellation_values.h"
#include "norvlumo/records/encoders.h"

namespace norvlumo {
namespace {

// The ids of the first curve and of its edge, and the step to those of the next.
constexpr std::uint32_t kFirstCurveId = 128;
constexpr std::uint32_t kEdgeBehindCurve = 10;
constexpr std::uint32_t kIdsOfCurve = 24;

struct PointIds {
  std::uint32_t first, step;
};
constexpr ByRelease<PointIds> kPointIds{{kR10, {0, 0}}, {kR11, {134, 24}}, {kR12, {116, 6}}};

constexpr std::string_view kEndPointAttribute = "000404F9";

ByteBuffer& AppendPoints(ByteBuffer& bytes, std::span<const VisualPoint> points) {
  for (const VisualPoint& point : points) AppendFloats(bytes, point);
  return bytes;
}

void AppendEdge(ByteBuffer& bytes, std::uint32_t id, const CgrPolyline& polyline, std::string_view attribute,
                ByteBuffer& (*appendCount)(ByteBuffer&, std::size_t) = AppendCount) {
  appendCount(bytes.U32(id).Hex(kEdgeCellData), polyline.points.size());
  AppendPoints(bytes.U8(1), polyline.points).Hex(attribute).Raw(polyline.color);
}

void AppendEndPoint(ByteBuffer& bytes, std::uint32_t id, const VisualPoint& point) {
  AppendFloats(bytes.U32(id).Hex("00000501"), point);
}

// The first release has no node for wires: they are bodies without vertices and faces.
void AppendFacelessHead(ByteBuffer& bytes, std::string_view attribute, std::size_t edgeCount) {
  AppendCount(bytes.Hex("000000").Hex(kTolerances).U8(0).Hex(attribute).Hex("FF000000000002"), edgeCount);
}

// Behind its end points.
void AppendFacelessEnd(ByteBuffer& bytes, const VisualColor& color) {
  bytes.Hex("000000000008").Hex(kEndPointAttribute).Raw(color);
}

void WriteFacelessBody(SceneWriter& scene, const CgrVisualRecord& record,
                       std::span<const CgrPolyline> polylines) {
  NodeHeader header = BeginEntityBody(scene, record.body);
  if (scene.isEmbedded && header.id == 0) header.id = polylines.front().elementId;
  scene.Leaf(NodeType::kOldBody, SizeRule::kWithNext, header, [&](ByteBuffer& bytes) {
    AppendFacelessHead(bytes, kSurfaceAttribute, polylines.size());
    for (const CgrPolyline& polyline : polylines)
      AppendEdge(bytes.U8('R'), polyline.elementId, polyline, LineAttributeOf(record));
    // Readers of parts go on to the lists of points.
    scene.isEmbedded ? AppendFacelessEnd(bytes.U8(0), polylines.front().color)
                     : AppendOldBodyEnd(bytes, scene, true);
  });
}

NodeHeader BeginWire(SceneWriter& scene, const KvWBoundingSphere& sphere, std::uint32_t id) {
  if (!scene.isEmbedded) scene.Collection(GroupHeader(kWireAttribute, sphere, 0, 0), 1);
  return {.attribute = kWireAttribute, .sphere = sphere, .id = id};
}

void WritePolylineWireRep(SceneWriter& scene, const CgrVisualRecord& record, const CgrPolyline& polyline,
                          std::uint32_t edgeId) {
  const std::uint32_t id = polyline.elementId;
  const NodeHeader header = BeginWire(scene, PointBounds().Add(polyline.points).Sphere(), id);
  scene.Leaf(NodeType::kWire, scene.LayoutSizeRule(), header, [&](ByteBuffer& bytes) {
    AppendEdge(bytes.Hex(kTolerances).U8(1), edgeId, polyline, LineAttributeOf(record));
    AppendLongCount(bytes, polyline.isInfiniteLine ? 0 : 2);
    if (polyline.isInfiniteLine) return;
    AppendEndPoint(bytes, id + 5, polyline.points.front());
    AppendEndPoint(bytes, id + 8, polyline.points.back());
    bytes.Hex(kEndPointAttribute).Raw(polyline.color);
  });
}

void WriteLineWireRep(SceneWriter& scene, const CgrVisualRecord& record, const CgrPolyline& line,
                      std::uint32_t position) {
  const std::uint32_t id = scene.isEmbedded ? line.elementId : kFirstCurveId + kIdsOfCurve * position;
  NodeHeader header = BeginWire(scene, PointBounds().Add(line.points).Sphere(), id);
  if (line.isAxisLine) {
    header = {.attribute = "001410FF",
              .color = {255, 0, 0, 255},
              .sphere = header.sphere,
              .id = line.elementId,
              .role = NodeRole::kNone};
    return scene.Leaf(NodeType::kAxisLine, SizeRule::kPlain, header, [&](ByteBuffer& bytes) {
      AppendPoints(bytes.Hex("000000000000").U16(2), line.points);
    });
  }
  scene.Leaf(NodeType::kWire, SizeRule::kWithNext, header, [&](ByteBuffer& bytes) {
    AppendEdge(bytes.Hex(kTolerances).U8(1), id + kEdgeBehindCurve, line, LineAttributeOf(record));
    AppendLongCount(bytes, 2);
    AppendEndPoint(bytes, 0, line.points.back());
    AppendEndPoint(bytes, 0, line.points.front());
    bytes.Hex(kEndPointAttribute).Hex("FF000000");
  });
}

void WriteCurvesAsWire(SceneWriter& scene, const CgrVisualRecord& record) {
  const std::vector<CgrPolyline>& curves = record.body.polylines;
  const NodeHeader header = BeginWire(scene, PointBounds().Add(curves).Sphere(), record.body.elementId);
  scene.Leaf(NodeType::kWire, scene.LayoutSizeRule(), header, [&](ByteBuffer& bytes) {
    AppendCount(bytes.Hex(kTolerances), curves.size());
    for (const CgrPolyline& curve : curves)
      AppendEdge(bytes, curve.elementId, curve, LineAttributeOf(record));
    AppendLongCount(bytes, 0);
  });
}

// The vertex at the start of each curve, then the curves.
ByteBuffer CellsOfCurves(const CgrVisualRecord& record) {
  const std::vector<CgrPolyline>& curves = record.body.polylines;
  const auto count = static_cast<std::uint32_t>(curves.size());
  const std::uint32_t body = record.body.elementId;
  const bool isComposite = record.representationType == CgrVisualRecord::kCompositeCurve;
  ByteBuffer cells;
  for (std::uint32_t i = 0; i < count; ++i) {
    const std::uint32_t edge = curves[i].elementId;
    cells.U8('T').U32(isComposite ? body - 1 - 3 * count + 2 * i : i == 0 ? edge + 3 : edge - 3).U16(0);
  }
  for (std::uint32_t i = 0; i < count; ++i) {
    cells.U8('R').U32(isComposite ? body - 1 - count + i : curves[i].elementId);
    cells.Hex(i == 0 || i + 1 == count ? "1200333700000000000000000000000041A00000" : kEdgeCellData);
  }
  return cells;
}

NodeHeader PointsHeader(const SceneWriter& scene, std::string_view attribute, const KvWBoundingSphere& sphere,
                        float screenRadius, std::uint32_t id) {
  const bool hasIds = scene.release > kR10;
  return {.attribute = attribute,
          .sphere = sphere,
          .screenRadius = screenRadius,
          .id = hasIds ? id : 0,
          .role = hasIds ? NodeRole::kGeometry : NodeRole::kNone};
}

void WritePoints(SceneWriter& scene, const NodeHeader& header, SizeRule rule,
                 std::span<const VisualPoint> points, const VisualColor& color) {
  scene.Leaf(NodeType::kCustom, rule, header, [&](ByteBuffer& bytes) {
    AppendPoints(AppendCount(bytes.U8(1).U8('T').Hex("00000000000001"), points.size()), points);
    bytes.Hex("000504FF").Raw(color);
  });
}

// The edges of a wire representation, then their ends. In a body each edge tells its kind.
void AppendWireTessCells(ByteBuffer& bytes, std::span<const CgrPolyline> polylines, bool isBody) {
  constexpr std::uint32_t kStartId = 0xCB, kEndId = 0xCA;
  std::uint32_t id = kFirstCurveId + kEdgeBehindCurve;
  for (const CgrPolyline& polyline : polylines) {
    if (isBody) bytes.U8('R');
    AppendEdge(bytes, std::exchange(id, id + kIdsOfCurve), polyline, kPlainLineAttribute, AppendLongCount);
  }
  AppendLongCount(bytes, 2 * polylines.size());
  for (const CgrPolyline& polyline : polylines) {
    AppendEndPoint(bytes, kStartId, polyline.points.front());
    AppendEndPoint(bytes, kEndId, polyline.points.back());
  }
}

void WriteCloud(SceneWriter& scene, const CgrVisualRecord& record) {
  const std::vector<VisualPoint>& points = record.cloudPoints;
  const NodeHeader header{.attribute = kWireAttribute,
                          .sphere = PointBounds().Add(points).Sphere(),
                          .screenRadius = kGlyphRadius,
                          .id = record.pointId,
                          .role = NodeRole::kNone};
  scene.Leaf(NodeType::kCustom, SizeRule::kWithNext, header, [&](ByteBuffer& bytes) {
    AppendLongCount(bytes.U8(1).U8('T').U32(record.pointId + 1).Hex("000009"), points.size());
    AppendPoints(bytes, points).Hex("000404FF").Raw(record.color);
  });
}

}  // namespace

std::string LineAttributeOf(const CgrVisualRecord& record, std::string_view unstyled) {
  std::string attribute(unstyled);
  if (!record.lineType && !record.lineThickness) return attribute;
  return attribute.replace(
      2, 4, EncodeLineAttributes(record.lineType.value_or(1), record.lineThickness.value_or(1)));
}

void WriteWireRep(SceneWriter& scene, const CgrVisualRecord& record, std::uint32_t position,
                  const CurveEdges& edges) {
  const std::vector<CgrPolyline>& polylines = record.body.wires.front().polylines;
  if (scene.release == kR10) return WriteFacelessBody(scene, record, polylines);
  const CgrPolyline& polyline = polylines.front();
  if (polyline.points.size() == 2) return WriteLineWireRep(scene, record, polyline, position);
  const auto edge = edges.find(polyline.elementId);
  WritePolylineWireRep(scene, record, polyline,
                       edge == edges.end() ? polyline.elementId + kEdgeBehindCurve : edge->second);
}

void WriteCurveSetRep(SceneWriter& scene, const CgrVisualRecord& record) {
  const std::vector<CgrPolyline>& curves = record.body.polylines;
  if (scene.release == kR10) return WriteFacelessBody(scene, record, curves);
  if (scene.IsOldLayout() || curves.size() == 1) return WriteCurvesAsWire(scene, record);

  NodeHeader header = BeginEntityBody(scene, record.body);
  // Meant: around the ends of the first curve.
  header.sphere = PointBounds().Add(std::array{curves[0].points.front(), curves[0].points.back()}).Sphere();
  scene.Leaf(NodeType::kBody, SizeRule::kComplement, header, [&](ByteBuffer& bytes) {
    AppendCount(bytes.Hex("00CDCC4C3E0002").Hex("0104"), curves.size());
    for (const CgrPolyline& curve : curves) AppendFloats(bytes.Hex("050801"), curve.points.front());
    AppendCount(bytes.Hex("000404F8FF000000").Hex("0208"), curves.size());
    for (const CgrPolyline& curve : curves)
      AppendPoints(AppendCount(bytes.U8(3), curve.points.size()).U8(1), curve.points);
    for (const CgrPolyline& curve : curves) bytes.Hex(LineAttributeOf(record)).Raw(curve.color);
    scene.Identify(CellsOfCurves(record));
  });
}

void WritePointRep(SceneWriter& scene, const CgrVisualRecord& record, std::uint32_t position) {
  const KvWBoundingSphere place{0, {record.point[0], record.point[1], record.point[2]}};
  if (!scene.isEmbedded) scene.Collection(GroupHeader(kGroupAttribute, place, 1, record.pointId), 1);
  if (!record.cloudPoints.empty()) return WriteCloud(scene, record);
  const auto [first, step] = kPointIds[scene.release];
  const std::uint32_t id = scene.isEmbedded ? record.pointId : first + step * position;
  WritePoints(scene, PointsHeader(scene, kGroupAttribute, place, 1, id), SizeRule::kWithNext,
              {&record.point, 1}, record.color);
}

void WriteWireTessPoints(SceneWriter& scene, const KvWBoundingSphere& sphere,
                         std::span<const VisualPoint> points, const VisualColor& color, bool isLast) {
  WritePoints(scene, PointsHeader(scene, kSurfaceAttribute, sphere, 0, kPointIds[scene.release].first),
              isLast ? SizeRule::kComplement : SizeRule::kWithNext, points, color);
}

void WriteWireTessPolylines(SceneWriter& scene, const KvWBoundingSphere& sphere,
                            std::span<const CgrPolyline> polylines, const VisualColor& color) {
  // Readers find the end of a body by its size alone, and take that to count the next node's first byte.
  const bool isBody = scene.release == kR10;
  const auto appendContent = [&](ByteBuffer& bytes) {
    if (isBody) {
      AppendFacelessHead(bytes, kGroupAttribute, polylines.size());
      AppendWireTessCells(bytes, polylines, true);
      AppendFacelessEnd(bytes, color);
    } else {
      AppendCount(bytes.Hex(kTolerances), polylines.size());
      AppendWireTessCells(bytes, polylines, false);
      bytes.Hex(kEndPointAttribute).Raw(color);
    }
  };
  scene.Leaf(isBody ? NodeType::kOldBody : NodeType::kWire,
             isBody ? SizeRule::kWithNext : SizeRule::kComplement,
             {.attribute = kWireAttribute, .sphere = sphere, .id = kFirstCurveId}, appendContent);
}

}  // namespace norvlumo
