#include <gtest/gtest.h>

#include "norvlumo/reader/core/spec/spec_block.h"
#include "norvlumo/reader/drafting/drafting_leader.h"
#include "norvlumo/reader/drafting/drafting_text.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/support/samples.h"

namespace norvlumo::drafting {
namespace {

struct Attribute {
  const char* name;
  std::vector<int> integers;
  std::vector<double> reals = {};
};

std::unique_ptr<CKvSpecObject> Feature(const std::vector<Attribute>& given) {
  std::vector<CKvSpecAttribute> attributes;
  for (const auto& [name, integers, reals] : given) {
    CKvSpecAttribute& attribute = attributes.emplace_back();
    attribute.SetName(name);
    if (reals.empty()) {
      auto& value = attribute.SetValue(std::make_unique<CKvSpecValInt>());
      for (const int integer : integers) value.AddInt(integer);
    } else {
      auto& value = attribute.SetValue(std::make_unique<CKvSpecValDouble>());
      for (const double real : reals) value.AddDouble(real);
    }
  }
  auto feature = std::make_unique<CKvSpecObject>(nullptr, CKvSpecObject::kFeature);
  feature->SetAttributes(std::move(attributes));
  return feature;
}

TEST(Drafting, AnchorAndFrameComeFromPackedNumbers) {
  const auto text =
      Feature({{"HorzAnchor", {2}}, {"AnchorPos", {23}}, {"TextGlobalParameter", {68 << 24 | 3}}});
  EXPECT_EQ(ReadAnchoredPosition(text.get()).anchor, 9);
  const TextFrame frame = ReadTextFrame(text.get());
  EXPECT_EQ(frame.anchorUnits, 3);
  EXPECT_EQ(frame.anchorTens, 2);
  EXPECT_EQ(frame.justification, 3);
  EXPECT_EQ(frame.displayMode, 1);
  EXPECT_TRUE(frame.isShown);
  EXPECT_FALSE(ReadTextFrame(Feature({{"TextGlobalParameter", {255}}}).get()).isShown);
}

TEST(Drafting, ALeaderTakesItsOffsetsFromItsFather) {
  const auto owner = Feature({{"LeaderDeltaPos", {2, 2}}, {"LeaderDelta", {}, {0.5, 0.7}}});
  const auto leader = Feature(
      {{"AnchorPoint", {2}}, {"SymbolTypeTail", {18}}, {"XList", {}, {1, 2, 3}}, {"YList", {}, {4, 5, 6}}});
  leader->SetFather(owner.get());
  const Leader read = ReadLeader(leader.get());
  EXPECT_EQ(read.start.anchorDelta, 0.5);
  EXPECT_EQ(ReadAnchorDelta(leader.get(), -2), 0.7);
  EXPECT_EQ(read.tailSymbolType, 1);
  EXPECT_EQ(read.points, (std::vector<std::array<double, 2>>{{2, 5}, {3, 6}}));
  EXPECT_EQ(ReadChildStart(leader.get(), Feature({{"AnchorPoint", {2}}}).get()), (std::array{2.0, 5.0}));
  EXPECT_EQ(ReadChildStart(leader.get(), Feature({{"AnchorPoint", {9}}}).get()), (std::array{0.0, 0.0}));
}

TEST(Drafting, BothFormsOfRealTextsAgree) {
  NORVLUMO_NEED_SAMPLES();
  int compared = 0;
  for (const std::string& path : testing::Samples(".CATDrawing")) {
    const WholeDocument document(path);
    const CKvSpecBlock* block = document.FindBlock("CATDrwCont");
    for (int i = 0; i < CKvSpecBlock::GetFeatureCount(block); ++i) {
      const CKvSpecObject* feature = CKvSpecBlock::GetFeature(block, i);
      for (const CKvSpecObject* leader : ListLeaders(feature)) {
        // A leader may consist of its start alone.
        EXPECT_EQ(std::ssize(ReadLeader(leader).points) + 1,
                  CKvSpecVal::GetValueCount(CKvSpecObject::FindValue(leader, "YList")))
            << path;
      }
      const auto data = ReadTextData(feature);
      if (!data || !data->rtf) continue;
      const FormattedText formatted = ParseFormattedText(*data->rtf);
      const bool isBlank = data->text.characters.find_first_not_of('\n') == std::string::npos;
      if (isBlank || !formatted.symbols.empty()) continue;
      ++compared;
      EXPECT_EQ(formatted.text, data->text.characters) << *data->rtf;
    }
  }
  EXPECT_GT(compared, 0);
  RecordProperty("compared", compared);
}

}  // namespace
}  // namespace norvlumo::drafting
