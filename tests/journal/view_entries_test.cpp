/*
 * Checks the journal text of cameras, named views, scenes, section planes and captures. Most tests
 * hand a structure, a result number and the document to a static function of CLogFile; the views
 * and captures of a part go through CCatV5Part, which writes to a journal of its own and first has
 * to be given the one that is read here. Fields that a test leaves alone appear with their
 * defaults, so a changed default breaks the expected text too.
 */
#include "norvlumo/journal/log_file.h"
#include "norvlumo/part/part_document.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

constexpr char kCameraText[] =
    "<Type>KvW_PARALLEL</Type><Origin>1~,0~,0~</Origin><Zenith>0~,0~,1~</Zenith><Sight>0~,1~,0~</Sight>"
    "<Param>3~</Param><Focus>2~</Focus>";

class ViewEntries : public JournalTest {
protected:
  // The order is focus, param, type, origin, sight, zenith, while the text prints zenith before
  // sight. The three vectors differ, so mixing them up shows in the result.
  const KvWCamera camera{2, 3, KvW_PARALLEL, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
};

TEST_F(ViewEntries, TellCamerasAndNamedViews) {
  CLogFile::LogDefaultCameraView(&camera, -1, document);
  ExpectEntry("DefaultNamedView", -1,
              std::string("<EN>* Document Default Camera</EN>\n<DefaultCamViewsDetails>") + kCameraText +
                  "</DefaultCamViewsDetails>");
  // The fixed name is written even when there is no camera; only the details are missing.
  CLogFile::LogDefaultCameraView(nullptr, -1, document);
  ExpectEntry("DefaultNamedView", -1, "<EN>* Document Default Camera</EN>\n");

  // The camera's visibility follows its type, the view's is its own.
  KvWProductNamedView view;
  view.camera = camera;
  view.visibility = 0;
  CLogFile::ProductNamedViews(&view, 0, document);
  ExpectEntry("KvWProductNamedView", 0,
              std::string("<EN>Default</EN>\n<NamedViewsDetails>") + kCameraText +
                  "<CameraVisib>KvW_SHOW</CameraVisib><Layer>-1</Layer><Visibility>KvW_HIDE</Visibility>"
                  "<Color>-1,-1,-1</Color></NamedViewsDetails>");
  // Type 2 prints as perspective and hides the camera. The view's visibility of 5 prints as shown,
  // where 0 above was hidden, so here 1 is not the only value that shows.
  view.camera.type = 2;
  view.visibility = 5;
  CLogFile::ProductNamedViews(&view, 0, document);
  const std::string text = NewText();
  EXPECT_NE(text.find("<Type>KvW_PERSPECTIVE</Type>"), std::string::npos);
  EXPECT_NE(
      text.find("<CameraVisib>KvW_HIDE</CameraVisib><Layer>-1</Layer><Visibility>KvW_SHOW</Visibility>"),
      std::string::npos);
}

// The scene prints the camera's fields in another order, with Focus first, so kCameraText cannot
// be used for it.
TEST_F(ViewEntries, TellScenes) {
  KvWScene scene;
  scene.name = CopyText("S");
  scene.visibility = 2;  // only 1 shows a scene
  scene.camera = new KvWCamera(camera);
  scene.componentCount = 2;
  scene.components = new KvWSceneComp[2];
  scene.components[0].componentId = 4;
  scene.components[0].targetComponent = true;
  // A default transformation is sixteen zeros, not the identity. The second component has none,
  // and its Transform element is left out altogether.
  scene.components[0].transformation = new KvWTransform;
  scene.components[1].visibility = 0;
  CLogFile::Scenes(&scene, 0, document);
  ExpectEntry(
      "KvWScene", 0,
      "<EN>S</EN>\n<Scene><CameraData><Focus>2~</Focus><Origin>1~,0~,0~</Origin><Sight>0~,1~,0~</Sight>"
      "<Zenith>0~,0~,1~</Zenith><Type>KvW_PARALLEL</Type><Param>3~</Param></CameraData>"
      "<CompCount>2</CompCount><ComponentDetails><ID>4</ID><SubCompID>-1</SubCompID>"
      "<TargetComponent>true</TargetComponent><Color>-1,-1,-1</Color><Transparency>-1</Transparency>"
      "<CompVisib>KvW_SHOW</CompVisib><Transform>0.000000,0.000000,0.000000,0.000000,0.000000,"
      "0.000000,0.000000,0.000000,0.000000,0.000000,0.000000,0.000000,0.000000,0.000000,0.000000,"
      "0.000000</Transform></ComponentDetails><ComponentDetails><ID>0</ID><SubCompID>-1</SubCompID>"
      "<TargetComponent>false</TargetComponent><Color>-1,-1,-1</Color><Transparency>-1</Transparency>"
      "<CompVisib>KvW_HIDE</CompVisib></ComponentDetails><Visibility>KvW_HIDE</Visibility></Scene>");
}

TEST_F(ViewEntries, TellSectionPlanes) {
  KvWSectionPlane plane;
  plane.cutMode = true;
  // One component is announced without an array of ids: nCompIDs prints 1 and no id follows.
  plane.componentCount = 1;
  // Both calls start with this text. ResultWindow stays OFF in the second one although a window is
  // attached by then, so the switch does not follow from the pointer.
  const std::string head =
      "<EN>Default</EN>\n<SectionPlaneDetails><CutMode>ON</CutMode><ResultWindow>OFF</ResultWindow>"
      "<Layer>-1</Layer><Origin>0~,0~,0~</Origin><U-dir>0~,1~,0~</U-dir><V-dir>0~,0~,1~</V-dir>"
      "<W-dir>1~,0~,0~</W-dir><Height>2~</Height><Width>2~</Width><nCompIDs>1</nCompIDs>";
  CLogFile::SectionPlane(&plane, 1, document);
  ExpectEntry("KvWSectionPlane", 1,
              head +
                  "<InterferenceDetails><nInterferences>0</nInterferences></InterferenceDetails>"
                  "</SectionPlaneDetails>");

  plane.resultsWindow = new KvWResultsWindow;
  plane.resultsWindow->clashDetection = true;
  // The grid's details are printed although GridMode is OFF. Only mode and width are set, so the
  // height of 100 is a default.
  plane.resultsWindow->gridDetails = new KvWGridDetails;
  plane.resultsWindow->gridDetails->mode = 1;
  plane.resultsWindow->gridDetails->width = 50;
  plane.interferenceCount = 2;
  plane.interferences = new KvWInterference[2];
  plane.interferences[0].pointCount = 2;
  // Two points take six doubles. A comma separates the coordinates, and a comma with a line break
  // separates the points.
  plane.interferences[0].pointCoordinates = new double[6]{1, 2, 3, 4, 5, 6};
  plane.interferences[0].segmentCount = 2;
  plane.interferences[0].pointsOnEachSegment = new int[2]{1, 1};
  // Three points without coordinates or segments: the count is printed as given, and the two list
  // elements are there but empty.
  plane.interferences[1].pointCount = 3;
  CLogFile::SectionPlane(&plane, 1, document);
  ExpectEntry("KvWSectionPlane", 1,
              head +
                  "<ResultWindowDetails><ClashDetection>ON</ClashDetection><GridMode>OFF</GridMode>"
                  "<GridDetails><Height>100~</Height><Width>50~</Width><Mode>KvWRelative;</Mode>"
                  "<Style>KvWLines</Style><AutomaticFiltering>OFF</AutomaticFiltering></GridDetails>"
                  "</ResultWindowDetails><InterferenceDetails><nInterferences>2</nInterferences>"
                  "<CompID>0</CompID><Color>-1,-1,-1</Color><nPoints>2</nPoints>"
                  "<PointCoord>1~,2~,3~,\n4~,5~,6~</PointCoord><nSegments>2</nSegments>"
                  "<PointsOnEachSegment>1,1</PointsOnEachSegment>"
                  "<CompID>0</CompID><Color>-1,-1,-1</Color><nPoints>3</nPoints>"
                  "<PointCoord></PointCoord><nSegments>0</nSegments>"
                  "<PointsOnEachSegment></PointsOnEachSegment>"
                  "</InterferenceDetails></SectionPlaneDetails>");
}

TEST_F(ViewEntries, TellTheViewsAndCapturesOfParts) {
  CCatV5Part part(folder.File("part.CATPart"), "");
  // The part logs to its own journal member. After the swap that is the journal ExpectEntry reads;
  // without it the entries would go elsewhere and the comparisons would fail.
  std::swap(part.journal, document.journal);
  KvWPartNamedView view;
  view.camera = camera;
  part.LogPartNamedView(view, -1);
  ExpectEntry("KvWPartNamedView", -1,
              "<Name></Name><Type>KvW_PARALLEL</Type>\n<Origin>1~,0~,0~</Origin>\n<Zenith>0~,0~,1~</Zenith>\n"
              "<Sight>0~,1~,0~</Sight>\n<Param>3~</Param><Focus>2~</Focus>");

  KvWCapture capture;
  capture.name = CopyText("C");
  capture.threeDState = true;
  // This call takes no result number, and its entry carries -1. Flags print as 1 or 0 here, not as
  // words, so of the states only ThreeDState shows 1.
  part.LogCapture(capture);
  ExpectEntry("KvWCAPTURE", -1,
              "<Name>C</Name>\n<HiddenText></HiddenText>\n"
              "<ViewSet><ViewPlane>0~,0~,0~,-1~,-1~,-1~,0~,0~,0~</ViewPlane>\n<ShiftDist>0~</ShiftDist>\n"
              "<LeaderPos>0~,0~</LeaderPos>\n<AnnotPos>0~,0~</AnnotPos>\n<AnchorPos>0</AnchorPos>\n"
              "<IsLeader>0</IsLeader>\n</ViewSet>\n<TextProperties><Font>3.5000000000000000,0,0,0</Font>\n"
              "<Font_Type></Font_Type>\n<TextColor>255,255,255</TextColor>\n"
              "<FrameColor>255,255,255</FrameColor>\n</TextProperties>\n<Visibility>KvW_SHOW</Visibility>\n"
              "<ThreeDState>1</ThreeDState>\n<ActiveViewState>0</ActiveViewState>\n"
              "<ClippingPlane>0</ClippingPlane>\n<CurrentState>0</CurrentState>\n"
              "<ManageHideShowBody>0</ManageHideShowBody>\n<LayerName></LayerName>\n<Layer>-1</Layer>\n"
              "<NamedViewId>0</NamedViewId>\n");
}

// A refused scene still prints the default name, while a refused view or section plane leaves
// nothing after its number.
TEST_F(ViewEntries, TellRefusedCalls) {
  CLogFile::ProductNamedViews(nullptr, -6200, document);
  ExpectEntry("KvWProductNamedView", -6200, "");
  CLogFile::Scenes(nullptr, -6262, document);
  ExpectEntry("KvWScene", -6262, "<EN>Default</EN>\n");
  CLogFile::SectionPlane(nullptr, -6218, document);
  ExpectEntry("KvWSectionPlane", -6218, "");
}

}  // namespace
}  // namespace norvlumo::testing
