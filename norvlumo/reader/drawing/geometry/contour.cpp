#include "norvlumo/reader/drawing/geometry/contour.h"

#include "norvlumo/reader/drawing/drawing_features.h"
#include "norvlumo/reader/drawing/geometry/item_factory.h"

using namespace norvlumo::drawing;

namespace {

std::unique_ptr<CKvDrwBreakElement> CreateBreakElement(const Object& feature) {
  if (Has(&feature, "Curve")) return std::make_unique<CKvDrwGeomElement>(feature);
  if (Has(&feature, "VecteurX")) return std::make_unique<CKvDrwTessPoint>(feature);
  return nullptr;
}

}  // namespace

CKv_ERROR CKvDrwGeomElement::GetCurve(std::unique_ptr<CKvDrwGeomEntity>& curve) const {
  const Object* element = Referenced(object_, "Curve");
  return HandOut(curve, element == nullptr ? CKV_OBJECT_MISSING : CKV_NOTHING,
                 [&] { return CreateGeometry(element); });
}

CKv_ERROR CKvDrwTessPoint::GetVector(DrwPoint& vector) const {
  vector = {RealAt(object_, "VecteurX", 0, -1), RealAt(object_, "VecteurY", 0, -1)};
  return CKV_DONE;
}

CKv_ERROR CKvDrwContour::AddElementId(std::int32_t id) {
  return Guarded([&] { return ids_.push_back(id), CKV_DONE; });
}

CKv_ERROR CKvDrwContour::GetElement(std::int32_t index, std::unique_ptr<CKvDrwBreakElement>& element) const {
  element.reset();
  const std::int32_t* id = index < count_ ? ElementAt(ids_, index) : nullptr;
  if (id == nullptr) return CKV_OUT_OF_RANGE;
  const Object* feature = FeatureIn(block_, *id);
  if (feature == nullptr) return CKV_OBJECT_MISSING;
  return HandOut(element, CKV_NOTHING, [&] { return CreateBreakElement(*feature); });
}
