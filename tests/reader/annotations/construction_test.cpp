// Construction geometry, on objects made by hand.
#include "tests/reader/annotations/made_set.h"

namespace norvlumo::testing {
namespace {

using MadeConstruction = MadeSet;

// The way to the plane goes from the text to a surface made of one element, from that element to
// the reference, and from its ReferencedGeom to the plane feature. Asking for an entity on that
// way answers CKV_CONSTRUCTION_GEOMETRY, which tells the caller to ask for the construction
// geometry instead.
TEST_F(MadeConstruction, AComponentLeadsToItsPlane) {
  SpecNode& plane = Feature({catalogs::kTolerancing, "TPSCGPlane"})
                        .Links("Up", {Length(2)})
                        .Links("Offset", {Length(3)})
                        .Links("FirstReference", {Ttrs(5)});
  SpecNode& element = Reference("CATMmrRGE");
  Give(element, "ReferencedGeom", {.ids = {plane.Id()}});
  Give(Annotation("CATTPSText").object, "TTRSBloc", {.ids = {Ttrs(0, {element.Id()}).Id()}});
  const auto text = Get<CKvTPSText>(KvTPSKind::kText);
  std::unique_ptr<CKvEntity> entity;
  EXPECT_EQ(text->GetGeometricComponent(0, entity), CKV_CONSTRUCTION_GEOMETRY);

  CKvTPSShape::Surface surface;
  std::unique_ptr<CKvGeometricComponent> component;
  text->GetGeometry(0, surface);
  ASSERT_EQ(surface->GetComponent(0, component), CKV_DONE);
  EXPECT_EQ(Ask(*component, &CKvGeometricComponent::GetType), CKvGeometricComponent::kConstruction);
  Ask(*component, &CKvGeometricComponent::GetLinkedEntity, CKV_CONSTRUCTION_GEOMETRY);
  Shape shape;
  ASSERT_EQ(Ask(*component, &CKvGeometricComponent::GetLinkedConstructionGeometry)
                ->GetConstructionGeometry(&part_, shape),
            CKV_DONE);
  const auto found = As<CKvTPSCGPlane>(std::move(shape));
  Parameter up, down, left, right;
  // Only Up is linked, so the status reports missing attributes, yet the limit that exists is
  // filled in with its 2.
  EXPECT_EQ(found->GetLimits(up, down, left, right), CKV_ATTRIBUTE_MISSING);
  EXPECT_EQ(RealOf(up), 2);
  std::int32_t direction = 0;
  EXPECT_EQ(found->GetOffsetDefinition(surface, up, direction), CKV_ATTRIBUTE_MISSING);
  // Here too the outputs count despite the status: surface 5, offset 3, and a direction of 1 that
  // the call must have written, as it was 0 before.
  EXPECT_EQ(std::tuple(CodeOf(surface), RealOf(up), direction), std::tuple(5, 3.0, 1));
  Ask(*found, &CKvTPSCGPlane::GetAngle, CKV_NOTHING);
}

TEST_F(MadeConstruction, ThreadsComeFromHolesAndResults) {
  // The last three reals of the axis are its origin (10, 20, 30), the first six its two
  // directions. The point (2, 3) therefore lies at origin + 2 * (0, 1, 0) + 3 * (0, 0, 1) = (10,
  // 22, 33), the origin expected of the thread.
  SpecNode& sketch = Feature(spec_type::kSketch)
                         .Links("AbsoluteAxis", {Feature({catalogs::kSketchElements, "SketchSupport"})
                                                     .Reals("DataBloc", {0, 1, 0, 0, 0, 1, 10, 20, 30})})
                         .Lists(Feature({catalogs::kSketchElements, "2DPoint"}).Reals("DataBloc", {2, 3}));
  SpecNode& hole = Feature({catalogs::kPartDesign, "Hole"})
                       .Links("Sketch", {sketch})
                       .Links("DiameterThread", {Length(8)})
                       .Links("ThreadDepth", {Length(12)});
  SpecNode& cylinder = Feature({catalogs::kTolerancing, "TPSCGCylinder"}).Ints("GeomType", {25});
  Feature({catalogs::kTolerancing, "TPSCGThread"}).Links("PartThread", {hole}).Links("Component", {cylinder});
  Feature({catalogs::kTolerancing, "TPSCGThread"})
      .Links("PartThread", {Feature({catalogs::kTechnoFeatures, "CATTRThread"})
                                .Reals("Pitch", {0.5})
                                .Texts("ThreadDescription", {"M3"})});
  // This thread has no PartThread at all, so its geometry answers CKV_NOTHING. The threads are
  // read back below by index in the order made here: hole, result, neither.
  Feature({catalogs::kTolerancing, "TPSCGThread"});

  const auto ofHole = Get<CKvTPSCGThread>(KvTPSKind::kThread);
  const auto geometry = Ask(*ofHole, &CKvTPSCGThread::GetThreadGeometry);
  EXPECT_THAT(geometry.origin, ElementsAre(10, 22, 33));
  // The frame holds the second direction of the sketch before the first.
  EXPECT_THAT(geometry.frame, ElementsAre(0, 0, 1, 0, 1, 0));
  EXPECT_EQ(std::pair(geometry.diameter, geometry.depth), std::pair(8.0, 12.0));
  // The one linked Component comes back as the third component, while the first has nothing to
  // give.
  EXPECT_EQ(Ask(*Ask(*ofHole, &CKvTPSCGThread::GetThirdComponent), &CKvTPSShape::GetType),
            KvTPSKind::kCylinder);
  Ask(*ofHole, &CKvTPSCGThread::GetFirstComponent, CKV_NOTHING);

  const auto ofResult = Get<CKvTPSCGThread>(KvTPSKind::kThread, 1);
  double pitch = 0;
  bool isStandard = false;
  EXPECT_EQ(ofResult->GetThreadPitch(pitch, isStandard, true), CKV_DONE);
  EXPECT_EQ(std::pair(pitch, isStandard), std::pair(0.5, true));
  // A thread result has no sketch to take a place from. The query still succeeds, and -1 in the
  // origin marks that it is unknown.
  EXPECT_EQ(Ask(*ofResult, &CKvTPSCGThread::GetThreadGeometry).origin[0], -1);
  Ask(*Get<CKvTPSCGThread>(KvTPSKind::kThread, 2), &CKvTPSCGThread::GetThreadGeometry, CKV_NOTHING);
}

// What tells the dimensions apart is the surface each belongs to: one has the cylinder alone, the
// other a surface made of plane and cylinder.
TEST_F(MadeConstruction, AnExtendedCylinderTellsItsTwoDimensionsApart) {
  SpecNode& cylinder = Ttrs(3);
  SpecNode& plane = Ttrs(1);
  SpecNode& own = Annotation("CATTPSBasicDim", "Own").object;
  SpecNode& relative = Annotation("CATTPSBasicDim", "Relative").object;
  Give(own, "TTRSBloc", {.ids = {cylinder.Id()}});
  Give(relative, "TTRSBloc", {.ids = {Ttrs(0, {plane.Id(), cylinder.Id()}).Id()}});
  Feature({catalogs::kTolerancing, "TPSCGExtendedCylinder"})
      .Links("TTRS", {cylinder})
      .Links("ReferencePlaneTTRS", {plane})
      .Links("BasicDim", {relative, own});
  Shape first, second;
  EXPECT_EQ(Get<CKvTPSCGExtendedCylinder>(KvTPSKind::kExtendedCylinder)->GetBasicDimensions(first, second),
            CKV_DONE);
  EXPECT_EQ(NameOfShape(first) + NameOfShape(second), "OwnRelative");
}

}  // namespace
}  // namespace norvlumo::testing
