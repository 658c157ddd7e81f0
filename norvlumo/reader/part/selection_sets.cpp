// A set lists its elements in the data block "Set". An element names its target by the last buffer of its
// "SetPath" or, without one, by the link of its "SetObject".
#include "norvlumo/reader/part/selection_sets.h"

#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/core/container/document_survey.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/part_inside.h"

namespace {

using DataBlockOfSet = CKvSpecDataBlock;

struct SelectedTarget {
  std::int32_t featureId = 0;
  std::string_view name;
};

SelectedTarget TargetOfElement(const CKvSpecObject* element) {
  // The first byte of a buffer counts a text before the name; these many bytes surround it.
  constexpr std::size_t kHeadOfOnlyBuffer = 7;
  constexpr std::size_t kHeadOfLastBuffer = 14;
  constexpr std::size_t kReferenceSize = 51;

  const DataBlockOfSet* path = CKvSpecObject::FindDataBlock(element, "SetPath");
  const std::int32_t count = DataBlockOfSet::GetBufferCount(path);
  if (count <= 0)
    return {DataBlockOfSet::GetLinkId(CKvSpecObject::FindDataBlock(element, "SetObject"), 0), {}};
  const auto bytes = CKvByteBuffer::GetBytes(DataBlockOfSet::GetBuffer(path, count - 1));
  if (count > 1 && bytes.size() == kReferenceSize) return {CKvRawData::GetReferencedId(bytes), {}};
  if (bytes.empty() || (count > 1 && bytes.size() < kReferenceSize)) return {};
  const std::size_t start = bytes[0] + (count == 1 ? kHeadOfOnlyBuffer : kHeadOfLastBuffer);
  return {0, norvlumo::TextOf(bytes.subspan(std::min(start, bytes.size())))};
}

}  // namespace

bool CKvPart::GetSelectionSetFactory(std::unique_ptr<CKvSelectionSetFactory>& factory) {
  const bool hasSets = Inside().Block(ContainerSlot::kSelectionSets) != nullptr;
  factory = hasSets ? std::make_unique<CKvSelectionSetFactory>(Inside()) : nullptr;
  return hasSets;
}

CKvSelectionSetFactory::CKvSelectionSetFactory(CKvPartInside& part) : part_(part) {
  const CKvSpecBlock* block = part.Block(ContainerSlot::kSelectionSets);
  for (std::int32_t i = 0; i < CKvSpecBlock::GetReferenceCount(block); ++i) {
    const CKvSpecObject* set = CKvSpecBlock::GetReference(block, i);
    if (EqualTexts(CKvSpecObject::GetLateType(set), "CATEarlySelSetSpec") &&
        CKvSpecObject::FindDataBlock(set, "Set")) {
      sets_.push_back(set);
    }
  }
}

CKv_ERROR CKvSelectionSetFactory::GetCount(std::int32_t& count) const {
  count = static_cast<std::int32_t>(sets_.size());
  return count > 0 ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvSelectionSetFactory::GetSelectionSet(std::int32_t index,
                                                  std::unique_ptr<CKvSelectionSet>& set) const {
  const auto* object = norvlumo::ElementAt(sets_, index);
  set = object == nullptr ? nullptr : std::make_unique<CKvSelectionSet>(part_, **object);
  return set ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvSelectionSet::GetName(std::string& name) const {
  name = norvlumo::TextOrEmpty(CKvSpecObject::GetName(&set_));
  return CKV_DONE;
}

CKv_ERROR CKvSelectionSet::GetCount(std::int32_t& count) const {
  count = DataBlockOfSet::GetObjectIdCount(CKvSpecObject::FindDataBlock(&set_, "Set"));
  return count > 0 ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvSelectionSet::GetElement(std::int32_t index,
                                      std::unique_ptr<CKvSelectionSetElement>& element) const {
  element.reset();
  std::int32_t count = 0;
  GetCount(count);
  if (index < 0 || index >= count) return CKV_NOTHING;
  const std::int32_t id = DataBlockOfSet::GetObjectId(CKvSpecObject::FindDataBlock(&set_, "Set"), index);
  const CKvSpecObject* object =
      CKvSpecBlock::FindObject(CKvSpecObject::GetBlock(&set_), static_cast<std::uint32_t>(id));
  if (object == nullptr) return CKV_NOTHING;
  const SelectedTarget target = TargetOfElement(object);
  element = std::make_unique<CKvSelectionSetElement>(part_, target.featureId, std::string(target.name));
  return CKV_DONE;
}

std::vector<CKvEntity*> CKvSelectionSetElement::FindEntities() const {
  if (!name_.empty()) return part_.Cells().ResolveName(name_, false);
  if (norvlumo::features::IsBodyOrSet(part_.Features().FindObject(featureId_)))
    return part_.Cells().CollectSubtreeResultEntities(featureId_);
  CKvEntity* result = featureId_ > 0 ? part_.Cells().FindResultEntity(featureId_) : nullptr;
  return result == nullptr ? std::vector<CKvEntity*>() : std::vector{result};
}

const std::vector<CKvEntity*>& CKvSelectionSetElement::Entities() {
  return norvlumo::MadeOnce(entities_, [&] { return FindEntities(); });
}

CKv_ERROR CKvSelectionSetElement::GetCount(std::int32_t& count) {
  count = static_cast<std::int32_t>(Entities().size());
  return CKV_DONE;
}

CKv_ERROR CKvSelectionSetElement::GetItem(std::int32_t index, std::int32_t& tag, CKvEntity*& entity) {
  CKvEntity* const* found = norvlumo::ElementAt(Entities(), index);
  entity = found == nullptr ? nullptr : *found;
  tag = entity == nullptr ? 0 : entity->GetTag();
  return index < 0 ? CKV_NOTHING : CKV_DONE;
}
