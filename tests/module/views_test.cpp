/*
 * Checks how the module accepts or refuses scenes, sections, named views and default cameras, with
 * a product or a part as the work document. The product tests start from a valid scene and a valid
 * section plane, spoil one thing in a copy and expect the code for it. The part tests follow the
 * numbering of views and the tolerance for camera directions. Several cases also fix the order of
 * the checks, or which code reaches the journal.
 */
#include "norvlumo/product/product_document.h"
#include "tests/module/module_fixture.h"
#include "tests/support/made_camera.h"

namespace norvlumo::testing {
namespace {

class ProductViewsTest : public ModuleTest {
protected:
  ProductViewsTest() {
    WorkOn(product_);
    scene_.camera = new KvWCamera;
    scene_.camera->sight = {0.0, 0.0, 1.0};
    // Not quite perpendicular to the sight: the dot product is 5e-6, which the check must
    // tolerate.
    scene_.camera->zenith = {1.0, 0.0, 5e-6};
    scene_.imageBytes = new unsigned char[1]();
    scene_.imageSize = 1;
    scene_.components = new KvWSceneComp[2];
    // The second component is the target. A case below cuts the count to 1, which leaves the
    // target out and gives -6265.
    scene_.components[1].targetComponent = true;
    scene_.componentCount = 2;
    plane_.interferences = new KvWInterference[1];
    plane_.interferenceCount = 1;
    // The points of the segments must add up to pointCount: 2 + 3 = 5. The case that sets 6 gets
    // -6219.
    plane_.interferences->pointsOnEachSegment = new int[2]{2, 3};
    plane_.interferences->segmentCount = 2;
    plane_.interferences->pointCount = 5;
  }

  CCatV5Product product_{"p.CATProduct", kR20, true, ""};
  KvWScene scene_;
  KvWSectionPlane plane_;
};

TEST_F(ProductViewsTest, Scenes) {
  struct {
    int code;
    void (*spoil)(KvWScene&);
  } cases[] = {
      {0, [](KvWScene&) {}},
      {-6201, [](KvWScene& scene) { scene.camera->focus = -0.0001; }},
      {-6202,
       [](KvWScene& scene) {
         scene.camera->zenith = {0.0, 0.1, 1.0};
       }},
      {-6261, [](KvWScene& scene) { delete std::exchange(scene.camera, nullptr); }},
      {-6263, [](KvWScene& scene) { scene.imageSize = 0; }},
      {-6262, [](KvWScene& scene) { scene.componentCount = 0; }},
      {-6212, [](KvWScene& scene) { scene.components->componentId = -1; }},
      {-5008, [](KvWScene& scene) { scene.components->color.g = 256; }},
      {-8000, [](KvWScene& scene) { scene.components->transparency = -2; }},
      {-6265, [](KvWScene& scene) { scene.componentCount = 1; }},
  };
  for (const auto& expected : cases) {
    // Each case changes or deletes what the copy points to, while scene_ is used again afterwards.
    // The test therefore needs copies that own their camera, image and components.
    KvWScene scene = scene_;
    expected.spoil(scene);
    EXPECT_EQ(Module().CreateScene(&scene), expected.code);
  }
  StartJournal();
  EXPECT_EQ(Module().CreateScene(nullptr), -6260);
  EXPECT_NE(Journal().find("<EID>-6260</EID>"), std::string::npos);

  product_.release = kR12;
  EXPECT_EQ(Module().CreateScene(&scene_), -6262) << "one component before scenes had a target";
  // The release is still kR12, so the scene would get -6262 as before. That -6266 comes back shows
  // that this check runs first.
  product_.processesScenes = false;
  EXPECT_EQ(Module().CreateScene(&scene_), -6266);
}

TEST_F(ProductViewsTest, ScenesAreAnnouncedOnce) {
  EXPECT_EQ(Module().ProcessScenes(), 0);
  EXPECT_EQ(Module().ProcessScenes(), -1);
  // The flag is global and would otherwise carry the announcement into later tests.
  g_bProcessScenes = 0;
}

TEST_F(ProductViewsTest, Sections) {
  struct {
    int code;
    void (*spoil)(KvWSectionPlane&);
  } cases[] = {
      {0, [](KvWSectionPlane&) {}},
      {-6213, [](KvWSectionPlane& plane) { plane.height = 0.0; }},
      {-6214, [](KvWSectionPlane& plane) { plane.width = -1.0; }},
      {-6215,
       [](KvWSectionPlane& plane) {
         // This direction is refused at length 1.4 and again below at a thousandth of that, so
         // shortness does not get a skewed direction accepted.
         plane.wDirection = {1.0, 1.0, 0.0};
       }},
      {-6215, [](KvWSectionPlane& plane) { plane.vDirection = {}; }},
      {-6215,
       [](KvWSectionPlane& plane) {
         plane.wDirection = {0.001, 0.001, 0.0};
       }},
      {0,
       [](KvWSectionPlane& plane) {
         // A deviation of 0.001 on a length of 1000 is an angle of about 1e-6 and passes, although
         // the same 0.001 was refused in the case before. The angle counts, not the size of the
         // components.
         plane.wDirection = {1000.0, 0.001, 0.0};
       }},
      {-6216,
       [](KvWSectionPlane& plane) {
         plane.resultsWindow = new KvWResultsWindow;
         plane.resultsWindow->gridMode = true;
         plane.resultsWindow->gridDetails = new KvWGridDetails;
         plane.resultsWindow->gridDetails->height = -1.0;
       }},
      {-6218, [](KvWSectionPlane& plane) { delete[] std::exchange(plane.interferences, nullptr); }},
      {-6219, [](KvWSectionPlane& plane) { plane.interferences->pointCount = 6; }},
  };
  for (const auto& expected : cases) {
    KvWSectionPlane plane = plane_;
    expected.spoil(plane);
    EXPECT_EQ(Module().CreateSection(&plane), expected.code);
  }
  EXPECT_EQ(Module().CreateSection(nullptr), -6211);
}

using PartViewsTest = PartTest;

TEST_F(PartViewsTest, NamedViewsAreNumberedFromOne) {
  KvWPartNamedView view;
  view.camera.sight = {0.0, 0.0, 1.0};
  view.camera.zenith = {1.0, 0.0, 5e-6};
  EXPECT_EQ(Module().CreateNamedView(&view), 1);
  EXPECT_EQ(Module().CreateNamedView(&view), 2);

  KvWCapture capture;
  // Only the views 1 and 2 exist so far, so the capture is refused. The same capture is accepted
  // below, once the third view has been made.
  capture.namedViewId = 3;
  EXPECT_EQ(Module().CreateCapture(&capture), -8111);

  // With three decimals the dot product of the two directions is about -0.0015, and the camera
  // must still be accepted.
  view.camera.sight = {-0.766, -0.487, 0.419};  // rounded
  view.camera.zenith = {-0.417, 0.874, 0.25};
  EXPECT_EQ(Module().CreateNamedView(&view), 3);
  EXPECT_EQ(Module().SetDefaultCameraView(&view.camera), 0);
  EXPECT_EQ(Module().CreateCapture(&capture), 1);

  // Refused are a clearly slanted zenith, a zero one and a very short one. The last has a dot
  // product of only about 4e-7 with the sight, yet the cosine between them is 0.42, so lengths
  // have to be divided out.
  for (const KvWVector& zenith : {KvWVector{0.0, 0.1, 1.0}, {}, {0.0, 0.0, 1e-6}}) {
    view.camera.zenith = zenith;
    EXPECT_EQ(Module().CreateNamedView(&view), -6202);
  }
  view.camera.focus = -0.0001;
  // The zenith is still the bad one from the loop, so -6201 shows that the focus is checked before
  // the directions.
  EXPECT_EQ(Module().CreateNamedView(&view), -6201);
  EXPECT_EQ(Module().CreateNamedView(static_cast<KvWPartNamedView*>(nullptr)), -1);
  EXPECT_EQ(part_.namedViews.size(), 3U);
}

TEST_F(PartViewsTest, TheDefaultCameraIsJournalledBeforeItIsChecked) {
  KvWCamera camera = kPlainCamera;
  camera.focus = -1.0;
  StartJournal();
  EXPECT_EQ(Module().SetDefaultCameraView(&camera), -6201);
  // The journal holds the entry's -1 and not the -6201 that the caller gets, because the entry is
  // written before the check has a result.
  EXPECT_NE(Journal().find("<EID>-1</EID>"), std::string::npos);
  camera.focus = 0.0;
  EXPECT_EQ(Module().SetDefaultCameraView(&camera), 0);
  EXPECT_TRUE(part_.content.defaultCamera);
  CCatiaV5File bare;
  WorkOn(bare);
  EXPECT_EQ(Module().SetDefaultCameraView(&camera), -14000);
}

TEST_F(ProductViewsTest, NamedViewsJournalTheirRefusals) {
  KvWProductNamedView view;
  view.camera = kPlainCamera;
  EXPECT_EQ(Module().CreateNamedView(&view), 0);
  view.camera.focus = -1.0;
  StartJournal();
  // Unlike the default camera, a named view is journalled with the code of its refusal.
  EXPECT_EQ(Module().CreateNamedView(&view), -6201);
  EXPECT_NE(Journal().find("<EID>-6201</EID>"), std::string::npos);
  KvWPartNamedView partView;
  partView.camera = kPlainCamera;
  EXPECT_EQ(Module().CreateNamedView(&partView), -6203);
}

using OtherDocumentsTest = PartTest;

TEST_F(OtherDocumentsTest, HaveNoScenesAndSections) {
  KvWScene scene;
  EXPECT_EQ(Module().CreateScene(&scene), -6204);
  // A product answers a null section with -6211. Here -6204 comes first, so the kind of the
  // document is checked before the argument.
  EXPECT_EQ(Module().CreateSection(nullptr), -6204);
  KvWProductNamedView view;
  view.camera = kPlainCamera;
  EXPECT_EQ(Module().CreateNamedView(&view), -6204);
}

}  // namespace
}  // namespace norvlumo::testing
