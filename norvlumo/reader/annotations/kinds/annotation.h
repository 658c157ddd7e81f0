// What all annotations that are drawn have in common. A drafting feature draws each; questions about the
// drawing give CKV_OBJECT_MISSING without it. Positions are millimetres in the plane of the view, angles
// degrees. Codes are handed out as they are stored; annotation_codes.h has the words for most.
#pragma once

#include <optional>

#include "norvlumo/reader/annotations/kinds/application_mode.h"
#include "norvlumo/reader/annotations/kinds/leaders.h"
#include "norvlumo/reader/annotations/tps_set.h"
#include "norvlumo/reader/drafting/text_records.h"

class CKvEntity;

class NORVLUMO_API CKvTPSAnnotation : public CKvTPSShape {
public:
  using Position = std::array<double, 2>;
  using FormattedText = std::unique_ptr<CKvTPSFormattedText>;
  struct Placement {
    double x = 0, y = 0;
    double shift = 0;  // out of the plane
    double angle = 0;
  };
  CKvTPSAnnotation(const CKvSpecObject* object, norvlumo::tps::SharedContext context);

  CKv_ERROR GetAssociatedPosition(Shape& shape) const override;
  CKv_ERROR GetAssociatedOrientation(Shape& shape) const override;
  CKv_ERROR GetLeaderStd(bool& flag) const override;
  CKv_ERROR GetApplicationMode(std::unique_ptr<CKvTPSAnnotApplicationMode>& mode) const override;
  CKv_ERROR GetPrincipalTPS(Collection& annotations) const override;
  CKv_ERROR IsManufacturingConsumable(bool& flag) const override;

  // It is hidden besides while its set is.
  virtual CKv_ERROR GetVisibility(bool& isShown) const;
  // -1 for none.
  CKv_ERROR GetLayer(std::int32_t& layer) const;
  virtual CKv_ERROR GetView(std::unique_ptr<CKvTPSProjectedView>& view) const;
  // The plane of its view; zeros for one that lies in none.
  CKv_ERROR GetAxis(KvTPSPlane& plane) const;
  // Those in the plane come first, then those in space.
  CKv_ERROR GetLeaderCount(std::int32_t& count) const;
  CKv_ERROR GetLeader(std::unique_ptr<CKvTPSLeaderGeneric>& leader, std::int32_t index) const;

  // 1 if it has user surfaces, however many; or the number of components of the first, in a part. -1 with
  // CKV_NOTHING for one that names no geometry.
  CKv_ERROR GetGeometryCount(std::int32_t& count, bool ofComponents) const;
  CKv_ERROR GetGeometry(std::int32_t index, Surface& surface) const;
  // In a part: the skin, wire or point that a component stands for, a hidden copy whose tags the model may
  // lack. GetGeometry leads to the model's own, by CKvLinkedEntity::GetEntities. In a part that was not
  // updated since this library wrote it, the face or segment itself. CKV_CONSTRUCTION_GEOMETRY if it is none.
  CKv_ERROR GetGeometricComponent(std::int32_t index, std::unique_ptr<CKvEntity>& entity) const;

protected:
  // The kinds that have them make these public.
  CKv_ERROR GetTextData(TextDataStruct& data, TextStyleStruct& style) const;
  CKv_ERROR GetFrame(TextFrameStruct& frame) const;
  CKv_ERROR GetPosition(Placement& placement) const;
  // Anchors are 1 to 9, column by column.
  CKv_ERROR GetPosition(std::int32_t& anchor, Position& position) const;
  CKv_ERROR GetAnchoredPosition(std::int32_t& anchor, Position& position, std::int32_t& anchorKind) const;
  // The "angle" is how far it is shifted along the axis, the normal of its plane; both are 0 if it is not.
  CKv_ERROR GetRotation(double& angle, std::array<double, 3>& axis) const;
  CKv_ERROR GetAngle(double& angle) const;
  // 0 the text is shown, 1 a box in its place, 2 nothing.
  CKv_ERROR GetDisplayMode(std::int32_t& mode) const;
  // The dimension that it shows as a part of itself; null without one.
  CKv_ERROR GetVisualizedDimension(Shape& dimension) const;

  CKv_ERROR IfDrawn(CKv_ERROR status = CKV_DONE) const {
    return feature_ == nullptr ? CKV_OBJECT_MISSING : status;
  }

  std::int32_t kind_;
  const CKvSpecObject* feature_;

private:
  using ObjectList = std::vector<const CKvSpecObject*>;
  const ObjectList& Surfaces() const;
  const ObjectList& Components() const;

  // Collected on first use.
  mutable std::optional<ObjectList> surfaces_, components_;
};
