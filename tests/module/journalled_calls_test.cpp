// Which calls of the module leave an entry in the journal, and under which id. What the entries say is tested
// with their writers.
#include <cctype>
#include <vector>

#include "tests/module/host_part.h"
#include "tests/support/made_camera.h"
#include "tests/support/running_session.h"

namespace norvlumo::testing {
namespace {

// "type id" of each entry.
std::vector<std::string> Entries(const std::string& journal) {
  std::vector<std::string> entries;
  // Gives the text between the first before found at or after from and the next after, so each
  // entry is read from its own start onwards.
  const auto between = [&](std::size_t from, std::string_view before, char after) {
    const std::size_t start = journal.find(before, from) + before.size();
    return journal.substr(start, journal.find(after, start) - start);
  };
  // The search resumes one character past the last hit, so each pass moves on, and it ends when
  // find gives npos.
  for (std::size_t at = 0; (at = journal.find("<Entity", at + 1)) != std::string::npos;) {
    // The searched text has seven characters, so at + 7 is the one right behind it. Numbered
    // entries have a digit there; anything else is skipped.
    if (!std::isdigit(journal[at + 7])) continue;
    entries.push_back(between(at, "Type = \"", '"') + " " + between(at, "<EID>", '<'));
  }
  return entries;
}

// The order of the calls matters: layer 5 has to exist before the filter, and the second filter,
// set and publication are refused because of the first ones.
TEST(JournalledCalls, OfAPartInSessionMode) {
  const RunningSession session;
  const ScratchDirectory folder;
  KvWBodyProp body;
  int journal = -1;
  session.Module().InitializeCATPart(&body, KvWV5Rx(9), false);
  ASSERT_EQ(session.Module().CreateV5File(folder.File("a.CATPart").c_str(), nullptr, journal, false), 1);
  CCatV5Module& module = session.Module();

  std::vector<std::string> expected;
  // A call without a third argument must leave no entry, which shows only in the comparison of the
  // whole list at the end. The entry is added after the check, so a failure message counts the
  // entries expected before the failing call.
  const auto expect = [&](int result, int code, const char* entry = nullptr) {
    EXPECT_EQ(result, code) << "after entry " << expected.size();
    if (entry != nullptr) expected.emplace_back(entry);
  };
  const int layers[] = {5, 6};
  expect(module.CreateCurrentBody(&body, 0), 2, "CreateBody -1");
  // A refused body leaves no entry, while the refused SetCurrentBody below leaves one with its
  // error code as the id.
  expect(module.CreateCurrentBody(&body, 9), -6007);
  expect(module.SetCurrentBody(2), 0, "SetBody -1");
  expect(module.SetCurrentBody(9), -6001, "SetBody -6001");
  expect(module.CreateLayers(1, layers, nullptr), 0, "Layer -1");
  // The refusal is journalled with -1, the same id as the success above it, so the id does not
  // tell them apart.
  expect(module.CreateLayers(1, nullptr, nullptr), -5019, "Layer -1");
  // Only layer 5 was created, so the filter is made without 6. That gives -5007 but still an
  // entry, and the name is taken for the next call.
  expect(module.CreateFilter(2, layers, "Filter", KvW_SHOW), -5007, "Filter -1");
  expect(module.CreateFilter(2, layers, "Filter", KvW_SHOW), -5016);
  expect(module.CreateSelectionSet("Set"), 1, "SelectionSet -1");
  expect(module.CreateSelectionSet("Set"), -8101);
  expect(module.PublishBody(1, "Body"), 0, "PublishBody -1");
  expect(module.PublishBody(1, "Again"), -8203);
  expect(module.SetPreview("image", 5), 0, "SETPREVIEW -1");
  expect(module.SetDefaultPlanesOff(), 0, "DEFAULTPLANESOFF -1");

  KvWFileProperties incomplete;
  // Two added properties are announced and none is supplied, which gives -5018 as result and id.
  // The empty properties on the next call succeed with result 0 but id 1.
  incomplete.addedPropertyCount = 2;
  KvWBoundingSphere sphere;
  sphere.radius = 1.0F;
  KvWPartNamedView view;
  view.camera = kPlainCamera;
  expect(module.SetFileProperties(incomplete), -5018, "FileProperties -5018");
  expect(module.SetFileProperties({}), 0, "FileProperties 1");
  // The same sphere is refused before EnableVisualization and accepted after it, so these three
  // calls cannot change places.
  expect(module.SetBoundingSphere(sphere), -5004, "KvWBoundingSphere -5004");
  expect(module.EnableVisualization(), 0, "EnableVisualization 0");
  expect(module.SetBoundingSphere(sphere), 0, "KvWBoundingSphere 0");
  expect(module.CreateNamedView(&view), 1, "KvWPartNamedView -1");
  expect(module.SetDefaultCameraView(&view.camera), 0, "DefaultNamedView -1");
  expect(module.SetDefaultCameraView(nullptr), -1, "DefaultNamedView -1");
  // Initializing again while the part is open returns -6220, yet the entry carries -1 and not the
  // error code.
  expect(module.InitializeCATPart(nullptr, KvWV5Rx(23), false), -6220, "INITIALIZECATPART -1");

  // What belongs to products is refused, and journalled with whatever is missing.
  int count = 0, *levels = nullptr, *ids = nullptr;
  char** names = nullptr;
  KvWScene scene;
  scene.componentCount = 2;
  KvWSectionPlane section;
  section.interferenceCount = 2;
  expect(module.AddExistingComponent(nullptr, nullptr, 0), -5101, "AddExistingComponent -5101");
  expect(module.SetComponentColor(1, {}), -6204, "KvWColor -6204");
  expect(module.SetComponentVisibility(1, KvW_HIDE), -6204, "KvWVisibility -6204");
  expect(module.SetComponentTransparency(1, 1), -6204, "Transparency -6204");
  expect(module.SetComponentLineType(1, 1), -6204, "SetComponentLineType -6204");
  expect(module.SetComponentLineThickness(1, 1), -6204, "SetComponentLineThickness -6204");
  expect(module.SetComponentMaterial(1, nullptr), -6204, "KvWMaterial -6204");
  // This call, the next one and SetSubCompTransformationMatrix are refused without an entry,
  // unlike their neighbours.
  expect(module.SetComponentProductProp(1, nullptr), -6204);
  expect(module.SetComponentInstanceName(1, nullptr), -6204);
  expect(module.GetSubCompData(1, count, names, levels, ids), -6204, "GetSubCompData -6204");
  // Calls for subcomponents can share the entry type of the component call: colour, visibility,
  // line type and line thickness do, transparency has its own.
  expect(module.SetSubCompColor(1, 1, {}), -6204, "KvWColor -6204");
  expect(module.SetSubCompTransparency(1, 1, 1), -6204, "SetSubCompTransparency -6204");
  expect(module.SetSubCompVisibility(1, 1, KvW_HIDE), -6204, "KvWVisibility -6204");
  expect(module.SetSubCompLineType(1, 1, 1), -6204, "SetComponentLineType -6204");
  expect(module.SetSubCompLineThickness(1, 1, 1), -6204, "SetComponentLineThickness -6204");
  expect(module.SetSubCompTransformationMatrix(1, 1, nullptr), -6204);
  // The cast picks the overload for products; a bare nullptr would fit the one for parts as well.
  expect(module.CreateNamedView(static_cast<KvWProductNamedView*>(nullptr)), -1, "KvWProductNamedView -1");
  expect(module.CreateScene(nullptr), -6260, "KvWScene -6260");
  expect(module.CreateScene(&scene), -6204, "KvWScene -6204");
  expect(module.CreateSection(nullptr), -6204, "KvWSectionPlane -6204");
  expect(module.CreateSection(&section), -6204, "KvWSectionPlane -6204");

  // The journal is read after closing, and the comparison covers the order of the entries as well
  // as their text.
  ASSERT_EQ(module.CloseV5File(0), 1);
  EXPECT_EQ(Entries(ReadWholeFile(folder.File("a.xml"))), expected);
}

}  // namespace
}  // namespace norvlumo::testing
