#include "norvlumo/reader/product/scenes/scenes.h"

#include "norvlumo/reader/product/product_managers.h"
#include "norvlumo/reader/product/scenes/scene_product.h"

namespace norvlumo::assembly {
namespace {

class CKvSceneInside final : public CKvScene {
public:
  CKvSceneInside(const Object* feature, const CKvProdAsm& root)
      : feature_(feature), root_(root), isWorkScene_(Object::IsOfType(feature, spec_type::kWorkScene)) {}

  std::optional<std::string> GetName() const override {
    const char* attribute = isWorkScene_ ? "StandardName" : "PersistentName";
    if (Has(feature_, attribute)) return Object::FindString(feature_, attribute);
    if (!isWorkScene_) return "Scene." + std::to_string(feature_->GetInstanceNumber());
    return NameOf(feature_).empty() ? std::nullopt : std::optional(std::string(NameOf(feature_)));
  }

  std::optional<Mode> GetMode() const override {
    if (isWorkScene_) return kWorkScene;
    const auto stored = Object::FindInt(feature_, "SceneMode");
    if (!stored) return std::nullopt;
    return *stored == 0 ? kPartial : *stored == 1 ? kFull : kUnknownMode;
  }

  std::span<const std::uint8_t> GetImage() const override {
    return CKvSpecAttribute::GetRawBytes(Object::FindAttribute(feature_, "SceneImage"))
        .value_or(std::span<const std::uint8_t>());
  }

  bool GetShow() const override { return Visibility::OfCode(Object::GetShowPickCode(feature_)).shown; }

  std::unique_ptr<CKvNamedView> GetCamera() const override {
    const Object* camera = Referenced(feature_, "SceneCamera");
    return camera == nullptr ? nullptr : std::make_unique<CKvNamedView>(camera);
  }

  std::unique_ptr<CKvSceneProduct> GetRootProduct() const override {
    const Object* entry = isWorkScene_
                              ? ObjectWithId(root_.GetLoader()->GetBlock(ContainerSlot::kWorkSceneProducts),
                                             RawIdOf(feature_, "SceneRoot"))
                              : Referenced(feature_, "ScenePrdData");
    const std::optional<Mode> mode = GetMode();
    return entry == nullptr || !mode ? nullptr : MakeSceneProduct(*entry, *mode, root_);
  }

private:
  const Object* feature_;
  const CKvProdAsm& root_;
  bool isWorkScene_;
};

class CKvScenesManagerInside final : public CKvScenesManager {
public:
  explicit CKvScenesManagerInside(const CKvProdAsm& root)
      : root_(root),
        scenes_(FeaturesOfType(root.GetLoader()->GetBlock(ContainerSlot::kScenes), spec_type::kNewScene)) {
    const Objects early =
        FeaturesOfType(root.GetLoader()->GetBlock(ContainerSlot::kWorkScenes), spec_type::kWorkScene);
    scenes_.insert(scenes_.end(), early.begin(), early.end());
  }

  std::int32_t GetSceneCount() const override { return CountOf(scenes_); }
  std::unique_ptr<CKvScene> GetScene(std::int32_t index) const override {
    const Object* feature = ObjectAt(scenes_, index);
    return feature == nullptr ? nullptr : std::make_unique<CKvSceneInside>(feature, root_);
  }

private:
  const CKvProdAsm& root_;
  Objects scenes_;
};

}  // namespace

std::unique_ptr<CKvScenesManager> MakeScenesManager(const CKvProdAsm& node) {
  const auto has = [&](ContainerSlot slot) { return node.GetLoader()->GetBlock(slot) != nullptr; };
  const bool hasScenes = has(ContainerSlot::kScenes) ||
                         (has(ContainerSlot::kWorkScenes) && has(ContainerSlot::kWorkSceneProducts));
  return hasScenes ? std::make_unique<CKvScenesManagerInside>(node) : nullptr;
}

}  // namespace norvlumo::assembly
