#include "norvlumo/api/entities/pcurves.h"

#include <algorithm>

#include "norvlumo/entities/topology/pcurves.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/argument_traces.h"

using norvlumo::CreateUnnamed;
using norvlumo::Trace;
using norvlumo::TracePair;
using norvlumo::TraceReals;

int CKvWEdgeLine::CreateEntity(int surface, const KvWLimit& origin, const KvWLimit& direction,
                               const KvWLimit& limits, double scale) {
  return CreateUnnamed<CEdgeLine>(
      *this,
      [&] {
        Trace("CKvWEdgeLine::CreateEntity\nSurfID: %d\n", surface);
        TracePair("Origin", origin);
        TracePair("Direction", direction);
        TracePair("Limits", limits);
        TraceReals({{"Scale", scale}});
      },
      [&](CEdgeLine& line) {
        return line.Create(surface, {origin, direction, limits, scale});
      },
      [&](int result, CCatiaV5File& document) {
        CLogFile::EdgeLine(surface, origin, direction, limits, scale, result, document);
      });
}

int CKvWEdgeArc::CreateEntity(int surface, KvWLimit center, KvWLimit patches, double radius, KvWLimit angles,
                              double scale) {
  return CreateUnnamed<CEdgeArc>(
      *this,
      [&] {
        Trace("CKvWEdgeArc::CreateEntity\nSurfID: %d\n", surface);
        TracePair("Center", center);
        Trace("UVPatches: %d %d\n", CEdgeArc::PatchNumber(patches.first),
              CEdgeArc::PatchNumber(patches.second));
        TraceReals({{"Radius", radius},
                    {"StartAngle", angles.first},
                    {"EndAngle", angles.second},
                    {"Scale", scale}});
      },
      [&](CEdgeArc& arc) { return arc.Create(surface, center, patches, radius, angles, scale); },
      [&](int result, CCatiaV5File& document) {
        CLogFile::EdgeArc(surface, center, patches, radius, angles, scale, result, document);
      });
}

int CKvWEdgeSpline::CreateEntity(int surface, int degree, int knotCount, const double* knots,
                                 const int* multiplicities, int pointCount, const double* uValues,
                                 const double* vValues, const double* uTangents, const double* vTangents) {
  const norvlumo::HostKnots given{degree, knotCount, knots, multiplicities};
  const std::array columns{uValues, vValues, uTangents, vTangents};
  return CreateUnnamed<CEdgeSpline>(
      *this,
      [&] {
        Trace("CKvWEdgeSpline::CreateEntity\nSurfID: %d\n", surface);
        TraceKnots(given);
        Trace("NumberOfPoints: %d\n", pointCount);
        if (std::ranges::count(columns, nullptr) > 0) return;
        for (int i = 0; i < pointCount; ++i) {
          Trace("\t%14.8f %14.8f %14.8f %14.8f\n", uValues[i], vValues[i], uTangents[i], vTangents[i]);
        }
      },
      [&](CEdgeSpline& spline) {
        return spline.Create(surface, norvlumo::JoinedKnots(given), pointCount, columns);
      },
      [&](int result, CCatiaV5File& document) {
        CLogFile::EdgeSpline(surface, degree, knotCount, knots, multiplicities, pointCount, uValues, vValues,
                             uTangents, vTangents, result, document);
      });
}

int CKvWEdgeNURBS::CreateEntity(int surface, int degree, int knotCount, const double* knots,
                                const int* multiplicities, int pointCount, const KvWLimit* points,
                                const KvWLimit& limits, const double* weights) {
  const norvlumo::HostKnots given{degree, knotCount, knots, multiplicities};
  return CreateUnnamed<CEdgeNURBS>(
      *this,
      [&] {
        Trace("CKvWEdgeNURBS::CreateEntity\nSurfID: %d\n", surface);
        TraceKnots(given);
        norvlumo::TraceControlPoints(pointCount, points, weights);
        Trace("Limits: %14.8f\t%14.8f\n", limits.first, limits.second);
      },
      [&](CEdgeNURBS& curve) {
        return curve.Create(surface, norvlumo::JoinedKnots(given), pointCount, points, weights, limits);
      },
      [&](int result, CCatiaV5File& document) {
        CLogFile::EdgeNURBS(surface, degree, knotCount, knots, multiplicities, pointCount, points, weights,
                            limits, result, document);
      });
}
