// Points and lines as hosts see them: through their handles, in the session log and in the journal.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "norvlumo/norvlumo.h"
#include "norvlumo/session/session_log.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using ::testing::HasSubstr;
using ::testing::Not;

constexpr KvWVector kOrigin{0, 0, 0};
constexpr KvWVector kCorner{1, -2, 3.5};

class Handles : public ::testing::Test {
protected:
  Handles() {
    setenv("TRB_NORVLUMO_LOGFILE", "TRUE", 1);
    setenv("TRB_NORVLUMO_LOGFILE_PATH", folder_.Path().c_str(), 1);
    session_.emplace();
  }
  ~Handles() override { unsetenv("TRB_NORVLUMO_LOGFILE"); }

  CCatV5Module& Module() { return *CCatiaV5Session::GetSessionObject(); }

  // A part of session mode that begins with a part body, with its journal. Gives its id.
  int BeginWorkPart() {
    KvWBodyProp properties;
    Module().InitializeCATPart(&properties, KvWV5Rx(22), false);
    int journal = -1;
    const int id = Module().CreateV5File(path_.c_str(), folder_.File("a.xml").c_str(), journal, false);
    EXPECT_EQ(journal, 0);
    Log();
    return id;
  }

  CKvWCATPart* BeginPart() {
    KvWPartOpt options;
    options.filePath = heldPath_.c_str();
    options.release = KvWV5Rx(22);
    options.bodyProperties = new KvWBodyProp;
    options.bodyProperties->bodyType = 0;
    CKvWCATPart* part = nullptr;
    EXPECT_GE(Module().CreateV5CATPart(&options, part), 0);
    Log();
    return part;
  }
  static std::unique_ptr<CKvWLine3D> LineOf(CKvWCATPart& part) {
    constexpr int kLine = 1, kSet = 2;
    CKvWEntity* handle = nullptr;
    EXPECT_EQ(part.CreateKvWEntity(kLine, handle, kSet), 0);
    return std::unique_ptr<CKvWLine3D>(static_cast<CKvWLine3D*>(handle));
  }

  // What was logged since the last call.
  std::string Log() {
    std::fflush(g_pSessionLog);
    const std::string log = ReadWholeFile(folder_.File("TRB_NORVLUMO_LOGFILE.log"));
    return log.substr(std::exchange(logged_, log.size()));
  }

  ScratchDirectory folder_;
  const std::string path_ = folder_.File("a.CATPart");
  const std::string heldPath_ = folder_.File("held.CATPart");

private:
  std::optional<RunningSession> session_;
  std::size_t logged_ = 0;
};

TEST_F(Handles, TraceTheirCallsInSessionMode) {
  BeginWorkPart();
  CKvWPoint3D point;
  EXPECT_EQ(point.CreateEntity(kOrigin, nullptr), 116);
  EXPECT_THAT(Log(), HasSubstr("CCatV5Module::CreateCurrentBody\n")) << "part bodies hold no points";

  EXPECT_EQ(point.CreateEntity(kCorner, "Tip"), 122);
  point.SetColor({1, 2, 300});
  point.SetLayer(7, "Seven");
  point.SetVisibility(KvW_HIDE);
  point.AddToSelectionSet(1);
  point.SetPublication(nullptr);
  EXPECT_EQ(Log(),
            "CKvWPoint3D::CreateEntity\nPoint:     1.00000000    -2.00000000     3.50000000\n"
            "EntityName: Tip\nReturn: 122\n"
            "CKvWPoint3D::SetColor\nColor: 1 2 300\nReturn: -5008\n"
            "CKvWPoint3D::SetLayer\nLayer: 7\nReturn: 0\n"
            "CKvWPoint3D::SetVisibility\nVisibility: 0\nReturn: 0\n"
            "CKvWPoint3D::AddToSelectionSet\nReturn: -8102\n"
            "CKvWPoint3D::SetPublication - Pub Name : (null) \nReturn: -8201\n");

  CKvWLine3D line;
  line.CreateEntity(kOrigin, kCorner, KvW_INFINITELINE_ONEDIRECTION, nullptr);
  line.SetCurveLineType(2);
  line.SetCurveLineThickness(56);
  EXPECT_EQ(
      Log(),
      "CKvWLine3D::CreateEntity(InfinteLine)\nStartPoint:     0.00000000     0.00000000     0.00000000\n"
      "Direction:     1.00000000    -2.00000000     3.50000000\nKvW_InfiniteLineType: 1\n"
      "EntityName: (null)\nReturn: 140\n"
      "CKvWLine3D::SetCurveLineType\nLineType: 2 \nReturn: 0\n"
      "CKvWLine3D::SetCurveLineThickness\nLineThickness: 56 \nReturn: -8003\n");
}

TEST_F(Handles, PointsJournalTheHostsNameAndLinesTheStoredOne) {
  const int id = BeginWorkPart();
  CKvWPoint3D().CreateEntity(kOrigin, "a\tpoint");
  CKvWLine3D().CreateEntity(kOrigin, kCorner, "a\tline");
  CKvWLine3D().CreateEntity(kOrigin, kOrigin, "");
  ASSERT_EQ(Module().CloseV5File(id), 1);

  const std::string journal = ReadWholeFile(folder_.File("a.xml"));
  EXPECT_THAT(journal, HasSubstr("<EID>116</EID>\n<EN>a\tpoint</EN>"));
  EXPECT_THAT(journal, HasSubstr("<EID>134</EID>\n<EN>a line</EN>"));
  EXPECT_THAT(journal, HasSubstr("<EID>-1</EID>\n<EN>Default</EN>"));
  const std::string file = ReadWholeFile(path_);
  EXPECT_THAT(file, HasSubstr("a point"));
  EXPECT_THAT(file, Not(HasSubstr("a\tpoint")));
}

TEST_F(Handles, OfAPartInterfaceCreateOnceAndLeaveNoTrace) {
  CKvWCATPart* part = BeginPart();
  const auto line = LineOf(*part);
  EXPECT_EQ(line->CreateEntity(kOrigin, kCorner, nullptr), 128);
  EXPECT_EQ(line->CreateEntity(kOrigin, kCorner, nullptr), -12003);
  EXPECT_EQ(line->SetPublication(std::string(256, 'n').c_str()), -8201);
  EXPECT_EQ(line->SetPublication(std::string(255, 'n').c_str()), 0);

  const auto refused = LineOf(*part);
  EXPECT_EQ(refused->CreateEntity(kOrigin, kOrigin, KvW_INFINITELINE_BOTHDIRECTION, nullptr), -1);
  EXPECT_EQ(refused->CreateEntity(kOrigin, kCorner, nullptr), -1);
  EXPECT_EQ(CKvWLine3D().CreateEntity(kOrigin, kCorner, nullptr), -1) << "bound to no part";
  EXPECT_EQ(Log(), "");
  EXPECT_GE(Module().CloseV5CATPart(part), 0);
}

// Those that the host makes itself serve the work part.
TEST_F(Handles, OfAPartInterfaceKeepTheirPartInSessionMode) {
  BeginWorkPart();
  Module().EnableVisualization();
  CKvWCATPart* part = BeginPart();
  const auto line = LineOf(*part), refused = LineOf(*part), late = LineOf(*part);
  EXPECT_EQ(line->CreateEntity(kOrigin, kCorner, nullptr), 128);
  EXPECT_EQ(line->CreateEntity(kOrigin, kCorner, nullptr), -12003);

  EXPECT_EQ(refused->CreateEntity(kOrigin, kOrigin, nullptr), -1);
  EXPECT_EQ(refused->CreateEntity(kOrigin, kCorner, nullptr), -1);
  float polyline[] = {0, 0, 0, 1, 1, 1};
  KvWEdgeTess picture{.nPoints = 2, .Coord = polyline};
  EXPECT_EQ(refused->SetVisualData(&picture), -1);
  EXPECT_GE(Module().CloseV5CATPart(part), 0);
  EXPECT_EQ(late->CreateEntity(kOrigin, kCorner, nullptr), -1);
  EXPECT_EQ(CKvWPoint3D().CreateEntity(kOrigin, nullptr), 116) << "the first entity of the work part";
}

TEST_F(Handles, OutliveTheirPart) {
  CKvWCATPart* part = BeginPart();
  const auto created = LineOf(*part);
  const auto unused = LineOf(*part);
  ASSERT_GT(created->CreateEntity(kOrigin, kCorner, nullptr), 0);
  ASSERT_GE(Module().CloseV5CATPart(part), 0);
  EXPECT_EQ(created->SetColor({1, 2, 3}), -1);
  EXPECT_EQ(unused->CreateEntity(kOrigin, kCorner, nullptr), -1);

  const int id = BeginWorkPart();
  CKvWPoint3D point;
  ASSERT_GT(point.CreateEntity(kOrigin, nullptr), 0);
  ASSERT_EQ(Module().CloseV5File(id), 1);
  EXPECT_EQ(point.SetLayer(3, nullptr), -1);
  EXPECT_EQ(point.CreateEntity(kOrigin, nullptr), -1) << "no part is worked on";
}

}  // namespace
}  // namespace norvlumo::testing
