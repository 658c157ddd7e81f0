#pragma once

#include <array>

#include "norvlumo/entities/feature_entity.h"

// An origin and three axes. Its geometry is a sheet of three squares, one between each two axes; its feature
// follows twelve literals. The newest of a part is the current one.
class CAxisSystem : public norvlumo::FeatureEntity {
public:
  // Body -1 is none.
  explicit CAxisSystem(CCatV5Part& part, std::optional<int> body = {});

  static bool AreOrthogonal(const std::array<KvWVector, 3>& axes);
  // Gives the geometry id. The feature stands under the part's root unless it is asked to stand in its body,
  // and that is no part body.
  int Create(const KvWVector& origin, const std::array<KvWVector, 3>& axes, const char* name, bool isInBody);
  int SetCurveLineType(int lineType) override;

private:
  bool ChooseBody() override;
  int Holder() const override;
  int CreateFeatureRecord(const char* name) override;
  void CreateCoordinateRecords(int feature) const;
  std::uint32_t CreateGeometryObjects(norvlumo::GeometryRecords& records) override;
  std::vector<norvlumo::AttributeCell> TakeCells() override;
  bool BuildVisualData(CgrVisualRecord& record) const override;
  std::array<double, 12> Coordinates() const;

  KvWVector origin_;
  std::array<KvWVector, 3> axes_;
  bool isInBody_ = false;
  std::vector<norvlumo::AttributeCell> cells_;
};
