// A failure names the container, the record and the byte where the reader stopped.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/reader/brep/geometry_container.h"
#include "norvlumo/reader/core/spec/spec_offsets.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "norvlumo/reader/naming/mf_brp_block.h"
#include "tests/reader/loader/loader_fixture.h"
#include "tests/support/cgr_builder.h"

namespace norvlumo::testing {
namespace {

using ::testing::AllOf;
using ::testing::EndsWith;
using ::testing::HasSubstr;
using ::testing::StartsWith;

// A written part of V5R24, of which the tests damage copies.
class FailurePlace : public LoaderTest {
protected:
  // The name has to be that of a container in the record, because the result of the search is
  // dereferenced as it is. The bytes come from the sound document, whatever Damage has done to
  // file_.
  Bytes StreamOf(std::string_view container) const {
    const std::vector<ContainerEntry>& containers = sound_.GetRecord().containers;
    return ReadContainerData(*std::ranges::find(containers, container, &ContainerEntry::name),
                             sound_.GetRecord())
        .value();
  }
  // Overwrites eight bytes from a position in a container on.
  void Damage(std::string_view container, std::size_t byte) {
    // The sound bytes are looked up as one unbroken run in the file. So a container can be damaged
    // once between two calls of TakeFailure: after that its sound bytes no longer occur and the
    // assertion below fails.
    const auto stream = std::ranges::search(file_, StreamOf(container));
    ASSERT_FALSE(stream.empty());
    std::ranges::fill_n(stream.begin() + static_cast<std::ptrdiff_t>(byte), 8, 0x7F);
  }
  std::string TakeFailure() {
    const std::string path = Write(file_);
    // The next Damage starts from the whole file again, so damages add up only until the failure
    // is taken.
    file_ = whole_;
    return WholeDocument(path).GetFailure();
  }
  static auto Names(const std::string& container, const std::string& record, std::size_t begin) {
    return AllOf(
        StartsWith("the container " + container + " does not parse: "),
        EndsWith(" in the record of " + record + " from byte " + std::to_string(begin) + " on (V5R24)"));
  }

  // The fields build on each other in the order of declaration: the path, the sound document, the
  // text, the bytes and the copy to damage. Write uses another file name, so this file stays
  // sound.
  const std::string path_ = WritePart(14);
  const WholeDocument sound_{path_};

private:
  const std::string text_ = ReadWholeFile(path_);
  const Bytes whole_{text_.begin(), text_.end()};
  Bytes file_ = whole_;
};

TEST_F(FailurePlace, IsAnObjectOfASpecStream) {
  const Bytes stream = StreamOf("CATPrtCont");
  CKvSpecBlock block(sound_.GetRecord(), nullptr, true);
  block.AttachStream(stream, CKvSpecStream::kPart);
  ASSERT_EQ(block.Parse(), CKvSpecBlock::ParseResult::kParsed);
  // The head of their section stands before the objects. Each has such a head of its own, with its length.
  constexpr std::size_t kHead = 6;
  // An object's place counts from its own head, so the first one begins six bytes after the place
  // of the section.
  std::size_t begin = block.GetSectionOffsets()->places[SpecSectionSlot::kObjects] + kHead;
  for (std::int32_t i = 0; i < 5; ++i) {
    const CKvSpecObject* object = CKvSpecBlock::GetObject(&block, i);
    // The length takes bytes 2 to 5 of the head and includes the head, as the last step of the
    // loop adds nothing else to it.
    const auto length = LoadNumber<std::uint32_t>(&stream[begin + 2], ByteOrder::kLittle);
    const Bytes id = CKvSpecObject::GetIdRecord(object);
    const auto afterId = std::ranges::search(std::span(stream).subspan(begin, length), id).end();
    // The damage begins right after the identifier, so that the message can still name the object
    // by its number.
    Damage("CATPrtCont", static_cast<std::size_t>(std::to_address(afterId) - stream.data()));
    EXPECT_THAT(TakeFailure(),
                Names("CATPrtCont", "object " + std::to_string(CKvSpecObject::GetId(object)), begin));
    begin += length;
  }
}

TEST_F(FailurePlace, IsARecordOfTheGeometry) {
  const V5ContainerStruct& record = sound_.GetRecord();
  // A body is an index into the entities, and the offset of its record counts from the start of
  // the container.
  for (const std::int32_t body : record.bodies) {
    const EntityRecord& entity = record.entities[static_cast<std::size_t>(body)];
    const std::size_t begin = GetRecordOffset(entity, record);
    Damage("CGMGeom", begin);
    EXPECT_THAT(TakeFailure(), Names("CGMGeom", "tag " + std::to_string(entity.tag) + " (type 500)", begin));
  }
}

TEST_F(FailurePlace, IsAScopeOfTheNamingStream) {
  constexpr std::size_t kHead = 10, kBeforeNodes = 16;
  const Bytes stream = StreamOf("CATMFBRP");
  std::size_t begin = 11;  // after the head of the stream and the number of scopes
  for (const CKvMfBrpScope& scope : sound_.GetMfBrpBlock().GetScopes()) {
    // The first scope begins at 11, so the damage starts at byte 11 + 10 + 16 = 37 of the stream.
    Damage("CATMFBRP", begin + kHead + kBeforeNodes);
    EXPECT_THAT(TakeFailure(), Names("CATMFBRP", "scope " + std::to_string(scope.GetTag()), begin));
    // This length, in bytes 6 to 9 of the head, leaves out the head itself, unlike that of a spec
    // object. Hence the ten bytes are added.
    begin += kHead + LoadNumber<std::uint32_t>(&stream[begin + 6], ByteOrder::kLittle);
  }
}

TEST_F(FailurePlace, IsANodeOfTheTessellation) {
  SceneBytes scene;
  scene.Collection(2).Body();
  // The node begins at its type, 149, which the next line writes after one byte of 0. That byte is
  // the 1 added here.
  const std::size_t begin = scene.Size() + 1;
  scene.U8(0).U8(149).U8(255).U32(0).U8(0);
  scene.Header(255);
  const std::string place = " in the record of a node of type 149 from byte " + std::to_string(begin) + " on";

  const Bytes cgr = CgrFile(scene);
  EXPECT_THAT(WholeDocument(Write(cgr)).GetFailure(),
              AllOf(StartsWith("the container SceneGraph does not parse: "), EndsWith(place + " (V5R19)")));
  // Inside a part the same scene lies elsewhere in the file, yet the expected place stays the
  // same: it counts from the start of the scene. What follows the place is left open here.
  const auto part = V5FileBuilder().AddContainer("CATProdCont", Features()).AddContainer("CATCGRCont", cgr);
  EXPECT_THAT(WholeDocument(Write(part)).GetFailure(),
              AllOf(StartsWith("the container CATCGRCont/SceneGraph does not parse: "), HasSubstr(place)));
}

TEST_F(FailurePlace, IsThatOfTheFirstFailure) {
  constexpr std::size_t kAfterRelease = 44;
  // The geometry is loaded first, the others in their order.
  for (const std::string container : {"CATMFBRP", "CATProdCont", "CGMGeom"}) {
    // Each round damages one container more, and the one added last is expected in the message,
    // since it is loaded before those already damaged. All are damaged anew because TakeFailure
    // has restored the file.
    Damage("CATMFBRP", 30);
    if (container != "CATMFBRP") Damage("CATProdCont", 600);
    if (container == "CGMGeom") Damage("CGMGeom", kAfterRelease);
    EXPECT_THAT(TakeFailure(), StartsWith("the container " + container + " does not parse: "));
  }
}

}  // namespace
}  // namespace norvlumo::testing
