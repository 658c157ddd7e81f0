#include "norvlumo/reader/part/publications/publication.h"

#include <mutex>

#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/part/publications/published_target.h"

namespace norvlumo {
namespace {

class CKvPublicationInside final : public CKvPublication {
public:
  CKvPublicationInside(const CKvSpecObject& entry, PublicationResolver resolve)
      : entry_(entry), resolve_(std::move(resolve)) {}

  CKv_ERROR GetName(std::string& name) const override {
    name = CKvSpecObject::FindString(&entry_, "_PubName").value_or("");
    const bool isText =
        CKvSpecVal::CountOfKind(CKvSpecObject::FindValue(&entry_, "_PubName"), SpecValueKind::kString) > 0;
    return isText ? CKV_DONE : CKV_NOTHING;
  }

  CKv_ERROR GetStatus(std::int32_t& status) override {
    status = EnsureResolved().status;
    return status == kUnresolved ? CKV_NOTHING : CKV_DONE;
  }

  CKv_ERROR GetElementType(std::int32_t& type) override {
    type = EnsureResolved().type;
    return CKV_DONE;
  }

  CKv_ERROR GetComponentId(std::int32_t& id) override {
    const bool isFound = EnsureResolved().status != kUnresolved;
    id = isFound ? target_.componentId : 0;
    return isFound ? CKV_DONE : CKV_NOTHING;
  }

  CKv_ERROR GetElementCount(std::int32_t& count) override {
    const bool isResolved = EnsureResolved().status == kResolved;
    count = static_cast<std::int32_t>(elements_.size());
    return isResolved ? CKV_DONE : CKV_NOTHING;
  }

  CKv_ERROR GetElement(std::int32_t index, CKvEntity*& entity) override {
    entity = ElementOf(index);
    if (IsPointFeature(entity)) entity = target_.part->Cells().GetPointOfGroup(*entity);
    return entity == nullptr ? CKV_NOTHING : CKV_DONE;
  }

  CKv_ERROR GetElementIds(std::int32_t index, std::int32_t& entityIndex, std::int32_t& bodyTag,
                          std::int32_t& resultBodyTag) override {
    const CKvEntity* element = ElementOf(index);
    if (element == nullptr) return CKV_DONE;
    CKvPartInside& part = *target_.part;
    if (IsPointFeature(element)) {
      const std::int32_t vertex = GetRecordFirstGrandchild(element->GetId(), part.GetRecord());
      if (vertex < 0) return CKV_NOTHING;
      entityIndex = vertex;
      bodyTag = resultBodyTag = element->GetTag();
      return CKV_DONE;
    }
    entityIndex = element->GetId();
    const std::int32_t tag = part.Features().FindBodyTagOfFeature(target_.featureId);
    if (tag == 0) return CKV_DONE;
    bodyTag = tag;
    const std::int32_t showing = target_.kind == Kind::kCells ? part.Cells().FindShowingBodyTag(tag) : tag;
    if (showing != 0 && target_.kind != Kind::kBody) resultBodyTag = showing;
    return CKV_DONE;
  }

private:
  using Kind = PublishedTarget::Kind;

  const PublishedTarget& EnsureResolved() {
    std::call_once(resolved_, [this] {
      target_ = resolve_(entry_);
      elements_ = FindElements(target_);
    });
    return target_;
  }

  CKvEntity* ElementOf(std::int32_t index) {
    EnsureResolved();
    CKvEntity* const* element = ElementAt(elements_, index);
    return element == nullptr ? nullptr : *element;
  }

  // Its element is the point, not the group.
  bool IsPointFeature(const CKvEntity* element) const {
    return target_.kind == Kind::kFeature && element != nullptr &&
           element->GetType() == entity_type::kPointGroup;
  }

  const CKvSpecObject& entry_;
  PublicationResolver resolve_;
  std::once_flag resolved_;
  PublishedTarget target_;
  std::vector<CKvEntity*> elements_;
};

class CKvPublicationManagerInside final : public CKvPublicationManager {
public:
  CKvPublicationManagerInside(features::FeatureList entries, PublicationResolver resolve)
      : entries_(entries), resolve_(std::move(resolve)) {}

  CKv_ERROR GetCount(std::int32_t& count) const override {
    count = static_cast<std::int32_t>(entries_.size());
    return CKV_DONE;
  }

  CKv_ERROR GetPublication(std::int32_t index, std::unique_ptr<CKvPublication>& publication) const override {
    const auto* entry = ElementAt(entries_, index);
    publication = entry == nullptr || *entry == nullptr
                      ? nullptr
                      : std::make_unique<CKvPublicationInside>(**entry, resolve_);
    return entry == nullptr ? CKV_NOTHING : CKV_DONE;
  }

private:
  features::FeatureList entries_;
  PublicationResolver resolve_;
};

}  // namespace

std::unique_ptr<CKvPublicationManager> NewPublicationManager(const CKvSpecObject* product,
                                                             PublicationResolver resolve) {
  const features::FeatureList entries = features::All(product, "_PubConnectors");
  return entries.empty() ? nullptr
                         : std::make_unique<CKvPublicationManagerInside>(entries, std::move(resolve));
}

}  // namespace norvlumo

bool CKvPart::GetPublicationManager(std::unique_ptr<CKvPublicationManager>& manager) {
  CKvPartInside& part = Inside();
  manager = norvlumo::NewPublicationManager(
      CKvSpecBlock::GetProductRoot(part.Block(ContainerSlot::kProduct)),
      [&part](const CKvSpecObject& entry) { return norvlumo::ResolveInPart(entry, part); });
  return manager != nullptr;
}
