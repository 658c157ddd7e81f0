#include "norvlumo/entities/bodies/body_shape.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <vector>

#include "norvlumo/entities/bodies/body_cells.h"
#include "norvlumo/entities/exact_extent.h"
#include "norvlumo/entities/surfaces/surface.h"
#include "norvlumo/entities/topology/cells.h"
#include "norvlumo/entities/topology/edge_form.h"
#include "norvlumo/session/vectors.h"

namespace norvlumo {
namespace {

// Whether a point lies within the loops of a face: a line from there crosses them an odd number of times.
class TrimmedRange {
public:
  TrimmedRange(const CCatV5Part& part, const CFace& face) {
    constexpr int kSteps = 8;
    for (const std::uint32_t loop : face.Record().loops) {
      for (const LoopRecord::Use& use : Find<CLoop>(part, loop)->Record().uses) {
        const PcurveEntity& pcurve = *Find<PcurveEntity>(part, use.pcurve);
        const KvWLimit limits = Find<CEdgeCurve>(part, Find<CEdge>(part, use.edge)->Record().curve)
                                    ->GetPCurveLimits(static_cast<int>(use.pcurve));
        for (int step = 0; step <= kSteps; ++step) {
          const KvWLimit at = pcurve.InSpace().pcurve(
              std::lerp(limits.first, limits.second, static_cast<double>(step) / kSteps));
          u = {std::min(u.first, at.first), std::max(u.second, at.first)};
          v = {std::min(v.first, at.second), std::max(v.second, at.second)};
          if (step > 0) sides_.emplace_back(last_, at);
          last_ = at;
        }
      }
    }
  }

  bool Contains(const KvWLimit& point) const {
    bool isInside = false;
    for (const auto& [a, b] : sides_) {
      if ((a.second > point.second) == (b.second > point.second)) continue;
      const double crossing =
          a.first + (point.second - a.second) / (b.second - a.second) * (b.first - a.first);
      if (crossing > point.first) isInside = !isInside;
    }
    return isInside;
  }

  static constexpr double kFar = std::numeric_limits<double>::infinity();
  KvWLimit u{kFar, -kFar}, v{kFar, -kFar};

private:
  std::vector<std::pair<KvWLimit, KvWLimit>> sides_;
  KvWLimit last_ = {};
};

// No point of the others lies farther out than their borders.
bool IsStraightInOneDirection(EntityType type) {
  return type == EntityType::kPlanarSurface || type == EntityType::kCylindricalSurface ||
         type == EntityType::kConicalSurface;
}

ExactShape ShapeOf(const EdgeInSpace& edge) {
  const EdgeForm form = FormOf(edge);
  if (form.kind == EdgeForm::kLine) return {ExactShape::kLine, {}};
  if (form.kind != EdgeForm::kCircle) return {};
  const auto [x, y, z] = ToFloats(form.center);
  return {ExactShape::kCircle, {x, y, z, static_cast<float>(form.radius)}};
}

// Of the surface under a pcurve; its length tells nothing.
KvWVector NormalAt(const CurveInSpace& curve, double parameter) {
  constexpr double kStep = 1e-6;
  const auto [u, v] = curve.pcurve(parameter);
  const auto between = [&](const KvWLimit& from, const KvWLimit& to) {
    return Sum(curve.surface(to), Scaled(curve.surface(from), -1));
  };
  return Cross(between({u - kStep, v}, {u + kStep, v}), between({u, v - kStep}, {u, v + kStep}));
}

// Whether the surfaces at both sides touch all along, and their faces go on in each other. Others fold back.
bool IsSmooth(const CCatV5Part& part, const CEdgeCurve& curve, bool isOneTurned) {
  constexpr double kLeastCosine = 0.99996;  // half a degree
  if (curve.Curve().curves.size() != 2) return false;
  const EdgeInSpace one(part, curve, 0), other(part, curve, 1);
  bool areOpposite = false;
  const auto touchAt = [&](const KvWLimit& at) {
    const KvWVector a = NormalAt(one.curve, at.first), b = NormalAt(other.curve, at.second);
    const double along = Dot(a, b);
    areOpposite = along < 0;
    return std::abs(along) > kLeastCosine * LengthOf(a) * LengthOf(b);
  };
  // At the very ends, such as poles, some surfaces have no normal.
  const auto touchAtShare = [&](double share) {
    return touchAt({std::lerp(one.limits.first, one.limits.second, share),
                    std::lerp(other.limits.first, other.limits.second, share)});
  };
  const std::vector<KvWLimit>& pairs = curve.Curve().between;
  const bool touch = pairs.empty() ? std::ranges::all_of(std::array{0.05, 0.5, 0.95}, touchAtShare)
                                   : std::ranges::all_of(pairs, touchAt);
  return touch && areOpposite == isOneTurned;
}

}  // namespace

std::optional<std::array<float, 6>> BoxAround(const CCatV5Part& part, std::span<const std::uint32_t> shells) {
  const BodyCells cells = BodyCells::OfShells(part, shells, true);
  ExactExtent extent;
  for (const BodyCells::Edge& cell : cells.edges) {
    const EdgeInSpace edge = InSpace(part, cell.id);
    extent.AddCurve([&](double share) { return edge.At(share); }, {0, 1});
  }
  for (const BodyCells::Face& cell : cells.faces) {
    const CFace& face = *Find<CFace>(part, cell.id);
    const SurfaceEntity& surface = *Find<SurfaceEntity>(part, face.Record().surface);
    if (IsStraightInOneDirection(surface.Type())) continue;
    const TrimmedRange range(part, face);
    extent.AddSurface(surface.InSpace(), range.u, range.v,
                      [&](const KvWLimit& at) { return range.Contains(at); });
  }
  return extent.Box(kMarginOfBodies);
}

SolidCells CellsInPicture(const CCatV5Part& part, std::span<const std::uint32_t> shells) {
  const BodyCells cells = BodyCells::OfShells(part, shells, true);
  const auto& visual = part.shellBuild->visual;
  SolidCells shown{.faceIds = visual.faceIds, .allEdgeIds = visual.edgeIds};

  std::map<std::uint32_t, bool> isForward;
  std::map<std::uint32_t, std::uint32_t> listed;
  for (const std::uint32_t shell : shells) {
    const ShellRecord& record = Find<CShell>(part, shell)->Record();
    std::vector<std::uint32_t> made = record.faces;
    std::ranges::sort(made);
    // A face in two shells has one turn.
    const bool isApart =
        std::ranges::none_of(made, [&](std::uint32_t face) { return listed.contains(face); });
    for (std::size_t i = 0; i < record.faces.size(); ++i) {
      isForward[record.faces[i]] = record.orientations[i];
      listed.emplace(made[i], isApart ? record.faces[i] : made[i]);
    }
  }
  std::vector<bool> orientations;  // of the faces on their surfaces
  for (const BodyCells::Face& face : cells.faces) {
    const FaceRecord& record = Find<CFace>(part, face.id)->Record();
    orientations.push_back(record.orientation);
    shown.faces.push_back(
        {face.id, !isForward[face.id], Find<SurfaceEntity>(part, record.surface)->Exact(), listed[face.id]});
  }

  std::map<std::uint32_t, VisualPoint> vertices;
  for (const BodyCells::Edge& cell : cells.edges) {
    const EdgeInSpace edge = InSpace(part, cell.id);
    const CEdge& ofPart = *Find<CEdge>(part, cell.id);
    const EdgeRecord& record = ofPart.Record();
    SolidCells::Edge& kept = shown.edges.emplace_back(
        SolidCells::Edge{.id = cell.id,
                         .faces = {},
                         .points = {ToFloats(edge.At(0)), ToFloats(edge.At(0.5)), ToFloats(edge.At(1))},
                         .shape = ShapeOf(edge),
                         .isSmooth = false});
    for (const std::uint32_t label : cell.faces) {
      if (label != 0) kept.faces.push_back(label - 1);
    }
    kept.isSmooth = IsSmooth(part, *Find<CEdgeCurve>(part, record.curve),
                             orientations[kept.faces.front()] != orientations[kept.faces.back()]);
    shown.edgeIds[static_cast<int>(record.curve)] = static_cast<int>(cell.id);
    for (const int again : ofPart.madeAgain) shown.edgeIds[again] = static_cast<int>(cell.id);
    vertices.emplace(record.vertices[0], kept.points.front());
    vertices.emplace(record.vertices[1], kept.points.back());
  }
  std::ranges::sort(shown.edges, {}, &SolidCells::Edge::id);
  for (const auto& [id, point] : vertices) shown.vertices.push_back({id, point});
  return shown;
}

}  // namespace norvlumo
