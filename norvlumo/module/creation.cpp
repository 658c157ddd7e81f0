// How documents begin: in session mode by file name, under an id of the session, and otherwise by options,
// behind an interface object that owns them.
#include <memory>
#include <string>
#include <utility>

#include "norvlumo/api/codes.h"
#include "norvlumo/cgr/cgr_document.h"
#include "norvlumo/module/cgr_interface.h"
#include "norvlumo/module/part_interface.h"
#include "norvlumo/module/product_interface.h"
#include "norvlumo/part/part_document.h"
#include "norvlumo/product/existing_file.h"
#include "norvlumo/product/product_document.h"
#include "norvlumo/session/accepted_material.h"
#include "norvlumo/session/call.h"
#include "norvlumo/session/session_state.h"

using norvlumo::Guarded;
using norvlumo::ReleaseOfIndex;
using norvlumo::TraceReturn;

namespace {

// Names within the document come from its path, which a host on Windows may give in the system's own text.
std::string InUtf8(const char* path) {
  return norvlumo::platform::PathText(norvlumo::platform::ToPath(path));
}

// What a document that is written anew keeps of the old one, so that links to it hold.
struct OldIdentity {
  std::string identifier = {};
  norvlumo::KeptObjects objects = {};

  // False when the file tells no identifier.
  bool Read(const std::string& path) {
    if (CCatiaV5File::ReadExistingDocumentId(path, identifier) != 0) return false;
    objects = norvlumo::ReadKeptObjects(path);
    return true;
  }
};

// ---- Session mode ----

std::unique_ptr<CCatiaV5File> MakeAnnouncedPart(const std::string& path, const std::string& identifier) {
  auto part = std::make_unique<CCatV5Part>(path, identifier);
  KvWPartOpt options;
  options.bodyProperties = new KvWBodyProp;
  options.bodyProperties->bodyType = 0;
  const bool isAnnounced = g_bPartInitialized != 0;
  if (isAnnounced) {
    *options.bodyProperties = g_DefaultBodyProp;
    options.release = g_nPartRelease;
  }
  if (part->setUpStatus < 0) return part;
  part->InitializePart(options, true);
  // A part whose host said nothing of its bodies begins with a set, and an empty part body for the first
  // solid.
  if (!isAnnounced) part->bodies.Find(part->currentBody)->standsFor = 1;
  return part;
}

std::unique_ptr<CCatiaV5File> MakeAnnouncedProduct(const std::string& path, const std::string& identifier) {
  const KvWV5Rx release = g_bProductInitialized != 0 ? g_nProductRelease : KvWV5Rx{};
  return std::make_unique<CCatV5Product>(path, ReleaseOfIndex(release), g_bProcessScenes != 0, identifier);
}

std::unique_ptr<CCatiaV5File> MakeAnnouncedCgr(const std::string& path) {
  const bool announced = g_bCgrInitialized != 0;
  return std::make_unique<CCatV5CGR>(path, ReleaseOfIndex(announced ? g_nCgrOption : KvWV5Rx{}),
                                     announced && g_bCgrOption != 0);
}

// ---- Document-interface mode ----

KvWPartOpt WithOwnMaterial(KvWPartOpt options) {
  KvWBodyProp* body = options.bodyProperties;
  if (body != nullptr && body->material == nullptr) body->SetMaterial(body->hostMaterial);
  return options;
}

std::unique_ptr<CCatV5Part> MakeDocument(const std::string& path, const KvWPartOpt& options,
                                         const std::string& identifier) {
  auto part = std::make_unique<CCatV5Part>(path, identifier);
  if (ReleaseOfIndex(options.release) >= norvlumo::kFirstVisualizationRelease)
    part->SetVisualization(options.visualisation);
  if (part->setUpStatus >= 0) part->InitializePart(WithOwnMaterial(options), false);
  return part;
}

std::unique_ptr<CCatV5Product> MakeDocument(const std::string& path, const KvWProdOpt& options,
                                            const std::string& identifier) {
  return std::make_unique<CCatV5Product>(path, ReleaseOfIndex(options.release), options.scenes, identifier);
}

std::unique_ptr<CCatV5CGR> MakeDocument(const std::string& path, const KvWCgrOpt& options,
                                        const std::string& /*identifier*/) {
  return std::make_unique<CCatV5CGR>(path, ReleaseOfIndex(options.release), options.representationMode);
}

// The journal opens last: nothing can fail after it, so that a refused creation leaves no journal and
// overwrites none.
template <typename Inside, typename Options, typename Interface>
int CreateBehindInterface(const Options* options, Interface*& created, int journalRefused) noexcept {
  created = nullptr;
  return Guarded(codes::kCreationFailed, [&] {
    if (options == nullptr || options->filePath == nullptr) return codes::kBadPath;
    const std::string path = InUtf8(options->filePath);
    if (!CCatiaV5File::IsFileNameAccepted(path)) return TraceReturn(codes::kBadPath);
    OldIdentity old;
    if constexpr (requires { options->existingDocument; }) {
      if (options->existingDocument && !old.Read(path)) return codes::kNoExistingIdentifier;
    }
    if (!norvlumo::IsReleaseIndex(options->release)) return codes::kNotInRelease;
    if constexpr (requires { options->bodyProperties; }) {
      const KvWBodyProp* body = options->bodyProperties;
      if (body != nullptr &&
          norvlumo::IsAnalysisRefused(norvlumo::MaterialOf(*body), ReleaseOfIndex(options->release)))
        return codes::kAnalysisRefused;
    }

    auto inside = std::make_unique<Inside>(MakeDocument(path, *options, old.identifier));
    CCatiaV5File& document = inside->Document();
    if (document.setUpStatus < 0) return codes::kSetUpFailed;
    document.identity.kept = std::move(old.objects);
    norvlumo::NoteOpenDocument(document);
    if (options->journal && document.OpenJournal(document, options->journalPath, path.c_str()) < 0)
      return journalRefused;
    created = inside.release();
    return 0;
  });
}

}  // namespace

int CCatiaV5File::CreateV5File(const char* fileName, bool existing) {
  const int result = Guarded(codes::kCreationFailed, [&] {
    g_bEntityInterfaceMode = 0;
    norvlumo::Trace("CCatV5Module::CreateV5File\n");
    norvlumo::Trace("FileName: %s\n", norvlumo::OrNull(fileName));
    if (fileName == nullptr) return TraceReturn(codes::kBadPath);
    const std::string name = InUtf8(fileName);
    OldIdentity old;
    if (existing && !old.Read(name)) return codes::kNoExistingIdentifier;
    if (!norvlumo::platform::CanWriteFile(name)) return TraceReturn(codes::kFileNotWritable);
    if (!IsFileNameAccepted(name)) return TraceReturn(codes::kBadPath);

    const bool partPending = g_bPartInitialized != 0;
    const bool productPending = g_bProductInitialized != 0;
    const bool cgrPending = g_bCgrInitialized != 0;
    std::unique_ptr<CCatiaV5File> document;
    switch (GetDocumentKind(name)) {
      case norvlumo::FileExtension::kPart:
        if (g_refusedKinds.part || productPending || cgrPending) return codes::kNoPartNow;
        document = MakeAnnouncedPart(name, old.identifier);
        break;
      case norvlumo::FileExtension::kProduct:
        if (g_refusedKinds.product || partPending || cgrPending) return codes::kNoProductNow;
        document = MakeAnnouncedProduct(name, old.identifier);
        break;
      case norvlumo::FileExtension::kCgr:
        if (g_refusedKinds.cgr || partPending || productPending) return codes::kNoCgrNow;
        if (cgrPending && !norvlumo::IsReleaseIndex(g_nCgrOption)) return codes::kNotInRelease;
        document = MakeAnnouncedCgr(name);
        break;
      default:
        return codes::kUnknownExtension;
    }
    if (document->setUpStatus < 0)
      return TraceReturn(document->setUpStatus == -1 ? codes::kFileNotOpened : codes::kSetUpFailed);
    document->identity.kept = std::move(old.objects);
    norvlumo::NoteOpenDocument(*document);
    const bool isProduct = document->IsProduct();
    const int id = norvlumo::RegisterDocument(std::move(document));
    norvlumo::UseUpAnnouncement(isProduct);
    return TraceReturn(id);
  });
  g_bAnnouncementYields = result < 0;
  if (g_bAnnouncementYields && g_bProcessScenes != 0) g_bProcessScenes = 2;
  return result;
}

int CCatiaV5File::CreateV5File(const char* fileName, const char* journalPath, int& journalResult,
                               bool existing) {
  journalResult = codes::kJournalRefused;
  const int id = CreateV5File(fileName, existing);
  if (id < 0) return id;
  // The document is open from here on: its host needs the id, with a journal or without.
  journalResult = Guarded(codes::kJournalRefused,
                          [&] { return OpenJournal(norvlumo::WorkDocument(), journalPath, fileName); });
  return id;
}

int CCatiaV5File::CreateV5CATPart(KvWPartOpt* options, CKvWCATPart*& part) {
  return CreateBehindInterface<CKvWCATPartInside>(options, part, codes::kJournalRefused);
}

int CCatiaV5File::CreateV5CATProduct(KvWProdOpt* options, CKvWCATProduct*& product) {
  return CreateBehindInterface<CKvWCATProductInside>(options, product, codes::kJournalRefused);
}

// Here hosts know a refused journal by the code of a failed creation.
int CCatiaV5File::CreateV5Cgr(KvWCgrOpt* options, CKvWCATCgr*& cgr) {
  return CreateBehindInterface<CKvWCATCgrInside>(options, cgr, codes::kCreationFailed);
}
