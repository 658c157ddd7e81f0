// The parameters of every kind of shader and node, in the order in which they are written, with the values
// that they have unless a host sets others.
#pragma once

#include <span>

#include "norvlumo/api/values/shaders.h"

namespace norvlumo {

struct ShaderRow {
  constexpr ShaderRow(int rowIndex, const char* rowName) : ShaderRow(rowIndex, rowName, kVoidValue, {}) {}
  constexpr ShaderRow(int rowIndex, const char* rowName, int value)
      : ShaderRow(rowIndex, rowName, kIntegerValue, {.integer = value}) {}
  constexpr ShaderRow(int rowIndex, const char* rowName, bool value)
      : ShaderRow(rowIndex, rowName, kBooleanValue, {.boolean = value}) {}
  constexpr ShaderRow(int rowIndex, const char* rowName, double value)
      : ShaderRow(rowIndex, rowName, kScalarValue, {.scalar = value}) {}
  constexpr ShaderRow(int rowIndex, const char* rowName, KvWColor value)
      : ShaderRow(rowIndex, rowName, kColorValue, {.color = {value.r, value.g, value.b}}) {}
  constexpr ShaderRow(int rowIndex, const char* rowName, KvWVector value)
      : ShaderRow(rowIndex, rowName, kVectorValue, {.vector = {value.x, value.y, value.z}}) {}
  constexpr ShaderRow(int rowIndex, const char* rowName, ShaderValueType type, KvWRMAValue value)
      : index(rowIndex), name(rowName), valueType(type), defaultValue(value) {}

  int index;  // 0: a host cannot set it
  const char* name;
  ShaderValueType valueType;
  KvWRMAValue defaultValue;
};

struct ShaderKind {
  const char* name;  // under which it is written
  std::span<const ShaderRow> rows;
};

// Null for a type outside 1 to 20.
const ShaderKind* FindShaderKind(KvWShaderType type);

}  // namespace norvlumo
