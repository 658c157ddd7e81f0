// The shape of a host's B-spline that has passed its checks: filling its ends, and its points.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "norvlumo/entities/knots.h"

namespace norvlumo {

// Of a curve, or of a surface whose poles stand in rows along v.
template <typename Point>
struct PoleNet {
  PoleNet(std::span<const Point> given, const double* givenWeights, std::size_t size)
      : points(given.begin(), given.end()), rowSize(size) {
    if (givenWeights != nullptr) weights.assign(givenWeights, givenWeights + points.size());
  }
  int Count() const { return static_cast<int>(points.size()); }
  const double* Weights() const { return weights.empty() ? nullptr : weights.data(); }

  std::vector<Point> points;
  std::vector<double> weights;  // none unless it is rational
  std::size_t rowSize;
};

// The same B-spline with degree + 1 knots at each end, so that it starts and ends with its outer poles.
// Without them, as uniform ones and those cut from periodic ones are, V5 cannot evaluate it there.
class FilledKnots {
public:
  // Nothing when the ends are full already.
  static std::optional<FilledKnots> Of(const HostKnots& knots);

  HostKnots Knots() const {
    return {degree_, static_cast<int>(values_.size()), values_.data(), multiplicities_.data()};
  }
  // Makes the poles that belong to them: of each row, or else of each column.
  void Refit(PoleNet<KvWVector>& net, bool ofRows = true) const;
  void Refit(PoleNet<KvWLimit>& net) const;

private:
  // A new pole is a sum of old ones.
  struct Pole {
    std::size_t first;
    std::vector<double> shares;
  };
  template <typename Point>
  void Combine(PoleNet<Point>& net, bool ofRows) const;

  int degree_ = 0;
  std::vector<double> values_;
  std::vector<int> multiplicities_;
  std::vector<Pole> poles_;
};

struct SplineArrays;

// The points at its parameters, not finite where it has none.
std::function<KvWLimit(double)> SplineInPlane(const HostKnots& knots, const KvWLimit* points,
                                              const double* weights);
std::function<KvWVector(double)> SplineInSpace(const HostKnots& knots, const KvWVector* points,
                                               const double* weights);

class SplineNet {
public:
  SplineNet(const HostKnots& u, const HostKnots& v, const KvWVector* points, const double* weights);

  KvWVector operator()(const KvWLimit& at) const { return Eval(at, 0)[0]; }
  // The point, and its derivatives in u and in v.
  std::array<KvWVector, 3> WithDerivatives(const KvWLimit& at) const { return Eval(at, 1); }

private:
  std::array<KvWVector, 3> Eval(const KvWLimit& at, int order) const;

  int uOrder_, vOrder_;
  std::shared_ptr<const SplineArrays> arrays_;
};

}  // namespace norvlumo
