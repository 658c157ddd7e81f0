// The small tree that draws an annotation or a view plane. One class serves the four kinds of node; what a
// kind lacks is answered with false. All that is handed out stays with the document.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/reader/cgr/annotations/graphic_primitives.h"
#include "norvlumo/reader/cgr/model/cgr_geometry.h"

namespace norvlumo {
class AnnotationRecordReader;
}

using CKvCGR3DBoundingSphere = CKvBoundingSphere;

struct CKvCGR2DBoundingBox {
  float xMin = -0.5f;
  float xMax = 0.5f;
  float yMin = -0.5f;
  float yMax = 0.5f;
  float fifthValue = 0;

  std::array<float, 2> GetHalfSize() const { return {(xMax - xMin) / 2, (yMax - yMin) / 2}; }
  bool GetBounds(float& left, float& right, float& bottom, float& top) const {
    left = xMin;
    right = xMax;
    bottom = yMin;
    top = yMax;
    return true;
  }
  // As stored.
  float GetFifthValue() const { return fifthValue; }
};

class NORVLUMO_API CKvCGRReps {
public:
  enum Type : std::uint8_t {
    k3DBag = 98,
    k2DBag = 112,
    k2DCustom = 113,  // holds primitives in place of children
    k2DTo3D = 137,    // places a drawing in space
  };

  CKvCGRReps();  // an empty node, of no type
  CKvCGRReps(const CKvCGRReps&) = delete;

  std::uint8_t GetType() const { return record_->type; }
  const CKvGraphicAttributeSet& GetGraphicAttribute() const { return record_->attribute; }
  // 0 and -1 in the 2D kinds.
  std::int32_t GetId() const { return record_->id; }
  std::int32_t GetLayer() const { return record_->layer; }
  // Each is null where the node has none.
  const CKvCGR3DBoundingSphere* GetBoundingSphere() const { return Held(record_->sphere); }
  const CKvCGR2DBoundingBox* GetBoundingBox() const { return Held(record_->box); }
  // These multiply row vectors: elements 12 to 14 are the translation.
  const CgrPlacement* GetLocalMatrix() const { return Held(record_->matrix); }
  // Its own and those of all nodes above it.
  const CgrPlacement& GetGlobalMatrix() const { return globalMatrix_; }
  // What ends the record of a 2D bag.
  std::uint8_t GetMarker() const { return record_->marker; }
  const CgrVector* GetVector() const { return Held(record_->vector); }

  const CKvCGRReps* GetParent() const { return parent_; }
  std::int32_t GetChildCount() const { return norvlumo::CountOf(children_); }
  const CKvCGRReps* GetChild(std::int32_t index) const { return norvlumo::PointeeAt(children_, index); }
  std::int32_t GetPrimitiveCount() const { return norvlumo::CountOf(record_->primitives); }
  // False leaves the output.
  bool GetPrimitive(std::int32_t index, const CKvCGRGraphicPrimitive*& primitive) const {
    const CKvCGRGraphicPrimitive* found = norvlumo::PointeeAt(record_->primitives, index);
    if (found != nullptr) primitive = found;
    return found != nullptr;
  }

private:
  friend class norvlumo::AnnotationRecordReader;

  // What the copies of a node have in common.
  struct Record {
    std::uint8_t type = 255;
    std::uint8_t marker = 0;
    std::int16_t layer = -1;
    std::int32_t id = 0;
    CKvGraphicAttributeSet attribute;
    std::optional<CKvCGR3DBoundingSphere> sphere;
    std::optional<CKvCGR2DBoundingBox> box;
    std::optional<CgrPlacement> matrix;
    std::optional<CgrVector> vector;
    std::vector<std::unique_ptr<CKvCGRGraphicPrimitive>> primitives;
  };

  template <typename T>
  static const T* Held(const std::optional<T>& value) {
    return value ? &*value : nullptr;
  }

  std::shared_ptr<const Record> record_;
  CgrPlacement globalMatrix_ = kCgrIdentity;
  const CKvCGRReps* parent_ = nullptr;
  std::vector<std::unique_ptr<CKvCGRReps>> children_;
};
using CKvCGR3DRep = CKvCGRReps;
using CKvCGR2DRep = CKvCGRReps;
using CKvCGR3DBagRep = CKvCGRReps;
using CKvCGR2DBagRep = CKvCGRReps;
using CKvCGR2DCustomRep = CKvCGRReps;
using CKvCGR2DTo3DRep = CKvCGRReps;
using CKvCGRFrame = CKvCGRReps;
using CKvCGRLeader = CKvCGRReps;
