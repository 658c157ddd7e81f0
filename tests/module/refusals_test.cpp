// Materials, products, CGR and material documents have no writers yet. What ends in
// one of them is refused, and leaves documents and files as they were.
#include <functional>
#include <vector>

#include "tests/module/host_part.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

class Refusals : public ::testing::Test {
protected:
  Refusals() { CKvWSetTemporaryDir(folder_.Path().c_str()); }

  // The sizes of the streams of a part with a line, in their order: their bytes hold the time. The calls come
  // between the line and a body, whose numbers and names would move with whatever they leave behind.
  std::vector<std::size_t> Write(int release, const std::function<void(CKvWCATPart&, CKvWLine3D&)>& calls) {
    KvWPartOpt options = PartOptions(path_, release);
    CKvWCATPart* part = nullptr;
    CKvWEntity* entity = nullptr;
    EXPECT_EQ(session_.Module().CreateV5CATPart(&options, part), 0);
    EXPECT_EQ(part->CreateKvWEntity(1, entity, 2), 0);
    auto& line = static_cast<CKvWLine3D&>(*entity);
    EXPECT_GT(line.CreateEntity({0, 0, 0}, {1, 0, 0}, "Line"), 0);
    calls(*part, line);
    KvWBodyProp body;
    body.name = CopyText("Steel");
    EXPECT_EQ(part->CreateBody(&body, 0), 3);
    EXPECT_EQ(part->SetFileProperties({}), 0);
    part->RemoveEntity(entity);
    EXPECT_EQ(session_.Module().CloseV5CATPart(part), 1);

    std::vector<std::size_t> sizes;
    for (const WrittenStream& stream : WrittenFile(path_).streams) sizes.push_back(stream.bytes.size());
    return sizes;
  }

  void ExpectOnlyThese(const std::set<std::string>& names) {
    EXPECT_EQ(FilesIn(folder_), names);
    for (const std::string& name : names) EXPECT_EQ(ReadWholeFile(folder_.File(name)), "precious") << name;
  }

  RunningSession session_;
  ScratchDirectory folder_;
  std::string path_ = folder_.File("a.CATPart");
};

TEST_F(Refusals, LeaveAPartAsItWas) {
  const auto refused = [&](CKvWCATPart& part, CKvWLine3D& line) {
    KvWMaterial material;
    for (int type = 0; type < 4; ++type) {
      KvWBodyProp body;
      body.bodyType = type;
      body.name = CopyText("Steel");
      body.layer = 17;
      body.SetMaterial(&material);
      EXPECT_EQ(part.CreateBody(&body, 0), -5603);
    }
    KvWFileProperties properties;
    properties.partNumber = CopyText("Made of steel");
    properties.displayProperties = new KvWDisplayProp;
    properties.displayProperties->transparency = 80;
    properties.displayProperties->SetMaterial(&material);
    EXPECT_EQ(part.SetFileProperties(properties), -5603);
    EXPECT_EQ(line.SetMaterial(&material), -5603);
    EXPECT_EQ(part.CreateLinkedMaterialDoc(folder_.File("a.CATMaterial").c_str()), -1);
    EXPECT_EQ(part.AddMaterialToLinkedFile(&material, true), -1);
  };
  for (const int release : {6, 22}) {
    EXPECT_EQ(Write(release, refused), Write(release, [](CKvWCATPart&, CKvWLine3D&) {})) << release;
  }
  EXPECT_EQ(FilesIn(folder_), std::set<std::string>{"a.CATPart"});
}

// Each creation would write a document and its journal, first where neither exists, then where both do.
TEST_F(Refusals, NeitherLeaveFilesNorTouchThem) {
  KvWMaterial material;
  KvWPartOpt partOptions = PartOptions(path_, 9);
  partOptions.bodyProperties->SetMaterial(&material);
  KvWCgrOpt cgrOptions;
  cgrOptions.filePath = CopyText(folder_.File("a.cgr").c_str());
  partOptions.journal = cgrOptions.journal = true;

  const std::set<std::string> all = {"a.CATPart", "a.cgr", "a.CATMaterial", "a.xml"};
  for (const std::set<std::string>& existing : {std::set<std::string>(), all}) {
    for (const std::string& name : existing) WriteWholeFile(folder_.File(name), "precious");
    CCatV5Module& module = session_.Module();
    CKvWCATPart* part = nullptr;
    CKvWCATCgr* cgr = nullptr;
    EXPECT_EQ(module.CreateV5CATPart(&partOptions, part), -5601);
    EXPECT_EQ(module.CreateV5Cgr(&cgrOptions, cgr), -10001);
    ExpectOnlyThese(existing);

    int journal = 0;
    EXPECT_EQ(module.InitializeCATPart(partOptions.bodyProperties, KvWV5Rx(9), false), 0);
    EXPECT_EQ(module.CreateV5File(path_.c_str(), nullptr, journal, false), -5601);
    EXPECT_EQ(module.CreateV5File(cgrOptions.filePath, nullptr, journal, false), -10000);
    EXPECT_EQ(&session_.Module(), &module) << "no document has become the work document";
    ExpectOnlyThese(existing);

    const std::string owner = folder_.File("owner.CATPart");
    KvWBodyProp body;
    module.InitializeCATPart(&body, KvWV5Rx(9), false);
    ASSERT_GT(module.CreateV5File(owner.c_str(), false), 0);
    EXPECT_EQ(module.CreateLinkedMaterialDoc(folder_.File("a.CATMaterial").c_str()), -1);
    EXPECT_EQ(module.CloseV5File(0), 1);
    std::filesystem::remove(owner);
    ExpectOnlyThese(existing);
  }
}

}  // namespace
}  // namespace norvlumo::testing
