// Which constraints a product has: the members of its root set or, without one, one for each connection.
#include <algorithm>
#include <unordered_set>

#include "norvlumo/reader/core/base/tag_index.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/product/constraints/constraint_objects.h"
#include "norvlumo/reader/product/product_managers.h"

namespace norvlumo::assembly {
namespace {

// Shared by a manager and the sets that it hands out.
class ConstraintIndex {
public:
  explicit ConstraintIndex(const CKvProdAsm& root)
      : root_(root), block_(root.GetLoader()->GetBlock(ContainerSlot::kConstraints)) {
    const Object* last = nullptr;
    for (const Object* discipline : ListedOnce(root.GetProductObject(), "_RepresentedBy")) {
      if (!Object::IsOfType(discipline, spec_type::kAsmGeometry)) continue;
      last = discipline;
      firstLoose_ = connections_.size();
      for (const Object* connection : Listed(discipline, "_hasConnections")) {
        if (RawLinkOf(connection, "_ShapeConnector") == nullptr) continue;
        byFeatureId_.Add(RawIdOf(connection, "_ShapeConnector"), connections_.size());
        connections_.push_back(connection);
      }
    }
    byFeatureId_.Sort();
    if (last != nullptr) rootSet_ = FindRootSet(last);
    sets_.emplace(rootSet_, "_SetChildren");
  }

  const Object* RootSet() const { return rootSet_; }

  // A null set stands for the connections.
  std::int32_t CountIn(const Object* set) const {
    return set == nullptr ? CountOf(Loose())
                          : CountOf(Listed(set, "_Constraints")) + CountOf(sets_->ChildrenOf(set));
  }
  const Object* SetIn(const Object* set, std::int32_t index) const {
    return ObjectAt(sets_->ChildrenOf(set), std::int64_t{index} - CountOf(Listed(set, "_Constraints")));
  }
  std::unique_ptr<CKvConstraint> ConstraintIn(const Object* set, std::int32_t index) const {
    const Object* connection = set == nullptr ? ObjectAt(Loose(), index) : nullptr;
    const Object* feature = set == nullptr ? ObjectWithId(block_, RawIdOf(connection, "_ShapeConnector"))
                                           : ObjectAt(Listed(set, "_Constraints"), index);
    if (feature == nullptr) return nullptr;
    if (connection == nullptr) connection = FindConnection(feature);
    return MakeConstraint(*feature, connection, MembersOf(feature), root_);
  }

private:
  const Object* FindRootSet(const Object* discipline) const {
    for (const Object* set : FeaturesOfType(block_, spec_type::kConstraintSet)) {
      if (RawIdOf(set, "_AssocDiscipline") == Object::GetSignedId(discipline) &&
          EqualTexts(TextAt(set, "_Alias"), "Cst_Set_Root")) {
        return set;
      }
    }
    return nullptr;
  }
  const Object* FindConnection(const Object* feature) const {
    const auto position = byFeatureId_.First(Object::GetSignedId(feature));
    return position ? connections_[*position] : nullptr;
  }
  // Of a group, those of the groups within, too: each component once.
  std::vector<std::int32_t> MembersOf(const Object* feature) const {
    std::vector<std::int32_t> members;
    if (!Object::IsOfType(feature, spec_type::kFixTogether)) return members;
    std::unordered_set<std::int32_t> seen;
    const auto add = [&](std::int32_t component) {
      if (seen.insert(component).second) members.push_back(component);
    };
    const ObjectTree groups(feature, "bloc_children");
    for (const Object* group : groups.All()) {
      std::ranges::for_each(FixedBy(FindConnection(group)), add, ComponentIdOf);
      const CKvSpecAttribute* children = Object::FindAttribute(group, "bloc_children");
      for (std::int32_t i = 0; i < CKvSpecAttribute::GetRawDataCount(children); ++i)
        add(CKvRawData::GetReferencedId(CKvSpecAttribute::GetRawData(children, i)));
    }
    return members;
  }
  // The connections of the last discipline.
  std::span<const Object* const> Loose() const { return std::span(connections_).subspan(firstLoose_); }

  const CKvProdAsm& root_;
  const CKvSpecBlock* block_;
  std::vector<const Object*> connections_;
  TagIndex byFeatureId_;
  std::size_t firstLoose_ = 0;
  const Object* rootSet_ = nullptr;
  std::optional<ObjectTree> sets_;
};

class CKvConstraintSetInside final : public CKvConstraintSet {
public:
  CKvConstraintSetInside(std::shared_ptr<const ConstraintIndex> index, const Object* set)
      : index_(std::move(index)), set_(set) {}

  std::int32_t GetObjectType() const override { return kSet; }
  std::int32_t GetId() const override { return Object::GetSignedId(set_); }

  std::optional<std::string> GetName() const override {
    for (const char* alias : {"MMAlias", "_Alias"}) {
      if (Has(set_, alias)) return Object::FindString(set_, alias);
    }
    const auto number = Object::FindInt(set_, "_Index");
    return std::string(NameOf(set_) == "ASMCSTSET" ? "Set." : NameOf(set_)) +
           (number ? std::to_string(*number) : "");
  }

  std::int32_t GetCount() const override { return index_->CountIn(set_); }
  std::unique_ptr<CKvConstraintObject> GetConstraint(std::int32_t index) const override {
    if (const Object* set = index_->SetIn(set_, index))
      return std::make_unique<CKvConstraintSetInside>(index_, set);
    return index_->ConstraintIn(set_, index);
  }

private:
  std::shared_ptr<const ConstraintIndex> index_;
  const Object* set_;
};

class CKvConstraintManagerInside final : public CKvConstraintManager {
public:
  explicit CKvConstraintManagerInside(const std::shared_ptr<const ConstraintIndex>& index)
      : top_(index, index->RootSet()) {}

  std::int32_t GetCount() const override { return top_.GetCount(); }
  std::unique_ptr<CKvConstraintObject> GetConstraint(std::int32_t index) const override {
    return top_.GetConstraint(index);
  }

private:
  CKvConstraintSetInside top_;
};

}  // namespace

std::unique_ptr<CKvConstraintManager> MakeConstraintManager(const CKvProdAsm& node) {
  if (node.GetLoader()->GetBlock(ContainerSlot::kConstraints) == nullptr) return nullptr;
  auto manager = std::make_unique<CKvConstraintManagerInside>(std::make_shared<const ConstraintIndex>(node));
  return manager->GetCount() == 0 ? nullptr : std::move(manager);
}

}  // namespace norvlumo::assembly
