// All that a host includes to write documents. CCatiaV5Session is the place to begin: it gives the module,
// which creates and closes them. To read documents, see reader.h.
//
// Operations refuse NaN and infinity, with the code of other bad values in the same place or with -1. Only
// the numbers that are stored count: the second limits of an edge curve with one pcurve can be anything.
// Materials, meshes and clouds are stored as they are given.
#pragma once

#include "norvlumo/api/cgr_document.h"
#include "norvlumo/api/entities/axis_system.h"
#include "norvlumo/api/entities/bodies.h"
#include "norvlumo/api/entities/clouds.h"
#include "norvlumo/api/entities/curves.h"
#include "norvlumo/api/entities/line.h"
#include "norvlumo/api/entities/pcurves.h"
#include "norvlumo/api/entities/point.h"
#include "norvlumo/api/entities/surfaces.h"
#include "norvlumo/api/entities/topology.h"
#include "norvlumo/api/export.h"
#include "norvlumo/api/extension.h"
#include "norvlumo/api/module.h"
#include "norvlumo/api/part_document.h"
#include "norvlumo/api/product_document.h"
#include "norvlumo/api/rep_collection.h"
#include "norvlumo/api/result_codes.h"
#include "norvlumo/api/session.h"
#include "norvlumo/api/values.h"
#include "norvlumo/journal/log_file.h"
