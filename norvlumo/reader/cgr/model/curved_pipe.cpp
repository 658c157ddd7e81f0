/*
 * Turns the rings of a pipe section into a mesh, with a strip between neighbouring rings and a fan
 * over each end, and hands out a pipe's parameters and sections by checked index.
 */
#include "norvlumo/reader/cgr/model/curved_pipe.h"

bool CKv3DCurvedPipeGeomPrim::Tessellate(Mesh& mesh) const {
  mesh = {};
  const auto& [path, points, ringSize, firstVector, secondVector, inverseRadius] = definition_;
  // Both lists count floats, so 2 path points with rings of 4 need 6 * 4 = 24. Past this check
  // ringSize is not 0, which the divisions by ring rely on, and lastRing cannot wrap.
  if (points.empty() || points.size() != path.size() * ringSize) return false;
  mesh.vertices = points;
  mesh.firstVector = firstVector;
  mesh.secondVector = secondVector;

  const std::uint32_t ring = 3 * ringSize;  // in floats, like all below
  const std::uint32_t lastRing = static_cast<std::uint32_t>(points.size()) - ring;
  for (std::size_t i = 0; i < points.size(); ++i) {
    // The spoke from the ring's centre, scaled by the inverse radius. With rings of 12 floats,
    // point float 13 takes path float 1 * 3 + 1 = 4.
    mesh.normals.push_back((points[i] - path[i / ring * 3 + i % 3]) * inverseRadius);
  }
  for (std::uint32_t start = 0; start < lastRing; start += ring) {
    mesh.stripSizes.push_back(2 * ringSize + 2);
    // Runs one point too far on purpose: at point == ring the modulo returns to the first pair,
    // which closes the strip and accounts for the 2 extra indices.
    for (std::uint32_t point = 0; point <= ring; point += 3) {
      mesh.stripIndices.push_back(start + point % ring);
      mesh.stripIndices.push_back(start + ring + point % ring);
    }
  }
  for (const std::uint32_t start : {0u, lastRing}) {
    mesh.fanSizes.push_back(ringSize);
    for (std::uint32_t point = 0; point < ring; point += 3) mesh.fanIndices.push_back(start + point);
  }
  return true;
}

bool CKv3DCurvedPipeRep::GetParameter(std::uint32_t index, float& parameter) const {
  if (index < parameters_.size()) parameter = parameters_[index];
  return index < parameters_.size();
}

bool CKv3DCurvedPipeRep::GetGeomPrim(const CKv3DCurvedPipeGeomPrim*& section, std::uint32_t index) const {
  if (index < sections_.size()) section = &sections_[index];
  return index < sections_.size();
}
