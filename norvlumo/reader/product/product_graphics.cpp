// The place and look of a node.
#include <algorithm>
#include <cmath>

#include "norvlumo/reader/product/product_inside.h"

namespace {

bool MatricesDiffer(const KvPlacement& left, const KvPlacement& right) {
  return !std::ranges::equal(left, right, [](double a, double b) { return std::abs(a - b) < 1e-8; });
}

const CKvProdAsm* TopOf(const CKvProdAsm* node) {
  while (node != nullptr && node->GetParent() != nullptr) node = node->GetParent();
  return node;
}

}  // namespace

KvPlacement CKvProductInside::GetPosition() const { return GetRecord().matrix; }

bool CKvProductInside::GetPositions(KvPlacement& own, bool& differ, KvPlacement& position) const {
  own = node_ == nullptr ? kIdentityPlacement : node_->GetAbsolutePosition();
  position = GetPosition();
  differ = MatricesDiffer(own, position);
  return GetLoader() != nullptr;
}

bool CKvProductInside::HasPositionedComponents() const {
  const auto* outermost = node_ == nullptr ? nullptr : node_->GetOutermost();
  return outermost != nullptr && node_->GetKind() != kPartDocument && outermost->hasPositionedComponents;
}

bool CKvProductInside::GetColor(KvRgb& color) const {
  color = {255, 255, 255};
  const OverrideRecordStruct record = GetRecord();
  if (node_ == nullptr || record.DeniesColor()) return false;
  const KvRgb resolved = record.ResolveColor(node_->BuildOverrideRecords());
  if (resolved != kUnsetColor) color = resolved;
  return resolved != kUnsetColor;
}

bool CKvProductInside::GetTransparency(std::int32_t& transparency) const {
  const OverrideRecordStruct record = GetRecord();
  transparency = record.transparency;
  return record.isTransparencySet;
}

bool CKvProductInside::GetLineType(std::int32_t& type) const {
  const OverrideRecordStruct record = GetRecord();
  type = record.lineType;
  return record.isLineTypeSet;
}

bool CKvProductInside::GetLineThickness(std::int32_t& thickness) const {
  const OverrideRecordStruct record = GetRecord();
  thickness = record.lineThickness;
  return record.isLineThicknessSet;
}

std::int32_t CKvProductInside::GetLayer() const { return GetRecord().visibility.layer; }
bool CKvProductInside::IsShown() const { return GetRecord().visibility.shown; }
bool CKvProductInside::IsPickable() const { return node_ != nullptr && GetRecord().visibility.pickable; }
bool CKvProductInside::IsActive() const { return node_ != nullptr && node_->IsActive(); }

// Ids of different documents can be equal, so a context of the same assembly is known by its node.
CKv_ERROR CKvProductInside::FindRecordInContext(const CKvProduct* context,
                                                OverrideRecordStruct& record) const {
  if (node_ == nullptr || context == nullptr) return CKV_NOTHING;
  const auto* inside = dynamic_cast<const CKvProductInside*>(context);
  const bool isOfAssembly = inside != nullptr && TopOf(inside->node_) == TopOf(node_);
  const auto isContext = [&](const CKvProdAsm* node) {
    return isOfAssembly ? node == inside->node_ : node->GetInstanceId() == context->GetProductObjectId();
  };
  if (isContext(node_)) return CKV_NOT_OVERRIDDEN;
  CKv_ERROR result = CKV_NOT_OVERRIDDEN;
  for (const OverrideRecordStruct& own : node_->BuildOverrideRecords()) {
    if (!isContext(own.owner)) continue;
    record = own;
    result = CKV_DONE;
  }
  return result;
}

CKv_ERROR CKvProductInside::GetValueInContext(const CKvProduct* context,
                                              std::int32_t OverrideRecordStruct::*field,
                                              bool OverrideRecordStruct::*isSet, std::int32_t& value) const {
  OverrideRecordStruct record;
  const CKv_ERROR result = FindRecordInContext(context, record);
  value = record.*field;
  return result == CKV_DONE && !(record.*isSet) ? CKV_NOT_OVERRIDDEN : result;
}

CKv_ERROR CKvProductInside::GetTransparencyInContext(std::int32_t& transparency,
                                                     const CKvProduct* context) const {
  using Record = OverrideRecordStruct;
  return GetValueInContext(context, &Record::transparency, &Record::isTransparencySet, transparency);
}

CKv_ERROR CKvProductInside::GetLineTypeInContext(std::int32_t& type, const CKvProduct* context) const {
  using Record = OverrideRecordStruct;
  return GetValueInContext(context, &Record::lineType, &Record::isLineTypeSet, type);
}

CKv_ERROR CKvProductInside::GetLineThicknessInContext(std::int32_t& thickness,
                                                      const CKvProduct* context) const {
  using Record = OverrideRecordStruct;
  return GetValueInContext(context, &Record::lineThickness, &Record::isLineThicknessSet, thickness);
}

CKv_ERROR CKvProductInside::GetPositionInContext(KvPlacement& position, const CKvProduct* context) const {
  OverrideRecordStruct record;
  const CKv_ERROR result = FindRecordInContext(context, record);
  position = result == CKV_DONE ? record.matrix : KvPlacement{};
  return result;
}

CKv_ERROR CKvProductInside::GetVisibilityInContext(bool& shown, const CKvProduct* context) const {
  OverrideRecordStruct record;
  const CKv_ERROR result = FindRecordInContext(context, record);
  if (result == CKV_DONE) shown = record.visibility.shown;
  return result;
}

CKv_ERROR CKvProductInside::GetColorInContext(KvRgb& color, const CKvProduct* context) const {
  color = kUnsetColor;
  OverrideRecordStruct record;
  if (const CKv_ERROR result = FindRecordInContext(context, record); result != CKV_DONE) return result;
  if (record.DeniesColor()) return CKV_NOTHING;
  color = record.ResolveColor(node_->BuildOverrideRecords());
  return color == kUnsetColor ? CKV_NOT_OVERRIDDEN : CKV_DONE;
}
