/*
 * Presents the segments, segment nodes and degrees of freedom of a manikin as small view objects
 * made on demand. A segment or node view holds the shared figure and a pointer to a stored object,
 * and moving to a child, parent or node makes a new view on the same figure. MakeSegment and
 * MakeSegmentNode are the ways in. Structure and styles come from the stored objects and the
 * skeleton tables, while joint angles come from the first posture in the manikin's record.
 */
#include "norvlumo/reader/product/manikin/manikin_figure.h"
#include "norvlumo/reader/product/product_inside.h"

namespace norvlumo::assembly {
namespace {

// Searches the posture once, on construction, and copies the angle, so the posture is not needed
// afterwards. The angle stays empty when no variable fits the segment and index.
class CKvManikinDOFInside final : public CKvManikinDOF {
public:
  CKvManikinDOFInside(const CKvSWKPosture& posture, std::int32_t segment, std::int32_t index)
      : index_(index) {
    for (const CKvSWKPostureVariable* variable : posture.All<CKvSWKPostureVariable>()) {
      // The test of angle_ lets the first matching variable win over later duplicates.
      if (!angle_ && variable->segment == segment && variable->dof == index) angle_ = variable->angle;
    }
  }

  std::int32_t GetDofIndex() const override { return index_; }
  std::optional<double> GetAngle() const override { return angle_; }

private:
  std::int32_t index_;
  std::optional<double> angle_;
};

struct StyleAttributes {
  const char* color;
  const char* lineType;
  const char* width;
  KvRgb defaultColor;
};
constexpr StyleAttributes kEllipseStyle{"_EllipseColor", "_EllipseLineType", "_EllipseWidth", {0, 255, 0}};
// Only the color name begins with "_Line"; line type and width begin with "_Segment", so the names
// cannot be built from one prefix.
constexpr StyleAttributes kLineStyle{"_LineColor", "_SegmentLineType", "_SegmentWidth", {255, 255, 255}};

class CKvManikinSegmentInside final : public CKvManikinSegment {
public:
  // The segment can be null while the number is valid. Methods that need the stored object then
  // return CKV_NOTHING, but GetDofs works from the number alone.
  CKvManikinSegmentInside(SharedFigure figure, const Object* segment, std::int32_t number)
      : figure_(std::move(figure)), segment_(segment), number_(number) {}

  std::int32_t GetNumber() const override { return number_; }

  CKv_ERROR GetChildSegments(std::unique_ptr<CKvObjectCollection>& segments) const override {
    segments.reset();
    if (segment_ == nullptr) return CKV_NOTHING;
    if (!Has(segment_, "_ChildrenSegments")) return CKV_ATTRIBUTE_MISSING;
    const CKvSpecVal* list = Object::FindValue(segment_, "_ChildrenSegments");
    // An attribute that is there but holds no objects counts as a segment without children:
    // success, with a null collection.
    if (CKvSpecVal::GetValueKind(list) != SpecValueKind::kObject) return CKV_DONE;
    const std::vector<std::int32_t> numbers = skeleton::ChildrenOf(number_);
    // The stored list carries no numbers that are read here, so children are matched to the
    // skeleton's numbers by position. Unequal lengths would pair them wrongly and are refused.
    if (CKvSpecVal::GetValueCount(list) != CountOf(numbers)) return CKV_NOTHING;
    // With numbers {5, 9}, list entry 0 becomes segment 5 and entry 1 segment 9. The counter
    // relies on CollectionOf making the items in order, once for each number.
    segments = CollectionOf(numbers, [&, i = 0](std::int32_t number) mutable {
      return std::make_unique<CKvManikinSegmentInside>(figure_, CKvSpecVal::GetObject(list, i++), number);
    });
    return segments ? CKV_DONE : CKV_NOTHING;
  }

  std::unique_ptr<CKvManikinSegment> GetParentSegment() const override {
    const Object* father = Object::GetFather(segment_);
    // A father of another type means that this is a top segment, which has no parent.
    if (!Object::IsOfType(father, spec_type::kManikinSegment)) return nullptr;
    return std::make_unique<CKvManikinSegmentInside>(figure_, father, figure_->IndexOfSegment(father));
  }

  std::unique_ptr<CKvManikinSegmentNode> GetSegmentNode() const override {
    // Nodes are held in the figure under the same index as the segments.
    return MakeSegmentNode(figure_, ObjectAt(figure_->segmentNodes, number_));
  }

  std::unique_ptr<CKvObjectCollection> GetDofs() const override {
    const auto* posture = figure_->record.First<CKvSWKPosture>();
    if (posture == nullptr) return nullptr;
    // The skeleton decides which degrees of freedom exist, so one without a stored angle is still
    // listed, with an empty angle.
    return CollectionOf(skeleton::DofsOf(number_), [&](std::int32_t dof) {
      return std::make_unique<CKvManikinDOFInside>(*posture, number_, dof);
    });
  }

  CKv_ERROR GetAttaches(std::unique_ptr<CKvObjectCollection>& products) const override {
    products.reset();
    if (segment_ == nullptr) return CKV_NOTHING;
    // The nodes are all resolved before products is set, so a single failure leaves the caller
    // with null and not with part of the list.
    std::vector<const CKvProdAsm*> nodes;
    for (const Object* held : Listed(segment_, "_Attach")) {
      if (held == nullptr) return CKV_OBJECT_MISSING;
      nodes.push_back(
          figure_->root == nullptr ? nullptr : figure_->root->FindNodeByObjectId(Object::GetSignedId(held)));
      // Reached both when the figure has no root and when the root has no node of that id.
      if (nodes.back() == nullptr) return CKV_NOTHING;
    }
    products =
        CollectionOf(nodes, [](const CKvProdAsm* node) { return std::make_unique<CKvProductInside>(*node); });
    return CKV_DONE;
  }

  CKv_ERROR GetEllipseStyle(ManikinLineStyle& style) const override {
    return ReadStyle(kEllipseStyle, style);
  }
  CKv_ERROR GetLineStyle(ManikinLineStyle& style) const override { return ReadStyle(kLineStyle, style); }
  CKv_ERROR GetMeshStyle(KvRgb& color, std::int32_t& opacity) const override {
    color = {};
    opacity = 0;
    if (segment_ == nullptr) return CKV_NOTHING;
    // The color is sought in the segment, then in the reference segment, then in the skeleton's
    // default for this number, and is otherwise the value-initialized one set above.
    color = ReadColor(Holder("_MeshColor"), "_MeshColor")
                .value_or(skeleton::GetDefaultColor(number_).value_or(color));
    opacity = Object::FindInt(Holder("_MeshOpacity"), "_MeshOpacity").value_or(0);
    return CKV_DONE;
  }

private:
  // What the segment does not store, it takes from that of the reference.
  const Object* Holder(const char* name) const {
    // Decided for each attribute by itself, so a segment can give its own color and take its width
    // from the reference. FindInt serves as the test of presence for colors too.
    return Object::FindInt(segment_, name) ? segment_ : ObjectAt(figure_->referenceSegments, number_);
  }
  CKv_ERROR ReadStyle(const StyleAttributes& names, ManikinLineStyle& style) const {
    // Resets what the caller passed in, even when CKV_NOTHING follows. The members set here are
    // also the fallbacks of the reads below.
    style = {names.defaultColor};
    if (segment_ == nullptr) return CKV_NOTHING;
    style.color = ReadColor(Holder(names.color), names.color).value_or(style.color);
    style.lineType = Object::FindInt(Holder(names.lineType), names.lineType).value_or(style.lineType);
    style.width = Object::FindInt(Holder(names.width), names.width).value_or(style.width);
    return CKV_DONE;
  }

  SharedFigure figure_;
  const Object* segment_;  // can be null
  std::int32_t number_;
};

class CKvManikinSegmentNodeInside final : public CKvManikinSegmentNode {
public:
  CKvManikinSegmentNodeInside(SharedFigure figure, const Object* node)
      : figure_(std::move(figure)), node_(node) {}

  CKv_ERROR GetAlias(std::optional<std::string>& alias) const override { return ReadAlias(node_, alias); }
  CKv_ERROR GetChildNodes(std::unique_ptr<CKvObjectCollection>& nodes) const override {
    nodes = CollectionOf(figure_->nodes.ChildrenOf(node_),
                         [&](const Object* node) { return MakeSegmentNode(figure_, node); });
    // A null collection is a success when the node lists no objects, and CKV_NOTHING when it does
    // list some but none could be given.
    return nodes || !ListsObjects(node_, "_ChildrenSegmentNodes") ? CKV_DONE : CKV_NOTHING;
  }
  CKv_ERROR GetSegments(std::unique_ptr<CKvObjectCollection>& segments) const override {
    segments = CollectionOf(Listed(node_, "_ChildrenSegments"), [&](const Object* segment) {
      // The number is looked up from the stored object, since a node's list is not matched by
      // position with the skeleton.
      return std::make_unique<CKvManikinSegmentInside>(figure_, segment, figure_->IndexOfSegment(segment));
    });
    return segments || !ListsObjects(node_, "_ChildrenSegments") ? CKV_DONE : CKV_NOTHING;
  }
  CKv_ERROR GetParentNode(std::unique_ptr<CKvManikinSegmentNode>& node) const override {
    const Object* father = Object::GetFather(node_);
    node =
        Object::IsOfType(father, spec_type::kManikinSegmentNode) ? MakeSegmentNode(figure_, father) : nullptr;
    // No father at all is a success with a null node, as for a topmost node. A father that is not
    // a segment node gives CKV_NOTHING.
    return node || father == nullptr ? CKV_DONE : CKV_NOTHING;
  }

private:
  SharedFigure figure_;
  const Object* node_;
};

}  // namespace

std::unique_ptr<CKvManikinSegment> MakeSegment(const SharedFigure& figure, std::int32_t number) {
  // An empty first entry stands for a figure without a segment table, so it bars the other numbers
  // too. Otherwise an in-range number gives a view even if its own entry is null.
  if (figure->segments[0] == nullptr || number < 0 || number >= skeleton::kSegmentCount) return nullptr;
  return std::make_unique<CKvManikinSegmentInside>(figure, ObjectAt(figure->segments, number), number);
}

CKv_ERROR MakeSegment(const SharedFigure& figure, std::int32_t number,
                      std::unique_ptr<CKvManikinSegment>& segment) {
  constexpr std::int32_t kFirstOfNoSegment = 5000, kLastOfNoSegment = 5002;
  segment = MakeSegment(figure, number);
  // These numbers are valid answers without a segment. They are tested before the table, so 5001
  // gives CKV_DONE and null even when the table is missing, while 5003 without a segment gives one
  // of the two errors below.
  if (segment || (number >= kFirstOfNoSegment && number <= kLastOfNoSegment)) return CKV_DONE;
  return figure->segments[0] == nullptr ? CKV_TABLE_MISSING : CKV_NOTHING;
}

std::unique_ptr<CKvManikinSegmentNode> MakeSegmentNode(const SharedFigure& figure, const Object* node) {
  // Null goes through as null, so callers can hand over the result of a lookup unchecked.
  return node == nullptr ? nullptr : std::make_unique<CKvManikinSegmentNodeInside>(figure, node);
}

}  // namespace norvlumo::assembly
