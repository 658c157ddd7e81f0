/*
 * Compares the printed text of values with exact strings, from nested arrays and objects to reals,
 * escapes and broken UTF-8.
 */
#include "tests/survey/json.h"

#include <gtest/gtest.h>

#include <limits>

namespace norvlumo::testing {
namespace {

// The last two cases hold a lead byte without its followers and an encoded surrogate, which yields
// one replacement for each of its three bytes.
TEST(Json, PrintsWhatEveryParserTakes) {
  const std::pair<Json, std::string_view> cases[] = {
      {Json::Object{{"a", Json::Array{1, 0.1, true}}, {"b", Json::Array{}}},
       R"({"a": [1, 0.1, true], "b": []})"},
      {1.0 / 3, "0.3333333333333333"},
      {std::numeric_limits<double>::infinity(), "null"},
      {"\"\\\n\x1F", R"("\"\\\u000a\u001f")"},
      {"\xC3\xA4\xF0\x9F\x98\x80", "\"\xC3\xA4\xF0\x9F\x98\x80\""},
      {"\xE4z\xC3", "\"\xEF\xBF\xBDz\xEF\xBF\xBD\""},
      {"\xED\xA0\x80", "\"\xEF\xBF\xBD\xEF\xBF\xBD\xEF\xBF\xBD\""},
  };
  for (const auto& [value, printed] : cases) EXPECT_EQ(value.Print(), printed);
}

}  // namespace
}  // namespace norvlumo::testing
