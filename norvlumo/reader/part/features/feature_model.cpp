// How the model finds features, their places and the records of their bodies.
#include "norvlumo/reader/part/features/feature_model.h"

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/entity_types.h"
#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/core/spec/spec_walk.h"
#include "norvlumo/reader/part/features/feature_kinds.h"

using namespace norvlumo::features;

CKvPartFeatureModel::CKvPartFeatureModel(DocumentContents& document)
    : document_(document),
      record_(document.GetRecord()),
      block_(document.GetPartBlock()),
      naming_(document.GetMfBrpBlock()),
      specVersion_(block_ == nullptr ? norvlumo::SpecVersion{} : block_->GetSpecVersion()) {
  bodies_.reserve(record_.bodies.size());
  for (const std::int32_t entity : record_.bodies) {
    const std::int32_t firstType = GetEntityTypeCode(GetEntityChildId(entity, 0, record_), record_);
    bodies_[GetEntityTag(entity, record_)] = {entity, std::max(ClassifyEntityChildren(entity, record_), 0),
                                              firstType == norvlumo::record_type::kLump};
  }
  for (const std::int32_t entity : record_.clouds) clouds_.try_emplace(GetEntityTag(entity, record_), entity);
}

const Feature* CKvPartFeatureModel::FindFeature(std::int32_t id) const {
  return CKvSpecBlock::FindFeature(block_, static_cast<std::uint32_t>(id));
}

const Feature* CKvPartFeatureModel::FindObject(std::int32_t id) const {
  return CKvSpecBlock::FindObject(block_, static_cast<std::uint32_t>(id));
}

const Feature* CKvPartFeatureModel::FindFeatureOrLiteral(std::int32_t id) const {
  const Feature* feature = FindFeature(id);
  return feature != nullptr ? feature : CKvSpecBlock::FindLiteral(block_, static_cast<std::uint32_t>(id));
}

const Feature* CKvPartFeatureModel::FindFeatureOfTag(std::int32_t tag) const {
  return FindObject(naming_.GetFeatureIndexOfTag(tag));
}

const Feature* CKvPartFeatureModel::GetCurrentFeature() const {
  return record_.error == ReaderError::kPartContainer ? nullptr : Referenced(GetRoot(), "CurrentFeature");
}

std::int32_t CKvPartFeatureModel::GetFeatureListIndex(const Feature* body, const Feature* feature) {
  if (feature == nullptr || record_.error == ReaderError::kPartContainer) return -1;
  const auto& positions = norvlumo::MadeOnce(listPositions_, body, [&] {
    ById<std::int32_t> positionOf;
    for (std::int32_t position = 0; const Feature* member : MembersOf(body))
      positionOf.try_emplace(IdOf(member), position++);
    return positionOf;
  });
  return ValueOr(positions, IdOf(feature), -1);
}

std::optional<std::int32_t> CKvPartFeatureModel::FindConsumingOperation(std::int32_t bodyId) const {
  return block_ == nullptr ? std::nullopt : block_->GetConsumers().Find(bodyId);
}

const Feature* CKvPartFeatureModel::FindEnclosing(const Feature* feature) const {
  const auto* path =
      CatalogOf(feature) == kMechanicalModeler ? CKvSpecBlock::FindPath(block_, IdOf(feature)) : nullptr;
  return path == nullptr ? FatherOf(feature) : FindFeature(path->id);
}

const Feature* CKvPartFeatureModel::FindOwningBody(const Feature* feature) {
  return FindUpwards(FatherOf(feature), [](const Feature* at) { return IsBodyOrSet(at) || Is(at, kSketch); });
}

const Feature* CKvPartFeatureModel::FindBodyListingFeature(const Feature* feature) {
  const auto collect = [&] {
    ById<const Feature*> bodyOf;
    for (std::int32_t i = 0; i < CKvSpecBlock::GetBodyListCount(block_); ++i) {
      const Feature* body = FindFeature(CKvSpecBlock::GetBodyListId(block_, i));
      for (const Feature* member : MembersOf(body)) bodyOf.try_emplace(IdOf(member), body);
    }
    return bodyOf;
  };
  return feature == nullptr ? nullptr
                            : ValueOr(norvlumo::MadeOnce(listingBodies_, collect), IdOf(feature), nullptr);
}

const CKvPartFeatureModel::Body* CKvPartFeatureModel::FindBody(std::int32_t tag) const {
  const auto found = bodies_.find(tag);
  return found == bodies_.end() ? nullptr : &found->second;
}

std::int32_t CKvPartFeatureModel::GetResultKind(std::int32_t id) const {
  const Body* body = FindBody(FindBodyTagOfFeature(id));
  return body == nullptr ? 0 : body->kind;
}

std::int32_t CKvPartFeatureModel::GetEntityIndexOfTag(std::int32_t tag) const {
  std::call_once(tagIndexBuilt_, [&] {
    std::int32_t entity = 0;
    for (const EntityRecord& record : record_.entities)
      tagIndex_[static_cast<std::int32_t>(record.tag)] = entity++;
  });
  return ValueOr(tagIndex_, tag, -1);
}

std::int32_t CKvPartFeatureModel::FindCloudOfTag(std::int32_t tag) const { return ValueOr(clouds_, tag, -1); }

bool CKvPartFeatureModel::HasStoredError() const {
  return record_.error != ReaderError::kNone && record_.error != ReaderError::kCgrData;
}
