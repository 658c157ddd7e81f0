// What a product refuses, and that a refusal leaves no trace.
#include "norvlumo/product/product_document.h"
#include "tests/product/written_product.h"

namespace norvlumo::testing {
namespace {

using ProductCalls = WrittenProduct;

TEST_P(ProductCalls, RefusedComponentsLeaveNoTrace) {
  const std::string nut = WritePart("Nut");
  const auto product = OpenWithEverything(WriteProduct("Few", [&](CKvWCATProduct& few) {
    const int part = Add(few, nut, 1);
    const int step = Add(few, WriteNeutralFile("Hand.STEP"), 2);
    // Neither the part nor the STEP file can hold components, and 3 is a number that hasn't been
    // given yet; all three have the same code. The other rows lie directly in the product and fail
    // because of the file: it is missing, of no usable kind, the open product itself by a
    // roundabout path, or empty.
    const struct {
      std::string path;
      int parent, result;
    } refusals[] = {{nut, part, -5104},
                    {nut, step, -5104},
                    {nut, 3, -5104},
                    {folder_.File("Gone.CATPart"), 0, -5102},
                    {WriteNeutralFile("Note.txt"), 0, -5103},
                    {folder_.Path() + "/./Few.CATProduct", 0, -5103},
                    {WriteNeutralFile("Empty.CATPart"), 0, -5108},
                    {WriteNeutralFile("Empty.CATProduct"), 0, -5108}};
    for (const auto& [path, parent, result] : refusals) {
      EXPECT_EQ(few.AddExistingComponent(path.c_str(), nullptr, parent), result) << path;
    }
    // The next number is 3, as if the eight refused calls had never been made. The default name
    // goes on with Nut.2 for the same reason.
    EXPECT_EQ(Add(few, nut, 3), 3);
  }));
  EXPECT_EQ(Outline(*product), "Nut.1@1 Hand_stp.1@2 Nut.2@3");
}

// A host that sets the origin of a new transform, and nothing else, would make a point of its component. One
// that writes the origin as a column would lose it.
TEST_P(ProductCalls, APlaceHasThreeAxesAboveItsOrigin) {
  const std::string pair = WritePair();
  const auto product = OpenWithEverything(WriteProduct("Placed", [&](CKvWCATProduct& placed) {
    const int id = Add(placed, pair, 1);
    std::vector<KvWTransform> faulty(4, Turned(7));
    // Each axis is three numbers in a row of four, starting at element 0, 4 or 8. Each of the
    // first three matrices loses one of them: for axis 2 the elements 8 to 10 become zero.
    for (const int axis : {0, 1, 2}) std::fill_n(faulty[axis].elements + 4 * axis, 3, 0.0);
    faulty[3] = {};
    // The axes are sound here, but -60 stands in element 7, at the end of the second axis, while
    // the origin belongs in the last row, from element 12 on.
    faulty.push_back({{1, 0, 0, 0, 0, 1, 0, -60, 0, 0, 1, 0, 0, 0, 0, 1}});
    for (const KvWTransform& matrix : faulty) {
      // The three calls that take a place must all refuse it with -1, and without any change, as
      // the outline and the absent scenes at the end show.
      EXPECT_EQ(placed.AddExistingComponent(pair.c_str(), &matrix, 0), -1);
      EXPECT_EQ(placed.SetSubCompTransformationMatrix(id, 1, &matrix), -1);
      KvWSceneComp change;
      change.componentId = id;
      change.transformation = new KvWTransform(matrix);
      EXPECT_EQ(CreateScene(placed, change), -1);

      // Only component 1 exists, so the parent is wrong as well as the matrix, and the parent's
      // code wins. Likewise the pair has two bolts, so sub-component 3 has a code of its own in
      // the next two calls.
      EXPECT_EQ(placed.AddExistingComponent(pair.c_str(), &matrix, 2), -5104)
          << "other refusals keep their code";
      EXPECT_EQ(placed.SetSubCompTransformationMatrix(id, 3, &matrix), -5105);
      change.subComponentId = 3;
      EXPECT_EQ(CreateScene(placed, change), GetParam() < kR13 ? -6262 : -6264);
    }
  }));
  EXPECT_EQ(Outline(*product), "Pair.1@1(Bolt.1@1 Bolt.2@2)");
  EXPECT_EQ(product->GetScenesManager(), nullptr);
}

TEST_P(ProductCalls, APartOfALaterReleaseIsRefused) {
  const std::string nut = WritePart("Nut");
  const std::string path = folder_.File("Older.CATProduct");
  CCatV5Module& module = session_.Module();
  // The product is one release older than the part, which is enough to refuse it. The neutral file
  // in the same product is accepted and gets number 1, so the refused part has used none.
  ASSERT_GE(module.InitializeCATProduct(KvWV5Rx(IndexOf(GetParam()) - 1)), 0);
  const int id = module.CreateV5File(path.c_str(), false);
  EXPECT_EQ(session_.Module().AddExistingComponent(nut.c_str(), nullptr, 0), -5103);
  EXPECT_EQ(session_.Module().AddExistingComponent(WriteNeutralFile("Frame.cgr").c_str(), nullptr, 0), 1);
  EXPECT_GE(session_.Module().CloseV5File(id), 0);
  EXPECT_EQ(Outline(*OpenWithEverything(path)), "Frame_cgr.1@0");
}

// What counts is the release that the part will have, not that of the file whose place it takes.
TEST_P(ProductCalls, AnOpenPartStandsForItsFile) {
  const std::string nut = WritePart("Nut"), path = folder_.File("All.CATProduct");
  const KvWV5Rx own = KvWV5Rx(IndexOf(GetParam())), older = KvWV5Rx(own - 1);
  CCatV5Module& module = session_.Module();
  // Opens a part under the path of the nut, adds it to a product of the older release while it is
  // still open, and returns the result of that call. Closing with -1 ends both documents, so each
  // call starts from the files that the one before has left.
  const auto add = [&](KvWV5Rx ofPart) {
    KvWBodyProp body;
    module.InitializeCATPart(&body, ofPart, false);
    EXPECT_GT(module.CreateV5File(nut.c_str(), true), 0);
    module.InitializeCATProduct(older);
    EXPECT_GT(module.CreateV5File(path.c_str(), false), 0);
    const int added = session_.Module().AddExistingComponent(nut.c_str(), nullptr, 0);
    EXPECT_EQ(session_.Module().CloseV5File(-1), 0);
    return added;
  };
  EXPECT_EQ(add(own), -5103);
  // The file on disk still has the later release here, but the open part is older, and that
  // decides.
  EXPECT_EQ(add(older), 1);
  EXPECT_EQ(Outline(*OpenWithEverything(path)), "Nut.1@0");
  EXPECT_EQ(add(own), -5103) << "its file is older";

  // Behind interfaces.
  KvWPartOpt ofPart;
  // The last call left a file of the later release. The open part is older again, so it can be
  // added, this time with both documents created through their interfaces.
  ofPart.filePath = nut.c_str();
  ofPart.release = older;
  ofPart.existingDocument = true;
  KvWProdOpt ofProduct;
  ofProduct.filePath = path.c_str();
  ofProduct.release = older;
  CKvWCATPart* part = nullptr;
  CKvWCATProduct* product = nullptr;
  ASSERT_EQ(module.CreateV5CATPart(&ofPart, part), 0);
  ASSERT_EQ(module.CreateV5CATProduct(&ofProduct, product), 0);
  Add(*product, nut, 3);
  EXPECT_GE(module.CloseV5CATPart(part), 0);
  EXPECT_GE(module.CloseV5CATProduct(product), 0);
  EXPECT_EQ(Outline(*OpenWithEverything(path)), "Nut.1@3");
}

// The reader doesn't know their release.
TEST_P(ProductCalls, DocumentsOfAReleaseToComeAreRefused) {
  if (GetParam() != kR32) GTEST_SKIP();
  const std::string nut = WritePart("Nut");
  const std::string pair = WriteProduct("Pair", [&](CKvWCATProduct& product) { Add(product, nut, 1); });
  for (const std::string& path : {nut, pair}) {
    std::string bytes = ReadWholeFile(path);
    const std::string_view own = "V5R32";
    for (std::size_t at = 0; (at = bytes.find(own, at)) != std::string::npos;)
      bytes.replace(at, own.size(), "V5R34");
    WriteWholeFile(path, bytes);
  }
  WriteProduct("All", [&](CKvWCATProduct& all) {
    for (const std::string& path : {nut, pair})
      EXPECT_EQ(all.AddExistingComponent(path.c_str(), nullptr, 0), -5103) << path;
  });
}

TEST_P(ProductCalls, ComponentsTakeEachThingOnceAndSubComponentsAreListed) {
  const std::string pair = WritePair();
  WriteProduct("Once", [&](CKvWCATProduct& product) {
    const int id = Add(product, pair, 0);
    const KvWFileProperties properties;
    // The loop runs twice with the same calls: the first time all give 0, the second time they are
    // refused because the component already has each of these. Only the name has a code of its
    // own: 0 * 5106 is 0, and -1 * 5106 is -5106.
    for (const int result : {0, -1}) {
      EXPECT_EQ(product.SetComponentColor(id, {1, 2, 3}), result);
      EXPECT_EQ(product.SetComponentTransparency(id, 0), result);
      EXPECT_EQ(product.SetComponentVisibility(id, KvW_HIDE), result);
      EXPECT_EQ(product.SetComponentInstanceName(id, "Name"), result * 5106);
    }
    // Number 0 stands for the product itself, which these calls don't take as a component.
    EXPECT_EQ(product.SetComponentColor(0, {1, 2, 3}), -1);
    EXPECT_EQ(product.SetComponentProductProp(id, &properties), -1);
    // The pair has two bolts, so 3 is out of range. The colour reports that with -1, the place
    // with -5105.
    EXPECT_EQ(product.SetSubCompColor(id, 3, {1, 2, 3}), -1);
    const KvWTransform matrix = Turned(1);
    EXPECT_EQ(product.SetSubCompTransformationMatrix(id, 3, &matrix), -5105);

    int count = 0, *levels = nullptr, *ids = nullptr;
    char** names = nullptr;
    EXPECT_EQ(product.GetSubCompData(2, count, names, levels, ids), -5105);
    ASSERT_EQ(product.GetSubCompData(id, count, names, levels, ids), 0);
    ASSERT_EQ(count, 2);
    // The arrays start at 0 but the numbers of sub-components at 1, so index 1 holds the second
    // bolt with number 2. Both bolts are on level 1, directly in the pair.
    EXPECT_EQ(std::tuple(std::string(names[1]), levels[1], ids[1]), std::tuple("Bolt", 1, 2));
    // The call takes the addresses of the three arrays and needs the count that came with them.
    EXPECT_EQ(product.FreeSubCompData(count, &names, &levels, &ids), 0);

    using NORVLUMOExtension::SPECAttributeType;
    // The rows run in order on one component, so the second is refused for repeating the first. A
    // prefix in small letters and type 3 have the same code, -11001, while the levels 1 and 6 give
    // -11000.
    for (const auto& [attribute, result] :
         {std::pair(SPECAttributeType{.name = "_VKL_PDM_A", .integer = 1}, 0),
          {{.name = "_VKL_PDM_A", .integer = 1}, -11001},
          {{.name = "_vkl_pdm_B", .integer = 1}, -11001},
          {{.name = "_VKL_PDM_B", .type = 3, .integer = 1}, -11001},
          {{.name = "_VKL_PDM_B", .level = 1, .integer = 1}, -11000},
          {{.name = "_VKL_PDM_B", .level = 6, .integer = 1}, -11000}}) {
      EXPECT_EQ(NORVLUMOExtension::AddInstanceSpecAttribute(id, &attribute, &product), result);
    }
  });
}

INSTANTIATE_TEST_SUITE_P(Releases, ProductCalls, ::testing::Values(kR22));

}  // namespace
}  // namespace norvlumo::testing
