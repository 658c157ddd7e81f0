// The volume of solids, from the faces and senses that the reader hands out.
#pragma once

#include <array>
#include <cmath>
#include <vector>

#include "norvlumo/reader.h"

namespace norvlumo::testing {

// Sums what lies between a point and the faces: outside the matter it is taken away again.
class SolidVolume {
public:
  // Negative for a solid that is inside out. Nothing is NaN but where something cannot be evaluated.
  static double Of(const CKvGroup& group) {
    SolidVolume volume;
    for (const auto& member : group.GetMembers()) {
      for (const auto& body : dynamic_cast<const CKvSolid&>(*member).GetBodies()) {
        for (const auto& skin : body->GetSkins()) {
          for (const auto& face : skin->GetFaces()) volume.Add(*face);
        }
      }
    }
    return volume.sum_;
  }

private:
  using Uv = std::array<double, 2>;

  void Add(const CKvFace& face) {
    const auto surface = face.CreateSurface();
    // The boundary turns counter-clockwise about the normal, which points into the matter unless the face is
    // reversed.
    const double side = face.IsReversedInSkin() == 1 ? 1 : -1;
    double start = NAN;
    for (const auto& loop : face.GetLoops()) {
      const std::vector<Uv> boundary = BoundaryOf(*loop);
      if (std::isnan(start)) start = boundary.front()[0];
      for (std::size_t i = 0; i < boundary.size(); ++i)
        sum_ += side * Strip(*surface, start, boundary[i], boundary[(i + 1) % boundary.size()]);
    }
  }

  // With the line that stands for a pole.
  static std::vector<Uv> BoundaryOf(const CKvLoop& loop) {
    constexpr int kSteps = 12;
    std::vector<Uv> boundary;
    for (int i = 0, count = loop.GetSegmentCount(); i < count; ++i) {
      const auto segment = loop.GetSegment(loop.IsReversed() ? count - 1 - i : i);
      const auto curve = segment->CreateCurve();
      const bool isForward = segment->GetOrientation() == 1;
      const double ends[] = {segment->GetStartParameter(), segment->GetEndParameter()};
      for (int step = 0; step <= kSteps; ++step) {
        Uv& uv = boundary.emplace_back(Uv{NAN, NAN});
        if (const auto* edge = dynamic_cast<const CKvEdge*>(curve.get()))
          edge->Eval2D(std::lerp(ends[!isForward], ends[isForward], static_cast<double>(step) / kSteps),
                       uv.data());
      }
    }
    return boundary;
  }

  // Between a piece of the boundary and the line of constant u at which the face starts.
  double Strip(const CKvSurface& surface, double start, const Uv& from, const Uv& to) {
    static constexpr std::array<Uv, 3> kGauss{
        {{-0.7745966692414834, 5.0 / 9}, {0, 8.0 / 9}, {0.7745966692414834, 5.0 / 9}}};
    const double v = (from[1] + to[1]) / 2, end = (from[0] + to[0]) / 2, middle = (start + end) / 2;
    const double half = (end - start) / 2, height = to[1] - from[1];
    if (half == 0 || height == 0) return 0;
    double sum = 0;
    for (const auto& [place, weight] : kGauss) {
      Coordinates point{}, su{}, sv{};
      if (surface.Eval(middle + place * half, v, point.data(), su.data(), sv.data()) != kEvalDone) return NAN;
      if (std::isnan(origin_[0])) origin_ = point;
      const auto [x, y, z] = std::array{point[0] - origin_[0], point[1] - origin_[1], point[2] - origin_[2]};
      sum += weight * (x * (su[1] * sv[2] - su[2] * sv[1]) + y * (su[2] * sv[0] - su[0] * sv[2]) +
                       z * (su[0] * sv[1] - su[1] * sv[0]));
    }
    return sum * half * height / 3;
  }

  Coordinates origin_{NAN, NAN, NAN};
  double sum_ = 0;
};

}  // namespace norvlumo::testing
