// What a parameter of a shader holds.
#pragma once

namespace norvlumo {

enum ShaderValueType : int {
  kVoidValue = 1,  // no value, only a connection
  kIntegerValue,
  kBooleanValue,
  kScalarValue,
  kStringValue,
  kColorValue,
  kTextureValue,  // the name of a file
  kVectorValue,
};

}  // namespace norvlumo
