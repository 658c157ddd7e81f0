// A product with every option at once, since each shifts the numbers of the links after it.
#include <cstring>

#include "tests/containers/written_file.h"
#include "tests/materials/material_fixture.h"
#include "tests/product/written_product.h"
#include "tests/support/made_annotations.h"

namespace norvlumo::testing {
namespace {

// Gives the frame and the product the same properties but for the part number, so that the test
// can read both in one loop. The strings are copies made by CopyText, and the added properties
// come from new[].
KvWFileProperties Described(const char* partNumber) {
  KvWFileProperties properties;
  properties.partNumber = CopyText(partNumber);
  properties.revision = CopyText("B");
  // 64 characters: 60 times d, then a carriage return, a line feed, a tab and one more d. The test
  // expects every one of them back, unlike the tab in the text attribute of AddAttributes, which
  // is read as a space.
  properties.description = CopyText((std::string(60, 'd') + "\r\n\td").c_str());
  properties.source = KvW_BOUGHT;
  properties.addedPropertyCount = 2;
  properties.addedProperties = new KvWAddedProperty[2];
  properties.addedProperties[0].name = CopyText("Count");
  // The value type is left as a new KvWAddedProperty has it, while Maker has to name KvW_STRING
  // for its text to count.
  properties.addedProperties[0].value.integerValue = 12;
  properties.addedProperties[1].name = CopyText("Maker");
  properties.addedProperties[1].valueType = KvW_STRING;
  properties.addedProperties[1].value.textValue = CopyText("Acme");
  return properties;
}

// Both parameters have the same name on purpose. They are told apart by their order alone, and the
// call has to accept the repeated name.
void AddParameters(CKvWCATProduct& product) {
  KvWParameter parameters[2];
  for (KvWParameter& parameter : parameters) {
    parameter.name = CopyText("Span");
    // The address comparison holds for the first element only: Span is a plain real number first
    // and a length second. The reader tells them as types 1 and 4.
    parameter.type = &parameter == parameters ? KvW_REAL : KvW_LENGTH;
    parameter.currentValue = parameter.values.valueCount = 1;
    // Has to hold as many numbers as valueCount says, here one.
    parameter.values.realValues = new double[1]{2.5};
  }
  EXPECT_EQ(product.SetParameterDetails({parameters, 2}), 0);
}

// Component 0 is the product itself, any other number one of its components. SetUp calls this for
// both with the same attribute names, so equal names on different objects must not get in each
// other's way.
void AddAttributes(CKvWCATProduct& product, int component) {
  using namespace NORVLUMOExtension;
  const int integers[] = {1, 2};
  const double reals[] = {0.5};
  // An empty text between two equal ones: the test reads the one at index 2, which it finds only
  // if the empty one keeps its place and the repeated one is not dropped.
  const char* texts[] = {"a", "", "a"};
  const SPECAttributeList<int> integerList{2, integers}, emptyList;
  const SPECAttributeList<double> realList{1, reals};
  const SPECAttributeList<const char*> textList{3, texts};
  // The type tells which field is used: 0, 1 and 2 for a single integer, real or text, and 10, 11
  // and 12 for lists of them. Lists are handed over by pointer, so they are declared before the
  // loop and outlive it.
  for (const SPECAttributeType& attribute : {SPECAttributeType{.name = "_VKL_PDM_I", .type = 0, .integer = 5},
                                             {.name = "_VKL_PDM_R", .type = 1, .real = 1.5},
                                             {.name = "_VKL_PDM_T", .type = 2, .text = "one\ttwo"},
                                             {.name = "_VKL_PDM_Is", .type = 10, .integers = &integerList},
                                             {.name = "_VKL_PDM_None", .type = 10, .integers = &emptyList},
                                             {.name = "_VKL_PDM_Rs", .type = 11, .reals = &realList},
                                             {.name = "_VKL_PDM_Ts", .type = 12, .texts = &textList}}) {
    EXPECT_EQ(AddInstanceSpecAttribute(component, &attribute, &product), 0) << attribute.name;
  }
}

// Makes one of two sections: through the whole product when the component is 0, or through the one
// component alone. The second has no name, and the test finds it as Section.2.
void AddSection(CKvWCATProduct& product, int component) {
  KvWSectionPlane plane;
  plane.height = 40;
  plane.origin = {4, 5, 6};
  if (component == 0) plane.name = CopyText("Through all");
  // A count of 0 selects the whole product. The array has its one entry even then, but the count
  // leaves it out, and the reader gives the id of the root as the selection.
  plane.componentCount = component == 0 ? 0 : 1;
  plane.componentIds = new int[1]{component};
  plane.interferenceCount = 1;
  plane.interferences = new KvWInterference[1];
  KvWInterference& cut = plane.interferences[0];
  cut.componentId = component;
  cut.segmentCount = 1;
  // One segment of two points. This has to agree with pointCount, and the coordinates are three
  // for each point: 2 * 3 = 6.
  cut.pointsOnEachSegment = new int[1]{2};
  cut.color = {10, 20, 30};
  cut.pointCount = 2;
  cut.pointCoordinates = new double[6]{1, 2, 3, 4, 5, 6};
  EXPECT_EQ(product.CreateSection(&plane), 0);
}

// A material with a texture and a shader besides its name. The image is named after the material,
// as Paint.jpg for Paint, so the Materials test can tell whose texture it has read.
KvWMaterial Painted(const char* name) {
  KvWMaterial material = NamedMaterial(name);
  KvWTextureImage image;
  std::strcpy(image.imagePath, (std::string(name) + ".jpg").c_str());
  material.rendering.SetTexture(&image);
  KvWShader shader;
  material.rendering.SetShader(KvWShaderType(2), &shader);
  return material;
}

// One for each kind of link that materials add.
void AddMaterials(CKvWCATProduct& product, Release release, const std::string& library) {
  KvWMaterial paint = Painted("Paint");
  // Components 1 and 2 are the frame and the bolts, in the order in which SetUp adds them.
  // Releases before kR19 refuse the material.
  EXPECT_EQ(product.SetComponentMaterial(1, &paint), release < kR19 ? -6104 : 0);
  // The second try has the same answer for each release, even where the first one was refused with
  // -6104.
  EXPECT_EQ(product.SetComponentMaterial(1, &paint), -6102);
  KvWMaterialAsLink link = LinkTo(4);
  // The link is taken before there is a library for it to lead to. It names material 4, which is
  // the number that AddMaterialToLinkedFile gives further down.
  EXPECT_EQ(product.SetComponentMaterial(2, &link), release < kR19 ? -6220 : 0);
  // The older releases have refused the link, so there is no use for a library.
  if (release < kR19) return;
  EXPECT_EQ(product.CreateLinkedMaterialDoc(library.c_str()), 0);
  EXPECT_EQ(product.AddMaterialToLinkedFile(&paint), 4);
  link = LinkTo(5);
  // Nothing has the number 5. The bolts keep their link to 4, which is what the Materials test
  // reads.
  EXPECT_EQ(product.SetComponentMaterial(2, &link), -6106) << "no such material";
}

// Writes the product anew for each test and release, then opens it again. The tests compare what
// the reader gives with the values set here, and use path_ to look into the stored objects and
// bytes themselves. Whatever changes in SetUp changes what they expect, such as the order of the
// components or the number of sections.
class ProductOptions : public WrittenProduct {
protected:
  void SetUp() override {
    // The files of the components have to be there before the product adds them.
    const std::string pair = WritePair();
    path_ = WriteProduct("Options", [&](CKvWCATProduct& product) {
      const int frame = Add(product, WriteNeutralFile("Frame.cgr"), 10);
      const int bolts = Add(product, pair, 20);
      const KvWFileProperties ofFrame = Described("F-1");
      EXPECT_EQ(product.SetComponentProductProp(frame, &ofFrame), 0);
      KvWFileProperties own = Described("P-1");
      own.displayProperties = new KvWDisplayProp;
      // A third way for a material to come in: with the properties of the product, while the
      // components get theirs from AddMaterials.
      own.displayProperties->hostMaterial = new KvWMaterial(Painted("Own"));
      EXPECT_EQ(product.SetFileProperties(own), 0);
      AddMaterials(product, GetParam(), folder_.File("m.CATMaterial"));
      AddParameters(product);
      AddAttributes(product, 0);
      AddAttributes(product, bolts);
      KvWProductNamedView view;
      view.name = CopyText("Front");
      view.camera = kEye;
      EXPECT_EQ(product.CreateNamedView(&view), 0);
      // Only releases with an odd index set a default view: index 4 gives 0 without a call, index
      // 5 makes it. The product needs a default view either way, which then comes from the scenes.
      EXPECT_GE(IndexOf(GetParam()) % 2 == 0 ? 0 : product.SetDefaultCameraView(&view.camera), 0);
      EXPECT_EQ(product.SetPreview("JFIF", 4), 0);
      // Two of each, because the second one shows whether names and numbers go on: Open_2 and
      // Section.2. The first section is through the product, the second through the bolts.
      for (int i = 0; i < 2; ++i) {
        AddScene(product, bolts);
        AddSection(product, i == 0 ? 0 : bolts);
      }
      KvWDrwText text = MakeText();
      EXPECT_EQ(product.SetAnnotationText(&text), GetParam() < kR19 ? -6220 : 0);
    });
    product_ = OpenWithEverything(path_);
    // A fatal failure in SetUp keeps the body of the test from running, so the tests use product_
    // without a check.
    ASSERT_NE(product_, nullptr);
  }

  std::string path_;
  std::unique_ptr<CKvProduct> product_;
};

TEST_P(ProductOptions, PropertiesParametersAndAttributes) {
  const auto frame = product_->GetChild(0);
  for (const auto& [node, number] : {std::pair(product_.get(), "P-1"), {frame.get(), "F-1"}}) {
    const auto info = node->GetPartProductInfo();
    EXPECT_EQ(info->GetPartNumber(), number);
    EXPECT_EQ(info->GetRevision(), "B");
    EXPECT_EQ(info->GetDescriptionRef(), std::string(60, 'd') + "\r\n\td");
    EXPECT_EQ(info->GetProperties().size(), 2u) << number;
  }
  // Two from AddParameters, and one more that the host material brings.
  ASSERT_EQ(product_->GetParameterCount(), 3) << "with the name of its material";
  for (const int i : {0, 1}) {
    std::int32_t count = 0, type = 0;
    KvParameterValues values;
    product_->GetParameter(i)->GetValueAndListOfValues(count, values);
    product_->GetParameter(i)->GetType(type);
    EXPECT_EQ(type, i == 0 ? 1 : 4);
    // Throws if the values are not real numbers, which fails the test too.
    EXPECT_EQ(std::get<std::vector<double>>(values).at(0), 2.5);
  }
  const WholeDocument document(path_);
  const CKvSpecObject* root = CKvSpecBlock::GetProductRoot(document.FindBlock("CATProdCont"));
  // The root and its component at index 1, the bolts: the two that AddAttributes was called for.
  for (const CKvSpecObject* object :
       {root, static_cast<const CKvSpecObject*>(CKvSpecObject::GetReferencedObject(root, "_Component", 1))}) {
    EXPECT_EQ(CKvSpecObject::FindString(object, "_VKL_PDM_T"), "one two");
    const CKvSpecVal* texts = CKvSpecAttribute::GetValue(CKvSpecObject::FindAttribute(object, "_VKL_PDM_Ts"));
    EXPECT_EQ(CKvSpecVal::GetString(texts, 2), "a");
    const CKvSpecVal* integers =
        CKvSpecAttribute::GetValue(CKvSpecObject::FindAttribute(object, "_VKL_PDM_Is"));
    EXPECT_EQ(CKvSpecVal::GetInt(integers, 1), 2);
  }
}

TEST_P(ProductOptions, ViewsScenesAndSections) {
  const std::uint8_t* preview = nullptr;
  EXPECT_EQ(product_->GetPreview(preview), 4);
  // The two scenes have views as well, but these are not counted among the named ones.
  EXPECT_EQ(product_->GetNamedViewCount(), 1);
  EXPECT_NE(product_->GetDefaultNamedView(), nullptr) << "scenes bring one along";

  const auto sections = product_->GetSectionPlaneFactory();
  ASSERT_NE(sections, nullptr);
  ASSERT_EQ(sections->GetCount(), 2);
  // The same id is expected twice: as the product that is cut and as the only one selected. The
  // color and the size of the line are those that AddSection gives to both sections.
  const auto expectSection = [&](std::int32_t index, std::string_view expectedName, std::int32_t product) {
    const auto section = sections->GetSectionPlane(index);
    const char* name = nullptr;
    double height = 0;
    std::int32_t cut = 0;
    std::string selection;
    std::vector<std::int32_t> selected;
    EXPECT_EQ(section->GetName(name), CKV_DONE);
    section->GetHeight(height);
    section->GetResultProductId(0, cut);
    EXPECT_EQ(section->GetSelection(selection, selected), CKV_DONE);
    EXPECT_EQ(std::tuple(name, height, cut), std::tuple(expectedName, 40, product));
    EXPECT_THAT(selected, ::testing::ElementsAre(product));
    SectionResultGraphicsStruct look;
    EXPECT_EQ(section->GetResultGraphicProperties(0, look), CKV_DONE);
    EXPECT_EQ(look.meshColor, (KvRgb{10, 20, 30}));
    std::vector<std::int32_t> sizes;
    EXPECT_EQ(section->GetResultLineSizes(0, sizes), CKV_DONE);
    EXPECT_THAT(sizes, ::testing::ElementsAre(2));
  };
  expectSection(0, "Through all", product_->GetProductObjectId());
  expectSection(1, "Section.2", product_->GetChild(1)->GetProductObjectId());
  const WrittenFile file(path_);
  for (const auto& [container, linkList] :
       {std::pair("CATSimListCont", "\xE4\x18\x40"), {"contsectionplane", "\xE0\x18\x40"}}) {
    // Compares two truths, so it fails both when the bytes are lacking from kR20 on and when an
    // older release has them.
    EXPECT_EQ(file.DataOf(container).find(linkList) != std::string::npos, GetParam() >= kR20) << container;
  }

  const auto scenes = product_->GetScenesManager();
  ASSERT_NE(scenes, nullptr);
  ASSERT_EQ(scenes->GetSceneCount(), 2);
  const auto scene = scenes->GetScene(1);
  EXPECT_EQ(scene->GetName(), "Open_2");
  EXPECT_THAT(scene->GetImage(), ::testing::ElementsAre(1, 2, 0xFE));
  auto bolts = scene->GetRootProduct();
  // From kR13 on a scene begins with the product, and the bolts are its first child, since the
  // frame is not in it. Before that the scene begins with the bolts themselves.
  if (GetParam() >= kR13) bolts = bolts->GetChild(0);
  KvPlacement position{};
  EXPECT_TRUE(bolts->GetPosition(position));
  EXPECT_EQ(position, TurnedPlacement(77));
  ASSERT_EQ(bolts->GetChildCount(), 2);
  EXPECT_TRUE(bolts->GetChild(1)->GetPosition(position));
  EXPECT_EQ(position, TurnedPlacement(2));
}

TEST_P(ProductOptions, Materials) {
  const auto frame = product_->GetChild(0), bolts = product_->GetChild(1);
  for (const auto& [node, name] : {std::pair(product_.get(), "Own"), {frame.get(), "Paint"}}) {
    const auto material = node->GetMaterial();
    ASSERT_NE(material, nullptr) << name;
    EXPECT_EQ(Describe(*material), name);
    // Nothing has set the values for analysis, so all five are read as zero.
    EXPECT_EQ(AnalysisValues(*material), std::vector(5, 0.0));
    CKvRmaImageTexture image;
    Take(*material, &CKvMaterialFeature::GetRenderingMaterial)->GetImageTexture(image);
    EXPECT_EQ(image.fileName, name + std::string(".jpg"));
  }
  const auto linked = bolts->GetMaterial();
  // Before kR19 the link was refused and the bolts have no material. Later the number shows that
  // the failed try with 5 has changed nothing.
  EXPECT_EQ(linked ? Describe(*linked) : "none", GetParam() < kR19 ? "none" : "->4");

  const WholeDocument document(path_);
  const CKvSpecObject* root = CKvSpecBlock::GetProductRoot(document.FindBlock("CATProdCont"));
  const CKvSpecObject* literal = CKvSpecObject::GetReferencedObject(root, "MaterialLiteral", 0);
  EXPECT_EQ(CKvSpecVal::GetString(CKvSpecObject::GetLiteralValue(literal), 0), "Own");
  // Compares the pointers: both references have to lead to the one object, not to two with the
  // same text.
  EXPECT_EQ(CKvSpecObject::GetReferencedObject(root, "_AttrForLiterals", 1), literal);
}

// A wrong number would give an object the type of another catalog, or none.
TEST_P(ProductOptions, EveryTypeIsFoundInItsCatalog) {
  const WholeDocument document(path_);
  for (std::size_t container = 0; container < document.GetRecord().containers.size(); ++container) {
    const CKvSpecBlock* block = document.GetBlock(container);
    for (std::int32_t i = 0; i < CKvSpecBlock::GetObjectCount(block); ++i) {
      const CKvSpecObject* object = CKvSpecBlock::GetObject(block, i);
      // An object may have no name, and a string_view must not be made from a null pointer.
      const std::string_view name = CKvSpecObject::GetName(object) ? CKvSpecObject::GetName(object) : "";
      for (const std::string_view typed : {"P-1", "Span", "Count", "Front", "Section.2", "ParameterSet",
                                           "Material", "SAMDensity", "DrwSpec"}) {
        if (name == typed) {
          // A negative index means that the object has no type.
          EXPECT_GE(CKvSpecObject::GetTypeIndex(object), 0) << name;
        }
      }
    }
  }
  // The container for drawings is there just when SetUp could set the text of an annotation.
  EXPECT_EQ(document.FindBlock("CATDrwCont") != nullptr, GetParam() >= kR19);
}

INSTANTIATE_TEST_SUITE_P(Releases, ProductOptions, ::testing::ValuesIn(kWrittenReleases));

}  // namespace
}  // namespace norvlumo::testing
