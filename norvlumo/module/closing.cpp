// How documents end: their files are written and closed, and their owners release them.
#include <algorithm>
#include <memory>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/api/session.h"
#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/materials/material_document.h"
#include "norvlumo/module/cgr_interface.h"
#include "norvlumo/module/closing_order.h"
#include "norvlumo/module/part_interface.h"
#include "norvlumo/module/product_interface.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/session_state.h"

using norvlumo::Guarded;

CCatiaV5File::CCatiaV5File() = default;

CCatiaV5File::~CCatiaV5File() { norvlumo::ForgetOpenDocument(*this); }

namespace {

int PutInPlace(norvlumo::OutputFile& output) { return output.Close() ? 1 : codes::kLaterStepFailed; }

int WriteDirectory(CCatiaV5File& document) {
  const int result = document.WriteContainerDirectory();
  if (result < 0) return result;
  return document.output.Finish() ? 1 : codes::kLaterStepFailed;
}

// The highest id of a document that the session owns, products or others, 0 when there is none. Linked
// material documents close with their owners.
int LastOwnedDocument(bool isProduct) {
  const auto found = std::find_if(g_mapDocuments.rbegin(), g_mapDocuments.rend(), [&](const auto& entry) {
    return entry.second.owned != nullptr && entry.second.document->IsProduct() == isProduct;
  });
  return found == g_mapDocuments.rend() ? 0 : found->first;
}

// Products come last. 0, or the code of the first that fails; the others are closed all the same.
int CloseAllDocuments() {
  int result = 0;
  const auto attempt = [&](auto work) {
    const int done = Guarded(codes::kCloseFailed, work);
    if (result == 0) result = std::min(done, 0);
  };
  const auto close = [&](int id) { attempt([&] { return CCatiaV5File::CloseDocument(id); }); };
  while (const int id = LastOwnedDocument(false)) close(id);
  attempt([&] {
    for (const int id : norvlumo::OrderProducts()) close(id);
    return 0;
  });
  while (const int id = LastOwnedDocument(true)) close(id);
  return result;
}

template <typename Inside, typename Interface>
int CloseInterface(Interface*& given) noexcept {
  return Guarded(codes::kFailed, [&] {
    if (given == nullptr) return codes::kFailed;
    const std::unique_ptr<Inside> inside(static_cast<Inside*>(std::exchange(given, nullptr)));
    return inside->Document().WriteAndCloseDocument();
  });
}

}  // namespace

void CCatiaV5File::WriteLastContainers() {
  WritePropertySetsContainer();
  WritePreviewBlock();
  WriteStorageProperty2Container();
  WriteStorageLists();
}

int CCatiaV5File::WriteDocument() {
  if (isTorn) return codes::kMainStepFailed;
  if (IsCgr()) {
    return Guarded(codes::kMainStepFailed, [&] {
      const int result = WriteMainContainers();
      return result < 0 || output.Finish() ? result : codes::kMainStepFailed;
    });
  }
  int result = Guarded(codes::kMainStepFailed, [&] { return WriteMainContainers(); });
  if (result < 0) return result;
  result = Guarded(codes::kLaterStepFailed, [&] { return WriteOptionalContainers(); });
  if (result < 0) return result;
  return Guarded(codes::kLaterStepFailed, [&] { return WriteDirectory(*this); });
}

// The document takes its place last: what lay there must not be lost for one whose materials cannot be
// written.
int CCatiaV5File::WriteAndCloseDocument() {
  identity.BeginSave();
  int result = WriteDocument();
  if (result >= 0) result = CloseLinkedMaterialDocument();
  if (result >= 0) result = Guarded(codes::kLaterStepFailed, [&] { return PutInPlace(output); });
  if (result < 0) output.Discard();
  ReleaseLinkedMaterial();
  ClearDocumentTables();
  CloseJournal();
  return result < 0 ? result : 1;
}

int CCatiaV5File::CloseLinkedMaterialDocument() {
  if (linkedMaterial == nullptr) return 0;
  const int result = linkedMaterial->WriteAndCloseDocument();
  closedMaterialNames = linkedMaterial->TakeMaterialNames();
  ReleaseLinkedMaterial();
  return result;
}

void CCatiaV5File::ReleaseLinkedMaterial() {
  g_mapDocuments.erase(std::exchange(linkedMaterialId, -1));
  linkedMaterial = nullptr;
}

// Nothing here may fail: the file is complete. Records and dictionaries end with the document, which follows.
void CCatiaV5File::ClearDocumentTables() {
  DetachEntities();
  headerContainers.clear();
  propertyContainers.clear();
}

int CCatiaV5File::CloseDocument(int id) {
  const auto found = g_mapDocuments.find(id);
  if (id < 1 || found == g_mapDocuments.end()) return 0;
  if (found->second.owned == nullptr) {
    const auto owner = std::find_if(g_mapDocuments.begin(), g_mapDocuments.end(), [&](const auto& entry) {
      return entry.second.document->linkedMaterialId == id;
    });
    return owner == g_mapDocuments.end() ? 0 : owner->second.document->CloseLinkedMaterialDocument();
  }
  // The document ends with its entry, whatever comes of writing it.
  return g_mapDocuments.extract(found).mapped().document->WriteAndCloseDocument();
}

int CCatiaV5File::CloseV5File(int id) {
  norvlumo::Trace("CCatV5Module::CloseV5File\n");
  norvlumo::Trace("Id: %d\n", id);
  // What is announced stays, until the host announces anew.
  if (const auto& [part, product, cgr] = g_refusedKinds; part || product || cgr) ForgetAnnouncement();
  g_bAnnouncementYields = true;

  // This object may be among the documents that end here; nothing below uses it.
  const int result = Guarded(codes::kCloseFailed, [&] {
    return id == -1 ? CloseAllDocuments() : CloseDocument(id == 0 ? g_nCurrentDocSerial : id);
  });
  CCatiaV5Session::SetWorkPart(FindSessionDocument(g_nCurrentDocSerial) != nullptr ? g_nCurrentDocSerial : 0);
  return result == codes::kCloseFailed ? result : norvlumo::TraceReturn(result);
}

int CCatiaV5File::CloseV5CATPart(CKvWCATPart*& part) { return CloseInterface<CKvWCATPartInside>(part); }
int CCatiaV5File::CloseV5CATProduct(CKvWCATProduct*& product) {
  return CloseInterface<CKvWCATProductInside>(product);
}
int CCatiaV5File::CloseV5CATCgr(CKvWCATCgr*& cgr) { return CloseInterface<CKvWCATCgrInside>(cgr); }
