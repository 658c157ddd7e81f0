/*
 * Creates circles, ellipses and their arcs, and the axis line of a circle. ConicEntity::Create
 * makes an almost full turn exact, checks the curve and keeps it with the caller's sense of
 * rotation. Geometry records are written from its rising form, while anchors, tessellation and
 * axis directions use the kept one. CCircle3D::SetAxisLine needs a circle that has its entry,
 * since the axis line refers to the circle's feature, centre and radius.
 */
#include "norvlumo/entities/curves/conic.h"

#include <cmath>

#include "norvlumo/entities/curves/axis_line.h"
#include "norvlumo/journal/entry_text.h"

namespace norvlumo {
namespace {

constexpr FeatureEntityKind kCircle{.type = EntityType::kCircle,
                                    .handleClass = "CKvWCircle3D",
                                    .feature = {.name = "GSMCircle",
                                                .className = "GSMCircle",
                                                .classFlags = kNumbered,
                                                .objectClass = 0x01,
                                                .type = {catalogs::kHybridShape, "GSMCircle"}},
                                    .nameStem = "Circle.",
                                    .count = &PartCounters::circles};

constexpr FeatureEntityKind kEllipse{.type = EntityType::kEllipse,
                                     .handleClass = "CKvWEllipse3D",
                                     .feature = kMonoDim,
                                     .nameStem = "Ellipse.",
                                     .count = &PartCounters::ellipses,
                                     .attributes = kDatumAttributes,
                                     .values = kDatumValues};

// Types of representations in tessellations.
constexpr int kArcRepresentation = 22, kCircleRepresentation = 3, kEllipseRepresentation = 48;

// A point every two degrees; an arc of many turns gets no more than one of two.
CgrPolyline ArcPolyline(const ConicCurve& curve, double from, double to, std::uint32_t element) {
  constexpr double kStep = 2, kMostSteps = 360;
  const double span = std::abs(to - from);
  // The step takes the sign of the sweep, since the kept angles of a circle may fall.
  const double step = std::copysign(std::max(kStep, span / kMostSteps), to - from);
  // The last gap takes up the rest: 5 degrees give 2 steps, with points at 0, 2 and 5. An arc
  // under 4 degrees gets just its ends, and three turns (1080 degrees) get 360 steps of 3.
  const int steps = static_cast<int>(std::clamp(span / kStep, 1.0, kMostSteps));
  CgrPolyline polyline{.elementId = element};
  if (!curve.minorRadius) {
    const auto [x, y, z] = ToFloats(curve.center);
    polyline.shape = {ExactShape::kCircle, {x, y, z, static_cast<float>(curve.radius)}};
  }
  for (int i = 0; i < steps; ++i) polyline.points.push_back(ToFloats(curve.PointAt(from + i * step)));
  polyline.points.push_back(ToFloats(curve.PointAt(to)));
  return polyline;
}

// Gives nothing for a type outside 0 to 2, or for a reference that is zero or not at right angles
// to the normal. With normal (0, 0, 1) and reference (5, 0, 0), type 1 gives (1, 0, 0) and type 2
// gives (0, 1, 0). Type 0 does not look at the reference.
std::optional<KvWVector> AxisDirectionOf(const KvWVector& normal, const KvWAxisLine& axis) {
  if (axis.axisType == kAxisNormalToCircle) return normal;
  const KvWVector& reference = axis.referenceDirection;
  if (IsZero(reference) || !AreOrthogonal(normal, reference)) return std::nullopt;
  if (axis.axisType == kAxisAlongReference) return DirectionOf(reference);
  if (axis.axisType == kAxisNormalToReference) return Cross(normal, DirectionOf(reference));
  return std::nullopt;
}

EntryText AxisLineEntry(const KvWAxisLine& axis) {
  constexpr const char* kTypes[] = {"NORMAL_TO_CIRCLE", "ALIGNED_WITH_REFERENCE_DIRECTION",
                                    "NORMAL_TO_REFERENCE_DIRECTION"};
  EntryText text;
  text.Element("COMPONENTS", axis.referenceDirection)
      .Element("COLOR", axis.color)
      .Element("LAYER", axis.layer);
  if (axis.visibility == KvW_HIDE) text.Element("VISIBILITY", "HIDDEN");
  text.Element("TYPE", kTypes[axis.axisType]);
  return text;
}

}  // namespace

int ConicEntity::Create(const ConicCurve& curve, const char* name) {
  // This comes before the check, as CheckEllipse lets no end lie beyond start + 360: 0 to
  // 360.00000000001 becomes 0 to 360 and passes.
  const ConicCurve whole = curve.WithWholeTurn();
  if (const int refusal = whole.Check()) return refusal;
  curve_ = whole;
  return CreateInPart(name);
}

AnnotationAnchors ConicEntity::Anchors() const {
  const AnnotationAnchors::Anchor axis{curve_.center, Cross(curve_.u, curve_.v)};
  // An ellipse offers only its centre and normal. For a circle, kAxesOfCurve tells how far from
  // start to end the point on the curve lies.
  if (curve_.minorRadius) return {.point = {{curve_.center, {}}}, .line = axis};
  const auto [start, end] = curve_.angles;
  return AnchorsOfCircle(axis, curve_.PointAt(std::lerp(start, end, kAxesOfCurve)));
}

std::uint32_t ConicEntity::CreateGeometryObjects(GeometryRecords& records) {
  return AddWire(records, ConicWire(Part().counters, curve_.Rising()));
}

bool ConicEntity::BuildVisualData(CgrVisualRecord& record) const {
  const auto [start, end] = curve_.angles;
  record.body.elementId = geometryId_;
  // A full curve is drawn as two halves, one for each of two cells: 0 to 360 becomes 0 to 180 and
  // 180 to 360. So cells_ has to hold at least two entries by now. An arc is one polyline under
  // the geometry id.
  if (curve_.IsFull()) {
    const double middle = (start + end) / 2;
    record.body.polylines = {ArcPolyline(curve_, start, middle, cells_[0].record),
                             ArcPolyline(curve_, middle, end, cells_[1].record)};
    record.representationType = curve_.minorRadius ? kEllipseRepresentation : kCircleRepresentation;
  } else {
    record.body.wires.emplace_back().polylines = {ArcPolyline(curve_, start, end, geometryId_)};
    record.representationType = kArcRepresentation;
  }
  return true;
}

}  // namespace norvlumo

CCircle3D::CCircle3D(CCatV5Part& part, std::optional<int> body)
    : ConicEntity(part, body, norvlumo::kCircle) {}

int CCircle3D::SetAxisLine(const KvWAxisLine& axis, const char* name) {
  if (Entry() == nullptr) return -1;
  const std::optional<KvWVector> direction =
      norvlumo::AxisDirectionOf(norvlumo::Cross(curve_.u, curve_.v), axis);
  // Refused before anything is created, so neither the part nor the journal gets a trace of it.
  if (!direction) return codes::kNoAxisDirection;

  CCatV5Part& part = Part();
  const int result =
      std::make_shared<CAxisLine>(part, body_)
          ->Create({static_cast<int>(specId_), curve_.center, curve_.radius}, *direction, axis, name);
  if (part.IsJournalOn()) {
    part.WriteJournalEntity("CKvWCircle3DAxisLine", static_cast<int>(geometryId_),
                            norvlumo::NameElement(name), norvlumo::AxisLineEntry(axis));
  }
  return result;
}

CEllipse3D::CEllipse3D(CCatV5Part& part, std::optional<int> body)
    : ConicEntity(part, body, norvlumo::kEllipse) {}
