// Features that stand for one face or edge of a body, so that a colour or an annotation can refer to it. Each
// is followed by the references that lead to the cell, and these by locations, which hold its label:
//
//   face                     feature, surface, location
//   border of a sheet        feature, border, location
//   edge between two faces   feature, intersection, and for each face: surface, location
//
// The feature of an annotated cell belongs to the geometric component that must be appended next. Each
// function takes the body's feature and gives that of the cell.
#pragma once

#include <array>
#include <cstdint>

#include "norvlumo/records/graphic_properties.h"

class CCatV5Part;

namespace norvlumo {

// Links the catalog that defines the references, once.
void LinkBrepAccess(CCatV5Part& part);

int AddColoredFace(CCatV5Part& part, int body, std::uint32_t label, const GraphicStyle& style);
int AddAnnotatedFace(CCatV5Part& part, int body, bool isOfSolid, std::uint32_t label);
int AddAnnotatedBorder(CCatV5Part& part, int body, std::uint32_t label);
int AddAnnotatedInnerEdge(CCatV5Part& part, int body, const std::array<std::uint32_t, 2>& faces);

}  // namespace norvlumo
