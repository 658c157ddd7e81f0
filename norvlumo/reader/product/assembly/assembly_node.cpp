#include "norvlumo/reader/product/assembly/assembly_node.h"

#include <algorithm>
#include <mutex>

#include "norvlumo/reader/core/base/text_helpers.h"

CKvProdAsm::CKvProdAsm(const Assembly& assembly, const Source& source, const CKvProdAsm* parent)
    : assembly_(assembly),
      source_(source),
      parent_(parent),
      level_(parent == nullptr ? 0 : parent->level_ + 1) {}

const CKvProdAsm* CKvProdAsm::GetChild(std::int32_t index) const {
  const auto* child = norvlumo::ElementAt(children_, index);
  return child == nullptr ? nullptr : *child;
}

const CKvProdAsm* CKvProdAsm::FindChildByInstanceName(std::string_view name) const {
  const auto child = std::ranges::find_if(children_, [&](const CKvProdAsm* node) {
    return node->GetInstanceName() != nullptr && EqualIgnoringCase(node->GetInstanceName(), name);
  });
  return child == children_.end() ? nullptr : *child;
}

void CKvProdAsm::BuildIdMap() const {
  // One lock for all: few nodes are ever asked, and each builds its map once.
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  if (idMap_) return;
  auto map = std::make_unique<std::map<std::int32_t, const CKvProdAsm*>>();
  VisitDescendants([&](const CKvProdAsm& node) {
    const auto layer = std::ranges::find(node.layers_, this, &Layer::scope);
    if (layer != node.layers_.end()) map->try_emplace(layer->attributes->id, &node);
  });
  idMap_ = std::move(map);
}

const CKvProdAsm* CKvProdAsm::FindNodeByObjectId(std::int32_t id) const {
  BuildIdMap();
  const auto found = idMap_->find(id);
  return found == idMap_->end() ? nullptr : found->second;
}

const CKvProdAsm::InstanceAttributes* CKvProdAsm::GetInstance() const {
  const auto layer = std::ranges::find_if(layers_, [&](const Layer& one) { return one.scope != this; });
  return layer == layers_.end() ? nullptr : layer->attributes;
}

std::vector<std::int32_t> CKvProdAsm::GetInstancePath() const {
  if (parent_ == nullptr) return layers_.empty() ? std::vector<std::int32_t>{} : std::vector{GetInstanceId()};
  std::vector<std::int32_t> path;
  for (const CKvProdAsm* node = this; node->parent_ != nullptr; node = node->parent_) {
    path.push_back(node->GetInstance()->id);
  }
  std::ranges::reverse(path);
  return path;
}

const char* CKvProdAsm::GetInstanceName() const {
  const InstanceAttributes* named = parent_ == nullptr ? GetOutermost() : GetInstance();
  return named == nullptr ? nullptr : named->InstanceName();
}

const char* CKvProdAsm::FirstText(const char* InstanceAttributes::*text) const {
  const auto layer =
      std::ranges::find_if(layers_, [&](const Layer& one) { return one.attributes->*text != nullptr; });
  return layer == layers_.end() ? nullptr : layer->attributes->*text;
}

const char* CKvProdAsm::GetPartNumber() const {
  const char* number = source_.product == nullptr ? nullptr : source_.product->partNumber;
  return number != nullptr ? number : FirstText(&InstanceAttributes::partNumber);
}

const char* CKvProdAsm::GetDescription() const { return FirstText(&InstanceAttributes::description); }

bool CKvProdAsm::IsActive() const {
  return std::ranges::all_of(layers_, [](const Layer& layer) { return layer.attributes->isActive; });
}

OverrideRecordStruct CKvProdAsm::GetRecord() const {
  OverrideRecordStruct record;
  record.node = this;
  for (const Layer& layer : layers_) record.Apply(*layer.attributes, layer.scope != this);
  return record;
}

std::vector<OverrideRecordStruct> CKvProdAsm::BuildOverrideRecords() const {
  std::vector<OverrideRecordStruct> records;
  OverrideRecordStruct record;
  record.node = this;
  auto layer = layers_.begin();
  for (record.owner = this; record.owner != nullptr; record.owner = record.owner->parent_) {
    for (; layer != layers_.end() && layer->scope == record.owner; ++layer) {
      record.Apply(*layer->attributes, layer->scope != this);
    }
    if (record.owner->IsOwner()) records.push_back(record);
  }
  return records;
}

KvPlacement CKvProdAsm::GetAbsolutePosition() const {
  const auto first = std::ranges::find_if(
      layers_, [&](const Layer& layer) { return layer.scope != this && layer.attributes->hasBag; });
  return first == layers_.end() ? kIdentityPlacement
                                : first->attributes->position.value_or(kIdentityPlacement);
}
