#include "norvlumo/platform/host_memory.h"
#include "norvlumo/product/product_document.h"
#include "tests/module/module_fixture.h"

namespace norvlumo::testing {
namespace {

// The product has no components, and answers so to what reaches it.
constexpr int kPassedOn = -1;

class ComponentsTest : public ModuleTest {
protected:
  ComponentsTest() { WorkOn(product_); }

  CCatV5Product product_{"p.CATProduct", kR20, false, ""};
};

TEST_F(ComponentsTest, ValuesInRangeReachTheProduct) {
  const auto expect = [&](int code, std::initializer_list<int> values, auto operation) {
    for (const int value : values) EXPECT_EQ(operation(value), code) << value;
  };
  CCatV5Module& module = Module();
  const auto lineType = [&](int value) { return module.SetComponentLineType(1, value); };
  expect(kPassedOn, {1, 7}, lineType);
  expect(-8002, {0, 8, -1}, lineType);
  const auto thickness = [&](int value) { return module.SetComponentLineThickness(1, value); };
  expect(kPassedOn, {1, 55}, thickness);
  expect(-8003, {0, 56, -1}, thickness);
  expect(-8000, {-2, 256}, [&](int value) { return module.SetComponentTransparency(1, value); });

  const auto subLineType = [&](int value) { return module.SetSubCompLineType(1, 1, value); };
  expect(kPassedOn, {-1, 1, 7}, subLineType);
  expect(-8002, {-2, 0, 8}, subLineType);
  const auto subThickness = [&](int value) { return module.SetSubCompLineThickness(1, 1, value); };
  expect(kPassedOn, {-1, 1, 55}, subThickness);
  expect(-8003, {-2, 0, 56}, subThickness);
  const auto subTransparency = [&](int value) { return module.SetSubCompTransparency(1, 1, value); };
  expect(kPassedOn, {-1, 0, 255}, subTransparency);
  expect(-8000, {-2, 256}, subTransparency);

  EXPECT_EQ(module.SetSubCompColor(1, 1, {-1, -1, -1}), kPassedOn);
  EXPECT_EQ(module.SetSubCompColor(1, 1, {0, 0, 255}), kPassedOn);
  EXPECT_EQ(module.SetSubCompColor(1, 1, {-1, 0, 0}), -5008);
  EXPECT_EQ(module.SetSubCompColor(1, 1, {0, 0, 256}), -5008);

  EXPECT_EQ(module.SetComponentInstanceName(1, "Wheel"), -5106);
  EXPECT_EQ(module.SetComponentInstanceName(1, ""), -5107);
  EXPECT_EQ(module.SetSubCompTransformationMatrix(1, 1, nullptr), -6204);
}

TEST_F(ComponentsTest, EveryOutcomeIsJournalled) {
  StartJournal();
  EXPECT_EQ(Module().SetComponentLineType(4, 8), -8002);
  // A product is also the module that a host gets while it is the work document.
  EXPECT_EQ(CCatiaV5Session::GetSessionObject()->SetComponentLineThickness(4, 56), -8003);
  EXPECT_EQ(Module().SetSubCompVisibility(4, 2, KvW_SHOW), kPassedOn);
  const std::string journal = Journal();
  EXPECT_NE(journal.find("<EID>-8002</EID>"), std::string::npos) << journal;
  EXPECT_NE(journal.find("<EID>-8003</EID>"), std::string::npos) << journal;
  EXPECT_NE(journal.find("<EID>-1</EID>"), std::string::npos) << journal;
}

TEST_F(ComponentsTest, ExistingComponentsMustExist) {
  const std::string path = folder_.File("a.CATPart");
  KvWTransform placement;
  placement.elements[5] = 1.5;
  EXPECT_EQ(Module().AddExistingComponent(path.c_str(), &placement, -1), -5104);
  EXPECT_EQ(Module().AddExistingComponent(nullptr, &placement, 0), -5002);
  EXPECT_EQ(Module().AddExistingComponent(path.c_str(), &placement, 0), -5102);
  WriteWholeFile(path, "part");
  Log();
  EXPECT_EQ(Module().AddExistingComponent(path.c_str(), &placement, 0), -5108) << "it is no part";
  EXPECT_EQ(Log(), "CCatV5Module::AddExistingComponent\nFileName: " + path +
                       "\nTransform:\n"
                       "\t    0.00000000     0.00000000     0.00000000     0.00000000 \n"
                       "\t    0.00000000     1.50000000     0.00000000     0.00000000 \n"
                       "\t    0.00000000     0.00000000     0.00000000     0.00000000 \n"
                       "\t    0.00000000     0.00000000     0.00000000     0.00000000 \nReturn: -5108\n");
  Module().AddExistingComponent(path.c_str(), nullptr, -1);
  const std::string call = "CCatV5Module::AddExistingComponent\nFileName: " + path + "\nTransform\t:NULL\n";
  EXPECT_EQ(Log(), call);
  EXPECT_EQ(Module().AddExistingComponent(path.c_str(), nullptr, 7), -5104) << "there is none";
  EXPECT_EQ(Log(), call + "Return: -5104\n");
}

TEST_F(ComponentsTest, SubComponentDataGoesBackWhole) {
  char** names = static_cast<char**>(platform::AllocateHostMemory(2 * sizeof(char*)));
  names[0] = platform::CopyTextToHost("a");
  names[1] = platform::CopyTextToHost("b");
  const int values[] = {1, 2};
  int* levels = platform::CopyArrayToHost(values, 2);
  int* ids = nullptr;
  EXPECT_EQ(Module().FreeSubCompData(2, &names, &levels, &ids), 0);
  EXPECT_EQ(names, nullptr);
  EXPECT_EQ(levels, nullptr);
  EXPECT_EQ(Module().FreeSubCompData(2, nullptr, nullptr, nullptr), 0);
}

TEST_F(ComponentsTest, ARefusedListOfSubComponentsIsEmpty) {
  int count = 3;
  char* stale = nullptr;
  char** names = &stale;
  int* levels = &count;
  int* ids = &count;
  StartJournal();
  EXPECT_EQ(Module().GetSubCompData(1, count, names, levels, ids), -5105);
  EXPECT_NE(Journal().find("<EID>-5105</EID>"), std::string::npos);
  EXPECT_EQ(count, 0);
  EXPECT_TRUE(names == nullptr && levels == nullptr && ids == nullptr)
      << "hosts hand them to FreeSubCompData";
}

TEST_F(ComponentsTest, AnnotationsGoToPartsAndProducts) {
  KvWDrwText text;
  KvWDrwNoteObjectAttribute note;
  EXPECT_NE(Module().SetAnnotation(&text), -14000);
  EXPECT_EQ(Module().SetAnnotation(&note), -14000);
  CCatiaV5File bare;
  WorkOn(bare);
  EXPECT_EQ(Module().SetAnnotation(&text), -14000);
}

using OtherDocumentsTest = PartTest;

TEST_F(OtherDocumentsTest, HaveNoComponents) {
  StartJournal();
  EXPECT_EQ(Module().SetComponentColor(1, {}), -6204);
  EXPECT_NE(Journal().find("<EID>-6204</EID>"), std::string::npos);
  EXPECT_EQ(Module().SetComponentLineType(1, 99), -6204);
  EXPECT_EQ(Module().SetComponentMaterial(1, nullptr), -6204);
  EXPECT_EQ(Module().FreeSubCompData(0, nullptr, nullptr, nullptr), -6204);
  Log();
  EXPECT_EQ(Module().AddExistingComponent("x", nullptr, -1), -5101);
  EXPECT_EQ(Log(), "CCatV5Module::AddExistingComponent\nFileName: x\nTransform\t:NULL\nReturn: -5101\n");
}

// What only a part can do leaves a product alone.
TEST_F(ComponentsTest, ProductsRefuseWhatBelongsToParts) {
  KvWBodyProp properties;
  KvWCapture capture;
  const int one = 1;
  CCatV5Module& module = Module();
  EXPECT_EQ(module.CreateCurrentBody(&properties, 0), -6203);
  EXPECT_EQ(module.SetCurrentBody(1), -6203);
  EXPECT_EQ(module.CreateLayers(1, &one, nullptr), -6203);
  EXPECT_EQ(module.CreateFilter(1, &one, "f", KvW_SHOW), -6203);
  EXPECT_EQ(module.CreateSelectionSet("s"), -6203);
  EXPECT_EQ(module.PublishBody(1, "p"), -6203);
  EXPECT_EQ(module.GetDatumElementID("A"), -1);
  EXPECT_EQ(module.CreateCapture(&capture), -6203);
  EXPECT_EQ(module.UpdateCaptureWithBodies(1, 1, &one), -8113);
  EXPECT_EQ(module.UpdateCaptureWithAnnotations(1, 1, &one), -6203);
  EXPECT_EQ(module.SetBodyLevelParameter(KvWParameter(), 1), -13002);
}

}  // namespace
}  // namespace norvlumo::testing
