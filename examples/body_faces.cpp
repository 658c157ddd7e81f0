/*
 * Unrolls a body of the reader into nested lists of volumes, shells, faces, loops and edge uses.
 * The constructor walks the members of the group, and the two Read functions go down from skin to
 * face and from loop to edge, turning each border to suit the outside of the body. What the reader
 * hands out on the way passes through Keep, because the lists hold plain pointers that are good
 * only as long as the BodyFaces lives.
 */
#include "body_faces.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

std::vector<double> Breaks(const CKvCurve& curve, double from, double to) {
  const auto [low, high] = std::minmax(from, to);
  std::vector<double> breaks{low};
  // A span's local parameter 0 is its start, so the inner knots are the starts of spans 2 and up.
  // With knots 0, 1, 2, 3, 4 and a curve from 3 to 1, only 2 lies strictly between, and the result
  // is 3, 2, 1.
  for (int span = 2; span <= curve.GetSpanCount(); ++span) {
    const double knot = curve.SpanToGlobalParameter(0, span);
    if (knot > breaks.back() && knot < high) breaks.push_back(knot);
  }
  breaks.push_back(high);
  if (from > to) std::ranges::reverse(breaks);
  return breaks;
}

Coordinates EdgeUse::PointAt(double fraction) const {
  const auto point = curve->PointAt(std::lerp(start, end, fraction));
  if (!point) throw std::runtime_error("an edge that cannot be evaluated");
  return *point;
}

// The lists point at it.
template <typename Entity>
const Entity& BodyFaces::Keep(std::unique_ptr<Entity> entity) {
  if (!entity) throw std::runtime_error("a record that the reader doesn't know");
  // The reference is to the object on the heap, so it stays good when owners_ grows and moves its
  // pointers.
  const Entity& kept = *entity;
  owners_.push_back(std::move(entity));
  return kept;
}

BodyFaces::BodyFaces(const CKvGroup& body) {
  for (auto& member : body.GetMembers()) {
    const CKvEntity& entity = Keep(std::move(member));
    if (const auto* solid = dynamic_cast<const CKvSolid*>(&entity)) {
      for (auto& volume : solid->GetBodies()) {
        // Read leaves volumes_ alone, so this reference holds until the next volume is added.
        std::vector<Shell>& shells = volumes_.emplace_back();
        for (auto& skin : Keep(std::move(volume)).GetSkins()) shells.push_back(Read(Keep(std::move(skin))));
      }
    } else if (const auto* skin = dynamic_cast<const CKvSkin*>(&entity)) {
      if (volumes_.empty()) volumes_.emplace_back();
      volumes_.back().push_back(Read(*skin));
    }
  }
}

const CKvPlane* BodyFaces::GetUnboundedPlane() const {
  if (volumes_.empty() || volumes_[0].empty() || volumes_[0][0].size() != 1) return nullptr;
  const Face& face = volumes_[0][0][0];
  return face.entity->HasBoundedDomain() ? nullptr : dynamic_cast<const CKvPlane*>(face.surface);
}

Shell BodyFaces::Read(const CKvSkin& skin) {
  Shell shell;
  for (auto& member : skin.GetFaces()) {
    const CKvFace& entity = Keep(std::move(member));
    Face face{&entity, &Keep(entity.CreateSurface()), entity.IsReversedInSkin() == 1, {}};
    for (auto& loop : entity.GetLoops())
      face.loops.push_back(Read(Keep(std::move(loop)), face.facesOutwards));
    shell.push_back(std::move(face));
  }
  return shell;
}

// The reader's loops turn about the normal of the surface.
Loop BodyFaces::Read(const CKvLoop& loop, bool facesOutwards) {
  std::vector<EdgeUse> edges;
  for (auto& member : loop.GetSegments()) {
    const CKvCurveSegment& segment = Keep(std::move(member));
    const auto* curve = dynamic_cast<const CKvEdge*>(&Keep(segment.CreateCurve()));
    const SegmentEndStruct* ends = loop.GetSegmentEndData(segment.GetIndex());
    if (curve == nullptr || ends == nullptr) throw std::runtime_error("a face without its border");
    edges.push_back({&segment, (segment.GetOrientation() == 1) == facesOutwards, curve,
                     segment.GetStartParameter(), segment.GetEndParameter(), ends->shift});
  }
  // Where the normal points inwards, both the order of the edges and the sense of each are turned:
  // a, b, c with orientation 1 in a loop that is not reversed become c, b, a, all of them
  // backward.
  if (loop.IsReversed() == facesOutwards) std::ranges::reverse(edges);
  return {&loop, std::move(edges)};
}
