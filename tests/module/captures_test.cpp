#include "norvlumo/module/captures.h"

#include "tests/module/module_fixture.h"

namespace norvlumo::testing {
namespace {

constexpr KvWPlane kNamedView{{1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
constexpr KvWPlane kOwn{{4, 0, 0}, {5, 0, 0}, {6, 0, 0}};

class CapturesTest : public PartTest {
protected:
  CapturesTest() { part_.namedViews.push_back({kNamedView.origin, kNamedView.uVector, kNamedView.vVector}); }
};

TEST_F(CapturesTest, PlaneOfACapture) {
  constexpr double kNone = -1.0;
  constexpr double kDefault = 0.0;  // x of the origin, which tells the planes apart
  struct {
    Release release;
    bool hasPlane;
    int namedView;
    bool threeDState;
    double origin;
  } cases[] = {
      {kR15, false, 0, false, kNone},   {kR15, false, 1, true, kNone}, {kR15, true, 1, true, 4.0},
      {kR16, false, 0, true, kDefault}, {kR16, false, 1, false, 1.0},  {kR16, true, 1, true, 1.0},
      {kR16, true, 1, false, 4.0},      {kR16, true, 0, true, 4.0},    {kR16, false, -3, true, kDefault},
  };
  for (const auto& expected : cases) {
    part_.release = expected.release;
    KvWCapture capture;
    if (expected.hasPlane) capture.viewSet.viewPlane = kOwn;
    capture.namedViewId = expected.namedView;
    capture.threeDState = expected.threeDState;
    const std::optional<KvWPlane> plane = CapturePlane(part_, capture);
    EXPECT_EQ(plane ? plane->origin.x : kNone, expected.origin) << &expected - cases;
    if (expected.origin == kDefault) {
      EXPECT_EQ(plane->uVector.x, 1.0);
      EXPECT_EQ(plane->vVector.y, 1.0);
    }
  }
}

TEST_F(CapturesTest, UnknownMembersAreLeftOutAndTold) {
  AddBody(BodyKind::kPartBody);
  AddBody(BodyKind::kPartBody);
  part_.captures.resize(2);
  const int bodies[] = {1, 1, 7};
  StartJournal();
  EXPECT_EQ(Module().UpdateCaptureWithBodies(2, 3, bodies), -6001);
  EXPECT_EQ(Journal(),
            Entry("CAPTUREWITHBODIES", -1,
                  "<CAPTUREID>2</CAPTUREID>\n<NOOFBODIES>3</NOOFBODIES>\n<BODYIDS>1,1,7</BODYIDS>\n"));
  EXPECT_EQ(part_.captures[1].bodies, (std::vector{10, 10}));
  EXPECT_EQ(Module().UpdateCaptureWithBodies(2, 2, bodies), 0);
  EXPECT_TRUE(part_.captures[0].bodies.empty());

  const int annotations[] = {1, 2};
  part_.CountAnnotation();
  StartJournal();
  EXPECT_EQ(Module().UpdateCaptureWithAnnotations(1, 2, annotations), -1);
  EXPECT_EQ(Journal(), Entry("CAPTUREWITHANNOTATIONS", -1,
                             "<CaptureId>1</CaptureId>\n<NoOfAnnotations>2</NoOfAnnotations>\n"
                             "<AnnotationIds>1,2</AnnotationIds>\n"));
  EXPECT_EQ(part_.captures[0].annotations, std::vector{1});
}

TEST_F(CapturesTest, Refusals) {
  KvWCapture capture;
  capture.namedViewId = 2;
  EXPECT_EQ(Module().CreateCapture(&capture), -8111);

  part_.captures.resize(1);
  const int one = 1;
  EXPECT_EQ(Module().UpdateCaptureWithBodies(0, 1, &one), -8112);
  EXPECT_EQ(Module().UpdateCaptureWithBodies(2, 1, &one), -8112);
  EXPECT_EQ(Module().UpdateCaptureWithAnnotations(2, 1, &one), -8112);
  EXPECT_EQ(Module().UpdateCaptureWithBodies(9, 1, nullptr), -1);
  EXPECT_EQ(Module().UpdateCaptureWithAnnotations(9, 1, nullptr), -1);
  part_.release = kR15;
  EXPECT_EQ(Module().UpdateCaptureWithBodies(9, 1, &one), -8113);
  EXPECT_EQ(Module().UpdateCaptureWithAnnotations(1, 1, &one), -1) << "the part has no annotation";
}

}  // namespace
}  // namespace norvlumo::testing
