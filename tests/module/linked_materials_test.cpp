/*
 * Creating a linked material document and adding materials to it are tested through Module(),
 * mostly by their refusals. The document comes first: without one a material gets -1. State is set
 * directly on part_ where a test needs a later stage.
 */
#include "norvlumo/materials/material_document.h"
#include "tests/module/module_fixture.h"

namespace norvlumo::testing {
namespace {

class LinkedMaterialsTest : public PartTest {
protected:
  std::string path_ = folder_.File("m.CATMaterial");
};

TEST_F(LinkedMaterialsTest, RefusalsLeaveAnExistingFileAlone) {
  WriteWholeFile(path_, "precious");
  part_.release = kR18;
  EXPECT_EQ(Module().CreateLinkedMaterialDoc(path_.c_str()), -6220);
  part_.release = kR19;
  EXPECT_EQ(Module().CreateLinkedMaterialDoc((folder_.Path() + "/none/m.CATMaterial").c_str()), -5001);
  part_.content.linkedMaterial = true;
  EXPECT_EQ(Module().CreateLinkedMaterialDoc(path_.c_str()), -6105);
  // The null path is reported although the part already has a linked document, so the path is
  // checked first here.
  EXPECT_EQ(Module().CreateLinkedMaterialDoc(nullptr), -5002);
  CCatiaV5File bare;
  WorkOn(bare);
  EXPECT_EQ(Module().CreateLinkedMaterialDoc(path_.c_str()), -5103);
  // The old content shows that no refusal had opened the file for writing.
  EXPECT_EQ(ReadWholeFile(path_), "precious");
}

TEST_F(LinkedMaterialsTest, TakeTheNameOfNoOtherKind) {
  // The ending is compared without regard to case. One that belongs to no other kind, such as
  // ".1", is accepted.
  for (const char* name : {"part.CATPart", "b.catproduct", "c.cgr"})
    EXPECT_EQ(Module().CreateLinkedMaterialDoc(folder_.File(name).c_str()), -5000) << name;
  EXPECT_GT(Module().CreateLinkedMaterialDoc(folder_.File("steel.1").c_str()), 0);
}

TEST_F(LinkedMaterialsTest, MaterialsNeedADocument) {
  KvWMaterial material;
  EXPECT_EQ(Module().AddMaterialToLinkedFile(nullptr, false), -1);
  EXPECT_EQ(Module().AddMaterialToLinkedFile(&material, true), -1);
  EXPECT_FALSE(part_.linkedMaterialAdded);
  CCatiaV5File bare;
  WorkOn(bare);
  EXPECT_EQ(Module().AddMaterialToLinkedFile(&material, false), -12002);
}

TEST_F(LinkedMaterialsTest, OnlyTheFirstMaterialCanGoToTheFirstBody) {
  KvWMaterial material;
  // Placed directly, so that no document has to be created on disk first.
  part_.linkedMaterial = std::make_unique<CCatV5Material>(path_, kR19, false);
  Module().AddMaterialToLinkedFile(&material, false);
  EXPECT_EQ(Module().AddMaterialToLinkedFile(&material, true), -6108);
}

}  // namespace
}  // namespace norvlumo::testing
