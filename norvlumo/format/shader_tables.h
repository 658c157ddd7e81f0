// The parameters of every kind of shader and node, in the order in which they are written. The writer gives a
// parameter its default unless a host sets it; the reader gives its own where a document holds no value. The
// two differ here and there, and that is meant.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "norvlumo/format/attribute_head.h"
#include "norvlumo/format/shader_value_type.h"

namespace norvlumo {

struct ShaderValue {
  constexpr ShaderValue() = default;
  constexpr ShaderValue(int value) : ShaderValue(kIntegerValue, {double(value)}) {}
  constexpr ShaderValue(bool value) : ShaderValue(kBooleanValue, {double(value)}) {}
  constexpr ShaderValue(double value) : ShaderValue(kScalarValue, {value}) {}
  constexpr ShaderValue(ShaderValueType itsType, std::array<double, 4> itsNumbers, const char* itsText = "")
      : type(itsType), numbers(itsNumbers), text(itsText) {}

  ShaderValueType type = kVoidValue;
  std::array<double, 4> numbers{};  // of a colour: red, green and blue from 0 to 255, and the intensity
  const char* text = "";
};

struct ShaderRow {
  static constexpr int kNotWritten = -1;  // only the reader knows it

  int index;  // by which a host sets it; 0 where it cannot
  std::string_view name;
  ShaderValue written;
  std::string_view displayName;
  ShaderValue assumed;  // an integer stands for a boolean, too
};

struct ShaderKind {
  std::string_view name;  // of its type
  std::uint16_t type;     // in the catalog of shaders
  ShaderValueType output;
  std::int32_t readerKind;
  std::span<const ShaderRow> rows;
};

// By the writer's number, 1 to 20, or by name; null for any other.
const ShaderKind* FindShaderKind(int type);
const ShaderKind* FindShaderKind(std::string_view name);

// The type of the parameters that hold such a value.
struct ShaderValueForm {
  std::string_view name;
  std::uint16_t type;   // in the catalog of shaders
  AttributeHead value;  // of the attribute "Value"
};
const ShaderValueForm& FormOfShaderValue(ShaderValueType type);
std::optional<ShaderValueType> FindShaderValueType(std::string_view name);

}  // namespace norvlumo
