// What the other containers and the header of a part hold.
#include <cmath>

#include <algorithm>

#include "norvlumo/format/byte_order.h"
#include "norvlumo/reader/annotations/tps_set.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/materials/material_feature.h"
#include "norvlumo/reader/part/features/feature_kinds.h"
#include "norvlumo/reader/part/mass_property.h"
#include "norvlumo/reader/part/part_inside.h"
#include "norvlumo/reader/topology/kv_filter.h"

using namespace norvlumo::features;

namespace {

std::span<const std::int32_t> MeasuresOfPart(CKvPartFeatureModel& model) {
  return model.GetRoot() == nullptr ? std::span<const std::int32_t>()
                                    : model.GetMeasureLinks(IdOf(model.GetRoot()));
}

std::int32_t MaterialOfPart(CKvPartFeatureModel& model) {
  return model.GetRoot() == nullptr ? 0 : model.GetMaterialOfFeature(IdOf(model.GetRoot()));
}

}  // namespace

ReaderError CKvPart::GetError() const {
  const V5ContainerStruct& record = Table();
  return record.error == ReaderError::kNone && record.hasCutEntity ? ReaderError::kOpenPart : record.error;
}

std::int32_t CKvPart::CollectNamedViews() {
  auto& views = Inside().namedViews_;
  if (!views) views = norvlumo::NamedViewsOf(Inside().Block(ContainerSlot::kCamera));
  return static_cast<std::int32_t>(views->size());
}

const CKvNamedView* CKvPart::GetNamedView(std::int32_t index) {
  CollectNamedViews();
  return norvlumo::ElementAt(*Inside().namedViews_, index);
}

CKv_ERROR CKvPart::GetStartupView(std::unique_ptr<CKvNamedView>& view) {
  view = norvlumo::StartupViewOf(Inside().Block(ContainerSlot::kStartupCamera));
  return view ? CKV_DONE : CKV_NOTHING;
}

std::int32_t CKvPart::GetMassPropertyCount() {
  return static_cast<std::int32_t>(MeasuresOfPart(Inside().Features()).size());
}

CKv_ERROR CKvPart::GetMassProperty(std::int32_t index, std::unique_ptr<CKvMassProperty>& property) {
  property.reset();
  const auto measures = MeasuresOfPart(Inside().Features());
  const std::int32_t* id = norvlumo::ElementAt(measures, index);
  if (id == nullptr) return measures.empty() ? CKV_OBJECT_MISSING : CKV_NOTHING;
  property = std::make_unique<CKvMassProperty>(*id, Inside().GetContainers());
  return CKV_DONE;
}

bool CKvPart::HasPositionedMaterial() { return MaterialOfPart(Inside().Features()) != 0; }

std::int32_t CKvPart::GetMaterial(std::unique_ptr<CKvMaterialFeature>& material) {
  material.reset();
  if (Inside().GetPartBlock() == nullptr) return 0;
  if (!HasPositionedMaterial()) return -1;
  Inside().GetEntityFeatures().MakeMaterial(MaterialOfPart(Inside().Features()), material);
  return 0;
}

std::unique_ptr<CKvTPSSet> CKvPart::GetAnnotationSet() {
  constexpr ReaderError kFatal[] = {ReaderError::kPartContainer, ReaderError::kDrawingContainer,
                                    ReaderError::kTtrsContainer, ReaderError::kBrepContainer};
  if (std::ranges::count(kFatal, GetError()) > 0 || Inside().Block(ContainerSlot::kDrawing) == nullptr) {
    return nullptr;
  }
  return norvlumo::tps::NewSet(Inside());
}

std::unique_ptr<CKvPartProductInfo> CKvPart::GetPartProductInfo() {
  if (GetError() == ReaderError::kPartProductContainer || GetError() == ReaderError::kPartContainer)
    return nullptr;
  const CKvSpecBlock* product = Inside().Block(ContainerSlot::kProduct);
  return std::make_unique<CKvPartProductInfo>(product != nullptr ? product : Inside().GetPartBlock());
}

CKvDocProp* CKvPart::GetDocProp() { return Inside().GetDocProp(); }

CKvLayer* CKvPart::GetLayers() {
  CKvPartInside& part = Inside();
  CKvStdBlock* standard = GetLoadedStdBlock(part.GetStdBlock());
  if (part.layers_ == nullptr && standard != nullptr) part.layers_ = standard->NewLayerOfBlock();
  return part.layers_;
}

CKvFilter* CKvPart::GetFilters() {
  CKvPartInside& part = Inside();
  const CKvStdBlock* standard = GetLoadedStdBlock(part.GetStdBlock());
  if (!part.filters_ && standard != nullptr) part.filters_ = NewFilterOfBlock(*standard);
  return part.filters_.get();
}

bool CKvPart::GetDocumentName(std::string& name) const {
  name = Table().documentName;
  return !name.empty();
}

CKv_ERROR CKvPart::GetDocumentId(std::array<std::uint8_t, 16>& identifier) const {
  identifier = {};
  const std::vector<ContainerEntry>& containers = Table().containers;
  auto main = std::ranges::find(containers, "CATProdCont", &ContainerEntry::name);
  if (main == containers.end() && Table().kind == DocumentKind::kPart) {
    main = std::ranges::find(containers, "CATPrtCont", &ContainerEntry::name);
  }
  if (main == containers.end()) return CKV_NOTHING;
  const auto stored = ReadContainerIdentifier(*main, Table());
  if (stored) identifier = *stored;
  return stored ? CKV_DONE : CKV_NOTHING;
}

CKv_ERROR CKvPart::GetHeaderValues(HeaderValues& values) {
  // Offsets in the header's stream.
  constexpr std::size_t kFirst = 1076;
  constexpr std::size_t kTolerance = 1116;
  constexpr std::size_t kLast = 1124;

  values = {};
  const V5ContainerStruct& record = Table();
  if (record.header.size() < kLast + sizeof(double) || !record.headerOrder) return CKV_NOTHING;
  const auto real = [&](std::size_t offset) {
    return norvlumo::LoadNumber<double>(&record.header[offset], *record.headerOrder);
  };
  // The sag of the tessellation, to six decimals, goes before that of the header.
  const CKvCgr* cgr = Inside().DocumentContents::GetCgr();
  const double sag = cgr == nullptr ? 0 : std::trunc(double{cgr->GetHeaderValue()} * 1e6) / 1e6;
  values = {real(kFirst), record.modelExtent, record.modelResolution, sag != 0 ? sag : real(kTolerance),
            real(kLast)};
  return CKV_DONE;
}

bool CKvPart::HasShePartObject() const {
  const FeatureList listed = All(Inside().Features().GetRoot(), "ShePart");
  return std::ranges::any_of(listed, [](const Feature* feature) { return Is(feature, kShePart); });
}
