/*
 * Turns the reader's tree into plain values that a test can compare with what was said. The
 * SeenNode constructor copies a node's properties, gathers points from its result by the kind of
 * entity, and then builds its children in the same way, down the whole tree. Faces and curves both
 * end in the Add for one edge, which yields ends and a middle. FindCell goes the other way, from
 * such points back to the cell that was drawn, by comparing their mean with the recorded centres.
 */
#include "tests/memory/part/seen_part.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace norvlumo::memory {
namespace {

KvWVector VectorOf(const Coordinates& point) { return {point[0], point[1], point[2]}; }

// A colour counts only if the call succeeds and also reports that one is set; otherwise the result
// is empty.
template <typename Entity>
std::optional<KvRgb> ColorOf(const Entity& entity) {
  KvRgb color;
  bool isSet = false;
  return entity.GetColor(color, isSet) == 1 && isSet ? std::optional(color) : std::nullopt;
}

std::optional<int> TransparencyOf(const CKvEntity& entity) {
  std::int32_t transparency = 0;
  return entity.GetTransparency(transparency) ? std::optional(transparency) : std::nullopt;
}

void Add(const CKvSkin& skin, SeenNode& node) {
  // A skin with a reference frame gives just the frame's origin as its point, and no faces.
  if (const std::optional<CKvSkin::Frame> frame = skin.GetReferenceFrame()) {
    node.points.push_back(VectorOf(frame->origin));
    return;
  }
  for (const auto& face : skin.GetFaces()) {
    if (!face) continue;
    SeenFace& seen = node.faces.emplace_back();
    seen.tag = face->GetTag();
    // The node takes the colour of the last face, even if that face has none, which then clears an
    // earlier one.
    seen.color = node.color = ColorOf(*face);
    seen.transparency = TransparencyOf(*face);
    // The overloads in the unnamed namespace hide those of the header, so the latter are called
    // with their namespace.
    memory::Add(*face, seen.points);
    node.points.insert(node.points.end(), seen.points.begin(), seen.points.end());
  }
}

void Add(const CKvEntity& member, SeenNode& node) {
  if (const auto* point = dynamic_cast<const CKvPointEntity*>(&member)) {
    if (Coordinates at{}; point->GetCoordinates(at) == 1) node.points.push_back(VectorOf(at));
    node.color = ColorOf(*point);
  } else if (const auto* curve = dynamic_cast<const CKvCompositeCurve*>(&member)) {
    std::optional<std::array<KvWVector, 2>> ends;
    for (const auto& segment : curve->GetSegments()) {
      if (!segment) continue;
      // Each segment that can be evaluated adds its start. For segments A-B and B-C the corners
      // become A, B and, after the loop, C. If the last segment has no ends, no closing corner is
      // added.
      if ((ends = memory::Add(*segment, node.points))) node.corners.push_back(ends->front());
      node.color = ColorOf(*segment);
      const std::unique_ptr<CKvCurve> shape = segment->CreateCurve();
      if (const auto* line = dynamic_cast<const CKvLine*>(shape.get())) node.lineKind = line->GetLineKind();
    }
    if (ends) node.corners.push_back(ends->back());
  } else if (const auto* skin = dynamic_cast<const CKvSkin*>(&member)) {
    Add(*skin, node);
  } else if (const auto* solid = dynamic_cast<const CKvSolid*>(&member)) {
    for (int i = 0; i < solid->GetBodyCount(); ++i) {
      const auto volume = solid->GetBody(i);
      for (int k = 0; k < volume->GetSkinCount(); ++k) Add(*volume->GetSkin(k), node);
    }
  }
}

}  // namespace

// The middle is added even if an end is missing, but the ends go in only as a pair, and without
// both the result is empty.
std::optional<std::array<KvWVector, 2>> Add(const CKvCurveSegment& edge, std::vector<KvWVector>& points) {
  Coordinates start{}, end{}, middle{};
  const bool isWhole = edge.GetStartPoint(start) == 1 && edge.GetEndPoint(end) == 1;
  if (isWhole) points.insert(points.end(), {VectorOf(start), VectorOf(end)});
  if (edge.GetMidPoint(middle) == 1) points.push_back(VectorOf(middle));
  return isWhole ? std::optional(std::array{VectorOf(start), VectorOf(end)}) : std::nullopt;
}

void Add(const CKvFace& face, std::vector<KvWVector>& points) {
  for (const auto& loop : face.GetLoops()) {
    for (const auto& edge : loop->GetSegments()) {
      if (edge) Add(*edge, points);
    }
  }
}

// A square face from (0, 0) to (2, 2) gives each corner twice and each edge's middle once, 12
// points with the mean (1, 1). The centre recorded for a cell must be this same mean, to within
// 0.01. The first match wins, and no points give -1.
int FindCell(const std::vector<Cell>& cells, const std::vector<KvWVector>& points) {
  if (points.empty()) return -1;
  KvWVector mean;
  const auto count = static_cast<double>(points.size());
  for (const auto& [x, y, z] : points) {
    mean = {mean.x + x / count, mean.y + y / count, mean.z + z / count};
  }
  const auto isAt = [&](const KvWVector& at) {
    return std::hypot(mean.x - at.x, mean.y - at.y, mean.z - at.z) < 0.01;
  };
  const auto found = std::ranges::find_if(cells, isAt, &Cell::centre);
  return found == cells.end() ? -1 : static_cast<int>(found - cells.begin());
}

SeenNode::SeenNode(const CKvNodeObject& node)
    : name(node.GetName().value_or("")),
      isBody(node.GetType() == CKvNodeObject::kBody || node.GetType() == CKvNodeObject::kGeometricalSet),
      isShown(node.IsShown() == 1),
      layer(node.GetLayer()),
      colorInTree(ColorOf(node)),
      transparencyInTree(TransparencyOf(node)),
      color(colorInTree),
      result(node.GetResultEntity()) {
  if (const auto* group = dynamic_cast<const CKvGroup*>(result)) {
    for (const auto& member : group->GetMembers()) {
      if (member) Add(*member, *this);
    }
  } else if (const auto* cloud = dynamic_cast<const CKvCloudBody*>(result)) {
    std::vector<double> coordinates;
    cloud->GetPoints(coordinates);
    // Three numbers make a point, and an incomplete rest is dropped: 7 numbers give two points.
    for (std::size_t i = 0; i + 2 < coordinates.size(); i += 3) {
      points.push_back({coordinates[i], coordinates[i + 1], coordinates[i + 2]});
    }
  }
  for (int i = 0; i < node.GetChildCount(); ++i) {
    if (const auto child = node.GetChild(i)) children.emplace_back(*child);
  }
}

}  // namespace norvlumo::memory
