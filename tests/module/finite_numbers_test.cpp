// Whatever number a host can choose: NaN and infinity are refused where they would be stored, and nowhere
// else.
#include <cmath>
#include <functional>

#include "norvlumo/norvlumo.h"
#include "tests/support/made_annotations.h"
#include "tests/support/made_camera.h"
#include "tests/support/release_text.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

// Each row of a table pairs a call that takes a double with the status it must return for NaN and
// both infinities, and with a good number it must accept. A test opens a document first, because
// the calls work on the session's open file, then builds lambdas that vary one number and hold the
// rest, and hands the rows to ExpectRefusals. Some tests also pass NaN or infinity where the call
// does not use the number, and expect success. ExpectSoundDocument closes and surveys the file, so
// the refused calls must have left nothing broken in it.
struct Operation {
  const char* what;
  int refusal;
  std::function<int(double number)> call;
  // A row gives its own good number where zero does not suit the call, such as 1 for a middle knot
  // that has to lie between 0 and 2.
  double good = 0;
};

void ExpectRefusals(std::initializer_list<Operation> operations) {
  for (const auto& [what, refusal, call, good] : operations) {
    // NAN and INFINITY are floats. Converting each one makes the braced list a list of doubles, as
    // the loop needs in order to deduce its type.
    for (const double bad : {double{NAN}, double{INFINITY}, -double{INFINITY}})
      EXPECT_EQ(call(bad), refusal) << what << ": " << bad;
    // Without this a call that refused everything would pass. It runs after the three refusals, so
    // they must not spoil what the call shares with them. Zero counts as success because some
    // calls return a status and others a positive id.
    EXPECT_GE(call(good), 0) << what;
  }
}

constexpr double kKnots[] = {0, 1, 2};
// The multiplicities add up to 7, which is 4 control points plus degree 2 plus 1. A change to one
// of these numbers needs a change to the pole counts in the curves and surfaces below.
constexpr int kMultiplicities[] = {3, 1, 3};
constexpr KvWVector kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};
constexpr KvWPlane kXY{{}, kX, kY};

// Makes properties with a single added one, so that the number is all that differs between a
// refused call and an accepted one. The rows for the file and for a component both use it.
KvWFileProperties Weighing(double mass) {
  KvWFileProperties properties;
  properties.addedPropertyCount = 1;
  properties.addedProperties = new KvWAddedProperty[1];
  properties.addedProperties->name = CopyText("Weight");
  properties.addedProperties->valueType = KvW_MASS;
  properties.addedProperties->value.realValue = mass;
  return properties;
}

// In session mode.
class FiniteNumbers : public ::testing::Test {
protected:
  CCatV5Module& Module() { return session_.Module(); }

  // The part is initialized before its file is created. A failed assertion here leaves just this
  // helper, not the test that called it, so the test would go on with an id that is not positive.
  void BeginPart() {
    KvWBodyProp body;
    body.bodyType = 0;
    Module().InitializeCATPart(&body, KvWV5Rx(22), true);
    id_ = Module().CreateV5File(path_.c_str(), false);
    ASSERT_GT(id_, 0);
  }
  // Closing comes first because the survey reads the file from disk by its path. Both members must
  // therefore describe the same open document, which OfProducts sees to when it changes from a
  // part to a product.
  void ExpectSoundDocument() {
    EXPECT_GE(Module().CloseV5File(id_), 0);
    EXPECT_EQ(SurveyDocument(path_)["problems"].Print(), "[]");
  }

  // The order of these members matters. The path is built from the folder, and members are
  // destroyed in reverse, so the session ends while its directory still exists.
  ScratchDirectory folder_;
  RunningSession session_;
  std::string path_ = folder_.File("a.CATPart");
  int id_ = 0;
};

TEST_F(FiniteNumbers, OfCurvesAndPoints) {
  BeginPart();
  // Varies the middle knot, the height of the third pole or the third weight. The knot row, for
  // example, calls it with (knot, 0, 1), so a refusal can come from the knot alone.
  const auto spline = [](double knot, double pole, double weight) {
    const double knots[] = {0, knot, 2}, weights[] = {1, 1, weight, 1};
    const KvWVector poles[] = {{}, kX, {1, pole, 0}, kZ};
    return CKvWBSpline3D().CreateEntity(2, 3, knots, kMultiplicities, 4, poles, weights, nullptr);
  };
  ExpectRefusals({
      {"a point", -1,
       [](double y) {
         return CKvWPoint3D().CreateEntity({0, y, 0}, nullptr);
       }},
      {"the start of a line", -1,
       [](double z) {
         return CKvWLine3D().CreateEntity({0, 1, z}, {}, nullptr);
       }},
      {"the end of a line", -1,
       [](double z) {
         // The fixed 1 in y keeps the two ends apart when z is the good number 0. The row for the
         // start of a line does the same.
         return CKvWLine3D().CreateEntity({}, {0, 1, z}, nullptr);
       }},
      {"a point on a line without end", -1,
       [](double x) {
         return CKvWLine3D().CreateEntity({x, 0, 0}, kX, KvW_INFINITELINE_ONEDIRECTION, nullptr);
       }},
      {"the direction of a line without end", -1,
       [](double x) {
         // With x at 0 the direction is still (0, 1, 0), so the good call does not fail for want
         // of a length.
         return CKvWLine3D().CreateEntity({}, {x, 1, 0}, KvW_INFINITELINE_ONEDIRECTION, nullptr);
       }},
      {"the centre of a circle", -1,
       [](double x) {
         return CKvWCircle3D().CreateEntity({x, 0, 0}, kXY, 1, 0, 90, nullptr);
       }},
      {"the plane of a circle", -1,
       [](double x) {
         return CKvWCircle3D().CreateEntity({}, {{}, {1, x, 0}, kY}, 1, 0, 90, nullptr);
       }},
      {"the centre of an ellipse", -5033,
       [](double x) {
         // Some calls refuse with a code of their own instead of -1. The rows pin the exact code,
         // so a refusal for some other reason does not pass for this one.
         return CKvWEllipse3D().CreateEntity({x, 0, 0}, kX, kY, 2, 1, 0, 90, nullptr);
       }},
      {"a knot", -1, [&](double knot) { return spline(knot, 0, 1); }, 1},
      {"a control point", -1, [&](double pole) { return spline(1, pole, 1); }},
      {"a weight", -1, [&](double weight) { return spline(1, 0, weight); }, 1},
      {"a straight segment", -1,
       [](double x) {
         // A composite curve must refuse a segment as it is added. The row looks at the result of
         // the adding call and does not go on to create the curve.
         return CKvWCompositeCurve().AddLineData(kY, {x, 0, 0});
       }},
      {"a round segment", -1,
       [](double x) {
         return CKvWCompositeCurve().AddCircleData({x, 0, 0}, kXY, 1, 0, 90);
       }},
      {"an axis system", -1,
       [](double x) {
         return CKvWAxisSystem().CreateEntity({x, 0, 0}, kX, kY, kZ, nullptr, true);
       }},
      {"the axes of an axis system", -5201,
       [](double x) {
         return CKvWAxisSystem().CreateEntity({}, {1, x, 0}, kY, kZ, nullptr, true);
       }},
  });
  // The plane's own origin is NaN here and the call must still succeed, because the circle takes
  // its centre from the first argument. The plane's directions do count, as a row above shows.
  EXPECT_GT(CKvWCircle3D().CreateEntity({}, {{NAN, 0, 0}, kX, kY}, 1, 0, 90, nullptr), 0)
      << "it has a centre";
  ExpectSoundDocument();
}

TEST_F(FiniteNumbers, OfSurfacesAndPcurves) {
  BeginPart();
  const ShapeHost host;
  const int plane = host.Plane();
  // Each direction has degree 2 and the multiplicities 3, 1, 3, which makes 4 poles, so the grid
  // holds 4 times 4, or 16. The varied knot belongs to the first direction and the second keeps
  // kKnots.
  const auto surface = [](double knot, double pole, double weight) {
    const double knots[] = {0, knot, 2};
    std::vector<double> weights(16, 1);
    std::vector<KvWVector> poles(16);
    // The spoiled weight and pole lie inside their arrays, so a check of just the first or the
    // last entry would miss them.
    weights[5] = weight;
    poles[7].y = pole;
    return CKvWBSplineSurface().CreateEntity(2, 3, knots, kMultiplicities, 2, 3, kKnots, kMultiplicities, 16,
                                             poles.data(), weights.data());
  };
  // The length matters only when the cylinder stands alone. The position is stored either way,
  // which is why the row for a bare cylinder still expects a refusal.
  const auto cylinder = [](double x, double length, bool standsAlone) {
    return CKvWCylindricalSurface().CreateEntity({{x, 0, 0}, kX, kY}, 1, 0, 1, 0, length, standsAlone,
                                                 nullptr);
  };
  // The first limits run from 0 to first and the second from 0 to second, and the second count
  // only if pcurveCount is 2. The last two arguments are NaN and infinity in every call, even
  // those that must succeed, so they must not cause a refusal.
  const auto curveOf = [&](int pcurveCount, double first, double second) {
    // Each call makes its own two lines, so no edge curve shares a pcurve with an earlier one.
    const int pcurves[] = {host.Line(plane, {}, {1, 0}), host.Line(plane, {}, {1, 0})};
    return CKvWEdgeCurve().CreateEntity(pcurveCount, pcurves, {0, first}, {0, second}, NAN, INFINITY);
  };
  const double ones[] = {1, 1, 1};
  const KvWLimit poles[] = {{0, 0}, {1, 0}, {2, 0}, {3, 0}};
  const auto nurbs = [&](const KvWLimit& limits) {
    return CKvWEdgeNURBS().CreateEntity(plane, 2, 3, kKnots, kMultiplicities, 4, poles, limits, nullptr);
  };
  ExpectRefusals({
      {"a plane", -1,
       [](double x) {
         return CKvWPlanarSurface().CreateEntity({}, kX, {x, 1, 0}, false, nullptr);
       }},
      {"a datum plane", -1,
       [](double x) {
         return CKvWPlanarSurface().CreateEntity({x, 0, 0}, kX, kY, true, nullptr);
       }},
      {"a bare cylinder", -5024, [&](double x) { return cylinder(x, 1, false); }},
      {"the length of a cylinder", -5024, [&](double length) { return cylinder(0, length, true); }, 1},
      {"a cone", -5025,
       [](double x) {
         return CKvWConicalSurface().CreateEntity({x, 0, 0}, kX, kY, kZ, 0.5, 1, 0, 1, 0, 1, false, nullptr);
       }},
      {"a sphere", -5026,
       [](double x) {
         return CKvWSphericalSurface().CreateEntity({}, kX, kY, {0, x, 1}, 1, 0, 1, 0, 1, false, nullptr);
       }},
      {"a torus", -5027,
       [](double x) {
         return CKvWToroidalSurface().CreateEntity({0, 0, x}, kX, kY, kZ, 2, 1, 0, 1, 0, 1, false, nullptr,
                                                   false);
       }},
      {"a knot", -1, [&](double knot) { return surface(knot, 0, 1); }, 1},
      {"a control point", -1, [&](double pole) { return surface(1, pole, 1); }},
      {"a weight", -1, [&](double weight) { return surface(1, 0, weight); }, 1},
      {"the origin of a pcurve", -1,
       [&](double u) {
         return CKvWEdgeLine().CreateEntity(plane, {u, 0}, {1, 0}, {0, 1}, 1);
       }},
      {"the scale of a pcurve", -1,
       [&](double scale) {
         return CKvWEdgeLine().CreateEntity(plane, {}, {1, 0}, {0, 1}, scale);
       },
       1},
      {"the centre of an arc", -1,
       [&](double u) {
         return CKvWEdgeArc().CreateEntity(plane, {u, 0}, {1, 1}, 1, {0, 1}, 1);
       }},
      {"a point of a spline", -1,
       [&](double u) {
         const double us[] = {0, u, 2};
         // The temporary array of multiplicities lives until the end of the whole expression, so
         // its pointer is valid throughout the call.
         return CKvWEdgeSpline().CreateEntity(plane, 3, 3, kKnots, std::array{4, 2, 4}.data(), 3, us, ones,
                                              ones, ones);
       }},
      {"the limits of a B-spline", -1,
       [&](double end) {
         // The good end of 1 gives limits from 0 to 1, within the knots 0 to 2. An end of 0 would
         // leave the range empty.
         return nurbs({0, end});
       },
       1},
      {"the limits of an edge curve", -1, [&](double end) { return curveOf(1, end, 1); }, 1},
      {"its limits on the second pcurve", -1, [&](double end) { return curveOf(2, 1, end); }, 1},
  });
  // The same NaN is refused in the row above, where two pcurves are passed. Here the count is 1,
  // so the second limits go unread.
  EXPECT_GT(curveOf(1, 1, NAN), 0) << "it has no second pcurve";
  EXPECT_GT(cylinder(0, INFINITY, false), 0) << "it ends with its faces";
}

TEST_F(FiniteNumbers, OfParametersAndCameras) {
  BeginPart();
  CKvWPoint3D point;
  CKvWLine3D line;
  ASSERT_GT(line.CreateEntity({}, kX, nullptr), 0);
  int count = 0;
  // Fills the real and the integer array both, so that the type alone decides which value is used.
  // The last check of this test rests on that.
  const auto parameter = [&](int type, double value, double end) {
    KvWParameter made;
    // The counter gives Parameter0, Parameter1 and so on, so no attempt can fail because an
    // earlier one has taken its name.
    made.name = CopyText(("Parameter" + std::to_string(count++)).c_str());
    made.type = type;
    made.values.valueCount = made.currentValue = 1;
    made.values.realValues = new double[1]{value};
    made.values.integerValues = new int[1]{7};
    made.hasRange = true;
    // The row for the range must accept an upper bound of 0 although the integer is 7. The call
    // refuses a bound that is not finite, not a value that exceeds it.
    made.rangeUpperBound = end;
    return made;
  };
  KvWCamera camera{.focus = 1, .param = 1, .origin = {}, .sight = kX, .zenith = kZ};
  // A pointer to a member picks the field to spoil. The change is made to a copy, so the camera
  // that the other rows use stays good.
  const auto view = [&](double KvWCamera::*number, double value) {
    KvWCamera changed = camera;
    changed.*number = value;
    return Module().SetDefaultCameraView(&changed);
  };
  ExpectRefusals({
      {"a parameter", -13000,
       [&](double value) { return line.SetParameter(parameter(KvW_LENGTH, value, 9)); }},
      {"an added property", -5018, [&](double value) { return Module().SetFileProperties(Weighing(value)); }},
      {"the range of a parameter", -13000,
       [&](double end) { return line.SetParameter(parameter(KvW_INTEGER, 0, end)); }},
      {"a parameter of a body", -13000,
       [&](double value) { return Module().SetBodyLevelParameter(parameter(KvW_REAL, value, 9), 1); }},
      {"a parameter of the part", -13000,
       [&](double value) {
         KvWParameter made = parameter(KvW_REAL, value, 9);
         return Module().SetParameterDetails({&made, 1});
       }},
      {"a camera's parameter", -1, [&](double value) { return view(&KvWCamera::param, value); }, 1},
      {"its place", -1,
       [&](double x) {
         KvWPartNamedView named;
         named.camera = camera;
         named.camera.origin.x = x;
         return Module().CreateNamedView(&named);
       }},
      {"its sight", -6202,
       [&](double y) {
         KvWCamera turned = camera;
         // The good number 0 leaves the sight along x and at right angles to the zenith. Anything
         // not finite here has a code of its own, unlike the other numbers of a camera.
         turned.sight.y = y;
         return Module().SetDefaultCameraView(&turned);
       }},
  });
  // The parameter is an integer, so the NaN in its real array is not stored and the call returns
  // 0.
  EXPECT_EQ(line.SetParameter(parameter(KvW_INTEGER, NAN, 9)), 0) << "its value is the integer";
  ExpectSoundDocument();
}

TEST_F(FiniteNumbers, OfBodies) {
  BeginPart();
  Module().EnableVisualization();
  const ShapeHost host;
  // All four calls of a row use the same id, three to be refused and one to succeed, so a refusal
  // must not use up the shell or the lump.
  const int sheet = host.Shell(host.Faces(Box(0)), false),
            lump = host.Lump({host.Shell(host.Faces(Box(50)))});
  ExpectRefusals({
      {"the box of a sheet", -1,
       [&](double x) {
         const KvWBoundingBox box{{0, 0, x}, {10, 10, 10}};
         return CKvWSheetBody().CreateEntity(1, &sheet, &box, nullptr);
       }},
      {"the box of a solid", -1,
       [&](double x) {
         // The good number is 10 because 0 would make the upper corner level with the lower one in
         // y.
         const KvWBoundingBox box{{0, 0, 0}, {10, x, 10}};
         return CKvWSolidBody().CreateEntity(1, &lump, &box, nullptr, false);
       },
       10},
      {"the sphere around all", -5004,
       [&](double x) {
         // The sphere holds floats, and the cast keeps NaN and infinity as they are.
         return Module().SetBoundingSphere({9, {static_cast<float>(x), 0, 0}});
       }},
  });
  ExpectSoundDocument();
}

TEST_F(FiniteNumbers, OfAnnotations) {
  BeginPart();
  CKvWPoint3D point;
  // The annotations are hung on this point, and the datum must be in place before the rows run,
  // because the one for a datum target looks up the id of label A.
  ASSERT_GT(point.CreateEntity({}, nullptr), 0);
  KvWDrwDatumElement datum = MakeDatum();
  ASSERT_GT(point.SetAnnotation(&datum), 0);
  const auto text = [&](auto spoil) {
    // The inner lambda runs after text has returned, from within ExpectRefusals, so it holds spoil
    // by copy. A reference would dangle.
    return [this, spoil](double x) {
      KvWDrwText made = MakeText();
      spoil(made, x);
      return Module().SetAnnotation(&made);
    };
  };
  const auto leader = [&](auto spoil) {
    return text([spoil](KvWDrwText& made, double x) {
      // The leaders are set before spoil runs, because it writes into the first of them.
      SetLeaders(made.viewSet, LeaderTree());
      spoil(made.viewSet.leaders.leaders[0], x);
    });
  };
  ExpectRefusals({
      {"its plane", -1, text([](auto& made, double x) { made.viewSet.viewPlane.origin.x = x; })},
      {"its position", -1, text([](auto& made, double x) { made.viewSet.annotPos[1] = x; })},
      {"where its leader begins", -1, text([](auto& made, double x) { made.viewSet.leaderPos[0] = x; })},
      {"where its second leader begins, which has no points", -1, text([](auto& made, double x) {
         // The second leader is empty, yet its beginning is kept separately in leaderPos, so a bad
         // number there must be refused all the same.
         SetLeaders(made.viewSet, {MakeLeader(2), KvWLeader()});
         made.viewSet.leaderPos[1] = x;
       })},
      {"its distance from the plane", -1, text([](auto& made, double x) { made.viewSet.shiftDist = x; })},
      {"its font", -1, text([](auto& made, double x) { made.textProperties.fontSize = x; }), 5},
      {"a leader", -5087, leader([](KvWLeader& made, double x) { made.xValues[1] = x; })},
      {"the gap of a leader", -5087, leader([](KvWLeader& made, double x) { made.gaps[1] = x; })},
      {"a leader of a leader", -5087,
       leader([](KvWLeader& made, double x) { made.children[1].yValues[2] = x; })},
      {"a roughness symbol", -1,
       [&](double x) {
         KvWDrwRoughness made = MakeRoughness();
         made.viewSet.leaderPos[1] = x;
         return Module().SetAnnotation(&made);
       }},
      {"a datum target", -1,
       [&](double x) {
         KvWDrwDatumTarget made = MakeSemanticTarget(Module().GetDatumElementID("A"));
         made.semantic.dimensions[1] = x;
         return point.SetAnnotation(&made);
       },
       4},
      {"the plane of a capture", -1,
       [&](double x) {
         KvWCapture made;
         made.viewSet.viewPlane = {{0, x, 0}, kX, kY};
         return Module().CreateCapture(&made);
       }},
      {"the position of a capture", -1,
       [&](double x) {
         KvWCapture made;
         made.viewSet.annotPos[0] = x;
         return Module().CreateCapture(&made);
       }},
  });
  // With isLeader false the same field that a row above refuses is not used, so NaN must be
  // accepted.
  const auto unused = text([](auto& made, double x) {
    made.viewSet.isLeader = false;
    made.viewSet.leaderPos[0] = x;
  });
  EXPECT_GE(unused(NAN), 0) << "it has no leader";
  ExpectSoundDocument();
}

TEST_F(FiniteNumbers, OfProducts) {
  BeginPart();
  // The part is closed so that it can serve as a component of the product, which takes over id_.
  ASSERT_GE(Module().CloseV5File(id_), 0);
  // The exchange hands the part's path to the rows and leaves the product's path in path_, where
  // ExpectSoundDocument will look.
  const std::string part = std::exchange(path_, folder_.File("a.CATProduct"));
  Module().ProcessScenes();
  Module().InitializeCATProduct(KvWV5Rx(22));
  id_ = Module().CreateV5File(path_.c_str(), false);
  ASSERT_GT(id_, 0);
  // The elements come in four groups of four. Element 12 holds x, the first number of the
  // translation, and element 3 holds last, which belongs to the final column.
  const auto placement = [](double x, double last) {
    return KvWTransform{{1, 0, 0, last, 0, 1, 0, 0, 0, 0, 1, 0, x, 0, 0, 1}};
  };
  const auto section = [&](auto spoil) {
    KvWSectionPlane plane;
    plane.resultsWindow = new KvWResultsWindow;
    plane.resultsWindow->gridMode = true;
    plane.resultsWindow->gridDetails = new KvWGridDetails;
    plane.interferenceCount = 1;
    plane.interferences = new KvWInterference[1];
    KvWInterference& cut = plane.interferences[0];
    cut.componentId = cut.segmentCount = 1;
    // The counts must agree with the arrays: one segment of 2 points needs 6 coordinates, so index
    // 5 in the row for the results is z of the second point.
    cut.pointCount = 2;
    cut.pointsOnEachSegment = new int[1]{2};
    cut.pointCoordinates = new double[6]{};
    // This comes last because the rows reach into the nested arrays made above.
    spoil(plane);
    return Module().CreateSection(&plane);
  };
  const std::string drawing = folder_.File("a.igs");
  // The file has to exist before it is added as a component, whose id the row for a property then
  // uses.
  WriteWholeFile(drawing, "S");
  const int neutral = Module().AddExistingComponent(drawing.c_str(), nullptr, 0);
  ExpectRefusals({
      {"the place of a component", -1,
       [&](double x) {
         const KvWTransform matrix = placement(x, 0);
         return Module().AddExistingComponent(part.c_str(), &matrix, 0);
       }},
      {"the place of a component in a scene", -1,
       [&](double x) {
         KvWScene scene;
         scene.camera = new KvWCamera(kPlainCamera);
         // Both counts are 1 to match the single image byte and the single component allocated
         // below.
         scene.imageSize = scene.componentCount = 1;
         scene.imageBytes = new unsigned char[1]();
         scene.components = new KvWSceneComp[1];
         scene.components->componentId = 1;
         scene.components->targetComponent = true;
         scene.components->transformation = new KvWTransform(placement(x, 0));
         return Module().CreateScene(&scene);
       }},
      {"a property of a component", -1,
       [&](double value) {
         const KvWFileProperties properties = Weighing(value);
         return Module().SetComponentProductProp(neutral, &properties);
       }},
      {"an attribute of an instance", -11001,
       [&](double value) {
         NORVLUMOExtension::SPECAttributeType attribute;
         attribute.name = "_VKL_PDM_Price";
         attribute.type = 1;
         attribute.real = value;
         return NORVLUMOExtension::AddInstanceSpecAttribute(1, &attribute);
       }},
      {"the place of a section", -1,
       [&](double x) { return section([&](KvWSectionPlane& plane) { plane.origin.x = x; }); }},
      {"its directions", -6215,
       [&](double x) { return section([&](KvWSectionPlane& plane) { plane.uDirection.x = x; }); }},
      {"its thickness", -1,
       [&](double size) { return section([&](KvWSectionPlane& plane) { plane.thickness = size; }); }},
      {"its results", -1,
       [&](double x) {
         return section([&](KvWSectionPlane& plane) { plane.interferences->pointCoordinates[5] = x; });
       }},
  });
  // The NaN lands in element 3 while x is 0, so the call must succeed. In the rows above x is the
  // bad number and it must fail.
  const KvWTransform matrix = placement(0, NAN);
  EXPECT_GT(Module().AddExistingComponent(part.c_str(), &matrix, 0), 0) << "the last column is not stored";
  ExpectSoundDocument();
}

TEST_F(FiniteNumbers, OfRepresentations) {
  Module().InitializeCATCGR(KvWV5Rx(22), true);
  Module().CreateV5File(folder_.File("a.cgr").c_str(), false);
  KvWRepCollection root;
  root.SetAsRootRep();
  const auto plane = [&](auto spoil) {
    KvWCGRViewPlane made;
    // Each axis line gets 2 points of 2 floats, so index 3, which a row spoils, is the last number
    // of the line.
    for (KvWCGR2DPolyLine& line : made.axisLines) {
      line.pointCount = 2;
      line.points = new float[4]{};
    }
    spoil(made);
    return root.CreateCGRViewPlane(&made);
  };
  ExpectRefusals({
      {"the place of a collection", -1,
       [&](double x) {
         KvWTransform matrix{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, 0, 0, 1}};
         return root.SetTransformationMatrix(&matrix);
       }},
      {"the sphere around it", -1,
       [&](double x) {
         // Here the bad number is the sphere's first member and the centre is zero. OfBodies
         // spoils the centre instead.
         KvWBoundingSphere sphere{static_cast<float>(x), {}};
         return root.SetBoundingSphere(&sphere);
       }},
      {"the place of a view plane", -1,
       [&](double x) {
         return plane(
             [&](KvWCGRViewPlane& made) { made.firstTransformation.elements[12] = static_cast<float>(x); });
       }},
      {"its axes", -1,
       [&](double x) {
         return plane([&](KvWCGRViewPlane& made) { made.axisLines[2].points[3] = static_cast<float>(x); });
       }},
      {"its frame", -1,
       [&](double x) {
         return plane([&](KvWCGRViewPlane& made) { made.frame.topRight[1] = static_cast<float>(x); });
       }},
      {"an arc of an annotation", -1,
       [&](double x) {
         KvWCGRAnnotation made;
         made.annotationType = made.viewPlaneId = made.primitiveCount = 1;
         auto* arc = new KvWCGR2DArcCircle;
         arc->center[1] = static_cast<float>(x);
         // The array holds pointers, and its length of one must match primitiveCount.
         made.primitives = new KvWCGRGraphicPrimitive* [1] { arc };
         return root.SetAnnotation(0, &made);
       }},
  });
}

}  // namespace
}  // namespace norvlumo::testing
