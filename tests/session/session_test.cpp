/*
 * Runs sessions with the log's environment variables set in different ways and compares what the
 * log file then holds. The fixture points the log at a scratch folder, while each test sets the
 * switch itself before it initialises a session. The variables, the log handle and the count of
 * initialisations belong to the process, so they outlast a session.
 */
#include "norvlumo/api/session.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "norvlumo/api/module.h"
#include "norvlumo/session/session_log.h"
#include "norvlumo/session/session_state.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

class SessionLogTest : public ::testing::Test {
protected:
  SessionLogTest() { setenv("TRB_NORVLUMO_LOGFILE_PATH", folder_.Path().c_str(), 1); }
  std::string Log() const { return ReadWholeFile(folder_.File("TRB_NORVLUMO_LOGFILE.log")); }

  ScratchDirectory folder_;
};

TEST_F(SessionLogTest, IsWrittenOnlyWhenTheEnvironmentSaysTrue) {
  for (const char* value : {"true", "TRUE ", "1", ""}) {
    setenv("TRB_NORVLUMO_LOGFILE", value, 1);
    CCatiaV5Session::InitializeV5Session();
    EXPECT_EQ(GetSessionLogFile(), nullptr) << value;
    CCatiaV5Session::TerminateV5Session();
  }
  EXPECT_TRUE(folder_.IsEmpty());
}

TEST_F(SessionLogTest, GoesOnInLaterSessionsOfTheProcess) {
  setenv("TRB_NORVLUMO_LOGFILE", "TRUE", 1);
  CCatiaV5Session::InitializeV5Session();
  CCatV5Module* module = CCatiaV5Session::GetSessionObject();
  CCatiaV5Session::InitializeV5Session();
  EXPECT_EQ(CCatiaV5Session::GetSessionObject(), module);
  // The log expected below has no lines for this call, only for the one made once interface mode
  // is off.
  EXPECT_EQ(CCatiaV5Session::SetWorkPart(7), 0) << "documents of interface objects have no id";
  g_bEntityInterfaceMode = 0;
  EXPECT_EQ(CCatiaV5Session::SetWorkPart(7), -5003);
  EXPECT_EQ(CCatiaV5Session::GetSessionObject(), module);
  // Closing the file writes out what is still buffered, and the null keeps later code from using a
  // closed handle.
  fclose(std::exchange(g_pSessionLog, nullptr));
  EXPECT_EQ(Log(),
            "CCatiaV5Session::InitializeV5Session\n1\n35.0.0 20220330\nReturn: 0\n"
            "CCatiaV5Session::InitializeV5Session\n2\n35.0.0 20220330\nReturn: 0\n"
            "CCatiaV5Session::SetWorkPart\nPartId: 7\nReturn: -5003\n");
  CCatiaV5Session::TerminateV5Session();
  EXPECT_EQ(CCatiaV5Session::GetSessionObject(), nullptr);

  unsetenv("TRB_NORVLUMO_LOGFILE");
  CCatiaV5Session::InitializeV5Session();
  CCatiaV5Session::TerminateV5Session();
  // The log goes on although its variable is gone, and the count runs on from 2.
  EXPECT_TRUE(Log().find("CCatiaV5Session::InitializeV5Session\n3\n") != std::string::npos);
}

TEST_F(SessionLogTest, StaysOffWhenItCannotBeOpened) {
  setenv("TRB_NORVLUMO_LOGFILE", "TRUE", 1);
  // A name with 2000 more characters is longer than file systems commonly allow, so the log cannot
  // be opened.
  setenv("TRB_NORVLUMO_LOGFILE_PATH", (folder_.Path() + std::string(2000, 'x')).c_str(), 1);
  EXPECT_EQ(CCatiaV5Session::InitializeV5Session(), 0);
  EXPECT_EQ(g_nSessionInitCount, 0);
  EXPECT_EQ(CCatiaV5Session::TerminateV5Session(), 0);
}

}  // namespace
}  // namespace norvlumo::testing
