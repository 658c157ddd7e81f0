// What a view is and holds. Where it lies is in view_placement.cpp.
#include "norvlumo/reader/drawing/drw_view.h"

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/drawing/annotations/annotation_factory.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/drw_document.h"
#include "norvlumo/reader/drawing/geometry/item_factory.h"
#include "norvlumo/reader/drawing/geometry/point_chains.h"

using namespace norvlumo::drawing;

CKvDrwView::CKvDrwView(const CKvSpecObject& view, const CKvSpecObject& sheet, const CKvSpecObject* makeUp,
                       const CKvDrwDocument& document)
    : view_(&view),
      sheet_(&sheet),
      makeUp_(makeUp),
      document_(document),
      items_(GatherViewItems(view_, document.GetFeatureModel(), document.GetListHolders())) {}

CKv_ERROR CKvDrwView::GetId(std::int32_t& id) const {
  id = Object::GetSignedId(view_);
  return CKV_DONE;
}

CKv_ERROR CKvDrwView::GetName(std::string& name) const {
  name.clear();
  if (Object::FindValue(view_, "Name") == nullptr) return CKV_ATTRIBUTE_MISSING;
  const CKvSpecVal* text = Object::GetLiteralValue(Referenced(view_, "Name"));
  if (CKvSpecVal::GetValueKind(text) != SpecValueKind::kString) return CKV_OBJECT_MISSING;
  return CopyText(TextOrEmpty(CKvSpecVal::GetText(text, 0)), name);
}

CKv_ERROR CKvDrwView::GetType(std::int32_t& type) const {
  type = -1;
  return ReadInt(view_, "Type", type);
}

const std::vector<std::int32_t>* CKvDrwView::GetLinks() const {
  constexpr std::int32_t kNoLink = 254;

  if (links_) return &*links_;
  const Object* holder = Referenced(Referenced(view_, "HlrViewattr"), "ViewLinks");
  const CKvSpecVal* stored = Object::FindValue(holder, "PositiveLinks");
  if (stored == nullptr) return nullptr;
  std::vector<std::int32_t> links;
  for (std::int32_t i = 0; i < CKvSpecVal::CountOfKind(stored, SpecValueKind::kInt); ++i) {
    const std::int32_t id = CKvSpecVal::GetInt(stored, i);
    bool found = false, matches = false;
    const char* path =
        id == kNoLink ? nullptr : CKvDocProp::ResolveLinkPath(document_.GetDocProp(), id, found, matches);
    if (CKvDocProp::NamesFile(path)) links.push_back(id);
  }
  return &links_.emplace(std::move(links));
}

CKv_ERROR CKvDrwView::GetLinkedDocumentCount(std::int32_t& count) const {
  count = 0;
  return Guarded([&] {
    const std::vector<std::int32_t>* links = GetLinks();
    if (links != nullptr) count = CountOf(*links);
    return DoneIf(links != nullptr);
  });
}

CKv_ERROR CKvDrwView::GetLinkedDocument(std::int32_t index, std::string& path, bool& found,
                                        bool& matches) const {
  path.clear();
  found = matches = false;
  return Guarded([&] {
    const std::vector<std::int32_t>* links = GetLinks();
    const std::int32_t* id = links == nullptr ? nullptr : ElementAt(*links, index);
    if (id == nullptr) return CKV_OUT_OF_RANGE;
    path = TextOrEmpty(CKvDocProp::ResolveLinkPath(document_.GetDocProp(), *id, found, matches));
    return CKV_DONE;
  });
}

CKv_ERROR CKvDrwView::CreateItem(const std::vector<ViewItem>& list, std::int32_t index, Item& item) const {
  item.reset();
  const ViewItem* listed = ElementAt(list, index);
  if (listed == nullptr) return CKV_OUT_OF_RANGE;
  const EntityRecord* record = GetEntityRecord(listed->entity, document_.GetRecord());
  return HandOut(item, CKV_ITEM_NOT_BUILT, [&] {
    return record == nullptr ? CreateGeometry(listed->element) : CreateGeometry(listed->element, *record);
  });
}

CKv_ERROR CKvDrwView::GetGeometryCount(std::int32_t& count) const {
  count = CountOf(items_.generated) + CountOf(items_.entries) + CountOf(items_.sketched);
  return CKV_DONE;
}

CKv_ERROR CKvDrwView::GetGeometry(std::int32_t index, Item& item) const {
  const std::int32_t firstSketched = CountOf(items_.generated) + CountOf(items_.entries);
  return index < firstSketched ? GetGeneratedGeometry(index, item)
                               : GetSketchGeometry(index - firstSketched, item);
}

CKv_ERROR CKvDrwView::GetGeneratedCount(std::int32_t& count) const {
  count = CountOf(items_.generated);
  return CKV_DONE;
}

CKv_ERROR CKvDrwView::GetGeneratedGeometry(std::int32_t index, Item& item) const {
  const auto* entry = ElementAt(items_.entries, std::int64_t{index} - CountOf(items_.generated));
  if (entry == nullptr) return CreateItem(items_.generated, index, item);
  return HandOut(item, CKV_ITEM_NOT_BUILT,
                 [&] { return entry->number == 0 ? nullptr : std::make_unique<CKvDrw2DPolyLine>(*entry); });
}

CKv_ERROR CKvDrwView::GetSketchCount(std::int32_t& count) const {
  count = CountOf(items_.sketched);
  return CKV_DONE;
}

CKv_ERROR CKvDrwView::GetSketchGeometry(std::int32_t index, Item& item) const {
  return CreateItem(items_.sketched, index, item);
}

CKv_ERROR CKvDrwView::GetSecondaryGeneratedCount(std::int32_t& count) const {
  count = CountOf(items_.secondary);
  return CKV_DONE;
}

CKv_ERROR CKvDrwView::GetSecondaryGeneratedGeometry(std::int32_t index, Item& item) const {
  return CreateItem(items_.secondary, index, item);
}

CKv_ERROR CKvDrwView::GetAnnotationCount(std::int32_t& count) const {
  count = CountOf(items_.annotations);
  return CKV_DONE;
}

CKv_ERROR CKvDrwView::GetAnnotation(std::int32_t index,
                                    std::unique_ptr<CKvDrwAnnotationEntity>& annotation) const {
  const Object* feature = ItemOr(items_.annotations, index);
  return HandOut(annotation, feature == nullptr ? CKV_OUT_OF_RANGE : CKV_ITEM_NOT_BUILT,
                 [&] { return CreateAnnotation(feature, document_); });
}
