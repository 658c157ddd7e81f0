/*
 * Answers queries on tree nodes from the header each one keeps, on children from the collection's
 * list, and on names through the owner.
 */
#include "norvlumo/reader/cgr/model/reps.h"

#include "norvlumo/reader/cgr/cgr_owner.h"
#include "norvlumo/reader/cgr/model/material.h"

std::int32_t CKvRep3D::GetLayer(std::int32_t& layer) const {
  constexpr std::int16_t kNoLayer = 1023;
  // A negative layer and 1023 both come out as -1; 5 stays 5.
  layer = header_.layer < 0 || header_.layer == kNoLayer ? -1 : header_.layer;
  return 1;
}

std::int32_t CKvRep3D::GetBoundingSphere(const CKvBoundingSphere*& sphere) const {
  sphere = &header_.sphere;
  return 1;
}

std::int32_t CKvRep3D::GetMaterial(const CKvMaterialInheritance*& material, std::uint32_t& mode) const {
  // MaterialBelow depends on the untouched outputs: its preset null and mode 0 then stand for no
  // material.
  if (header_.material == nullptr) return 0;
  material = header_.material;
  mode = static_cast<std::uint32_t>(material->GetInheritanceMode());
  return 1;
}

std::int32_t CKvRepCollection::GetChild(std::int32_t index, const CKvRep*& child) const {
  const CKvRep* found = norvlumo::PointeeAt(children_, index);
  if (found != nullptr) child = found;
  // The 0 past the last child ends the loop in BodyWalk, which never asks for the count.
  return found != nullptr;
}

std::int32_t CKvRepCollection::GetName(std::string& name) const {
  return owner_.GetCollectionName(header_.id, name);
}
