// Collections leave no trace in the session log. Their refusals are journalled like their results.
#include "norvlumo/api/rep_collection.h"

#include "norvlumo/cgr/annotations.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/cgr_interface.h"
#include "norvlumo/module/handles/handle_frame.h"

// Without memory the handle stays empty and refuses, and the close fails.
KvWRepCollection::KvWRepCollection() {
  // The lambda's 0 is a mere success code. What counts is what Begin leaves in the members, as a
  // constructor has no result to give the host.
  norvlumo::OnDocumentOf(nullptr, [&](CCatiaV5File& document) {
    Begin(document);
    return 0;
  });
}

KvWRepCollection::KvWRepCollection(CKvWCATCgr* cgr) {
  // A null cgr, or one of another class, gives null here. The constructor then ends before Begin,
  // document_ stays unset, and later calls end in Run with kNoRepresentationMode.
  auto* inside = dynamic_cast<CKvWCATCgrInside*>(cgr);
  if (inside == nullptr) return;
  norvlumo::GuardedChange(inside->Document(), codes::kFailed, [&] {
    Begin(inside->Document());
    return 0;
  });
}

KvWRepCollection::~KvWRepCollection() = default;

// Binds the collection to its document. A collection_ is made only for a CCatV5CGR with cgrOption
// set, but document_ is set in either case, so calls that need no tree still get past the first
// check in Run.
void KvWRepCollection::Begin(CCatiaV5File& document) {
  if (auto* cgr = dynamic_cast<CCatV5CGR*>(&document); cgr != nullptr && cgr->cgrOption)
    collection_ = &cgr->MakeRep<CRepCollectionInside>(*cgr);
  // This comes last on purpose: if MakeRep throws, document_ stays empty and Run refuses every
  // call.
  document_ = document.Reference();
}

// Runs work(document), then journal(result, document). What needs no tree is allowed in any CGR document.
template <typename Work, typename Journal>
int KvWRepCollection::Run(const Work& work, const Journal& journal, bool needsTree) noexcept {
  // Null when document_ was never set or its document has gone. The refusal that follows gets no
  // journal entry, as there is no document to write it to.
  CCatiaV5File* document = document_.lock().get();
  if (document == nullptr) return codes::kNoRepresentationMode;
  return norvlumo::GuardedChange(*document, codes::kFailed, [&] {
    // With cgrOption off, for example, SetColor is refused because collection_ is null, while
    // CreateCGRViewPlane goes on as long as IsCgr() holds.
    const bool isAllowed = needsTree ? collection_ != nullptr : document->IsCgr();
    const int result = isAllowed ? norvlumo::TakeVisualData(*document, [&] { return work(*document); })
                                 : codes::kNoRepresentationMode;
    // This runs after the work and for refusals as well, so the entry carries the final code. An
    // exception that leaves TakeVisualData skips it.
    if (document->IsJournalOn()) journal(result, *document);
    return result;
  });
}

int KvWRepCollection::AddRep(KvWRepCollection* child) {
  return Run(
      [&](auto&) {
        // The child's collection_ is read only while its document lives. A null child and one with
        // an expired document both reach the inner AddRep as null.
        return collection_->AddRep(child == nullptr || child->document_.expired() ? nullptr
                                                                                  : child->collection_);
      },
      [&](int result, auto& document) { CLogFile::RepCollectionDetails(child, result, document); });
}

int KvWRepCollection::AddRep(KvWBodyTess* tessellation) {
  return Run([&](auto&) { return collection_->AddRep(tessellation); },
             [&](int result, auto& document) { CLogFile::BodyVisualData(tessellation, result, document); });
}

int KvWRepCollection::AddRep(KvWWireTess* tessellation) {
  return Run([&](auto&) { return collection_->AddRep(tessellation); },
             [&](int result, auto& document) { CLogFile::WireRepDetails(tessellation, result, document); });
}

int KvWRepCollection::AddRepInstance(int id) {
  return Run([&](auto&) { return collection_->AddRepInstance(id); },
             [&](int result, auto& document) { CLogFile::AddedRepInstance(id, result, document); });
}

int KvWRepCollection::SetAsRootRep() {
  return Run([&](auto&) { return collection_->SetAsRootRep(); },
             [](int result, auto& document) { document.WriteJournalEntity("SetAsRootRep", result, {}, {}); });
}

int KvWRepCollection::SetBoundingSphere(KvWBoundingSphere* sphere) {
  return Run([&](auto&) { return collection_->SetBoundingSphere(sphere); },
             [&](int result, auto& document) { CLogFile::BoundingSphere(sphere, result, document); });
}

int KvWRepCollection::SetColor(KvWColor color) {
  // The journal callback takes the address of the by-value parameter, which is valid because Run
  // uses its callbacks before it returns.
  return Run([&](auto&) { return collection_->SetColor(color); },
             [&](int result, auto& document) { CLogFile::ComponentColor(-1, &color, result, document); });
}

int KvWRepCollection::SetTransparency(int transparency) {
  return Run([&](auto&) { return collection_->SetTransparency(transparency); },
             [&](int result, auto& document) {
               CLogFile::ComponentTransparency(-1, transparency, result, document);
             });
}

int KvWRepCollection::SetMaterial(KvWCGRMaterial* material) {
  return Run([&](auto&) { return collection_->SetMaterial(material); },
             [&](int result, auto& document) { CLogFile::CGRMaterialData(material, result, document); });
}

int KvWRepCollection::SetTransformationMatrix(KvWTransform* matrix) {
  return Run([&](auto&) { return collection_->SetTransformationMatrix(matrix); },
             [&](int result, auto& document) { CLogFile::TransformationMatrix(matrix, result, document); });
}

int KvWRepCollection::CreateCGRViewPlane(KvWCGRViewPlane* plane) {
  // The work uses the document that Run passes in and never touches collection_, which may be null
  // here because needsTree is false.
  return Run([&](auto& document) { return norvlumo::CreateCGRAnnotViewPlane(document, plane); },
             [&](int result, auto& document) { CLogFile::CGRAnnotViewPlane(plane, result, document); },
             false);
}

// The first argument has no name because neither the work nor the journal uses it; the annotation
// goes to the document, not to a component of the collection.
int KvWRepCollection::SetAnnotation(int, KvWCGRAnnotation* annotation) {
  return Run([&](auto& document) { return norvlumo::SetCGRAnnotation(document, annotation); },
             [&](int result, auto& document) { CLogFile::CGRAnnotation(annotation, result, document); },
             false);
}
