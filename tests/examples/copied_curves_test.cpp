// Where the two curves of an edge run differently, copy_part makes one follow the other.
#include <gtest/gtest.h>

#include "examples/copy_part/geometry.h"
#include "tests/reader/geometry/hand_made_geometry.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

TEST(CopiedCurves, StepOverJumpsBetweenPointsThatAreOneToV5) {
  const auto jumpBy = [](double jump) {
    return [=](double t) { return Motion{{t < 0.7 ? t : t + jump, 0.0}, {1.0, 0.0}}; };
  };
  const CubicSpline spline = Follow({0, 1}, jumpBy(0.0005));
  EXPECT_DOUBLE_EQ(spline.motions.back().place[0], 1.0005);
  for (std::size_t i = 1; i < spline.knots.size(); ++i)
    EXPECT_GT(spline.knots[i] - spline.knots[i - 1], 1e-4);
  EXPECT_THROW(Follow({0, 1}, jumpBy(0.01)), std::runtime_error);
}

class CurvesOfOneEdge : public ::testing::Test, public HandMadeGeometry {
protected:
  // On the x axis, to 9. Throws where none is made.
  int CopyBeside(Id other, double end, Id curve, double endOfCurve) {
    const Face face{nullptr, &Surface(plane_), true, {}};
    const EdgeUse leader{nullptr, true, &Curve<CKvEdge>(other), 0, end, {}};
    const EdgeUse follower{nullptr, true, &Curve<CKvEdge>(curve), 0, endOfCurve, {}};
    return CopyCurveBeside(leader, follower, face, CopySurface(face)).id;
  }
  void SetUp() override {
    KvWBodyProp body;
    session_.Module().InitializeCATPart(&body, KvWV5Rx(10), false);
    session_.Module().CreateV5File(scratch_.File("Part.CATPart").c_str(), false);
  }

  const ScratchDirectory scratch_;
  const RunningSession session_;
  const Id plane_ = Plane();
  const Id line_ = EdgeLine(plane_, {1, 0}, 20);
};

TEST_F(CurvesOfOneEdge, OneCanBeginAtRest) {
  const Id resting = Add<EdgeEquCurveData>(record_type::kEdgeEquCurve, {plane_}, [](auto& d) {
    d.range = d.lawRange = {0, 4};
    d.uLaw = {LawKind::kPolynomial, {0, 0, 1, 0}, {}};  // its square
    d.vLaw = {LawKind::kLinear, {0, 0}, {}};
  });
  EXPECT_GT(CopyBeside(line_, 9, resting, 3), 0);
  EXPECT_GT(CopyBeside(resting, 3, line_, 9), 0);
}

// It leaves the other where that has ended, so that the nearest point is first beyond the end, then on it.
TEST_F(CurvesOfOneEdge, OneCanBeLonger) {
  EXPECT_GT(CopyBeside(EdgeLine(plane_, {1, 1e-6 / 9.02}, 20), 9.05, line_, 9), 0);
}

}  // namespace
}  // namespace norvlumo::testing
