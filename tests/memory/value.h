// A value as a host said it or read it back: texts and numbers, in their order.
#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <sstream>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace norvlumo::memory {

class Value {
public:
  template <typename T>
  Value(const T& value) {  // NOLINT: whatever can be compared is a value
    Add(value);
  }

  // Numbers may have been stored in single precision, and be sums of greater ones.
  friend bool operator==(const Value& said, const Value& read) {
    return said.texts_ == read.texts_ &&
           std::ranges::equal(said.numbers_, read.numbers_, [](double a, double b) {
             return std::abs(a - b) <= 1e-5 * std::max(10.0, std::abs(a));
           });
  }

  std::string Text() const {
    std::ostringstream text;
    for (const std::string& part : texts_) text << (text.tellp() > 0 ? " " : "") << part;
    for (const double number : numbers_) text << (text.tellp() > 0 ? " " : "") << number;
    return text.str();
  }

private:
  template <typename T>
  void Add(const T& value) {
    if constexpr (std::same_as<T, const char*>) {
      texts_.emplace_back(value != nullptr ? value : "");
    } else if constexpr (std::convertible_to<T, std::string_view>) {
      texts_.emplace_back(std::string_view(value));
    } else if constexpr (std::convertible_to<T, double> || std::is_enum_v<T>) {
      numbers_.push_back(static_cast<double>(value));
    } else if constexpr (requires { value.has_value(); }) {
      if (value) return Add(*value);
      texts_.emplace_back("none");
    } else if constexpr (requires { value.red; }) {
      AddAll(value.red, value.green, value.blue);
    } else if constexpr (requires { value.r; }) {
      AddAll(value.r, value.g, value.b);
    } else if constexpr (requires { value.x; }) {
      AddAll(value.x, value.y, value.z);
    } else {
      for (const auto& part : value) Add(part);
    }
  }
  template <typename... Parts>
  void AddAll(const Parts&... parts) {
    (Add(parts), ...);
  }

  std::vector<std::string> texts_;
  std::vector<double> numbers_;
};

// "colour of sheet 7 is 255 0 0", of its parts.
template <typename... Parts>
std::string Text(const Parts&... parts) {
  return (Value(parts).Text() + ...);
}

}  // namespace norvlumo::memory
