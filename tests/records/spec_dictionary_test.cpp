/*
 * Checks the tables that number texts. A text keeps the number of its first entry, although each
 * further Add uses one up, and numbers without a text of their own read as empty.
 */
#include "norvlumo/records/spec_dictionary.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace norvlumo {
namespace {

TEST(NumberTable, KeepsFirstNumbersWhileItGrows) {
  constexpr int kFirst = 130, kTexts = 5000;
  NumberTable table(kFirst);
  for (int i = 0; i < kTexts; ++i) {
    table.Add(std::to_string(i));
    table.Add(std::to_string(i / 2));  // known, yet it uses a number up
  }
  EXPECT_EQ(table.Count(), std::size_t{kTexts});
  for (int i = 0; i < kTexts; ++i) {
    // Each round uses two numbers, so text i has 130 + 2 * i and the odd offsets stay empty.
    ASSERT_EQ(table.Find(std::to_string(i)), kFirst + 2 * i);
    ASSERT_EQ(table.TextOf(kFirst + 2 * i), std::to_string(i));
    ASSERT_EQ(table.TextOf(kFirst + 2 * i + 1), "");
  }
  EXPECT_EQ(table.Find(""), -1);
}

TEST(NumberTable, AReplacedTextHandsItsNumberToANewOneOnly) {
  NumberTable table(1);
  for (const char* text : {"a", "b", "c"}) table.Add(text);
  table.ReplaceKey("b", "new");
  // Since "c" already has number 3 it keeps that, and number 1 is left without a text.
  table.ReplaceKey("a", "c");
  table.ReplaceKey("absent", "never");
  for (const auto& [text, number] : {std::pair{"a", -1}, {"b", -1}, {"c", 3}, {"new", 2}, {"never", -1}}) {
    EXPECT_EQ(table.Find(text), number) << text;
  }
}

TEST(NameTable, FindsConstantsThatShareAPlace) {
  NameTable names;
  EXPECT_EQ(names.FindConstant({}), -1);
  std::vector<std::string> constants;
  for (int i = 0; i < 2000; ++i) constants.push_back(std::to_string(i));
  for (const std::string& name : constants) {
    // This miss must not be remembered, because the name is added right after it and has to be
    // found below.
    EXPECT_EQ(names.FindConstant(name), -1);
    names.Add(name);
  }
  // The second round asks for each name after 1999 others, so an answer kept for one name must not
  // be given for another.
  for (int i = 0; i < 2; ++i) {
    for (const std::string& name : constants) EXPECT_EQ(names.FindConstant(name), names.Find(name));
  }
}

}  // namespace
}  // namespace norvlumo
