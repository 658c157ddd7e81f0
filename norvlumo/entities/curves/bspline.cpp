/*
 * Creates a B-spline curve from the caller's arrays: Create checks them and keeps only a pointer,
 * and CreateGeometryObjects, run within CreateInPart, copies them and writes the wire.
 */
#include "norvlumo/entities/curves/bspline.h"

namespace {

constexpr norvlumo::FeatureEntityKind kBSpline{.type = norvlumo::EntityType::kBSpline,
                                               .handleClass = "CKvWBSpline3D",
                                               .feature = norvlumo::kMonoDim,
                                               .nameStem = "Spline.",
                                               .count = &norvlumo::PartCounters::curves,
                                               .attributes = norvlumo::kDatumAttributes,
                                               .values = norvlumo::kDatumValues};

}  // namespace

CBSpline::CBSpline(CCatV5Part& part, std::optional<int> body) : WireEntity(part, body, kBSpline) {}

int CBSpline::Create(const norvlumo::HostSpline& spline, const char* name) {
  if (const int refusal = spline.Check()) return refusal;
  spline_ = &spline;
  return CreateInPart(name);
}

norvlumo::AnnotationAnchors CBSpline::Anchors() const {
  return {
      .point = {{firstPoint_, {}}}, .line = {{firstPoint_, {0, 0, 1}}}, .plane = {{firstPoint_, {0, -1, 0}}}};
}

std::uint32_t CBSpline::CreateGeometryObjects(norvlumo::GeometryRecords& records) {
  // Copies the caller's arrays and drops the pointer, as they need not outlive the creation. The
  // first point is kept before the curve is moved away, since Anchors needs it later; Check has
  // made sure that there is one.
  norvlumo::SplineCurve curve(*std::exchange(spline_, nullptr));
  firstPoint_ = curve.points.front();
  return AddWire(records, SplineWire(Part().counters, std::move(curve)));
}
