// Surfaces. A bare one waits for the faces that its host builds on it, and has no attributes. One that stands
// alone comes with a feature, which takes them: a sheet of one face, or a datum plane.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/annotations/annotated_geometry.h"
#include "norvlumo/entities/feature_entity.h"
#include "norvlumo/entities/topology/pcurves.h"

namespace norvlumo {

struct RevolvedFace;

// The face of a surface that stands alone.
struct SurfacePatch {
  struct Use {
    std::size_t side;
    bool isForward;
  };
  std::vector<PlaneLine> sides;
  std::vector<Use> loop;
  bool orientation = true;
};

// Keeps its values as its record has them.
class SurfaceEntity : public BrepEntity {
public:
  // The body is for one that stands alone; without a body that goes into the part's current one.
  SurfaceEntity(CCatV5Part& part, EntityType type, std::optional<int> body = {})
      : BrepEntity(part, type), body_(body) {}

  // Another bare surface like this one. Gives its id.
  int Copy() const;

  const SurfaceShape& InSpace() const { return shape_; }
  // Whether both are planes that are written alike.
  bool IsSamePlane(const SurfaceEntity& other) const {
    return type_ == EntityType::kPlanarSurface && other.type_ == type_ && other.values_ == values_;
  }
  // Of planes and cylinders.
  const SurfaceLimits& Limits() const { return limits_; }
  // Its origin, and its normal or axis. Not of B-splines.
  const AnnotationAnchors::Anchor& Axis() const { return axis_; }
  // With which the annotations of its faces move.
  const std::optional<KvWPlane>& FaceAxes() const { return faceAxes_; }
  // For pictures of its faces.
  const ExactShape& Exact() const { return exact_; }
  // Where its spans with these numbers start. Only B-splines have more than one.
  virtual KvWLimit SpanStart(int /*u*/, int /*v*/) const { return {}; }

  int SetColor(const KvWColor& color) override { return Forward(&CCatV5Entity::SetColor, color); }
  int SetCurveLineType(int type) override { return Forward(&CCatV5Entity::SetCurveLineType, type); }
  int SetCurveLineThickness(int width) override {
    return Forward(&CCatV5Entity::SetCurveLineThickness, width);
  }
  int SetEdgeLineType(int type) override { return Forward(&CCatV5Entity::SetEdgeLineType, type); }
  int SetEdgeLineThickness(int width) override { return Forward(&CCatV5Entity::SetEdgeLineThickness, width); }
  int SetLayer(int layer, const char* name) override { return Forward(&CCatV5Entity::SetLayer, layer, name); }
  int SetVisibility(KvWVisibility shown) override { return Forward(&CCatV5Entity::SetVisibility, shown); }
  int SetPublication(const char* name) override { return Forward(&CCatV5Entity::SetPublication, name); }
  int SetMaterial(const KvWMaterial& full) override { return Forward(&CCatV5Entity::SetMaterial, full); }
  int SetMaterialLink(const KvWMaterialAsLink& link) override {
    return Forward(&CCatV5Entity::SetMaterialLink, link);
  }
  int AddToSelectionSet(int set) override;
  int SetParameter(const KvWParameter& parameter) override;

protected:
  // False when the body that was given cannot hold a sheet.
  bool CanStandAlone() const;
  // Each gives the id: of the bare surface, or of the sheet. A part with visualisation shows a
  // surface of revolution by itself.
  int QueueBare(record_type::Code type, ByteBuffer values, SurfaceShape shape);
  int CreateSurfaceBody(record_type::Code type, ByteBuffer values, SurfaceShape shape,
                        const SurfacePatch& patch, const char* name, const RevolvedFace* shown = nullptr);

  std::optional<int> body_;
  std::shared_ptr<FeatureEntity> feature_;
  SurfaceLimits limits_ = kNoLimits;
  AnnotationAnchors::Anchor axis_ = {};
  std::optional<KvWPlane> faceAxes_ = {};
  ExactShape exact_ = {};

private:
  void AppendRecords(GeometryRecords& records) const override;

  template <typename Setter, typename... Values>
  int Forward(Setter set, const Values&... values) {
    return feature_ == nullptr ? -1 : (feature_.get()->*set)(values...);
  }

  record_type::Code recordType_ = {};
  std::vector<std::uint8_t> values_;
  SurfaceShape shape_;
};

}  // namespace norvlumo
