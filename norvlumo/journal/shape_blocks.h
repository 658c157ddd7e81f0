// Elements that the journal entries of curves, surfaces, bodies and tessellations share.
#pragma once

#include <string_view>

#include "norvlumo/journal/entry_text.h"

namespace norvlumo {

// The degree of a B-spline and its knots, each with its multiplicity. Curves on surfaces write "Mults".
inline void AddKnots(EntryText& text, int degree, int count, const double* knots, const int* multiplicities,
                     std::string_view multiplicitiesTag = "Mult") {
  text.Element("Deg", degree)
      .Element("nKn", count)
      .Element("Kn", List(count, knots))
      .Element(multiplicitiesTag, List(count, multiplicities));
}

// Weights make a B-spline rational.
template <typename Point>
void AddControlPoints(EntryText& text, int count, const Point* points, const double* weights) {
  text.Element("nCtPt", count).Element("CtPt", List(count, points)).Element("Rat", weights != nullptr);
  if (weights != nullptr) text.Element("Wght", List(count, weights));
}

inline void AddBoundingBox(EntryText& text, bool given, const KvWVector& minimum, const KvWVector& maximum) {
  text.Element("Bnd", given);
  if (given) text.Open("BB").Element("Min", minimum).Element("Max", maximum).Close("BB");
}

inline void AddSphere(EntryText& text, std::string_view tag, const KvWBoundingSphere& sphere) {
  text.Open(tag)
      .Element("Radius", sphere.radius)
      .Element("X", sphere.center[0])
      .Element("Y", sphere.center[1])
      .Element("Z", sphere.center[2])
      .Close(tag);
}

}  // namespace norvlumo
