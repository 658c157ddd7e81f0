// A pipe: rings of points around a path, in sections.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "norvlumo/reader/cgr/model/reps.h"

class NORVLUMO_API CKv3DCurvedPipeGeomPrim : public CKvObject {
public:
  struct Definition {
    std::vector<float> pathPoints;  // the centre of each ring, three floats
    std::vector<float> ringPoints;  // ring after ring
    std::uint32_t ringSize = 0;     // points of a ring
    CgrVector firstVector{};
    CgrVector secondVector{};
    float inverseRadius = 0;

    float Radius() const { return 1 / inverseRadius; }
  };
  // A strip between each two rings, and a fan over each end. The indices count floats: three times the number
  // of the vertex.
  struct Mesh {
    std::vector<float> vertices;
    std::vector<float> normals;
    CgrVector firstVector{};
    CgrVector secondVector{};
    std::vector<std::uint32_t> stripSizes;
    std::vector<std::uint32_t> stripIndices;
    std::vector<std::uint32_t> fanSizes;
    std::vector<std::uint32_t> fanIndices;
  };

  explicit CKv3DCurvedPipeGeomPrim(Definition definition, std::optional<CKv3DBoundingGeomPrim> bounds = {})
      : definition_(std::move(definition)), bounds_(std::move(bounds)) {}

  const Definition& GetDefinition() const { return definition_; }
  // The last primitive of a pipe is a path without rings and bounds.
  bool HasSections() const { return definition_.ringSize != 0; }
  const CKv3DBoundingGeomPrim* GetBoundingGeomPrim() const { return bounds_ ? &*bounds_ : nullptr; }
  // False and an empty mesh without rings or path.
  bool Tessellate(Mesh& mesh) const;

private:
  Definition definition_;
  std::optional<CKv3DBoundingGeomPrim> bounds_;
};

class NORVLUMO_API CKv3DCurvedPipeRep final : public CKvRep {
public:
  Type GetType() const override { return kCurvedPipe; }
  // As stored: 1023 is not turned into -1.
  std::int32_t GetLayer(std::int32_t& layer) const override {
    layer = layer_;
    return 1;
  }
  // Red, green, blue and transparency.
  const std::array<std::uint8_t, 4>& GetColor() const { return color_; }
  const CKvBoundingSphere* GetBoundingSphere() const { return &sphere_; }
  std::uint32_t GetId() const { return id_; }

  // There are as many primitives as parameters. False leaves the output.
  std::uint32_t GetParameterCount() const { return static_cast<std::uint32_t>(parameters_.size()); }
  bool GetParameter(std::uint32_t index, float& parameter) const;
  bool GetGeomPrim(const CKv3DCurvedPipeGeomPrim*& section, std::uint32_t index) const;

private:
  friend class norvlumo::SceneParser;

  std::array<std::uint8_t, 4> color_{};
  CKvBoundingSphere sphere_;
  std::uint32_t id_ = 0;
  std::int16_t layer_ = -1;
  std::vector<float> parameters_;
  std::vector<CKv3DCurvedPipeGeomPrim> sections_;
};
