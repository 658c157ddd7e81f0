#include "norvlumo/reader/annotations/tps_set.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/core/container/data_block.h"

using namespace norvlumo::tps;

namespace {

template <typename Document>
std::unique_ptr<CKvTPSSet> NewSetOf(Document& document) {
  const SharedContext context = Context::Of(document);
  const Object* set = context->index->GetSet();
  return set == nullptr ? nullptr : std::make_unique<CKvTPSSet>(set, context);
}

}  // namespace

std::unique_ptr<CKvTPSSet> norvlumo::tps::NewSet(CKvPartInside& part) { return NewSetOf(part); }
std::unique_ptr<CKvTPSSet> norvlumo::tps::NewSet(const CKvProdAsm& product) { return NewSetOf(product); }

CKv_ERROR CKvTPSSet::GetVisibility(bool& isShown) const {
  isShown = Object::IsShown(object_);
  return CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetAnnotationCount(std::int32_t kind, std::int32_t& count) const {
  count = CountOf(context_->index->GetListed().OfKind(kind));
  return CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetAnnotation(std::int32_t kind, std::int32_t index, Shape& annotation) const {
  const auto objects = context_->index->GetListed().OfKind(kind);
  const CKv_ERROR missing = index == CountOf(objects) ? CKV_OBJECT_MISSING : CKV_OUT_OF_RANGE;
  return context_->Build(ItemOr(objects, index), annotation, missing, CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSSet::GetEditorVisu(bool& flag) const {
  flag = PropertyNumber(object_, "EditorVisu", 1) != 0;
  return CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetSpecificationType(std::int32_t& type) const {
  constexpr norvlumo::Release kFirstRelease = norvlumo::kR30;
  type = -1;
  if (context_->GetRelease() < kFirstRelease) return CKV_NOTHING_TO_RESOLVE;
  const std::int32_t stored = Data(object_, "SpecificationTypeBloc").Int(0);
  if (IsOneOf(stored, 0, 1)) type = stored;
  return CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetStandardName(std::string& name) const {
  return context_->GetStandard().GetName(name);
}

CKv_ERROR CKvTPSSet::GetStandardParentName(std::string& name) const {
  const CKv_ERROR status = context_->GetStandard().GetParentName(name);
  return status == CKV_DONE ? DoneIf(!name.empty()) : status;
}

CKv_ERROR CKvTPSSet::GetDrwStandardVersion(std::int32_t& version) const {
  return context_->GetStandard().GetVersion(version);
}

CKv_ERROR CKvTPSSet::GetStandardVersion(std::int32_t& version) const {
  version = context_->StandardVersion();
  return CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetStandardDisplayValues(std::array<DisplayValue, 10>& values) const {
  values = {};
  const DataBlock* data = context_->StandardData();
  if (data == nullptr || !data->standard || !data->named) return CKV_NOTHING;
  const StandardParameterRecord& first = *data->standard;
  values[0] = {{first.values[0], first.values[1]}, 3};
  values[1] = {values[0].values, 9};
  for (std::size_t i = 0; i < 8; ++i) {
    values[i + 2] = {{first.values[2 * i + 2], first.values[2 * i + 3]},
                     (i < 4 ? first : *data->named).flags[i % 4]};
  }
  return CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetToleranceInfoCount(std::int32_t& count) const {
  const DataBlock* data = context_->StandardData();
  count = data == nullptr ? 0 : CountOf(data->entries);
  return DoneIf(data != nullptr);
}

CKv_ERROR CKvTPSSet::GetToleranceInfo(std::int32_t index, std::unique_ptr<CKvTolDisplayInfo>& info) const {
  info.reset();
  const DataBlock* data = context_->StandardData();
  if (data == nullptr || !IsInside(index, CountOf(data->entries))) return CKV_NOTHING;
  const DataBlockEntry& entry = data->entries[static_cast<std::size_t>(index)];
  return Guarded([&] {
    if (entry.kind == CKvTolDisplayInfo::kSimple) info = std::make_unique<CKvSimpleTolInfo>(entry);
    if (entry.kind == CKvTolDisplayInfo::kCombination) info = std::make_unique<CKvComboTolInfo>(entry);
    return CKV_DONE;
  });
}

CKvTPSProjectedView::CKvTPSProjectedView(const CKvSpecObject* object, SharedContext context)
    : CKvTPSShape(object, std::move(context)), feature_(context_->DisplayOf(object, "ViewBloc")) {}

CKv_ERROR CKvTPSProjectedView::GetAxis(KvTPSPlane& plane) const {
  plane = {};
  if (feature_ == nullptr) return CKV_NOT_BUILT;
  const Object* axis = Referenced(feature_, "AbsoluteAxis");
  if (CountIn(axis, "DataBloc", SpecValueKind::kDouble) != CountOf(plane)) return CKV_NOTHING;
  plane = RealsFrom<9>(axis, "DataBloc");
  return CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetVisibility(bool& isShown) const {
  isShown = Object::IsShown(object_);
  return CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetDisplayRatio(double& ratio) const {
  ratio = DisplayRatioOf(object_);
  return CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetMemberCount(std::int32_t& count) const {
  count = CountOf(context_->index->MembersOf(feature_).All());
  return CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetMember(std::int32_t index, Shape& member) const {
  return context_->Build(ItemOr(context_->index->MembersOf(feature_).All(), index), member, CKV_OUT_OF_RANGE,
                         CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSProjectedView::GetAnnotationCount(std::int32_t kind, std::int32_t& count) const {
  count = CountOf(context_->index->MembersOf(feature_).OfKind(kind));
  return CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetAnnotation(std::int32_t kind, std::int32_t index, Shape& annotation) const {
  const auto members = context_->index->MembersOf(feature_).OfKind(kind);
  return context_->Build(ItemOr(members, index), annotation, CKV_OUT_OF_RANGE, CKV_NOT_BUILT);
}
