/*
 * Covers the steps that fill in records just before a part is written, when the numbers of all
 * features are known. Tests put pending data into the part, such as datums, captures, parameters
 * or display properties, run one completion method and read the same records again. One test goes
 * further, writing the features to a file and parsing them back. Expected bytes differ by release,
 * so most tests loop over releases on either side of a change of form.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <string_view>

#include "norvlumo/reader/core/spec/spec_block.h"
#include "tests/part/part_fixture.h"
#include "tests/support/release_text.h"

namespace norvlumo {
namespace {

using ::testing::ElementsAre;
using testing::Feature;

class CompletionTest : public ::testing::Test {
protected:
  // A list object with the five values of a capture.
  static int AddListObject(CCatV5Part& part) {
    // CompleteCaptureLinks fills existing slots, so the entry must offer all of them: one link and
    // one value for the annotations, five list values of which the last takes the bodies, and the
    // attribute value for hiding bodies.
    SpecEntry entry;
    entry.object.kind = norvlumo::ObjectKind::kList;
    entry.object.list = std::make_unique<SpecList>();
    entry.object.list->values.resize(5);
    entry.data.links.resize(1);
    entry.data.values.resize(1);
    entry.AddValue("TPSManageHideShowBody", "8381");
    // The number has to be read before Append, which uses it up for this entry.
    const int number = static_cast<int>(part.specStreams.main.NextObjectNumber());
    part.specStreams.main.Append(std::move(entry));
    return number;
  }

  testing::PartMaker maker;
};

TEST_F(CompletionTest, TheCatalogManagerNamesTheCatalogsInUse) {
  struct Case {
    Release release;
    std::string_view plain, withAxisSystem;
  };
  for (const auto& [release, plain, withAxisSystem] : {
           Case{kR16, "848182E8016F84E8016F87E8016FFE", "858182E8016F84E8016F87E8016F8CE8016FFE"},
           Case{kR17, "848182E8016F8184E8016F8187E8016F81FE",
                "858182E8016F8184E8016F8187E8016F818CE8016F81FE"},
           Case{kR25, "838184E8016F8187E8016F81FE", "848184E8016F8187E8016F818CE8016F81FE"},
       }) {
    const auto part = maker.Part(release);
    // Held by reference, so each UpdateCatalogLinks below shows up here without another lookup.
    const std::string& value = Feature(*part, 1).object.attributes.front().value;
    part->UpdateCatalogLinks();
    EXPECT_EQ(value, plain);
    // Linking the same catalog twice must add it once: the first byte rises by one, from 84 to 85
    // in R16, and a single 8CE8016F group appears. The second update also has to rebuild the value
    // and not append to it.
    for (int i = 0; i < 2; ++i) part->LinkFeatureCatalog(catalogs::kAxisSystems);
    part->UpdateCatalogLinks();
    EXPECT_EQ(value, withAxisSystem);
  }
}

TEST_F(CompletionTest, HiddenPlanesAndDisplayOfThePart) {
  for (const Release release : {kR16, kR17}) {
    const auto part = maker.Part(release);
    part->defaultPlanesOff = true;
    part->displayProperties.emplace().transparency = 0;
    part->CompleteSpecRecords();
    // Objects 3, 5 and 7 are the three default planes; the even numbers between them are their
    // internal sets.
    for (const int plane : {3, 5, 7}) {
      EXPECT_EQ(Feature(*part, plane).FindValue("VPGlobal")->value, "8EE9840900");
    }
    EXPECT_EQ(Feature(*part, 9).FindValue("VPGlobal")->value, "8EEA84C4FF00");
    // The root takes the display of the part under a name of its own, so VPGlobal must stay absent
    // there.
    EXPECT_EQ(Feature(*part, 2).FindValue("VPAsm")->value, "8EEA8422FF02");
    EXPECT_EQ(Feature(*part, 2).FindValue("VPGlobal"), nullptr);
  }
}

TEST_F(CompletionTest, ThePartsParametersComeLast) {
  const auto part = maker.Part(kR19);
  KvWParameter parameter;
  parameter.name = CopyText("p");
  // The first call takes a body number, and body 1 is feature 9; the second takes a feature
  // number. Both create their sets at once, while the part's own parameters wait for
  // CompleteSpecRecords and so become 17.
  part->AddBodyParameters(parameter, 1);    // 15
  part->AddEntityParameters(parameter, 3);  // 16
  part->parameters.push_back(parameter);
  part->CompleteSpecRecords();
  EXPECT_EQ(Feature(*part, 17).object.name, "ParameterSet");
  EXPECT_EQ(Feature(*part, 2).data.FindLink("_FtrList")->members.back(), 17);
  EXPECT_THAT(Feature(*part, 9).data.FindLink("_FtrList")->members, ElementsAre(15)) << "the body's list";
  EXPECT_THAT(Feature(*part, 3).data.FindLink("_FtrList")->members, ElementsAre(16)) << "the plane's list";
}

TEST_F(CompletionTest, FeaturesInThePlainFormComeWithoutExtras) {
  for (const Release release : {kR10, kR16, kR17, kR20}) {
    SCOPED_TRACE(release);
    const auto part = maker.Part(release);
    part->displayProperties.emplace().transparency = 0;
    part->parameters.emplace_back().name = CopyText("p");
    // Counted before writing, so a feature added on the way out for the parameter or the display
    // would make the parsed count differ.
    const auto features = static_cast<std::int32_t>(part->specStreams.main.entries.size());
    const testing::ScratchDirectory scratch;
    ASSERT_TRUE(part->output.Open(scratch.File("stream")));
    part->WriteSpecStreamOfKind(CCatV5Part::SpecKind::kFeatures);
    // The stream must be closed before it is read, or buffered bytes could be missing from the
    // file.
    ASSERT_TRUE(part->output.Close());

    const std::string text = testing::ReadWholeFile(scratch.File("stream"));
    const std::vector<std::uint8_t> bytes(text.begin(), text.end());
    const V5ContainerStruct record;
    CKvSpecBlock block(record, nullptr, false);
    block.AttachStream(bytes, CKvSpecStream::kPart);
    ASSERT_EQ(block.Parse(), CKvSpecBlock::ParseResult::kParsed);
    EXPECT_EQ(CKvSpecBlock::GetObjectCount(&block), features);
    EXPECT_NE(CKvSpecBlock::GetMainTool(&block), nullptr);
    EXPECT_FALSE(CKvSpecObject::HasProperty(CKvSpecBlock::GetRootObject(&block), "VPAsm"));
  }
}

TEST_F(CompletionTest, DatumsNameTheirTargets) {
  struct Case {
    Release release;
    std::string_view none, two;
  };
  for (const auto& [release, none, two] :
       {Case{kR10, "8781", "87839293"}, Case{kR16, "8881", "88839293"}, Case{kR17, "818102", "8392938102"}}) {
    const auto part = maker.Part(release);
    // The three datums cover one without targets, one with two and one whose flag is off, for
    // which nothing is written. Targets are only named by number: 17 and 18 become 92 and 93, each
    // with 0x81 added, and no such features need to exist.
    part->datums = {{9, true, {}}, {10, true, {17, 18}}, {12, false, {}}};
    part->CompleteDatumTargetLinks();
    // Links and values are joined, so one expected text serves whichever of the two a release
    // uses.
    const auto written = [&](int number) {
      const SpecDataRecord& data = Feature(*part, number).data;
      std::string text;
      for (const SpecLinkRecord& link : data.links) text += link.hex;
      for (const std::string& value : data.values) text += value;
      return text;
    };
    EXPECT_EQ(written(9), none);
    EXPECT_EQ(written(10), two);
    EXPECT_EQ(written(12), "");
  }
}

TEST_F(CompletionTest, CapturesNameWhatTheyShow) {
  struct Case {
    Release release;
    bool isFilled;
    std::string_view annotations, bodies, hidesBodies;
  };
  // The capture is object 15 and shows annotations 9 and 11 and body 5.
  const std::string at6 = "8281LINK81", at7 = "81818181818281LINK814081";
  for (const auto& [release, isFilled, annotations, bodies, hidesBodies] : {
           Case{kR15, true, "82848A8CFE", "", "8381"},
           Case{kR15, false, "8282FE", "", "8381"},
           Case{kR16, true, "8285908A8CFE", at6, "8382"},
           Case{kR16, false, "828390FE", "8181", "8381"},
           Case{kR17, true, "84908A8C8102", at7, "8382"},
           Case{kR17, false, "8390FE8102", "8181818181814081", "8381"},
       }) {
    SCOPED_TRACE(release);
    const auto part = maker.Part(release);
    // Annotations are listed by their own ids and written as features: 1 becomes feature 9, byte
    // 8A, and 2 becomes 11, byte 8C.
    part->annotationFeatures = {{1, 9}, {2, 11}};
    const int capture = AddListObject(*part);
    // Body 5 and annotation 1 are given twice and must be written once. Annotation 3 has no
    // feature and is dropped, so 8A8C is all that remains of 1, 2, 1, 3.
    part->captures = {isFilled ? CaptureMembers{capture, {5, 5}, {1, 2, 1, 3}}
                               : CaptureMembers{capture, {}, {}}};
    part->CompleteCaptureLinks();
    const SpecEntry& entry = Feature(*part, capture);
    // Before R17 the annotations go into the first link, from then on into the first value.
    EXPECT_EQ(release < kR17 ? entry.data.links.front().hex : entry.data.values.front(), annotations);
    std::string expected(bodies);
    // The link contains the identity of this part, so it can only be put into the expected text at
    // run time.
    if (const std::size_t link = expected.find("LINK"); link != std::string::npos) {
      expected.replace(link, 4, part->identity.LinkTo(part_containers::kSpec, 5));
    }
    EXPECT_EQ(entry.object.list->values[4].type, expected);
    EXPECT_EQ(entry.attributeValues.front().value, hidesBodies);
    EXPECT_TRUE(part->captures.back().annotations.empty());
  }
}

TEST_F(CompletionTest, ACaptureWithoutItsRecordFailsTheClose) {
  // 99 is no object at all. 9 exists and is given a link below, but it was not built as a list
  // object, and a link alone does not make it a capture's record.
  for (const int feature : {99, 9}) {
    const auto part = maker.Part(kR16);
    part->captures = {{feature, {}, {}}};
    Feature(*part, 9).data.links.resize(1);
    EXPECT_THROW(part->CompleteCaptureLinks(), std::out_of_range) << feature;
  }
}

}  // namespace
}  // namespace norvlumo
