// Finds the vertices of a shell from its loops alone. Two edge curves that follow each other in a loop meet
// in a vertex; so does the one that follows the second in the face on its other side, and so on around the
// vertex. The ends that are met on this walk are its fan.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/api/values/geometry.h"
#include "norvlumo/part/geometry/shell_build.h"

namespace norvlumo {

struct ShellFace {
  FaceDraft draft;
  bool orientation = true;  // in the shell
};

// All places where the loops of a shell use an edge curve, in the order of faces, loops and positions. The
// curves are numbered from 0 in the order of their first use.
class EdgeUses {
public:
  struct Use {
    int pcurve;
    std::uint32_t curve, face;
    std::uint32_t loopStart, loopSize;  // the uses of its loop
    bool isForward;
  };

  explicit EdgeUses(std::span<const ShellFace> faces);

  std::uint32_t Count() const { return static_cast<std::uint32_t>(uses_.size()); }
  const Use& operator[](std::uint32_t use) const { return uses_[use]; }
  // In its loop.
  const Use& After(std::uint32_t use) const { return Along(use, 1); }
  const Use& Before(std::uint32_t use) const { return Along(use, uses_[use].loopSize - 1); }

  const std::vector<int>& CurveIds() const { return curveIds_; }
  std::span<const std::uint32_t> UsesOf(std::uint32_t curve) const {
    return std::span(byCurve_).subspan(firstOfCurve_[curve], firstOfCurve_[curve + 1] - firstOfCurve_[curve]);
  }
  // The first curve that one loop uses twice.
  std::optional<std::uint32_t> FindSeamEdge() const;

private:
  const Use& Along(std::uint32_t use, std::uint32_t steps) const {
    const Use& from = uses_[use];
    return uses_[from.loopStart + (use - from.loopStart + steps) % from.loopSize];
  }

  std::vector<Use> uses_;
  std::vector<int> curveIds_;
  std::vector<std::uint32_t> byCurve_, firstOfCurve_;
};

struct FanMember {
  std::uint32_t curve;
  bool isEnd;  // else the vertex lies at the curve's start
};
using VertexFan = std::vector<FanMember>;

struct FanRules {
  bool isSolid = false;  // in a sheet a walk can stop at the border, and a later one find more of its fan
  // The second pass walks from every use, and tells the two ends of a curve apart.
  bool isSecondPass = false;
  std::vector<bool> hasOnePcurve = {};  // by curve, for the second pass
};

std::vector<VertexFan> FindVertexFans(const EdgeUses& uses, const FanRules& rules);

// Where loops of one face touch each other they have one vertex, though no walk leads from one to the other.
// The places are those of the fans.
void JoinTouchingFans(const EdgeUses& uses, std::span<const KvWVector> places, std::vector<VertexFan>& fans);

}  // namespace norvlumo
