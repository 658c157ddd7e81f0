// The 3D annotations of parts and products, of all kinds. tps_set.h is the place to begin.
#pragma once

#include "norvlumo/reader/annotations/dimensions/dimension.h"
#include "norvlumo/reader/annotations/geometry/construction_geometry.h"
#include "norvlumo/reader/annotations/geometry/user_surface.h"
#include "norvlumo/reader/annotations/kinds/capture.h"
#include "norvlumo/reader/annotations/kinds/datums.h"
#include "norvlumo/reader/annotations/kinds/geometric_tolerance.h"
#include "norvlumo/reader/annotations/kinds/roughness.h"
#include "norvlumo/reader/annotations/kinds/texts.h"
#include "norvlumo/reader/annotations/kinds/weld.h"
#include "norvlumo/reader/annotations/semantics/reference_frame.h"
#include "norvlumo/reader/annotations/tps_set.h"
