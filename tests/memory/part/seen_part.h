// What the reader's tree tells of a part: bodies, and features with the points of their geometry.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "norvlumo/reader.h"
#include "tests/memory/part/model.h"

namespace norvlumo::memory {

// The ends and middles of all edges that can be evaluated. Of one edge it gives the ends.
std::optional<std::array<KvWVector, 2>> Add(const CKvCurveSegment& edge, std::vector<KvWVector>& points);
void Add(const CKvFace& face, std::vector<KvWVector>& points);

// The position of the face or edge with these points; -1 for none.
int FindCell(const std::vector<Cell>& cells, const std::vector<KvWVector>& points);

struct SeenFace {
  int tag = 0;
  std::vector<KvWVector> points;
  std::optional<KvRgb> color;
  std::optional<int> transparency;
};

struct SeenNode {
  std::string name;
  bool isBody = false;
  bool isShown = false;
  int layer = -1;
  std::optional<KvRgb> colorInTree;
  std::optional<int> transparencyInTree;
  std::optional<KvRgb> color;  // of a curve or point, that of its geometry
  CKvEntity* result = nullptr;
  std::vector<KvWVector> points;
  std::vector<KvWVector> corners;  // the starts of a curve's segments, and the end of the last
  std::optional<CKvLine::Kind> lineKind;
  std::vector<SeenFace> faces;
  std::vector<SeenNode> children;

  explicit SeenNode(const CKvNodeObject& node);
};

}  // namespace norvlumo::memory
