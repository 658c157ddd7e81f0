// The annotations of a CGR and the view planes that they stand on, from V5R14. The file holds a description
// of all as XML, and for each a small tree of nodes that draws it. The decoders are in
// reader/cgr/annotations.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "norvlumo/api/values/cgr.h"
#include "norvlumo/cgr/cgr_format.h"
#include "norvlumo/format/release.h"

class CCatiaV5File;

namespace norvlumo {

// ---- annotation_values.cpp: where they enter. Both give -5006 for a count without its array ----

// The plane's number, from 1; -5302 for null.
int CreateCGRAnnotViewPlane(CCatiaV5File& document, const KvWCGRViewPlane* plane);
// 0; -5303 for null, an unknown kind of annotation or primitive, or a text that a file cannot hold; -5304 for
// an unknown view plane.
int SetCGRAnnotation(CCatiaV5File& document, const KvWCGRAnnotation* annotation);

inline constexpr int kAnnotationKinds = 6;

enum CgrPrimitiveType : int {
  kCgrPolyLine,
  kCgrArcCircle,
  kCgrArcEllipse,
  kCgrPolygon,
  kCgrRectangle,
  kCgrText,
  kCgrArrow,
};

// ---- annotation_primitives.cpp ----

// Appends a record. Gives the size by which its group counts it, which is not always the size that it has.
std::size_t WriteGraphicPrimitive(ByteBuffer& bytes, const KvWCGRGraphicPrimitive& primitive,
                                  Release release);
// The same without the attribute that ends a record, which the sizes count.
std::size_t AppendPolyLine(ByteBuffer& bytes, const KvWCGR2DPolyLine& line, Release release,
                           ByteBuffer& (*appendCount)(ByteBuffer&, std::size_t) = AppendLongCount);
// The arrow of an axis is always one; any other without a direction is a mere symbol.
bool HasDirection(const KvWCGRArrowSymbol& arrow, bool isOfAxis = false);
std::size_t AppendArrow(ByteBuffer& bytes, const KvWCGRArrowSymbol& arrow, bool isOfAxis = false);
std::size_t AppendRectangle(ByteBuffer& bytes, const KvWCGR2DRectangle& rectangle);
void AppendPrimitiveColor(ByteBuffer& bytes, const KvWColor& color);

// ---- annotation_nodes.cpp ----

void AppendAnnotationNode(ByteBuffer& bytes, const KvWCGRAnnotation& annotation, const KvWCGRViewPlane& plane,
                          Release release);
void AppendViewPlaneNode(ByteBuffer& bytes, const KvWCGRViewPlane& plane, Release release);

// ---- tolerancing_text.cpp ----

// The description; before the nodes were packed into it also those of the annotations, those of the view
// planes, and an empty list.
std::vector<std::vector<std::uint8_t>> AnnotationBlocks(const CCatiaV5File& document, Release release);

}  // namespace norvlumo
