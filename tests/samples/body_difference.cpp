/*
 * Walks two bodies in step, from volumes through shells, faces and loops down to edges, and turns
 * the first mismatch into a short text. One Comparison carries the state through the whole walk:
 * the first difference, the original that each copied id stands for, and how often a copied edge
 * is used. The uses can be judged only once all loops have been seen, so Result has to come after
 * Compare.
 */
#include "tests/samples/body_difference.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace norvlumo::testing {
namespace {

constexpr double kTolerance = 0.001;

bool AreNear(const Coordinates& a, const Coordinates& b) {
  return std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]) <= kTolerance;
}

// At its start and at its end, as the loop runs.
Coordinates PointOf(const EdgeUse& use, bool atEnd) { return use.PointAt(use.isForward == atEnd ? 1 : 0); }
std::int32_t VertexOf(const EdgeUse& use, bool atEnd) {
  return use.isForward == atEnd ? use.segment->GetEndVertexId() : use.segment->GetStartVertexId();
}

// Equal ends would not tell an arc from its chord, so a point a quarter of the way along the copy
// must also lie on the used piece of the original curve.
bool LieAlike(const EdgeUse& original, const EdgeUse& copy) {
  const Coordinates inner = copy.PointAt(0.25);
  double t = 0;
  return AreNear(PointOf(original, false), PointOf(copy, false)) &&
         AreNear(PointOf(original, true), PointOf(copy, true)) &&
         original.curve->ProjectPointInRange(inner.data(), original.start, original.end, t, 1e-6) &&
         AreNear(inner, original.curve->PointAt(t).value_or(Coordinates{}));
}

// Along a few chords. Short edges lie where their originals do even if nothing is left of them.
double LengthOf(const EdgeUse& use) {
  // With a single chord a full circle would measure 0. With four, a circle of radius 1 measures 4
  // * 1.414 = 5.66, against a true 6.28.
  constexpr int kChords = 4;
  double length = 0;
  for (int i = 0; i < kChords; ++i) {
    const Coordinates a = use.PointAt(double(i) / kChords), b = use.PointAt(double(i + 1) / kChords);
    length += std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
  }
  return length;
}

// Goes through both side by side, and keeps the first difference.
class Comparison {
public:
  // Nested vectors come back to this template until the elements are faces or loops, which have
  // overloads of their own.
  template <typename Element>
  void Compare(const std::vector<Element>& originals, const std::vector<Element>& copies) {
    if (!Require(originals.size() == copies.size(), "another number of members")) return;
    for (std::size_t i = 0; i < originals.size(); ++i) Compare(originals[i], copies[i]);
  }

  void Compare(const Face& original, const Face& copy) {
    const std::int32_t kind = copy.surface->GetType();
    // Kinds up to kTorus must come back unchanged, those above it as B-splines.
    const bool writerHasIt = original.surface->GetType() <= record_type::kTorus;
    Require(kind == (writerHasIt ? original.surface->GetType() : record_type::kBSplineSurface),
            "another kind of surface");
    Require(original.facesOutwards == copy.facesOutwards, "a face that is turned over");
    Compare(original.loops, copy.loops);
  }

  // The copy may begin at another edge.
  void Compare(const Loop& originalLoop, const Loop& copiedLoop) {
    const std::vector<EdgeUse>&original = originalLoop.edges, &copy = copiedLoop.edges;
    Require(originalLoop.entity->IsSecondSignNegative() == copiedLoop.entity->IsSecondSignNegative(),
            "a hole that has become the border, or the other way round");
    if (!Require(original.size() == copy.size(), "a loop with another number of edges")) return;
    const auto first =
        std::ranges::find_if(copy, [&](const EdgeUse& use) { return LieAlike(original.front(), use); });
    // Two empty loops end here as well: the search then calls no predicate, so front() is not
    // reached.
    if (!Require(first != copy.end(), "a loop that lies elsewhere")) return;
    for (std::size_t i = 0; i < original.size(); ++i) {
      const auto at = [&](std::size_t step) -> const EdgeUse& {
        // Wraps round: if the copy begins at index 2 of 4, step 3 gives (2 + 3) % 4 = 1. For the
        // last edge, step i + 1 leads back to the first, so the loop has to close.
        return copy[(static_cast<std::size_t>(first - copy.begin()) + step) % copy.size()];
      };
      const EdgeUse &use = at(i), &next = at(i + 1);
      Require(LieAlike(original[i], use), "an edge that lies elsewhere");
      Require(LengthOf(use) >= LengthOf(original[i]) / 2, "an edge without length");
      Require(original[i].isForward == use.isForward, "an edge with another sense");
      Require(use.segment->IsReversed() == (use.start > use.end), "a curve with another sense");
      Require(VertexOf(use, true) == VertexOf(next, false), "a gap between edges");
      Require(StandsFor(use.segment->GetId(), original[i].segment->GetId()), "other edges");
      Require(StandsFor(VertexOf(use, false), VertexOf(original[i], false)), "other vertices");
      ++uses_[use.segment->GetId()];
    }
  }

  std::string Result() {
    // Uses are counted, not faces, so a seam that one face runs along twice passes too.
    Require(std::ranges::all_of(uses_, [](const auto& edge) { return edge.second == 2; }),
            "an edge without its two faces");
    return difference_;
  }

private:
  // Where faces touch in an edge or a vertex alone, the copy has several in that place.
  bool StandsFor(std::int32_t copy, std::int32_t original) {
    // An earlier entry stays as it is, so copies 7 and 8 may both stand for original 3, but 7
    // cannot stand for 4 later.
    return originals_.emplace(copy, original).first->second == original;
  }

  bool Require(bool holds, const char* otherwise) {
    if (!holds && difference_.empty()) difference_ = otherwise;
    return holds;
  }

  std::string difference_;
  std::map<std::int32_t, std::int32_t> originals_, uses_;
};

}  // namespace

std::string DifferenceOf(const BodyFaces& original, const BodyFaces& copy) {
  Comparison comparison;
  comparison.Compare(original.Volumes(), copy.Volumes());
  return comparison.Result();
}

}  // namespace norvlumo::testing
