#include "norvlumo/reader/core/container/container_streams.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "norvlumo/format/identifier_text.h"
#include "norvlumo/reader/core/container/container_file.h"
#include "norvlumo/reader/core/container/document_probe.h"
#include "tests/support/scratch_directory.h"
#include "tests/support/v5_file_builder.h"

namespace {

using norvlumo::ByteOrder;
using norvlumo::testing::Bytes;
using norvlumo::testing::ToBytes;
using norvlumo::testing::V5FileBuilder;
using ::testing::ElementsAre;

class ContainerStreams : public ::testing::Test {
protected:
  OpenResult Open(const Bytes& file) {
    norvlumo::testing::WriteWholeFile(path_, {reinterpret_cast<const char*>(file.data()), file.size()});
    return OpenDocumentContainer(path_, record_);
  }
  std::int32_t FindStream(std::string_view name) const {
    for (std::int32_t i = 0; i < GetContainerStreamCount(record_); ++i) {
      if (GetContainerStreamName(i, record_) == name) return i;
    }
    return -1;
  }
  std::string Read(std::string_view name) const {
    const auto bytes = ReadContainerStream(FindStream(name), record_);
    return bytes ? std::string(bytes->begin(), bytes->end()) : "cannot be assembled";
  }

  norvlumo::testing::ScratchDirectory scratch_;
  std::string path_ = scratch_.File("document");
  V5ContainerStruct record_;
};

V5FileBuilder Document(ByteOrder order = ByteOrder::kLittle) {
  V5FileBuilder builder(order);
  builder.Add({"\5SummaryInformation", ToBytes("summary"), 3});
  builder.Add({"Backwards", ToBytes("last segment first"), 4, true});
  builder.Add({"\3CATPropertySets", ToBytes("sets")});
  builder.Add("Empty", {});
  builder.AddContainer("CATPrtCont", ToBytes("features"));
  builder.AddKeptContainer("CATProdCont", ToBytes("products"));
  builder.AddKeptContainer("CATDrwMirrorCont", ToBytes("mirrored"));
  return builder;
}

TEST_F(ContainerStreams, ReadsStreamsByTheNamesOfTheirContainers) {
  for (const ByteOrder order : {ByteOrder::kLittle, ByteOrder::kBig}) {
    for (const bool shifted : {false, true}) {
      V5FileBuilder builder = Document(order);
      if (shifted) builder.Shift();
      ASSERT_EQ(Open(builder.Build()), OpenResult::kOpened);
      EXPECT_EQ(record_.order, order);
      EXPECT_EQ(Read("_SummaryInformation"), "summary");
      EXPECT_EQ(Read("Backwards"), "last segment first");
      EXPECT_EQ(Read("CATPrtCont"), "features");
      EXPECT_EQ(Read("Empty"), "");
      EXPECT_EQ(FindStream("_CATPropertySets"), record_.propertySetStream);
      EXPECT_EQ(record_.containers[0].dataStreamName, "Cont_1_2_3_1");
      EXPECT_EQ(record_.mirrorContainers, 1);

      const std::int32_t kept = FindStream("CATProdCont");
      EXPECT_EQ(kept, static_cast<std::int32_t>(record_.streams.size()));
      std::filesystem::remove(path_);
      EXPECT_EQ(Read("CATProdCont"), "products");
      EXPECT_EQ(Read("CATPrtCont"), "");
    }
  }
}

TEST_F(ContainerStreams, ReadsPartsOfStreams) {
  ASSERT_EQ(Open(Document().Build()), OpenResult::kOpened);
  const std::int32_t backwards = FindStream("Backwards");
  EXPECT_EQ(ReadContainerStreamPrefix(backwards, 6, record_), ToBytes("last s"));
  EXPECT_EQ(GetContainerStreamSize(backwards, record_), 18);
  EXPECT_EQ(ReadContainerStreamPrefix(FindStream("CATProdCont"), 3, record_), ToBytes("pro"));
  Bytes target(18);
  EXPECT_EQ(ReadContainerStreamInto(backwards, target, record_), 18u);
  EXPECT_EQ(ReadContainerStreamInto(backwards, std::span(target).first(17), record_), 0u);
  const StreamSegment last = GetStreamSegments(backwards, record_).back();
  EXPECT_EQ(ReadFileBytes(last.offset, last.length, record_), ToBytes("last"));
  EXPECT_FALSE(ReadFileBytes(last.offset, UINT64_MAX, record_));
  for (const std::int32_t missing : {-1, GetContainerStreamCount(record_)}) {
    EXPECT_EQ(GetContainerStreamName(missing, record_), "");
    EXPECT_EQ(ReadContainerStream(missing, record_), Bytes());
    EXPECT_EQ(GetStreamDescriptorIndex(missing, record_), -1);
  }
}

TEST_F(ContainerStreams, LeadsFromAStreamToItsDescriptor) {
  ASSERT_EQ(Open(Document().Build()), OpenResult::kOpened);
  const std::int32_t stream = FindStream("CATProdCont");
  EXPECT_EQ(GetStreamDescriptorIndex(stream, record_), 1);
  EXPECT_THAT(GetStreamLinks(stream, record_), ElementsAre(1));
  EXPECT_THAT(GetStreamLinks(FindStream("Backwards"), record_), ElementsAre());
  const ContainerDescriptorItems items = GetContainerDescriptorItems(1, record_);
  ASSERT_TRUE(items.identifier != nullptr && items.name != nullptr);
  EXPECT_EQ(norvlumo::IdentifierText(items.identifier->data.first<16>()), "1_2_3_2");
  EXPECT_EQ(GetContainerDescriptorItems(3, record_).name, nullptr);
}

TEST_F(ContainerStreams, FindsThePreview) {
  for (const char* name : {"CATPreview", "\4CATPreview"}) {
    ASSERT_EQ(Open(Document().Add(name, ToBytes("headimage")).Build()), OpenResult::kOpened);
    EXPECT_EQ(ReadHeaderPreview(record_), ToBytes("image"));
  }
  ASSERT_EQ(Open(Document().Build()), OpenResult::kOpened);
  EXPECT_EQ(ReadHeaderPreview(record_), Bytes());
}

TEST_F(ContainerStreams, TakesTheByteOrderFromFormat) {
  Bytes format(24);
  format[16] = 1;
  // The order that the header record shows is not asked any more, and the tables come out wrong.
  EXPECT_EQ(Open(Document().Add("Format", format).Build()), OpenResult::kFailed);
  EXPECT_EQ(Open(Document(ByteOrder::kBig).Add("Format", format).Build()), OpenResult::kOpened);
  // Too short to say.
  EXPECT_EQ(Open(Document().Add("Format", Bytes{1, 0, 0}).Build()), OpenResult::kOpened);
}

TEST_F(ContainerStreams, AnEmptyStreamHasASegmentAfterALongNameEntry) {
  Bytes file = V5FileBuilder().Add("~", {1}).Add("Next", ToBytes("next")).Build();
  // In the directory, after the name's last unit: the trailer, and the low byte of the total.
  const auto name = std::ranges::find_end(file, Bytes{0, '~', 0, 0});
  const auto trailer = name.end() + 3, total = name.end() + 17;
  *total = 0;
  EXPECT_EQ(Open(file), OpenResult::kFailed);
  *trailer = 87;
  ASSERT_EQ(Open(file), OpenResult::kOpened);
  EXPECT_EQ(Read("~"), "");
  EXPECT_EQ(Read("Next"), "next");
}

TEST_F(ContainerStreams, RefusesTablesThatWouldNotEnd) {
  // The first index entry and the first item of the segment directory, each with the length 0.
  for (const auto& [stream, offset] : {std::pair{"Indexe", 0}, {"Data", 20}}) {
    Bytes file = Document().Build();
    Open(file);
    file[GetStreamSegments(FindStream(stream), record_)[0].offset + offset] = 0;
    EXPECT_EQ(Open(file), OpenResult::kFailed) << stream;
  }
}

TEST_F(ContainerStreams, RecognisesACgr) {
  EXPECT_EQ(Open(V5FileBuilder::Compose(std::vector<V5FileBuilder::Stream>{{"SceneGraph", Bytes(9)}})),
            OpenResult::kCgr);
  EXPECT_EQ(record_.kind, DocumentKind::kCgr);
  EXPECT_EQ(GetContainerStreamSize(0, record_), 9);
}

TEST_F(ContainerStreams, KeepsOptionsWhenClosed) {
  ASSERT_EQ(Open(Document().Build()), OpenResult::kOpened);
  record_.options.loadFeatures = 1;
  SetContainerError(ReaderError::kCgrData, record_);
  SetContainerError(ReaderError::kOpenPart, record_);
  SetContainerError(ReaderError::kRelease, record_);
  EXPECT_EQ(GetContainerErrorCode(record_), ReaderError::kOpenPart);
  CloseDocumentContainer(record_);
  EXPECT_EQ(GetContainerErrorCode(record_), ReaderError::kNone);
  EXPECT_EQ(GetContainerStreamCount(record_), 0);
  EXPECT_EQ(record_.options.loadFeatures, 1);
  ASSERT_EQ(OpenDocumentContainer(path_, record_, false), OpenResult::kOpened);
  EXPECT_EQ(record_.options.loadFeatures, 1);
}

TEST_F(ContainerStreams, SurvivesDamage) {
  const Bytes sound = Document().Add("CATPreview", Bytes(40)).Build();
  EXPECT_EQ(OpenDocumentContainer(scratch_.File("missing"), record_), OpenResult::kFailed);
  for (std::size_t length = 0; length < sound.size(); length += 7) {
    EXPECT_EQ(Open(Bytes(sound.begin(), sound.begin() + length)), OpenResult::kFailed) << length;
  }
  Open(sound);
  std::fstream file(path_, std::ios::binary | std::ios::in | std::ios::out);
  const auto patch = [&](std::size_t position, std::uint8_t value) {
    file.seekp(static_cast<std::streamoff>(position)).put(static_cast<char>(value)).flush();
  };
  for (std::size_t i = 0; i < sound.size(); ++i) {
    for (const int value : {0xFF, sound[i] ^ 1}) {
      patch(i, static_cast<std::uint8_t>(value));
      OpenDocumentContainer(path_, record_);
      for (std::int32_t stream = 0; stream < GetContainerStreamCount(record_); ++stream) {
        EXPECT_LE(GetContainerStreamSize(stream, record_), static_cast<std::int32_t>(sound.size()));
        GetStreamLinks(stream, record_);
      }
      ReadHeaderPreview(record_);
      ReadVersionProperty(record_);
    }
    patch(i, sound[i]);
  }
}

}  // namespace
