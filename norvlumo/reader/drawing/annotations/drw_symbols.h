// Geometric tolerances, datums and datum targets of a drawing. Angles are degrees. In their texts a symbol is
// one byte, its place in the symbol font.
#pragma once

#include "norvlumo/reader/drawing/annotations/drw_annotation.h"

// Rows of boxes; both count from 0.
class NORVLUMO_API CKvDrwGeometricTolerance final : public CKvDrwLeaderOwner {
public:
  struct Position {
    double x = 0, y = 0;
    double shift = 0;  // out of the view's plane
    double angle = 0;
  };

  explicit CKvDrwGeometricTolerance(const Source& source) : CKvDrwLeaderOwner(source, kGeometricTolerance) {}

  CKv_ERROR GetPosition(Position& position) const;
  CKv_ERROR GetFrame(TextFrameStruct& frame) const;
  CKv_ERROR GetRowCount(std::int32_t& count) const;
  CKv_ERROR GetBoxCount(std::int32_t row, std::int32_t& count) const;
  // One of KvToleranceType; 0 without a list of types, -1 where it ends before the row.
  CKv_ERROR GetToleranceType(std::int32_t row, std::int32_t& type) const;
  // Of the text above the frame; CKV_NOTHING without one.
  CKv_ERROR GetTextStyle(DrwTextStyle& style) const;
  // The flags have a '1' for each byte that is a symbol, else a '0'.
  CKv_ERROR GetBoxText(std::int32_t row, std::int32_t box, std::string& text, std::string& symbolFlags) const;
  CKv_ERROR GetLeader(std::int32_t index, Annotation& leader) const override;
};

class NORVLUMO_API CKvDrwDatum : public CKvDrwLeaderOwner {
public:
  CKv_ERROR GetTextStyle(DrwTextStyle& style) const;
  // The anchors 1 to 9 count down the left, the middle and the right of the symbol. The mode is 2 for an
  // anchor that is stored as one number, 0 for a number that names none, else -1.
  CKv_ERROR GetPosition(std::int32_t& anchor, DrwPoint& point, std::int32_t& anchorMode) const;
  // 0 and CKV_ATTRIBUTE_MISSING where none is stored.
  CKv_ERROR GetAngle(double& angle) const;

protected:
  using CKvDrwLeaderOwner::CKvDrwLeaderOwner;
};

class NORVLUMO_API CKvDrwSimpleDatum final : public CKvDrwDatum {
public:
  explicit CKvDrwSimpleDatum(const Source& source) : CKvDrwDatum(source, kSimpleDatum) {}

  CKv_ERROR GetLabel(std::string& label) const;
};

class NORVLUMO_API CKvDrwDatumTarget final : public CKvDrwDatum {
public:
  explicit CKvDrwDatumTarget(const Source& source) : CKvDrwDatum(source, kDatumTarget) {}

  // The symbol before the text: 1 a diameter, 2 a square, else 0.
  CKv_ERROR GetUpperText(std::string& text, std::int32_t& symbol) const;
  CKv_ERROR GetLowerText(std::string& text) const;
  CKv_ERROR GetLeaderCount(std::int32_t& count) const override;
};
