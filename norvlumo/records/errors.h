// What the writer throws. The exported operations turn every exception into their own codes.
#pragma once

#include <stdexcept>

namespace norvlumo {

// A file could not be written to its end.
class WriteError : public std::runtime_error {
public:
  using std::runtime_error::runtime_error;
};

// Something does not fit the format: a text too long for its length field, a number out of its range.
class FormatLimitError : public std::length_error {
public:
  using std::length_error::length_error;
};

}  // namespace norvlumo
