// The material document that a part or product links to.
#include <memory>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/materials/material_document.h"
#include "norvlumo/module/operations.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/platform/files.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/session_state.h"

namespace norvlumo {
namespace {

// That of every material document, and the first that can link to one.
constexpr Release kMaterialRelease = kR19;

// 0, -1 when the material document cannot be set up, or -5000 when it would take the place of a document of
// another kind.
int LinkMaterialDocument(CCatiaV5File& document, const char* path, bool registered) {
  const FileExtension extension = GetDocumentKind(path);
  // An extension that is not recognised passes; only one known to belong to another kind of
  // document is refused.
  if (extension != FileExtension::kUnknown && extension != FileExtension::kMaterial)
    return codes::kUnknownExtension;
  auto material = std::make_unique<CCatV5Material>(path, kMaterialRelease, registered);
  // The document has not been touched up to here, so a failed set-up just destroys the new
  // material document and leaves no link behind.
  if (material->setUpStatus < 0) return -1;

  // Path, identifier and date are read while material still owns the object. After the std::move
  // below it is null, so these lines must stay above it.
  document.linkedMaterialPath = material->output.Path();
  document.linkedMaterialIdentifier = material->identity.Of(norvlumo::material_containers::kMaterials).hex;
  document.linkedMaterialDate = material->identity.MadeAt();
  document.linkedMaterial = std::move(material);
  document.content.linkedMaterial = true;
  if (registered) {
    // The counter is raised first and its new value is the id: from 4 it goes to 5, and 5 is used.
    // The map entry takes a plain pointer, while document.linkedMaterial stays the owner, so the
    // entry is good only as long as the document keeps that material document.
    document.linkedMaterialId = ++g_nLastDocSerial;
    g_mapDocuments[document.linkedMaterialId].document = document.linkedMaterial.get();
  }
  if (document.IsJournalOn()) CLogFile::LogCreateLinkMaterialDoc(path, document);
  return 0;
}

}  // namespace

int CreateLinkedMaterialDoc(const Call& call, const char* path) {
  CCatiaV5File& document = call.document;
  if (path == nullptr) return codes::kBadPath;
  // A document links to one material document at most. LinkMaterialDocument sets this flag on
  // success, so a second call ends here, while a failed first call may be repeated.
  if (document.content.linkedMaterial) return codes::kMaterialDocumentLinkedBefore;
  if (!document.IsPart() && !document.IsProduct()) return codes::kTakesNoMaterialDocument;
  if (document.release < kMaterialRelease) return codes::kNotInRelease;
  if (!platform::CanWriteFile(path)) return codes::kFileNotWritable;
  if (!DocumentFiles::IsFileNameAccepted(path)) return codes::kBadPath;
  const int result = LinkMaterialDocument(document, path, true);
  // LinkMaterialDocument reports success as 0, which is replaced here by the id it stored in the
  // document.
  return result == 0 ? document.linkedMaterialId : result;
}

// An earlier link is tested before the path, the reverse of CreateLinkedMaterialDoc: a null path
// on a document already linked gives kMaterialDocumentLinkedBefore here and kBadPath there.
int CreateUnregisteredMaterialDoc(const Call& call, const char* path) {
  CCatiaV5File& document = call.document;
  if (document.content.linkedMaterial) return codes::kMaterialDocumentLinkedBefore;
  if (path == nullptr) return codes::kBadPath;
  if (!DocumentFiles::IsFileNameAccepted(path)) return TraceReturn(codes::kBadPath);
  return LinkMaterialDocument(document, path, false);
}

// For a part, linkedMaterialAdded is set by the first call that gets past the opening tests,
// whatever its linkFirstBody says. One call with false and then one with true therefore ends in
// kNotFirstMaterial, and that second material is not added; true followed by false goes through.
int AddMaterialToLinkedFile(const Call& call, const KvWMaterial* material, bool linkFirstBody) {
  CCatiaV5File& document = call.document;
  if (material == nullptr || material->GetType() != kFullMaterial) return -1;
  auto* part = dynamic_cast<CCatV5Part*>(&document);
  if (part == nullptr && !document.IsProduct()) return codes::kTakesNoLinkedMaterial;
  // The link must have been made by one of the two operations above before a material can be
  // added.
  if (document.linkedMaterial == nullptr) return -1;
  // Only the first material can be linked to the first body.
  if (part != nullptr && std::exchange(part->linkedMaterialAdded, true) && linkFirstBody)
    return codes::kNotFirstMaterial;

  KvWMaterial copy;
  CopyMaterialGeneric(material, &copy);
  const int id = document.linkedMaterial->AddMaterial(copy);
  document.linkedMaterial->SetMaterialName(id, MaterialName(copy));
  // A product is done here, as lighting and the first body are matters of a part.
  if (part == nullptr) {
    if (document.IsJournalOn()) CLogFile::ComponentMatlProperties(-1, material, id, document, true);
    return id;
  }
  // Lighting is kept in the part under the material's id, beside the linked document that holds
  // the material itself.
  part->linkedMaterialLights[id] = copy.rendering.lighting;
  if (linkFirstBody) {
    KvWMaterialAsLink link;
    link.SetInheritanceMode(copy.inheritanceMode);
    link.SetReferenceMaterialID(id);
    // A negative result ends the call before the journal lines below; the material is already in
    // the linked document by then.
    if (const int result = part->LinkFirstBodyMaterial(link); result < 0) return result;
  }
  if (part->IsJournalOn()) {
    part->LogMaterial(*material, id, true);
    part->LogMaterialLinkToFirstBody(id);
  }
  return id;
}

}  // namespace norvlumo

int CCatiaV5File::CreateLinkedMaterialDoc(const char* materialPath) {
  return norvlumo::OnWorkDocument(norvlumo::CreateLinkedMaterialDoc, materialPath);
}
int CCatiaV5File::AddMaterialToLinkedFile(KvWMaterial* material, bool linkFirstBody) {
  return norvlumo::OnWorkDocument(norvlumo::AddMaterialToLinkedFile, material, linkFirstBody);
}
