// A face: a piece of a surface inside its outer loop, which mostly stands first, and outside the others.
// No face closes on itself: a closed surface is shared by several.
#pragma once

#include <memory>

#include "norvlumo/reader/core/base/first_use.h"
#include "norvlumo/reader/geometry/geometry_owners.h"
#include "norvlumo/reader/topology/kv_loop.h"

class CKvSurface;

// Its type is 1000 more than that of its surface: 1200 on a plane, 1231 on a B-spline surface. Fillets,
// offsets, chamfers and drafts have types of their own, and only carry their plane or cylinder:
// CKvDummySurface::GetSupportSurface. But a CKvImageSurface moves what it carries.
class NORVLUMO_API CKvFace : public CKvEntity, public norvlumo::SurfaceOwner {
public:
  CKvFace(std::int32_t id, EntityContext* context, const CKvEntity* owner);
  ~CKvFace() override;

  std::int32_t GetType() const override { return norvlumo::entity_type::kCell + surfaceType_; }
  // The surface, then the loops of a bounded face.
  std::int32_t Traverse() override;

  // The face is its owner.
  std::unique_ptr<CKvSurface> CreateSurface() const;
  std::int32_t GetLoopCount() const;
  std::unique_ptr<CKvLoop> GetLoop(std::int32_t index) const;  // null outside the count
  Members<CKvLoop> GetLoops() const;

  // Of the outer loop. 1, or 0 without one that has a box.
  std::int32_t GetUVBox(UvBox& box) const override;
  // The bounds of the surface, which real faces may exceed; norvlumo::kMissingReal without them.
  double GetUMin() const;
  double GetUMax() const;
  double GetVMin() const;
  double GetVMax() const;
  // False for a plane that fills the model's space.
  bool HasBoundedDomain() const;
  // 1 when its skin uses it reversed, else 0; -1 outside a skin. With 1 the normal of its surface points out
  // of the matter of a solid, and to the front of a sheet; with 0 the other way.
  std::int32_t IsReversedInSkin() const;

  // What a user sees of a face is the first of these:
  //   the material of the part's instance in a product, else the one that CKvBodyTess::GetMaterial gives its
  //   body: the tessellation has settled between part, set and body; one that gives way says so in
  //   CKvMaterialInheritance::GetInheritanceMode, with 1,
  //   the colour of the instance,
  //   this colour, which the tessellation tells, else the part's history. It needs the load options of both.
  // Under a material its own transparency alone counts, GetCoefficient5. That of the face lacks that of the
  // whole part, CKvPart::GetTransparency; so does the tessellation of parts that this library writes.
  std::int32_t GetColor(KvRgb& color, bool& isSet) const override;
  // By the history of the part alone, which in a few parts is not what a user sees. -1 without the options,
  // -2 without an owner.
  std::int32_t GetVisuColor(KvRgb& color, bool& isSet) const override;
  // With where it comes from, which is told for the bounded faces of solids and of skins.
  std::int32_t GetVisuColor(KvRgb& color, bool& isSet, KvColorSource& source) const;
  bool GetTransparency(std::int32_t& transparency) const override;
  // From the naming stream alone. Each tells whether it found one.
  bool GetCellColor(KvRgb& color) const;
  bool GetCellTransparency(std::int32_t& transparency) const;

private:
  friend class CKvSkin;

  double GetSurfaceBound(double (CKvSurface::*bound)() const) const;

  std::int32_t surfaceType_;
  std::int32_t position_ = -1;  // in the skin that made it
  norvlumo::SharedValue<const UvBox> box_;
  norvlumo::SharedValue<const CKvSurface> surface_;
};

class NORVLUMO_API CKvOffsetFace final : public CKvFace {
public:
  using CKvFace::CKvFace;

  // The first surface below its offsets, and the sum of their distances. Null when there is none.
  std::unique_ptr<CKvSurface> GetBasisSurface(double& offset) const;
};

// Null for a record whose first child is no surface.
NORVLUMO_API std::unique_ptr<CKvFace> NewFace(std::int32_t face, EntityContext* context,
                                              const CKvEntity* owner);
