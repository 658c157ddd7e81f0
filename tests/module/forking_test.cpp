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

void ForkAndExit() {
  const pid_t child = fork();
  if (child == 0) std::exit(0);
  ASSERT_GT(child, 0);
  ASSERT_EQ(waitpid(child, nullptr, 0), child);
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
  for (const bool isNew : {false, true}) {
    for (const auto& [name, content] : undisturbed) {
      if (isNew) std::filesystem::remove(folder_.File(name));
    }
    const auto files = Write(ForkAndExit);
    for (const auto& [name, content] : undisturbed) EXPECT_TRUE(files.at(name) == content) << name;
    EXPECT_EQ(files.size(), undisturbed.size());
  }
}

}  // namespace
}  // namespace norvlumo::testing
