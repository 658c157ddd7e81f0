// A host forks while a document is open, and the child ends as one does whose exec has failed: with exit,
// which writes the C library's buffers and destroys what is static. The parent's files must not show it.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <map>

#include "norvlumo/norvlumo.h"
#include "tests/support/fixed_identity.h"
#include "tests/support/host_mesh.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

void Await(pid_t child) {
  ASSERT_GT(child, 0);
  int result = -1;
  ASSERT_EQ(waitpid(child, &result, 0), child);
  EXPECT_EQ(result, 0);
}

void ForkAndExit() {
  const pid_t child = fork();
  if (child == 0) std::exit(0);
  Await(child);
}

// A static object of the host may end the session.
void EndTheSessionAndExit() {
  std::exit(CCatiaV5Session::TerminateV5Session() == codes::kMainStepFailed ? 0 : 1);
}

void ForkAndEndTheSession() {
  const pid_t child = fork();
  if (child == 0) EndTheSessionAndExit();
  Await(child);
}

class Forking : public ::testing::Test {
protected:
  Forking() {
    std::fflush(stdout);  // the children would write what the test has printed, too
    setenv("TRB_NORVLUMO_LOGFILE", "TRUE", 1);
    setenv("TRB_NORVLUMO_LOGFILE_PATH", folder_.Path().c_str(), 1);
  }
  ~Forking() override {
    unsetenv("TRB_NORVLUMO_LOGFILE");
    unsetenv("TRB_NORVLUMO_LOGFILE_PATH");
    g_nSessionInitCount = 0;
  }

  // A part and a CGR file, each with its journal, and the session's log.
  std::map<std::string, std::string> Write(void (*disturb)()) {
    g_nSessionInitCount = 0;
    for (const char* name : {"a.CATPart", "a.cgr"}) {
      const std::string path = folder_.File(name);
      const RunningSession session;
      KvWBodyProp body;
      if (path.ends_with(".CATPart")) session.Module().InitializeCATPart(&body, KvWV5Rx(12), false);
      int journal = 0;
      session.Module().CreateV5File(path.c_str(), folder_.File(std::string(name) + ".xml").c_str(), journal,
                                    false);
      EXPECT_EQ(journal, 0);
      disturb();
      for (int i = 0; i < 1000; ++i) {  // more than any buffer holds
        if (path.ends_with(".cgr")) {
          CKvWSheetBody().SetVisualData(mesh_.Body());
        } else {
          CKvWLine3D().CreateEntity({0, 0, 0}, {1, 2, i + 1.0}, nullptr);
        }
        if (i % 300 == 0) disturb();
      }
      if (path.ends_with(".CATPart")) {
        const KvWVector points[] = {{1, 2, 3}, {4, 5, 6}};
        EXPECT_GT(CKvWCloudPointSet().CreateEntity(2, points, false), 0);
        disturb();
      }
      EXPECT_EQ(session.Module().CloseV5File(0), 1);
    }
    std::map<std::string, std::string> files;
    for (const auto& file : std::filesystem::directory_iterator(folder_.Path()))
      files[file.path().filename()] = ReadWholeFile(file.path());
    return files;
  }

  FixedIdentity identity_;
  ScratchDirectory folder_;
  HostMesh mesh_{20};
};

TEST_F(Forking, LeavesTheFilesOfOpenDocumentsAlone) {
  mesh_.AddFace({0, 1, 2});
  const auto undisturbed = Write([] {});
  EXPECT_EQ(undisturbed.size(), 6u) << "two documents, their journals, the file of clouds, the log";
  for (const auto disturb : {ForkAndExit, ForkAndEndTheSession}) {
    for (const bool isNew : {false, true}) {
      for (const auto& [name, content] : undisturbed) {
        if (isNew) std::filesystem::remove(folder_.File(name));
      }
      const auto files = Write(disturb);
      for (const auto& [name, content] : undisturbed) {
        const bool tellsMore = disturb != ForkAndExit && name.ends_with(".log");  // of the child's calls
        EXPECT_TRUE(files.at(name) == content || tellsMore) << name;
      }
      EXPECT_EQ(files.size(), undisturbed.size());
    }
  }
}

// The child has geometry that waits for its body, and the parent has written its own there.
TEST_F(Forking, AChildThatEndsTheSessionLaterWritesNothing) {
  const auto write = [&](bool forks) {
    const std::string path = folder_.File("b.CATPart");
    const RunningSession session;
    session.Module().CreateV5File(path.c_str(), false);
    for (int i = 0; i < 100; ++i) {
      CKvWSphericalSurface().CreateEntity({0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, i + 1, 0, 1, 0, 1,
                                          false, nullptr);
    }
    int gate[2] = {};
    EXPECT_EQ(pipe(gate), 0);
    const pid_t child = forks ? fork() : 0;
    if (forks && child == 0) {
      char byte = 0;
      if (read(gate[0], &byte, 1) == 1) EndTheSessionAndExit();
      std::exit(2);
    }
    for (int i = 0; i < 1000; ++i) CKvWLine3D().CreateEntity({0, 0, 0}, {1, 2, i + 1.0}, nullptr);
    EXPECT_EQ(::write(gate[1], "x", 1), 1);
    if (forks) Await(child);
    for (const int end : gate) close(end);
    EXPECT_EQ(session.Module().CloseV5File(0), 1);
    return ReadWholeFile(path);
  };
  EXPECT_TRUE(write(true) == write(false));
}

}  // namespace
}  // namespace norvlumo::testing
