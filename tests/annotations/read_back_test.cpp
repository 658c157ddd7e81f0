// What the writer puts into a part comes back through the set; and the sets of real parts agree with
// themselves.
#include <gtest/gtest.h>

#include "norvlumo/reader.h"
#include "norvlumo/reader/part/part_inside.h"
#include "tests/annotations/annotated_file.h"
#include "tests/support/made_annotations.h"
#include "tests/support/samples.h"

namespace norvlumo::testing {
namespace {

// Both flags are on for every caller here, so a real part is opened in the same way as a written
// one.
std::unique_ptr<CKvPartInside> OpenAnnotated(const std::string& path) {
  return CKvPartInside::Open(path, {}, ::DocumentKind::kPart, {.loadAnnotations = 1, .loadFeatures = 1});
}

using ReadBackTest = AnnotatedPartTest;

// Close has to come before OpenAnnotated, which reads the finished file at path_. One text and one
// datum go in, so index 0 of either kind must find it.
TEST_F(ReadBackTest, TextAndDatumComeBackInEveryRelease) {
  for (int release = 0; release < 23; ++release) {
    SCOPED_TRACE(release);
    Begin(release);
    Set(MakeText());
    Set(MakeDatum());
    Close();
    const auto part = OpenAnnotated(path_);
    const std::unique_ptr<CKvTPSSet> set(part->GetAnnotationSet());
    ASSERT_TRUE(set);
    CKvTPSShape::Shape shape;
    ASSERT_EQ(set->GetAnnotation(KvTPSKind::kText, 0, shape), CKV_DONE);
    TextDataStruct data;
    TextStyleStruct style;
    KvTPSPlane plane;
    dynamic_cast<CKvTPSText&>(*shape).GetTextData(data, style);
    dynamic_cast<CKvTPSText&>(*shape).GetAxis(plane);
    EXPECT_EQ(data.text, "Break all edges");
    EXPECT_EQ(style.height, 3.5);
    EXPECT_EQ(plane, (KvTPSPlane{0, 1, 0, 0, 0, 1, 10, 20, 30}));
    // This refills shape with the datum; whatever is wanted of the text has to be read out before.
    ASSERT_EQ(set->GetAnnotation(KvTPSKind::kDatum, 0, shape), CKV_DONE);
    std::string label;
    dynamic_cast<CKvTPSSimpleDatum&>(*shape).GetLabel(label);
    EXPECT_EQ(label, "A");
  }
}

TEST(RealAnnotationsTest, TextsAreMembersOfTheirViews) {
  if (SampleFolder().empty()) GTEST_SKIP() << "no samples";
  int texts = 0;
  for (const std::string& path : Samples(".CATPart")) {
    const auto part = OpenAnnotated(path);
    // A sample that does not open, or has no set, ends as a null set and is passed over by the
    // loop condition.
    const std::unique_ptr<CKvTPSSet> set(part ? part->GetAnnotationSet() : nullptr);
    CKvTPSShape::Shape shape;
    // The set gives no count here, so the index runs until an answer other than CKV_DONE.
    for (int i = 0; set && set->GetAnnotation(KvTPSKind::kText, i, shape) == CKV_DONE; ++i, ++texts) {
      std::unique_ptr<CKvTPSProjectedView> view;
      ASSERT_EQ(dynamic_cast<CKvTPSText&>(*shape).GetView(view), CKV_DONE) << path;
      // The view need not return the text it was reached from, just some text at its index 0.
      // Overwriting shape is fine, as the loop condition fills it again.
      EXPECT_EQ(view->GetAnnotation(KvTPSKind::kText, 0, shape), CKV_DONE) << path;
    }
  }
  // Without this the test would pass even if no sample yielded a text.
  EXPECT_GT(texts, 0);
}

}  // namespace
}  // namespace norvlumo::testing
