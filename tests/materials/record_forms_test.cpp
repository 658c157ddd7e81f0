// The bytes of the records of parts, products and material documents that no reader minds.
#include "norvlumo/format/hex_text.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/product/product_document.h"
#include "tests/materials/material_fixture.h"

namespace norvlumo::testing {
namespace {

using enum norvlumo::DocumentKind;

// A row of the table: the document to write, the record to look up in it, and the text that
// Describe() must give. Without an attribute the record itself is described.
struct Form {
  norvlumo::DocumentKind kind;
  Release release;
  const char* record;
  const char* expected;  // class flags and beginning of the value, or of the data part; or an attribute
  const char* attribute = nullptr;
};

std::string Describe(const SpecAttributeRecord& attribute) {
  constexpr std::size_t kLongest = 48;
  const AttributeForm form = attribute.head.form;
  // The two top bits are set in any case, so flags of hex 14 show as D4. The third byte is shown
  // only if it is not zero, as in D41C04.
  const std::uint8_t bytes[] = {static_cast<std::uint8_t>(0xC0 | form.Flags()), form.Type(),
                                form.FurtherFlags()};
  std::string text = BytesToHex(std::span(bytes).first(form.FurtherFlags() == 0 ? 2 : 3)) + " ";
  // The value is hex text, so 48 characters are 24 bytes. Listed texts stand in its place, each
  // with a comma behind it.
  if (attribute.texts.empty()) text += attribute.value.substr(0, kLongest);
  if (attribute.valueName) text += " " + *attribute.valueName;
  for (const std::string& listed : attribute.texts) text += listed + ",";
  return text;
}

// A document with a red steel.
class SteelDocument {
public:
  SteelDocument(norvlumo::DocumentKind kind, Release release)
      : document(folder_.File("a"), release, false, "") {
    // Set before the records are made, since their bytes depend on the kind: in R14 the
    // catalogLinks of a part and of a product differ.
    document.kind = kind;
    MaterialRecords records(document);
    KvWMaterial steel = NamedMaterial("Steel");
    steel.rendering.lighting.diffuseColor = {255, 7, 0};
    records.Write(steel, {document.identity.Of(product_containers::kProduct).hex, 2});
  }

private:
  // Declared ahead of document, whose constructor takes its path from here; members are made in
  // the order of their declaration.
  const ScratchDirectory folder_;

public:
  CCatV5Product document;
};

std::string Describe(const Form& form) {
  SteelDocument steel(form.kind, form.release);
  CCatV5Product& document = steel.document;
  SpecStreams& streams = document.specStreams;
  for (const auto& entry : (document.IsProduct() ? streams.productMaterials : streams.materials).entries) {
    SpecObjectRecord& object = entry->object;
    // The first record of the name is the one described. A missing record and a missing attribute
    // give different texts, so a row that expects "absent" still needs its record.
    if (object.name != form.record) continue;
    if (form.attribute != nullptr) {
      const SpecAttributeRecord* attribute = object.FindAttribute(form.attribute);
      return attribute == nullptr ? "absent" : Describe(*attribute);
    }
    return std::to_string(object.classFlags) + " " +
           (object.literal ? object.literal->hex : entry->data.firstHex);
  }
  return "no record";
}

TEST(MaterialRecordForms, AreThoseOfTheirRelease) {
  // Rows for the same record show where the bytes change: PhysicalType is absent in R13 and there
  // in R14, and the TextureImage of a product differs between R11 and R14.
  for (const Form& form : std::initializer_list<Form>{
           {kPart, kR14, "catalogManager", "E018 858182E8016F84E8016F85E8016F86E8016FFE", "catalogLinks"},
           {kProduct, kR14, "catalogManager", "E018 838182E8016F84E8016FFE", "catalogLinks"},
           {kPart, kR16, "SAMYoungModulus", "0 859681"},
           {kProduct, kR19, "SAMYoungModulus", "0 849681"},
           {kPart, kR13, "SAMThermalExpansion", "absent", "PhysicalType"},
           {kPart, kR14, "SAMThermalExpansion", "C012 FE COEFFICIENT_OF_THERMAL_EXPANSION", "PhysicalType"},
           {kPart, kR10, "Steel", "D41C D164FE", "Version"},
           {kPart, kR13, "Steel", "D41C D18CFE", "Version"},
           {kPart, kR10, "PositionedMaterial", "D41C D16FFE", "Version"},
           {kProduct, kR15, "Steel", "D41C D18CFE", "Version"},
           {kPart, kR17, "PositionedMaterial", "D41C D1A0FE", "Version"},
           {kProduct, kR32, "PositionedMaterial", "D41C D1B4FE", "Version"},
           {kMaterial, kR19, "RenderingMaterial", "D41C D182FE", "Version"},
           {kProduct, kR11, "RenderingMaterial", "absent", "CarPaintDensity"},
           {kProduct, kR11, "RenderingMaterial", "D418 86E8016FFE", "TextureImage"},
           {kProduct, kR14, "RenderingMaterial", "D418 FEFE", "TextureImage"},
           {kPart, kR10, "Steel", "E41C D1C081D1FF8881D1FF8881D1FF8881D1FF8881D1FF8881D1", "Pixmap"},
           {kPart, kR10, "Steel", "C41C 89FE", "PixmapW"},
           {kMaterial, kR19, "Steel", "C41C C7FE", "PixmapW"},
           {kPart, kR13, "HatchingPattern", "C41C D1FFFE", "Color"},
           {kPart, kR19, "PositionedMaterial", "F412 Rendering,", "ApplicativeNameList"},
           {kPart, kR19, "PositionedMaterial", "D41C04 FEFE", "Inheritance"},
           {kPart, kR19, "RenderingPositionedMaterial", "D41C 84FE", "Type"},
           {kPart, kR19, "RenderingPositionedMaterial", "4 8E8D"},
       }) {
    EXPECT_EQ(Describe(form), form.expected) << form.record << " " << int(form.kind) << " " << form.release;
  }
}

// Its numbers are of one byte each, behind a mark from 80 on.
TEST(MaterialRecordForms, TheIconOfALibraryIsALitBall) {
  constexpr std::uint8_t kMark = 0xD1, kZero = 0x81, kEnd = 0xFE;
  constexpr std::size_t kSize = 70;
  SteelDocument steel(kMaterial, kR19);
  std::vector<std::uint8_t> bytes;
  for (const auto& entry : steel.document.specStreams.materials.entries) {
    if (const SpecAttributeRecord* icon = entry->object.FindAttribute("Pixmap"))
      bytes = HexToBytes(icon->value);
  }
  // Three numbers for each of 70 by 70 pixels make 14700. The check below also fails if no Pixmap
  // was found, since bytes is then empty.
  const std::string count = EncodeInteger(3 * kSize * kSize) + "81";
  ASSERT_TRUE(BytesToHex(bytes).starts_with(count));
  std::vector<int> numbers;
  // Two hex characters make a byte, so the numbers begin at half the length of count, and the last
  // byte is left out as the end mark. An unmarked byte stands for itself less hex 81: the color
  // 255, 7, 0 is D1 FF 88 81. The number 79 is D0, so 80 would already collide with the mark.
  for (std::size_t i = count.size() / 2; i + 1 < bytes.size(); ++i)
    numbers.push_back(bytes[i] == kMark ? bytes[++i] : bytes[i] - kZero);
  ASSERT_EQ(numbers.size(), 3 * kSize * kSize);
  EXPECT_EQ(bytes.back(), kEnd);

  const auto pixel = [&](std::size_t x, std::size_t y) {
    // Three numbers to a pixel, row after row: pixel(30, 40) begins at 3 * (30 + 70 * 40) = 8490.
    const int* color = &numbers[3 * (x + kSize * y)];
    return std::array{color[0], color[1], color[2]};
  };
  EXPECT_THAT(pixel(0, 0), ::testing::Each(255));
  // y counts from the bottom, so the bright point lies above and to the left of the dark one. Even
  // in the shade the red must exceed ten times the green, as it does in the material's 255, 7, 0.
  const auto dark = pixel(45, 20), bright = pixel(30, 40);
  EXPECT_LT(dark[0], bright[0]) << "the lowest row comes first";
  EXPECT_GT(dark[0], 10 * dark[1]);
  EXPECT_GT(bright[0], 200);
}

}  // namespace
}  // namespace norvlumo::testing
