// Opens a part, and ties what was loaded together.
#include "norvlumo/reader/part/part_inside.h"

#include "norvlumo/reader/brep/entity_table.h"
#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "norvlumo/reader/core/container/open_documents.h"
#include "norvlumo/reader/part/part_entity_features.h"
#include "norvlumo/reader/topology/kv_filter.h"

namespace {

bool IsPartKind(DocumentKind kind) {
  return kind == DocumentKind::kPart || kind == DocumentKind::kShape || kind == DocumentKind::kCgr;
}

}  // namespace

CKvPartInside::CKvPartInside() { SetContext(this); }

CKvPartInside::~CKvPartInside() {
  ForgetDocument(*this);
  // A host's visitor may look at the part while it goes.
  SetVisitor(nullptr);
}

std::unique_ptr<CKvPartInside> CKvPartInside::Open(std::string_view path, std::string_view documentName,
                                                   DocumentKind kind, const LoadOptionsStruct& options) {
  if (kind != DocumentKind::kProbe && !IsPartKind(kind)) return nullptr;
  auto part = std::make_unique<CKvPartInside>();
  V5ContainerStruct& record = part->record_;
  const auto keptOpen = OpenContainerFile(path, documentName, record);
  const DocumentProbe probe = ProbeDocument(record);
  // A caller that names the kind may try a release that the probe does not know.
  if (probe.result != DocumentProbe::kReleaseNotRead) kind = static_cast<DocumentKind>(probe.result);
  if (!IsPartKind(kind)) return nullptr;

  record.kind = kind;
  record.options = options;
  if (kind != DocumentKind::kCgr && !part->Load()) return nullptr;
  if (kind == DocumentKind::kCgr &&
      !part->ReadCgrFile(norvlumo::Release{probe.release}, probe.byteOrder).IsOpen()) {
    throw CKvException("Error while reading CGR data");
  }
  part->FinishLoad();
  return part;
}

bool CKvPartInside::Load() {
  if (!ReadV5Document(record_, *this, LoadMode::kOnDemand)) return false;
  LoadMirrorContainers();
  // The probe has not told the kind of a document whose release it does not know.
  return std::ranges::count(record_.containers, "CATPrtCont", &ContainerEntry::name) > 0;
}

// The part does without all of them when one is damaged.
void CKvPartInside::LoadMirrorContainers() {
  const std::int32_t streams = GetContainerStreamCount(record_);
  for (std::int32_t stream = 0; stream < streams && std::ssize(mirrors_) < record_.mirrorContainers;
       ++stream) {
    if (GetContainerStreamName(stream, record_) != "CATDrwMirrorCont") continue;
    auto mirror = stream + 2 < streams
                      ? LoadMirrorContainer(stream, static_cast<std::int32_t>(mirrors_.size()))
                      : nullptr;
    if (!mirror) return mirrors_.clear();
    mirrors_.push_back(std::move(mirror));
  }
}

std::unique_ptr<MirrorContainer> CKvPartInside::LoadMirrorContainer(std::int32_t stream, std::int32_t index) {
  constexpr std::int32_t kMirrorStream = 26;  // a kind of spec stream

  const auto features = ReadContainerStream(stream, record_);
  auto geometry = ReadContainerStream(stream + 1, record_);
  const auto naming = ReadContainerStream(stream + 2, record_);
  if (!features || !geometry || !naming) return nullptr;
  auto mirror = std::make_unique<MirrorContainer>();
  mirror->descriptor = GetStreamDescriptorIndex(stream, record_);
  try {
    mirror->features = std::make_unique<CKvSpecBlock>(record_, nullptr, false);
    mirror->features->AttachStream(*features, kMirrorStream);
    mirror->features->Parse();
    mirror->naming.SetMirrorIndex(index);
    mirror->naming.SetRelease(record_.release);
    mirror->naming.Read(*naming, false);
    LoadGeometryContainer(*std::move(geometry), mirror->geometry);
    ResolveEntityHeaders(mirror->geometry);
    DecodeAllEntityRecords(mirror->geometry);
  } catch (const CKvException&) {
    return nullptr;
  }
  return mirror;
}

void CKvPartInside::FinishLoad() {
  cells_.emplace(*this, model_.emplace(*this));
  entityFeatures_ = norvlumo::NewEntityFeatures(*this);
  // Beside a tessellation, too: that holds only what is shown, and hidden faces have colours by their
  // features.
  if (record_.options.loadFeatures != 0) GetMfBrpBlock().LinkFeatures(record_);
  if (CKvCgr* cgr = DocumentContents::GetCgr()) cgr->CollectPartFaceTags();
}

EntityFeatures& CKvPartInside::GetEntityFeatures() {
  return entityFeatures_ ? *entityFeatures_ : DocumentContents::GetEntityFeatures();
}

// The host wants a tessellation and the document has none: its features' graphics stand in.
bool CKvPartInside::ShouldUseCgrGeometry() {
  return DocumentContents::GetCgr() == nullptr && record_.options.loadCgr != 0 &&
         record_.release >= norvlumo::kR10;
}

std::optional<std::int32_t> CKvPartInside::FindBodyFeatureId(const CKvEntity& entity) {
  if (entity.GetType() != norvlumo::entity_type::kAxis)
    return model_->FindFeatureIdOfTag(entity.GetRootOwner().GetTag());
  const std::int32_t tag = GetEntityChildTagOfType500(entity.GetId(), record_);
  return tag == -1 ? std::nullopt : std::optional(model_->FindFeatureIdOfTag(tag));
}
