/*
 * Exercises the growing vector, its search and removal, and its tolerance of bad positions, which
 * print a message instead of failing. The last test covers the raw array allocators. Elements
 * copies a vector into a std::vector so that the matchers can compare it.
 */
#include "norvlumo/reader/core/base/ut_vector.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "norvlumo/platform/host_memory.h"
#include "norvlumo/reader/core/base/reader_memory.h"
#include "norvlumo/reader/core/base/ut_string.h"

namespace {

using testing::ElementsAre;

CUtTValOrderedVector<int> Filled(std::initializer_list<int> values) {
  CUtTValOrderedVector<int> vector;
  for (const int value : values) vector.append(value);
  return vector;
}

std::vector<int> Elements(const CUtTValBaseVector<int>& vector) { return {vector.begin(), vector.end()}; }

TEST(UtVector, GrowsByHundred) {
  CUtTValOrderedVector<int> vector;
  for (int i = 0; i < 101; ++i) vector.append(i);
  // The 101st element exceeds the first hundred and brings a second.
  EXPECT_EQ(vector.Capacity(), 200u);
  EXPECT_EQ(vector.Count(), 101u);
  EXPECT_EQ(vector[100], 100);
  vector.resize(2);
  EXPECT_THAT(Elements(vector), ElementsAre(0, 1));
}

TEST(UtVector, InsertsAndRemoves) {
  auto vector = Filled({7, 1, 7, 2, 7});
  EXPECT_EQ(vector.find(7), 0u);
  EXPECT_EQ(vector.find(9), vector.kNone);
  EXPECT_FALSE(vector.remove(9));
  EXPECT_TRUE(vector.remove(7));
  EXPECT_THAT(Elements(vector), ElementsAre(1, 7, 2, 7));
  // The argument refers to an element of the vector itself, so its value must stay intact while
  // the elements move up.
  EXPECT_EQ(vector.removeAll(vector[1]), 2u);
  EXPECT_THAT(Elements(vector), ElementsAre(1, 2));
  vector.insertAt(0, 5);
  EXPECT_EQ(vector.removeAt(1), 1);
  EXPECT_THAT(Elements(vector), ElementsAre(5, 2));
}

TEST(UtVector, ReportsPositionsOutside) {
  auto vector = Filled({1, 2, 3});
  testing::internal::CaptureStdout();
  // Position 50 is past the count but within the hundred allocated, so it reads as zero without a
  // message.
  EXPECT_EQ(vector[50], 0);  // allocated
  // Reported, but the value is still appended, which makes position 4 the first one outside for
  // the removal below.
  vector.insertAt(5, 4);
  EXPECT_EQ(vector.removeAt(4), 0);
  // The write lands outside the elements, and later reads of 150 still give 0.
  vector[150] = 9;
  EXPECT_EQ(std::as_const(vector)(150), 0);
  EXPECT_EQ(vector(150), 0);
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "Out of range in CUtTValOrderedVector::insertAt(size_t,T)\n"
            "Out of range in CUtTValOrderedVector::removeAt(size_t)\n"
            "Out of range in T& CUtTValVector::operator[](size_t)\n"
            "Out of range in T CUtTValVector::operator()(size_t)\n"
            "Out of range in T& CUtTValVector::operator()(size_t)\n");
  EXPECT_THAT(Elements(vector), ElementsAre(1, 2, 3, 4));
}

TEST(UtVector, HoldsValuesOfClasses) {
  CUtTValBaseVector<CUtTValOrderedVector<int>> lists;
  lists.append(Filled({1}));
  auto copy = lists;
  // The copy has its own inner lists, so the original keeps its single element.
  copy[0].append(2);
  EXPECT_THAT(Elements(lists[0]), ElementsAre(1));
  CUtTValOrderedVector<CUtString> names;
  names.append("a");
  EXPECT_EQ(names.find("a"), 0u);
}

TEST(ReaderMemory, GivesNothingForNegativeCounts) {
  EXPECT_EQ(AllocPointerArray(-1), nullptr);
  EXPECT_EQ(NewDoubleArray(-1), nullptr);
  void** none = AllocPointerArray(0);
  // A count of zero gives a real block that has to be released, unlike a negative count.
  EXPECT_NE(none, nullptr);
  norvlumo::platform::ReleaseHostMemory(none);
  // The size in bytes would overflow, which must end in an exception and not in a small block.
  EXPECT_THROW(NewDoubleArray(INT64_MAX), std::bad_alloc);
}

}  // namespace
