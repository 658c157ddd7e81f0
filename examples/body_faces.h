// A solid or sheet as the reader hands it out, laid out for whoever goes through its faces and their borders.
#pragma once

#include <norvlumo/reader.h>

#include <memory>
#include <vector>

// The parameters between which a curve is smooth, from one end to the other.
std::vector<double> Breaks(const CKvCurve& curve, double from, double to);

// An edge as the border of a face.
struct EdgeUse {
  const CKvCurveSegment* segment;
  bool isForward;        // the border runs from the edge's start to its end
  const CKvEdge* curve;  // in the parameters of the surface
  double start, end;     // of the edge, on the curve
  UvCoordinates turn;    // from the curve to the face, on a closed surface: some whole turns

  Coordinates PointAt(double fraction) const;  // of the way from start to end
};

// Seen from outside, its edges run with the face to their left.
struct Loop {
  const CKvLoop* entity;
  std::vector<EdgeUse> edges;
};

struct Face {
  const CKvFace* entity;
  const CKvSurface* surface;
  bool facesOutwards;  // the normal of the surface
  std::vector<Loop> loops;
};

using Shell = std::vector<Face>;

class BodyFaces {
public:
  // The group must outlive it. Throws a std::runtime_error for a part that cannot be evaluated.
  explicit BodyFaces(const CKvGroup& body);

  // Each has its outer shell first, then its cavities. The skins of a sheet count as one volume.
  const std::vector<std::vector<Shell>>& Volumes() const { return volumes_; }
  // Null for a body of another kind.
  const CKvPlane* GetUnboundedPlane() const;

private:
  template <typename Entity>
  const Entity& Keep(std::unique_ptr<Entity> entity);
  Shell Read(const CKvSkin& skin);
  Loop Read(const CKvLoop& loop, bool facesOutwards);

  std::vector<std::unique_ptr<CKvEntity>> owners_;
  std::vector<std::vector<Shell>> volumes_;
};
