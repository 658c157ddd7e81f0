// What the reader works out once and keeps is whole: when memory runs out halfway, the next who asks gets the
// same answer as if nothing had happened.
#include <functional>
#include <utility>

#include "tests/failures/shortages.h"
#include "tests/reader/part/part_fixture.h"

namespace norvlumo::testing {
namespace {

using KeptAnswers = MadePart;
using Lists = std::vector<std::vector<std::int32_t>>;
using features::IdOf;

// Each time, another allocation of the first try fails.
template <typename Make, typename Ask>
void ExpectWholeAnswer(const char* question, Make make, Ask ask) {
  // The right answer comes from an object that was never disturbed.
  const auto undisturbed = make();
  const std::int32_t whole = ask(*undisturbed);
  // A lost answer often shows as 0 or false. If that were the right one, the comparison below
  // could not tell them apart.
  EXPECT_GT(whole, 0) << question;
  long allocation = 0;
  for (hasFailed = true; std::exchange(hasFailed, false); ++allocation) {
    // A new object for each round, made while memory is plentiful: it has kept nothing yet, and
    // only the question meets the shortage.
    const auto asked = make();
    allocationsLeft = allocation;
    try {
      // The answer is of no interest here, nor whether the exception gets out. What counts is what
      // this try leaves behind in the object.
      ask(*asked);
    } catch (const std::bad_alloc&) {
    }
    allocationsLeft = -1;
    // Asks the same object again. Half a list kept by the first try would give another answer than
    // whole.
    ASSERT_EQ(ask(*asked), whole) << question << ", allocation " << allocation;
  }
  // The count ends one above the number of allocations, so more than 1 means that at least one has
  // failed.
  EXPECT_GT(allocation, 1) << question;
}

TEST_F(KeptAnswers, OfFeaturesAreWholeWhereverMemoryRanOut) {
  AddPad(main_, 1);
  const std::int32_t solid = NewSolid({NewFace()});
  const std::int32_t tag = GetEntityTag(solid, table_.record);
  const Operation pad = AddPad(main_, 2, {solid});
  SpecNode& sketch = Add(main_, spec_type::kSketch, "Sketch", 1);
  const std::int32_t drawing = GiveBody(sketch, {table_.AddSkin({})});
  pad.feature.Links("Sketch", {sketch});
  SpecNode& body = Add(root_, spec_type::kHybridBody, "HybridBody", 2);
  SpecNode* operand = nullptr;
  // Two bodies are consumed by a third. operand ends at the last of them, number 4, whose user is
  // asked for below.
  for (int number = 3; number < 5; ++number) {
    operand = &Add(root_, spec_type::kHybridBody, "HybridBody", number);
    AddPad(*operand, 1);
    graph_.Consume(body, *operand);
  }
  // Sets with a surface and a user feature, which hands out the result of the set before it.
  SpecNode* set = &pad.feature;
  std::int32_t surface = 0;
  // Set 1 links to the pad, set 2 to set 1, and set 3 to set 2. Afterwards set is the third one
  // and surface its own surface, so the question for its result has a chain to follow.
  for (int number = 1; number < 4; ++number) {
    SpecNode& outer = AddSet(root_, number);
    Add(outer, features::kUdfFeature, "UserFeature", number).Links("UdfOutputs", {*set});
    surface = GiveBody(Add(outer, spec_type::kGsmExtrude, "GSMExtrude", number), {table_.AddSkin({})});
    set = &outer;
  }
  SpecGraph materials;
  // Three bearers get a material: the root, the main body and the last set. Each extension finds
  // its bearer by the external link to the bearer's identifier.
  for (const SpecNode* bearer : {&root_, &main_, set}) {
    SpecNode& link = materials.Loose(spec_type::kPositionedMaterial).Ints("Inheritance", {0});
    SpecNode& extension = materials.Loose({catalogs::kMaterialExtensions, "PositionedMaterialExtension"})
                              .Links("PositionedMaterialLink", {link});
    materials.Loose(spec_type::kExtension)
        .Links("ListOfExtensions", {extension})
        ->SetExternalLinkId(bearer->Id());
  }
  part_.GetContainers().Lend(ContainerSlot::kMaterial, materials.Finish());
  Finish();

  using Model = CKvPartFeatureModel;
  // Each question is reduced to a number above 0 when answered rightly: true becomes 1, a list its
  // count, and a missing value 0 or an empty list.
  const std::pair<const char*, std::function<std::int32_t(Model&)>> questions[] = {
      {"material of a set", [&](Model& model) { return model.GetMaterialOfFeature(set->Id()); }},
      {"material of a surface", [&](Model& model) { return model.GetMaterialOfBody(surface); }},
      {"user of a body", [&](Model& model) { return model.FindOperandOperation(operand->Id()).value_or(0); }},
      {"place in the tree", [&](Model& model) { return model.GetFeatureOrder(set->Id()); }},
      {"place in a body", [&](Model& model) { return model.GetFeatureListIndex(main_, sketch); }},
      {"body of a member", [&](Model& model) { return IdOf(model.FindBodyListingFeature(sketch)); }},
      {"result of a set", [&](Model& model) { return model.FindResultFeatureId(*set); }},
      {"result of a body", [&](Model& model) { return model.IsResultFeature(pad.feature.Id()); }},
      {"use of a sketch", [&](Model& model) { return model.IsUsedSketchCell(drawing); }},
      {"persistent name",
       [&](Model& model) { return CountOf(model.BuildPersistentId(tag).value_or(Lists())); }},
  };
  // A new model on the same part for each try, so that nothing kept by an earlier question helps a
  // later one.
  for (const auto& [question, ask] : questions)
    ExpectWholeAnswer(
        question, [&] { return std::make_unique<Model>(part_); }, ask);
}

TEST_F(KeptAnswers, OfCellsAreWholeWhereverMemoryRanOut) {
  const std::int32_t face = NewFace();
  AddPad(main_, 1, {NewSolid({face})});
  const Operation last = AddPad(main_, 2);
  table_.record.shownElements = std::make_unique<ShownElementLists>();
  // Names the last step, while the question is about the face of the step before it.
  table_.record.shownElements->front() = {static_cast<std::uint32_t>(last.tag)};
  Finish();
  // Here the part itself serves again and again. Loading is finished anew each time, so that its
  // cells are worked out afresh, and the pointer refers to what the part owns.
  const auto forget = [&] {
    part_.FinishLoad();
    return &part_.Cells();
  };
  ExpectWholeAnswer("state of an earlier step's face", forget, [&](CellMaps& cells) {
    return cells.FindCellByFirstMap(GetEntityTag(face, part_.GetRecord()))->IsShown();
  });
}

}  // namespace
}  // namespace norvlumo::testing
