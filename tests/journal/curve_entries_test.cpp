/*
 * Calls the curve writers one at a time and compares the whole journal entry that comes out. A
 * writer appends one entry to the journal, and the ExpectEntry after it reads just the new text
 * and raises its own entry number, so the two have to stay in pairs and in order. Expected numbers
 * use ~ for a point and sixteen zeros. The last test leaves the journal aside and checks how a
 * curve parameter is split into a knot span and a place inside that span.
 */
#include <limits>

#include "norvlumo/journal/log_file.h"
#include "norvlumo/journal/segment_entries.h"
#include "tests/journal/journal_test.h"

namespace norvlumo::testing {
namespace {

// Evenly spaced by one, so a distance into a span and a fraction of it are the same number.
// EdgeSpline below also borrows the array for coordinates.
constexpr double kKnots[] = {0, 1, 2, 3};
// These add up to six, which at degree 1 would go with four control points. The entries below pass
// two or one, since the writers repeat what they are given without matching the counts.
constexpr int kMultiplicities[] = {2, 1, 1, 2};
constexpr double kWeights[] = {1, 0.5};

using CurveEntries = JournalTest;

TEST_F(CurveEntries, TellPointsAxesAndLines) {
  // Names go into the entry as they are: < and & are not escaped.
  CLogFile::Point3D({1, 2, 3}, "A<&", 7, document);
  ExpectEntry("CKvWPoint3D", 7, "<EN>A<&</EN>\n<Coord>1~,2~,3~</Coord>");
  // A null name becomes Default, and a negative id such as an error code is told like any other.
  CLogFile::AxisSystem(kOrigin, kX, kY, kZ, nullptr, -5201, document);
  ExpectEntry("CKvWAxisSystem", -5201,
              "<EN>Default</EN>\n"
              "<Or>0~,0~,0~</Or><XDir>1~,0~,0~</XDir><YDir>0~,1~,0~</YDir><ZDir>0~,0~,1~</ZDir>");
  CLogFile::Line3D(kOrigin, kX, "", 8, document);
  ExpectEntry("CKvWLine3D", 8, "<EN></EN>\n<StPt>0~,0~,0~</StPt><EdPt>1~,0~,0~</EdPt>");
  // With the infinite flag the second vector is told as Dir instead of EdPt. Leaving out the type
  // means both directions.
  CLogFile::Line3D(kOrigin, kX, "L", 9, document, true);
  ExpectEntry("CKvWLine3D", 9,
              "<EN>L</EN>\n<StPt>0~,0~,0~</StPt><Dir>1~,0~,0~</Dir>"
              "<KvW_InfiniteLineType>KvW_INFINITELINE_BOTHDIRECTION</KvW_InfiniteLineType>");
  CLogFile::Line3D(kOrigin, kX, "L", 9, document, true, KvW_InfiniteLineType{2});
  ExpectEntry("CKvWLine3D", 9,
              "<EN>L</EN>\n<StPt>0~,0~,0~</StPt><Dir>1~,0~,0~</Dir>"
              "<KvW_InfiniteLineType>KvW_INFINITELINE_ONEDIRECTION</KvW_InfiniteLineType>");
}

// A circle's limits are arc lengths, an ellipse's the angles as they came.
TEST_F(CurveEntries, TellCirclesAndEllipses) {
  // The limits are degrees turned into arc length: 90 degrees is pi/2, times the radius 2 gives
  // 3.14159. The centre comes from the first argument, so the 9,9,9 in the plane must not show up.
  CLogFile::Circle3D(kOrigin, {{9, 9, 9}, kX, kY}, 2, 0, 90, "C", 1, document);
  ExpectEntry("CKvWCircle3D", 1,
              "<EN>C</EN>\n<Cent>0~,0~,0~</Cent><u>1~,0~,0~</u><v>0~,1~,0~</v><Rad>2~</Rad>"
              "<StAn>0~</StAn><EdAn>3.1415926535897931</EdAn>");
  CLogFile::Ellipse3D(kOrigin, kX, kY, 4, 2, 90, 180, "E", 2, document);
  ExpectEntry("CKvWEllipse3D", 2,
              "<EN>E</EN>\n<Cent>0~,0~,0~</Cent><u>1~,0~,0~</u><v>0~,1~,0~</v><MajorRad>4~</MajorRad>"
              "<MinorRad>2~</MinorRad><StAn>90~</StAn><EdAn>180~</EdAn>");
}

TEST_F(CurveEntries, TellBSplinesAndCompositeCurves) {
  const KvWVector points[] = {kX, kY};
  // Weights decide whether the curve is rational: with them Rat is 1 and Wght follows.
  CLogFile::BSpline(1, 4, kKnots, kMultiplicities, 2, points, kWeights, "B", 3, document);
  ExpectEntry("CKvWBSpline3D", 3,
              "<EN>B</EN>\n<Deg>1</Deg><nKn>4</nKn><Kn>0~,1~,2~,3~</Kn><Mult>2,1,1,2</Mult><nCtPt>2</nCtPt>"
              "<CtPt>1~,0~,0~,0~,1~,0~</CtPt><Rat>1</Rat><Wght>1~,0.5000000000000000</Wght>");
  // Null arrays keep their counts but give empty lists, and without weights Rat is 0 and Wght is
  // left out.
  CLogFile::BSpline(3, 5, nullptr, nullptr, 4, nullptr, nullptr, nullptr, -5022, document);
  ExpectEntry("CKvWBSpline3D", -5022,
              "<EN>Default</EN>\n"
              "<Deg>3</Deg><nKn>5</nKn><Kn></Kn><Mult></Mult><nCtPt>4</nCtPt><CtPt></CtPt><Rat>0</Rat>");
  CLogFile::CompositeCurve3D(nullptr, true, 4, document);
  ExpectEntry("CKvWCompositeCurve", 4, "<EN>Default</EN>\n<IsClosed>1</IsClosed>");
}

TEST_F(CurveEntries, TellTheSegmentsOfCompositeCurves) {
  // Segments take neither name nor id, so their entries carry Default and -1, and the type has the
  // composite curve in front.
  JournalLineSegment(document, kOrigin, kX);
  ExpectEntry("CKvWCompositeCurve::CKvWLine3D", -1,
              "<EN>Default</EN>\n<StPt>0~,0~,0~</StPt><EdPt>1~,0~,0~</EdPt>");
  // Unlike in Circle3D, the limits stay as given: 3 is neither read as degrees nor multiplied by
  // the radius 2.
  JournalCircleSegment(document, kOrigin, kX, kY, 2, {0, 3});
  ExpectEntry("CKvWCompositeCurve::CKvWCircle3D", -1,
              "<EN>Default</EN>\n<Cent>0~,0~,0~</Cent><u>1~,0~,0~</u><v>0~,1~,0~</v><Rad>2~</Rad>"
              "<StAn>0~</StAn><EdAn>3~</EdAn>");
  // The radii are MajRad and MinRad here, but MajorRad and MinorRad in the entry of a free
  // ellipse.
  JournalEllipseSegment(document, kOrigin, kX, kY, 4, 2, {0, 3});
  ExpectEntry("CKvWCompositeCurve::CKvWEllipse3D", -1,
              "<EN>Default</EN>\n<Cent>0~,0~,0~</Cent><u>1~,0~,0~</u><v>0~,1~,0~</v><MajRad>4~</MajRad>"
              "<MinRad>2~</MinRad><StAn>0~</StAn><EdAn>3~</EdAn>");
  JournalBSplineSegment(document, 1, 1, kKnots, kMultiplicities, 1, &kX, nullptr);
  ExpectEntry("CKvWCompositeCurve::CKvWBSpline3D", -1,
              "<EN>Default</EN>\n<Deg>1</Deg><nKn>1</nKn><Kn>0~</Kn><Mult>2</Mult><nCtPt>1</nCtPt>"
              "<CtPt>1~,0~,0~</CtPt><Rat>0</Rat>");
}

TEST_F(CurveEntries, TellCurvesOnSurfaces) {
  CLogFile::EdgeLine(5, {0, 1}, {1, 0}, {0, 9}, 2, 10, document);
  ExpectEntry("CKvWEdgeLine", 10,
              "<Surf>5</Surf><Org>0~,1~</Org><Dir>1~,0~</Dir><Dist>0~,9~</Dist><Scl>2~</Scl>");
  // The angles are multiplied by the radius, without a conversion from degrees: 1.5 times 2 gives
  // 3.
  CLogFile::EdgeArc(5, {0, 1}, {1, 1}, 2, {0, 1.5}, 1, 11, document);
  ExpectEntry("CKvWEdgeArc", 11,
              "<Surf>5</Surf><Cent>0~,1~</Cent><UV>1~,1~</UV><Rad>2~</Rad><Ang>0~,3~</Ang><Scl>1~</Scl>");
  // U and V come as separate arrays. The missing V tangents leave an empty Tan_V, while Tan_U is
  // still filled.
  CLogFile::EdgeSpline(5, 3, 2, kKnots, kMultiplicities, 2, kWeights, kKnots, kKnots, nullptr, 12, document);
  ExpectEntry("CKvWEdgeSpline", 12,
              "<Surf>5</Surf><Deg>3</Deg><nKn>2</nKn><Kn>0~,1~</Kn><Mults>2,1</Mults><nCtPt>2</nCtPt>"
              "<Pt_U>1~,0.5000000000000000</Pt_U><Pt_V>0~,1~</Pt_V><Tan_U>0~,1~</Tan_U><Tan_V></Tan_V>");
  const KvWLimit points[] = {{0, 1}, {2, 3}};
  // Both limits are split as KnotSpans expects: 0.5 lies in span 1 at 0.5, and 3, the last knot,
  // ends span 3 at 1. So limSeg is 1,3 and lmts is 0.5,1.
  CLogFile::EdgeNURBS(5, 1, 4, kKnots, kMultiplicities, 2, points, kWeights, {0.5, 3}, 13, document);
  ExpectEntry("CKvWEdgeNURBS", 13,
              "<Surf>5</Surf><Deg>1</Deg><nKn>4</nKn><Kn>0~,1~,2~,3~</Kn><Mults>2,1,1,2</Mults>"
              "<nCtPt>2</nCtPt><CtPt>0~,1~,2~,3~</CtPt><Rat>1</Rat><Wght>1~,0.5000000000000000</Wght>"
              "<limSeg>1~,3~</limSeg><lmts>0.5000000000000000,1~</lmts>");
  // Without knots there is no span to find, so the same limits come out as zeros.
  CLogFile::EdgeNURBS(5, 1, 4, nullptr, nullptr, 2, nullptr, nullptr, {0.5, 3}, -1, document);
  ExpectEntry("CKvWEdgeNURBS", -1,
              "<Surf>5</Surf><Deg>1</Deg><nKn>4</nKn><Kn></Kn><Mults></Mults><nCtPt>2</nCtPt><CtPt></CtPt>"
              "<Rat>0</Rat><limSeg>0~,0~</limSeg><lmts>0~,0~</lmts>");
}

TEST_F(CurveEntries, TellEdgeCurvesAndTheirPoints) {
  const int curves[] = {7, 9};
  CLogFile::EdgeCurve(2, curves, {0, 1}, {2, 3}, 0.5, 0.25, 14, document);
  ExpectEntry("CKvWEdgeCurve", 14,
              "<nP>2</nP><PC>7,9</PC><CL1>0~,1~</CL1><CL2>2~,3~</CL2><Gap>0.5000000000000000</Gap>"
              "<Tol>0.2500000000000000</Tol>");
  // The optional last argument is a further curve id. It goes in front of the others and raises
  // the count, so 7,9 becomes 5,7,9 and nP is 3.
  CLogFile::EdgeCurve(2, curves, {}, {}, 0, 0, 14, document, 5);
  ExpectEntry("CKvWEdgeCurve", 14,
              "<nP>3</nP><PC>5,7,9</PC><CL1>0~,0~</CL1><CL2>0~,0~</CL2><Gap>0~</Gap><Tol>0~</Tol>");
  CLogFile::POEC(14, 15, document);
  ExpectEntry("CKvWPOEC", 15, "<EC>14</EC>");
}

TEST(KnotSpans, HoldEveryParameter) {
  // An inner knot belongs to the span it opens, so 1.0 is span 2 at 0. The last knot has no span
  // to open and ends the last one. Parameters outside are held at the nearest end, and NaN is
  // treated like one past the end.
  struct {
    double parameter;
    int knotCount;
    // Counted from 1; 0 means there is no span, as with fewer than two knots.
    int span;
    double local;
  } const cases[] = {
      {0.5, 4, 1, 0.5},
      {1.0, 4, 2, 0.0},
      {2.25, 4, 3, 0.25},
      {-1.0, 4, 1, 0.0},
      {3.0, 4, 3, 1.0},
      {7.5, 4, 3, 1.0},
      {std::numeric_limits<double>::quiet_NaN(), 4, 3, 1.0},
      {0.5, 1, 0, 0.0},
      {0.5, 0, 0, 0.0},
      {0.5, -3, 0, 0.0},
  };
  for (const auto& [parameter, knotCount, span, local] : cases) {
    // A value that no case expects, so a call that left the place unwritten would fail, also when
    // there is no span.
    double found = 99.0;
    EXPECT_EQ(CLogFile::tmpGetSegmentAndParamFromGlobalParam(parameter, &found, knotCount, kKnots), span);
    EXPECT_EQ(found, local) << parameter << " in " << knotCount;
  }
}

}  // namespace
}  // namespace norvlumo::testing
