// Polynomials through samples that are spread evenly over [0, 1].
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "norvlumo/numerics/power_basis.h"

namespace norvlumo::numerics {

// Within 1e-4 in space and 1e-8 in the plane. Points that all coincide are not collinear.
bool ArePointsCollinear(std::span<const Vec3> points);
bool ArePointsCollinear(std::span<const Vec2> points);

// The patch through countU x countV points, of which the v index runs fastest.
std::optional<PowerPatch> FitPowerSurfaceToGrid(int countU, int countV, std::span<const Vec3> points);
// One quintic for each component of six samples, which follow each other.
std::optional<std::vector<Polynomial>> FitQuinticToSamples(std::span<const double> samples);

// A patch of the same degrees that meets the offset along Su x Sv at its samples.
std::optional<PowerPatch> OffsetPowerSurface(const PowerPatch& patch, double distance);

}  // namespace norvlumo::numerics
