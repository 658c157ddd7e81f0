#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <memory>
#include <utility>

#include "norvlumo/materials/material_document.h"
#include "norvlumo/module/closing_order.h"
#include "norvlumo/reader.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/small_document.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;

const std::string kCompleteFile("V5_CFV2\0....bodypropertiesdirectory", 35);

bool IsAnyFileOpenIn(const std::string& folder) {
  for (const auto& descriptor : std::filesystem::directory_iterator("/proc/self/fd")) {
    std::error_code error;
    if (std::filesystem::read_symlink(descriptor, error).string().starts_with(folder)) return true;
  }
  return false;
}

class ClosingTest : public ::testing::Test {
protected:
  ClosingTest() { g_bEntityInterfaceMode = 0; }

  SmallDocument& Register(const std::string& name,
                          SmallDocument::Failure failure = SmallDocument::Failure::kNone) {
    auto document = std::make_unique<SmallDocument>(folder_.File(name), failure);
    document->ended = &ended_;
    SmallDocument& registered = *document;
    RegisterDocument(std::move(document));
    return registered;
  }

  ScratchDirectory folder_;
  std::vector<std::string> ended_;
  RunningSession session_;
};

TEST_F(ClosingTest, ClosesAllDocumentsFromTheHighestIdDown) {
  CCatV5Module* own = CCatiaV5Session::GetSessionObject();
  for (const char* name : {"1", "2", "3"}) Register(name);
  EXPECT_EQ(session_.Module().CloseV5File(-1), 0);
  EXPECT_THAT(ended_, ElementsAre(folder_.File("3"), folder_.File("2"), folder_.File("1")));
  for (const char* name : {"1", "2", "3"}) EXPECT_EQ(ReadWholeFile(folder_.File(name)), kCompleteFile);
  EXPECT_EQ(CCatiaV5Session::GetSessionObject(), own);
}

TEST_F(ClosingTest, TheModuleOutlivesTheDocumentsThatItCloses) {
  Register("1");
  CCatV5Module* module = CCatiaV5Session::GetSessionObject();
  Register("2");
  EXPECT_EQ(module->CloseV5File(1), 1);
  EXPECT_EQ(module->CloseV5File(0), 1);
  EXPECT_EQ(module->CloseV5File(0), 0);
  EXPECT_EQ(CCatiaV5Session::GetSessionObject(), module);
}

TEST_F(ClosingTest, ClosingAllTellsOfTheOneThatFailed) {
  Register("1");
  Register("2", SmallDocument::Failure::kOptional);
  Register("3");
  EXPECT_EQ(session_.Module().CloseV5File(-1), -5605);
  EXPECT_EQ(ended_.size(), 3U);
  for (const char* name : {"1", "3"}) EXPECT_EQ(ReadWholeFile(folder_.File(name)), kCompleteFile);
}

TEST_F(ClosingTest, ADocumentStaysInTheFolderThatItWasCreatedIn) {
  const ScratchDirectory other;
  for (const ScratchDirectory* folder : {&std::as_const(folder_), &other})
    WriteWholeFile(folder->File("1"), "old");
  const WorkingDirectory first(folder_.Path());
  RegisterDocument(std::make_unique<SmallDocument>("1"));
  const WorkingDirectory second(other.Path());
  EXPECT_EQ(session_.Module().CloseV5File(0), 1);
  EXPECT_EQ(ReadWholeFile(folder_.File("1")), kCompleteFile);
  EXPECT_EQ(ReadWholeFile(other.File("1")), "old");
}

TEST_F(ClosingTest, AFileThatWasWrittenMeanwhileIsReplacedWholeOrNotAtAll) {
  const std::string longer(100, 'x');
  Register("1");
  WriteWholeFile(folder_.File("1"), longer);
  EXPECT_EQ(session_.Module().CloseV5File(0), 1);
  EXPECT_EQ(ReadWholeFile(folder_.File("1")), kCompleteFile);

  auto abandoned = std::make_unique<SmallDocument>(folder_.File("2"));
  WriteWholeFile(folder_.File("2"), longer);
  abandoned = nullptr;
  EXPECT_EQ(ReadWholeFile(folder_.File("2")), longer);
}

TEST_F(ClosingTest, ClosesOneDocument) {
  for (const char* name : {"1", "2", "3"}) Register(name);
  EXPECT_EQ(session_.Module().CloseV5File(1), 1);
  EXPECT_EQ(session_.Module().CloseV5File(1), 0) << "its id is never used again";
  EXPECT_EQ(session_.Module().CloseV5File(-2), 0);
  EXPECT_EQ(session_.Module().CloseV5File(0), 1) << "the third is still at work";
  EXPECT_EQ(session_.Module().CloseV5File(0), 0) << "closing makes no other document current";
  EXPECT_EQ(CCatiaV5Session::SetWorkPart(2), 0);
  EXPECT_EQ(session_.Module().CloseV5File(0), 1);
  EXPECT_THAT(ended_, ElementsAre(folder_.File("1"), folder_.File("3"), folder_.File("2")));
}

TEST_F(ClosingTest, TerminationWritesWhatIsOpen) {
  Register("1");
  EXPECT_EQ(CCatiaV5Session::TerminateV5Session(), 0);
  EXPECT_EQ(ReadWholeFile(folder_.File("1")), kCompleteFile);
}

TEST_F(ClosingTest, TerminationTellsOfADocumentThatFailed) {
  Register("1", SmallDocument::Failure::kOptional);
  EXPECT_EQ(CCatiaV5Session::TerminateV5Session(), -5605);
  EXPECT_EQ(CCatiaV5Session::GetSessionObject(), nullptr);
}

struct FailedClose {
  SmallDocument::Failure failure;
  int result;
};

TEST_F(ClosingTest, AFailedCloseLeavesNothingOpenOrHalfWritten) {
  using enum SmallDocument::Failure;
  for (const auto& [failure, result] : {FailedClose{kMain, -5604}, {kOptional, -5605}, {kDirectory, -5605}}) {
    SmallDocument& document = Register("part", failure);
    ASSERT_EQ(document.OpenJournal(document, folder_.File("journal").c_str(), nullptr), 0);
    EXPECT_EQ(session_.Module().CloseV5File(0), result);
    EXPECT_FALSE(std::filesystem::exists(folder_.File("part")));
    EXPECT_FALSE(IsAnyFileOpenIn(folder_.Path()));
    EXPECT_TRUE(ReadWholeFile(folder_.File("journal")).ends_with("</_journal>") ||
                ReadWholeFile(folder_.File("journal")).ends_with("</journal>"));
  }
  EXPECT_EQ(ended_.size(), 3U);
}

TEST_F(ClosingTest, AFullDiskIsNoSuccess) {
  if (!std::filesystem::exists("/dev/full")) GTEST_SKIP();
  std::filesystem::create_symlink("/dev/full", folder_.File("part"));
  Register("part", SmallDocument::Failure::kFullDisk);
  EXPECT_EQ(session_.Module().CloseV5File(0), -5604);
  Register("part");  // so small that the disk refuses it only when the file is closed
  EXPECT_EQ(session_.Module().CloseV5File(0), -5605);
  EXPECT_TRUE(std::filesystem::exists("/dev/full"));
}

class ClosingProducts : public ClosingTest {
protected:
  // Begins one in session mode, with the parts and products of those names in it.
  int Open(const std::string& name, const std::vector<std::string>& components = {}, bool existing = false) {
    const bool isPart = name.ends_with("Part");
    if (isPart) {
      session_.Module().InitializeCATPart(&body_, KvWV5Rx(12), false);
    } else {
      session_.Module().InitializeCATProduct(KvWV5Rx(12));
    }
    const int id = session_.Module().CreateV5File(folder_.File(name).c_str(), existing);
    EXPECT_GT(id, 0) << name;
    for (const std::string& component : components) {
      EXPECT_GT(session_.Module().AddExistingComponent(folder_.File(component).c_str(), nullptr, 0), 0);
    }
    return id;
  }
  void Write(const std::string& name, const std::vector<std::string>& components = {}) {
    EXPECT_EQ(session_.Module().CloseV5File(Open(name, components)), 1);
  }

  KvWBodyProp body_;
};

TEST_F(ClosingProducts, FollowThoseThatTheyContain) {
  const std::string a = "A.CATProduct", b = "B.CATProduct", c = "C.CATProduct", d = "D.CATProduct",
                    closed = "Closed.CATProduct", outer = "Outer.CATProduct";
  for (const std::string& name : {a, b, c, d}) Write(name);
  Write(closed, {a});
  Write(outer, {closed});
  using Names = std::vector<std::string>;
  const struct {
    Names inA, inB, inC, inD;
    const char* order;
  } cases[] = {
      {{}, {}, {}, {}, "DCBA"},
      {{b}, {c}, {d}, {}, "DCBA"},
      {{}, {a}, {b}, {c}, "ABCD"},
      {{}, {}, {a}, {}, "DBAC"},
      {{}, {}, {}, {closed, closed}, "CBAD"},
      {{}, {}, {outer}, {}, "DBAC"},
      {{b}, {a}, {}, {}, "DCBA"},
      {{}, {a}, {a}, {b, c}, "ACBD"},
  };
  for (const auto& [inA, inB, inC, inD, order] : cases) {
    const int first = Open(a, inA, true);
    Open(b, inB, true);
    Open(c, inC, true);
    Open(d, inD, true);
    std::string found;
    for (const int id : OrderProducts()) found += static_cast<char>('A' + id - first);
    EXPECT_EQ(found, order);
    EXPECT_EQ(session_.Module().CloseV5File(-1), 0);
  }
}

// A file that is written anew is another document, which those before don't know.
TEST_F(ClosingProducts, FindWhatWasWrittenWithThem) {
  const std::string nut = "Nut.CATPart", inner = "Inner.CATProduct", outer = "Outer.CATProduct";
  Write(nut);
  Write(inner, {nut});
  Write(outer, {inner, nut});
  for (const bool endsSession : {false, true}) {
    Open(outer, {inner, nut});
    Open(nut);
    Open(inner, {nut});
    Open("Last.CATProduct", {outer});
    EXPECT_EQ(endsSession ? CCatiaV5Session::TerminateV5Session() : session_.Module().CloseV5File(-1), 0);
    const auto product = OpenProductFile(folder_.File("Last.CATProduct").c_str());
    std::string found;
    const auto list = [&](const auto& self, const CKvProduct& node) -> void {
      for (std::int32_t i = 0, status = 0; i < node.GetChildCount(); ++i) {
        const auto child = node.GetChild(i);
        child->GetDocumentPath(status);
        found += child->GetInstanceName() + std::string(status == 0 ? " " : " is missing ");
        self(self, *child);
      }
    };
    list(list, *product);
    EXPECT_EQ(found, "Outer.1 Inner.1 Nut.1 Nut.1 ");
  }
}

class SmallMaterialDocument : public CCatV5Material {
public:
  SmallMaterialDocument(const std::string& outputPath, int& writes)
      : CCatV5Material(outputPath, kR19, false), writes_(writes) {}
  int WriteMainContainers() override {
    ++writes_;
    output.Append(std::vector<std::uint8_t>(64));
    return 1;
  }
  int WriteOptionalContainers() override { return 1; }
  int WriteContainerDirectory() override { return 1; }

private:
  int& writes_;
};

// A linked material document has an id of its own, yet belongs to its part: it is written once, whichever is
// closed.
TEST_F(ClosingTest, ClosesALinkedMaterialDocumentOnce) {
  for (const int closed : {-1, 0, 1}) {
    int writes = 0;
    SmallDocument& part = Register("part");
    const int partId = g_nLastDocSerial;
    part.linkedMaterial = std::make_unique<SmallMaterialDocument>(folder_.File("material"), writes);
    part.linkedMaterialId = ++g_nLastDocSerial;
    g_mapDocuments[part.linkedMaterialId].document = part.linkedMaterial.get();

    session_.Module().CloseV5File(closed == 1 ? part.linkedMaterialId : closed);
    EXPECT_EQ(writes, 1);
    session_.Module().CloseV5File(partId);
    EXPECT_EQ(writes, 1);
    EXPECT_EQ(g_mapDocuments.size(), 1U);
    EXPECT_EQ(std::filesystem::file_size(folder_.File("material")), 64U);
    EXPECT_EQ(ReadWholeFile(folder_.File("part")), kCompleteFile);
  }
}

TEST_F(ClosingTest, InterfacesMustExist) {
  CKvWCATPart* part = nullptr;
  CKvWCATProduct* product = nullptr;
  CKvWCATCgr* cgr = nullptr;
  EXPECT_EQ(session_.Module().CloseV5CATPart(part), -5603);
  EXPECT_EQ(session_.Module().CloseV5CATProduct(product), -5603);
  EXPECT_EQ(session_.Module().CloseV5CATCgr(cgr), -5603);
}

}  // namespace
}  // namespace norvlumo::testing
