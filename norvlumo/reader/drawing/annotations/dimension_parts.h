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
  CKv_ERROR GetFormatInt3(std::int32_t& value) const;  // 1
  CKv_ERROR GetFormatDouble0(double& value) const;
};

// The texts around a value: two and four, or none.
class NORVLUMO_API CKvDrwDimText final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  CKv_ERROR GetTexts5And6(std::vector<std::string>& texts) const;
  CKv_ERROR GetTexts1To4(std::vector<std::string>& texts) const;
  // By default black, 3.5 high, with a spacing of 20 percent.
  CKv_ERROR GetTextStyle(DrwTextStyle& style) const;
};

class NORVLUMO_API CKvDrwDimTolerance final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  CKv_ERROR GetToleranceMode(std::int32_t& mode) const;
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
  // In millimetres of the model; an angle in radians.
  CKv_ERROR GetValue(double& value) const;
  CKv_ERROR HasDualValue(bool& hasDual) const;
  // Done with null without one.
  CKv_ERROR GetDualComponent(std::unique_ptr<CKvDrwDimDualComponent>& dual) const;
  CKv_ERROR GetStyleInt4(std::int32_t& value) const;
  CKv_ERROR GetStyleInt5(std::int32_t& value) const;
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
  // Only angle dimensions have one.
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
  // Each from the geometry to an end of the dimension line.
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
