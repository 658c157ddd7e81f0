/*
 * Folds the attributes that successive documents give a node into one record, and works out a
 * colour from the mode and colour so folded. Each Apply writes over what earlier calls left, so
 * the order of the calls decides the result. The colour queries read the state after the last call
 * and change nothing.
 */
#include "norvlumo/reader/product/assembly/override_record.h"

#include <algorithm>

using norvlumo::assembly::Look;

void OverrideRecordStruct::Apply(const norvlumo::assembly::InstanceAttributes& attributes, bool isPlaced) {
  isPositionOverridden = isPlaced && attributes.position;
  if (isPositionOverridden) matrix = *attributes.position;

  // What a record lacks stays as the documents below have it.
  hasVPGlobal = attributes.visibility.has_value();
  if (hasVPGlobal) {
    const auto& [shown, pickable, layer] = *attributes.visibility;
    visibility.shown = shown.value_or(visibility.shown);
    visibility.pickable = pickable.value_or(visibility.pickable);
    // An absent layer also differs from 0, and value_or then keeps the old one; a given 0 is
    // passed over.
    if (layer != 0) visibility.layer = layer.value_or(visibility.layer);
  }

  hasVPAsm = attributes.look.has_value();
  if (!hasVPAsm) return;
  // A field that is there, but not in force, takes the value away.
  const Look& look = *attributes.look;
  // Once a colour is set, a look without the colour bit leaves mode, flag and colour as they are,
  // unless it is in short form (kNoMode).
  if (!isColorSet || look.Has(norvlumo::kWithColor) || look.mode == Look::kNoMode) {
    mode = look.mode;
    isColorSet = look.color.has_value();
    color = look.color.value_or(kUnsetColor);
  }
  isTransparencySet = look.isTransparencySet.value_or(isTransparencySet);
  transparency = look.transparency.value_or(transparency);
  // The flag can fall to false while the old value stays, so the two have to be read together.
  if (look.Has(norvlumo::kWithLineType)) isLineTypeSet = look.lineType.has_value();
  lineType = look.lineType.value_or(lineType);
  if (look.Has(norvlumo::kWithLineThickness)) isLineThicknessSet = look.lineThickness.has_value();
  lineThickness = look.lineThickness.value_or(lineThickness);
}

bool OverrideRecordStruct::HasValidMode() const {
  return mode != Look::kNoMode && (mode & norvlumo::kWithColor) != 0;
}

bool OverrideRecordStruct::DeniesColor() const { return hasVPAsm && !isColorSet && mode == Look::kNoMode; }

KvRgb OverrideRecordStruct::ResolveColor(std::span<const OverrideRecordStruct> ownRecords) const {
  const bool isShortForm = hasVPAsm && mode == Look::kNoMode;
  if (!isShortForm && !HasValidMode()) return color;
  // A short form counts only beside a record that puts a colour in force.
  const auto valid = std::ranges::find_if(ownRecords, &OverrideRecordStruct::HasValidMode);
  if (valid == ownRecords.end()) return kUnsetColor;
  return isColorSet ? color : valid->color;
}
