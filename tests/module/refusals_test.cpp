// CGR documents have no writer yet. What ends in one is refused, and leaves documents and files as they were.

#include "tests/module/host_part.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

class Refusals : public ::testing::Test {
protected:
  Refusals() { CKvWSetTemporaryDir(folder_.Path().c_str()); }

  void ExpectOnlyThese(const std::set<std::string>& names) {
    EXPECT_EQ(FilesIn(folder_), names);
    for (const std::string& name : names) EXPECT_EQ(ReadWholeFile(folder_.File(name)), "precious") << name;
  }

  RunningSession session_;
  ScratchDirectory folder_;
};

// Each creation would write a document and its journal, first where neither exists, then where both do.
TEST_F(Refusals, NeitherLeaveFilesNorTouchThem) {
  KvWCgrOpt cgrOptions;
  cgrOptions.filePath = CopyText(folder_.File("a.cgr").c_str());
  cgrOptions.journal = true;
  CKvWSetTemporaryDir(folder_.File("missing").c_str());  // so that the document cannot be set up

  const std::set<std::string> all = {"a.cgr", "a.xml"};
  for (const std::set<std::string>& existing : {std::set<std::string>(), all}) {
    for (const std::string& name : existing) WriteWholeFile(folder_.File(name), "precious");
    CCatV5Module& module = session_.Module();
    CKvWCATCgr* cgr = nullptr;
    EXPECT_EQ(module.CreateV5Cgr(&cgrOptions, cgr), -10001);
    ExpectOnlyThese(existing);

    int journal = 0;
    EXPECT_EQ(module.CreateV5File(cgrOptions.filePath, nullptr, journal, false), -10001);
    EXPECT_EQ(&session_.Module(), &module) << "no document has become the work document";
    ExpectOnlyThese(existing);
  }
  CKvWSetTemporaryDir(nullptr);
}

}  // namespace
}  // namespace norvlumo::testing
