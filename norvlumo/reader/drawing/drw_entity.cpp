/*
 * Answers what the items of a view share, from the feature that each refers to: id, visibility and
 * line style. It also holds the common front of all curves, which checks what a curve's own
 * EvaluateJet computes before handing it out.
 */
#include "norvlumo/reader/drawing/drw_entity.h"

CKv_ERROR CKvDrwEntity::GetId(std::int32_t& id) const {
  id = CKvSpecObject::GetSignedId(object_);
  return CKV_DONE;
}

CKv_ERROR CKvDrwEntity::IsShown(bool& isShown) const {
  isShown = CKvSpecObject::IsShown(object_);
  return CKV_DONE;
}

CKv_ERROR CKvDrwEntity::GetGraphicAttributes(DrwGraphicAttributes& attributes) const {
  attributes = {};
  // The style of a line goes before that of a point. With neither, the defaults are a valid
  // answer; a style without bytes or one that cannot be decoded gives an error.
  const CKvSpecProperty* style = CKvSpecObject::FindProperty(object_, "VPLine");
  if (style == nullptr) style = CKvSpecObject::FindProperty(object_, "VPPoint");
  if (style == nullptr) return CKV_DONE;
  if (CKvByteBuffer::GetBytes(CKvSpecProperty::GetBytes(style)).empty()) return CKV_WRONG_VALUE;
  KvRgb color;
  if (!CKvSpecProperty::DecodeLineAttributes(style, color, attributes.lineType, attributes.thickness))
    return CKV_NOTHING;
  // A negative part means that there is no usable colour, and the default stays.
  if (color.red >= 0 && color.green >= 0 && color.blue >= 0) attributes.color = color;
  return CKV_DONE;
}

CKv_ERROR CKvDrwGeomEntity::HasManagedFlags(bool& hasFlags) const {
  constexpr std::uint8_t kCancelling = 8;

  const CKvSpecAttribute* flags = CKvSpecObject::FindAttribute(object_, "MngFlgs");
  // A flag of 3 gives true; 0 gives false, and so does 11, which contains the 8.
  hasFlags = flags != nullptr && flags->GetFlagNibble() != 0 && (flags->GetFlagNibble() & kCancelling) == 0;
  return CKV_DONE;
}

CKv_ERROR CKvDrw2DCurve::Evaluate(double t, DrwPoint* point, DrwPoint* first, DrwPoint* second) const {
  Jet jet{};
  // Asks for no more orders than the highest one wanted; a second derivative brings the first
  // along.
  const CKv_ERROR status = EvaluateJet(t, second != nullptr ? 2 : first != nullptr ? 1 : 0, jet);
  if (status != CKV_DONE) return status;
  const std::array outputs{point, first, second};
  // All wanted orders are checked before one is written, so that an error leaves every output
  // untouched. Orders that nobody asked for may be infinite.
  for (std::size_t order = 0; order < outputs.size(); ++order) {
    if (outputs[order] != nullptr && !(std::isfinite(jet[order][0]) && std::isfinite(jet[order][1])))
      return CKV_WRONG_VALUE;
  }
  for (std::size_t order = 0; order < outputs.size(); ++order)
    if (outputs[order] != nullptr) *outputs[order] = jet[order];
  return CKV_DONE;
}
