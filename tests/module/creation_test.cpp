#include <gtest/gtest.h>

#include <functional>
#include <vector>

#include "norvlumo/session/document.h"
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
Call Product(int release, int result) {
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
      {Create("\xC3\xA4.CATPart", -5002)},
      {Create("a.cgr", -6240, true)},
      {Create("a.CATPart", -6240, true)},
      {Part(30, -6220), Part(-1, -6220)},
      {PartWithoutBody(-6003), Create("a.CATPart", -6011)},
      {Part(3, -6003, 1), Part(3, -6003, 3), Create("a.CATPart", -6011), Close(), Part(4, 0, 1)},
      {Part(4, 0), Part(4, -6003), Create("a.CATPart", -6011), Close(), Part(4, 0)},
      {PartOf(&fibre, 3, -6101), Close(), PartOf(&fibre, 4, 0), Close(), PartOf(&link, 4, -6107)},
      {Product(9, 0), Product(9, -6008), Create("a.CATProduct", -6012)},
      {Product(23, -6010), Product(-1, -6010), Part(0, 0)},
      {Cgr(9, 0), Cgr(9, -6014), Create("a.CGR", -6013)},
      {Cgr(23, 0), Create("a.cgr", -6220)},
      // A call for another kind refuses every kind.
      {Part(9, 0), Create("a.CATProduct", -6012), Create("a.cgr", -6013)},
      {Product(9, 0), Part(9, -6009), Create("a.CATPart", -6011), Create("a.CATProduct", -6012)},
      {Product(9, 0), Cgr(9, -6015), Create("a.CATPart", -6011), Create("a.CATProduct", -6012),
       Create("a.cgr", -6013)},
      {Cgr(9, 0), Part(9, -6009), Product(9, -6010)},
      {Part(9, 0), Product(9, -6010)},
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
