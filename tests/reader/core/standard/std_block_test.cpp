/*
 * Composes settings and standards streams byte by byte and checks what a CKvStdBlock makes of
 * them: layers and filters, enums, types, table values, listings. The streams come from two
 * functions that chain the calls of one composer class, and a count written there is a promise
 * that the following calls must fulfil. Tests feed such a stream whole, or cut at each length, to
 * a fresh block. One test instead lets the writer's module produce a part for each release and
 * reads it back, and the last two drive the stream and value readers directly.
 */
#include "norvlumo/reader/core/standard/std_block.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/format/byte_buffer.h"
#include "norvlumo/reader/core/base/kv_exception.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace {

using norvlumo::ByteBuffer;
using ::testing::ElementsAre;
using Bytes = std::vector<std::uint8_t>;

// Composes the drafting-standard stream.
class Standard : public ByteBuffer {
public:
  // A 32-bit length and then the characters. The inherited calls cannot return a Standard, so a
  // chain that goes on to Name, Section or Field must not have a plain U32 or U8 just before it.
  Standard& Name(std::string_view text) {
    U32(static_cast<std::uint32_t>(text.size())).Text(text);
    return *this;
  }
  // Unlike Name, this writes no length before the text: "_ENM" takes exactly its four characters,
  // and the count follows.
  Standard& Section(std::string_view name, std::uint32_t count) {
    Text(name).U32(count);
    return *this;
  }
  // The head of an attribute among the settings.
  Standard& Setting(std::string_view name, std::uint8_t tag) {
    // The count is fixed at 1, so the caller has to append exactly one value that suits the tag: a
    // text after 18, a 32-bit number after 3, a real after 7.
    Name(name).U8(0).U32(0).U8(0).U8(tag).U32(1);
    return *this;
  }
  Standard& Field(std::string_view name, std::uint8_t tag, std::uint32_t count) {
    // A field begins with 1 where an attribute begins with 0, and has one zero byte less before
    // its tag than a setting.
    U8(1);
    Name(name).U8(0).U32(0).U8(tag).U32(count);
    return *this;
  }
  // An attribute of a layer or filter.
  Standard& Attribute(std::uint8_t tag) {
    U8(0);
    Name("any").U32(0).U8(0).U8(tag).U32(1);
    return *this;
  }
  Standard& Layer(std::uint32_t number, std::string_view name) {
    // The 2 counts the attributes below, a number and a name, and has to change with them. Filter
    // counts three in the same way.
    Name("CATStdLayersAndFilters.CATLayer").U32(2);
    Attribute(3).U32(number);
    return Attribute(18).Name(name);
  }
  Standard& Filter(std::string_view name, std::string_view definition) {
    Name("CATLayersFilter").U32(3);
    Attribute(18).Name(name);
    Attribute(18).Name(definition);
    Attribute(7).F64(1);
    return *this;
  }
};

Bytes Settings(std::string_view currentFilter) {
  Standard stream;
  stream.U32(0).U32(0).U32(1);
  stream.Name("Other").Name("CATStdLayersAndFilters");
  stream.Section("_ENM", 0).Section("_TYP", 0).Section("_VAL", 0);
  stream.Setting("CATStdLayersAndFilters.Current.Filter", 18).Name(currentFilter);
  stream.Setting("CATStdLayersAndFilters.Current.Layer", 3).U32(7);
  // A list is a setting of its own, and its objects follow after another.
  stream.Setting("CATStdLayersAndFilters.Layers", 7).F64(1);
  // This name is 78 characters long, the same number as the tag of the filter list below, so a
  // search for the bare value would meet it here before the real one.
  stream.Name(std::string(78, 'n')).U8(1);
  // The layers come as a list with tag 14 and the filters as one with tag 78, so both forms are
  // read. The last number is the count of objects: two here, four there.
  stream.Name("x").U8(2).U32(0).U8(14).U32(2);
  stream.Layer(0, "None").Layer(7, "Seven");
  stream.Name("CATStdLayersAndFilters.LayersFilters").U8(1);
  stream.Name("x").U8(2).U32(0).U8(78).U32(4);
  // Of these four, the one without a name is left out, which puts "Mine" at index 2 and not 3.
  stream.Filter("All visible", "*").Filter("", "dropped").Filter("No filter applied", "").Filter("Mine", "7");
  return stream.Take();
}

TEST(StdBlock, ReadsLayersAndFilters) {
  struct Case {
    const char* current;
    std::int32_t index;
  };
  // The predefined filters answer to short names: "All" finds "All visible" at 0 and "None" finds
  // "No filter applied" at 1. "Current" gives 2, the place of "Mine", whose definition is the
  // current layer's number, 7. An unknown name gives -1.
  for (const auto& [current, index] :
       {Case{"Mine", 2}, {"None", 1}, {"All", 0}, {"Current", 2}, {"Other", -1}}) {
    CKvStdBlock block{V5ContainerStruct()};
    block.ReadLayersAndFilters(Settings(current));
    EXPECT_EQ(block.GetCurrentFilterIndex(), index) << current;
    EXPECT_EQ(block.GetCurrentLayer(), 7);
    ASSERT_EQ(block.GetLayers().size(), 2u);
    EXPECT_EQ(block.GetLayers()[1].number, 7);
    EXPECT_EQ(block.GetLayers()[1].name, "Seven");
    EXPECT_STREQ(block.GetFilterDefinition(0), "*");
    // An empty definition and an index past the last filter both answer with null, so null alone
    // does not tell them apart.
    EXPECT_EQ(block.GetFilterDefinition(1), nullptr);
    EXPECT_EQ(block.GetFilterDefinition(3), nullptr);
  }
}

TEST(StdBlock, ReadsWhatTheWriterWroteInEveryRelease) {
  for (int release = 0; release <= 22; ++release) {
    SCOPED_TRACE(release);
    const norvlumo::testing::ScratchDirectory folder;
    const std::string path = folder.File("a.CATPart");
    // Declared after the folder and therefore destroyed before it, in each round anew.
    const norvlumo::testing::RunningSession session;
    CCatV5Module& module = session.Module();
    KvWBodyProp body;
    module.InitializeCATPart(&body, KvWV5Rx(release), false);
    const int part = module.CreateV5File(path.c_str(), false);
    const int numbers[] = {7, 300};
    const char* const names[] = {"Faces", "Sketches"};
    ASSERT_GE(module.CreateLayers(2, numbers, names), 0);
    ASSERT_GE(module.CreateFilter(2, numbers, "Both", KvW_SHOW), 0);
    // The part has to be closed before it is read below, with the number that CreateV5File
    // returned.
    ASSERT_GE(module.CloseV5File(part), 0);

    WholeDocument document(path);
    const CKvStdBlock* block = GetLoadedStdBlock(document.GetStdBlock());
    ASSERT_NE(block, nullptr);
    // A map makes the check independent of the order of layers and of further ones in the file. A
    // layer that is missing turns up as an empty name and fails the comparison.
    std::map<std::int32_t, StdString> layers;
    for (const CKvStdLayer& layer : block->GetLayers()) layers[layer.number] = layer.name;
    EXPECT_EQ(layers[7], "Faces");
    EXPECT_EQ(layers[300], "Sketches");
    // "All" and "Current", below V5R14 also "None", come first.
    const std::size_t own = release < 4 ? 3 : 2;
    // For release 3 this means four filters with "Both" at index 3, for release 4 three filters
    // with "Both" at index 2.
    ASSERT_EQ(block->GetFilters().size(), own + 1);
    EXPECT_EQ(block->GetFilters()[own].shownName, "Both");
    EXPECT_THAT(block->GetFilterDefinition(static_cast<int>(own)), ::testing::HasSubstr("300"));
    EXPECT_EQ(block->GetCurrentFilterIndex(), release < 4 ? 1 : 0) << "a new part shows all layers";
  }
}

TEST(StdBlock, KeepsWhatACutStreamHolds) {
  const Bytes stream = Settings("Mine");
  for (std::size_t length = 0; length < stream.size(); ++length) {
    CKvStdBlock block{V5ContainerStruct()};
    // A vector of its own, so that a read past the cut leaves the allocation and does not quietly
    // find the rest of the stream.
    const std::vector<std::uint8_t> cut(stream.begin(), stream.begin() + static_cast<std::ptrdiff_t>(length));
    block.ReadLayersAndFilters(cut);
    block.ReadStandards(cut);
    // The whole stream gives two layers and three filters, and a cut one may not give more.
    EXPECT_LE(block.GetLayers().size() + block.GetFilters().size(), 5u);
    EXPECT_EQ(block.FindValue("EngineeringSymbols"), nullptr);
  }
}

Bytes Standards() {
  Standard stream;
  stream.U32(0).U32(0).U32(1);
  stream.Name("any");
  // An enum without items is left out, as the test of FindEnum expects, though it counts among the
  // two here.
  stream.Section("_ENM", 2);
  stream.Name("Dropped").U32(0).U32(0);
  stream.Name("YesNo").U32(0).U32(2);
  stream.Name("Yes").Name("No");
  stream.Section("_TYP", 1);
  // The type carries the default of each field: "none" for Name and 9 for Code. Lookups leave out
  // the "Std." in front.
  stream.Name("Std.EngineeringSymbol").U32(0).U32(2);
  stream.Field("Name", 18, 1).Name("none");
  stream.Field("Code", 3, 1).U32(9);
  stream.Section("_VAL", 2);
  stream.Name("Std.EngineeringSymbols").U8(1);
  stream.Name("EngineeringSymbol").U8(0).U32(0).U8(78).U32(3);
  // Promises two fields and writes only the first, so each use has to add exactly one more.
  const auto row = [&](std::string_view name) -> Standard& {
    stream.Name("Std.Row").U32(2);
    stream.Field("Name", 18, 1).Name(name);
    return stream;
  };
  // The three rows differ in their second field: one of the type's own tag, one with a real where
  // the type has tag 3, and one that has no Code at all.
  row("depth").Field("Code", 3, 1).U32(33);
  row("weld").Field("Code", 7, 1).F64(2);
  row("plain").Field("", 17, 1).Name("YesNo").U32(2);
  // Two enum values follow, items 2 and 3 of "YesNo". Items count from 1 and there are two, so 2
  // is "No" and 3 is dropped, which leaves one item in the value.
  stream.Name("Std.Annotation.Roughness.LeaderGap").U8(0).U8(0).U32(0).U8(17).U32(2);
  stream.Name("YesNo").U32(2);
  stream.Name("YesNo").U32(3);
  return stream.Take();
}

TEST(StdBlock, AnswersFromItsStandards) {
  CKvStdBlock block{V5ContainerStruct()};
  StdValueRecord found;
  // Before any standards are read the answer is CKV_NOTHING. Afterwards an unknown table or row
  // gives CKV_DONE with an empty value, and only an unknown column is CKV_OBJECT_MISSING.
  EXPECT_EQ(block.FindTableValue("EngineeringSymbols", "Name", "depth", "Code", found), CKV_NOTHING);
  block.ReadStandards(Standards());
  const CKvStdVAL* gap = block.FindValue("Annotation.Roughness.LeaderGap");
  ASSERT_NE(gap, nullptr);
  // The item itself, not a copy: a long one may be named many times.
  EXPECT_THAT(gap->GetValue().enumItems, ElementsAre(block.GetEnumItem("YesNo", 2)));
  EXPECT_EQ(*block.GetEnumItem("YesNo", 2), "No");
  EXPECT_NE(block.FindType("EngineeringSymbol"), nullptr);
  EXPECT_EQ(block.FindEnum("Dropped"), nullptr);
  EXPECT_EQ(block.GetEnumItem("YesNo", 0), nullptr);

  // All lookups share one record, so a value left over from the call before would show: "weld"
  // follows "plain", which filled in 9, and still has to come out empty.
  const auto code = [&](std::string_view name) {
    EXPECT_EQ(block.FindTableValue("EngineeringSymbols", "Name", name, "Code", found), CKV_DONE);
    return std::pair(found.tag, found.integers.empty() ? 0u : found.integers[0]);
  };
  EXPECT_EQ(code("depth"), std::pair(std::uint8_t{3}, 33u));
  EXPECT_EQ(code("plain"), std::pair(std::uint8_t{3}, 9u));
  EXPECT_EQ(code("weld"), std::pair(std::uint8_t{0}, 0u));
  EXPECT_EQ(code("missing"), std::pair(std::uint8_t{0}, 0u));
  EXPECT_EQ(block.FindTableValue("Other", "Name", "depth", "Code", found), CKV_DONE);
  EXPECT_EQ(block.FindTableValue("EngineeringSymbols", "Key", "depth", "Code", found), CKV_OBJECT_MISSING);
  EXPECT_EQ(block.FindTableValue("EngineeringSymbols", "Name", "depth", "Key", found), CKV_OBJECT_MISSING);
}

TEST(StdBlock, KeepsTheLayersThatItHandedOut) {
  CKvStdBlock block{V5ContainerStruct()};
  const CKvLayer* early = block.NewLayerOfBlock();
  block.SetLoaded();
  const CKvLayer* layers = block.NewLayerOfBlock();
  // Once the block is loaded, repeated calls give the same layer. The one handed out earlier has
  // to stay readable, but belongs to no block.
  EXPECT_EQ(block.NewLayerOfBlock(), layers);
  EXPECT_EQ(layers->GetBlock(), &block);
  EXPECT_EQ(early->GetBlock(), nullptr);
}

TEST(StdBlock, ListsItsStandards) {
  CKvStdBlock block{V5ContainerStruct()};
  block.ReadStandards(Standards());
  const norvlumo::testing::ScratchDirectory folder;
  const auto listing = [&](auto list) {
    // Opening with "wb" empties the file, so the three listings can share one name.
    EXPECT_TRUE((block.*list)(norvlumo::platform::OpenFile(folder.File("list"), "wb")));
    return norvlumo::testing::ReadWholeFile(folder.File("list"));
  };
  EXPECT_EQ(listing(&CKvStdBlock::ListEnums), "YesNo\n\tYes\n\tNo\n");
  // Fields and values are listed by name and not in stream order: Code comes before Name, and
  // below Annotation before EngineeringSymbols.
  EXPECT_EQ(listing(&CKvStdBlock::ListTypes), "EngineeringSymbol\n\tCode\t\t9\n\tName\t\tnone\n");
  EXPECT_EQ(listing(&CKvStdBlock::ListValues),
            "Annotation.Roughness.LeaderGap\n\t\tNo\nEngineeringSymbols\n\tEngineeringSymbol\n");
}

TEST(StdStream, FoldsOnlyWhatItHolds) {
  const Bytes bytes = {4, 0, 0, 0, 0xC3, 0xA9, 'A', 0xC3, 'x', 0, 0, 0, 0};
  StdStream folded(true);
  folded.SetBuffer(bytes);
  // The length of 4 covers C3 A9, 'A' and a lone C3. The pair folds to E9, and the last byte has
  // no partner within the length, so it must not take the 'x' behind it. The literal is split
  // because "\xE9A" would read the A as a hex digit.
  EXPECT_EQ(folded.ReadString(),
            "\xE9"
            "A\x40");
  EXPECT_EQ(folded.PeekU8(), 'x');
  folded.Skip(1);
  // A length of zero gives no text at all, while a stream that has ended throws.
  EXPECT_EQ(folded.ReadString(), std::nullopt);
  EXPECT_THROW(folded.ReadString(), CKvException);
}

TEST(StdValue, EndsNestingWithoutLimit) {
  Standard stream;
  // Each round is 19 bytes and opens a list within the one before, so 190,000 bytes nest 10,000
  // deep and then end. That has to throw and not exhaust the call stack.
  for (int i = 0; i < 10000; ++i) stream.U8(14).U32(1).U32(0).U32(1).U8(0).U8(0).U32(0);
  const Bytes bytes = stream.Take();
  StdStream values;
  values.SetBuffer(bytes);
  EXPECT_THROW(ReadStdValue(values, CKvStdBlock{V5ContainerStruct()}), CKvException);
}

}  // namespace
