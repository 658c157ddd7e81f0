// The type codes of the records in an entity table. Points, curves and surfaces tell hosts the same codes.
#pragma once

#include <algorithm>
#include <cstdint>

#include "norvlumo/reader/core/base/missing_values.h"

namespace norvlumo::record_type {

enum : std::int32_t {
  kPoint = 10,
  kPointOnCurve = 11,
  kPointOnSurface = 12,
  kPointsOfVertex = 13,  // without data; its children are the points
  kVertexPoint = 14,

  kLine = 100,
  kArc = 101,
  kEllipse = 102,
  kSpiral = 105,
  kHelix = 106,
  kProcCurve = 110,
  kPolynomialCurve = 120,
  kBSplineCurve = 130,

  kEdgeLine = 150,
  kEdgeArc = 151,
  kEdgeEllipse = 152,
  kEdgeParabola = 153,
  kEdgeHyperbola = 154,
  kEdgeEquCurve = 155,
  kEdgePolynomialCurve = 160,
  kEdgeBSplineCurve = 170,

  kFirstCurveLink = 191,
  kSecondCurveLink = 192,
  kLastCurveLink = 193,

  kPlane = 200,
  kCylinder = 201,
  kCone = 202,
  kSphere = 203,
  kTorus = 204,
  kExtrude = 210,
  kRevolve = 211,
  kSweep = 212,
  kOffsetSurface = 214,
  kProcOffsetSurface = 215,
  kFilletCR = 216,
  kBSplineSurface = 231,
  kOtherSpecSurface = 239,
  kFillet = 241,
  kDraftSurface = 242,
  kRuleSurface = 243,
  kChamferSurface = 244,
  kNonLinTrfSurface = 245,
  kLinTrfSurface = 246,
  kOtherSweep = 247,
  kSpecSurface = 251,

  kTwoValueLaw = 300,
  kLinearLaw = 301,
  kFunctionLaw = 304,

  kCloudBody = 400,
  kCloudOfPoints = 401,
  kCloudScan = 402,
  kCloudGrid = 403,
  kCloudMesh = 404,
  kCloudSetOfScans = 405,
  kCloudSetOfGrids = 406,
  kFloatPointSet = 420,
  kDoublePointSet = 421,

  kBody = 500,
  kCompositeCurve = 502,
  kVertex = 510,
  kEdge = 511,  // without data
  kFace = 512,
  kVolume = 513,  // without data
  kSkin = 520,
  kLoop = 521,
  kVertexSet = 524,
  kSolid = 525,

  kAttribute = 703,
};

constexpr bool IsCurveLink(std::int32_t type) { return type >= kFirstCurveLink && type <= kLastCurveLink; }

// A curve in the parameters of a surface.
constexpr bool IsEdgeCurve(std::int32_t type) {
  return (type >= kEdgeLine && type <= kEdgeEquCurve) || type == kEdgePolynomialCurve ||
         type == kEdgeBSplineCurve;
}

constexpr bool IsCurve(std::int32_t type) {
  constexpr std::int32_t kInSpace[] = {kLine,  kArc,       kEllipse,         kSpiral,
                                       kHelix, kProcCurve, kPolynomialCurve, kBSplineCurve};
  return IsEdgeCurve(type) || std::ranges::binary_search(kInSpace, type);
}

// The type of the surface that a record stands for; kNotFound for a record of something else.
constexpr std::int32_t SurfaceTypeOf(std::int32_t type) {
  constexpr std::int32_t kSurfaces[] = {
      kPlane,          kCylinder,         kCone,          kSphere,        kTorus,
      kExtrude,        kRevolve,          kSweep,         kOffsetSurface, kProcOffsetSurface,
      kFilletCR,       kBSplineSurface,   kFillet,        kDraftSurface,  kRuleSurface,
      kChamferSurface, kNonLinTrfSurface, kLinTrfSurface, kSpecSurface};
  if (type == kOtherSweep) return kSweep;
  if (type == kOtherSpecSurface) return kSpecSurface;
  return std::ranges::binary_search(kSurfaces, type) ? type : kNotFound;
}

}  // namespace norvlumo::record_type
