// A call that is refused for a missing array or object is journalled with just that argument.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>

#include "norvlumo/product/product_document.h"
#include "tests/module/module_fixture.h"
#include "tests/support/made_camera.h"

namespace norvlumo::testing {
namespace {

using ::testing::EndsWith;
using ::testing::HasSubstr;

using RefusedCalls = ModuleTest;

// The calls are numbered in the journal as they are made, so the texts below with Entity1 to
// Entity5 depend on this order.
TEST_F(RefusedCalls, AreJournalledWithWhatWasMissing) {
  CCatV5Product product{folder_.File("a.CATProduct").c_str(), kR19, true, ""};
  WorkOn(product);
  StartJournal();

  KvWFileProperties properties;
  // Two properties are announced but no array is given. The call is refused, and the entry still
  // tells the 2.
  properties.addedPropertyCount = 2;
  EXPECT_EQ(Module().SetFileProperties(properties), -5018);
  KvWSectionPlane section;
  section.interferenceCount = 3;
  EXPECT_EQ(Module().CreateSection(&section), -6218);
  KvWScene scene;
  // The camera is there, so what the scene lacks is the array for its four components.
  scene.camera = new KvWCamera(kPlainCamera);
  scene.componentCount = 4;
  EXPECT_EQ(Module().CreateScene(&scene), -6262);
  // Only the sign of the result is checked, and the fourth entry has nothing after the camera's
  // name.
  EXPECT_LT(Module().SetDefaultCameraView(nullptr), 0);
  // The properties are null, so the release is all there is to tell: 23 plus 10 is V5R33.
  EXPECT_EQ(Module().InitializeCATPart(nullptr, KvWV5Rx{23}, false), -6220);

  const std::string journal = Journal();
  for (const char* text : {
           "<Entity1 Type = \"FileProperties\">\n<EID>-5018</EID>",
           "<NumberofAddedProp>2</NumberofAddedProp> \n</Entity1>",
           "<Entity2 Type = \"KvWSectionPlane\">\n<EID>-6218</EID>",
           "<nInterferences>3</nInterferences></InterferenceDetails>",
           "<Entity3 Type = \"KvWScene\">\n<EID>-6262</EID>",
           "<CompCount>4</CompCount><Visibility>",
           "<EN>* Document Default Camera</EN>\n \n</Entity4>",
       }) {
    EXPECT_THAT(journal, HasSubstr(text));
  }
  // The text must also be the end of the journal, so nothing may follow the fifth entry.
  EXPECT_THAT(journal, EndsWith("<Release>V5R33</Release> \n</Entity5>"));
}

}  // namespace
}  // namespace norvlumo::testing
