#include "norvlumo/api/entities/curves.h"

#include "norvlumo/entities/curves/bspline.h"
#include "norvlumo/entities/curves/composite_curve.h"
#include "norvlumo/entities/curves/conic.h"
#include "norvlumo/entities/curves/curve_visual.h"
#include "norvlumo/journal/log_file.h"
#include "norvlumo/module/handles/argument_traces.h"

using norvlumo::HandleAccess;
using norvlumo::Trace;
using norvlumo::TraceReals;
using norvlumo::TraceVector;
using namespace norvlumo::releases;

namespace {

// A complete chain stays in its document: the next one begins in the work document.
bool CollectsSegments(const CCompositeCurve3D* curve) {
  if (curve == nullptr || curve->Document() == nullptr) return false;
  return !curve->IsComplete() || curve->Document() == FindSessionDocument(g_nCurrentDocSerial);
}

// In session mode the first segment makes the entity, which collects them.
template <typename Add>
int AddSegment(CKvWEntity& handle, const Add& add) noexcept {
  std::shared_ptr<CCatV5Entity>& entity = HandleAccess::Entity(handle);
  if (norvlumo::IsOfSession(entity) &&
      !CollectsSegments(dynamic_cast<const CCompositeCurve3D*>(entity.get()))) {
    const int result = norvlumo::OnDocumentOf(nullptr, [&](CCatiaV5File& document) {
      auto* part = dynamic_cast<CCatV5Part*>(&document);
      entity = part == nullptr ? nullptr : std::make_shared<CCompositeCurve3D>(*part);
      return 0;
    });
    if (result < 0) return result;
  }
  const auto curve = std::dynamic_pointer_cast<CCompositeCurve3D>(entity);
  return norvlumo::OnEntity(curve, [&](CCatV5Entity&) {
    curve->BeginSegment();
    return add(*curve);
  });
}

// In session mode the data go to the work document, whatever the handle has made.
template <typename Set, typename Journal>
int SetCurveVisualData(CKvWEntity& handle, const Set& set, const Journal& journal) noexcept {
  std::shared_ptr<CCatV5Entity> entity = HandleAccess::Entity(handle);
  if (norvlumo::IsOfSession(entity)) entity = nullptr;
  return norvlumo::OnDocumentOf(entity, [&](CCatiaV5File& document) {
    const int refusal = norvlumo::CheckForVisualData(document);
    const int result = refusal != 0 ? refusal : set(*std::make_shared<CCurve>(document));
    if (document.IsJournalOn()) journal(result, document);
    return result;
  });
}

}  // namespace

int CKvWCurve::SetVisualData(KvWEdgeTess* tessellation) {
  return SetCurveVisualData(
      *this, [&](CCurve& curve) { return curve.SetVisualData(tessellation); },
      [&](int result, CCatiaV5File& document) { CLogFile::CGRVisualData(tessellation, result, document); });
}

int CKvWCurve::SetVisualData(int count, KvWEdgeTess** tessellations) {
  return SetCurveVisualData(
      *this, [&](CCurve& curve) { return curve.SetVisualDataList(count, tessellations); },
      [&](int result, CCatiaV5File& document) {
        CLogFile::CGRVisualData(count, tessellations, result, document);
      });
}

int CKvWCircle3D::CreateEntity(const KvWVector& center, const KvWPlane& plane, double radius,
                               double startAngle, double endAngle, const char* name) {
  return norvlumo::CreateEntity<CCircle3D>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWCircle3D::CreateEntity\n");
        TraceVector("Center", center);
        TraceVector("OriginOfPlane", plane.origin);
        TraceVector("UVecerOfPlane", plane.uVector);  // spelled as they always were
        TraceVector("VVecerOfPlane", plane.vVector);
        TraceReals({{"Radius", radius}, {"StartAngle", startAngle}, {"EndAngle", endAngle}});
      },
      [&](CCircle3D& circle, const char* stored) {
        return circle.Create({center, plane.uVector, plane.vVector, radius, {}, {startAngle, endAngle}},
                             stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::Circle3D(center, plane, radius, startAngle, endAngle, journalled, result, document);
      });
}

// What the handle itself refuses leaves no trace.
int CKvWCircle3D::SetAxisLine(KvWAxisLine* axisLine) {
  constexpr Release kFirstAxisLineRelease = kR12;
  const auto circle = std::dynamic_pointer_cast<CCircle3D>(HandleAccess::Entity(*this));
  if (circle == nullptr || circle->Document() == nullptr) return norvlumo::kNoEntity;
  if (circle->Document()->release < kFirstAxisLineRelease) return codes::kNotInRelease;
  if (axisLine == nullptr) return -1;
  return norvlumo::OnEntity(
      circle,
      [&](CCatV5Entity&) {
        return std::min(circle->SetAxisLine(*axisLine, norvlumo::BlankedName(axisLine->name)), 0);
      },
      [](const char* handle) { Trace("%s::SetAxisLine\n", handle); });
}

int CKvWEllipse3D::CreateEntity(const KvWVector& center, const KvWVector& majorAxis,
                                const KvWVector& minorAxis, double majorRadius, double minorRadius,
                                double startAngle, double endAngle, const char* name) {
  return norvlumo::CreateEntity<CEllipse3D>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWEllipse3D::CreateEntity\n");
        TraceVector("Center", center);
        TraceVector("UVectorOfPlane", majorAxis);
        TraceVector("VVectorOfPlane", minorAxis);
        TraceReals({{"Major Radius", majorRadius},
                    {"Minor Radius", minorRadius},
                    {"StartAngle", startAngle},
                    {"EndAngle", endAngle}});
      },
      [&](CEllipse3D& ellipse, const char* stored) {
        return ellipse.Create(
            {center, majorAxis, minorAxis, majorRadius, minorRadius, {startAngle, endAngle}}, stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::Ellipse3D(center, majorAxis, minorAxis, majorRadius, minorRadius, startAngle, endAngle,
                            journalled, result, document);
      });
}

int CKvWBSpline3D::CreateEntity(int degree, int knotCount, const double* knots, const int* multiplicities,
                                int pointCount, const KvWVector* points, const double* weights,
                                const char* name) {
  const norvlumo::HostSpline spline{{degree, knotCount, knots, multiplicities}, pointCount, points, weights};
  return norvlumo::CreateEntity<CBSpline>(
      *this, name, {.journalsStoredName = true},
      [&] {
        Trace("CKvWBSpline3D::CreateEntity\n");
        TraceKnots(spline.knots);
        norvlumo::TraceControlPoints(pointCount, points, weights);
      },
      [&](CBSpline& curve, const char* stored) {
        return curve.Create({norvlumo::JoinedKnots(spline.knots), pointCount, points, weights}, stored);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::BSpline(degree, knotCount, knots, multiplicities, pointCount, points, weights, journalled,
                          result, document);
      });
}

int CKvWCompositeCurve::AddLineData(const KvWVector& start, const KvWVector& end) {
  return AddSegment(*this, [&](CCompositeCurve3D& curve) { return curve.AddLineData(start, end); });
}

int CKvWCompositeCurve::AddCircleData(const KvWVector& center, const KvWPlane& plane, double radius,
                                      double startAngle, double endAngle) {
  return AddSegment(*this, [&](CCompositeCurve3D& curve) {
    return curve.AddConicData({center, plane.uVector, plane.vVector, radius, {}, {startAngle, endAngle}});
  });
}

int CKvWCompositeCurve::AddEllipseData(const KvWVector& center, const KvWVector& majorAxis,
                                       const KvWVector& minorAxis, double majorRadius, double minorRadius,
                                       double startAngle, double endAngle) {
  return AddSegment(*this, [&](CCompositeCurve3D& curve) {
    return curve.AddConicData(
        {center, majorAxis, minorAxis, majorRadius, minorRadius, {startAngle, endAngle}});
  });
}

int CKvWCompositeCurve::AddBSplineData(int degree, int knotCount, const double* knots,
                                       const int* multiplicities, int pointCount, const KvWVector* points,
                                       const double* weights) {
  return AddSegment(*this, [&](CCompositeCurve3D& curve) {
    const norvlumo::JoinedKnots joined({degree, knotCount, knots, multiplicities});
    return curve.AddBSplineData({joined, pointCount, points, weights});
  });
}

int CKvWCompositeCurve::CreateEntity(const char* name, bool closed) {
  const auto collected = std::dynamic_pointer_cast<CCompositeCurve3D>(HandleAccess::Entity(*this));
  if (collected == nullptr) return norvlumo::kNoEntity;
  return norvlumo::CreateEntity<CCompositeCurve3D>(
      *this, name, {.isTraced = false}, [] {},
      [&](CCompositeCurve3D& curve, const char* stored) {
        if (&curve != collected.get()) curve.CopySegments(*collected);
        return curve.Create(stored, closed);
      },
      [&](const char* journalled, int result, CCatiaV5File& document) {
        CLogFile::CompositeCurve3D(journalled, closed, result, document);
      });
}
