// The axis line of a circle, and the direction that it refers to. Neither has a handle.
#pragma once

#include "norvlumo/entities/curves/wire_entity.h"

namespace norvlumo {
// KvWAxisLine::axisType.
inline constexpr int kAxisNormalToCircle = 0, kAxisAlongReference = 1, kAxisNormalToReference = 2;
}  // namespace norvlumo

// A line without end through the circle's centre.
class CAxisLine : public norvlumo::WireEntity {
public:
  struct Circle {
    int feature = 0;
    KvWVector center;
    double radius = 0.0;
  };

  CAxisLine(CCatV5Part& part, std::optional<int> body);
  // For an axis of one of the three types. Gives the geometry id.
  int Create(const Circle& circle, const KvWVector& direction, const KvWAxisLine& axis, const char* name);

private:
  int CreateFeatureRecord(const char* name) override;
  void AddLooks(SpecEntry& entry) const;
  std::uint32_t CreateGeometryObjects(norvlumo::GeometryRecords& records) override;
  void AddVisualRecords() override;
  bool BuildVisualData(CgrVisualRecord& record) const override;

  Circle circle_;
  norvlumo::LineCurve curve_;
  const KvWAxisLine* axis_ = nullptr;  // the caller's, while the line is created
};

// A hidden line from the origin to the tip of a vector. Its feature follows that of its axis line.
class CAxisDirection : public norvlumo::WireEntity {
public:
  CAxisDirection(CCatV5Part& part, std::optional<int> body);
  // For a vector that is not zero. Gives the geometry id.
  int Create(int axisLine, const KvWVector& vector);

private:
  int CreateFeatureRecord(const char* name) override;
  void CreateRatioRecord(int direction, std::string_view name, double value) const;
  std::uint32_t CreateGeometryObjects(norvlumo::GeometryRecords& records) override;
  void AddVisualRecords() override {}

  int axisLine_ = 0;
  KvWVector vector_;
};
