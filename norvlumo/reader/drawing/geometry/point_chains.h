// The items of a drawing view that are lists of points. An index outside gives CKV_OUT_OF_RANGE, a point that
// is unusable CKV_VALUE_MISSING; the others keep their indexes.
#pragma once

#include <optional>
#include <vector>

#include "norvlumo/reader/drawing/drw_entity.h"

// Straight pieces from vertex to vertex.
class NORVLUMO_API CKvDrw2DPolyLine final : public CKvDrwGeomEntity {
public:
  // From the "DataBloc" of a sketch element.
  explicit CKvDrw2DPolyLine(const Source& source);
  // From an entry of a generated representation, which has its id and its style.
  explicit CKvDrw2DPolyLine(const CKvSpecAttribute::SceneEntry& entry);

  CKv_ERROR GetId(std::int32_t& id) const override;
  CKv_ERROR IsShown(bool& isShown) const override;
  CKv_ERROR GetGraphicAttributes(DrwGraphicAttributes& attributes) const override;
  CKv_ERROR GetPointCount(std::int32_t& count) const;
  CKv_ERROR GetPoint(std::int32_t index, DrwPoint& point) const;

private:
  struct Look {
    std::int32_t id;
    bool isShown;
    DrwGraphicAttributes attributes;
  };

  // A sketch element's points stay in the document, which may list the element any number of times.
  const CKvSpecVal* bloc_ = nullptr;
  DrwViewTransform transform_;
  std::vector<float> coordinates_;  // of an entry
  std::optional<Look> ofEntry_;
};

// A sketched spline as the points that it runs through. CKvDrwDocument::ConvertSplineToBSpline gives the
// curve.
class NORVLUMO_API CKvDrw2DSplineCurve final : public CKvDrwGeomEntity {
public:
  explicit CKvDrw2DSplineCurve(const Source& source)
      : CKvDrwGeomEntity(source, kSplineCurve), transform_(source.transform) {}

  // -1 without a list of points.
  CKv_ERROR GetPointCount(std::int32_t& count) const;
  CKv_ERROR GetPoint(std::int32_t index, DrwPoint& point) const;
  // (0, 0) and CKV_NO_TANGENT for a point without one.
  CKv_ERROR GetTangent(std::int32_t index, DrwPoint& direction) const;

private:
  DrwViewTransform transform_;
};
