/*
 * Checks design tables on graphs made in memory and on sample documents: the paths of the
 * parameters that their columns drive, the row in force and the linked file. The graph tests build
 * their nodes, fill paramout through Drives where columns are needed, and finish the graph before
 * they read a table. Association flattens an answer to one string, so that path, value type and
 * owner kind are compared at once. The sample test compares the same answers with names read from
 * the parameters themselves.
 */
#include <gmock/gmock.h>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/core/base/text_conversion.h"
#include "norvlumo/reader/core/container/linked_files.h"
#include "norvlumo/reader/designtable/kv_design_table.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "norvlumo/reader/parameters/kv_parameter.h"
#include "norvlumo/reader/parameters/literal_types.h"
#include "tests/reader/core/spec/spec_graph.h"
#include "tests/support/samples.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using enum CKvDTLanguage;

SpecNode& Called(SpecNode& node, const char* name, std::int32_t number = 0) {
  node->SetName(name);
  node->SetInstanceNumber(number);
  return node;
}

// The id lies behind 25 bytes, the 17 and 24 zeros, which makes 29 in all.
std::vector<std::uint8_t> LinkTo(std::int32_t id) {
  return ByteBuffer().U8(17).Raw(std::vector<std::uint8_t>(24)).I32(id).Take();
}

struct Driven {
  CKvSpecObject* object = nullptr;
  const char* attribute = nullptr;
  std::vector<std::uint8_t> link = {};
};

// Objects, raw data and texts are parallel lists. Each item adds an entry to all three, even an
// empty one, so that one index means the same column in each.
void Drives(SpecNode& table, const std::vector<Driven>& items) {
  CKvSpecAttribute& list = table.Attribute("paramout");
  auto& objects = list.SetValue(table.New<CKvSpecValSpecObject>());
  for (const auto& [object, attribute, link] : items) {
    objects.AddObject(object);
    list.AddRawData(link);
    list.EnsureDetails().itemTexts.push_back(attribute);
  }
}

// The path, the value type and the owner kind.
std::string Association(const CKvDesignTable& table, std::int32_t index, CKvDTLanguage language = kEnglish) {
  std::string path;
  CKvDTValueType type{};
  CKvDTOwnerKind owner{};
  // A refused index gives "none". A length in a parameter set gives, for example, Part1\Width 1 3,
  // with type 1 and owner 3.
  if (table.GetAssociation(index, language, path, type, owner) != CKV_DONE) return "none";
  return path + ' ' + std::to_string(static_cast<int>(type)) + ' ' + std::to_string(static_cast<int>(owner));
}

TEST(DesignTable, SpellsThePathsOfAPart) {
  SpecGraph graph;
  SpecNode& part = Called(graph.Part(), "Part1");
  SpecNode& body = graph.Add(part, spec_type::kMechanicalTool).Texts("MMAlias", {"Hub"});
  SpecNode& used = graph.Add(part, spec_type::kMechanicalTool);
  graph.Consume(body, used);
  SpecNode& sketch = Called(graph.Add(used, spec_type::kSketch), "Sketch", 2);
  sketch.Attribute("Gap").SetTypeCode(CKvSpecAttribute::kReal);
  // Called Constraint, though its French path says Rayon; all seven digits of the instance number
  // must come through.
  SpecNode& radius =
      Called(graph.Add(sketch, {catalogs::kMechanicalModeler, "ConstraintDYS"}), "Constraint", 1234567);
  radius.Attribute("ftype").AddRawData(LinkTo(44));
  SpecNode& set = graph.Add(part, literal_type::kParameterSet);
  SpecNode& width = graph.Loose(literal_type::kLength, set, CKvSpecObject::kLiteral).Texts("name", {"Width"});
  SpecNode& circle = Called(graph.Loose(SpecGraph::kPad), "Pad");
  // A node that is its own father must not make the walk to the root endless; its path is just
  // Pad.
  circle->SetFather(circle);
  SpecNode& relations = Called(graph.Add(part, literal_type::kRelationSet), "RelationSet", 1);
  SpecNode& inner = Called(graph.Add(relations, literal_type::kRelationSet), "RelationSet", 2);
  SpecNode& sizes = Called(graph.Add(inner, spec_type::kDesignTable), "DesignTable", 3);
  sizes.Texts("CkeAliasName", {"Sizes"});
  SpecNode& row = graph.Loose(literal_type::kInteger, sizes, CKvSpecObject::kLiteral);
  Called(row, "Configuration");
  SpecNode& object = graph.Loose(spec_type::kDesignTable);
  Drives(
      object,
      {{width, nullptr}, {sketch, "Gap"}, {radius, "activity_boolean"}, {circle, nullptr}, {row, nullptr}});
  const CKvDesignTable table(object, {.block = graph.Finish()});

  EXPECT_EQ(Association(table, 0), "Part1\\Width 1 3");
  EXPECT_EQ(Association(table, 1), "Part1\\Hub\\PartBody\\Sketch.2\\Gap 5 1");
  EXPECT_EQ(Association(table, 2, kFrench),
            "Part1\\Hub\\Corps principal\\Esquisse.2\\Rayon.1234567\\Activit\351 6 1");
  // Language 8 has no words of its own here: the used body shows its type name, MechanicalTool,
  // and the constraint drops out of the path.
  EXPECT_EQ(Association(table, 2, CKvDTLanguage{8}), "Part1\\Hub\\MechanicalTool\\Sketch.2\\Activity 6 1");
  EXPECT_EQ(Association(table, 3), "Pad 0 1");
  // The alias Sizes replaces the name of the table. The outer set goes without its number 1, while
  // the inner one keeps its 2.
  EXPECT_EQ(Association(table, 4), "Part1\\Relations\\Relations.2\\Sizes\\Configuration 4 1");
  // Five columns were added, so 5 is the first index past the end; INT32_MIN tries the negative
  // side.
  EXPECT_EQ(Association(table, 5), "none");
  EXPECT_EQ(Association(table, INT32_MIN), "none");
}

TEST(DesignTable, ReadsProxiesByTheirWholeIdAndWithinTheirBytes) {
  const std::vector<std::uint8_t> dimension = ByteBuffer()
                                                  .F64(1)
                                                  .Text("thirteen byte")
                                                  .U32(5)
                                                  .Text("Gap1")
                                                  .U8(0)
                                                  .U32(2)
                                                  .Text("?")
                                                  .U8(0)
                                                  .Text("1234567")
                                                  .U32(7)
                                                  .Text("LENGTH")
                                                  .U8(0)
                                                  .Take();
  // Tries the data cut off at every length, from nothing to the whole. Only the whole yields the
  // parameter; anything shorter must give "none".
  for (std::size_t size = 0; size <= dimension.size(); ++size) {
    SpecGraph graph;
    // Pushes the proxy's id past 255, so that reading its lowest byte alone would lead to another
    // object.
    for (int filler = 0; filler < 300; ++filler) graph.Loose({});
    SpecNode& proxy = Called(graph.Loose({}), "CATProxyDimensionParm");
    proxy->SetExtraData(std::span(dimension).first(size));
    SpecNode& object = graph.Loose(spec_type::kDesignTable);
    const Driven gap{.link = LinkTo(proxy.Id())};
    // The literal in the middle has an empty link. Column 2 must still read its own link and
    // answer as column 0 does.
    Drives(object, {gap, {graph.Literal(3)}, gap});
    const CKvDesignTable table(object, {.isProduct = true, .proxyBlock = graph.Finish()});
    EXPECT_EQ(Association(table, 0), size == dimension.size() ? "Gap1 1 4" : "none");
    EXPECT_EQ(Association(table, 2), Association(table, 0));
  }
}

// Both tables store row 2. The first also has a configuration parameter with the value 3, which
// prevails; the older one has none and keeps its stored row.
TEST(DesignTable, AppliesTheRowOfItsConfiguration) {
  SpecGraph graph;
  SpecNode& configuration = graph.Literal(literal_type::kInteger.index).Ints(nullptr, {3});
  SpecNode& driven =
      graph.Loose(spec_type::kDesignTable).Ints("configrow", {2}).Links("paramin", {configuration});
  SpecNode& older = graph.Loose(spec_type::kDesignTable).Ints("configrow", {2});
  const ParameterOwner owner{.block = graph.Finish()};
  for (const auto& [table, expected] : {std::pair{&driven, 3}, {&older, 2}}) {
    std::int32_t row = 0;
    EXPECT_EQ(CKvDesignTable(*table, owner).GetConfigurationRow(row), CKV_DONE);
    EXPECT_EQ(row, expected);
  }
}

TEST(DesignTable, ItsFileIsFoundOnlyWhenItIsRegular) {
  const ScratchDirectory folder;
  std::filesystem::create_directory(folder.File("folder.txt"));
  // Empty, but a regular file, which is enough to be found; the folder is refused although it
  // exists.
  WriteWholeFile(folder.File("sheet.txt"), "");
  EXPECT_FALSE(ResolveLinkedDocumentPath(folder.File("folder.txt"), {}, {}).found);
  EXPECT_FALSE(ResolveLinkedDocumentPath("/dev/zero", {}, {}).found);
  EXPECT_TRUE(ResolveLinkedDocumentPath(folder.File("sheet.txt"), {}, {}).found);
}

// Every column leads to a parameter under the name that this one tells, and a copy holds all cells.
void ExpectSoundTable(const CKvSpecObject* object, const ParameterOwner& owner) {
  const CKvDesignTable table(object, owner);
  std::vector<const char*> texts;
  // The call that counts the columns also takes texts, which is used again for the cells below.
  // Without columns the loop does not run.
  for (std::int32_t column = table.GetAssociationCount(texts) - 1; column >= 0; --column) {
    std::string name;
    CKvUserParameter(CKvSpecObject::GetReferencedObject(object, "paramout", column), owner)
        .GetAliasName(name);
    // The backslash before the name and the space behind it make it match the whole last part of
    // the path, so that Gap would not be found in BigGap.
    EXPECT_THAT(Association(table, column), ::testing::HasSubstr('\\' + name + ' '));
  }
  const CKvDTTextSheet* sheet = nullptr;
  std::int32_t rows = 0, columns = 0;
  table.GetSheet(sheet);
  ASSERT_NE(sheet, nullptr);
  const CKvSpecObject* stored = CKvSpecObject::GetReferencedObject(object, "sheet", 0);
  const bool isOfWorkbook = CKvSpecObject::GetReferencedObject(stored, "excelSheet", 0) != nullptr;
  EXPECT_EQ(sheet->GetSheetNumber() > 0, isOfWorkbook);
  // A sheet that gives no copy has no cells to count, and the checks end here.
  if (sheet->GetSheetCopy(texts) != CKV_DONE) return;
  sheet->GetRowCount(rows);
  sheet->GetColumnCount(columns);
  EXPECT_EQ(std::ssize(texts), rows * columns);
}

TEST(DesignTable, ThoseOfSamplesAreSound) {
  NORVLUMO_NEED_SAMPLES();
  for (const char* extension : {".CATPart", ".CATProduct"}) {
    for (const std::string& path : Samples(extension)) {
      SCOPED_TRACE(path);
      const WholeDocument document(path);
      ParameterOwner owner = ParameterOwnerOfPart(document);
      // Without a part block the document is read as a product. The new value takes the product
      // block out of the old owner before it replaces it.
      if (owner.block == nullptr) owner = {.isProduct = true, .block = owner.productBlock};
      for (std::int32_t i = 0; i < CKvSpecBlock::GetFeatureCount(owner.block); ++i) {
        const CKvSpecObject* object = CKvSpecBlock::GetFeature(owner.block, i);
        if (CKvSpecObject::IsOfType(object, spec_type::kDesignTable)) ExpectSoundTable(object, owner);
      }
    }
  }
}

}  // namespace
}  // namespace norvlumo::testing
