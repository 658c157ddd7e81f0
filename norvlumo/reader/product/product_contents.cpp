// What a product holds beside its tree.

#include "norvlumo/format/backwards.h"
#include "norvlumo/reader/annotations/tps_set.h"
#include "norvlumo/reader/part/publications/publication.h"
#include "norvlumo/reader/product/manikin/manikin_records.h"
#include "norvlumo/reader/product/product_inside.h"
#include "norvlumo/reader/product/product_managers.h"
#include "norvlumo/reader/product/product_neighbours.h"

using namespace norvlumo::assembly;
using norvlumo::CountOf;
using norvlumo::ElementAt;

namespace {

// A product can pass on the material of a product inside. It stores a link there, by which the material has
// neither name nor look. That of a catalogue is a link, too, and stands for itself.
bool IsPassedOn(const CKvMaterialFeature& material) {
  std::string label;
  std::int32_t asLink = 0;
  if (material.GetLabel(label) != CKV_OBJECT_MISSING) return false;
  material.GetAsLink(asLink);
  return asLink == 0;
}

}  // namespace

std::unique_ptr<CKvOverrideManager> CKvProductInside::GetOverrideManager() const {
  return GetLoader() == nullptr ? nullptr : MakeOverrideManager(*node_);
}

std::unique_ptr<CKvScenesManager> CKvProductInside::GetScenesManager() const {
  return GetLoader() == nullptr ? nullptr : MakeScenesManager(*node_);
}

std::unique_ptr<CKvSectionPlaneFactory> CKvProductInside::GetSectionPlaneFactory() const {
  return GetLoader() == nullptr ? nullptr : MakeSectionPlaneFactory(*node_);
}

std::unique_ptr<CKvConstraintManager> CKvProductInside::GetConstraintManager() const {
  return GetLoader() == nullptr ? nullptr : MakeConstraintManager(*node_);
}

std::unique_ptr<CKvAssemblyJointManager> CKvProductInside::GetAssemblyJointManager() const {
  return GetLoader() == nullptr ? nullptr : MakeAssemblyJointManager(*node_);
}

CKv_ERROR CKvProductInside::FindManikinObject(const Object*& object) const {
  constexpr norvlumo::Release kLastWithManikins = norvlumo::kR30;
  object = nullptr;
  if (GetLoader() == nullptr) return CKV_NOTHING;
  if (GetLoader()->GetRecord().release > kLastWithManikins) return CKV_NOT_APPLICABLE;
  const Object* candidate =
      node_->GetKind() == kComponent ? node_->GetInstance()->object : node_->GetProductObject();
  if (Object::IsOfType(candidate, spec_type::kManikin)) object = candidate;
  return CKV_DONE;
}

CKv_ERROR CKvProductInside::IsManikin(std::int32_t& flag) const {
  const Object* object = nullptr;
  const CKv_ERROR result = FindManikinObject(object);
  flag = object == nullptr ? -1 : 1;
  return result;
}

CKv_ERROR CKvProductInside::GetManikin(std::unique_ptr<CKvManikin>& manikin) const {
  manikin.reset();
  const Object* object = nullptr;
  const CKv_ERROR result = FindManikinObject(object);
  const CKvSWKCont* records = object == nullptr ? nullptr : GetLoader()->GetManikins();
  if (records == nullptr) return result;

  const Object* reference =
      GetLoader()->FindObject(static_cast<std::int32_t>(Object::GetReferenceId(object)));
  const CKvSWKManikin* record = records->FindManikin(object->GetIdentifierBytes());
  if (record == nullptr && reference != nullptr)
    record = records->FindManikin(reference->GetIdentifierBytes());
  const CKvProdAsm* root = node_;
  while (root != nullptr && !root->IsOwner()) root = root->GetParent();
  if (record != nullptr) manikin = MakeManikin(*object, reference, *record, root);
  return CKV_DONE;
}

// The outermost document that applies one decides. Where that one only passes a material on, the next one
// within knows it; if none does, the outermost stays.
std::unique_ptr<CKvMaterialFeature> CKvProductInside::GetMaterial() const {
  if (node_ == nullptr) return nullptr;
  std::unique_ptr<CKvMaterialFeature> outermost;
  for (const CKvProdAsm::Layer& layer : norvlumo::Backwards(node_->GetLayers())) {
    const CKvProdApp& document = *layer.attributes->document;
    const auto index = document.FindMaterialIndex(layer.attributes->id);
    if (!index) continue;
    auto material = std::make_unique<CKvMaterialFeature>(*index, document.GetBlock(ContainerSlot::kMaterial),
                                                         document.GetDocProp());
    if (!IsPassedOn(*material)) return material;
    if (outermost == nullptr) outermost = std::move(material);
  }
  return outermost;
}

std::int32_t CKvProductInside::GetNamedViewCount() const {
  return GetLoader() == nullptr ? 0 : CountOf(GetLoader()->GetNamedViews());
}

std::unique_ptr<CKvNamedView> CKvProductInside::GetNamedView(std::int32_t index) const {
  const CKvNamedView* view =
      GetLoader() == nullptr ? nullptr : ElementAt(GetLoader()->GetNamedViews(), index);
  return view == nullptr ? nullptr : std::make_unique<CKvNamedView>(*view);
}

std::unique_ptr<CKvNamedView> CKvProductInside::GetDefaultNamedView() const {
  return norvlumo::StartupViewOf(GetBlock(ContainerSlot::kStartupCamera));
}

std::int32_t CKvProductInside::GetParameterCount() const {
  const Object* product = node_ == nullptr ? nullptr : node_->GetProductObject();
  return product == nullptr ? 0 : CountOf(GetLoader()->CollectParameters(*product));
}

std::unique_ptr<CKvUserParameter> CKvProductInside::GetParameter(std::int32_t index) const {
  if (index < 0 || index >= GetParameterCount()) return nullptr;
  return MakeParameter(*ObjectAt(GetLoader()->CollectParameters(*node_->GetProductObject()), index), *node_);
}

CKv_ERROR CKvProductInside::GetPartParameters(CKvPart* part,
                                              std::unique_ptr<CKvObjectCollection>& parameters) const {
  parameters.reset();
  if (part == nullptr) return CKV_VALUE_MISSING;
  return node_ == nullptr ? CKV_NOTHING_TO_RESOLVE : CollectPartParameters(*part, *node_, parameters);
}

std::int32_t CKvProductInside::GetDesignTableCount() const {
  const Object* product = node_ == nullptr ? nullptr : node_->GetProductObject();
  return product == nullptr ? 0 : CountOf(GetLoader()->CollectDesignTables(*product));
}

std::unique_ptr<CKvDesignTable> CKvProductInside::GetDesignTable(std::int32_t index) const {
  if (index < 0 || index >= GetDesignTableCount()) return nullptr;
  return MakeDesignTable(*ObjectAt(GetLoader()->CollectDesignTables(*node_->GetProductObject()), index),
                         *node_);
}

std::unique_ptr<CKvPublicationManager> CKvProductInside::GetPublicationManager() const {
  return node_ == nullptr || node_->GetProductObject() == nullptr ? nullptr : MakePublicationManager(*node_);
}

std::unique_ptr<CKvTPSSet> CKvProductInside::GetTPSSet() const {
  const Object* product = node_ == nullptr ? nullptr : node_->GetProductObject();
  if (product == nullptr || GetBlock(ContainerSlot::kDrawing) == nullptr ||
      GetLoader()->GetDocProp() == nullptr ||
      CKvSpecBlock::FindMappedId(GetBlock(ContainerSlot::kTtrs), Object::GetSignedId(product)) == -1) {
    return nullptr;
  }
  const ReaderError error = GetLoader()->GetRecord().error;
  return error == ReaderError::kNone || error == ReaderError::kCgrData ? MakeAnnotationSet(*node_) : nullptr;
}
