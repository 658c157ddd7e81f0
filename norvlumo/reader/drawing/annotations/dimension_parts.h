// The parts of a drawing's dimension. Each reads entries of a data block; where the meaning of one is not
// known, its getter is named after its place. A block that is missing or too short gives the default, which
// is 0 unless stated. CKV_OBJECT_MISSING tells that the object or block that a question needs is not there.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/format/annotation_codes.h"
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
  // The smallest part of the unit that is shown: of degrees 1 the seconds, 2 the minutes, 3 the degrees; of
  // feet 1 the inches, 2 the feet. -1 where none is stored.
  CKv_ERROR GetFormatInt4(std::int32_t& value) const;
  CKv_ERROR GetFormatInt2(std::int32_t& value) const;  // -1
  // The unit in which the value is shown, one of KvNumberFormat. V5 writes the signs of degrees, inches and
  // feet behind it.
  CKv_ERROR GetFormatInt3(std::int32_t& value) const;  // 1
  // The step to which the value is rounded, such as 0.01, in the smallest part that is shown: of feet and
  // inches 0.01 inches. Halves go up.
  CKv_ERROR GetFormatDouble0(double& value) const;
};

// The texts around a value: two and four, or none.
class NORVLUMO_API CKvDrwDimText final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  // The first stands before the number: "R", or "<DIAMETER>" for the symbol, which is left out before the
  // text of a thread.
  CKv_ERROR GetTexts5And6(std::vector<std::string>& texts) const;
  // The first stands before all else, the second behind it: "2x", or "(" and ")".
  CKv_ERROR GetTexts1To4(std::vector<std::string>& texts) const;
  // By default black, 3.5 high, with a spacing of 20 percent.
  CKv_ERROR GetTextStyle(DrwTextStyle& style) const;
};

class NORVLUMO_API CKvDrwDimTolerance final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  // The number of its format in the drafting standard, 0 for none: 1 to 5 and 10 to 12 show the values, 6 and
  // 23 the limits that they give, 21 and 22 texts and values, the others the texts. Its letters are 0.7 times
  // as high as the value's in 1, 3, 4 and 9, 0.715 in 10 and 14, 0.5 in 17 and 18, 0.75 in 19 and 20.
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
  // 1 and 2 show a text in place of the value: a number or any other. The text of a thread has no mode.
  CKv_ERROR GetTextMode(std::int32_t& mode) const;
  // That text, or that of a thread, "M3". Without one it is empty, and the dual value answers CKV_NOTHING.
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
  // 1 it stands below the main one, 2 as in a fraction, 3 beside it; 0 there is none.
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
  // 0 the text runs along what the next one names, 1 across it, 2 at the angle of GetAngle.
  CKv_ERROR GetStyleInt4(std::int32_t& value) const;
  // 0 the sheet, so that it stays level, 1 the view, 2 the dimension line.
  CKv_ERROR GetStyleInt5(std::int32_t& value) const;
  // Where the value stands: the middle of its number with the "R" or other text right before it, the sign of
  // its unit and its tolerance. The texts around that, GetTexts1To4, move nothing.
  // From the middle of the dimension line it is moved along that by the first times the view's scale, from
  // the first end to the second; for KvDimensionType::kLength and kDiameter the other way.
  // For kRadius and kOtherRadius a first that isn't 0 is a distance on the paper, whatever the scale: from
  // the second end, beyond the line, to the nearer edge of the value; a negative one tells the farther edge.
  // So the value's middle always lies |first + half its extent along the line| beyond that end.
  // A first of 0, at times with a rounding error such as 1e-14, is that of a value that nobody moved. Where
  // it has less than 3 mm to spare between the ends, it leaves the line: its nearer edge then stands 5 mm
  // beyond the first end, for kLength and kDiameter beyond the second. Radii and angles stay. These lengths
  // are those on the paper, too, and those of ISO: documents under ANSI store 3.2146 and 10.16 for them, as
  // SYMBReverseLimit and DIMLFlippedOverrun, which the reader doesn't hand out.
  // The second is the height of its baseline above the line, in millimetres on the paper; with 0 it stands
  // in the line. V5 draws the line, also the arc of an angle, on to the far side of all that stands beyond
  // its end.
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
  // Only angle dimensions have one: their line is an arc about it, along which their value moves.
  CKv_ERROR GetCenter(DrwPoint& center) const;
  // Each colour comes with a thickness in millimetres.
  CKv_ERROR GetLineColor(KvRgb& color, double& value) const;
  CKv_ERROR GetEndColors(KvRgb& firstColor, double& first, KvRgb& secondColor, double& second) const;
  // The symbols at its ends, of KvLineEnd; 1 and 0. Of a radius V5 draws only the second, at the circle.
  CKv_ERROR GetEndInts(std::int32_t& first, std::int32_t& second) const;
  // The angle of a leader to the value, in degrees.
  CKv_ERROR GetLineDouble6(double& value) const;
  CKv_ERROR GetLineInt9(std::int32_t& value) const;  // 1
  // 0 a plain line, 1 one of two parts, 2 and 3 a leader of one or two parts.
  CKv_ERROR GetLineInt10(std::int32_t& value) const;
  // How its second part is turned, as GetStyleInt4 and GetStyleInt5 tell it of the text.
  CKv_ERROR GetLineInts11And12(std::int32_t& first, std::int32_t& second) const;
  // On which side of the ends the symbols stand: 0 where there is room, 1 within the line, 2 outside, 3 and 4
  // only the first or the second within.
  CKv_ERROR GetLineInt13(std::int32_t& value) const;
  CKv_ERROR GetLineInt15(std::int32_t& value) const;  // 1 for most radii
};

// The widening between two extension lines that are close.
class NORVLUMO_API CKvDrwDimFunnel final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  CKv_ERROR GetFunnelFlag(bool& flag) const;           // it narrows the lines
  CKv_ERROR GetFunnelInt1(std::int32_t& value) const;  // 0 the left or lower line, 1 the other, 2 both
  CKv_ERROR GetFunnelDouble0(double& value) const;     // its angle in degrees
  CKv_ERROR GetFunnelDouble1(double& value) const;     // its width
  CKv_ERROR GetFunnelDouble2(double& value) const;     // its height
};

class NORVLUMO_API CKvDrwDimExtLine final : public CKvDrwDimPart {
public:
  using CKvDrwDimPart::CKvDrwDimPart;
  // Each from the geometry to an end of the dimension line. V5 draws it from a gap at the geometry to beyond
  // that end, and none that is shorter than its gap. CKV_NOTHING for KvDimensionType::kRadius and kDiameter,
  // which have none.
  CKv_ERROR GetLines(Segment& first, Segment& second) const;
  // With the thickness in millimetres.
  CKv_ERROR GetLineColor(KvRgb& color, double& value) const;
  // 1 for each line that its author shows, but 0 where none is needed.
  CKv_ERROR GetInts6And7(std::int32_t& first, std::int32_t& second) const;
  // The gaps, and how far the lines go on beyond the dimension line: mostly 2 mm each, on the paper.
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
  // What a line through the main and through the dual value covers: 0 nothing, 1 the number, 2 all.
  CKv_ERROR GetStyleInt2(std::int32_t& value) const;
  CKv_ERROR GetStyleInt3(std::int32_t& value) const;
  CKv_ERROR GetStyleInt6(std::int32_t& value) const;  // the frame, of KvTextFrame
  // What it frames: 0 the number, 1 with its tolerance, 2 with the texts, too.
  CKv_ERROR GetStyleInt7(std::int32_t& value) const;
  // And of which value: 0 the main one, 1 the dual one, 2 each of them, 3 both in one frame.
  CKv_ERROR GetStyleInt8(std::int32_t& value) const;
  // 1 the text is shown, 3 a box in its place, 4 nothing.
  CKv_ERROR GetDisplayModeTextBox(std::int32_t& mode) const;
};
