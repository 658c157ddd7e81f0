/*
 * Checks the entries for view planes and annotations of a CGR document, and the error numbers that
 * take the place of a result when a call is refused. The structures are logged nearly untouched,
 * so most of the expected text consists of their default values, which the constants below hold.
 * Annotations refer to view planes by number, so the document needs its list of planes before an
 * annotation is logged. The release of the document decides whether either is accepted.
 */
#include "norvlumo/journal/log_file.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

// Sixteen numbers with six decimals, parted by commas without blanks: the value of a transform
// that nobody set.
constexpr char kIdentity[] =
    "1.000000,0.000000,0.000000,0.000000,0.000000,1.000000,0.000000,0.000000,"
    "0.000000,0.000000,1.000000,0.000000,0.000000,0.000000,0.000000,1.000000";
// A radius of -1 is what an untouched sphere holds.
constexpr char kSphere[] =
    "<BodyBoundingSphereData><Radius>-1.000000</Radius><X>0.000000</X><Y>0.000000</Y><Z>0.000000</Z>"
    "</BodyBoundingSphereData>";
// It stops before the size, because view planes and annotations tag the size and the symbol
// differently.
constexpr char kArrow[] =
    "<Angle>22.500000</Angle><Direction1>0.000000</Direction1><Direction2>0.000000</Direction2>"
    "<Point1>0.000000</Point1><Point2>0.000000</Point2>";

class CgrAnnotationEntries : public JournalTest {
protected:
  // The last test shows that R13 gets -6220, so the release is raised before each test.
  CgrAnnotationEntries() { document.cgrRelease = kR14; }
};

// Arrows and axes take turns, and the frame is told even when it is not shown.
TEST_F(CgrAnnotationEntries, TellViewPlanes) {
  KvWCGRViewPlane plane;
  plane.isViewFrame = false;
  // Only the second of the three axes gets a point, two floats long. The others must show a count
  // of 0 and leave out the Points element.
  plane.axisLines[1].pointCount = 1;
  plane.axisLines[1].points = new float[2]{1, 2};
  const std::string head = std::string("<IsViewFrame>No</IsViewFrame><TransMatrix1>") + kIdentity +
                           "</TransMatrix1><TransMatrix2>" + kIdentity + "</TransMatrix2>";
  const std::string arrow = std::string("<ArrowSymbolDetails>") + kArrow +
                            "<Size>2.000000</Size><Symbol>0</Symbol></ArrowSymbolDetails>";
  const std::string axis = "<AxisLineData><LineType>0</LineType><nPoints>0</nPoints></AxisLineData>";
  const std::string tail =
      std::string(
          "<RectFrame><BottomLeft>0.000000,0.000000</BottomLeft>"
          "<TopRight>0.000000,0.000000</TopRight><Color>255,255,255</Color></RectFrame>") +
      kSphere + "</AnnotViewPlaneData>";
  CLogFile::CGRAnnotViewPlane(&plane, 1, document);
  ExpectEntry("KvWCGRViewPlane", 1,
              "<AnnotViewPlaneData><IsAxisLines>Yes</IsAxisLines>" + head + arrow + axis + arrow +
                  "<AxisLineData><LineType>0</LineType><nPoints>1</nPoints>"
                  "<Points>1.000000,2.000000</Points></AxisLineData>" +
                  arrow + axis + tail);
  // All three axes disappear, even the one with a point, while the three arrows stay.
  plane.isAxisLines = false;
  CLogFile::CGRAnnotViewPlane(&plane, 2, document);
  ExpectEntry("KvWCGRViewPlane", 2,
              "<AnnotViewPlaneData><IsAxisLines>No</IsAxisLines>" + head + arrow + arrow + arrow + tail);
}

TEST_F(CgrAnnotationEntries, TellAnnotations) {
  // Numbers of view planes start at 1, so two planes make 2 the highest valid one.
  document.cgrViewPlanes.resize(2);
  KvWCGRAnnotation annotation;
  annotation.annotationType = 1;
  annotation.viewPlaneId = 2;
  annotation.primitiveCount = 3;
  // The null in the middle is counted but not described: numGPS says 3, and two colours follow,
  // the default white and 1,2,3.
  annotation.primitives =
      new KvWCGRGraphicPrimitive* [3] { new KvWCGR2DRectangle, nullptr, new KvWCGR2DArcCircle };
  annotation.primitives[2]->color = {1, 2, 3};
  CLogFile::CGRAnnotation(&annotation, 0, document);
  const std::string head =
      std::string(
          "<AnnotationData><numGPS>3</numGPS><GraphicPrimiData><Color>255,255,255</Color>"
          "</GraphicPrimiData><GraphicPrimiData><Color>1,2,3</Color></GraphicPrimiData>"
          "<Annottype>1</Annottype>") +
      kSphere + "<Transform>" + kIdentity + "</Transform>";
  // Without shapes and leaders, the blocks for frame and leaders are missing altogether instead of
  // being empty.
  ExpectEntry("KvWCGRAnnotation", 0, head + "<ViewPlaneID>2</ViewPlaneID></AnnotationData>");

  annotation.frame.shapeCount = 1;
  annotation.frame.shapes = new KvWCGRGraphicPrimitive* [1] { new KvWCGR2DRectangle };
  // The first leader has no points, and its line then tells neither points nor a colour. The
  // second has one point and tells both. An arrow follows each line in either case.
  annotation.leaderCount = 2;
  annotation.leaders = new KvWCGRLeader[2];
  annotation.leaders[1].line.pointCount = 1;
  annotation.leaders[1].line.points = new float[2]{1, 2};
  const std::string arrow = std::string("<ArrowSymbolData>") + kArrow +
                            "<Size_in_mm>2.000000</Size_in_mm><SymbolType>0</SymbolType>"
                            "<Color>255,255,255</Color></ArrowSymbolData>";
  CLogFile::CGRAnnotation(&annotation, 0, document);
  ExpectEntry("KvWCGRAnnotation", 0,
              head +
                  "<FrameData><numShape>1</numShape><Color>255,255,255</Color></FrameData><LeaderData>"
                  "<numLeader>2</numLeader><LineData><LineType>0</LineType><numNBPoints>0</numNBPoints>"
                  "</LineData>" +
                  arrow +
                  "<LineData><LineType>0</LineType><numNBPoints>1</numNBPoints>"
                  "<Points>1.000000,2.000000</Points><Color>255,255,255</Color></LineData>" +
                  arrow + "</LeaderData><ViewPlaneID>2</ViewPlaneID></AnnotationData>");
}

TEST_F(CgrAnnotationEntries, TellWhyACallWasRefused) {
  const KvWCGRViewPlane plane;
  KvWCGRAnnotation annotation;
  // The error number stands where the result would be, and the text of the entry is empty.
  CLogFile::CGRAnnotViewPlane(nullptr, 1, document);
  ExpectEntry("KvWCGRViewPlane", -5302, "");
  CLogFile::CGRAnnotation(nullptr, 0, document);
  ExpectEntry("KvWCGRAnnotation", -5303, "");
  document.cgrViewPlanes.resize(2);
  // With two planes the valid numbers are 1 and 2, so these are a negative one, the one just below
  // and the one just above.
  for (const int viewPlane : {-1, 0, 3}) {
    annotation.viewPlaneId = viewPlane;
    CLogFile::CGRAnnotation(&annotation, 0, document);
    ExpectEntry("KvWCGRAnnotation", -5304, "");
  }
  // The release is looked at first: a valid plane is refused, and a null annotation gives -6220
  // here instead of the -5303 from above.
  document.cgrRelease = kR13;
  CLogFile::CGRAnnotViewPlane(&plane, 1, document);
  ExpectEntry("KvWCGRViewPlane", -6220, "");
  CLogFile::CGRAnnotation(nullptr, 0, document);
  ExpectEntry("KvWCGRAnnotation", -6220, "");
}

}  // namespace
}  // namespace norvlumo::testing
