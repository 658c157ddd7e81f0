// The shader of a rendering material, and its parameters. A parameter can be fed by a node, which is a shader
// again; in a damaged document nodes can form a cycle. All live no longer than the document.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <variant>

#include "norvlumo/reader/materials/material_side.h"

class CKvRmaShader;

namespace norvlumo {
struct ShaderKind;
struct ShaderRow;
}  // namespace norvlumo

// Nothing; an integer or boolean; a scalar; a text or the file of a texture; a vector.
using KvRmaValue = std::variant<std::monostate, std::int32_t, double, std::string, std::array<double, 3>>;

class NORVLUMO_API CKvRmaParameter : public CKvObject {
public:
  CKvRmaParameter() = default;
  // The kind is null for a shader of an unknown one.
  CKvRmaParameter(const CKvSpecObject* object, const norvlumo::ShaderKind* kind, const CKvDocProp* properties)
      : object_(object), kind_(kind), properties_(properties) {}

  // Such as "CATRmaScalar". The text is the document's.
  CKv_ERROR GetTypeName(const char*& name) const;
  // As users read it. Empty where the kind of shader has no such parameter; as it is stored for an unknown
  // kind.
  CKv_ERROR GetName(std::string& name) const;

  // A parameter without a stored value answers CKV_ATTRIBUTE_MISSING, with its default where there is one.
  // Of a colour, else CKV_NOTHING. The intensity is the largest component, from 0 to 1. All are -1 without
  // one.
  CKv_ERROR GetColor(KvMaterialColor& color, double& intensity) const;
  // CKV_NOTHING for a colour, a matrix and a parameter that only takes a node. "Angle" comes in degrees, by a
  // rounded factor; "Offset U", "Offset V" and "Falloff Distance" come as a thousand times what is stored.
  CKv_ERROR GetValue(KvRmaValue& value) const;
  CKv_ERROR GetConnectedShader(std::unique_ptr<CKvRmaShader>& shader) const;

private:
  const norvlumo::ShaderRow* FindRow() const;
  CKv_ERROR ReadNumber(bool isScalar, KvRmaValue& value) const;

  const CKvSpecObject* object_ = nullptr;
  const norvlumo::ShaderKind* kind_ = nullptr;
  const CKvDocProp* properties_ = nullptr;
};

class NORVLUMO_API CKvRmaShader : public CKvObject {
public:
  static constexpr std::int32_t kUnknownKind = 500;

  explicit CKvRmaShader(const CKvSpecObject* object = nullptr, const CKvDocProp* properties = nullptr)
      : object_(object), properties_(properties) {}

  // Shaders: 0 diffuse; 1 polished, 2 satinated, 3 anisotropic metal; 4 clear, 5 coloured, 6 frosted glass;
  // 7 polished, 8 soft plastic; 9 translucent; 10 metallic paint, 11 car paint; 12 general; 13 subsurface.
  // Nodes: 100 texture coordinates, 101 bump, 102 round corners, 103 texture, 104 noise, 105 scalar.
  // These are not the writer's numbers.
  CKv_ERROR GetShaderKind(std::int32_t& kind) const;
  std::int32_t GetParameterCount() const;
  // CKV_NOTHING for an index outside the list.
  CKv_ERROR GetParameter(std::int32_t index, std::unique_ptr<CKvRmaParameter>& parameter) const;

private:
  const norvlumo::ShaderKind* FindKind() const;

  const CKvSpecObject* object_;
  const CKvDocProp* properties_;
};

namespace norvlumo {

// The shader that an attribute of the owner lists first.
CKv_ERROR NewListedShader(const CKvSpecObject* owner, const char* attribute, const CKvDocProp* properties,
                          std::unique_ptr<CKvRmaShader>& shader);

}  // namespace norvlumo
