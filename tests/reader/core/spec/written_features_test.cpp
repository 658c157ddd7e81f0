// What a host gives to a part, the objects of its file answer.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "norvlumo/norvlumo.h"
#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/spec/part_product_info.h"
#include "tests/reader/core/spec/spec_graph.h"
#include "tests/support/running_session.h"
#include "tests/support/scratch_directory.h"

namespace norvlumo::testing {
namespace {

using Block = CKvSpecBlock;
using Object = CKvSpecObject;
using ::testing::ElementsAre;
using ::testing::FieldsAre;
using ::testing::StrEq;
using ::testing::VariantWith;

// Releases are counted from 0, so the loops below run from 0 to 22 and cast the number to KvWV5Rx.
constexpr int kReleases = 23;
constexpr int kPointKind = 0, kLineKind = 1;
constexpr int kSet = 0, kHybrid = 1, kPartBody = 2, kOrderedSet = 3;

// Writes a part through the session, opens the file again and parses its feature and product
// containers. The fixture is also the document that both blocks are given, so it has to outlive
// their parsing. Each WriteAndRead replaces both blocks, so objects must be looked up again after
// it.
class WrittenFeatures : public ::testing::Test, public SpecDocument {
protected:
  // Returns void because the ASSERT macros leave the function with a plain return. The part passed
  // to fill is usable only until CloseV5CATPart, so fill must not keep it.
  void WriteAndRead(int release, const std::function<void(CKvWCATPart&)>& fill) {
    // The counter gives each part a file of its own, even when one test writes dozens.
    const std::string path = folder_.File(std::to_string(++files_) + ".CATPart");
    KvWPartOpt options;
    options.filePath = path.c_str();
    options.release = KvWV5Rx(release);
    options.bodyProperties = new KvWBodyProp;
    CKvWCATPart* part = nullptr;
    ASSERT_GE(session_.Module().CreateV5CATPart(&options, part), 0);
    fill(*part);
    ASSERT_GE(session_.Module().CloseV5CATPart(part), 0);

    ASSERT_EQ(OpenDocumentContainer(path, record_), OpenResult::kOpened);
    // The features come first, so that GetPartBlock already answers with the block of this part
    // while the product container is parsed.
    features = Read("CATPrtCont", CKvSpecStream::kPart);
    product = Read("CATProdCont", CKvSpecStream::kProduct);
  }

  // Takes the first object with this display name. A missing one is reported here as a failure,
  // and the caller gets null.
  const Object* Named(std::string_view name) const {
    for (int i = 0; i < Block::GetObjectCount(features.get()); ++i) {
      const Object* object = Block::GetObject(features.get(), i);
      if (Object::GetDisplayName(object) == name) return object;
    }
    ADD_FAILURE() << "no " << name;
    return nullptr;
  }

  // The kind must fit the handle type, as the cast of a reference throws otherwise. The deleter
  // calls RemoveEntity on the part it holds by reference, so the handle has to be gone before the
  // part is closed; handles made inside fill meet this.
  template <typename Handle>
  static std::shared_ptr<Handle> NewEntity(CKvWCATPart& part, int kind, int body) {
    CKvWEntity* entity = nullptr;
    EXPECT_GE(part.CreateKvWEntity(kind, entity, body), 0);
    return {&dynamic_cast<Handle&>(*entity), [&part](CKvWEntity* done) { part.RemoveEntity(done); }};
  }

  CKvSpecBlock* GetPartBlock() const override { return features.get(); }
  // Links have no catalog to borrow from this document, so types must come from the objects' own
  // records.
  std::span<const std::uint8_t> GetLinkIdentifier(std::int32_t) const override { return {}; }
  void NoteAxisSystem(std::uint32_t) override {}

  std::unique_ptr<Block> features, product;

private:
  // Attaches and parses each container with this name in turn. When there is none, the block comes
  // back without a stream. A container that cannot be read makes value() throw.
  std::unique_ptr<Block> Read(std::string_view name, int kind) {
    auto block = std::make_unique<Block>(record_, this, true);
    for (const ContainerEntry& container : record_.containers) {
      if (container.name != name) continue;
      const std::vector<std::uint8_t> bytes = ReadContainerData(container, record_).value();
      block->AttachStream(bytes, kind);
      EXPECT_EQ(block->Parse(), Block::ParseResult::kParsed);
    }
    return block;
  }

  // Members are destroyed in reverse order, so the session ends while the folder object still
  // exists.
  ScratchDirectory folder_;
  RunningSession session_;
  V5ContainerStruct record_;
  int files_ = 0;
};

KvWBodyProp Body(int type, const char* name) {
  KvWBodyProp body;
  body.bodyType = type;
  body.name = CopyText(name);
  return body;
}

TEST_F(WrittenFeatures, BodiesKeepTheirPlaceAndLook) {
  for (int release = 0; release < kReleases; ++release) {
    for (const int type : {kSet, kHybrid, kPartBody, kOrderedSet}) {
      // Hybrid bodies and ordered sets are tried from release 4 on only.
      if (release < 4 && (type == kHybrid || type == kOrderedSet)) continue;
      SCOPED_TRACE("release " + std::to_string(release) + ", type " + std::to_string(type));
      WriteAndRead(release, [&](CKvWCATPart& part) {
        KvWBodyProp styled = Body(type, "Styled"), hidden = Body(type, "Hidden"), inner = Body(kSet, "Inner");
        styled.color = {10, 20, 30};
        styled.layer = 300;
        styled.curveLineType = 2;
        styled.curveLineThickness = 3;
        styled.edgeLineType = 4;
        styled.edgeLineThickness = 5;
        hidden.visibility = KvW_HIDE;
        // CreateBody returns the number of the new body, which then serves as the parent of Inner;
        // parent 0 puts a body at the top level.
        const int outer = part.CreateBody(&styled, 0);
        EXPECT_GT(part.CreateBody(&hidden, 0), 0);
        if (type == kSet) part.CreateBody(&inner, outer);
      });
      Block* block = features.get();
      const Object* main = Block::GetMainTool(block);
      const Object *styled = Named("Styled"), *hidden = Named("Hidden");
      EXPECT_STREQ(Object::GetLateTypeName(Block::GetRootObject(block)), "MechanicalPart");
      EXPECT_EQ(Object::GetDisplayName(main), "PartBody");
      // PartBody, Styled and Hidden make three, and a set also has Inner. The list begins with
      // PartBody, followed by Styled, the first body created.
      EXPECT_EQ(Block::GetBodyListCount(block), type == kSet ? 4 : 3);
      EXPECT_EQ(Block::GetBodyListId(block, 0), Object::GetSignedId(main));
      EXPECT_EQ(Block::GetBodyListId(block, 1), Object::GetSignedId(styled));
      // Geometrical and ordered sets are no mechanical tools, which leaves PartBody alone; hybrid
      // and part bodies count, giving three.
      EXPECT_EQ(Block::GetMechanicalToolCount(block), type == kSet || type == kOrderedSet ? 1 : 3);
      if (type == kSet) {
        // The first step on the path of the nested set is the set that holds it.
        EXPECT_EQ(Block::GetToolPathId(block, Object::GetSignedId(Named("Inner")), 0),
                  Object::GetSignedId(styled));
      }

      KvRgb color;
      // Starting from 0, which is none of the expected values, shows when a getter has stored
      // nothing.
      std::int32_t layer = 0, lineType = 0, thickness = 0, edgeType = 0, edgeThickness = 0;
      EXPECT_TRUE(Object::GetPointLineMeshColor(styled, color));
      EXPECT_EQ(color, (KvRgb{10, 20, 30}));
      EXPECT_FALSE(Object::GetPointLineMeshColor(hidden, color)) << "nobody gave it one";
      const bool isPartBody = type == kPartBody;  // which has no curves
      Object::FindLayer(styled, layer);
      // The flag chooses between curves, with false, and edges, with true.
      Object::GetInheritedLineType(styled, false, lineType);
      Object::GetInheritedLineThickness(styled, false, thickness);
      Object::GetInheritedLineType(styled, true, edgeType);
      Object::GetInheritedLineThickness(styled, true, edgeThickness);
      // For a part body the curve type and thickness given as 2 and 3 read back as 1 and 1, while
      // the edge values 4 and 5 are kept for each type of body.
      EXPECT_THAT((std::vector{layer, lineType, thickness, edgeType, edgeThickness}),
                  ElementsAre(300, isPartBody ? 1 : 2, isPartBody ? 1 : 3, 4, 5));
      EXPECT_TRUE(Object::IsShown(styled));
      EXPECT_FALSE(Object::IsShown(hidden));
    }
  }
}

TEST_F(WrittenFeatures, PointsAndLinesHaveTheirOwnLookOrThatOfTheirSet) {
  for (int release = 0; release < kReleases; ++release) {
    SCOPED_TRACE(release);
    WriteAndRead(release, [&](CKvWCATPart& part) {
      KvWBodyProp properties = Body(kSet, "Wires");
      properties.color = {1, 2, 3};
      properties.layer = 8;
      const int set = part.CreateBody(&properties, 0);
      // The handle is a temporary and is released at the end of this statement; the point stays in
      // the part and is found by name below.
      NewEntity<CKvWPoint3D>(part, kPointKind, set)->CreateEntity({1, 2, 3}, "Plain");
      // This handle is kept for the setters and released when the lambda ends, still before the
      // part is closed.
      const auto line = NewEntity<CKvWLine3D>(part, kLineKind, set);
      line->CreateEntity({0, 0, 0}, {3, 4, 0}, "Dashed");
      line->SetColor({10, 20, 30});
      line->SetCurveLineType(2);
      line->SetCurveLineThickness(3);
      line->SetLayer(999, nullptr);
      line->SetVisibility(KvW_HIDE);
    });
    const Object *point = Named("Plain"), *line = Named("Dashed");
    KvRgb color;
    std::int32_t layer = 0, type = 0, thickness = 0;
    bool found = false;

    EXPECT_EQ(Object::GetBodyId(point), Object::GetSignedId(Named("Wires")));
    EXPECT_EQ(Object::IsActive(point), 1);
    EXPECT_EQ(Object::GetShowPickCode(point), 0);
    // The point was given no colour, so the search ends at the set and yields its {1, 2, 3}. These
    // equal the point's coordinates by coincidence.
    Object::FindInheritedColor(point, Object::GetId(point), "VPPoint", color, "VPMesh");
    EXPECT_EQ(color, (KvRgb{1, 2, 3}));
    Object::FindLayer(point, layer);
    // The point has no layer of its own, for which FindLayer stores -1 over the initial 0. Only
    // the inherited lookup that follows reaches the 8 of the set.
    EXPECT_EQ(layer, -1);
    Object::GetInheritedLayer(point, layer, found);
    EXPECT_EQ(layer, 8);

    EXPECT_TRUE(Object::GetLineColor(line, color));
    EXPECT_EQ(color, (KvRgb{10, 20, 30}));
    EXPECT_FALSE(Object::IsShown(line));
    // The line has its own layer 999, which goes before the 8 of its set.
    Object::GetBodyLayer(line, layer);
    EXPECT_TRUE(Object::GetLineType(line, type));
    EXPECT_TRUE(Object::GetLineThickness(line, thickness));
    EXPECT_THAT((std::vector{layer, type, thickness}), ElementsAre(999, 2, 3));
  }
}

TEST_F(WrittenFeatures, ABodyListsItsParameters) {
  for (int release = 0; release < kReleases; ++release) {
    SCOPED_TRACE(release);
    WriteAndRead(release, [&](CKvWCATPart& part) {
      KvWParameter ratio, teeth;
      ratio.name = CopyText("Ratio");
      ratio.type = 1;
      ratio.values.valueCount = 3;
      ratio.values.realValues = new double[]{10.0, 12.5, 16.0};
      // Counts from 1, so 2 chooses 12.5 from the three values.
      ratio.currentValue = 2;
      teeth.name = CopyText("Teeth");
      teeth.values.valueCount = 2;
      teeth.values.integerValues = new int[]{17, 19};
      teeth.currentValue = 1;
      // The second argument is the number of the body. Body 1 is the PartBody, whose main tool is
      // read below.
      EXPECT_GE(part.SetBodyLevelParameter(ratio, 1), 0);
      EXPECT_GE(part.SetBodyLevelParameter(teeth, 1), 0);
    });
    Object* body = Block::GetMainTool(features.get());
    std::int32_t count = 0;
    // The map has to be built before parameters can be asked for by index; it also yields their
    // count.
    ASSERT_TRUE(Object::BuildParameterMap(body, count));
    EXPECT_EQ(count, 2);
    Object::ParameterValues parameter;
    EXPECT_TRUE(Object::GetParameterValues(body, 0, parameter));
    // The current value stands in front of the full list, so three values read back as four: 12.5
    // and then 10, 12.5, 16. Teeth likewise becomes 17, 17, 19.
    EXPECT_THAT(parameter, FieldsAre("Ratio", SpecValueKind::kDouble, 4,
                                     VariantWith<std::vector<double>>(ElementsAre(12.5, 10.0, 12.5, 16.0))));
    EXPECT_TRUE(Object::GetParameterValues(body, 1, parameter));
    EXPECT_THAT(parameter, FieldsAre("Teeth", SpecValueKind::kInt, 3,
                                     VariantWith<std::vector<std::int32_t>>(ElementsAre(17, 17, 19))));
  }
}

TEST_F(WrittenFeatures, TheProductRootDescribesThePart) {
  for (int release = 0; release < kReleases; ++release) {
    SCOPED_TRACE(release);
    WriteAndRead(release, [&](CKvWCATPart& part) {
      KvWFileProperties properties;
      properties.partNumber = CopyText("B-1042");
      properties.revision = CopyText("C");
      properties.definition = CopyText("Cast\niron");
      properties.nomenclature = CopyText("Bracket");
      properties.description = CopyText("Holds\tthe pump\r\nand its hose");
      properties.source = KvW_BOUGHT;
      // Must equal the length of the array below, which is passed as a bare pointer. In each entry
      // the value member that is set has to fit the type at its end.
      properties.addedPropertyCount = 3;
      properties.addedProperties =
          new KvWAddedProperty[]{{CopyText("Holes"), {.integerValue = 4}, KvW_INTEGER},
                                 {CopyText("Share"), {.realValue = 0.25}, KvW_REAL},
                                 {CopyText("Painted"), {.booleanValue = true}, KvW_BOOL}};
      EXPECT_GE(part.SetFileProperties(properties), 0);
    });
    const CKvPartProductInfo info(product.get());
    // The line break in the definition reads back as a space, while the description keeps its tab
    // and line break unchanged.
    EXPECT_THAT(
        (std::vector{info.GetPartNumber(), info.GetRevision(), info.GetDefinition(), info.GetNomenclature(),
                     info.GetDescriptionRef(), info.GetSource()}),
        ElementsAre("B-1042", "C", "Cast iron", "Bracket", "Holds\tthe pump\r\nand its hose", "bought"));
    // The properties keep the order in which they were given. A boolean comes back as the integer
    // 1, told apart from a real integer by its type name.
    EXPECT_THAT(info.GetProperties(),
                ElementsAre(FieldsAre(StrEq("Holes"), StrEq("Integer"), VariantWith<std::int32_t>(4)),
                            FieldsAre(StrEq("Share"), StrEq("Real"), VariantWith<double>(0.25)),
                            FieldsAre(StrEq("Painted"), StrEq("Boolean"), VariantWith<std::int32_t>(1))));
    // What a writer needs that adds properties in place.
    const Object* root = Block::GetProductRoot(product.get());
    ASSERT_NE(root, nullptr);
    // Both this figure and the number of component startups are 3 in each release, as many as the
    // properties given above.
    EXPECT_EQ((*root->GetDetails()->offsets)[7], 3U);
    EXPECT_THAT(product->GetSectionOffsets()->componentStartups, ::testing::SizeIs(3));
  }
}

}  // namespace
}  // namespace norvlumo::testing
