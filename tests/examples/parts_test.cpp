// The hosts that weigh and convert parts, run as their users run them.
#include <gmock/gmock.h>

#include <cstdlib>
#include <functional>

#include "norvlumo/format/geometry_types.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/support/running_session.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/shape_host.h"
#include "tests/survey/survey.h"

namespace norvlumo::testing {
namespace {

using ::testing::ContainsRegex;
using ::testing::HasSubstr;

class Parts : public ::testing::Test {
protected:
  bool Run(const std::string& host, const std::string& arguments) {
    const std::string command = "cd '" + scratch_.Path() + "' && '" + host + "' " + arguments + " >out 2>&1";
    return std::system(command.c_str()) == 0;
  }
  std::string Printed() { return ReadWholeFile(scratch_.File("out")); }

  ScratchDirectory scratch_;
};

void WritePart(const std::string& path, const std::function<void(const ShapeHost&)>& fill) {
  const RunningSession session;
  KvWBodyProp partBody;
  session.Module().InitializeCATPart(&partBody, KvWV5Rx(12), false);
  const int part = session.Module().CreateV5File(path.c_str(), false);
  fill(ShapeHost());
  EXPECT_EQ(session.Module().CloseV5File(part), 1);
}

// On a square of 10 by 10 mm. The ridge of its roof goes up and down, with a fold at each turn.
void BuildTent(const ShapeHost& host, int folds, double height) {
  std::vector<double> knots;
  std::vector<int> multiplicities;
  std::vector<KvWVector> points;
  for (int i = 0; i <= folds; ++i) {
    const double x = 10.0 * i / folds;
    knots.push_back(x);
    multiplicities.push_back(i == 0 || i == folds ? 2 : 1);
    points.insert(points.end(), {{x, 0, 0}, {x, 5, i % 2 * height}, {x, 10, 0}});
  }
  const double across[] = {0, 5, 10};
  const int roof = CKvWBSplineSurface().CreateEntity(1, folds + 1, knots.data(), multiplicities.data(), 1, 3,
                                                     across, std::array{2, 1, 2}.data(),
                                                     static_cast<int>(points.size()), points.data(), nullptr);
  const int floor = host.Plane();
  const KvWLimit corners[] = {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}};
  std::vector<int> ofRoof, ofFloor;
  for (int i = 0; i < 4; ++i) {
    ofRoof.push_back(host.Line(roof, corners[i], corners[i + 1]));
    ofFloor.insert(ofFloor.begin(), -host.Line(floor, corners[i], corners[i + 1]));
    host.EdgeCurve({ofRoof.back(), -ofFloor.front()});
  }
  host.Solid(host.Shell({host.Face({host.Loop(ofRoof)}), host.Face({host.Loop(ofFloor)}, false)}));
}

// It is that of the README: two halves of a sphere, with poles.
TEST_F(Parts, ABallIsWeighedAndCopied) {
  ASSERT_TRUE(Run(README_BALL, ""));
  EXPECT_TRUE(Run(WEIGH_PART, "Ball.CATPart"));
  EXPECT_EQ(Printed(), "PartBody: no material, 1000 kg/m3, 33510.3 mm3, 0.0335103 kg\n");
  EXPECT_TRUE(Run(COPY_PART, "Ball.CATPart 14 Copy.CATPart"));
  EXPECT_EQ(Printed(), "");
  EXPECT_TRUE(Run(WEIGH_PART, "Copy.CATPart"));
  EXPECT_THAT(Printed(), HasSubstr(", 33510.3 mm3, "));
  EXPECT_EQ(SurveyDocument(scratch_.File("Copy.CATPart"))["release"].Integer(), 14);

  EXPECT_FALSE(Run(COPY_PART, "Ball.CATPart 9 None.CATPart"));
  EXPECT_FALSE(Run(COPY_PART, "None.CATPart 14 Copy.CATPart"));
  EXPECT_FALSE(Run(WEIGH_PART, "None.CATPart"));
}

TEST_F(Parts, AVolumeIsGivenWithWhatIsWrongWithIt) {
  const auto tent = [](int folds, double height) {
    return [=](const ShapeHost& host) { BuildTent(host, folds, height); };
  };
  const auto turnedBox = [](const ShapeHost& host) {
    std::vector<int> faces;
    for (const std::vector<int>& loop : host.Boundaries(Box()))
      faces.push_back(host.Face({host.Loop(loop)}, false));
    host.Solid(host.Shell(faces));
  };
  const struct {
    std::function<void(const ShapeHost&)> solid;
    const char* printed;
    bool isWeighed = true;
  } cases[] = {
      {tent(2, 1), "^PartBody: no material, 1000 kg/m3, 25 mm3, 2.5e-05 kg\n$"},
      {tent(14, 1), "known to about 0\\.[0-9]+ %\n.* (24.9|25.0)[0-9]* mm3"},
      {turnedBox, "the solid is inside out in its document\n.* 1000 mm3, 0.001 kg\n$"},
      {tent(2, 0), "^PartBody: its volume cannot be found\n$", false},
  };
  for (const auto& row : cases) {
    WritePart(scratch_.File("Solid.CATPart"), row.solid);
    EXPECT_EQ(Run(WEIGH_PART, "Solid.CATPart"), row.isWeighed);
    EXPECT_THAT(Printed(), ContainsRegex(row.printed));
  }
}

// A part opens without a look at its records: only who asks for one learns that it is cut.
TEST_F(Parts, ADamagedOneDoesNotPassForWhole) {
  const std::string path = scratch_.File("Box.CATPart");
  WritePart(path, [](const ShapeHost& host) { host.Solid(host.Shell(host.Faces(Box()))); });
  const std::pair<const char*, const char*> calls[] = {{WEIGH_PART, "Box.CATPart"},
                                                       {SOLID_EDGES, "Box.CATPart Box.obj"}};
  for (const auto& [host, arguments] : calls) EXPECT_TRUE(Run(host, arguments)) << Printed();

  std::string bytes = ReadWholeFile(path);
  const WholeDocument document(path);
  for (const EntityRecord& entity : document.GetRecord().entities) {
    if (entity.type != record_type::kLoop) continue;
    const auto record = std::ranges::search(bytes, TextOf(entity.raw));
    std::fill(record.begin() + entity.headerLength, record.end(), '\xFF');
  }
  WriteWholeFile(path, bytes);
  for (const auto& [host, arguments] : calls) {
    EXPECT_FALSE(Run(host, arguments));
    EXPECT_THAT(Printed(), HasSubstr("the part is damaged"));
  }
}

TEST_F(Parts, ACopyKeepsTheTreeOfARealPart) {
  NORVLUMO_NEED_SAMPLES();
  const std::string path = SampleFolder() + "/39/Plastic_Cosmetic_JAR.CATPart";
  ASSERT_TRUE(Run(COPY_PART, "'" + std::filesystem::absolute(path).string() + "' 18 Copy.CATPart"))
      << Printed();
  const std::string tree = SurveyDocument(scratch_.File("Copy.CATPart"))["tree"].Print();
  EXPECT_THAT(tree, HasSubstr(R"("Fill.1")"));
}

}  // namespace
}  // namespace norvlumo::testing
