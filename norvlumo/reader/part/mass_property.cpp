#include "norvlumo/reader/part/mass_property.h"

#include "norvlumo/reader/core/base/text_helpers.h"
#include "norvlumo/reader/loader/document_loader.h"

namespace {

using Object = CKvSpecObject;
using Value = CKvSpecVal;

constexpr std::int32_t kMeasureIndex = norvlumo::TypeNamed(norvlumo::catalogs::kSections, "MEASURE");
constexpr std::int32_t kInertiaIndex = norvlumo::TypeNamed(norvlumo::catalogs::kSections, "MEASURE_INERTIA");

const Object* FindInPart(const DocumentContainers& containers, const CKvRawData* reference) {
  const auto id = static_cast<std::uint32_t>(CKvRawData::GetReferencedId(reference));
  return CKvSpecBlock::FindObject(containers.Get(ContainerSlot::kPart), id);
}

// The inertia of a surface has no volume: its second component is the mass per area, which stands for the
// density.
const Object* FindComponent(const Object* measure, std::int32_t position) {
  constexpr std::int32_t kVolume = 1;
  const auto at = [&](std::int32_t place) {
    return Object::GetReferencedObject(measure, "Components", place);
  };
  if (position < kVolume || !EqualTexts(Object::GetName(at(kVolume)), "Surfacic_Mass")) return at(position);
  return position == kVolume ? nullptr : at(position - 1);
}

}  // namespace

CKvMeasure::Kind norvlumo::MeasureKindOf(const CKvSpecObject* feature) {
  if (Object::GetTypeIndex(feature) == kInertiaIndex) return CKvMeasure::kInertia;
  const bool isVolume =
      Object::GetTypeIndex(feature) == kMeasureIndex &&
      EqualTexts(Object::GetName(Object::GetReferencedObject(feature, "Dims", 0)), "Volume");
  return isVolume ? CKvMeasure::kVolume : CKvMeasure::kOther;
}

CKv_ERROR CKvMeasure::ReadValue(std::int32_t position, double& value) const {
  value = -1.0;
  const Object* component = FindComponent(feature_, position);
  if (component == nullptr) return CKV_OBJECT_MISSING;
  const Value* stored = Object::GetLiteralValue(component);
  if (stored == nullptr) return CKV_VALUE_MISSING;
  if (Value::CountOfKind(stored, SpecValueKind::kDouble) == 0) return CKV_NOTHING;
  value = Value::GetDouble(stored, 0);
  return CKV_DONE;
}

CKv_ERROR CKvMeasure::ReadPoint(std::int32_t position, std::array<double, 3>& point) const {
  point.fill(kUnsetCoordinate);
  for (std::int32_t axis = 0; axis < std::ssize(point); ++axis) {
    if (FindComponent(feature_, position + axis) == nullptr) return CKV_OBJECT_MISSING;
  }
  for (double& coordinate : point) {
    double value = 0;
    const CKv_ERROR status = ReadValue(position++, value);
    if (status == CKV_VALUE_MISSING) return status;
    if (status == CKV_DONE) coordinate = value;
  }
  return CKV_DONE;
}

CKv_ERROR CKvMeasure::GetVisibility(bool& shown) const {
  shown = true;
  if (feature_ == nullptr) return CKV_OBJECT_MISSING;
  const std::int32_t code = Object::GetShowPickCode(feature_);
  shown = (code & ~CKvSpecProperty::kNotPickableCode) != CKvSpecProperty::kHiddenCode;
  return CKV_DONE;
}

CKv_ERROR CKvMeasure::GetLayer(std::int32_t& layer) const {
  layer = -1;
  if (feature_ == nullptr) return CKV_OBJECT_MISSING;
  Object::GetLayerChecked(feature_, layer);
  return CKV_DONE;
}

CKv_ERROR CKvMeasureVolume::GetAxisSystem(bool& hasAxisSystem, std::string& name) const {
  hasAxisSystem = false;
  name.clear();
  if (feature_ == nullptr) return CKV_OBJECT_MISSING;
  if (Object::FindValue(feature_, "GlobalAxisMode") == nullptr) return CKV_VALUE_MISSING;
  hasAxisSystem = Object::FindInt(feature_, "GlobalAxisMode").has_value();
  const CKvSpecAttribute* axisSystem = Object::FindAttribute(feature_, "AxisSystem");
  if (!hasAxisSystem || axisSystem == nullptr) return CKV_DONE;
  const CKvRawData* reference = CKvSpecAttribute::GetRawData(axisSystem, 0);
  if (reference == nullptr) return CKV_NOTHING;
  if (containers_->Get(ContainerSlot::kPart) == nullptr) return CKV_OBJECT_MISSING;
  name = Object::GetDisplayName(FindInPart(*containers_, reference)).value_or("");
  return CKV_DONE;
}

CKvMassProperty::CKvMassProperty(std::int32_t measureId, const DocumentContainers& containers)
    : feature_(CKvSpecBlock::FindFeature(containers.Get(ContainerSlot::kMeasure),
                                         static_cast<std::uint32_t>(measureId))),
      containers_(&containers) {}

CKv_ERROR CKvMassProperty::GetMeasure(std::unique_ptr<CKvMeasure>& measure) const {
  measure.reset();
  const CKvMeasure::Kind kind = norvlumo::MeasureKindOf(feature_);
  if (kind == CKvMeasure::kInertia) measure = std::make_unique<CKvMeasureInertia>(feature_);
  if (kind == CKvMeasure::kVolume) measure = std::make_unique<CKvMeasureVolume>(feature_, *containers_);
  return CKV_DONE;
}

CKv_ERROR CKvMassProperty::GetMeasureKind(std::int32_t& kind) const {
  kind = norvlumo::MeasureKindOf(feature_);
  return feature_ == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
}

CKv_ERROR CKvMassProperty::GetName(std::string& name) const {
  name = Object::GetDisplayName(feature_).value_or("");
  return feature_ == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
}

CKv_ERROR CKvMassProperty::IsUpToDate(std::int32_t& isUpToDate) const {
  isUpToDate = -1;
  const CKvMeasure::Kind kind = norvlumo::MeasureKindOf(feature_);
  if (kind == CKvMeasure::kOther) {
    // A measure of something else than a volume names no feature.
    const bool isMeasure = feature_ == nullptr || Object::GetTypeIndex(feature_) == kMeasureIndex;
    return isMeasure ? CKV_OBJECT_MISSING : CKV_NOT_APPLICABLE;
  }
  const bool isVolume = kind == CKvMeasure::kVolume;
  const CKvSpecAttribute* selection = Object::FindAttribute(feature_, isVolume ? "Selection1" : "_Selection");
  if (selection == nullptr) return CKV_OBJECT_MISSING;
  // The path from the part down to what was measured.
  const auto steps = CKvSpecAttribute::GetRawDataCount(selection);
  if (steps == 0) return CKV_NOTHING;
  const auto stamp = Object::FindInt(feature_, isVolume ? "UpdateStampList1" : "_UpDateStamp");
  const Object* measured = FindInPart(*containers_, CKvSpecAttribute::GetRawData(selection, steps - 1));
  if (!stamp || measured == nullptr) return CKV_OBJECT_MISSING;
  isUpToDate = *stamp >= static_cast<std::int32_t>(measured->GetUpdateStamp());
  return CKV_DONE;
}
