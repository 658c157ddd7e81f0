/*
 * Takes one part document from the start of the session to its end with logging switched on
 * through the environment, then compares the whole log file with the expected text. A call that
 * runs inside another writes its lines, its Return included, before the outer call writes its own
 * Return.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

TEST(SessionLog, TellsTheLifeOfADocument) {
  const ScratchDirectory folder;
  // Both variables are set before the session starts, because InitializeV5Session is already the
  // first entry of the expected log.
  setenv("TRB_NORVLUMO_LOGFILE", "TRUE", 1);
  setenv("TRB_NORVLUMO_LOGFILE_PATH", folder.Path().c_str(), 1);
  const std::string path = folder.File("a.CATPart");
  CCatiaV5Session::InitializeV5Session();
  EXPECT_EQ(CCatiaV5Session::GetSessionObject()->EnableVisualization(), 0);
  KvWBodyProp properties;
  properties.name = CopyText("Body");
  CCatiaV5Session::GetSessionObject()->InitializeCATPart(&properties, KvWV5Rx(9), false);
  CCatiaV5Session::GetSessionObject()->CreateV5File(path.c_str(), false);
  EXPECT_EQ(CCatiaV5Session::GetSessionObject()->CloseV5File(1), 1);
  CCatiaV5Session::TerminateV5Session();

  // In "Return: 0, Return: 1" the 0 closes SetWorkPart and the 1 closes CreateV5File around it.
  // The three zeros at the end belong to SetWorkPart, CloseV5File and TerminateV5Session, in that
  // order.
  EXPECT_EQ(ReadWholeFile(folder.File("TRB_NORVLUMO_LOGFILE.log")),
            "CCatiaV5Session::InitializeV5Session\n1\n35.0.0 20220330\nReturn: 0\n"
            "CCatV5Module::EnableVisualization\nReturn: 0\n"
            "CCatV5Module::InitializeCATPart\nEntityName: Body\nColor: -1 -1 -1\nLayer: -1\nVisibility: 1\n"
            "BodyType: 2\nRelease: 9\nCurveLineType: -1\nCurveLineThickness: -1\nEdgeLineType: -1\n"
            "EdgeLineThickness: -1\nReturn: 0\n"
            "CCatV5Module::CreateV5File\nFileName: " +
                path +
                "\nCCatiaV5Session::SetWorkPart\nPartId: 1\nReturn: 0\nReturn: 1\n"
                "CCatV5Module::CloseV5File\nId: 1\n"
                "CCatiaV5Session::SetWorkPart\nPartId: 0\nReturn: 0\nReturn: 1\n"
                "CCatiaV5Session::TerminateV5Session\nCCatiaV5Session::SetWorkPart\nPartId: 0\nReturn: 0\n"
                "CCatV5Module::CloseV5File\nId: -1\nCCatiaV5Session::SetWorkPart\nPartId: 0\nReturn: 0\n"
                "Return: 0\nReturn: 0\n");
}

}  // namespace
}  // namespace norvlumo::testing
