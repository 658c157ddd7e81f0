// The curves and surfaces of Open CASCADE for decoded records, in the same parameters as ours. They are built
// from the records alone. Null for a record that has no such twin.
#pragma once

#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <gp_Pnt.hxx>
#include <gp_Vec.hxx>

#include "norvlumo/reader/core/container/container_record.h"

namespace norvlumo::testing {

// Of edge curves only those on planes.
Handle(Geom_Curve) PeerCurve(std::int32_t entity, const V5ContainerStruct& table);
// The twin of a revolution has u and v exchanged, and so takes no offset.
Handle(Geom_Surface) PeerSurface(std::int32_t entity, const V5ContainerStruct& table);

}  // namespace norvlumo::testing
