// What all annotations that are drawn have in common. Positions are millimetres in the plane of their view.
#pragma once

#include "norvlumo/reader/annotations/kinds/annotation_text.h"
#include "norvlumo/reader/annotations/kinds/leaders.h"
#include "norvlumo/reader/annotations/tps_set.h"

class CKvEntity;

struct TextDataStruct {
  std::int32_t parallelToScreen = 0;
  std::string text, symbolFlags;  // as in KvSimpleText
  double x = 0, y = 0;
  double shift = 0;  // out of the plane
  double angle = 0, wrappingWidth = 0;
  CKvTPSFormattedText formatted;
};

struct TextFrameStruct {
  std::int32_t orientationReference = 0;
  bool isAnchorDeltaRising = false;
  std::int32_t lineType = -1, lineThickness = -1;
  KvRgb lineColor{-1, -1, -1};
  double lineSpacing = 0;
  std::int32_t frameType = 0, anchor = 1, anchorTens = 0, justification = 1, displayMode = 0;
  double subscriptOffset = 0, subscriptSize = 0, superscriptOffset = 0, superscriptSize = 0;
  bool isShown = true;
  std::int32_t fill = -1;
  KvRgb fillColor{255, 255, 255};
  std::int32_t fillTransparency = 0;
  bool hasMargins = false;
  std::array<double, 2> margins{};
};

// Of a default annotation, which applies by a value (mode 1) or to surfaces (mode 2).
class NORVLUMO_API CKvTPSAnnotApplicationMode final : public CKvTPSObject {
public:
  using CKvTPSObject::CKvTPSObject;
  CKv_ERROR GetMode(std::int32_t& mode) const;
  CKv_ERROR GetValue(std::int32_t& value) const;
  CKv_ERROR GetParameter(std::unique_ptr<CKvUserParameter>& parameter) const;
  CKv_ERROR GetSurfaceCount(std::int32_t& count) const;
  CKv_ERROR GetSurface(std::int32_t index, std::unique_ptr<CKvUserSurface>& surface) const;
};

class NORVLUMO_API CKvTPSAnnotation : public CKvTPSShape {
public:
  using Position = std::array<double, 2>;
  CKvTPSAnnotation(const CKvSpecObject* object, norvlumo::tps::SharedContext context);

  CKv_ERROR GetAssociatedPosition(Shape& shape) const override;
  CKv_ERROR GetAssociatedOrientation(Shape& shape) const override;
  CKv_ERROR GetLeaderStd(bool& flag) const override;
  CKv_ERROR GetApplicationMode(std::unique_ptr<CKvTPSAnnotApplicationMode>& mode) const override;
  CKv_ERROR GetPrincipalTPS(std::unique_ptr<CKvObjectCollection>& annotations) const override;
  CKv_ERROR IsManufacturingConsumable(bool& flag) const override;

  CKv_ERROR GetVisibility(bool& isShown) const;
  CKv_ERROR GetLayer(std::int32_t& layer) const;
  CKv_ERROR GetView(std::unique_ptr<CKvTPSProjectedView>& view) const;
  CKv_ERROR GetAxis(KvTPSPlane& plane) const;
  // Those in the plane come first.
  CKv_ERROR GetLeaderCount(std::int32_t& count) const;
  CKv_ERROR GetLeader(std::unique_ptr<CKvTPSLeaderGeneric>& leader, std::int32_t index) const;
  // Of user surfaces, at most 1; or of the components of the first.
  CKv_ERROR GetGeometryCount(std::int32_t& count, bool ofComponents) const;
  CKv_ERROR GetGeometry(std::int32_t index, std::unique_ptr<CKvUserSurface>& surface) const;
  // In a part.
  CKv_ERROR GetGeometricComponent(std::int32_t index, std::unique_ptr<CKvEntity>& entity) const;

protected:
  // The kinds that have them make these public.
  CKv_ERROR GetTextData(TextDataStruct& data, TextStyleStruct& style) const;
  CKv_ERROR GetFrame(TextFrameStruct& frame) const;
  CKv_ERROR GetTextStyle(TextStyleStruct& style) const;
  CKv_ERROR GetPosition(std::array<double, 4>& xyShiftAngle) const;
  CKv_ERROR GetPosition(std::int32_t& anchor, Position& position) const;
  CKv_ERROR GetAnchoredPosition(std::int32_t& anchor, Position& position, std::int32_t& anchorKind) const;
  // The "angle" is how far it is shifted along the axis.
  CKv_ERROR GetRotation(double& angle, std::array<double, 3>& axis) const;
  CKv_ERROR GetVisualizedDimension(Shape& dimension) const;
  CKv_ERROR GetAngle(double& angle) const;
  CKv_ERROR GetDisplayMode(std::int32_t& mode) const;

  CKv_ERROR Shown(CKv_ERROR status = CKV_DONE) const {
    return feature_ == nullptr ? CKV_OBJECT_MISSING : status;
  }
  CKvTPSFormattedText Format(const char* rtf) const;
  const CKvSpecObject* Subtext(std::int32_t index) const;
  std::vector<const char*> LinkedPaths() const;

  const CKvSpecObject* feature_;  // what draws it; it may be null
  std::int32_t kind_;
};
