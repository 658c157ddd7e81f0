// How the entities of a part come by their 3D annotations.
#pragma once

#include "norvlumo/annotations/annotated_geometry.h"
#include "norvlumo/annotations/annotation_values.h"

class CCatV5Part;

namespace norvlumo {

// From here on a part lists what its annotations are set on; before, bodies list it.
inline constexpr Release kFirstWithSurfaceSet = kR18;
// Before the first annotation that has geometry, and before the feature of its cell.
void PrepareSurfaces(CCatV5Part& part);

// Writes the annotation of a point or a curve, which has that id in the journal. Gives the annotation's
// number, or the code that refuses it.
int AnnotateEntity(CCatV5Part& part, AnnotationPointer annotation, const AnnotatedGeometry& geometry, int id);

// That of a face or an edge gets its number when it is filed, and a datum the number of its label. It is
// written with the body, directly after the feature of its cell, and gives the geometric component.
int NumberAnnotation(CCatV5Part& part, AnnotationPointer annotation);
int WriteFiledAnnotation(CCatV5Part& part, FiledAnnotation& filed, const AnnotatedGeometry& geometry);

}  // namespace norvlumo
