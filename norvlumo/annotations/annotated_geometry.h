// What a 3D annotation is set on.
#pragma once

#include <optional>

#include "norvlumo/session/entity.h"

namespace norvlumo {

// Where 3D annotations hold on to an entity.
struct AnnotationAnchors {
  struct Anchor {
    KvWVector origin, direction;
  };
  std::optional<Anchor> point = {}, line = {}, plane = {};
  std::optional<KvWPlane> axes = {};  // with which annotations move; without them, those of their view
};

// Where V5 puts the axes of an edge or a curve: this share along it.
inline constexpr double kAxesOfCurve = 0.25;
AnnotationAnchors AnchorsOfLine(const AnnotationAnchors::Anchor& line, const KvWVector& pointOfAxes);
AnnotationAnchors AnchorsOfCircle(const AnnotationAnchors::Anchor& axis, const KvWVector& pointOfAxes);

// Those of a face are its surface's, whatever the face has of it and whichever way it uses it. They stand at
// the middle of the limits in u, and at v = 0; the first runs along u there, the second is the normal. There
// are none where u or v goes no way, as at an apex.
std::optional<KvWPlane> AxesOfSurface(const KvWVector& point, const KvWVector& wayOfU,
                                      const KvWVector& wayOfV);

struct AnnotatedGeometry {
  EntityType type;  // of a face that of its surface, of a straight or round edge that of such a curve
  int feature = 0;  // of the entity, or of the body that a face or an edge belongs to
  AnnotationAnchors anchors = {};
  int cellFeature = 0;  // of a face or an edge
};

}  // namespace norvlumo
