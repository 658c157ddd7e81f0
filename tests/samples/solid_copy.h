// A solid as the reader hands it out, which can be given to the writer and held against another.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader.h"

namespace norvlumo::testing {

class ReadSolid {
public:
  static constexpr double kTolerance = 0.001;

  // The group must outlive it.
  explicit ReadSolid(const CKvGroup& group);

  // What it has that the writer lacks, or cannot be told; empty if there is nothing.
  std::string Obstacle() const;
  // Into the work document, by the new method, with a picture if there is one. Throws a Refusal.
  void Write(KvWBodyTess* picture = nullptr) const;
  // Its faces in the order in which they are written.
  const std::vector<std::int32_t>& FaceTags() const { return faceTags_; }
  // The first way in which a copy differs in its faces, loops, edges or vertices; empty if there is none.
  std::string DifferenceOf(const ReadSolid& copy) const;

  std::size_t FaceCount() const { return faceTags_.size(); }

private:
  // An edge in a loop. Its ends are in the order of the loop, which runs counter-clockwise seen from outside.
  struct Use {
    std::int32_t edge;
    bool isForward;
    int curveSense;  // along the boundary
    std::array<std::int32_t, 2> vertices;
    std::array<Coordinates, 2> points;
    std::array<double, 2> parameters;
    std::unique_ptr<CKvCurve> curve;
  };
  using Loop = std::vector<Use>;
  struct Face {
    std::unique_ptr<CKvSurface> surface;
    bool facesOutwards;  // the normal of its surface
    std::vector<Loop> loops;
  };
  using Shell = std::vector<Face>;
  using Volume = std::vector<Shell>;
  class Pairing;

  template <typename Entity>
  const Entity& Keep(std::unique_ptr<Entity>& entity) {
    owners_.push_back(std::move(entity));
    return static_cast<const Entity&>(*owners_.back());
  }
  Shell ReadShell(const CKvSkin& skin);
  Loop ReadLoop(const CKvLoop& loop, bool facesOutwards);
  static std::string ObstacleOf(const Face& face);
  static bool HasFansThatTouch(const Shell& shell);
  static int WriteShell(const Shell& shell, bool isCavity);

  std::vector<std::unique_ptr<CKvEntity>> owners_;  // of the curves and surfaces
  std::vector<Volume> volumes_;
  std::vector<std::int32_t> faceTags_;
};

}  // namespace norvlumo::testing
