// The shader of a material: a record for it, for each of its parameters, and for each node that feeds one.
#include "norvlumo/format/shader_tables.h"
#include "norvlumo/materials/material_records.h"
#include "norvlumo/session/accepted_material.h"

namespace norvlumo {
namespace {

// Both take a row of the shader tables.
FeatureKind ShaderRecordKind(std::string_view name, const auto& row) {
  return {.name = name,
          .className = row.name,
          .classFlags = kUnused,
          .objectClass = 5,
          .type = {row.name, catalogs::kShaders, row.type}};
}

bool IsKnownShader(const KvWShader* shader) {
  return shader != nullptr && FindShaderKind(shader->shaderType) != nullptr;
}

// Throws for a path that no link can hold. Once a shader's record is written, all its parameters must follow.
void CheckTexturePaths(const KvWShader& shader) {
  for (const KvWShaderParameterEntry& parameter : shader.Entries()) {
    if (parameter.valueType == kTextureValue) Compose(HyperlinkLocator(parameter.text));
    if (IsKnownShader(parameter.connectedNode.get())) CheckTexturePaths(*parameter.connectedNode);
  }
}

void InsertAttribute(SpecEntry& entry, int place, std::string_view name, const AttributeHead& head) {
  SpecAttributeRecord& attribute = *entry.object.attributes.emplace(entry.object.attributes.begin() + place);
  attribute.name = name;
  attribute.head = head;
  attribute.value = kNoValue;
}

}  // namespace

void MaterialRecords::WriteShader(const KvWMaterial& material, int feature) {
  if (GetRelease() < kFirstShaderRelease || !IsKnownShader(material.rendering.shader)) return;
  CheckTexturePaths(*material.rendering.shader);
  std::vector<int> nodes;
  const int top = WriteShaderTree(*material.rendering.shader, feature + 1, nodes);
  constexpr int kAfterTexture = 6;
  SpecEntry& rendering = target_.stream.At(feature + 1);
  InsertAttribute(rendering, kAfterTexture, "Shader", {1, kComponent});
  rendering.data.Link("Shader", top);
  if (nodes.empty()) return;

  SpecEntry& entry = target_.stream.At(top);
  InsertAttribute(entry, 0, "Nodes", {1, kList | kComponent});
  entry.data.Link("Nodes", std::move(nodes));
}

int MaterialRecords::WriteShaderTree(const KvWShader& shader, int owner, std::vector<int>& nodes) {
  const ShaderKind& kind = *FindShaderKind(shader.shaderType);
  const std::span<const KvWShaderParameterEntry> parameters = shader.Entries();
  FeatureRecord record(target_, ShaderRecordKind("Shader", kind));
  record.Attributes({{"Version", {23, kInteger}, Stored(1)}, {"Parameters", {3, kList | kComponent}}});
  AddText(record, "OutputType", {4, kString}, FormOfShaderValue(kind.output).name);
  AddRun(record, "Parameters", record.number + 1, static_cast<int>(parameters.size()));
  const int number = Finish(record, EncodeInteger(owner));

  for (const KvWShaderParameterEntry& parameter : parameters) WriteShaderParameter(parameter, number);
  int fed = number;
  for (const KvWShaderParameterEntry& parameter : parameters) {
    ++fed;
    if (!IsKnownShader(parameter.connectedNode.get())) continue;
    nodes.push_back(static_cast<int>(target_.stream.NextObjectNumber()));
    target_.stream.At(fed).data.Link("Node", nodes.back());
    WriteShaderTree(*parameter.connectedNode, number, nodes);
  }
  return number;
}

void MaterialRecords::WriteShaderParameter(const KvWShaderParameterEntry& parameter, int shader) {
  const bool isKnown = parameter.valueType >= kVoidValue && parameter.valueType <= kVectorValue;
  const ShaderValueType valueType = isKnown ? ShaderValueType(parameter.valueType) : kVoidValue;
  const ShaderValueForm& form = FormOfShaderValue(valueType);
  FeatureRecord record(target_, ShaderRecordKind(parameter.name, form));
  if (IsKnownShader(parameter.connectedNode.get())) record.Attributes({{"Node", {4, kReference}}});

  const KvWRMAValue& value = parameter.value;
  const auto add = [&](const std::string& stored) { record.Attributes({{"Value", form.value, stored}}); };
  switch (valueType) {
    case kIntegerValue:
      add(Stored(value.integer));
      break;
    case kBooleanValue:
      add(Stored(value.boolean != 0 ? 1 : 0));
      break;
    case kScalarValue:
      add(Stored(value.scalar));
      break;
    case kStringValue:
      AddText(record, "Value", form.value, parameter.text);
      break;
    case kColorValue:
      add(Stored(Reals{value.color[0] / 255.0, value.color[1] / 255.0, value.color[2] / 255.0, 1.0}));
      break;
    case kTextureValue:
      add(StoredImage(parameter.text));
      break;
    case kVectorValue:
      add(Stored(Reals{value.vector[0], value.vector[1], value.vector[2]}));
      break;
    default:
      break;
  }
  AddText(record, "Name", {31, kString}, parameter.name);
  Finish(record, EncodeInteger(shader));
}

}  // namespace norvlumo
