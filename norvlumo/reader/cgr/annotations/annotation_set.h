// The 3D annotations of a CGR and the view planes that show them. All that is handed out stays with the
// document. A query whose part of the tree is missing answers false or 0, and null.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "norvlumo/reader/cgr/annotations/annotation_nodes.h"

struct NORVLUMO_API CKvCGRAnnotation {
  std::uint32_t type = 0;
  std::optional<std::string> name;

  void SetRoot(std::unique_ptr<CKvCGRReps> root);
  const CKvCGRReps* GetRoot() const { return root_.get(); }
  std::uint32_t GetType() const { return type; }
  // Answers false, also when it gives the name: hosts rely on that.
  bool GetName(const char*& text) const;
  bool GetBoundingSphere(const CKvCGR3DBoundingSphere*& sphere) const;
  // From the plane of the drawing into space.
  bool GetMatrix(const CgrPlacement*& matrix) const;
  // All primitives: those of the text, the frame and the leaders.
  std::int32_t GetPrimitiveCount() const;
  bool GetPrimitive(std::int32_t index, const CKvCGRGraphicPrimitive*& primitive) const;
  // No frame is told from the other primitives.
  bool GetFrame(const CKvCGRFrame*& frame) const;
  std::int32_t GetLeaderCount() const;
  bool GetLeader(const CKvCGRLeader*& leader, std::int32_t index) const;
  bool GetMarker(std::uint8_t& marker) const;

private:
  // A node that holds primitives, and the index after its last one.
  struct Holder {
    const CKvCGRReps* node;
    std::int64_t end;
  };

  std::unique_ptr<CKvCGRReps> root_;
  std::vector<Holder> holders_;
};

struct NORVLUMO_API CKvCGRViewPlane {
  std::optional<std::string> name;
  std::vector<std::int32_t> annotationIndices;
  std::unique_ptr<CKvCGRReps> root;

  void SetRoot(std::unique_ptr<CKvCGRReps> node) { root = std::move(node); }
  bool GetName(const char*& text) const;
  bool GetBoundingSphere(const CKvCGR3DBoundingSphere*& sphere) const;
  // Of the plane with the frame and two axes, and of that with the third axis.
  bool GetMatrices(const CgrPlacement*& first, const CgrPlacement*& second) const;
  // A polygon or a rectangle.
  bool GetViewFrame(const CKvCGRGraphicPrimitive*& frame) const;
  // The polyline and the arrow of axis 0, 1 or 2. 1 when found. Without a frame those of axis 1 stand
  // in the place of axis 0.
  std::int32_t GetLine(const CKvCGRGraphicPrimitive*& line, std::uint32_t item) const;
  std::int32_t GetArrow(const CKvCGRGraphicPrimitive*& arrow, std::uint32_t item) const;
  // Of the annotations in this view, among those of the set. False for none.
  bool GetAnnotationIndices(std::uint32_t& count, const std::int32_t*& indices) const;
};

struct NORVLUMO_API CKvCGRAnnotationSet {
  CKvCGRAnnotationSet() = default;
  CKvCGRAnnotationSet(CKvCGRAnnotationSet&&) = default;
  CKvCGRAnnotationSet& operator=(CKvCGRAnnotationSet&&) = default;

  std::optional<std::string> version;
  std::vector<CKvCGRAnnotation> annotations;
  std::vector<CKvCGRViewPlane> viewPlanes;

  // The name of the set, or null.
  const char* GetVersion() const { return version ? version->c_str() : nullptr; }
  std::uint32_t GetAnnotationCount() const { return static_cast<std::uint32_t>(annotations.size()); }
  bool GetAnnotation(const CKvCGRAnnotation*& annotation, std::int32_t index) const;
  std::uint32_t GetViewPlaneCount() const { return static_cast<std::uint32_t>(viewPlanes.size()); }
  bool GetViewPlane(const CKvCGRViewPlane*& plane, std::int32_t index) const;

  // Those of type 0, which the reader does not know. The view planes are renumbered.
  void RemoveUntypedAnnotations();
};
