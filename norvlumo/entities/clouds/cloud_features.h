// The clouds with a feature "CLDGeom": a body of pieces, and the cloud and the mesh that stand alone. These
// two are a body, a point set and one member, in three ids.
#pragma once

#include <functional>
#include <span>

#include "norvlumo/entities/clouds/cloud_box.h"
#include "norvlumo/entities/feature_entity.h"

namespace norvlumo {

class CloudFeature : public FeatureEntity, public CloudMember {
protected:
  using FeatureEntity::FeatureEntity;

  // The function writes so many records, of which the first is the body and has the id that it gets.
  using Write = std::function<void(GeometryRecords& records, std::uint32_t body)>;
  int CreateCloud(const char* name, std::uint32_t recordCount, const Write& write);

private:
  int CreateFeatureRecord(const char* name) override;
  std::uint32_t CreateGeometryObjects(GeometryRecords& records) override;
  std::vector<AttributeCell> TakeCells() override { return {{geometryId_}}; }

  // While it is created.
  std::uint32_t recordCount_ = 0;
  const Write* write_ = nullptr;
};

}  // namespace norvlumo

class CCloudGeomBody : public norvlumo::CloudFeature {
public:
  explicit CCloudGeomBody(CCatV5Part& part, std::optional<int> body = {});
  int Create(int pointSet, std::span<const int> members, const KvWBoundingBox& ofHost, const char* name);
};

class CCloudOfPoints : public norvlumo::CloudFeature {
public:
  explicit CCloudOfPoints(CCatV5Part& part, std::optional<int> body = {});
  int Create(const KvWCloudBody* cloud, const char* name);

private:
  // Its activated points.
  bool BuildVisualData(CgrVisualRecord& record) const override;

  const KvWCloudBody* cloud_ = nullptr;  // while it is created
};

class CCloudMesh : public norvlumo::CloudFeature {
public:
  explicit CCloudMesh(CCatV5Part& part, std::optional<int> body = {});
  static bool HasData(const KvWCloudPolygon* mesh);
  int Create(const KvWCloudPolygon* mesh, const char* name);
};
