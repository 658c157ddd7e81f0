// The hosts that weigh and convert parts, run as their users run them.
#include <gmock/gmock.h>

#include <cstdlib>
#include <functional>

#include "norvlumo/format/geometry_types.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/support/host_mesh.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

using ::testing::ContainsRegex;
using ::testing::HasSubstr;
using ::testing::Not;
using ::testing::StartsWith;

// Writes parts through the session module, runs the programs that weigh, copy and list edges on
// them as separate processes, and compares the printed text with volumes, masses and colours that
// can be worked out by hand. WritePart opens a session, lets a callback fill the part and closes
// the file before a program reads it; BuildTent, AddBox and BuildFoldedBall are such fillings. Run
// joins both output streams in one file and replaces it each time, so Printed has to be read
// before the next call.
class Parts : public ::testing::Test {
protected:
  bool Run(const std::string& host, const std::string& arguments) {
    const std::string command = "cd '" + scratch_.Path() + "' && '" + host + "' " + arguments + " >out 2>&1";
    return std::system(command.c_str()) == 0;
  }
  std::string Printed() { return ReadWholeFile(scratch_.File("out")); }

  ScratchDirectory scratch_;
};

// The callback runs between the creation and the closing of the file, while the session is alive,
// so entities may only be made inside it. The session ends with this function, before any host is
// started on the path.
void WritePart(const std::string& path, const std::function<void(const ShapeHost&)>& fill) {
  const RunningSession session;
  KvWBodyProp partBody;
  session.Module().InitializeCATPart(&partBody, KvWV5Rx(12), false);
  const int part = session.Module().CreateV5File(path.c_str(), false);
  fill(ShapeHost());
  EXPECT_EQ(session.Module().CloseV5File(part), 1);
}

using Corners = std::vector<KvWLimit>;
// Both run counter-clockwise. The askew corners enclose the whole square, with sides that cut
// slantwise across the folds of the roof, and they stay within the -10 to 20 that the roof covers.
// The roof lies on the floor outside the square, so both outlines give the same volume.
const Corners kSquare{{0, 0}, {10, 0}, {10, 10}, {0, 10}}, kAskew{{5, -7}, {17, 4}, {6, 16}, {-7, 5}};

// Stands on a square of 10 by 10 mm. The ridge of its roof goes up and down, with a fold at each turn. Beyond
// the square the roof lies on the floor, up to the corners that both have.
void BuildTent(const ShapeHost& host, int folds, double height, const Corners& corners, double ground) {
  // An even number of folds gives a volume of 25 times the height. With 2 there is one ridge point
  // at x = 5, whose slopes cover an area of 5 along x and again 5 across. With 14 there are seven
  // peaks, each with an area of 10/14 along x, which is 5 again.
  std::vector<double> along{-10}, across{-10, 0, 5, 10, 20};
  for (int i = 0; i <= folds; ++i) along.push_back(10.0 * i / folds);
  along.push_back(20);
  std::vector<KvWVector> points;
  for (std::size_t i = 0; i < along.size(); ++i) {
    // The points for one x are stored together, with y running fastest. The peaks are at even i,
    // where i = 1 is x = 0; the test against 10 keeps the far end of the square on the ground.
    for (const double y : across)
      points.push_back({along[i], y, ground + (y == 5 && i % 2 == 0 && i > 0 && along[i] < 10 ? height : 0)});
  }
  // For degree 1 the end knots count twice and the inner ones once. Five knots then give a sum of
  // 7 and need 7 - 2 = 5 points, so there is one point for each knot.
  const auto multiplicities = [](const std::vector<double>& knots) {
    std::vector<int> all(knots.size(), 1);
    all.front() = all.back() = 2;
    return all;
  };
  const int roof = CKvWBSplineSurface().CreateEntity(
      1, static_cast<int>(along.size()), along.data(), multiplicities(along).data(), 1,
      static_cast<int>(across.size()), across.data(), multiplicities(across).data(),
      static_cast<int>(points.size()), points.data(), nullptr);
  // On the roof each point lies at its own knots, and this plane has its axes along x and y. So u
  // and v equal x and y on both surfaces, and the same corners serve for both pcurves of an edge.
  const int floor = host.Plane({{0, 0, ground}, {1, 0, 0}, {0, 1, 0}});
  std::vector<int> ofRoof, ofFloor;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const KvWLimit &from = corners[i], &to = corners[(i + 1) % corners.size()];
    ofRoof.push_back(host.Line(roof, from, to));
    ofFloor.insert(ofFloor.begin(), -host.Line(floor, from, to));
    host.EdgeCurve({ofRoof.back(), -ofFloor.front()});
  }
  // The plane's normal points up, into the tent, so the floor face is made with false to look
  // outwards.
  host.Solid(host.Shell({host.Face({host.Loop(ofRoof)}), host.Face({host.Loop(ofFloor)}, false)}));
}

// A density of 0 stands for a material whose density is not known, as one of the weighing cases
// expects.
KvWMaterial Metal(const char* name, double density, int inheritance = 0) {
  KvWMaterial metal;
  metal.name = CopyText(name);
  metal.inheritanceMode = KvWMaterialInheritanceMode(inheritance);
  auto* analysis = new KvWIsotropicMaterial;
  analysis->density = density;
  metal.analysis = analysis;
  return metal;
}

// With a picture.
void AddBox(const ShapeHost& host, const KvWMaterialGeneric* ofPart, const KvWMaterial* ofBody) {
  // Takes the module of the session that WritePart has opened, so this can only be called from a
  // filling.
  CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
  EXPECT_GE(module.EnableVisualization(), 0);
  KvWFileProperties properties;
  properties.displayProperties = new KvWDisplayProp;
  if (ofPart != nullptr) properties.displayProperties->SetMaterial(ofPart);
  EXPECT_EQ(module.SetFileProperties(properties), 0);
  const int lump = host.Lump({host.Shell(host.Faces(Box()))});
  // The solid is created through its own object because the picture, the colour and the material
  // are then set on that object.
  CKvWSolidBody solid;
  EXPECT_GT(solid.CreateEntity(1, &lump, nullptr, nullptr, false), 0);
  HostMesh mesh(3);
  mesh.AddFace({0, 1, 2});
  EXPECT_EQ(solid.SetVisualData(mesh.Body()), 0);
  // This colour is what the solid must show when neither the part nor the body has a material.
  solid.SetColor({40, 50, 60});
  if (ofBody == nullptr) return;
  KvWMaterial material = *ofBody;
  EXPECT_EQ(solid.SetMaterial(&material), 0);
}

// It is that of the README: two halves of a sphere, with poles.
TEST_F(Parts, ABallIsWeighedAndCopied) {
  ASSERT_TRUE(Run(README_BALL, ""));
  EXPECT_TRUE(Run(WEIGH_PART, "Ball.CATPart"));
  // The radius is 20 mm, as 4/3 pi 20^3 = 33510.3 mm3. That is 3.35103e-5 m3, so the mass at 1000
  // kg/m3 is 0.0335103 kg.
  EXPECT_EQ(Printed(), "PartBody: no material, 1000 kg/m3, 33510.3 mm3, 0.0335103 kg\n");
  EXPECT_TRUE(Run(COPY_PART, "Ball.CATPart 14 Copy.CATPart"));
  EXPECT_EQ(Printed(), "");
  EXPECT_TRUE(Run(WEIGH_PART, "Copy.CATPart"));
  EXPECT_THAT(Printed(), HasSubstr(", 33510.3 mm3, "));
  EXPECT_EQ(SurveyDocument(scratch_.File("Copy.CATPart"))["release"].Integer(), 14);

  // Release 9 is refused as a target, whereas 14 above is accepted.
  EXPECT_FALSE(Run(COPY_PART, "Ball.CATPart 9 None.CATPart"));
  EXPECT_FALSE(Run(COPY_PART, "None.CATPart 14 Copy.CATPart"));
  EXPECT_EQ(Printed(), "copy_part: the file cannot be opened\n");
  EXPECT_FALSE(Run(WEIGH_PART, "None.CATPart"));
  EXPECT_EQ(Printed(), "weigh_part: the file cannot be opened\n");
}

TEST_F(Parts, AVolumeIsGivenWithWhatIsWrongWithIt) {
  // The inner function holds copies of the arguments, since it is called by WritePart long after
  // this call has returned.
  const auto tent = [](int folds, double height, const Corners& corners = kSquare, double ground = 0) {
    return [=](const ShapeHost& host) { BuildTent(host, folds, height, corners, ground); };
  };
  // Each face is made with false and so looks into the box. The volume must still be printed as a
  // positive 1000 mm3, after a warning.
  const auto turnedBox = [](const ShapeHost& host) {
    std::vector<int> faces;
    for (const std::vector<int>& loop : host.Boundaries(Box()))
      faces.push_back(host.Face({host.Loop(loop)}, false));
    host.Solid(host.Shell(faces));
  };
  const struct {
    std::function<void(const ShapeHost&)> solid;
    const char* printed;
    // Only the flat tent sets this to false: a solid of height 0 has no volume to give, and the
    // program must fail.
    bool isWeighed = true;
  } cases[] = {
      {tent(2, 1), "^PartBody: no material, 1000 kg/m3, 25 mm3, 2.5e-05 kg\n$"},
      {tent(14, 1), "^PartBody: no material, 1000 kg/m3, 25 mm3, 2.5e-05 kg\n$"},
      {tent(14, 1, kAskew), "^PartBody: no material, 1000 kg/m3, 25 mm3, 2.5e-05 kg\n$"},
      // Its coordinates are rounded to about a hundredth of its height.
      {tent(2, 2e-14, kSquare, 1), "known to about [0-9.]+ %\n"},
      {turnedBox, "the solid is inside out in its document\n.* 1000 mm3, 0.001 kg\n$"},
      {tent(2, 0), "^PartBody: its volume cannot be found\n$", false},
  };
  // The patterns with both anchors cover the whole output, so an unexpected warning before the
  // weight would make a row fail. The third tent has no such pattern: its height of 2e-14 at
  // ground level 1, where doubles are about 2.2e-16 apart, must bring a note on how well the
  // volume is known.
  for (const auto& row : cases) {
    WritePart(scratch_.File("Solid.CATPart"), row.solid);
    EXPECT_EQ(Run(WEIGH_PART, "Solid.CATPart"), row.isWeighed);
    EXPECT_THAT(Printed(), ContainsRegex(row.printed));
  }
}

// Around a surface whose u closes after a turn, with a pole at the first and the last level. Both faces that
// meet at the seam have it at the same u, as hosts find it that project points; but not in a ball that is
// inside out, which is sound else.
void BuildFoldedBall(const ShapeHost& host, int surface, double turn, const std::vector<double>& levels,
                     double seam, bool isInsideOut) {
  // The faces form a grid of four slices around and one row between each two levels. In a face the
  // sides are numbered 0 right, 1 top, 2 left and 3 bottom.
  constexpr std::size_t kSlices = 4;
  using Sides = std::array<int, 4>;  // from the right one on, counter-clockwise
  // The sides start as 0, and those at the two poles stay so because no edge is made there. With
  // two rows the faces have three sides, with one row only the left and the right.
  std::vector<std::array<Sides, kSlices>> rows(levels.size() - 1);
  // The ends are stored for the first pcurve: for all edges of the last lower face.
  const auto join = [&](int& forward, int& backward, const KvWLimit& from, const KvWLimit& to, bool isOdd,
                        double step = 0) {
    // The step moves only the forward pcurve, which is the right side of the slice before. With a
    // step of one turn the last slice ends at u = turn; without it that side lies at the seam
    // value, a turn away from the rest of its face.
    forward = host.Line(surface, {from.first + step, from.second}, {to.first + step, to.second});
    backward = -host.Line(surface, from, to);
    // Which pcurve comes first changes with the slice. For slice 3 of the lower row, the left and
    // top edges are made at odd i = 3 and put the backward one first, the right edge at i = 0 puts
    // the forward one first: all three are its own.
    host.EdgeCurve(isOdd ? std::vector{-backward, forward} : std::vector{forward, -backward});
  };
  for (std::size_t row = 0; row < rows.size(); ++row) {
    for (std::size_t i = 0; i < kSlices; ++i) {
      const double u = turn * double(i) / kSlices, next = turn * double(i + 1) / kSlices, v = levels[row];
      const double side = i == 0 ? seam : u;
      // For i = 0 the slice before is (0 + 4 - 1) % 4 = 3, which closes the ring.
      join(rows[row][(i + kSlices - 1) % kSlices][0], rows[row][i][2], {side, v}, {side, levels[row + 1]},
           i % 2 == 1, isInsideOut && i == 0 ? turn : 0);
      // The forward line is the bottom of this face, the backward one the top of the face below,
      // which the row before has left open.
      if (row > 0) join(rows[row][i][3], rows[row - 1][i][1], {u, v}, {next, v}, i % 2 == 1);
    }
  }
  std::vector<int> faces;
  for (const auto& row : rows) {
    for (const Sides& sides : row) {
      std::vector<int> loop;
      // Drops the sides at the poles, which would otherwise enter the loop as pcurve 0.
      std::ranges::copy_if(sides, std::back_inserter(loop), [](int pcurve) { return pcurve != 0; });
      faces.push_back(host.Face({host.Loop(loop)}, !isInsideOut));
    }
  }
  host.Solid(host.Shell(faces));
}

TEST_F(Parts, PcurvesThatAreFoldedIntoOneTurnChangeNoVolume) {
  const double pi = 3.141592653589793;
  const auto sphere = [&] {
    // The sphere is created with angles, but its pcurves below measure lengths at radius 10: a
    // full turn is 20 pi and the poles are at -5 pi and 5 pi. The volume is 4/3 pi 10^3 = 4188.79
    // mm3.
    return CKvWSphericalSurface().CreateEntity({}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, 10, 0, 2 * pi, -pi / 2,
                                               pi / 2, false, nullptr);
  };
  // Eight triangles, and nothing beyond the seam.
  const auto spline = [] {
    // Upwards only the first three knots are used. The fifth corner repeats the first and closes
    // the surface. The corners span a four-sided outline with diagonals 18 and 27, an area of 243,
    // and the poles are 18 apart, so the volume is 243 * 18 / 3 = 1458 mm3.
    const double knots[] = {0, 1, 2, 3, 4};
    const int around[] = {2, 1, 1, 1, 2}, upwards[] = {2, 1, 2};
    std::vector<KvWVector> points;
    for (const KvWVector& corner : std::vector<KvWVector>{{9}, {0, 9}, {-9}, {0, -18}, {9}})
      points.insert(points.end(), {{0, 0, -9}, corner, {0, 0, 9}});
    return CKvWBSplineSurface().CreateEntity(1, 5, knots, around, 1, 3, knots, upwards, 15, points.data(),
                                             nullptr);
  };
  const struct {
    // A function rather than a number, because the surface has to be created inside the session
    // that WritePart opens for each row.
    std::function<int()> surface;
    double turn;
    std::vector<double> levels;
    const char* volume;
    double seam = 0;
    bool isInsideOut = false;
  } cases[] = {{sphere, 20 * pi, {-5 * pi, 5 * pi}, "4188.79 mm3, "},
               {sphere, 20 * pi, {-5 * pi, 5 * pi}, "4188.79 mm3, ", 0, true},
               {sphere, 20 * pi, {-5 * pi, 0, 5 * pi}, "4188.79 mm3, "},
               {sphere, 20 * pi, {-5 * pi, 0, 5 * pi}, "4188.79 mm3, ", -20 * pi},
               {spline, 4, {0, 2}, "1458 mm3, "},
               {spline, 4, {0, 1, 2}, "1458 mm3, "}};
  for (const auto& row : cases) {
    WritePart(scratch_.File("Ball.CATPart"), [&](const ShapeHost& host) {
      BuildFoldedBall(host, row.surface(), row.turn, row.levels, row.seam, row.isInsideOut);
    });
    EXPECT_TRUE(Run(WEIGH_PART, "Ball.CATPart"));
    // The output must start with this text, so for a solid that is not inside out any warning
    // before the weight is a failure.
    const std::string warning = row.isInsideOut ? "PartBody: the solid is inside out in its document\n" : "";
    EXPECT_THAT(Printed(), StartsWith(warning + "PartBody: no material, 1000 kg/m3, " + row.volume))
        << row.levels.size() << ' ' << row.seam;
  }
}

// The material of the part goes before that of the body, unless the body's own has inheritance
// mode 2, as gold has. The box has 1000 mm3 or 1e-6 m3, so copper gives 8900 * 1e-6 = 0.0089 kg.
// Foam keeps its name but, with density 0, is weighed at 1000 kg/m3.
TEST_F(Parts, ASolidIsWeighedWithTheMaterialThatV5Shows) {
  const KvWMaterial steel = Metal("Steel", 7860), copper = Metal("Copper", 8900),
                    forced = Metal("Gold", 19300, 2), unknown = Metal("Foam", 0);
  const struct {
    const KvWMaterial *ofPart, *ofBody;
    const char* printed;
  } cases[] = {
      {nullptr, nullptr, "no material, 1000 kg/m3, 1000 mm3, 0.001 kg"},
      {nullptr, &copper, "Copper, 8900 kg/m3, 1000 mm3, 0.0089 kg"},
      {&steel, nullptr, "Steel, 7860 kg/m3, 1000 mm3, 0.00786 kg"},
      {&steel, &copper, "Steel, 7860 kg/m3, 1000 mm3, 0.00786 kg"},
      {&steel, &forced, "Gold, 19300 kg/m3, 1000 mm3, 0.0193 kg"},
      {&unknown, nullptr, "Foam, 1000 kg/m3, 1000 mm3, 0.001 kg"},
  };
  for (const auto& row : cases) {
    WritePart(scratch_.File("Box.CATPart"),
              [&](const ShapeHost& host) { AddBox(host, row.ofPart, row.ofBody); });
    EXPECT_TRUE(Run(WEIGH_PART, "Box.CATPart"));
    EXPECT_EQ(Printed(), "PartBody: " + std::string(row.printed) + "\n");
  }
}

// The choice between part and body follows the same rule as for the weight, and the diffuse colour
// of the chosen material replaces the solid's own.
TEST_F(Parts, ASolidHasTheColorOfItsMaterial) {
  KvWMaterial yellow = Metal("Brass", 8500), blue = Metal("Paint", 1200), red = Metal("Tile", 2000, 2);
  yellow.rendering.lighting.diffuseColor = {255, 200, 0};
  blue.rendering.lighting.diffuseColor = {0, 0, 255};
  red.rendering.lighting.diffuseColor = {200, 0, 0};
  const struct {
    const KvWMaterial *ofPart, *ofBody;
    const char* color;
  } cases[] = {{nullptr, nullptr, "40 50 60"},
               {nullptr, &blue, "0 0 255"},
               {&yellow, &blue, "255 200 0"},
               {&yellow, &red, "200 0 0"}};
  for (const auto& row : cases) {
    WritePart(scratch_.File("Box.CATPart"),
              [&](const ShapeHost& host) { AddBox(host, row.ofPart, row.ofBody); });
    EXPECT_TRUE(Run(SOLID_EDGES, "Box.CATPart Box.obj"));
    EXPECT_THAT(Printed(), HasSubstr(", colour " + std::string(row.color) + ": 12 edges"));
  }
}

// Works for any analysis type with a density member, and sets nothing else, so that the density
// alone decides the result.
template <typename Analysis>
KvWMaterial Heavy() {
  KvWMaterial material;
  auto* analysis = new Analysis;
  analysis->density = 4321;
  material.analysis = analysis;
  return material;
}

TEST_F(Parts, EveryKindOfMaterialHasItsDensity) {
  for (const KvWMaterial& material :
       {Heavy<KvWIsotropicMaterial>(), Heavy<KvWOrthotropicMaterial2D>(), Heavy<KvWFiberMaterial>(),
        Heavy<KvWHoneyCombMaterial>(), Heavy<KvWOrthotropicMaterial3D>(), Heavy<KvWAnIsotropicMaterial>()}) {
    WritePart(scratch_.File("Box.CATPart"), [&](const ShapeHost& host) { AddBox(host, &material, nullptr); });
    EXPECT_TRUE(Run(WEIGH_PART, "Box.CATPart"));
    EXPECT_THAT(Printed(), HasSubstr(", 4321 kg/m3, ")) << material.analysis->analysisKind;
  }
}

TEST_F(Parts, AMaterialMayStayInItsDocument) {
  WritePart(scratch_.File("Box.CATPart"), [&](const ShapeHost& host) {
    CCatV5Module& module = *CCatiaV5Session::GetSessionObject();
    // The linked document has to exist before a material can be added to it; the identifier that
    // this returns is all that the link holds.
    module.CreateLinkedMaterialDoc(scratch_.File("Metals.CATMaterial").c_str());
    KvWMaterial steel = Metal("Steel", 7860);
    const KvWMaterial copper = Metal("Copper", 8900);
    KvWMaterialAsLink link;
    link.SetReferenceMaterialID(module.AddMaterialToLinkedFile(&steel, false));
    AddBox(host, &link, &copper);
  });
  EXPECT_TRUE(Run(WEIGH_PART, "Box.CATPart"));
  EXPECT_EQ(Printed(), "PartBody: Steel, 7860 kg/m3, 1000 mm3, 0.00786 kg\n");

  std::filesystem::remove(scratch_.File("Metals.CATMaterial"));
  // The copper of the body must not step in for the lost steel, nor the 1000 kg/m3 of a solid
  // without material: the program fails and names the missing file.
  EXPECT_FALSE(Run(WEIGH_PART, "Box.CATPart"));
  EXPECT_THAT(Printed(),
              ContainsRegex("^PartBody: its material .*Metals.CATMaterial: the file cannot be opened\n$"));
}

// A part opens without a look at its records: only who asks for one learns that it is cut.
TEST_F(Parts, ADamagedOneDoesNotPassForWhole) {
  const std::string path = scratch_.File("Box.CATPart");
  WritePart(path, [](const ShapeHost& host) { host.Solid(host.Shell(host.Faces(Box()))); });
  const std::pair<const char*, const char*> calls[] = {{WEIGH_PART, "Box.CATPart"},
                                                       {SOLID_EDGES, "Box.CATPart Box.obj"}};
  // Both programs must accept the part while it is whole, so that their failure below is due to
  // the damage.
  for (const auto& [host, arguments] : calls) EXPECT_TRUE(Run(host, arguments)) << Printed();

  std::string bytes = ReadWholeFile(path);
  const WholeDocument document(path);
  for (const EntityRecord& entity : document.GetRecord().entities) {
    if (entity.type != record_type::kLoop) continue;
    // Finds the record's bytes in the file and overwrites all but its header. The file keeps its
    // length and the header its type, so the damage shows only when the loop itself is read.
    const auto record = std::ranges::search(bytes, TextOf(entity.raw));
    std::fill(record.begin() + entity.headerLength, record.end(), '\xFF');
  }
  WriteWholeFile(path, bytes);
  for (const auto& [host, arguments] : calls) {
    EXPECT_FALSE(Run(host, arguments));
    EXPECT_THAT(Printed(), HasSubstr("the part is damaged"));
    EXPECT_THAT(Printed(), Not(HasSubstr(" kg\n")));
  }
}

TEST_F(Parts, AFullDiskIsAFailure) {
  if (!std::filesystem::exists("/dev/full")) GTEST_SKIP();
  ASSERT_TRUE(Run(README_BALL, ""));
  for (const std::string host : {WEIGH_PART " Ball.CATPart", SOLID_EDGES " Ball.CATPart Ball.obj"}) {
    // Run is not used, as it would send both streams to one file. Here standard output is lost on
    // the full disk and out receives only the error text.
    EXPECT_NE(std::system(("cd '" + scratch_.Path() + "' && " + host + " >/dev/full 2>out").c_str()), 0);
    EXPECT_EQ(Printed(), "the output cannot be written\n");
  }
}

TEST_F(Parts, ACopyKeepsTheTreeOfARealPart) {
  NORVLUMO_NEED_SAMPLES();
  const std::string path = SampleFolder() + "/39/Plastic_Cosmetic_JAR.CATPart";
  // The path is absolute because of the change of folder, and the quotes are part of the
  // arguments, which Run passes on as they are.
  ASSERT_TRUE(Run(COPY_PART, "'" + std::filesystem::absolute(path).string() + "' 18 Copy.CATPart"))
      << Printed();
  const std::string tree = SurveyDocument(scratch_.File("Copy.CATPart"))["tree"].Print();
  EXPECT_THAT(tree, HasSubstr(R"("Fill.1")"));
}

}  // namespace
}  // namespace norvlumo::testing
