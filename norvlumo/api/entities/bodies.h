// Sheets and solids, of the shells and lumps of topology.h. Where the box is null, or void from the greatest
// number to the least, the library finds it.
#pragma once

#include "norvlumo/api/entities/entity.h"

namespace norvlumo {

// The attributes of both.
class NORVLUMO_API BodyHandle : public CKvWBody {
public:
  int SetColor(const KvWColor& color) override { return CKvWEntity::SetColor(color); }
  int SetVisibility(KvWVisibility visibility) override { return CKvWEntity::SetVisibility(visibility); }
  // A solid in a part body or hybrid body gives its layer and material to that.
  int SetLayer(int layer, const char* name) override { return CKvWEntity::SetLayer(layer, name); }
  int AddToSelectionSet(const int& set) override { return CKvWEntity::AddToSelectionSet(set); }
  using CKvWEntity::SetMaterial;
  using CKvWEntity::SetPublication;
  using CKvWEntity::SetTransparency;
};

}  // namespace norvlumo

class NORVLUMO_API CKvWSheetBody : public norvlumo::BodyHandle {
public:
  int CreateEntity(int shellCount, const int* shells, const KvWBoundingBox* box, const char* name);

  // As for solids; a sheet may have edges alone.
  int SetVisualData(KvWBodyTess* tessellation) override;
  using CKvWEntity::SetEdgeLineThickness;
  using CKvWEntity::SetEdgeLineType;
};

class NORVLUMO_API CKvWSolidBody : public norvlumo::BodyHandle {
public:
  // In session mode a solid gets a new part body unless the current one is empty, or the one that was current
  // before the library made a set. A volume stands in a geometrical set, a new one if need be; it takes no
  // parameters, and its faces and edges no attributes.
  int CreateEntity(int lumpCount, const int* lumps, const KvWBoundingBox* box, const char* name, bool volume);

  // For a CGR document, or a part with visualisation (-1 without), where the handle must have created its
  // body; there faces are named by their numbers and edges by their edge curves. Each call adds to the
  // picture. At most 2^24 vertices. -5006 for a count without its array, an index without its vertex or a
  // FaceID without its face, -5306 below V5R14 for a solid's edges that name vertices, -7001 without faces,
  // -5604 when the temporary file cannot be written.
  int SetVisualData(KvWBodyTess* tessellation) override;
  // These belong to the document, from V5R14. An annotation names its plane by the number that
  // CreateCGRAnnotViewPlane gave, else -5304; -5303 for an unknown kind of annotation or primitive.
  int SetCGRAnnotation(KvWCGRAnnotation* annotation);
  int CreateCGRAnnotViewPlane(KvWCGRViewPlane* plane);
  using CKvWEntity::SetParameter;
};
