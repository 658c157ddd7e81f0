// Makes the curve or surface of a record. It keeps an owner that the library has made; one that the host has
// made must outlive it. It resolves what it is made from once, and does not change afterwards: any number of
// threads may evaluate it, while its document is open.
#pragma once

#include <cstdint>
#include <memory>

#include "norvlumo/reader/geometry/curves/kv_curve.h"
#include "norvlumo/reader/geometry/surfaces/kv_surface.h"

namespace norvlumo {

// Null for a record of another kind. The context may be null if the owner has one.
NORVLUMO_API std::unique_ptr<CKvCurve> NewCurve(std::int32_t entity, EntityContext* context,
                                                const CKvEntity* owner);
NORVLUMO_API std::unique_ptr<CKvSurface> NewSurface(std::int32_t entity, EntityContext* context,
                                                    const CKvEntity* owner);

// What an entity is made from: its first child, or the curve to which that leads as a link. Null also where
// curves and surfaces are made from each other in a circle, or nested deeper than any model does.
std::unique_ptr<CKvCurve> NewBasisCurve(const CKvEntity& entity, const CKvEntity* owner);
std::unique_ptr<CKvSurface> NewSupportSurface(const CKvEntity& entity, const CKvEntity* owner);

}  // namespace norvlumo
