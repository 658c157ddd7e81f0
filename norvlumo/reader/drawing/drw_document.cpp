/*
 * Opens a drawing, or takes contents that are loaded, and answers for its root, sheets, drafting
 * standard and container. Construction runs from the contents to the feature model, the root and
 * the standard, and nothing is searched again later. A failed load still gives a document: its
 * block is removed, so no root is found, and the questions about sheets answer CKV_OBJECT_MISSING.
 */
#include "norvlumo/reader/drawing/drw_document.h"

#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/geometry/piecewise_items.h"
#include "norvlumo/reader/drawing/geometry/point_chains.h"
#include "norvlumo/reader/drawing/geometry/spline_record.h"
#include "norvlumo/reader/part/features/feature_model.h"

using namespace norvlumo::drawing;

namespace {

std::unique_ptr<DocumentContents> LoadContents(std::string_view path) {
  auto contents = std::make_unique<DocumentContents>();
  V5ContainerStruct& record = contents->GetRecord();
  record.drawing = true;
  record.kind = DocumentKind::kDrawing;
  record.options.loadFeatures = 1;
  // Held in a variable until the reading is over, and tested first, so that a file that did not
  // open is not read.
  const auto keptOpen = OpenContainerFile(path, {}, record);
  if (!keptOpen || !ReadV5Document(record, *contents, LoadMode::kFull)) {
    SetContainerError(CKvDrwDocument::kNotRead, record);
    // Takes away what was read by halves, so that GetBlock gives null and no root is found in it.
    contents->GetContainers().Clear(ContainerSlot::kDrawing);
  }
  return contents;
}

// Looks at the places 0 to 100 and takes the first drawing there. One further back is not found,
// and the document then acts as one without a root.
const Object* FindRoot(const CKvSpecBlock* block) {
  constexpr std::int32_t kLastPlace = 100;
  for (std::int32_t i = 0; i <= kLastPlace; ++i)
    if (const Object* feature = CKvSpecBlock::GetFeature(block, i); Is(feature, drafting_type::kDrawing))
      return feature;
  return nullptr;
}

}  // namespace

CKvDrwDocument::CKvDrwDocument(std::string_view path) : CKvDrwDocument(LoadContents(path)) {}

// The contents must not be null. Members are set in the order in which the class declares them,
// and the later ones read contents_, so it has to stay declared first.
CKvDrwDocument::CKvDrwDocument(std::unique_ptr<DocumentContents> contents)
    : contents_(std::move(contents)),
      model_(std::make_unique<CKvPartFeatureModel>(*contents_)),
      root_(FindRoot(GetBlock())),
      standard_(GetBlock(), contents_->GetStdBlock().get()) {}

// Defined here because the header only declares CKvPartFeatureModel, and unique_ptr needs the
// whole type to delete it.
CKvDrwDocument::~CKvDrwDocument() = default;

CKv_ERROR CKvDrwDocument::GetRootObjectId(std::int32_t& id) const {
  id = Object::GetSignedId(root_);
  return root_ == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
}

CKv_ERROR CKvDrwDocument::GetSheetCount(std::int32_t& count) const {
  count = CountOf(Listed(root_, "SheetList"));
  return root_ == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
}

CKv_ERROR CKvDrwDocument::GetSheet(std::int32_t position, std::unique_ptr<CKvDrwSheet>& sheet) const {
  sheet.reset();
  if (root_ == nullptr) return CKV_OBJECT_MISSING;
  const auto* entry = ElementAt(Listed(root_, "SheetList"), position);
  // Differs from the answer for an entry that is no feature, so that a caller can tell the end of
  // the list from a damaged entry.
  if (entry == nullptr) return CKV_NOTHING;
  if (!IsFeature(*entry)) return CKV_OBJECT_MISSING;
  sheet = New<CKvDrwSheet>(**entry, *this);
  return DoneIf(sheet != nullptr, CKV_NOT_BUILT);
}

CKv_ERROR CKvDrwDocument::GetCurrentSheetId(std::int32_t& id) const {
  // AnswerCurrentId leaves the id alone when it fails, so the -1 must be set before. The stored
  // number counts from 1: 2 names the entry at position 1.
  id = -1;
  if (root_ == nullptr) return CKV_OBJECT_MISSING;
  return AnswerCurrentId(root_, "Current_Sheet", "SheetList", CKV_WRONG_VALUE, id);
}

CKv_ERROR CKvDrwDocument::GetStandardName(std::string& name) const { return standard_.GetName(name); }

CKv_ERROR CKvDrwDocument::GetStandardParentName(std::string& name) const {
  return standard_.GetParentName(name);
}

CKv_ERROR CKvDrwDocument::GetStandardVersion(std::int32_t& version) const {
  return standard_.GetVersion(version);
}

CKv_ERROR CKvDrwDocument::GetContainerIdentifier(std::array<std::uint8_t, 16>& identifier) const {
  // Cleared first, so that a failure leaves zeros instead of an older identifier.
  identifier = {};
  const std::vector<ContainerEntry>& containers = GetRecord().containers;
  const auto container = std::ranges::find(containers, "CATDrwCont", &ContainerEntry::name);
  if (container == containers.end()) return CKV_NOTHING;
  const auto stored = ReadContainerIdentifier(*container, GetRecord());
  if (stored) identifier = *stored;
  return stored ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvDrwDocument::ConvertSplineToBSpline(const CKvDrw2DSplineCurve& spline,
                                                 std::unique_ptr<CKvDrw2DBSplineCurve>& curve) {
  return HandOut(curve, CKV_NOTHING, [&] {
    // Only the object is passed on: the new curve does not count as sketched and has the default
    // transform, not that of the given spline.
    const CKvDrwGeomEntity::Source source{spline.GetSpecObject()};
    const EntityRecord* record =
        norvlumo::drawing::ConvertSplineToBSpline(source.object, contents_->GetRecord());
    return record == nullptr ? nullptr : std::make_unique<CKvDrw2DBSplineCurve>(source, record);
  });
}
