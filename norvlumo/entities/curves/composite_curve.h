#pragma once

#include <utility>

#include "norvlumo/entities/curves/wire_entity.h"

// A chain of lines, arcs and B-splines. Each is taken to start where the one before it ends.
class CCompositeCurve3D : public norvlumo::WireEntity {
public:
  explicit CCompositeCurve3D(CCatV5Part& part, std::optional<int> body = {});

  // Created from the segments so far. The next one begins a new chain.
  bool IsComplete() const { return isComplete_; }
  void BeginSegment() {
    if (std::exchange(isComplete_, false)) segments_.clear();
  }
  // Each gives 0, or the code of what is wrong with the segment, which is then left out.
  int AddLineData(const KvWVector& start, const KvWVector& end);
  int AddConicData(const norvlumo::ConicCurve& conic);
  int AddBSplineData(const norvlumo::HostSpline& spline);
  void CopySegments(const CCompositeCurve3D& other) { segments_ = other.segments_; }

  // Gives the geometry id; -5029 with fewer than two segments, -11000 with more than the release counts.
  int Create(const char* name, bool isClosed);
  // One for each segment that the curve was created with.
  const std::vector<std::uint32_t>& EdgeIds() const { return edgeIds_; }

private:
  std::uint32_t CreateGeometryObjects(norvlumo::GeometryRecords& records) override;

  std::vector<norvlumo::WireCurve> segments_;
  std::vector<std::uint32_t> edgeIds_;
  bool isClosed_ = false;
  bool isComplete_ = false;
};
