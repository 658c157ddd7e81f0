/*
 * Shows a scene as a tree of products, each with the scene's values where it overrides them and
 * the assembly node's values elsewhere. MakeSceneProduct builds one SceneTree, which all products
 * of the scene share. The constructor does the reading: it copies the node's record, reads the
 * entry's own values and mask_, and then lists the children. The getters afterwards only choose
 * between the two sources by mask_ and inherited_. Child products are made on request, so the tree
 * is read one level at a time.
 */
#include "norvlumo/reader/product/scenes/scene_product.h"

#include <map>

#include "norvlumo/reader/product/product_inside.h"

namespace norvlumo::assembly {
namespace {

// What all entries of a scene share.
struct SceneTree {
  ObjectTree entries;
  CKvScene::Mode mode;
  // A reference without ownership: the assembly has to outlive the scene products.
  const CKvProdAsm& root;

  std::int32_t ProductIdOf(const Object* entry) const {
    if (mode == CKvScene::kUnknownMode) return 0;
    if (mode != CKvScene::kWorkScene) return RawIdOf(entry, "AssociatedProduct");
    const CKvRawData* reference = Object::GetReferenceRecord(entry);
    // A work scene names its product by a reference record or, without one, by the id of an
    // external link. If that gives no positive id, the record of the external link is tried.
    const std::int32_t id =
        reference != nullptr ? CKvRawData::GetReferencedId(reference) : entry->GetExternalLinkId();
    return id > 0 ? id : CKvRawData::GetReferencedId(Object::GetExternalLink(entry));
  }
  const CKvProdAsm* NodeOf(const Object* entry) const {
    const std::int32_t id = ProductIdOf(entry);
    return id == root.GetInstanceId() ? &root : root.FindNodeByObjectId(id);
  }
};

// "OverloadedVisProp" has the four bits of the look, which count only with the fifth, then show and pick.
std::uint8_t MaskOfOverloads(std::int32_t overloads) {
  constexpr std::int32_t kAll = 255;
  constexpr std::int32_t kLook = 16;
  constexpr std::int32_t kShowAndPick = 32 | 64;
  // All bits need a case of their own: the formula below would turn 255 into 63 and drop the two
  // highest.
  if (overloads == kAll) return kAll;
  if (overloads < 0 || overloads > kAll) return 0;
  // The show and pick bits move down one place, into the gap that the fifth bit leaves. 51 is 32 +
  // 16 + 3 and gives 16 + 3 = 19; 99 is 64 + 32 + 3, lacks the fifth bit, and gives only 48.
  return static_cast<std::uint8_t>(((overloads & kLook) != 0 ? overloads & 15 : 0) |
                                   (overloads & kShowAndPick) >> 1);
}

class CKvSceneProductInside final : public CKvSceneProduct {
public:
  // Entry or node may be null.
  CKvSceneProductInside(std::shared_ptr<const SceneTree> scene, const Object* entry, const CKvProdAsm* node,
                        bool followsNodes)
      : scene_(std::move(scene)), node_(node) {
    // Comes before the test of the mode, so that a product in a scene of unknown mode still
    // answers with its node's values, though it has no overrides and no children.
    if (node_ != nullptr) record_ = node_->GetRecord();
    if (scene_->mode == CKvScene::kUnknownMode) return;
    if (entry != nullptr) ReadSceneValues(entry);
    // Once a parent follows the nodes, its children do too, whether or not they have an entry.
    const bool isRootNode = followsNodes || Object::FindInt(entry, "RootNode") == 1;
    // Must be set before ListChildren, which reads it.
    followsNodes_ = scene_->mode == CKvScene::kPartial && isRootNode;
    ListChildren(entry);
  }

  std::unique_ptr<CKvProduct> GetProduct() const override {
    // The new product takes its own share in the assembly and can outlive this one.
    return node_ == nullptr ? nullptr : std::make_unique<CKvProductInside>(*node_);
  }
  std::uint8_t GetOverrideMask() const override { return mask_; }

  bool GetPosition(KvPlacement& position) const override {
    position = Has(kPosition) ? position_ : record_.matrix;
    return Answers(kPosition);
  }
  bool GetColor(KvRgb& color) const override {
    // When the mask has the colour but the scene stores none, the answer is kUnsetColor and not
    // the node's colour.
    color = Has(kColor)            ? look_.color.value_or(kUnsetColor)
            : Inherits(kWithColor) ? record_.color
                                   : kUnsetColor;
    return Answers(kColor);
  }
  bool GetTransparency(std::int32_t& transparency, bool& isSet) const override {
    transparency = Choose(kTransparency, look_.transparency, kWithOpacity, record_.transparency);
    isSet = Has(kTransparency) ? look_.isTransparencySet.value_or(false)
                               : Inherits(kWithOpacity) && record_.isTransparencySet;
    return Answers(kTransparency);
  }
  bool GetLineType(std::int32_t& type) const override {
    type = Choose(kLineType, look_.lineType, kWithLineType, record_.lineType);
    return Answers(kLineType);
  }
  bool GetLineThickness(std::int32_t& thickness) const override {
    thickness = Choose(kLineThickness, look_.lineThickness, kWithLineThickness, record_.lineThickness);
    return Answers(kLineThickness);
  }
  bool GetShowState(bool& shown) const override {
    shown = (Has(kShowState) ? visibility_ : record_.visibility).shown;
    return Answers(kShowState);
  }
  bool GetPickState(bool& pickable) const override {
    pickable = (Has(kPickState) ? visibility_ : record_.visibility).pickable;
    return Answers(kPickState);
  }
  bool GetActivation() const override { return isActive_; }

  std::int32_t GetChildCount() const override { return CountOf(children_); }
  std::unique_ptr<CKvSceneProduct> GetChild(std::int32_t index) const override {
    const Child* child = ElementAt(children_, index);
    if (child == nullptr) return nullptr;
    return std::make_unique<CKvSceneProductInside>(scene_, child->entry, child->node, followsNodes_);
  }

private:
  struct Child {
    const Object* entry;
    const CKvProdAsm* node;
  };

  bool Has(Mask bit) const { return (mask_ & bit) != 0; }
  // False only when the scene does not override the value and there is no node either; what was
  // written to the output is then a mere default.
  bool Answers(Mask bit) const { return Has(bit) || node_ != nullptr; }
  bool Inherits(GraphicFlag bit) const { return (inherited_ & bit) != 0; }
  std::int32_t Choose(Mask bit, std::optional<std::int32_t> own, GraphicFlag modeBit,
                      std::int32_t ofNode) const {
    // An override without a stored value gives 0, even if the node has one. Without an override
    // the node's value counts only if its inheritance bit is set.
    return Has(bit) ? own.value_or(0) : Inherits(modeBit) ? ofNode : 0;
  }

  void ReadSceneValues(const Object* entry) {
    const bool isWorkScene = scene_->mode == CKvScene::kWorkScene;
    const auto position = PlacementOf(isWorkScene ? RealsOf(Referenced(entry, "_BagRepsList"), "_Position")
                                                  : RealsOf(entry, "Position"));
    if (position) mask_ |= kPosition;
    // The identity is handed out only if the mask gets the position bit in another way, as an
    // overload value of 255 does.
    position_ = position.value_or(kIdentityPlacement);
    // Read in any case, but the getters use it only when the mask has the show or pick bit.
    visibility_ = Visibility::OfCode(Object::GetShowPickCode(entry));
    const CKvSpecProperty* look = Object::FindProperty(entry, "VPAsm");
    if (look != nullptr) {
      look_ = *Look::Of(entry);
      // The mask puts a colour in force, whatever the record says.
      if (KvRgb color; CKvSpecProperty::ReadColor(look, color)) look_.color = color;
      // Replaces the default, in which all four attributes are inherited. An entry without a look
      // keeps that default, except in a work scene.
      inherited_ = static_cast<std::uint8_t>(CKvSpecProperty::GetFlagByte(look));
    }
    // Work scenes store no mask of this kind: theirs follows from which properties are present.
    if (isWorkScene) return ReadWorkSceneMask(entry, look != nullptr);

    if (const auto activation = Object::FindInt(entry, "NodeActivation")) {
      mask_ |= kActivation;
      isActive_ = *activation != 0;
    }
    mask_ |= MaskOfOverloads(Object::FindInt(entry, "OverloadedVisProp").value_or(0));
  }

  void ReadWorkSceneMask(const Object* entry, bool hasLook) {
    if (hasLook) mask_ |= kColor | kTransparency | kLineThickness | kLineType;
    // Without a look, a work scene inherits nothing, so colour comes out unset and the integer
    // attributes as 0.
    if (!hasLook) inherited_ = 0;
    if (Object::HasProperty(entry, "VPGlobal")) mask_ |= kShowState | kPickState;

    const Object* bag = Referenced(entry, "_BagRepsList");
    // An entry without a bag of its own falls back on that of the node's outermost object.
    if (bag == nullptr && node_ != nullptr) bag = Referenced(node_->GetOutermost()->object, "_BagRepsList");
    const CKvSpecProperty* activated = Object::FindProperty(bag, "InSceneActivated");
    if (activated == nullptr) return;
    mask_ |= kActivation;
    const char* text = CKvSpecProperty::GetText(activated);
    // Inactive only when the text is null or empty and the bag does refer to "_Reps".
    isActive_ = (text != nullptr && *text != '\0') || Referenced(bag, "_Reps") == nullptr;
  }

  // Below the root node of a partial scene every node has an entry, stored or not.
  void ListChildren(const Object* entry) {
    for (const Object* child : scene_->entries.ChildrenOf(entry)) {
      // A work scene keeps entries that lead to no product, with a node that may be null; in other
      // modes such entries are dropped.
      if (scene_->mode == CKvScene::kWorkScene || scene_->ProductIdOf(child) > 0) {
        children_.push_back({child, scene_->NodeOf(child)});
      }
    }
    if (!followsNodes_) return;
    std::map<const CKvProdAsm*, const Object*> stored;
    // If two entries lead to the same node, the first one stays.
    for (const Child& child : children_) stored.try_emplace(child.node, child.entry);
    children_.clear();
    if (node_ == nullptr) return;
    // The nodes now decide the children and their order. With nodes A, B and C and an entry only
    // for B, the list is A with null, B with its entry, C with null, as stored[node] adds a null
    // for an unknown node. Entries for nodes that are not children here are lost.
    for (const CKvProdAsm* node : node_->GetChildren()) children_.push_back({stored[node], node});
  }

  std::shared_ptr<const SceneTree> scene_;
  const CKvProdAsm* node_;
  OverrideRecordStruct record_;  // of the node
  std::vector<Child> children_;
  bool followsNodes_ = false;

  std::uint8_t mask_ = 0;
  // Starts with every attribute inherited, so that a product without an entry looks like its node.
  std::uint8_t inherited_ = kWithColor | kWithOpacity | kWithLineType | kWithLineThickness;
  KvPlacement position_ = kIdentityPlacement;
  Look look_;
  Visibility visibility_;
  bool isActive_ = true;
};

}  // namespace

std::unique_ptr<CKvSceneProduct> MakeSceneProduct(const Object& entry, CKvScene::Mode mode,
                                                  const CKvProdAsm& root) {
  // The mode decides under which property an entry keeps its children.
  const char* list = mode == CKvScene::kWorkScene ? "_Component" : "ChildPrdData";
  const auto scene = std::make_shared<const SceneTree>(SceneTree{ObjectTree(&entry, list), mode, root});
  // Passes false, so the top product follows the nodes only if its own entry is marked as the root
  // node of a partial scene.
  return std::make_unique<CKvSceneProductInside>(scene, &entry, scene->NodeOf(&entry), false);
}

}  // namespace norvlumo::assembly
