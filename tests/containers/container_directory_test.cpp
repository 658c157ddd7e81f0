/*
 * Checks the directory of a written file by its effects: the times of the streams, the names of
 * storages, their order, and the errors for streams and entries that don't match. One test writes
 * a whole part and opens it again as a WrittenFile. Those on errors give AppendDirectory an
 * OutputFile and a StorageTree of their own, so that the two can be made to disagree. Times come
 * from kSavedAt instead of the clock, which makes the expected values exact.
 */
#include "norvlumo/containers/container_directory.h"

#include <gtest/gtest.h>

#include <set>

#include "norvlumo/containers/document_containers.h"
#include "norvlumo/records/errors.h"
#include "norvlumo/session/output_file.h"
#include "tests/containers/part_file.h"
#include "tests/containers/written_file.h"

namespace norvlumo::testing {
namespace {

// 2021-06-06 07:08:09, the 157th day of its year.
constexpr std::uint32_t kSavedAt = 1'622'963'289;
// kSavedAt plus the 11'644'473'600 seconds between 1601 and 1970 is 13'267'436'889 seconds, here
// in units of 100 ns.
constexpr std::uint64_t kSavedInUnitsOf1601 = 132'674'368'890'000'000;

TEST(ContainerDirectory, TellsTheTimeOfTheSaveAsOtherStreamsDo) {
  PartFile part(kR20);
  // Has to be set before Write, which stamps the file.
  identitySource.time = [] { return kSavedAt; };
  part.Write();
  const WrittenFile file(part.path);
  using Times = std::array<std::uint64_t, 3>;
  // The root, stream 0, carries just the first of its three times; the streams after it carry the
  // same time in all three.
  EXPECT_EQ(file.streams[0].times, (Times{kSavedInUnitsOf1601, 0, 0}));
  for (std::size_t i = 1; i < file.streams.size(); ++i) {
    EXPECT_EQ(file.streams[i].times, (Times{kSavedInUnitsOf1601, kSavedInUnitsOf1601, kSavedInUnitsOf1601}));
  }

  // The lowest byte of each word comes first.
  EXPECT_NE(file.streams[0].name.find("5974bc60"), std::string::npos) << file.streams[0].name;

  std::string day = file.Stream("TimeStamp");
  // Each byte is stored XORed with the plain byte before it, the first with FF. The assignment
  // runs from right to left, so "before" gets the decoded byte: CD gives '2' (32), then 02 ^ 32
  // gives '0' (30).
  for (char before = '\xFF'; char& byte : day) before = byte = static_cast<char>(byte ^ before);
  EXPECT_EQ(day, "2021157");
}

TEST(StorageName, LeavesOutLeadingZerosOfEachWord) {
  EXPECT_EQ((Identifier{0x03147C8E, 0x20, 0x61A550CB, 0x563}).StorageName(),
            ".8e7c140320000000cb50a56163050000");
  // The words become 0, 10000000, 1000000 and 2010000: one zero at most goes from the front of a
  // word, but a word that is zero keeps one digit.
  EXPECT_EQ((Identifier{0, 0x10, 0x1, 0x102}).StorageName(), ".01000000010000002010000");
}

TEST(Storages, AreListedWithTheHighestNumberFirst) {
  PartFile file(kR15);
  // Builds the storages anew on each call, so the second call sees the flags that were set in
  // between.
  const auto list = [&] {
    const std::vector<std::uint8_t> bytes = StoragesOf(file.part).ListOf("CATIA1").bytes;
    return ReadNameList(std::string(bytes.begin(), bytes.end()));
  };
  const std::vector<NameListEntry> plain = list();
  EXPECT_EQ(plain.size(), 19U);
  // The escape is octal because it ends after three digits; a hexadecimal one would take in the C
  // and the A of the name.
  EXPECT_EQ(plain.front(), (NameListEntry{41, 2, "\005CATPreview"}));
  EXPECT_EQ(plain.back(), (NameListEntry{4, 2, "Format"}));

  ContentFlags& content = file.part.content;
  content.selectionSets = content.materials = content.partNamedViews = true;
  content.annotations = content.defaultCamera = true;
  EXPECT_EQ(list().size(), 24U) << "a container for each kind of content";
}

TEST(ContainerDirectory, NeedsAStreamForEachEntryAndAnEntryForEachStream) {
  ScratchDirectory directory;
  OutputFile output;
  ASSERT_TRUE(output.Open(directory.File("a")));
  output.Append(std::vector<std::uint8_t>(64));
  StorageTree tree("root");
  const DirectoryForm form{.savedAt = kSavedAt, .release = kR20};
  // The tree has its root from the start, but the output has no stream yet.
  EXPECT_THROW(AppendDirectory(output, tree, form), std::logic_error);
  output.AppendStream("root", {});
  EXPECT_NO_THROW(AppendDirectory(output, tree, form));
  output.AppendStream("other", {});
  EXPECT_THROW(AppendDirectory(output, tree, form), std::logic_error);
  EXPECT_THROW(tree.ListOf("other"), std::logic_error);
}

// Readers take the length with a sign.
TEST(ContainerDirectory, RefusesAStreamOfMoreThan2GiB) {
  ScratchDirectory directory;
  OutputFile output;
  ASSERT_TRUE(output.Open(directory.File("a")));
  output.Append(std::vector<std::uint8_t>(64));
  const StorageTree tree("root");
  const DirectoryForm form{.savedAt = kSavedAt, .release = kR20};
  // The size is merely stated in the segment, so the limit is tested without writing 2 GiB.
  const auto append = [&](std::uint32_t size) {
    const StreamSegment stream{"root", 64, size};
    AppendDirectory(output, {&stream, 1}, tree, form);
  };
  EXPECT_NO_THROW(append(0x7FFF'FFFF));
  EXPECT_THROW(append(0x8000'0000), WriteError);
}

}  // namespace
}  // namespace norvlumo::testing
