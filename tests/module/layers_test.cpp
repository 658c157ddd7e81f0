/*
 * Layers and filters are created through Module(), which hands the calls to part_, and the results
 * are read from the tables of part_. The part starts with its standard layers and filters, so
 * positions and counts include those. Some codes mean that the work was done in part: -5019 with
 * some layers made, -5007 with a filter over the layers that exist. The other filter refusals add
 * nothing.
 */
#include "tests/module/module_fixture.h"

namespace norvlumo::testing {
namespace {

class LayersTest : public PartTest {
protected:
  LayersTest() { part_.CreateStandardLayersAndFilters(); }

  int CreateLayers(std::vector<int> numbers) {
    return Module().CreateLayers(static_cast<int>(numbers.size()), numbers.data(), nullptr);
  }
  // The visibility is an int so that a test can pass a value that is neither show nor hide.
  int CreateFilter(std::vector<int> layers, const char* name, int visibility = KvW_SHOW) {
    return Module().CreateFilter(static_cast<int>(layers.size()), layers.data(), name,
                                 static_cast<KvWVisibility>(visibility));
  }
};

TEST_F(LayersTest, LayersInRangeAreCreatedWhateverTheOthersAre) {
  // 1200 is out of range and makes the result -5019, but the four others are still created.
  const int numbers[] = {5, 1200, 6, 7, 8};
  const std::string long255(255, 'l'), long256(256, 'l');
  // Names go by position, so "no" belongs to the refused 1200. A tab becomes a space, 255
  // characters are kept, and an empty name or one of 256 gives way to "Layer" and the number.
  const char* names[] = {"ri\tbs", "no", "", long255.c_str(), long256.c_str()};
  StartJournal();
  EXPECT_EQ(Module().CreateLayers(5, numbers, names), -5019);
  // The journal lists the layers as requested, 1200 included.
  EXPECT_EQ(Journal(),
            Entry("Layer", -1, "<NLayers>5</NLayers>\n<Layer_numbers>5,1200,6,7,8</Layer_numbers>"));
  // Two standard layers and four new ones, which therefore start at index 2.
  ASSERT_EQ(part_.layers.size(), 6u);
  EXPECT_EQ(part_.layers[2].name, "ri bs");
  EXPECT_EQ(part_.layers[3].name, "Layer 6");
  EXPECT_EQ(part_.layers[4].name, long255);
  EXPECT_EQ(part_.layers[5].name, "Layer 8");
  // Layers 0 and 1 are the standard ones; asking for them again succeeds and adds nothing.
  EXPECT_EQ(CreateLayers({0, 1}), 0);
  EXPECT_EQ(part_.layers.size(), 6u);
  EXPECT_EQ(Module().CreateLayers(2, nullptr, nullptr), -5019);
}

TEST_F(LayersTest, FilterExpressions) {
  CreateLayers({2, 3, 4});
  // Shown layers are joined by "+" and hidden ones by "&", nested to the right, and a single layer
  // has no brackets. Of 3 and 9 only 3 exists, so the expression is that of 3 alone. A repeated
  // layer is kept twice.
  struct {
    std::vector<int> layers;
    KvWVisibility visibility;
    int result;
    const char* expression;
  } cases[] = {
      {{2}, KvW_SHOW, 0, "Layer=2"},
      {{2}, KvW_HIDE, 0, "Layer!=2"},
      {{2, 3, 4}, KvW_SHOW, 0, "(Layer=2 + (Layer=3 + Layer=4))"},
      {{2, 3, 4}, KvW_HIDE, 0, "(Layer!=2 & (Layer!=3 & Layer!=4))"},
      {{3, 9}, KvW_SHOW, -5007, "Layer=3"},
      {{2, 2}, KvW_SHOW, 0, "(Layer=2 + Layer=2)"},
  };
  for (const auto& filter : cases) {
    SCOPED_TRACE(filter.expression);
    // The expression serves as the filter's name too, so it has to differ from case to case: a
    // name in use gives -5016.
    EXPECT_EQ(CreateFilter(filter.layers, filter.expression, filter.visibility), filter.result);
    EXPECT_EQ(part_.filters.back().expression, filter.expression);
  }
}

TEST_F(LayersTest, RefusedFiltersLeaveNothing) {
  CreateLayers({2});
  EXPECT_EQ(CreateFilter({2}, "ribs"), 0);
  const std::size_t filters = part_.filters.size();
  EXPECT_EQ(CreateFilter({2}, "ribs"), -5016);
  EXPECT_EQ(CreateFilter({2}, "All"), -5016) << "every part has filters of its own";
  // With no existing layer at all the filter is refused, whereas one existing layer among several
  // is enough for -5007.
  EXPECT_EQ(CreateFilter({9}, "other"), -5017);
  EXPECT_EQ(CreateFilter({}, "other"), -5017);
  EXPECT_EQ(CreateFilter({2}, nullptr), -5017);
  EXPECT_EQ(CreateFilter({2}, "other", 2), -5010);
  EXPECT_EQ(Module().CreateFilter(1, nullptr, "other", KvW_SHOW), -5017);
  EXPECT_EQ(part_.filters.size(), filters);
}

TEST_F(LayersTest, FiltersAreTracedAndJournalled) {
  CreateLayers({2, 3});
  // Drops what CreateLayers traced, so that the next Log() holds the filter alone.
  Log();
  StartJournal();
  // The journal shows the two layers that went into the filter, the trace all three that were
  // asked for.
  EXPECT_EQ(CreateFilter({2, 9, 3}, "ribs", KvW_HIDE), -5007);
  EXPECT_EQ(Journal(),
            Entry("Filter", -1,
                  "<FilterName>ribs</FilterName>\n<LayerCount>2</LayerCount>\n<Layers>2,3</Layers>\n"
                  "<Visibility>KvW_HIDE</Visibility>"));
  EXPECT_EQ(Log(),
            "CCatV5Module::CreateFilter\nNumberOfLayers: 3\n\t2\n\t9\n\t3\nFilterName: ribs\nVisibility: 0\n"
            "Return: -5007\n");
}

}  // namespace
}  // namespace norvlumo::testing
