/*
 * Answers queries about annotations and view planes by walking to fixed places in their node trees
 * and checking the node type at each step. The lookup helpers pass null along, so a missing part
 * anywhere ends as null, which HandOut turns into false. Pointers handed out lead into the trees
 * and strings held here, so they last only as long as these stay unchanged. SetRoot also lays out
 * a running index of the primitives, on which the count and the access by index of an annotation
 * rest.
 */
#include "norvlumo/reader/cgr/annotations/annotation_set.h"

#include <algorithm>

namespace {

using Node = CKvCGRReps;
using Primitive = CKvCGRGraphicPrimitive;

const Node* OfType(const Node* node, Node::Type type) {
  return node != nullptr && node->GetType() == type ? node : nullptr;
}

// Takes null for the node, so that calls can be nested without a check between them.
const Node* ChildOfType(const Node* node, std::int32_t index, Node::Type type) {
  return node == nullptr ? nullptr : OfType(node->GetChild(index), type);
}

const Node* RootBag(const std::unique_ptr<Node>& root) { return OfType(root.get(), Node::k3DBag); }

// The 2D bag in a plane of the root.
const Node* PlaneContent(const std::unique_ptr<Node>& root, std::int32_t plane) {
  return ChildOfType(ChildOfType(RootBag(root), plane, Node::k2DTo3D), 0, Node::k2DBag);
}

// The 2D bag of each child of the root, null where it has none. A 3D bag may stand between.
std::vector<const Node*> Drawings(const std::unique_ptr<Node>& root) {
  std::vector<const Node*> drawings;
  for (std::int32_t i = 0; RootBag(root) != nullptr && i < root->GetChildCount(); ++i) {
    const Node* plane = root->GetChild(i);
    // Only the first child of such a bag is looked at.
    if (plane->GetType() == Node::k3DBag) plane = ChildOfType(plane, 0, Node::k2DTo3D);
    drawings.push_back(ChildOfType(plane, 0, Node::k2DBag));
  }
  return drawings;
}

// Of a custom node that has exactly so many.
const Primitive* PrimitiveOf(const Node* bag, std::int32_t child, std::int32_t count, std::int32_t index) {
  const Node* custom = ChildOfType(bag, child, Node::k2DCustom);
  const Primitive* primitive = nullptr;
  if (custom != nullptr && custom->GetPrimitiveCount() == count) custom->GetPrimitive(index, primitive);
  return primitive;
}

const Primitive* AxisPrimitive(const std::unique_ptr<Node>& root, std::uint32_t item, Primitive::Type type) {
  // Indexed by axis. Child 0 of plane 0 is the place of the view frame, so axes 0 and 1 are
  // children 1 and 2 there, and axis 2 is child 0 of plane 1. Each has two primitives, the
  // polyline first and the arrow second.
  constexpr std::pair<std::int32_t, std::int32_t> kPlaneAndChild[] = {{0, 1}, {0, 2}, {1, 0}};
  if (item >= std::size(kPlaneAndChild)) return nullptr;
  const auto [plane, child] = kPlaneAndChild[item];
  const Primitive* primitive =
      PrimitiveOf(PlaneContent(root, plane), child, 2, type == Primitive::kPolyLine ? 0 : 1);
  return primitive != nullptr && primitive->GetType() == type ? primitive : nullptr;
}

const CKvCGR3DBoundingSphere* SphereOf(const std::unique_ptr<Node>& root) {
  return RootBag(root) == nullptr ? nullptr : root->GetBoundingSphere();
}

// The target is written in either case, so a failed query leaves null and no pointer from an
// earlier call.
template <typename T>
bool HandOut(const T* found, const T*& target) {
  target = found;
  return found != nullptr;
}

}  // namespace

// The holders point into the old tree and have to go with it. They point at nodes on the heap, so
// moving the annotation does not disturb them.
void CKvCGRAnnotation::SetRoot(std::unique_ptr<CKvCGRReps> root) {
  holders_.clear();
  root_ = std::move(root);
  std::int64_t end = 0;
  for (const Node* drawing : Drawings(root_)) {
    for (std::int32_t i = 0; drawing != nullptr && i < drawing->GetChildCount(); ++i) {
      const Node* child = drawing->GetChild(i);
      // Nodes without primitives are left out, which keeps the ends strictly rising for the search
      // in GetPrimitive. Nodes with 2, 0 and 3 primitives give two holders with the ends 2 and 5.
      if (child->GetPrimitiveCount() > 0) holders_.push_back({child, end += child->GetPrimitiveCount()});
    }
  }
}

bool CKvCGRAnnotation::GetName(const char*& text) const {
  text = name ? name->c_str() : nullptr;
  return false;
}

bool CKvCGRAnnotation::GetBoundingSphere(const CKvCGR3DBoundingSphere*& sphere) const {
  return HandOut(SphereOf(root_), sphere);
}

bool CKvCGRAnnotation::GetMatrix(const CgrPlacement*& matrix) const {
  matrix = nullptr;
  // The first drawing that exists decides; those after it are not asked.
  for (const Node* drawing : Drawings(root_)) {
    if (drawing != nullptr) return HandOut(&drawing->GetGlobalMatrix(), matrix);
  }
  return false;
}

std::int32_t CKvCGRAnnotation::GetPrimitiveCount() const {
  // The last end is the total. It is kept in 64 bits and capped here to fit the result.
  return holders_.empty() ? 0
                          : static_cast<std::int32_t>(std::min<std::int64_t>(holders_.back().end, INT32_MAX));
}

bool CKvCGRAnnotation::GetPrimitive(std::int32_t index, const CKvCGRGraphicPrimitive*& primitive) const {
  primitive = nullptr;
  // Finds the first holder whose end lies above the index. With the ends 2 and 5, index 3 falls to
  // the second holder, whose first index is 5 - 3 = 2, so its own primitive 1 is given. Index 2
  // goes there too, as an end is not part of its holder.
  const auto holder = std::ranges::upper_bound(holders_, std::int64_t{index}, {}, &Holder::end);
  if (holder == holders_.end()) return false;
  const std::int64_t first = holder->end - holder->node->GetPrimitiveCount();
  return holder->node->GetPrimitive(static_cast<std::int32_t>(index - first), primitive);
}

bool CKvCGRAnnotation::GetFrame(const CKvCGRFrame*& frame) const { return HandOut<Node>(nullptr, frame); }

std::int32_t CKvCGRAnnotation::GetLeaderCount() const {
  const Node* leaders = PlaneContent(root_, 1);
  // Counts children of every type, while GetLeader gives only custom nodes. It may thus answer
  // false for an index below this count.
  return leaders == nullptr ? 0 : leaders->GetChildCount();
}

bool CKvCGRAnnotation::GetLeader(const CKvCGRLeader*& leader, std::int32_t index) const {
  return HandOut(ChildOfType(PlaneContent(root_, 1), index, Node::k2DCustom), leader);
}

bool CKvCGRAnnotation::GetMarker(std::uint8_t& marker) const {
  const Node* drawing = PlaneContent(root_, 0);
  // Without a drawing the output keeps its old value, unlike the pointers of the other queries.
  if (drawing != nullptr) marker = drawing->GetMarker();
  return drawing != nullptr;
}

bool CKvCGRViewPlane::GetName(const char*& text) const {
  return HandOut(name ? name->c_str() : nullptr, text);
}

bool CKvCGRViewPlane::GetBoundingSphere(const CKvCGR3DBoundingSphere*& sphere) const {
  return HandOut(SphereOf(root), sphere);
}

bool CKvCGRViewPlane::GetMatrices(const CgrPlacement*& first, const CgrPlacement*& second) const {
  // Both matrices are given or neither.
  const bool hasTwoPlanes = RootBag(root) != nullptr && root->GetChildCount() == 2;
  first = hasTwoPlanes ? &root->GetChild(0)->GetGlobalMatrix() : nullptr;
  second = hasTwoPlanes ? &root->GetChild(1)->GetGlobalMatrix() : nullptr;
  return hasTwoPlanes;
}

bool CKvCGRViewPlane::GetViewFrame(const CKvCGRGraphicPrimitive*& frame) const {
  // The frame must be the only primitive of its node. Where there is no frame, an axis with its
  // two primitives may stand in this place, and the count keeps it from being taken for one.
  const Primitive* found = PrimitiveOf(PlaneContent(root, 0), 0, 1, 0);
  const bool isFrame =
      found != nullptr && (found->type == Primitive::kPolygon || found->type == Primitive::kRectangle);
  return HandOut(isFrame ? found : nullptr, frame);
}

std::int32_t CKvCGRViewPlane::GetLine(const CKvCGRGraphicPrimitive*& line, std::uint32_t item) const {
  return HandOut(AxisPrimitive(root, item, Primitive::kPolyLine), line);
}

std::int32_t CKvCGRViewPlane::GetArrow(const CKvCGRGraphicPrimitive*& arrow, std::uint32_t item) const {
  return HandOut(AxisPrimitive(root, item, Primitive::kArrowSymbol), arrow);
}

bool CKvCGRViewPlane::GetAnnotationIndices(std::uint32_t& count, const std::int32_t*& indices) const {
  count = static_cast<std::uint32_t>(annotationIndices.size());
  // Going through element 0 gives null for an empty list, and with it the answer false.
  return HandOut(norvlumo::ElementAt(annotationIndices, 0), indices);
}

bool CKvCGRAnnotationSet::GetAnnotation(const CKvCGRAnnotation*& annotation, std::int32_t index) const {
  return HandOut(norvlumo::ElementAt(annotations, index), annotation);
}

bool CKvCGRAnnotationSet::GetViewPlane(const CKvCGRViewPlane*& plane, std::int32_t index) const {
  return HandOut(norvlumo::ElementAt(viewPlanes, index), plane);
}

// Types 5, 0 and 7 give the new indices 0, -1 and 1, so a view plane with 0, 1, 2 ends with 0, 1.
// The table must be made before the annotations are erased, since it is looked up by their old
// places.
void CKvCGRAnnotationSet::RemoveUntypedAnnotations() {
  constexpr std::int32_t kRemoved = -1;
  std::vector<std::int32_t> newIndices;
  std::int32_t kept = 0;
  for (const CKvCGRAnnotation& annotation : annotations)
    newIndices.push_back(annotation.type == 0 ? kRemoved : kept++);
  for (CKvCGRViewPlane& plane : viewPlanes) {
    for (std::int32_t& index : plane.annotationIndices) {
      const std::int32_t* newIndex = norvlumo::ElementAt(newIndices, index);
      // An index that leads to no annotation is dropped like that of a removed one.
      index = newIndex == nullptr ? kRemoved : *newIndex;
    }
    std::erase(plane.annotationIndices, kRemoved);
  }
  // This moves the annotations that stay, so pointers from GetAnnotation do not hold beyond it.
  std::erase_if(annotations, [](const CKvCGRAnnotation& annotation) { return annotation.type == 0; });
}
