#include "norvlumo/reader/topology/kv_face.h"

#include <cmath>

#include "norvlumo/reader/brep/entity_graphics.h"
#include "norvlumo/reader/brep/member_walk.h"
#include "norvlumo/reader/brep/records/derived_surface_records.h"
#include "norvlumo/reader/brep/topology_queries.h"
#include "norvlumo/reader/geometry/geometry_factory.h"
#include "norvlumo/reader/topology/kv_skin.h"

using namespace norvlumo;

namespace {

std::unique_ptr<CKvLoop> OuterLoopOf(const CKvFace& face) {
  for (std::int32_t i = 0; i < face.GetLoopCount(); ++i) {
    auto loop = face.GetLoop(i);
    if (loop && !loop->IsSecondSignNegative()) return loop;
  }
  return face.GetLoop(0);
}

}  // namespace

CKvFace::CKvFace(std::int32_t id, EntityContext* context, const CKvEntity* owner)
    : CKvEntity(id, context, owner), surfaceType_(GetSurfaceTypeOfFace(id, Table())) {}

CKvFace::~CKvFace() = default;

std::int32_t CKvFace::Traverse() {
  const auto walkSurface = [&]() -> std::optional<std::int32_t> {
    const auto surface = CreateSurface();
    // A derived surface without a visitor answers 0, which says nothing about the loops.
    const std::int32_t status = surface && surface->GetVisitor() != nullptr ? surface->Traverse() : 1;
    return status == 1 && HasBoundedDomain() ? std::nullopt : std::optional(status);
  };
  return WalkMembers(
      *this, {.status = WalkRule::Status::kOfLastMember}, GetLoopCount(),
      [&](std::int32_t index) { return GetLoop(index); }, walkSurface);
}

std::unique_ptr<CKvSurface> CKvFace::CreateSurface() const {
  return NewSurface(GetRecordFirstChild(GetId(), Table()), nullptr, this);
}

std::int32_t CKvFace::GetLoopCount() const { return std::max(GetEntityChildCount(GetId(), Table()) - 1, 0); }

std::unique_ptr<CKvLoop> CKvFace::GetLoop(std::int32_t index) const {
  return index >= 0 && index < GetLoopCount() ? Adopt(NewMemberOfChild<CKvLoop>(*this, index + 1)) : nullptr;
}

Members<CKvLoop> CKvFace::GetLoops() const {
  return MakeAllMembers(*this, GetLoopCount(), &CKvFace::GetLoop);
}

std::int32_t CKvFace::GetUVBox(UvBox& box) const {
  if (const UvBox* kept = box_.get()) {
    box = *kept;
    return 1;
  }
  const auto outer = OuterLoopOf(*this);
  const std::int32_t status = outer ? outer->GetUVBox(box) : 0;
  if (status == 1) box_.Keep(std::make_unique<const UvBox>(box));
  return status;
}

double CKvFace::GetSurfaceBound(double (CKvSurface::*bound)() const) const {
  const CKvSurface* surface = surface_.get();
  // A member would keep the face, and this one for ever.
  if (surface == nullptr)
    surface = surface_.Keep(NewSurface(GetRecordFirstChild(GetId(), Table()), GetContext(), nullptr));
  return surface ? (surface->*bound)() : kMissingReal;
}

double CKvFace::GetUMin() const { return GetSurfaceBound(&CKvSurface::GetUMin); }
double CKvFace::GetUMax() const { return GetSurfaceBound(&CKvSurface::GetUMax); }
double CKvFace::GetVMin() const { return GetSurfaceBound(&CKvSurface::GetVMin); }
double CKvFace::GetVMax() const { return GetSurfaceBound(&CKvSurface::GetVMax); }

bool CKvFace::HasBoundedDomain() const {
  constexpr double kUnboundedWidth = 1999999;
  UvBox box;
  return TestRecordHeaderFlags(GetId(), Table()) && GetUVBox(box) == 1 &&
         (std::abs(box.uMax - box.uMin) < kUnboundedWidth || std::abs(box.vMax - box.vMin) < kUnboundedWidth);
}

std::int32_t CKvFace::IsReversedInSkin() const {
  if (!IsOfType(GetParent(), entity_type::kSkin)) return -1;
  const auto& skin = static_cast<const CKvSkin&>(*GetParent());
  const bool isInPlace = GetEntityChildId(skin.GetId(), position_, Table()) == GetId();
  return isInPlace ? skin.IsFaceReversedAt(position_) : skin.IsFaceReversed(GetId());
}

std::unique_ptr<CKvSurface> CKvOffsetFace::GetBasisSurface(double& offset) const {
  offset = 0;
  std::int32_t surface = GetRecordFirstChild(GetId(), Table());
  for (int depth = 0; depth <= kDeepestGeometry; ++depth) {
    const auto* data = GetEntityData<OffsetSurfaceData>(surface, Table());
    if (data == nullptr) return NewSurface(surface, nullptr, this);
    offset += data->distance;
    surface = GetEntityChildId(surface, 1, Table());
  }
  return nullptr;
}

std::unique_ptr<CKvFace> NewFace(std::int32_t face, EntityContext* context, const CKvEntity* owner) {
  const std::int32_t type = GetSurfaceTypeOfFace(face, TableOf(context, owner));
  if (type == record_type::kOffsetSurface)
    return CKvEntity::Held(std::make_unique<CKvOffsetFace>(face, context, owner));
  return type == kNotFound ? nullptr : CKvEntity::Held(std::make_unique<CKvFace>(face, context, owner));
}
