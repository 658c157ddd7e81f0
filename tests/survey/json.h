// A value of JSON, to be printed.
//
//   Json solid = Json::Object{{"tag", 7}, {"box", Json::Array{0.0, 1.5}}};
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace norvlumo::testing {

class Json {
public:
  using Array = std::vector<Json>;
  using Object = std::vector<std::pair<std::string, Json>>;

  Json() = default;
  Json(bool value) : value_(value) {}
  Json(std::integral auto value) : value_(static_cast<std::int64_t>(value)) {}
  Json(double value) : value_(value) {}
  Json(std::string_view text) : value_(std::string(text)) {}
  Json(std::string text) : value_(std::move(text)) {}
  Json(const char* text) : value_(std::string(text == nullptr ? "" : text)) {}
  Json(Array elements) : value_(std::move(elements)) {}
  Json(Object members) : value_(std::move(members)) {}

  // Each of these gives null, 0 or nothing for a value of another kind, so that they can be chained.
  const Json& operator[](std::string_view key) const;
  const Array& Elements() const;
  std::int64_t Integer() const;
  double Real() const;
  std::string_view Text() const;
  bool IsNull() const { return value_.index() == 0; }

  // One line. Bytes that are no UTF-8 become U+FFFD, reals that are not finite null.
  std::string Print() const;

private:
  std::variant<std::monostate, bool, std::int64_t, double, std::string, Array, Object> value_;
};

}  // namespace norvlumo::testing
