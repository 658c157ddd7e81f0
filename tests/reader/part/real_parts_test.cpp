// What must hold in real parts, beyond what the survey judges.
#include <cmath>

#include "tests/reader/part/part_fixture.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// True when the camera states its target, and that lies where it looks.
bool CheckStartupView(CKvPart& part) {
  std::unique_ptr<CKvNamedView> view;
  CKvNamedView::Triple origin{}, sight{}, target{};
  double focus = 0;
  if (part.GetStartupView(view) != CKV_DONE) return false;
  EXPECT_EQ(view->GetOrigin(origin), CKV_DONE);
  EXPECT_EQ(view->GetSight(sight), CKV_DONE);
  EXPECT_EQ(view->GetFocus(focus), CKV_DONE);
  EXPECT_EQ(view->GetTarget(target), CKV_DONE);
  for (std::size_t i = 0; i < 3; ++i) {
    EXPECT_NEAR(target[i], origin[i] + focus * sight[i], 1e-4 * (1 + focus + std::abs(origin[i])));
  }
  return true;
}

TEST(RealParts, TheyLoadWithoutErrorAndTheirCamerasLookAtTheirTargets) {
  NORVLUMO_NEED_SAMPLES();
  int views = 0;
  int tables = 0;
  for (const std::string& path : Samples(".CATPart")) {
    SCOPED_TRACE(path);
    if (ProbeDocument(path).result < 0) continue;
    const auto part = OpenWholePart(path);
    ASSERT_NE(part, nullptr);
    EXPECT_EQ(part->GetError(), ReaderError::kNone);
    views += CheckStartupView(*part);
    tables += part->GetDesignTable(0) != nullptr;
  }
  EXPECT_GT(views, 0);
  EXPECT_GT(tables, 0);
}

}  // namespace
}  // namespace norvlumo::testing
