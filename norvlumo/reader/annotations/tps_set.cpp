#include "norvlumo/reader/annotations/tps_set.h"

#include "norvlumo/reader/annotations/context.h"
#include "norvlumo/reader/core/container/data_block.h"

using namespace norvlumo::tps;

namespace {

std::span<const Object* const> OfKind(const std::map<std::int32_t, Objects>& lists, std::int32_t kind) {
  const auto found = lists.find(kind);
  return found == lists.end() ? std::span<const Object* const>() : found->second;
}

CKv_ERROR ReadStandardText(const Context& context, const char* attribute, CKv_ERROR withoutStandard,
                           std::string& text) {
  text = ViewOf(TextAt(context.standard, attribute));
  if (context.drafting == nullptr) return CKV_NOTHING;
  return context.standard == nullptr ? withoutStandard : DoneIf(!text.empty());
}

}  // namespace

CKvTPSSet* norvlumo::tps::NewSet(const SharedContext& context) {
  return context->set == nullptr ? nullptr : new CKvTPSSet(context->set, context);
}

CKv_ERROR CKvTPSSet::GetVisibility(bool& isShown) const {
  return isShown = Object::IsShown(object_), CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetAnnotationCount(std::int32_t kind, std::int32_t& count) const {
  return count = CountOf(OfKind(context_->listed, kind)), CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetAnnotation(std::int32_t kind, std::int32_t index, Shape& annotation) const {
  const auto objects = OfKind(context_->listed, kind);
  const CKv_ERROR missing = index == CountOf(objects) ? CKV_OBJECT_MISSING : CKV_OUT_OF_RANGE;
  return context_->Build(ItemOr(objects, index), annotation, missing, CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSSet::GetEditorVisu(bool& flag) const {
  return flag = PropertyNumber(object_, "EditorVisu", 1) != 0, CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetSpecificationType(std::int32_t& type) const {
  constexpr std::int32_t kFirstRelease = 30;
  type = -1;
  if (context_->release < kFirstRelease) return CKV_NOTHING_TO_RESOLVE;
  const std::int32_t stored = Data(object_, "SpecificationTypeBloc").Int(0);
  if (IsOneOf(stored, 0, 1)) type = stored;
  return CKV_DONE;
}

CKv_ERROR CKvTPSSet::GetStandardName(std::string& name) const {
  return ReadStandardText(*context_, "StandardName", CKV_DONE, name);
}

CKv_ERROR CKvTPSSet::GetStandardParentName(std::string& name) const {
  return ReadStandardText(*context_, "ParentName", CKV_OBJECT_MISSING, name);
}

CKv_ERROR CKvTPSSet::GetDrwStandardVersion(std::int32_t& version) const {
  version = IntAt(context_->standard, "Version");
  return DoneIf(context_->drafting != nullptr);
}

CKv_ERROR CKvTPSSet::GetStandardVersion(std::int32_t& version) const {
  return version = context_->StandardVersion(), CKV_DONE;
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
  if (entry.kind == CKvTolDisplayInfo::kSimple) info = std::make_unique<CKvSimpleTolInfo>(entry);
  if (entry.kind == CKvTolDisplayInfo::kCombination) info = std::make_unique<CKvComboTolInfo>(entry);
  return CKV_DONE;
}

CKvTPSProjectedView::CKvTPSProjectedView(const CKvSpecObject* object, SharedContext context)
    : CKvTPSShape(object, std::move(context)), feature_(context_->DisplayOf(object, "ViewBloc")) {}

CKv_ERROR CKvTPSProjectedView::GetAxis(KvTPSPlane& plane) const {
  plane = {};
  if (feature_ == nullptr) return CKV_NOT_BUILT;
  const Object* axis = Referenced(feature_, "AbsoluteAxis");
  if (CountIn(axis, "DataBloc", SpecValueKind::kDouble) != CountOf(plane)) return CKV_NOTHING;
  return plane = RealsFrom<9>(axis, "DataBloc"), CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetVisibility(bool& isShown) const {
  return isShown = Object::IsShown(object_), CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetDisplayRatio(double& ratio) const {
  return ratio = Data(object_, "DisplayRatioBloc").Real(0, 1), CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetMemberCount(std::int32_t& count) const {
  return count = CountOf(context_->MembersOf(feature_).all), CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetMember(std::int32_t index, Shape& member) const {
  return context_->Build(ItemOr(context_->MembersOf(feature_).all, index), member, CKV_OUT_OF_RANGE,
                         CKV_NOT_BUILT);
}

CKv_ERROR CKvTPSProjectedView::GetAnnotationCount(std::int32_t kind, std::int32_t& count) const {
  return count = CountOf(OfKind(context_->MembersOf(feature_).byKind, kind)), CKV_DONE;
}

CKv_ERROR CKvTPSProjectedView::GetAnnotation(std::int32_t kind, std::int32_t index, Shape& annotation) const {
  const auto members = OfKind(context_->MembersOf(feature_).byKind, kind);
  return context_->Build(ItemOr(members, index), annotation, CKV_OUT_OF_RANGE, CKV_NOT_BUILT);
}
