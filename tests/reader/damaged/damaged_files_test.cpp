// Files come from anywhere. Whatever is done to one, the reader answers with a failure or with what is left
// of the document: soon, and within a small multiple of the file's size in memory. Crashes and reads outside
// the reader's memory are for the sanitizers to see.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <string>

#include "norvlumo/reader/core/container/container_streams.h"
#include "norvlumo/reader/core/container/document_survey.h"
#include "norvlumo/reader/manager/whole_document.h"
#include "tests/containers/written_file.h"
#include "tests/reader/damaged/damage.h"
#include "tests/reader/damaged/filled_part.h"
#include "tests/reader/damaged/heap_meter.h"
#include "tests/reader/damaged/whole_reading.h"
#include "tests/support/scratch_directory.h"
#include "tests/survey/questions.h"

namespace norvlumo::testing {
namespace {

using Stream = V5FileBuilder::Stream;

constexpr std::size_t kMemoryPerByte = 10;
constexpr double kMostSeconds = 2;  // of the processor; a sound file takes some milliseconds

// NORVLUMO_DAMAGE_ROUNDS=1000 makes a search of hours out of these tests. Each round has seeds of its own.
std::uint32_t Rounds() {
  const char* rounds = std::getenv("NORVLUMO_DAMAGE_ROUNDS");
  return rounds == nullptr ? 1 : static_cast<std::uint32_t>(std::atoi(rounds));
}

// The parameter is the release index.
class DamagedPart : public ::testing::TestWithParam<int> {
protected:
  void SetUp() override {
    WriteFilledPart(path_, GetParam());
    file_ = ToBytes(ReadWholeFile(path_));
    const WrittenFile written(path_);
    for (const WrittenStream& stream : written.streams)
      streams_.push_back({stream.name, ToBytes(stream.bytes)});
    sound_ = ReadEverything(path_);
    ASSERT_EQ(sound_.failure, "");
  }
  void TearDown() override { RecordProperty("memory_per_byte", std::to_string(mostMemoryPerByte_)); }

  auto WithinBounds(auto work) {
    const std::clock_t start = std::clock();
    const HeapMeter memory;
    const auto result = work();
    EXPECT_LE(memory.Peak(), kMemoryPerByte * file_.size());
    EXPECT_LE(double(std::clock() - start) / CLOCKS_PER_SEC, kMostSeconds);
    mostMemoryPerByte_ = std::max(mostMemoryPerByte_, double(memory.Peak()) / double(file_.size()));
    return result;
  }

  Findings Read(const Bytes& file) {
    WriteWholeFile(path_, TextOf(file));
    return WithinBounds([&] { return ReadEverything(path_); });
  }

  // The file with one stream changed, and a directory that suits it.
  Findings ReadWith(std::size_t stream, Bytes bytes) {
    std::vector<Stream> streams = streams_;
    streams[stream].bytes = std::move(bytes);
    return Read(V5FileBuilder::Compose(streams));
  }

  // Gives the number of trials that ended in a failure.
  std::uint32_t Try(std::uint32_t trials, auto trial) {
    std::uint32_t failures = 0;
    for (std::uint32_t seed = 0; seed < trials * Rounds() && !HasFailure(); ++seed) {
      SCOPED_TRACE("seed " + std::to_string(seed));
      Damage damage(seed * 23 + static_cast<std::uint32_t>(GetParam()));
      failures += !trial(damage, seed).failure.empty();
    }
    return failures;
  }

  // The streams with spec objects, which hold most of what can go wrong.
  std::size_t PickSpecStream(Damage& damage) const {
    for (;;) {
      const std::size_t stream = damage.Pick(streams_.size());
      const std::string_view form = TextOf(streams_[stream].bytes).substr(0, 3);
      // The larger, the more often.
      if ((form == "SPE" || form == "OSM") && damage.Pick(4096) < streams_[stream].bytes.size())
        return stream;
    }
  }

  Findings Spoil(std::size_t stream, Damage& damage) {
    Bytes bytes = streams_[stream].bytes;
    damage.Pick(3) == 0 ? damage.Splice(bytes) : damage.Overwrite(bytes);
    return ReadWith(stream, std::move(bytes));
  }

  ScratchDirectory folder_;
  const std::string path_ = folder_.File("Filled.CATPart");
  Bytes file_;
  std::vector<Stream> streams_;
  Findings sound_;
  double mostMemoryPerByte_ = 0;
};

// Without this the others could pass on files that the reader never gets into.
TEST_P(DamagedPart, IsWholeAndFilledBeforeTheDamage) {
  EXPECT_EQ(Read(V5FileBuilder::Compose(streams_)), sound_);
  EXPECT_GT(sound_.objects, 40u);
  EXPECT_EQ(sound_.entities, 99u + 2 * 5 + 2 * 11);
  EXPECT_GE(sound_.layers, 2u);
  EXPECT_GE(sound_.filters, 1u);
  EXPECT_GE(sound_.links, 2u);
  EXPECT_EQ(sound_.previewBytes, 4u);
  EXPECT_GT(mostMemoryPerByte_, 0.5);
}

TEST_P(DamagedPart, ACutFileIsRefused) {
  const auto cut = [&](Damage& damage, std::uint32_t seed) {
    // Within the header, anywhere, or in the last entries of the directory.
    const std::size_t lengths[] = {damage.Pick(128), damage.Pick(file_.size()),
                                   file_.size() - 1 - damage.Pick(512)};
    return Read(Bytes(file_.begin(), file_.begin() + lengths[seed % 3]));
  };
  EXPECT_EQ(Try(30, cut), 30 * Rounds());
}

TEST_P(DamagedPart, ACutStreamGivesNoMoreThanAWholeOne) {
  const auto cut = [&](Damage& damage, std::uint32_t seed) {
    const std::size_t stream = seed % 2 == 0 ? seed / 2 % streams_.size() : PickSpecStream(damage);
    Bytes bytes = streams_[stream].bytes;
    if (!bytes.empty()) bytes.resize(damage.Pick(bytes.size()));
    const Findings findings = ReadWith(stream, std::move(bytes));
    for (const auto count : {&Findings::objects, &Findings::entities, &Findings::layers, &Findings::filters,
                             &Findings::links, &Findings::previewBytes}) {
      EXPECT_LE(findings.*count, sound_.*count) << streams_[stream].name;
    }
    return findings;
  };
  EXPECT_GT(Try(static_cast<std::uint32_t>(2 * streams_.size()), cut), 0u);
}

TEST_P(DamagedPart, HeaderAndDirectory) {
  const std::size_t directory = LoadNumber<std::uint32_t>(&file_[8], ByteOrder::kBig);
  const auto spoil = [&](Damage& damage, std::uint32_t seed) {
    Bytes file = file_;
    damage.Overwrite(seed % 8 == 0 ? std::span(file).first(16) : std::span(file).subspan(directory));
    return Read(file);
  };
  EXPECT_GT(Try(40, spoil), 0u);
}

TEST_P(DamagedPart, EachStreamInTurn) {
  const auto spoil = [&](Damage& damage, std::uint32_t seed) {
    return Spoil(seed % streams_.size(), damage);
  };
  EXPECT_GT(Try(static_cast<std::uint32_t>(2 * streams_.size()), spoil), 0u);
}

TEST_P(DamagedPart, SpecStreams) {
  EXPECT_GT(Try(60, [&](Damage& damage, std::uint32_t) { return Spoil(PickSpecStream(damage), damage); }),
            0u);
}

// The first and the last release of each form of spec stream, and those where the geometry changes its form.
INSTANTIATE_TEST_SUITE_P(Releases, DamagedPart, ::testing::Values(0, 4, 5, 6, 7, 11, 12, 22));

// Chance seldom hits the one byte that is a certain count or a certain father. These tests change every
// number of the spec streams in turn, and parse the stream alone to be quick about it.
class EveryNumber : public DamagedPart {
protected:
  // Of the bytes that stand for the numbers 0 to 79. Gives the number of streams that were refused.
  std::size_t Change(auto change) {
    WholeDocument document(path_);
    const V5ContainerStruct& record = document.GetRecord();
    std::size_t refused = 0;
    for (std::size_t position = 0; position < record.containers.size(); ++position) {
      if (document.GetBlock(position) == nullptr) continue;
      const ContainerEntry& container = record.containers[position];
      const Bytes sound = ReadContainerData(container, record).value();
      for (std::size_t place = 0; place < sound.size() && !HasFailure(); ++place) {
        if (sound[place] < 129 || sound[place] > 208) continue;
        SCOPED_TRACE(container.name + " at " + std::to_string(place));
        Bytes bytes = sound;
        change(bytes, place);
        refused += !WithinBounds([&] {
          CKvSpecBlock block(record, &document, false);
          const auto result = ParseContainer(container.name, bytes, block, document);
          const bool isParsed = result == CKvSpecBlock::ParseResult::kParsed;
          if (isParsed) AskEverything(block);
          return isParsed;
        });
      }
    }
    return refused;
  }
};

TEST_P(EveryNumber, AsLargeAsItCanBe) {
  // Over the bytes after it: what moves the texts of a stream is refused in its head.
  const auto enlarge = [](Bytes& bytes, std::size_t place) {
    constexpr std::uint8_t kLargest[] = {128, 0xFF, 0xFF, 0xFF, 0x7F};
    std::copy_n(kLargest, std::min(std::size(kLargest), bytes.size() - place), bytes.begin() + place);
  };
  EXPECT_GT(Change(enlarge), 0u);
}

// The object after a father is mostly its son, which so becomes its own father.
TEST_P(EveryNumber, OneMore) {
  EXPECT_GT(Change([](Bytes& bytes, std::size_t place) { ++bytes[place]; }), 0u);
}

INSTANTIATE_TEST_SUITE_P(Forms, EveryNumber, ::testing::Values(4, 6, 22));

}  // namespace
}  // namespace norvlumo::testing
