// All that a host includes to read documents. OpenPartDocument is the place to begin; WholeDocument
// opens any kind of file, and says what is wrong with it. Paths are UTF-8, on Windows too.
//
// What is the host's to delete comes in a std::unique_ptr. Documents go back by ReleaseReaderObject, the
// manager's bytes by its FreeMemory. Other pointers stay with what hands them out.
//
// Functions that open a file or read its streams report every failure by their result, a lack of memory, too.
// Constructors, and queries of an open document that make objects, texts or lists, or read geometry, can
// throw std::bad_alloc. Such a query can be asked again.
#pragma once

// Files of every kind: open them, choose what is loaded, see what is wrong.
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/core/base/reader_memory.h"
#include "norvlumo/reader/core/container/container_options.h"
#include "norvlumo/reader/manager/kv_manager.h"
#include "norvlumo/reader/manager/reader_interface.h"
#include "norvlumo/reader/manager/whole_document.h"

// Parts: the tree, publications, selections, views, measures; their parameters and design tables.
#include "norvlumo/reader/core/spec/part_product_info.h"
#include "norvlumo/reader/designtable/kv_design_table.h"
#include "norvlumo/reader/parameters/kv_parameter.h"
#include "norvlumo/reader/part/kv_part.h"
#include "norvlumo/reader/part/mass_property.h"
#include "norvlumo/reader/part/named_view.h"
#include "norvlumo/reader/part/node_object.h"
#include "norvlumo/reader/part/publications/publication.h"
#include "norvlumo/reader/part/selection_sets.h"

// The results of a part: groups of solids, wires and points; axis systems, clouds; names that last; walks.
#include "norvlumo/reader/brep/clouds/kv_cloud_body.h"
#include "norvlumo/reader/core/base/kv_callback.h"
#include "norvlumo/reader/naming/persistent_id.h"
#include "norvlumo/reader/topology/kv_axis.h"
#include "norvlumo/reader/topology/kv_composite_curve.h"
#include "norvlumo/reader/topology/kv_filter.h"
#include "norvlumo/reader/topology/kv_group.h"
#include "norvlumo/reader/topology/kv_point.h"
#include "norvlumo/reader/topology/kv_solid.h"

// Curves and surfaces.
#include "norvlumo/numerics/matrix4.h"
#include "norvlumo/reader/geometry/curves/analytic_curves.h"
#include "norvlumo/reader/geometry/curves/analytic_edges.h"
#include "norvlumo/reader/geometry/curves/equation_edge.h"
#include "norvlumo/reader/geometry/curves/helices.h"
#include "norvlumo/reader/geometry/curves/kv_edge.h"
#include "norvlumo/reader/geometry/curves/piecewise_curves.h"
#include "norvlumo/reader/geometry/curves/proc_curve.h"
#include "norvlumo/reader/geometry/geometry_factory.h"
#include "norvlumo/reader/geometry/surfaces/analytic_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/bspline_surface.h"
#include "norvlumo/reader/geometry/surfaces/carried_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/proc_offset_surface.h"
#include "norvlumo/reader/geometry/surfaces/rail_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/swept_surfaces.h"
#include "norvlumo/reader/geometry/surfaces/transformed_surfaces.h"

// Tessellation, of parts and of ".cgr" files.
#include "norvlumo/reader/cgr/kv_cgr.h"

// Products.
#include "norvlumo/reader/product/kv_product.h"

// 3D annotations.
#include "norvlumo/reader/annotations/annotations.h"

// Drawings.
#include "norvlumo/reader/drawing/annotations/drw_dimension.h"
#include "norvlumo/reader/drawing/annotations/drw_leader.h"
#include "norvlumo/reader/drawing/annotations/drw_symbols.h"
#include "norvlumo/reader/drawing/annotations/drw_text.h"
#include "norvlumo/reader/drawing/drw_document.h"
#include "norvlumo/reader/drawing/geometry/analytic_items.h"
#include "norvlumo/reader/drawing/geometry/contour.h"
#include "norvlumo/reader/drawing/geometry/piecewise_items.h"
#include "norvlumo/reader/drawing/geometry/point_chains.h"

// Materials, and the documents of them.
#include "norvlumo/reader/materials/analysis_material.h"
#include "norvlumo/reader/materials/drawing_material.h"
#include "norvlumo/reader/materials/kv_material_document.h"
#include "norvlumo/reader/materials/material_feature.h"
#include "norvlumo/reader/materials/rendering_material.h"

// Below the documents: containers, their streams and spec objects.
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/data_block.h"
#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/core/spec/spec_offsets.h"
#include "norvlumo/reader/core/standard/std_block.h"
#include "norvlumo/reader/loader/document_loader.h"
