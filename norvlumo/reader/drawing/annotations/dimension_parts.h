// The parts of a drawing's dimension. Each reads entries of a data block; where the meaning of one is not
// known, its getter is named after its place. A block that is missing or too short gives the default, which
// is 0 unless stated. CKV_OBJECT_MISSING tells that the object or block that a question needs is not there.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/reader/drafting/dimension_objects.h"
#include "norvlumo/reader/drawing/annotations/drw_annotation.h"

class NORVLUMO_API CKvDrwDimPart : public CKvObject {
public:
  struct Stored {
    const CKvSpecObject* feature;
    norvlumo::drafting::DimensionObjects early;
    bool isDual = false;  // of the second value, in another unit

    template <typename Part>
    CKv_ERROR MakePart(std::unique_ptr<Part>& part) const {
      part = norvlumo::drafting::New<Part>(*this);
      return part ? CKV_DONE : CKV_OBJECT_MISSING;
    }
  };
  using Segment = std::array<DrwPoint, 2>;

  explicit CKvDrwDimPart(const Stored& stored) : stored_(stored) {}

protected:
  Stored stored_;
};

class NORVLUMO_API CKvDrwDimFormat final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  CKv_ERROR GetFormatInt4(std::int32_t& value) const;  // -1
  CKv_ERROR GetFormatInt2(std::int32_t& value) const;  // -1
  // The unit in which the value is shown: 1 millimetres, 6 degrees, 11 inches, 14 feet. V5 writes the sign of
  // the last three behind it.
  CKv_ERROR GetFormatInt3(std::int32_t& value) const;  // 1
  // The step to which the value is rounded, such as 0.01; halves go up.
  CKv_ERROR GetFormatDouble0(double& value) const;
};

// The texts around a value: two and four, or none.
class NORVLUMO_API CKvDrwDimText final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  // The first stands before the number: "R", or "<DIAMETER>" for the symbol.
  CKv_ERROR GetTexts5And6(std::vector<std::string>& texts) const;
  // The first stands before all else: "2x".
  CKv_ERROR GetTexts1To4(std::vector<std::string>& texts) const;
  // By default black, 3.5 high, with a spacing of 20 percent.
  CKv_ERROR GetTextStyle(DrwTextStyle& style) const;
};

class NORVLUMO_API CKvDrwDimTolerance final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  CKv_ERROR GetToleranceMode(std::int32_t& mode) const;
  // The lower one, then the upper, in the unit of GetValue. V5 writes opposite ones with "±", and none that
  // is 0.
  CKv_ERROR GetFirstValue(double& value) const;
  CKv_ERROR GetSecondValue(double& value) const;
  // Two, or none.
  CKv_ERROR GetToleranceTexts(std::vector<std::string>& texts) const;
  CKv_ERROR GetFormat(std::unique_ptr<CKvDrwDimFormat>& format) const;
};

// What the main and the dual value have alike.
class NORVLUMO_API CKvDrwDimComponent : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  // 1 and 2 show a text in place of the value.
  CKv_ERROR GetTextMode(std::int32_t& mode) const;
  // That text. Without one it is empty, and the dual value answers CKV_NOTHING.
  CKv_ERROR GetValueText(std::string& text) const;
  CKv_ERROR HasTolerance(bool& hasTolerance) const;
  // Done with null without one.
  CKv_ERROR GetTolerance(std::unique_ptr<CKvDrwDimTolerance>& tolerance) const;
  CKv_ERROR GetText(std::unique_ptr<CKvDrwDimText>& text) const;
  CKv_ERROR GetFormat(std::unique_ptr<CKvDrwDimFormat>& format) const;
};

class NORVLUMO_API CKvDrwDimDualComponent final : public CKvDrwDimComponent {
public:
  explicit CKvDrwDimDualComponent(const Stored& main)
      : CKvDrwDimComponent({main.feature, main.early, true}) {}
  CKv_ERROR GetDualMode(std::int32_t& mode) const;
};

class NORVLUMO_API CKvDrwDimensionValue final : public CKvDrwDimComponent {
public:
  using CKvDrwDimComponent::CKvDrwDimComponent;
  // In millimetres of the model, an angle in radians, whatever the unit in which it is shown.
  CKv_ERROR GetValue(double& value) const;
  CKv_ERROR HasDualValue(bool& hasDual) const;
  // Done with null without one.
  CKv_ERROR GetDualComponent(std::unique_ptr<CKvDrwDimDualComponent>& dual) const;
  CKv_ERROR GetStyleInt4(std::int32_t& value) const;
  // 2 for a value that is read along the dimension line, 0 for one that stays level.
  CKv_ERROR GetStyleInt5(std::int32_t& value) const;
  // Where the value stands. From the middle of the dimension line it is moved along that by the first times
  // the view's scale, from the first end to the second; for the instance codes 2 and 9 the other way. The
  // second is the height of its baseline above the line, in millimetres on the paper; with 0 it stands in the
  // line. V5 draws the line on to a value that stands beyond its end.
  CKv_ERROR GetInstValues(double& first, double& second) const;
  // Of the value's text. CKV_NOTHING where none is stored.
  CKv_ERROR GetAngle(double& angle) const;
  // The middle of the arc between the ends of the dimension line. Only angle dimensions have the centre that
  // this needs; for any other the point means nothing.
  CKv_ERROR GetPosition(DrwPoint& position) const;
};

class NORVLUMO_API CKvDrwDimensionLine final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  CKv_ERROR GetEndPoints(Segment& ends) const;
  // Only angle dimensions (instance code 4) have one: their line is an arc about it, along which their value
  // moves.
  CKv_ERROR GetCenter(DrwPoint& center) const;
  // Each colour comes with a real.
  CKv_ERROR GetLineColor(KvRgb& color, double& value) const;
  CKv_ERROR GetEndColors(KvRgb& firstColor, double& first, KvRgb& secondColor, double& second) const;
  CKv_ERROR GetEndInts(std::int32_t& first, std::int32_t& second) const;  // 1 and 0
  CKv_ERROR GetLineDouble6(double& value) const;
  CKv_ERROR GetLineInt9(std::int32_t& value) const;  // 1
  CKv_ERROR GetLineInt10(std::int32_t& value) const;
  CKv_ERROR GetLineInts11And12(std::int32_t& first, std::int32_t& second) const;
  CKv_ERROR GetLineInt13(std::int32_t& value) const;
  CKv_ERROR GetLineInt15(std::int32_t& value) const;
};

// The widening between two extension lines that are close.
class NORVLUMO_API CKvDrwDimFunnel final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  CKv_ERROR GetFunnelFlag(bool& flag) const;
  CKv_ERROR GetFunnelInt1(std::int32_t& value) const;
  CKv_ERROR GetFunnelDouble0(double& value) const;
  CKv_ERROR GetFunnelDouble1(double& value) const;
  CKv_ERROR GetFunnelDouble2(double& value) const;
};

class NORVLUMO_API CKvDrwDimExtLine final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  // Each from the geometry to an end of the dimension line. CKV_NOTHING for a radius (instance code 5) and a
  // diameter on a circle (9), which have none.
  CKv_ERROR GetLines(Segment& first, Segment& second) const;
  CKv_ERROR GetLineColor(KvRgb& color, double& value) const;
  CKv_ERROR GetInts6And7(std::int32_t& first, std::int32_t& second) const;
  CKv_ERROR GetDoubles3And4(double& first, double& second) const;
  CKv_ERROR GetDoubles5And6(double& first, double& second) const;
  CKv_ERROR GetDouble7(double& value) const;
  CKv_ERROR HasFunnel(bool& hasFunnel) const;
  // Done with null without one.
  CKv_ERROR GetFunnel(std::unique_ptr<CKvDrwDimFunnel>& funnel) const;
};

class NORVLUMO_API CKvDrwDimDressUp final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  CKv_ERROR GetStyleInt2(std::int32_t& value) const;
  CKv_ERROR GetStyleInt3(std::int32_t& value) const;
  CKv_ERROR GetStyleInt6(std::int32_t& value) const;
  CKv_ERROR GetStyleInt7(std::int32_t& value) const;
  CKv_ERROR GetStyleInt8(std::int32_t& value) const;
  CKv_ERROR GetDisplayModeTextBox(std::int32_t& mode) const;  // 1
};
