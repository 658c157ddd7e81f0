// What the library never writes, made by editing the records of a material document before it is closed.
#include "norvlumo/materials/material_document.h"
#include "tests/materials/material_fixture.h"

namespace norvlumo::testing {
namespace {

using ::testing::ElementsAre;
using Rendering = CKvRenderingMaterial;

// Begin writes one material into an open library, the helpers change its records in memory, and
// Read closes the library and opens the file with the reading classes. Edits therefore belong
// between Begin and Read, and a second round needs another Begin.
class EditedMaterial : public ::testing::Test {
protected:
  // The records of the one material; the shader's parameters follow it.
  static constexpr int kRendering = 5, kPattern = 7, kAnalysis = 8, kShader = 14;

  void Begin(int shaderKind = 0, KvWAnalysis* analysis = nullptr) {
    KvWMaterial material;
    KvWShader shader;
    material.analysis = analysis;
    material.rendering.SetShader(KvWShaderType(shaderKind), &shader);
    library_ = std::make_unique<CCatV5Material>(path_, kR19, false);
    library_->AddMaterial(material);
  }

  SpecEntry& Record(int number) { return library_->specStreams.materials.At(number); }
  // Overwrites two hex digits at offset 58 of the type and, when a catalog is given, as many
  // digits from offset 12 as it has. The length stays the same, so offsets remain valid.
  void Retype(int number, std::string_view type, std::string_view catalog = {}) {
    Record(number).object.typeHex.replace(58, 2, type).replace(12, catalog.size(), catalog);
  }
  void Remove(int number, std::string_view name) {
    std::erase_if(Record(number).object.attributes, [&](const auto& one) { return one.name == name; });
  }
  // Replaces the attribute if there is one, so that no name occurs twice. AddAttribute puts the
  // new one at the end, and the rotation brings it to the front and keeps the others in order: a,
  // b, new becomes new, a, b.
  void Set(int number, std::string_view name, AttributeForm form, const std::string& value) {
    Remove(number, name);
    auto& attributes = Record(number).object.attributes;
    Record(number).object.AddAttribute(name, {0, kSource | form}, value + "FE");
    std::rotate(attributes.begin(), attributes.end() - 1, attributes.end());
  }
  static std::string Reals(std::initializer_list<double> reals) {
    std::string hex = EncodeInteger(int(reals.size())) + "81";
    for (const double real : reals) hex += EncodeReal(real);
    return hex;
  }
  // Texts are stored as an index into the dictionary of the current library, so this must be
  // called after Begin and its result is of no use for another library.
  std::string Text(std::string_view text) {
    return EncodeNameIndex(library_->specStreams.materials.dictionary.names.Number(text));
  }

  // Picks one side of material 4 through a pointer to the getter. It throws because the fatal
  // assertions of the test library cannot be used in a function that returns a value. The document
  // stays in a member and so outlives the side that is returned.
  template <typename Side>
  std::unique_ptr<Side> Read(CKv_ERROR (CKvMaterialFeature::*get)(std::unique_ptr<Side>&) const) {
    EXPECT_EQ(library_->WriteAndCloseDocument(), 1);
    document_ = std::make_unique<CKvMaterialDocument>(path_);
    std::unique_ptr<CKvMaterialFeature> material;
    if (document_->GetMaterial(4, material) != CKV_DONE) throw std::runtime_error("no material");
    std::unique_ptr<Side> side = Take(*material, get);
    if (side == nullptr) throw std::runtime_error("no such side");
    return side;
  }
  auto ReadDrawing() { return Read(&CKvMaterialFeature::GetDrawingMaterial); }
  auto ReadRendering() { return Read(&CKvMaterialFeature::GetRenderingMaterial); }
  static std::unique_ptr<CKvRmaParameter> Parameter(const CKvRmaShader& shader, int index) {
    std::unique_ptr<CKvRmaParameter> parameter;
    shader.GetParameter(index, parameter);
    return parameter;
  }

  // folder_ must be declared before path_, which is initialised from it.
  ScratchDirectory folder_;
  const std::string path_ = folder_.File("m.CATMaterial");
  std::unique_ptr<CCatV5Material> library_;
  std::unique_ptr<CKvMaterialDocument> document_;
  // Output arguments shared by the calls of a test. They keep their values from one call to the
  // next, so a check after a failed call shows what that call did or did not write.
  std::string text_;
  std::int32_t number_ = 0;
  double real_ = 0;
};

// Only colour and pitch are stored; the angle of 45, the offset 0 and the two ones are defaults.
TEST_F(EditedMaterial, AHatchingOfGoldWithDefaults) {
  Begin();
  Retype(kPattern, "49");
  Set(kPattern, "Hatching", kList | kComponent, "FE");
  Set(kPattern, "Color", kInteger, "80FF3DCCFC");
  Set(kPattern, "Pitch", kReal, EncodeReal(2.5));
  const auto drawing = ReadDrawing();
  std::uint32_t count = 0;
  // The count is reported as missing but is set to 1 all the same, and hatching 0 can be read
  // while hatching 1 cannot.
  EXPECT_EQ(drawing->GetHatchingCount(count), CKV_VALUE_MISSING);
  EXPECT_EQ(count, 1u);
  double angle = 0, pitch = 0;
  std::int32_t thickness = 0;
  CKvDrawingMaterial::Color color;
  EXPECT_EQ(drawing->GetHatching(0, text_, angle, pitch, real_, color, number_, thickness), CKV_DONE);
  EXPECT_EQ(color, (KvMaterialColor{0xFC, 0xCC, 0x3D}));
  // Multiplying by 1.0 turns the integers into doubles, since braces do not allow that conversion
  // implicitly.
  EXPECT_THAT((std::array<double, 5>{angle, pitch, real_, 1.0 * number_, 1.0 * thickness}),
              ElementsAre(45, 2.5, 0, 1, 1));
  EXPECT_EQ(drawing->GetHatching(1, text_, angle, pitch, real_, color, number_, thickness),
            CKV_OBJECT_MISSING);
  EXPECT_EQ(drawing->GetColoring(color), CKV_NOTHING);
}

TEST_F(EditedMaterial, DottingStopsAtAValueOfTheWrongKindAndAMotifHasAFile) {
  Begin();
  Retype(kPattern, "4A");
  Set(kPattern, "Pitch", kReal, EncodeReal(2.5));
  // ZigZag is stored as a real where an integer is expected. The pitch is read before it, so 2.5
  // has already arrived when the call fails.
  Set(kPattern, "ZigZag", kReal, EncodeReal(1.5));
  CKvDrawingMaterial::Color color;
  EXPECT_EQ(ReadDrawing()->GetDotting(real_, number_, color), CKV_WRONG_VALUE);
  EXPECT_EQ(real_, 2.5);

  Begin();
  Retype(kPattern, "C8");
  Set(kPattern, "MotifFileName", kString, Text("brick.tif"));
  Set(kPattern, "MotifAngle", kReal, EncodeReal(0.5));
  // Starts at 7 so that the 0 expected below proves that the call wrote a default for the scale,
  // which is not stored.
  double scale = 7;
  EXPECT_EQ(ReadDrawing()->GetMotif(text_, real_, scale), CKV_DONE);
  EXPECT_EQ(std::tie(text_, real_, scale), std::tuple("brick.tif", 0.5, 0.0));
}

TEST_F(EditedMaterial, ACompositeOfSevenValuesHasNoCode) {
  auto* analysis = new KvWHoneyCombMaterial;
  analysis->youngModulus33 = 0.25;
  analysis->thermalExpansion33 = 12;
  Begin(0, analysis);
  // Turns the honeycomb record into a composite one. Its values are then read by position: what
  // was written as youngModulus33 returns as uncuredThickness, and thermalExpansion33 as
  // costPerMassUnit.
  Retype(kAnalysis, "03", "D035803700000B143D6C4F8D00000010");
  // The name stands both in the object and in the link of its data, and the two are changed
  // together.
  Record(kAnalysis).object.attributes[0].name = Record(kAnalysis).data.links[0].name =
      "ListOfCompMaterialParams";
  const auto composite = Read(&CKvMaterialFeature::GetCompositeMaterial);
  CKvCompositeParameters parameters;
  EXPECT_EQ(composite->GetParameters(parameters), CKV_DONE);
  EXPECT_EQ(parameters.uncuredThickness, 0.25);
  EXPECT_EQ(parameters.costPerMassUnit, 12);
  EXPECT_EQ(composite->GetUniBiDirNCF(number_), CKV_OBJECT_MISSING);
}

TEST_F(EditedMaterial, WithoutAttributesItHasDefaults) {
  Begin();
  auto& attributes = Record(kRendering).object.attributes;
  // Keeps only the last attribute. Set then puts TextureType in front of it, and what the getters
  // return beyond that comes from defaults.
  attributes.erase(attributes.begin(), attributes.end() - 1);
  Set(kRendering, "TextureType", kInteger, "84");
  const auto rendering = ReadRendering();
  CKvRmaLighting light;
  EXPECT_EQ(rendering->GetLighting(light), CKV_DONE);
  EXPECT_THAT((std::array{light.luminosity, light.contrast, light.refraction, light.shininess}),
              ElementsAre(1, 1, 1, 0));
  EXPECT_THAT(light.specularColor, ElementsAre(178, 178, 178));
  // A missing attribute is reported, but the output still gets its default of 3. GetLighting, in
  // contrast, fills in its defaults and succeeds.
  EXPECT_EQ(rendering->GetPreviewType(number_), CKV_ATTRIBUTE_MISSING);
  EXPECT_EQ(number_, 3);
  CKvRmaVeinTexture vein;
  EXPECT_EQ(rendering->GetVeinTexture(vein), CKV_DONE);
  EXPECT_THAT(vein.coefficients, ElementsAre(0, 0.25, 0.5, 0.75, 1));
  EXPECT_THAT((std::array<double, 6>{1.0 * vein.colors[12], 1.0 * vein.complexity, vein.lacunarity, vein.gain,
                                     vein.filterWidth, vein.scale[2]}),
              ElementsAre(51, 5, 2.5, 0.5, 1, 1));
  EXPECT_EQ(rendering->GetISLFile(text_), CKV_NOTHING);
}

// Reals become colours by cutting off the fraction: 0.1 * 255 = 25.5 gives 25, and 0.3 * 255 =
// 76.5 gives 76. The three reals that are not stored come out as -255. The colours and the first
// scale are read before the wrong ScaleV ends the call, and so they remain.
TEST_F(EditedMaterial, ARockOfThreeRealsStopsAtAScaleThatIsAnInteger) {
  Begin();
  Set(kRendering, "TextureType", kInteger, "86");
  Set(kRendering, "3DTextureColors", kList | kReal, Reals({0.1, 0.2, 0.3}));
  Set(kRendering, "ScaleV", kInteger, "83");
  CKvRmaRockTexture rock;
  EXPECT_EQ(ReadRendering()->GetRockTexture(rock), CKV_WRONG_VALUE);
  EXPECT_THAT(rock.colors, ElementsAre(25, 51, 76, -255, -255, -255));
  EXPECT_THAT(rock.scale, ElementsAre(0.6065306597126334, 0, 0));
}

TEST_F(EditedMaterial, AnISLTexture) {
  Begin();
  Set(kRendering, "TextureType", kInteger, "8A");
  Set(kRendering, "ShaderISLFile", kString, Text("rust.isl"));
  Set(kRendering, "ISLShaderColorName", kList | kString, "8381" + Text("Base") + Text("Spots"));
  Set(kRendering, "ISLShaderColorValue", kList | kReal, Reals({0.5, 0.25, 0.1, 1, 1}));
  Set(kRendering, "ISLShaderFloatValue", kList | kReal, Reals({7, 8}));
  Remove(kRendering, "ISLShaderStringValue");
  const auto rendering = ReadRendering();
  EXPECT_EQ(rendering->GetISLFile(text_), CKV_DONE);
  EXPECT_EQ(text_, "rust.isl");
  EXPECT_EQ(rendering->GetISLColorCount(number_), CKV_DONE);
  // The count is used as an index, one past the end; the name before it is the last, Spots.
  EXPECT_EQ(rendering->GetISLColorName(number_, text_), CKV_NOTHING);
  EXPECT_EQ(rendering->GetISLColorName(number_ - 1, text_), CKV_DONE);
  EXPECT_EQ(text_, "Spots");
  KvMaterialColor color;
  EXPECT_EQ(rendering->GetISLColorValue(1, color, real_), CKV_VALUE_MISSING) << "five reals are one colour";
  EXPECT_EQ(rendering->GetISLColorValue(0, color, real_), CKV_DONE);
  // These colours are rounded, unlike those of the rock: 0.5 * 255 = 127.5 gives 128, and 0.1 *
  // 255 = 25.5 gives 26. The separate real is 128 / 255, the first component after rounding, not
  // the stored 0.5.
  EXPECT_THAT(color, ElementsAre(128, 64, 26));
  EXPECT_EQ(real_, 128 / 255.0);
  EXPECT_EQ(rendering->GetISLFloatValue(1, real_), CKV_DONE);
  EXPECT_EQ(real_, 8);
  // The float count fails although float 1 was just read, so it does not come from the list of
  // values.
  EXPECT_EQ(rendering->GetISLFloatCount(number_), CKV_VALUE_MISSING);
  EXPECT_EQ(rendering->GetISLStringValue(0, text_), CKV_ATTRIBUTE_MISSING);
}

TEST_F(EditedMaterial, ShaderParametersWithoutValuesHaveTheReadersDefaults) {
  constexpr int kColor = 0, kDistance = 1, kSamples = 4;
  Begin(8);  // frosted glass
  // The records of the parameters follow that of the shader, so parameter 0 is record 15 and
  // parameter 4 is record 19.
  for (const int parameter : {kColor, kDistance, kSamples}) Remove(kShader + 1 + parameter, "Value");
  // Record 17 is parameter 2. Under a name that is not known, its display name is empty.
  Record(kShader + 3).object.name = "unheard_of";
  const auto shader = Take(*ReadRendering(), &Rendering::GetShader);
  KvMaterialColor color;
  KvRmaValue value;
  EXPECT_EQ(Parameter(*shader, kColor)->GetColor(color, real_), CKV_ATTRIBUTE_MISSING);
  EXPECT_THAT(color, ElementsAre(255, 255, 255));
  EXPECT_EQ(Parameter(*shader, kDistance)->GetValue(value), CKV_ATTRIBUTE_MISSING);
  EXPECT_EQ(value, KvRmaValue(10000.0));
  Parameter(*shader, kSamples)->GetValue(value);
  // An empty value, in contrast to the distance above, whose default of 10000 is delivered
  // although its attribute is missing too.
  EXPECT_EQ(value, KvRmaValue()) << "a scalar, whose default is an integer";
  Parameter(*shader, kSamples)->GetName(text_);
  EXPECT_EQ(text_, "Glossy Samples");
  Parameter(*shader, 2)->GetName(text_);
  EXPECT_EQ(text_, "");
  EXPECT_EQ(Parameter(*shader, 6), nullptr);
}

// The same record is read twice, with only the shader's class differing. The known class gives
// kind 103, the display name Angle and a converted value; the unknown one gives 500 and shows name
// and value as stored.
TEST_F(EditedMaterial, AnUnknownShaderShowsStoredNamesAndAKnownOneConvertsUnits) {
  for (const bool isKnown : {false, true}) {
    Begin(2);
    Record(kShader).object.className = isKnown ? "cat_phen_texture" : "future";
    Record(kShader + 2).object.name = "angle";
    const auto shader = Take(*ReadRendering(), &Rendering::GetShader);
    KvRmaValue value;
    shader->GetShaderKind(number_);
    Parameter(*shader, 1)->GetName(text_);
    Parameter(*shader, 1)->GetValue(value);
    EXPECT_EQ(number_, isKnown ? 103 : 500);
    EXPECT_EQ(text_, isKnown ? "Angle" : "angle");
    // 0.3 becomes about 17.1896. The factor is slightly larger than 180 / pi, which would give
    // 17.1887, and the tolerance of 1e-12 tells them apart, so it must not be replaced by the
    // exact one.
    EXPECT_NEAR(std::get<double>(value), isKnown ? 0.3 * 57.298688498550185 : 0.3, 1e-12);
  }
}

}  // namespace
}  // namespace norvlumo::testing
