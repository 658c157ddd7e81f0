// Faces, edges and points as the grammars fill them.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/reader/cgr/model/packed_indices.h"
#include "norvlumo/reader/cgr/model/tessellation.h"

// Named only through a pointer here, so the declaration is enough; the source file includes the
// definition for its call.
class CgrOwner;

// The fields are filled directly and the getters read them at each call, so nothing needs updating
// after a list has been filled. Pointers that the getters hand out lead into this object and last
// only as long as it and the list behind them stay unchanged.
struct NORVLUMO_API CKvFaceGPInside : CKvFaceTess {
  // Strips or fans.
  struct Runs {
    // One entry for each run, while indices holds all runs back to back. A run starts at the sum
    // of the sizes before it: with sizes 4 and 3, the second starts at index 4. ForEachTriangle
    // relies on this, so both lists must be filled in the same order.
    std::vector<std::uint32_t> sizes;
    norvlumo::PackedIndices indices;
  };

  // Not owned. While it is null, GetPersistentID answers 0.
  CgrOwner* owner = nullptr;
  std::int32_t id = 0;
  CKvGraphicAttributeSet attribute;
  std::optional<CKv3DBoundingGeomPrim> bounds;
  // Its presence alone makes IsPlanar and HasNormal true.
  std::optional<CgrVector> normal;  // of a planar face
  // May borrow its bytes, which must then outlive the face. PackedIndices holds a unique_ptr, so a
  // face can't be copied.
  norvlumo::PackedIndices triangles;
  Runs strips;
  Runs fans;
  // Once this is filled, VertexOf reads all indices of the face against it and no longer asks the
  // body: index 2 then means the floats from 6 to 8.
  std::vector<float> localVertices;
  std::vector<float> localNormals;

  CgrColor GetColor() const override { return attribute.GetColor(); }
  std::int32_t GetTransparency() const override { return attribute.GetTransparency(); }
  std::int32_t GetId() const override { return id; }
  // Rounds down, so that a loop over whole triangles stays within the list: 8 indices give 2
  // triangles.
  std::int32_t GetTriangleCount() const override { return static_cast<std::int32_t>(triangles.Size() / 3); }
  std::int32_t GetStripCount() const override { return norvlumo::CountOf(strips.sizes); }
  std::int32_t GetFanCount() const override { return norvlumo::CountOf(fans.sizes); }
  std::uint32_t GetTriangleIndex(std::int32_t index) const override;
  std::uint32_t GetStripSize(std::int32_t strip) const override;
  std::uint32_t GetStripIndex(std::int32_t index) const override;
  std::uint32_t GetFanSize(std::int32_t fan) const override;
  std::uint32_t GetFanIndex(std::int32_t index) const override;
  // Meant: hosts loop over the strips and fans with these.
  std::int32_t GetStripIndexCount() const override { return GetStripCount(); }
  std::int32_t GetFanIndexCount() const override { return GetFanCount(); }
  const float* GetBoundingVector1() const override { return bounds ? bounds->GetBoxCenter() : nullptr; }
  const float* GetBoundingVector2() const override { return bounds ? bounds->GetBoxDimensions() : nullptr; }
  const float* GetBoundingVector3() const override { return bounds ? bounds->GetSphereCenter() : nullptr; }
  float GetBoundingValue() const override { return bounds ? bounds->GetSphereRadius() : 0; }
  bool IsPlanar() const override { return normal.has_value(); }
  bool HasNormal() const override { return normal.has_value(); }
  const float* GetNormal() const override { return normal ? normal->data() : nullptr; }
  bool HasLocalVertices() const override { return !localVertices.empty(); }
  std::int32_t GetLocalVertices(std::int32_t& count, const float*& coordinates) const override;
  std::int32_t GetLocalNormals(std::int32_t& count, const float*& coordinates) const override;
  std::int32_t GetPersistentID(std::unique_ptr<CKvPersistentID>& persistentId) const override;
  bool HasColor() const override { return attribute.HasColor(); }
};

// Edges and points hold their attribute themselves, also where a group of them shares it in the stream.
struct NORVLUMO_API CKvEdgeGPInside : CKvEdgeTess {
  explicit CKvEdgeGPInside(const CKvCGRBodyData* ownerBody = nullptr) : body(ownerBody) {}

  // Not owned: the body must outlive the edge and keep its address. GetPoint gives null without
  // one.
  const CKvCGRBodyData* body;
  std::uint32_t id = kNoCgrIndex;
  std::uint8_t kind = 0xFF;  // the primitive type of its group
  CKvGraphicAttributeSet attribute;
  // Positions in the body's vertex list, in the order of the polyline. They are resolved only when
  // GetPoint is called.
  std::vector<std::uint32_t> indices;

  std::int32_t GetPointCount() const override { return norvlumo::CountOf(indices); }
  bool GetPointIndices(const std::uint32_t*& pointIndices) const override;
  std::uint32_t GetId() const override { return id; }
  CgrColor GetColor() const override { return attribute.GetColor(); }
  std::unique_ptr<CKvPointTess> GetPoint(std::int32_t index) const override;
};

// Holds its own copy of the position, so a point made by an edge doesn't depend on the body's
// vertices afterwards.
struct NORVLUMO_API CKvPointGPInside : CKvPointTess {
  explicit CKvPointGPInside(const CgrVector& position = {}) : coordinates(position) {}

  CgrVector coordinates;
  CKvGraphicAttributeSet attribute;

  const float* GetCoordinates() const override { return coordinates.data(); }
  CgrColor GetColor() const override { return attribute.GetColor(); }
};

// A plane that is drawn in a fixed size.
struct CKvFixedPlaneGP {
  // The defaults span the plane of the x and y axes through the origin.
  CgrVector origin{};
  CgrVector firstDirection{1, 0, 0};
  CgrVector secondDirection{0, 1, 0};
  float scalar = 0;
  CKvGraphicAttributeSet attribute;

  // Three floats each, which stay with the plane. Answers 1.
  std::int32_t GetPlane(const float*& point, const float*& first, const float*& second, float& value) const {
    point = origin.data();
    first = firstDirection.data();
    second = secondDirection.data();
    value = scalar;
    return 1;
  }
};
