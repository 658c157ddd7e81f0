#include <gtest/gtest.h>
#include <sys/stat.h>

#include <functional>
#include <latch>
#include <thread>
#include <vector>

#include "norvlumo/module/part_interface.h"
#include "norvlumo/module/product_interface.h"
#include "norvlumo/product/existing_file.h"
#include "norvlumo/session/entity.h"
#include "tests/support/fixed_identity.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

// Calls in a row, each with its result. Names are files of an empty folder.
struct Call {
  std::function<int(CCatV5Module&, const ScratchDirectory&)> call;
  int result;
};

Call Part(int release, int result, int bodyType = 0) {
  return {[=](CCatV5Module& module, const ScratchDirectory&) {
            KvWBodyProp properties;
            properties.bodyType = bodyType;
            return module.InitializeCATPart(&properties, KvWV5Rx(release), false);
          },
          result};
}
Call PartWithoutBody(int result) {
  return {[](CCatV5Module& module, const ScratchDirectory&) {
            return module.InitializeCATPart(nullptr, KvWV5Rx(0), false);
          },
          result};
}
Call PartOf(KvWMaterialGeneric* material, int release, int result) {
  return {[=](CCatV5Module& module, const ScratchDirectory&) {
            KvWBodyProp properties;
            properties.SetMaterial(material);
            return module.InitializeCATPart(&properties, KvWV5Rx(release), false);
          },
          result};
}
Call ProductCall(int release, int result) {
  return {[=](CCatV5Module& module, const ScratchDirectory&) {
            return module.InitializeCATProduct(KvWV5Rx(release));
          },
          result};
}
Call Cgr(int release, int result) {
  return {[=](CCatV5Module& module, const ScratchDirectory&) {
            return module.InitializeCATCGR(KvWV5Rx(release), false);
          },
          result};
}
Call Create(const char* name, int result, bool existing = false) {
  return {[=](CCatV5Module& module, const ScratchDirectory& folder) {
            return module.CreateV5File(folder.File(name).c_str(), existing);
          },
          result};
}
Call Close() {
  return {[](CCatV5Module& module, const ScratchDirectory&) { return module.CloseV5File(0); }, 0};
}

TEST(Creation, RefusesInSessionMode) {
  KvWMaterial fibre;
  fibre.analysis = new KvWFiberMaterial;
  KvWMaterialAsLink link;
  link.SetReferenceMaterialID(4);

  const std::vector<std::vector<Call>> cases = {
      {Create("a.model", -5000)},
      {Create("a.CATMaterial", -5000)},
      {Create("a", -5000)},
      {Create("missing/a.CATPart", -5001)},
      {Create("", -5001)},
      {Create("a\\\xC3\xA4.CATPart", -5002)},
      {Create("a.cgr", -6240, true)},
      {Create("a.CATPart", -6240, true)},
      {Part(30, -6220), Part(-1, -6220)},
      {PartWithoutBody(-6003), Create("a.CATPart", -6011)},
      {Part(3, -6003, 1), Part(3, -6003, 3), Create("a.CATPart", -6011), Close(), Part(4, 0, 1)},
      {Part(4, 0), Part(4, -6003), Create("a.CATPart", -6011), Close(), Part(4, 0)},
      {PartOf(&fibre, 3, -6101), Close(), PartOf(&fibre, 4, 0), Close(), PartOf(&link, 4, -6107)},
      {ProductCall(9, 0), ProductCall(9, -6008), Create("a.CATProduct", -6012)},
      {ProductCall(23, -6010), ProductCall(-1, -6010), Part(0, 0)},
      {Cgr(9, 0), Cgr(9, -6014), Create("a.CGR", -6013)},
      {Cgr(23, 0), Create("a.cgr", -6220)},
      // A call for another kind refuses every kind.
      {Part(9, 0), Create("a.CATProduct", -6012), Create("a.cgr", -6013)},
      {ProductCall(9, 0), Part(9, -6009), Create("a.CATPart", -6011), Create("a.CATProduct", -6012)},
      {ProductCall(9, 0), Cgr(9, -6015), Create("a.CATPart", -6011), Create("a.CATProduct", -6012),
       Create("a.cgr", -6013)},
      {Cgr(9, 0), Part(9, -6009), ProductCall(9, -6010)},
      {Part(9, 0), ProductCall(9, -6010)},
  };
  for (std::size_t i = 0; i < cases.size(); ++i) {
    const RunningSession session;
    const ScratchDirectory folder;
    for (std::size_t j = 0; j < cases[i].size(); ++j) {
      EXPECT_EQ(cases[i][j].call(session.Module(), folder), cases[i][j].result)
          << "case " << i << ", call " << j;
    }
    EXPECT_TRUE(folder.IsEmpty()) << "case " << i;
    EXPECT_EQ(g_nLastDocSerial, 0) << "case " << i;
  }
  const RunningSession session;
  EXPECT_EQ(session.Module().CreateV5File(nullptr, false), -5002);
}

// What a host announces next is made, whether it creates again or announces anew; only a document that was
// made uses an announcement up.
TEST(Creation, AnAnnouncementOutlastsARefusal) {
  const ScratchDirectory folder;
  const std::string part = folder.File("a.CATPart"), product = folder.File("a.CATProduct");
  const auto withoutTemporaryFiles = [&](CCatV5Module& module, const ScratchDirectory&) {
    CKvWSetTemporaryDir(folder.File("missing").c_str());
    const int result = module.CreateV5File(part.c_str(), false);
    CKvWSetTemporaryDir(nullptr);
    return result;
  };
  for (const Call& refused : {Create("a.txt", -5000), Create("missing/a.CATPart", -5001),
                              Create("a\\\xC3\xA4.CATPart", -5002), Create("none.CATPart", -6240, true),
                              Create("a.CATProduct", -6012), Call{withoutTemporaryFiles, -10001}}) {
    SCOPED_TRACE(refused.result);
    const RunningSession session;
    CCatV5Module& module = session.Module();
    const auto announceAndFail = [&] {
      EXPECT_EQ(Part(22, 0).call(module, folder), 0);
      EXPECT_EQ(refused.call(module, folder), refused.result);
    };
    announceAndFail();
    ASSERT_EQ(module.CreateV5File(part.c_str(), false), 1);
    EXPECT_EQ(WorkDocument().release, kR32);
    ASSERT_EQ(module.CreateV5File(part.c_str(), false), 2);
    EXPECT_EQ(WorkDocument().release, kR10) << "the first has used it up";

    announceAndFail();
    announceAndFail();
    EXPECT_EQ(module.InitializeCATProduct(KvWV5Rx(12)), 0);
    EXPECT_EQ(module.InitializeCATProduct(KvWV5Rx(12)), -6008) << "no creation lies between";
    EXPECT_EQ(module.CreateV5File(product.c_str(), false), -6012);
    EXPECT_EQ(module.CreateV5File(product.c_str(), false), -6012);
    EXPECT_EQ(module.InitializeCATProduct(KvWV5Rx(12)), 0);
    ASSERT_EQ(module.CreateV5File(product.c_str(), false), 3);
    EXPECT_EQ(WorkDocument().release, kR22);
  }
}

TEST(Creation, AnAnnouncementOutlastsAClose) {
  const RunningSession session;
  const ScratchDirectory folder;
  CCatV5Module& module = session.Module();
  for (const int closed : {1, 0, -1, -5001}) {
    Part(9, 0).call(module, folder);
    const int open = module.CreateV5File(folder.File("a.CATPart").c_str(), false);
    EXPECT_EQ(Part(22, 0).call(module, folder), 0);
    module.CloseV5File(closed == 1 ? open : closed);
    ASSERT_GT(module.CreateV5File(folder.File("b.CATPart").c_str(), false), 0);
    EXPECT_EQ(WorkDocument().release, kR32) << closed;

    EXPECT_EQ(Part(9, 0).call(module, folder), 0);
    module.CloseV5File(closed);
    EXPECT_EQ(Part(22, 0).call(module, folder), 0) << "in its place";
    ASSERT_GT(module.CreateV5File(folder.File("b.CATPart").c_str(), false), 0);
    EXPECT_EQ(WorkDocument().release, kR32) << closed;
  }
}

TEST(Creation, ASoundAnnouncementTakesThePlaceOfARefusedOne) {
  KvWMaterial fibre;
  fibre.analysis = new KvWFiberMaterial;
  const ScratchDirectory folder;
  for (const Call& refused : {Part(0, -6003, 1), PartWithoutBody(-6003), PartOf(&fibre, 3, -6101),
                              Part(30, -6220), ProductCall(30, -6010)}) {
    const RunningSession session;
    EXPECT_EQ(refused.call(session.Module(), folder), refused.result);
    EXPECT_EQ(Part(22, 0).call(session.Module(), folder), 0) << refused.result;
    EXPECT_EQ(session.Module().CreateV5File(folder.File("a.CATPart").c_str(), false), 1) << refused.result;
    EXPECT_EQ(WorkDocument().release, kR32);
  }
}

TEST(Creation, ARefusalKeepsTheModesOfTheNextDocument) {
  const RunningSession session;
  const ScratchDirectory folder;
  CCatV5Module& module = session.Module();
  const auto create = [&](const char* name) { return module.CreateV5File(folder.File(name).c_str(), false); };
  EXPECT_EQ(module.InitializeCATCGR(KvWV5Rx(9), true), 0);
  CKvWSetTemporaryDir(folder.File("missing").c_str());
  EXPECT_EQ(create("a.cgr"), -10001);
  CKvWSetTemporaryDir(nullptr);
  ASSERT_EQ(create("a.cgr"), 1);
  EXPECT_TRUE(WorkDocument().cgrOption);

  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(module.InitializeCATProduct(KvWV5Rx(9)), 0);
    EXPECT_EQ(module.ProcessScenes(), 0);
    EXPECT_EQ(create("missing/a.CATProduct"), -5001);
  }
  ASSERT_EQ(create("a.CATProduct"), 2);
  EXPECT_TRUE(WorkDocument().processesScenes);
  ASSERT_EQ(create("b.CATProduct"), 3);
  EXPECT_FALSE(WorkDocument().processesScenes);

  EXPECT_EQ(module.ProcessScenes(), 0);
  EXPECT_EQ(create("missing/a.CATProduct"), -5001);
  EXPECT_EQ(module.InitializeCATProduct(KvWV5Rx(9)), 0);
  ASSERT_EQ(create("c.CATProduct"), 4);
  EXPECT_FALSE(WorkDocument().processesScenes) << "announced anew, without them";
}

TEST(Creation, ARefusalLeavesAnExistingFileAlone) {
  const RunningSession session;
  const ScratchDirectory folder;
  for (const char* name : {"a.model", "a.CATProduct", "a.CATPart", "a.cgr", "\xC3\xA4.CATPart"}) {
    const std::string path = folder.File(name);
    WriteWholeFile(path, "content");
    session.Module().InitializeCATProduct(KvWV5Rx(9));
    session.Module().InitializeCATProduct(KvWV5Rx(9));
    EXPECT_LT(session.Module().CreateV5File(path.c_str(), false), 0) << name;
    EXPECT_EQ(ReadWholeFile(path), "content") << name;
  }
}

TEST(Creation, KeepsWhatFitsOfTheFirstBody) {
  const RunningSession session;
  KvWBodyProp properties;
  properties.name = CopyText("Body");
  properties.layerName = CopyText("Layer");
  properties.color = {300, 0, 0};
  properties.layer = 1000;
  EXPECT_EQ(session.Module().InitializeCATPart(&properties, KvWV5Rx(9), true), 0);
  EXPECT_STREQ(g_DefaultBodyProp.name, "Body");
  EXPECT_EQ(g_DefaultBodyProp.color.r, -1);
  EXPECT_EQ(g_DefaultBodyProp.layer, -1);
  EXPECT_EQ(g_DefaultBodyProp.layerName, nullptr);
  EXPECT_TRUE(FindSessionDocument(0)->IsVisualizationEnabled());

  EXPECT_EQ(session.Module().InitializeCATPart(&properties, KvWV5Rx(30), true), -6220);
  EXPECT_EQ(g_DefaultBodyProp.name, nullptr);
  session.Module().CloseV5File(0);
  EXPECT_EQ(session.Module().InitializeCATPart(&properties, KvWV5Rx(8), true), 0);
  EXPECT_FALSE(FindSessionDocument(0)->IsVisualizationEnabled()) << "no earlier release has it";
}

TEST(Creation, AnnouncementsEndWithTheirSession) {
  for (int round = 0; round < 2; ++round) {
    CCatiaV5Session::InitializeV5Session();
    EXPECT_EQ(CCatiaV5Session::GetSessionObject()->ProcessScenes(), 0);
    EXPECT_EQ(CCatiaV5Session::GetSessionObject()->InitializeCATProduct(KvWV5Rx(9)), 0);
    CCatiaV5Session::TerminateV5Session();
  }
}

// ---- Documents of session mode ----

TEST(Creation, GivesEachDocumentAnIdAndMakesItCurrent) {
  const RunningSession session;
  const ScratchDirectory folder;
  CCatV5Module& own = session.Module();
  for (const char* refused : {"a.model", "a.CATPart/b.CATPart"}) {
    EXPECT_LT(own.CreateV5File(folder.File(refused).c_str(), false), 0);
  }
  EXPECT_EQ(own.CreateV5File(folder.File("a.CATPart").c_str(), false), 1);
  EXPECT_EQ(g_bEntityInterfaceMode, 0);

  EXPECT_EQ(session.Module().CreateV5File(folder.File("b.CATPart").c_str(), false), 2);
  EXPECT_EQ(FindSessionDocument(1)->path, folder.File("a.CATPart"));
  EXPECT_EQ(session.Module().CreateV5File(folder.File("b.txt").c_str(), false), -5000)
      << "a refused document gives no other document's id";
  EXPECT_EQ(g_nCurrentDocSerial, 2);
}

TEST(Creation, APartTakesOverWhatWasAnnounced) {
  const RunningSession session;
  const ScratchDirectory folder;
  KvWBodyProp properties;
  properties.bodyType = 1;
  properties.color = {1, 2, 3};
  session.Module().InitializeCATPart(&properties, KvWV5Rx(12), true);
  ASSERT_EQ(session.Module().CreateV5File(folder.File("a.CATPart").c_str(), false), 1);
  EXPECT_EQ(g_bPartInitialized, 0);
  const auto& announced = dynamic_cast<CCatV5Part&>(WorkDocument());
  EXPECT_EQ(announced.release, kR22);
  EXPECT_EQ(announced.mainBodyKind, BodyKind::kHybridBody);
  EXPECT_EQ(announced.mainBodyProperties.color.b, 3);
  EXPECT_TRUE(announced.visualization);

  // Announcing the next part changes nothing of this one.
  EXPECT_EQ(session.Module().InitializeCATPart(&properties, KvWV5Rx(4), false), 0);
  EXPECT_TRUE(announced.visualization);
}

TEST(Creation, OpensTheJournalOfTheNewDocument) {
  const RunningSession session;
  const ScratchDirectory folder;
  int journal = 1;
  EXPECT_EQ(session.Module().CreateV5File(folder.File("a.model").c_str(), nullptr, journal, false), -5000);
  EXPECT_EQ(journal, -5406);
  EXPECT_TRUE(folder.IsEmpty());
  EXPECT_EQ(session.Module().CreateV5File(folder.File("a.CATPart").c_str(), nullptr, journal, false), 1);
  EXPECT_EQ(journal, 0);
  EXPECT_EQ(session.Module().CreateV5LogFile(nullptr), -5404);
  EXPECT_EQ(session.Module().CreateV5File(folder.File("b.CATPart").c_str(),
                                          folder.File("missing/b.xml").c_str(), journal, false),
            2);
  EXPECT_EQ(journal, -5405);
  CCatiaV5File& part = WorkDocument();
  part.RegisterEntity(7, std::make_shared<CCatV5Entity>(part, EntityType::kPoint));
  EXPECT_EQ(session.Module().CreateV5LogFile(nullptr), -5403) << "the first entity would be missing";
  part.UnregisterEntity(7);
  EXPECT_EQ(session.Module().CreateV5LogFile(nullptr), 0);
  session.Module().CloseV5File(-1);
  EXPECT_EQ(session.Module().CreateV5LogFile(nullptr), -1) << "the session's own document has none";
  for (const std::string name : {"a", "b"}) {
    EXPECT_TRUE(ReadWholeFile(folder.File(name + ".xml")).ends_with("</" + name + ".CATPart>"));
  }
}

TEST(Creation, NeverWaitsForAPipe) {
  const RunningSession session;
  const ScratchDirectory folder;
  ASSERT_EQ(mkfifo(folder.File("pipe").c_str(), 0600), 0);
  const auto link = [&](const char* name) {
    std::filesystem::create_symlink("pipe", folder.File(name));
    return folder.File(name);
  };
  const std::string part = link("a.CATPart");
  EXPECT_EQ(session.Module().CreateV5File(part.c_str(), false), -5001);
  EXPECT_EQ(session.Module().CreateV5File(part.c_str(), true), -6240);
  int journal = 0;
  session.Module().CreateV5File(folder.File("b.CATProduct").c_str(), link("b.xml").c_str(), journal, false);
  EXPECT_EQ(journal, -5405);
  EXPECT_EQ(session.Module().AddExistingComponent(part.c_str(), nullptr, 0), -5108);
  EXPECT_EQ(session.Module().AddExistingComponent(link("a.cgr").c_str(), nullptr, 0), -5108);
}

// ---- Documents behind interfaces ----

class InterfaceCreationTest : public ::testing::Test {
protected:
  InterfaceCreationTest() {
    options_.release = KvWV5Rx(9);
    options_.bodyProperties = new KvWBodyProp;
  }
  int Create(const std::string& name) {
    path_ = folder_.File(name);
    options_.filePath = path_.c_str();
    part_ = reinterpret_cast<CKvWCATPart*>(this);  // what a host left there
    return session_.Module().CreateV5CATPart(&options_, part_);
  }

  RunningSession session_;
  ScratchDirectory folder_;
  std::string path_;
  KvWPartOpt options_;
  CKvWCATPart* part_ = nullptr;
};

TEST_F(InterfaceCreationTest, MakesPartsBesideTheSession) {
  const char* name = "\xC3\xA4.CATPart";
  ASSERT_EQ(Create(name), 0);
  EXPECT_EQ(g_mapDocuments.size(), 1U);
  EXPECT_EQ(g_bEntityInterfaceMode, 1);
  EXPECT_EQ(session_.Module().CloseV5CATPart(part_), 1);
  EXPECT_EQ(part_, nullptr);
  EXPECT_TRUE(std::filesystem::remove(folder_.File(name)));

  options_.visualisation = true;
  for (const int release : {8, 9}) {
    options_.release = KvWV5Rx(release);
    ASSERT_EQ(Create("a.CATPart"), 0);
    EXPECT_EQ(static_cast<CKvWCATPartInside*>(part_)->Document().visualization, release == 9);
    delete part_;
    EXPECT_TRUE(folder_.IsEmpty()) << "a part that was never written leaves no file";
  }
}

// Each product learns that an open part, of too late a release for it, will replace an earlier one.
TEST_F(InterfaceCreationTest, ThreadsWriteSideBySide) {
  CCatV5Module& module = session_.Module();
  std::latch start(4);
  const auto write = [&](const std::string& stem) {
    const std::string partPath = folder_.File(stem + ".CATPart");
    const std::string productPath = folder_.File(stem + ".CATProduct");
    KvWPartOpt partOptions;
    partOptions.filePath = partPath.c_str();
    KvWProdOpt productOptions;
    productOptions.filePath = productPath.c_str();
    CKvWCATPart* part = nullptr;
    CKvWCATProduct* product = nullptr;
    EXPECT_EQ(module.CreateV5CATPart(&partOptions, part), 0);
    EXPECT_EQ(module.CloseV5CATPart(part), 1);
    partOptions.release = KvWV5Rx(1);
    start.arrive_and_wait();
    for (int i = 0; i < 500; ++i) {
      ASSERT_EQ(module.CreateV5CATPart(&partOptions, part), 0);
      ASSERT_EQ(module.CreateV5CATProduct(&productOptions, product), 0);
      EXPECT_EQ(product->AddExistingComponent(partPath.c_str(), nullptr, 0), codes::kUnknownFile);
      EXPECT_EQ(module.CloseV5CATProduct(product), 1);
      delete part;
    }
  };
  std::vector<std::jthread> threads;
  for (const char* stem : {"a", "b", "c", "d"}) threads.emplace_back(write, stem);
}

TEST_F(InterfaceCreationTest, ARefusalLeavesNothingBehind) {
  const auto expectRefused = [&](const std::string& name, int code) {
    EXPECT_EQ(Create(name), code) << name;
    EXPECT_EQ(part_, nullptr);
    EXPECT_TRUE(folder_.IsEmpty()) << name;
  };
  expectRefused("missing/a.CATPart", -10001);
  expectRefused("a\\\xC3\xA4.CATPart", -5002);
  options_.journal = true;
  options_.journalPath = CopyText(folder_.File("missing/a.xml").c_str());
  expectRefused("a.CATPart", -5406);
  options_.release = KvWV5Rx(23);
  expectRefused("a.CATPart", -6220);
  options_.existingDocument = true;
  expectRefused("a.CATPart", -6240);
  EXPECT_EQ(session_.Module().CreateV5CATPart(nullptr, part_), -5002);
  options_.filePath = nullptr;
  EXPECT_EQ(session_.Module().CreateV5CATPart(&options_, part_), -5002);
}

TEST_F(InterfaceCreationTest, AnExistingFileSurvivesARefusal) {
  WriteWholeFile(folder_.File("a.CATPart"), "content");
  options_.journal = true;
  options_.journalPath = CopyText(folder_.File("missing/a.xml").c_str());
  EXPECT_EQ(Create("a.CATPart"), -5406);
  EXPECT_EQ(ReadWholeFile(path_), "content");
}

TEST_F(InterfaceCreationTest, EveryKindRefusesAnUnknownRelease) {
  const std::string path = folder_.File("a");
  KvWProdOpt productOptions;
  productOptions.filePath = path.c_str();
  KvWCgrOpt cgrOptions;
  cgrOptions.filePath = CopyText(path.c_str());
  for (const int release : {-1, 23}) {
    options_.release = productOptions.release = cgrOptions.release = KvWV5Rx(release);
    CKvWCATProduct* product = nullptr;
    CKvWCATCgr* cgr = nullptr;
    EXPECT_EQ(Create("a"), -6220);
    EXPECT_EQ(session_.Module().CreateV5CATProduct(&productOptions, product), -6220);
    EXPECT_EQ(session_.Module().CreateV5Cgr(&cgrOptions, cgr), -6220);
  }
  EXPECT_TRUE(folder_.IsEmpty());
}

// ---- Existing documents ----

TEST_F(InterfaceCreationTest, ARewrittenPartKeepsItsIdentifier) {
  ASSERT_EQ(Create("a.CATPart"), 0);
  ASSERT_EQ(session_.Module().CloseV5CATPart(part_), 1);
  std::string identifier;
  ASSERT_EQ(CCatiaV5File::ReadExistingDocumentId(path_, identifier), 0);

  options_.existingDocument = true;
  ASSERT_EQ(Create("a.CATPart"), 0);
  ASSERT_EQ(session_.Module().CloseV5CATPart(part_), 1);
  std::string rewritten;
  EXPECT_EQ(CCatiaV5File::ReadExistingDocumentId(path_, rewritten), 0);
  EXPECT_EQ(rewritten, identifier);

  ASSERT_EQ(session_.Module().CreateV5File(path_.c_str(), true), 1);
  ASSERT_EQ(session_.Module().CloseV5File(1), 1);
  EXPECT_EQ(CCatiaV5File::ReadExistingDocumentId(path_, rewritten), 0);
  EXPECT_EQ(rewritten, identifier);

  ASSERT_EQ(session_.Module().CreateV5File(path_.c_str(), false), 2);
  ASSERT_EQ(session_.Module().CloseV5File(2), 1);
  EXPECT_EQ(CCatiaV5File::ReadExistingDocumentId(path_, rewritten), 0);
  EXPECT_NE(rewritten, identifier);
}

// Links of other documents end with the date of the object, and hold while its number has the same one.
TEST_F(InterfaceCreationTest, WhatOthersLinkToKeepsItsDate) {
  const FixedIdentity fixed;
  const auto datesOf = [](const std::string& path, ComponentKind kind) {
    ExistingFiles files;
    const ExistingFile* file = files.Find(path, kind);
    return file == nullptr ? std::vector<std::uint32_t>()
                           : std::vector{file->DateOf(file->root), file->DateOf(file->bag.bag),
                                         file->DateOf(file->bag.shape)};
  };
  constexpr std::uint32_t kTime = FixedIdentity::kTime;
  ASSERT_EQ(Create("a.CATPart"), 0);
  ASSERT_EQ(session_.Module().CloseV5CATPart(part_), 1);
  const std::string product = folder_.File("a.CATProduct");
  ASSERT_EQ(session_.Module().CreateV5File(product.c_str(), false), 1);
  ASSERT_EQ(session_.Module().CloseV5File(1), 1);

  identitySource.time = [] { return kTime + 3600; };
  options_.existingDocument = true;
  ASSERT_EQ(Create("a.CATPart"), 0);
  ASSERT_EQ(session_.Module().CloseV5CATPart(part_), 1);
  EXPECT_EQ(datesOf(path_, ComponentKind::kPart), (std::vector{kTime, kTime, kTime}));
  ASSERT_EQ(session_.Module().CreateV5File(product.c_str(), true), 2);
  ASSERT_EQ(session_.Module().CloseV5File(2), 1);
  EXPECT_EQ(datesOf(product, ComponentKind::kProduct), (std::vector{kTime, kTime, 0U}));

  options_.existingDocument = false;
  ASSERT_EQ(Create("a.CATPart"), 0);
  ASSERT_EQ(session_.Module().CloseV5CATPart(part_), 1);
  EXPECT_EQ(datesOf(path_, ComponentKind::kPart), std::vector(3, kTime + 3600));
}

TEST(Creation, ReadsTheIdentifierOfAnExistingDocument) {
  const std::string directory("CATProdCont\0CATFeatCont.........\x01\x23\x45\x67\x89\xAB\xCD\xEF~~~~~~~~",
                              48);
  const std::string identifier = "0123456789ABCDEF7E7E7E7E7E7E7E7E";
  const ScratchDirectory folder;
  const std::string path = folder.File("a.CATPart");
  std::string read;
  for (const std::size_t position : {0, 990, (1 << 16) - 10, (1 << 16) - 22, 200000}) {
    WriteWholeFile(path, std::string(position, 'C') + directory + directory);
    read.clear();
    EXPECT_EQ(CCatiaV5File::ReadExistingDocumentId(path, read), 0) << position;
    EXPECT_EQ(read, identifier) << position;
  }
  WriteWholeFile(path, directory.substr(0, 47));
  EXPECT_EQ(CCatiaV5File::ReadExistingDocumentId(path, read), -1) << "the file ends within the identifier";
  WriteWholeFile(folder.File("a.cgr"), directory);
  EXPECT_EQ(CCatiaV5File::ReadExistingDocumentId(folder.File("a.cgr"), read), -1);
}

}  // namespace
}  // namespace norvlumo::testing
