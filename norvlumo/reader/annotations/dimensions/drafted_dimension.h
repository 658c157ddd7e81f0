// The values and lines of a dimension's drafting feature, with the statuses that hosts get.
#pragma once

#include "norvlumo/reader/annotations/dimensions/dimension_records.h"
#include "norvlumo/reader/drafting/dimension_objects.h"

namespace norvlumo::tps {

// What the document adds to a dimension's own data.
struct DimensionSettings {
  std::string_view standardName;
  double displayRatio = 1;
  double gapA = 0, gapB = 0, gapC = 0;  // in place of an offset of 0

  bool IsAmerican() const {
    return standardName == "ANSI" || standardName == "ASME" || standardName == "ASME_3D";
  }
  bool IsJapanese() const {
    return standardName == "JIS" || standardName == "JIS_3D" || standardName == "JIS_3D_DS" ||
           standardName == "JIS_DS";
  }
};

class DraftedDimension {
public:
  enum Unit { kMain, kDual };
  // Of the value, as TPSValueDisplay::lineCode tells it: within the line or beyond its end. V5 chose the
  // automatic ones.
  enum Place : std::int32_t { kUntold = -1, kAutomaticWithin, kWithin, kBeyond, kAutomaticBeyond };

  DraftedDimension(const CKvSpecObject* feature, const CKvSpecBlock* block)
      : feature_(feature), objects_(drafting::FindDimensionObjects(feature, block)) {}

  std::int32_t Type() const { return objects_.type; }
  // Of the dimension object, of its lines and of its value.
  drafting::Data Style() const { return {objects_.dimension, "DimStyle"}; }
  drafting::Data Lines(const char* name) const { return {objects_.lines, name}; }
  drafting::Data Value(const char* name) const { return {objects_.value, name}; }
  // The integer of a "DimStyle" that is whole.
  std::int32_t StyleInteger(std::int32_t index) const {
    return Style().Ints() >= drafting::dim_style::kInts ? Style().Int(index) : 0;
  }
  bool IsHalf() const { return StyleInteger(drafting::dim_style::kHalf) == 1; }
  bool FollowsCurve() const { return drafting::IsOneOf(StyleInteger(drafting::dim_style::kDirection), 6, 7); }
  std::int32_t StyleIndex() const;
  Place PlaceOfValue() const;
  bool IsShownCumulated() const { return TextReference() == kCumulatedDisplay; }
  std::int32_t CumulationCode() const;  // of a diameter, else -1
  std::array<double, 2> ValueOffsets() const;
  const drafting::DimensionObjects& Objects() const { return objects_; }

  // Those with texts throw for want of memory.
  CKv_ERROR ReadValue(Unit unit, TPSDimensionValue& value) const;
  CKv_ERROR ReadChamferValue(Unit unit, TPSDimensionValue& value) const;
  CKv_ERROR ReadTolerance(Unit unit, TPSDimensionTolerance& tolerance) const;
  CKv_ERROR ReadValueDisplay(TPSValueDisplay& display) const;
  CKv_ERROR ReadExtensionLines(const DimensionSettings& settings, TPSExtensionLines& lines) const;
  CKv_ERROR ReadShortLine(bool& hasOne, TPSShortLine& line) const;
  CKv_ERROR ReadLines(const DimensionSettings& settings, TPSDimensionLines& lines) const;

private:
  static constexpr std::int32_t kCumulatedDisplay = 3;

  std::int32_t TextReference() const;
  CKv_ERROR BeginValue(TPSDimensionValue& value) const;
  double ChamferValue(std::int32_t index) const;
  void HideExtensionLines(const DimensionSettings& settings, TPSExtensionLines& lines) const;

  const CKvSpecObject* feature_;
  drafting::DimensionObjects objects_;
};

// Fills the text's offset, the two angles and the anchor from the rest of the record.
void PlaceText(const DraftedDimension& dimension, const DimensionSettings& settings,
               TPSDimensionLines& lines);

}  // namespace norvlumo::tps
