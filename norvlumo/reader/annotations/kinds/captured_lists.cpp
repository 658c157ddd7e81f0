/*
 * Makes the lists of what a capture shows and builds their entries on demand. An entry is an id
 * with the link of its document, 0 for the capture's own. Ids come first, read by AddListed, then
 * the reference records, read by AddRecordedEntries. Building an entry takes its document from
 * DocumentOf, which opens each link once. Annotations are then built in the context of their
 * component, views in that of the document.
 */
#include "norvlumo/reader/annotations/kinds/captured_lists.h"

#include <set>

#include "norvlumo/reader/loader/document_contents.h"
#include "norvlumo/reader/product/assembly/assembly_node.h"

namespace norvlumo::tps {
namespace {

// Newer documents name foreign entries by reference records, with their links among the block's integers.
void AddRecordedEntries(const Data& listed, std::int32_t firstLink,
                        std::vector<CapturedLists::Entry>& entries) {
  constexpr std::size_t kRecordSize = 46;
  // Record i belongs to integer firstLink + i: with firstLink 3, record 0 takes integer 3 and
  // record 1 integer 4. A block that has no integer there adds nothing.
  for (std::int32_t i = 0; listed.Ints() > firstLink && i < listed.Buffers(); ++i)
    entries.push_back({listed.BufferId(i, kRecordSize), listed.Int(firstLink + i)});
}

// An annotation of a component within the product has connections that start from that component.
SharedContext ContextOfAnnotation(const Object* annotation, const SharedContext& context) {
  if (context->node == nullptr) return context;
  const Data components(context->Reference(Data(annotation, "TTRSBloc").Id(0)), "Components");
  const Object* owner = Object::GetFather(Object::GetFather(FeatureIn(context->product, components.Link(0))));
  // An annotation of the product itself already has the right context.
  if (owner == nullptr || owner == context->node->GetProductObject()) return context;
  const CKvProdAsm* found = nullptr;
  context->node->VisitDescendants([&](const CKvProdAsm& node) {
    // The visit goes on after a match, so the test for null keeps the first instance where several
    // share one product object.
    if (found == nullptr && node.GetKind() == CKvProduct::kComponent && node.GetProductObject() == owner)
      found = &node;
  });
  return found == nullptr ? context : context->At(*found);
}

}  // namespace

const Object* NamedCameraOf(const Object* capture, const Context& context) {
  const Data views(capture, "CaptureViewBloc");
  const Object* camera =
      ObjectIn(context.document->GetContainers().Get(ContainerSlot::kCamera), views.Link(0));
  // The first link may instead belong to a view in another document. Null tells Views that this
  // link is still to be paired with an entry.
  return views.Links() > 0 && Object::GetCatalogIndex(camera) == catalogs::kCameras ? camera : nullptr;
}

// The "id" of an entry in another document is the link to that; its object is the next of the block's links.
void CapturedLists::AddListed(const Data& listed, std::int32_t firstId, std::int32_t firstLink, bool ofViews,
                              std::vector<Entry>& entries) const {
  const bool isProduct = context_->part == nullptr;
  for (std::int32_t i = firstId, nextLink = firstLink; i < listed.Ids(); ++i) {
    const bool isForeign = isProduct && CKvSpecDataBlock::GetLinkText(listed.Get(), i) != nullptr;
    const Object* own = isForeign ? nullptr : context_->Reference(listed.Id(i));
    if (ofViews && !IsA(own, "CATTPSView")) own = nullptr;
    // What is not found here counts as foreign in a product and is dropped in a part.
    if (own != nullptr) {
      if (!IsA(own, "CATTPSCapture")) entries.push_back({listed.Id(i), 0});
    } else if (isProduct && listed.Links() > 0) {
      // Only foreign entries use up a link. Ids 12, 40, 41, the last two foreign, with links 7 and
      // 9 give {12, 0}, {7, 40} and {9, 41}.
      entries.push_back({listed.Link(nextLink++), listed.Id(i)});
    }
  }
}

const std::vector<CapturedLists::Entry>& CapturedLists::Annotations() {
  if (annotations_) return *annotations_;
  const Data listed(capture_, "CaptureBloc");
  std::vector<Entry> entries;
  AddListed(listed, 0, 0, false, entries);
  // Integer 0 is the flag that GetCaptureFlag reads, so the links start at 1.
  AddRecordedEntries(listed, 1, entries);

  // A dimension may stand before the datum or tolerance that displays it, so all are collected
  // before any is erased. The link belongs to the key because the same id can occur in two
  // documents.
  std::set<Entry> displayed;
  for (const Entry& entry : entries) {
    // This opens the linked documents, so even counting the annotations can load parts.
    const SharedContext& document = DocumentOf(entry.link);
    const Object* object = document ? document->Reference(entry.id) : nullptr;
    if (!IsOneOf(GetAnnotationKind(object), KvTPSKind::kDatum, KvTPSKind::kTolerance)) continue;
    if (const std::int32_t id = DisplayedDimensionOf(object)) displayed.insert({id, entry.link});
  }
  std::erase_if(entries, [&](const Entry& entry) { return displayed.contains(entry); });
  // Stored only when complete: if something throws earlier, the next call starts afresh.
  return annotations_.emplace(std::move(entries));
}

// The active view and the camera, where there are such, come first in their lists.
const std::vector<CapturedLists::Entry>& CapturedLists::Views() {
  if (views_) return *views_;
  const Data listed(capture_, "CaptureViewBloc");
  std::vector<Entry> entries;
  AddListed(listed, CKvSpecDataBlock::GetSecondLinkFlag(listed.Get()) ? 1 : 0,
            NamedCameraOf(capture_, *context_) != nullptr ? 1 : 0, true, entries);
  // Integers 1 and 2 are the flags of GetViewFlag1 and GetViewFlag2, so the links start at 3.
  AddRecordedEntries(listed, 3, entries);
  return views_.emplace(std::move(entries));
}

const SharedContext& CapturedLists::DocumentOf(std::int32_t link) {
  if (link == 0) return context_;
  if (const auto found = documents_.find(link); found != documents_.end()) return found->second;
  // A document that does not open is kept as null and not tried again. References into the map
  // stay valid when others are added.
  return documents_.emplace(link, context_->OpenLinkedDocument(link)).first->second;
}

CKv_ERROR CapturedLists::Build(const std::vector<Entry>& entries, std::int32_t index, bool isView,
                               Shape& shape) {
  const Entry* entry = ElementAt(entries, index);
  if (entry == nullptr) return CKV_NOTHING;
  const SharedContext& document = DocumentOf(entry->link);
  if (!document) {
    // The link tells why there is no document: no path gives CKV_NOTHING, a target that is no part
    // or was not found CKV_OBJECT_MISSING. For a part that was found but did not open, views and
    // annotations differ in status.
    const Context::Link link = context_->ResolveLink(entry->link);
    if (link.path == nullptr) return CKV_NOTHING;
    if (!link.IsPart() || !link.isFound) return CKV_OBJECT_MISSING;
    return isView ? CKV_NOT_BUILT : CKV_NOTHING;
  }
  const Object* object = document->Reference(entry->id);
  return (isView ? document : ContextOfAnnotation(object, document))
      ->Build(object, shape, CKV_OBJECT_MISSING, CKV_NOT_BUILT);
}

CKv_ERROR CapturedLists::BuildAnnotation(std::int32_t index, Shape& annotation) {
  return Build(Annotations(), index, false, annotation);
}

CKv_ERROR CapturedLists::BuildView(std::int32_t index, Shape& view) {
  return Build(Views(), index, true, view);
}

}  // namespace norvlumo::tps
