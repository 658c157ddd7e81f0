/*
 * Reads a rendering material's shader, its parameters and the nodes that feed them from spec
 * objects, and gives the values as a user would see them. NewListedShader wraps the object an
 * attribute lists first, GetParameter wraps one of its parameters together with the shader's table
 * entry, and GetConnectedShader leads from a parameter back to a shader. The table entry supplies
 * display names and defaults. The objects hold only pointers, so the calls can come in any order.
 * Outputs are set before an error is returned, so a default can stand beside an error code.
 */
#include "norvlumo/reader/materials/rma_shader.h"

#include <algorithm>
#include <new>
#include <string_view>

#include "norvlumo/format/shader_tables.h"
#include "norvlumo/format/texts.h"
#include "norvlumo/reader/materials/attribute_reader.h"
#include "norvlumo/reader/materials/stored_color.h"

using norvlumo::AttributeReader;
using norvlumo::TextOrEmpty;

namespace {

constexpr const char* kShaderValue = "Value";

// Expects the name that GetName gives. An angle stored as 1.5707963 comes as about 90.0046 and a
// falloff distance stored as 0.25 as 250; under other names the number stays as it is.
double InDisplayUnit(std::string_view displayName, double stored) {
  constexpr double kSineOfOneDegree = 0.01745240643728351;  // that is meant
  if (displayName == "Angle") return stored / kSineOfOneDegree;
  const bool isLength =
      displayName == "Offset U" || displayName == "Offset V" || displayName == "Falloff Distance";
  return isLength ? stored * 1000 : stored;
}

}  // namespace

CKv_ERROR norvlumo::NewListedShader(const CKvSpecObject* owner, const char* attribute,
                                    const CKvDocProp* properties, std::unique_ptr<CKvRmaShader>& shader) {
  shader.reset();
  AttributeReader reader(owner);
  const CKvSpecObject* object = CKvSpecVal::GetObject(reader.Require(attribute, SpecValueKind::kObject), 0);
  // Checked before the null object, so that a failed read of the attribute keeps the reader's own
  // code.
  if (!reader.IsGood()) return reader.Status();
  if (object == nullptr) return CKV_OBJECT_MISSING;
  if (TextOrEmpty(CKvSpecObject::GetName(object)) != "Shader") return CKV_NOTHING;
  shader.reset(new (std::nothrow) CKvRmaShader(object, properties));
  return shader == nullptr ? CKV_OUT_OF_MEMORY : CKV_DONE;
}

const norvlumo::ShaderKind* CKvRmaShader::FindKind() const {
  return norvlumo::FindShaderKind(TextOrEmpty(CKvSpecObject::GetTypeName(object_)));
}

CKv_ERROR CKvRmaShader::GetShaderKind(std::int32_t& kind) const {
  const norvlumo::ShaderKind* known = FindKind();
  // Set ahead of the checks, so the caller's old number never survives an error. A type name that
  // the table lacks is no error: 500 then comes with CKV_DONE.
  kind = known == nullptr ? kUnknownKind : known->readerKind;
  if (object_ == nullptr) return CKV_OBJECT_MISSING;
  return CKvSpecObject::GetTypeName(object_) == nullptr ? CKV_VALUE_MISSING : CKV_DONE;
}

std::int32_t CKvRmaShader::GetParameterCount() const {
  return CKvSpecVal::CountOfKind(CKvSpecObject::FindValue(object_, "Parameters"), SpecValueKind::kObject);
}

CKv_ERROR CKvRmaShader::GetParameter(std::int32_t index, std::unique_ptr<CKvRmaParameter>& parameter) const {
  parameter.reset();
  if (index < 0 || index >= GetParameterCount()) return CKV_NOTHING;
  const CKvSpecObject* object = CKvSpecObject::GetReferencedObject(object_, "Parameters", index);
  if (object == nullptr) return CKV_OBJECT_MISSING;
  parameter.reset(new (std::nothrow) CKvRmaParameter(object, FindKind(), properties_));
  return parameter == nullptr ? CKV_OUT_OF_MEMORY : CKV_DONE;
}

// Null means either that the kind of shader is unknown or that a known kind lists no such stored
// name. GetName tells the two apart by kind_.
const norvlumo::ShaderRow* CKvRmaParameter::FindRow() const {
  if (kind_ == nullptr) return nullptr;
  const auto row = std::ranges::find(kind_->rows, TextOrEmpty(CKvSpecObject::GetName(object_)),
                                     &norvlumo::ShaderRow::name);
  return row == kind_->rows.end() ? nullptr : &*row;
}

CKv_ERROR CKvRmaParameter::GetTypeName(const char*& name) const {
  name = CKvSpecObject::GetTypeName(object_);
  return object_ == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
}

CKv_ERROR CKvRmaParameter::GetName(std::string& name) const {
  if (const norvlumo::ShaderRow* row = FindRow()) {
    name = row->displayName;
  } else {
    name = kind_ == nullptr ? TextOrEmpty(CKvSpecObject::GetName(object_)) : "";
  }
  return object_ == nullptr ? CKV_OBJECT_MISSING : CKV_DONE;
}

CKv_ERROR CKvRmaParameter::GetColor(KvMaterialColor& color, double& intensity) const {
  color.fill(-1);
  intensity = -1.0;
  if (object_ == nullptr) return CKV_OBJECT_MISSING;
  if (norvlumo::FindShaderValueType(TextOrEmpty(CKvSpecObject::GetTypeName(object_))) !=
      norvlumo::kColorValue) {
    return CKV_NOTHING;
  }
  // The default goes in before the stored value is read, so it remains when the read fails or
  // finds fewer than three reals. A default of another type is passed over and leaves the -1.
  if (const norvlumo::ShaderRow* row = FindRow();
      row != nullptr && row->assumed.type == norvlumo::kColorValue) {
    const auto [red, green, blue, strength] = row->assumed.numbers;
    color = {std::int32_t(red), std::int32_t(green), std::int32_t(blue)};
    intensity = strength;
  }
  AttributeReader reader(object_);
  const CKvSpecVal* reals = reader.Require(kShaderValue, SpecValueKind::kDouble);
  if (!reader.IsGood()) return reader.Status();
  if (CKvSpecVal::GetValueCount(reals) < std::ssize(color)) return CKV_WRONG_VALUE;
  // Replaces colour and intensity together. Stored reals 0.5, 0.2 and 0 give 128, 51 and 0, and
  // the intensity becomes 128 / 255, about 0.502.
  norvlumo::ReadRoundedColor(reals, 0, color, intensity);
  return CKV_DONE;
}

// Booleans take the integer path. The table's default is used as it stands, while a stored scalar
// goes through InDisplayUnit, so scalar defaults must already be in display units.
CKv_ERROR CKvRmaParameter::ReadNumber(bool isScalar, KvRmaValue& value) const {
  const norvlumo::ShaderRow* row = FindRow();
  if (row != nullptr && row->assumed.type == (isScalar ? norvlumo::kScalarValue : norvlumo::kIntegerValue)) {
    const double assumed = row->assumed.numbers[0];
    value = isScalar ? KvRmaValue(assumed) : KvRmaValue(std::int32_t(assumed));
  }
  AttributeReader reader(object_);
  const CKvSpecVal* stored =
      reader.Require(kShaderValue, isScalar ? SpecValueKind::kDouble : SpecValueKind::kInt);
  if (!reader.IsGood()) return reader.Status();
  std::string name;
  // Needs no check: GetValue has turned away a null object, the one failure GetName reports.
  GetName(name);
  value = isScalar ? KvRmaValue(InDisplayUnit(name, CKvSpecVal::GetDouble(stored, 0)))
                   : KvRmaValue(CKvSpecVal::GetInt(stored, 0));
  return CKV_DONE;
}

CKv_ERROR CKvRmaParameter::GetValue(KvRmaValue& value) const {
  using enum norvlumo::ShaderValueType;
  value = {};
  if (object_ == nullptr) return CKV_OBJECT_MISSING;
  const std::string_view typeName = TextOrEmpty(CKvSpecObject::GetTypeName(object_));
  const auto type = norvlumo::FindShaderValueType(typeName);
  if (type == kColorValue || type == kVoidValue || typeName == "CATRmaMatrix") return CKV_NOTHING;
  if (type == kScalarValue || type == kIntegerValue || type == kBooleanValue)
    return ReadNumber(type == kScalarValue, value);

  // The others keep their default where the value is of another kind.
  AttributeReader reader(object_, /*isLenient=*/true);
  // Only the vector uses the reals, but the request is made for every type that gets here, since
  // the status returned at the end is this reader's.
  const CKvSpecVal* reals = reader.Require(kShaderValue, SpecValueKind::kDouble);
  if (type == kTextureValue) {
    reader.ReadFileName(kShaderValue, properties_, value.emplace<std::string>("chessboard.jpg"));
  } else if (type == kStringValue) {
    value = CKvSpecVal::GetString(reader.Find(kShaderValue, SpecValueKind::kString), 0).value_or("A");
  } else if (type == kVectorValue) {
    auto& vector = value.emplace<std::array<double, 3>>();
    // The vector starts as three zeros and stays so unless exactly three reals are stored;
    // GetColor, in contrast, accepts more than three.
    if (CKvSpecVal::GetValueCount(reals) == std::ssize(vector)) {
      std::int32_t place = 0;
      for (double& coordinate : vector) coordinate = CKvSpecVal::GetDouble(reals, place++);
    }
  }
  return reader.Status();
}

CKv_ERROR CKvRmaParameter::GetConnectedShader(std::unique_ptr<CKvRmaShader>& shader) const {
  // Takes a single step. A caller that follows node after node has to bound its own walk, because
  // of cycles.
  return norvlumo::NewListedShader(object_, "Node", properties_, shader);
}
