#include "norvlumo/reader/product/overrides.h"

#include <algorithm>
#include <map>

#include "norvlumo/reader/product/product_managers.h"

namespace norvlumo::assembly {
namespace {

using OverrideType = CKvOverrideProp::Type;

// Of a node below the owner.
OverrideRecordStruct RecordOf(std::span<const OverrideRecordStruct> records, const CKvProdAsm& owner) {
  return *std::ranges::find(records, &owner, &OverrideRecordStruct::owner);
}

template <typename Interface, OverrideType type>
class OverrideOf : public Interface {
public:
  OverrideOf(const CKvProdAsm& owner, const CKvProdAsm& node) : owner_(owner), node_(node) {}

  std::int32_t GetOverrideType() const override { return type; }
  std::vector<std::int32_t> GetInstancePath() const override { return node_.GetInstancePath(); }

protected:
  OverrideRecordStruct Record() const { return RecordOf(node_.BuildOverrideRecords(), owner_); }

  const CKvProdAsm& owner_;
  const CKvProdAsm& node_;
};

struct CKvOverrideColorInside final : OverrideOf<CKvOverrideColor, OverrideType::kColor> {
  using OverrideOf::OverrideOf;
  KvRgb GetColor() const override { return Record().ResolveColor(node_.BuildOverrideRecords()); }
};

struct CKvOverrideTransMatrixInside final : OverrideOf<CKvOverrideTransMatrix, OverrideType::kMatrix> {
  using OverrideOf::OverrideOf;
  KvPlacement GetMatrix() const override { return Record().matrix; }
};

struct CKvOverrideTransparencyInside final
    : OverrideOf<CKvOverrideTransparency, OverrideType::kTransparency> {
  using OverrideOf::OverrideOf;
  std::int32_t GetTransparency() const override { return Record().transparency; }
};

struct CKvOverrideVisibilityInside final : OverrideOf<CKvOverrideVisibility, OverrideType::kVisibility> {
  using OverrideOf::OverrideOf;
  bool GetVisibility() const override { return Record().visibility.shown; }
};

struct CKvOverrideLineTypeInside final : OverrideOf<CKvOverrideLineType, OverrideType::kLineType> {
  using OverrideOf::OverrideOf;
  std::int32_t GetLineType() const override { return Record().lineType; }
};

struct CKvOverrideLineThicknessInside final
    : OverrideOf<CKvOverrideLineThickness, OverrideType::kLineThickness> {
  using OverrideOf::OverrideOf;
  std::int32_t GetLineThickness() const override { return Record().lineThickness; }
};

template <typename Override>
std::unique_ptr<CKvObject> MakeOverride(const CKvProdAsm& owner, const CKvProdAsm& node) {
  return std::make_unique<Override>(owner, node);
}

struct OverrideKind {
  OverrideType type;
  bool OverrideRecordStruct::*isSet;
  std::unique_ptr<CKvObject> (*make)(const CKvProdAsm& owner, const CKvProdAsm& node);
};
constexpr OverrideKind kOverrideKinds[] = {
    {OverrideType::kColor, &OverrideRecordStruct::isColorSet, MakeOverride<CKvOverrideColorInside>},
    {OverrideType::kMatrix, &OverrideRecordStruct::isPositionOverridden,
     MakeOverride<CKvOverrideTransMatrixInside>},
    {OverrideType::kTransparency, &OverrideRecordStruct::isTransparencySet,
     MakeOverride<CKvOverrideTransparencyInside>},
    {OverrideType::kVisibility, &OverrideRecordStruct::hasVPGlobal,
     MakeOverride<CKvOverrideVisibilityInside>},
    {OverrideType::kLineType, &OverrideRecordStruct::isLineTypeSet, MakeOverride<CKvOverrideLineTypeInside>},
    {OverrideType::kLineThickness, &OverrideRecordStruct::isLineThicknessSet,
     MakeOverride<CKvOverrideLineThicknessInside>},
};

class CKvOverrideManagerInside final : public CKvOverrideManager {
public:
  explicit CKvOverrideManagerInside(const CKvProdAsm& owner) : owner_(owner) {
    owner.VisitDescendants([&](const CKvProdAsm& node) {
      if (node.GetParent() == &owner) return;
      const std::vector<OverrideRecordStruct> records = node.BuildOverrideRecords();
      OverrideRecordStruct record = RecordOf(records, owner);
      if (record.ResolveColor(records) == kUnsetColor) record.isColorSet = false;
      for (const OverrideKind& kind : kOverrideKinds) {
        if (record.*kind.isSet) nodes_[&kind].push_back(&node);
      }
    });
  }

  bool IsEmpty() const { return nodes_.empty(); }

  std::unique_ptr<CKvObjectCollection> GetOverrides(std::int32_t type) const override {
    std::vector<std::unique_ptr<CKvObject>> overrides;
    for (const auto& [kind, nodes] : nodes_) {
      if (type != OverrideType::kAll && type != kind->type) continue;
      for (const CKvProdAsm* node : nodes) overrides.push_back(kind->make(owner_, *node));
    }
    return overrides.empty() ? nullptr : std::make_unique<CKvObjectCollectionInside>(std::move(overrides));
  }

private:
  const CKvProdAsm& owner_;
  std::map<const OverrideKind*, std::vector<const CKvProdAsm*>> nodes_;
};

}  // namespace

std::unique_ptr<CKvOverrideManager> MakeOverrideManager(const CKvProdAsm& node) {
  if (!node.IsOwner()) return nullptr;
  auto manager = std::make_unique<CKvOverrideManagerInside>(node);
  return manager->IsEmpty() ? nullptr : std::move(manager);
}

}  // namespace norvlumo::assembly
