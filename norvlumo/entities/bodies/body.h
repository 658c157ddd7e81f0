// Sheets, solids and volumes. Creating one writes all geometry that waits, and ends the shell build; the body
// takes the faces and edges of its own shells, with their attributes.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "norvlumo/entities/bodies/body_cells.h"
#include "norvlumo/entities/feature_entity.h"

namespace norvlumo {

class BodyEntity : public FeatureEntity {
public:
  using FeatureEntity::FeatureEntity;

  bool IsSolid() const { return kind_->isSolid; }
  // For pictures of it.
  std::span<const std::uint32_t> Shells() const { return shells_; }
  const std::optional<std::array<float, 6>>& Box() const { return box_; }

  int SetEdgeLineType(int lineType) override { return SetCurveLineType(lineType); }
  int SetEdgeLineThickness(int thickness) override { return SetCurveLineThickness(thickness); }
  int SetLayer(int layer, const char* name) override;
  int SetPublication(const char* name) override;
  int SetParameter(const KvWParameter& parameter) override;

protected:
  // Of shells, or of lumps and their shells. A box of zeros counts as none; then it is computed.
  int CreateOf(std::span<const int> contents, std::span<const std::uint32_t> shells,
               const KvWBoundingBox& box, const char* name);

private:
  bool IsVolume() const;
  bool ChooseBody() override;
  void ChooseBodyOfSolid();
  int CreateFeatureRecord(const char* name) override;
  void CreateOwner(int feature);
  std::uint32_t CreateGeometryObjects(GeometryRecords& records) override;
  std::vector<AttributeCell> TakeCells() override;
  // A solid in a part body or hybrid body. In a set it stands for itself, as a sheet does.
  bool IsResultOfBody() const;
  int Bearer() const override;
  void HideFeature(SpecEntry& entry) override;

  std::vector<std::uint32_t> shells_;
  std::optional<std::array<float, 6>> box_;
  // While it is created.
  std::vector<std::uint32_t> contents_;
  BodyCells cells_;
  bool needsOwner_ = false;  // a new part body or set, whose feature follows its own

  const bool hasOwnBody_ = body_.has_value();  // not the part's current one
  bool publicationSet_ = false;
};

}  // namespace norvlumo

class CSheetBody : public norvlumo::BodyEntity {
public:
  explicit CSheetBody(CCatV5Part& part, std::optional<int> body = {});
  // Gives the geometry id, or the code of what is wrong with the shells.
  int Create(std::span<const int> shells, const KvWBoundingBox& box, const char* name);
};

class CSolidBody : public norvlumo::BodyEntity {
public:
  explicit CSolidBody(CCatV5Part& part, std::optional<int> body = {});
  // A volume stands in a geometrical set. It takes no attributes of its faces and edges: they wait for the
  // solid or sheet that follows.
  int Create(std::span<const int> lumps, const KvWBoundingBox& box, const char* name, bool isVolume);
};
