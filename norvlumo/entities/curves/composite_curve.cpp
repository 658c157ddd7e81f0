/*
 * Collects checked segments and turns them into one wire. The Add methods store a segment and
 * then, with the journal on, record it as the caller gave it; Create tests the number of segments
 * and has CreateGeometryObjects build the wire from them. Whether a segment meets the one before
 * it is not tested here.
 */
#include "norvlumo/entities/curves/composite_curve.h"

#include "norvlumo/journal/segment_entries.h"

namespace {

constexpr norvlumo::FeatureEntityKind kComposite{.type = norvlumo::EntityType::kCompositeCurve,
                                                 .handleClass = "CKvWCompositeCurve",
                                                 .feature = norvlumo::kMonoDim,
                                                 .nameStem = "Curve.",
                                                 .count = &norvlumo::PartCounters::curves,
                                                 .attributes = norvlumo::kDatumAttributes,
                                                 .values = norvlumo::kDatumValues};

}  // namespace

CCompositeCurve3D::CCompositeCurve3D(CCatV5Part& part, std::optional<int> body)
    : WireEntity(part, body, kComposite) {}

int CCompositeCurve3D::AddLineData(const KvWVector& start, const KvWVector& end) {
  const auto line = norvlumo::LineCurve::Between(start, end);
  if (!line) return -1;
  segments_.emplace_back(*line);
  if (Part().IsJournalOn()) norvlumo::JournalLineSegment(Part(), start, end);
  return 0;
}

int CCompositeCurve3D::AddConicData(const norvlumo::ConicCurve& conic) {
  const norvlumo::ConicCurve whole = conic.WithWholeTurn();
  if (const int refusal = whole.Check()) return refusal;
  // Stored with rising angles and an exact full turn, while the journal below gets the conic as it
  // was given.
  segments_.emplace_back(whole.Rising());
  if (!Part().IsJournalOn()) return 0;
  const auto& [center, u, v, radius, minorRadius, angles] = conic;
  if (minorRadius) {
    norvlumo::JournalEllipseSegment(Part(), center, u, v, radius, *minorRadius, conic.Parameters());
  } else {
    norvlumo::JournalCircleSegment(Part(), center, u, v, radius, conic.Parameters());
  }
  return 0;
}

int CCompositeCurve3D::AddBSplineData(const norvlumo::HostSpline& spline) {
  if (const int refusal = spline.Check()) return refusal;
  segments_.emplace_back(norvlumo::SplineCurve(spline));
  if (!Part().IsJournalOn()) return 0;
  const auto& [knots, pointCount, points, weights] = spline;
  norvlumo::JournalBSplineSegment(Part(), knots.degree, knots.count, knots.values, knots.multiplicities,
                                  pointCount, points, weights);
  return 0;
}

int CCompositeCurve3D::Create(const char* name, bool isClosed) {
  if (segments_.size() < 2) return codes::kTooFewSegments;
  // An open chain counts two cells more than a closed one: 5 segments make 7 cells open and 5
  // closed. A refusal here or above leaves isComplete_ as it was, so an unfinished chain keeps its
  // segments.
  const std::size_t cells = segments_.size() + (isClosed ? 0 : 2);
  if (Part().release < norvlumo::kFirstWithManyCells && cells > norvlumo::kMostEarlyCells) {
    return codes::kTooManyCells;
  }
  isClosed_ = isClosed;
  // Set whether or not CreateInPart succeeds, so the next BeginSegment starts an empty chain
  // either way.
  isComplete_ = true;
  return CreateInPart(name);
}

std::uint32_t CCompositeCurve3D::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  const norvlumo::Wire wire = CompositeWire(Part().counters, segments_, isClosed_);
  for (const norvlumo::Wire::Edge& edge : wire.edges) edgeIds_.push_back(edge.id);
  return AddWire(records, wire);
}
