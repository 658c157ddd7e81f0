// Materials that the library writes come back, from parts, products and material documents alike.
#include <cstring>
#include <numeric>

#include "norvlumo/format/shader_tables.h"
#include "tests/materials/material_fixture.h"

namespace norvlumo::testing {
namespace {

using ::testing::DoubleNear;
using ::testing::ElementsAre;
using Rendering = CKvRenderingMaterial;

// Where a test has its materials stored. WriteAndRead() chooses the way of writing by it and reads
// all three through StoredMaterials(), so one set of expectations serves every home.
enum class Home { kPart, kProduct, kLibrary };

// The values 1, 2, 3 and so on, in the order of the fields.
template <typename Analysis>
KvWAnalysis* CountingAnalysis() {
  auto* analysis = new Analysis;
  // The doubles that Analysis adds to its base are counted from the sizes: five for the isotropic
  // one. This holds only as long as the added fields are all doubles and lie behind the base.
  std::array<double, (sizeof(Analysis) - sizeof(KvWAnalysis)) / sizeof(double)> values;
  std::iota(values.begin(), values.end(), 1.0);
  // Fills the end of the object only, so that the base and the analysisKind in it are left alone.
  std::memcpy(reinterpret_cast<char*>(analysis) + sizeof(Analysis) - sizeof(values), &values, sizeof(values));
  return analysis;
}

// Their names stand on both sides of the longest with a length of one byte.
std::vector<KvWMaterial> OfEveryAnalysis() {
  std::vector<KvWMaterial> materials;
  for (KvWAnalysis* analysis :
       {CountingAnalysis<KvWIsotropicMaterial>(), CountingAnalysis<KvWOrthotropicMaterial2D>(),
        CountingAnalysis<KvWFiberMaterial>(), CountingAnalysis<KvWHoneyCombMaterial>(),
        CountingAnalysis<KvWOrthotropicMaterial3D>(), CountingAnalysis<KvWAnIsotropicMaterial>()}) {
    // The size is taken before this entry is added, so the names have from 48 to 53 characters.
    materials.push_back(NamedMaterial(std::string(48 + materials.size(), 'n')));
    materials.back().analysis = analysis;
  }
  return materials;
}

std::vector<double> ExpectedValues(int kind, Release release) {
  constexpr int kCounts[] = {5, 18, 14, 7, 20, 13};
  std::vector<double> values(kCounts[kind]);
  std::iota(values.begin(), values.end(), 1.0);
  // The orthotropic material in 2D is written with 1 to 19 and read as 18 values: 1 to 17 and then
  // 19, as the 18th is passed over.
  if (kind == 1) values.back() = 19;                                // the yield strength is not read
  // Indices 13 to 16, which would hold 14 to 17, come back as zero before R14.
  if (kind == 1 && release < kR14) std::fill_n(&values[13], 4, 0);  // no strain limits
  return values;
}

template <typename Texture>
KvWMaterial Textured(Texture texture = {}) {
  texture.scaleU = 2, texture.scaleV = 3, texture.translationU = 4, texture.translationV = 5;
  texture.rotation = 1, texture.bumpAmplitude = 6;
  // Asks at compile time whether the texture has the field, so that one function fills the image
  // and the procedural textures alike. colors[0] keeps its default, which ReadProcedural() expects
  // to read as white.
  if constexpr (requires { texture.colors; }) {
    texture.colors[1] = {1, 127, 254};
    texture.scaleW = 7, texture.translationW = 8, texture.rotationU = 2, texture.rotationV = 3;
  }
  texture.previewType = 5, texture.adaptiveCoefficient = 9;
  if constexpr (requires { texture.gain; }) {
    texture.useTurbulence = 1, texture.complexity = 3, texture.lacunarity = 1.5, texture.gain = 0.25;
    texture.filterWidth = 8;
  }
  if constexpr (requires { texture.amplitude; }) {
    texture.amplitude = 11;
    std::iota(std::begin(texture.colorCoefficients), std::end(texture.colorCoefficients), 1.0);
  }
  KvWMaterial material;
  material.rendering.SetTexture(&texture);
  return material;
}

template <typename Texture>
Texture ReadProcedural(const Rendering& rendering, CKv_ERROR (Rendering::*get)(Texture&) const) {
  Texture texture;
  EXPECT_EQ((rendering.*get)(texture), CKV_DONE);
  EXPECT_THAT(std::span(texture.colors).first(6), ElementsAre(255, 255, 255, 1, 127, 254));
  EXPECT_THAT(texture.scale, ElementsAre(2, 3, 7));
  EXPECT_THAT(texture.translation, ElementsAre(4, 5, 8));
  // In the order U, V and plain rotation, which were written as 2, 3 and 1 radians and are read in
  // degrees: 2 / 0.0174533 is about 114.59. Only the last is allowed a rounding error.
  EXPECT_THAT(texture.rotation,
              ElementsAre(2 / 0.0174533, 3 / 0.0174533, DoubleNear(57.29575495751519, 1e-13)));
  EXPECT_EQ(texture.bumpAmplitude, 6);
  if constexpr (requires { texture.gain; }) {
    // The factors of 1.0 bring the integers into one array of doubles. The filter width that was
    // written as 8 is expected back as 3.
    EXPECT_THAT((std::array<double, 5>{1.0 * texture.turbulence, 1.0 * texture.complexity, texture.lacunarity,
                                       texture.gain, texture.filterWidth}),
                ElementsAre(1, 3, 1.5, 0.25, 3));
  }
  return texture;
}

class WrittenMaterials : public MaterialHost {
protected:
  std::vector<Home> Homes() const {
    if (GetParam() == kR19) return {Home::kPart, Home::kProduct, Home::kLibrary};
    return {Home::kPart, Home::kProduct};
  }

  // In their order. They live until the next call.
  std::vector<std::unique_ptr<CKvMaterialFeature>> WriteAndRead(Home home,
                                                                std::vector<KvWMaterial>& materials) {
    std::string path = part_;
    if (home == Home::kProduct) {
      WriteProduct(path = folder_.File("p.CATProduct"), materials);
    } else {
      BeginPart();
      // The library is made while a part is open, so BeginPart() comes first in both cases. False
      // adds a material to the library without a link from the body.
      if (home == Home::kLibrary) Module().CreateLinkedMaterialDoc((path = library_).c_str());
      for (KvWMaterial& material : materials) {
        EXPECT_GE(
            home == Home::kPart ? AddLine(material) : Module().AddMaterialToLinkedFile(&material, false), 0);
      }
      Close();
    }
    // Ends the document of the call before, to which the features of that call still point.
    whole_ = std::make_unique<WholeDocument>(path);
    EXPECT_EQ(whole_->GetFailure(), "");
    auto read = StoredMaterials(*whole_);
    EXPECT_EQ(read.size(), materials.size());
    return read;
  }

private:
  void WriteProduct(const std::string& path, std::vector<KvWMaterial>& materials) {
    const std::string component = folder_.File("c.cgr");
    // A component must be there to bear a material, but the test needs nothing of its content.
    WriteWholeFile(component, "not looked at");
    KvWProdOpt options;
    options.filePath = path.c_str();
    options.release = KvWV5Rx(IndexOf(GetParam()));
    CKvWCATProduct* product = nullptr;
    ASSERT_GE(Module().CreateV5CATProduct(&options, product), 0);
    for (KvWMaterial& material : materials) {
      EXPECT_EQ(product->SetComponentMaterial(product->AddExistingComponent(component.c_str(), nullptr, 0),
                                              &material),
                0);
    }
    ASSERT_GE(Module().CloseV5CATProduct(product), 0);
  }

  std::unique_ptr<WholeDocument> whole_;
};
INSTANTIATE_TEST_SUITE_P(Releases, WrittenMaterials,
                         ::testing::Values(kR10, kR11, kR12, kR13, kR14, kR15, kR16, kR17, kR18, kR19, kR20,
                                           kR32));

TEST_P(WrittenMaterials, EveryAnalysisInEitherOrder) {
  std::vector<KvWMaterial> materials = OfEveryAnalysis();
  // R10 keeps only the isotropic analysis, and R11 to R13 add the orthotropic one in 2D.
  if (GetParam() < kR14) materials.resize(GetParam() == kR10 ? 1 : 2);
  // The second round writes the list backwards, which would show an analysis whose records lean on
  // one written before it.
  for (int order = 0; order < 2; ++order, std::ranges::reverse(materials)) {
    for (const Home home : Homes()) {
      auto given = materials.begin();
      for (const auto& material : WriteAndRead(home, materials)) {
        EXPECT_EQ(LabelOf(*material), given->name);
        EXPECT_EQ(AnalysisValues(*material), ExpectedValues(given++->analysis->analysisKind, GetParam()))
            << int(home);
        std::int32_t pattern = 0;
        Take(*material, &CKvMaterialFeature::GetDrawingMaterial)->GetPatternKind(pattern);
        EXPECT_EQ(pattern, CKvDrawingMaterial::kHatching);
      }
    }
  }
}

TEST_P(WrittenMaterials, LightingAndEveryTexture) {
  KvWTextureImage image;
  std::strcpy(image.imagePath, "c:\\wood.jpg");
  image.flipV = 1;
  KvWTextureChess chess;
  chess.tileU = 1, chess.tileV = 2, chess.jointU = 3, chess.jointV = 4, chess.blend = 5;
  std::vector materials{Textured(image),
                        Textured<KvWTextureMarble>(),
                        Textured<KvWTextureVein>(),
                        Textured<KvWTextureAlternateVein>(),
                        Textured<KvWTextureRock>(),
                        Textured(chess)};
  // By position, in the order of the fields. The 300 is more than a color component can hold, and
  // the whole transparency color is then expected back as 255, 255, 255, not just that component.
  materials[0].rendering.lighting = {0.1, {1, 2, 3}, 0.2,           {4, 5, 6}, 0.3, {7, 8, 9},
                                     0.4, 0.5,       {10, 11, 300}, 1.5,       0.6};

  for (const Home home : Homes()) {
    std::vector<std::unique_ptr<Rendering>> read;
    for (const auto& material : WriteAndRead(home, materials)) {
      read.push_back(Take(*material, &CKvMaterialFeature::GetRenderingMaterial));
    }
    ASSERT_EQ(read.size(), 6u);
    CKvRmaLighting light;
    EXPECT_EQ(read[0]->GetLighting(light), CKV_DONE);
    EXPECT_THAT((std::array{light.luminosity, light.contrast, light.shininess, light.specularExponent,
                            light.transparency, light.refraction, light.reflectivity}),
                ElementsAre(0.1, 0.2, 0.3, 0.4, 0.5, 1.5, 0.6));
    EXPECT_EQ(
        (std::array{light.ambientColor, light.diffuseColor, light.specularColor, light.transparencyColor}),
        (std::array<KvMaterialColor, 4>{{{1, 2, 3}, {4, 5, 6}, {7, 8, 9}, {255, 255, 255}}}));
    EXPECT_EQ(light.reflectionImage, "");

    for (const auto& rendering : read) {
      std::int32_t coefficient = 0;
      rendering->GetAdaptativCoeff(coefficient);
      EXPECT_EQ(coefficient, 9);
    }

    CKvRmaImageTexture picture;
    EXPECT_EQ(read[1]->GetImageTexture(picture), CKV_NOTHING);
    EXPECT_EQ(read[0]->GetImageTexture(picture), CKV_DONE);
    EXPECT_EQ(picture.fileName, image.imagePath);
    // Each translation comes back multiplied by 100 and by the scale of its direction: 4 * 100 * 2
    // = 800 and 5 * 100 * 3 = 1500. The rotation of 1 radian is read in degrees.
    EXPECT_THAT((std::array{1.0 * picture.flipU, 1.0 * picture.flipV, picture.translationU,
                            picture.translationV, picture.rotation}),
                ElementsAre(0, 1, 4 * 100 * 2, 5 * 100 * 3, 57.2957549575152));

    ReadProcedural(*read[1], &Rendering::GetMarbleTexture);
    const auto vein = ReadProcedural(*read[2], &Rendering::GetVeinTexture);
    EXPECT_THAT(vein.coefficients, ElementsAre(1, 2, 3, 4, 5));
    EXPECT_EQ(vein.amplitude, 11);
    // The first coefficient, written as 1, is not among those the alternate vein gives back.
    EXPECT_THAT(ReadProcedural(*read[3], &Rendering::GetAlternateVeinTexture).coefficients,
                ElementsAre(2, 3, 4, 5));
    ReadProcedural(*read[4], &Rendering::GetRockTexture);
    const auto board = ReadProcedural(*read[5], &Rendering::GetChessTexture);
    EXPECT_THAT((std::array{board.tileU, board.tileV, board.jointU, board.jointV, board.blend}),
                ElementsAre(1, 2, 3, 4, 5));
    EXPECT_THAT(board.coefficientFlags, ElementsAre(1, 1, 1));
  }
}

// Holds what was read against what was written, down through all nodes. Gives their number.
int CompareShaders(const CKvRmaShader& read, const KvWShader& written) {
  std::int32_t kind = 0;
  read.GetShaderKind(kind);
  EXPECT_EQ(kind, FindShaderKind(written.shaderType)->readerKind);
  EXPECT_EQ(read.GetParameterCount(), written.parameterCount);
  // nodes counts what hangs below this shader, not the shader itself. index keeps the read
  // parameters in step with the written ones.
  int nodes = 0, index = 0;
  for (const KvWShaderParameterEntry& entry : written.Entries()) {
    SCOPED_TRACE(entry.name);
    std::unique_ptr<CKvRmaParameter> parameter;
    // Spoils the count on purpose: for a nested node, -1 cancels the 1 that the caller adds for
    // it, so the sum falls short of the number the test expects.
    if (read.GetParameter(index++, parameter) != CKV_DONE) return -1;
    std::string name;
    KvRmaValue value, expected;
    // Stays at -1 unless the parameter is a color, which is also what the reader must give for
    // every other type.
    KvMaterialColor color, expectedColor{-1, -1, -1};
    double intensity = 0;
    parameter->GetName(name);
    parameter->GetValue(value);
    parameter->GetColor(color, intensity);
    const KvWRMAValue& given = entry.value;
    if (entry.valueType == kIntegerValue) expected = given.integer;
    if (entry.valueType == kBooleanValue) expected = int(given.boolean);
    // A written Falloff Distance of 0.5 is expected as 500; other scalars come back unchanged.
    if (entry.valueType == kScalarValue) expected = given.scalar * (name == "Falloff Distance" ? 1000 : 1);
    if (entry.valueType == kStringValue || entry.valueType == kTextureValue) expected = entry.text;
    if (entry.valueType == kVectorValue) expected = std::to_array(given.vector);
    if (entry.valueType == kColorValue) expectedColor = std::to_array(given.color);
    EXPECT_NE(name, "");
    EXPECT_EQ(value, expected);
    EXPECT_EQ(color, expectedColor);

    const auto node = Take(*parameter, &CKvRmaParameter::GetConnectedShader);
    EXPECT_EQ(node != nullptr, entry.connectedNode != nullptr);
    if (node && entry.connectedNode) nodes += 1 + CompareShaders(*node, *entry.connectedNode);
  }
  return nodes;
}

// A chain of 24 nodes, four of each kind. Those that take an image have one of their own.
KvWRMAParameter ChainOfNodes() {
  constexpr struct {
    int index;
    ShaderValueType type;
  } kInputs[] = {{1020, kScalarValue}, {97, kVoidValue},     {1012, kScalarValue},
                 {1004, kVectorValue}, {1005, kScalarValue}, {1013, kScalarValue}};
  std::vector<KvWRMAParameter> parameters(2);
  parameters[1].index = 1008;
  parameters[1].valueType = kTextureValue;
  parameters[1].value.text = "bark.png";
  KvWRMAParameter link;
  for (int i = 0; i < 24; ++i) {
    // The chain is built from the inside out: link holds what there is so far, and its copy
    // becomes an input of the next node. In the first round link is still empty, so the innermost
    // node leads nowhere.
    parameters[0] = link;
    parameters[0].index = kInputs[i % 6].index;
    parameters[0].valueType = kInputs[i % 6].type;
    parameters[0].value = {.vector = {0.5, 2, 3}};
    KvWShader node;
    node.parameterCount = 2;
    node.parameters = parameters.data();
    // The types run from 15 to 20 and then begin again. node goes and parameters is overwritten
    // with the next round, so link must not lean on either after this call.
    EXPECT_EQ(link.SetConnectingParameter(KvWShaderType(15 + i % 6), &node), 1);
  }
  link.index = 97;
  link.valueType = kVoidValue;
  return link;
}

class WrittenShaders : public WrittenMaterials {};
INSTANTIATE_TEST_SUITE_P(Releases, WrittenShaders, ::testing::Values(kR19, kR32));

TEST_P(WrittenShaders, EveryKindWithNestedNodes) {
  KvWRMAParameter bump = ChainOfNodes();
  std::vector<KvWMaterial> materials(15);
  for (int kind = 1; kind <= 15; ++kind) {
    KvWShader shader;
    // True counts as one parameter, which holds the whole chain: the kinds 1, 5, 9 and 13 have it,
    // the others have none.
    shader.parameterCount = kind % 4 == 1;
    shader.parameters = &bump;
    // The 15th material gets type 21, the unknown one that must come back without a shader. The
    // others have their own kind, at index kind - 1.
    ASSERT_EQ(materials[kind - 1].rendering.SetShader(KvWShaderType(kind == 15 ? 21 : kind), &shader), 0);
  }
  for (const Home home : Homes()) {
    int kind = 0;
    for (const auto& material : WriteAndRead(home, materials)) {
      const auto shader =
          Take(*Take(*material, &CKvMaterialFeature::GetRenderingMaterial), &Rendering::GetShader);
      // kind goes up here, in step with the materials read; the macro evaluates its arguments
      // once.
      ASSERT_EQ(shader != nullptr, ++kind < 15) << "one of an unknown kind is left out";
      if (shader == nullptr) continue;
      EXPECT_EQ(CompareShaders(*shader, *materials[kind - 1].rendering.shader), kind % 4 == 1 ? 24 : 0);
    }
  }
}

TEST_P(WrittenShaders, ATextureThatNoLinkCanHoldLeavesTheDocumentWhole) {
  const std::string path(70000, 'x');
  KvWRMAParameter texture;
  texture.index = 2;
  texture.valueType = kTextureValue;
  texture.value.text = path.c_str();
  KvWShader shader;
  shader.parameterCount = 1;
  shader.parameters = &texture;
  KvWMaterial material, plain = NamedMaterial("Plain");
  material.rendering.SetShader(KvWShaderType(1), &shader);
  BeginPart();
  // The refused material must leave nothing behind: the next one is still taken, the part reads
  // without a failure, and no object named Shader is found in it.
  EXPECT_LT(AddLine(material), 0);
  EXPECT_EQ(AddLine(plain), 0);
  Close();
  const WholeDocument part(part_);
  EXPECT_EQ(part.GetFailure(), "");
  for (const CKvSpecObject* object : ObjectsOf(part.FindBlock("CATMaterialCont"))) {
    EXPECT_STRNE(CKvSpecObject::GetName(object), "Shader");
  }
}

}  // namespace
}  // namespace norvlumo::testing
